/*
 * Checks the geometry of Camera: places taken from the world to the viewport or screen and back,
 * rays, the projection matrix, which boxes are in view, the aspect and the choice of the main
 * camera. The fixture fixes the screen and the field of view, and the expected numbers follow from
 * these. Viewport coordinates run from 0 to 1 across the view, with the distance along the line of
 * sight as z.
 */
#include "engine/render/Camera.h"

#include "tests/support/Support.h"

using namespace engine;

namespace {

// At the origin, looks along z; 90 degrees high and twice as wide: at 10 m it sees 40 m by 20 m.
class CameraTest : public test::EngineTest {
 protected:
  CameraTest() {
    // Set again for each test, since one of them changes the screen.
    App::SetScreen(800, 400);
    _camera = Object::Create("Camera")->Add<Camera>();
    _camera->SetFieldOfView(90);
  }

  static void ExpectNear(const Vec3& actual, const Vec3& expected) {
    // The tolerance grows with the size of the numbers, as rounding errors do: about 0.0025 for
    // (20, 10, 10).
    EXPECT_LT(Distance(actual, expected), 1e-4f * (1 + expected.Length()))
        << "(" << actual.x << ", " << actual.y << ", " << actual.z << ") is not (" << expected.x << ", " << expected.y
        << ", " << expected.z << ")";
  }

  Ref<Camera> _camera;
};

TEST_F(CameraTest, ShowsWhereAPlaceLies) {
  // At z = 10 the view reaches 20 to the side and 10 up. So (4, -5, 10) gives 0.5 + 4 / 20 / 2 =
  // 0.6 and 0.5 - 5 / 10 / 2 = 0.25. At z = -10 the division flips both signs, which gives 0.4 and
  // 0.75.
  const struct {
    const char* Name;
    Vec3 World;
    Vec3 Viewport;
  } cases[] = {
      {"middle", {0, 0, 10}, {0.5f, 0.5f, 10}},
      {"upper right corner", {20, 10, 10}, {1, 1, 10}},
      {"a little off", {4, -5, 10}, {0.6f, 0.25f, 10}},
      {"outside of the view", {40, 0, 10}, {1.5f, 0.5f, 10}},
      {"behind, mirrored", {4, -5, -10}, {0.4f, 0.75f, -10}},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.Name);
    ExpectNear(_camera->WorldToViewport(c.World), c.Viewport);
    ExpectNear(_camera->ViewportToWorld(c.Viewport), c.World);
    ExpectNear(_camera->WorldToScreen(c.World), c.Viewport.Scaled({800, 400, 1}));
  }
  // In the plane of the eye there is no place; it must only stay a number.
  EXPECT_TRUE(std::isfinite(_camera->WorldToViewport({1, 1, 0}).x));
}

TEST_F(CameraTest, FollowsItsObject) {
  _camera->Owner().SetPose({1, 2, 3}, Quat::FromAngles(0, 90, 0));
  // The scale must not count, or the place 10 m ahead would seem to be 2 m away.
  _camera->Owner().SetLocalScale({5, 5, 5});
  ExpectNear(_camera->WorldToViewport({11, 2, 3}), {0.5f, 0.5f, 10});
  // Turned by 90 degrees the camera looks along x, with its right side towards -z. The place is 10
  // ahead, 5 up and 10 to the right: 0.5 + 10 / 20 / 2 = 0.75, and the same for the height.
  ExpectNear(_camera->WorldToViewport({11, 7, -7}), {0.75f, 0.75f, 10});
  ExpectNear(_camera->CameraToWorld().Point({0, 0, 1}), {2, 2, 3});
  ExpectNear(_camera->WorldToCamera().Point({2, 2, 3}), {0, 0, 1});
}

TEST_F(CameraTest, SendsRaysThroughTheView) {
  const Ray middle = _camera->ViewportRay(0.5f, 0.5f);
  // Rays start 0.1 in front of the eye, not in it.
  ExpectNear(middle.Origin, {0, 0, 0.1f});
  ExpectNear(middle.Direction, {0, 0, 1});
  // The view's right border is at x = 2 z; the point 1.5 lies twice as far out.
  ExpectNear(_camera->ViewportRay(1.5f, 0.5f).Direction, Vec3(4, 0, 1).Normalised());
  ExpectNear(_camera->ScreenRay({800, 400}).Direction, Vec3(2, 1, 1).Normalised());

  _camera->SetOrthographic(true);
  // The size is half the height, so with an aspect of 2 the view reaches 6 to the side, and its
  // lower right corner is at (6, -3).
  _camera->SetOrthographicSize(3);
  const Ray corner = _camera->ViewportRay(1, 0);
  ExpectNear(corner.Origin, {6, -3, 0.1f});
  ExpectNear(corner.Direction, {0, 0, 1});
  ExpectNear(_camera->WorldToViewport({3, 1.5f, 7}), {0.75f, 0.75f, 7});
}

TEST_F(CameraTest, ProjectionAgreesWithThePlaces) {
  const Projection whole = _camera->ProjectionMatrix() * Projection(_camera->WorldToCamera());
  const Vec3 clip = whole.Point({4, -5, 10});
  // The matrix gives -1 to 1 across the view, so halving and adding 0.5 leads to the viewport: 0.2
  // becomes 0.6, as WorldToViewport says for the same place.
  EXPECT_NEAR(clip.x * 0.5f + 0.5f, 0.6f, 1e-4f);
  EXPECT_NEAR(clip.y * 0.5f + 0.5f, 0.25f, 1e-4f);
}

TEST_F(CameraTest, SeesWhatTouchesTheView) {
  // At z = 10 the right border is at x = 20: the box around 21 reaches over it, the one around 30
  // doesn't. A box around the eye counts as seen, one at 600 is too far away.
  const struct {
    Box Where;
    bool Seen;
  } cases[] = {
      {{{0, 0, 10}, {1, 1, 1}}, true},      {{{0, 0, -10}, {1, 1, 1}}, false}, {{{0, 0, 0}, {1, 1, 1}}, true},
      {{{30, 0, 10}, {1, 1, 1}}, false},    {{{21, 0, 10}, {2, 1, 1}}, true},  {{{0, 0, 600}, {1, 1, 1}}, false},
      {{{0, 0, 0}, {900, 900, 900}}, true},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(_camera->Sees(c.Where), c.Seen) << c.Where.Centre.x << " " << c.Where.Centre.z;
  }
}

TEST_F(CameraTest, AspectFollowsScreenAndTarget) {
  EXPECT_FLOAT_EQ(_camera->Aspect(), 2);
  App::SetScreen(300, 400);
  EXPECT_FLOAT_EQ(_camera->Aspect(), 0.75f);
  // A target outranks the screen, 64 / 16 = 4, and an aspect set by hand outranks both.
  _camera->SetTarget(RenderTarget::Create(64, 16));
  EXPECT_FLOAT_EQ(_camera->Aspect(), 4);
  _camera->SetAspect(1.5f);
  EXPECT_FLOAT_EQ(_camera->Aspect(), 1.5f);
}

TEST_F(CameraTest, MainIsTheLiveOneWithTheTag) {
  EXPECT_FALSE(Camera::Main());
  _camera->Owner().SetTag("MainCamera");
  EXPECT_EQ(Camera::Main(), _camera);
  // The tag alone isn't enough: once disabled, the camera is no longer found.
  _camera->SetEnabled(false);
  EXPECT_FALSE(Camera::Main());
}

}  // namespace

/*
 * Turns a camera's pose and lens settings into matrices, rays, viewport places and visibility
 * tests. Enabling and disabling a camera edits the list of live ones, from which Main and All
 * pick. Both directions between world and viewport use the pose without scale and half the height
 * of the view at a distance, so they undo each other in front of the camera. The screen functions
 * add a scaling by the pixel size of the target or the screen.
 */
#include "engine/render/Camera.h"

#include "engine/core/App.h"
#include "engine/math/Scalars.h"
#include "engine/render/Live.h"
#include "engine/render/Pipeline.h"

namespace engine {

REGISTER(Camera)
REGISTER(BlurEffect)

namespace {

// Keeps the sign, so that places behind the camera stay mirrored.
float Divisor(float distance) {
  // Distances closer to zero than this become +1e-6, so a point in the plane of the eye does not
  // divide by zero.
  constexpr float SMALLEST = 1e-6f;
  return std::abs(distance) < SMALLEST ? SMALLEST : distance;
}

}  // namespace

void Camera::OnEnabled() {
  LiveOf<Camera>().push_back(this);
}

void Camera::OnDisabled() {
  std::erase(LiveOf<Camera>(), this);
}

Ref<Camera> Camera::Main() {
  for (Camera* camera : LiveOf<Camera>()) {
    if (camera->Owner().Tag() == "MainCamera") {
      return camera;
    }
  }
  return nullptr;
}

std::vector<Ref<Camera>> Camera::All() {
  std::vector<Ref<Camera>> cameras(LiveOf<Camera>().begin(), LiveOf<Camera>().end());
  // Stable, so cameras of equal depth keep their order in the live list from one call to the next.
  std::stable_sort(cameras.begin(), cameras.end(),
                   [](const Ref<Camera>& a, const Ref<Camera>& b) { return a->Depth() < b->Depth(); });
  return cameras;
}

void Camera::SetRange(float near, float far) {
  _near = near;
  _far = far;
}

Vec2 Camera::PixelSize() const {
  return _target ? Vec2(static_cast<float>(_target->Width()), static_cast<float>(_target->Height()))
                 : Vec2(static_cast<float>(App::ScreenWidth()), static_cast<float>(App::ScreenHeight()));
}

float Camera::Aspect() const {
  if (_aspect > 0) {
    return _aspect;
  }
  const Vec2 size = PixelSize();
  // A target or screen without area gives 1 instead of a division by zero.
  return size.x > 0 && size.y > 0 ? size.x / size.y : 1;
}

Matrix Camera::CameraToWorld() const {
  return Matrix::Pose(Owner().Position(), Owner().Rotation(), Vec3::One());
}

Projection Camera::ProjectionMatrix() const {
  return _orthographic ? Projection::Orthographic(_orthographicSize, Aspect(), _near, _far)
                       : Projection::Perspective(_fieldOfView, Aspect(), _near, _far);
}

Vec3 Camera::WorldToViewport(const Vec3& point) const {
  const Vec3 p = WorldToCamera().Point(point);
  // At 60 degrees and z = 10 this is tan(30°) * 10 = 5.77, so a point 5.77 above the axis lands at
  // 0.5 + 5.77 / 11.55 = 1, the top edge.
  const float halfHeight = _orthographic ? _orthographicSize : std::tan(_fieldOfView * RADIANS / 2) * Divisor(p.z);
  return {0.5f + p.x / (2 * halfHeight * Aspect()), 0.5f + p.y / (2 * halfHeight), p.z};
}

Vec3 Camera::ViewportToWorld(const Vec3& point) const {
  const float halfHeight = _orthographic ? _orthographicSize : std::tan(_fieldOfView * RADIANS / 2) * point.z;
  return CameraToWorld().Point(
      {(point.x - 0.5f) * 2 * halfHeight * Aspect(), (point.y - 0.5f) * 2 * halfHeight, point.z});
}

Ray Camera::ViewportRay(float u, float v) const {
  const Vec3 origin = ViewportToWorld({u, v, _near});
  if (_orthographic) {
    return {origin, Owner().Forward()};
  }
  // Aims through the point at distance 1 rather than at the near plane, so the direction does not
  // depend on the range.
  return {origin, (ViewportToWorld({u, v, 1}) - Owner().Position()).Normalised()};
}

Vec3 Camera::ScreenToViewport(const Vec3& point) const {
  const Vec2 size = PixelSize();
  return {point.x / std::max(size.x, 1.0f), point.y / std::max(size.y, 1.0f), point.z};
}

Ray Camera::ScreenRay(const Vec2& point) const {
  return ViewportRay(ScreenToViewport(point));
}

Vec3 Camera::WorldToScreen(const Vec3& point) const {
  const Vec2 size = PixelSize();
  return WorldToViewport(point).Scaled({size.x, size.y, 1});
}

bool Camera::Sees(const Box& box) const {
  const Matrix toCamera = WorldToCamera();
  const Vec3 c = toCamera.Point(box.Centre);
  // How far the box reaches along a direction of the camera's space.
  const auto reach = [&](const Vec3& normal) {
    return std::abs(Dot(toCamera.AxisX, normal)) * box.Extents.x +
           std::abs(Dot(toCamera.AxisY, normal)) * box.Extents.y +
           std::abs(Dot(toCamera.AxisZ, normal)) * box.Extents.z;
  };
  const float depth = reach(Vec3::Forward());
  if (c.z + depth < _near || c.z - depth > _far) {
    return false;
  }
  if (_orthographic) {
    return std::abs(c.x) <= _orthographicSize * Aspect() + reach(Vec3::Right()) &&
           std::abs(c.y) <= _orthographicSize + reach(Vec3::Up());
  }
  const float up = std::tan(_fieldOfView * RADIANS / 2);
  const float side = up * Aspect();
  // Outward normals of the four sides, left unnormalised because both sides of the comparison grow
  // with their length. With up and side at 1, an unturned box of extents 1 at x = 12, z = 10 gives
  // 2 > 2 and still counts as seen; at x = 13 it gives 3 > 2 and is out.
  for (const Vec3& outwards : {Vec3(1, 0, -side), Vec3(-1, 0, -side), Vec3(0, 1, -up), Vec3(0, -1, -up)}) {
    if (Dot(c, outwards) > reach(outwards)) {
      return false;
    }
  }
  return true;
}

void Camera::RenderOnce() {
  Pipeline::Draw(*this);
}

}  // namespace engine

/*
 * Renders small scenes into an off-screen image and compares single pixels with the colours
 * expected there. The fixture opens the screen, sets up an orthographic camera over a blue
 * background and hands out coloured squares; a test then lets a frame pass with Run and reads the
 * result through At. Batches sit in a global registry, so the fixture keeps its own list and takes
 * them out again before it closes the screen. Where no screen can be opened the camera stays
 * unset, which makes SetUp skip the test.
 */
#include <fstream>
#include <set>

#include "engine/render/Batch.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Pipeline.h"
#include "engine/render/Scenery.h"
#include "engine/render/Screen.h"
#include "tests/support/Support.h"

using namespace engine;

namespace {

// Draws into memory: 100 x 100 pixels that show 2 x 2 m in the plane z = 5.
class DrawTest : public test::EngineTest {
 protected:
  DrawTest() {
    if (Screen::Open(Screen::Kind::Offscreen, 100, 100, "") == Screen::Kind::None) {
      // Leaves _camera empty as the sign for SetUp. The skip can't happen here, since GTEST_SKIP
      // returns an expression and a constructor can't. The destructor still runs and then finds no
      // batches to remove.
      return;
    }
    _camera = Object::Create("Camera")->Add<Camera>();
    _camera->SetOrthographic(true);
    // Half the height of the view, so it reaches from -1 to 1 m and one pixel is 2 cm wide.
    _camera->SetOrthographicSize(1);
    _camera->SetClears(ClearMode::Colour);
    _camera->SetBackground(Colour(0, 0, 1));
  }
  ~DrawTest() override {
    for (const std::shared_ptr<Batch>& batch : _batches) {
      Batches::Remove(batch);
    }
    Screen::Close();
  }
  void SetUp() override {
    if (!_camera) {
      GTEST_SKIP() << "This machine can't draw";
    }
  }

  // Half is the distance from the middle to an edge, so 1 fills the whole view and 0.5 its inner
  // quarter. The batch is returned still shared with the registry: what a test changes on it
  // before the next Run is drawn.
  std::shared_ptr<Batch> AddSquare(const Colour& colour, float half, int order) {
    auto batch = std::make_shared<Batch>();
    for (const Vec2& c : {Vec2(-1, -1), Vec2(-1, 1), Vec2(1, 1), Vec2(1, -1)}) {
      batch->Vertices.push_back({{c.x * half, c.y * half, 5}, {}, colour.Packed()});
    }
    batch->Indices = {0, 1, 2, 0, 2, 3};
    batch->Order = order;
    Batches::Add(batch);
    _batches.push_back(batch);
    return batch;
  }

  // Places in metres, from the middle.
  static std::string At(float x, float y) {
    const std::shared_ptr<Image> image = Screen::Capture();
    // Maps -1 to pixel 0, 0 to pixel 50 and 0.5 to pixel 75. A value of 1 would give 100, one past
    // the end of the row, so places must stay below 1. Y isn't flipped: row 0 is the lowest. The
    // row length of 100 ties this to the size opened in the constructor, so a test that resizes
    // the screen has to read the image itself.
    const auto pixel = [](float v) { return static_cast<std::size_t>((v + 1) * 50); };
    std::uint32_t colour = 0;
    std::memcpy(&colour, &image->Pixels[4 * (pixel(y) * 100 + pixel(x))], 4);
    return Colour::FromPacked(colour).HexRgb();
  }

  Ref<Camera> _camera;
  std::vector<std::shared_ptr<Batch>> _batches;
};

TEST_F(DrawTest, NothingIsDrawnInTheBackground) {
  Run();
  AddSquare(Colour(1, 0, 0), 1, 1);
  // The square is there but the pause keeps it from being drawn, so the blue picture of the first
  // Run has to remain.
  App::SetPaused(true);
  Run();
  EXPECT_EQ(At(0, 0), "0000FF");
  App::SetPaused(false);
  Run();
  EXPECT_EQ(At(0, 0), "FF0000");
}

TEST_F(DrawTest, BatchesGoByOrderMaskAndClip) {
  const std::shared_ptr<Batch> green = AddSquare(Colour(0, 1, 0), 0.5f, 2);
  // Added after the green square but with a lower order, so it must end up beneath it.
  AddSquare(Colour(1, 0, 0), 0.8f, 1);
  const std::shared_ptr<Batch> hidden = AddSquare(Colour(1, 1, 1), 0.9f, 3);
  hidden->Layer = 5;
  // All layers but the fifth. The white square has the highest order and would cover the others if
  // the mask were ignored.
  _camera->SetMask(~(1u << 5));
  green->Clipped = true;
  // The clip area is measured in this frame: its left edge is 0.2 + 0.1 x -2 = 0, its right edge
  // 0.2 + 0.1 x 18 = 2, beyond the view. So green is cut on the left only, and red shows at -0.3.
  green->ClipFrame = Matrix::Pose({0.2f, 0, 0}, Quat(), {0.1f, 0.1f, 0.1f});
  green->ClipArea = {-2, -10, 20, 20};  // from x = 0 on
  Run();
  EXPECT_EQ(At(0.3f, 0.3f), "00FF00");
  EXPECT_EQ(At(-0.3f, 0.3f), "FF0000");
  EXPECT_EQ(At(0.7f, 0.3f), "FF0000");
  EXPECT_EQ(At(0.95f, -0.95f), "0000FF");

  // Half way into the soft edge half of it shows.
  green->ClipSoftness = {2, 0};
  Run();
  // A softness of 2 is 0.2 m in the frame's scale, so 0.105 lies about half way in. Green over red
  // has no blue there, hence the last two digits; the red that shines through makes it differ from
  // pure green. At 0.3 the edge is over.
  EXPECT_EQ(At(0.105f, 0).substr(4), "00");
  EXPECT_NE(At(0.105f, 0), "00FF00");
  EXPECT_EQ(At(0.3f, 0), "00FF00");
}

TEST_F(DrawTest, MeshesHideWhatLiesBehind) {
  const auto add = [](const char* name, const Vec3& place, const Colour& colour) {
    const Ref<MeshRenderer> renderer = Object::Create(name)->Add<MeshRenderer>();
    renderer->SetColour(colour);
    renderer->SetSharedMaterial(Material::Create("Unlit/Plain"));
    renderer->Owner().SetPosition(place);
    return renderer;
  };
  // Near covers x from -0.1 to 0.9 and Far from -0.7 to 0.3, as the cubes are 1 m wide. They
  // overlap at 0.2, where depth has to decide although Far was made later.
  add("Near", {0.4f, 0, 4}, Colour(1, 0, 0));
  add("Far", {-0.2f, 0, 8}, Colour(0, 1, 0));
  const Ref<MeshRenderer> off = add("Off", {0, 0.2f, 2}, Colour(1, 1, 1));
  off->SetEnabled(false);
  Run();
  EXPECT_EQ(At(0.2f, 0), "FF0000");
  EXPECT_EQ(At(-0.5f, 0), "00FF00");
  EXPECT_EQ(At(0, 0.8f), "0000FF");

  // One that only brightens hides nothing.
  off->SetSharedMaterial(Material::Create("Unlit/Additive"));
  off->SetColour(Colour(0, 0, 1));
  off->SetEnabled(true);
  Run();
  // Blue is added to what lies behind: red gives FF00FF and green gives 00FFFF. Had this nearest
  // cube written depth, one of those behind could be missing.
  EXPECT_EQ(At(0.2f, 0), "FF00FF");
  EXPECT_EQ(At(-0.3f, 0), "00FFFF");
}

TEST_F(DrawTest, SceneryLooksAsItsPartsDidInFewerCalls) {
  const Ref<Object> yard = Object::Create("Yard");
  yard->SetPosition({0.1f, 0, 5});
  const Ref<Material> solid = Material::Create("Lit");
  const auto add = [&](const Vec3& place, const Colour& colour, const Ref<Material>& paint) {
    const Ref<MeshRenderer> part = Object::Create("Part")->Add<MeshRenderer>();
    part->SetColour(colour);
    part->SetSharedMaterial(paint);
    part->Owner().SetParent(yard);
    part->Owner().SetLocalPosition(place);
    // The turn and the uneven scale make the merged mesh carry over positions and normals
    // properly, or the lit colours would change.
    part->Owner().SetLocalRotation(Quat::FromAngles({20, 30, 0}));
    part->Owner().SetLocalScale({0.6f, 0.5f, 0.4f});
    return part;
  };
  add({-0.5f, 0.5f, 0}, Colour(1, 0, 0), solid);
  add({0.4f, 0.5f, 0}, Colour(0, 1, 0), solid);
  add({-0.5f, -0.5f, 0}, Colour(1, 1, 0), solid);
  // A disabled part must stay out of the merged mesh, so the background has to show in its place.
  add({0.4f, -0.5f, 0}, Colour(1, 1, 1), solid)->SetEnabled(false);
  add({0, 0, -1}, Colour(1, 0, 0), Material::Create("Unlit/Additive"));
  const auto look = [] {
    return std::vector{At(-0.4f, 0.5f), At(0.5f, 0.5f), At(-0.4f, -0.5f), At(0.5f, -0.5f), At(0.1f, 0)};
  };
  Run();
  const auto apart = look();
  const std::size_t calls = Pipeline::Gather(*_camera).Items.size();

  yard->Add<Scenery>();
  Run();
  EXPECT_EQ(look(), apart);
  // Five different colours prove that the comparison above isn't one of five equal background
  // pixels.
  EXPECT_EQ(std::set(apart.begin(), apart.end()).size(), apart.size());
  // The three enabled solid parts share a material and become one call instead of three. The
  // additive one keeps its own.
  EXPECT_EQ(Pipeline::Gather(*_camera).Items.size(), calls - 2);
}

TEST_F(DrawTest, TargetsCanBeReadAndShown) {
  const Ref<RenderTarget> target = RenderTarget::Create(16, 8);
  const Ref<Texture> copy = Texture::Create(16, 8);
  _camera->SetTarget(target);
  _camera->SetBackground(Colour(1, 0.2f, 0));
  _camera->SetEnabled(false);
  // Draws at once although the camera is disabled, so the target can be read without a Run.
  _camera->RenderOnce();
  target->Read({0, 0, 16, 8}, *copy);
  // The last of 16 x 8 = 128 pixels: red is 255 and green 0.2 x 255 = 51, which is the 33 in the
  // FF3300 below.
  EXPECT_EQ(copy->Pixels()->Pixels[4 * 127], 255);
  EXPECT_EQ(copy->Pixels()->Pixels[4 * 127 + 1], 51);

  _camera->SetTarget(nullptr);
  _camera->SetEnabled(true);
  _camera->SetBackground(Colour(0, 0, 1));
  AddSquare(Colour::White(), 0.5f, 0)->Picture = target->Pixels();
  Run();
  EXPECT_EQ(At(0, 0), "FF3300");
}

TEST_F(DrawTest, LaterCamerasCoverTheScreenOrDrawOverIt) {
  AddSquare(Colour(1, 0, 0), 0.5f, 0);
  const Ref<Camera> over = Object::Create("Over")->Add<Camera>();
  over->SetDepth(1);
  // Sees no layer, so this camera adds nothing but its clearing.
  over->SetMask(0);
  over->SetClears(ClearMode::Depth);
  Run();
  EXPECT_EQ(At(0, 0), "FF0000");
  EXPECT_EQ(At(0.8f, 0), "0000FF");
  over->SetClears(ClearMode::Colour);
  over->SetBackground(Colour(0, 1, 0));
  Run();
  EXPECT_EQ(At(0, 0), "00FF00");
  // With a target of its own it no longer touches the screen, and the first camera's red returns.
  over->SetTarget(RenderTarget::Create(8, 8));
  Run();
  EXPECT_EQ(At(0, 0), "FF0000");
}

TEST_F(DrawTest, BlurMixesNeighbours) {
  AddSquare(Colour(1, 0, 0), 0.5f, 0);
  const Ref<BlurEffect> blur = _camera->Owner().Add<BlurEffect>();
  Run();
  // Just outside the square, which ends at 0.5, so only the blur can bring red here. The corner is
  // too far away for it.
  EXPECT_NE(At(0.52f, 0), "0000FF");
  EXPECT_EQ(At(0.98f, 0.98f), "0000FF");
  blur->SetEnabled(false);
  Run();
  EXPECT_EQ(At(0.52f, 0), "0000FF");
}

TEST_F(DrawTest, ScreenCanChangeItsSize) {
  App::SetScreen(40, 20);
  Run();
  const std::shared_ptr<Image> image = Screen::Capture();
  EXPECT_EQ(image->Pixels.size(), 40u * 20 * 4);
  // The third byte of the first pixel, its blue channel, which the background fills.
  EXPECT_EQ(image->Pixels[2], 255);
  const std::string file = Folder() + "screen.png";
  Screen::SavePng(*image, file);
  std::ifstream stream(file, std::ios::binary);
  const std::string bytes((std::istreambuf_iterator<char>(stream)), std::istreambuf_iterator<char>());
  const Ref<Texture> read = Texture::FromBytes(bytes);
  EXPECT_EQ(read->Pixels()->Pixels, image->Pixels);
  EXPECT_THROW(Texture::FromBytes(bytes.substr(0, bytes.size() / 2)), ParseError);
  EXPECT_THROW(Texture::FromBytes("GIF89a"), ParseError);
}

TEST_F(DrawTest, WithoutADeviceAllGoesOn) {
  // The destructor closes the screen a second time, so that has to work as well.
  Screen::Close();
  AddSquare(Colour::White(), 1, 0);
  Run();
  _camera->RenderOnce();
  // Without a device a capture must still give an image big enough for At, and a black one.
  EXPECT_EQ(At(0, 0), "000000");
  EXPECT_TRUE(TakeErrors().empty());
}

}  // namespace

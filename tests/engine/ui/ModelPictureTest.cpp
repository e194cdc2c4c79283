/*
 * Draws a small model into an image and reads single pixels back, to check that the nearer surface
 * covers the farther one, inactive parts are ignored and the whole width fits.
 */
#include "engine/ui/ModelPicture.h"

#include "engine/assets/Template.h"
#include "tests/support/Support.h"

namespace {

using namespace engine;

// "red", "green" or "clear".
std::string ColourAt(const Image& image, int x, int y) {
  // Four bytes a pixel, row by row, with alpha last.
  const std::uint8_t* pixel = &image.Pixels[static_cast<std::size_t>(y * image.Width + x) * 4];
  return pixel[3] == 0 ? "clear" : pixel[0] > pixel[1] ? "red" : "green";
}

using ModelPictureTest = test::EngineTest;

TEST_F(ModelPictureTest, TheNearestActiveSurfaceShowsAndTheWholeFits) {
  const std::unique_ptr<Object> model = TemplateReader::ReadTemplate(R"({"children": [
    {"position": [1, 0, -2], "MeshRenderer": {"Size": [1, 1, 1], "Colour": "00FF00"}},
    {"MeshRenderer": {"Size": [4, 1, 1], "Colour": "FF0000"}},
    {"active": false, "position": [0, 0, -5], "MeshRenderer": {"Size": [9, 9, 1], "Colour": "00FF00"}}]})",
                                                                     "test");
  // Four units on 46 pixels make about 11 pixels a unit, so the nearer green box lies around x =
  // 34. The inactive one would cover everything.
  const Image front = ModelPicture().Draw(*model, 46, 46);
  EXPECT_EQ(ColourAt(front, 4, 23), "red");
  EXPECT_EQ(ColourAt(front, 33, 23), "green");
  EXPECT_EQ(ColourAt(front, 23, 32), "clear");

  ModelPicture turned;
  // Seen from behind, the red bar is in front and hides the green box.
  turned.Angles = {0, 180, 0};
  EXPECT_EQ(ColourAt(turned.Draw(*model, 46, 46), 13, 23), "red");
}

}  // namespace

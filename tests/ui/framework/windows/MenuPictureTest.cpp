/*
 * Draws the menu into an offscreen picture of 1280 by 720 and judges it by brightness and by the
 * number of sharp edges in chosen areas. Take runs two frames and stores the picture, while Light
 * and Edges read only what is stored, so each change on the screen needs another Take before it
 * can be checked.
 */
#include <cstdlib>

#include "engine/render/Screen.h"
#include "tests/ui/framework/windows/MenuTest.h"
#include "ui/framework/popups/InfoPopup.h"

namespace GameUI {

namespace {

// What the player sees of the menu, by coarse facts that hold for any look.
class MenuPictureTest : public MenuTest {
 protected:
  MenuPictureTest() : _canDraw(engine::Screen::Open(engine::Screen::Kind::Offscreen, 1280, 720, "") != NONE) {}
  ~MenuPictureTest() override { engine::Screen::Close(); }
  void SetUp() override {
    // The skip stands here and not in the constructor because GTEST_SKIP returns from a void
    // function, and a skip in SetUp also keeps the test body from running.
    if (!_canDraw) {
      GTEST_SKIP() << "This machine can't draw";
    }
    Take();
  }

  void Take() {
    Run(2);
    _picture = engine::Screen::Capture();
  }
  // Pixels from the upper left corner.
  int Light(int x, int y) const {
    // The rows are stored from the bottom up, so y = 0 reads row 719. A pixel has four bytes, and
    // the first three are added up to a sum from 0 to 765.
    const std::uint8_t* pixel = &_picture->Pixels[4 * static_cast<std::size_t>((719 - y) * 1280 + x)];
    return pixel[0] + pixel[1] + pixel[2];
  }
  // Edges of letters and icons in a part of the screen.
  int Edges(int left, int top, int right, int bottom) const {
    int count = 0;
    for (int y = top; y < bottom; ++y) {
      // Each pixel is compared with the one to its left, so the first column is left out. Soft
      // gradients stay below 100 and don't count, nor do edges between one row and the next.
      for (int x = left + 1; x < right; ++x) {
        count += std::abs(Light(x, y) - Light(x - 1, y)) > 100;
      }
    }
    return count;
  }

 private:
  static constexpr engine::Screen::Kind NONE = engine::Screen::Kind::None;
  bool _canDraw;
  std::shared_ptr<engine::Image> _picture;
};

TEST_F(MenuPictureTest, EveryWindowStandsBelowTheHead) {
  for (const WindowType type : {WindowType::Lobby, WindowType::Settings, WindowType::PlayerInfo, WindowType::Shop,
                                WindowType::SellBlueprints}) {
    SCOPED_TRACE(NameOf(type));
    Windows().ShowInstantly(type);
    Take();
    EXPECT_GT(Edges(24, 0, 424, 72), 100) << "Player or title";
    EXPECT_GT(Edges(900, 0, 1256, 72), 200) << "Balances and buttons";
    // No edge at all is allowed: a letter or icon that hangs out of the head or sticks up from the
    // window would be counted here.
    EXPECT_EQ(Edges(0, 73, 560, 86), 0) << "A free strip";
    EXPECT_GT(Edges(24, 96, 1256, 696), 1000) << "The window";
    EXPECT_EQ(Edges(0, 704, 1280, 720), 0) << "The lower margin";
  }
}

TEST_F(MenuPictureTest, APopupDarkensTheScreenAndTheFaderCoversIt) {
  Windows().ShowInstantly(WindowType::Settings);
  Take();
  // A point near the left border, outside the popup, which shows the darkening alone.
  const int before = Light(8, 100);
  const auto popup = PopupManager::Instance()->ShowPopup<Popups::InfoPopup>(PopupType::InfoPopup);
  popup->FillWithText("Title", "Text");
  Take();
  EXPECT_LT(Light(8, 100), before);
  EXPECT_GT(Light(400, 360), Light(8, 100)) << "The popup itself";
  EXPECT_GT(Edges(340, 200, 940, 520), 500);

  GlobalUIFader::Instance().SetForceValue(1);
  Take();
  // The corners, the middles of the sides and the centre have to be fully black.
  for (const int x : {0, 640, 1279}) {
    for (const int y : {0, 360, 719}) {
      EXPECT_EQ(Light(x, y), 0) << x << ", " << y;
    }
  }
}

}  // namespace

}  // namespace GameUI

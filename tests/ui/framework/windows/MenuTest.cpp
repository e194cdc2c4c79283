/*
 * Walks through the whole menu with taps and the back key and checks which window is active, what
 * is shown in it, what is heard and which errors are logged. The paths lead from the lobby to the
 * shop, the sale of blueprints, the player's page and the settings, and back again by the windows
 * passed on the way. Tabs, hovers, side menus and prices that can't be paid are tried on top of
 * that. TakeErrors is used for both expected and unwanted errors, so an expected one has to be
 * taken before the next check for none.
 */
#include "tests/ui/framework/windows/MenuTest.h"

#include "data/json/Bank.h"
#include "economy/BankManager.h"
#include "economy/ShopCostHelper.h"
#include "engine/audio/Audio.h"
#include "engine/json/Json.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/UI.h"
#include "foundation/SoundManager.h"
#include "ui/framework/windows/BaseSideActionMenu.h"
#include "ui/framework/windows/UIHover.h"
#include "ui/menu/CustomLanguageManager.h"
#include "ui/shop/bank/ShopWindow.h"

namespace GameUI {

using engine::Object;
using engine::Ref;
using testing::IsEmpty;

namespace {

std::string Title() {
  return WindowsManager::Instance()->Owner().Child("MainMenuHead/Left/Title")->Get<engine::Label>()->PrintedText();
}

}  // namespace

TEST_F(MenuTest, ButtonsLeadThereAndBack) {
  EXPECT_EQ(Active(), WindowType::Lobby);
  Tap("Lobby/Places/Shop");
  EXPECT_EQ(Active(), WindowType::Shop);
  EXPECT_EQ(Title(), "SHOP");
  // Opened from the shop, so Back leads to the shop first and only then to the lobby. The button
  // in the head and the back key go the same way.
  Tap("MainMenuHead/Right/Fragments/Plus");
  EXPECT_EQ(Active(), WindowType::SellBlueprints);
  Tap("MainMenuHead/Left/Back");
  EXPECT_EQ(Active(), WindowType::Shop);
  PressBack();
  EXPECT_EQ(Active(), WindowType::Lobby);
  Tap("MainMenuHead/Left/Player");
  EXPECT_EQ(Active(), WindowType::PlayerInfo);
  // Taken here so that the check at the end of the test finds an empty list.
  EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("userID is 0")));  // nobody has logged in
  // Home leads straight to the lobby.
  Tap("MainMenuHead/Right/Home");
  EXPECT_EQ(Active(), WindowType::Lobby);
  Tap("MainMenuHead/Right/Settings");
  EXPECT_EQ(Active(), WindowType::Settings);
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(MenuTest, TheBackKeyAsksBeforeItLeaves) {
  PressBack();
  EXPECT_TRUE(PopupManager::Instance()->IsAnyPopupOpen());
  // The popup lies over the lobby, so this tap must not reach the shop's button.
  Tap("Lobby/Places/Shop");
  EXPECT_EQ(Active(), WindowType::Lobby);
  // The second press only closes the popup; it doesn't count as a yes.
  PressBack();
  EXPECT_FALSE(PopupManager::Instance()->IsAnyPopupOpen());
  EXPECT_FALSE(engine::App::HasQuit());
}

// A tab of the shop has a button only while it has offers.
void StockTheBank() {
  // One entry in each of the three lists is enough for the tabs Packs, Credits and Gold to have
  // their buttons. The tests that tap these tabs call this before they open the shop.
  const std::string_view offers = R"({"result": true, "iap": [{"sn": "gold1", "t": 3, "ena": true}], "bmon": [{"i": 1}],
    "bpack": [{"i": 1, "lM": 60, "il": "[]"}]})";
  BankManager::Instance().Init(engine::Json::Read<GameLogic::JSON::JSON_BankItems>(offers).value(), {});
}

TEST_F(MenuTest, ButtonsAndMusicAreHeard) {
  StockTheBank();
  std::vector<std::string> heard;
  engine::Audio::OnPlayed().Add(&Windows(), "test",
                                [&heard](const Ref<engine::AudioSource>&, const Ref<engine::AudioClip>& clip, float) {
                                  heard.push_back(clip->Name());
                                });
  Tap("Lobby/Places/Shop");
  Tap("Shop/Tabs/Content/Gold");
  Tap("MainMenuHead/Left/Back");
  // The three clips have to come in this order with nothing between them, so a button that sounds
  // twice would fail as well.
  EXPECT_THAT(heard, testing::ElementsAre("ui_btn_main", "ui_btn_secondary", "ui_btn_cancel"));
  EXPECT_TRUE(SoundManager::Instance().UIMusicSource()->IsPlaying());
}

TEST_F(MenuTest, EachPlusOpensItsTab) {
  StockTheBank();
  // Joins the names of all tabs that can be seen. Two open at once would give "CreditsGold", and a
  // closed shop gives an empty text, so one comparison also proves that the others are shut.
  const auto shown = [] {
    std::string names;
    for (const char* tab : {"Packs", "Credits", "Gold"}) {
      names += Part(std::string("Shop/") + tab + "/Content")->ActiveInHierarchy() ? tab : "";
    }
    return names;
  };
  Tap("MainMenuHead/Right/Gold/Plus");
  EXPECT_EQ(shown(), "Gold");
  Tap("MainMenuHead/Right/Credits/Plus");
  EXPECT_EQ(shown(), "Credits");
  Tap("Shop/Tabs/Content/Packs");
  EXPECT_EQ(shown(), "Packs");
  PressBack();
  Tap("MainMenuHead/Right/Settings");
  PressBack();
  const Ref<ShopWindow> shop = Windows().ShowInstantly(WindowType::Shop).Cast<ShopWindow>();
  EXPECT_EQ(shown(), "Packs");  // as it was left

  // Closes the tab but doesn't forget it: after a visit to the lobby the shop opens with Packs
  // again.
  shop->ShowTab(nullptr);
  EXPECT_EQ(shown(), "");
  Windows().ShowInstantly(WindowType::Lobby);
  Windows().ShowInstantly(WindowType::Shop);
  EXPECT_EQ(shown(), "Packs");
  EXPECT_THAT(TakeErrors(), IsEmpty());
  // UIHover is no tab. The call returns nothing and logs an error, and the tab that was open stays
  // open.
  EXPECT_EQ(shop->ShowTabByType(UIHover::StaticClass()), nullptr);
  EXPECT_THAT(TakeErrors(), testing::ElementsAre("Tab with type UIHover does not exist."));
  EXPECT_EQ(shown(), "Packs");
}

TEST_F(MenuTest, TabsAreAsWideAsTheirCaptions) {
  StockTheBank();
  // The button must be exactly as wide as its caption. The lower limit of 30 keeps two empty
  // widths from passing as equal.
  const auto check = [] {
    for (const char* tab : {"Packs", "Credits", "Gold"}) {
      const Ref<Object> button = Part(std::string("Shop/Tabs/Content/") + tab);
      EXPECT_EQ(button->Get<engine::Widget>()->Width(), button->Child("Caption")->Get<engine::Label>()->Width()) << tab;
      EXPECT_GT(button->Get<engine::Widget>()->Width(), 30) << tab;
    }
    // In the middle of the window.
    EXPECT_NEAR(engine::UI::AbsoluteBounds(Part("Shop/Tabs/Content")).Centre.x * 360, 0, 3);
  };
  Tap("Lobby/Places/Shop");
  check();
  CustomLanguageManager::SetCurrentLanguage("Russian");
  // No frame runs after the change of language, so the open tabs have to be laid out anew within
  // that call.
  check();
  PressBack();
  // This time the language changes while the shop is closed, and the widths must be right when it
  // opens. It also leaves English set at the end.
  CustomLanguageManager::SetCurrentLanguage("English");
  Tap("Lobby/Places/Shop");
  check();
}

TEST_F(MenuTest, AHoverClosesWithTheNextTap) {
  const Ref<Object> hover = Part("MainMenuHead/Left/Experience/Hover");
  Tap("MainMenuHead/Left/Experience");
  EXPECT_TRUE(hover->ActiveInHierarchy());
  // The tap is used up by closing the hover, so the shop's button under the finger doesn't open
  // the shop.
  Tap("Lobby/Places/Shop");
  EXPECT_FALSE(hover->ActiveInHierarchy());
  EXPECT_EQ(Active(), WindowType::Lobby);
}

TEST_F(MenuTest, ASideMenuClosesWithATapBesideIt) {
  Tap("MainMenuHead/Right/Fragments/Plus");
  const Ref<Additional::BaseSideActionMenu> menu = Part("SellBlueprints/Sale")->Get<Additional::BaseSideActionMenu>();
  for (const char* way : {"beside", "button"}) {
    menu->Show();
    RunSeconds(1);
    EXPECT_TRUE(menu->IsShown());
    // The side panel slides between x = 0 when shown and x = 700 when put away; the second leaves
    // the screen to the window.
    EXPECT_NEAR(menu->Owner().Child("Over/Side")->LocalPosition().x, 0, 1);
    // The comparison goes through std::string because two plain character pointers would be
    // compared by address.
    way == std::string("beside") ? TapAt({200, 200}) : Tap("SellBlueprints/Sale/Over/Side/Close");
    EXPECT_FALSE(menu->IsShown()) << way;
    EXPECT_NEAR(menu->Owner().Child("Over/Side")->LocalPosition().x, 700, 1);
  }
}

TEST_F(MenuTest, WhoCantPayIsLedToWhereTheMoneyIsSold) {
  using enum ShopCostHelper::NotEnoughMoneyBehaviourType;
  struct Shortage {
    ShopCost Price;
    WindowType Window;
    std::string Tab;
  };
  // The place of the 9 says what is short: the first leads to Credits, the second and fourth to
  // Gold, and the fifth to the sale of blueprints, which has no tab to check.
  const Shortage shortages[] = {{ShopCost(9), WindowType::Shop, "Credits"},
                                {ShopCost(0, 9), WindowType::Shop, "Gold"},
                                {ShopCost(0, 0, 0, 9), WindowType::Shop, "Gold"},
                                {ShopCost(0, 0, 0, 0, 9), WindowType::SellBlueprints, ""}};
  for (const auto& [price, window, tab] : shortages) {
    EXPECT_FALSE(ShopCostHelper::CanBuyCheck(price, ShowAppropriateShopTab));
    // Gives the change of windows time to finish before the active one is read.
    RunSeconds(1);
    EXPECT_EQ(Active(), window) << price.ToText();
    EXPECT_TRUE(tab.empty() || Part("Shop/" + tab + "/Content")->ActiveInHierarchy()) << price.ToText();
  }
  // The player is led there directly, without being asked in a popup.
  EXPECT_FALSE(PopupManager::Instance()->IsAnyPopupOpen());
}

TEST_F(MenuTest, ABattleHasItsOwnSettings) {
  engine::Scenes::Load("Port");
  Run(2);
  Windows().Show(WindowType::Settings);
  RunSeconds(1);
  EXPECT_EQ(Active(), WindowType::Settings);
  EXPECT_EQ(Title(), "SETTINGS");
  Tap("MainMenuHead/Left/Back");
  // In this scene no window lies below the settings, so Back leaves none active and the head goes
  // away with it.
  EXPECT_FALSE(Windows().ActiveWindow());
  EXPECT_FALSE(Part("MainMenuHead")->ActiveSelf());
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

}  // namespace GameUI

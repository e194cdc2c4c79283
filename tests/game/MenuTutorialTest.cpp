/*
 * Checks the tutorial of the menu from two sides. The parameterized tests break one thing on the
 * way to the first chest and demand a report, a reachable lobby and an ended tutorial. The others
 * build single steps by hand over the real overlay, poll KeepWaiting until it turns false, and
 * press the controls the arrow points at. Overlay and Controls are shared by the steps of a test,
 * so the scene must be loaded before ShowOverlay looks for them.
 */
#include "client/Setup.h"
#include "data/catalogue/Weapon.h"
#include "engine/assets/Assets.h"
#include "engine/localisation/Localisation.h"
#include "engine/scenes/Scenes.h"
#include "engine/ui/Tween.h"
#include "profile/LocalUser.h"
#include "profile/UserKit.h"
#include "progression/DailyQuestsManager.h"
#include "tests/support/GameTest.h"
#include "tutorial/MainTutorialController.h"
#include "tutorial/menu/MenuTutorialSteps.h"
#include "tutorial/menu/OpenChestTutorialStep.h"
#include "ui/menu/MenuSceneManager.h"

namespace {

using namespace Tutorial::Menu;
using client::Sight;
using engine::Ref;

// One way to fail. Name becomes the name of the test, Request is the call that the server breaks,
// and Report is the complaint the client has to make.
struct Mishap {
  const char* Name;
  std::string Request;  // empty: he has no such quest
  const char* Report;
};

class FirstChestTutorialTest : public test::GameTest, public testing::WithParamInterface<Mishap> {
 protected:
  // Without a request he is created outside the tutorial, so the quest that the menu's tutorial
  // looks for is missing.
  FirstChestTutorialTest() : GameTest({.Newcomer = {.Tutorial = !GetParam().Request.empty()}}) {}
};

TEST_P(FirstChestTutorialTest, WhatGoesWrongIsReportedAndThePlayerStandsInTheLobby) {
  ExpectComplaint(GetParam().Report);
  Allow("Response is null or false");
  Allow("[ShopChestsManager.");
  KeepNewsAway();
  if (!GetParam().Request.empty()) {
    Server.Break(GetParam().Request, {});
    client::AgreeToTerms();
    engine::Scenes::Load(client::FIRST_SCENE);
    Player.WaitFor("StartTutorialPromptPopup", 60);
    Player.Tap("StartTutorialPromptPopup/Skip");
  } else {
    // Starts the menu's tutorial for a player who has no quest for it. The menu reads the flag
    // while loading, so it is set before the launch.
    MenuSceneManager::StartMenuTutorOnMenuLoading = true;
    LaunchWithNews();
  }
  // Only the refused chest tells the player of an error, and that popup has to be closed before he
  // can go on.
  if (GetParam().Request == "ch/op/") {
    Player.Tap("GameErrorPopup/Ok");
  }
  Player.GoToLobby();
  // Standing in the lobby is not enough: a tutorial still active could go on holding him.
  EXPECT_FALSE(Tutorial::MainTutorialController::Instance().IsTutorialActive());
}

INSTANTIATE_TEST_SUITE_P(Tutorial, FirstChestTutorialTest,
                         testing::Values(Mishap{"NoQuest", "", "Cant find quest in QuestsManager with id=250"},
                                         Mishap{"QuestRefused", "contract/cc/", "success is false"},
                                         Mishap{"ChestRefused", "ch/op/", "Chest opening error!"}),
                         [](const auto& info) { return info.param.Name; });

// The steps by themselves, under the real overlay in the real menu.
class MenuTutorialStepsTest : public test::GameTest {
 protected:
  explicit MenuTutorialStepsTest(server::Outfit outfit = {.Level = 12, .Credits = 90000})
      : GameTest({.Newcomer = std::move(outfit)}) {}

  // An upgraded weapon has another item ID, so comparing this before and after shows whether the
  // upgrade was bought.
  static int MainWeapon() { return LocalUser::SelectedKit()->WeaponSlot()[WeaponSlot::SlotType::Main]->ItemID(); }
  void ShowOverlay() {
    Overlay = engine::Clone(engine::Assets::Load<MenuTutorialUI>("Gui/Prefabs/Other/Tutorial/TutorialUI (Menu)"));
    Controls = engine::Object::FindFirst<TutorRefCollector>();
  }
  // No tutorial runs these steps, so the polling here takes its place.
  void Finish(BaseMenuTutorialStep& step) {
    Player.WaitUntil([&step] { return !step.KeepWaiting(); }, step.ClassName() + " is done");
  }
  // The arrow comes from outside to the middle of that edge of the real control, which only its copy lets him press.
  void Follow(BaseMenuTutorialStep& step, TutorGOType control, const Tutorial::TutorialArrow::Edge& edge) {
    ASSERT_TRUE(step.KeepWaiting());
    Player.Wait(1);
    Screenshots(step.ClassName());
    EXPECT_TRUE(Player.Sees(engine::Localisation::Translate(step.TitleTerm())));
    // The message must be there exactly when the step has a description; an empty box counts as a
    // failure too.
    EXPECT_EQ(Player.Sees("Screen/Message/Text"), !step.DescTerm().empty());
    const Ref<engine::Widget> widget = Controls->GetRef(control)->MainWidget();
    const auto corners = widget->WorldCorners();
    const auto way = Overlay->GetInDescendants<engine::PositionTween>();
    const engine::Vec3 centre = widget->WorldCentre();
    // The middle of an edge is half the sum of its two corners: (100, 50) and (300, 50) give (200,
    // 50).
    EXPECT_EQ(way->To(), (corners[edge.WorldCornerIndex1] + corners[edge.WorldCornerIndex2]) * 0.5f);
    // The arrow's up is the unit vector from its start to the control's centre. From (200, 250) to
    // (200, 50) the way is (0, -200), and divided by its length of 200 it is (0, -1).
    EXPECT_EQ(way->Owner().Up(), (centre - way->From()) / engine::Distance(centre, way->From()));
    const engine::Vec2 pixel = *Sight::PixelOf(widget->Owner());
    ASSERT_TRUE(step.KeepWaiting());
    // Taps a pixel and not a path, so the press goes to whatever lies on top there, as a finger's
    // would.
    Player.Tap(Format("{0},{1}", pixel.x, pixel.y));
    EXPECT_TRUE(engine::Object::FindAll<TutorAchnor>().empty());
  }

  Ref<MenuTutorialUI> Overlay;
  Ref<TutorRefCollector> Controls;
};

TEST_F(MenuTutorialStepsTest, TheyLeadToAnUpgradeAndIntoABattle) {
  using Tutorial::TutorialArrow;
  Launch();
  ShowOverlay();
  // The overlay alone already keeps the rest of the lobby out of reach.
  EXPECT_FALSE(Sight::Locate("Lobby/Shop"));

  ShowMessagePopupStep message(Overlay, Controls, "TutorialLoc/titleOffer", "TutorialLoc/txtOffer", "Gui/btnOk");
  EXPECT_TRUE(message.KeepWaiting());
  Screenshots("TutorialMessage");
  Player.Tap("TutorialMessagePopup/Ok");
  Finish(message);

  OpenEquipmentWindowStep equipment(Overlay, Controls);
  Follow(equipment, TutorGOType::OpenEquipmentWindowButton, TutorialArrow::TOP);
  Finish(equipment);
  OpenMainWeaponsWindowStep weapons(Overlay, Controls);
  Follow(weapons, TutorGOType::OpenMainWeaponsWindowButton, TutorialArrow::RIGHT);
  Finish(weapons);

  const int before = MainWeapon();
  OpenWeaponUpgradePopupStep popup(Overlay, Controls);
  // A step only states its delay; whoever runs it has to wait.
  Player.Wait(popup.DelayBeforeStepStarting());
  Follow(popup, TutorGOType::OpenUpgradeWeaponPopupButton, TutorialArrow::TOP);
  // Without Close there is no way out of the popup but the upgrade.
  EXPECT_FALSE(Player.Sees("UpgradePopup_Weapon/Close"));
  UpgradeWeaponStep upgrade(Overlay, Controls, false);
  EXPECT_TRUE(upgrade.KeepWaiting());
  Player.Tap("UpgradePopup_Weapon/Buy");
  Finish(popup);
  Finish(upgrade);
  EXPECT_NE(MainWeapon(), before);

  PressInBattleBtnStep battle(Overlay, Controls);
  Follow(battle, TutorGOType::FastBattleBtn, TutorialArrow::TOP);
  EXPECT_FALSE(battle.KeepWaiting());
  Player.WaitForScene("LoadingBattle");
}

TEST_F(MenuTutorialStepsTest, TheUpgradeStepCanBuyByItself) {
  Launch();
  ShowOverlay();
  const int before = MainWeapon();
  // The last argument lets the step buy without a tap, and the overlay is hidden meanwhile.
  UpgradeWeaponStep upgrade(Overlay, Controls, true);
  EXPECT_TRUE(upgrade.KeepWaiting());
  EXPECT_FALSE(Overlay->Owner().ActiveSelf());
  Finish(upgrade);
  EXPECT_NE(MainWeapon(), before);
}

TEST_F(MenuTutorialStepsTest, WithoutItsButtonAStepOpensItsWindowByItself) {
  Launch();
  ShowOverlay();
  ExpectComplaint("GetRef(TutorGOType=OpenEquipmentWindowButton)] Cant find.");
  ExpectComplaint("[OpenEquipmentWindowStep.ForceSkip(...)] errorToReport=[OnStartHandler()] OpenEquipment");
  // A collector added just now knows no controls, so the step can't find its button. It reports
  // that, opens the window itself and is done at the first question.
  OpenEquipmentWindowStep step(Overlay, Overlay->Owner().Add<TutorRefCollector>());
  EXPECT_FALSE(step.KeepWaiting());
  Player.WaitFor("Kit/Arms/Main");
}

class SilentServerTest : public MenuTutorialStepsTest {
 protected:
  SilentServerTest() : MenuTutorialStepsTest({.Tutorial = true}) {}
};

TEST_F(SilentServerTest, TheChestStepOfTheTutorialGivesUpWhenNoAnswerComes) {
  client::AgreeToTerms();
  engine::Scenes::Load(client::FIRST_SCENE);
  Player.WaitFor("StartTutorialPromptPopup", 60);
  ShowOverlay();
  OpenChestTutorialStep step(Overlay, nullptr);
  EXPECT_TRUE(step.KeepWaiting());
  // Drops the listeners once the step is under way, so the completed quest can't reach it and only
  // its patience can end it.
  Quests::DailyQuestsManager::Instance().OnQuestCompleted.Clear();
  // One second before the limit it must still wait. The complaint is expected only from then on,
  // so an earlier one would not be excused.
  Player.Wait(OpenChestTutorialStep::PATIENCE_SEC - 1);
  EXPECT_TRUE(step.KeepWaiting());
  ExpectComplaint("The web server does not answer");
  Finish(step);
  Run(2);
}

}  // namespace

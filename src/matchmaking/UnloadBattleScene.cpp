/*
 * Decides, once the battle's scene has given way to this one, whether the player sees something
 * before the menu loads. ShowResults and ShowAdvert return true when they have taken over the way
 * to the menu, through the results popup or through the advert's callback. On false OnCreated
 * loads the menu at once, so a failure in either doesn't leave the player here.
 */
#include "battle/core/LastFinishedBattleDataContainer.h"
#include "boot/CustomSceneManager.h"
#include "engine/core/App.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "foundation/ExceptionAnalytic.h"
#include "platform/ads/ADSManager.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/widgets/UISounds.h"
#include "ui/progression/battle_results/BattleResultsPopup.h"

using engine::Log;
using GameUI::PopupManager;
using GameUI::PopupType;
using LastBattle = LastFinishedBattleDataContainer;

// Stands in the scene between a battle and the menu, and shows what is due on the way: the results, or an advert.
class UnloadBattleScene : public engine::Component {
 protected:
  void OnCreated() override {
    // Comes first, so that the lines below are logged whatever the battle did with the flag.
    Log::Enabled = true;
    engine::App::ReclaimMemory();
    const BattleLeaveReasonType reason = LastBattle::LastBattleLeaveReason();
    Log::Info(Format("<color=red>[UnloadBattleScene] LastBattleLeaveReason={0}</color>", reason));
    // A reason other than these two, such as an error, gives false and leads straight to the menu.
    const bool waits = reason == BattleLeaveReasonType::EndOfBattle
                           ? ShowResults()
                           : reason == BattleLeaveReasonType::LeaveByUser && ShowAdvert();
    if (!waits) {
      Complete();
    }
  }

 private:
  // The popup loads the menu itself.
  static bool ShowResults() {
    if (!LastBattle::HasValidData()) {
      ExceptionAnalytic::Instance().AddException("[UnloadBattleScene] LastFinishedBattleResultDataBackup is null");
      return false;
    }
    UISounds::PlayMusic();  // unless it has begun below the result already
    const auto popup =
        PopupManager::Instance()->ShowPopup<GameUI::Popups::BattleResultsPopup>(PopupType::BattleResultsPopup);
    // Without a popup nobody would load the menu, so the result tells OnCreated to do it.
    if (popup) {
      popup->Fill(LastBattle::GameMode(), LastBattle::GameScores(), LastBattle::RoomSettings(),
                  LastBattle::LocalPlayerTeam(), LastBattle::AllReceivedByLocalUserBattleRewards());
    }
    return popup != nullptr;
  }

  static bool ShowAdvert() {
    using Vexil::ADS::ADSType;
    // Up before an advert is looked for, and so also when there is none and the menu loads
    // directly.
    PopupManager::Instance()->ShowPopup(PopupType::WaitingPopup);
    // The callback ignores the outcome: the menu follows a failed advert as well. Show must not
    // both return false and call back, or the menu would be loaded twice.
    return ADSManager::HaveAds(ADSType::LeaveBattle) &&
           ADSManager::Show(ADSType::LeaveBattle, [](Vexil::ADS::ShowResult, const std::string&) { Complete(); });
  }

  // Static, so the advert's callback doesn't need this component.
  static void Complete() {
    Log::Info("<color=red>[UnloadBattleScene.Complete] Menu scene will be loaded!</color>");
    CustomSceneManager::Instance().LoadScene(SceneNames::Menu);
  }

  COMPONENT(UnloadBattleScene, engine::Component)
  FIELDS()
};

REGISTER(UnloadBattleScene)

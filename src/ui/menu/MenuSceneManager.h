#pragma once

#include <functional>
#include <memory>
#include <set>
#include <string>

#include "economy/Chests.h"
#include "ui/framework/popups/PopupInfo.h"

namespace GameUI {
class ChestOpeningWindow;
class MainMenuHead;
}  // namespace GameUI
namespace Tutorial::Menu {
class MenuTutorialController;
}

// Runs the menu scene: connects, tells the player his news one after the other, shows the lobby, and goes on looking
// for new levels and chests.
class MenuSceneManager : public engine::Component {
 public:
  // For the next start of the scene, which clears them: the tutorial takes the place of the news.
  inline static bool StartMenuTutorOnMenuLoading = false;
  inline static bool StartFastTutorial = false;
  // How long the lobby waits for an answer of the web server.
  static constexpr float PATIENCE_SEC = 6;

  // Chests that the player opens by himself.
  static bool ShouldIgnoreChest(Chests::ChestType ct);

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnStarted() override;
  void OnDisabled() override;

 private:
  using Step = engine::Routine (MenuSceneManager::*)();

  static void OnRestart();
  void OnSceneChange(const std::string& sceneName);
  void LocalUser_OnLevelChangedEvent();
  void StartMenuTutorial();

  // ---- the news, in MenuSceneManagerNews.cpp
  engine::Routine ProcessPreHomeUISequence();
  engine::Routine Attempt(Step step);
  void ConfirmBattleChestAddition();
  engine::Routine ProcessDailyBonusesPopups();
  engine::Routine ProcessNewDay();
  engine::Routine ProcessNewLeaguePopup();
  engine::Routine ProcessLevelUpdatePopups();
  engine::Routine ProcessNewAvailableEquipmentPopup(int firstLevel);
  engine::Routine ProcessRateUsPopup();
  engine::Routine ProcessDelayedUpgrades();
  engine::Routine ProcessAchievementsRewardPopups();
  engine::Routine ProcessStuckChests();
  std::shared_ptr<InventoryChest> FindStuckChest() const;
  engine::Routine OpenChest(std::shared_ptr<InventoryChest> chest);
  engine::Routine ShowOpenedChests();
  bool IsChestWindowShown() const;
  static bool IsChestWindowFree();
  void CloseChestWindow();
  engine::Routine ProcessDoneSimpleAchievements();
  engine::Routine ProcessFirstWindowShowing();
  engine::Routine ProcessLateRewards();
  engine::Routine ProcessSpecialOffers();
  engine::Routine ProcessSeasonLevelUpPopup();
  // None without its template.
  template <class T = GameUI::PopupInfo>
  engine::Ref<T> Open(GameUI::PopupType type);
  // The same, filled by one of its methods.
  template <class T, class... Parameters, class... Arguments>
  engine::Ref<T> Open(GameUI::PopupType type, void (T::*fill)(Parameters...), const Arguments&... arguments);

  engine::Ref<Tutorial::Menu::MenuTutorialController> _tutorCtrl;
  engine::Ref<GameUI::MainMenuHead> _head;
  engine::Ref<engine::Object> _topNotificationsGO;

  // Of the quests whose offers were loaded; 0 before the first menu of a run. The next ones may come outside the menu.
  inline static std::uint32_t _dayEnd = 0;

  bool _isLeaving = false;
  bool _isFirstWindowShown = false;
  // A level whose confirmation didn't get through is shown again in the next menu, not each second.
  std::set<int> _shownLevelEvents;
  engine::Ref<GameUI::ChestOpeningWindow> _chestWindow;  // while it shows a chest for this
  float _chestPauseSec = 0;                              // grows with each failure
  float _nextChestAttempt = 0;
  float _nextDayAttempt = 0;

  COMPONENT(MenuSceneManager, engine::Component)
  FIELDS(_tutorCtrl, _head, _topNotificationsGO)
};

#pragma once

#include <memory>
#include <optional>
#include <string>

#include "foundation/ComponentSingleton.h"

namespace Tutorial {

namespace Battle {
class BattleTutorialController;
class TutorialBattleManager;
class TutorialBattleNetworkManager;
}  // namespace Battle

// Runs the training battle, in the place that the link to a battle server has in a real one: loads its scene, builds
// the battle, gives it its ticks, and leads to the menu when the steps are done. It asks nothing of any server.
class MainTutorialController : public ComponentSingleton<MainTutorialController> {
 public:
  // From the start of the battle until the menu has started, and while the menu's own tutorial runs.
  bool IsTutorialActive() const { return _isTutorialActive; }
  void SetIsTutorialActive(bool isActive) { _isTutorialActive = isActive; }

  void StartTutorial(bool startMenuTutorAfterGameTutor);
  // The game starts anew.
  void OnRestartGame(const std::string& reason);
  void CleanBattleTutorialData(const std::string& reason);
  // The battle turns automatic fire and aim on. Whoever saves the options meanwhile takes that back first.
  void RestoreOptions();

 protected:
  void OnFrame() override;
  void OnPhysicsStep() override;
  void OnAfterFrame() override;
  void OnQuit() override;

 private:
  struct PlayersOptions {
    std::optional<bool> Autoshot;  // none while the servers forbid it
    bool Autoaim;
  };

  engine::Routine StartUp(bool startMenuTutor);
  engine::Routine LoadPools();
  void ListenToPools(bool listens);
  void OnPoolGroupLoaded() { --_poolsToLoad; }
  void PrepareBattle();
  void TurnHelpsOn();
  void LeaveForMenu(const std::string& reason, bool startMenuTutor);
  void OnSceneChange(const std::string& scene);

  bool _isTutorialActive = false;
  engine::RoutineHandle _startUp;
  int _poolsToLoad = 0;
  std::optional<PlayersOptions> _playersOptions;
  engine::Ref<Battle::BattleTutorialController> _battleTutorCtrl;
  std::shared_ptr<Battle::TutorialBattleNetworkManager> _networkManager;
  std::shared_ptr<Battle::TutorialBattleManager> _battleManager;

  COMPONENT(MainTutorialController, engine::Component)
  FIELDS()
};

}  // namespace Tutorial

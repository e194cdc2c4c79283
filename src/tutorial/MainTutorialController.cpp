/*
 * Takes the player through the training battle and on to the menu. StartUp is a routine that loads
 * the object pools and the scene, builds the battle, turns the aiming helps on and starts the
 * steps; from then on the frame callbacks pass their ticks to the battle. The finished steps and a
 * failed start both go through LeaveForMenu, while a foreign scene change or a restart comes in
 * from outside. All of these end in CleanBattleTutorialData, which empties each member as it takes
 * it, so it can run at any stage and more than once.
 */
#include "tutorial/MainTutorialController.h"

#include "battle/avatar/control/SoldierController.h"
#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/core/BattleServerTimeManager.h"
#include "battle/core/GameGlobalRoutineHost.h"
#include "battle/core/preloading/PreloadingControllersManager.h"
#include "battle/hud/BattleUIManager.h"
#include "boot/CustomSceneManager.h"
#include "data/OptionsManager.h"
#include "data/config/Configuration.h"
#include "engine/assets/Assets.h"
#include "engine/core/App.h"
#include "engine/scenes/Scenes.h"
#include "foundation/ExceptionAnalytic.h"
#include "foundation/Listening.h"
#include "foundation/PoolWrapper.h"
#include "tutorial/TutorialConfiguration.h"
#include "tutorial/battle/BattleTutorialController.h"
#include "tutorial/battle/TutorialBattleManager.h"
#include "tutorial/battle/TutorialBattleNetworkManager.h"
#include "tutorial/battle/TutorialInGameUI.h"
#include "ui/menu/MenuSceneManager.h"

namespace Tutorial {

REGISTER(MainTutorialController)

using GameUI::Battle::BattleUIManager;

namespace {

constexpr GroupKey POOLS[] = {GroupKey::Characters, GroupKey::WeaponEffects, GroupKey::MapItems};

void Tell(const std::string& what, bool startMenuTutor) {
  engine::Log::Info(Format("[BATTLE LYFECIRCLE] {0} startMenuTutorAfterGameTutor={1}", what, startMenuTutor));
}

}  // namespace

// ---- the start

void MainTutorialController::StartTutorial(bool startMenuTutorAfterGameTutor) {
  Tell("StartTutorial", startMenuTutorAfterGameTutor);
  // LeaveForMenu doesn't clear this flag, so a new start is also refused until a scene change seen
  // here, a restart or SetIsTutorialActive clears it.
  if (_isTutorialActive) {
    return engine::Log::Error("[MainTutorialController.StartTutorial] Tutorial is already active!");
  }
  StopRoutine(_startUp);
  _startUp = StartRoutine(StartUp(startMenuTutorAfterGameTutor));
}

engine::Routine MainTutorialController::StartUp(bool startMenuTutor) {
  Tell("Tutorial start-up has begun.", startMenuTutor);
  _isTutorialActive = true;
  // Listened to from the very beginning, so a change to another scene also ends a start-up that is
  // still loading.
  SetListening(true, CustomSceneManager::Instance().OnSceneChange, this, &MainTutorialController::OnSceneChange);
  try {
    co_await LoadPools();
    Tell("PoolWrapper is ready!", startMenuTutor);
    const auto load = CustomSceneManager::Instance().LoadSceneAsync(SceneNames::Training);
    // Thrown so that a missing scene takes the same way out as other failures: reported below,
    // then on to the menu.
    if (load == nullptr) {
      throw engine::InvalidOperation("The training's scene can't be loaded");
    }
    co_await load;
    Tell(Format("Scene {0} is loaded!", SceneNames::Training), startMenuTutor);
    PrepareBattle();
    Tell("Tutorial BattleManager and BattleNetworkManager are prepared!", startMenuTutor);
    co_await engine::NextFrame();

    // The options are touched only after the battle has been built, so a failure before this
    // leaves them as the player set them.
    TurnHelpsOn();
    _battleTutorCtrl->StartBattleTutor([this, startMenuTutor] {
      Tell("Tutorial is finished!", startMenuTutor);
      LeaveForMenu("BattleTutorial is finished!", startMenuTutor);
    });
    Tell("Tutorial is started!", startMenuTutor);
  } catch (const std::exception& error) {
    ExceptionAnalytic::Instance().AddException("[MainTutorialController.StartTutorial] {0}", error.what());
    // The player still gets to the menu, and its tutorial still follows if it was asked for.
    LeaveForMenu("BattleTutorial could not start!", startMenuTutor);
  }
}

engine::Routine MainTutorialController::LoadPools() {
  // The count and the listeners are set up before any pool begins, so a pool that finishes at once
  // is counted too. It starts at 3, each loaded group takes one off, and the wait below ends at 0.
  _poolsToLoad = std::size(POOLS);
  PoolWrapper::Instance().Init();
  ListenToPools(true);
  for (const GroupKey key : POOLS) {
    PoolWrapper::Instance()[key]->InitializeContent();
  }
  co_await engine::While([this] { return _poolsToLoad > 0; });
  ListenToPools(false);
}

void MainTutorialController::ListenToPools(bool listens) {
  for (const GroupKey key : POOLS) {
    SetListening(listens, PoolWrapper::Instance()[key]->OnLoadAll, this, &MainTutorialController::OnPoolGroupLoaded);
  }
}

// The order matters. The cloned root supplies the step controller and the routine host, the
// network manager is built on these and creates the battle, and the battle must exist before the
// steps are initialised with it.
void MainTutorialController::PrepareBattle() {
  BattleUIManager::Create();
  const engine::Ref<engine::Object> root = engine::Clone(engine::Assets::Load<engine::Object>("Battle/GameTutorial"));
  _battleTutorCtrl = root->Get<Battle::BattleTutorialController>();
  _networkManager =
      BattleNetworkManager::Create<Battle::TutorialBattleNetworkManager>(root, root->Get<GameGlobalRoutineHost>());
  _battleManager = std::static_pointer_cast<Battle::TutorialBattleManager>(
      _networkManager->CreateBattleManager(TutorialConfiguration::TutorialRoomSettings()));
  // The battle gets the enemies' models before the game state is requested.
  _battleManager->SetTutorialEnemiesModelsReferences(_battleTutorCtrl->FirstEnemy(), _battleTutorCtrl->SecondEnemy());
  // A plain pointer is passed, which keeps nothing alive; CleanBattleTutorialData therefore holds
  // the network manager until after StopWork.
  BattleServerTimeManager::Instance().StartWork(_networkManager.get());
  _networkManager->RequestCurrentGameState();
  _battleTutorCtrl->Init(*_battleManager, *BattleUIManager::Instance());
  _battleManager->SpawnLocalPlayer();

  Battle::TutorialInGameUI& ui = *_battleTutorCtrl->TutorialInGameUI();
  // The battle opens with the HUD, crosshair, panels and weapon buttons hidden.
  ui.SetHUDTotalVisibility(false);
  ui.SetCrosshairVisibility(false);
  ui.SetLeftTopPanelVisibility(false);
  ui.SetInGameMessagesPanelVisibility(false);
  ui.SetWeaponBtnActiveState(false);
  ui.SetGrenadeBtnActiveState(false);
  // Needs the local player, so it comes after SpawnLocalPlayer.
  _battleManager->LocalPlayer()->SoldierController()->SetWeaponCameraEnabled(false);
}

// ---- the player's options

// While automatic fire is forbidden his choice can't be read, and nothing would come of changing it.
void MainTutorialController::TurnHelpsOn() {
  // Saved before anything is changed. A player with both helps off is saved as false and false,
  // plays with both on, and gets both off again.
  _playersOptions = {std::nullopt, OptionsManager::EnableAutoaim()};
  if (Configuration::CanUserChangeAutoShot()) {
    _playersOptions->Autoshot = OptionsManager::EnableAutoshot();
    OptionsManager::SetEnableAutoshot(true);
  }
  OptionsManager::SetEnableAutoaim(true);
}

void MainTutorialController::RestoreOptions() {
  // The exchange makes a second call do nothing. Otherwise a later cleaning would overwrite a
  // choice the player has made since the first.
  if (const std::optional<PlayersOptions> options = std::exchange(_playersOptions, std::nullopt)) {
    if (options->Autoshot) {
      OptionsManager::SetEnableAutoshot(*options->Autoshot);
    }
    OptionsManager::SetEnableAutoaim(options->Autoaim);
  }
}

// ---- the ticks. Each holds the battle, which may be left from inside.

void MainTutorialController::OnFrame() {
  // Null before PrepareBattle and after the cleaning; the ticks then do nothing.
  if (const auto battle = _battleManager) {
    battle->CustomUpdate();
  }
}

void MainTutorialController::OnPhysicsStep() {
  if (const auto battle = _battleManager) {
    battle->CustomFixedUpdate();
  }
}

void MainTutorialController::OnAfterFrame() {
  if (const auto battle = _battleManager) {
    battle->CustomLateUpdate();
  }
}

// ---- the end

void MainTutorialController::LeaveForMenu(const std::string& reason, bool startMenuTutor) {
  // The cleaning comes first because it stops listening to scene changes. Otherwise loading the
  // menu would reach OnSceneChange and clear _isTutorialActive, which has to last into the menu.
  CleanBattleTutorialData(reason);
  // Set before the menu is loaded, as it is read during that loading.
  MenuSceneManager::StartMenuTutorOnMenuLoading = startMenuTutor;
  CustomSceneManager::Instance().LoadScene(SceneNames::Menu);
}

// Somebody else leads the player away, such as the owner of his squad, who calls him to a battle.
void MainTutorialController::OnSceneChange(const std::string& scene) {
  // The change to the training's own scene is part of the start-up and must not end it.
  if (scene != SceneNames::Training) {
    _isTutorialActive = false;
    CleanBattleTutorialData("The scene changes to " + scene);
  }
}

void MainTutorialController::OnRestartGame(const std::string& reason) {
  _isTutorialActive = false;
  // The menu would take it for an order of the next log-in.
  MenuSceneManager::StartMenuTutorOnMenuLoading = false;
  CleanBattleTutorialData(reason);
}

void MainTutorialController::OnQuit() {
  // Quitting restores the options but doesn't clean the battle.
  RestoreOptions();
  ComponentSingleton::OnQuit();
}

// The scene's objects go with the scene.
void MainTutorialController::CleanBattleTutorialData(const std::string& reason) {
  CustomSceneManager::Instance().OnSceneChange.Remove(this, &MainTutorialController::OnSceneChange);
  // The steps stop first, while the battle and network they work with still exist.
  if (const auto steps = std::exchange(_battleTutorCtrl, nullptr)) {
    steps->StopBattleTutor();
  }
  // Kept in a local of the whole method, not just of an if, so that it outlives StopWork below.
  const auto network = std::exchange(_networkManager, nullptr);
  if (network != nullptr) {
    network->Clean();
  }
  if (const auto battle = std::exchange(_battleManager, nullptr)) {
    battle->Clean();
  }
  // Asked first, as the cleaning may come when there is no such instance.
  if (BattleServerTimeManager::HasInstance()) {
    BattleServerTimeManager::Instance().StopWork();
  }
  PreloadingControllersManager::Instance().CleanUp();
  // Ends a start-up that is still waiting, which would otherwise go on to build a battle after the
  // player has left. When the start fails, this is reached from within that same routine.
  StopRoutine(_startUp);
  RestoreOptions();
  engine::App::ReclaimMemory();
  engine::Log::Info("[BATTLE LYFECIRCLE] Tutorial battle data is cleaned! reason=" + reason);
}

}  // namespace Tutorial

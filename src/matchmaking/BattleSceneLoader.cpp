/*
 * Runs the load of a battle map and the preloading of battle items side by side. LoadScene starts
 * both and holds the map back, ActivateWhenReady releases it when both are ready, and
 * PrepareLoadedScene then builds the battle and calls the stored handler. The map name, modes and
 * handler wait in fields between these steps.
 */
#include "matchmaking/BattleSceneLoader.h"

#include "battle/core/GameGlobalRoutineHost.h"
#include "battle/core/preloading/PreloadingControllersManager.h"
#include "battle/hud/BattleUIManager.h"
#include "boot/CustomSceneManager.h"
#include "engine/assets/Assets.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "foundation/ExceptionAnalytic.h"
#include "matchmaking/BattleServerConnectionController.h"
#include "matchmaking/RoomSettingsResponse.h"
#include "platform/analytics/Analytic.h"

using Vexil::Analytic::Analytic;

bool BattleSceneLoader::LoadScene(const std::string& mapSystemName, GameModeType gameMode, BattleAIMode aiMode,
                                  LoadedHandler onSceneLoaded) {
  engine::Log::Info(
      Format("<color=white>[BattleSceneLoader.LoadScene]</color> _mapSystemName={0}, gameMode={1}, aiMode={2}",
             mapSystemName, gameMode, aiMode));
  if (mapSystemName.empty()) {
    ExceptionAnalytic::Instance().AddException(
        "[BattleSceneLoader.LoadScene] Cant load battle scene. MapSystemName is null or empty! gameMode={0}", gameMode);
    return false;
  }
  _mapSystemName = mapSystemName;
  _gameMode = gameMode;
  _aiMode = aiMode;
  _onSceneLoaded = std::move(onSceneLoaded);
  PreloadingControllersManager::Instance().DoLoad();
  CustomSceneManager& scenes = CustomSceneManager::Instance();
  // The callback keeps a bare pointer to this loader, which must therefore outlive the load.
  const auto load = scenes.LoadSceneAsync(mapSystemName, [this](engine::Scene&) { PrepareLoadedScene(); });
  if (load == nullptr || load->Done()) {
    return false;
  }
  // Must come before the routine starts, which takes a finished load for a failed one.
  load->SetAllowActivation(false);
  _check = scenes.StartRoutine(ActivateWhenReady(load));
  return true;
}

void BattleSceneLoader::Cancel() {
  _onSceneLoaded = nullptr;
  if (CustomSceneManager::HasInstance()) {
    CustomSceneManager::Instance().StopRoutine(_check);
  }
}

// The operation is taken by value, so the suspended routine shares its ownership, and the
// reference in the wait below stays valid.
engine::Routine BattleSceneLoader::ActivateWhenReady(std::shared_ptr<engine::SceneOperation> load) {
  constexpr float READY = 0.9f;
  // Done is checked as well, because a load that fails early may not reach the needed progress and
  // the wait would go on forever.
  co_await engine::Until([&load] { return load->Progress() >= READY || load->Done(); });
  if (load->Done()) {  // nothing has allowed its activation, so it has failed
    BattleServerConnectionController::Instance()->LeaveRoomByError("The room's map can't be read");
    co_return;
  }
  // The map is ready by now, but the preloading begun in LoadScene may still be running.
  co_await engine::Until([] { return PreloadingControllersManager::Instance().IsAllNecessaryItemsIsLoaded(); });
  load->SetAllowActivation(true);
}

void BattleSceneLoader::PrepareLoadedScene() {
  // Moved out of the field before use, so it runs once at most and stays alive even if it calls
  // Cancel or starts another load. An empty one means that Cancel came first.
  const LoadedHandler onSceneLoaded = std::exchange(_onSceneLoaded, nullptr);
  if (!onSceneLoaded) {
    return CustomSceneManager::Instance().LoadScene(SceneNames::Menu);
  }
  GameUI::Battle::BattleUIManager::Create();
  const char* path = RoomSettingsResponse::IsClientSimulated(_aiMode) ? "Battle/GameAI" : "Battle/Game";
  const engine::Ref<engine::Object> root = engine::Clone(engine::Assets::Load<engine::Object>(path));
  Analytic::MapStarted(_mapSystemName, _gameMode);
  Analytic::AddFirstEntranceEvent(Analytic::FirstEntranceStep::Complete, _mapSystemName);
  // Called last, so that the handler finds the battle's interface and root already made.
  onSceneLoaded(root, root->Get<GameGlobalRoutineHost>());
}

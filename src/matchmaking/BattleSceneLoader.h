#pragma once

#include <functional>
#include <memory>
#include <string>

#include "data/config/GameModeType.h"
#include "engine/core/Routine.h"

class GameGlobalRoutineHost;
enum class BattleAIMode;
namespace engine {
class Object;
class SceneOperation;
}  // namespace engine

// Loads a map, shows it only when all that its battle needs is loaded too, and puts the battle's root into it.
class BattleSceneLoader {
 public:
  using LoadedHandler =
      std::function<void(const engine::Ref<engine::Object>& gameRoot, const engine::Ref<GameGlobalRoutineHost>& host)>;

  // False when the load can't begin. When it fails later, the player leaves the room.
  bool LoadScene(const std::string& mapSystemName, GameModeType gameMode, BattleAIMode aiMode,
                 LoadedHandler onSceneLoaded);
  // There is no battle any more: a map that still arrives leads to the menu.
  void Cancel();

 private:
  static engine::Routine ActivateWhenReady(std::shared_ptr<engine::SceneOperation> load);
  void PrepareLoadedScene();

  std::string _mapSystemName;
  GameModeType _gameMode{};
  BattleAIMode _aiMode{};
  LoadedHandler _onSceneLoaded;
  engine::RoutineHandle _check;
};

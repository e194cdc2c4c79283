#pragma once

#include "battle/core/BattleFwd.h"
#include "battle/core/bomb/BombCodes.h"

namespace engine {
class Object;
}

namespace GameLogic::GameMods::Bomb {

// What the one bomb of a battle is doing, and in whose hands. The server's order of events is trusted.
class BombObject {
 public:
  BombState State() const { return _state; }
  bool Captured() const { return _state == BombState::Captured; }
  bool Droped() const { return _state == BombState::Droped; }
  // Who carries, plants or defuses it; else none.
  const BattlePlayerRef& Bearer() const { return _bearer; }
  // Where it is: its carrier, else its model.
  engine::Ref<engine::Object> Transform() const;
  void SetModel(const engine::Ref<engine::Object>& model) { _model = model; }

  void Reset() { Set(BombState::None); }
  void Capture(const BattlePlayerRef& player) { Set(BombState::Captured, player); }
  void Drop() { Set(BombState::Droped); }
  void DeploymentStartRequest() { _state = BombState::Deployment; }
  void DeploymentInteruptRequest() { _state = BombState::Captured; }
  void Deploy() { Set(BombState::Activated); }
  void DefusionStartRequest(const BattlePlayerRef& player) { Set(BombState::Defusion, player); }
  void DefusionInteruptRequest() { Set(BombState::Activated); }
  void Desactivate() { Set(BombState::Disactivated); }
  void Explode() { _state = BombState::Exploded; }

 private:
  void Set(BombState state, const BattlePlayerRef& bearer = nullptr) {
    _state = state;
    _bearer = bearer;
  }

  engine::Ref<engine::Object> _model;
  BombState _state = BombState::None;
  BattlePlayerRef _bearer;
};

}  // namespace GameLogic::GameMods::Bomb

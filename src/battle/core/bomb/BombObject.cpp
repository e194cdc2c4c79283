/*
 * Gives the carrier's object while the bomb is carried, otherwise the model.
 */
#include "battle/core/bomb/BombObject.h"

#include "battle/avatar/players/IBattlePlayer.h"

engine::Ref<engine::Object> GameLogic::GameMods::Bomb::BombObject::Transform() const {
  return Captured() && _bearer ? _bearer->Owner() : _model;
}

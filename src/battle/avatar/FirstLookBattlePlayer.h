/*
 * Declares a component that offers two events, one about grenades and one about weapons.
 */
#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"

// Declarations suffice, since the events name these only as references.
class BattleGrenade;
class BattleWeapon;

// The player himself in a battle.
class FirstLookBattlePlayer : public engine::Component {
 public:
  engine::Event<const BattleGrenade&> OnLaunchGrenade;
  engine::Event<const BattleWeapon&> OnPickedDroppedWeaponEvent;

  COMPONENT(FirstLookBattlePlayer, engine::Component)
  FIELDS()
};

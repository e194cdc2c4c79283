/*
 * Copies a received shot event into the plain shot value, substituting a default-constructed
 * target when the event names none.
 */
#include "battle/units/BattleUnitShotData.h"

#include "network/realtime/battle/CombatEvents.h"

BattleUnitShotData::BattleUnitShotData(const Vexil::Network::Nexar::Battle::Event::BattleUnitShotEvent& event)
    : BattleUnitShotData(event.ShotOrigin, event.HitPoint, event.HitNormal, event.WeaponType,
                         event.ShotTarget.value_or(BattleUnitShotTarget())) {}

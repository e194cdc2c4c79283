/*
 * Text forms of the hits.
 */
#include "network/realtime/battle/ShotTarget.h"

#include "engine/text/Format.h"

std::string ShotTarget::ToText() const {
  // HitZone is a plain byte whose meaning depends on the target type, so both of its places get
  // the same value; TargetType goes in as the enum and as its number.
  return Format(
      "[ShotTarget] TargetID:{0} ItemTimeStamp:{1} HealthDamage:{2} EnergyDamage:{3} HitZone:{4}={5} "
      "TargetType:{6}={7}",
      TargetID, ItemTimeStamp, HealthDamage, EnergyDamage, HitZone, HitZone, TargetType, static_cast<int>(TargetType));
}

std::string BattleUnitShotTarget::ToText() const {
  return Format("[BattleUnitShotTarget] TargetID={0}, TargetType={1}, HitZone={2}, HealthDamage={3}, EnergyDamage={4}",
                TargetID, TargetType, HitZone, HealthDamage, EnergyDamage);
}

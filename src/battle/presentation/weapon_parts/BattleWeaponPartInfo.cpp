/*
 * Copies a part's identity to another object, reusing the component already there if any, then
 * destroys itself, so it must not be used after MoveInfo.
 */
#include "battle/presentation/weapon_parts/BattleWeaponPartInfo.h"

REGISTER(BattleWeaponPartInfo)

void BattleWeaponPartInfo::MoveInfo(const engine::Ref<engine::Object>& target) {
  const engine::Ref<BattleWeaponPartInfo> known = target->Get<BattleWeaponPartInfo>();
  BattleWeaponPartInfo& heir = known ? *known : *target->Add<BattleWeaponPartInfo>();
  heir._systemName = _systemName;
  heir._type = _type;
  heir._mark = _mark;
  engine::DestroyNow(this);
}

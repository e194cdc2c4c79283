#pragma once

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/presentation/item_views/BaseGrenadeViewController.h"
#include "battle/presentation/weapon_views/BaseWeaponViewController.h"
#include "battle/units/placement/PlacerObject.h"

namespace test {

// All that shows in the player's own hands: one thing at most. The ghost of a turret only counts beside a weapon.
inline std::vector<std::string> ThingsInHand(const FirstLookBattlePlayer& player) {
  std::vector<std::string> things;
  for (const auto& thing : player.GetAllInDescendants<IItemAnimator>()) {
    things.push_back(dynamic_cast<const engine::Component&>(*thing).Name());
  }
  for (const auto& grenade : player.GetAllInDescendants<BaseGrenadeViewController>()) {
    things.push_back(grenade->Name());
  }
  if (player.GetInDescendants<BaseWeaponViewController>() && engine::Object::FindFirst<PlacerObject>()) {
    things.emplace_back("ghost");
  }
  return things;
}

}  // namespace test

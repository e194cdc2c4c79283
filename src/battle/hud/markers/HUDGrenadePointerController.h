#pragma once

#include <string>
#include <vector>

#include "battle/hud/markers/HUDPointerPool.h"
#include "engine/math/Colour.h"

namespace GameUI::Battle::HUD {

// Warns of a grenade, with its picture.
class HUDGrenadeUIPointerWrapper : public HUDUIPointerToWorld {
 public:
  // A grenade that the template doesn't list has no picture.
  void SetGrenade(const std::string& grenadeSystemName);

 private:
  struct GrenadeViewData {
    std::string _systemName;
    engine::Colour _spriteColor{1, 1, 1, 1};
    FIELDS(_systemName, _spriteColor)
  };

  engine::Ref<engine::SpriteWidget> _grenadeSprite;
  std::vector<GrenadeViewData> _grenadeSpriteViewData;

  COMPONENT(HUDGrenadeUIPointerWrapper, HUDUIPointerToWorld)
  FIELDS(_grenadeSprite, _grenadeSpriteViewData)
};

// The markers of grenades, by the ids of their units.
class HUDGrenadePointerController : public HUDPointerPool {
 public:
  // Does nothing while the HUD is hidden.
  void AddPointer(std::int64_t grenadeID, const engine::Ref<engine::Object>& grTr, const std::string& grenadeSystemName,
                  float delayInSec);
  void UpdatePointerVisibility(std::int64_t grenadeID, bool visible);

  COMPONENT(HUDGrenadePointerController, HUDPointerPool)
  FIELDS()
};

}  // namespace GameUI::Battle::HUD

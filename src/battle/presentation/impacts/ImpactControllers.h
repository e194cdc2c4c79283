#pragma once

#include <map>
#include <string>
#include <string_view>

#include "battle/units/combat/BaseImpactController.h"
#include "engine/core/Object.h"
#include "network/realtime/battle/ShotTarget.h"

class BoneShaker;

namespace Battle {

// The impacts on the local player: a flashbang makes his ears ring. The others show through the controller's events.
class FirstlLookImpactController : public BaseImpactController {
 public:
  using BaseImpactController::BaseImpactController;

 protected:
  void OnActivateNewEffect(ImpactType type, std::uint8_t value) override;
};

// The impacts on a remote player: he burns, bleeds or is poisoned for all to see, and flinches when hit.
class ThirdlLookImpactController : public BaseImpactController {
 public:
  ThirdlLookImpactController(BaseCombatUnit& owner, const engine::Ref<engine::Object>& characterObject,
                             float serverResponseCheckoutTime, bool preloadAll);

  static PlayerHitZone GetHitZone(std::string_view boneName);
  // Empty for the types that show nothing.
  static std::string ImpactTypeToEffectName(ImpactType type);

  void EnableController();
  void DisableController() override;
  void Hit(PlayerHitZone hitZone, const engine::Vec3& hitDirection);

 protected:
  void OnActivateNewEffect(ImpactType type, std::uint8_t value) override;

 private:
  bool TryLoadAndCache(ImpactType type);

  engine::Ref<engine::Object> _characterObject;
  std::map<PlayerHitZone, engine::Ref<BoneShaker>> _impactParts;
};

}  // namespace Battle

#pragma once

#include "battle/presentation/item_views/BaseGrenadeViewController.h"
#include "battle/presentation/weapon_parts/LODGroupInfo.h"
#include "foundation/TransformVersion.h"

// The grenade in the hand of a character. The callbacks of showing and hiding are never called.
class ThirdLookGrenadeViewController : public BaseGrenadeViewController, public ILODManager {
 public:
  bool IsThirdLookController() const override { return true; }
  void ShowGrenade(Callback onShown) override;
  void HideGrenade(Callback onHidden) override;
  // Throws: it has no hands.
  void EnableSkin(SkinType type) override;

  LODGroupInfo& ActiveLODGroupInfo();
  // Outside a battle it shows its best level of detail.
  void UpdateRender(bool state);
  void InitLODGroup() override;

 private:
  TransformVersion _thirdLookTransformVersion;
  std::optional<LODGroupInfo> _lodGroupInfo;

  COMPONENT(ThirdLookGrenadeViewController, BaseGrenadeViewController, ILODManager)
  FIELDS(FIELD_AS(_thirdLookTransformVersion, "thirdLookTransformVersion"))
};

/*
 * Shows and hides a character's grenade at once, without an animation to wait for. Both switch the
 * object and its level of detail group together, and showing also restores the pose in the hand.
 */
#include "battle/presentation/item_views/ThirdLookGrenadeViewController.h"

#include "battle/presentation/loaders/TextureLoadManager.h"
#include "foundation/Utils.h"

REGISTER(ThirdLookGrenadeViewController)

void ThirdLookGrenadeViewController::ShowGrenade(Callback) {
  Owner().SetActive(true);
  Owner().SetLocalPosition(_thirdLookTransformVersion.position);
  Owner().SetLocalRotation(_thirdLookTransformVersion.rotation);
  ActiveLODGroupInfo().GroupState(true);
}
void ThirdLookGrenadeViewController::HideGrenade(Callback) {
  Owner().SetActive(false);
  ActiveLODGroupInfo().GroupState(false);
}
void ThirdLookGrenadeViewController::EnableSkin(SkinType) {
  throw engine::InvalidOperation("Enable skin feature is not available for third look weapon view! see Cloth model");
}

LODGroupInfo& ThirdLookGrenadeViewController::ActiveLODGroupInfo() {
  // Made from the owner at first use, unless InitLODGroup has already done so.
  return _lodGroupInfo ? *_lodGroupInfo : _lodGroupInfo.emplace(Owner());
}
void ThirdLookGrenadeViewController::UpdateRender(bool state) {
  if (!TextureLoadManager::GetTextureLoadMode(true)) {
    ActiveLODGroupInfo().ForceBest(state);
  }
}
void ThirdLookGrenadeViewController::InitLODGroup() {
  // Takes the place of an info made earlier, so later calls work with the new group.
  _lodGroupInfo.emplace(Owner(), Vexil::Utils::CreateLODGroup(Owner(), {0.8f, 0}));
}

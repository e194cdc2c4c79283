/*
 * Puts a weapon view into a character's right hand and switches it on and off there, with no
 * animation of its own. Attaching sets the parent and then the pose, showing writes the pose
 * again, and the level of detail info follows the weapon's visibility. The two variants below run
 * the same steps and repeat them for a second object, a left hand view or a shield. That object
 * hangs elsewhere on the character, so the state of the main object doesn't reach it.
 */
#include "battle/presentation/third_look/ThirdLookWeaponViewController.h"

#include "battle/avatar/appearance/ICharacterSkinner.h"
#include "battle/presentation/loaders/TextureLoadManager.h"
#include "battle/presentation/weapon_parts/WeaponPartViewController.h"
#include "battle/presentation/weapon_parts/WeaponViewStateContext.h"
#include "foundation/GameLayers.h"
#include "foundation/Utils.h"

REGISTER(ThirdLookWeaponViewController)
REGISTER(DoubleHandedWeaponViewController)
REGISTER(ThirdLookWeaponWithShieldViewController)

using Vexil::Utils;

void ThirdLookWeaponViewController::OnCreated() {
  BaseWeaponViewController::OnCreated();
  _context = std::make_shared<WeaponViewStateContext>(false, RotationCorrection());
}
int ThirdLookWeaponViewController::GetWeaponLayer() const {
  return GameLayers::IGNORE_PHYSICS;
}

engine::Ref<engine::Animator> ThirdLookWeaponViewController::Animator() const {
  // The character's animator moves the arms and the weapon with them, so a caller that gets here
  // has taken this view for one with its own animator.
  throw engine::InvalidOperation(
      "You try to get animator from third look weapon view! but now this feature is not available");
}
void ThirdLookWeaponViewController::Inspect() {
  throw engine::InvalidOperation("A third look weapon view can't be inspected");
}
void ThirdLookWeaponViewController::EnableSkin(SkinType) {
  throw engine::InvalidOperation("Enable skin feature is not available for third look weapon view! see Cloth model");
}

// The callback is dropped without a call, so nothing may wait for it. The pose is written again at
// every show, which undoes whatever moved the object since it was attached.
void ThirdLookWeaponViewController::ShowWeapon(Callback) {
  Owner().SetActive(true);
  ApplyTransformVersion();
  ActiveLODGroupInfo().GroupState(true);
}
void ThirdLookWeaponViewController::HideWeapon(Callback) {
  Owner().SetActive(false);
  ActiveLODGroupInfo().GroupState(false);
}
void ThirdLookWeaponViewController::OnPop() {
  // Its last owner may have hidden it, and the next one may be the ground.
  BaseWeaponViewController::OnPop();
  ActiveLODGroupInfo().ResetForce();
}

// The parent comes first: the pose is local, so it has to be read in the space of the hand and not
// of the former parent.
void ThirdLookWeaponViewController::OnAttachToCharacter(const ICharacterContainer& container) {
  Owner().SetParent(container.rightHand(), false);
  ApplyTransformVersion();
}
void ThirdLookWeaponViewController::ApplyTransformVersion() {
  Owner().SetLocalPosition(_thirdLookTransformVersion.position);
  Owner().SetLocalRotation(_thirdLookTransformVersion.rotation);
}

// Made at the first request from the LOD group on the object, unless InitLODGroup has filled it
// before. Callers therefore need no check and no order of calls.
LODGroupInfo& ThirdLookWeaponViewController::ActiveLODGroupInfo() {
  return _lodGroupInfo ? *_lodGroupInfo : _lodGroupInfo.emplace(Owner(), Get<engine::LodGroup>());
}
void ThirdLookWeaponViewController::UpdateRender(bool state) {
  if (!TextureLoadManager::GetTextureLoadMode(true)) {
    ActiveLODGroupInfo().ForceBest(state);
  }
  // A slot without an attached part yields null and is passed over.
  for (const auto& [type, slot] : _weaponSlots) {
    if (const engine::Ref<WeaponPartViewController> part = slot.CurrentAttachedPartView()) {
      part->BestRender(true);
    }
  }
}
// Builds a new LOD group and replaces any info that ActiveLODGroupInfo made earlier, so later
// calls work on the new group.
void ThirdLookWeaponViewController::InitLODGroup() {
  _lodGroupInfo.emplace(Owner(), Utils::CreateLODGroup(Owner(), {0.8f, 0}));
}

// ---- both hands

bool DoubleHandedWeaponViewController::VisualState() const {
  // Visible only when both models are. _leftHandView is used without a check throughout this
  // class, so the field has to be set.
  return ThirdLookWeaponViewController::VisualState() && _leftHandView->VisualState();
}
void DoubleHandedWeaponViewController::SetVisualState(bool visible) {
  ThirdLookWeaponViewController::SetVisualState(visible);
  _leftHandView->SetVisualState(visible);
}
void DoubleHandedWeaponViewController::ShowWeapon(Callback onShow) {
  ThirdLookWeaponViewController::ShowWeapon(std::move(onShow));
  // The left view would drop a callback as well, so it gets none.
  _leftHandView->ShowWeapon(nullptr);
}
void DoubleHandedWeaponViewController::HideWeapon(Callback onHide) {
  ThirdLookWeaponViewController::HideWeapon(std::move(onHide));
  _leftHandView->HideWeapon(nullptr);
}
// The left view is parented here by hand, since its own OnAttachToCharacter would put it into the
// right hand too. Its pose is still its own, not that of the main model.
void DoubleHandedWeaponViewController::OnAttachToCharacter(const ICharacterContainer& container) {
  ThirdLookWeaponViewController::OnAttachToCharacter(container);
  _leftHandView->Owner().SetParent(container.leftHand(), false);
  _leftHandView->ApplyTransformVersion();
}
// The left model hangs on the character's left hand by now. It is switched off and brought back
// under the main object before that goes to the pool; otherwise it would stay behind on the
// character.
void DoubleHandedWeaponViewController::AddToPool() {
  engine::Object& left = _leftHandView->Owner();
  left.SetActive(false);
  left.SetParent(Owner(), false);
  left.SetLocalPosition({});
  left.SetLocalRotation({});
  ThirdLookWeaponViewController::AddToPool();
}

// ---- with a shield

void ThirdLookWeaponWithShieldViewController::SetShield(const engine::Ref<engine::Object>& shield) {
  // This view owns its shield. Setting the same one again must not destroy it, while a different
  // one, or null, ends the old one.
  if (_shield && _shield != shield) {
    engine::Destroy(_shield);
  }
  _shield = shield;
}
void ThirdLookWeaponWithShieldViewController::SetVisualState(bool visible) {
  ThirdLookWeaponViewController::SetVisualState(visible);
  Utils::ChangeGameObjectActiveState(_shield, visible);
}
void ThirdLookWeaponWithShieldViewController::ShowWeapon(Callback onShow) {
  ThirdLookWeaponViewController::ShowWeapon(std::move(onShow));
  Utils::ChangeGameObjectActiveState(_shield, true);
}
void ThirdLookWeaponWithShieldViewController::HideWeapon(Callback onHide) {
  ThirdLookWeaponViewController::HideWeapon(std::move(onHide));
  Utils::ChangeGameObjectActiveState(_shield, false);
}
void ThirdLookWeaponWithShieldViewController::OnSendToPool() {
  // The shield is only switched off, not destroyed: _shield still holds it, until SetShield brings
  // another.
  ThirdLookWeaponViewController::OnSendToPool();
  Utils::ChangeGameObjectActiveState(_shield, false);
}

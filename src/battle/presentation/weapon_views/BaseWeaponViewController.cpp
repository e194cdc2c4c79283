/*
 * Swaps parts and skins on a weapon's model and ejects the shells of its shots. Attach hands a
 * skin to _skin and other types to their slot: the part is taken from the pool, its way of
 * mounting is checked, and then it is hung in the slot. The shared context is told afterwards.
 * Skins work through an event: _skin reports a change, and ShowSkin puts its materials on the
 * renderers. On the way to the pool, AddToPool clears the slots and OnSendToPool resets the skin.
 */
#include "battle/presentation/weapon_views/BaseWeaponViewController.h"

#include <algorithm>

#include "battle/presentation/animator_events/WeaponDescription.h"
#include "battle/presentation/effects/BattleEffectManager.h"
#include "battle/presentation/weapon_parts/WeaponPartViewController.h"
#include "battle/presentation/weapon_parts/WeaponViewStateContext.h"
#include "battle/weapons/BattleWeaponParts.h"
#include "data/config/Configuration.h"
#include "engine/animation/Animator.h"
#include "engine/core/Layers.h"
#include "engine/core/Log.h"
#include "engine/render/Particles.h"
#include "foundation/ExceptionAnalytic.h"
#include "foundation/PoolWrapper.h"
#include "foundation/Utils.h"

REGISTER(BaseWeaponViewController)

using ObjectRef = engine::Ref<engine::Object>;
using PartRef = engine::Ref<WeaponPartViewController>;

namespace {
// Serves both as the asset's name under WeaponParts/ and as the name that PrepareSlot gives the
// clone.
const std::string OPTIC_ADAPTER = "666";

// The match is case-sensitive and may sit anywhere in the name: "body_paintpart_1" takes paint,
// "PaintPart" doesn't.
bool TakesPaint(const engine::Renderer& renderer) {
  return renderer.Name().find("paintpart") != std::string::npos;
}
}  // namespace

void BaseWeaponViewController::OnCreated() {
  // Subscribed before Init, so that a change raised in there would already reach ShowSkin.
  _skin.OnChanged.Add(this, &BaseWeaponViewController::ShowSkin);
  if (!Configuration::LoadingTextureViewByMaterial() && HasRenderers("InitBaseMaterial")) {
    _skin.Init(_renderController->All());
  }
}
void BaseWeaponViewController::Start() {
  _skin.LoadTextures(_textureController, IsThirdLookController());
}
// Start is virtual, so a derived view's own start runs again too.
void BaseWeaponViewController::ReinitView() {
  ResetSkinToDefault();
  Start();
}

bool BaseWeaponViewController::EventSystemState() const {
  return Animator() && Animator()->LayerWeight(0) > 0;
}
void BaseWeaponViewController::SetEventSystemState(bool state) {
  if (state && Animator()) {
    Animator()->SetLayerWeight(0, 1);
  }
}
void BaseWeaponViewController::SetSpeed(float speed) {
  // Otherwise the walking camera bobs the weapon.
  if (Configuration::CameraWeaponRunShake() < 0) {
    Animator()->SetFloat("Speed", speed);
  }
}

// ---- skins

void BaseWeaponViewController::AttachSkin(const std::string& systemName) {
  const std::string textures = "Weapons/Skins/" + systemName;
  // "UP" anywhere in the name selects a unique skin, which replaces the look instead of painting
  // it. "RED" paints with "Weapons/Skins/RED"; "UP_RED" goes to one of the two branches below.
  if (systemName.find("UP") == std::string::npos) {
    _skin.Paint(textures);
  } else if (Configuration::LoadingSkinByMaterial()) {
    _skin.ShowUnique("Weapons/Materials/Skins/" + systemName);
  } else {
    TextureController paths;
    // The suffix follows without a separator: "UP_RED" gives "Weapons/Skins/UP_REDDiffuse".
    paths.InitPathes(textures + "Diffuse", textures + "Specular", textures + "Normal");
    _skin.ShowUnique(paths);
  }
}
void BaseWeaponViewController::ResetSkinToDefault() {
  if (HasRenderers("ResetSkinToDefault")) {
    _skin.Reset();
  }
}
void BaseWeaponViewController::ShowSkin() {
  if (HasRenderers("SetSkin")) {
    // The order matters: this covers all renderers, and the painted material then replaces it on
    // the paintable ones. Reversed, the paint would be overwritten.
    _renderController->ApplyMaterial(_skin.Material());
    _renderController->ApplyMaterialNameFiltered(_skin.PaintedMaterial(), TakesPaint);
  }
}
bool BaseWeaponViewController::HasRenderers(std::string_view operation) const {
  if (!_renderController) {
    engine::Log::Error(Format("{0} [{1}] renderController is null! \n check prefab", Name(), operation));
  }
  return static_cast<bool>(_renderController);
}

// ---- parts

void BaseWeaponViewController::Attach(const BattleWeaponPart& part) {
  Attach(part.SystemName(), part.PartType());
}
void BaseWeaponViewController::Attach(const std::string& systemName, WeaponPart::Type type,
                                      const std::string& layerName) {
  if (type == WeaponPart::Type::SKIN) {
    AttachSkin(systemName);
  } else if (WeaponViewSlot* slot = Slot(type)) {
    // An empty name and a lookup without a result both end in the layer of the view's look.
    const std::optional<int> namedLayer = layerName.empty() ? std::nullopt : engine::Layers::Find(layerName);
    AttachPart(*slot, systemName, type, namedLayer.value_or(GetWeaponLayer()));
    // Runs even if AttachPart gave up. TellContext reads the slot itself, so a part that stayed
    // mounted is still reported as attached.
    TellContext(type);
  }
}

void BaseWeaponViewController::AttachPart(WeaponViewSlot& slot, const std::string& systemName, WeaponPart::Type type,
                                          int layer) {
  // Taken before the slot is touched, so a missing part leaves the present one mounted.
  const PartRef part = TakePartView(systemName, type);
  if (!part) {
    engine::Log::Error("Cant connect part to slot. Reason is part view is missing");
    return;
  }
  if (!PrepareSlot(slot, part->Compatibility(), layer)) {
    // The part is already out of the pool at this point and must go back, since no slot will hold
    // it.
    PoolWrapper::Instance().AddObjectToPool(GroupKey::WeaponParts, part->Owner());
    return;
  }
  Vexil::Utils::SetLayerRecursively(part->Owner(), layer);
  part->InitMaterial(IsThirdLookController());
  part->InitAdditionalEffects(_context);
  slot.Attach(part);
  part->BestRender(IsThirdLookController());
}

PartRef BaseWeaponViewController::TakePartView(const std::string& systemName, WeaponPart::Type type) const {
  ExceptionAnalytic& reports = ExceptionAnalytic::Instance();
  if (!PoolWrapper::HasInstance()) {
    reports.AddException("JXR-909 pool is null");
    return {};
  }
  const ObjectRef object = PoolWrapper::Instance().GetObjectInstance(GroupKey::WeaponParts, systemName);
  const PartRef part = object ? object->Get<WeaponPartViewController>() : nullptr;
  if (part) {
    // Set at each take, to true or false, because a pooled part may still carry the value of an
    // earlier use.
    part->SetIsMyOptic(type == WeaponPart::Type::OPTIC && !IsThirdLookController());
  } else if (object) {
    reports.AddException("JXR-909 part is finded but view is null! PART SystemName:{0} Type:{1}is not found",
                         systemName, type);
    // An object without the view component can't serve as a part, so it is destroyed rather than
    // pooled again.
    engine::Destroy(object);
  } else {
    reports.AddException("JXR-909 try get part in pool! SystemName:{0} Type:{1}is not found", systemName, type);
  }
  return part;
}

// False when the slot can't take a part that is mounted this way. A lateral one takes all, through an adapter.
bool BaseWeaponViewController::PrepareSlot(WeaponViewSlot& slot, WeaponPartBindingType binding, int layer) const {
  using enum WeaponPartBindingType;
  // An extended slot takes any binding, since its nested slot is built with the default
  // compatibility Any.
  if (binding == Any || slot.Compatibility() == Any || binding == slot.Compatibility() || slot.IsExtended()) {
    return true;
  }
  const ObjectRef prefab = engine::Assets::Load<engine::Object>("WeaponParts/" + OPTIC_ADAPTER);
  // An UpDown part on a Lateral slot goes on to the adapter; a Lateral part on an UpDown slot is
  // refused here.
  if (slot.Compatibility() != Lateral || !prefab) {
    return false;
  }
  const ObjectRef adapter = engine::Clone(prefab);
  adapter->SetName(OPTIC_ADAPTER);
  // The adapter gets its material and layer here, as AttachPart sets them for the part alone.
  adapter->Get<WeaponPartViewController>()->InitMaterial(IsThirdLookController());
  Vexil::Utils::SetLayerRecursively(adapter, layer);
  slot.ExtendSlot(adapter,
                  WeaponViewSlot(adapter->Child(WeaponEditorDescription::WeaponDescription::Optic_dummy_name)));
  return true;
}

void BaseWeaponViewController::Dettach(WeaponPart::Type type) {
  if (type == WeaponPart::Type::SKIN) {
    ResetSkinToDefault();
  } else if (AttachedPart(_weaponSlots, type)) {
    // The part found above proves that the slot exists, so the pointer can't be null.
    Slot(type)->Dettach();
    TellContext(type);
  }
}
void BaseWeaponViewController::TellContext(WeaponPart::Type type) {
  if (_context) {
    _context->UpdateAtachment(type, static_cast<bool>(AttachedPart(_weaponSlots, type)));
  }
}

// ---- the effects of a shot

void BaseWeaponViewController::EjectShells(const AnimationEventData& data) {
  for (const AnimationEffectData& effect : data.effects) {
    if (effect.EffectType != WeaponEffectType::BulletEffect) {
      continue;
    }
    // The emitter is fetched for the first shell effect and then kept; the names of later effects
    // are no longer read.
    if (!_bulletShellParticleSystem) {
      const auto emitter =
          BattleEffectManager::Instance().WeaponEffectsPool().GetAttached(effect.EffectName, BulletTarget());
      Vexil::Utils::SetLayerRecursively(emitter->Owner(), GetWeaponLayer());
      _bulletShellParticleSystem = emitter->GetInDescendants<engine::ParticleSystem>(true);
    }
    // Still null when the emitter has no particle system beneath it. The exception ends the loop,
    // and the next event tries the fetch again.
    if (!_bulletShellParticleSystem) {
      throw engine::NullReference("JXR-449 HandleShotEffectData. bulletShellParticleSystem is null");
    }
    _bulletShellParticleSystem->Emit(1);
  }
}

// Returns a reference to the argument or into the muzzle part's list, so the result lasts no
// longer than its source. The first override with the same EffectType replaces the whole effect.
const AnimationEffectData& BaseWeaponViewController::ShotEffect(const AnimationEffectData& effect) const {
  const PartRef muzzle = AttachedPart(_weaponSlots, WeaponPart::Type::MUZZLE);
  if (const std::vector<AnimationEffectData>* overrides = muzzle ? muzzle->GetEffects() : nullptr) {
    const auto found = std::ranges::find(*overrides, effect.EffectType, &AnimationEffectData::EffectType);
    if (found != overrides->end()) {
      return *found;
    }
  }
  return effect;
}

// ---- the pool

void BaseWeaponViewController::OnPop() {
  Owner().SetActive(true);
}
void BaseWeaponViewController::OnSendToPool() {
  Owner().SetActive(false);
  _skin.Reset();
}
void BaseWeaponViewController::AddToPool() {
  for (auto& [type, slot] : _weaponSlots) {
    // Unlike Dettach by type, this also runs on slots without a part, and so shows their default
    // parts again.
    slot.Dettach();
    TellContext(type);
  }
}

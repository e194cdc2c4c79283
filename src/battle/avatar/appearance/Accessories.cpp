/*
 * Hangs accessories on a character's slots and takes them off again. SkinSlot checks the type and
 * hands itself to the model, which moves below the slot's container, brings its loose part home
 * and, unless the texture load mode rules it out, forces the best level of detail. A skinned
 * accessory also hangs its bones below the wearer's and collects them on detaching. Separately, a
 * textured part prepares a material of its own and gives its renderers the one that the texture
 * loader reports as ready.
 */
#include "battle/avatar/appearance/Accessories.h"

#include "battle/avatar/appearance/RimSettings.h"
#include "battle/presentation/loaders/TextureLoadManager.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "foundation/ExceptionAnalytic.h"
#include "foundation/Lookup.h"

REGISTER(PhysicsAccessory)
REGISTER(BaseAccessoryModel)
REGISTER(SkinnedAccessoryModel)
REGISTER(AccesoryTexturedPart)

using engine::Vec3;
using ObjectRef = engine::Ref<engine::Object>;
using MaterialRef = engine::Ref<engine::Material>;

namespace {

// The rotation stays as it was; AlignWith clears it too.
void PutAtOrigin(engine::Object& object, const ObjectRef& parent) {
  object.SetParent(parent, false);
  object.SetLocalPosition(Vec3::Zero());
  object.SetLocalScale(Vec3::One());
}

void AlignWith(engine::Object& object, const ObjectRef& parent) {
  PutAtOrigin(object, parent);
  object.SetLocalRotation({});
}

}  // namespace

// ---- what flies off

void PhysicsAccessory::Detach(const Vec3& force) {
  _collider->SetEnabled(true);
  // The body must stop being kinematic before the impulses, or they would do nothing, and must
  // leave its parent, or it would still be carried along.
  _rigidBody->SetIsKinematic(false);
  Owner().SetParent(nullptr);
  _rigidBody->AddImpulse(force);
  const auto spin = [] { return engine::Random::Range(20.0f, 60.0f); };
  _rigidBody->AddAngularImpulse({spin(), spin(), spin()});
}

void PhysicsAccessory::Attach() {
  _collider->SetEnabled(false);
  _rigidBody->SetIsKinematic(true);
  // Without a parent to return to, it stays where it is, only frozen.
  if (_cachedParent) {
    AlignWith(Owner(), _cachedParent);
  }
}

// ---- accessories

void BaseAccessoryModel::OnAttach(const SkinSlot* slot) {
  if (slot == nullptr || !slot->mainSlotContainer) {
    ExceptionAnalytic::Instance().AddException("JXR-900 try to pass missing slot! cloth " + SystemName());
    return;
  }
  AlignWith(Owner(), slot->mainSlotContainer);
  if (_physModel) {
    _physModel->Attach();
  }
  if (TextureLoadManager::GetTextureLoadMode(true)) {
    return;
  }
  // The menu always shows the best level.
  if (LODGroupInfo* levels = ActiveLODGroupInfo()) {
    levels->SetForceMode(true);
    levels->SetForcedLODIndex(LODGroupInfo::bestLODindex);
  } else {
    ExceptionAnalytic::Instance().AddException("JXR-900 try to force lod but lod manager is missing! cloth " +
                                               SystemName());
  }
}

void BaseAccessoryModel::OnDetach() {
  // Brought home first, so that a part that flew off leaves together with the accessory.
  if (_physModel) {
    _physModel->Return();
  }
  Owner().SetParent(nullptr);
  if (LODGroupInfo* levels = ActiveLODGroupInfo()) {
    levels->ResetForce();
  }
}

ObjectRef SkinnedAccessoryModel::operator[](const std::string& name) const {
  return ValueOr(_bones, name);
}

void SkinnedAccessoryModel::SetVisualState(bool state) {
  BaseAccessoryModel::SetVisualState(state);
  // While attached, the matched bones hang below the wearer and not below this object, so they
  // have to be switched one by one.
  for (const auto& [name, bone] : _bones) {
    bone->SetActive(state);
  }
}

void SkinnedAccessoryModel::OnAttach(const SkinSlot* slot) {
  if (slot == nullptr) {
    return;
  }
  BaseAccessoryModel::OnAttach(slot);
  for (const ObjectRef& bind : slot->slotBinds) {
    if (const ObjectRef bone = (*this)[bind->Name()]) {
      AlignWith(*bone, bind);
    }
  }
}

void SkinnedAccessoryModel::OnDetach() {
  BaseAccessoryModel::OnDetach();
  for (const auto& [name, bone] : _bones) {
    // Without this the bones would stay behind on the wearer.
    PutAtOrigin(*bone, Owner());
  }
}

// ---- slots

void SkinSlot::Attach(const engine::Ref<BaseAccessoryModel>& model) {
  if (model->WearType() != type) {
    engine::Log::Error("Type mismatch");
    return;
  }
  // A former accessory isn't detached here, so the slot should be emptied with Detach first.
  currentAttach = model;
  model->OnAttach(this);
}

void SkinSlot::Detach() {
  // The slot is emptied before the model is told, so a second call does nothing.
  if (const engine::Ref<BaseAccessoryModel> model = std::exchange(currentAttach, nullptr)) {
    model->OnDetach();
    model->Owner().SetPosition({0, 4, 0});
  }
}

// ---- textures

const MaterialRef& AccesoryTexturedPart::BaseMaterial() {
  if (!_baseMatInstance) {
    InitBaseMaterial();
  }
  return _baseMatInstance;
}

void AccesoryTexturedPart::InitBaseMaterial() {
  if (_managedRenderers.empty()) {
    engine::Log::Error("Error init base mat because base part array is empty", &Owner());
    return;
  }
  const MaterialRef shared = _managedRenderers.front()->SharedMaterial();
  // A copy, so that the rim settings don't change the material that others share. The second
  // reference keeps it for OnDestroyed, as OnMaterialReady may replace the first.
  _baseMatInstance = _ownCopy = shared ? shared->Copy() : engine::Material::Create();
  SetupMaterial(_baseMatInstance);
}

void AccesoryTexturedPart::SetupMaterial(const MaterialRef& material) {
  const RimSettings rim = RimSettings::ForCharacters();
  RimSettings::SetupMaterial(material, rim.RimPower, rim.RimShift);
}

void AccesoryTexturedPart::OnCreated() {
  BaseMaterial();
}

void AccesoryTexturedPart::OnStarted() {
  _textureController.Init(_baseMatInstance);
  // Added before the loading starts, so that a material that is ready at once isn't missed.
  _textureController.OnMaterialReady.Add(this, &AccesoryTexturedPart::OnMaterialReady);
  _textureController.SetupAndLoadMaterial(true);
}

void AccesoryTexturedPart::OnDestroyed() {
  engine::Destroy(_ownCopy);
}

void AccesoryTexturedPart::OnMaterialReady(const MaterialRef& material) {
  _baseMatInstance = material;
  for (const engine::Ref<engine::Renderer>& renderer : _managedRenderers) {
    if (renderer) {
      renderer->SetMaterial(material);
    }
  }
}

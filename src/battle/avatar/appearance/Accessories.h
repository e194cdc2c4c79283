#pragma once

#include "battle/avatar/appearance/ClothModel.h"
#include "battle/presentation/loaders/TextureController.h"
#include "foundation/OptimizedTransformDictionary.h"

namespace engine {
class Collider;
class RigidBody;
}  // namespace engine
struct SkinSlot;

// The part of an accessory that flies off.
class PhysicsAccessory : public engine::Component {
 public:
  void Detach(const engine::Vec3& force);
  void Attach();
  void Return() { Attach(); }

 protected:
  void OnFieldsSet() override { _cachedParent = Owner().Parent(); }

 private:
  engine::Ref<engine::Collider> _collider;
  engine::Ref<engine::RigidBody> _rigidBody;

  engine::Ref<engine::Object> _cachedParent;

  COMPONENT(PhysicsAccessory, engine::Component)
  FIELDS(FIELD_AS(_collider, "accessoryCollider"), FIELD_AS(_rigidBody, "accessoryRigidBody"))
};

// A hat, a mask or a head, below "Accessories/".
class BaseAccessoryModel : public ClothModel {
 public:
  // Whether the addition of the default skin gives way to it.
  bool ReplaceDefault() const { return _replaceDefault; }
  // May be none.
  const engine::Ref<PhysicsAccessory>& PhysicsModel() const { return _physModel; }

  virtual void OnAttach(const SkinSlot* slot);
  virtual void OnDetach();

 private:
  bool _replaceDefault = false;
  engine::Ref<PhysicsAccessory> _physModel;

  COMPONENT(BaseAccessoryModel, ClothModel)
  FIELDS(FIELD_AS(_replaceDefault, "replaceDefault"), FIELD_AS(_physModel, "physModel"))
};

// An accessory with bones of its own, which follow the wearer's bones of the same names.
// The game itself doesn't use it: BaseAccessoryModel does the job.
class SkinnedAccessoryModel : public BaseAccessoryModel {
 public:
  // None when it has no such bone.
  engine::Ref<engine::Object> operator[](const std::string& name) const;

  void SetVisualState(bool state) override;
  void OnAttach(const SkinSlot* slot) override;
  void OnDetach() override;

 private:
  OptimizedTransformDictionary _bones;

  COMPONENT(SkinnedAccessoryModel, BaseAccessoryModel)
  FIELDS(FIELD_AS(_bones, "AccessorySkinBones"))
};

// The place on a character for accessories of one type.
struct SkinSlot {
  JexWearType type = JexWearType::None;
  std::vector<engine::Ref<engine::Object>> slotBinds;  // the bones that a skinned accessory may follow
  engine::Ref<engine::Object> mainSlotContainer;
  engine::Ref<BaseAccessoryModel> currentAttach;
  FIELDS(type, slotBinds, mainSlotContainer)

  void Attach(const engine::Ref<BaseAccessoryModel>& model);
  void Detach();
};

// Renderers of an accessory that share one material, whose textures come through the texture loader.
// The game itself doesn't use it.
class AccesoryTexturedPart : public engine::Component {
 public:
  const engine::Ref<engine::Material>& BaseMaterial();
  void InitBaseMaterial();
  void SetupMaterial(const engine::Ref<engine::Material>& material);
  void OnMaterialReady(const engine::Ref<engine::Material>& material);

 protected:
  void OnCreated() override;
  void OnStarted() override;
  void OnDestroyed() override;

 private:
  std::vector<engine::Ref<engine::Renderer>> _managedRenderers;
  TextureController _textureController;

  engine::Ref<engine::Material> _baseMatInstance;
  engine::Ref<engine::Material> _ownCopy;

  COMPONENT(AccesoryTexturedPart, engine::Component)
  FIELDS(FIELD_AS(_managedRenderers, "managedRenderers"), _textureController)
};

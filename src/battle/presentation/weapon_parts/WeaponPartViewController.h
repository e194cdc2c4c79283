#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "battle/presentation/animator_events/AnimationEventData.h"
#include "battle/presentation/loaders/ModelSkin.h"
#include "battle/presentation/weapon_parts/LODGroupInfo.h"
#include "battle/presentation/weapon_parts/WeaponViewSlot.h"
#include "foundation/IPoolObject.h"

class LaserSightEffectController;
struct WeaponViewStateContext;

// The model of a weapon part: it waits in the pool, or hangs in a slot.
class WeaponPartViewController : public engine::Component, public IPoolObject, public ILODManager {
 public:
  // Where a muzzle ends, or where the eye looks through an optic.
  engine::Ref<engine::Object> Target();
  void SetTarget(const engine::Ref<engine::Object>& target) { _target = target; }
  WeaponPartBindingType Compatibility() const { return _compatibility; }
  // An optic on the local player's own weapon.
  bool IsMyOptic() const { return _isMyOptic; }
  void SetIsMyOptic(bool isMyOptic) { _isMyOptic = isMyOptic; }

  void InitMaterial(bool isThirdLook);
  virtual void InitAdditionalEffects(const std::shared_ptr<WeaponViewStateContext>&) {}
  // What it shows in place of the weapon's own effects of a shot; none for most parts.
  virtual const std::vector<AnimationEffectData>* GetEffects() const { return nullptr; }
  // The best level of detail, but on others' weapons in a battle.
  void BestRender(bool isThirdLook);
  void ResetRender();

  void OnPop() override;
  void OnSendToPool() override;
  void AddToPool() override {}
  void InitLODGroup() override;

 protected:
  void OnCreated() override;

 private:
  LODGroupInfo& LodInfo();
  void ShowSkin();

  bool _isMyOptic = false;
  engine::Ref<engine::Object> _target;
  TextureController _textureController;
  Renderers _baseParts;
  WeaponPartBindingType _compatibility = WeaponPartBindingType::Any;
  ModelSkin _skin;
  std::optional<LODGroupInfo> _lodGroupInfo;

  COMPONENT(WeaponPartViewController, engine::Component, IPoolObject, ILODManager)
  FIELDS(_target, _textureController, FIELD_AS(_baseParts, "BaseParts"), FIELD_AS(_compatibility, "Compatibility"))
};

class MuzzlePartViewController : public WeaponPartViewController {
 public:
  const std::vector<AnimationEffectData>* GetEffects() const override { return &_overrideEffectData; }

 private:
  std::vector<AnimationEffectData> _overrideEffectData;

  COMPONENT(MuzzlePartViewController, WeaponPartViewController)
  FIELDS(FIELD_AS(_overrideEffectData, "overrideEffectData"))
};

// May carry a laser sight.
class UnderbarrelPartViewController : public WeaponPartViewController {
 public:
  void InitAdditionalEffects(const std::shared_ptr<WeaponViewStateContext>& context) override;

 protected:
  void OnAfterFrame() override;

 private:
  engine::Ref<LaserSightEffectController> _laserSight;

  COMPONENT(UnderbarrelPartViewController, WeaponPartViewController)
  FIELDS(FIELD_AS(_laserSight, "laserSightEffectController"))
};

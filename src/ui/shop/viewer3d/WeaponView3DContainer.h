#pragma once

#include "battle/presentation/loaders/PersonModelLoader.h"
#include "ui/shop/viewer3d/ModelWithCollider3DContainer.h"

class Weapon;

namespace GameUI {

// Shows a weapon with its parts. When another one is asked for, the old one turns back and slides out to the left, and
// the new one comes in from the right.
class WeaponView3DContainer : public ModelWithCollider3DContainer {
 public:
  // Weapons for close combat have models of their own here, which are framed already.
  static constexpr const char* WEAPON_WITH_CUSTOM_MENU_PREFAB_RES_PATH = "Gui/Prefabs/Menu3DModels/Weapons/";

  void InitDataModel(const std::shared_ptr<JexItem>& item) override;
  // Of the weapon that it was given; the arguments don't count. The model is inactive until it slides in. Without its
  // template the weapon before stays.
  ObjectRef Instantiate3DModel(const std::string& fullPath, const std::string& systemName) override;
  // With the parts that the weapon has now.
  void EnableCurrent() override;
  // A change ends at once.
  void DisableCurrent() override;
  void Dispose() override { StopChange(); }

  bool IsWeaponChangingActive() const { return _change.IsRunning(); }
  bool IsWeaponHidingActive() const { return IsWeaponChangingActive() && _stage == Stage::Hiding; }
  bool IsWeaponShowingActive() const { return IsWeaponChangingActive() && _stage == Stage::Showing; }

 private:
  enum class Stage { Hiding, Pause, Showing };

  LoadedWeaponInfo InstantiateWeapon(const ::Weapon& weapon) const;
  engine::Routine Change();
  engine::Routine ReturnToStartAngle();
  engine::Routine SlideOut(engine::Vec3 target);
  // The weapon that was leaving is destroyed.
  void StopChange();
  // Shows it in the middle of the stage. False when its model can't be shown.
  bool PrepareNewWeaponToShow();
  void UpdateWeaponParts();

  engine::Curve _hideCurve = engine::Curve::Straight(0, 0, 1, 1);
  engine::Curve _showCurve = engine::Curve::Straight(0, 0, 1, 1);
  float _waitSecBeforeShowNewWpn = 0.3f;
  float _hide3DModelSpeed = 2;
  float _show3DModelSpeed = 2;
  // From the edges of the screen, in the world.
  float _spawn3DModelOffset = 1;
  float _hide3DModelOffset = -1;

  std::shared_ptr<::Weapon> _newWpnModel;    // asked for last
  std::shared_ptr<::Weapon> _shownWpnModel;  // that of _newWpn
  LoadedWeaponInfo _newWpn;
  ObjectRef _prevWpn;
  engine::RoutineHandle _change;
  Stage _stage = Stage::Pause;

  COMPONENT(WeaponView3DContainer, ModelWithCollider3DContainer)
  FIELDS(_hideCurve, _showCurve, _waitSecBeforeShowNewWpn, _hide3DModelSpeed, _show3DModelSpeed, _spawn3DModelOffset,
         _hide3DModelOffset)
};

}  // namespace GameUI

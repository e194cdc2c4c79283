#pragma once

#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "battle/weapons/WeaponServices.h"
#include "data/catalogue/WeaponType.h"
#include "engine/core/Component.h"
#include "engine/realtime/Values.h"

class BaseWeaponViewController;
class BattleWeapon;
class ColdWeapon;
class WeaponSettings;
namespace Battle {
class IBattlePlayer;
}
namespace engine {
class AudioSource;
}

// The weapons of one fighter by slot index, and their models in his hands. Those of the kit keep their models from life
// to life; the others give them back to the pool.
class BaseWeaponController : public engine::Component {
 public:
  using WeaponPtr = std::shared_ptr<BattleWeapon>;
  static constexpr int KNIFE_SLOT = 2;

  // ---- the kit and its lives
  // Without data the old kit stays. Unreadable data, and two weapons for one slot, throw.
  void InitWeaponInstances(const engine::Ref<Battle::IBattlePlayer>& owner,
                           const std::optional<engine::Dictionary<std::int32_t, engine::Table>>& weaponsData,
                           const WeaponServices& services);
  // The kit with full ammunition, all models hidden. A missing model throws.
  virtual void Spawn(const engine::Ref<engine::AudioSource>& audioSource);
  virtual void Kill();
  // The fighter leaves: all models go back.
  void Hide();
  void RestoreWeaponFromInstances();
  void RestoreWeapon(int slot, const WeaponPtr& weapon, bool restoreAmmo, bool cleanDroppedWeapons);
  // Into its own slot, with the ammunition that it has.
  virtual void RestoreWeapon(const WeaponPtr& weapon, bool cleanDroppedWeapons);
  // It replaces what its slot held.
  void PickupWeapon(const WeaponPtr& weapon, const engine::Ref<engine::AudioSource>& audioSource);
  virtual int InitWeapon(int slot, const WeaponPtr& weapon, bool cleanDroppedWeapons);
  virtual void InitEffects(const engine::Ref<engine::AudioSource>& audioSource) = 0;
  bool RemoveSlot(int slot);
  void AddWeaponToClean(const WeaponPtr& weapon);
  void CleanWeapons();
  void CleanWeaponInstances();
  // Something else was in the hands meanwhile: there is no previous weapon to put away.
  void LaunchAddition() { _previousWeapon = nullptr; }

  // ---- what he holds
  // It was spawned once.
  bool IsValid() const { return _isValid; }
  bool HasWeapon() const { return !_weaponsSlots.empty(); }
  int SlotsCount() const { return static_cast<int>(_weaponsSlots.size()); }
  bool HasSlot(int slot) const { return _weaponsSlots.contains(slot); }
  // None, with an error line, for a missing slot.
  WeaponPtr operator[](int slot) const;
  // In the order of their slots.
  std::vector<WeaponPtr> Weapons() const;
  const WeaponPtr& CurrentWeapon() const { return _currentWeapon; }
  const WeaponPtr& PreviousWeapon() const { return _previousWeapon; }
  int CurrentWeaponIndex() const { return _currentWeaponIndex; }
  virtual void SetCurrentWeaponIndex(int slot);
  engine::Ref<WeaponSettings> CurrentWeaponInfo() const;
  std::shared_ptr<ColdWeapon> CurrentKnife() const;
  int GetFirstWeaponSlot() const;
  // The current weapon first.
  WeaponPtr GetWeaponByType(WeaponType type) const;
  bool CanSetWeapon(int slot, bool considerColdWeapon) const;
  bool HasWeaponWithAmmo(bool considerColdWeapon) const;
  // Squared.
  float GetRadarDistance(WeaponType type) const;

  // ---- places
  const engine::Ref<engine::Object>& WeaponContainer() const { return _rightWeaponContainer; }
  void SetWeaponContainer(const engine::Ref<engine::Object>& container) { _rightWeaponContainer = container; }
  const engine::Ref<engine::Object>& RightWeaponContainer() const { return _rightWeaponContainer; }
  const engine::Ref<engine::Object>& GrenadeTarget() const { return _grenadeTarget; }
  virtual engine::Vec3 ThrowOrigin() const;
  virtual engine::Vec3 ThrowDirection() const;
  // Where something stands between the fighter and the point; none when the way is free.
  std::optional<engine::Vec3> CheckIsTargetStuck(const engine::Vec3& targetPosition) const;
  virtual int GetWeaponLayer() const = 0;

  virtual void DrawDebugGUI() {}

 protected:
  // None when there is no such model.
  virtual engine::Ref<engine::Object> LoadWeapon(const std::string& modelName);
  virtual engine::Ref<BaseWeaponViewController> InitWeaponView(BattleWeapon& weapon, engine::Object& model);
  // Takes the view from the weapon.
  virtual void CleanWeapon(BattleWeapon& weapon) = 0;

  // In the slots, else in the kit; none when there is none.
  WeaponPtr FindWeapon(int weaponID) const;
  // "0,1,2"
  std::string SlotsText() const;

  engine::Ref<Battle::IBattlePlayer> _player;
  engine::Ref<engine::Object> _rightWeaponContainer;
  engine::Ref<engine::Object> _leftWeaponContainer;

 private:
  void LoadView(BattleWeapon& weapon);
  void EmptyForeignSlots();
  bool IsKitWeapon(const WeaponPtr& weapon) const;

  engine::Ref<engine::Object> _grenadeTarget;
  std::map<int, WeaponPtr> _weaponsSlots;
  std::map<int, WeaponPtr> _weaponsSlotsSourceInstances;  // none where the type has no class
  std::vector<WeaponPtr> _weaponsToClean;
  bool _isValid = false;
  int _currentWeaponIndex = 0;
  WeaponPtr _currentWeapon;
  WeaponPtr _previousWeapon;

  COMPONENT(BaseWeaponController, engine::Component)
  FIELDS(_rightWeaponContainer, _leftWeaponContainer, FIELD_AS(_grenadeTarget, "GrenadeTarget"))
};

#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "battle/weapons/BaseWeapon.h"
#include "battle/weapons/BattleWeaponParts.h"
#include "battle/weapons/Shot.h"
#include "battle/weapons/WeaponServices.h"
#include "battle/weapons/WeaponState.h"

class BaseWeaponViewController;
class PlayerMotionState;
class WeaponCalculator;
class WeaponSettings;
namespace Battle {
class IBattlePlayer;
}
namespace engine {
class Camera;
}

// One gun or knife in a slot of a player, a bot or a battle unit. Its calculator decides, its view shows. All times are
// milliseconds of the battle clock.
class BattleWeapon : public BaseWeapon, public std::enable_shared_from_this<BattleWeapon> {
 public:
  // The weapon, the state that it left, the state that it entered.
  using OnWeaponChangeMode = std::function<void(BattleWeapon&, WeaponState, WeaponState)>;

  // The only way to a working weapon. None, with an error line, for a type without a class; unreadable data throws.
  static std::shared_ptr<BattleWeapon> CreateBattleWeapon(std::uint8_t slotIndex, WeaponType type,
                                                          const engine::Table& kitData, const WeaponServices& services);
  static std::shared_ptr<BattleWeapon> CreateBattleWeapon(std::uint8_t slotIndex, WeaponType type,
                                                          const engine::Parameters& data,
                                                          const WeaponServices& services);
  // Slot and type are in the data.
  static std::shared_ptr<BattleWeapon> CreateBattleWeapon(const engine::Parameters& data,
                                                          const WeaponServices& services);
  static std::shared_ptr<BattleWeapon> CreateBattleWeapon(const DroppedWeaponData& drop, const std::string& systemName,
                                                          const WeaponServices& services);

  BattleWeapon(std::uint8_t slotIndex, const engine::Table& kitData);
  BattleWeapon(std::uint8_t slotIndex, const engine::Parameters& data);
  BattleWeapon(const DroppedWeaponData& drop, std::string systemName);
  ~BattleWeapon() override;

  // How far a sniper's aiming has come, 0 to 1.
  engine::Event<float> OnTargetDelayUpdate;

  std::string ModelName() const;
  BattleWeaponParts& WeaponParts() { return _parts; }
  const BattleWeaponParts& WeaponParts() const { return _parts; }
  // How much the sight magnifies.
  virtual float GetOpticsValue() const { return Optics(); }
  virtual bool NeedAutoReload() const { return true; }

  // ---- the model; the view belongs to the pool
  const engine::Ref<BaseWeaponViewController>& WeaponView() const { return _view; }
  virtual void SetWeaponView(const engine::Ref<BaseWeaponViewController>& view);
  const engine::Ref<WeaponSettings>& WeaponInfo() const { return _info; }
  void SetWeaponInfo(const engine::Ref<WeaponSettings>& info) { _info = info; }
  // Gives a third-look model back.
  virtual void AddToPool();

  // ---- state
  WeaponState CurrentState() const;
  bool IsReloading() const;
  bool IsBolt() const { return CurrentState() == WeaponState::Bolt; }
  bool IsChanging() const { return CurrentState() == WeaponState::SwitchingToThis; }
  bool IsNotReady() const { return IsReloading() || IsChanging() || IsBolt(); }
  // Once a frame, before anything else. The callback hears of a change of the state.
  void UpdateWeapon(const OnWeaponChangeMode& onWeaponChangeMode);
  void SwitchToThis(int timeWhenSwitchingWillBeFinished);
  virtual void ResetWeapon();
  virtual void SetZoom(bool zoom);
  // Without a view nothing happens, and the callback is never called.
  void Bolt(std::function<void()> onComplete = {});

  // ---- firing
  bool CalculateTarget(const engine::Camera& camera, Battle::IBattlePlayer& player);
  // The target under the crosshair is out of reach.
  bool HasInvalidTarget() const;
  // How far a sniper's aiming has come; 0 for other weapons.
  float GetTargetTime() const;
  // Asking is pulling the trigger: a knife begins its swing, a sniper rifle its aiming.
  virtual bool CanFire();
  virtual bool CanFireBot();
  // None when nothing was hit. The cartridge is counted when the server confirms the shot.
  std::optional<Shot> Fire(const PlayerMotionState& motionState, const engine::Camera& camera,
                           Battle::IBattlePlayer& player);
  std::optional<Shot> BotFire(const PlayerMotionState& motionState, const engine::Camera& camera,
                              Battle::IBattlePlayer& bot, const WeaponSpreadModification& spreadModification);
  void StopFire();
  // Of the present burst.
  int ShotCount() const;

  // ---- reloading
  bool CanReload() const;
  void StartReloading();
  // The server's answer.
  void ProcessReloadingData(int timeWhenReloadingWillBeFinished, int loadedAmmo, int reservedAmmo);
  // False, and nothing changes, when it isn't reloading.
  bool InterruptReloading(int loadedAmmo, int reservedAmmo);
  void UpdateAmmo(int loadedAmmo, int reservedAmmo);
  int TimeWhenReloadingWillBeFinished() const;
  // 0 to 1.
  float GetReloadTime() const;

  std::string ToText() const override;

 protected:
  virtual std::unique_ptr<WeaponCalculator> CreateCalculator(const WeaponServices& services);
  WeaponCalculator& Calculator() const { return *_calculator; }
  // For the kinds whose plain sight magnifies too.
  float OpticsOr(float plainSight) const { return Optics() > 1 ? Optics() : plainSight; }

 private:
  template <class... Arguments>
  static std::shared_ptr<BattleWeapon> Create(WeaponType type, const WeaponServices& services,
                                              const Arguments&... arguments);
  void MountParts(const std::vector<engine::Table>* data);
  // With an error line when there is none.
  bool HasView() const;

  std::unique_ptr<WeaponCalculator> _calculator;
  BattleWeaponParts _parts;
  engine::Ref<BaseWeaponViewController> _view;
  engine::Ref<WeaponSettings> _info;
};

/*
 * Makes weapons of the right class and joins the two halves that each works with: a calculator,
 * which keeps the state and decides on firing and reloading, and a view, which shows it. Create
 * builds the object first and gives it its calculator afterwards; most methods then pass straight
 * on to it. The calculator is taken for granted throughout, whereas the view may be missing and is
 * tested before use. Ammunition is kept in the weapon itself and changed through UpdateAmmo, so
 * that the view hears of it.
 */
#include "battle/weapons/BattleWeapon.h"

#include "battle/presentation/weapon_views/BaseWeaponViewController.h"
#include "battle/weapons/calculators/WeaponCalculator.h"
#include "battle/weapons/drops/DroppedWeaponData.h"
#include "battle/weapons/kinds/ColdWeapon.h"
#include "battle/weapons/kinds/Guns.h"
#include "battle/weapons/kinds/RocketLauncherWeapon.h"
#include "battle/weapons/kinds/ShotGunWeapon.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "foundation/PoolWrapper.h"
#include "network/realtime/battle/Keys.h"

using engine::Log;

namespace {

// All cases are compiled for each set of arguments, so a new class needs the same three
// constructors as BattleWeapon: from a table, from parameters and from a drop.
template <class... Arguments>
std::shared_ptr<BattleWeapon> MakeKind(WeaponType type, const Arguments&... arguments) {
  switch (type) {
    using enum WeaponType;
    case ONE_HANDED_COLD_ARMS:
    case TWO_HANDED_COLD_ARMS:
      return std::make_shared<ColdWeapon>(arguments...);
    case HAND_GUN:
    case HAND_GUN_SHIELD:
      return std::make_shared<HandGunWeapon>(arguments...);
    case MACHINE_GUN:
    case GATLING_GUN:
    case SUB_MACHINE_GUN:
    case TURRET_MACHINE_GUN:
      return std::make_shared<MachineGunWeapon>(arguments...);
    case FLAMER:
      return std::make_shared<FlamerWeapon>(arguments...);
    case SHOT_GUN:
      return std::make_shared<ShotGunWeapon>(arguments...);
    case ROCKET_LAUNCHER:
      return std::make_shared<RocketLauncherWeapon>(arguments...);
    case SNIPER_RIFLE:
      return std::make_shared<SniperGunWeapon>(arguments...);
    // A weapon type that is added without a case here ends up as null, and Create passes that on
    // to its caller.
    default:
      Log::Error(Format("There is no realization for weapon type: {0}", type));
      return nullptr;
  }
}

}  // namespace

// ---- making

template <class... Arguments>
std::shared_ptr<BattleWeapon> BattleWeapon::Create(WeaponType type, const WeaponServices& services,
                                                   const Arguments&... arguments) {
  const std::shared_ptr<BattleWeapon> weapon = MakeKind(type, arguments...);
  if (weapon) {
    // Can't be done in the constructor: a virtual call there wouldn't reach the override of the
    // derived class. A weapon made without Create has no calculator, and methods such as
    // CurrentState would dereference null.
    weapon->_calculator = weapon->CreateCalculator(services);
  }
  return weapon;
}

std::shared_ptr<BattleWeapon> BattleWeapon::CreateBattleWeapon(std::uint8_t slotIndex, WeaponType type,
                                                               const engine::Table& kitData,
                                                               const WeaponServices& services) {
  return Create(type, services, slotIndex, kitData);
}

std::shared_ptr<BattleWeapon> BattleWeapon::CreateBattleWeapon(std::uint8_t slotIndex, WeaponType type,
                                                               const engine::Parameters& data,
                                                               const WeaponServices& services) {
  return Create(type, services, slotIndex, data);
}

std::shared_ptr<BattleWeapon> BattleWeapon::CreateBattleWeapon(const engine::Parameters& data,
                                                               const WeaponServices& services) {
  return CreateBattleWeapon(static_cast<std::uint8_t>(data.Get<int>(TarskWeaponKeys::WeaponSlotID)),
                            static_cast<WeaponType>(data.Get<int>(TarskWeaponKeys::WeaponTypeID)), data, services);
}

std::shared_ptr<BattleWeapon> BattleWeapon::CreateBattleWeapon(const DroppedWeaponData& drop,
                                                               const std::string& systemName,
                                                               const WeaponServices& services) {
  return Create(drop.WpnType, services, drop, systemName);
}

BattleWeapon::BattleWeapon(std::uint8_t slotIndex, const engine::Table& kitData) : BaseWeapon(slotIndex, kitData) {
  // The base class has read its own numbers by now, so the values of the parts are applied on top
  // of them.
  MountParts(kitData.Find<std::vector<engine::Table>>(TarskWeaponKeys::WeaponParts));
}

BattleWeapon::BattleWeapon(std::uint8_t slotIndex, const engine::Parameters& data) : BaseWeapon(slotIndex, data) {
  MountParts(data.Find<std::vector<engine::Table>>(TarskWeaponKeys::WeaponParts));
}

// Mounts no parts, unlike the other two constructors.
BattleWeapon::BattleWeapon(const DroppedWeaponData& drop, std::string systemName)
    : BaseWeapon(drop, std::move(systemName)) {}

// Defined here because the header only forward-declares WeaponCalculator, and deleting it through
// the unique_ptr needs the full type.
BattleWeapon::~BattleWeapon() = default;

void BattleWeapon::MountParts(const std::vector<engine::Table>* data) {
  _parts = BattleWeaponParts::FromHashtable(data);
  for (const BattleWeaponPart& part : _parts) {
    ApplyAdditionalValues(part.BattleAdditionalValues());
  }
}

// Kinds with rules of their own override this. It runs on the finished weapon, so overrides may
// use its fields.
std::unique_ptr<WeaponCalculator> BattleWeapon::CreateCalculator(const WeaponServices& services) {
  return std::make_unique<WeaponCalculator>(*this, services);
}

// ---- the model

std::string BattleWeapon::ModelName() const {
  return Weapon::GetKnownModelName(SystemName(), Type());
}

// Null is allowed and just takes the view away. A new view is initialised before the parts are
// attached to it.
void BattleWeapon::SetWeaponView(const engine::Ref<BaseWeaponViewController>& view) {
  _view = view;
  if (_view) {
    _view->InitView(*this);
    for (const BattleWeaponPart& part : _parts) {
      _view->Attach(part);
    }
  }
}

void BattleWeapon::AddToPool() {
  if (!_view) {
    // Logged but otherwise harmless: without a model there is nothing to give back.
    Log::Error("Adding to pool Weapons with no WeaponView. DeathDummy?");
    return;
  }
  _view->AddToPool();
  // The model name is the key within the group, so the object is filed under the model that it
  // shows.
  PoolWrapper::Instance().AddObjectToPool(GroupKey::ThirdLookWeapon, _view->Owner(), ModelName());
}

// For callers that expect a view. Those that can do without one test _view directly and log
// nothing.
bool BattleWeapon::HasView() const {
  if (!_view) {
    Log::Error(Format("[BattleWeapon] WeaponView is null! {0}:{1}", SystemName(), WeaponID()));
  }
  return static_cast<bool>(_view);
}

// ---- state

WeaponState BattleWeapon::CurrentState() const {
  return _calculator->CurrentState();
}

bool BattleWeapon::IsReloading() const {
  return _calculator->IsReloading();
}

void BattleWeapon::UpdateWeapon(const OnWeaponChangeMode& onWeaponChangeMode) {
  // Only the states before and after the update are compared, so one that comes and goes within a
  // single update isn't reported.
  const WeaponState before = CurrentState();
  _calculator->UpdateWeapon();
  if (CurrentState() != before && onWeaponChangeMode) {
    onWeaponChangeMode(*this, before, CurrentState());
  }
}

void BattleWeapon::SwitchToThis(int timeWhenSwitchingWillBeFinished) {
  _calculator->SwitchToThis(timeWhenSwitchingWillBeFinished);
}

void BattleWeapon::ResetWeapon() {
  _calculator->ResetWeapon();
}

void BattleWeapon::SetZoom(bool zoom) {
  if (_view) {
    _view->Aim(zoom);
  }
  // Reached without a view too, so the zoom counts for the shooting even when no model shows it.
  _calculator->SetZoom(zoom);
}

void BattleWeapon::Bolt(std::function<void()> onComplete) {
  if (_view) {
    _view->Bolt(std::move(onComplete));
  }
}

// ---- firing

bool BattleWeapon::CalculateTarget(const engine::Camera& camera, Battle::IBattlePlayer& player) {
  return _calculator->CalculateTarget(camera, player);
}

bool BattleWeapon::HasInvalidTarget() const {
  return _calculator->HasInvalidTarget();
}

float BattleWeapon::GetTargetTime() const {
  return _calculator->GetTargetTime();
}

bool BattleWeapon::CanFire() {
  // The order matters: asking the calculator can start a swing or an aiming, and an empty weapon
  // must not get that far.
  return LoadedAmmo() > 0 && _calculator->CanFire();
}

bool BattleWeapon::CanFireBot() {
  return LoadedAmmo() > 0 && _calculator->CanFireBot();
}

std::optional<Shot> BattleWeapon::Fire(const PlayerMotionState& motionState, const engine::Camera& camera,
                                       Battle::IBattlePlayer& player) {
  // The loaded ammunition isn't tested here; CanFire does that.
  return _calculator->Fire(motionState, camera, player);
}

std::optional<Shot> BattleWeapon::BotFire(const PlayerMotionState& motionState, const engine::Camera& camera,
                                          Battle::IBattlePlayer& bot,
                                          const WeaponSpreadModification& spreadModification) {
  return _calculator->BotFire(motionState, camera, bot, spreadModification);
}

void BattleWeapon::StopFire() {
  _calculator->StopFire();
}

int BattleWeapon::ShotCount() const {
  return _calculator->ShotCount();
}

// ---- reloading

bool BattleWeapon::CanReload() const {
  // With 12 of 30 loaded and 90 in reserve this is true; with 30 of 30, or nothing in reserve, it
  // is false. Any reserve other than 0 counts, a negative one included.
  return AmmoReserve() != 0 && LoadedAmmo() != MaxLoadedAmmo() && !IsReloading() && !IsBolt();
}

void BattleWeapon::StartReloading() {
  // Without a view the calculator isn't started either, so the state stays as it was.
  if (!HasView()) {
    return;
  }
  _calculator->StartReloading();
  // A partial reload only opens here, and ProcessReloadingData plays a step for each answer. Other
  // kinds play the whole reload at once, with the duration in seconds: 2500 ms becomes 2.5.
  if (ReloadingType() == ReloadingTypes::Partial) {
    _view->StartReload(Ammo());
  } else {
    _view->Reload(Ammo(), static_cast<float>(ReloadDurMSec()) * 0.001f);
  }
}

void BattleWeapon::ProcessReloadingData(int timeWhenReloadingWillBeFinished, int loadedAmmo, int reservedAmmo) {
  _calculator->ProcessReloadingData(timeWhenReloadingWillBeFinished);
  // Comes before the view's reload step, which is handed the ammunition. The new counts are kept
  // even if there is no view.
  UpdateAmmo(loadedAmmo, reservedAmmo);
  if (HasView() && ReloadingType() == ReloadingTypes::Partial) {
    _view->Reload(Ammo());
  }
}

bool BattleWeapon::InterruptReloading(int loadedAmmo, int reservedAmmo) {
  // The calculator decides. When it refuses, the counts passed in are dropped.
  if (!_calculator->InterruptReloading()) {
    return false;
  }
  UpdateAmmo(loadedAmmo, reservedAmmo);
  if (_view) {
    _view->InterruptReloading();
  }
  return true;
}

void BattleWeapon::UpdateAmmo(int loadedAmmo, int reservedAmmo) {
  // Both counts are stored before the view is told, so it never sees a new magazine with an old
  // reserve.
  SetLoadedAmmo(loadedAmmo);
  SetAmmoReserve(reservedAmmo);
  if (_view) {
    _view->OnUpdateAmmo(Ammo());
  }
}

int BattleWeapon::TimeWhenReloadingWillBeFinished() const {
  return _calculator->TimeWhenReloadingWillBeFinished();
}

float BattleWeapon::GetReloadTime() const {
  // A share of the reload and not a time; TimeWhenReloadingWillBeFinished gives the moment.
  return _calculator->GetReloadProgress();
}

std::string BattleWeapon::ToText() const {
  return BaseWeapon::ToText() +
         Format("\nAmmo reserve: {0}, Loaded ammo: {1},\n Index={2}", AmmoReserve(), LoadedAmmo(), SlotIndex());
}

/*
 * Keeps two maps by slot: the kit that a fighter starts each life with, and the weapons he holds
 * now, which pickups may replace. Spawning puts the kit's weapons into the held slots and loads a
 * model where a weapon has no view. A weapon that loses its slot only joins a list; CleanWeapons,
 * which Kill and Hide call, decides later whether its model goes back. InitWeaponInstances has to
 * come before Spawn, and a weapon enters the held slots only after a first restore. The held slots
 * contain no null weapon, while the kit may.
 */
#include "battle/weapons/controllers/BaseWeaponController.h"

#include <algorithm>

#include "battle/avatar/players/IBattlePlayer.h"
#include "battle/presentation/loaders/PersonModelLoader.h"
#include "battle/presentation/weapon_views/BaseWeaponViewController.h"
#include "battle/presentation/weapon_views/WeaponSettings.h"
#include "battle/weapons/flight/TrajectoryCalculator.h"
#include "battle/weapons/kinds/ColdWeapon.h"
#include "engine/core/Log.h"
#include "engine/physics/Physics.h"
#include "engine/text/Format.h"
#include "network/realtime/battle/Keys.h"

using engine::Log;
using engine::Ref;
using engine::Vec3;
using WeaponPtr = BaseWeaponController::WeaponPtr;

REGISTER(BaseWeaponController)

// ---- the kit and its lives

void BaseWeaponController::InitWeaponInstances(
    const Ref<Battle::IBattlePlayer>& owner,
    const std::optional<engine::Dictionary<std::int32_t, engine::Table>>& weaponsData, const WeaponServices& services) {
  _player = owner;
  if (!weaponsData) {
    return;
  }
  // Models of the old kit go back before it is replaced. The new kit is built apart, so when
  // reading it throws, the old entries stay in the map, though without their models.
  CleanWeaponInstances();
  std::map<int, WeaponPtr> kit;
  for (const auto& [key, data] : *weaponsData) {
    const auto type = static_cast<WeaponType>(data.Get<int>(TarskWeaponKeys::WeaponTypeID));
    const auto slot = static_cast<std::uint8_t>(data.At(TarskWeaponKeys::WeaponSlotID).Convert<int>());
    const WeaponPtr weapon = BattleWeapon::CreateBattleWeapon(slot, type, data, services);
    // A weapon that can't be created is logged, but its slot keeps a null entry, so code that
    // walks the kit has to check for null.
    if (!weapon) {
      Log::Error(Format("error creation weapon: idx {0} type {1} ", slot, type));
    }
    if (!kit.emplace(slot, weapon).second) {
      throw engine::InvalidOperation(Format("The kit has two weapons for slot {0}", slot));
    }
  }
  _weaponsSlotsSourceInstances = std::move(kit);
}

void BaseWeaponController::Spawn(const Ref<engine::AudioSource>& audioSource) {
  RestoreWeaponFromInstances();
  InitEffects(audioSource);
}

void BaseWeaponController::RestoreWeaponFromInstances() {
  for (const auto& [slot, weapon] : _weaponsSlotsSourceInstances) {
    if (weapon) {
      RestoreWeapon(slot, weapon, true, true);
    }
  }
}

void BaseWeaponController::RestoreWeapon(int slot, const WeaponPtr& weapon, bool restoreAmmo,
                                         bool cleanDroppedWeapons) {
  const auto& kit = _weaponsSlotsSourceInstances;
  // Checked only before the first restore; an empty kit or a null entry is logged, and the restore
  // goes on.
  if (!_isValid && (kit.empty() || std::ranges::any_of(kit, [](const auto& entry) { return !entry.second; }))) {
    Log::Error("something wrong with weapon instances");
  }
  // Has to be set before InitWeapon, which otherwise loads the model but puts nothing into the
  // slot.
  _isValid = true;
  if (restoreAmmo) {
    weapon->RestoreAmmo();
  }
  InitWeapon(slot, weapon, cleanDroppedWeapons);
}

void BaseWeaponController::RestoreWeapon(const WeaponPtr& weapon, bool cleanDroppedWeapons) {
  if (weapon) {
    RestoreWeapon(weapon->SlotIndex(), weapon, false, cleanDroppedWeapons);
  }
}

void BaseWeaponController::PickupWeapon(const WeaponPtr& weapon, const Ref<engine::AudioSource>& audioSource) {
  InitWeapon(weapon->SlotIndex(), weapon, false);
  InitEffects(audioSource);
}

int BaseWeaponController::InitWeapon(int slot, const WeaponPtr& weapon, bool cleanDroppedWeapons) {
  // A weapon that still has its view keeps it, so a kit weapon isn't loaded again in its next
  // life.
  if (!weapon->WeaponView()) {
    LoadView(*weapon);
  }
  if (_isValid) {
    const WeaponPtr kept = weapon;  // the argument may be the entry of a slot
    if (cleanDroppedWeapons) {
      EmptyForeignSlots();
    }
    // The old weapon is queued for cleaning, even when it is the very one about to be put back;
    // CleanWeapons sorts that out later.
    RemoveSlot(slot);
    _weaponsSlots[slot] = kept;
  }
  return slot;
}

void BaseWeaponController::LoadView(BattleWeapon& weapon) {
  const Ref<engine::Object> model = LoadWeapon(weapon.ModelName());
  if (!model) {
    throw engine::NullReference(Format("Weapon Model Not Found: {0} ", weapon.SystemName()));
  }
  weapon.SetWeaponInfo(model->Get<WeaponSettings>());
  const Ref<BaseWeaponViewController> view = InitWeaponView(weapon, *model);
  if (!view) {
    throw engine::NullReference("WEAPON" + weapon.SystemName() + " VIEW IS NULL");
  }
  weapon.SetWeaponView(view);
  view->SetVisualState(false);
}

Ref<engine::Object> BaseWeaponController::LoadWeapon(const std::string& modelName) {
  const auto loaded = PersonModelLoader::LoadWeapon(modelName, _rightWeaponContainer, GetWeaponLayer());
  // A model from the pool may carry a view that was in use before, so that view is initialised
  // again; a new model skips this.
  if (loaded.IsWeaponFromPool && loaded.WeaponView) {
    loaded.WeaponView->ReinitView();
  }
  return loaded.WeaponObject;
}

Ref<BaseWeaponViewController> BaseWeaponController::InitWeaponView(BattleWeapon&, engine::Object& model) {
  return model.GetInDescendants<BaseWeaponViewController>(true);
}

// The slots and the current index stay. The two pointers are dropped, and models go back except
// those of the kit and of held weapons that stand in for it.
void BaseWeaponController::Kill() {
  _currentWeapon = nullptr;
  _previousWeapon = nullptr;
  CleanWeapons();
}

void BaseWeaponController::Hide() {
  for (const WeaponPtr& weapon : Weapons()) {
    if (weapon->WeaponView()) {
      weapon->WeaponView()->SetVisualState(false);
    }
    // Runs for weapons without a view too, as does CleanWeaponInstances, so an override of
    // CleanWeapon has to cope with a missing one.
    CleanWeapon(*weapon);
  }
  CleanWeapons();
  CleanWeaponInstances();
}

// ---- giving models back

bool BaseWeaponController::RemoveSlot(int slot) {
  const auto entry = _weaponsSlots.extract(slot);
  // The extracted node still owns the weapon, so it outlives its map entry until it is queued. The
  // current weapon isn't changed here.
  if (entry) {
    AddWeaponToClean(entry.mapped());
  }
  return !entry.empty();
}

void BaseWeaponController::EmptyForeignSlots() {
  // Goes over a copy, because RemoveSlot takes entries out of the map itself.
  for (const auto& [slot, weapon] : std::map(_weaponsSlots)) {
    if (!IsKitWeapon(weapon)) {
      RemoveSlot(slot);
    }
  }
}

bool BaseWeaponController::IsKitWeapon(const WeaponPtr& weapon) const {
  const auto entry = _weaponsSlotsSourceInstances.find(weapon->SlotIndex());
  // Compares the object and not its type: another weapon of the same kind in a kit slot is still
  // foreign.
  return entry != _weaponsSlotsSourceInstances.end() && entry->second == weapon;
}

void BaseWeaponController::AddWeaponToClean(const WeaponPtr& weapon) {
  // Without a view there is no model to return, and a weapon queued twice would be cleaned twice.
  if (weapon && weapon->WeaponView() && std::ranges::find(_weaponsToClean, weapon) == _weaponsToClean.end()) {
    _weaponsToClean.push_back(weapon);
  }
}

// A weapon that stands in for one of the kit keeps its model as long as it has the slot.
void BaseWeaponController::CleanWeapons() {
  const std::vector<WeaponPtr> held = Weapons();
  for (const WeaponPtr& weapon : held) {
    AddWeaponToClean(weapon);
  }
  for (const WeaponPtr& weapon : std::exchange(_weaponsToClean, {})) {
    // With a kit in slots 1 and 2, a weapon picked up for slot 1 keeps its model while it is held,
    // and one for slot 4 loses it. A foreign weapon that was already replaced in slot 1 loses it
    // too.
    const bool standsIn =
        _weaponsSlotsSourceInstances.contains(weapon->SlotIndex()) && std::ranges::find(held, weapon) != held.end();
    if (!IsKitWeapon(weapon) && !standsIn) {
      CleanWeapon(*weapon);
    }
  }
}

void BaseWeaponController::CleanWeaponInstances() {
  for (const auto& [slot, weapon] : _weaponsSlotsSourceInstances) {
    if (weapon) {
      CleanWeapon(*weapon);
    }
  }
}

// ---- what he holds

WeaponPtr BaseWeaponController::operator[](int slot) const {
  if (!HasSlot(slot)) {
    Log::Error(Format("[BaseWeaponController.this_get] There is no slot '{0}'! Slots={1}", slot, SlotsText()));
    return nullptr;
  }
  return _weaponsSlots.at(slot);
}

std::vector<WeaponPtr> BaseWeaponController::Weapons() const {
  std::vector<WeaponPtr> weapons;
  for (const auto& [slot, weapon] : _weaponsSlots) {
    weapons.push_back(weapon);
  }
  return weapons;
}

std::string BaseWeaponController::SlotsText() const {
  std::string text;
  for (const auto& [slot, weapon] : _weaponsSlots) {
    text += (text.empty() ? "" : ",") + std::to_string(slot);
  }
  return text;
}

void BaseWeaponController::SetCurrentWeaponIndex(int slot) {
  if (!HasSlot(slot)) {
    Log::Error(Format("[BaseWeaponController.CurrentWeaponIndex_set] There is no slot '{0}'! Slots={1}. UserID={2}",
                      slot, SlotsText(), _player ? _player->UserID() : 0));
    return;
  }
  // Choosing the same slot again makes the previous weapon equal to the current one. A missing
  // slot returns above and changes nothing.
  _previousWeapon = _currentWeapon;
  _currentWeaponIndex = slot;
  _currentWeapon = _weaponsSlots.at(slot);
}

Ref<WeaponSettings> BaseWeaponController::CurrentWeaponInfo() const {
  return _currentWeapon ? _currentWeapon->WeaponInfo() : nullptr;
}

std::shared_ptr<ColdWeapon> BaseWeaponController::CurrentKnife() const {
  // The cast also gives null when the slot holds something other than a ColdWeapon.
  return HasSlot(KNIFE_SLOT) ? std::dynamic_pointer_cast<ColdWeapon>(_weaponsSlots.at(KNIFE_SLOT)) : nullptr;
}

int BaseWeaponController::GetFirstWeaponSlot() const {
  if (_weaponsSlots.empty()) {
    Log::Error("[BaseWeaponController.GetFirstWeaponSlot] Can't find min slot!");
    // A slot may have the index 0 too, so the result alone doesn't tell that there was none;
    // HasWeapon does.
    return 0;
  }
  return _weaponsSlots.begin()->first;
}

WeaponPtr BaseWeaponController::GetWeaponByType(WeaponType type) const {
  // The current weapon can be found even after its slot was emptied, since RemoveSlot leaves the
  // pointer. The others are tried from the lowest slot up.
  if (_currentWeapon && _currentWeapon->Type() == type) {
    return _currentWeapon;
  }
  for (const auto& [slot, weapon] : _weaponsSlots) {
    if (weapon->Type() == type) {
      return weapon;
    }
  }
  return nullptr;
}

WeaponPtr BaseWeaponController::FindWeapon(int weaponID) const {
  // The held slots are searched before the kit, whose null entries make the check below necessary.
  for (const auto* weapons : {&_weaponsSlots, &_weaponsSlotsSourceInstances}) {
    for (const auto& [slot, weapon] : *weapons) {
      if (weapon && weapon->WeaponID() == weaponID) {
        return weapon;
      }
    }
  }
  return nullptr;
}

bool BaseWeaponController::CanSetWeapon(int slot, bool considerColdWeapon) const {
  if (!HasSlot(slot)) {
    return false;
  }
  const BattleWeapon& weapon = *_weaponsSlots.at(slot);
  // Either count is enough: a reserve of 0 with 1 round loaded passes. A cold weapon without
  // ammunition passes only when the caller asks for it.
  return weapon.AmmoReserve() + weapon.LoadedAmmo() > 0 || (considerColdWeapon && weapon.IsColdWeapon());
}

bool BaseWeaponController::HasWeaponWithAmmo(bool considerColdWeapon) const {
  return std::ranges::any_of(_weaponsSlots,
                             [&](const auto& entry) { return CanSetWeapon(entry.first, considerColdWeapon); });
}

float BaseWeaponController::GetRadarDistance(WeaponType type) const {
  const WeaponPtr weapon = GetWeaponByType(type);
  return weapon ? weapon->RadarSqrDistance() : 0;
}

// ---- places

Vec3 BaseWeaponController::ThrowOrigin() const {
  // Only whether there is an obstacle matters here, not where: one on the way moves the origin
  // back to the fighter's own position, so nothing starts from behind a wall.
  const bool isFree = _grenadeTarget && !CheckIsTargetStuck(_grenadeTarget->Position());
  return isFree ? _grenadeTarget->Position() : Owner().Position();
}

Vec3 BaseWeaponController::ThrowDirection() const {
  // Follows the target even where ThrowOrigin had to fall back to the fighter's position.
  return _grenadeTarget ? _grenadeTarget->Forward() : Owner().Forward();
}

std::optional<Vec3> BaseWeaponController::CheckIsTargetStuck(const Vec3& targetPosition) const {
  const engine::Hit hit =
      engine::Physics::Linecast(Owner().Position(), targetPosition, TrajectoryCalculator::OBSTACLE_MASK);
  return hit ? std::optional(hit.Point) : std::nullopt;
}

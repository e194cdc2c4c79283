/*
 * Puts a killstreak's weapon into its owner's slot and brings the earlier one back at the finish.
 * Launch has nothing to wait for and reports success within the call. Activate refills the weapon,
 * remembers what held the slot and hands the weapon over; Finish uses that memory to undo the
 * swap. The juggernaut wraps both steps to change how a remote owner's body looks.
 */
#include "battle/units/killstreaks/WeaponKillstreaks.h"

#include "battle/avatar/appearance/PlayerAppearance.h"
#include "battle/avatar/players/ThirdLookBattlePlayer.h"
#include "battle/weapons/BattleWeapon.h"
#include "battle/weapons/controllers/BaseWeaponController.h"
#include "engine/assets/Assets.h"
#include "network/realtime/battle/Keys.h"
#include "network/realtime/battle/RecordReader.h"

namespace Battle::Killstreaks {

namespace {

// A body that is hidden stays so.
void ChangeTeam(PlayerAppearance& appearance, BattleTeam team) {
  const bool isVisible = appearance.IsVisible();
  appearance.ChangeTeam(team);
  if (!isVisible) {
    appearance.Hide();
  }
}

}  // namespace

BattleKillstreakWeaponBase::BattleKillstreakWeaponBase(const engine::Parameters& data, const PlayerRef& owner,
                                                       const WeaponServices& services)
    : BattleKillstreakBase(data, owner) {
  const Vexil::Network::Nexar::Battle::RecordReader from(this, data);
  _killstreakWeapon =
      BattleWeapon::CreateBattleWeapon(from.Get<engine::Parameters>(KillstrikeDataKey::WeaponData), services);
  // The other methods use the weapon without checking it, so a killstreak can't be built without
  // one.
  if (!_killstreakWeapon) {
    throw engine::InvalidOperation("There is no such weapon");
  }
}

bool BattleKillstreakWeaponBase::IsOwnerBusy() const {
  return BattleKillstreakBase::IsOwnerBusy() || _currentState == KillstreakState::Finishing;
}

bool BattleKillstreakWeaponBase::IsUsedUp() const {
  // Counts the reserve and the loaded rounds together: 0 in reserve and 3 loaded is not yet used
  // up.
  return _killstreakWeapon->AmmoReserve() + _killstreakWeapon->LoadedAmmo() <= 0;
}

void BattleKillstreakWeaponBase::Launch(KillstreakLaunching onLaunchedHandler) {
  _currentState = KillstreakState::Launched;
  if (onLaunchedHandler) {
    onLaunchedHandler(*this, true, std::nullopt, std::nullopt);
  }
}

std::shared_ptr<BattleWeapon> BattleKillstreakWeaponBase::WeaponInSlot() const {
  const BaseWeaponController& weapons = *_owner->WeaponController();
  const int slot = _killstreakWeapon->SlotIndex();
  return weapons.HasSlot(slot) ? weapons[slot] : nullptr;
}

void BattleKillstreakWeaponBase::Activate(std::optional<int> /*timeOfFinishingMSec*/) {
  StartCooldown(CurrentTimeMSec());
  _killstreakWeapon->ResetWeapon();
  // Without the refill, a weapon emptied in an earlier run would count as used up straight away.
  _killstreakWeapon->RestoreAmmo();
  // If the killstreak's own weapon already holds the slot, storing it would overwrite the one that
  // Finish has to bring back.
  if (WeaponInSlot() != _killstreakWeapon) {
    _storedWpn = WeaponInSlot();
  }
  _owner->PickWeapon_OLD(_killstreakWeapon, true);
  _killstreakWeapon->SetIsDrop(false);
  _currentState = KillstreakState::Activated;
}

void BattleKillstreakWeaponBase::Finish() {
  // An owner who has died since has his kit back already.
  if (!_owner->IsDead() && WeaponInSlot() == _killstreakWeapon) {
    // With nothing to bring back, the slot itself goes, or the killstreak's weapon would stay in
    // it. RestoreWeapon is called either way and then gets null.
    if (!_storedWpn) {
      _owner->WeaponController()->RemoveSlot(_killstreakWeapon->SlotIndex());
    }
    _owner->WeaponController()->RestoreWeapon(_storedWpn, false);
  }
  BattleKillstreakBase::Finish();
}

void BattleKillstreakWeaponBase::ResetForReusing() {
  _killstreakWeapon->ResetWeapon();
  _killstreakWeapon->ResetAmmo();
  BattleKillstreakBase::ResetForReusing();
}

void BattleKillstreakJuggernaut::Activate(std::optional<int> timeOfFinishingMSec) {
  // The cast gives null for an owner who is not a remote player; for him only the weapon changes.
  if (const auto remote = _owner.As<ThirdLookBattlePlayer>()) {
    remote->SetImpactEffectModification(std::make_shared<BattlePlayerEffectImpactModification>("HealthHitJager"));
    PlayerAppearance& appearance = *remote->PlayerAppearance();
    // Read before the team becomes None, because Finish returns the body to this value.
    _realTeam = appearance.CurrentTeam();
    ChangeTeam(appearance, BattleTeam::None);
    appearance.AttachSkin(SkinType::none, engine::Assets::Load<PlayerSkinAsset>("CharacterSkins/Juggernaut"));
    appearance.HideAccessories();
  }
  BattleKillstreakWeaponBase::Activate(timeOfFinishingMSec);
}

void BattleKillstreakJuggernaut::Finish() {
  if (const auto remote = _owner.As<ThirdLookBattlePlayer>()) {
    ChangeTeam(*remote->PlayerAppearance(), _realTeam);
    remote->PlayerAppearance()->ApplyCurrentAccessories();
  }
  _owner->SetImpactEffectModification(nullptr);
  BattleKillstreakWeaponBase::Finish();
}

}  // namespace Battle::Killstreaks

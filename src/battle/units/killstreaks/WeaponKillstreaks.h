#pragma once

#include "battle/core/BattleFwd.h"
#include "battle/units/killstreaks/BattleKillstreakBase.h"
#include "battle/weapons/WeaponServices.h"
#include "network/realtime/battle/BattleTeam.h"

namespace Battle::Killstreaks {

// Puts a weapon into its owner's hands until the rounds are spent: the rocket launcher, the pistol with the shield,
// the flamer.
class BattleKillstreakWeaponBase : public BattleKillstreakBase {
 public:
  BattleKillstreakWeaponBase(const engine::Parameters& data, const PlayerRef& owner, const WeaponServices& services);

  const std::shared_ptr<BattleWeapon>& KillstreakWeapon() const { return _killstreakWeapon; }
  // The one that had its slot; may be none.
  const std::shared_ptr<BattleWeapon>& StoredWpn() const { return _storedWpn; }
  void OverrideWeaponToRestoreAfterFinishingForTutorial(std::shared_ptr<BattleWeapon> weapon) {
    _storedWpn = std::move(weapon);
  }

  bool IsOwnerBusy() const override;
  // Succeeds at once.
  void Launch(KillstreakLaunching onLaunchedHandler) override;
  void Activate(std::optional<int> timeOfFinishingMSec) override;
  void Finish() override;
  void ResetForReusing() override;

 protected:
  bool IsUsedUp() const override;

 private:
  // None when the owner lacks the slot.
  std::shared_ptr<BattleWeapon> WeaponInSlot() const;

  std::shared_ptr<BattleWeapon> _killstreakWeapon;
  std::shared_ptr<BattleWeapon> _storedWpn;
};

// Others see its owner in the heavy suit.
class BattleKillstreakJuggernaut : public BattleKillstreakWeaponBase {
 public:
  using BattleKillstreakWeaponBase::BattleKillstreakWeaponBase;

  void Activate(std::optional<int> timeOfFinishingMSec) override;
  void Finish() override;

 private:
  BattleTeam _realTeam = BattleTeam::None;
};

}  // namespace Battle::Killstreaks

#pragma once

#include <map>
#include <string>
#include <vector>

#include "battle/core/modes/DeathmatchMode.h"
#include "engine/core/Event.h"
#include "network/realtime/battle/KillerType.h"

// All against all on a ladder of weapons. The server says when a player climbs; the mode counts and shows.
class GunGameMode : public DeathmatchMode {
 public:
  // The rung on which a player stands.
  struct CurrentWeaponData {
    std::uint8_t GunGameWeaponIndex = 0;
    std::int16_t WeaponID = 0;
    std::uint8_t CurrentKillsCount = 0;  // with this rung's weapon
    std::uint8_t KillsToChangeWpn = 0;

    std::string ToText() const;
  };

  // Both tell of the local player. His rung from 0, and the length of the ladder.
  engine::Event<int, int> OnPlayerWpnDataChanged;
  engine::Event<int> OnPlayerKillsChanged;

  GunGameMode(const engine::Ref<BattleManager>& battleMngr, const engine::Ref<BattleNetworkManager>& battleNetMngr);

  // The ladder from its foot, as ids of the catalogue.
  const std::vector<std::int16_t>& WeaponIDs() const { return _weaponIDs; }
  // By actor number; who leaves stays in it.
  const std::map<std::uint8_t, CurrentWeaponData>& PlayersWpnIndices() const { return _rungs; }
  // None outside the ladder.
  std::optional<CurrentWeaponData> CreateWeaponData(int wpnIndex) const;
  std::optional<CurrentWeaponData> CreateFirstWeaponData() const { return CreateWeaponData(0); }

  void ProcessWeaponPickingEvent(const BattlePlayerRef& player, const BattleWeapon& weapon) override;
  void Clean() override;
  // Only to a knife, and back to the weapon in hand.
  bool CanChangeWeapon(const BattlePlayerRef& player, const std::shared_ptr<BattleWeapon>& wpnToChange) const override;
  bool CanSendSpawnRequest() const override;
  bool CanUseKillstreaks() const override { return false; }
  bool CanUseGrenades(const BattleGrenade& grenade) const override;

 private:
  // Puts a new player on the first rung. None when there is no ladder.
  CurrentWeaponData* RungOf(const BattlePlayerRef& player);
  void TakeAwayWeapon(const BattlePlayerRef& player, std::int16_t weaponID, const BattleWeapon& successor) const;

  void OnPlayerHasBeenAdded(const BattlePlayerRef& player);
  void OnPlayerHasBeenSpawned(const BattlePlayerRef& player, bool success);
  void OnPlayerHasBeenKilled(const BattlePlayerRef& killer, const BattlePlayerRef& victim, KillerType killerType,
                             std::optional<std::uint8_t> sourceType);

  std::vector<std::int16_t> _weaponIDs;
  std::vector<std::uint8_t> _killsToChangeWpn;
  std::map<std::uint8_t, CurrentWeaponData> _rungs;
};

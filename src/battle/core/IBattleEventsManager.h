#pragma once

#include <memory>
#include <optional>

#include "battle/core/BattleFwd.h"
#include "battle/core/GameStateType.h"
#include "data/catalogue/ItemTypes.h"
#include "data/catalogue/WeaponType.h"
#include "data/config/RewardType.h"
#include "engine/core/Event.h"
#include "network/realtime/battle/KillerType.h"

namespace engine {
class Object;
}

// What happens in a battle, for those who only listen.
class IBattleEventsManager {
 public:
  using BattleUnitPtr = std::shared_ptr<BattleUnitBase>;

  virtual ~IBattleEventsManager() = default;

  engine::Event<GameStateType> OnGameStateChangedEvent;

  // ---- players
  engine::Event<const BattlePlayerRef&> OnPlayerInited;
  // He is out of all lists already; his object still stands.
  engine::Event<const BattlePlayerRef&> OnPlayerRemoved;
  // With whether it succeeded; a failed spawn of a remote player comes without a player.
  engine::Event<const BattlePlayerRef&, bool> OnSpawnPlayer;
  // Killer, victim, what killed, and its WeaponType or BattleUnitType. No killer when he has left the battle.
  engine::Event<const BattlePlayerRef&, const BattlePlayerRef&, KillerType, std::optional<std::uint8_t>> OnPlayerKilled;

  // ---- shots
  engine::Event<const BattlePlayerRef&, WeaponType> OnPlayerMadeShot;
  // The shooter, the local player, where the hit came from, and the weapon.
  engine::Event<const BattlePlayerRef&, const BattlePlayerRef&, const engine::Ref<engine::Object>&, WeaponType>
      OnLocalPlayerHitByEnemy;
  engine::Event<> OnLocalPlayerHitEnemy;
  engine::Event<GameLogic::Reward::RewardType> OnLocalUserGotMedalReward;

  // ---- equipment
  // The server refused a switch, or made one by itself.
  engine::Event<> OnWeaponHardlySwitchedForLocalPlayerEvent;
  // The server agreed that the local player takes a grenade in hand.
  engine::Event<const BattleGrenade&> OnLaunchGrenadeResponse;
  // It agreed to his throw: the slot, the grenade's id, and how many of them he has used in this battle.
  engine::Event<GrenadeSlotNumber, std::int16_t, std::int16_t> OnThrowGrenadeResponse;
  // Only the local player's use comes with the count of used ones.
  engine::Event<const BattlePlayerRef&, const std::shared_ptr<BattleBooster>&, std::optional<std::int16_t>>
      OnPlayerUsedBooster;

  // ---- battle units; none for one that the server names and the battle doesn't have
  // With its owner.
  engine::Event<const BattlePlayerRef&, const BattleUnitPtr&> OnBattleUnitHasBeenAdded;
  // Both come while the unit is still there.
  engine::Event<const BattleUnitPtr&> OnBattleUnitHasBeenDestroyed;
  engine::Event<const BattleUnitPtr&> OnBattleUnitHasBeenRemoved;
};

#pragma once

#include <algorithm>
#include <cstdint>
#include <string>

#include "engine/math/Vectors.h"
#include "engine/reflect/Enum.h"

NAMED_ENUM_OF(ShotTargetType, std::uint8_t, NONE = 0, PLAYER = 1, PLAYER_ITEM = 2, GATES = 4, WALLS = 5,
              BATTLE_UNIT = 6)

// A zone of a player's body. It travels in the high four bits of a byte that it shares with the type of the target.
NAMED_ENUM_OF(PlayerHitZone, std::uint8_t, BASE = 0, NUTS = 16, HEAD = 32, LEFT_HAND = 48, RIGHT_HAND = 64,
              LEFT_LEG = 80, RIGHT_LEG = 96, EMPTY = 97)

// The material of a wall, in the same bits.
NAMED_ENUM_OF(WallHitZone, std::uint8_t, NONE = 0, METAL = 16, WOOD = 32, STONE = 48, GRASS = 64, GLASS = 80)

// What every hit tells: whom, where, and how much it costs. The server fills in the damages.
struct IShotTarget {
  std::uint8_t TargetID = 0;  // an actor number, or the id of a battle unit
  ShotTargetType TargetType = ShotTargetType::NONE;
  std::uint8_t HitZone = 0;  // a PlayerHitZone or a WallHitZone
  int HealthDamage = 0;
  int EnergyDamage = 0;  // to the armour

  // To health and armour together; never negative.
  int TotalDamage() const {
    return static_cast<int>(std::clamp<std::int64_t>(std::int64_t{HealthDamage} + EnergyDamage, 0, INT32_MAX));
  }
};

// One hit of a player's shot.
struct ShotTarget : IShotTarget {
  ShotTarget() = default;
  // Only the lowest eight bits of the id are kept.
  ShotTarget(int targetID, ShotTargetType targetType, std::uint8_t hitZone)
      : IShotTarget{static_cast<std::uint8_t>(targetID), targetType, hitZone} {}

  std::int64_t ItemTimeStamp = 0;  // only the server sets it
  engine::Vec3 HitPoint;           // stays on this side

  std::uint8_t TargetTypeDescriptor() const { return HitZone | static_cast<std::uint8_t>(TargetType); }
  void SetTargetTypeDescriptor(std::uint8_t value) {
    HitZone = value & 0xF0;
    TargetType = static_cast<ShotTargetType>(value & 0x07);
  }

  std::string ToText() const;
};

// One hit of a battle unit's shot or explosion.
struct BattleUnitShotTarget : IShotTarget {
  BattleUnitShotTarget() = default;
  BattleUnitShotTarget(std::uint8_t targetID, ShotTargetType targetType, std::uint8_t hitZone)
      : IShotTarget{targetID, targetType, hitZone} {}

  std::string ToText() const;
};

/*
 * Carries one kill as a plain record: everything is given to the constructor, and afterwards there
 * are only getters. GameScore passes such records on to its listeners by shared pointer, so
 * several of them may read the same one.
 */
#pragma once

#include <cstdint>
#include <optional>

#include "battle/core/KillerType.h"
#include "battle/units/ShotTarget.h"

// Who killed whom, and with what.
class FragKill {
 public:
  // The type of the source is a WeaponType or a BattleUnitType, its id that of the weapon or grenade.
  FragKill(int killerUserID, int victimUserID, ::KillerType killerType,
           std::optional<std::uint8_t> killerDamageSourceInnerType, std::optional<int> killerDamageSourceInnerID,
           ::PlayerHitZone playerHitZone)
      : _killerUserID(killerUserID),
        _victimUserID(victimUserID),
        _killerType(killerType),
        _killerDamageSourceInnerType(killerDamageSourceInnerType),
        _killerDamageSourceInnerID(killerDamageSourceInnerID),
        _playerHitZone(playerHitZone) {}

  int KillerUserID() const { return _killerUserID; }
  int VictimUserID() const { return _victimUserID; }
  // Worked out from the two ids at each call; the killer type has no say in it.
  bool IsSuicide() const { return _killerUserID == _victimUserID; }
  ::KillerType KillerType() const { return _killerType; }
  // Empty means that no type was given, which differs from a type whose value is 0. Check before
  // reading it.
  std::optional<std::uint8_t> KillerDamageSourceInnerType() const { return _killerDamageSourceInnerType; }
  std::optional<int> KillerDamageSourceInnerID() const { return _killerDamageSourceInnerID; }
  ::PlayerHitZone PlayerHitZone() const { return _playerHitZone; }

 private:
  int _killerUserID;
  int _victimUserID;
  ::KillerType _killerType;
  // A bare byte, because values of two different enums go in here. The byte itself doesn't tell
  // which one, so this must be known before it is cast back.
  std::optional<std::uint8_t> _killerDamageSourceInnerType;
  std::optional<int> _killerDamageSourceInnerID;
  ::PlayerHitZone _playerHitZone;
};

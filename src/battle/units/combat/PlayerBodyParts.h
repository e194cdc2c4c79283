#pragma once

#include "engine/core/Component.h"
#include "network/realtime/battle/ShotTarget.h"

class FirstLookBattlePlayer;
class ThirdLookBattlePlayer;
namespace Battle {
class IBattlePlayer;
}

namespace WeaponCalculation {

// Stands beside each hit collider of a fighter, and tells whose it is and what it is. The names of these objects begin
// with "CAT".
class BasePlayerBodyPart : public engine::Component {
 public:
  virtual engine::Ref<Battle::IBattlePlayer> Player() const = 0;
  // A PlayerHitZone.
  virtual std::uint8_t HitZone() const { return static_cast<std::uint8_t>(_hitZone); }

 private:
  PlayerHitZone _hitZone = PlayerHitZone::BASE;

  COMPONENT(BasePlayerBodyPart, engine::Component)
  FIELDS(_hitZone)
};

// A part of the local player, for bots to shoot at.
class FirstLookPlayerBodyPart : public BasePlayerBodyPart {
 public:
  engine::Ref<Battle::IBattlePlayer> Player() const override;
  void SetPlayerRef(const engine::Ref<FirstLookBattlePlayer>& localPlayer) { _player = localPlayer; }

 private:
  engine::Ref<FirstLookBattlePlayer> _player;

  COMPONENT(FirstLookPlayerBodyPart, BasePlayerBodyPart)
  FIELDS()
};

// A part of a remote player or a bot. It finds its player above itself.
class ThirdLookPlayerBodyPart : public BasePlayerBodyPart {
 public:
  engine::Ref<Battle::IBattlePlayer> Player() const override;
  void FindThirdLookBattlePlayer();

 protected:
  void OnCreated() override;

 private:
  engine::Ref<ThirdLookBattlePlayer> _player;

  COMPONENT(ThirdLookPlayerBodyPart, BasePlayerBodyPart)
  FIELDS()
};

}  // namespace WeaponCalculation

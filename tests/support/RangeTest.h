#pragma once

#include "battle/avatar/players/ThirdLookBattlePlayer.h"
#include "battle/core/IBattlePlayersLayersManager.h"
#include "battle/core/IBattlePlayersList.h"
#include "battle/core/IPlayersRelationshipsController.h"
#include "battle/weapons/BattleWeapon.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "foundation/GameLayers.h"
#include "network/realtime/battle/Keys.h"
#include "tests/battle/core/BattleClock.h"
#include "tests/support/Support.h"

namespace test {

// A living player who is nothing but a place and a side.
class Figure : public ThirdLookBattlePlayer {
 public:
  void Enter(std::uint8_t actorID, std::int16_t team) {
    _actorID = actorID;
    SetTeam(team);
    SetIsDead(false);
  }
  void Die() { SetIsDead(true); }
  void Carry(std::shared_ptr<IBaseGrenadesController> grenades) { _grenadesCtrl = std::move(grenades); }
  void Carry(std::shared_ptr<Battle::Killstreaks::BattleKillstreaksController> killstreaks) {
    _killstreakCtrl = std::move(killstreaks);
  }

  COMPONENT(Figure, ThirdLookBattlePlayer)
  FIELDS()
};

// Weapons on a range, without a battle: the shooter stands at the origin and looks along z from a height of 1.5.
class RangeTest : public EngineTest,
                  public IBattlePlayersList,
                  public IBattlePlayersLayersManager,
                  public Battle::IPlayersRelationshipsController {
 protected:
  static constexpr std::int16_t OWN_TEAM = 1;
  static constexpr std::int16_t ENEMIES = 2;
  static constexpr float EYE_HEIGHT = 1.5f;

  RangeTest();

  // A rifle without spread, with these keys in place of its own.
  static engine::Table WeaponData(WeaponType type, const engine::Table& changes = {});
  std::shared_ptr<BattleWeapon> Make(WeaponType type, const engine::Table& changes = {});
  static engine::Table Bonus(AdditionalValues::ValueType type, float value);
  // A body 0.6 wide and 1.8 high, with a head on top of it; the actor numbers count from 2.
  engine::Ref<Figure> AddFigure(const engine::Vec3& feet, std::int16_t team = ENEMIES);
  static engine::Ref<engine::Object> AddWall(const engine::Vec3& centre, const engine::Vec3& size);
  // The state after an update at this time.
  WeaponState At(int time, BattleWeapon& weapon);
  std::optional<Shot> Fire(BattleWeapon& weapon) { return weapon.Fire({}, *Camera, *Shooter); }
  bool Aims(BattleWeapon& weapon) { return weapon.CalculateTarget(*Camera, *Shooter); }

  std::vector<BattlePlayerRef> Players() const override { return _players; }
  BattlePlayerRef GetPlayer(std::uint8_t actorID) const override { return _players.at(actorID - 1); }
  bool ContainsThirdLookPlayer(std::uint8_t) const override { return true; }
  int ThirdLookPlayersCount() const override { return static_cast<int>(_players.size()); }
  int GetLayerMask(const BattlePlayerRef&) const override { return ~(1 << GameLayers::IGNORE_MY_PHYSICS); }
  int GetGrenadeLayerMask(const BattlePlayerRef&) const override { return 1 << GameLayers::DEFAULT; }
  bool ArePlayersEnemies(const BattlePlayerRef& a, const BattlePlayerRef& b) const override {
    return a->Team() != b->Team();
  }
  bool AreEnemies(const CombatUnitRef& a, const CombatUnitRef& b) const override { return a->Team() != b->Team(); }
  bool IsPlayerEnemyForCombatUnit(const BattlePlayerRef& a, const CombatUnitRef& b) const override {
    return a->Team() != b->Team();
  }
  bool IsEnemyForLocalPlayer(const CombatUnitRef& unit) const override { return unit->Team() != OWN_TEAM; }
  bool IsPlayerEnemyForLocalPlayer(const BattlePlayerRef& player) const override { return player->Team() != OWN_TEAM; }

  BattleClock Clock;
  engine::Ref<Figure> Shooter;
  engine::Ref<engine::Camera> Camera;

 private:
  std::vector<BattlePlayerRef> _players;
};

}  // namespace test

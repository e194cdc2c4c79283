#pragma once

#include "battle/core/movement/NetworkInterpolators.h"
#include "battle/units/BattleUnitBase.h"
#include "battle/units/BattleUnitViewBase.h"

// The unit of a killstreak: it has health and armour, and others follow the moves that its client reports.
class DamageableBattleUnit : public BattleUnitBase, public IDamageableBattleUnit, public IInterpolatedUnit {
 public:
  // Without a maximum of health the armour is all that it has.
  struct Durability {
    std::int16_t Health = 0;
    std::int16_t MaxHealth = 0;
    std::int16_t Armor = 0;
    std::int16_t MaxArmor = 0;
  };

  std::int16_t Health() const override { return _durability.Health; }
  std::int16_t MaxHealth() const override { return _durability.MaxHealth; }
  std::int16_t Armor() const override { return _durability.Armor; }
  std::int16_t MaxArmor() const override { return _durability.MaxArmor; }
  void ApplyDamage(std::int16_t healthDmg, std::int16_t armorDmg,
                   const engine::Ref<Battle::BaseCombatUnit>& shooter) override;

  bool Prepare(const engine::Vec3& position, const engine::Vec3& rotation) final;
  void ProcessNewPositionAndRotation(const NetworkTransformData& move) override;
  void ProcessInterpolationResults(const engine::Vec3& position, const engine::Vec3& rotation) override;
  void RemoveUnit() override;

 protected:
  DamageableBattleUnit(const PlayerRef& owner, std::uint8_t unitID, BattleUnitType type, KillStreakType ksType,
                       const Durability& durability, IBattleUnitsGameDataProvider& gameDataProvider);

  virtual const engine::ClassInfo& ViewClass() const = 0;
  // At once.
  virtual void Place(const engine::Vec3& position, const engine::Vec3& rotation);
  // The model stands in its place. The remote form begins to follow the relayed moves.
  virtual void Start(const engine::Vec3& position, const engine::Vec3& rotation);
  // Back to its pool.
  virtual void DisposeOf(const engine::Ref<engine::Object>& model) const;
  // For the controllable form, which was copied from a remote one that may already have a model.
  void TakeOver();

 private:
  void StopInterpolating();

  KillStreakType _ksType;
  Durability _durability;
  engine::Ref<INetworkInterpolator> _interpolator;
};

#pragma once

#include <cstdint>
#include <optional>

#include "battle/units/combat/BaseImpactController.h"
#include "battle/units/combat/ITargetPointsContainer.h"
#include "engine/core/Component.h"

namespace Battle {

NAMED_ENUM(CombatUnitType, None = 0, FirstLookPlayer = 1, ThirdLookPlayer = 2, BattleUnit = 3)

// Everything that fights: players, and the views of turrets, helicopters, cars, rockets and grenades. Dead until it is
// spawned.
class BaseCombatUnit : public engine::Component, public ITargetPointsContainer {
 public:
  // The flag is true for a hit or a tick of an impact; false for a spawn and for the server's own values.
  using HealthEnergyChanging = engine::Event<BaseCombatUnit&, bool>;
  // The team before, and the new one.
  using TeamChanged = engine::Event<BaseCombatUnit&, std::int16_t, std::int16_t>;

  HealthEnergyChanging OnHealthChangedEvent;
  HealthEnergyChanging OnEnergyChangedEvent;  // armour
  TeamChanged OnTeamChangedEvent;

  // These are the events of the impact controller. Who subscribes while there is none hears nothing, also later.
  BaseImpactController::EffectStart& OnEffectStart();
  BaseImpactController::EffectChange& OnEffectRefresh();
  BaseImpactController::EffectChange& OnEffectEnd();

  const std::vector<engine::Ref<engine::Object>>& GetTargetPoints() const override { return _targetPoints; }
  // Makes every AssistTarget below the object a target point.
  void CollectAssistTargets();

  virtual ::Battle::CombatUnitType CombatUnitType() const = 0;
  virtual engine::Vec3 ViewDirection() const;
  virtual bool IsDead() const { return _isDead; }
  // A BattleTeam.
  virtual std::int16_t Team() const { return _team; }
  void SetTeam(std::int16_t team);

  // None for what can't be damaged.
  virtual std::optional<int> Health() const { return std::nullopt; }
  virtual std::optional<int> MaxHealth() const { return std::nullopt; }
  virtual std::optional<int> Armor() const { return std::nullopt; }
  virtual std::optional<int> MaxArmor() const { return std::nullopt; }

  // May be none.
  virtual BaseImpactController* ImpactController() const = 0;

 protected:
  void SetIsDead(bool isDead) { _isDead = isDead; }
  void DispatchOnHealthHasBeenChanged(bool changedByDamage) { OnHealthChangedEvent(*this, changedByDamage); }
  void DispatchOnEnergyHasBeenChanged(bool changedByDamage) { OnEnergyChangedEvent(*this, changedByDamage); }

  std::vector<engine::Ref<engine::Object>> _targetPoints;

 private:
  bool _isDead = true;
  std::int16_t _team = 0;
  BaseImpactController::EffectStart _silentStart;
  BaseImpactController::EffectChange _silentChange;

  COMPONENT(BaseCombatUnit, engine::Component, ITargetPointsContainer)
  FIELDS(_targetPoints)
};

}  // namespace Battle

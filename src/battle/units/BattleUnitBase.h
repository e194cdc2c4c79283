#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "battle/core/BattleFwd.h"
#include "battle/units/BattleUnitShotData.h"
#include "data/catalogue/ItemTypes.h"
#include "engine/core/Life.h"
#include "network/realtime/battle/BattleUnitType.h"

class BattleUnitBase;
class BattleUnitViewBase;
class IBattlePlayersLayersManager;
class IBattlePlayersList;
class IBattleUnitsList;
class Spline;
struct NetworkTransformData;
namespace Battle {
class IPlayersRelationshipsController;
}
namespace engine {
class Object;
}

// What the client that runs a unit reports to the server. Rotations are angles in degrees.
using BattleUnitChangedPositionOrRotation = std::function<void(
    BattleUnitBase& unit, const std::optional<engine::Vec3>& position, const std::optional<engine::Vec3>& rotation)>;
using BattleUnitMadeShot = std::function<void(BattleUnitBase& unit, const BattleUnitShotData& shot)>;
using BattleUnitMadeBlow = std::function<void(BattleUnitBase& unit, const engine::Vec3& blowPoint,
                                              const std::vector<BattleUnitShotTarget>& targets)>;
using BattleUnitSelfDestroying = std::function<void(BattleUnitBase& unit)>;

// What a unit needs to be run by this client.
struct BattleUnitsCreationData {
  engine::Ref<Spline> Waypoints;        // on which helicopters come in
  engine::Ref<Spline> LoopedWaypoints;  // on which they circle
  BattleUnitChangedPositionOrRotation OnUnitChangedPositionOrRotationCallback;
  BattleUnitMadeShot OnUnitMadeShotCallback;
  BattleUnitMadeBlow OnUnitMadeBlowCallback;
  BattleUnitSelfDestroying OnUnitSelfDestroyingCallback;
};

// What a unit reads of its battle.
class IBattleUnitsGameDataProvider {
 public:
  virtual ~IBattleUnitsGameDataProvider() = default;

  virtual IBattlePlayersList& BattlePlayersCtrl() const = 0;
  virtual const IBattleUnitsList& ActiveBattleUnits() const = 0;
  virtual engine::Ref<engine::Object> GameRoot() const = 0;
  virtual engine::Ref<FirstLookBattlePlayer> LocalPlayer() const = 0;
  virtual IBattlePlayersLayersManager& BattlePlayersLayersManager() const = 0;
  virtual BaseGameMode& GameMode() const = 0;
  virtual Battle::IPlayersRelationshipsController& PlayersRelationshipsController() const = 0;
};

// What a player sets loose, and what then acts on its own: a turret, helicopter, radio car, rocket or grenade.
//
// Each kind has two forms. The remote one shows what the server relays. The controllable one derives from it, lives on
// the one client that runs the unit's owner, and also decides and reports.
class BattleUnitBase : public engine::EventTarget {
 public:
  using PlayerRef = engine::Ref<Battle::IBattlePlayer>;

  std::uint8_t OwnerActorID() const { return _ownerActorID; }
  std::uint8_t UnitID() const { return _unitID; }
  BattleUnitType Type() const { return _type; }
  virtual std::string ToText() const;

  // Of the view; once that is gone, where it was last.
  engine::Vec3 CurrentPosition() const;
  // From Prepare to the unit's end.
  const engine::Ref<BattleUnitViewBase>& BattleUnitView() const { return _view; }

  // Takes a model and puts it there. False, and logged, when there is none: the unit is then of no use.
  virtual bool Prepare(const engine::Vec3& position, const engine::Vec3& rotation) = 0;
  // A move that the server relays.
  virtual void ProcessNewPositionAndRotation(const NetworkTransformData& move) = 0;
  virtual void SetPositionAndRotation(const std::optional<engine::Vec3>& position,
                                      const std::optional<engine::Vec3>& rotation) = 0;
  // Once in each physics step.
  void UpdateView();

  // The three ends: with the effect that fits the reason; without any; with the battle.
  virtual void DestroyUnit(DestroyReason reason) = 0;
  virtual void RemoveUnit() = 0;
  virtual void Clean() { RemoveUnit(); }

  // The controllable form of this unit. It takes over the model and the running effects, if there are any yet; this
  // form is then dropped without one of the three ends.
  virtual std::shared_ptr<BattleUnitBase> TurnIntoControllable(const BattleUnitsCreationData& creationData) = 0;

 protected:
  BattleUnitBase(const PlayerRef& owner, std::uint8_t unitID, BattleUnitType type,
                 IBattleUnitsGameDataProvider& gameDataProvider);

  // The view is alive from here on, and shows this unit.
  void BindView(const engine::Ref<BattleUnitViewBase>& view);
  // Marks the view as dead and gives it up. Its object, for the pool; none when there is no view.
  engine::Ref<engine::Object> ReleaseView();
  // "Owner=U_1 A_2, UnitID=3, Type=Turret"
  std::string IdentityText() const;

  PlayerRef _owner;
  IBattleUnitsGameDataProvider& _gameDataProvider;

 private:
  std::uint8_t _ownerActorID;
  std::uint8_t _unitID;
  BattleUnitType _type;
  engine::Ref<BattleUnitViewBase> _view;
  engine::Vec3 _lastPosition;
};

// ---- what a unit can be besides; ask with dynamic_cast

class IBattleUnitControllable {
 public:
  virtual ~IBattleUnitControllable() = default;

  // Once in each physics step.
  virtual void UpdateUnit() = 0;
};

class IDamageableBattleUnit {
 public:
  virtual ~IDamageableBattleUnit() = default;

  virtual std::int16_t Health() const = 0;
  virtual std::int16_t MaxHealth() const = 0;
  virtual std::int16_t Armor() const = 0;
  virtual std::int16_t MaxArmor() const = 0;
  // The shooter may be none. Only the server destroys the unit.
  virtual void ApplyDamage(std::int16_t healthDmg, std::int16_t armorDmg,
                           const engine::Ref<Battle::BaseCombatUnit>& shooter) = 0;
};

class IWeaponBattleUnit {
 public:
  virtual ~IWeaponBattleUnit() = default;

  // NONE without a weapon.
  virtual WeaponType WpnType() const = 0;
  // Whether a hit seems to come from the unit's view, and not from its owner.
  virtual bool CanVictimTrackThisUnitPosition() const = 0;
  // A shot that the server relays, also to the client that made it.
  virtual void ProcessShootingData(const BattleUnitShotData& shot) = 0;
};

class IBlowableBattleUnit {
 public:
  virtual ~IBlowableBattleUnit() = default;

  // The time is in milliseconds of the server; none after the last blow.
  virtual void ProcessBlowingData(const engine::Vec3& blowPos, std::optional<int> nextTimeToBlow) = 0;
};

class IGrenadeBattleUnit {
 public:
  virtual ~IGrenadeBattleUnit() = default;

  virtual ::GrenadeType GrenadeType() const = 0;
  bool CanVictimTrackThisUnitPosition() const { return false; }
};

// The units of a battle, for those who only read them.
class IBattleUnitsList {
 public:
  using UnitRef = std::shared_ptr<BattleUnitBase>;

  virtual ~IBattleUnitsList() = default;

  // In the order in which they came.
  virtual const std::vector<UnitRef>& Units() const = 0;
  auto begin() const { return Units().begin(); }
  auto end() const { return Units().end(); }
  // Those that this client runs, in the order in which it got them.
  virtual const std::vector<UnitRef>& GetControllableUnits() const = 0;
  // None for an unknown id.
  virtual UnitRef GetBattleUnit(std::uint8_t unitID) const = 0;
};

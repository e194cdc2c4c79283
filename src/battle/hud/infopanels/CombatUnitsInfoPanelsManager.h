/*
 * Links the events of the battle, the visibility of enemies and the local player's gaze to the
 * panels of the units in one list. The constructor already subscribes and takes in who is there;
 * StartUpdateRoutine adds the regular look, and the owner calls CustomLateUpdate itself. Clean is
 * the counterpart of the subscriptions and leaves the routine running until the destructor stops
 * it.
 */
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "battle/hud/BattleTypes.h"
#include "data/catalogue/ItemTypes.h"
#include "engine/core/Object.h"
#include "network/realtime/battle/KillerType.h"

namespace Battle::CombatUnitsInfoView {

// Decides which panels over the other fighters are shown, and keeps them up to date. What it is given outlives it.
class CombatUnitsInfoPanelsManager : public engine::EventTarget {
 public:
  CombatUnitsInfoPanelsManager(const engine::Ref<FirstLookBattlePlayer>& localPlayer,
                               PlayerVisibilityManager& playerVisibilityMngr, IBattleEventsManager& battleEvents,
                               IBattlePlayersList& battlePlayersList, IBattleUnitsList& battleUnitsList,
                               BattleCameraManager& battleCamerasMngr,
                               IPlayersRelationshipsController& playersRelationshipsCtrl,
                               const engine::Ref<engine::Component>& routineHost);
  ~CombatUnitsInfoPanelsManager();

  // Looks four times a second at whom the player is looking.
  void StartUpdateRoutine();
  // After each frame of a running battle.
  void CustomLateUpdate();
  // It hears nothing from then on.
  void Clean();

 private:
  using UnitRef = engine::Ref<BaseThirdLookCombatUnit>;
  using BattleUnitPtr = std::shared_ptr<BattleUnitBase>;

  void SetBattleSubscriptions(bool on);
  void SetUnitSubscriptions(const UnitRef& unit, bool on);
  void RemoveCombatUnit(const UnitRef& unit);
  // The one way into the list, for players and battle units alike. It sets up the panel,
  // subscribes and decides whether to show it.
  void OnUnitAppeared(const UnitRef& unit);
  bool IsEnemy(const UnitRef& unit) const;
  // The rule for a living local player; for a dead one the callers test only whether the unit
  // lives.
  bool IsInSight(const UnitRef& unit) const;
  engine::Routine UpdateRoutine();
  void UpdateViews();

  void OnSpawnPlayer(const BattlePlayerRef& player, bool success);
  void OnPlayerKilled(const BattlePlayerRef& killer, const BattlePlayerRef& victim, KillerType killerType,
                      std::optional<std::uint8_t> source);
  void OnPlayerRemoved(const BattlePlayerRef& player);
  void OnBattleUnitAdded(const BattlePlayerRef& owner, const BattleUnitPtr& unit);
  void OnBattleUnitGone(const BattleUnitPtr& unit);
  void OnVisibilityChanged(BaseThirdLookCombatUnit& unit);
  void OnTeamChanged(BaseCombatUnit& unit, std::int16_t before, std::int16_t now);
  void OnHealthChanged(BaseCombatUnit& unit, bool changedByDamage);
  void OnEnergyChanged(BaseCombatUnit& unit, bool changedByDamage);
  bool ShowsBars(BaseCombatUnit& unit) const;
  void OnEffectStart(BaseCombatUnit& unit, ImpactType type, std::uint8_t value);
  // An ended effect is handled as a start with value 0, which turns the icon off.
  void OnEffectEnd(BaseCombatUnit& unit, ImpactType type) { OnEffectStart(unit, type, 0); }
  void OnBoosterActivated(const BattlePlayerRef& player, const std::shared_ptr<BattleBooster>& booster);
  void OnBoosterFinished(const BattlePlayerRef& player, const std::shared_ptr<BattleBooster>& booster);

  engine::Ref<FirstLookBattlePlayer> _localPlayer;
  PlayerVisibilityManager& _playerVisibilityMngr;
  IBattleEventsManager& _battleEvents;
  BattleCameraManager& _battleCamerasMngr;
  IPlayersRelationshipsController& _playersRelationshipsCtrl;
  // Runs the routine on the manager's behalf, as this class is no component itself.
  engine::Ref<engine::Component> _routineHost;

  // Dead units stay in here until they are removed, and an entry may be empty, so the loops test
  // each one before using it.
  std::vector<UnitRef> _thirdLookCombatUnits;
  // Holds battle units only, by their UnitID; players are found by a cast.
  std::map<std::uint8_t, UnitRef> _viewsOfUnits;  // a unit that is gone no longer knows its view
  // Replaced at each StartUpdateRoutine, after the run it stood for has been stopped.
  engine::RoutineHandle _updateRoutine;
};

}  // namespace Battle::CombatUnitsInfoView

/*
 * Keeps the panels over other fighters in step with the battle. Units enter one list when they
 * spawn or are added and leave it when they are removed; while listed, their own events change
 * bars, icons and enemy flag. A living local player sees his own side and the enemies marked
 * visible, a dead one sees all the living. Beside the events run a routine that checks whom he
 * looks at and an update for each frame. Clean ends the subscriptions, the destructor only the
 * routine.
 */
#include "battle/hud/infopanels/CombatUnitsInfoPanelsManager.h"

#include <algorithm>

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/core/IBattleEventsManager.h"
#include "battle/core/IBattlePlayersList.h"
#include "battle/core/IPlayersRelationshipsController.h"
#include "battle/hud/infopanels/ThirdLookBattlePlayerInfoPanel.h"
#include "battle/presentation/cameras/BattleCameraManager.h"
#include "battle/units/BattleUnitBase.h"
#include "battle/units/BattleUnitViewBase.h"
#include "battle/units/boosters/BoosterController.h"
#include "battle/weapons/aim/PlayerVisibilityManager.h"
#include "battle/weapons/aim/VisibilityInfo.h"
#include "engine/core/Log.h"
#include "engine/render/Camera.h"
#include "engine/text/Format.h"
#include "foundation/Listening.h"

namespace Battle::CombatUnitsInfoView {

using engine::Ref;
using Self = CombatUnitsInfoPanelsManager;

namespace {

// The cosine of the widest angle between gaze and unit, about 4.4 degrees. A mate 20 units away
// has to be within some 1.5 units of the line of sight.
constexpr float DOT_TO_SHOW_NICKNAME = 0.997f;
// Serves both as the wait between two looks and as the time passed that the panels are told, so
// the two can't drift apart.
constexpr float UPDATE_INTERVAL_SEC = 0.25f;

// Null for a unit that isn't seen from outside, so callers that may get such a unit have to test
// the answer.
Ref<ThirdLookCombatUnitInfoPanel> PanelOf(const BaseCombatUnit& unit) {
  const auto* seen = dynamic_cast<const BaseThirdLookCombatUnit*>(&unit);
  return seen != nullptr ? seen->InfoPanel() : nullptr;
}

void SetShown(const Ref<BaseThirdLookCombatUnit>& unit, bool shown) {
  // Callers pass the results of casts unchecked, so an empty unit is an ordinary case here and is
  // skipped.
  if (unit && unit->InfoPanel()) {
    unit->InfoPanel()->Owner().SetActive(shown);
  }
}

void SetHealing(const BattlePlayerRef& player, bool healing) {
  if (const auto panel = PanelOf(player->CombatUnit()).As<ThirdLookBattlePlayerInfoPanel>()) {
    panel->SetHealBoosterVisibility(healing);
  }
}

}  // namespace

Self::CombatUnitsInfoPanelsManager(const Ref<FirstLookBattlePlayer>& localPlayer,
                                   PlayerVisibilityManager& playerVisibilityMngr, IBattleEventsManager& battleEvents,
                                   IBattlePlayersList& battlePlayersList, IBattleUnitsList& battleUnitsList,
                                   BattleCameraManager& battleCamerasMngr,
                                   IPlayersRelationshipsController& playersRelationshipsCtrl,
                                   const Ref<engine::Component>& routineHost)
    : _localPlayer(localPlayer),
      _playerVisibilityMngr(playerVisibilityMngr),
      _battleEvents(battleEvents),
      _battleCamerasMngr(battleCamerasMngr),
      _playersRelationshipsCtrl(playersRelationshipsCtrl),
      _routineHost(routineHost) {
  // The events report only later arrivals, so the players and units already in the battle are
  // walked through afterwards by the same methods the events use.
  SetBattleSubscriptions(true);
  for (const BattlePlayerRef& player : battlePlayersList.Players()) {
    OnUnitAppeared(player.As<BaseThirdLookCombatUnit>());
  }
  for (const BattleUnitPtr& unit : battleUnitsList) {
    OnBattleUnitAdded(nullptr, unit);
  }
}

Self::~CombatUnitsInfoPanelsManager() {
  // The routine works on this object and must not go on after it. The host may be gone by now,
  // hence the test.
  if (_routineHost) {
    _routineHost->StopRoutine(_updateRoutine);
  }
}

void CombatUnitsInfoPanelsManager::Clean() {
  SetBattleSubscriptions(false);
  // The list is emptied before the loop, which runs over the old contents; nothing is listed any
  // more while the units are let go.
  for (const UnitRef& unit : std::exchange(_thirdLookCombatUnits, {})) {
    SetUnitSubscriptions(unit, false);
  }
}

void CombatUnitsInfoPanelsManager::SetBattleSubscriptions(bool on) {
  SetListening(on, _battleEvents.OnSpawnPlayer, this, &Self::OnSpawnPlayer);
  SetListening(on, _battleEvents.OnPlayerKilled, this, &Self::OnPlayerKilled);
  SetListening(on, _battleEvents.OnPlayerRemoved, this, &Self::OnPlayerRemoved);
  SetListening(on, _battleEvents.OnBattleUnitHasBeenAdded, this, &Self::OnBattleUnitAdded);
  SetListening(on, _battleEvents.OnBattleUnitHasBeenDestroyed, this, &Self::OnBattleUnitGone);
  SetListening(on, _battleEvents.OnBattleUnitHasBeenRemoved, this, &Self::OnBattleUnitGone);
  SetListening(on, _playerVisibilityMngr.OnPlayerVisibilityStateChangeEvent, this, &Self::OnVisibilityChanged);
  // The local player isn't in the list of units, but his change of sides turns mates into enemies,
  // so he is listened to separately.
  if (_localPlayer) {
    SetListening(on, _localPlayer->OnTeamChangedEvent, this, &Self::OnTeamChanged);
  }
}

void CombatUnitsInfoPanelsManager::SetUnitSubscriptions(const UnitRef& unit, bool on) {
  if (!unit) {
    return;
  }
  SetListening(on, unit->OnEffectStart(), this, &Self::OnEffectStart);
  SetListening(on, unit->OnEffectEnd(), this, &Self::OnEffectEnd);
  SetListening(on, unit->OnHealthChangedEvent, this, &Self::OnHealthChanged);
  SetListening(on, unit->OnEnergyChangedEvent, this, &Self::OnEnergyChanged);
  SetListening(on, unit->OnTeamChangedEvent, this, &Self::OnTeamChanged);
  // Only players have boosters. For a battle unit the cast gives null, and it keeps just the
  // subscriptions above.
  const BattlePlayerRef player = unit.As<IBattlePlayer>();
  if (const Ref<BoosterController> boosters = player ? player->BoosterController() : nullptr) {
    SetListening(on, boosters->OnBoosterHasBeenActivatedEvent, this, &Self::OnBoosterActivated);
    SetListening(on, boosters->OnBoosterHasBeenFinishedEvent, this, &Self::OnBoosterFinished);
  }
}

// ---- which panels are shown

// Also for one that is listed: its panel may have been reset while it was hidden.
void CombatUnitsInfoPanelsManager::OnUnitAppeared(const UnitRef& unit) {
  if (!unit || !unit->InfoPanel()) {
    return;
  }
  if (std::ranges::count(_thirdLookCombatUnits, unit) == 0) {
    _thirdLookCombatUnits.push_back(unit);
  }
  unit->InfoPanel()->Init(unit, IsEnemy(unit));
  SetUnitSubscriptions(unit, true);
  // Applies the rule that fits the local player at this moment: dead, he sees any living unit;
  // alive, an enemy must also be visible.
  SetShown(unit, _localPlayer->IsDead() ? !unit->IsDead() : IsInSight(unit));
}

void CombatUnitsInfoPanelsManager::RemoveCombatUnit(const UnitRef& unit) {
  SetShown(unit, false);
  SetUnitSubscriptions(unit, false);
  std::erase(_thirdLookCombatUnits, unit);
}

bool CombatUnitsInfoPanelsManager::IsEnemy(const UnitRef& unit) const {
  return _playersRelationshipsCtrl.IsEnemyForLocalPlayer(unit);
}

bool CombatUnitsInfoPanelsManager::IsInSight(const UnitRef& unit) const {
  // His own side is shown whether visible or not; visibility counts for enemies alone. The empty
  // and the dead are ruled out before anything else is asked.
  return unit && !unit->IsDead() && (!IsEnemy(unit) || unit->VisibilityInfo().IsVisible);
}

void CombatUnitsInfoPanelsManager::OnSpawnPlayer(const BattlePlayerRef& player, bool success) {
  if (!success || !player) {
    return;
  }
  if (!player->IsLocalPlayer()) {
    OnUnitAppeared(player.As<BaseThirdLookCombatUnit>());
    return;
  }
  // The local player is back, so the wide view of the dead ends and each panel is judged anew by
  // sight.
  for (const UnitRef& unit : _thirdLookCombatUnits) {
    SetShown(unit, IsInSight(unit));
  }
}

// The dead see everybody.
void CombatUnitsInfoPanelsManager::OnPlayerKilled(const BattlePlayerRef& /*killer*/, const BattlePlayerRef& victim,
                                                  KillerType /*killerType*/, std::optional<std::uint8_t> /*source*/) {
  // Another victim's panel is only hidden. He stays listed and listened to, and his next spawn
  // sets the panel up again.
  if (!victim->IsLocalPlayer()) {
    SetShown(victim.As<BaseThirdLookCombatUnit>(), false);
    return;
  }
  for (const UnitRef& unit : _thirdLookCombatUnits) {
    SetShown(unit, unit && !unit->IsDead());
  }
}

void CombatUnitsInfoPanelsManager::OnPlayerRemoved(const BattlePlayerRef& player) {
  RemoveCombatUnit(player.As<BaseThirdLookCombatUnit>());
}

void CombatUnitsInfoPanelsManager::OnBattleUnitAdded(const BattlePlayerRef& /*owner*/, const BattleUnitPtr& unit) {
  // Noted before the panel is looked at, so that OnBattleUnitGone can find the view by the unit's
  // ID alone.
  _viewsOfUnits[unit->UnitID()] = unit->BattleUnitView();
  OnUnitAppeared(unit->BattleUnitView());
}

void CombatUnitsInfoPanelsManager::OnBattleUnitGone(const BattleUnitPtr& unit) {
  // Destruction and removal both lead here. The first of them takes the entry out of the map, so a
  // second one for the same ID finds nothing and does no work.
  if (const auto known = _viewsOfUnits.extract(unit->UnitID())) {
    RemoveCombatUnit(known.mapped());
  }
}

void CombatUnitsInfoPanelsManager::OnVisibilityChanged(BaseThirdLookCombatUnit& unit) {
  SetShown(UnitRef(&unit), IsInSight(UnitRef(&unit)));
}

// ---- what they show

// When the local player changes sides, all change for him.
void CombatUnitsInfoPanelsManager::OnTeamChanged(BaseCombatUnit& unit, std::int16_t /*before*/, std::int16_t /*now*/) {
  for (const UnitRef& listed : _thirdLookCombatUnits) {
    // If a listed unit changes sides, only its own panel is updated; if the local player does,
    // this holds for each entry. The relationship is asked again, not worked out from the team
    // numbers.
    if (listed && (&unit == _localPlayer.Get() || &unit == listed.Get())) {
      listed->InfoPanel()->UpdateIsEnemyFlag(IsEnemy(listed));
    }
  }
}

// Battle units show their bars on either side, players only as enemies; a mate's changes in health
// or armor are passed over.
bool CombatUnitsInfoPanelsManager::ShowsBars(BaseCombatUnit& unit) const {
  return unit.CombatUnitType() == CombatUnitType::BattleUnit ||
         _playersRelationshipsCtrl.IsEnemyForLocalPlayer(Ref<BaseCombatUnit>(&unit));
}

void CombatUnitsInfoPanelsManager::OnHealthChanged(BaseCombatUnit& unit, bool changedByDamage) {
  if (!ShowsBars(unit)) {
    return;
  }
  // ShareOf may give no value. Then the bar keeps what it showed and the numbers go to the log.
  if (const auto share = ThirdLookCombatUnitInfoPanel::ShareOf(unit.Health(), unit.MaxHealth())) {
    PanelOf(unit)->SetHP(*share, changedByDamage);
  } else {
    engine::Log::Error(
        Format("[CombatUnitsInfoPanelsManager.BattlePlayer_OnHealthHasBeenChanged] Tried to update health bar for {0}, "
               "but it has no health={1} or max health={2}",
               unit.ToText(), unit.Health(), unit.MaxHealth()));
  }
}

// What the event calls energy is armor here: the share comes from Armor and MaxArmor.
void CombatUnitsInfoPanelsManager::OnEnergyChanged(BaseCombatUnit& unit, bool changedByDamage) {
  if (!ShowsBars(unit)) {
    return;
  }
  if (const auto share = ThirdLookCombatUnitInfoPanel::ShareOf(unit.Armor(), unit.MaxArmor())) {
    PanelOf(unit)->SetArmor(*share, changedByDamage);
  } else {
    engine::Log::Error(
        Format("[CombatUnitsInfoPanelsManager.BattlePlayer_OnEnergyHasBeenChanged] Tried to update armor bar for {0}, "
               "but it has no armor={1} or max armor={2}",
               unit.ToText(), unit.Armor(), unit.MaxArmor()));
  }
}

void CombatUnitsInfoPanelsManager::OnEffectStart(BaseCombatUnit& unit, ImpactType type, std::uint8_t value) {
  // Other impacts, and panels that aren't a player's, are left alone. On a living player a value
  // of 3 shows the icon and 0 hides it; on a dead one it is hidden whatever the value.
  if (const auto panel = PanelOf(unit).As<ThirdLookBattlePlayerInfoPanel>(); panel && type == ImpactType::Blindness) {
    panel->SetBlindImpactIconVisibility(!unit.IsDead() && value != 0);
  }
}

void CombatUnitsInfoPanelsManager::OnBoosterActivated(const BattlePlayerRef& player,
                                                      const std::shared_ptr<BattleBooster>& /*booster*/) {
  SetHealing(player, true);
}

void CombatUnitsInfoPanelsManager::OnBoosterFinished(const BattlePlayerRef& player,
                                                     const std::shared_ptr<BattleBooster>& /*booster*/) {
  SetHealing(player, false);
}

// ---- looking at them

void CombatUnitsInfoPanelsManager::StartUpdateRoutine() {
  // Ends an earlier run first. Two loops at once would tell the panels of twice the time that has
  // really passed.
  _routineHost->StopRoutine(_updateRoutine);
  _updateRoutine = _routineHost->StartRoutine(UpdateRoutine());
}

engine::Routine CombatUnitsInfoPanelsManager::UpdateRoutine() {
  while (true) {
    // The wait comes first, so the first look is taken a quarter of a second after the start.
    // While the local player is dead the loop keeps turning but does nothing, and so picks up
    // again after his spawn.
    co_await engine::Seconds(UPDATE_INTERVAL_SEC);
    if (_localPlayer && !_localPlayer->IsDead()) {
      UpdateViews();
    }
  }
}

void CombatUnitsInfoPanelsManager::UpdateViews() {
  const engine::Vec3 gaze = _localPlayer->Camera()->Owner().Forward();
  for (const UnitRef& unit : _thirdLookCombatUnits) {
    // Enemies get no news of the gaze; only living members of his own side do.
    if (!unit || unit->IsDead() || IsEnemy(unit)) {
      continue;
    }
    const engine::Vec3 way = unit->Owner().Position() - _localPlayer->Owner().Position();
    // The way has to be brought to length one for the product to be a cosine. A mate 10 units off
    // at 60 degrees gives 0.5 and fails; without that step it would be 5 and pass.
    if (engine::Dot(gaze, way.Normalised()) > DOT_TO_SHOW_NICKNAME) {
      unit->InfoPanel()->OnLocalPlayerLookingAtThePlayer(UPDATE_INTERVAL_SEC);
    } else {
      // The panel also hears when he looks elsewhere, with the same time step.
      unit->InfoPanel()->OnLocalPlayerNotLookingAtThePlayer(UPDATE_INTERVAL_SEC);
    }
  }
}

void CombatUnitsInfoPanelsManager::CustomLateUpdate() {
  const bool isDead = _localPlayer->IsDead();
  // The dead watch through the battle's active camera, the living through their own. Without a
  // camera no panel is updated in that frame.
  const Ref<engine::Camera> observer = isDead ? _battleCamerasMngr.ActiveCamera() : _localPlayer->Camera();
  for (const UnitRef& unit : _thirdLookCombatUnits) {
    if (unit && observer) {
      unit->InfoPanel()->CustomLateUpdate(isDead, _localPlayer->Owner(), observer->Owner());
    }
  }
}

}  // namespace Battle::CombatUnitsInfoView

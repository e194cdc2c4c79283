/*
 * Turns radar and anti-radar killstreaks into effects on the radar panel, one class for each kind
 * and side. The base class holds the list of players whose killstreak is running and decides when
 * an effect starts, restarts or stops; the derived classes only supply Begin, End and Announce.
 * All of them act on the same panel through the context, so the radar of one side and the
 * anti-radar of the other can overwrite each other's flags.
 */
#include "battle/hud/radar/HUDKillStreakActions.h"

#include "battle/avatar/players/IBattlePlayer.h"
#include "battle/core/IBattlePlayersList.h"
#include "battle/core/IPlayersRelationshipsController.h"
#include "battle/hud/HUDHelpers.h"
#include "battle/hud/controls/HUDKillStreakActivationPanel.h"
#include "battle/hud/radar/HUDRadarPanel.h"
#include "battle/units/BattleUnitBase.h"
#include "battle/units/BattleUnitViewBase.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"

namespace GameUI::Battle::HUD {

void HUDKillStreakAction::Activate(const BattlePlayerRef& playerActivatedKillStreak) {
  if (!IsOfThisSide(playerActivatedKillStreak, "Activate")) {
    return;
  }
  // A second activation restarts the effect: End clears the first run before Begin sets it up
  // again.
  if (IsKillStreakActive()) {
    End();
  }
  _owners.push_back(playerActivatedKillStreak);
  Begin();
  // An unknown player is announced like any other; only the local player's own use stays silent.
  if (!playerActivatedKillStreak || !playerActivatedKillStreak->IsLocalPlayer()) {
    Announce();
    PlayUISound(_isOfEnemy ? BattleSoundEventType::KillstreakUsedByEnemy
                           : BattleSoundEventType::KillstreakUsedByTeammate);
  }
}

void HUDKillStreakAction::Deactivate(const BattlePlayerRef& playerActivatedKillStreak) {
  if (!IsOfThisSide(playerActivatedKillStreak, "Deactivate") || !IsKillStreakActive()) {
    return;
  }
  // If A and B both run one, A's end leaves B in the list and the effect goes on. All entries of
  // the same player go at once, and an owner stored as null goes with the first deactivation.
  std::erase_if(_owners, [&](const BattlePlayerRef& owner) {
    return !playerActivatedKillStreak || !owner || owner == playerActivatedKillStreak;
  });
  if (!IsKillStreakActive()) {
    End();
  }
}

// Where all fight against all, the mode calls every player an enemy, even the local one.
bool HUDKillStreakAction::IsOfThisSide(const BattlePlayerRef& player, const char* operation) const {
  // A missing player fits both sides. For an enemy action the local player gives true == false, so
  // he is refused whatever the mode calls him.
  if (!player ||
      _isOfEnemy == (!player->IsLocalPlayer() && _context.Relationships.IsPlayerEnemyForLocalPlayer(player))) {
    return true;
  }
  engine::Log::Error(
      Format("[{0}.{1}(...)] BattlePlayer is not {2}!", _name, operation, _isOfEnemy ? "an enemy" : "a teammate"));
  return false;
}

std::vector<HUDKillStreakAction::UnitRef> HUDKillStreakAction::Enemies() const {
  std::vector<UnitRef> enemies;
  for (const BattlePlayerRef& player : _context.Players.Players()) {
    enemies.push_back(player.As<::Battle::BaseThirdLookCombatUnit>());
  }
  for (const IBattleUnitsList::UnitRef& unit : _context.Units) {
    if (dynamic_cast<const IDamageableBattleUnit*>(unit.get()) != nullptr) {
      enemies.push_back(unit->BattleUnitView());
    }
  }
  // Players that gave no unit are dropped here as well, before the relationship is asked.
  std::erase_if(enemies,
                [this](const UnitRef& unit) { return !unit || !_context.Relationships.IsEnemyForLocalPlayer(unit); });
  return enemies;
}

void TeammateUsedRadarAction::ShowEnemyPoint(const UnitRef& cu) {
  if (cu && !cu->IsDead() && _context.Relationships.IsEnemyForLocalPlayer(cu)) {
    _context.Radar->ShowEnemyPoint(cu);
  }
}

void TeammateUsedRadarAction::Begin() {
  _context.Radar->SetIsScaningActive(true);
  // Must come before the points are shown, because the panel drops every ShowEnemyPoint while it
  // ignores enemies.
  _context.Radar->SetShouldIgnoreAllEnemies(false);
  _context.Radar->SetShowAllPoints(true);
  for (const UnitRef& enemy : Enemies()) {
    ShowEnemyPoint(enemy);
  }
}

void TeammateUsedRadarAction::End() {
  _context.Radar->SetIsScaningActive(false);
  // From here the points' timers run again, and HidePoint below gives each living enemy one last
  // highlight time.
  _context.Radar->SetShowAllPoints(false);
  for (const UnitRef& enemy : Enemies()) {
    if (!enemy->IsDead()) {
      _context.Radar->HidePoint(enemy, true);
    }
  }
}

void TeammateUsedRadarAction::Announce() {
  _context.KillStreakPanel->OnTeammateUsingRadar();
}

void EnemyUsedRadarAction::Begin() {
  _context.Radar->SetEnemyUsedRadarIndicatorState(true);
}

void EnemyUsedRadarAction::End() {
  _context.Radar->SetEnemyUsedRadarIndicatorState(false);
}

void EnemyUsedRadarAction::Announce() {
  _context.KillStreakPanel->OnEnemyUsingRadar();
}

void TeammateUsedAntiRadarAction::Begin() {
  _context.Radar->SetTeammateUsedAntiRadarIndicatorState(true);
}

void TeammateUsedAntiRadarAction::End() {
  _context.Radar->SetTeammateUsedAntiRadarIndicatorState(false);
}

void TeammateUsedAntiRadarAction::Announce() {
  _context.KillStreakPanel->OnTeammateUsingAntiRadar();
}

void EnemyUsedAntiRadarAction::Begin() {
  // Wipes what is already shown; the ignore flag below only stops ShowEnemyPoint from bringing
  // enemies back.
  for (const UnitRef& enemy : Enemies()) {
    _context.Radar->CleanPoint(enemy);
  }
  _context.Radar->SetNoiseEffectState(true);
  _context.Radar->SetShouldIgnoreAllEnemies(true);
}

void EnemyUsedAntiRadarAction::End() {
  _context.Radar->SetNoiseEffectState(false);
  _context.Radar->SetShouldIgnoreAllEnemies(false);
}

void EnemyUsedAntiRadarAction::Announce() {
  _context.KillStreakPanel->OnEnemyUsingAntiRadar();
}

}  // namespace GameUI::Battle::HUD

/*
 * Declares the listener that stands between a running battle and its HUD. Private handlers take
 * events of the local player, the fighters, the killstreaks and the score, and the object holds
 * refs to the panels that show them. The constructor gets the HUD builder as const and no member
 * keeps it, so Load must have run on the builder beforehand and the panels have to be taken from
 * it during construction. The radar actions and the map of units on the radar are state that
 * outlasts a single event.
 */
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "battle/core/GameStateType.h"
#include "battle/hud/HUDBuilders.h"
#include "battle/hud/radar/HUDKillStreakActions.h"
#include "data/OptionsManager.h"
#include "data/catalogue/ItemTypes.h"
#include "network/realtime/battle/KillerType.h"

// A declaration is enough for these types, since the header names them only inside Ref and
// shared_ptr. Code that uses their members needs the full headers.
class DropWeaponBehaviour;
class ScorePlayer;

namespace Battle::Killstreaks {
class BattleKillstreakBase;
}

namespace GameUI::Battle {

// Takes what happens in a battle to the parts of the HUD that show it, for as long as it exists.
class HUDBattleEvents : public engine::EventTarget {
 public:
  // Both live longer.
  HUDBattleEvents(BattleManager& battle, const HUD::Builders::HUDBuilderBase& parts);

  // Those that other players had running when this one joined.
  void ReplayRunningKillstreaks();

 private:
  using Unit = ::Battle::BaseCombatUnit;
  using UnitView = engine::Ref<::Battle::BaseThirdLookCombatUnit>;
  using Remote = engine::Ref<ThirdLookBattlePlayer>;
  using WeaponPtr = std::shared_ptr<BattleWeapon>;
  using BattleUnitPtr = std::shared_ptr<BattleUnitBase>;
  using KillstreakPtr = std::shared_ptr<::Battle::Killstreaks::BattleKillstreakBase>;
  using ScoreEntry = std::shared_ptr<ScorePlayer>;
  using Frag = std::shared_ptr<FragKill>;

  void SubscribeToLocalPlayer();
  void SubscribeToBattle();
  void SubscribeToKillstreaks();
  void SubscribeToScore();
  HUD::HUDKillStreakAction::Context ActionContext() const;
  bool IsEnemy(const Remote& player) const;
  BattleTeam LocalTeam() const;

  // ---- the local player
  void OnOptionChanged(OptionsManager::OptionFieldType field, const engine::Argument& oldValue);
  void OnLayoutChanged();
  void OnHealthChanged(Unit& unit, bool byDamage);
  void OnEnergyChanged(Unit& unit, bool byDamage);
  void OnTeamChanged(Unit& unit, std::int16_t before, std::int16_t now);
  void OnEffectStart(Unit& unit, ImpactType type, std::uint8_t value);
  void OnEffectEnd(Unit& unit, ImpactType type);
  void OnWeaponChanged(const WeaponPtr& weapon);
  void OnWeaponSwitchingStarted(const WeaponPtr& weapon, int finishTime);
  void OnWeaponHardlySwitched();
  void OnFoundDroppedWeapon(const engine::Ref<DropWeaponBehaviour>& drop);
  void OnGrenadesChanged();
  // The ID and the count are both int16_t, so only their order tells them apart.
  void OnThrowGrenadeResponse(GrenadeSlotNumber slot, std::int16_t grenadeID, std::int16_t usedCount);
  void OnLaunchBooster(const std::shared_ptr<BattleBooster>& booster);
  void OnHitEnemy();
  void OnShotMe(const BattlePlayerRef& shooter, const BattlePlayerRef& victim, const engine::Ref<engine::Object>& from,
                WeaponType weaponType);

  // ---- all fighters
  void OnChangeGameState(GameStateType state);
  void OnSpawnPlayer(const BattlePlayerRef& player, bool success);
  void FillRadar();
  // An empty source differs from source 0: a uint8_t uses all of 0 to 255 and has no value to
  // spare for "none".
  void OnKillPlayer(const BattlePlayerRef& killer, const BattlePlayerRef& victim, KillerType killerType,
                    std::optional<std::uint8_t> source);
  void OnPlayerRemove(const BattlePlayerRef& player);
  void OnPlayerMadeShot(const BattlePlayerRef& player, WeaponType weaponType);
  void OnVisibilityChanged(::Battle::BaseThirdLookCombatUnit& unit);
  void OnPlayerIsClose(ThirdLookBattlePlayer& player);
  void OnBattleUnitAdded(const BattlePlayerRef& owner, const BattleUnitPtr& unit);
  // Unlike the handler above, this one gets no owner, and the unit can't supply its view any more,
  // so the view has to be found in _unitsOnRadar.
  void OnBattleUnitGone(const BattleUnitPtr& unit);

  // ---- killstreaks
  void OnKillstreakScoreChanged(std::int16_t newScore, std::int16_t oldScore);
  void OnKillstreakLaunched(const KillstreakPtr& ks);
  void OnKillstreakCancelled(const KillstreakPtr& ks);
  void OnKillstreakActivated(const KillstreakPtr& ks);
  void OnKillstreakFinished(const KillstreakPtr& ks);
  // The four handlers above name no owner. These three carry the remote player as well, which is
  // what IsEnemy needs to tell the side.
  void OnKillstreakLaunchedByThirdPerson(const Remote& owner, const KillstreakPtr& ks);
  void OnKillstreakActivatedByThirdPerson(const Remote& owner, const KillstreakPtr& ks);
  void OnKillstreakFinishedByThirdPerson(const Remote& owner, const KillstreakPtr& ks);
  void SetPlaceButton(bool shown);
  HUD::HUDKillStreakAction* RadarActionFor(KillStreakType type, bool isOfEnemy);
  void StartRadarAction(const BattlePlayerRef& owner, KillStreakType type, bool isOfEnemy);
  void StopRadarAction(const BattlePlayerRef& owner, KillStreakType type, bool isOfEnemy);

  // ---- the score
  void OnTeamsScoresReset();
  void OnUpdateTeamScore(BattleTeam team, int score);
  void OnAddUser(int userID, const ScoreEntry& player);
  void OnRemoveUser(int userID, const ScoreEntry& player, bool teamHasBeenChanged);
  void OnPlayerLeftTheBattle(int userID, const ScoreEntry& player);
  // New frags arrive as a batch, while the two handlers below take one at a time.
  void OnFrag(const std::vector<Frag>& frags);
  void OnDeleteFrag(const Frag& frag);
  void OnLocalUserKillFragAdded(const Frag& frag);

  // A reference can't be reseated, so one object serves one battle and can't be assigned over.
  BattleManager& _battle;
  engine::Ref<FirstLookBattlePlayer> _localPlayer;
  engine::Ref<HUD::HUDView> _view;
  engine::Ref<HUD::HUDLeftTopPanel> _leftTopPanel;
  engine::Ref<HUD::HUDRadarPanel> _radar;
  engine::Ref<HUD::InGameMessagesController> _messages;
  engine::Ref<HUD::HUDBlindOverlay> _blindOverlay;
  engine::Ref<HUD::BattleEndingCountdown> _countdown;

  // Held by value, so these four live exactly as long as this object; a pointer to one must not be
  // kept beyond that.
  HUD::EnemyUsedRadarAction _enemyUsedRadarAction;
  HUD::EnemyUsedAntiRadarAction _enemyUsedAntiRadarAction;
  HUD::TeammateUsedRadarAction _teammateUsedRadarAction;
  HUD::TeammateUsedAntiRadarAction _teammateUsedAntiRadarAction;
  // The uint8_t key leaves room for at most 256 entries, with one view for each key.
  std::map<std::uint8_t, UnitView> _unitsOnRadar;  // a unit that is gone no longer knows its view
};

}  // namespace GameUI::Battle

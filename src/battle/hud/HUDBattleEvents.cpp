/*
 * Carries the events of a battle to the parts of the HUD. The constructor takes the parts from
 * their builder, then subscribes to the options, the layout, the local player, the battle, the
 * killstreaks and the score; from there each handler passes its event to the view, the left top
 * panel, the radar or the messages. State kept here is small: which units have a point on the
 * radar, and four actions for the radars and anti-radars of both sides. The local player's spawn
 * fills the radar with those who already stand in the battle, and later spawns add to it.
 */
#include "battle/hud/HUDBattleEvents.h"

#include "battle/avatar/control/SoldierController.h"
#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/avatar/players/ThirdLookBattlePlayer.h"
#include "battle/core/BattleManager.h"
#include "battle/core/score/FragKill.h"
#include "battle/core/score/GameScore.h"
#include "battle/hud/HUDView.h"
#include "battle/hud/controls/HUDConsumableButtons.h"
#include "battle/hud/controls/HUDKillStreakActivationPanel.h"
#include "battle/hud/controls/HUDPickUpPanel.h"
#include "battle/hud/controls/HUDWeaponPanel.h"
#include "battle/hud/flow/BattleEndingCountdown.h"
#include "battle/hud/layout/HUDLayoutDataManager.h"
#include "battle/hud/markers/HUDCrossHairs.h"
#include "battle/hud/markers/HUDHitsPointers.h"
#include "battle/hud/messages/InGameMessagesController.h"
#include "battle/hud/panels/HUDHealthBars.h"
#include "battle/hud/panels/HUDLeftTopPanel.h"
#include "battle/hud/panels/HUDOverlays.h"
#include "battle/hud/radar/HUDRadarPanel.h"
#include "battle/hud/scores/BaseHUDScores.h"
#include "battle/units/BattleUnitViewBase.h"
#include "battle/units/BattleUnitsManager.h"
#include "battle/units/grenades/IBaseGrenadesController.h"
#include "battle/units/killstreaks/BattleKillstreaksController.h"
#include "battle/units/killstreaks/BattleKillstreaksManager.h"
#include "battle/weapons/BattleWeapon.h"
#include "battle/weapons/aim/PlayerVisibilityManager.h"
#include "battle/weapons/aim/VisibilityInfo.h"
#include "battle/weapons/controllers/BaseWeaponController.h"
#include "battle/weapons/drops/DroppedWeaponController.h"
#include "engine/core/App.h"
#include "engine/core/Log.h"
#include "engine/render/Texture.h"
#include "engine/text/Format.h"

namespace GameUI::Battle {

using engine::Ref;
using Self = HUDBattleEvents;

// Members are initialized in the order of their declaration, not of this list. _leftTopPanel must
// be declared before _radar, and _battle, _view and _radar before the four actions, because
// ActionContext reads them.
Self::HUDBattleEvents(BattleManager& battle, const HUD::Builders::HUDBuilderBase& parts)
    : _battle(battle),
      _localPlayer(battle.LocalPlayer()),
      _view(parts.HudViewComp()),
      _leftTopPanel(parts.LeftTopPanelComp()),
      _radar(_leftTopPanel->Radar()),
      _messages(parts.InGameMessagesCtrlComp()),
      _blindOverlay(parts.BlindOverlay()),
      _countdown(parts.BattleEndingCountdownComp()),
      _enemyUsedRadarAction(ActionContext()),
      _enemyUsedAntiRadarAction(ActionContext()),
      _teammateUsedRadarAction(ActionContext()),
      _teammateUsedAntiRadarAction(ActionContext()) {
  // These two sources belong to the program and not to the battle, unlike those that the four
  // methods below subscribe to.
  OptionsManager::OnOptionChanged().Add(this, &Self::OnOptionChanged);
  GameHUDLayoutConstruction::HUDLayoutDataManager::Instance().OnLayoutHasBeenChangedEvent.Add(this,
                                                                                              &Self::OnLayoutChanged);
  SubscribeToLocalPlayer();
  SubscribeToBattle();
  SubscribeToKillstreaks();
  SubscribeToScore();
}

void HUDBattleEvents::SubscribeToLocalPlayer() {
  FirstLookBattlePlayer& player = *_localPlayer;
  player.OnHealthChangedEvent.Add(this, &Self::OnHealthChanged);
  player.OnEnergyChangedEvent.Add(this, &Self::OnEnergyChanged);
  player.OnTeamChangedEvent.Add(this, &Self::OnTeamChanged);
  // Taking a killstreak weapon and finishing a switch share a handler, since either way the fire
  // button has to fit another weapon.
  player.OnKillStreakWeaponChange.Add(this, &Self::OnWeaponChanged);
  player.OnWeaponSwitchingHasBeenStartedEvent.Add(this, &Self::OnWeaponSwitchingStarted);
  player.OnWeaponSwitchingHasBeenFinishedEvent.Add(this, &Self::OnWeaponChanged);
  player.OnCurrentGrenadeSlotHasBeenChangedEvent.Add(this, &Self::OnGrenadesChanged);
  player.OnLaunchBooster.Add(this, &Self::OnLaunchBooster);
  player.OnEffectStart().Add(this, &Self::OnEffectStart);
  player.OnEffectEnd().Add(this, &Self::OnEffectEnd);
}

void HUDBattleEvents::SubscribeToBattle() {
  _battle.DroppedWpnCtrl()->OnFoundDroppedWeaponEvent.Add(this, &Self::OnFoundDroppedWeapon);
  _battle.OnSpawnPlayer.Add(this, &Self::OnSpawnPlayer);
  _battle.OnPlayerKilled.Add(this, &Self::OnKillPlayer);
  _battle.OnPlayerRemoved.Add(this, &Self::OnPlayerRemove);
  _battle.OnPlayerMadeShot.Add(this, &Self::OnPlayerMadeShot);
  _battle.OnLocalPlayerHitEnemy.Add(this, &Self::OnHitEnemy);
  _battle.OnLocalPlayerHitByEnemy.Add(this, &Self::OnShotMe);
  _battle.OnGameStateChangedEvent.Add(this, &Self::OnChangeGameState);
  _battle.OnThrowGrenadeResponse.Add(this, &Self::OnThrowGrenadeResponse);
  _battle.OnWeaponHardlySwitchedForLocalPlayerEvent.Add(this, &Self::OnWeaponHardlySwitched);
  _battle.OnBattleUnitHasBeenAdded.Add(this, &Self::OnBattleUnitAdded);
  // A unit may be reported as destroyed and as removed. Both lead to one handler, which does its
  // work for the first report and finds nothing left for the second.
  _battle.OnBattleUnitHasBeenDestroyed.Add(this, &Self::OnBattleUnitGone);
  _battle.OnBattleUnitHasBeenRemoved.Add(this, &Self::OnBattleUnitGone);
  _battle.PlayerVisibilityManager()->OnPlayerVisibilityStateChangeEvent.Add(this, &Self::OnVisibilityChanged);
  _battle.PlayerVisibilityManager()->OnPlayerIsCloseEvent.Add(this, &Self::OnPlayerIsClose);
}

void HUDBattleEvents::SubscribeToKillstreaks() {
  // The score of killstreaks comes from the player's own controller, their course from the
  // battle's manager. The manager has separate events for the local player and for third persons,
  // and only the latter name an owner.
  _localPlayer->BattleKillstreakCtrl()->OnKillstreakScoreHasBeenChangedEvent.Add(this, &Self::OnKillstreakScoreChanged);
  auto& killstreaks = *_battle.KillstreakMngr();
  killstreaks.OnKillstreakHasBeenLaunchedEvent.Add(this, &Self::OnKillstreakLaunched);
  killstreaks.OnKillstreakHasBeenCancelledEvent.Add(this, &Self::OnKillstreakCancelled);
  killstreaks.OnKillstreakHasBeenActivatedEvent.Add(this, &Self::OnKillstreakActivated);
  killstreaks.OnKillstreakHasBeenFinishedEvent.Add(this, &Self::OnKillstreakFinished);
  killstreaks.OnKillstreakHasBeenLaunchedForThirdPersonEvent.Add(this, &Self::OnKillstreakLaunchedByThirdPerson);
  killstreaks.OnKillstreakHasBeenActivatedForThirdPersonEvent.Add(this, &Self::OnKillstreakActivatedByThirdPerson);
  killstreaks.OnKillstreakHasBeenFinishedForThirdPersonEvent.Add(this, &Self::OnKillstreakFinishedByThirdPerson);
}

void HUDBattleEvents::SubscribeToScore() {
  // The battle must have its score by now, as it is dereferenced here.
  GameScore& score = *_battle.GameScore();
  score.OnTeamsScoresHasBeenResetedEvent.Add(this, &Self::OnTeamsScoresReset);
  score.OnUpdateTeamScoreEvent.Add(this, &Self::OnUpdateTeamScore);
  score.OnAddFragEvent.Add(this, &Self::OnFrag);
  score.OnDeleteFragEvent.Add(this, &Self::OnDeleteFrag);
  score.OnAddPlayerEvent.Add(this, &Self::OnAddUser);
  score.OnRemovePlayerEvent.Add(this, &Self::OnRemoveUser);
  score.OnPlayerLeftTheBattleEvent.Add(this, &Self::OnPlayerLeftTheBattle);
  score.OnLocalPlayerKillFragAddedEvent.Add(this, &Self::OnLocalUserKillFragAdded);
}

HUD::HUDKillStreakAction::Context HUDBattleEvents::ActionContext() const {
  // Called from the constructor's initializer list, so it may use only members that are set by
  // then.
  return {_radar, _view->KillStreakActivationPanel(), *_battle.GameMode(), _battle, *_battle.BattleUnitsManager()};
}

bool HUDBattleEvents::IsEnemy(const Remote& player) const {
  // The game mode decides, so no handler here compares teams by itself.
  return _battle.GameMode()->AreEnemies(player, _localPlayer);
}

BattleTeam HUDBattleEvents::LocalTeam() const {
  return static_cast<BattleTeam>(_localPlayer->Team());
}

// ---- the local player

void HUDBattleEvents::OnOptionChanged(OptionsManager::OptionFieldType field, const engine::Argument& /*oldValue*/) {
  // Among the options, this one alone changes something here: the fire button's state.
  if (field == OptionsManager::OptionFieldType::AutoShooting) {
    _view->UpdateFireBtnState();
  }
}

void HUDBattleEvents::OnLayoutChanged() {
  // The layout's event isn't tied to the life of the view, hence the test.
  if (_view) {
    _view->UpdateLayout();
  }
}

void HUDBattleEvents::OnHealthChanged(Unit& unit, bool /*byDamage*/) {
  // Health may have no value, which counts as not low. A value equal to LOW_HEALTH is already low.
  const bool isLow = unit.Health() && *unit.Health() <= HUD::HUDHealthBars::LOW_HEALTH;
  _leftTopPanel->HealthBars()->UpdateHealth();
  _view->BoosterBtn()->OnLocalUserHPChanged();
  _view->BoosterBtn()->SetAnimationState(isLow);
  // Decided anew at each change, so healing above the limit also ends the blood overlay.
  if (isLow) {
    _view->BloodOverlay()->StartTween();
  } else {
    _view->BloodOverlay()->StopTween();
  }
}

void HUDBattleEvents::OnEnergyChanged(Unit& /*unit*/, bool /*byDamage*/) {
  _leftTopPanel->HealthBars()->UpdateArmor();
  // The booster button is told of a change of armor in the same way as of health.
  _view->BoosterBtn()->OnLocalUserHPChanged();
}

void HUDBattleEvents::OnTeamChanged(Unit& /*unit*/, std::int16_t /*before*/, std::int16_t now) {
  // Uses the team that the event brings, so the points fit the new side.
  _radar->UpdatePointsTeams(static_cast<BattleTeam>(now));
}

void HUDBattleEvents::OnEffectStart(Unit& /*unit*/, ImpactType type, std::uint8_t value) {
  // Blindness has an overlay of its own and isn't shown in the panel of impacts. In a HUD without
  // that overlay it shows nothing.
  if (type != ImpactType::Blindness) {
    _leftTopPanel->ShowImpact(type);
  } else if (_blindOverlay) {
    const engine::Vec2 screen(static_cast<float>(engine::App::ScreenWidth()),
                              static_cast<float>(engine::App::ScreenHeight()));
    // The overlay starts from a picture of the player's view in the size of the screen. The value
    // is scaled by a hundredth: 60 gives 0.6.
    _blindOverlay->StartSequence(_localPlayer->SoldierController()->GetCapturedView(screen), value * 0.01f);
  }
}

void HUDBattleEvents::OnEffectEnd(Unit& /*unit*/, ImpactType type) {
  // Divides the impacts as OnEffectStart does, so that each one ends where it was shown.
  if (type != ImpactType::Blindness) {
    _leftTopPanel->HideImpact(type);
  } else if (_blindOverlay) {
    _blindOverlay->EndSequence();
  }
}

void HUDBattleEvents::OnWeaponChanged(const WeaponPtr& /*weapon*/) {
  _view->UpdateFireBtnState();
}

void HUDBattleEvents::OnWeaponSwitchingStarted(const WeaponPtr& weapon, int /*finishTime*/) {
  // The button is refreshed when a switch starts and once more when it is finished.
  OnWeaponChanged(weapon);
}

void HUDBattleEvents::OnWeaponHardlySwitched() {
  // A forced switch also changes what the weapon panel has to show, so the panel is filled again
  // before the button.
  _view->WeaponPanel()->Fill();
  _view->UpdateFireBtnState();
}

void HUDBattleEvents::OnFoundDroppedWeapon(const Ref<DropWeaponBehaviour>& drop) {
  const WeaponPtr& held = _localPlayer->WeaponController()->CurrentWeapon();
  // The offer needs a dropped weapon, and a hand that holds no killstreak weapon. An empty hand is
  // no obstacle. In the other cases the panel closes, also when the player has walked away and the
  // drop is empty.
  if (drop && !(held && held->IsKillStreak())) {
    _view->WeaponPickPanel()->Activate(drop);
  } else {
    _view->WeaponPickPanel()->Deactivate();
  }
}

void HUDBattleEvents::OnGrenadesChanged() {
  _view->ExplosiveGrenadeBtn()->Fill();
}

void HUDBattleEvents::OnThrowGrenadeResponse(GrenadeSlotNumber slot, std::int16_t grenadeID, std::int16_t usedCount) {
  // The slot finds the grenade; the id and the count serve the log alone. The empty slot is tested
  // first, because both buttons are handed the grenade itself.
  const std::shared_ptr<BattleGrenade> grenade = (*_localPlayer->GrenadesCtrl())[slot];
  if (!grenade) {
    engine::Log::Error(
        Format("[HUDManager.BattleManager_OnThrowGrenadeResponseEvent] Grenade is null! slot={0}, grenadeID={1}, "
               "grenadeUsedCount={2}",
               slot, grenadeID, usedCount));
  } else if (slot == GrenadeSlotNumber::Explosive) {
    _view->ExplosiveGrenadeBtn()->OnGrenadeHasBeenLaunched(grenade);
  } else if (slot == GrenadeSlotNumber::Tactical) {
    _view->TacticalGrenadeBtn()->OnGrenadeHasBeenLaunched(grenade);
  } else {
    engine::Log::Error(
        Format("[HUDManager.BattleManager_OnThrowGrenadeResponseEvent] Unknown grenade slot '{0}'!", slot));
  }
}

void HUDBattleEvents::OnLaunchBooster(const std::shared_ptr<BattleBooster>& booster) {
  _view->BoosterBtn()->OnBoosterHasBeenLaunched(booster);
}

void HUDBattleEvents::OnHitEnemy() {
  _view->Crosshairs()->ShowHitIndicators();
}

void HUDBattleEvents::OnShotMe(const BattlePlayerRef& shooter, const BattlePlayerRef& victim,
                               const Ref<engine::Object>& from, WeaponType /*weaponType*/) {
  // A shooter may be absent, but the victim must be there. Damage done to oneself, where both user
  // ids are equal, gets no pointer.
  if (shooter && victim->IsLocalPlayer() && shooter->UserID() != victim->UserID()) {
    _view->HitPointers()->Show(_localPlayer, from, shooter);
  }
}

// ---- all fighters

void HUDBattleEvents::OnChangeGameState(GameStateType state) {
  // A pause clears what the HUD shows of passing events, along with the countdown and a running
  // blindness. Other states pass through without effect.
  if (state != GameStateType::Pause) {
    return;
  }
  _view->ResetView();
  _leftTopPanel->ResetView();
  _messages->ResetView();
  _countdown->Owner().SetActive(false);
  if (_blindOverlay) {
    _blindOverlay->Hide();
  }
}

void HUDBattleEvents::OnSpawnPlayer(const BattlePlayerRef& player, bool success) {
  if (!player || !success) {
    return;
  }
  // His own spawn fills the whole radar, while the spawn of another adds one point.
  if (player->IsLocalPlayer()) {
    FillRadar();
    return;
  }
  const Remote remote = player.As<ThirdLookBattlePlayer>();
  _radar->AddPoint(remote);
  // The radar of the own side was started before this player appeared, so it has to be told of him
  // here.
  if (_teammateUsedRadarAction.IsKillStreakActive()) {
    _teammateUsedRadarAction.ShowEnemyPoint(remote);
  }
}

void HUDBattleEvents::FillRadar() {
  // The side is set before the points are added.
  _radar->UpdatePointsTeams(LocalTeam());
  for (const BattlePlayerRef& player : _battle.Players()) {
    // The dead are left out; they get their point from their own next spawn.
    if (!player->IsLocalPlayer() && !player->IsDead()) {
      _radar->AddPoint(player.As<ThirdLookBattlePlayer>());
    }
  }
  for (const BattleUnitPtr& unit : *_battle.BattleUnitsManager()) {
    // The handler doesn't use the owner, so none is given. Units that were entered at an earlier
    // spawn come here again.
    OnBattleUnitAdded(nullptr, unit);
  }
}

void HUDBattleEvents::OnKillPlayer(const BattlePlayerRef& /*killer*/, const BattlePlayerRef& victim,
                                   KillerType /*killerType*/, std::optional<std::uint8_t> /*source*/) {
  // Another's death may take away the close target, so that is looked up again, and his point is
  // marked as killed rather than taken off. The local player's death resets the view and ends the
  // blindness instead.
  if (!victim->IsLocalPlayer()) {
    _view->WeaponPanel()->UpdateCloseTarget();
    _radar->KillPoint(victim.As<ThirdLookBattlePlayer>());
    return;
  }
  _view->ResetView();
  if (_blindOverlay) {
    _blindOverlay->Hide();
  }
}

void HUDBattleEvents::OnPlayerRemove(const BattlePlayerRef& player) {
  // The cast is empty for the local player, who has no point of his own to clean.
  if (const Remote remote = player.As<ThirdLookBattlePlayer>()) {
    _view->WeaponPanel()->UpdateCloseTarget();
    _radar->CleanPoint(remote);
  }
}

void HUDBattleEvents::OnPlayerMadeShot(const BattlePlayerRef& player, WeaponType weaponType) {
  // Shots of teammates and of the local player make no noise on the radar. How far a shot is
  // noticed depends on the weapon that fired it.
  if (const Remote remote = player.As<ThirdLookBattlePlayer>(); remote && IsEnemy(remote)) {
    _radar->ProcessEnemyNoise(remote, weaponType, remote->WeaponController()->GetRadarDistance(weaponType));
  }
}

void HUDBattleEvents::OnVisibilityChanged(::Battle::BaseThirdLookCombatUnit& unit) {
  // Death outweighs visibility: a dead unit is hidden even while its information still says
  // visible.
  if (!unit.IsDead() && unit.VisibilityInfo().IsVisible) {
    _radar->ShowEnemyPoint(UnitView(&unit));
  } else {
    _radar->HidePoint(UnitView(&unit), true);
  }
}

void HUDBattleEvents::OnPlayerIsClose(ThirdLookBattlePlayer& /*player*/) {
  _view->WeaponPanel()->UpdateCloseTarget();
}

void HUDBattleEvents::OnBattleUnitAdded(const BattlePlayerRef& /*owner*/, const BattleUnitPtr& unit) {
  const UnitView view = unit->BattleUnitView();
  // A point goes to units that can be damaged, have a view and aren't dead.
  if (dynamic_cast<const IDamageableBattleUnit*>(unit.get()) != nullptr && view && !view->IsDead()) {
    // The radar knows a point by its view, so the view is kept under the unit's id for the time
    // when the unit goes. Adding the same unit again replaces the entry and doesn't make a second
    // one.
    _unitsOnRadar[unit->UnitID()] = view;
    _radar->AddPoint(view);
  }
}

void HUDBattleEvents::OnBattleUnitGone(const BattleUnitPtr& unit) {
  // Taking the entry out and testing for it is one step. A unit that never got a point, or whose
  // point is gone already, gives an empty handle and is ignored.
  if (const auto known = _unitsOnRadar.extract(unit->UnitID())) {
    _radar->CleanPoint(known.mapped());
  }
}

// ---- killstreaks

void HUDBattleEvents::ReplayRunningKillstreaks() {
  // Killstreaks already active in the game state are put through the handler for an activation, so
  // the radar treats them like new ones.
  for (const auto& [actorID, killstreaks] : _battle.KillstreakMngr()->GetKillstreaksWereActiveOnGameState()) {
    // May find nobody for the actor; his killstreaks are then skipped by the test below.
    const Remote owner = _battle.FindThirdLookPlayer(actorID);
    for (const KillstreakPtr& ks : killstreaks) {
      // One that has ended meanwhile would stay for good. Its state doesn't tell that: his death resets it.
      if (owner && std::ranges::count(owner->BattleKillstreakCtrl()->GetActiveKillstreaks(), ks) > 0) {
        OnKillstreakActivatedByThirdPerson(owner, ks);
      }
    }
  }
}

void HUDBattleEvents::OnKillstreakScoreChanged(std::int16_t /*newScore*/, std::int16_t oldScore) {
  _view->KillStreakActivationPanel()->FillPointsCount();
  // The old score lets the panel compare both sides of the change; the points themselves are
  // filled in before.
  _view->KillStreakActivationPanel()->UpdateKillStreaksReadyStates(oldScore);
}

void HUDBattleEvents::OnKillstreakLaunched(const KillstreakPtr& ks) {
  _view->KillStreakActivationPanel()->OnKillStreakHasBeenLaunched(*ks);
  _view->KillStreakActivationPanel()->FillKillStreaks();
  // A turret has to be placed by the player, so its button shows from the launch until the
  // activation or the cancelling.
  if (ks->Type() == KillStreakType::Turret) {
    SetPlaceButton(true);
  }
}

void HUDBattleEvents::OnKillstreakCancelled(const KillstreakPtr& ks) {
  _view->KillStreakActivationPanel()->OnKillStreakHasBeenCancelled(*ks);
  _view->KillStreakActivationPanel()->FillKillStreaks();
  // Done for any kind of killstreak, as hiding a button that isn't shown changes nothing for the
  // player.
  SetPlaceButton(false);
}

void HUDBattleEvents::OnKillstreakActivated(const KillstreakPtr& ks) {
  // The panel learns of the event first and fills its killstreaks afterwards; the handlers for
  // launching, cancelling and finishing keep the same order.
  _view->KillStreakActivationPanel()->OnKillStreakHasBeenActivated(*ks);
  _view->KillStreakActivationPanel()->FillKillStreaks();
  // The local player counts as his own side, so his radar runs in the action of the teammates.
  StartRadarAction(_localPlayer, ks->Type(), false);
  if (ks->Type() == KillStreakType::Turret) {
    SetPlaceButton(false);
  } else if (ks->Type() == KillStreakType::Juggernaut) {
    _view->SetJuggernautOverlayVisibility(true);
  }
}

void HUDBattleEvents::OnKillstreakFinished(const KillstreakPtr& ks) {
  _view->KillStreakActivationPanel()->OnKillStreakHasBeenFinished(*ks);
  _view->KillStreakActivationPanel()->FillKillStreaks();
  // Must name the same side as the activation, or another action than the started one would be
  // stopped.
  StopRadarAction(_localPlayer, ks->Type(), false);
  if (ks->Type() == KillStreakType::Juggernaut) {
    _view->SetJuggernautOverlayVisibility(false);
  }
}

void HUDBattleEvents::OnKillstreakLaunchedByThirdPerson(const Remote& /*owner*/, const KillstreakPtr& /*ks*/) {
  _view->KillStreakActivationPanel()->FillKillStreaks();
}

void HUDBattleEvents::OnKillstreakActivatedByThirdPerson(const Remote& owner, const KillstreakPtr& ks) {
  _view->KillStreakActivationPanel()->FillKillStreaks();
  // For others the side has to be worked out: an enemy's radar runs in another action than a
  // teammate's.
  StartRadarAction(owner, ks->Type(), IsEnemy(owner));
}

void HUDBattleEvents::OnKillstreakFinishedByThirdPerson(const Remote& owner, const KillstreakPtr& ks) {
  _view->KillStreakActivationPanel()->FillKillStreaks();
  StopRadarAction(owner, ks->Type(), IsEnemy(owner));
}

void HUDBattleEvents::SetPlaceButton(bool shown) {
  // The button's object and its component are switched together, so that it is both shown and
  // usable, or neither.
  _view->PlaceKillStreakBtn()->SetButtonGOState(shown);
  _view->PlaceKillStreakBtn()->SetButtonCompState(shown);
}

// None for a killstreak that leaves the radar alone.
HUD::HUDKillStreakAction* HUDBattleEvents::RadarActionFor(KillStreakType type, bool isOfEnemy) {
  using Action = HUD::HUDKillStreakAction;
  switch (type) {
    case KillStreakType::Radar:
      // The cast gives both branches the type of the base; the conditional operator wouldn't find
      // the common base of two different classes by itself.
      return isOfEnemy ? static_cast<Action*>(&_enemyUsedRadarAction) : &_teammateUsedRadarAction;
    case KillStreakType::AntiRadar:
      return isOfEnemy ? static_cast<Action*>(&_enemyUsedAntiRadarAction) : &_teammateUsedAntiRadarAction;
    default:
      return nullptr;
  }
}

// An anti-radar ends the other side's radar.
void HUDBattleEvents::StartRadarAction(const BattlePlayerRef& owner, KillStreakType type, bool isOfEnemy) {
  if (type == KillStreakType::AntiRadar) {
    // When an enemy starts an anti-radar, isOfEnemy is true, so the lookup with false gives the
    // teammates' radar action. The result needs no test, as Radar has an action for either side.
    // No owner is passed, because the side counts here and not who launched the radar.
    RadarActionFor(KillStreakType::Radar, !isOfEnemy)->Deactivate();
  }
  // Empty for killstreaks like the turret, which end here without touching the radar.
  if (HUD::HUDKillStreakAction* action = RadarActionFor(type, isOfEnemy)) {
    action->Activate(owner);
  }
}

void HUDBattleEvents::StopRadarAction(const BattlePlayerRef& owner, KillStreakType type, bool isOfEnemy) {
  if (HUD::HUDKillStreakAction* action = RadarActionFor(type, isOfEnemy)) {
    // Unlike the ending by an anti-radar, this names the owner whose killstreak is over.
    action->Deactivate(owner);
  }
}

// ---- the score

void HUDBattleEvents::OnTeamsScoresReset() {
  // The event brings no numbers, so a zero is sent for each of the two sides through the usual
  // handler.
  OnUpdateTeamScore(BattleTeam::Swat, 0);
  OnUpdateTeamScore(BattleTeam::Terror, 0);
}

void HUDBattleEvents::OnUpdateTeamScore(BattleTeam team, int score) {
  _view->Scores()->UpdateTeamScore(team, score);
}

void HUDBattleEvents::OnAddUser(int userID, const ScoreEntry& player) {
  // The local player's own arrival isn't announced to him.
  if (userID != _localPlayer->UserID()) {
    _messages->OnAddUser(LocalTeam(), *player);
  }
}

void HUDBattleEvents::OnRemoveUser(int userID, const ScoreEntry& player, bool teamHasBeenChanged) {
  // A change of team is no departure, so it leaves no message.
  if (!teamHasBeenChanged) {
    OnPlayerLeftTheBattle(userID, player);
  }
}

void HUDBattleEvents::OnPlayerLeftTheBattle(int /*userID*/, const ScoreEntry& player) {
  // Both ways to leave end here: the removal from the score and the event for leaving the battle.
  // The local team goes along, read at this moment.
  _messages->OnRemoveUser(LocalTeam(), *player);
}

void HUDBattleEvents::OnFrag(const std::vector<Frag>& frags) {
  _messages->OnFrag(frags);
}

void HUDBattleEvents::OnDeleteFrag(const Frag& frag) {
  _messages->OnDeleteFrag(frag);
}

void HUDBattleEvents::OnLocalUserKillFragAdded(const Frag& frag) {
  // In a suicide the player is his own killer, so without this test his own death would show the
  // marks of a kill.
  if (!frag->IsSuicide()) {
    _view->Crosshairs()->ShowKillIndicators();
  }
}

}  // namespace GameUI::Battle

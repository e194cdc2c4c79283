/*
 * Drives two killstreak buttons and hides HUD parts while a killstreak needs the screen. Init
 * fetches both killstreaks from the local player's controller, FillKillStreaks sets up their
 * views, and OnPhysicsStep then repaints the state from a fresh ReadinessOf. A click goes through
 * Launch, which either hands the slot to the shot controller or shows the reason to wait. The
 * launch, activation, cancel and finish events hide and restore parts, with _hidingTypes as the
 * shared record of which killstreak types hold something hidden.
 */
#include "battle/hud/controls/HUDKillStreakActivationPanel.h"

#include <algorithm>

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/core/bomb/BombGameMode.h"
#include "battle/hud/HUDHelpers.h"
#include "battle/hud/messages/HUDToastMessagePanel.h"
#include "battle/hud/modes/HUDPartsVisibility.h"
#include "battle/units/killstreaks/BattleKillstreaksController.h"
#include "battle/units/killstreaks/BattleKillstreaksManager.h"
#include "battle/weapons/ShotController.h"
#include "engine/localisation/Localisation.h"
#include "engine/math/Scalars.h"
#include "engine/text/Format.h"
#include "engine/text/Texts.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pictures.h"

namespace GameUI::Battle::HUD {

using engine::Ref;

REGISTER(HUDKillStreakActivationPanel)

void HUDKillStreakActivationPanel::ViewData::UpdateStateView(const Killstreak& ks, const Readiness& readiness) const {
  // One that runs is paid, too, but only what can be launched glows.
  const bool ready = readiness.IsReady();
  _progressBarSprite->SetFillAmount(readiness.ScoreProgress);
  _progressBarSprite->SetColour(ready ? _readyProgressBarTint : _notReadyProgressBarTint);
  _borderSprite->SetSpriteName(ready ? _readyBorderSpriteName : _notReadyBorderSpriteName);
  _neededPointsLabel->SetColour(ready ? _readyTextureTint : _notReadyTextureTint);
  _tex->SetColour(ready ? _readyTextureTint : _notReadyTextureTint);
  // Paid but in use is the one case for this text. IsPaid is false in cooldown, so the text and
  // the cooldown panel don't show together.
  _isBusyByUsageCountTextPanel->SetActive(readiness.IsPaid() && readiness.IsInUse);

  _cooldownPanel->SetActive(readiness.IsInCooldown);
  _notEmptyMainWidget->SetAlpha(readiness.IsInCooldown ? 0.3f : 1);
  if (readiness.IsInCooldown) {
    const float seconds = static_cast<float>(ks.CooldownMSec()) * 0.001f;
    // Progress is the share of the cooldown already served, so this is the time left: 20000 ms at
    // progress 0.25 gives 20 - 5 = 15 seconds.
    _cooldownTimeLabel->SetText(std::to_string(engine::ToInt(seconds - seconds * ks.CooldownProgress())));
  }
}

// Must come before the other calls that read _localPlayer. It leaves the views as they are, so
// FillKillStreaks and FillPointsCount have to follow. Either slot may come back null, which the
// later code checks for.
void HUDKillStreakActivationPanel::Init(const std::shared_ptr<Manager>& ksMngr,
                                        const Ref<FirstLookBattlePlayer>& localPlayer,
                                        const std::shared_ptr<BaseGameMode>& gameMode) {
  _ksMngr = ksMngr;
  _localPlayer = localPlayer;
  _gameMode = gameMode;
  _ks_1 = localPlayer->BattleKillstreakCtrl()->GetKillstreak(0);
  _ks_2 = localPlayer->BattleKillstreakCtrl()->GetKillstreak(1);
}

void HUDKillStreakActivationPanel::FillKillStreaks() {
  FillKillStreakView(_ks_1, _ks_1_view);
  FillKillStreakView(_ks_2, _ks_2_view);
}

// Sets what stays fixed for a kit, the icon and the cost, then paints the changing state once, so
// the button is right before the next physics step. An empty slot just has its panel switched off.
void HUDKillStreakActivationPanel::FillKillStreakView(const KillstreakPtr& ks, const ViewData& view) const {
  view._mainPanelGO->SetActive(ks != nullptr);
  if (ks) {
    view._tex->SetSpriteName(ks->BattleKillstreakSpriteName());
    view._neededPointsLabel->SetText(std::to_string(ks->Cost()));
    view.UpdateStateView(*ks, ReadinessOf(ks));
  }
}

// Score progress, cooldown and use by others change without an event reaching this panel, so the
// state is polled.
void HUDKillStreakActivationPanel::OnPhysicsStep() {
  if (_ks_1) {
    _ks_1_view.UpdateStateView(*_ks_1, ReadinessOf(_ks_1));
  }
  if (_ks_2) {
    _ks_2_view.UpdateStateView(*_ks_2, ReadinessOf(_ks_2));
  }
}

// Not part of the polling in OnPhysicsStep: the label keeps its old number until this is called
// again.
void HUDKillStreakActivationPanel::FillPointsCount() {
  _currentPointsCountLabel->SetText(std::to_string(_localPlayer->BattleKillstreakCtrl()->KillstreakScores()));
}

HUDKillStreakActivationPanel::Readiness HUDKillStreakActivationPanel::ReadinessOf(const KillstreakPtr& ks) const {
  // It may run for longer than its cooldown.
  const bool runs = !ks->IsInCooldown() && !ks->CanLaunch();
  // Filled by position in the order of Readiness: progress, in use, in cooldown. The last two are
  // both bool, so swapping them would still compile. The ks must not be null here.
  return {_localPlayer->BattleKillstreakCtrl()->GetKillstreakScoreProgress(ks),
          runs || _ksMngr->IsKillstreakCountLimitReached(_localPlayer, ks), ks->IsInCooldown()};
}

// Announces the crossing of the cost, not the state. With a cost of 300, an old score of 250
// passes the first test and an old score of 300 doesn't, so later gains stay silent. One that is
// in use or in cooldown at the crossing isn't announced either.
void HUDKillStreakActivationPanel::UpdateKillStreaksReadyStates(int oldScoreValue) {
  for (const KillstreakPtr& ks : {_ks_1, _ks_2}) {
    if (ks && oldScoreValue < ks->Cost() && ReadinessOf(ks).IsReady()) {
      _toastMsgPanelView->ShowKillStreakReadyMsg(ks->Type());
      PlayUISound(BattleSoundEventType::KillstreakIsReady);
    }
  }
}

void HUDKillStreakActivationPanel::ResetView() {
  _toastMsgPanelView->Hide(true);
  // RestorePartsFor erases the type before anything else, so the set shrinks on each pass and the
  // loop ends. The type is passed by value and outlives its erased element.
  while (!_hidingTypes.empty()) {
    RestorePartsFor(*_hidingTypes.begin());
  }
}

// HidePartsFor inserts into the very set that is walked here. That is harmless because each type
// is already in it, so the insert changes nothing.
void HUDKillStreakActivationPanel::HidePartsOfRunning() {
  std::ranges::for_each(_hidingTypes, [this](KillStreakType type) { HidePartsFor(type); });
}

void HUDKillStreakActivationPanel::OnKillStreak_1_BtnClicked() {
  Launch(0, _ks_1);
}

void HUDKillStreakActivationPanel::OnKillStreak_2_BtnClicked() {
  Launch(1, _ks_2);
}

// The slot number must match the index that Init used for ks: 0 for _ks_1 and 1 for _ks_2.
void HUDKillStreakActivationPanel::Launch(int slot, const KillstreakPtr& ks) {
  // ks is tested first because ReadinessOf dereferences it. The reason is looked up for a paid
  // killstreak alone, so missing points or a cooldown bring no message from here.
  const std::string reason = ks && ReadinessOf(ks).IsPaid() ? ReasonToWait(*ks) : "";
  if (reason.empty()) {
    _localPlayer->ShotController()->LaunchKillStreak(slot);
  } else {
    _toastMsgPanelView->ShowKillStreakMustWaitMsg(reason);
  }
}

// The checks run from the broadest to the narrowest, and the first that applies is the one shown:
// the end of the round, then another killstreak, then busy hands.
std::string HUDKillStreakActivationPanel::ReasonToWait(const Killstreak& ks) const {
  using engine::Localisation;
  // The cast gives null in other modes, which skips the round check.
  const auto* bombMode = dynamic_cast<const GameLogic::GameMods::Bomb::BombGameMode*>(_gameMode.get());
  if (bombMode != nullptr && bombMode->CurrentBombModeState() == BombModeState::EndRound) {
    return Localisation::Translate("BattleUI/txtRoundIsOver");
  }
  if (const KillstreakPtr obstacle = ObstacleTo(ks)) {
    // The obstacle's type picks the translation key of its name, which then replaces the
    // placeholder in the message.
    return engine::ReplaceAll(Localisation::Translate("BattleUI/txtKillstreakInTheWay"), "{[KILLSTREAK]}",
                              Localisation::Translate(Format("Killstreaks/ks_{0}_name", obstacle->Type())));
  }
  return _localPlayer->ShotController()->AreHandsFree() ? "" : Localisation::Translate("BattleUI/txtHandsAreBusy");
}

// Looks first for an active killstreak that can't be combined with this one, then for one that was
// launched and still occupies the player.
HUDKillStreakActivationPanel::KillstreakPtr HUDKillStreakActivationPanel::ObstacleTo(const Killstreak& ks) const {
  const ::Battle::Killstreaks::BattleKillstreaksController& own = *_localPlayer->BattleKillstreakCtrl();
  for (const KillstreakPtr& running : own.GetActiveKillstreaks()) {
    if (!own.CanUseTogetherWith(running->Type(), ks.Type())) {
      return running;
    }
  }
  // Such as a turret that isn't placed yet.
  const KillstreakPtr& last = own.LastLaunchedKillstreak();
  // Compared by address, so a killstreak isn't reported as an obstacle to itself.
  return own.IsBusyByKillstreak() && last.get() != &ks ? last : nullptr;
}

// A turret keeps the hands busy until it stands; all others from their activation to their end.
void HUDKillStreakActivationPanel::OnKillStreakHasBeenLaunched(const Killstreak& ks) {
  PlayUISound(BattleSoundEventType::KillstreakUsedByTeammate);
  _toastMsgPanelView->HideOwnKillStreakMsg();
  if (ks.Type() == KillStreakType::Turret) {
    HidePartsFor(ks.Type());
  }
}

// Does nothing for a type that has hidden no parts, since RestorePartsFor then finds nothing to
// erase.
void HUDKillStreakActivationPanel::OnKillStreakHasBeenCancelled(const Killstreak& ks) {
  RestorePartsFor(ks.Type());
}

// For a turret this is the end of hiding, for the others the start. A dead player's HUD is left
// alone.
void HUDKillStreakActivationPanel::OnKillStreakHasBeenActivated(const Killstreak& ks) {
  if (ks.Type() == KillStreakType::Turret) {
    RestorePartsFor(ks.Type());
  } else if (!_localPlayer->IsDead()) {
    HidePartsFor(ks.Type());
  }
}

void HUDKillStreakActivationPanel::OnKillStreakHasBeenFinished(const Killstreak& ks) {
  // A turret gave its parts back on activation. Hiding is recorded by type, so restoring here
  // would also undo the hiding of another turret launched in the meantime.
  if (ks.Type() != KillStreakType::Turret) {
    RestorePartsFor(ks.Type());
  }
}

void HUDKillStreakActivationPanel::HidePartsFor(KillStreakType type) {
  const auto entry = std::ranges::find(_hudItemsToDisable, type, &HUDItemsToDisable::_ksType);
  if (entry != _hudItemsToDisable.end()) {
    // Recorded only when the type has an entry; RestorePartsFor relies on that when it
    // dereferences its search result.
    _hidingTypes.insert(type);
    for (const Ref<HUDPartVisibilityCtrl>& part : entry->_objs) {
      part->ChangeState(false);
    }
  }
}

// Restoring a part that is shown would hide it: the end of a killstreak may come after the next spawn.
void HUDKillStreakActivationPanel::RestorePartsFor(KillStreakType type) {
  // Erased before the parts are visited, so that IsHiddenByAny counts only the other types.
  if (_hidingTypes.erase(type) == 0) {
    return;
  }
  for (const auto& part : std::ranges::find(_hudItemsToDisable, type, &HUDItemsToDisable::_ksType)->_objs) {
    // A part listed for two running types stays hidden when the first ends and returns with the
    // second.
    if (!part->CurrentState() && !IsHiddenByAny(part)) {
      part->RestoreState();
    }
  }
}

bool HUDKillStreakActivationPanel::IsHiddenByAny(const Ref<HUDPartVisibilityCtrl>& part) const {
  return std::ranges::any_of(_hudItemsToDisable, [&](const HUDItemsToDisable& entry) {
    return _hidingTypes.contains(entry._ksType) && std::ranges::count(entry._objs, part) > 0;
  });
}

// The flag in these four handlers tells the side: true for a teammate, false for an enemy.
void HUDKillStreakActivationPanel::OnTeammateUsingRadar() {
  _toastMsgPanelView->ShowKillStreakUsageMsg(KillStreakType::Radar, true);
}

void HUDKillStreakActivationPanel::OnTeammateUsingAntiRadar() {
  _toastMsgPanelView->ShowKillStreakUsageMsg(KillStreakType::AntiRadar, true);
}

void HUDKillStreakActivationPanel::OnEnemyUsingRadar() {
  _toastMsgPanelView->ShowKillStreakUsageMsg(KillStreakType::Radar, false);
}

void HUDKillStreakActivationPanel::OnEnemyUsingAntiRadar() {
  _toastMsgPanelView->ShowKillStreakUsageMsg(KillStreakType::AntiRadar, false);
}

}  // namespace GameUI::Battle::HUD

/*
 * Drives the parts of the HUD that belong to the bomb mode: round messages, the planting and
 * defusing controls, the drop button, the radar and the pointer to a dropped bomb. Init stores
 * what is needed and, only in a bomb mode, subscribes to the mode's events and catches up with a
 * state that has already begun. Planting and defusing share StartAction, InterruptAction and
 * CompleteAction, which treat the local player and others differently. Whether the local player
 * stands in the zone is remembered between events, so that his button can return after someone
 * else's attempt.
 */
#include "battle/hud/modes/HUDBombModeExtension.h"

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/core/BattleManager.h"
#include "battle/core/bomb/BombGameMode.h"
#include "battle/core/bomb/BombProcessors.h"
#include "battle/core/bomb/ThirdLookBombViewController.h"
#include "battle/hud/HUDHelpers.h"
#include "battle/hud/HUDManager.h"
#include "battle/hud/HUDView.h"
#include "battle/hud/controls/HUDKillStreakActivationPanel.h"
#include "battle/hud/markers/UIPointerToWorldObject.h"
#include "battle/hud/messages/HUDToastMessagePanel.h"
#include "battle/hud/modes/HUDPartsVisibility.h"
#include "battle/hud/modes/HUDRoundMessages.h"
#include "battle/hud/panels/HUDLeftTopPanel.h"
#include "battle/hud/radar/HUDRadarPanel.h"
#include "engine/render/Camera.h"
#include "engine/ui/UIRoot.h"

namespace GameUI::Battle::HUD {

using engine::Ref;
using Self = HUDBombModeExtension;

namespace {

void PlayOnSpeaker(const BattlePlayerRef& player, BattleSoundEventType sound) {
  // Stays silent without a player, as for an ID that PlayerOf can't resolve, or without a speaker.
  if (player && player->SpeakerAudioSource()) {
    SoundManager::Instance().PlayEventFromConfig(player->SpeakerAudioSource(), sound);
  }
}

}  // namespace

void HUDBombModeExtension::Init(HUDManager& hud, BattleManager& battleMngr, const Ref<engine::UIRoot>& uiRoot,
                                const Builders::BombHUDBuilder& parts) {
  _hud = &hud;
  _battleMngr = Ref<BattleManager>(&battleMngr);
  // Null in any other mode. The handlers use it unchecked and rely on being subscribed only when
  // it is set.
  _gm = std::dynamic_pointer_cast<GameLogic::GameMods::Bomb::BombGameMode>(battleMngr.GameMode());
  _localPlayer = battleMngr.LocalPlayer();
  _root = uiRoot;
  _warmupMsg = parts.WarmupMsg();
  _winnerTeamMsg = parts.WinnerTeamMsg();
  _droppedBombPointer = parts.DropppedBombPointer();
  _warmupMsg->Init(battleMngr.GameMode());
  // Before CatchUp, which may show this message again.
  _warmupMsg->Hide();
  if (_gm) {
    Subscribe();
    FollowProgress();
    CatchUp();
  }
}

void HUDBombModeExtension::Subscribe() {
  _gm->OnBombPlacementStateActivated.Add(this, &Self::OnBombPlacement);
  _gm->OnWaitForPlayersStateActivated.Add(this, &Self::OnWaitForPlayers);
  _gm->OnKillEverybodyWeaponSetupStateActivated.Add(this, &Self::OnWeaponSetup);
  _gm->OnEndRoundStateActivated.Add(this, &Self::OnEndRound);
  _gm->OnChangeTeamStateActivated.Add(this, &Self::OnChangeTeam);
  _gm->OnPickUpBomb.Add(this, &Self::OnPickUp);
  _gm->OnDropBomb.Add(this, &Self::OnDrop);
  _gm->OnPlayerPlantZoneIn.Add(this, &Self::OnZoneIn);
  _gm->OnPlayerPlantZoneOut.Add(this, &Self::OnZoneOut);
  _gm->OnStartPlant.Add(this, &Self::OnStartPlant);
  _gm->OnInteruptPlant.Add(this, &Self::OnInterruptPlant);
  _gm->OnCompletePlant.Add(this, &Self::OnCompletePlant);
  _gm->OnStartDefuse.Add(this, &Self::OnStartDefuse);
  _gm->OnInteruptDefuse.Add(this, &Self::OnInterruptDefuse);
  _gm->OnCompleteDefuse.Add(this, &Self::OnCompleteDefuse);
}

// States that began before Subscribe raise no more events, so the handlers for these two are
// called by hand. The 0 stands in for the seconds, which neither of them uses.
void HUDBombModeExtension::CatchUp() {
  if (_gm->CurrentBombModeState() == BombModeState::WaitForPlayers) {
    OnWaitForPlayers(0);
  } else if (_gm->CurrentBombModeState() == BombModeState::BombPlacement) {
    OnBombPlacement(0);
  }
}

// The player gets another processor with each change of sides.
void HUDBombModeExtension::FollowProgress() {
  if (const auto& processor = _localPlayer->BombModeProcessor()) {
    // This runs at the start, at each change of sides and at each action of the local player.
    // Removing first keeps the handler from being added twice to the same processor, which would
    // report each step twice.
    processor->OnProgressUpdate.Remove(this, &Self::OnProgressUpdate);
    processor->OnProgressUpdate.Add(this, &Self::OnProgressUpdate);
  }
}

void HUDBombModeExtension::OnProgressUpdate(float progress) {
  _hud->SetPlantingDifusingProgress(progress);
}

// ---- the states

void HUDBombModeExtension::OnWaitForPlayers(int seconds) {
  OnWeaponSetup(seconds);
  // After OnWeaponSetup, which hides this very message.
  _warmupMsg->ShowAsWarmup();
}

// Also the common first step of the two other states: it clears the pointer, the zone mark and the
// warmup message left from before.
void HUDBombModeExtension::OnWeaponSetup(int /*seconds*/) {
  _droppedBombPointer->Disable();
  _isLocalPlayerInZone = false;
  _warmupMsg->Hide();
}

void HUDBombModeExtension::OnBombPlacement(int seconds) {
  OnWeaponSetup(seconds);
  _winnerTeamMsg->Hide();
  // Finished rounds count from 0, so the current one is one more: after 2 finished rounds it
  // announces round 3.
  _warmupMsg->ShowAsRoundBeginning(_gm->FinishedRoundsCount() + 1, _gm->BombModeConfig().CountRounds);
  // A round can end in the middle of an action that has hidden parts of the HUD.
  ShowPartsAgain();
}

void HUDBombModeExtension::OnChangeTeam(int /*seconds*/) {
  _droppedBombPointer->Disable();
  FollowProgress();
}

void HUDBombModeExtension::OnEndRound(BattleTeam winnerTeam, bool swapRound) {
  _hud->SetDropBombBtnVisibility(false);
  // When the sides are about to swap, the winner message is left out, but the sound is still
  // played.
  if (!swapRound) {
    _winnerTeamMsg->Show(winnerTeam, static_cast<BattleTeam>(_localPlayer->Team()), false);
  }
  PlayUISound(winnerTeam == BattleTeam::Swat ? BattleSoundEventType::CounterTerroristsWin
                                             : BattleSoundEventType::TerroristsWin);
}

// ---- the bomb

void HUDBombModeExtension::OnPickUp(int actorID, Place /*place*/) {
  if (IsLocal(actorID)) {
    _hud->ToastMessagePanel()->ShowBombPickedUpMsg();
    _hud->SetDropBombBtnVisibility(true);
  }
  // The radar learns of any carrier, not just the local player, as long as the ID leads to a
  // player.
  if (const BattlePlayerRef carrier = PlayerOf(actorID)) {
    _hud->LeftTopPanel()->Radar()->OnPickUpBomb(carrier->Owner());
  }
  _droppedBombPointer->Disable();
}

void HUDBombModeExtension::OnDrop(int actorID, Place /*place*/) {
  // The button to plant goes as well, since the local player no longer has the bomb.
  if (IsLocal(actorID) && LocalPlayerPlants()) {
    _hud->HidePlantingDifusingBtn();
    _hud->SetDropBombBtnVisibility(false);
  }
  // Switched off before the check, so that it doesn't go on pointing at an old place when the bomb
  // has no view.
  _droppedBombPointer->Disable();
  if (!_gm->BombView()) {
    return;
  }
  _hud->LeftTopPanel()->Radar()->OnDropBomb(_gm->BombView()->Owner());
  // The radar shows the drop to both sides, the pointer only to those who plant. It is given the
  // current bomb each time before it is enabled.
  if (LocalPlayerPlants()) {
    _droppedBombPointer->Init(_localPlayer->Camera(), _gm->BombView()->Owner(), *_root, 0);
    _droppedBombPointer->Enable();
  }
}

void HUDBombModeExtension::OnZoneIn(int actorID, Place /*place*/) {
  if (IsLocal(actorID)) {
    // InterruptAction reads this to decide whether the button comes back.
    _isLocalPlayerInZone = true;
    ShowButton(LocalPlayerPlants());
  }
}

void HUDBombModeExtension::OnZoneOut(int actorID, Place /*place*/) {
  if (IsLocal(actorID)) {
    _isLocalPlayerInZone = false;
    _hud->HidePlantingDifusingBtn();
  }
}

void HUDBombModeExtension::OnStartPlant(int actorID, Place /*place*/) {
  _hud->SetDropBombBtnVisibility(false);
  StartAction(actorID, true);
}

void HUDBombModeExtension::OnInterruptPlant(int actorID, Place /*place*/) {
  // The button returns only to a living local player who was planting; in all other cases this
  // hides it.
  _hud->SetDropBombBtnVisibility(IsLocal(actorID) && !_localPlayer->IsDead());
  InterruptAction(actorID, true);
}

void HUDBombModeExtension::OnCompletePlant(int actorID, Place /*place*/) {
  CompleteAction(actorID, BattleSoundEventType::BombHasBeenPlanted);
  if (_gm->BombView()) {
    _hud->LeftTopPanel()->Radar()->OnBombPlanted(_gm->BombView()->Owner());
  }
  _hud->SetDropBombBtnVisibility(false);
  _hud->ToastMessagePanel()->ShowBombHasBeenPlantedMsg();
}

void HUDBombModeExtension::OnStartDefuse(int actorID, Place /*place*/) {
  StartAction(actorID, false);
}

void HUDBombModeExtension::OnInterruptDefuse(int actorID, Place /*place*/) {
  InterruptAction(actorID, false);
}

void HUDBombModeExtension::OnCompleteDefuse(int actorID, Place /*place*/) {
  CompleteAction(actorID, BattleSoundEventType::BombHasBeenDefused);
}

// For the local player it shows an empty progress bar and hides other parts of the HUD. If someone
// else acts, the local player loses his button until that action is interrupted. The sound comes
// from whoever acts.
void HUDBombModeExtension::StartAction(int actorID, bool planting) {
  if (IsLocal(actorID)) {
    FollowProgress();
    _hud->ShowPlantingDifusingProgressBar(planting, 0);
    if (const auto& parts = _hud->PartsVisibilityManagerForGameMode()) {
      parts->ChangeState(false);
    }
  } else {
    _hud->HidePlantingDifusingBtn();
  }
  PlayOnSpeaker(PlayerOf(actorID),
                planting ? BattleSoundEventType::PlantingStarted : BattleSoundEventType::DefusingStarted);
}

void HUDBombModeExtension::InterruptAction(int actorID, bool planting) {
  if (IsLocal(actorID)) {
    ShowPartsAgain();
    _hud->HidePlantingDifusingProgressBar();
  } else if (_isLocalPlayerInZone) {
    ShowButton(planting);
  }
}

void HUDBombModeExtension::CompleteAction(int actorID, BattleSoundEventType sound) {
  if (IsLocal(actorID)) {
    ShowPartsAgain();
  }
  _hud->HidePlantingDifusingBtn();
  _hud->HidePlantingDifusingProgressBar();
  // Unlike the sound at the start, this comes from the local player's own speaker, whoever has
  // finished the action.
  PlayOnSpeaker(_localPlayer, sound);
}

void HUDBombModeExtension::ShowButton(bool planting) {
  // The zone can be entered in any state, but the button is offered only in these three; otherwise
  // a button still in view is removed.
  const BombModeState state = _gm->CurrentBombModeState();
  if (state == BombModeState::BombPlacement || state == BombModeState::BombCountDown ||
      state == BombModeState::EndRound) {
    _hud->ShowPlantingDifusingBtn(planting);
  } else {
    _hud->HidePlantingDifusingBtn();
  }
}

// To their defaults: restoring would hide what is shown already, as after an interruption without a start.
void HUDBombModeExtension::ShowPartsAgain() {
  if (const auto& parts = _hud->PartsVisibilityManagerForGameMode()) {
    parts->ResetToDefaults();
    // Must follow the reset, which would undo it.
    _hud->View()->KillStreakActivationPanel()->HidePartsOfRunning();
  }
}

bool HUDBombModeExtension::IsLocal(int actorID) const {
  return actorID == _localPlayer->ActorID();
}

// BombModeWrapper picks its requests by the same test. The two must agree, or the button would
// show one action and send the other.
bool HUDBombModeExtension::LocalPlayerPlants() const {
  return static_cast<BattleTeam>(_localPlayer->Team()) == BattleTeam::Terror;
}

BattlePlayerRef HUDBombModeExtension::PlayerOf(int actorID) const {
  // A negative ID means no player. Without the check, -1 would become 255 in the cast and could be
  // taken for a real one.
  return actorID < 0 ? nullptr : _battleMngr->GetPlayer(static_cast<std::uint8_t>(actorID));
}

}  // namespace GameUI::Battle::HUD

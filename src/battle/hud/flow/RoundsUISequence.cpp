/*
 * Turns the phases of a battle in rounds, and the player's own death, into popups, watching and
 * spawns. A mode class calls the phase methods, while the timers call back after a death. Popup
 * and spawn lean on each other: a spawn clears the screen, and a respawn popup that fails to open
 * ends in a spawn request.
 */
#include "battle/hud/flow/RoundsUISequence.h"

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/core/BattleManager.h"
#include "battle/hud/popups/HalfTimePopups.h"
#include "battle/hud/popups/WaitingForEndOfRoundPopup.h"
#include "battle/presentation/cameras/BattleCameraManager.h"
#include "engine/core/Scene.h"
#include "engine/scenes/Scenes.h"
#include "foundation/ExceptionAnalytic.h"
#include "profile/LocalUser.h"
#include "ui/framework/popups/PopupManager.h"

namespace GameUI::Battle::UISequences {

RoundsUISequence::RoundsUISequence(BattleManager& battleMngr, const engine::Ref<engine::Component>& owner,
                                   std::shared_ptr<HUDManager> hudManager)
    : BaseUISequence(battleMngr, owner, std::move(hudManager)),
      _timersManager(owner, battleMngr.GameMode(), battleMngr.LocalPlayer()) {
  _timersManager.InitCallback([this] { OnTimersStateChanged(); });
}

// ---- phases

// The end of a killer's card must not replace what the new phase shows.
void RoundsUISequence::ClearScreen() {
  StopWaiting();
  TotalyHideHUD();
  DestroyCurrentComposedPopupIfExist();
}

void RoundsUISequence::OnPreparationStarted() {
  ClearScreen();
  ShowRespawnPopup(RespawnState::None);
}

void RoundsUISequence::OnRoundEnded(BattleTeam winnerTeam, bool swapRound) {
  // A round that ends without a swap of sides changes nothing on the screen here; the half result
  // belongs to the swap.
  if (swapRound) {
    ClearScreen();
    ShowComposedPopup<Popups::BombModeHalfResultPopup>(PopupType::BombModeHalfResultPopup)
        ->Fill(static_cast<BattleTeam>(_battleMngr.LocalPlayer()->Team()), winnerTeam, *_battleMngr.GameScore(),
               static_cast<float>(LeftSecToCurrentStateFinishing()));
  }
}

void RoundsUISequence::ShowSwapTeamPopup(PopupType type) {
  ClearScreen();
  const auto popup = ShowComposedPopup<Popups::TeamChangePopup>(type);
  popup->Init(_battleMngr);
  popup->Fill();
}

void RoundsUISequence::WatchRound() {
  ShowWaitingForEndOfRoundPopup();
  _battleMngr.BattleCameraController()->NextPlayer();
}

void RoundsUISequence::SendSpawnRequest() {
  // CanSpawn holds only in the warm-up or an open round. A request made while the kit is being
  // chosen therefore leaves the popup alone, and OnRoundStarted sends the next one.
  if (CanSpawn()) {
    ClearScreen();
    FadeAndSpawn();
  }
}

// ---- a death

void RoundsUISequence::OnLocalPlayerKilled(const engine::Ref<engine::Object>& killer, KillerType killerType) {
  // A death dealt by the game mode itself doesn't start the timers, so no killer's card and no
  // popup after it come from them. The camera gets the killer either way.
  if (killerType != KillerType::GameMode) {
    _timersManager.OnLocalPlayerHasBeenKilled();
  }
  _battleMngr.BattleCameraController()->BombKillCamProcess(killer);
}

void RoundsUISequence::OnTimersStateChanged() {
  if (_timersManager.CurrentState() == RoundTimersManager::State::KillerInfoPopup) {
    ShowKillerInfoPopup();
  } else if (_timersManager.CurrentState() != RoundTimersManager::State::RespawnPopupAfterDeath) {
    return;
  } else if (!IsWarmup()) {
    // In a round nobody comes back before its end, so the dead get the waiting popup instead of
    // the respawn one.
    ShowWaitingForEndOfRoundPopup();
  } else if (!PopupManager::Instance()->GetCurrentPopup(PopupPriority::Low).As<Popups::RespawnPopup>()) {
    HideHUD();
    ShowRespawnPopup(RespawnState::DeathWithoutAbilityToRespawn);
  }
}

void RoundsUISequence::ShowWaitingForEndOfRoundPopup() {
  HideHUD();
  Unfade();
  const auto popup = ShowComposedPopup<Popups::WaitingForEndOfRoundPopup>(PopupType::WaitingForEndOfRoundPopup);
  popup->Init(_battleMngr);
  popup->Fill();
}

// Without the popup he has no other way into the battle.
void RoundsUISequence::ShowRespawnPopup(RespawnState state) {
  try {
    Unfade();
    BaseUISequence::ShowRespawnPopup(state);
  } catch (const engine::Error& error) {
    const auto popups = PopupManager::Instance();
    const auto popup = popups->GetCurrentPopup(PopupPriority::Low);
    // The report is put together before the popup is destroyed, because it names the current one;
    // with none open that field is empty text.
    ExceptionAnalytic::Instance().AddException("[{0}.SRP] {1}. rp={2}, sc={3}, uID={4}, PM.IsInited={5}, PM.Count={6}",
                                               ReportTag(), error.TypeName(), popup ? popup->ToText() : "",
                                               engine::Scenes::Active().Name(), LocalUser::UserID(), popups->IsInited(),
                                               popups->PopupsCount());
    DestroyCurrentComposedPopupIfExist();
    // In the warm-up this spawns him at once. During the choice of the kit it does nothing, and he
    // comes in with the round's start.
    SendSpawnRequest();
  }
}

}  // namespace GameUI::Battle::UISequences

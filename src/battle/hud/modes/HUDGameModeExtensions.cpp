/*
 * Feeds mode events to the HUD for two modes. For control points, Init subscribes, then replays
 * the points that already exist, and the handlers pass state, side and visibility to the pointer
 * controller. For the gun game, score updates and stage changes drive two banners, and each
 * handler hides the other's banner before showing its own.
 */
#include "battle/hud/modes/HUDGameModeExtensions.h"

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/core/BattleManager.h"
#include "battle/core/modes/ControlPointGameMode.h"
#include "battle/core/modes/GunGameMode.h"
#include "battle/core/score/GameScore.h"
#include "battle/hud/markers/HUDControlPointPointerController.h"
#include "battle/hud/modes/HUDGunGamePanels.h"
#include "engine/render/Camera.h"

namespace GameUI::Battle::HUD {

using engine::Ref;

namespace {

constexpr float POINTER_DELAY = 0.5f;

}  // namespace

void HUDControlPointModeExtension::Init(BattleManager& battleMngr, const Ref<engine::UIRoot>& uiRoot,
                                        const Ref<HUDControlPointPointerController>& pointersCtrl) {
  _localPlayer = battleMngr.LocalPlayer();
  _pointersCtrl = pointersCtrl;
  _pointersCtrl->Init(uiRoot, _localPlayer->Camera());
  // Any other mode gives null here, and nothing is subscribed; the pointer controller has been
  // initialised by then all the same.
  auto* mode = dynamic_cast<ControlPointGameMode*>(battleMngr.GameMode().get());
  if (mode == nullptr) {
    return;
  }
  mode->OnNewPointHasBeenSpawnedEvent.Add(this, &HUDControlPointModeExtension::OnNewPoint);
  mode->OnPointStateChangedEvent.Add(this, &HUDControlPointModeExtension::OnPointStateChanged);
  battleMngr.OnPlayerKilled.Add(this, &HUDControlPointModeExtension::OnPlayerKilled);
  battleMngr.OnSpawnPlayer.Add(this, &HUDControlPointModeExtension::OnSpawnPlayer);
  // Points spawned before the subscription raise no event for this object, so they are passed to
  // the handler by hand. The handler counts from one: index 0 goes in as 1 and is turned back into
  // 0 there.
  for (int index = 0; index < mode->PointsCount(); ++index) {
    if (const PointRef point = mode->GetPoint(index)) {
      OnNewPoint(point, index + 1);
    }
  }
}

void HUDControlPointModeExtension::OnNewPoint(const PointRef& point, int number) {
  const int index = number - 1;
  _pointersCtrl->AddPointer(index, point->Owner(), POINTER_DELAY);
  // A point can appear while the local player is dead, so visibility follows his state and isn't
  // simply switched on.
  _pointersCtrl->SetActivePointers(!_localPlayer->IsDead());
  // Progress is divided by 100 here, so 45 becomes 0.45; OnPointStateChanged passes its value on
  // unscaled and expects the fraction.
  OnPointStateChanged(point, index, point->State(), point->GetTeam(), point->Progress() / 100.0f);
}

void HUDControlPointModeExtension::OnPointStateChanged(const PointRef& /*point*/, int index, ControlPointState state,
                                                       int team, float progress) {
  _pointersCtrl->UpdatePointerView(index, state, team == _localPlayer->Team(), progress);
}

void HUDControlPointModeExtension::OnSpawnPlayer(const BattlePlayerRef& player, bool success) {
  if (success && player && player->IsLocalPlayer()) {
    _pointersCtrl->SetActivePointers(true);
  }
}

void HUDControlPointModeExtension::OnPlayerKilled(const BattlePlayerRef& /*killer*/, const BattlePlayerRef& victim,
                                                  KillerType /*killerType*/, std::optional<std::uint8_t> /*source*/) {
  if (victim->IsLocalPlayer()) {
    _pointersCtrl->SetActivePointers(false);
  }
}

void HUDGunGameModeExtension::Init(BaseGameMode& gameMode, std::shared_ptr<GameScore> gameScore,
                                   const Ref<HUDGunGameMsgPanel>& gunGameMsg,
                                   const Ref<HUDGunGameInfoPanel>& gunGameInfoPanel,
                                   const Ref<HUDGunGameBecomeLeaderPanel>& gunGameBecomeLeaderMsg) {
  _gameScore = std::move(gameScore);
  _gunGameMsg = gunGameMsg;
  _gunGameBecomeLeaderMsg = gunGameBecomeLeaderMsg;
  gunGameInfoPanel->Owner().SetActive(true);
  if (auto* mode = dynamic_cast<GunGameMode*>(&gameMode)) {
    mode->OnPlayerWpnDataChanged.Add(this, &HUDGunGameModeExtension::OnStageChanged);
    _gameScore->OnPlayerGameScoreUpdatedEvent.Add(this, &HUDGunGameModeExtension::OnScoreUpdated);
    // Notes who leads at the start, so that only a later change is announced. The list of teams
    // must not be empty, and only the first team is searched.
    _bestPlayer = _gameScore->Teams().front()->GetBestPlayer();
  }
}

void HUDGunGameModeExtension::OnScoreUpdated(const std::shared_ptr<ScorePlayer>& /*player*/) {
  const std::shared_ptr<ScorePlayer> best = _gameScore->Teams().front()->GetBestPlayer();
  // Stores the new leader and compares the old one with him in a single step. If A led and still
  // leads, nothing happens; once B overtakes, the banner shows for that update and not for the
  // next one.
  if (std::exchange(_bestPlayer, best) != best) {
    _gunGameMsg->Hide();
    _gunGameBecomeLeaderMsg->Show(best);
  }
}

void HUDGunGameModeExtension::OnStageChanged(int currentStageIndex, int /*totalLevels*/) {
  _gunGameBecomeLeaderMsg->Hide();
  _gunGameMsg->Show(currentStageIndex);
}

}  // namespace GameUI::Battle::HUD

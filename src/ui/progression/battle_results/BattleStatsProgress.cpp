/*
 * Shows progress by starting a clip on the ClipPlayer found among its descendants and freezing it
 * at the given time.
 */
#include "ui/progression/battle_results/BattleStatsProgress.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/core/Log.h"

namespace GameUI {

REGISTER(BattleStatsProgress)

void BattleStatsProgress::OnStarted() {
  _progressAnimator = GetInDescendants<engine::ClipPlayer>();
  if (!_progressAnimator) {
    engine::Log::Error("[BattleStatsProgress] progressAnimator is null");
  }
}

void BattleStatsProgress::SetProgress(float time) {
  constexpr const char* CLIP = "BattleStatsProgress";
  if (_progressAnimator && _progressAnimator->Play(CLIP)) {
    // The state is touched only after Play has succeeded. Speed 0 stops the clip from running on
    // from the time set next.
    _progressAnimator->State(CLIP)->Speed = 0;
    _progressAnimator->State(CLIP)->Time = time;
  }
}

}  // namespace GameUI

#pragma once

#include "engine/core/Component.h"

namespace engine {
class ClipPlayer;
}

namespace GameUI {

// A progress bar that is a clip, held at a time. The game itself doesn't use it.
class BattleStatsProgress : public engine::Component {
 public:
  void SetProgress(float time);

 protected:
  void OnStarted() override;

 private:
  engine::Ref<engine::ClipPlayer> _progressAnimator;

  COMPONENT(BattleStatsProgress, engine::Component)
  FIELDS()
};

}  // namespace GameUI

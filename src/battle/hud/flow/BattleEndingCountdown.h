#pragma once

#include <memory>
#include <optional>

#include "battle/hud/BaseHUDObject.h"

namespace GameUI::Battle::HUD {

// Counts the last seconds of a battle, once. Modes with rounds have clocks of their own.
class BattleEndingCountdown : public BaseHUDObject {
 public:
  void Init(std::shared_ptr<BaseGameMode> gameModeCtrl, std::shared_ptr<RoomSettingsResponse> roomSettings);
  void Show(float durationSec);
  void ResetView();
  void StartAnimation(const std::string& text);

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnPhysicsStep() override;

 private:
  engine::Routine CountDown();
  void StopTicking();

  engine::Ref<engine::Label> _label;
  engine::Ref<engine::AlphaTween> _alpha;
  engine::Ref<engine::ScaleTween> _scale;

  std::shared_ptr<BaseGameMode> _gameMode;
  std::shared_ptr<RoomSettingsResponse> _roomSettings;
  bool _isWatchingClock = false;
  std::optional<float> _zeroTime;  // in the game's time, while it counts

  COMPONENT(BattleEndingCountdown, BaseHUDObject)
  FIELDS(_label, _alpha, _scale)
};

}  // namespace GameUI::Battle::HUD

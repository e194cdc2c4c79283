/*
 * Declares a window with a toggle group for each of four room options; a handler for each group
 * turns the new index into a value of the shared settings.
 */
#pragma once

#include <memory>

#include "ui/framework/windows/WindowBase.h"

class MyRoomSettings;

namespace GameUI {
namespace Additional {
class ComplexUIToggle;
}

namespace BattleModes::Dev {

// What else an administrator may say of the room that he asks for.
class BattleSettingsWindow : public WindowBase {
 public:
  // Edits them in place.
  void Init(const std::shared_ptr<MyRoomSettings>& roomSettings);

 protected:
  void OnStarted() override;

 private:
  void Fill();
  void OnMaxPlayerCountStateToggled(int newIndex, int prevIndex);
  void OnRoundTimeStateToggled(int newIndex, int prevIndex);
  void OnHiddenRoomStateToogled(int newIndex, int prevIndex);
  void OnWorldTypeStateToogled(int newIndex, int prevIndex);

  engine::Ref<Additional::ComplexUIToggle> _maxPlayersCountToggle;
  engine::Ref<Additional::ComplexUIToggle> _roundTimeToggle;
  engine::Ref<Additional::ComplexUIToggle> _hiddenRoomToggle;
  engine::Ref<Additional::ComplexUIToggle> _worldTypeToggle;

  // Empty until Init. It is the object of the tab that opened the window, not a copy, so the tab's
  // next request for a room carries what was chosen here.
  std::shared_ptr<MyRoomSettings> _roomSettingsForUI;

  COMPONENT(BattleSettingsWindow, WindowBase)
  FIELDS(_maxPlayersCountToggle, _roundTimeToggle, _hiddenRoomToggle, _worldTypeToggle)
};

}  // namespace BattleModes::Dev
}  // namespace GameUI

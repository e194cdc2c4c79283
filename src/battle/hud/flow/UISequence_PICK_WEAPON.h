/*
 * Binds the pick-weapon mode's events to the round handling it inherits.
 */
#pragma once

#include "battle/hud/flow/RoundsUISequence.h"

class PickWeaponMode;

namespace GameUI::Battle::UISequences {

// The rounds of the pick-weapon mode.
class UISequence_PICK_WEAPON : public RoundsUISequence {
 public:
  using RoundsUISequence::RoundsUISequence;

 protected:
  void ProcessPlayState() override;
  void ForgetGameMode() override;
  bool IsWarmup() const override;
  bool IsRoundOpen() const override;
  int LeftSecToCurrentStateFinishing() const override;
  const char* ReportTag() const override { return "UISPW"; }

 private:
  void OnTeamSwapping() { ShowSwapTeamPopup(PopupType::PickWeaponModeTeamSwappingPopup); }

  // Set only between ProcessPlayState and ForgetGameMode; outside that span IsWarmup and
  // IsRoundOpen say no and the time left is 0.
  std::shared_ptr<PickWeaponMode> _pickWpnMode;
};

}  // namespace GameUI::Battle::UISequences

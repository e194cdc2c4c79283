/*
 * Feeds the phases of the pick-weapon mode into the round handling of the base class.
 * ProcessPlayState takes hold of the mode object, subscribes, and then deals with the phase it
 * finds; ForgetGameMode undoes the subscriptions and empties the pointer.
 */
#include "battle/hud/flow/UISequence_PICK_WEAPON.h"

#include "battle/core/BattleManager.h"
#include "battle/core/modes/PickWeaponMode.h"

namespace GameUI::Battle::UISequences {

using ModeState = PickWeaponMode::ModeState;

void UISequence_PICK_WEAPON::ProcessPlayState() {
  // Without this a repeated call would add the same handlers again.
  ForgetGameMode();
  _pickWpnMode = std::dynamic_pointer_cast<PickWeaponMode>(_battleMngr.GameMode());
  if (!_pickWpnMode) {
    throw engine::BadCast("The battle isn't one of the pick-weapon mode");
  }
  // The phase methods of the base class serve as handlers directly. Just the team swap goes
  // through a method of this class, which adds the popup type.
  _pickWpnMode->OnWarmupStartedEvent.Add(this, &UISequence_PICK_WEAPON::OnPreparationStarted);
  _pickWpnMode->OnEquipmentChoosingStartedEvent.Add(this, &UISequence_PICK_WEAPON::OnPreparationStarted);
  _pickWpnMode->OnRoundStartedEvent.Add(this, &UISequence_PICK_WEAPON::OnRoundStarted);
  _pickWpnMode->OnEndRoundStartedEvent.Add(this, &UISequence_PICK_WEAPON::OnRoundEnded);
  _pickWpnMode->OnTeamSwappinStartedEvent.Add(this, &UISequence_PICK_WEAPON::OnTeamSwapping);
  // For who joins late: the warm-up and the choice of the kit open the respawn popup, None shows
  // nothing, and in the other states, an open round included, he watches.
  if (IsWarmup() || _pickWpnMode->CurrentState() == ModeState::EquipmentChoosing) {
    OnPreparationStarted();
  } else if (_pickWpnMode->CurrentState() != ModeState::None) {
    WatchRound();
  }
}

void UISequence_PICK_WEAPON::ForgetGameMode() {
  // The local pointer keeps the mode alive while the handlers are removed, and the emptied member
  // makes another call harmless.
  if (const std::shared_ptr<PickWeaponMode> mode = std::exchange(_pickWpnMode, nullptr)) {
    mode->OnWarmupStartedEvent.Remove(this, &UISequence_PICK_WEAPON::OnPreparationStarted);
    mode->OnEquipmentChoosingStartedEvent.Remove(this, &UISequence_PICK_WEAPON::OnPreparationStarted);
    mode->OnRoundStartedEvent.Remove(this, &UISequence_PICK_WEAPON::OnRoundStarted);
    mode->OnEndRoundStartedEvent.Remove(this, &UISequence_PICK_WEAPON::OnRoundEnded);
    mode->OnTeamSwappinStartedEvent.Remove(this, &UISequence_PICK_WEAPON::OnTeamSwapping);
  }
}

bool UISequence_PICK_WEAPON::IsWarmup() const {
  return _pickWpnMode && _pickWpnMode->CurrentState() == ModeState::Warmup;
}

bool UISequence_PICK_WEAPON::IsRoundOpen() const {
  return _pickWpnMode && _pickWpnMode->CurrentState() == ModeState::Round;
}

int UISequence_PICK_WEAPON::LeftSecToCurrentStateFinishing() const {
  return _pickWpnMode ? _pickWpnMode->LeftSecToCurrentStateFinishing() : 0;
}

}  // namespace GameUI::Battle::UISequences

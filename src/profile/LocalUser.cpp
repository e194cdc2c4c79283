#include "profile/LocalUser.h"

#include "profile/MedalSlot.h"
#include "profile/UserKitsController.h"

void LocalUser::SetLevel(std::int16_t level) {
  _level = level;
  OnLevelChangedEvent();
}

std::shared_ptr<UserKit> LocalUser::SelectedKit() {
  return _kitsCtrl == nullptr ? nullptr : _kitsCtrl->SelectedKit();
}
::MedalSlot& LocalUser::MedalSlot() {
  static ::MedalSlot medals;
  return medals;
}

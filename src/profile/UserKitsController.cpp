#include "profile/UserKitsController.h"

#include "engine/core/Log.h"
#include "foundation/ExceptionAnalytic.h"

UserKitsController::KitRef UserKitsController::operator[](int slot) const {
  const auto found = _kits.find(slot);
  if (found == _kits.end()) {
    engine::Log::Error(Format("[UserKitsController.this_get] Unknown kit slot={0}.", slot));
    return nullptr;
  }
  return found->second;
}

void UserKitsController::SelectKit(int slot) {
  if (!_kits.contains(slot)) {
    ExceptionAnalytic::Instance().AddException("[UserKitsController.SelectKit(...)] Unknown kit slot={0}.", slot);
    slot = DEFAULT_KIT_SLOT_ID;
  }
  _selected = slot;
  OnSelectedUserKitChangedEvent();
}

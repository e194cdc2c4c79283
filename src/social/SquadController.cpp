#include "social/SquadController.h"

bool SquadController::LeaveCurrentSquad(std::function<void(bool)>) {
  // There is none to leave.
  return false;
}

#pragma once

#include <functional>
#include <memory>

#include "foundation/Singleton.h"

class Squad;

// The squad that the player is in.
class SquadController : public Singleton<SquadController> {
 public:
  // None without a squad.
  const std::shared_ptr<Squad>& CurrentSquad() const { return _currentSquad; }
  // False, and no answer for the handler, without a squad.
  bool LeaveCurrentSquad(std::function<void(bool)> onDoneHandler);

 private:
  std::shared_ptr<Squad> _currentSquad;
};

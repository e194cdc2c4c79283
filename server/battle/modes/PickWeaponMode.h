#pragma once

#include "server/battle/modes/RoundsMode.h"

namespace server {

// Rounds that everybody begins with his blade alone; the weapons lie on the map.
class PickWeaponMode : public RoundsMode {
 public:
  using RoundsMode::RoundsMode;

  bool HasBots() const override { return false; }
  void Prepare(const Fighter& player) override;
  void Greet(const Fighter& player) override;
  void Restrict(Fighter& fighter) const override;

 protected:
  void Announce() override;
  BattleTeam WinnerByTime() const override;

 private:
  std::pair<Event, Parameters> PhaseEvent(const Parameters& weapons) const;
};

}  // namespace server

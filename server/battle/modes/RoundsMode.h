#pragma once

#include <set>

#include "server/battle/modes/Mode.h"

namespace server {

// A battle of rounds with one life each, after a warm-up. A team's points are the rounds that it has won; the sides
// change at half time.
class RoundsMode : public Mode {
 public:
  explicit RoundsMode(Match& match);

  bool MaySpawn(const Fighter& fighter) const override;
  bool MayLaunch() const override { return _phase != Phase::RoundEnd; }
  bool MayHurt() const override { return !IsHalfTime(); }
  void Begin() override;
  void OnSpawn(Fighter& fighter) override;
  bool IsDecided() const override { return _isDecided; }

 protected:
  enum class Phase { Loading, WarmUp, Choosing, Round, RoundEnd, SideChange };

  // Tells everybody that the phase has begun.
  virtual void Announce() = 0;
  // Some times a second during a round: who has won it, if anybody has.
  virtual std::optional<BattleTeam> Judge();
  // When its time is over; None is a draw.
  virtual BattleTeam WinnerByTime() const = 0;

  // The phase lasts as long as a battle rule says, from now on.
  void LastFor(const std::string& rule);
  int TimeLeft() const;
  void EndRound(BattleTeam winner);
  int Living(BattleTeam team) const;
  // All of them have had their life, or the time to begin it.
  bool IsWipedOut(BattleTeam team) const;

  const int _rounds;
  Phase _phase = Phase::Loading;
  int _finishedRounds = 0;
  BattleTeam _winner = BattleTeam::None;  // of the last round
  std::int64_t _phaseBegin = 0;

 private:
  void Enter(Phase phase, const std::string& rule);
  void Step();
  void GoOn();
  // The clients show the result of the half in place of the controls.
  bool IsHalfTime() const { return _phase == Phase::RoundEnd && _finishedRounds == _rounds / 2; }
  void ClearMap();
  void ChangeSides();

  std::int64_t _phaseEnd = 0;
  std::set<int> _spawned;  // in this round
  bool _isDecided = false;
};

}  // namespace server

#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "data/catalogue/ItemTypes.h"
#include "engine/core/Life.h"
#include "engine/math/Vectors.h"
#include "engine/realtime/Values.h"

class BaseItemViewController;
namespace Battle {
class IBattlePlayer;
}

namespace Battle::Killstreaks {

NAMED_ENUM(KillstreakState, None = 0, Launching = 1, Launched = 2, Activating = 3, Activated = 4, Finishing = 5,
           Finished = 6)

class BattleKillstreakBase;
using KillstreakRef = std::shared_ptr<BattleKillstreakBase>;

// The end of a launch, with the place for the unit that it brings, if it brings one. May be empty.
using KillstreakLaunching =
    std::function<void(BattleKillstreakBase& killstreak, bool success, const std::optional<engine::Vec3>& position,
                       const std::optional<engine::Vec3>& rotation)>;

// One killstreak of one player: its price and state. It outlives his deaths and kits. Times are milliseconds of the
// battle server.
class BattleKillstreakBase : public engine::EventTarget {
 public:
  using PlayerRef = engine::Ref<IBattlePlayer>;

  KillStreakType Type() const { return _type; }
  int CooldownMSec() const { return _cooldownMSec; }
  std::int16_t Cost() const { return _cost; }
  // How many of its type a team may run at once.
  std::int16_t Limit() const { return _limit; }
  bool InterruptOnOwnerDeath() const { return _interruptOnOwnerDeath; }
  std::string BattleKillstreakSpriteName() const;
  std::string ModelName() const;
  // The tablet that launches it; may be none.
  const engine::Ref<BaseItemViewController>& KillstreakView() const { return _killstreakView; }
  void SetView(const engine::Ref<BaseItemViewController>& view) { _killstreakView = view; }
  std::string ToText() const;

  KillstreakState CurrentState() const { return _currentState; }
  // 0 at the activation, 1 at the end of the cooldown, more afterwards.
  float CooldownProgress() const;
  bool IsInCooldown() const;
  // Whether its state keeps the owner from firing.
  virtual bool IsOwnerBusy() const;

  bool CanLaunch() const;
  // These two log a wrong state.
  bool CanActivate() const;
  bool CanFinish() const;

  virtual void Launch(KillstreakLaunching onLaunchedHandler) = 0;
  // No activation will follow the launch: the owner gets his weapon back, and can launch again.
  virtual void CancelLaunch() { _currentState = KillstreakState::None; }
  virtual void Activate(std::optional<int> timeOfFinishingMSec) = 0;
  // Once a frame; true while it runs. When it is used up it waits for the server's finish.
  bool Update();
  virtual void Finish() { _currentState = KillstreakState::Finished; }
  virtual void ResetForReusing() { _currentState = KillstreakState::None; }

 protected:
  // Throws for a key that is missing or of another type.
  BattleKillstreakBase(const engine::Parameters& data, const PlayerRef& owner);

  static int CurrentTimeMSec();
  virtual bool IsUsedUp() const = 0;
  void StartCooldown(std::int64_t activationTime) { _timeToFinishCooldown = activationTime + _cooldownMSec; }

  PlayerRef _owner;
  KillstreakState _currentState = KillstreakState::None;

 private:
  bool IsInState(KillstreakState state, const char* operation) const;

  KillStreakType _type = KillStreakType::None;
  int _cooldownMSec = 0;
  std::int16_t _cost = 0;
  std::int16_t _limit = 0;
  bool _interruptOnOwnerDeath = false;
  engine::Ref<BaseItemViewController> _killstreakView;
  std::int64_t _timeToFinishCooldown = 0;
};

}  // namespace Battle::Killstreaks

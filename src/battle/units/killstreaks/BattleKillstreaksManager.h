#pragma once

#include <map>
#include <vector>

#include "battle/core/BattleFwd.h"
#include "battle/units/killstreaks/BattleKillstreakBase.h"
#include "battle/units/killstreaks/KillstreakLimiter.h"
#include "engine/core/Event.h"

class IBattlePlayersList;

namespace Battle::Killstreaks {

// The killstreaks of a battle. The Try forms ask the server for the local player, and say whether the request went out;
// the others apply its answers and events.
class BattleKillstreaksManager : public engine::EventTarget {
 public:
  using PlayerRef = engine::Ref<IBattlePlayer>;
  using RemoteRef = engine::Ref<ThirdLookBattlePlayer>;
  using KillstreakStateChanging = engine::Event<const KillstreakRef&>;
  using ThirdPersonKillstreakStateChanging = engine::Event<const RemoteRef&, const KillstreakRef&>;

  KillstreakStateChanging OnKillstreakHasBeenLaunchedEvent;
  // The launch has failed, or the server has refused the activation. Not raised at a death.
  KillstreakStateChanging OnKillstreakHasBeenCancelledEvent;
  KillstreakStateChanging OnKillstreakHasBeenActivatedEvent;
  KillstreakStateChanging OnKillstreakHasBeenFinishedEvent;
  ThirdPersonKillstreakStateChanging OnKillstreakHasBeenLaunchedForThirdPersonEvent;
  // Also for those that already ran when this client joined.
  ThirdPersonKillstreakStateChanging OnKillstreakHasBeenActivatedForThirdPersonEvent;
  ThirdPersonKillstreakStateChanging OnKillstreakHasBeenFinishedForThirdPersonEvent;

  virtual void InitLocalPlayer(BattleNetworkManager& battleNetMngr, const PlayerRef& localPlayer);
  // Once a frame.
  void Update();

  // ---- the local player
  bool TryLaunch(std::uint8_t slot);
  // When the launch has succeeded, the activation is asked for.
  void Launch(std::uint8_t slot);
  bool TryActivate(std::uint8_t slot, const std::optional<engine::Vec3>& position,
                   const std::optional<engine::Vec3>& rotation);
  void Activate(std::uint8_t slot, std::optional<int> timeOfFinishingMSec);
  bool TryFinish(std::uint8_t slot);
  bool TryFinishByType(KillStreakType type);
  void Finish(KillStreakType type);

  // ---- remote players
  void LaunchForThirdPerson(const RemoteRef& player, std::uint8_t slot);
  void ActivateForThirdPerson(const RemoteRef& player, std::uint8_t slot, std::optional<int> timeOfFinishingMSec);
  void FinishForThirdPerson(const RemoteRef& player, KillStreakType type);
  // What ran when this client joined: by actor number, then by type.
  void SetupPlayersActivatedKillstreaksData(const std::optional<engine::Parameters>& data, IBattlePlayersList& players);
  const std::map<std::uint8_t, std::vector<KillstreakRef>>& GetKillstreaksWereActiveOnGameState() const {
    return _killstreaksWereActiveOnGameState;
  }

  // ---- any player
  // The server refused the activation: what he is launching no longer counts, and he gets his weapon back.
  void CancelLaunches(const PlayerRef& player);
  // What he was launching no longer counts; what runs counts until the server finishes it. Also for an instant death.
  void ProcessPlayersDeath(const PlayerRef& player);
  // Nothing of his counts any more, and a remote player's running killstreaks are announced as finished.
  void ProcessPlayersLeaving(const PlayerRef& player);
  bool IsKillstreakCountLimitReached(const PlayerRef& player, const KillstreakRef& killstreak) const;
  const KillstreakLimiter& Limiter() const { return _limiter; }

 protected:
  // Asks for the activation, and says whether the request went out.
  using ActivationRequest =
      std::function<bool(const std::optional<engine::Vec3>& position, const std::optional<engine::Vec3>& rotation)>;

  // Logs under the name of the operation when it isn't.
  bool IsInited(const char* operation) const;
  // All three keep the count, and give none when the player's controller refuses. A launch that fails, or whose request
  // doesn't go out, is cancelled. Players that other clients run need no request.
  KillstreakRef LaunchFor(const PlayerRef& player, std::uint8_t slot, ActivationRequest requestActivation);
  KillstreakRef ActivateFor(const PlayerRef& player, std::uint8_t slot, std::optional<int> timeOfFinishingMSec);
  KillstreakRef FinishFor(const PlayerRef& player, KillStreakType type);

 private:
  void CancelLaunch(const PlayerRef& player, const KillstreakRef& killstreak);
  void SetupActivatedKillstreaks(const RemoteRef& player, const engine::Parameters& killstreaks);

  BattleNetworkManager* _battleNetMngr = nullptr;
  PlayerRef _localPlayer;
  KillstreakLimiter _limiter;
  std::map<std::uint8_t, std::vector<KillstreakRef>> _killstreaksWereActiveOnGameState;
};

}  // namespace Battle::Killstreaks

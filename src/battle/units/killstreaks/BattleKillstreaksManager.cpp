/*
 * Sends the local player's killstreak requests to the server, and applies launches, activations
 * and finishes to the controllers of local and remote players. The Try methods check and send
 * without changing the killstreak; Launch, Activate and Finish make the change and raise the
 * events. Both sorts of player share LaunchFor, ActivateFor and FinishFor, which keep the limiter
 * in step: up at a launch, down at a cancel, a finish or a death during a launch. InitLocalPlayer
 * must come first, or the local calls log an error and do nothing.
 */
#include "battle/units/killstreaks/BattleKillstreaksManager.h"

#include "battle/avatar/players/ThirdLookBattlePlayer.h"
#include "battle/core/BattleNetworkManager.h"
#include "battle/core/IBattlePlayersList.h"
#include "battle/units/killstreaks/BattleKillstreaksController.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"

using engine::Log;

namespace Battle::Killstreaks {

namespace {

// Throws when the controller is missing, so callers needn't test for it. The player itself must
// not be null.
BattleKillstreaksController& ControllerOf(const engine::Ref<IBattlePlayer>& player) {
  if (!player->BattleKillstreakCtrl()) {
    throw engine::NullReference("The player has no killstreaks controller");
  }
  return *player->BattleKillstreakCtrl();
}

// Accepts a null player, which lets callers pass the result of a cast directly.
bool HasController(const engine::Ref<IBattlePlayer>& player) {
  return player && player->BattleKillstreakCtrl();
}

}  // namespace

void BattleKillstreaksManager::InitLocalPlayer(BattleNetworkManager& battleNetMngr, const PlayerRef& localPlayer) {
  _battleNetMngr = &battleNetMngr;
  _localPlayer = localPlayer;
}

// Tests the network manager alone; InitLocalPlayer sets the player together with it, so one check
// covers both.
bool BattleKillstreaksManager::IsInited(const char* operation) const {
  if (_battleNetMngr == nullptr) {
    Log::Error(Format("[BattleKillstreaksManager.{0}] Isn't inited!", operation));
  }
  return _battleNetMngr != nullptr;
}

void BattleKillstreaksManager::Update() {
  if (!IsInited("Update")) {
    return;
  }
  ControllerOf(_localPlayer).Update();
  // An activation that stays without an answer is refused.
  const auto waits = [](const KillstreakRef& launched) {
    return launched->CurrentState() == KillstreakState::Launched;
  };
  // A killstreak in the Launched state has finished its launch and waits for activation. If the
  // network manager expects no answer any more, none will come, and the launch is cancelled. Those
  // in another state are left to go on.
  if (std::ranges::any_of(ControllerOf(_localPlayer).KillstreaksInLaunching(), waits) &&
      !_battleNetMngr->AwaitsAnswer()) {
    CancelLaunches(_localPlayer);
  }
}

// ---- the local player

bool BattleKillstreaksManager::TryLaunch(std::uint8_t slot) {
  if (!IsInited("TryLaunch")) {
    return false;
  }
  const KillstreakRef killstreak = ControllerOf(_localPlayer).GetKillstreak(slot);
  if (!killstreak) {
    Log::Error(Format("[BattleKillstreaksManager.TryLaunch] User has no killstreak in slot! UserID={0}, Slot={1}",
                      _localPlayer->UserID(), slot));
    return false;
  }
  // Asked before the controller, because the controller knows nothing of the limit.
  if (IsKillstreakCountLimitReached(_localPlayer, killstreak)) {
    Log::Error(Format(
        "[BattleKillstreaksManager.TryLaunch] Killstreak limit has reached! UserID={0}, Killstreak type={1}, Limit={2}",
        _localPlayer->UserID(), killstreak->Type(), killstreak->Limit()));
    return false;
  }
  // The request goes out only if the controller agrees. Neither score nor state changes here; that
  // happens in Launch.
  return ControllerOf(_localPlayer).CanLaunch(slot) && _battleNetMngr->SendLaunchKillstreak(slot);
}

void BattleKillstreaksManager::Launch(std::uint8_t slot) {
  if (!IsInited("Launch")) {
    return;
  }
  // Runs when the killstreak reports a successful launch, and asks the server for the activation
  // with the place it was given. False makes the handler in LaunchFor cancel the launch.
  const auto request = [this, slot](const auto& position, const auto& rotation) {
    return TryActivate(slot, position, rotation);
  };
  // The handler can run before this call returns. A launch that failed in that time has already
  // raised its cancelled event, and must not be announced as launched afterwards.
  const KillstreakRef killstreak = LaunchFor(_localPlayer, slot, request);
  // It may have failed already.
  if (killstreak && killstreak->CurrentState() != KillstreakState::None) {
    OnKillstreakHasBeenLaunchedEvent(killstreak);
  }
}

bool BattleKillstreaksManager::TryActivate(std::uint8_t slot, const std::optional<engine::Vec3>& position,
                                           const std::optional<engine::Vec3>& rotation) {
  if (!IsInited("TryActivate")) {
    return false;
  }
  if (!ControllerOf(_localPlayer).GetKillstreak(slot)) {
    Log::Error(
        Format("[BattleKillstreaksManager.TryActivate] User has no killstreak in slot! UserID={0}, Slot={1}, Type=",
               _localPlayer->UserID(), slot));
    return false;
  }
  // False covers both a refusal by the controller and a request that wasn't sent; the launch
  // handler treats them alike.
  return ControllerOf(_localPlayer).CanActivate(slot) &&
         _battleNetMngr->SendActivateKillstreak(slot, position, rotation);
}

void BattleKillstreaksManager::Activate(std::uint8_t slot, std::optional<int> timeOfFinishingMSec) {
  // The event is raised only when the slot held a killstreak; an empty one has been logged by the
  // controller.
  if (const KillstreakRef killstreak =
          IsInited("Activate") ? ActivateFor(_localPlayer, slot, timeOfFinishingMSec) : nullptr) {
    OnKillstreakHasBeenActivatedEvent(killstreak);
  }
}

bool BattleKillstreaksManager::TryFinish(std::uint8_t slot) {
  // CanFinish is true only for a filled slot, so the killstreak can be read on the next line
  // without another test.
  return IsInited("TryFinish") && ControllerOf(_localPlayer).CanFinish(slot) &&
         _battleNetMngr->SendFinishKillstreak(ControllerOf(_localPlayer).GetKillstreak(slot)->Type());
}

bool BattleKillstreaksManager::TryFinishByType(KillStreakType type) {
  return IsInited("TryFinishByType") && ControllerOf(_localPlayer).CanFinish(type) &&
         _battleNetMngr->SendFinishKillstreak(type);
}

void BattleKillstreaksManager::Finish(KillStreakType type) {
  // A type that isn't active gives null, so a repeated finish raises no second event.
  if (const KillstreakRef killstreak = IsInited("Finish") ? FinishFor(_localPlayer, type) : nullptr) {
    OnKillstreakHasBeenFinishedEvent(killstreak);
  }
}

// ---- remote players

void BattleKillstreaksManager::LaunchForThirdPerson(const RemoteRef& player, std::uint8_t slot) {
  // Passes no request: a remote player's activation is reported to this client and not asked for
  // by it. The initialisation check isn't needed either, as nothing is sent.
  if (const KillstreakRef killstreak = LaunchFor(player, slot, nullptr)) {
    OnKillstreakHasBeenLaunchedForThirdPersonEvent(player, killstreak);
  }
}

void BattleKillstreaksManager::ActivateForThirdPerson(const RemoteRef& player, std::uint8_t slot,
                                                      std::optional<int> timeOfFinishingMSec) {
  if (const KillstreakRef killstreak = ActivateFor(player, slot, timeOfFinishingMSec)) {
    OnKillstreakHasBeenActivatedForThirdPersonEvent(player, killstreak);
  }
}

void BattleKillstreaksManager::FinishForThirdPerson(const RemoteRef& player, KillStreakType type) {
  if (const KillstreakRef killstreak = FinishFor(player, type)) {
    OnKillstreakHasBeenFinishedForThirdPersonEvent(player, killstreak);
  }
}

void BattleKillstreaksManager::SetupPlayersActivatedKillstreaksData(const std::optional<engine::Parameters>& data,
                                                                    IBattlePlayersList& players) {
  if (!data) {
    return;
  }
  Log::Info(Format("[BattleKillstreaksManager.SetActivatedKillstreaksData] data.Count={0}", data->Count()));
  for (const auto& [actorID, value] : *data) {
    // Entries whose player isn't a ThirdLookBattlePlayer are skipped, and so are values that
    // aren't tables; the others are still handled.
    const RemoteRef player = players.GetPlayer(actorID).As<ThirdLookBattlePlayer>();
    if (player && value.Is<engine::Parameters>()) {
      SetupActivatedKillstreaks(player, value.Get<engine::Parameters>());
    }
  }
}

void BattleKillstreaksManager::SetupActivatedKillstreaks(const RemoteRef& player,
                                                         const engine::Parameters& killstreaks) {
  Log::Info(Format("[BattleKillstreaksManager.SetActivatedKillstreaksData] plData.Count={0}", killstreaks.Count()));
  for (const auto& [key, value] : killstreaks) {
    const auto type = static_cast<KillStreakType>(key);
    Log::Info(Format(
        "[BattleKillstreaksManager.SetActivatedKillstreaksData] Try to set activate status for user {0} and ks {1}",
        player->ActorID(), type));
    // A value of another type becomes an empty table. A cached killstreak is then activated
    // without a finishing time, while one that isn't cached has no type to be created from.
    const engine::Parameters table =
        value.Is<engine::Parameters>() ? value.Get<engine::Parameters>() : engine::Parameters();
    if (const KillstreakRef killstreak = ControllerOf(player).SetupActivatedKillstreak(type, table)) {
      // These killstreaks never passed through LaunchFor, so they are counted here. Without this,
      // the decrease in FinishFor would have no increase to match.
      _limiter.Inc(player, killstreak->Type());
      OnKillstreakHasBeenActivatedForThirdPersonEvent(player, killstreak);
      _killstreaksWereActiveOnGameState[player->ActorID()].push_back(killstreak);
    }
  }
}

// ---- any player

KillstreakRef BattleKillstreaksManager::LaunchFor(const PlayerRef& player, std::uint8_t slot,
                                                  ActivationRequest requestActivation) {
  // Nobody tells this client when the launch of a remote player fails.
  CancelLaunches(player);
  const KillstreakRef killstreak = ControllerOf(player).GetKillstreak(slot);
  if (killstreak) {
    // Counted before the launch, because the handler may fail during Launch and CancelLaunch would
    // then lower a count that hadn't been raised.
    _limiter.Inc(player, killstreak->Type());
  }
  if (!requestActivation) {
    return ControllerOf(player).Launch(slot, nullptr);
  }
  // The killstreak may keep the handler, so the handler doesn't keep the killstreak. When the game ends in the middle
  // of a launch, the link is gone first.
  const auto onLaunched = [self = engine::Ref(this), link = engine::Ref(_battleNetMngr), player,
                           launched = std::weak_ptr(killstreak), requestActivation](
                              BattleKillstreakBase&, bool success, const auto& position, const auto& rotation) {
    // Does nothing once the manager, the link or the controller is gone. Otherwise a failed launch
    // is cancelled without a request, and a successful one is cancelled if the request is refused.
    // If the killstreak no longer exists, lock gives null and CancelLaunch returns at once.
    if (self && link && HasController(player) && !(success && requestActivation(position, rotation))) {
      self->CancelLaunch(player, launched.lock());
    }
  };
  return ControllerOf(player).Launch(slot, onLaunched);
}

KillstreakRef BattleKillstreaksManager::ActivateFor(const PlayerRef& player, std::uint8_t slot,
                                                    std::optional<int> timeOfFinishingMSec) {
  BattleKillstreaksController& controller = ControllerOf(player);
  // Must be read before Activate, which takes the killstreak out of the launching list. Read
  // later, it would be false each time and a normal launch would be counted twice.
  const bool isCounted = std::ranges::count(controller.KillstreaksInLaunching(), controller.GetKillstreak(slot)) > 0;
  const KillstreakRef killstreak = controller.Activate(slot, timeOfFinishingMSec);
  if (killstreak && !isCounted) {
    _limiter.Inc(player, killstreak->Type());  // it was launched before this client joined
  }
  return killstreak;
}

KillstreakRef BattleKillstreaksManager::FinishFor(const PlayerRef& player, KillStreakType type) {
  const KillstreakRef killstreak = ControllerOf(player).Finish(type);
  // Lowered only when something was really finished, so a repeated finish can't lower the count
  // twice.
  if (killstreak) {
    _limiter.Dec(player, type);
  }
  return killstreak;
}

void BattleKillstreaksManager::CancelLaunch(const PlayerRef& player, const KillstreakRef& killstreak) {
  // False means that the launch was already cancelled, activated or dropped, and that its count
  // must not be lowered here. It also stops a null killstreak before its type is read.
  if (!ControllerOf(player).CancelLaunch(killstreak)) {
    return;
  }
  _limiter.Dec(player, killstreak->Type());
  if (player == _localPlayer) {
    OnKillstreakHasBeenCancelledEvent(killstreak);
  }
}

void BattleKillstreaksManager::CancelLaunches(const PlayerRef& player) {
  // Walks a copy, since CancelLaunch erases from the controller's own list.
  for (const KillstreakRef& killstreak : std::vector(ControllerOf(player).KillstreaksInLaunching())) {
    CancelLaunch(player, killstreak);
  }
}

void BattleKillstreaksManager::ProcessPlayersDeath(const PlayerRef& player) {
  if (!HasController(player)) {
    return;
  }
  // Has to come before ProcessOwnerDeath, which empties this list. Active killstreaks keep their
  // count until they are finished.
  for (const KillstreakRef& killstreak : ControllerOf(player).KillstreaksInLaunching()) {
    _limiter.Dec(player, killstreak->Type());
  }
  ControllerOf(player).ProcessOwnerDeath();
}

void BattleKillstreaksManager::ProcessPlayersLeaving(const PlayerRef& player) {
  // Settles open launches first. What a remote player still has running is then finished with the
  // usual events, so the limiter and the listeners let go of it.
  ProcessPlayersDeath(player);
  const RemoteRef remote = player.As<ThirdLookBattlePlayer>();
  if (HasController(remote)) {
    // GetActiveKillstreaks gives a copy, so each finish may erase from the active map during this
    // loop.
    for (const KillstreakRef& killstreak : ControllerOf(remote).GetActiveKillstreaks()) {
      FinishForThirdPerson(remote, killstreak->Type());
    }
  }
}

bool BattleKillstreaksManager::IsKillstreakCountLimitReached(const PlayerRef& player,
                                                             const KillstreakRef& killstreak) const {
  if (!killstreak) {
    Log::Info("[IsKillstreakCountLimitReached] Argument is null (BattleKillStreak killStreak)!");
    return false;
  }
  // The count includes launches under way. With a limit of 2, a count of 1 lets another launch
  // through and a count of 2 doesn't.
  return _limiter.GetActiveKillstreaksCount(player, killstreak->Type()) >= killstreak->Limit();
}

}  // namespace Battle::Killstreaks

/*
 * Takes the killstreaks of this client's bots through launch, activation and finish, each in two
 * halves. The Try methods check the bot's own killstreak controller and send a request under the
 * bot's actor ID; their result tells whether it was sent, not whether it was granted. LaunchByBot,
 * ActivateByBot and FinishByBot then carry out the step when the answer comes, and show it as for
 * a remote player. Each of these asks IsInited first, so InitLocalPlayer has to come before them.
 */
#include "battle/bots/BattleKillstreaksManagerAI.h"

#include "battle/avatar/players/ThirdLookBattlePlayer.h"
#include "battle/bots/BattleNetworkManagerAI.h"
#include "battle/units/killstreaks/BattleKillstreaksController.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"

using engine::Log;

namespace Battle::Killstreaks {

void BattleKillstreaksManagerAI::InitLocalPlayer(BattleNetworkManager& battleNetMngr, const PlayerRef& localPlayer) {
  // The cast comes before the base class is set up, so a link of the wrong kind throws with
  // nothing begun.
  _battleNetMngrAI = &*engine::Ref(battleNetMngr).Cast<BattleNetworkManagerAI>();
  BattleKillstreaksManager::InitLocalPlayer(battleNetMngr, localPlayer);
}

bool BattleKillstreaksManagerAI::TryLaunchByBot(const RemoteRef& bot, std::uint8_t slot) {
  if (!IsInited("TryLaunchByBot")) {
    return false;
  }
  const KillstreakRef killstreak = bot->BattleKillstreakCtrl()->GetKillstreak(slot);
  if (!killstreak) {
    Log::Error(Format("[BattleKillstreaksManager.TryLaunchByBot] User has no killstreak in slot! UserID={0}, Slot={1}",
                      bot->UserID(), slot));
    return false;
  }
  // The request is last in the chain: a reached limit or a controller that refuses means that no
  // message goes out.
  return !IsKillstreakCountLimitReached(bot, killstreak) && bot->BattleKillstreakCtrl()->CanLaunch(slot) &&
         _battleNetMngrAI->SendLaunchKillstreak(slot, bot->ActorID());
}

void BattleKillstreaksManagerAI::LaunchByBot(const RemoteRef& bot, std::uint8_t slot) {
  // LaunchFor gets this as its way to ask for the activation. Bot and slot are captured by value,
  // so the request doesn't depend on the arguments of this call.
  const auto request = [this, bot, slot](const auto& position, const auto& rotation) {
    return TryActivateByBot(bot, slot, position, rotation);
  };
  // When LaunchFor gives none, no launch is announced.
  if (const KillstreakRef killstreak = IsInited("LaunchByBot") ? LaunchFor(bot, slot, request) : nullptr) {
    OnKillstreakHasBeenLaunchedForThirdPersonEvent(bot, killstreak);
  }
}

bool BattleKillstreaksManagerAI::TryActivateByBot(const RemoteRef& bot, std::uint8_t slot,
                                                  const std::optional<engine::Vec3>& position,
                                                  const std::optional<engine::Vec3>& rotation) {
  if (!IsInited("TryActivateByBot")) {
    return false;
  }
  if (!bot->BattleKillstreakCtrl()->GetKillstreak(slot)) {
    Log::Error(Format(
        "[BattleKillstreaksManager.TryActivateByBot] User has no killstreak in slot! UserID={0}, Slot={1}, Type=",
        bot->UserID(), slot));
    return false;
  }
  return bot->BattleKillstreakCtrl()->CanActivate(slot) &&
         _battleNetMngrAI->SendActivateKillstreak(slot, position, rotation, bot->ActorID());
}

void BattleKillstreaksManagerAI::ActivateByBot(const RemoteRef& bot, std::uint8_t slot,
                                               std::optional<int> timeOfFinishingMSec) {
  if (IsInited("ActivateByBot")) {
    ActivateForThirdPerson(bot, slot, timeOfFinishingMSec);
  }
}

bool BattleKillstreaksManagerAI::TryFinishByBot(const RemoteRef& bot, std::uint8_t slot) {
  // CanFinish has to come before the sending, which reads the type from the killstreak in the slot
  // and so needs one there.
  return IsInited("TryFinishByBot") && bot->BattleKillstreakCtrl()->CanFinish(slot) &&
         _battleNetMngrAI->SendFinishKillstreak(bot->BattleKillstreakCtrl()->GetKillstreak(slot)->Type(),
                                                bot->ActorID());
}

bool BattleKillstreaksManagerAI::TryFinishByTypeByBot(const RemoteRef& bot, KillStreakType type) {
  // The type is sent as it came, so no slot is looked up here.
  return IsInited("TryFinishByTypeByBot") && bot->BattleKillstreakCtrl()->CanFinish(type) &&
         _battleNetMngrAI->SendFinishKillstreak(type, bot->ActorID());
}

void BattleKillstreaksManagerAI::FinishByBot(const RemoteRef& bot, KillStreakType type) {
  if (const KillstreakRef killstreak = IsInited("FinishByBot") ? FinishFor(bot, type) : nullptr) {
    Log::Error(Format("[BattleKillstreaksManager.FinishByBot] UserID={0}, KillstreakType={1}", bot->UserID(), type));
    OnKillstreakHasBeenFinishedForThirdPersonEvent(bot, killstreak);
  }
}

void BattleKillstreaksManagerAI::TakeOverBot(const RemoteRef& bot) {
  CancelLaunches(bot);
  bot->BattleKillstreakCtrl()->ResetKillstreakScores();
}

}  // namespace Battle::Killstreaks

/*
 * Carries the traffic of a room with bots between the battle and the realtime listener. Requests
 * leave through the Send methods, which pass the bot's actor number along and give false when
 * there is no listener. Answers arrive later in the response handlers: one without a bot number
 * goes to the base class, one with it to _battleMngrAI. Booster and switch events name an actor
 * instead, so there IsMyBot decides. CreateBattleManager has to run before an answer or event for
 * a bot arrives, since the handlers work through _battleMngrAI.
 */
#include "battle/bots/BattleNetworkManagerAI.h"

#include "battle/avatar/players/IBattlePlayer.h"
#include "battle/bots/BattleManagerAI.h"
#include "battle/core/BattleServerTimeManager.h"
#include "battle/units/killstreaks/BattleKillstreaksController.h"
#include "battle/weapons/Shot.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "network/realtime/battle/BattleListener.h"
#include "network/realtime/battle/Keys.h"

namespace Wire = Vexil::Network::Nexar::Battle;
using engine::Log;

std::shared_ptr<BattleManager> BattleNetworkManagerAI::CreateBattleManager(
    const std::shared_ptr<RoomSettingsResponse>& room) {
  // The manager keeps a reference to this link, so the link has to live for as long as the manager
  // uses it.
  _battleMngrAI = BattleManager::Create<BattlePlayerAI::BattleManagerAI>(_gameRoot, *this, room, _globalRoutineHost);
  // The base class works through _battleMngr and the bot handlers through _battleMngrAI, so both
  // must point to the same object.
  return _battleMngr = _battleMngrAI;
}

void BattleNetworkManagerAI::Init() {
  // Subscribed before the base initialises, so that a bot passed while that runs is already heard.
  // The listener must exist by now. Clean has to remove the same pair of object and method.
  _battleListener->OnPassBotEvent.Add(this, &BattleNetworkManagerAI::OnPassBotEvent);
  BattleNetworkManager::Init();
}

void BattleNetworkManagerAI::Clean() {
  // Clean may also run when there is no listener. The handler comes off before the base cleans up,
  // while the listener is still known to be there.
  if (_battleListener) {
    _battleListener->OnPassBotEvent.Remove(this, &BattleNetworkManagerAI::OnPassBotEvent);
  }
  BattleNetworkManager::Clean();
}

// ---- what bots ask

bool BattleNetworkManagerAI::SendSpawnRequest(std::int16_t team, std::int16_t kitID, int bot) {
  // The casts send each value as one byte, so team, kit and bot must lie in 0 to 255. True says
  // only what the listener made of the request; the server's answer comes separately.
  return _battleListener &&
         _battleListener->OperationRequest(Wire::OperationCode::Spawn,
                                           {{Wire::ParameterKey::Team, static_cast<std::uint8_t>(team)},
                                            {Wire::ParameterKey::KitId, static_cast<std::uint8_t>(kitID)},
                                            {Wire::ParameterKey::ActorNr, static_cast<std::uint8_t>(bot)}});
}

bool BattleNetworkManagerAI::SendAnimationState(std::uint8_t state, std::uint8_t bot) {
  // The time stamp is taken here, at the moment of sending, so the caller has none to give.
  return _battleListener && _battleListener->SendAnimationState(state, BattleServerTimeManager::ServerTimestamp(), bot);
}

bool BattleNetworkManagerAI::SendShot(const Shot& shot, std::uint8_t bot) {
  engine::Parameters data = shot.ToDictionary();
  // The listener's SendShot takes only the table, so the bot's number has to travel inside it. It
  // is written into the copy that ToDictionary gives; the shot itself stays as it was.
  data[TarskTransformKeys::BotActorID] = bot;
  return _battleListener && _battleListener->SendShot(data);
}

bool BattleNetworkManagerAI::SendSpecialShot(WeaponType weaponType, const OptionalVec3& shotOrigin,
                                             const OptionalVec3& rotation, const OptionalVec3& normal,
                                             const std::optional<Trajectory>& trajectory, std::uint8_t bot) {
  return _battleListener && _battleListener->SendSpecialShot(weaponType, shotOrigin, rotation, normal, trajectory, bot);
}

bool BattleNetworkManagerAI::SendSwitchWeapon(std::uint8_t wpnSlotIndexToSelect, int whenSwitchingWasStarted,
                                              std::uint8_t bot) {
  // Unlike for an animation state, the start time comes from the caller. It is the time when the
  // bot began to switch, which may lie before the moment of sending. Reloading and dropping do the
  // same.
  return _battleListener && _battleListener->SendSwitchWeapon(wpnSlotIndexToSelect, whenSwitchingWasStarted, bot);
}

bool BattleNetworkManagerAI::SendReloadWeapon(int wpnID, int whenReloadingWasStarted, std::uint8_t bot) {
  return _battleListener && _battleListener->SendReloadWeapon(wpnID, whenReloadingWasStarted, bot);
}

bool BattleNetworkManagerAI::SendDropWeapon(std::uint8_t slotIndex, const DirectionData& direction,
                                            int whenDropWasStarted, std::uint8_t bot) {
  return _battleListener && _battleListener->SendDropWeapon(slotIndex, direction, whenDropWasStarted, bot);
}

bool BattleNetworkManagerAI::SendPickDroppedWeapon(std::uint8_t dropID, std::uint8_t bot) {
  return _battleListener && _battleListener->SendPickDroppedWeapon(dropID, bot);
}

bool BattleNetworkManagerAI::SendActivateBooster(std::int16_t boosterID, std::uint8_t bot) {
  return _battleListener && _battleListener->SendActivateBooster(boosterID, bot);
}

bool BattleNetworkManagerAI::SendLaunchGrenadeBattleUnit(std::uint8_t grenadeSlotIndex, std::uint8_t bot) {
  return _battleListener && _battleListener->SendLaunchGrenadeBattleUnit(grenadeSlotIndex, bot);
}

bool BattleNetworkManagerAI::SendThrowGrenadeBattleUnit(std::int16_t grenadeID, std::uint8_t grenadeSlotIndex,
                                                        const BattleGrenadeUnitThrowingDataBase& data,
                                                        std::optional<std::uint8_t> bot) {
  // Of the senders for bots only this one takes an optional number. An empty one is handed to the
  // listener as it is, so one call can serve a throw that names no bot.
  return _battleListener && _battleListener->SendThrowGrenadeBattleUnit(grenadeID, grenadeSlotIndex, data, bot);
}

bool BattleNetworkManagerAI::SendLaunchKillstreak(std::uint8_t ksIndex, std::uint8_t bot) {
  return _battleListener && _battleListener->SendLaunchKillstreak(ksIndex, bot);
}

bool BattleNetworkManagerAI::SendActivateKillstreak(std::uint8_t ksIndex, const OptionalVec3& position,
                                                    const OptionalVec3& rotation, std::uint8_t bot) {
  return _battleListener && _battleListener->SendActivateKillstreak(ksIndex, position, rotation, bot);
}

bool BattleNetworkManagerAI::SendFinishKillstreak(KillStreakType ksType, std::uint8_t bot) {
  return _battleListener && _battleListener->SendFinishKillstreak(ksType, bot);
}

bool BattleNetworkManagerAI::SendBattleUnitShot(std::uint8_t battleUnitID, const BattleUnitShotData& shotData,
                                                std::uint8_t bot) {
  return _battleListener && _battleListener->SendBattleUnitShot(battleUnitID, shotData, bot);
}

bool BattleNetworkManagerAI::SendBattleUnitBlow(std::uint8_t battleUnitID, const engine::Vec3& blowPoint,
                                                const std::vector<BattleUnitShotTarget>& blowTargets,
                                                std::uint8_t bot) {
  return _battleListener && _battleListener->SendBattleUnitBlow(battleUnitID, blowPoint, blowTargets, bot);
}

bool BattleNetworkManagerAI::SendBattleUnitSelfDestroying(std::uint8_t battleUnitID, std::uint8_t bot) {
  return _battleListener && _battleListener->SendBattleUnitSelfDestroying(battleUnitID, bot);
}

// ---- answers: one that names no bot is the local player's

void BattleNetworkManagerAI::OnLaunchGrenadeBattleUnitResponse(const LaunchGrenadeBattleUnitResponse& response) {
  if (!response.BotActorNr) {
    return BattleNetworkManager::OnLaunchGrenadeBattleUnitResponse(response);
  }
  // A refusal is passed on too, with its flag: the manager has to hear of both outcomes for the
  // slot. The throw below is handled likewise.
  _battleMngrAI->LaunchGrenadeBattleUnit(response.IsSuccessful, response.GrenadeSlotIndex, *response.BotActorNr);
}

void BattleNetworkManagerAI::OnThrowGrenadeBattleUnitResponse(const ThrowGrenadeBattleUnitResponse& response) {
  if (!response.BotActorNr) {
    return BattleNetworkManager::OnThrowGrenadeBattleUnitResponse(response);
  }
  // The used count comes from the server's answer and isn't worked out here.
  _battleMngrAI->ThrowGrenadeBattleUnit(response.IsSuccessful, response.GrenadeSlotIndex, response.GrenadeUsedCount,
                                        *response.BotActorNr);
}

void BattleNetworkManagerAI::OnLaunchKillstreakResponse(const LaunchKillstreakResponse& response) {
  if (!response.BotActorID) {
    BattleNetworkManager::OnLaunchKillstreakResponse(response);
  } else if (response.IsSuccessful) {
    // Only a granted launch reaches the manager. A refused one changes nothing of the bot here and
    // is just logged.
    _battleMngrAI->LaunchKillstreak(response.KillstreakSlotIndex, *response.BotActorID);
  } else if (const BattlePlayerRef bot = _battleMngr->GetPlayer(*response.BotActorID)) {
    // The bot is looked up only to put its killstreak controller into the message. If the battle
    // no longer knows the actor, GetPlayer gives null and nothing is logged.
    Log::Error(
        Format("[OnLaunchKillstreakResponse] Invalid response for bot ResponseReturnCode={0}, DebugMessage={1}."
               "\nBattleKillstreakCtrl={2}",
               response.ResponseReturnCode, response.DebugMessage, bot->BattleKillstreakCtrl()));
  }
}

void BattleNetworkManagerAI::OnActivateKillstreakResponse(const ActivateKillstreakResponse& response) {
  if (!response.BotActorID) {
    BattleNetworkManager::OnActivateKillstreakResponse(response);
  } else if (response.IsSuccessful) {
    _battleMngrAI->ActivateKillstreak(response.KillstreakSlotIndex, response.TimeOfFinishing, response.Rewards,
                                      *response.BotActorID);
  } else {
    // A refused activation has to undo the launch that came before it. The call names only the bot
    // and no slot, so it isn't limited to the killstreak that was refused.
    _battleMngrAI->CancelKillstreakLaunches(*response.BotActorID);
  }
}

void BattleNetworkManagerAI::OnFinishKillstreakResponse(const FinishKillstreakResponse& response) {
  if (!response.BotActorID) {
    BattleNetworkManager::OnFinishKillstreakResponse(response);
  } else if (response.IsSuccessful) {
    // A refusal for a bot ends here, and the manager isn't told of it.
    _battleMngrAI->FinishKillstreak(response.KillstreakType, *response.BotActorID);
  }
}

void BattleNetworkManagerAI::OnActivateBoosterResponse(const ActivateBoosterResponse& response) {
  if (!response.BotActorNr) {
    BattleNetworkManager::OnActivateBoosterResponse(response);
  } else if (response.IsSuccessful) {
    // This is where a booster of an own bot takes effect; OnActivateBoosterEvent skips the same
    // actor.
    _battleMngrAI->ActivateBooster(response.BoosterId, *response.BotActorNr);
  }
}

void BattleNetworkManagerAI::OnSwitchWeaponResponse(const SwitchWeaponResponse& response) {
  if (!response.BotActorID) {
    BattleNetworkManager::OnSwitchWeaponResponse(response);
  } else if (!response.IsSuccessful) {
    return;  // it names no slot to go back to
  } else if (response.WhenSwitchingWillFinish) {
    // A finish time means that the switch takes a while. The answer then only stops the reload it
    // interrupted; the slot and the finish time reach the bot through OnSwitchWeaponEvent.
    _battleMngrAI->InterruptReloading(response.InterruptedReloadingWpnData, *response.BotActorID);
  } else {
    // Without a finish time there is nothing to wait for, so the slot is changed at once, together
    // with the interrupted reload.
    _battleMngrAI->HardSwitchWeapon(response.WpnSlotIndexToSelect, response.InterruptedReloadingWpnData,
                                    *response.BotActorID);
  }
}

void BattleNetworkManagerAI::OnReloadWeaponResponse(const ReloadWeaponResponse& response) {
  if (!response.BotActorID) {
    return BattleNetworkManager::OnReloadWeaponResponse(response);
  }
  // Success and refusal both go on, with the server's ammo counts, so that the manager can settle
  // the reload either way.
  _battleMngrAI->ReloadWeapon(response.IsSuccessful, response.WeaponID, response.TimeWhenReloadingWillBeFinished,
                              response.LoadedAmmo, response.ReservedAmmo, *response.BotActorID);
}

void BattleNetworkManagerAI::OnPickDroppedWeaponResponse(const PickDroppedWeaponResponse& response) {
  // This test stands before the one for the bot, so a refused pick is dropped for the local player
  // as well and the base class never sees it.
  if (!response.IsSuccessful) {
    return;
  }
  if (!response.BotActorID) {
    return BattleNetworkManager::OnPickDroppedWeaponResponse(response);
  }
  _battleMngrAI->PickDroppedWeapon(response.DropID, response.PickedWeaponData, response.LoadedAmmo,
                                   response.ReservedAmmo, *response.BotActorID);
}

// ---- events

// That of an own bot has come with the answer.
void BattleNetworkManagerAI::OnActivateBoosterEvent(const ActivateBoosterEvent& event) {
  // Handling it again would activate the booster a second time. Bots that other clients run aren't
  // own bots and take the base path like any remote player.
  if (!_battleMngrAI->IsMyBot(event.ActorNr)) {
    BattleNetworkManager::OnActivateBoosterEvent(event);
  }
}

void BattleNetworkManagerAI::OnSwitchWeaponEvent(const SwitchWeaponEvent& event) {
  if (!_battleMngrAI->IsMyBot(event.ActorID)) {
    return BattleNetworkManager::OnSwitchWeaponEvent(event);
  }
  // Unlike with a booster, the event is needed for an own bot: it carries the finish time to
  // SwitchWeapon, while the answer has only interrupted the reload.
  _battleMngrAI->SwitchWeapon(event.WpnSlotIndexToSelect, event.WhenSwitchingWillFinish,
                              event.InterruptedReloadingWpnData, event.ActorID);
}

void BattleNetworkManagerAI::OnPassBotEvent(const Wire::Event::PassBotEvent& event) {
  // The manager has no BattleAI until the game's state has come, so before that there is nothing
  // to take the bot over. The event is logged and dropped, not kept for later.
  if (IsPlaying()) {
    _battleMngrAI->PassBot(event.ActorID, event.PassedBotActorID);
  } else {
    Log::Error(Format(
        "[BattleNetworkManagerAI.OnPassBotEvent] Pass bot event has been received before game state info! ev={0}",
        event));
  }
}

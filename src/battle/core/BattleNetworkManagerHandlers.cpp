/*
 * Subscribes to the battle listener's events and turns what they carry into calls on
 * BattleManager, splitting the local player from other actors where the two are handled
 * differently. Init sets up the subscriptions and Clean takes them down again. Listen delivers in
 * any state, while ListenInPlay drops what comes outside Play. What arrives before the battle's
 * state waits in held lists, and OnGameStateRequestEvent replays it in a fixed order: states,
 * players, leavers, weapons. Answers to the player's own requests also end the wait in _askedAt
 * and count down _unansweredSwitches, from which OnSwitchWeaponResponse works out which weapon he
 * ends up holding.
 */
#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/core/BattleManager.h"
#include "battle/core/BattleNetworkManager.h"
#include "battle/core/modes/PickWeaponMode.h"
#include "battle/core/movement/NetworkTransformData.h"
#include "battle/presentation/shakes/WeaponsCameraShakeDataAsset.h"
#include "battle/units/BattleUnitShotData.h"
#include "battle/units/killstreaks/BattleKillstreaksController.h"
#include "battle/weapons/Shot.h"
#include "battle/weapons/controllers/BaseWeaponController.h"
#include "battle/weapons/drops/DroppedWeaponController.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "matchmaking/BattleServerConnectionController.h"
#include "network/realtime/ConnectionManager.h"
#include "network/realtime/battle/BattleListener.h"
#include "network/realtime/battle/Keys.h"

using engine::Log;
namespace Wire = Vexil::Network::Nexar::Battle;
namespace Told = Wire::Event;

namespace {

// Adding and removing must use the same pair of this and this name. Some events get two handlers
// under it, as OnLaunchKnifeEvent does, and Clean then calls Remove for that event twice.
constexpr const char* SUBSCRIPTION = "battle";

// Lets Listen and ListenInPlay take either a method of this class or a lambda. The choice is made
// at compile time, so the branch that doesn't fit the handler is not even instantiated.
template <class Handler, class... Args>
void Call(BattleNetworkManager& manager, const Handler& handler, const Args&... args) {
  // A pointer to a virtual method still dispatches at run time, so a derived class's override is
  // reached although the subscription names the base method.
  if constexpr (std::is_member_function_pointer_v<Handler>) {
    (manager.*handler)(args...);
  } else {
    handler(args...);
  }
}

}  // namespace

template <class... Args, class Handler>
void BattleNetworkManager::Listen(engine::Event<Args...>& event, Handler handler) {
  // The handler is copied into the closure, because the function that subscribes has long returned
  // when the event fires.
  event.Add(this, SUBSCRIPTION, [this, handler](Args... args) {
    // A handler can make the owner leave the battle, and let go of it.
    const std::shared_ptr<BattleNetworkManager> kept = shared_from_this();
    Call(*this, handler, args...);
  });
  // The event is held by reference and lives in the listener, so this closure must run while the
  // listener is still there. Clean keeps to that order.
  _unsubscriptions.push_back([this, &event] { event.Remove(this, SUBSCRIPTION); });
}

// Wraps the handler in a state check and passes the result to Listen, so it is undone by Clean in
// the same way. The state is read when the event fires, not when subscribing; what fails the check
// is dropped, not held.
template <class... Args, class Handler>
void BattleNetworkManager::ListenInPlay(engine::Event<Args...>& event, Handler handler) {
  // An event's argument types may themselves be references or const. They are stripped first, so
  // that the wrapper takes a plain const reference and adds no copy of its own.
  Listen(event, [this, handler](const std::remove_cvref_t<Args>&... args) {
    if (IsPlaying()) {
      Call(*this, handler, args...);
    }
  });
}

// Must run once the object is owned by a shared_ptr, since the handlers call shared_from_this.
// Create sees to that by calling it after make_shared.
void BattleNetworkManager::Init() {
  // Dereferenced without a check, so a manager created without a listener needs an override of
  // Init.
  BattleListener& listener = *_battleListener;
  ListenToState(listener);
  // Subscribed ahead of the weapons and the equipment, which add second handlers to some of the
  // same responses. If handlers are called in the order they were added, the wait is already over
  // when the response is acted on.
  ListenToAnswers(listener);
  ListenToPlayers(listener);
  ListenToShots(listener);
  ListenToWeapons(listener);
  ListenToEquipment(listener);
  ListenToBattleUnits(listener);
  ListenToRounds(listener);
  WeaponsData::WeaponsCameraShakeDataAsset::Init();
  Log::Info("[BATTLE LYFECIRCLE] BattleNetworkManager has been inited and subscribed to BattleListener events");
}

void BattleNetworkManager::Clean() {
  // The list is emptied before the first call, so a second Clean finds nothing left to undo. It
  // can also be called from inside a handler, as OnGameStateRequestEvent does when the state can't
  // be taken in.
  for (const std::function<void()>& unsubscribe : std::exchange(_unsubscriptions, {})) {
    unsubscribe();
  }
  // Comes after the unsubscriptions, which still refer to events inside the listener.
  _battleListener = nullptr;
  Log::Info("[BATTLE LYFECIRCLE] BattleNetworkManager has been cleaned and unsubscribed from BattleListener events");
}

// ---- the state of the battle

void BattleNetworkManager::ListenToState(BattleListener& listener) {
  // The subscriptions made with Listen here have to get through before Play. Their handlers look
  // at the state themselves and hold back what is too early.
  Listen(listener.OnGameStateRequestEvent, &BattleNetworkManager::OnGameStateRequestEvent);
  // A change of state may be the one that begins Play, so those who left during loading are let go
  // right after it.
  Listen(listener.OnGameStateEvent, [this](const GameStateEvent& event) {
    OnChangeGameStateEvent(event);
    LetHeldLeaversGo();
  });
  Listen(listener.OnPlayerDataReadyEvent, &BattleNetworkManager::OnPlayerDataReadyEvent);
  Listen(listener.OnActorLeaveRoomEvent, &BattleNetworkManager::OnActorLeaveRoomEvent);
  Listen(listener.OnDroppedPickedWeaponsStateEvent, &BattleNetworkManager::OnDroppedPickedWeaponsStateEvent);
  // Needs no battle manager and so works in any state. A notification without a type is ignored.
  Listen(listener.OnNotificationEvent, [](const engine::Table& notification) {
    if (const engine::Value* type = notification.Look(TarskParameterKeys::NotificationType)) {
      ConnectionManager::Instance().ProcessBattleNotificationEvent(
          static_cast<Wire::NotificationType>(type->Low<std::uint8_t>()));
    }
  });
  ListenInPlay(listener.OnUpdateScoreEvent, [this](const auto& score) { _battleMngr->UpdateScore(score, false); });
  ListenInPlay(listener.OnResetPlayersScoresEvent, [this](const auto&) { _battleMngr->ResetPlayersScores(); });
  ListenInPlay(listener.OnResetTeamsScoresEvent, [this](const auto&) { _battleMngr->ResetTeamsScores(); });
  ListenInPlay(listener.OnUpdateGameModeEvent,
               [this](const engine::Table& data) { _battleMngr->GameMode()->UpdateGameModeData(data); });
  ListenInPlay(listener.OnDebugEvent, &BattleNetworkManager::OnDebugEvent);
}

// True while there is nothing to apply an event to: either the battle manager hasn't been created
// or its state is still None. Both cases lead to the same holding back.
bool BattleNetworkManager::IsEarly() const {
  return _battleMngr == nullptr || _battleMngr->GameState() == GameStateType::None;
}

// Takes in the battle's full state, then catches up on what was held. The order matters: later
// steps build on what the earlier ones have put in place.
void BattleNetworkManager::OnGameStateRequestEvent(const GameStateRequestEvent& event) {
  Log::Info("[BATTLE LYFECIRCLE] Game state request event has been received.");
  if (!engine::Guarded([&] { _battleMngr->SetGameState(event); })) {
    Clean();  // what follows would meet half a battle
    // Reported only after Clean, so no further event reaches this object while the connection
    // controller deals with the failure. The owner may let go of the manager here, and the pointer
    // kept by Listen holds it until the handler returns.
    ConnectionManager::BattleServerConnectionController().OnOperationErrorEvent(Wire::OperationCode::GameStateRequest,
                                                                                Wire::ReturnCode::UnkownError);
    return;
  }
  // Replayed in order of arrival, so the newest state wins. The member is emptied first because
  // the handler appends to the same list whenever it is still early.
  for (const GameStateEvent& held : std::exchange(_heldGameStates, {})) {
    OnChangeGameStateEvent(held);
  }
  // Players come before leavers. If actor 5 joined and left during loading, he is first entered by
  // InitEnemy and then removed by LeaveEnemy; the other way round he would stay.
  for (const PlayerDataReadyEvent& held : std::exchange(_heldPlayers, {})) {
    OnPlayerDataReadyEvent(held);
  }
  // The held states were replayed through OnChangeGameStateEvent directly, which doesn't release
  // leavers, so it is done here once. Outside Play they go on waiting.
  LetHeldLeaversGo();
  // Applied after the players have been entered, since part of it is about the weapons they have
  // picked up.
  if (const auto held = std::exchange(_heldWeaponsState, {})) {
    OnDroppedPickedWeaponsStateEvent(*held);
  }
  // Comes last, when the held events have been worked through.
  _battleMngr->OnBattleIsReadyToPlay();
}

// Holds an early change, refuses one that is incomplete or unknown, and passes the rest to
// BattleManager. The early test comes first, so a held event is checked only when it is replayed.
void BattleNetworkManager::OnChangeGameStateEvent(const GameStateEvent& event) {
  if (IsEarly()) {
    Log::Info(Format("[BATTLE LYFECIRCLE] Game state event has been received and enqueued. New game state={0}",
                     event.GameState));
    _heldGameStates.push_back(event);
    return;
  }
  // Both fields are optional on the wire and are dereferenced below, so an event lacking either
  // stops here.
  if (!event.GameState || !event.StartTime) {
    Log::Error(Format("[BattleNetworkManager] A game state without its name or its time: {0}", event));
    return;
  }
  const auto state = static_cast<GameStateType>(*event.GameState);
  // Compares by number and so relies on Play being the highest state this client handles.
  if (state > GameStateType::Play) {
    // A newer server's, such as an overtime. Taken for a second Play it would ask the living to spawn.
    Log::Info(Format("[BATTLE LYFECIRCLE] An unknown game state changes nothing: {0}", *event.GameState));
    return;
  }
  // Stays empty when the event brings no scores, which lets ProcessChangeGameState tell "not sent"
  // from scores that were sent. The team scores below work alike.
  std::optional<BattleManager::PlayersScores> playerScores;
  if (event.PlayerScores) {
    playerScores.emplace(event.PlayerScores);
  }
  std::optional<BattleManager::TeamScores> teamScores;
  if (event.TeamScores) {
    teamScores.emplace(event.TeamScores);
  }
  _battleMngr->ProcessChangeGameState(state, *event.StartTime, playerScores, teamScores);
}

void BattleNetworkManager::OnPlayerDataReadyEvent(const PlayerDataReadyEvent& event) {
  Log::Info(Format("[BATTLE LYFECIRCLE] Player data ready event has been received {0}for ActorNr={1}, BotActorNr={2}",
                   IsEarly() ? "and enqueued " : "", event.ActorNr, event.BotActorNr));
  // The event is copied whole into the list, because InitEnemy needs all of it again at the
  // replay.
  if (IsEarly()) {
    _heldPlayers.push_back(event);
  } else {
    _battleMngr->InitEnemy(event.ActorNr, event);
  }
}

// Those of a battle that loads go when it begins; who leaves after its end stays in the results.
void BattleNetworkManager::OnActorLeaveRoomEvent(std::uint8_t actorID) {
  // Goes through the list even in Play, so one path serves both cases. In Play actor 7 is added,
  // taken out and passed to LeaveEnemy within this call; in any other state he waits for the next
  // release.
  _heldLeavers.push_back(actorID);
  LetHeldLeaversGo();
}

// Does nothing outside Play and keeps the list, so it can be called after any step that may have
// changed the state.
void BattleNetworkManager::LetHeldLeaversGo() {
  if (IsPlaying()) {
    // The list is emptied before the first LeaveEnemy, so a nested call can't pass the same
    // entries on again.
    for (const std::uint8_t actorID : std::exchange(_heldLeavers, {})) {
      _battleMngr->LeaveEnemy(actorID);
    }
  }
}

void BattleNetworkManager::OnDroppedPickedWeaponsStateEvent(const DroppedPickedWeaponsStateEvent& event) {
  if (IsEarly()) {
    Log::Info("[BATTLE LYFECIRCLE] Dropped and picked weapons state event has been received and enqueued");
    // Unlike the held states and players, a later one replaces an earlier one: it describes the
    // whole situation, not a change to it.
    _heldWeaponsState = event;
    return;
  }
  Log::Info("[BATTLE LYFECIRCLE] Dropped and picked weapons state event has been received");
  _battleMngr->DroppedWpnCtrl()->InitDroppedWeaponsFromServerData(event.DroppedWeaponsData);
  _battleMngr->ProcessPlayersPickedWeapons(event.PickedWeaponsData);
}

void BattleNetworkManager::OnDebugEvent(const Told::DebugEvent& event) {
  if (event.Type != Wire::DebugOperationType::AddedKillstreakScoresForAll) {
    Log::Error(Format("Unknown debug event: {0}.", event.Type));
    return;
  }
  for (const BattlePlayerRef& player : _battleMngr->Players()) {
    // A player may have no killstreak controller and is then passed over.
    if (player->BattleKillstreakCtrl() != nullptr) {
      player->BattleKillstreakCtrl()->DEBUG_AddKillstreakScore(event);
    }
  }
}

// ---- what his hands wait for: a yes takes them, and a no gives them back

void BattleNetworkManager::ListenToAnswers(BattleListener& listener) {
  // Ends the wait when the answer is the player's own; otherwise _askedAt keeps its value. The
  // lambdas below copy it, as they outlive this function.
  const auto hear = [this](bool isHis) { _askedAt = isHis ? std::nullopt : _askedAt; };
  // A knife launch is confirmed by the event that names its actor, so his own ID in it counts as
  // the answer.
  ListenInPlay(listener.OnLaunchKnifeEvent, [=, this](std::uint8_t actorID) { hear(IsLocalPlayer(actorID)); });
  // A response without a bot's number is the player's own. Success is not looked at, since a
  // refusal ends the wait just as well. What the response does to the battle is left to the second
  // handler of the same event.
  ListenInPlay(listener.OnPickDroppedWeaponResponse, [=](const auto& response) { hear(!response.BotActorID); });
  ListenInPlay(listener.OnActivateBoosterResponse, [=](const auto& response) { hear(!response.BotActorNr); });
  ListenInPlay(listener.OnLaunchGrenadeBattleUnitResponse, [=](const auto& response) { hear(!response.BotActorNr); });
  ListenInPlay(listener.OnThrowGrenadeBattleUnitResponse, [=](const auto& response) { hear(!response.BotActorNr); });
  ListenInPlay(listener.OnLaunchKillstreakResponse, [=](const auto& response) { hear(!response.BotActorID); });
  ListenInPlay(listener.OnActivateKillstreakResponse, [=](const auto& response) { hear(!response.BotActorID); });
}

// ---- players and shots

void BattleNetworkManager::ListenToPlayers(BattleListener& listener) {
  ListenInPlay(listener.OnSpawnEvent, [this](const auto& e) { _battleMngr->SpawnPlayer(e.ActorNr, e.Data); });
  ListenInPlay(listener.OnMoveEvent, [this](const auto& move) { _battleMngr->MovePlayer(move); });
  ListenInPlay(listener.OnAnimationStateEvent,
               [this](const auto& e) { _battleMngr->ProcessAnimationEvent(e.ActorNr, e.State, e.TimeStamp); });
  ListenInPlay(listener.OnUpdatedPlayerHealthEvent, [this](const auto& e) {
    _battleMngr->UpdatePlayerEnergy(e.ActorNr, e.Health, e.MaxHealth, e.Energy, e.MaxEnergy);
  });
  ListenInPlay(listener.OnChangeTeamEvent, [this] { _battleMngr->SwapLocalPlayerTeamForBombMode(); });
}

void BattleNetworkManager::ListenToShots(BattleListener& listener) {
  ListenInPlay(listener.OnShotEvent,
               [this](const auto& e) { _battleMngr->PlayerShot(e.ActorNr, Shot::FromShotEvent(e)); });
  // For the player himself the weapon type is enough; for others the actor has to be named too.
  ListenInPlay(listener.OnSpecialShotEvent, [this](const auto& e) {
    if (IsLocalPlayer(e.ActorID)) {
      _battleMngr->MakeSpecialShot(e.WpnType);
    } else {
      _battleMngr->MakeSpecialShotForThirdLook(e.ActorID, e.WpnType);
    }
  });
  ListenInPlay(listener.OnLaunchKnifeEvent, [this](std::uint8_t actorID) { _battleMngr->LaunchKnife(actorID); });
  // Values missing from the event count as 0: with only a health damage of 30, PlayerImpact gets
  // 30, 0 and 0.
  ListenInPlay(listener.OnImpactEvent, [this](const auto& e) {
    _battleMngr->PlayerImpact(e.TargetId, e.ImpactType, e.HealthDamage.value_or(0), e.EnergyDamage.value_or(0),
                              e.ImpactValue.value_or(0));
  });
  ListenInPlay(listener.OnKillPlayerEvent, [this](const auto& kill) {
    _battleMngr->KillPlayer(kill);
    // What the player asked for before he died may get no answer.
    if (_battleMngr->LocalPlayer()->IsDead()) {
      // With the count at 0, a late refusal from this life is not awaited in the next one and
      // leaves his weapon alone.
      _unansweredSwitches = 0;
      _askedAt.reset();
    }
  });
}

// ---- weapons

void BattleNetworkManager::ListenToWeapons(BattleListener& listener) {
  ListenInPlay(listener.OnSwitchWeaponResponse, &BattleNetworkManager::OnSwitchWeaponResponse);
  ListenInPlay(listener.OnSwitchWeaponEvent, &BattleNetworkManager::OnSwitchWeaponEvent);
  ListenInPlay(listener.OnReloadWeaponResponse, &BattleNetworkManager::OnReloadWeaponResponse);
  ListenInPlay(listener.OnReloadWeaponEvent,
               [this](const auto& e) { _battleMngr->ReloadWeaponByThirdPerson(e.ActorID); });
  // A refused drop, or one without data, changes nothing.
  ListenInPlay(listener.OnDropWeaponResponse, [this](const auto& response) {
    if (response.IsSuccessful && response.DropData) {
      _battleMngr->DropWeapon(*response.DropData);
    }
  });
  ListenInPlay(listener.OnDropWeaponEvent, [this](const auto& e) {
    if (e.DropData && IsLocalPlayer(e.ActorID)) {
      _battleMngr->DropWeapon(*e.DropData);
    } else if (e.DropData) {
      _battleMngr->DropWeaponForThirdLook(e.ActorID, *e.DropData);
    }
  });
  ListenInPlay(listener.OnPickDroppedWeaponResponse, &BattleNetworkManager::OnPickDroppedWeaponResponse);
  ListenInPlay(listener.OnPickDroppedWeaponEvent,
               [this](const auto& e) { _battleMngr->PickDroppedWeaponForThirdLook(e.ActorID, e.DropID, e.WpnData); });
  // Without weapon data neither branch runs, whoever the event names.
  ListenInPlay(listener.OnPickWeaponEvent, [this](const auto& e) {
    if (e.WpnData && IsLocalPlayer(e.ActorID)) {
      _battleMngr->PickWeapon(*e.WpnData, e.LoadedAmmo, e.ReservedAmmo, e.WhenPickingWillFinish);
    } else if (e.WpnData) {
      _battleMngr->PickWeaponForThirdLook(e.ActorID, *e.WpnData, e.LoadedAmmo, e.ReservedAmmo, e.WhenPickingWillFinish);
    }
  });
}

// Brings the weapon in the player's hands in line with the server's. Say slot 0 is confirmed and
// he has asked for 1 and then 2. A yes to the first leaves one unanswered and confirms 1, but his
// hands stay as they are. If the second is then refused, none is left and he is put back to slot
// 1.
void BattleNetworkManager::OnSwitchWeaponResponse(const SwitchWeaponResponse& response) {
  // What he asked for in his last life no longer changes his hands.
  const bool isAwaited = _unansweredSwitches > 0;
  // Subtracts only when something was awaited, so the count can't fall below 0.
  _unansweredSwitches -= isAwaited ? 1 : 0;
  if (!response.IsSuccessful) {
    // While a later request is still open, a refusal changes nothing: the last answer decides.
    if (isAwaited && _unansweredSwitches == 0 && !_battleMngr->LocalPlayer()->IsDead()) {
      _battleMngr->HardSwitchWeapon(_confirmedSlot, {});
    }
    return;
  }
  // Recorded even when later requests are open, because it is the slot to return to if those are
  // refused.
  _confirmedSlot = response.WpnSlotIndexToSelect;
  // He already holds what he has asked for since.
  if (response.WhenSwitchingWillFinish || _unansweredSwitches > 0) {
    _battleMngr->InterruptReloading(response.InterruptedReloadingWpnData);
    // What he was handed since he asked, this switch has put away on the server.
    const int held = _battleMngr->LocalPlayer()->WeaponController()->CurrentWeaponIndex();
    // With no request left open, a different slot in hand means the two sides disagree. If he
    // holds 2 when slot 1 is confirmed, the server is asked for 2. Once it agrees, both are equal
    // and no further request goes out.
    if (_unansweredSwitches == 0 && held != _confirmedSlot && !_battleMngr->LocalPlayer()->IsDead()) {
      SendSwitchWeapon(static_cast<std::uint8_t>(held), GetServerTimestamp());
    }
  } else {
    // Reached when the answer gives no finishing time and nothing else is open: the confirmed
    // weapon is then put into his hands directly.
    _battleMngr->HardSwitchWeapon(response.WpnSlotIndexToSelect, response.InterruptedReloadingWpnData);
  }
}

// Handles switches told by an event, not by an answer, so the count of unanswered requests is left
// alone. The interrupted reload is passed on for the local player only.
void BattleNetworkManager::OnSwitchWeaponEvent(const SwitchWeaponEvent& event) {
  if (IsLocalPlayer(event.ActorID)) {
    _battleMngr->SwitchWeapon(event.WpnSlotIndexToSelect, event.WhenSwitchingWillFinish,
                              event.InterruptedReloadingWpnData);
  } else {
    _battleMngr->SwitchingWeaponByThirdPerson(event.ActorID, event.WpnSlotIndexToSelect, event.WhenSwitchingWillFinish);
  }
}

// Refusals are passed on as well, and ReloadWeapon tells the two apart by its first argument.
void BattleNetworkManager::OnReloadWeaponResponse(const ReloadWeaponResponse& response) {
  _battleMngr->ReloadWeapon(response.IsSuccessful, response.WeaponID, response.TimeWhenReloadingWillBeFinished,
                            response.LoadedAmmo, response.ReservedAmmo);
}

void BattleNetworkManager::OnPickDroppedWeaponResponse(const PickDroppedWeaponResponse& response) {
  _battleMngr->PickDroppedWeapon(response.DropID, response.PickedWeaponData, response.LoadedAmmo,
                                 response.ReservedAmmo);
}

// ---- boosters, grenades and killstreaks

void BattleNetworkManager::ListenToEquipment(BattleListener& listener) {
  ListenInPlay(listener.OnActivateBoosterResponse, &BattleNetworkManager::OnActivateBoosterResponse);
  ListenInPlay(listener.OnActivateBoosterEvent, &BattleNetworkManager::OnActivateBoosterEvent);

  ListenInPlay(listener.OnLaunchGrenadeBattleUnitResponse, &BattleNetworkManager::OnLaunchGrenadeBattleUnitResponse);
  ListenInPlay(listener.OnThrowGrenadeBattleUnitResponse, &BattleNetworkManager::OnThrowGrenadeBattleUnitResponse);
  // Passes on whichever actor the event names without asking whether he is the local player, as
  // the launch and activation of killstreaks below do too.
  ListenInPlay(listener.OnGrenadeBattleUnitLaunchedEvent, [this](const auto& e) {
    _battleMngr->LaunchGrenadeBattleUnitByThirdPerson(e.ActorNr, e.GrenadeSlotIndex);
  });

  ListenInPlay(listener.OnLaunchKillstreakResponse, &BattleNetworkManager::OnLaunchKillstreakResponse);
  ListenInPlay(listener.OnActivateKillstreakResponse, &BattleNetworkManager::OnActivateKillstreakResponse);
  ListenInPlay(listener.OnFinishKillstreakResponse, &BattleNetworkManager::OnFinishKillstreakResponse);
  ListenInPlay(listener.OnLaunchKillstreakEvent,
               [this](const auto& e) { _battleMngr->LaunchKillstreakByThirdPerson(e.ActorID, e.KillstreakSlotIndex); });
  ListenInPlay(listener.OnActivateKillstreakEvent, [this](const auto& e) {
    _battleMngr->ActivateKillstreakByThirdPerson(e.ActorID, e.KillstreakSlotIndex, e.TimeOfFinishingMSec);
  });
  // Split by actor, so a killstreak of the local player can end through this event as well as
  // through OnFinishKillstreakResponse.
  ListenInPlay(listener.OnFinishKillstreakEvent, [this](const auto& e) {
    if (IsLocalPlayer(e.ActorID)) {
      _battleMngr->FinishKillstreak(e.KillstreakType);
    } else {
      _battleMngr->FinishKillstreakByThirdPerson(e.ActorID, e.KillstreakType);
    }
  });
  ListenInPlay(listener.OnIncreaseKillstreakScoresByTimeEvent,
               [this](const auto& e) { _battleMngr->ProcessIncreaseKillstreakScoresByTimeEvent(e.ScoresToAdd); });
}

// A refusal needs nothing more here, since the wait has its own handler in ListenToAnswers. A
// missing count of used boosters is passed as 0.
void BattleNetworkManager::OnActivateBoosterResponse(const ActivateBoosterResponse& response) {
  if (response.IsSuccessful) {
    _battleMngr->ActivateBooster(response.BoosterId, response.BoosterUsedCount.value_or(0));
  }
}

void BattleNetworkManager::OnActivateBoosterEvent(const ActivateBoosterEvent& event) {
  // His own comes with the answer.
  if (!IsLocalPlayer(event.ActorNr)) {
    _battleMngr->ActivateBoosterForThirdLook(event.ActorNr);
  }
}

// Both outcomes go to BattleManager with the flag, as with the throw below, whereas a refused
// killstreak launch is only logged.
void BattleNetworkManager::OnLaunchGrenadeBattleUnitResponse(const LaunchGrenadeBattleUnitResponse& response) {
  _battleMngr->LaunchGrenadeBattleUnit(response.IsSuccessful, response.GrenadeSlotIndex);
}

void BattleNetworkManager::OnThrowGrenadeBattleUnitResponse(const ThrowGrenadeBattleUnitResponse& response) {
  _battleMngr->ThrowGrenadeBattleUnit(response.IsSuccessful, response.GrenadeSlotIndex, response.GrenadeUsedCount);
}

void BattleNetworkManager::OnLaunchKillstreakResponse(const LaunchKillstreakResponse& response) {
  if (response.IsSuccessful) {
    _battleMngr->LaunchKillstreak(response.KillstreakSlotIndex);
  } else {
    Log::Error(Format("[OnLaunchKillstreakResponse] Invalid response. ResponseReturnCode={0}, DebugMessage={1}.",
                      response.ResponseReturnCode, response.DebugMessage));
  }
}

// A killstreak is launched first and activated later, so a refusal at this point has to undo
// launches that already took place.
void BattleNetworkManager::OnActivateKillstreakResponse(const ActivateKillstreakResponse& response) {
  if (response.IsSuccessful) {
    _battleMngr->ActivateKillstreak(response.KillstreakSlotIndex, response.TimeOfFinishing, response.Rewards);
  } else {
    _battleMngr->CancelKillstreakLaunches();
  }
}

void BattleNetworkManager::OnFinishKillstreakResponse(const FinishKillstreakResponse& response) {
  if (response.IsSuccessful) {
    _battleMngr->FinishKillstreak(response.KillstreakType);
  }
}

// ---- battle units

void BattleNetworkManager::ListenToBattleUnits(BattleListener& listener) {
  // Shared by the event and the response, two types that carry the same four fields. It is copied
  // into the response's handler, as this function returns before any blow arrives.
  const auto blow = [this](const auto& e) {
    _battleMngr->ProcessBattleUnitBlowTargets(e.UnitID, e.ShotTargets, e.HitPoint, e.NextTimeToBlow);
  };
  ListenInPlay(listener.OnBattleUnitAddedEvent,
               [this](const auto& unit) { _battleMngr->AddBattleUnit(unit.OwnerActorID, unit); });
  ListenInPlay(listener.OnBattleUnitDestroyedEvent,
               [this](const auto& e) { _battleMngr->DestroyBattleUnit(e.UnitID, e.DestroyReason); });
  ListenInPlay(listener.OnBattleUnitRemovedEvent, [this](const auto& e) { _battleMngr->RemoveBattleUnit(e.UnitID); });
  ListenInPlay(listener.OnBattleUnitMovedEvent,
               [this](const auto& e) { _battleMngr->ProcessBattleUnitMovement(e.UnitID, NetworkTransformData(e)); });
  ListenInPlay(listener.OnBattleUnitMadeShotEvent, [this](const auto& e) {
    _battleMngr->ProcessBattleUnitShotTarget(e.UnitID, e.ShotTarget, BattleUnitShotData(e));
  });
  ListenInPlay(listener.OnBattleUnitMadeBlowEvent, blow);
  // A refused blow is dropped here, so its targets are not processed.
  ListenInPlay(listener.OnBattleUnitBlowResponse, [blow](const auto& response) {
    if (response.IsSuccessful) {
      blow(response);
    }
  });
}

// ---- the phases of the pick-weapon mode, which it takes in any state

void BattleNetworkManager::ListenToRounds(BattleListener& listener) {
  // Subscribes with Listen, not ListenInPlay, so a phase gets through in any state. That is why
  // the battle manager is tested for null on each event. In a battle of another mode the cast
  // gives null and the phase is ignored.
  const auto listen = [this](auto& event, auto start) {
    Listen(event, [this, start](const auto& phase) {
      if (auto* mode =
              _battleMngr != nullptr ? dynamic_cast<PickWeaponMode*>(_battleMngr->GameMode().get()) : nullptr) {
        start(*mode, phase);
      }
    });
  };
  listen(listener.OnEquipmentChoosingEvent,
         [](PickWeaponMode& mode, const auto& e) { mode.StartEquipmentChoosing(e.WhenStateWillFinish); });
  // The event is declared with the base type, and only the derived one brings the placed weapons.
  // It is taken by reference so that its real type survives for the cast; a plain warmup starts
  // nothing.
  listen(listener.OnWarmupEvent, [](PickWeaponMode& mode, const Told::WarmupEvent& e) {
    if (const auto* warmup = dynamic_cast<const Told::PickWeaponModeWarmupEvent*>(&e)) {
      mode.StartWarmup(e.WhenStateWillFinish, warmup->PlacedWeaponsData);
    }
  });
  // Works like the warmup: a round event without placed weapons doesn't start a round in this
  // mode.
  listen(listener.OnRoundEvent, [](PickWeaponMode& mode, const Told::RoundEvent& e) {
    if (const auto* round = dynamic_cast<const Told::PickWeaponModeRoundEvent*>(&e)) {
      mode.StartRound(e.WhenStateWillFinish, round->PlacedWeaponsData);
    }
  });
  listen(listener.OnEndRoundEvent,
         [](PickWeaponMode& mode, const auto& e) { mode.StartEndRound(e.WhenStateWillFinish, e.RoundWinnerTeam); });
  listen(listener.OnTeamSwappingEvent,
         [](PickWeaponMode& mode, const auto& e) { mode.StartTeamSwapping(e.WhenStateWillFinish); });
}

/*
 * Gathers the events of a battle link in one struct, so that the parts of the game can subscribe
 * to just the news they need. Most pass a record by const reference; others pass plain codes, a
 * raw table or nothing at all. Answers to the player's own requests and events of the battle have
 * separate members and record types, even where they concern the same action. Nothing is stored
 * here, so a handler that subscribes late doesn't get what was raised before.
 */
#pragma once

#include "engine/core/Event.h"
#include "engine/realtime/Values.h"
#include "network/realtime/GMCodes.h"
#include "network/realtime/battle/Codes.h"

// Declared outside the namespace because the class is global; OnOperationResponseServerConfig
// passes it by reference.
class BattleListener;

namespace Vexil::Network::Nexar::Battle {

namespace Event {
// Declarations are enough here, as the events only pass references to these records. Code that
// reads their fields has to include the header that defines them.
struct ActivateBoosterEvent;
struct ActivateKillstreakEvent;
struct AnimationStateEvent;
struct BattleUnitAddedEvent;
struct BattleUnitBlowEvent;
struct BattleUnitDestroyedEvent;
struct BattleUnitMoveEvent;
struct BattleUnitRemovedEvent;
struct BattleUnitShotEvent;
struct DebugEvent;
struct DropWeaponEvent;
struct DroppedPickedWeaponsStateEvent;
struct EndRoundEvent;
struct EquipmentChoosingEvent;
struct FinishKillstreakEvent;
struct GameStateEvent;
struct GameStateRequestEvent;
struct ImpactEvent;
struct IncreaseKillstreakScoresByTimeEvent;
struct KillPlayerEvent;
struct LaunchGrenadeBattleUnitEvent;
struct LaunchKillstreakEvent;
struct MoveEvent;
struct PassBotEvent;
struct PickDroppedWeaponEvent;
struct PickWeaponEvent;
struct PlayerDataReadyEvent;
struct ReloadWeaponEvent;
struct ResetPlayersScoresEvent;
struct ResetTeamsScoresEvent;
struct RoundEvent;
struct ShotEvent;
struct SpecialShotEvent;
struct SwitchWeaponEvent;
struct TeamSwappingEvent;
struct UpdatePlayerHealthEvent;
struct UpdateScoreEvent;
struct WarmupEvent;
namespace Battle {
// Within Event, the bare name Battle now means this inner namespace and not the outer
// Vexil::Network::Nexar::Battle.
struct SpawnEvent;
}
}  // namespace Event

namespace Operations {
// The answers have types of their own: ReloadWeaponResponse, for example, isn't interchangeable
// with Event::ReloadWeaponEvent.
struct ActivateBoosterResponse;
struct ActivateKillstreakResponse;
struct BattleUnitBlowResponse;
struct DropWeaponResponse;
struct FinishKillstreakResponse;
struct JoinRoomResponse;
struct LaunchGrenadeBattleUnitResponse;
struct LaunchKillstreakResponse;
struct PickDroppedWeaponResponse;
struct ReloadWeaponResponse;
struct SquadOperationResponse;
struct SwitchWeaponResponse;
struct ThrowGrenadeBattleUnitResponse;
}  // namespace Operations

// What the battle listener raises. The records are in StateEvents.h, CombatEvents.h and Responses.h; they live as long
// as the call.
struct BattleEvents {
  // Told<Event::ShotEvent> is engine::Event<const Event::ShotEvent&>. A handler that needs the
  // data later must copy it, not keep the reference.
  template <class Record>
  using Told = engine::Event<const Record&>;

  // ---- lobby, rooms and squads
  engine::Event<> OnJoinLobbyEvent;
  // A refusal has its own event, so whoever waits for the lobby has to subscribe to this one as
  // well.
  engine::Event<ReturnCode> OnJoinLobbyFailedEvent;
  Told<Operations::JoinRoomResponse> OnJoinRoomEvent;
  // With the server's message.
  engine::Event<ReturnCode, const std::string&> OnJoinRoomFailedEvent;
  // Leaving has no separate event for failure; the code passed along has to be looked at.
  engine::Event<ReturnCode> OnLeftRoomEvent;
  Told<Operations::SquadOperationResponse> OnMakeSquadEvent;
  engine::Event<ReturnCode> OnMakeSquadFailedEvent;
  // Hands over the listener and the raw parameters instead of a record, so the handler picks out
  // the values itself.
  engine::Event<BattleListener&, const engine::Parameters&> OnOperationResponseServerConfig;
  engine::Event<> OnRefreshingUserKitsDoneEvent;
  // After the operation's own event.
  engine::Event<OperationCode, ReturnCode, GM::ReturnCode> OnGameLogicServerErrorEvent;
  engine::Event<RoomState> OnChangedRoomStateEvent;
  // With the actor number.
  engine::Event<std::uint8_t> OnActorLeaveRoomEvent;
  // senderActorID, message, team, targetActorID; 0 is nobody or everybody.
  using ChatMessageReceived = engine::Event<std::uint8_t, const std::string&, std::uint8_t, std::uint8_t>;
  // Three of the four arguments are std::uint8_t, so the compiler won't notice if a handler swaps
  // sender, team and target.
  ChatMessageReceived OnChatMessageEvent;

  // ---- answers to what was asked in a battle, refusals too
  Told<Operations::ThrowGrenadeBattleUnitResponse> OnThrowGrenadeBattleUnitResponse;
  // Throwing and launching are answered by different record types, so a handler for one doesn't
  // hear the other.
  Told<Operations::LaunchGrenadeBattleUnitResponse> OnLaunchGrenadeBattleUnitResponse;
  Told<Operations::ActivateBoosterResponse> OnActivateBoosterResponse;
  Told<Operations::SwitchWeaponResponse> OnSwitchWeaponResponse;
  Told<Operations::BattleUnitBlowResponse> OnBattleUnitBlowResponse;
  Told<Operations::ReloadWeaponResponse> OnReloadWeaponResponse;
  Told<Operations::PickDroppedWeaponResponse> OnPickDroppedWeaponResponse;
  Told<Operations::DropWeaponResponse> OnDropWeaponResponse;
  Told<Operations::FinishKillstreakResponse> OnFinishKillstreakResponse;
  Told<Operations::ActivateKillstreakResponse> OnActivateKillstreakResponse;
  Told<Operations::LaunchKillstreakResponse> OnLaunchKillstreakResponse;

  // ---- the state of the battle, its rounds and the score
  Told<Event::GameStateEvent> OnGameStateEvent;
  Told<Event::GameStateRequestEvent> OnGameStateRequestEvent;
  // With the mode's own data.
  engine::Event<const engine::Table&> OnUpdateGameModeEvent;
  // A table and not a record: the handler looks up the keys itself.
  engine::Event<const engine::Table&> OnNotificationEvent;
  Told<Event::UpdateScoreEvent> OnUpdateScoreEvent;
  // The scores of players and those of teams are reset by separate events; a display of both needs
  // the two.
  Told<Event::ResetPlayersScoresEvent> OnResetPlayersScoresEvent;
  Told<Event::ResetTeamsScoresEvent> OnResetTeamsScoresEvent;
  Told<Event::EquipmentChoosingEvent> OnEquipmentChoosingEvent;
  Told<Event::WarmupEvent> OnWarmupEvent;
  Told<Event::RoundEvent> OnRoundEvent;
  Told<Event::EndRoundEvent> OnEndRoundEvent;
  Told<Event::TeamSwappingEvent> OnTeamSwappingEvent;
  Told<Event::DebugEvent> OnDebugEvent;

  // ---- players
  Told<Event::PlayerDataReadyEvent> OnPlayerDataReadyEvent;
  // The one record taken from the nested Battle namespace, hence the longer name.
  Told<Event::Battle::SpawnEvent> OnSpawnEvent;
  Told<Event::MoveEvent> OnMoveEvent;
  Told<Event::AnimationStateEvent> OnAnimationStateEvent;
  // The names of member and record differ slightly here, as they do for several battle unit events
  // below, so search for the record type to find all uses.
  Told<Event::UpdatePlayerHealthEvent> OnUpdatedPlayerHealthEvent;
  Told<Event::KillPlayerEvent> OnKillPlayerEvent;
  Told<Event::PassBotEvent> OnPassBotEvent;
  // Brings no data: a handler has to get the teams from elsewhere.
  engine::Event<> OnChangeTeamEvent;

  // ---- shots and weapons
  Told<Event::ShotEvent> OnShotEvent;
  Told<Event::SpecialShotEvent> OnSpecialShotEvent;
  // With the actor number.
  engine::Event<std::uint8_t> OnLaunchKnifeEvent;
  Told<Event::ImpactEvent> OnImpactEvent;
  Told<Event::SwitchWeaponEvent> OnSwitchWeaponEvent;
  Told<Event::ReloadWeaponEvent> OnReloadWeaponEvent;
  Told<Event::DropWeaponEvent> OnDropWeaponEvent;
  Told<Event::PickDroppedWeaponEvent> OnPickDroppedWeaponEvent;
  // Not the same as the event before it: PickWeaponEvent and PickDroppedWeaponEvent are separate
  // types with separate subscribers.
  Told<Event::PickWeaponEvent> OnPickWeaponEvent;
  Told<Event::DroppedPickedWeaponsStateEvent> OnDroppedPickedWeaponsStateEvent;

  // ---- boosters, killstreaks and battle units
  Told<Event::ActivateBoosterEvent> OnActivateBoosterEvent;
  Told<Event::LaunchKillstreakEvent> OnLaunchKillstreakEvent;
  Told<Event::ActivateKillstreakEvent> OnActivateKillstreakEvent;
  Told<Event::FinishKillstreakEvent> OnFinishKillstreakEvent;
  // Has no counterpart among the answers above, unlike launching, activating and finishing a
  // killstreak.
  Told<Event::IncreaseKillstreakScoresByTimeEvent> OnIncreaseKillstreakScoresByTimeEvent;
  Told<Event::LaunchGrenadeBattleUnitEvent> OnGrenadeBattleUnitLaunchedEvent;
  Told<Event::BattleUnitAddedEvent> OnBattleUnitAddedEvent;
  Told<Event::BattleUnitMoveEvent> OnBattleUnitMovedEvent;
  Told<Event::BattleUnitShotEvent> OnBattleUnitMadeShotEvent;
  Told<Event::BattleUnitBlowEvent> OnBattleUnitMadeBlowEvent;
  Told<Event::BattleUnitDestroyedEvent> OnBattleUnitDestroyedEvent;
  // Destruction and removal are told apart, so a handler subscribed to only one of them isn't
  // called for the other.
  Told<Event::BattleUnitRemovedEvent> OnBattleUnitRemovedEvent;
};

}  // namespace Vexil::Network::Nexar::Battle

/*
 * Gives names to the numbers exchanged with the battle server: requests, their results, events,
 * message keys, room states and notices. Each enum is a number space of its own, so a value means
 * something only together with its enum: 100 is RefreshUserKits as an operation, Spawn as an event
 * and Rewards as a parameter key. The underlying type sets the width of a value, a byte except for
 * ReturnCode, which is signed because its failures are negative and reach -255. Two names may
 * share a number, as ResetTeamsScores and BaseEnter do with 79, and then the number alone can't
 * tell them apart.
 */
#pragma once

#include <cstdint>

#include "engine/reflect/Enum.h"

// What the battle server and the client call things. The server fixes the values.
namespace Vexil::Network::Nexar::Battle {

// The operations share many names with EventCode but seldom the number: Shot is 148 as an
// operation and 97 as an event, Spawn is 150 and 100, while Leave is 254 in both. Take the code
// from the enum that fits the direction of the message, since a number from the other one may be
// valid here with another meaning: 99, the event Move, is the operation ServerConfig. The values
// have gaps and must fit in a byte, so a new entry needs a free number up to 255 that the server
// knows too, and existing entries can't be renumbered to close a gap.
NAMED_ENUM_OF(OperationCode, std::uint8_t, ServerRebooting = 1, DebugOperation = 2, SystemMessage = 6,
              RefreshConfig = 7, DebugDisconnect = 8, DebugerLaunch = 9, DebugStats = 10, GCCollect = 11,
              DebugRoom = 12, DebugRoomUserKits = 13, JoinSquad = 49, MakeSquad = 50, MakeCustomBattleSquad = 51,
              ServerConfig = 99, RefreshUserKits = 100, ThrowGrenadeBattleUnit = 137, LaunchGrenadeBattleUnit = 138,
              ClientCheat = 139, GameStateRequest = 140, BattleUnitShot = 141, ActivateBooster = 145,
              BattleUnitSelfDestroying = 146, BattleUnitMove = 147, Shot = 148, Move = 149, Spawn = 150,
              AnimateState = 151, SwitchWeapon = 152, SpecialShot = 153, BattleUnitBlow = 154, ReloadWeapon = 155,
              PickDroppedWeapon = 156, DropWeapon = 157, FinishKillstreak = 225, ActivateKillstreak = 226,
              LaunchKillstreak = 227, CreateRoom = 228, JoinRoom = 229, JoinLobby = 230, ChatMessage = 247, Ping = 249,
              RaiseEvent = 253, Leave = 254)

NAMED_ENUM_OF(ReturnCode, std::int16_t, Ok = 0, AuthNotExist = -1, AuthInvalid = -2, ServerActorCount = -3,
              AuthNotFull = -4, MaxPlayers = -11, InvalidPassword = -12, MapNotAllowed = -13, DBException = -14,
              UserAlreadyJoined = -15, PlayerIsKicked = -16, GameLogicError = -17, RoomNotFound = -18,
              CannotCreateRoom = -19, SystemError = -20, IncorrectLevel = -21, UnkownError = -255)

// The client itself raises PlayerUpdateGameMode and LaunchKnife too.
NAMED_ENUM_OF(EventCode, std::uint8_t, IncreaseKillstreakScoresByTime = 23, DroppedPickedWeaponsStateEvent = 24,
              PickWeapon = 25, DropWeapon = 26, PickDroppedWeapon = 27, PassBot = 28, LaunchGrenadeBattleUnit = 29,
              DebugEvent = 30, ChangeTeam = 44, LaunchKnife = 45, ActivateBooster = 48, PlayerDebugOperation = 49,
              GameState = 52, UpdateGameMode = 56, PlayerUpdateGameMode = 57, PlayerDataReady = 67,
              ResetPlayersScores = 71, Impact = 74, AnimationStateEvent = 77, ResetTeamsScores = 79, BaseEnter = 79,
              NotificationEvent = 80, GameStateRequest = 84, UpdatePlayerEnergy = 85, UpdateScore = 90, KillPlayer = 95,
              Shot = 97, Move = 99, Spawn = 100, BattleUnitMove = 101, BattleUnitShot = 103, BattleUnitAdded = 104,
              BattleUnitDestroyed = 105, BattleUnitBlow = 106, FinishKillstreak = 107, ActivateKillstreak = 108,
              LaunchKillstreak = 109, SwitchWeapon = 110, SpecialShot = 111, BattleUnitRemoved = 112,
              ReloadWeapon = 113, GameMode_TeamSwapping = 150, GameMode_EndRound = 151, GameMode_Round = 152,
              GameMode_Warmup = 153, GameMode_EquipmentChoosing = 154, Chat = 155, LeaveSquad = 179, JoinSquad = 180,
              RoomStateUpdated = 250, RoomListUpdate = 251, RoomList = 252, Leave = 254, Join = 255)

// The keys of lobby, room and squad messages, and of the properties of a room.
NAMED_ENUM_OF(ParameterKey, std::uint8_t, Available = 1, AIMode = 2, TimeLimit = 3, FragLimit = 4, FriendlyFire = 5,
              LvlMin = 6, LvlMax = 7, GameMode = 8, Map = 9, MaxUsers = 10, GuestMode = 11, Password = 12,
              UserLevel = 13, DBG_TimeLimit = 14, DBG_HiddenRoom = 15, DBG_WorldType = 16, StartTime = 20, SquadId = 29,
              Signature = 30, ServerLogic = 31, KitId = 98, Team = 99, Rewards = 100, Rewards_OLD = 101,
              GameModeConfigs = 102, AutoshotDelay = 103, GameId = 230, ApplicationVersion = 235, RoomState = 236,
              SuppressRoomEvents = 237, GroupsForAdd = 238, GroupsForRemove = 239, AuthKey = 240, Group = 240,
              AuthID = 241, LobbyId = 242, Flush = 243, Code = 244, Data = 245, ReceiverGroup = 246, Cache = 247,
              GameProperties = 248, ActorProperties = 249, Broadcast = 250, Properties = 251, Actors = 252,
              TargetActorNr = 253, ActorNr = 254, GameName = 255)

NAMED_ENUM_OF(RoomState, std::uint8_t, None = 0, WaitingPlayer = 1, Play = 2)

NAMED_ENUM_OF(DebugOperationType, std::uint8_t, None = 0, AddedKillstreakScoresForAll = 1, ChangeWeapon = 2)

// What the battle server holds against a player. The names are parts of localisation terms.
NAMED_ENUM_OF(NotificationType, std::uint8_t, None = 0, WallCheating = 3, FlyCheating = 4, SpeedCheating = 5,
              GravityCheating = 6, DeviationCheating = 7, RapidityCheating = 8, GatesCheating = 9, NetworkCheating = 10,
              ShotTimeCheating = 11, MoveCheating = 12, ShiftCheating = 13, TimeCheating = 14, WallCheatingServer = 15,
              WallCheatingSpectator = 16, WallHackCheating = 17, FlyJumpStartTime = 18, FlyJumpStartTimeHacker = 19,
              EventCheating = 20, TransformCheating = 21, FallingUp = 22, AntiKickCheating = 24, ErrorCheating = 25,
              UnderfloorCheating = 29, BugResponse = 30, NetworkErrorCheating = 31, PositionCheating = 32,
              WeaponSwitchCheating = 33, FastAimCheating = 34, JumpBaseHeightCheating = 50, MoveCheatingOld = 96,
              TimeCheatingOld = 97, PingOverhead = 98, ActivityIdle = 99)

}  // namespace Vexil::Network::Nexar::Battle

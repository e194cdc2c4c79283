#pragma once

#include <cstdint>

// The keys of the tables that battle messages are made of. Each goes out as one byte, whatever its enumeration is
// declared over; the battle server fixes the values. One number means different things in different tables.

// A player's profile, kit, movement settings, items and score.
enum class TarskGameKeys : std::uint8_t {
  ActorNr = 254,
  UserName = 242,
  Team = 239,
  Position = 238,
  Transform = 237,
  JumpSpread = 151,
  CardId = 148,
  FlagId = 147,
  Medal1 = 146,
  Medal2 = 145,
  LogoId = 144,
  ScoreAddCHest = 91,
  ErrorData = 130,
  ShotData = 129,
  BattleKnife = 128,
  UserLeague = 127,
  UserKitsAll = 126,
  UserKits = 125,
  Boosters = 123,
  UserKillstreaksData = 53,
  AirAccelerationCoefficient = 121,
  Decceration = 120,
  Acceleration = 119,
  ShotForce = 118,
  Grenades = 117,
  Stunning = 116,
  Trop = 115,
  TodayExp = 114,
  ClanEnhancers = 111,
  Inventory = 110,
  AdidionalValues = 109,
  Enhancers = 108,
  ScoreExp2Clan = 107,
  UserBanNotice = 105,
  UserStats = 104,
  Abilities = 103,
  ScoreExp = 102,
  IsAlive = 101,
  Health = 100,
  Energy = 99,
  MaxEnergy = 98,
  MaxHealth = 142,
  CharacterSystemName = 97,
  Speed = 95,
  Weapons = 94,
  CharacterID = 93,
  Jump = 92,
  WeaponTypeID = 89,
  WeaponLoadedAmmo = 81,
  WeaponAmmoReserve = 80,
  WeaponSlotID = 78,
  WeaponID = 79,
  Exp = 77,
  Level = 76,
  ItemID = 75,
  ItemOwnerID = 74,
  ItemType = 73,
  ItemSubType = 72,
  ItemTransform = 71,
  ItemValue = 70,
  ScoreKill = 69,
  ScoreDeath = 68,
  ScorePoint = 67,
  ScoreReward = 66,
  FlagTransform = 65,
  FlagTeam = 64,
  FlagBearer = 63,
  FlagState = 62,
  EnhancerID = 57,
  EnhancerName = 56,
  EnhancerCount = 55,
  EnhancerValues = 54,
  EnhancerValueKey = 52,
  EnhancerValueType = 51,
  EnhancerValueValue = 50,
  EnhancerReloadTime = 49,
  Premium = 36,
  ScoreAssist = 33,
  ScoreDominations = 32,
  Wears = 30,
  ClanID = 8,
  SprintSpeed = 7,
  ClanTag = 6,
  ClanArmId = 5,
  IsGuest = 4,
  CrouchSpeed = 3,
  RunSpeed = 2,
  StrafeCoefficient = 1,
};

// Game state, player data, kills, impacts, and the log-in data.
enum class TarskParameterKeys : std::uint8_t {
  AuthName = 242,
  AuthID = 241,
  AuthKey = 240,
  Team = 239,
  ApplicationVersion = 235,
  CharacterThrowingDir = 150,
  KillerDamageSourceInnerType = 105,
  KillerDamageSourceDataBaseID = 104,
  KillerType = 103,
  PlayerLevel = 102,
  RewardLeague = 101,
  JoinRoomActors = 99,
  ActorData = 98,
  ActorID = 97,
  ActorInfo = 96,
  StartTime = 95,
  TargetID = 94,
  KillerEnergy = 93,
  KillerHealth = 92,
  WeaponType = 91,
  PlayerScores = 88,
  TeamScores = 87,
  Targets = 86,
  FlagEventType = 85,
  FlagData = 84,
  League = 83,
  Ping = 81,
  Items = 80,
  Flags = 79,
  ControlPoints = 78,
  Pause = 77,
  GameState = 76,
  ItemTimeStamp = 73,
  CampaignEventType = 72,
  CampaignAction = 71,
  CampaignActors = 70,
  CampaignProgress = 69,
  HitZone = 68,
  CampaignWaveIndex = 67,
  CampaignWaveActorCount = 66,
  NotificationType = 65,
  EscortEventType = 63,
  EscortEventData = 62,
  EscortMachines = 61,
  AnimationState = 60,
  AnimationKey = 59,
  TimeStamp = 58,
  PlayerAnimationData = 57,
  WeaponIndex = 56,
  TauntID = 55,
  Point = 54,
  Lag = 53,
  ImpactType = 52,
  ImpactValue = 13,
  ZombieMode = 51,
  TotalTeamWin = 50,
  LSTCCounter1 = 49,
  LSTCCounter2 = 48,
  KillAssist = 47,
  Arguments = 46,
  Index = 45,
  KillType = 33,
  DeadType = 34,
  AssistType = 35,
  UniqueID = 32,
  ServerLogic = 31,
  DroppedWeaponData = 27,
  PlayersPickedWeapons = 26,
  ShotAssistConfig = 25,
  GameModeData = 22,
  GameMap = 20,
  GameMode = 19,
  PlayersActivatedKillstreaksData = 11,
  BotData = 17,
  Time = 16,
  CopterData = 15,
  BattleUnits = 13,
  AIData = 12,
};

// One weapon of a kit.
enum class TarskWeaponKeys : std::uint8_t {
  WeaponBoltAction = 103,
  WeaponSystemName = 99,
  WeaponTypeID = 98,
  WeaponVelocity = 97,
  WeaponRapidity = 94,
  WeaponReloadTime = 93,
  WeaponMaxLoadedAmmo = 92,
  WeaponMaxAmmoReserve = 91,
  WeaponLife = 90,
  WeaponSlotID = 89,
  WeaponCrit = 88,
  WeaponID = 80,
  WeaponAdditionalValues = 79,
  WeaponShortRange = 74,
  WeaponMediumRange = 73,
  WeaponLongRange = 72,
  WeaponSpreadMinCrouchOptics = 71,
  WeaponSpreadMinMovingCrouchOptics = 70,
  WeaponSpreadMaxCrouchOptics = 69,
  WeaponSpreadIncreaseCrouchOptics = 68,
  WeaponSpreadMinStandOptics = 67,
  WeaponSpreadMinMovingStandOptics = 66,
  WeaponSpreadMaxStandOptics = 65,
  WeaponSpreadIncreaseStandOptics = 64,
  WeaponSpreadMinCrouch = 63,
  WeaponSpreadMinMovingCrouch = 62,
  WeaponSpreadMaxCrouch = 61,
  WeaponSpreadIncreaseCrouch = 60,
  WeaponSpreadMinStand = 59,
  WeaponSpreadMinMovingStand = 58,
  WeaponSpreadMaxStand = 57,
  WeaponSpreadIncreaseStand = 56,
  WeaponDropID = 55,
  WeaponParts = 53,
  ShowingDurationMSec = 45,
  HidingDurationMSec = 44,
  SwitchingAimingStateDurationMSec = 43,
  ReloadingType = 42,
  DebugWeapon = 49,
  ActorID = 48,
};

// Moves, shots and transforms.
enum class TarskTransformKeys : std::uint8_t {
  X = 1,
  Y = 2,
  Z = 3,
  RotationX = 4,
  RotationY = 5,
  RotationZ = 6,
  Rot = 7,
  Timestamp = 8,
  Direction = 10,
  Position = 11,
  Rotation = 12,
  Target = 13,
  Start = 14,
  Trajectory = 15,
  Launch = 16,
  TargetType = 17,
  CriticalHit = 18,
  NormalX = 19,
  NormalY = 20,
  NormalZ = 21,
  PPosition = 22,
  ActorID = 23,
  BotActorID = 24,
  TimestampInt = 27,
};

// What most events have: the payload is under Data, the acting player under ActorNr.
enum class TarskEventKey : std::uint8_t {
  GameId = 255,
  ActorNr = 254,
  TargetActorNr = 253,
  Actors = 252,
  Properties = 251,
  Broadcast = 250,
  ActorProperties = 249,
  GameProperties = 248,
  Cache = 247,
  ReceiverGroup = 246,
  Data = 245,
  Code = 244,
  Flush = 243,
  DeleteCacheOnLeave = 241,
  Group = 240,
  GroupsForRemove = 239,
  GroupsForAdd = 238,
  SuppressRoomEvents = 237,
};

// The same on the operations' side.
enum class TarskOperationKey : std::uint8_t {
  RoomProperties = 241,
  GameId = 255,
  ActorNr = 254,
  TargetActorNr = 253,
  Actors = 252,
  Properties = 251,
  Broadcast = 250,
  ActorProperties = 249,
  GameProperties = 248,
  Cache = 247,
  ReceiverGroup = 246,
  Data = 245,
  Code = 244,
  Flush = 243,
  LobbyName = 242,
  DeleteCacheOnLeave = 241,
  Group = 240,
  GroupsForRemove = 239,
  GroupsForAdd = 238,
  SuppressRoomEvents = 237,
};

// A booster of a kit, and its activation.
enum class TarskBoosterKeys : std::uint8_t {
  BoosterType = 1,
  BoosterValue = 2,
  BoosterTime = 3,
  BoosterCooldownTime = 4,
  BoosterCount = 5,
  BoosterId = 6,
  BoosterAmmo = 7,
  BosterSlot = 8,
  AdditionalValues = 9,
  BoosterSystemName = 10,
  ActorID = 11,
  BoosterUsedCount = 12,
};

// A modifier of a weapon, part or booster.
enum class TarskAdditionalValueKeys : int {
  EstimateType = 99,
  Type = 98,
  ValueType = 97,
  WeaponType = 96,
  WeaponID = 95,
  Value = 94,
  ImpactType = 93,
};

// The settings of the aim assist.
enum class TarskShotAssistKeys : std::uint8_t {
  MaxAngle = 1,
  MinAngle = 2,
  MinPower = 3,
  MaxPower = 4,
  MinDistance = 5,
  LowAngle = 6,
  ZoomPower = 7,
};

// A part of a weapon.
enum class TarskWeaponPartKeys : std::uint8_t {
  WeaponPartType = 1,
  WeaponPartSystemName = 2,
  WeaponPartAdditionalValues = 3,
  WeaponPartID = 4,
};

// A wear of a kit.
enum class TarskWearKeys : std::uint8_t {
  WearSystemName = 99,
  WearTypeID = 98,
};

// The debug operation and event.
enum class TarskDebugOperationKeys : std::uint8_t {
  DebugOperationType = 99,
  DebugOperationData = 98,
};

// A taunt.
enum class TarskTauntKeys : std::uint8_t {
  TauntID = 99,
  TauntType = 98,
  TauntValue = 97,
  TauntDuration = 96,
  TauntActiveDuration = 95,
};

// Battle units: turrets, helicopters, grenades on their way and the like.
enum class BattleUnitParametrKeys : int {
  None = 0,
  UnitID = 1,
  UnitType = 2,
  CurrentUnitPosition = 3,
  CurrentUnitRotation = 4,
  ShotHitPoint = 5,
  ShotTimestamp = 6,
  ShotWeaponType = 7,
  ShotTarget = 8,
  ShotOrigin = 9,
  UnitWeaponData = 10,
  ActorID = 11,
  OwnerActorID = 12,
  BotActorID = 13,
  MoveTimestamp = 14,
  ShotHitNormal = 15,
  UnitArmor = 16,
  UnitMaxArmor = 17,
  UnitHealth = 18,
  UnitMaxHealth = 19,
  MoveTrajectoryPoints = 20,
  BlowNormal = 21,
  GrenadeSlotIndex = 22,
  GrenadeID = 23,
  TimeToBlow = 24,
  MoveTrajectoryTransforms = 25,
  MoveSpeed = 26,
  BlowRadius = 27,
};

// A grenade of a kit.
enum class GrenadesParametrKeys : std::uint8_t {
  GrenadeID = 1,
  GrenadeSlot = 2,
  ActorID = 3,
  GrenadeUsedCount = 4,
  MovementType = 66,
  GrenadeType = 67,
  BlowsIntervalMSec = 68,
  BlowCounts = 69,
  FlightVelocity = 70,
  BlowDelayMSec = 71,
  Velocity = 97,
  Cooldown = 94,
  LifeTime = 90,
  Crit = 88,
  MaxGrenadesCountForSpawn = 92,
  TotalGrenadesCount = 91,
  Radius = 96,
  AdditionalValues = 79,
};

// Killstreak operations, responses and events.
enum class NetworkKillstrikeKey : std::uint8_t {
  ID = 1,
  Data = 6,
  Index = 7,
  EventCode = 8,
  PlaceData = 9,
  Transform = 11,
  StoreWeapon = 12,
  ActivationTime = 13,
  ActorID = 14,
  Position = 16,
  Rotation = 17,
  Timestamp = 18,
  BattleUnitID = 19,
  TimeOfFinishingMSec = 20,
  KillstreakType = 21,
  Rewards = 100,
};

// A killstreak of a kit.
enum class KillstrikeDataKey : std::uint8_t {
  ID = 1,
  Type = 2,
  CoolDown = 3,
  Cost = 4,
  Limit = 5,
  Data = 6,
  Index = 7,
  Armor = 10,
  Speed = 15,
  AdditionalValues = 20,
  Health = 21,
  InterruptOnOwnersDeath = 22,
  WeaponData = 253,
  Duration = 254,
};

// Switching weapons.
enum class NetworkWeaponKey : int {
  ActorID = 1,
  WeaponSlotIndex = 2,
  TimeWhenSwitchingWasStarted = 3,
  TimeWhenSwitchingWillBeFinished = 4,
  WeaponID = 5,
};

// The state of a gun game.
enum class GunGameModeKeys : int {
  None = 0,
  MadeKillsCountForCurrentWeapon = 1,
  PickedWeaponData = 2,
  InGameRewards = 3,
  ActorID = 4,
};

// One point of a helicopter's way.
enum class MapParametrKeys : std::uint8_t {
  PositionV3 = 0,
  LeftTangentV3 = 1,
  RightTangentV3 = 2,
};

// The state of a control point.
enum class TarskControlPointKeys : std::uint8_t {
  ControlPointData = 1,
  ControlPointEventType = 2,
  ControlPointProgress = 3,
  ControlPointState = 4,
  ControlPointTeam = 5,
  ControlPointPosition = 6,
  ControlPointIndex = 7,
  ControlPointRadius = 8,
};

// An error of the game-logic server inside a battle response.
enum class GameLogicServerParameterCode : std::uint8_t {
  ErrorCode = 14,
  ErrorData = 15,
};

namespace Vexil::Network::Nexar::Battle {

// One entry of the reward table.
enum class RewardItemKey : std::uint8_t {
  Exp = 1,
  Point = 2,
  TeamPoint = 3,
  Trophie = 4,
  VCurrency = 5,
  RCurrency = 6,
  PVPCurrency = 7,
  Killstreak = 8,
  SCurrency = 9,
};

// Messages and tables that number their keys themselves. An operation, its answer and the event that tells the others
// of it share one enumeration, named as they are. ActorID is who acts; operations and answers have it only for a bot.
namespace Keys {

// The event names who acts as TarskEventKey does.
enum class AnimateState : std::uint8_t { State = 1, TimeStamp = 2, BotActorID = 3 };

enum class ClientCheat : std::uint8_t { CheatType = 1 };

enum class PassBot : std::uint8_t { ActorID = 0, PassedBotActorID = 1 };

// ---- weapons

enum class ReloadWeapon : std::uint8_t {
  ActorID = 0,
  WeaponID = 1,
  TimeWhenReloadingWasStarted = 2,
  TimeWhenReloadingWillBeFinished = 2,  // in the answer
  LoadedAmmo = 3,
  ReservedAmmo = 4,
};

// Besides those of NetworkWeaponKey.
enum class SwitchWeaponResponse : std::uint8_t {
  InterruptedWpnID = 6,
  LoadedAmmo = 7,
  ReservedAmmo = 8,
  InterruptedReloadingWpnData = 9,  // all three in one
};

// Besides ActorID and WeaponSlotIndex of NetworkWeaponKey.
enum class SwitchWeaponEvent : std::uint8_t { WhenSwitchingWillFinish = 3, InterruptedReloadingWpnData = 4 };

enum class SpecialShot : std::uint8_t {
  ActorID = 0,
  WeaponType = 1,
  ShotOrigin = 2,
  Rotation = 3,
  Trajectory = 4,
  Normal = 5,
};

enum class DropWeapon : std::uint8_t {
  ActorID = 0,
  DropDirection = 1,
  DropData = 1,  // in the answer and the event: a DroppedWeapon
  WeaponSlotIndex = 2,
  TimeWhenDropWasStarted = 3,
};

enum class PickDroppedWeapon : std::uint8_t {
  ActorID = 0,
  DropID = 1,
  PickedWeaponData = 2,
  LoadedAmmo = 3,
  ReservedAmmo = 4,
};

enum class PickWeapon : std::uint8_t {
  ActorID = 0,
  WpnData = 1,
  WhenPickingWillFinish = 2,
  InterruptedReloadingWpnData = 3,
  LoadedAmmo = 4,
  ReservedAmmo = 5,
};

enum class DroppedPickedWeaponsState : std::uint8_t { DroppedWeaponsData = 0, PickedWeaponsData = 1 };

// One that lies on the map.
enum class DroppedWeapon : std::uint8_t {
  DropID = 0,
  WpnType = 1,
  WpnSlotIndex = 2,
  WpnID = 3,
  WpnParts = 4,
  TimeWhenDropWillDisappear = 5,
  DropTrajectoryData = 6,
};

// How far hits push a player.
enum class ShotForce : std::uint8_t { AirMultiplier = 92, Forces = 94 };

// ---- killstreaks, grenades and battle units

// Besides those of NetworkKillstrikeKey.
enum class ActivateKillstreakResponse : std::uint8_t { Rewards = 2 };

enum class IncreaseKillstreakScoresByTime : std::uint8_t { ScoresToAdd = 1 };

// The data of this debug operation.
enum class AddedKillstreakScoresForAll : std::uint8_t { ScoresToAdd = 0 };

enum class LaunchGrenadeBattleUnit : std::uint8_t { ActorID = 0, GrenadeSlotIndex = 1 };

enum class ThrowGrenadeBattleUnit : std::uint8_t {
  ActorID = 0,
  GrenadeID = 1,
  GrenadeSlotIndex = 2,
  GrenadeUsedCount = 3,
  TimeToBlow = 4,
  MoveTrajectoryPoints = 6,
  MoveTrajectoryTransforms = 7,  // in place of the points
  Rotation = 8,
};

// In the answer and the event; the operation has those of BattleUnitParametrKeys.
enum class BattleUnitBlow : std::uint8_t {
  ActorID = 0,
  UnitID = 1,
  HitPoint = 2,
  ShotTargets = 3,
  NextTimeToBlow = 4,
};

// Besides UnitID of BattleUnitParametrKeys.
enum class BattleUnitSelfDestroying : std::uint8_t { ActorID = 0 };
enum class BattleUnitDestroyed : std::uint8_t { DestroyReason = 2 };

// The helicopter's ways, each an array of tables with MapParametrKeys.
enum class CopterData : std::uint8_t { Waypoints = 0, LoopedWaypoints = 1 };

// ---- modes

// The events that begin a phase of a round.
enum class GameModePhase : std::uint8_t {
  WhenStateWillFinish = 0,
  RoundWinnerTeam = 1,    // at the end of a round
  PlacedWeaponsData = 1,  // when weapons lie on the map
};

// The settings of the modes that have some.
enum class KnivesDMModeConfig : std::uint8_t { AllowedToUseFirstSlotGrenades = 2, AllowedToUseSecondSlotGrenades = 3 };
enum class GunGameModeConfig : std::uint8_t { WeaponsIDs = 2, KillsToChangeWeapon = 3 };
enum class PickWeaponModeConfig : std::uint8_t { PlayRoundsForOneTeam = 0 };

}  // namespace Keys

}  // namespace Vexil::Network::Nexar::Battle

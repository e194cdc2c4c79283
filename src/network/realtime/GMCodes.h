/*
 * Names the byte codes used on the game-logic link: operations, results, events and the keys of
 * the tables they carry. An outgoing operation is a code plus a table with a signature; an
 * incoming event is a code plus a table whose Data entry may hold a further table. GMListener
 * casts between raw bytes and these names, so a changed value breaks the exchange without a
 * compile error. A number has meaning only within its own enum: 51 is ChangeType as a parameter
 * and AchievementString in a save.
 */
#pragma once

#include <cstdint>

#include "engine/reflect/Enum.h"

// What the game-logic server (GM) and the client call things. The server fixes the values.
namespace Vexil::Network::Nexar::GM {

// Those from 90 to 120 each hand over one change that the web server signed.
NAMED_ENUM_OF(OperationCode, std::uint8_t, DebugDisconnect = 8, DebugerLaunch = 9, DebugStats = 10, GCCollect = 11,
              UpgradeItemComplete = 90, BuyKillstrikeUpgrade = 91, BuyKillstrike = 92, UserKitSetKillstrike = 93,
              BuyUserKit = 94, SetWeaponPart = 95, UserKitSetBooster = 96, UserKitSetGrenade = 97, UserKitSetWear = 98,
              UserKitSetWeapon = 99, SetClan = 100, OpenChest = 101, BuyWeapon = 102, BuyWeaponPart = 103,
              BuyWear = 104, BuyBankPackage = 105, SetCard = 106, SetFlag = 107, BuyGrenade = 108, BuyBooster = 109,
              CraftBlueprint = 110, BuyWeaponUpgrade = 111, BuyWearUpgrade = 112, SetUserName = 113,
              ConfirmSEvent = 115, CompleteSeasonItem = 116, BattleRewardX2 = 117, SetMedals = 118, SetLogo = 119,
              CompleteAchievement = 120, Authenticate = 230)

NAMED_ENUM_OF(ReturnCode, std::uint8_t, None = 0, Success = 1, QueueNoConnectionToGL = 2, InitNoConnectionToGL = 3,
              InitSendNoConnectionToGL = 4, SaveNoConnectionToGL = 5, OperationTimeOut = 6,
              InitNoConnectionToPlayer = 7, SaveNoConnectionToPlayer = 8, PlayerDataReadError = 9,
              GLPlayerAuthNoConnectionToPlayer = 10, GLPlayerAuthError = 11, GLPlayerAuthIncorrect = 12,
              GLPlayerDataReadNoConnectionToPlayer = 13, GLPlayerOnDataReadNoConnectionToPlayer = 14,
              GLPlayerDataReadError = 15, GLPlayerDataReadDataBroken = 16, GLPlayerSaveNoConnectionToPlayer = 17,
              GLPlayerSaveError = 18, GLPlayerSaveNoData = 19, GLPlayerSaveAuthInvalid = 20,
              GLPlayerMultijoinError = 21, SaveOperationTimeOut = 22, DataReadOperationTimeOut = 23,
              AuthOperationTimeOut = 24, OperationIsNotRegistered = 25, OperationDoesNotPair = 26)

enum class EventCode : std::uint8_t { Error = 204, Save = 205 };

// These keys belong to two levels of an event: GMListener reads AuthID and Data from the outer
// table, but ErrorType and ErrorMessage from the table under Data. The clan link has its own
// numbering, with Signature at 2 there and 239 here, so keys of the two links can't be mixed even
// where some agree, such as AuthID.
enum class GameLogicClientParameterCode : std::uint8_t {
  PlayerGameName = 2,
  PlayerGameServerIP = 3,
  PlayerData = 4,
  ServerPeerCount = 6,
  ServerData = 7,
  ChangeType = 51,
  SaveResult = 52,
  ErrorType = 53,
  ErrorMessage = 54,
  Data = 213,
  ApplicationVersion = 235,
  Signature = 239,
  AuthKey = 240,
  AuthID = 241,
  ActorProperties = 249,
};

// Travels as one byte under ErrorType. GMListener casts it unchecked, so a byte outside 31 to 35
// still reaches the handlers, as a value without a name; a switch over this type needs a default.
NAMED_ENUM_OF(GameLogicErrorType, std::uint8_t, AuthError = 31, DataReadError = 32, DataBrokenError = 33,
              SaveError = 34, MultijoinError = 35)

// What a save changed. Main counters come as differences; the names with an underscore are keys inside their group.
NAMED_ENUM_OF(TarskUserSaveKeys, std::uint8_t, MainStat = 1, MainStat_Lvl = 2, MainStat_Exp = 3, MainStat_Vcur = 4,
              MainStat_Rcur = 5, MainStat_PVPcur = 6, MainStat_Room = 7, MainStat_Trop = 8, MainStat_SCur = 9,
              StatWeaponObjList = 10, StatPlayerTotal = 11, StatGameModeObjList = 12, StatMapObjList2Save = 13,
              uDaily = 20, uDaily_Exp = 21, uDaily_Kills = 22, uDaily_Flag = 23, uDaily_CapturePoint = 24,
              uDaily_Domination = 25, uDaily_NutShot = 26, uDaily_HeadShot = 27, uDaily_KillAssist = 28,
              uStatRating = 30, uStatRating_ExpBef = 31, uStatRating_Lvl = 32, uStatRating_Exp = 33,
              uStatRating_Kill = 34, uStatRating_Death = 35, uStatRatinh_PTime = 36, uClan = 40, uClan_Cid = 41,
              uClan_Exp = 42, Achievement = 50, AchievementString = 51, Events = 70, Inventory = 80, UsedGrenades = 81,
              UsedBoosters = 82)

// One achievement inside a save.
enum class TarskAchievementKey : std::uint8_t { Id = 1, Value = 2, Complete = 3 };

}  // namespace Vexil::Network::Nexar::GM

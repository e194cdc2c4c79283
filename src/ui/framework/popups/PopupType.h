#pragma once

#include "engine/reflect/Enum.h"

namespace GameUI {

// The layers of popups: a higher one hides those below it.
NAMED_ENUM(PopupPriority, Low = -1, Normal = 0, Critical = 1)

// Every popup of the game. The name is also that of its template in "Gui/Prefabs/Popups/".
NAMED_ENUM(PopupType, DailyRewardPopup = 2, ChangeNamePopup = 5, GameErrorPopup = 8, RespawnPopup = 9,
           BattleResultsPopup = 10, EnterBattlePopup = 13, WaitingPopup = 15, LeaveBattlePopup = 17,
           UpdateGamePopup = 18, NewLevelPopup = 19, RewardAchievmentPopup = 21, WaitingPlayerPopup = 23,
           ConnectSwitchAccountPopup = 24, DisconnectAccountPopup = 25, PromptPopup = 29, BankSetsPopup = 30,
           FindUserPopup = 33, LeagueUserActionPopup = 36, ClanChangeNameTagPopup = 41, ClanMemberOptionsPopup = 42,
           ClanEnterRequestPopup = 43, ClanAskBlueprintsPopup = 44, TMTabScorePopup = 47, KillerInfoPopup = 48,
           GameMenuPopup = 49, TMBattleShortResultPopup = 50, ChestInfoPopup = 52, TutorialMessagePopup = 53,
           BuyConsumableJexItemPopup = 54, PurchaseConfirmationPopup = 55, ChangeQuestPopup = 56,
           ClanChangeDescriptionPopup = 57, ClanCreatePopup = 58, RewardPopup = 59, SpecialOfferPopup = 60,
           RateUsPopup = 61, DMTabScorePopup = 62, DMBattleShortResultPopup = 63, HUDLayoutConstructorPopup = 64,
           SelectSquadGameModePopup = 65, SelectSquadMapPopup = 66, SelectSquadLobbyTypePopup = 67,
           BombModeHalfResultPopup = 68, BombModeChangingTeamPopup = 69, WaitingForEndOfRoundPopup = 70,
           UserReportingPopup = 71, UpgradePopup_Killstreak = 72, UpgradePopup_Wear = 73, UpgradePopup_Weapon = 74,
           RespawnPopup_DEATHMATCH_KNIVES = 75, LogInIOSPopup = 76, StartTutorialPromptPopup = 77, NewMedalPopup = 78,
           NewLeaguePopup = 79, NewAvailableEquipmentPopup = 80, RespawnPopup_GUN_GAME = 81, SeasonPassRewardPopup = 82,
           GGTabScorePopup = 83, GGBattleShortResultPopup = 84, SeasonLevelUpPopup = 85, NewLevelVideoPopup = 86,
           CompleteAchievmentsPopup = 87, PickWeaponModeTeamSwappingPopup = 93, OnlyTodayBankSetPopup = 94,
           BankSetPurchasedPopup = 162, InfoPopup = 166, FreeCurPopup = 168)

}  // namespace GameUI

#pragma once

#include <cstdint>

#include "engine/reflect/Enum.h"

namespace GameLogic::Reward {

// What a battle rewards. The names are parts of localisation terms.
NAMED_ENUM_OF(RewardType, std::uint8_t, KoefPremium = 0, Dead = 1, Kill = 2, KillAssist = 3, KillCabine = 4,
              KillEngine = 5, KillFirstBlood = 6, KillRevenge = 7, KillDomination = 8, KillGrenade = 9,
              KillWithKnife = 10, DeathByKnife = 17, Suicide = 18, KillX2 = 20, KillX3 = 21, KillX4 = 22, KillX5 = 23,
              KillX10 = 24, KillX15 = 25, KillX20 = 26, KillX25 = 27, KillX25More = 28, KillX2Cabine = 30,
              KillX3Cabine = 31, KillX4Cabine = 32, KillX5Cabine = 33, KillX10Cabine = 34, KillX15Cabine = 35,
              KillX20Cabine = 36, KillX25Cabine = 37, KillX25MoreCabine = 38, KillX2Engine = 40, KillX3Engine = 41,
              KillX4Engine = 42, KillX5Engine = 43, KillX10Engine = 44, KillX15Engine = 45, KillX20Engine = 46,
              KillX25Engine = 47, KillX25MoreEngine = 48, EndRoundDM = 50, End1stDM = 61, End2stDM = 62, End3stDM = 63,
              End4stDM = 64, End5stDM = 65, End6stDM = 66, End7stDM = 67, End8stDM = 68, EndRoundTeam = 70,
              EndRoundWinTeam = 71, End1stTeamWin = 80, End2stTeamWin = 81, End3stTeamWin = 82, End4stTeamWin = 83,
              End5stTeamWin = 84, End1stTeamLose = 85, End2stTeamLose = 86, End3stTeamLose = 87, End4stTeamLose = 88,
              End5stTeamLose = 89, End1stTeamDraw = 90, End2stTeamDraw = 91, End3stTeamDraw = 92, End4stTeamDraw = 93,
              End5stTeamDraw = 94, LeaveBattle = 100, UseKillstrike = 110, ControlPointCapture = 111,
              ControlPointRelease = 112, BombDeployed = 113, BombDefused = 114, GunGameLvlUp = 117,
              GunGameLvlDown = 118)

}  // namespace GameLogic::Reward

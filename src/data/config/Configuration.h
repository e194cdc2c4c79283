#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "data/catalogue/ShopCost.h"
#include "engine/reflect/Enum.h"

namespace GameLogic::JSON {
struct JSON_FrontConfig;
}

// How bots are driven; rooms carry it.
NAMED_ENUM(BattleAIMode, None, SinglePlayerAI, MultiPlayerAI, ServerAI)

// A value with its default: Name() reads it, SetName(value) changes it. A FIXED one is changed by the web server's list
// alone, or never.
#define TUNABLE(Type, Name, ...)             \
 public:                                     \
  static void Set##Name(const Type& value) { \
    _##Name = value;                         \
  }                                          \
  FIXED(Type, Name, __VA_ARGS__)
#define FIXED(Type, Name, ...) \
 public:                       \
  static const Type& Name() {  \
    return _##Name;            \
  }                            \
                               \
 private:                      \
  inline static Type _##Name = __VA_ARGS__;

// The tunables of the whole client. The web server's list overwrites some at each start, the settings of each battle
// room others; what one room sets stays until the next one.
class Configuration {
  using Price = std::optional<ShopCost>;
  using Numbers = std::vector<int>;
  using Text = std::string;

 public:
  NAMED_ENUM_IN_CLASS(BuildType, None, Dev, Alpha, Beta, Release)
  enum class ServerType {
    Default = 1,
    DEV_LOCAL = 2,
    DEBUG_LOCAL = 3,
    VK = 4,
    OD = 5,
    MM = 6,
    FACEBOOK = 7,
    KONGREGATE = 8,
    DEV = 10
  };

  static constexpr float IMPACT_UPDATE_INTERVAL_FIRST_LOOK_SEC = 0.7f;
  static constexpr float IMPACT_UPDATE_INTERVAL_THIRD_LOOK_SEC = 0.7f;
  static constexpr float GrenadeAngle = 8;
  static constexpr float GrenadeThrowSpeed = 2;
  static constexpr float BoosterSpeed = 1.2f;

  // Applies the web server's list of settings, in its order. What is no number counts as 0; a broken price is left out.
  static void Update(const std::vector<GameLogic::JSON::JSON_FrontConfig>& cnf);

  // ---- application, build and accounts
  // The version without its points, as a number; 0 when it has letters.
  static int ApplicationIntVersion();
  // From the last letter of the version.
  static enum BuildType GetBuildType();
  TUNABLE(ServerType, SType, ServerType::Default)
  TUNABLE(bool, EnableSubscription, true)
  TUNABLE(bool, EnableFirebase, true)           // the analytics and messaging service starts
  TUNABLE(bool, EnableFirebaseAnalytic, false)  // and takes events
  TUNABLE(bool, AdsEnableGDPR, false)           // the player agreed to personal adverts
  FIXED(bool, PlayerSecurity, false)
  TUNABLE(bool, EnableExternal, false)
  TUNABLE(bool, DebugVersion, false)
  TUNABLE(bool, DebugLoadManager, false)
  TUNABLE(bool, EnableMasterRL, true)

  // ---- adverts, sales and the question for a rating
  TUNABLE(int, AdsTimeoutRefresh, 60)  // minutes until the counters restart
  // How many in that time, by network and by place.
  TUNABLE(int, AdsOrvelMaxCount, 5)
  TUNABLE(int, AdsGoogleMaxCount, 5)
  TUNABLE(int, AdsHuaweiMaxCount, 5)
  TUNABLE(int, AdsPlaceVideoChest, 6)
  TUNABLE(int, AdsPlaceVideoSupplyChest, 6)
  TUNABLE(int, AdsPlaceChangeContract, 3)
  TUNABLE(int, AdsPlaceLeaveBattle, 1)
  TUNABLE(int, AdsPlaceFreeGold, 6)
  TUNABLE(int, AdsPlaceBattleRewardX2, 2)
  TUNABLE(int, AdsPlaceUpgradeKillstrike, 5)
  TUNABLE(int, AdsPlaceIapPromo, 1)
  TUNABLE(int, AdsPlaceLevelUp, 6)
  TUNABLE(int, AdsPlaceFreePVPCur, 2)
  TUNABLE(bool, AdsRewardX2Enable, true)          // double the battle's reward for an advert
  TUNABLE(int, ADSUpgradeTimeDecreaseMinutes, 0)  // that an advert takes off an upgrade
  TUNABLE(int, SaleDurationSec, 0)
  TUNABLE(int, UserLvlToShowRateUs, 3)
 public:
  static bool EnabledRateUs() { return UserLvlToShowRateUs() > 0; }

  // ---- prices; none until the server tells them
  FIXED(int, CLEAR_STATS_COST, 100)  // gold
  FIXED(Price, CHANGE_NAME_COST, std::nullopt)
  FIXED(Price, SecondUserKitSlotPrice, std::nullopt)
  FIXED(Price, ThirdUserKitSlotPrice, std::nullopt)
  FIXED(Price, FourthUserKitSlotPrice, std::nullopt)
  TUNABLE(Price, ClanCreationCost, std::nullopt)
  TUNABLE(Price, ClanNameTagChangingCost, std::nullopt)

  // ---- player levels for parts of the game; clans and squads
  TUNABLE(int, MinLevelToCreateClan, 5)
  TUNABLE(int, MinLevelToEnterClan, 5)
 public:
  static int MinLevelToUseSquads() { return MinLevelToEnterClan(); }
  FIXED(int, MinLevelToUseFriends, 3)
  TUNABLE(int, MinLevelToUseBlackMarket, 3)
  TUNABLE(int, MinLevelToUseLeagerboards, 5)
  TUNABLE(int, MinSecBetweenBlueprintsRequestsInClan, 28800)
  TUNABLE(int, BlueprintsCountByOneRequest, 10)
  TUNABLE(int, MaxBlueprintDonationCount, 2)  // of one member for one request
  TUNABLE(int, OpenedSquadCapacityDM, 4)      // all against all
  TUNABLE(int, OpenedSquadCapacityTM, 2)      // in teams
  TUNABLE(int, PrivateSquadCapacity, 8)
  TUNABLE(int, SquadSentInvitationLifeTime, 15)  // seconds
  FIXED(int, MAX_EXP, 0)

  // ---- finding a battle; times in seconds, pings in milliseconds
  FIXED(int, GAME_SRV_MAX_PING, 1000)
  FIXED(int, TimeoutSingleRoom, 30)
  FIXED(int, FindRoomIterationCount, 5)
  FIXED(int, FindRoomIterationTimeout, 2)
  FIXED(int, JoinToPlayRoomTimeoutSec, 60)
  FIXED(int, JoinToPlayRoomTimeoutSecBombMode, 25)
  FIXED(float, DelaySecBeforeBattleServerInfoStartedToUpdate, 1)
  FIXED(int, RefreshBattleServerAttemptsCount, 3)
  FIXED(float, TimoutSecForGetBattleServerInfoResponse, 3)
  TUNABLE(bool, AllowSwitchGameLogicServerOnStucking, true)
  // Ascending steps of the connection's indicator.
  FIXED(Numbers, PingLevelValues, {300, 350, 450})
  FIXED(Numbers, LagLevelValues, {20, 40, 60})
 public:
  static int MaxSuitablePingForBattle() { return PingLevelValues().front(); }
  static int MaxSuitableLagForBattle() { return LagLevelValues().front(); }

  // ---- bots
  TUNABLE(int, AIEnableUserLevel, 0)   // players up to it join rooms of bots; 0 = nobody
  TUNABLE(bool, AIBattleOnIdle, true)  // who waited in vain plays against bots
  TUNABLE(bool, LocalBotTransformViaNet, false)
  TUNABLE(bool, NewAISystem, true)
  TUNABLE(int, AiBotDegradationLevel, 5)
  TUNABLE(bool, BotUseWeaponRangeForAttack, false)
  TUNABLE(bool, BotUseSpreadModification, false)
  FIXED(BattleAIMode, DefaultAIModeForAIBattleOnIdle, BattleAIMode::SinglePlayerAI)
  FIXED(BattleAIMode, DefaultAIModeForFirstBattles, BattleAIMode::SinglePlayerAI)

  // ---- movement, its way over the network, and the return to a battle
  TUNABLE(int, MoveRotationDataSendKoef, 10)  // times the pitch before it is packed
  TUNABLE(int, MotorPrediction, 10)           // milliseconds
  TUNABLE(float, MotorPredictionSmooth, 0.25f)
  FIXED(float, MoveSpeedSqrThreashold, 0.16f)
  TUNABLE(float, RunOnDelay, 0.9f)
  TUNABLE(int, StunningTime, 0)
  TUNABLE(bool, MoveSimple, false)
  TUNABLE(bool, MoveShotForce, false)  // shots and explosions push players
  TUNABLE(bool, IsJumpingAllowed, false)
  TUNABLE(bool, IsCrouchingAllowed, false)
  TUNABLE(bool, EnableTeammateCollider, false)
  TUNABLE(bool, EnableEnemyCollider, true)
  TUNABLE(float, MaxDepenetrationVelocity, 2)
  FIXED(float, KnifeSpeed, 1)
  TUNABLE(float, KillStreakSpeed, 1)
  TUNABLE(std::int16_t, RespawnPremim, 5)  // seconds
  TUNABLE(std::int16_t, RespawnNormal, 10)
  TUNABLE(int, RespawnDelay, 4)  // length of the effect
  TUNABLE(float, GamePauseTime, 11)

  // ---- weapons, grenades, what is dropped, killstreaks
  // Whether the player's own choice counts.
  TUNABLE(bool, CanUserChangeAutoShot, true)
  TUNABLE(bool, CanUserChangeWeaponAutoSwitch, true)
  TUNABLE(bool, NewRecoilSystem, false)
  TUNABLE(float, JumpSpread, 0)
  TUNABLE(float, SniperDelayNegative, 0.5f)
  TUNABLE(float, ZoomSniper, 0.2f)
  TUNABLE(float, WeaponAwaySpeed, 10)
  TUNABLE(float, WeaponGetSpeed, 1)
  TUNABLE(bool, EnableWeaponInspect, true)
  FIXED(bool, AimFullPointRaycast, true)
  FIXED(bool, LaserTraceObstacles, false)
  TUNABLE(bool, GrenadeActivation, false)
  TUNABLE(float, GrenadeActivationRaidus, 1.8f)
  TUNABLE(float, GrenadeDistance, 20)
  TUNABLE(float, GrenadeGravityInUnits, 0.17f)
  TUNABLE(float, GrenadeSpeedPercentAfterReflection, 0.35f)
  TUNABLE(float, GrenadeMinSpeedToSleep, 0.2f)
  TUNABLE(int, GrenadePointsToFlightDurationRatio, 100)  // milliseconds for each point of the path
  TUNABLE(float, RocketActivationSqrRadius, 4)
  TUNABLE(float, DroppedWpnGravity, 0.04f)
  TUNABLE(float, DroppedWpnBounce, 0.35f)
  FIXED(std::int64_t, DropUpdateTime, 250)
  TUNABLE(float, DropRadius, 3.5f)
  TUNABLE(float, DropShowRadius, 4)
  TUNABLE(std::int64_t, KillStreakPlaceDelay, 500)
  TUNABLE(std::int64_t, TurretFireDelay, 500)

  // ---- cameras and views
  TUNABLE(float, CameraWalkShake, 1)
  TUNABLE(float, CameraWeaponWalkShake, 1)
  TUNABLE(float, CameraWeaponRunShake, -1)
  TUNABLE(float, CameraWeaponWalkShakeSpeed, 1)
  TUNABLE(float, CameraWeaponRunShakeSpeed, 1.5f)
  TUNABLE(bool, ShakeCameraOnShotMe, false)
  TUNABLE(bool, ShakeCameraOnShot, true)
  TUNABLE(float, SpecCamKillerSwitchDelay, 1.9f)  // seconds until the camera turns to the killer
  TUNABLE(bool, IsThirdLookShellEffectAllowed, true)
  TUNABLE(bool, LoadingSkinByMaterial, true)
  TUNABLE(bool, LoadingTextureViewByMaterial, false)
  TUNABLE(bool, EnableRuntimeTextures, true)
  TUNABLE(Text, DefaultMaskSystemName, "gasmask_modern")
  TUNABLE(bool, UseAnimationOnDeath, false)
  FIXED(Text, DeathAnimationName, "death_front")
  // In the menu, with the weapon in hand.
  TUNABLE(Numbers, AllowedIdleAnimations, {})
 public:
  static Numbers GetAllowedMenuAnimationsByWeaponName(std::string_view weaponSystemName);

  // ---- what the screen shows in a battle
  TUNABLE(bool, HasTargetRedCrosshair, false)
  TUNABLE(float, PlayerHPAndEnergyProgressBarsFadingSpeed, 1)
  TUNABLE(float, PlayerHPAndEnergyProgressBarsFadingDelaySec, 0.5f)
  FIXED(float, FaderInDuration, 0.2f)
  FIXED(float, FaderOutDuration, 0.2f)
  FIXED(float, AimOverlayRecoilAdd, 0)
  FIXED(float, AimOverlayReturnSpeed, 2.5f)
  FIXED(float, AimOverlayRecoilSpeed, 10)
  // Rooms still send it; the radar is always there.
  FIXED(bool, EnableRadar, true)
 public:
  // A room may send it, but cannot switch the radar off.
  static void SetEnableRadar(bool) {}
};

#undef TUNABLE
#undef FIXED

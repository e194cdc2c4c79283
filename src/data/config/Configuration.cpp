/*
 * Holds the application's settings and overwrites them with what the server sends. Update maps
 * each numeric id to a field and parses the text according to that field's type: number, flag or
 * price. Settings that the server doesn't send keep their present value. The version helpers read
 * the application's version text, and the menu animations are chosen by weapon name.
 */
#include "data/config/Configuration.h"

#include <variant>

#include "data/json/BaseLists.h"
#include "engine/core/App.h"
#include "engine/core/Log.h"
#include "engine/json/Json.h"
#include "engine/math/Scalars.h"
#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"
#include "foundation/ExceptionAnalytic.h"

// Joins the digits without padding, so "1.20.3" becomes 1203 and "1.2.10" becomes 1210. Text that
// can't be parsed gives 0.
int Configuration::ApplicationIntVersion() {
  return engine::Parse<int>(engine::ReplaceAll(engine::App::Version(), ".", "")).value_or(0);
}

// Just the last character counts: "1.20.3b" is a beta, "1.20.3" a release. An empty version is
// replaced by '\0' first, because back() must not be called on an empty string.
enum Configuration::BuildType Configuration::GetBuildType() {
  const std::string version = engine::App::Version();
  switch (version.empty() ? '\0' : version.back()) {
    case '\0':
      return BuildType::None;
    case 'a':
    case 'A':
      return BuildType::Alpha;
    case 'b':
    case 'B':
      return BuildType::Beta;
    case 'd':
    case 'D':
      return BuildType::Dev;
    default:
      return BuildType::Release;
  }
}

// The two named weapons go without animation 1. The name has to match exactly, including case.
std::vector<int> Configuration::GetAllowedMenuAnimationsByWeaponName(std::string_view weaponSystemName) {
  if (weaponSystemName == "SG_BeneliNova" || weaponSystemName == "SR_SteyrScour") {
    return {0, 2};
  }
  return {0, 1, 2};
}

namespace {

// Signed numbers, so that Update can check them before they become the unsigned amounts of a
// price.
struct JSON_ConfCost {
  int vcur = 0;
  int rcur = 0;
  FIELDS(vcur, rcur)
};

}  // namespace

// The table is built once and holds pointers to the static fields. The type of the pointer decides
// how a value is parsed, so a new setting needs just a line here if it is an int, a bool or a
// Price.
void Configuration::Update(const std::vector<GameLogic::JSON::JSON_FrontConfig>& cnf) {
  // By the id that the server gives them.
  static const std::unordered_map<int, std::variant<int*, bool*, Price*>> settings{
      {10, &_CLEAR_STATS_COST},
      {20, &_CHANGE_NAME_COST},
      {46, &_TimeoutSingleRoom},
      {47, &_JoinToPlayRoomTimeoutSec},
      {48, &_FindRoomIterationCount},
      {49, &_FindRoomIterationTimeout},
      {50, &_GAME_SRV_MAX_PING},
      {51, &_MAX_EXP},
      {60, &_SecondUserKitSlotPrice},
      {61, &_ThirdUserKitSlotPrice},
      {62, &_FourthUserKitSlotPrice},
      {70, &_SaleDurationSec},
      {71, &_UserLvlToShowRateUs},
      {72, &_EnableFirebase},
      {75, &_OpenedSquadCapacityTM},
      {80, &_AdsTimeoutRefresh},
      {81, &_AdsOrvelMaxCount},
      {82, &_AdsGoogleMaxCount},
      {84, &_AdsRewardX2Enable},
      {85, &_AdsHuaweiMaxCount},
      {89, &_AdsTimeoutRefresh},
      {90, &_ADSUpgradeTimeDecreaseMinutes},
      {91, &_AdsPlaceVideoChest},
      {92, &_AdsPlaceVideoSupplyChest},
      {93, &_AdsPlaceChangeContract},
      {94, &_AdsPlaceLeaveBattle},
      {95, &_AdsPlaceFreeGold},
      {96, &_AdsPlaceBattleRewardX2},
      {97, &_AdsPlaceUpgradeKillstrike},
      {98, &_AdsPlaceIapPromo},
      {99, &_AdsPlaceLevelUp},
      {100, &_AdsPlaceFreePVPCur},
      {101, &_NewAISystem},
      {102, &_EnableSubscription},
      {110, &_ClanCreationCost},
      {111, &_ClanNameTagChangingCost},
      {112, &_MinLevelToCreateClan},
      {113, &_MinLevelToEnterClan},
      {114, &_MinSecBetweenBlueprintsRequestsInClan},
      {115, &_BlueprintsCountByOneRequest},
      {116, &_MaxBlueprintDonationCount},
      {149, &_UseAnimationOnDeath},
      {151, &_AIBattleOnIdle},
      {152, &_AIEnableUserLevel},
      {153, &_LocalBotTransformViaNet},
  };
  for (const GameLogic::JSON::JSON_FrontConfig& entry : cnf) {
    const auto setting = settings.find(entry.i);
    if (setting == settings.end()) {
      // Ids that aren't in the table are ignored, so the server may send more settings than are
      // used here.
      continue;
    }
    // Text that is no number counts as 0 and overwrites the old value: an int becomes 0 and a flag
    // false. For a flag only 1 means true, so "2" switches it off. Prices don't use this number.
    const int number = engine::Parse<int>(entry.v).value_or(0);
    if (int* const* value = std::get_if<int*>(&setting->second)) {
      **value = number;
    } else if (bool* const* flag = std::get_if<bool*>(&setting->second)) {
      **flag = number == 1;
    } else {
      // Unlike a number, a price that can't be read keeps its old value. The error is caught for
      // each entry, so that one bad price doesn't stop the settings after it from being applied.
      try {
        if (const std::optional<JSON_ConfCost> cost = engine::Json::Read<JSON_ConfCost>(entry.v)) {
          *std::get<Price*>(setting->second) =
              ShopCost(engine::Checked<std::uint32_t>(cost->vcur), engine::Checked<std::uint32_t>(cost->rcur));
        }
      } catch (const engine::Error& error) {
        ExceptionAnalytic::Instance().AddException("[Configuration.Update] Can't read the price of setting {0}: {1}",
                                                   entry.i, error.Message());
      }
    }
  }
  // Logged after the loop and through the getters, so it shows the values now in effect, including
  // those that the server didn't send.
  engine::Log::Info(Format(
      "[Configuration.Update]\n\tGAME_SRV_MAX_PING={0}, MinLevelToCreateClan={1}, MinLevelToEnterToClan={2},"
      "\n\tMinSecBetweenBlueprintsRequestsInClan={3}, BlueprintsCountByOneRequest={4}, MaxBlueprintDonationCount={5}, "
      "RCurSaleDuration={6}\n\tUserLvlToShowRateUs={7}, SquadCapacity={8},"
      "\n\tAIEnableUserLevel={9}, AIBattleOnIdle={10}, EnableFirebase={11}, AllowSwitchGameLogicServerOnStucking={12}",
      GAME_SRV_MAX_PING(), MinLevelToCreateClan(), MinLevelToEnterClan(), MinSecBetweenBlueprintsRequestsInClan(),
      BlueprintsCountByOneRequest(), MaxBlueprintDonationCount(), SaleDurationSec(), UserLvlToShowRateUs(),
      OpenedSquadCapacityDM(), AIEnableUserLevel(), AIBattleOnIdle(), EnableFirebase(),
      AllowSwitchGameLogicServerOnStucking()));
}

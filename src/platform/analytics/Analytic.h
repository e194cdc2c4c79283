#pragma once

#include <cstdint>
#include <string>

#include "data/catalogue/ItemTypes.h"
#include "data/config/GameModeType.h"
#include "engine/services/Analytics.h"
#include "foundation/Singleton.h"
#include "platform/analytics/WorkingTime.h"

namespace Vexil::Analytic {

// Where the game reports what players do, one function for each kind of event.
class Analytic : public Singleton<Analytic> {
  using Text = std::string;

 public:
  // ---- the first run of a new player, from the first scene to the first battle; nothing is sent once it is complete
  NAMED_ENUM_IN_CLASS(FirstEntranceStep, PreLoadScene, FirstLoading, BattleTutorialStep, MenuTutorialStep,
                      LoadingBattle, Complete)
  static void AddFirstEntranceEvent(FirstEntranceStep step, const Text& value);

  // ---- menus
  static void ClickMap(const Text& page, const Text& category);

  // ---- purchases
  static void BuyWeapon(const Text& systemName, int weapon_id);
  static void BuyWeaponUpgrade(const Text& systemName, int weapon_id);
  static void BuyWeaponPart(const Text& systemName, int weaponPart_id);
  static void BuyWear(const Text& systemName, int wear_id);
  static void BuyWearUpgrade(const Text& systemName, int wear_id);
  static void CraftBlueprint(int bp_id, JexItemType it, int item_id, const Text& item_sname);
  // The type is a Chests::ChestType.
  static void BuyChest(int chestType, int chest_id);
  static void OpenChest(int chestType, int chest_id);
  static void BuyPremium(int premiumId, DurationType durationType);
  static void BuyAbility(std::uint32_t ability_id, std::int16_t ability_lvl);
  static void BuyEnhancer(int enhancer_id, DurationType durationType);
  static void BuyTaunt(int taunt_id, DurationType durationType);
  static void BuyGrenades(int grenadeID, int count);
  static void BuyBoosters(int boosterID, int count);
  static void BuyAssemblage(std::uint16_t assemblage_id);
  static void BuyBankPackage(int pack_id);
  static void BuyBankMoney(const Text& money_id);
  static void BuyBattlePass();

  // ---- battles
  static void MatchMakingWorkingTime(WorkingTime workingTimeType);
  static void MapStarted(const Text& map_name, GameModeType mode);
  static void MapEnded(const Text& map_name, GameModeType mode);
  // The count of the other players; -1 when there was no battle yet.
  static void MapLeaved(const Text& map_name, GameModeType mode, int playersCount);
  // The ids of what the selected kit holds.
  static void WeaponStarted();
  static void WearStarted();

  // ---- progress
  static void CompleteAchievement(int achievement_id);
  static void LevelUp(int level);
  // New minus old balance of the soft currency.
  static void ChangeVCur(int diff);
  static void TutorialBegin();
  static void TutorialComplete();
  static void PostScore(int level, int score);
  // The whole days since the player's first entrance.
  static void RetentionDay(int day, int level);
  static void SessionDuration(int duration, int retentionDay);
  static void NeedUpdateGame(const Text& version);

  // To that of the player; before the first event and with each profile.
  static void UpdateUserID();
  Analytic() { UpdateUserID(); }

 private:
  static void AddEvent(const Text& eventName, const engine::AnalyticsValues& values = {});
};

}  // namespace Vexil::Analytic

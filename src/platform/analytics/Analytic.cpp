/*
 * Turns what players do into named events with short keys and hands them to up to three receivers.
 * AddEvent serves the engine's analytics and Huawei, while Firebase is reached through calls of
 * its own. Some functions therefore use just AddEvent, some just the Firebase and Huawei calls,
 * and a few use both. WithLevel adds the player's level to the values before they are sent, and
 * the kit and the level are read from LocalUser at the moment of the call.
 */
#include "platform/analytics/Analytic.h"

#include "data/catalogue/Wear.h"
#include "engine/core/Log.h"
#include "engine/settings/Settings.h"
#include "engine/text/Format.h"
#include "platform/analytics/FirebaseAnalytic.h"
#include "platform/analytics/HuaweiAnalytic.h"
#include "profile/LocalUser.h"
#include "profile/UserKit.h"

namespace Vexil::Analytic {
namespace {

using Values = engine::AnalyticsValues;

// Its presence alone tells that the first run is complete; the stored number isn't read here.
constexpr const char* FIRST_ENTRANCE_PREFS_KEY = "Analytic_FIRST_ENTRANCE_PREFS_KEY";

// Most events tell the player's level first.
Values WithLevel(const Values& values = {}) {
  // The level goes in first, so a caller's own value under uLvl would replace it.
  Values all = {{"uLvl", LocalUser::Level()}};
  for (const auto& [name, value] : values) {
    all[name] = value;
  }
  return all;
}

HuaweiAnalytic& Huawei() {
  return HuaweiAnalytic::Instance();
}

}  // namespace

void Analytic::AddEvent(const Text& eventName, const Values& values) {
  // Called for its side effect: the constructor runs UpdateUserID, so the receivers know the user
  // before the first event. For this reason UpdateUserID must not send events itself, or it would
  // come back here while the instance is still being built.
  Instance();
  Huawei().AddEvent(eventName, values);
  const engine::Analytics::Result result = engine::Analytics::Instance().Send(eventName, values);
  // A refused event is logged and dropped; nothing here sends it again.
  if (result != engine::Analytics::Result::Ok) {
    engine::Log::Warning(Format("[Analytic] {0} wasn't taken: {1}", eventName, result));
  }
}

void Analytic::UpdateUserID() {
  // Both receivers get the same text, so that their records of one player can be matched.
  const Text id = std::to_string(LocalUser::UserID());
  engine::Analytics::Instance().SetUser(id);
  Huawei().SetUserID(id);
}

void Analytic::AddFirstEntranceEvent(FirstEntranceStep step, const Text& value) {
  if (engine::Settings::Has(FIRST_ENTRANCE_PREFS_KEY)) {
    return;
  }
  // The mark is written after the check above, so the Complete event itself still goes out. Any
  // step after it, also in a later run of the game, stops at the check.
  if (step == FirstEntranceStep::Complete) {
    engine::Settings::SetInt(FIRST_ENTRANCE_PREFS_KEY, 1);
  }
  AddEvent(Format("FE_{0}", step), {{"vl", value}});
}

void Analytic::ClickMap(const Text& page, const Text& category) {
  // Page and category are both in the name and in the values: page shop with category hats gives
  // KM_shop_hats, with p=shop and c=hats.
  AddEvent(Format("KM_{0}_{1}", page, category), {{"p", page}, {"c", category}});
}

void Analytic::BuyWeapon(const Text& systemName, int weapon_id) {
  // The weapon and wear events share the keys sn and id, so the event name alone tells what kind
  // of item the id belongs to.
  AddEvent("buyWeapon", WithLevel({{"sn", systemName}, {"id", weapon_id}}));
}
void Analytic::BuyWeaponUpgrade(const Text& systemName, int weapon_id) {
  AddEvent("buyWeaponUpgrade", WithLevel({{"sn", systemName}, {"id", weapon_id}}));
}
void Analytic::BuyWeaponPart(const Text& systemName, int weaponPart_id) {
  AddEvent("buyWeaponPart", WithLevel({{"sn", systemName}, {"id", weaponPart_id}}));
}
void Analytic::BuyWear(const Text& systemName, int wear_id) {
  AddEvent("buyWear", WithLevel({{"sn", systemName}, {"id", wear_id}}));
}
void Analytic::BuyWearUpgrade(const Text& systemName, int wear_id) {
  AddEvent("buyWearUpgrade", WithLevel({{"sn", systemName}, {"id", wear_id}}));
}
void Analytic::CraftBlueprint(int bp_id, JexItemType it, int item_id, const Text& item_sname) {
  // Two ids travel here: id is the blueprint and iid the item; sn is the name of the item, not of
  // the blueprint.
  AddEvent("craftBlueprint", WithLevel({{"id", bp_id}, {"it", NameOf(it)}, {"iid", item_id}, {"sn", item_sname}}));
}
void Analytic::BuyChest(int chestType, int chest_id) {
  AddEvent("buyChest", WithLevel({{"ct", chestType}, {"id", chest_id}}));
}
void Analytic::OpenChest(int chestType, int chest_id) {
  AddEvent("openChest", WithLevel({{"ct", chestType}, {"id", chest_id}}));
}
void Analytic::BuyPremium(int premiumId, DurationType durationType) {
  // Enumerators are sent by name, so renaming one changes the values that the receivers get.
  AddEvent("buyPremium", WithLevel({{"id", premiumId}, {"dur", NameOf(durationType)}}));
}
void Analytic::BuyAbility(std::uint32_t ability_id, std::int16_t ability_lvl) {
  AddEvent("buyAbility", WithLevel({{"id", ability_id}, {"lvl", ability_lvl}}));
}
void Analytic::BuyEnhancer(int enhancer_id, DurationType durationType) {
  AddEvent("buyEnhancer", WithLevel({{"id", enhancer_id}, {"dur", NameOf(durationType)}}));
}
void Analytic::BuyTaunt(int taunt_id, DurationType durationType) {
  AddEvent("buyTaunt", WithLevel({{"id", taunt_id}, {"dur", NameOf(durationType)}}));
}
void Analytic::BuyGrenades(int grenadeID, int count) {
  // Unlike most purchases, grenades and boosters are sent without the level, and their count goes
  // as text.
  AddEvent("buyGrenades", {{"id", grenadeID}, {"cnt", std::to_string(count)}});
}
void Analytic::BuyBoosters(int boosterID, int count) {
  AddEvent("buyBoosters", {{"id", boosterID}, {"cnt", std::to_string(count)}});
}
void Analytic::BuyAssemblage(std::uint16_t assemblage_id) {
  AddEvent("buyAssemblage", WithLevel({{"id", assemblage_id}}));
}
void Analytic::BuyBankPackage(int pack_id) {
  AddEvent("buyBankPackage", WithLevel({{"id", pack_id}}));
}
void Analytic::BuyBankMoney(const Text& money_id) {
  AddEvent("buyBankMoney", WithLevel({{"id", money_id}}));
}
void Analytic::BuyBattlePass() {
  AddEvent("BuyBattlePass");
  // AddEvent doesn't reach Firebase, so it needs this call of its own.
  FirebaseAnalytic::BuyBattlePass();
  Huawei().BuyBattlePass();
}

void Analytic::MatchMakingWorkingTime(WorkingTime workingTimeType) {
  AddEvent("MatchMakingWorkingTime", {{"wtt", NameOf(workingTimeType)}});
}
// Logged as errors, so that every report of a player holds them.
void Analytic::MapStarted(const Text& map_name, GameModeType mode) {
  engine::Log::Error(Format("[Analytics.MapStarted] map_name={0}, mode={1}", map_name, mode));
  AddEvent("mapStarted", WithLevel({{"name", map_name}, {"mode", NameOf(mode)}}));
}
void Analytic::MapEnded(const Text& map_name, GameModeType mode) {
  engine::Log::Error(Format("[Analytics.MapEnded] map_name={0}, mode={1}", map_name, mode));
  AddEvent("mapEnded", WithLevel({{"name", map_name}, {"mode", NameOf(mode)}}));
}
void Analytic::MapLeaved(const Text& map_name, GameModeType mode, int playersCount) {
  engine::Log::Error(
      Format("[Analytics.MapLeaved] map_name={0}, mode={1}, playersCount={2}", map_name, mode, playersCount));
  // The event is called mapLeave, unlike the function. A count of -1 is passed on as the text
  // "-1".
  AddEvent("mapLeave",
           WithLevel({{"name", map_name}, {"mode", NameOf(mode)}, {"pCount", std::to_string(playersCount)}}));
}

void Analytic::WeaponStarted() {
  // Without a selected kit no event is sent at all, rather than an empty one.
  if (const std::shared_ptr<UserKit> kit = LocalUser::SelectedKit()) {
    Values weapons;
    // Slots are numbered from 1 and the last one is included: a kit with three slots fills w1, w2
    // and w3.
    for (int slot = 1; slot <= kit->WeaponSlot().SlotsCount(); ++slot) {
      weapons[Format("w{0}", slot)] = kit->WeaponSlot().GetSlotID(slot);
    }
    AddEvent("weaponStarted", WithLevel(weapons));
  }
}
void Analytic::WearStarted() {
  // The names on the left become the keys of the event; each is paired with the type that is
  // looked up in the kit's view.
  static constexpr std::pair<const char*, JexWearType> PLACES[] = {
      {"hat", JexWearType::Hats},      {"head", JexWearType::Heads},         {"mask", JexWearType::Masks},
      {"gloves", JexWearType::Gloves}, {"shirt", JexWearType::Shirts},       {"pants", JexWearType::Pants},
      {"boots", JexWearType::Boots},   {"backpack", JexWearType::Backpacks}, {"other", JexWearType::Others}};
  if (const std::shared_ptr<UserKit> kit = LocalUser::SelectedKit()) {
    Values wears;
    for (const auto& [name, type] : PLACES) {
      const std::shared_ptr<Wear> wear = kit->View()[type];
      // An empty place and a wear that isn't bought both give 0, so every key is present in each
      // event. The null check has to come first.
      wears[name] = wear != nullptr && wear->IsBuyed() ? wear->ItemID() : 0;
    }
    AddEvent("wearStarted", WithLevel(wears));
  }
}

// Its readers know it by this name.
void Analytic::CompleteAchievement(int achievement_id) {
  AddEvent("wearStarted", WithLevel({{"id", achievement_id}}));
}

// This and the progress functions below it go straight to Firebase and Huawei without AddEvent, so
// the engine's analytics doesn't get them, except for NeedUpdateGame.
void Analytic::LevelUp(int level) {
  engine::Log::Info(Format("[Analytic.LevelUp] lvl:{0}", level));
  FirebaseAnalytic::LevelUp(level);
  Huawei().LevelUp(level);
}
void Analytic::ChangeVCur(int diff) {
  engine::Log::Info(Format("[Analytic.ChangeVCur] diff:{0}", diff));
  // An unchanged balance is logged but not reported. Going from 100 to 120 reports 20, and going
  // from 120 to 90 reports -30; Firebase then chooses between earning and spending by the sign.
  if (diff != 0) {
    FirebaseAnalytic::ChangeVCur(diff);
    Huawei().ChangeVCur(diff);
  }
}
void Analytic::TutorialBegin() {
  FirebaseAnalytic::TutorialBegin();
  Huawei().TutorialBegin();
}
void Analytic::TutorialComplete() {
  FirebaseAnalytic::TutorialComplete();
  Huawei().TutorialComplete();
}
void Analytic::PostScore(int level, int score) {
  FirebaseAnalytic::PostScore(level, score);
  Huawei().PostScore(level, score);
}
void Analytic::RetentionDay(int day, int level) {
  FirebaseAnalytic::RetentionDay(day, level);
  Huawei().RetentionDay(day, level);
}
// The duration is one of the fixed marks of the SessionDuration component, in seconds, not the
// exact time played.
void Analytic::SessionDuration(int duration, int retentionDay) {
  FirebaseAnalytic::SessionDuration(duration, retentionDay);
  Huawei().SessionDuration(duration, retentionDay);
}
void Analytic::NeedUpdateGame(const Text& version) {
  AddEvent("NeedUpdateGame", {{"ver", version}});
  FirebaseAnalytic::NeedUpdateGame(version);
  Huawei().NeedUpdateGame(version);
}

}  // namespace Vexil::Analytic

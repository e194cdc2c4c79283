/*
 * Tests the records of the server's answers through their reflection data, without a hand-written
 * sample for each. A record is filled with values that differ from the defaults, written as JSON
 * and read again; then its keys are damaged one at a time, and the rest must survive. Since this
 * sees only members named in FIELDS, a compile-time count of the real members is compared with the
 * named ones first. Further tests fix single keys, defaults and texts.
 */
#include <set>

#include "data/json/Auth.h"
#include "data/json/Bank.h"
#include "data/json/BaseLists.h"
#include "data/json/Clans.h"
#include "data/json/Inventory.h"
#include "data/json/Progression.h"
#include "engine/json/Json.h"
#include "server/Json.h"
#include "tests/support/Support.h"

namespace {

using namespace GameLogic::JSON;
using engine::Json;
using engine::TypeInfo;
using testing::IsEmpty;

// Gives every member, also of the records inside, a value that is never the default one.
void Fill(const TypeInfo& type, void* value) {
  switch (type.Is) {
    case TypeInfo::Kind::Bool:
      *static_cast<bool*>(value) = true;
      break;
    case TypeInfo::Kind::Integer:
    case TypeInfo::Kind::Enum:
      // SetInteger goes through the type, because integers and enums differ in width and a plain
      // write of an int could overrun a smaller member.
      type.SetInteger(value, 7);
      break;
    case TypeInfo::Kind::Float:
      *static_cast<float*>(value) = 2.5f;
      break;
    case TypeInfo::Kind::Text:
      *static_cast<std::string*>(value) = "text";
      break;
    case TypeInfo::Kind::Record:
      for (const engine::FieldInfo& field : type.Fields(value)) {
        Fill(*field.Type, field.Of(value));
      }
      break;
    default:  // a list or an optional value
      // Append makes one element and returns its place. KeysIn relies on this when it asks for
      // element 0.
      Fill(*type.Element(), type.Append(value));
  }
}

// Fits a member of any type: as many of them as a record takes, so many members it has.
struct Anything {
  template <class T>
  operator T() const {
    // The conversion is only named inside a requires expression, which is never executed. The
    // throw spares it a return value that it couldn't make for an arbitrary T.
    throw std::logic_error("It never becomes one");
  }
};
// Tries to build T from one more value at a time until that no longer compiles. A record with
// three members accepts one, two and three values but not four, so the result is 3. A base takes
// one value as well.
template <class T, class... Members>
constexpr std::size_t CountMembers() {
  if constexpr (requires { T{Members{}..., Anything{}}; }) {
    return CountMembers<T, Members..., Anything>();
  } else {
    return sizeof...(Members);
  }
}

// Finds the records, also those inside of others, with members that their FIELDS don't name.
class FieldCounter {
 public:
  template <class T>
  static void Check() {
    // A map also has a value_type, a pair, so it takes two steps: first to the pair and then,
    // through second_type, to the mapped value.
    if constexpr (requires { typename T::value_type; }) {  // a list, or what may be missing
      Check<typename T::value_type>();
    } else if constexpr (requires { typename T::second_type; }) {  // in a map
      Check<typename T::second_type>();
    } else if constexpr (engine::ReflectAccess::HasFields<T> && std::is_aggregate_v<T>) {
      T record{};
      FieldCounter counter;
      record.EachField(counter);
      EXPECT_EQ(counter._named, CountMembers<T>()) << "FIELDS of " << engine::DottedName(typeid(T));
    }
  }

  // The base of a record is told first, and counts as one member.
  template <class... Members>
  void operator()(const char*, Members&...) {
    // Each call replaces the number of the one before. For a base with 2 members and a record with
    // 4 of its own, the first call gives 2 and the second 4 + 1 = 5, the count that CountMembers
    // finds.
    _named = sizeof...(Members) + (_hasBase ? 1 : 0);
    _hasBase = true;
    (Check<Members>(), ...);
  }

 private:
  std::size_t _named = 0;
  bool _hasBase = false;
};

class RecordsTest : public test::EngineTest {
 protected:
  // Reads a full answer, and then that answer with each key of each record in it missing, null, and of another type.
  template <class T>
  void TryAll() {
    // Has to come first: Fill would never reach a member missing from FIELDS, and the comparisons
    // below would pass without it.
    FieldCounter::Check<T>();
    T record{};
    Fill(engine::TypeOf<T>(), &record);
    // Goes from JSON to the record and back, so that results are compared as trees and the records
    // need no comparison of their own.
    const auto read = [](const Tree& answer) { return Tree::parse(Json::Write(*Json::Read<T>(answer.dump()))); };
    const Tree full = Tree::parse(Json::Write(record));
    EXPECT_EQ(read(full), full);
    // A correct answer must be read without any message. This also empties the log.
    EXPECT_THAT(TakeLog(), IsEmpty()) << full;

    for (const Tree::json_pointer& key : KeysIn(engine::TypeOf<T>(), &record, Tree::json_pointer())) {
      const auto without = [&key](Tree answer) {
        answer[key.parent_pointer()].erase(key.back());
        return answer;
      };
      const Tree missing = read(without(full));
      // The filled value is never the default, so a result equal to the full one would mean that
      // the key isn't read at all.
      EXPECT_NE(missing, full) << key;
      // Apart from the one key, nothing else may have changed.
      EXPECT_EQ(without(missing), without(full)) << key;
      // The wrong values are null and something of the wrong shape: true where a list belongs, and
      // a list everywhere else. Both must count as if the key were missing.
      for (const Tree& wrong : {Tree(), full[key].is_array() ? Tree(true) : Tree::array({true})}) {
        Tree answer = full;
        answer[key] = wrong;
        EXPECT_EQ(read(answer), missing) << key << " = " << wrong;
      }
    }
    // The wrong types above may leave messages, and the next record expects an empty log.
    TakeLog();
  }

 private:
  using Tree = server::Json;

  // Each key of a kind of record once, however often that comes.
  std::vector<Tree::json_pointer> KeysIn(const TypeInfo& type, void* value, const Tree::json_pointer& place) {
    std::vector<Tree::json_pointer> keys;
    const auto add = [&keys](const std::vector<Tree::json_pointer>& more) {
      keys.insert(keys.end(), more.begin(), more.end());
    };
    // One element is enough, as Fill put just one into each list.
    if (type.Is == TypeInfo::Kind::List) {
      add(KeysIn(*type.Element(), type.At(value, 0), place / 0));
    } else if (type.Is == TypeInfo::Kind::Optional) {
      // An optional value has no level of its own in the JSON, so the place stays the same.
      add(KeysIn(*type.Element(), type.At(value, 0), place));
    } else if (type.Is == TypeInfo::Kind::Record && _tried.insert(&type).second) {
      for (const engine::FieldInfo& field : type.Fields(value)) {
        keys.push_back(place / field.Name);
        add(KeysIn(*field.Type, field.Of(value), place / field.Name));
      }
    }
    return keys;
  }

  // Kept across all TryAll calls of a test. A record inside many answers has its keys tried once,
  // while each answer is still read whole.
  std::set<const TypeInfo*> _tried;
};

TEST_F(RecordsTest, AnswersAreReadWholeAndWithAnythingMissingOrWrong) {
  // What others extend.
  TryAll<JSON_Response>();
  TryAll<JSON_SendToGMRequest>();
  TryAll<JSON_ChestResult>();
  TryAll<JSON_ClanResponse>();
  TryAll<JSON_ClansList>();
  TryAll<JSON_BaseItem>();
  TryAll<JSON_InventoryItemWithDuration>();
  TryAll<JSON_Upgrades::JSON_BaseUpgrade>();

  TryAll<JSON_Auth>();
  TryAll<JSON_ConnectSocial>();
  TryAll<JSON_LocalUserTotalInfo>();
  TryAll<JSON_LocalUserTotalInfo::JSON_GameEventNewLvlAdditionalData>();
  TryAll<JSON_GMRequestResponse>();
  TryAll<JSON_Inventory>();
  TryAll<JSON_UserMedals>();
  TryAll<JSON_WeaponSlot>();
  TryAll<JSON_WearSlot>();
  TryAll<JSON_ShopItems>();
  TryAll<JSON_AdditionalValues>();
  TryAll<JSON_ReduceUpgradeTime>();
  TryAll<JSON_ForceFinishUpgrade>();
  TryAll<JSON_BankItems>();
  TryAll<JSON_BankItemPackageItems>();
  TryAll<JSON_BankIAP::JSON_Data>();
  TryAll<JSON_BankSetPack>();
  TryAll<JSON_PurchasePremiumResult>();
  TryAll<JSON_ChestBoughtResult>();
  TryAll<JSON_ChestVideoOpeningResult>();
  TryAll<JSON_ChestUnlockResult>();
  TryAll<JSON_ChestForceUnlockResult>();
  TryAll<JSON_ChestPossibleDrop>();
  TryAll<JSON_ShopBase>();
  TryAll<JSON_BaseData>();
  TryAll<JSON_CompleteQuestResponse>();
  TryAll<JSON_ChangeQuestResponse>();
  TryAll<JSON_AchievementReward>();
  TryAll<JSON_ActivateSeasonData>();
  TryAll<JSON_GameEventsList>();
  TryAll<JSON_GameDailyBonusesList>();
  TryAll<JSON_GameNewLvlEvent>();
  TryAll<JSON_Leagues>();
  TryAll<JSON_DailyBestUsers>();
  TryAll<JSON_UserRatingAdvanced>();
  TryAll<JSON_UserRatingAdvanced::Stats::WeaponsData>();
  TryAll<JSON_ClansListByPage>();
  TryAll<JSON_CreationClanResponse>();
  TryAll<JSON_ClanBlueprintRequestResponse>();
  TryAll<JSON_ClanExtended>();
  TryAll<JSON_FindUsers>();
  TryAll<Squad::JSON_SquadMake>();
  TryAll<Squad::JSON_SquadMakeCustomBattle>();
}

TEST_F(RecordsTest, KeysAndDefaultsAreTheServersOwn) {
  // Keys are matched with their case, so Result doesn't overwrite result, and the unknown key does
  // no harm.
  const auto refused = *Json::Read<JSON_SendToGMRequest>(R"({"result":false,"Result":true,"code":100,"more":[]})");
  EXPECT_FALSE(refused.result);
  EXPECT_EQ(refused.GetErrorInfo(), ErrorInfo::CODE::SYSTEM_ERROR);
  EXPECT_EQ(refused.ToText(), "[JSON_Response] result=False, page=, code=100. ErrorInfo.CODE=SYSTEM_ERROR");
  EXPECT_EQ(ErrorInfoHelper::GetLocalizationTerm(ErrorInfo::CODE(1031)), "SERVER_CONNECTION_LOST_ERROR_105");
  // A code without a term gives an empty text, which callers have to expect.
  EXPECT_EQ(ErrorInfoHelper::GetLocalizationTerm(ErrorInfo::CODE(56)), "");

  EXPECT_EQ(Json::Read<JSON_Blueprint>("{}")->ord, 9999);
  EXPECT_EQ(Json::Read<JSON_SeasonData>("{}")->sD, "0000-00-00 00:00:00");
  // A list that is missing stays absent, while one that is sent empty is present; the two must
  // remain distinct.
  EXPECT_FALSE(Json::Read<JSON_ShopItems>(R"({"weap":{}})")->ks);
  EXPECT_TRUE(Json::Read<JSON_ShopItems>(R"({"weap":{}})")->weap);

  // The charge stands under a Cyrillic letter.
  EXPECT_EQ(Json::Read<JSON_ChestForceUnlockResult>("{\"c\":5}")->c, 0u);
  // The two bytes are that letter in UTF-8. They are written as escapes because it looks just like
  // the Latin c, which the check above shows to be ignored.
  EXPECT_EQ(Json::Read<JSON_ChestForceUnlockResult>("{\"\xD1\x81\":5}")->c, 5u);

  const auto bound = *Json::Read<JSON_ConnectSocial>(R"({"reg":{"reguid":"abc","regtoken":"secret"}})");
  // The token may be kept in the record but must not appear in its text.
  EXPECT_THAT(bound.ToText(), testing::Not(testing::HasSubstr("secret")));
}

TEST_F(RecordsTest, LevelEventsComeInTheirOwnText) {
  // The field d is JSON packed into a string, and its level is a text that has to become a number.
  const JSON_GameNewLvlEvent event(R"({"i":"12","et":10,"d":"{\"lvl\":\"7\"}"})");
  EXPECT_EQ(event.ToText(),
            "[JSON_GameNewLvlEvent] [JSON_GameEvent] i=12, et=10, uid=0, d=[JSON_GameNewLvlEvent.EventData] lvl=7");
  // Even without d the event has its data, with level 0, so d can be used at once.
  EXPECT_EQ(JSON_GameNewLvlEvent("{}").d->lvl, 0);

  const auto stub = JSON_Upgrades::JSON_WearUpgrade::CreateStub(12, 345);
  EXPECT_EQ(stub.u_id, 12);
  EXPECT_EQ(stub.rw_id, 345);
  EXPECT_TRUE(stub.ena);
}

}  // namespace

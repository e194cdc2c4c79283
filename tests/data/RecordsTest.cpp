#include "data/json/Auth.h"
#include "data/json/Bank.h"
#include "data/json/BaseLists.h"
#include "data/json/Clans.h"
#include "data/json/Inventory.h"
#include "data/json/Progression.h"
#include "engine/json/Json.h"
#include "tests/support/Support.h"

namespace {

using namespace GameLogic::JSON;
using engine::Json;
using engine::TypeInfo;
using testing::IsEmpty;

// A JSON value that a member of this type takes, and never the default one. Lists hold two elements.
std::string Sample(const TypeInfo& type, int depth = 0) {
  switch (type.Is) {
    case TypeInfo::Kind::Bool:
      return "true";
    case TypeInfo::Kind::Integer:
    case TypeInfo::Kind::Enum:
      return "7";
    case TypeInfo::Kind::Float:
      return "2.5";
    case TypeInfo::Kind::Text:
      return "\"text\"";
    case TypeInfo::Kind::Optional:
      return Sample(*type.Element(), depth);
    case TypeInfo::Kind::List:
      return "[" + Sample(*type.Element(), depth) + "," + Sample(*type.Element(), depth) + "]";
    default:
      return "{}";
  }
}

class RecordsTest : public test::EngineTest {
 protected:
  // Reads a full answer, and then that answer with each key of each record in turn missing, null, or of another type.
  template <class T>
  void TryAll() {
    const T fresh{};
    const std::string full = Full(engine::TypeOf<T>(), &fresh);
    const std::optional<T> read = Json::Read<T>(full);
    ASSERT_TRUE(read);
    EXPECT_EQ(Json::Write(*read), Json::Write(*Json::Read<T>(Json::Write(*read)))) << typeid(T).name();
    EXPECT_THAT(TakeErrors(), IsEmpty()) << full;

    const std::string empty = Json::Write(*Json::Read<T>("{}"));
    for (const engine::FieldInfo& field : engine::TypeOf<T>().Fields(&fresh)) {
      const std::string key = Json::Quote(field.Name);
      for (const char* broken : {"null", "[[]]", "{\"x\":{}}", "\"x\""}) {
        const std::string text = "{" + key + ":" + broken + "}";
        const std::optional<T> record = Json::Read<T>(text);
        ASSERT_TRUE(record) << text;
        if (std::string_view(broken) == "null") {
          EXPECT_EQ(Json::Write(*record), empty) << text;
        }
      }
    }
    TakeLog();
  }

 private:
  // Every member of a record and of those inside it.
  static std::string Full(const TypeInfo& type, const void* instance) {
    std::string text = "{";
    for (const engine::FieldInfo& field : type.Fields(instance)) {
      text += (text.size() > 1 ? "," : "") + Json::Quote(field.Name) + ":" + Sample(*field.Type);
    }
    return text + "}";
  }
};

TEST_F(RecordsTest, AnswersAreReadWholeAndWithAnythingMissingOrWrong) {
  TryAll<JSON_Auth>();
  TryAll<JSON_ConnectSocial>();
  TryAll<JSON_LocalUserTotalInfo>();
  TryAll<JSON_LocalUserTotalInfo::JSON_BaseInfo>();
  TryAll<JSON_LocalUserTotalInfo::JSON_UserKits>();
  TryAll<JSON_Inventory>();
  TryAll<JSON_InventoryData>();
  TryAll<JSON_InventoryWeapon>();
  TryAll<JSON_ShopItems>();
  TryAll<JSON_Weapon>();
  TryAll<JSON_WeaponPart>();
  TryAll<JSON_Wear>();
  TryAll<JSON_Grenade>();
  TryAll<JSON_Booster>();
  TryAll<JSON_KillStreak>();
  TryAll<JSON_Enhancer>();
  TryAll<JSON_Blueprint>();
  TryAll<JSON_ShopCost>();
  TryAll<JSON_Upgrades::JSON_WeaponUpgrade>();
  TryAll<JSON_ReduceUpgradeTime>();
  TryAll<JSON_ForceFinishUpgrade>();
  TryAll<JSON_BankItems>();
  TryAll<JSON_BankItemPackageBase>();
  TryAll<JSON_BankSetPack>();
  TryAll<JSON_ChestItems::JSON_Chest>();
  TryAll<JSON_ChestVideoOpeningResult>();
  TryAll<JSON_ShopBase>();
  TryAll<JSON_AchievementBase>();
  TryAll<JSON_AbilityBase>();
  TryAll<JSON_QuestBase>();
  TryAll<JSON_MapBase>();
  TryAll<JSON_SeasonData>();
  TryAll<JSON_LeaguesSpan>();
  TryAll<JSON_BaseData>();
  TryAll<JSON_CompleteQuestResponse>();
  TryAll<JSON_ActivateSeasonData>();
  TryAll<JSON_Leagues>();
  TryAll<JSON_DailyBestUsers>();
  TryAll<JSON_UserRatingAdvanced>();
  TryAll<JSON_ClansListByPage>();
  TryAll<JSON_ClanExtended>();
  TryAll<JSON_Clan>();
  TryAll<JSON_FindUsers>();
  TryAll<Squad::JSON_SquadMake>();
}

TEST_F(RecordsTest, KeysAndDefaultsAreTheServersOwn) {
  const auto refused = *Json::Read<JSON_SendToGMRequest>(R"({"result":false,"Result":true,"code":100,"more":[]})");
  EXPECT_FALSE(refused.result);
  EXPECT_EQ(refused.GetErrorInfo(), ErrorInfo::CODE::SYSTEM_ERROR);
  EXPECT_EQ(refused.ToText(), "[JSON_Response] result=False, page=, code=100. ErrorInfo.CODE=SYSTEM_ERROR");
  EXPECT_EQ(ErrorInfoHelper::GetLocalizationTerm(ErrorInfo::CODE(1031)), "SERVER_CONNECTION_LOST_ERROR_105");
  EXPECT_EQ(ErrorInfoHelper::GetLocalizationTerm(ErrorInfo::CODE(56)), "");

  EXPECT_EQ(Json::Read<JSON_Blueprint>("{}")->ord, 9999);
  EXPECT_EQ(Json::Read<JSON_SeasonData>("{}")->sD, "0000-00-00 00:00:00");
  EXPECT_FALSE(Json::Read<JSON_ShopItems>(R"({"weap":{}})")->ks);
  EXPECT_TRUE(Json::Read<JSON_ShopItems>(R"({"weap":{}})")->weap);

  // The charge stands under a Cyrillic letter.
  EXPECT_EQ(Json::Read<JSON_ChestForceUnlockResult>("{\"c\":5}")->c, 0u);
  EXPECT_EQ(Json::Read<JSON_ChestForceUnlockResult>("{\"\xD1\x81\":5}")->c, 5u);

  const auto bound = *Json::Read<JSON_ConnectSocial>(R"({"reg":{"reguid":"abc","regtoken":"secret"}})");
  EXPECT_THAT(bound.ToText(), testing::Not(testing::HasSubstr("secret")));
}

TEST_F(RecordsTest, LevelEventsComeInTheirOwnText) {
  const JSON_GameNewLvlEvent event(R"({"i":"12","et":10,"d":"{\"lvl\":\"7\"}"})");
  EXPECT_EQ(event.ToText(),
            "[JSON_GameNewLvlEvent] [JSON_GameEvent] i=12, et=10, uid=0, d=[JSON_GameNewLvlEvent.EventData] lvl=7");
  EXPECT_EQ(JSON_GameNewLvlEvent("{}").d->lvl, 0);

  const auto stub = JSON_Upgrades::JSON_WearUpgrade::CreateStub(12, 345);
  EXPECT_EQ(stub.u_id, 12);
  EXPECT_EQ(stub.rw_id, 345);
  EXPECT_TRUE(stub.ena);
}

}  // namespace

/*
 * Turns records of the web server into one-off log texts, reads a new-level event from its own
 * JSON text, and builds the stub records that begin an upgrade chain. The ToText methods only read
 * their fields, and those of derived events put the text of JSON_GameEvent in front of their own
 * data. The event constructor parses twice, once for the event and once for the data inside it.
 */
#include "data/json/Auth.h"
#include "data/json/Progression.h"
#include "data/json/Upgrades.h"
#include "engine/core/Error.h"
#include "engine/json/Json.h"
#include "engine/text/Format.h"

namespace GameLogic::JSON {

std::string JSON_Response::ToText() const {
  return Format("[JSON_Response] result={0}, page={1}, code={2}. ErrorInfo.CODE={3}", result, page, code,
                GetErrorInfo());
}
std::string JSON_GMRequestResponse::ToText() const {
  return Format("[JSON_GMRequestResponse] result={0}, req={1}", result, req);
}

// Without the token, which belongs in no log.
std::string JSON_ConnectioRegData::ToText() const {
  return Format("[JSON_ConnectioRegData] reguid={0}", reguid);
}
std::string JSON_Uinfo::ToText() const {
  return Format("[JSON_Uinfo] u_id={0}, un={1}, lvl={2}, vcur={3}, rcur={4}, isP={5}, pE={6}, dN={7}, dT={8}", u_id, un,
                lvl, vcur, rcur, isP, pE, dN, dT);
}
std::string JSON_ConnectSocial::ToText() const {
  // Arguments are matched to placeholders by position, so a new field needs its number and its
  // place changed together. Here code comes before page, unlike in JSON_Response::ToText.
  return Format("[JSON_ConnectSocial] result={0}, code={1}, page={2},\nuinfo={3},\nreg={4}", result, code, page, uinfo,
                reg);
}

std::string JSON_LocalUserTotalInfo::JSON_UserSeason::ToText() const {
  return Format("ID:{0} State:{1} Step:{2} Data:{3}", sid, st, s, d);
}

std::string JSON_Quests::ToText() const {
  return Format("[JSON_Quests] c1={0}, c2={1}, c3={2}, cs1={3}, cs2={4}, cs3={5}, nT={6}, eT={7}", c1, c2, c3, cs1, cs2,
                cs3, nT, eT);
}
std::string JSON_CompleteQuestResponse::ToText() const {
  return Format("[JSON_CompleteQuestResponse] nT={0}, rT={1}, rV={2}", nT, rT, rV);
}
std::string JSON_ChangeQuestResponse::ToText() const {
  return Format("[JSON_ChangeQuestResponse] id={0}", id);
}

std::string JSON_GameEvent::ToText() const {
  return Format("[JSON_GameEvent] i={0}, et={1}, uid={2}", i, et, uid);
}
std::string JSON_GameDailyBonusEvent::EventData::ToText() const {
  return Format("[JSON_GameDailyBonusEvent.EventData] vcur={0}, rcur={1}, d={2}", vcur, rcur, d);
}
std::string JSON_GameDailyBonusEvent::ToText() const {
  // The qualified call picks the base version; a plain ToText() here would call itself without
  // end.
  return Format("[JSON_GameDailyBonusEvent] {0}, d={1}", JSON_GameEvent::ToText(), d);
}
std::string JSON_GameNewLvlEvent::EventData::ToText() const {
  return Format("[JSON_GameNewLvlEvent.EventData] lvl={0}", lvl);
}
std::string JSON_GameNewLvlEvent::ToText() const {
  return Format("[JSON_GameNewLvlEvent] {0}, d={1}", JSON_GameEvent::ToText(), d);
}
std::string JSON_GameDailyBonusesList::ToText() const {
  // The count tells a missing list ("null") from an empty one (0), and size() is reached only when
  // the list exists.
  return Format("[JSON_GameDailyBonusesList] dR={0}, dR.Count={1}", dR ? "list" : "",
                dR ? std::to_string(dR->size()) : "null");
}

namespace {
// Covers only the conversion: null, or a value that ToInt rejects with an engine::Error, becomes
// 0. Errors from parsing the text pass through to whoever constructs the event.
int NumberOr0(const engine::JsonNode& node) {
  try {
    return node.IsNull() ? 0 : node.ToInt();
  } catch (const engine::Error&) {
    return 0;
  }
}
}  // namespace

JSON_GameNewLvlEvent::JSON_GameNewLvlEvent(std::string_view json) {
  const engine::JsonNode event = engine::JsonNode::Parse(json);
  i = NumberOr0(event["i"]);
  et = NumberOr0(event["et"]);
  uid = NumberOr0(event["uid"]);
  // Filled in before the data is looked at, so d holds a value even without usable data, and lvl
  // is then 0.
  d = EventData{};
  // The data is JSON inside a string, hence the second parse: the text {"lvl":7} gives lvl 7.
  if (event["d"].IsText() && !event["d"].ToText().empty()) {
    d->lvl = NumberOr0(engine::JsonNode::Parse(event["d"].ToText())["lvl"]);
  }
}

namespace {
// The first level of a chain costs nothing and has no source.
template <class Upgrade>
Upgrade Stub(int upgID) {
  Upgrade upgrade;
  upgrade.ena = true;
  upgrade.u_id = upgID;
  return upgrade;
}
}  // namespace

// CreateStub(5, 12) gives an enabled record with u_id 5 and rw_id 12. Both parameters are plain
// ints, so swapped arguments would still compile.
JSON_Upgrades::JSON_WeaponUpgrade JSON_Upgrades::JSON_WeaponUpgrade::CreateStub(int upgID, int nextShopItemID) {
  auto upgrade = Stub<JSON_WeaponUpgrade>(upgID);
  upgrade.rw_id = nextShopItemID;
  return upgrade;
}
JSON_Upgrades::JSON_WearUpgrade JSON_Upgrades::JSON_WearUpgrade::CreateStub(int upgID, int nextShopItemID) {
  auto upgrade = Stub<JSON_WearUpgrade>(upgID);
  upgrade.rw_id = nextShopItemID;
  return upgrade;
}
JSON_Upgrades::JSON_KillStreakUpgrade JSON_Upgrades::JSON_KillStreakUpgrade::CreateStub(int upgID, int nextShopItemID) {
  auto upgrade = Stub<JSON_KillStreakUpgrade>(upgID);
  // The following item is kept in rid here, not rw_id, which is why Stub leaves that field to its
  // callers.
  upgrade.rid = nextShopItemID;
  return upgrade;
}

}  // namespace GameLogic::JSON

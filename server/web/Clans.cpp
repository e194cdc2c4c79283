// Clans: what they are, who comes and goes, and who may do what. The members hear of each change from the clan server.
#include <regex>

#include "engine/text/Unicode.h"
#include "server/Gifts.h"
#include "server/community/ClanLink.h"
#include "server/web/Web.h"
#include "social/clans/Clan.h"

namespace server {
namespace {

using Key = ClanKey;
using Entry = ClansLogic::ClanAccessType;
using Rank = ClansLogic::MemberAccessLevel;

// Checked by RequireSpace, and told to the clients with each summary as "macnt".
constexpr std::size_t MOST_MEMBERS = 30;
constexpr std::size_t MOST_LISTED = 50;
// A clan has these besides its members': as many as a client's first search asks for.
constexpr int FOUNDING_TROPHIES = 50;

// Numbers of settings in the catalogue. Only the first is written out and the others count on from
// it, up to MOST_GIVEN = 116, so a name put in between would shift all that follow.
enum Setting {
  FOUNDING_PRICE = 110,
  RENAMING_PRICE,
  FOUNDING_LEVEL,
  JOINING_LEVEL,
  REQUEST_PAUSE,
  REQUEST_SIZE,
  MOST_GIVEN
};

int NumberOf(const Call& call, Setting setting) {
  return std::stoi(call.World.Goods.Setting(setting));
}

// Refuses the request by an exception. Handlers call it before they pay or change anything, so
// that a refusal leaves the clan and the player as they were.
void Require(bool isSo, Error otherwise = Error::ClanAccessDenied) {
  if (!isSo) {
    throw Refused{otherwise};
  }
}

// For comparing names and tags without regard to capitals.
std::string Folded(const std::string& text) {
  return engine::ToLower(text);
}

// None when the list has no such entry.
Json* EntryOf(Json& list, const char* key, int value) {
  // The result points into the list, so it holds only until something is added to the list or
  // erased from it.
  const auto found = std::find_if(list.begin(), list.end(), [&](const Json& entry) { return entry[key] == value; });
  return found == list.end() ? nullptr : &*found;
}

void Erase(Json& list, const char* key, int value) {
  list.erase(std::remove_if(list.begin(), list.end(), [&](const Json& entry) { return entry[key] == value; }),
             list.end());
}

// ---- a clan: "i" is its summary, "m" its members, "inv" who asks to enter, "br" who asks for blueprints

Json& Asked(const Call& call) {
  // Clans are kept under their number as text. It is looked for first because operator[] would add
  // an empty clan for an unknown number.
  const std::string id = std::to_string(call.Number("cid"));
  Require(call.World.Clans.contains(id), Error::System);
  return call.World.Clans[id];
}

// Rank::None stands for somebody who isn't a member. The rank is read from the clan's list, not
// from the player's account.
Rank RankIn(Json& clan, int player) {
  const Json* member = EntryOf(clan["m"], "uid", player);
  return member == nullptr ? Rank::None : member->at("mlvl").get<Rank>();
}

// That of the call, in which the caller must have this rank at least.
Json& Own(const Call& call, Rank least = Rank::User) {
  Json& clan = Asked(call);
  Require(RankIn(clan, call.Me().Id) >= least);
  return clan;
}

// For changes that the caller asked for: the signed news goes back in his answer as "req". Changes
// that follow from it without his asking go through ClanLink::Announce instead.
Json Tell(const Call& call, const Json& clan, ClanChange change, const ClanNews& news) {
  return {{"code", 0}, {"req", ClanLink::Sign(call.World, call.Me(), clan["i"]["cid"], change, news)}};
}

// Each member's account says whose he is.
void HandOutBadges(World& world, const Json& clan) {
  // The accounts hold copies of these five fields, so this must follow each change to one of them
  // and each new member. The description isn't among them, which is why Describe does without.
  for (const Json& member : clan["m"]) {
    for (const char* key : {"cid", "n", "t", "tc", "fid"}) {
      (*world.Find(member["uid"]))["cl"][key] = clan["i"][key];
    }
  }
}

// Tells it at once, since no client has asked for it.
void Appoint(const Call& call, const Json& clan, Json& member, Rank rank) {
  member["mlvl"] = rank;
  ClanLink::Announce(call.World, call.Me().Id, clan["i"]["cid"], ClanChange::ChangeMemberLevel,
                     {{Key::MemberId, member["uid"]}, {Key::MemberLevel, rank}});
}

// The next in rank leads a clan until its founder comes back.
void AppointLeader(const Call& call, Json& clan) {
  Json& members = clan["m"];
  // Does nothing while there is an owner, or when nobody is left. Among equals max_element takes
  // the first, and as Admit appends newcomers, that is the one who has been there longest.
  if (!members.empty() && EntryOf(members, "mlvl", static_cast<int>(Rank::Owner)) == nullptr) {
    const auto byRank = [](const Json& one, const Json& other) { return one["mlvl"] < other["mlvl"]; };
    Appoint(call, clan, *std::max_element(members.begin(), members.end(), byRank), Rank::Owner);
  }
}

// ---- reading

Json Summary(World& world, const Json& clan) {
  // The trophies are added up anew each time and not stored in the clan: members with 120 and 80
  // make 250.
  int trophies = FOUNDING_TROPHIES;
  for (const Json& member : clan["m"]) {
    trophies += world.PersonOf(member["uid"])->at("tr").get<int>();
  }
  Json summary = clan["i"];
  summary.update({{"fn", world.Find(summary["fid"])->Name()},
                  {"mcnt", clan["m"].size()},
                  {"macnt", MOST_MEMBERS},
                  {"tr", trophies}});
  return summary;
}

Json Information(Call& call) {
  Json& clan = Asked(call);
  // This comes before the members are copied below, so the answer shows the new leader.
  AppointLeader(call, clan);  // older saves hold clans without one
  const bool isMember = RankIn(clan, call.Me().Id) != Rank::None;
  Json members = clan["m"];
  // Somebody who was excluded, and whose client hasn't taken note yet, still finds himself among
  // the members. He is added to the copy only, and "isMember" stays false, so he sees neither
  // applicants nor requests.
  if (ClanLink::HasLost(call.Me(), clan["i"]["cid"])) {
    members.push_back({{"uid", call.Me().Id}, {"mlvl", Rank::User}});
  }
  Json answer = {{"i", Summary(call.World, clan)},
                 {"m", std::move(members)},
                 {"inv", isMember ? clan["inv"] : Json::array()},
                 {"br", isMember ? clan["br"] : Json::array()},
                 {"ui", {{"u", 0}, {"m", 0}, {"t", call.Me()["nextBlueprintRequest"]}}}};
  for (Json& member : answer["m"]) {
    const Json person = *call.World.PersonOf(member["uid"]);
    member.update({{"n", person["n"]}, {"utr", person["tr"]}, {"ul", person["l"]}});
  }
  for (Json& applicant : answer["inv"]) {
    const Json person = *call.World.PersonOf(applicant["uid"]);
    applicant.update({{"n", person["n"]}, {"tr", person["tr"]}, {"l", person["l"]}});
  }
  for (Json& request : answer["br"]) {
    // "given" holds what each giver has sent, by his id. The client gets only its own player's
    // count, as "uc".
    const int given = request["given"].value(std::to_string(call.Me().Id), 0);
    request.erase("given");
    request["uc"] = given;
  }
  return answer;
}

// The best ones, after that which the player has founded. A clan that all have left waits for him, and only he sees it.
Json List(const Call& call, const std::function<bool(const Json&)>& isWanted) {
  std::vector<Json> clans;
  // Compared as pairs, from the greatest down: true comes before false, so his own clan with 50
  // trophies stands above another with 900.
  const auto rank = [&](const Json& clan) { return std::pair(clan["fid"] == call.Me().Id, clan["tr"].get<int>()); };
  for (const Json& clan : call.World.Clans) {
    const Json summary = Summary(call.World, clan);
    if ((summary["mcnt"] > 0 || summary["fid"] == call.Me().Id) && isWanted(summary)) {
      clans.push_back(summary);
    }
  }
  std::ranges::stable_sort(clans, std::greater(), rank);
  // Cut only after sorting, so the clan that he founded is always among those listed.
  clans.resize(std::min(clans.size(), MOST_LISTED));
  return {{"d", clans}};
}

Json Search(Call& call) {
  const std::string query = Folded(call.Text("val"));
  const int entry = call.Number("type");
  return List(call, [&](const Json& clan) {
    // He can come back to it however it stands, and can't found another.
    if (query.empty() && clan["fid"] == call.Me().Id && call.Me()["cl"]["cid"] == 0) {
      return true;
    }
    // A part of the name or the tag is enough.
    const auto holdsIt = [&](const char* key) { return Folded(clan[key]).find(query) != std::string::npos; };
    return (holdsIt("n") || holdsIt("t")) && clan["tr"] >= call.Number("trop") &&
           (entry == static_cast<int>(Entry::Any) || clan["a"] == entry);
  });
}

// ---- name, description and rules

// The clients allow Latin and Russian letters, digits, ’, - and _; and blanks in a name.
Json CheckedNameAndTag(const Call& call, int ownClan) {
  // Works on the bytes of UTF-8, where a Russian letter has two: the pairs cover А to п and р to
  // я, but not Ё and ё. The ’ is an alternative of its own because brackets match single bytes.
  static const std::regex ALLOWED("([a-zA-Z0-9_ -]|\xD0[\x90-\xBF]|\xD1[\x80-\x8F]|’)*");
  const std::string name = call.Text("data[name]");
  const std::string tag = call.Text("data[tag]");
  Require(LengthOf(name) >= 3 && LengthOf(name) <= 16, Error::ClanNameLength);
  Require(std::regex_match(name, ALLOWED) && name.find_first_not_of(' ') != std::string::npos, Error::ClanName);
  Require(LengthOf(tag) >= 3 && LengthOf(tag) <= 4, Error::ClanTagLength);
  Require(std::regex_match(tag, ALLOWED) && tag.find(' ') == std::string::npos, Error::ClanTag);
  for (const Json& other : call.World.Clans) {
    // The clan's own entry is passed over, so that it can change its tag and keep its name, or
    // change only the capitals. A new clan passes the number that it is about to get.
    Require(other["i"]["cid"] == ownClan || Folded(other["i"]["n"]) != Folded(name), Error::ClanNameExists);
    Require(other["i"]["cid"] == ownClan || Folded(other["i"]["t"]) != Folded(tag), Error::ClanTagExists);
  }
  return {{"n", name}, {"t", tag}};
}

std::string CheckedDescription(const Call& call) {
  constexpr std::size_t LONGEST = 260;
  Require(LengthOf(call.Text("data[desc]")) <= LONGEST, Error::System);
  return call.Text("data[desc]");
}

Json Rename(Call& call) {
  Json& clan = Own(call, Rank::Admin);
  const Json names = CheckedNameAndTag(call, clan["i"]["cid"]);
  // Paid after the names are checked and before they are changed.
  call.PaySetting(RENAMING_PRICE);
  clan["i"].update(names);
  HandOutBadges(call.World, clan);
  return Tell(call, clan, ClanChange::ChangeNameTag, {{Key::Name, names["n"]}, {Key::Tag, names["t"]}});
}

Json Describe(Call& call) {
  Json& clan = Own(call, Rank::Admin);
  clan["i"]["d"] = CheckedDescription(call);
  return Tell(call, clan, ClanChange::ChangeDescription, {{Key::Description, clan["i"]["d"]}});
}

Json ChangeEntry(Call& call) {
  Json& clan = Own(call, Rank::Owner);
  const int entry = call.Number("type");
  const int level = call.Number("lvl");
  const int trophies = call.Number("trop");
  // Relies on Entry::Open being the last way of entering. A level below the general one for
  // joining is accepted here, but RequireEntry still asks for the general one.
  Require(entry >= 0 && entry <= static_cast<int>(Entry::Open) && level >= 0 && trophies >= 0, Error::System);
  clan["i"].update({{"a", entry}, {"alvl", level}, {"atr", trophies}});
  return Tell(call, clan, ClanChange::ChangeAccess,
              {{Key::AccessType, entry}, {Key::AccessLevel, level}, {Key::AccessTrophy, trophies}});
}

// ---- coming

void RequireSpace(const Json& clan, Player& player) {
  Require(player["cl"]["cid"] == 0, Error::AlreadyInClan);
  Require(clan["m"].size() < MOST_MEMBERS, Error::ClanIsFull);
}

void RequireEntry(const Call& call, const Json& clan, Entry way) {
  const Json& rules = clan["i"];
  // The order of these checks decides which error he sees when several apply.
  RequireSpace(clan, call.Me());
  Require(rules["a"] != Entry::Disable, Error::ClanIsClosed);
  Require(rules["a"] == way, way == Entry::Open ? Error::ClanOnlyByRequest : Error::ClanIsOpen);
  // The higher of the general level and the clan's own counts: with 5 and 8 he needs 8.
  Require(call.Me().Level() >= std::max(NumberOf(call, JOINING_LEVEL), rules["alvl"].get<int>()),
          Error::ClanLevelTooLow);
  Require(call.Me()["info"]["trop"] >= rules["atr"], Error::ClanTrophiesTooFew);
}

// What he has asked of other clans lapses.
void Admit(World& world, Json& clan, Player& player, Rank rank) {
  // Goes through all clans, this one too: his request vanishes everywhere, but only the others are
  // told that it was declined, as here he was let in.
  for (Json& asked : world.Clans) {
    if (&asked != &clan && EntryOf(asked["inv"], "uid", player.Id) != nullptr) {
      ClanLink::Announce(world, player.Id, asked["i"]["cid"], ClanChange::DeclineInvite,
                         {{Key::InviterId, player.Id}, {Key::InvitedId, player.Id}});
    }
    Erase(asked["inv"], "uid", player.Id);
  }
  clan["m"].push_back({{"uid", player.Id}, {"mlvl", rank}});
  // Comes after he is on the list, since only members get the badge. He is also no longer treated
  // as excluded from an earlier clan.
  HandOutBadges(world, clan);
  player[ClanLink::LOST] = nullptr;
}

// The rank is read at the time of the call: after Admit it is the new member's, while for an
// applicant it is still Rank::None.
ClanNews Introduction(Json& clan, Player& player) {
  return {{Key::ClanId, clan["i"]["cid"]},  {Key::InvitedId, player.Id},
          {Key::Name, player.Name()},       {Key::Trophy, player["info"]["trop"]},
          {Key::UserLevel, player.Level()}, {Key::MemberLevel, RankIn(clan, player.Id)}};
}

Json EnterRoom(Call& call) {
  Json& clan = Asked(call);
  // Changes nothing in the clan, so it can be repeated. An excluded player may still enter until
  // his client has taken note.
  Require(RankIn(clan, call.Me().Id) != Rank::None || ClanLink::HasLost(call.Me(), clan["i"]["cid"]));
  return Tell(call, clan, ClanChange::Join, Introduction(clan, call.Me()));
}

Json Found(Call& call) {
  Json& clans = call.World.Clans;
  Player& founder = call.Me();
  // The next number is the count of clans plus one: after three comes 4. This holds only while
  // clans are never removed, so one that all have left must stay in the list.
  const int id = static_cast<int>(clans.size()) + 1;
  Require(founder["cl"]["cid"] == 0, Error::AlreadyInClan);
  Require(founder.Level() >= NumberOf(call, FOUNDING_LEVEL), Error::ClanLevelTooLow);
  // Counts the clan that he founded even if he has left it; he can come back to that one.
  Require(std::none_of(clans.begin(), clans.end(), [&](const Json& clan) { return clan["i"]["fid"] == founder.Id; }),
          Error::HasFoundedClan);
  Json summary = CheckedNameAndTag(call, id);
  summary.update({{"cid", id},
                  {"fid", founder.Id},
                  {"d", CheckedDescription(call)},
                  {"tc", ""},
                  {"l", 1},
                  {"a", Entry::Open},
                  {"alvl", NumberOf(call, JOINING_LEVEL)},
                  {"atr", 0}});
  // The last thing that can be refused is the price: name, tag and description have been checked
  // above.
  call.PaySetting(FOUNDING_PRICE);
  // Starts without members, because Admit adds the founder himself and copies the badge to his
  // account.
  Json& clan = clans[std::to_string(id)] = {
      {"i", summary}, {"m", Json::array()}, {"inv", Json::array()}, {"br", Json::array()}, {"lastRequest", 0}};
  Admit(call.World, clan, founder, Rank::Owner);
  return {{"code", 0}, {"id", id}};
}

// These two may be asked again by who is a member already: his client couldn't read the clan the first time.
Json ComeBack(Call& call) {
  Json& clan = Asked(call);
  Require(clan["i"]["fid"] == call.Me().Id);
  if (RankIn(clan, call.Me().Id) == Rank::None) {
    // The founder needs a free place and no other clan, but the rules for entry don't apply to
    // him: he returns to a closed clan as well.
    RequireSpace(clan, call.Me());
    // The deputy steps down to Admin before the founder is admitted, so that there aren't two
    // owners.
    if (Json* deputy = EntryOf(clan["m"], "mlvl", static_cast<int>(Rank::Owner))) {
      Appoint(call, clan, *deputy, Rank::Admin);
    }
    Admit(call.World, clan, call.Me(), Rank::Owner);
  }
  return EnterRoom(call);
}

Json Join(Call& call) {
  Json& clan = Asked(call);
  if (RankIn(clan, call.Me().Id) == Rank::None) {
    RequireEntry(call, clan, Entry::Open);
    Admit(call.World, clan, call.Me(), Rank::User);
  }
  return EnterRoom(call);
}

Json Apply(Call& call) {
  Json& clan = Asked(call);
  const int id = call.Me().Id;
  RequireEntry(call, clan, Entry::ByInvite);
  // Whoever applies again replaces his earlier request, so the list holds one for each applicant.
  Erase(clan["inv"], "uid", id);
  clan["inv"].push_back({{"uid", id}, {"iuid", id}, {"d", ClanLink::EventTime(call.World)}});
  return Tell(call, clan, ClanChange::AddInvite, Introduction(clan, call.Me()));
}

Player& Applicant(const Call& call, Json& clan) {
  // The request must be on this clan's list. That also keeps an arbitrary id from reaching the
  // lookup below, whose result is used without a test.
  Require(EntryOf(clan["inv"], "uid", call.Number("uid")) != nullptr, Error::System);
  return *call.World.Find(call.Number("uid"));
}

Json Accept(Call& call) {
  Json& clan = Own(call, Rank::Moder);
  Player& applicant = Applicant(call, clan);
  // Asked again at this point, since he may have joined another clan, or the last place may have
  // been taken, after he applied. His level and trophies were checked when he applied and aren't
  // again.
  RequireSpace(clan, applicant);
  Admit(call.World, clan, applicant, Rank::User);
  // Introduced after Admit, so that the news carries his rank as a member.
  return Tell(call, clan, ClanChange::AcceptInvite, Introduction(clan, applicant));
}

Json Decline(Call& call) {
  Json& clan = Own(call, Rank::Moder);
  const int id = Applicant(call, clan).Id;
  Erase(clan["inv"], "uid", id);
  return Tell(call, clan, ClanChange::DeclineInvite, {{Key::InviterId, id}, {Key::InvitedId, id}});
}

// ---- ranks, and going

Json ChangeRank(Call& call) {
  Json& clan = Own(call, Rank::Admin);
  const int id = call.Number("uid");
  const Rank own = RankIn(clan, call.Me().Id);
  const Rank former = RankIn(clan, id);
  const auto rank = static_cast<Rank>(call.Number("mlvl"));
  // Nobody can make another his equal, and the owner's rank can't be changed here. As the former
  // rank may equal the caller's own, an Admin can lower another Admin, or himself.
  Require(former != Rank::None && former != Rank::Owner && former <= own && rank >= Rank::User && rank < own);
  (*EntryOf(clan["m"], "uid", id))["mlvl"] = rank;
  return Tell(call, clan, ClanChange::ChangeMemberLevel, {{Key::MemberId, id}, {Key::MemberLevel, rank}});
}

// The common end of leaving and being excluded; the callers have checked the ranks. His request
// for blueprints goes with him, but not what he has received.
Json Dismiss(const Call& call, Json& clan, Player& member, ClanChange how) {
  Erase(clan["m"], "uid", member.Id);
  Erase(clan["br"], "uid", member.Id);
  member["cl"] = {{"cid", 0}};
  // Only after he is off the list: if he was the owner, the next in rank must be found among those
  // who remain.
  AppointLeader(call, clan);
  return Tell(call, clan, how, {{Key::MemberId, member.Id}, {Key::Name, member.Name()}});
}

Json Leave(Call& call) {
  return Dismiss(call, Own(call), call.Me(), ClanChange::Leave);
}

Json Exclude(Call& call) {
  Json& clan = Own(call, Rank::Admin);
  const Rank rank = RankIn(clan, call.Number("uid"));
  // The rank must be strictly lower, so nobody can exclude himself or an equal.
  Require(rank != Rank::None && rank < RankIn(clan, call.Me().Id));
  Player& member = *call.World.Find(call.Number("uid"));
  // Kept before Dismiss clears the badge: his client is told of this clan until it reports that he
  // is in none, or until he is admitted to one.
  member[ClanLink::LOST] = member["cl"];
  return Dismiss(call, clan, member, ClanChange::Remove);
}

// A client tells in which clan it has its player, or that he is in none.
Json TakeNote(Call& call) {
  // Zero confirms that the client knows he is out, which ends the memory of the lost clan. Any
  // other number changes nothing.
  if (call.Number("cid") == 0) {
    call.Me()[ClanLink::LOST] = nullptr;
  }
  return call.Signed(Change::SetClan);
}

// ---- blueprints; the clients count them anew when they hear of a gift

int BlueprintsOf(Player& player, int id) {
  const Json* owned = player.Owned("bp", id);
  return owned == nullptr ? 0 : owned->value("cnt", 0);
}

Json AskForBlueprints(Call& call) {
  Json& clan = Own(call);
  Player& me = call.Me();
  const int blueprint = call.Number("bid");
  const int count = NumberOf(call, REQUEST_SIZE);
  Require(me["nextBlueprintRequest"] <= call.World.Now(), Error::BlueprintRequestTooSoon);
  // He can ask only for a kind of which he has at least one piece.
  Require(BlueprintsOf(me, blueprint) > 0, Error::BlueprintCount);
  me["nextBlueprintRequest"] = call.World.Now() + NumberOf(call, REQUEST_PAUSE);
  // A running count instead of the size of the list: requests are erased, and their numbers must
  // not come up again.
  Add(clan["lastRequest"], 1);
  const int id = clan["lastRequest"];
  // One request for each member: a new one replaces the old, even if that wasn't filled.
  Erase(clan["br"], "uid", me.Id);
  // "c" is what has come in, "mc" what is wanted, and "given" notes for each giver how much came
  // from him.
  clan["br"].push_back({{"i", id},
                        {"uid", me.Id},
                        {"bid", blueprint},
                        {"c", 0},
                        {"mc", count},
                        {"d", ClanLink::EventTime(call.World)},
                        {"given", Json::object()}});
  Json answer = Tell(call, clan, ClanChange::BlueprintRequest,
                     {{Key::BPRequestId, id}, {Key::BPId, blueprint}, {Key::BPMaxCount, count}});
  answer["id"] = id;
  return answer;
}

Json GiveBlueprints(Call& call) {
  Json& clan = Own(call);
  const int id = call.Number("rid");
  const int count = call.Number("cnt");
  const std::string giver = std::to_string(call.Me().Id);
  Json* found = EntryOf(clan["br"], "i", id);
  Require(found != nullptr && found->at("uid") != call.Me().Id, Error::BlueprintCount);
  Json& request = *found;
  // The least of what is still wanted, what the giver has, and what he may still give to this
  // request. With 15 of 20 received, 8 in his hands and 4 of 10 allowed given, that is min(5, 8,
  // 6) = 5.
  const int most =
      std::min({request["mc"].get<int>() - request["c"].get<int>(), BlueprintsOf(call.Me(), request["bid"]),
                NumberOf(call, MOST_GIVEN) - request["given"].value(giver, 0)});
  Require(count > 0 && count <= most, Error::BlueprintCount);
  // Both sides change only after all checks, and by the same count, so no piece is made or lost.
  Give(call.World, call.Me(), "bp", request["bid"], -count);
  Give(call.World, *call.World.Find(request["uid"]), "bp", request["bid"], count);
  Add(request["given"][giver], count);
  Add(request["c"], count);
  // A request that is filled disappears. This has to come last, because "request" refers into the
  // list and mustn't be used once its entry is erased.
  if (request["c"] == request["mc"]) {
    Erase(clan["br"], "i", id);
  }
  return Tell(call, clan, ClanChange::BlueprintDonate, {{Key::BPRequestId, id}, {Key::BPCount, count}});
}

const Endpoints CLANS({{"clan/i/", &Information},
                       {"clan/g/", [](Call& call) { return List(call, [](const Json&) { return true; }); }},
                       {"clan/src/", &Search},
                       {"clan/create/", &Found},
                       {"clan/cnamtag/", &Rename},
                       {"clan/cdesc/", &Describe},
                       {"clan/caccess/", &ChangeEntry},
                       {"clan/reqjoin/", &EnterRoom},
                       {"clan/joinf/", &ComeBack},
                       {"clan/joinm/", &Join},
                       {"clan/addinvite/", &Apply},
                       {"clan/accept/", &Accept},
                       {"clan/decline/", &Decline},
                       {"clan/cmaccess/", &ChangeRank},
                       {"clan/remove/", &Exclude},
                       {"clan/leave/", &Leave},
                       {"clan/rbp/", &AskForBlueprints},
                       {"clan/dbp/", &GiveBlueprints},
                       {"clan/gmreqsc/", &TakeNote}});

}  // namespace
}  // namespace server

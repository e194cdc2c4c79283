/*
 * Takes a client's signed changes and tells it in a save what its player gained. Serve redeems the
 * signature, answers and then calls SendSave, which empties the "owed", "untold" and "hasNews"
 * entries of the player into one event. OnConnected sends the same for what piled up while the
 * client was away, and the free functions reach a player through his links in the world.
 */
#include "server/GameLogic.h"

#include "server/Career.h"
#include "server/Gifts.h"

namespace server {
namespace {

using engine::Parameters;
using engine::Table;
namespace GM = Vexil::Network::Nexar::GM;
using Key = GM::GameLogicClientParameterCode;
using Counts = engine::Dictionary<std::string, engine::Value>;

Counts CountsOf(const Json& numbers) {
  Counts counts;
  for (const auto& [name, number] : numbers.items()) {
    counts[name] = number.get<int>();
  }
  return counts;
}

// The keys of what is owed are counter codes written as text, so stoi turns them back; an amount
// replaces the 0 set beforehand.
Parameters MainCounters(const Json& owed) {
  // Every client expects these three.
  Parameters counters{{SaveKey::MainStat_Exp, 0}, {SaveKey::MainStat_Vcur, 0}, {SaveKey::MainStat_Trop, 0}};
  for (const auto& [counter, amount] : owed.items()) {
    counters[std::stoi(counter)] = amount.get<int>();
  }
  return counters;
}

// Needs MainStat in saved already, since it takes trophies and experience from there. The
// statistics must hold "k", "d" and "pt".
void TellBattles(Table& saved, Json& untold) {
  using enum SaveKey;
  const Parameters counters = saved.Get<Parameters>(MainStat);
  Counts totals = CountsOf(untold["statistics"]);
  totals["trop"] = counters.At(MainStat_Trop);
  saved[StatPlayerTotal] = totals;
  saved[uStatRating] = Parameters{{uStatRating_Exp, counters.At(MainStat_Exp)},
                                  {uStatRating_Kill, totals.At("k")},
                                  {uStatRating_Death, totals.At("d")},
                                  {uStatRatinh_PTime, totals.At("pt")},
                                  {MainStat_Trop, counters.At(MainStat_Trop)}};
  saved[uDaily] = Parameters{{uDaily_Kills, totals.At("k")}};
  std::vector<engine::Value> weapons;
  for (const Json& weapon : untold["weapons"]) {
    weapons.emplace_back(CountsOf(weapon));
  }
  saved[StatWeaponObjList] = weapons;
}

// Without entries the key is left out altogether. Null counts as empty too, which is what SendSave
// passes when nothing was used.
void TellUsed(Table& saved, SaveKey key, const Json& counts) {
  engine::Dictionary<std::int16_t, std::int16_t> used;
  for (const auto& [id, count] : counts.items()) {
    used[static_cast<std::int16_t>(std::stoi(id))] = count.get<std::int16_t>();
  }
  if (!used.IsEmpty()) {
    saved[key] = used;
  }
}

void TellAchievements(Table& saved, const Json& advanced) {
  using Field = GM::TarskAchievementKey;
  Table all;
  for (const Json& one : advanced) {
    const int id = one["i"];
    all[id] = Table{{Field::Id, id}, {Field::Value, one["v"].get<int>()}, {Field::Complete, one["c"].get<bool>()}};
  }
  if (!all.IsEmpty()) {
    saved[SaveKey::Achievement] = all;
  }
}

}  // namespace

// An account in play elsewhere only gets the error here, while an unknown player is also
// disconnected. A known one gets a save only when something waits for him.
void GameLogicLink::OnConnected() {
  if (PlaysElsewhere()) {
    SendError(static_cast<int>(GM::GameLogicErrorType::MultijoinError), "");
  } else if (Me() == nullptr) {
    SendError(static_cast<int>(GM::GameLogicErrorType::AuthError), "");
    Disconnect(engine::StatusCode::DisconnectByServerLogic);
  } else if (!(*Me())["untold"].empty() || !(*Me())["owed"].empty() || (*Me())["hasNews"] == true) {
    SendSave();
  }
}

void GameLogicLink::Serve(std::uint8_t operation, const Parameters& parameters) {
  const auto change = static_cast<Change>(operation);
  if (Me() == nullptr || change < Change::UpgradeItemComplete || change > Change::CompleteAchievement) {
    throw Denied("No such operation");
  }
  const std::string* signature = parameters.Find<std::string>(Key::Signature);
  const std::optional<Json> content = _world.Redeem(*Me(), operation, signature == nullptr ? "" : *signature);
  // Refused changes are noted as well, so this stands before the check.
  _world.Taken.push_back({PlayerId(), change, content.has_value()});
  if (!content) {
    return Answer({}, static_cast<int>(GM::ReturnCode::GLPlayerSaveAuthInvalid));
  }
  // The content of these two is amounts to credit. That comes before SendSave, so that the save
  // can tell of them.
  if (change == Change::BattleRewardX2 || change == Change::ConfirmSEvent) {
    Credit(_world, *Me(), *content);
  }
  Answer();
  SendSave();
}

void GameLogicLink::Refuse(const engine::OperationRequest& request, const std::string& reason) {
  Answer(request.OperationCode, {}, static_cast<int>(GM::ReturnCode::OperationIsNotRegistered), reason);
}

void GameLogicLink::SendSave() {
  Player& me = *Me();
  // Taken and emptied in one step, because the client gets differences: 40 owed is told once, and
  // the next save says 0.
  Json untold = std::exchange(me["untold"], Json::object());
  Table saved{{SaveKey::MainStat, MainCounters(std::exchange(me["owed"], Json::object()))}};
  if (untold.contains("statistics")) {
    TellBattles(saved, untold);
  }
  TellUsed(saved, SaveKey::UsedGrenades, untold["gr"]);
  TellUsed(saved, SaveKey::UsedBoosters, untold["bo"]);
  TellAchievements(saved, AdvanceAchievements(_world.Goods, me));
  if (std::exchange(me["hasNews"], false) == true) {
    // The client then asks the web server what happened.
    saved[SaveKey::Events] = true;
  }
  // The entries emptied above belong to the player's record, so it has changed even when he gained
  // nothing.
  _world.MarkChanged();
  Tell(GM::EventCode::Save, {{Key::AuthID, PlayerId()}, {Key::Data, Table{{Key::SaveResult, saved}}}});
}

void GameLogicLink::SendError(int type, const std::string& message) {
  const Table error{{Key::ErrorType, static_cast<std::uint8_t>(type)}, {Key::ErrorMessage, message}};
  Tell(GM::EventCode::Error, {{Key::AuthID, PlayerId()}, {Key::Data, error}});
}

// Only one link gets the save, since sending it empties the entries. Without a link they stay
// until OnConnected finds them. The cast relies on "gm" links being GameLogicLinks.
void SendSave(World& world, Player& player) {
  const std::vector<std::shared_ptr<Link>> links = world.Links("gm", player.Id);
  if (!links.empty()) {
    static_cast<GameLogicLink&>(*links.back()).SendSave();
  }
}

void TellOfAnotherClient(World& world, const Player& player) {
  for (const std::shared_ptr<Link>& link : world.Links("gm", player.Id)) {
    static_cast<GameLogicLink&>(*link).SendError(static_cast<int>(GM::GameLogicErrorType::MultijoinError), "");
  }
}

}  // namespace server

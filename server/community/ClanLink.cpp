#include "server/community/ClanLink.h"

namespace server {
namespace {

using engine::Parameters;
using Key = ClanKey;

constexpr int REFUSED = -1;
// In a player's account: he was accepted, and hasn't entered the room since.
constexpr const char* IS_AWAITED = "isAwaitedInClan";

Parameters ParametersOf(ClanChange change, const ClanNews& news) {
  Parameters parameters;
  for (const auto& [key, value] : news) {
    if (value.is_string()) {
      parameters[key] = value.get<std::string>();
    } else if (change == ClanChange::AddInvite && key == Key::UserLevel) {
      parameters[key] = value.get<std::int16_t>();
    } else {
      parameters[key] = value.get<int>();
    }
  }
  return parameters;
}

}  // namespace

bool ClanLink::HasLost(Player& player, int clan) {
  const Json& lost = player[LOST];
  return !lost.is_null() && lost.at("cid") == clan;
}

// ---- what the web server has changed

// A client refuses what is dated before its reading of the clan, and may date that too late: it rounds its second where
// we cut ours off, and knows our clock in whole seconds only. The third one is to spare.
std::int64_t ClanLink::EventTime(const World& world) {
  constexpr int LEAD = 3;
  return world.Now() + LEAD;
}

std::string ClanLink::Sign(World& world, Player& player, int clan, ClanChange change, const ClanNews& news) {
  constexpr int PATIENCE = 3000;
  const std::string signature = world.Sign(player, static_cast<int>(change), {{"clan", clan}, {"news", news}});
  // Only he himself can enter the room, and the others learn of a new member whenever he does.
  if (change == ClanChange::Join) {
    return signature;
  }
  const Members present = Hearers(world, player.Id, clan, change);
  const std::set<std::weak_ptr<ClanLink>, std::owner_less<>> witnesses(present.begin(), present.end());
  world.ClanChanges[clan].emplace_back(signature, [=, &world, &player, time = EventTime(world)] {
    if (world.Redeem(player, static_cast<int>(change), signature)) {
      // Who has come in since has read the clan with the change in it.
      Members hearers = Hearers(world, player.Id, clan, change);
      std::erase_if(hearers, [&](const auto& member) { return !witnesses.contains(member); });
      // A newer change outdates this one; but gifts add up in any order.
      Announce(world, player.Id, clan, change, news, hearers,
               change == ClanChange::BlueprintDonate ? EventTime(world) : time);
      for (const std::shared_ptr<Link>& link : world.Links("clan", player.Id)) {
        static_cast<ClanLink&>(*link)._told.insert(signature);
      }
    }
  });
  // All wait equally long, so it is the first one's turn.
  world.Later(PATIENCE, [clan, &world] {
    const auto tell = world.ClanChanges[clan].front().second;
    world.ClanChanges[clan].pop_front();
    tell();
  });
  return signature;
}

// Two may change the same at once, and hand over their signatures in the other order. What is told last must hold.
void ClanLink::TellWhatCameBefore(World& world, int clan, const std::string& signature) {
  for (const auto& [next, tell] : world.ClanChanges[clan]) {
    if (next == signature) {
      return;
    }
    tell();
  }
}

void ClanLink::Announce(World& world, int player, int clan, ClanChange change, const ClanNews& news) {
  TellWhatCameBefore(world, clan);
  Announce(world, player, clan, change, news, Hearers(world, player, clan, change), EventTime(world));
}

void ClanLink::Announce(World& world, int player, int clan, ClanChange change, const ClanNews& news,
                        const Members& hearers, std::int64_t time) {
  TellAll(hearers, player, change, ParametersOf(change, news), time);
  if (change == ClanChange::AcceptInvite) {
    // The new member hears of it as an answer.
    const int member = news.at(Key::InvitedId);
    (*world.Find(member))[IS_AWAITED] = true;
    for (const std::shared_ptr<Link>& link : world.Links("clan", member)) {
      link->Answer(change, {{Key::ClanId, clan}}, OK);
    }
  } else if (change == ClanChange::Leave || change == ClanChange::Remove) {
    const int gone = change == ClanChange::Leave ? player : news.at(Key::MemberId).get<int>();
    for (const std::shared_ptr<ClanLink>& link : hearers) {
      link->_clan = link->PlayerId() == gone ? 0 : clan;
    }
  }
}

void ClanLink::TakeSigned(ClanChange change, const Parameters& parameters) {
  const std::string& signature = parameters.Get<std::string>(Key::Signature);
  if (_told.erase(signature) > 0) {
    return;
  }
  const std::optional<Json> content = _world.Redeem(*Me(), static_cast<int>(change), signature);
  const bool hasLost = content && HasLost(*Me(), content->at("clan"));
  if (!content || (change == ClanChange::Join && content->at("clan") != (*Me())["cl"]["cid"] && !hasLost)) {
    throw Denied("Not signed");
  }
  const int clan = content->at("clan");
  auto news = content->at("news").get<ClanNews>();
  TellWhatCameBefore(_world, clan, signature);
  if (change == ClanChange::Join) {
    Answer({{Key::Time, _world.Now()}});
    if (hasLost) {
      return Announce(_world, PlayerId(), clan, ClanChange::Remove,
                      {{Key::MemberId, PlayerId()}, {Key::Name, Me()->Name()}}, {Self()}, EventTime(_world));
    }
    for (const Json& member : _world.Clans[std::to_string(clan)]["m"]) {
      if (member["uid"] == PlayerId()) {
        news[Key::MemberLevel] = member["mlvl"];  // it may have changed since he asked
      }
    }
    _clan = clan;
    _knowsWhatWasSaid = false;
    (*Me())[IS_AWAITED] = false;
  }
  Announce(_world, PlayerId(), clan, change, news, Hearers(_world, PlayerId(), clan, change), EventTime(_world));
  if (change == ClanChange::Join) {
    // A new member's client doesn't ask who is there.
    Answer(ClanChange::GetStates, DescribeStates(), OK);
  }
}

// ---- the room

ClanLink::Members ClanLink::Room(World& world, int clan) {
  Members present;
  for (const std::shared_ptr<Link>& link : world.Links("clan")) {
    if (auto member = std::static_pointer_cast<ClanLink>(link); member->_clan == clan) {
      present.push_back(std::move(member));
    }
  }
  return present;
}

ClanLink::Members ClanLink::Hearers(World& world, int player, int clan, ClanChange change) {
  Members hearers = Room(world, clan);
  if (change == ClanChange::Leave) {
    for (const std::shared_ptr<Link>& link : world.Links("clan", player)) {
      if (auto leaver = std::static_pointer_cast<ClanLink>(link); leaver->_clan == 0) {
        hearers.push_back(std::move(leaver));
      }
    }
  }
  return hearers;
}

void ClanLink::TellAll(const Members& hearers, int player, ClanChange event, Parameters parameters, std::int64_t time) {
  parameters[Key::AuthID] = player;
  parameters[Key::Time] = time;
  for (const std::shared_ptr<ClanLink>& member : hearers) {
    member->Tell(event, parameters);
  }
}

// The event is the answer to what succeeds: the clients take most answers for errors.
void ClanLink::Serve(std::uint8_t code, const Parameters& parameters) {
  const auto operation = static_cast<ClanChange>(code);
  if (Me() == nullptr) {
    throw Denied("Not logged in");
  }
  if (operation >= ClanChange::ChangeAccess) {
    TakeSigned(operation, parameters);
  } else if (operation == ClanChange::ChatMsg) {
    Say(parameters.Get<std::string>(Key::Message));
  } else if (operation == ClanChange::ChangeState) {
    _battleServer = parameters.Get<int>(Key::ServerIpV4);
    _battle = parameters.Get<int>(Key::RoomId);
    TellState(operation);
    TellWhatWasSaid();
  } else if (operation == ClanChange::GetStates) {
    Answer(DescribeStates());
  } else {
    throw Denied("No such operation");
  }
}

void ClanLink::Refuse(const engine::OperationRequest& request, const std::string& reason) {
  Answer(request.OperationCode, {}, REFUSED, reason);
}

void ClanLink::Say(const std::string& text) {
  constexpr std::size_t LONGEST = 500;
  constexpr std::size_t MOST_KEPT = 50;
  if (_clan == 0 || (*Me())["cl"]["cid"] != _clan || !IsText(text) || LengthOf(text) > LONGEST) {
    throw Denied("It can't be said");
  }
  const std::int64_t time = EventTime(_world);
  Json& said = _world.Clans[std::to_string(_clan)]["said"];
  said.push_back({{"uid", PlayerId()}, {"text", text}, {"d", time}});
  if (said.size() > MOST_KEPT) {
    said.erase(0);
  }
  _world.MarkChanged();
  TellAll(Room(_world, _clan), PlayerId(), ClanChange::ChatMsg, {{Key::Message, text}}, time);
}

// Once he has entered the room and tells his state, his client knows the clan. It passes over what it has heard before,
// and has no name for who isn't in the clan any more.
void ClanLink::TellWhatWasSaid() {
  if (_clan == 0 || std::exchange(_knowsWhatWasSaid, true)) {
    return;
  }
  const Json said = _world.Clans[std::to_string(_clan)].value("said", Json::array());
  for (const Json& line : said) {
    if (Player* sender = _world.Find(line["uid"]); sender != nullptr && (*sender)["cl"]["cid"] == _clan) {
      TellAll({Self()}, sender->Id, ClanChange::ChatMsg, {{Key::Message, line["text"].get<std::string>()}}, line["d"]);
    }
  }
}

// A client takes a member's state only when its second is later than that of the last one that it has.
void ClanLink::TellState(ClanChange event) {
  if (_clan != 0) {
    Json& last = (*Me())["lastClanState"];
    last = std::max(last.get<std::int64_t>() + 1, EventTime(_world));
    TellAll(Room(_world, _clan), PlayerId(), event, {{Key::RoomId, _battle}, {Key::ServerIpV4, _battleServer}}, last);
  }
}

Parameters ClanLink::DescribeStates() {
  std::vector<Parameters> states;
  for (const std::shared_ptr<ClanLink>& member : _clan == 0 ? Members() : Room(_world, _clan)) {
    states.push_back({{Key::MemberId, member->PlayerId()},
                      {Key::RoomId, member->_battle},
                      {Key::ServerIpV4, member->_battleServer}});
  }
  return {{Key::Players, states}};
}

// He may have been accepted while his link was down.
void ClanLink::OnConnected() {
  if (Me() != nullptr && (*Me())[IS_AWAITED] == true && (*Me())["cl"]["cid"] != 0) {
    Answer(ClanChange::AcceptInvite, {{Key::ClanId, (*Me())["cl"]["cid"].get<int>()}}, OK);
  }
}

// The end of a link that was lost may be noticed when he is long back.
void ClanLink::OnDisconnected(engine::StatusCode) {
  const auto isMine = [this](const std::shared_ptr<ClanLink>& link) { return link->PlayerId() == PlayerId(); };
  if (std::ranges::none_of(Room(_world, _clan), isMine)) {
    TellState(ClanChange::UnJoin);
  }
}

}  // namespace server

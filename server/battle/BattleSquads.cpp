/*
 * Gathers the members of a squad and sends them together into one room. Make builds a squad from a
 * signed list, Join marks a member as arrived, and Update, which has to be called again and again,
 * decides whether a squad goes on waiting, is sent back or departs. A squad is taken out of the
 * map before it departs or is sent back, so its id leads nowhere afterwards and Call returns
 * false. Arrivals are matched by player id, but leaving and hanging up by the connection itself.
 */
#include "server/battle/BattleSquads.h"

#include "server/battle/Match.h"
#include "server/battle/RoomSettings.h"

namespace server {
namespace {

// Who has come last may still cancel. And the owner listens for his room only once the social server has answered him.
constexpr int SHORTEST_WAIT = 1500;
constexpr int BOTS_FOR_SEVERAL = 2;

// Compares the connection, not the player id: when an old connection closes, a member who has come
// again over a new one stays. An expired client locks to null and matches nobody.
auto IsOf(const BattleLink& link) {
  return [&link](const auto& member) { return member.second.Client.lock().get() == &link; };
}

}  // namespace

Parameters BattleSquads::Make(const std::shared_ptr<BattleLink>& owner, Operation operation,
                              const Parameters& properties) {
  Squad squad{.Owner = owner->PlayerId(),
              .Wanted = RoomFrom(_world.Goods, properties, *owner->Me()),
              .IsOpen = operation == Operation::MakeSquad,
              .LastArrival = _world.BattleTime()};
  const std::optional<Json> list =
      _world.Redeem(*owner->Me(), static_cast<int>(operation), properties.Get<std::string>(ParameterKey::Signature));
  // The signed list must name the same squad as the request, or one signed for another squad would
  // do as well.
  if (!list || list->at("squad") != properties.Get<int>(ParameterKey::SquadId)) {
    throw NoEntry{ReturnCode::AuthInvalid};
  }
  for (const BattleTeam team : {BattleTeam::Swat, BattleTeam::Terror}) {
    // Teams count from 1 and the arrays from 0, hence the subtraction. A player named in both ends
    // up in the later one, Terror.
    for (const int player : list->at("teams").at(static_cast<int>(team) - 1)) {
      squad.Members[player].Team = team;
    }
  }
  if (std::ssize(squad.Members) > squad.Wanted.MaxUsers) {
    throw NoEntry{ReturnCode::MaxPlayers};
  }
  // Only after the checks, so a refused request leaves him in his earlier squad; and before the
  // new squad is in the map, or he would be struck from that too.
  Leave(*owner);
  squad.Members[owner->PlayerId()].Arrive(owner);
  _squads[_nextId] = std::move(squad);
  return {{ParameterKey::SquadId, _nextId++}, {ParameterKey::Data, Table()}};
}

Parameters BattleSquads::Join(const std::shared_ptr<BattleLink>& member, int id) {
  if (!_squads.contains(id) || !_squads.at(id).Members.contains(member->PlayerId())) {
    // The client waits for a room, and only logs this operation's own answer.
    member->Answer(Operation::JoinRoom, {}, static_cast<int>(ReturnCode::RoomNotFound));
    throw NoEntry{ReturnCode::RoomNotFound};
  }
  _squads.at(id).Members.at(member->PlayerId()).Arrive(member);
  // Each arrival starts both waits afresh: if the last member joins 1000 ms after the one before,
  // the squad sets out no sooner than 2500 ms after that earlier one.
  _squads.at(id).LastArrival = _world.BattleTime();
  return {{ParameterKey::SquadId, id}};
}

bool BattleSquads::Call(int id, int owner, const std::map<int, int>& teams) {
  const auto found = _squads.find(id);
  if (found == _squads.end() || found->second.Owner != owner) {
    return false;
  }
  Squad& squad = found->second;
  // Those who stay keep their client and their arrival. Those added below have neither, so the
  // squad isn't whole until they join.
  std::erase_if(squad.Members, [&teams](const auto& member) { return !teams.contains(member.first); });
  for (const auto& [player, team] : teams) {
    squad.Members[player].Team = team == 0 ? BattleTeam::None : static_cast<BattleTeam>(team);
  }
  squad.IsGivenUp = false;
  return true;
}

void BattleSquads::Expect(const std::shared_ptr<BattleLink>& client) {
  for (auto& [id, squad] : _squads) {
    const auto member = squad.Members.find(client->PlayerId());
    if (member != squad.Members.end() && !member->second.HasJoined) {
      // HasJoined stays false, so Here still gives null. The pointer is there so that Lose can
      // find him if he hangs up before joining.
      member->second.Client = client;
    }
  }
}

void BattleSquads::Leave(const BattleLink& member) {
  for (auto& [id, squad] : _squads) {
    std::erase_if(squad.Members, IsOf(member));
  }
}

void BattleSquads::Lose(const BattleLink& member) {
  std::erase_if(_squads, [&member](const auto& squad) {
    const bool isHis = std::ranges::any_of(squad.second.Members, IsOf(member));
    if (isHis) {
      SendBack(squad.second);
    }
    return isHis;
  });
}

void BattleSquads::GiveUp(int player) {
  for (auto& [id, squad] : _squads) {
    const auto member = squad.Members.find(player);
    // Only marks the squad; the next Update past the shortest wait sends it back. A member who is
    // already here changes nothing.
    squad.IsGivenUp |= member != squad.Members.end() && member->second.Here() == nullptr;
  }
}

void BattleSquads::SendBack(const Squad& squad) {
  for (const auto& [player, member] : squad.Members) {
    if (const std::shared_ptr<BattleLink> client = member.Here()) {
      client->Answer(Operation::JoinRoom, {}, static_cast<int>(ReturnCode::RoomNotFound));
    }
  }
}

void BattleSquads::Update() {
  for (auto next = _squads.begin(); next != _squads.end();) {
    // The iterator moves on first, because extracting the element below invalidates its own
    // iterator.
    const auto one = next++;
    const Squad& squad = one->second;
    const auto isHere = [](const auto& member) { return member.second.Here() != nullptr; };
    const bool isWhole = std::ranges::all_of(squad.Members, isHere);
    const int waited = _world.BattleTime(-squad.LastArrival);
    const int longest = _world.Goods.Milliseconds("squad waiting");
    if (waited < SHORTEST_WAIT) {
      continue;
    }
    // A squad of one is sent back even when he is here, as he has nobody to set out with.
    if (squad.IsGivenUp || squad.Members.size() == 1 || (!isWhole && waited >= longest)) {
      SendBack(_squads.extract(one).mapped());
    } else if (isWhole) {
      Depart(_squads.extract(one).mapped());
    }
  }
}

// One in which another squad has just begun the same battle, with space for all of them on one side. Of two that were
// called together, one may wait that much longer for its last member. A room without bots isn't joined: who waits there
// would stand alone against them all.
std::optional<int> BattleSquads::FindRoom(const Squad& squad) const {
  const int longest = _world.Goods.Milliseconds("squad waiting");
  for (const auto& [id, room] : std::map(_rooms.All())) {
    if (squad.IsOpen && !room.IsHidden && room.Password.empty() && room.HasBots() && room.Mode == squad.Wanted.Mode &&
        room.Map == squad.Wanted.Map && _world.BattleTime(-room.StartTime) < longest) {
      const std::shared_ptr<Match> match = _rooms.Open(id);
      if (match != nullptr && match->HasSpaceFor(squad.Members.size())) {
        return id;
      }
    }
  }
  return std::nullopt;
}

void BattleSquads::Depart(const Squad& squad) {
  const std::optional<int> found = FindRoom(squad);
  Room own = squad.Wanted;
  own.IsHidden = !squad.IsOpen;
  own.State = Room::PLAYING;
  if (squad.IsOpen) {
    own.AiMode = BOTS_FOR_SEVERAL;
  }
  const int room = found ? *found : _rooms.Add(own);
  // Asked once, before anybody joins: each join shifts the balance, and asking again could split
  // the squad.
  const BattleTeam together = _rooms.Open(room)->SmallerTeam();
  for (const auto& [player, member] : squad.Members) {
    if (const std::shared_ptr<BattleLink> client = member.Here()) {
      client->Join(Operation::JoinRoom, room, own.Password, squad.IsOpen ? together : member.Team);
    }
  }
  // Nobody may have got in, for instance when the squad had lost all its members.
  if (_rooms.All().at(room).Users == 0) {
    _rooms.Remove(room);
  }
}

}  // namespace server

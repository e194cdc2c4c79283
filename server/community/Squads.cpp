/*
 * Holds the waiting squads in memory, from Create until the last member leaves. A guest has to be
 * invited before he can join, and Introduce follows once his client has its answer. Members are
 * told of changes through TellAll, while guests hear through Withdraw that an invitation is void.
 * The latest call to battle stays with the squad, so that someone who joins later can be sent
 * after the others. A player is in one squad at most, which Create and Join ensure and the search
 * by player relies on.
 */
#include "server/community/Squads.h"

#include "data/config/GameModeType.h"

namespace server {
namespace {

using engine::Parameters;
using namespace social;

// These are the numbers that the clients send, 0 and 1, so the order matters.
enum Lobby { OPEN, PRIVATE };

// Picks out just these three, so nothing else that a client sends along ends up in the stored
// options or goes to the members.
Parameters OptionsIn(const Parameters& parameters) {
  const int lobby = parameters.Get<int>(Key::LobbyType);
  if (lobby != OPEN && lobby != PRIVATE) {
    throw No{Code::InvalidOperation};
  }
  return {
      {Key::LobbyType, lobby}, {Key::Mode, parameters.Get<int>(Key::Mode)}, {Key::Map, LineIn(parameters, Key::Map)}};
}

}  // namespace

// The pointer leads into the vector and is void once a member is added or removed.
Squads::Member* Squads::Squad::Find(int player) {
  const auto found = std::ranges::find(Members, player, &Member::Player);
  return found == Members.end() ? nullptr : &*found;
}

Squads::Squad* Squads::Find(int player) {
  for (auto& [id, squad] : _squads) {
    if (squad.Find(player) != nullptr) {
      return &squad;
    }
  }
  return nullptr;
}

Squads::Squad& Squads::Of(int player) {
  Squad* squad = Find(player);
  return squad == nullptr ? throw No{Code::SquadNotExist} : *squad;
}

// An owner who has left is in no squad, or in another one, so he has no more say in his old one.
Squads::Squad& Squads::OwnedBy(int player) {
  Squad& squad = Of(player);
  return squad.Owner == player ? squad : throw No{Code::InvalidOperation};
}

// As the clients count it.
std::size_t Squads::CapacityWith(const Parameters& options) const {
  constexpr std::size_t IN_PRIVATE = 8;
  constexpr std::size_t ALL_AGAINST_ALL = 4;
  constexpr int IN_TEAMS = 75;  // the setting
  // Asked first, because a private lobby has its 8 places whatever the mode is.
  if (options.Get<int>(Key::LobbyType) == PRIVATE) {
    return IN_PRIVATE;
  }
  const auto mode = static_cast<GameModeType>(options.Get<int>(Key::Mode));
  return GameModeTypeUtils::IsAllAgainstAllMode(mode) ? ALL_AGAINST_ALL : std::stoul(_world.Goods.Setting(IN_TEAMS));
}

// From his account, whatever his client has said of him.
Parameters Squads::Describe(const Member& member) {
  // Members come in only through Create and Join, which are given a Player, so the account is
  // expected to exist here.
  Player& player = *_world.Find(member.Player);
  return {{Key::UserId, player.Id},
          {Key::Name, player.Name()},
          {Key::Team, member.Team},
          {Key::Tag, player["cl"].value("t", "")},
          {Key::CardId, player["pr"].value("cid", 0)},
          {Key::UserLevel, static_cast<std::int16_t>(player.Level())}};
}

void Squads::TellAll(const Squad& squad, Event event, int subject, Parameters parameters) {
  parameters[Key::SquadId] = squad.Id;
  for (const Member& member : squad.Members) {
    Tell(_world, member.Player, event, subject, parameters);
  }
}

// ---- coming and going

Parameters Squads::Create(Player& owner, const Parameters& options) {
  Parameters answer = OptionsIn(options);
  if (Find(owner.Id) != nullptr) {
    throw No{Code::SquadAlreadyExist};
  }
  // Numbers aren't used again while the server runs, so an old invitation can't lead into a newer
  // squad.
  const int id = _nextId++;
  _squads[id] = {id, owner.Id, answer, {{owner.Id}}};
  answer[Key::SquadId] = id;
  return answer;
}

Parameters Squads::Join(Player& player, int id) {
  const auto found = _squads.find(id);
  // A squad whose owner has left may still have members, but to newcomers it no longer exists.
  if (found == _squads.end() || found->second.Find(found->second.Owner) == nullptr) {
    throw No{Code::SquadNotExist};
  }
  Squad& squad = found->second;
  // Even an open lobby takes only those who were invited.
  if (Find(player.Id) != nullptr || !squad.Invited.contains(player.Id)) {
    throw No{Code::InvalidOperation};
  }
  if (IsFull(squad)) {
    throw No{Code::SquadMemberLimit};
  }
  // His own invitation goes first, or Withdraw would take it back from him too. With 4 places and
  // 3 members he fills the squad, and the remaining guests are told.
  squad.Invited.erase(player.Id);
  squad.Members.push_back({player.Id});
  if (IsFull(squad)) {
    Withdraw(squad);
  }
  std::vector<Parameters> members;
  for (const Member& member : squad.Members) {
    members.push_back(Describe(member));
  }
  Parameters answer = squad.Options;
  answer[Key::SquadId] = id;
  answer[Key::OwnerId] = squad.Owner;
  answer[Key::Players] = members;
  return answer;
}

void Squads::Introduce(Player& newcomer) {
  Squad& squad = Of(newcomer.Id);
  TellAll(squad, Event::JoinSquad, newcomer.Id, Describe(*squad.Find(newcomer.Id)));
  // There is no call before the owner's first one. Bring hands over all members again, now with
  // the newcomer, and he is sent after them only if somebody still waits there.
  if (!squad.Call.IsEmpty() && Bring(squad)) {  // the others have just been called
    Tell(_world, newcomer.Id, Event::ReadyBattleSquad, squad.Owner, squad.Call);
  }
}

void Squads::Remove(Squad& squad, int player) {
  std::erase_if(squad.Members, [player](const Member& member) { return member.Player == player; });
}

// Who accepts leaves his present squad first, so nobody may see an invitation that leads nowhere. Who has accepted by
// then still gets in if there is a place again.
void Squads::Withdraw(const Squad& squad) {
  // The guests stay in the set; only their screens change.
  for (const int guest : squad.Invited) {
    Tell(_world, guest, Event::LeaveSquad, squad.Owner, {{Key::SquadId, squad.Id}});
  }
}

// When the owner has left the others do so by themselves, and need not hear of each other.
Parameters Squads::Leave(int player) {
  Squad& squad = Of(player);
  // Copied, since the squad may be erased before the answer is made.
  const int id = squad.Id;
  if (player == squad.Owner) {
    Withdraw(squad);
    squad.Invited.clear();
  }
  // Must be asked before the removal. If owner 1 leaves 2 and 3, both hear of it; when 2 leaves
  // next, 3 is told nothing, and when 3 leaves the squad is erased.
  const bool hadOwner = squad.Find(squad.Owner) != nullptr;
  Remove(squad, player);
  if (squad.Members.empty()) {
    _squads.erase(id);
  } else if (hadOwner) {
    TellAll(squad, Event::LeaveSquad, player);
  }
  if (OnGone) {
    OnGone(player);
  }
  return {{Key::SquadId, id}};
}

void Squads::Forget(int player) {
  if (Find(player) != nullptr) {
    Leave(player);
  }
  // Runs after Leave, which may erase a squad from this map.
  for (auto& [id, squad] : _squads) {
    squad.Invited.erase(player);
  }
}

Parameters Squads::Invite(Player& member, int guest) {
  // Any member may invite, not just the owner.
  Squad& squad = Of(member.Id);
  if (StatusOf(_world, guest) == UserOnlineStatus::Offline) {
    throw No{Code::UserNotFound};
  }
  if (squad.Find(guest) != nullptr) {
    throw No{Code::InvalidOperation};
  }
  if (IsFull(squad)) {
    throw No{Code::SquadMemberLimit};
  }
  // Inviting a guest twice leaves one entry, but he is told again.
  squad.Invited.insert(guest);
  Tell(_world, guest, Event::Invite2Squad, guest,
       {{Key::SquadId, squad.Id},
        {Key::InviterId, member.Id},
        {Key::Name, member.Name()},
        {Key::Tag, member["cl"].value("t", "")}});
  return {{Key::UserId, guest}};
}

Parameters Squads::Kick(int owner, int member) {
  Squad& squad = OwnedBy(owner);
  if (squad.Find(member) == nullptr) {
    throw No{Code::UserNotFound};
  }
  if (member == owner) {  // his menu offers that too; to the others he has left
    Tell(_world, owner, Event::KickFromSquad, owner, {{Key::SquadId, squad.Id}, {Key::AuthID, owner}});
    Leave(owner);
  } else {
    // Told before the removal, so that the one who is kicked hears it as well.
    TellAll(squad, Event::KickFromSquad, member, {{Key::AuthID, owner}});
    Remove(squad, member);
  }
  return {{Key::UserId, member}};
}

// ---- within

Parameters Squads::Say(int member, const std::string& text) {
  const Squad& squad = Of(member);
  TellAll(squad, Event::ChatMessageSquad, member, {{Key::Message, text}});
  return {{Key::SquadId, squad.Id}};
}

// A team may be too big for a moment, while the owner's client deals the members out one by one.
Parameters Squads::ChangeTeam(int owner, int member, int team) {
  Squad& squad = OwnedBy(owner);
  Member* moved = squad.Find(member);
  // Team 0 is what a member starts with, before he is dealt out; it can't be chosen here.
  if (moved == nullptr || team < 1 || team > 2) {
    throw No{moved == nullptr ? Code::UserNotFound : Code::InvalidOperation};
  }
  moved->Team = team;
  TellAll(squad, Event::ChangeTeamSquad, member, {{Key::Team, team}});
  return {{Key::UserId, member}, {Key::Team, team}};
}

Parameters Squads::ChangeOptions(int owner, const Parameters& options) {
  Squad& squad = OwnedBy(owner);
  // Checked against the new options before they are stored. Four members can change to a mode with
  // 4 places, five are refused and keep the old options.
  if (squad.Members.size() > CapacityWith(OptionsIn(options))) {
    throw No{Code::SquadMemberLimit};
  }
  squad.Options = OptionsIn(options);
  // Counts with the options just stored: a smaller capacity can fill the squad without anyone
  // joining.
  if (IsFull(squad)) {
    Withdraw(squad);
  }
  TellAll(squad, Event::ChangeOptionSquad, owner, squad.Options);
  return {};
}

bool Squads::Bring(const Squad& squad) const {
  std::map<int, int> teams;
  for (const Member& member : squad.Members) {
    teams[member.Player] = member.Team;
  }
  // Without a listener this is the same as nobody waiting.
  return OnCalled && OnCalled(squad.Call.Get<int>(Key::BattleSquadId), squad.Owner, teams);
}

Parameters Squads::CallToBattle(int owner, const Parameters& place) {
  Squad& squad = OwnedBy(owner);
  // Stored first, because Bring reads the place from it and Introduce needs it for those who join
  // later. The members are called even if Bring finds nobody there.
  squad.Call = {{Key::SquadId, squad.Id},
                {Key::BattleSquadId, place.Get<int>(Key::BattleSquadId)},
                {Key::ServerId, LineIn(place, Key::ServerId)}};
  Bring(squad);
  TellAll(squad, Event::ReadyBattleSquad, owner, squad.Call);
  return {{Key::SquadId, squad.Id}};
}

}  // namespace server

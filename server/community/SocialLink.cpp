/*
 * Takes the operations of a connected player, hands them to Friends or Squads and sends back what
 * these return. A refusal is thrown as No from anywhere below and becomes an answer with its code
 * in Serve. Tell and StatusOf work on the player's current links, so a status isn't stored but
 * follows from whether he has a link and what that link last said of a battle. Connecting and
 * disconnecting therefore have to pass the news on to those on his lists.
 */
#include "server/community/SocialLink.h"

#include "server/community/Friends.h"
#include "server/community/Squads.h"

namespace server {

using engine::Parameters;
using namespace social;

// The parameters are a copy, so the subject and the time can be added here; a UserId that the
// caller has set is overwritten. Each link of the hearer gets the event.
void social::Tell(World& world, int hearer, Event event, int subject, Parameters parameters) {
  parameters[Key::UserId] = subject;
  parameters[Key::Time] = world.Now();
  for (const std::shared_ptr<Link>& link : world.Links("social", hearer)) {
    link->Tell(event, parameters);
  }
}

UserOnlineStatus social::StatusOf(World& world, int player) {
  const std::vector<std::shared_ptr<Link>> links = world.Links("social", player);
  if (links.empty()) {
    return UserOnlineStatus::Offline;
  }
  // With several links the last one in the list decides. The cast requires that whatever is listed
  // under "social" is a SocialLink.
  return static_cast<const SocialLink&>(*links.back()).IsInBattle() ? UserOnlineStatus::InBattle
                                                                    : UserOnlineStatus::Online;
}

const std::string& social::LineIn(const Parameters& parameters, Key key) {
  constexpr std::size_t LONGEST = 200;
  const std::string& text = parameters.Get<std::string>(key);
  // Exactly 200 still passes. The result refers into the parameters and must not outlive them.
  return IsText(text) && LengthOf(text) <= LONGEST ? text : throw No{Code::InvalidOperation};
}

// A client that comes again has given up its former link, and its squad with it. One on another device has a session of
// its own; the player's former one ends when it has told him why.
void SocialLink::OnConnected() {
  if (Me() == nullptr) {
    return;
  }
  // Kept in the link, because the account holds just one session and a later login may replace it;
  // the comparison below needs the one this link came with.
  _session = (*Me())["session"];
  for (const std::shared_ptr<Link>& former : _world.Links(Server(), PlayerId())) {
    if (former.get() != this && static_cast<const SocialLink&>(*former)._session == _session) {
      former->Disconnect();
    }
  }
  _squads.Forget(PlayerId());
  Friends(_world, *Me()).TellStatus();
}

void SocialLink::OnDisconnected(engine::StatusCode) {
  // While another link remains he is still online and keeps his squad. This counts on the closing
  // link being off the list already.
  if (Me() != nullptr && _world.Links(Server(), PlayerId()).empty()) {
    _squads.Forget(PlayerId());
    Friends(_world, *Me()).TellStatus();
  }
}

void SocialLink::Serve(std::uint8_t operation, const Parameters& parameters) {
  try {
    if (Me() == nullptr) {
      throw No{Code::AuthInvalid};
    }
    ServePlayer(static_cast<Operation>(operation), parameters);
  } catch (const No& refusal) {
    // The client tells by these what was refused.
    Parameters echo;
    // Only those ids that the request carried as numbers are sent back.
    for (const Key key : {Key::UserId, Key::SquadId}) {
      if (const int* id = parameters.Find<int>(key)) {
        echo[key] = *id;
      }
    }
    Answer(echo, static_cast<int>(refusal.Why));
  }
}

void SocialLink::ServePlayer(Operation operation, const Parameters& parameters) {
  Friends friends(_world, *Me());
  // Read on demand, since many operations carry no other player.
  const auto other = [&parameters] { return parameters.Get<int>(Key::UserId); };
  switch (operation) {
    case Operation::ChangeState:
      // Room 0 means that he is in no battle. The flag must be set before TellStatus, which reads
      // it back through StatusOf.
      _isInBattle = parameters.Get<int>(Key::RoomId) != 0;
      friends.TellStatus();
      return Answer();
    case Operation::FriendList:
      return Answer(friends.Describe());
    case Operation::AddFriendRequest:
      return Answer(friends.Ask(other()));
    case Operation::AcceptFriendRequest:
      // The answer goes out before the two status events, so the client has its new friend when it
      // hears of his state.
      Answer(friends.Accept(other()));
      return friends.ExchangeStatus(other());
    case Operation::DeclineFriendRequest:
      return Answer(friends.Decline(other()));
    case Operation::RemoveOutboxRequest:
      return Answer(friends.Withdraw(other()));
    case Operation::RemoveFriend:
      return Answer(friends.Part(other()));
    case Operation::PrivateChatMessage:
      return Answer(friends.Write(other(), LineIn(parameters, Key::Message)));
    case Operation::CreateSquad:
      Answer(_squads.Create(*Me(), parameters));
      return _squads.Introduce(*Me());
    case Operation::JoinSquad:
      Answer(_squads.Join(*Me(), parameters.Get<int>(Key::SquadId)));
      return _squads.Introduce(*Me());
    case Operation::LeaveSquad:
      return Answer(_squads.Leave(PlayerId()));
    case Operation::Invite2Squad:
      return Answer(_squads.Invite(*Me(), other()));
    case Operation::KickFromSquad:
      return Answer(_squads.Kick(PlayerId(), other()));
    case Operation::ChatMessageSquad:
      return Answer(_squads.Say(PlayerId(), LineIn(parameters, Key::Message)));
    case Operation::ChangeTeamSquad:
      return Answer(_squads.ChangeTeam(PlayerId(), other(), parameters.Get<int>(Key::Team)));
    case Operation::ChangeSquadOption:
      return Answer(_squads.ChangeOptions(PlayerId(), parameters));
    case Operation::ReadyBattleSquad:
      return Answer(_squads.CallToBattle(PlayerId(), parameters));
    default:
      throw No{Code::UnkownOperation};
  }
}

// Unlike a refusal in Serve, this one carries a reason in words and no ids.
void SocialLink::Refuse(const engine::OperationRequest& request, const std::string& reason) {
  Answer(request.OperationCode, {}, static_cast<int>(Code::SystemError), reason);
}

}  // namespace server

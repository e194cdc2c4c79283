/*
 * Keeps friendships and requests as lists of ids in the accounts of both players, and changes the
 * two sides together. A request stands on the asker's outbox and the other's inbox; accepting it
 * makes a friends entry on both sides, while declining, withdrawing and parting only take entries
 * away. Additions go through Tie and removals through Untie, which also sends the news. A refusal
 * is thrown as No, and what a deed returns is the answer that its caller sends.
 */
#include "server/community/Friends.h"

namespace server {
namespace {

using engine::Parameters;
using namespace social;

// A player's lists of ids.
constexpr const char* FRIENDS = "friends";
constexpr const char* ASKING = "inbox";
constexpr const char* ASKED = "outbox";

// Holds for friends and for sent requests separately: with 49 there is room for one more, with 50
// there is none.
constexpr std::size_t MOST = 50;

bool Holds(const Json& list, int id) {
  return std::find(list.begin(), list.end(), id) != list.end();
}

void Erase(Json& list, int id) {
  list.erase(std::remove(list.begin(), list.end(), id), list.end());
}

}  // namespace

// Those who are only there for the tables can be asked, and never answer.
Parameters Friends::Describe(int id) {
  const std::optional<Json> person = _world.PersonOf(id);
  if (!person) {
    throw No{Code::UserNotFound};
  }
  return {{Key::UserId, id},
          {Key::UserLevel, person->at("l").get<std::int16_t>()},
          {Key::Name, person->at("n").get<std::string>()},
          {Key::Trophy, person->at("tr").get<int>()},
          {Key::State, static_cast<int>(StatusOf(_world, id))}};
}

Parameters Friends::Describe() {
  Parameters lists;
  for (const auto& [key, list] :
       {std::pair(Key::Friends, FRIENDS), {Key::InboxRequests, ASKING}, {Key::OutboxRequests, ASKED}}) {
    std::vector<Parameters> people;
    for (const int id : _me[list]) {
      // Describe throws for an id without a person, and one such id would then cost the player all
      // three lists.
      if (_world.PersonOf(id)) {
        people.push_back(Describe(id));
      }
    }
    lists[key] = people;
  }
  return lists;
}

// Looks for no duplicates, so callers must have checked the lists. Someone without an account gets
// no entry of his own.
void Friends::Tie(const char* mine, const char* theirs, int other) {
  _me[mine].push_back(other);
  if (Player* player = _world.Find(other)) {
    (*player)[theirs].push_back(_me.Id);
  }
  _world.MarkChanged();
}

// Only the player's own list decides whether there is something to undo; on the other side a
// missing entry does no harm.
Parameters Friends::Untie(const char* mine, const char* theirs, int other, Event news) {
  if (!Holds(_me[mine], other)) {
    throw No{Code::UserNotFound};
  }
  Erase(_me[mine], other);
  if (Player* player = _world.Find(other)) {
    Erase((*player)[theirs], _me.Id);
  }
  _world.MarkChanged();
  Tell(_world, other, news, _me.Id);
  return {{Key::UserId, other}};
}

// Two requests that cross don't both stay: the first one waits for its answer.
Parameters Friends::Ask(int other) {
  // Comes first because it throws for an unknown id, before either list is touched.
  const Parameters asked = Describe(other);
  const bool isKnown = Holds(_me[FRIENDS], other) || Holds(_me[ASKED], other) || Holds(_me[ASKING], other);
  if (other == _me.Id || isKnown || _me[FRIENDS].size() >= MOST || _me[ASKED].size() >= MOST) {
    throw No{Code::InvalidOperation};
  }
  Tie(ASKED, ASKING, other);
  Tell(_world, other, Event::AddFriend, _me.Id, {{Key::Friends, Describe(_me.Id)}});
  return {{Key::UserId, other}, {Key::Friends, asked}};
}

Parameters Friends::Accept(int other) {
  Player* player = _world.Find(other);
  if (player == nullptr || !Holds(_me[ASKING], other)) {
    throw No{Code::UserNotFound};
  }
  if (_me[FRIENDS].size() >= MOST || (*player)[FRIENDS].size() >= MOST) {
    throw No{Code::InvalidOperation};
  }
  // If 7 has asked 9 and 9 accepts, both get a friends entry first; then 7 leaves the inbox of 9,
  // and 9 the outbox of 7. So the friendship stands by the time 7 hears of it.
  Tie(FRIENDS, FRIENDS, other);
  return Untie(ASKING, ASKED, other, Event::AcceptFriend);
}

Parameters Friends::Decline(int other) {
  return Untie(ASKING, ASKED, other, Event::DeclineFriend);
}

Parameters Friends::Withdraw(int other) {
  return Untie(ASKED, ASKING, other, Event::RemoveInbox);
}

Parameters Friends::Part(int other) {
  return Untie(FRIENDS, FRIENDS, other, Event::RemoveFriend);
}

// Messages aren't kept, so one to a friend who is away is refused.
Parameters Friends::Write(int other, const std::string& text) {
  if (!Holds(_me[FRIENDS], other) || StatusOf(_world, other) == UserOnlineStatus::Offline) {
    throw No{Code::UserNotFound};
  }
  Tell(_world, other, Event::PrivateChat, _me.Id, {{Key::Message, text}});
  return {{Key::UserId, other}};
}

void Friends::TellStatus(int hearer, int subject) {
  Tell(_world, hearer, Event::ChangePlayerState, subject,
       {{Key::State, static_cast<std::uint8_t>(StatusOf(_world, subject))}});
}

void Friends::TellStatus() {
  for (const char* list : {FRIENDS, ASKING, ASKED}) {
    for (const int id : _me[list]) {
      TellStatus(id, _me.Id);
    }
  }
}

void Friends::ExchangeStatus(int other) {
  TellStatus(other, _me.Id);
  TellStatus(_me.Id, other);
}

}  // namespace server

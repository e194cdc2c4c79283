/*
 * Keeps the player's friends and the open requests in both directions in step with the social
 * server. InitFriendsList replaces all three lists at once; after it, the Process methods each
 * apply one answer or event, largely through the templates Take, Befriend and Expect, which log
 * and give none when the data doesn't fit. Conversations and unread counts aren't in the server's
 * records, so they are carried over from the former list or dropped with the friend. Clean ends a
 * session, and the next InitFriendsList decides by the user id whether what was kept still counts.
 */
#include "social/friends/FriendsManager.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "foundation/Lookup.h"
#include "profile/LocalUser.h"
#include "social/links/CommunityListener.h"

using namespace Friends;
using namespace Vexil::Network::Nexar::Social::Event;
using namespace Vexil::Network::Nexar::Social::Operations;
using engine::Log;
using Key = Vexil::Network::Nexar::Social::ParameterCode;

namespace {

template <class Person>
using People = std::vector<std::shared_ptr<Person>>;

template <class Person>
constexpr const char* KIND = "friend";
template <>
constexpr const char* KIND<InboxFriendRequest> = "inbox request";
template <>
constexpr const char* KIND<OutboxFriendRequest> = "outbox request";

// The result is nullptr_t because that converts to every pointer type used here, so a caller can
// log and return none in one statement.
template <class What>
std::nullptr_t Refuse(const char* method, const std::string& why, const What& data) {
  Log::Error(Format("[FriendsManager.{0}] {1} {2}", method, why, data));
  return nullptr;
}

// None when a key is missing or has another type. Only a friend has a state.
template <class Person>
std::shared_ptr<Person> Create(const std::optional<engine::Parameters>& record) {
  try {
    // An empty record ends in the same null as one that can't be read, so callers have one case to
    // check.
    if (record) {
      Player player(record->Get<int>(Key::UserId), Vexil::Network::Nexar::TextFormOf(record->At(Key::Name)),
                    record->Get<std::int16_t>(Key::UserLevel), record->Get<int>(Key::Trophy));
      if constexpr (std::is_same_v<Person, Friend>) {
        player.SetOnlineStatus(static_cast<UserOnlineStatus>(record->Get<int>(Key::State)));
      }
      return std::make_shared<Person>(player);
    }
  } catch (const engine::Error&) {
    // The caller says where it stood.
  }
  return nullptr;
}

// Without records the list ends up empty. A record that can't be read is logged and left out, so
// places in the list needn't match those in the data: if the second of three fails, the third
// stands at index 1.
template <class Person>
void Fill(People<Person>& people, const Dictionaries& records, const char* kind, const FriendlyListResponse& data) {
  people.clear();
  for (std::size_t i = 0; records && i < records->size(); ++i) {
    if (const std::shared_ptr<Person> person = Create<Person>((*records)[i])) {
      people.push_back(person);
    } else {
      Log::Error(Format("[FriendsManager.InitFriendsList] Can`t create {0}! Index={1}, Data={2}", kind, i, data));
    }
  }
}

template <class Person>
std::shared_ptr<Person> Find(const People<Person>& people, int userID) {
  return FindBy(people, userID, &Player::UserID);
}

// For callers that count on a hit: a miss is logged under the caller's name, while Find stays
// silent. The data serves only the error line.
template <class Person, class Record>
std::shared_ptr<Person> Expect(const People<Person>& people, int userID, const char* method, const Record& data) {
  const std::shared_ptr<Person> person = Find(people, userID);
  return person != nullptr ? person : Refuse(method, Format("Can`t find {0}.", KIND<Person>), data);
}

template <class Person, class Record>
std::shared_ptr<Person> Take(People<Person>& people, int userID, const char* method, const Record& data) {
  // This copy of the pointer keeps the person alive once the list has dropped him, so callers can
  // still read his name and id. After a miss it is null and nothing is erased, since the lists
  // hold no null.
  const std::shared_ptr<Person> person = Expect(people, userID, method, data);
  std::erase(people, person);
  return person;
}

template <class Request, class Record>
std::shared_ptr<Request> Befriend(People<Request>& requests, People<Friend>& friends, int userID, const char* method,
                                  const Record& data) {
  // The request leaves its list before the friends are checked, so it is gone even when the result
  // is none because he already is a friend.
  const std::shared_ptr<Request> request = Take(requests, userID, method, data);
  if (request == nullptr) {
    return nullptr;
  }
  if (Find(friends, userID) != nullptr) {
    return Refuse(method, "Friend already exist.", data);
  }
  // Only the Player part of the request is copied; the new friend starts with an empty
  // conversation.
  friends.push_back(std::make_shared<Friend>(*request));
  return request;
}

template <class Person>
std::shared_ptr<Person> At(const People<Person>& people, int index, const char* method, const char* count) {
  if (index >= 0 && index < std::ssize(people)) {
    return people[index];
  }
  return Refuse(method, Format("Wrong index '{0}'!", index), Format("{0}={1}", count, people.size()));
}

}  // namespace

FriendPtr FriendsManager::operator[](int index) const {
  return At(_friends, index, "this_get", "FriendsCount");
}
InboxRequestPtr FriendsManager::GetInboxFriendRequest(int index) const {
  return At(_inbox, index, __func__, "InboxFriendRequestsCount");
}
OutboxRequestPtr FriendsManager::GetOutboxFriendRequest(int index) const {
  return At(_outbox, index, __func__, "OutboxFriendRequestsCount");
}

FriendPtr FriendsManager::FindFriend(int friendID) const {
  return Find(_friends, friendID);
}
bool FriendsManager::HaveInboxRequest(int userID) const {
  return Find(_inbox, userID) != nullptr;
}
bool FriendsManager::HaveOutboxRequest(int userID) const {
  return Find(_outbox, userID) != nullptr;
}
// True for a user who is in none of the three lists; ProcessFriendOnlineStatusChanging uses it to
// recognise a stranger. The limit on friends isn't part of it: CanAddOneMoreFriend tells that.
bool FriendsManager::CanSendFriendRequest(int userID) const {
  return !IsFriend(userID) && !HaveInboxRequest(userID) && !HaveOutboxRequest(userID);
}

void FriendsManager::InitFriendsList(const FriendlyListResponse& data) {
  // The exchange stores the present id and gives the former one. For another player, the friends
  // put aside and the unread counts would be somebody else's.
  if (std::exchange(_player, LocalUser::UserID()) != LocalUser::UserID()) {
    _friendsBeforeRestart.clear();
    _notifications.Clean();
  }
  // A further list in the same session follows on _friends itself, the first one after Clean on
  // what Clean put aside. This has to come before Fill, which empties _friends.
  const People<Friend> former = _isInited ? _friends : std::exchange(_friendsBeforeRestart, {});
  Fill(_friends, data.Friends, "friend", data);
  Fill(_outbox, data.OutboxRequests, "outbox friend request", data);
  Fill(_inbox, data.InboxRequests, "inbox friend request", data);
  _notifications.Subscribe();
  _isInited = true;
  // The friends in the new list are new objects without messages. With 5 and 8 before and 8 and 9
  // now, 8 gets his conversation back, the unread count of 5 is reset, and 9 starts empty.
  for (const FriendPtr& person : former) {
    if (const FriendPtr present = FindFriend(person->UserID())) {
      present->TakeConversation(*person);
    } else {
      DropUnreadMessages(person);
    }
  }
}

// His conversation can't be opened any more, so they would be counted for ever.
FriendPtr FriendsManager::DropUnreadMessages(FriendPtr formerFriend) {
  // None is passed through, so the result of Take can be handed in unchecked.
  if (formerFriend != nullptr) {
    _notifications.OnChatWithUserHasBeenSeen(formerFriend->UserID());
  }
  return formerFriend;
}

void FriendsManager::Clean() {
  // Only a loaded list is put aside. A second Clean before the next list would otherwise overwrite
  // the kept friends with an empty list.
  if (_isInited) {
    _friendsBeforeRestart = std::exchange(_friends, {});
  }
  _untoldAnswer.reset();
  // This leaves the counts per user in place, so they go on if the same player gets the next list.
  _notifications.Unsubscribe();
  _isInited = false;
}

// ---- requests to the player

InboxRequestPtr FriendsManager::ProcessInboxRequestReception(const AddFriendEvent& data) {
  if (HaveInboxRequest(data.UserID)) {
    return Refuse(__func__, "Inbox request already exist.", data);
  }
  if (IsFriend(data.UserID)) {
    return Refuse(__func__, "Friend already exist.", data);
  }
  const InboxPtr request = Create<InboxFriendRequest>(data.Friend);
  // The result shares its object with the list, so a later change of status shows in both.
  return request != nullptr ? _inbox.emplace_back(request) : Refuse(__func__, "Can`t create inbox request.", data);
}

InboxRequestPtr FriendsManager::ProcessInboxRequestAcceptance(const Response& data) {
  return Befriend(_inbox, _friends, data.UserId, __func__, data);
}
InboxRequestPtr FriendsManager::ProcessInboxRequestRejection(const Response& data) {
  return Take(_inbox, data.UserId, __func__, data);
}
InboxRequestPtr FriendsManager::ProcessInboxRequestCancellation(const RemoveInboxEvent& data) {
  return Take(_inbox, data.UserID, __func__, data);
}

// ---- his own requests

OutboxRequestPtr FriendsManager::ProcessOutboxRequestSending(const AddFriendRequestResponse& data) {
  // Read as a friend first, which needs the State key besides those of a request. Once that has
  // worked, reading the same record again for the outbox can't give null.
  if (const FriendPtr asked = Create<Friend>(data.Friend); asked == nullptr) {
    return Refuse(__func__, "Can`t create friend!", Format("data={0}", data));
  } else if (IsFriend(asked->UserID())) {
    return Refuse(__func__, Format("Friend {0}", asked->UserID()), "already exist!");
  }
  return _outbox.emplace_back(Create<OutboxFriendRequest>(data.Friend));
}

OutboxRequestPtr FriendsManager::ProcessOutboxRequestAcceptance(const AcceptFriendEvent& data) {
  return Answered(Befriend(_outbox, _friends, data.UserID, __func__, data), true);
}
OutboxRequestPtr FriendsManager::ProcessOutboxRequestRejection(const DeclineFriendEvent& data) {
  return Answered(Take(_outbox, data.UserID, __func__, data), false);
}
OutboxRequestPtr FriendsManager::Answered(OutboxRequestPtr request, bool isYes) {
  // An event that fitted no request leaves an earlier untold answer as it is. The name is copied,
  // since the request is no longer in the list.
  if (request != nullptr) {
    _untoldAnswer = RequestAnswer{request->Name(), isYes};
  }
  return request;
}
OutboxRequestPtr FriendsManager::ProcessOutboxRequestCancellation(const Response& data) {
  return Take(_outbox, data.UserId, __func__, data);
}

// ---- friends

FriendPtr FriendsManager::ProcessFriendRemoval(const Response& data) {
  return DropUnreadMessages(Take(_friends, data.UserId, __func__, data));
}
FriendPtr FriendsManager::ProcessRemovingFromFriends(const RemoveFriendEvent& data) {
  return DropUnreadMessages(Take(_friends, data.UserID, __func__, data));
}

bool FriendsManager::AddLocalUserMessageToFriendConversation(int friendID, const std::string& localUserMsg) {
  const FriendPtr reader = Expect(_friends, friendID, "AddMessage", friendID);
  // FriendChatMessage has no constructor: its fields are filled in the order of their declaration,
  // so SenderID must stay before Text.
  return reader != nullptr &&
         reader->AddMessage(std::make_shared<FriendChatMessage>(LocalUser::UserID(), localUserMsg));
}

FriendPtr FriendsManager::ProcessPrivateMessageReception(const PrivateChatMsgEvent& data) {
  const FriendPtr writer = Expect(_friends, data.UserID, __func__, data);
  if (writer != nullptr) {
    writer->AddMessage(std::make_shared<FriendChatMessage>(data.UserID, data.Message));
  }
  return writer;
}

FriendPtr FriendsManager::ProcessFriendOnlineStatusChanging(const ChangePlayerStateEvent& data) {
  const FriendPtr known = FindFriend(data.UserID);
  if (CanSendFriendRequest(data.UserID)) {
    return Refuse(__func__, "Can`t find friend.", data);
  }
  // All three lists are tried, as a user can be in more than one: the reception of a request, for
  // instance, doesn't look into the outbox. The common base type lets one loop serve them.
  const std::shared_ptr<Player> records[] = {known, Find(_outbox, data.UserID), Find(_inbox, data.UserID)};
  for (const std::shared_ptr<Player>& record : records) {
    if (record != nullptr) {
      record->SetOnlineStatus(data.State);
    }
  }
  return known;
}

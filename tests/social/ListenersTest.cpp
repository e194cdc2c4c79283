/*
 * Feeds hand-made messages to the social and clan listeners and checks what they raise and log.
 * Records are plain tables from numeric keys to values, and a value of another type than the
 * reader wants can make a message unreadable. The later tests work on FriendsManager, a shared
 * instance that keeps its lists between calls, so the order of Clean, SetUserID and
 * InitFriendsList matters there.
 */
#include "network/realtime/ConnectionManager.h"
#include "profile/LocalUser.h"
#include "social/friends/FriendsManager.h"
#include "social/links/ClanListener.h"
#include "social/links/SocialListener.h"
#include "social/links/SocialNetworkManager.h"
#include "tests/support/Support.h"

namespace test {
namespace {

using engine::Parameters;
using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;
using namespace Vexil::Network::Nexar;

using CommunityListenersTest = EngineTest;

TEST_F(CommunityListenersTest, WhatCantBeReadIsLoggedAndNotRaised) {
  SocialListener link;
  int raised = 0;
  link.OnFriendOnlineStateChangedEvent.Add(&link, "", [&](const auto&) { ++raised; });
  link.OnKickFromSquadEvent.Add(&link, "", [&](const auto&) { ++raised; });
  link.OnJoinedToSquadOpDone.Add(&link, "", [&](const auto&, auto) { ++raised; });
  const std::int64_t time = 5;
  link.OnEvent({90, {{12, 1}, {239, time}, {7, 1}}});
  link.OnEvent({196, {{12, 1}, {239, time}, {11, 1}}});
  link.OnOperationResponse({199, 0, {}, Parameters{{8, std::vector{1}}}});
  EXPECT_EQ(std::pair(raised, TakeErrors().size()), std::pair(0, std::size_t{3}));

  // The same event as the first, but key 7 now holds a byte instead of an int, so it is read. The
  // response below has no parameters and still raises its event, since it reports a failure: 1 + 1
  // = 2.
  link.OnEvent({90, {{12, 1}, {239, time}, {7, std::uint8_t{1}}}});
  link.OnOperationResponse({199, -52, {}, {}});
  EXPECT_EQ(raised, 2);
}

TEST_F(CommunityListenersTest, AnUnknownMessageIsLoggedWithoutSignatureAndText) {
  ClanListener link;
  link.OnOperationResponse({249, -1, {}, Parameters{{1, 77}, {2, "secret"}, {100, "secret"}, {240, "secret"}}});
  EXPECT_THAT(TakeErrors(),
              ElementsAre(AllOf(HasSubstr("operation=Leave"), HasSubstr("77"), Not(HasSubstr("secret")))));
}

TEST_F(CommunityListenersTest, ABrokenFriendIsLeftOutOfTheList) {
  const Parameters asker{{12, 1}, {104, std::int16_t{3}}, {98, 1234}, {90, 10}};
  // Without key 7 a record can't become a friend, yet it will do as a request. So asker fails at
  // index 0 of list 20 but counts in list 21, and fighter, whose 7 is 2, remains as the one
  // friend, in battle.
  Parameters fighter = asker;
  fighter[12] = 2;
  fighter[7] = 2;
  FriendsManager& friends = FriendsManager::Instance();
  friends.InitFriendsList(
      Social::Operations::FriendlyListResponse({{20, std::vector{asker, fighter}}, {21, std::vector{asker}}}));
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Can`t create friend! Index=0")));
  ASSERT_EQ(friends.FriendsCount(), 1);
  EXPECT_EQ(std::pair(friends[0]->Name(), friends[0]->OnlineStatus()),
            std::pair(std::string("1234"), UserOnlineStatus::InBattle));
  EXPECT_TRUE(friends.HaveInboxRequest(1));
}

TEST_F(CommunityListenersTest, ConversationsOutliveARestartButNotAChangeOfThePlayer) {
  SocialNetworkManager& link = ConnectionManager::SocialNetworkManager();
  FriendsManager& friends = FriendsManager::Instance();
  const auto& unread = friends.NotificationsManager();
  const auto logIn = [&friends](int user) {
    LocalUser::SetUserID(user);
    friends.InitFriendsList(Social::Operations::FriendlyListResponse(
        {{20, std::vector{Parameters{{12, 2}, {104, std::int16_t{3}}, {98, "Bob"}, {90, 10}, {7, 1}}}}}));
  };
  logIn(5);
  const auto message = std::make_shared<Friends::FriendChatMessage>(2, "At nine?");
  friends[0]->AddMessage(message);
  link.OnPrivateChatMsgReceivedEvent(friends[0], message);
  // Logging in again as 5 brings the message back; 6 gets none, and after him 5 finds his own gone
  // too.
  for (const auto& [user, messages] : {std::pair(5, 1), {6, 0}, {5, 0}}) {
    friends.Clean();
    EXPECT_EQ(unread.GetNewMessagesCount(), 0) << "Nobody knows yet who logs in";
    logIn(user);
    EXPECT_EQ(unread.GetNewMessagesCount(), messages) << user;
    EXPECT_EQ(friends[0]->MessagesCount(), messages) << user;
  }
}

}  // namespace
}  // namespace test

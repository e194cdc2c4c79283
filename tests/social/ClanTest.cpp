/*
 * Checks the client's picture of a clan, which is built from a full answer of the server and then
 * kept up to date by single events. Each test starts from the same small clan and feeds it events
 * dated in seconds relative to that answer, or a later answer that has to be merged in. What
 * matters throughout is time: an event changes the clan only if it isn't older than what is
 * already known. The last tests cover the rules for ranks, error codes, names and tags, some of
 * which depend on the clan set for the local user.
 */
#include "social/clans/Clan.h"

#include "engine/text/Format.h"
#include "foundation/UnixTime.h"
#include "profile/DurationManager.h"
#include "profile/LocalUser.h"
#include "social/clans/ClanUtils.h"
#include "tests/support/Support.h"

namespace test {
namespace {

using namespace ClansLogic;
using namespace ClansLogic::ClanEvent;
using engine::Parameters;
using testing::ElementsAre;
using testing::HasSubstr;
using Rank = MemberAccessLevel;
using enum ClanRequestState;

class ClanModelTest : public EngineTest {
 protected:
  // The player, whose id is 0, and user 2; user 3 asks to enter, user 2 for blueprints.
  static GameLogic::JSON::JSON_ClanExtended Answer(Rank own = Rank::Owner, Rank other = Rank::User) {
    // The totals must agree with the members, as the tests calculate with them: two members with
    // 10 and 20 make the 30 in tr. The applicant would bring 40 more, and request 9 is complete
    // with 3 blueprints.
    GameLogic::JSON::JSON_ClanExtended json;
    json.i.emplace().cid = 7;
    json.i->mcnt = 2;
    json.i->tr = 30;
    json.m = {{0, static_cast<int>(own), "Me", 10, 5}, {2, static_cast<int>(other), "Bob", 20, 5}};
    json.inv = {{3, 3, 0, "Cay", 40, 5}};
    json.br = {{.i = 9, .uid = 2, .bid = 1, .mc = 3}};
    return json;
  }
  // So many seconds after the answer.
  Parameters By(int user, int seconds, Parameters fields) const {
    // Keys 241 and 239 hold who acted and when. They are set last, so they win over the same keys
    // in the given fields.
    fields[241] = user;
    fields[239] = _start + seconds;
    return fields;
  }

  // Declared before the clan so that it is read first. An event at 0 seconds still counts as new,
  // one at -1 as old.
  const std::int64_t _start = UnixTime::CurrentClanServerTime();
  ClanExtended Ours{Answer()};
};

TEST_F(ClanModelTest, AnEventOlderThanTheAnswerOnlyMakesHistoryAndOneToldTwiceNothing) {
  // The departure is older than the answer, which still lists Bob. It is recorded in the history,
  // but he stays a member.
  const EvLeave stale(By(2, -1, {{98, "Bob"}}));
  const auto change = Ours.ProcessMemberLeaving(stale);
  EXPECT_TRUE(change.Record && !change.Member);
  EXPECT_FALSE(Ours.ProcessMemberLeaving(stale).Record);
  EXPECT_FALSE(Ours.ProcessDescriptionChanging(EvChangeDescription(By(0, -1, {{99, "old"}}))));
  EXPECT_TRUE(Ours.ProcessDescriptionChanging(EvChangeDescription(By(0, 5, {{99, "new"}}))));
  // It is newer than the answer but older than the change at 5, so it must not overwrite "new".
  // The departure at 0 below is accepted all the same: a later change of one kind doesn't outdate
  // another kind.
  EXPECT_FALSE(Ours.ProcessDescriptionChanging(EvChangeDescription(By(0, 4, {{99, "overtaken"}}))));
  EXPECT_EQ(Ours.Desc(), "new");

  // Age doesn't matter for a chat message, only whether it is known already.
  const EvChatMessage hello(By(2, -9, {{100, "hello"}}));
  EXPECT_TRUE(Ours.ProcessChatMessage(hello));
  EXPECT_FALSE(Ours.ProcessChatMessage(hello));

  EXPECT_TRUE(Ours.ProcessMemberLeaving(EvLeave(By(2, 0, {{98, "Bob"}}))).Member);
  // Bob takes his 20 with him, 30 - 20 = 10, and his request for blueprints goes too.
  EXPECT_EQ(std::pair(Ours.MembersCount(), Ours.ClanTropiesCount()), std::pair(1, 10));
  EXPECT_TRUE(Ours.BlueprintsRequests().empty());

  // The second call must change nothing. The answer now counts as dated 60 seconds later, so 59 is
  // too old and 60 is just in time; added twice, the correction would put the limit at 120.
  Ours.ApplyClanServerTimeCorrection(60);
  Ours.ApplyClanServerTimeCorrection(60);
  EXPECT_FALSE(Ours.ProcessNameAndTagChanging(EvChangeNameTag(By(0, 59, {{98, "A"}, {97, "B"}}))));
  EXPECT_TRUE(Ours.ProcessNameAndTagChanging(EvChangeNameTag(By(0, 60, {{98, "A"}, {97, "B"}}))));
}

TEST_F(ClanModelTest, AWrongClockDatesEachAnswerOnlyUntilTheServerTellsItsTime) {
  // Tries one event each for a member, a blueprint request and the clan itself, as all three must
  // share the corrected date. Events that are accepted really change the clan, so the successful
  // call comes last.
  const auto takes = [this](int seconds) {
    return std::vector<bool>{
        Ours.ProcessMemberAccessLevelChanging(EvChangeMemberLevel(By(0, seconds, {{92, 2}, {91, 4}}))) != nullptr,
        Ours.ProcessBlueprintDonation(ClanBlueprintDonation(EvDonateBlueprint(By(5, seconds, {{95, 9}, {93, 1}})))) !=
            nullptr,
        Ours.ProcessDescriptionChanging(EvChangeDescription(By(0, seconds, {{99, "new"}})))};
  };
  Ours.ApplyClanServerTimeCorrection(60);
  Ours.UpdateInfo(ClanExtended(Answer()));
  EXPECT_THAT(takes(-100), testing::Each(false));
  // The new answer needs a correction of its own, and only this one may count. The limit is then
  // -100; with the earlier 60 still added it would be -40, and the last check would fail.
  Ours.ApplyClanServerTimeCorrection(-100);
  Ours.ApplyClanServerTimeCorrection(-100);
  EXPECT_THAT(takes(-101), testing::Each(false));
  EXPECT_THAT(takes(-100), testing::Each(true));
}

TEST_F(ClanModelTest, AnApplicantWhoEnteredTheRoomFirstIsCountedOnce) {
  const Parameters cay = By(3, 0, {{89, 3}, {90, 40}, {98, "Cay"}, {91, 2}, {104, 5}});
  const MemberPtr member = Ours.ProcessJoiningToClan(EvJoin(cay)).Member;
  Parameters accepted = cay;
  // One second later, so the second event can't be dropped for its age. He must be recognized as a
  // member already, which leaves 3 members and 30 + 40 = 70.
  accepted[239] = _start + 1;
  EXPECT_EQ(Ours.ProcessEntraceRequestAccepted(EvAcceptInvite(accepted)).Member, member);
  EXPECT_EQ(std::pair(Ours.MembersCount(), Ours.ClanTropiesCount()), std::pair(3, 70));
  EXPECT_TRUE(Ours.Requests().empty());
}

TEST_F(ClanModelTest, WhoHasSpokenBeforeHeWasKnownGetsHisNameFromALaterAnswer) {
  const auto hello = Ours.ProcessChatMessage(EvChatMessage(By(3, 0, {{100, "hello"}})));
  auto json = Answer();
  json.m.push_back({3, 2, "Cay", 40, 5});
  Ours.UpdateInfo(ClanExtended(json));
  // The message itself is updated, so whoever already holds it sees the name as well.
  EXPECT_EQ(hello->SenderName, "Cay");
}

TEST_F(ClanModelTest, GiftsThatArriveLateAllCountUntilTheRequestIsDone) {
  // Lets time pass, so that gifts dated one second after the start arrive late.
  RunSeconds(3);
  const auto give = [this](int user, int count) {
    return Ours.ProcessBlueprintDonation(ClanBlueprintDonation(EvDonateBlueprint(By(user, 1, {{95, 9}, {93, count}}))));
  };
  ASSERT_TRUE(give(0, 1));
  const BlueprintRequestPtr request = give(5, 2);
  ASSERT_TRUE(request);
  // 1 from the player and 2 from user 5 make the 3 that were wanted. The request leaves the list,
  // but the last gift still returns it, so the caller can see the final count.
  EXPECT_EQ(std::pair(request->CurrentCount(), request->DonatedByLocalUser()), std::pair(3, 1));
  EXPECT_TRUE(Ours.BlueprintsRequests().empty());
}

TEST_F(ClanModelTest, AWaitThatALaterAnswerEndsIsToldToHaveEnded) {
  DurationManager& durations = DurationManager::Instance();
  durations.Init();
  int ended = 0;
  durations.OnEnd.Add(&durations, "test", [&ended](const auto&) { ++ended; });
  // The first answer starts a wait of 100 seconds, the second ends it early, and the third finds
  // none running. Hence the end is told exactly once.
  for (const int seconds : {100, -10, -10}) {
    auto json = Answer();
    json.ui.emplace().t = UnixTime::CurrentPHPTime() + seconds;
    LocalUser::SetClan(std::make_shared<ClanExtended>(json), false);
    EXPECT_EQ(LocalUser::Clan()->CanMakeBlueprintsRequest(), seconds < 0);
    RunSeconds(2);
  }
  EXPECT_EQ(ended, 1);
  EXPECT_THAT(TakeErrors(), testing::IsEmpty());
}

TEST_F(ClanModelTest, ALaterAnswerKeepsTheObjectsThatStay) {
  const MemberPtr bob = Ours.GetMember(2);
  const RequestPtr cay = Ours.Requests()[0];
  EXPECT_TRUE(bob->UpdateState(2, true, 5, 1, _start));
  // Has the same time as the state before it, so it isn't newer and is refused; Bob remains in
  // battle.
  EXPECT_FALSE(bob->UpdateState(2, false, 0, 0, _start));
  auto later = Answer();
  // Bob stands here twice, which is reported as an error, and the later entry wins. The player is
  // missing and therefore drops out of the members.
  later.m = {{2, 2, "Bob", 20, 5}, {2, 4, "Robert", 25, 6}, {4, 2, "Dee", 0, 5}};
  later.inv[0].tr = 41;
  later.br.clear();
  Ours.UpdateInfo(ClanExtended(later));
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("stands twice")));
  EXPECT_THAT(Ours.Members(), ElementsAre(testing::Pair(2, bob), testing::Key(4)));
  // Name and rank come from the new answer, while the state set by the event survives it.
  EXPECT_EQ(std::tuple(bob->Name(), bob->MemberAccessLevel(), bob->OnlineStatus()),
            std::tuple("Robert", Rank::Admin, UserOnlineStatus::InBattle));
  EXPECT_EQ(cay->UserTropies, 41);
  EXPECT_TRUE(Ours.BlueprintsRequests().empty());
}

TEST_F(ClanModelTest, RightsFollowTheRanks) {
  using enum MemberAccessLevel;
  // Has to come before the first SetClan, as it checks the case in which the local user has no
  // clan.
  EXPECT_FALSE(ClanUtils::CanLocalUserRemoveMember(Ours.GetMember(2))) << "without a clan";
  // Removing needs a higher rank than the other's. Nobody can give away a rank equal to his own,
  // so an owner can't make a second owner. An admin can't remove another admin but can lower him
  // to Moder.
  const struct {
    Rank Own, Other, Wanted;
    bool MayRemove, MayChange;
  } cases[] = {{Owner, Moder, Admin, true, true},  {Owner, Admin, Owner, true, false},
               {Admin, Moder, Admin, true, false}, {Admin, Admin, Moder, false, true},
               {Admin, Owner, User, false, false}, {Moder, User, User, false, false}};
  for (const auto& one : cases) {
    LocalUser::SetClan(std::make_shared<ClanExtended>(Answer(one.Own, one.Other)), false);
    const MemberPtr other = LocalUser::Clan()->GetMember(2);
    EXPECT_EQ(ClanUtils::CanLocalUserRemoveMember(other), one.MayRemove) << &one - cases;
    EXPECT_EQ(ClanUtils::CanLocalUserChangeMemberAccessLevel(other, one.Wanted), one.MayChange) << &one - cases;
  }
}

TEST_F(ClanModelTest, OnlySomeRefusalsHaveAStateOfTheirOwn) {
  EXPECT_EQ(ClanUtils::ConvertErrorCodeToClanRequestState(ErrorInfo::CODE::CLAN_ACCESS_DISABLE), ClanIsClosed);
  EXPECT_THAT(TakeErrors(), testing::IsEmpty());
  for (const auto code : {ErrorInfo::CODE::CLAN_ACCESS_OPEN, ErrorInfo::CODE::CLAN_ACCESS_ONLY_INVITE}) {
    // Codes without a state of their own still give a usable result, but each is reported.
    // TakeErrors also clears the list, so every round expects just its own message.
    EXPECT_EQ(ClanUtils::ConvertErrorCodeToClanRequestState(code), UnknownError);
    EXPECT_THAT(TakeErrors(), ElementsAre(Format("Could not parse error {0}", code)));
  }
}

TEST_F(ClanModelTest, NamesAreCountedInCharacters) {
  // Length is counted in characters, not bytes: Волк has 4 in 8 bytes, and the last text has
  // exactly 16, still allowed for a name but too long for a tag. A space is valid in a name only.
  // With "ёжи" and "abc\n" the length is fine, so it is a character that is refused.
  const std::tuple<const char*, ClanRequestState, ClanRequestState> cases[] = {
      {"ab", InvalidNameLength, InvalidTagLength},
      {"Волк", OK, OK},
      {"a b", OK, InvalidTag},
      {"ёжи", InvalidName, InvalidTag},
      {"abc\n", InvalidName, InvalidTag},
      {"Шестнадцать букв", OK, InvalidTagLength}};
  for (const auto& [text, asName, asTag] : cases) {
    EXPECT_EQ(std::pair(ClanUtils::IsValidName(text), ClanUtils::IsValidTag(text)), std::pair(asName, asTag)) << text;
  }
  // Neighbouring invalid characters come as one piece, and a valid one between them starts a new
  // piece.
  EXPECT_THAT(ClanUtils::GetNotValidCharacters("a!?b#"), ElementsAre("!?", "#"));
}

}  // namespace
}  // namespace test

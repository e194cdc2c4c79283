/*
 * Asks the web server about clans and for changes to them, and carries each answer to the profile,
 * the clan server and the caller's handler. Methods that return a state or a bool refuse at once
 * through it, and the handler then stays silent; an OK or true means only that the question went
 * out. Ask reads the answer, runs what follows from a yes and, when a change is in doubt, reloads
 * the player's record before it tells the caller. Announcing passes the signature from a yes on to
 * the clan server. The player's clan itself is kept in LocalUser, which Follow, Join,
 * EnterCreatedClan and FindOwnClan fill.
 */
#include "social/clans/ClansAjaxManager.h"

#include "data/catalogue/Blueprint.h"
#include "data/config/Configuration.h"
#include "data/json/UserInfo.h"
#include "economy/ShopCostHelper.h"
#include "engine/json/Json.h"
#include "engine/text/Format.h"
#include "foundation/ExceptionAnalytic.h"
#include "network/realtime/ConnectionManager.h"
#include "network/web/Ajax.h"
#include "network/web/WebUrls.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "profile/PlayerReload.h"
#include "social/links/ClanNetworkManager.h"
#include "ui/framework/popups/GameErrorPopup.h"
#include "ui/framework/popups/PopupManager.h"

REGISTER(ClansAjaxManager)

using namespace ClansLogic;
using namespace GameLogic::JSON;
using Change = Vexil::Network::Nexar::Clan::OperationCode;
using DoneHandler = ClansAjaxManager::DoneHandler;
using StateHandler = ClansAjaxManager::StateHandler;
using enum ClanRequestState;

namespace {

// None when no answer came, or none that can be read.
template <class Answer>
using Hearer = std::function<void(const std::optional<Answer>&)>;

// For changes that the clan, read anew, can't prove.
bool IsUnknown() {
  // False leaves the server's own answer standing after the reload. An empty IsDone would do
  // something else: Ask would then skip the reload altogether.
  return false;
}

struct Question {
  std::string Url;
  engine::HttpForm Form{};
  // Only for a change: whether the player's clan shows that it was made.
  std::function<bool()> IsDone = nullptr;
};

// An empty handler is allowed, and Ask relies on that when it drops onYes.
template <class Handler, class... Arguments>
void Tell(const Handler& handler, const Arguments&... arguments) {
  if (handler) {
    handler(arguments...);
  }
}

// The report leaves out the text, which may hold a signature.
template <class Answer>
std::optional<Answer> Read(const std::string& text) {
  // A text that can't be parsed goes on as nullopt, just like no answer, so for a change it still
  // leads to the reload in HearOfChange.
  try {
    return engine::Json::Read<Answer>(text);
  } catch (const engine::Error& error) {
    ExceptionAnalytic::Instance().AddException("[ClansAjaxManager] An answer can't be read. Message={0}",
                                               error.Message());
    return std::nullopt;
  }
}

// When no answer came, or a no to another attempt, the server may have made the change all the same.
template <class Answer>
void HearOfChange(const std::optional<Answer>& answer, const AjaxRequest& request, const std::function<bool()>& isDone,
                  const Hearer<Answer>& hear) {
  PlayerReload::IfRepeated(request, [=](const JSON_LocalUserTotalInfo* record) {
    // Runs at the end of Follow, when LocalUser has been brought up to date as far as possible, so
    // isDone looks at the renewed clan. If a change of name was made but its answer got lost, the
    // clan now bears the new name and the handler hears a yes.
    const auto tell = [=] {
      // This yes holds nothing but its result: there is no signature or id from the server in it.
      // It also goes to hear alone, so onYes doesn't run, and nothing is paid or announced on this
      // path.
      Answer yes;
      yes.result = true;
      hear(isDone() ? yes : answer);
    };
    // The way into the room may be what has failed, and would begin again and again.
    ClansAjaxManager::Follow(record, tell, false);
  });
}

// The same question asked again before its answer goes out only once. Then both callers hear the answer, but what
// follows from a yes happens once.
template <class Answer>
void Ask(const Question& question, Hearer<Answer> hear, std::function<void(const Answer&)> onYes = nullptr) {
  const AjaxRequestPtr asked = Ajax::GetRequest(question.Url, question.Form);
  const AjaxRequestPtr pending = Ajax::Request(asked);
  // A pointer other than the one handed in means that the same question was already under way.
  // Without onYes, a button pressed twice can't pay or announce twice.
  if (pending != asked) {
    onYes = nullptr;
  }
  const ClansAjaxManager* owner = &ClansAjaxManager::Instance();
  const auto end = [hear, onYes, isDone = question.IsDone](const std::optional<Answer>& answer, AjaxRequest& request) {
    // Other types of answer have no result to judge and go straight to hear.
    if constexpr (std::derived_from<Answer, JSON_Response>) {
      if (answer && answer->result) {
        // Runs before hear, so a price has been taken by the time the handler is told.
        Tell(onYes, *answer);
      } else if (isDone) {
        // HearOfChange takes over the duty to call hear, so this must return or the caller would
        // be told twice.
        return HearOfChange(answer, request, isDone, hear);
      }
    }
    hear(answer);
  };
  pending->OnComplete.Add(owner, "answer",
                          [end](const std::string& text, AjaxRequest& request) { end(Read<Answer>(text), request); });
  pending->OnFail.Add(owner, "fail", [end](const std::string& error, AjaxRequest& request) {
    ExceptionAnalytic::Instance().AddException("[ClansAjaxManager] No answer has come. Message={0}", error);
    end(std::nullopt, request);
  });
}

ClanRequestState StateOf(const std::optional<JSON_Response>& answer) {
  if (answer && answer->result) {
    return OK;
  }
  // A refusal without a code gives no reason and is treated like no answer. The table in ClanUtils
  // turns NONE into OK, which must not be said of a refusal.
  if (!answer || answer->code == 0) {
    return UnknownError;
  }
  const ErrorInfo::CODE code = answer->GetErrorInfo();
  // The clan lets people in another way than when the player last looked at it.
  const bool hasChangedEntry =
      code == ErrorInfo::CODE::CLAN_ACCESS_OPEN || code == ErrorInfo::CODE::CLAN_ACCESS_ONLY_INVITE;
  // These two codes have no row in the table of ClanUtils, which would log them and give
  // UnknownError.
  return hasChangedEntry ? WrongClanAccessType : ClanUtils::ConvertErrorCodeToClanRequestState(code);
}

// Shows the player a refusal, but not during a fight.
bool IsYes(const std::optional<JSON_Response>& answer) {
  // Asking has a side effect, the popup, so call it once for an answer. When no answer came, the
  // result is false and nothing is shown.
  const auto popups = GameUI::PopupManager::Instance();
  if (answer && !answer->result && !popups->WouldCoverFight()) {
    popups->ShowErrorPopup()->FillWithLocalization(
        "Clans/requestState_Title", ClanUtils::RequestStateToLocTerm(StateOf(answer)), "Gui/btnOk", false);
  }
  return answer && answer->result;
}

// This overload goes through IsYes, so a refusal is shown to the player here and the handler gets
// a bare false.
Hearer<JSON_ClanResponse> Telling(DoneHandler handler) {
  return [handler](const auto& answer) { Tell(handler, IsYes(answer)); };
}

// With a state handler no popup is shown; explaining the state is left to whoever gave the
// handler.
Hearer<JSON_ClanResponse> Telling(StateHandler handler) {
  return [handler](const auto& answer) { Tell(handler, StateOf(answer)); };
}

// Hands the signature to the clan server.
auto Announcing(Change change, int clanID) {
  // Made to be given to Ask as onYes. It keeps the change and the id by value, because it runs
  // after the caller has returned.
  return [=](const JSON_ClanResponse& answer) {
    ConnectionManager::ClanNetworkManager().SendRequest(change, clanID, answer.req);
  };
}

// The common way for a change that needs nothing but the announcement after a yes. The type of the
// handler picks the overload of Telling, and so whether a popup appears. Changes that must also
// pay or enter call Ask themselves.
template <class Handler>
void AskForChange(Change change, const Clan& clan, Question question, Handler handler) {
  if (!question.IsDone) {
    question.IsDone = &IsUnknown;
  }
  Ask<JSON_ClanResponse>(question, Telling(std::move(handler)), Announcing(change, clan.ClanID()));
}

std::function<bool()> IsIn(int clanID) {
  // Looks at LocalUser when it is called, not when it is made, so after a reload it judges the
  // renewed clan.
  return [clanID] { return LocalUser::Clan() != nullptr && LocalUser::Clan()->ClanID() == clanID; };
}

// Joins with "&", so the endpoint must already have begun its query.
std::string About(int clanID, const std::string& endpoint) {
  return Format("{0}&cid={1}", endpoint, clanID);
}

// A founder is known by his clan also on another device.
template <class Kind>
std::vector<std::shared_ptr<Kind>> ClansIn(const JSON_ClansList& answer) {
  std::vector<std::shared_ptr<Kind>> clans;
  // An answer without a list gives an empty vector here; telling it from a failure is up to the
  // caller.
  for (const JSON_Clan& clan : answer.d.value_or(std::vector<JSON_Clan>())) {
    clans.push_back(std::make_shared<Kind>(clan));
    if (clans.back()->FounderID() == LocalUser::UserID() && !LocalUser::HaveUserCreatedClan()) {
      LocalUser::SetHaveUserCreatedClan(true);
    }
  }
  return clans;
}

// Who has too little is led to the bank.
ClanRequestState CheckNamesAndPrice(const std::string& name, const std::string& tag,
                                    const std::optional<ShopCost>& price) {
  // The texts come before the price, so the bank opens only for a name and tag that could be used.
  for (const ClanRequestState state : {ClanUtils::IsValidName(name), ClanUtils::IsValidTag(tag)}) {
    if (state != OK) {
      return state;
    }
  }
  return ShopCostHelper::CanBuyCheck(price, ShopCostHelper::NotEnoughMoneyBehaviourType::ShowAppropriateShopTab)
             ? OK
             : NotEnoughMoney;
}

void Pay(const std::optional<ShopCost>& price) {
  if (price) {
    LocalUser::SubShopCost(*price);
  }
}

// Asks for the clan until a readable answer comes or the player has a clan by another way. The
// pauses double up to the limit: 10, 20, 40, 80, 160, then 300 seconds each time.
engine::Routine FindOwnClan(int clanID) {
  constexpr float LONGEST_PAUSE = 300;  // seconds
  // Shared with the callbacks, because an answer may arrive after this routine has been stopped
  // and its locals are gone.
  const auto isAnswered = std::make_shared<bool>(false);
  for (float pause = 10;; pause = std::min(2 * pause, LONGEST_PAUSE)) {
    co_await engine::Seconds(pause);
    // Checked after the pause, since the answer to the previous question or another way into a
    // clan may have come meanwhile.
    if (*isAnswered || LocalUser::Clan() != nullptr) {
      co_return;
    }
    Ask<JSON_ClanExtended>({About(clanID, WebUrls::CLAN_GET_CLAN_INFO_URL())}, [=](const auto& answer) {
      *isAnswered = answer.has_value();  // by now it may be gone, or he no member any more
      const auto clan = answer && answer->i ? std::make_shared<ClanExtended>(*answer) : nullptr;
      // LocalUser is looked at again because a clan may have been set while the question was out.
      // The member list must name the player, or he would be put into a clan he no longer belongs
      // to.
      if (clan != nullptr && LocalUser::Clan() == nullptr && clan->GetMember(LocalUser::UserID()) != nullptr) {
        LocalUser::SetClan(clan, true);
        ConnectionManager::ClanNetworkManager().EnterRoom();
      }
    });
  }
}

ClanRequestState CheckLevelAndClan(const std::shared_ptr<Clan>& clan) {
  // Only the minimum of the game is checked here, and it holds for a founder too. The clan's own
  // minimum follows in ClanUtils.
  if (LocalUser::Level() < Configuration::MinLevelToEnterClan()) {
    return NotEnoughUserLevel;
  }
  return clan == nullptr ? UnknownError : OK;
}

}  // namespace

// ---- reading

void ClansAjaxManager::GetClanInfo(int clanID, ClanHandler handler) {
  Ask<JSON_ClanExtended>({About(clanID, WebUrls::CLAN_GET_CLAN_INFO_URL())}, [=](const auto& answer) {
    // An answer about another clan, or without one, counts as a failure, and the handler gets a
    // null clan.
    const bool isTold = answer && answer->i && answer->i->cid == clanID;
    Tell(handler, isTold ? std::make_shared<ClanExtended>(*answer) : nullptr);
  });
}

// Brings LocalUser in line with the player's record. Without a record nothing is known and the
// clan stays as it is; a record without a clan removes it; otherwise the clan is read anew. Each
// path ends in onEnd, also when the reading fails, so a caller may wait for it.
void ClansAjaxManager::Follow(const JSON_LocalUserTotalInfo* record, const std::function<void()>& onEnd,
                              bool entersKnownRoom) {
  // Taken before the question goes out, for comparison with the clan in the record; 0 stands for
  // no clan in both numbers.
  const int known = LocalUser::Clan() == nullptr ? 0 : LocalUser::Clan()->ClanID();
  const int told = record != nullptr && record->cl ? record->cl->cid : 0;
  if (record == nullptr || told == 0) {
    if (record != nullptr) {
      LocalUser::RemoveClan(true);
    }
    return onEnd();
  }
  Instance().GetClanInfo(told, [=](const ClanPtr& clan) {
    if (clan != nullptr) {
      LocalUser::SetClan(clan, true);
      ClanNetworkManager& link = ConnectionManager::ClanNetworkManager();
      // A clan that is new to the client needs its room in any case. With known 0 and told 42 the
      // room is entered even if entersKnownRoom is false; with 42 in both it is entered only if
      // the caller wants it.
      if (told != known || entersKnownRoom) {
        link.EnterRoom();
      }
      // Comes after SetClan, so whoever hears it finds the renewed clan in LocalUser.
      link.OnClanRefreshedEvent();
    } else if (known == 0) {
      // Only for a player without a clan: with one in LocalUser the search would end at its first
      // look.
      EnterLater(told);
    }
    onEnd();
  });
}

void ClansAjaxManager::EnterLater(int clanID) {
  // One handle for all calls, so a new search replaces the one before and two never run side by
  // side.
  static engine::RoutineHandle later;
  Ajax::Instance().StopRoutine(later);
  later = Ajax::Instance().StartRoutine(FindOwnClan(clanID));
}

void ClansAjaxManager::GetClansList(ListHandler<AnyClan> handler) {
  Ask<JSON_ClansList>({WebUrls::CLAN_GET_LIST_URL()}, [handler](const auto& answer) {
    // A yes without a list is told as a failure here, unlike in SearchClan.
    Tell(handler, IsYes(answer) && answer->d ? std::optional(ClansIn<Clan>(*answer)) : std::nullopt);
  });
}

bool ClansAjaxManager::SearchClan(const std::string& query, int minTrophies, ClanAccessType type,
                                  ListHandler<ClanPtr> handler) {
  const engine::HttpForm form{{"val", query},
                              {"trop", std::to_string(minTrophies)},
                              {"type", std::to_string(static_cast<int>(type))},
                              {"fs", "1"}};
  Ask<JSON_ClansList>({WebUrls::CLAN_SEARCH_URL(), form}, [handler](const auto& answer) {
    // A yes without a list means that nothing was found and gives an empty list; nullopt is kept
    // for a failure.
    Tell(handler, IsYes(answer) ? std::optional(ClansIn<ClanExtended>(*answer)) : std::nullopt);
  });
  return true;
}

// ---- coming and going

ClanRequestState ClansAjaxManager::JoinRoom(const AnyClan& clan, DoneHandler handler) {
  // Must come before clan is dereferenced: EnterCreatedClan passes a null clan when it couldn't be
  // read, and counts on the refusal.
  const State state = CheckLevelAndClan(clan);
  if (state == OK) {
    AskForChange(Change::Join, *clan, {About(clan->ClanID(), WebUrls::CLAN_JOIN_ROOM_URL())}, std::move(handler));
  }
  return state;
}

ClanRequestState ClansAjaxManager::TryEnterClan(const AnyClan& clan, StateHandler handler) {
  if (const State state = CheckLevelAndClan(clan); state != OK) {
    return state;
  }
  // Comes before the access type, so that a founder gets back even into a closed clan.
  if (clan->FounderID() == LocalUser::UserID()) {
    return JoinClanAsFounder(clan, std::move(handler));
  }
  // The type is the one in the caller's copy of the clan. If it has changed on the server since,
  // the refusal comes back as WrongClanAccessType.
  switch (clan->ClanAccessType()) {
    case ClanAccessType::ByInvite:
      return SendEnterRequest(clan, std::move(handler));
    case ClanAccessType::Open:
      return JoinClan(clan, std::move(handler));
    case ClanAccessType::Disable:
      return ClanIsClosed;
    default:
      return UnknownError;
  }
}

ClanRequestState ClansAjaxManager::JoinClanAsFounder(const AnyClan& clan, StateHandler handler) {
  const State state = ClanUtils::CanLocalUserJoinAsFounder(clan);
  if (state == OK) {
    // The false keeps a returning founder from getting the notice about joining an open clan.
    Join(WebUrls::CLAN_JOIN_FOUNDER_URL(), clan->ClanID(), false, std::move(handler));
  }
  return state;
}

ClanRequestState ClansAjaxManager::JoinClan(const AnyClan& clan, StateHandler handler) {
  const State state = ClanUtils::CanLocalUserEnterTheClan(clan, ClanAccessType::Open);
  if (state == OK) {
    Join(WebUrls::CLAN_JOIN_MEMBER_URL(), clan->ClanID(), true, std::move(handler));
  }
  return state;
}

void ClansAjaxManager::Join(const std::string& endpoint, int clanID, bool isOpenClan, StateHandler handler) {
  // Follows a yes. The join is announced whether or not the clan could be read, since the
  // signature is at hand only in this answer; without the clan, EnterLater goes on looking for it.
  const auto enter = [=, this](const JSON_ClanResponse& answer) {
    GetClanInfo(clanID, [=](const ClanPtr& clan) {
      if (clan == nullptr) {
        Announcing(Change::Join, clanID)(answer);
        return EnterLater(clanID);
      }
      // The clan is set before the announcement and the notice, so both find the player already in
      // it.
      LocalUser::SetClan(clan, true);
      Announcing(Change::Join, clanID)(answer);
      if (isOpenClan) {
        ConnectionManager::ClanNetworkManager().NotificationManager().OnLocalUserHasBeenJoinedOpenedClan(clan);
      }
    });
  };
  // The handler may hear OK before LocalUser has the clan: enter only starts the reading, and Ask
  // tells the handler right after. IsIn settles the case where the answer was lost but the player
  // did get in.
  Ask<JSON_ClanResponse>({About(clanID, endpoint), {}, IsIn(clanID)}, Telling(std::move(handler)), enter);
}

ClanRequestState ClansAjaxManager::SendEnterRequest(const AnyClan& clan, StateHandler handler) {
  const State state = ClanUtils::CanLocalUserEnterTheClan(clan, ClanAccessType::ByInvite);
  if (state == OK) {
    // A request doesn't make the player a member, so his clan can't prove it. If the answer is
    // lost, the handler hears UnknownError even after the reload.
    AskForChange(Change::AddInvite, *clan, {About(clan->ClanID(), WebUrls::CLAN_ADD_INVITE_URL())}, std::move(handler));
  }
  return state;
}

ClanRequestState ClansAjaxManager::CreateClan(const std::string& name, const std::string& tag, const std::string& desc,
                                              CreationHandler handler) {
  if (LocalUser::Level() < Configuration::MinLevelToCreateClan()) {
    return NotEnoughUserLevel;
  }
  // Checked after the level, because a lack of money leads the player to the bank, which is of no
  // use to one who may not found a clan yet.
  if (const State state = CheckNamesAndPrice(name, tag, Configuration::ClanCreationCost()); state != OK) {
    return state;
  }
  // Tells after a reload whether the clan was founded although no yes arrived.
  const auto isMine = [] {
    return LocalUser::Clan() != nullptr && LocalUser::Clan()->FounderID() == LocalUser::UserID();
  };
  Ask<JSON_CreationClanResponse>(
      {WebUrls::CLAN_CREATE_URL(), {{"data[name]", name}, {"data[tag]", tag}, {"data[desc]", desc}}, isMine},
      [this, handler](const auto& answer) {
        const State state = StateOf(answer);
        if (state != OK) {
          return Tell(handler, nullptr, state);
        }
        LocalUser::SetHaveUserCreatedClan(true);
        // After a lost answer the reload has already set the clan, and the yes made up in
        // HearOfChange holds no id from the server, so the handler is told at once. Otherwise the
        // clan with the id in the answer is fetched and entered first.
        LocalUser::Clan() == nullptr ? void(StartRoutine(EnterCreatedClan(answer->id, handler)))
                                     : Tell(handler, LocalUser::Clan(), OK);
      },
      [](const auto&) { Pay(Configuration::ClanCreationCost()); });
  return OK;
}

// The servers need a moment to know of it.
engine::Routine ClansAjaxManager::EnterCreatedClan(int clanID, CreationHandler handler) {
  co_await engine::Seconds(1);
  GetClanInfo(clanID, [this, clanID, handler](const ClanPtr& clan) {
    if (clan != nullptr) {
      LocalUser::SetClan(clan, true);
    } else {
      // The clan exists even if it can't be read now, so the search for it goes on after the
      // handler has been told.
      EnterLater(clanID);
    }
    // The state stays OK when the room wasn't entered, because the clan has been founded; a null
    // clan tells the handler the difference.
    const auto finish = [handler](bool hasEntered) { Tell(handler, hasEntered ? LocalUser::Clan() : nullptr, OK); };
    // JoinRoom calls finish only if it returns OK. A refusal, such as for a null clan, must be
    // passed on here, or the handler would never be told.
    if (JoinRoom(clan, finish) != OK) {
      finish(false);
    }
  });
}

void ClansAjaxManager::LeaveClan(const AnyClan& clan, DoneHandler handler) {
  // After a reload the leaving counts as done if the player has no clan or another one, which is
  // why IsIn is turned round.
  AskForChange(Change::Leave, *clan,
               {About(clan->ClanID(), WebUrls::CLAN_LEAVE_URL()), {}, std::not_fn(IsIn(clan->ClanID()))},
               std::move(handler));
}

void ClansAjaxManager::SendSetClanToGM(const AnyClan& clan, DoneHandler handler) {
  // Has no IsDone, so a failure reaches the handler directly as false, without a reload or a
  // popup. Without a clan the id sent is 0.
  Ask<JSON_SendToGMRequest>(
      {About(clan == nullptr ? 0 : clan->ClanID(), WebUrls::CLAN_SEND_CHANGES_TO_GM_URL())},
      [handler](const auto& answer) { Tell(handler, answer && answer->result); },
      [](const auto& answer) { ConnectionManager::ClanNetworkManager().SendSetClan(answer.gmreq); });
}

// ---- leading

void ClansAjaxManager::ApproveRequest(const AnyClan& clan, const ClanRequest& request, StateHandler handler) {
  // There is no return value to refuse through, so the handler is called at once, before this
  // method returns.
  if (clan->IsFull()) {
    return Tell(handler, ClanIsFull);
  }
  const std::string url =
      Format("{0}&cid={1}&uid={2}", WebUrls::CLAN_REQUEST_APPROVE_URL(), clan->ClanID(), request.InvitedUserID);
  AskForChange(Change::AcceptInvite, *clan, {url}, std::move(handler));
}

void ClansAjaxManager::RejectRequest(const AnyClan& clan, const ClanRequest& request, DoneHandler handler) {
  const std::string url = Format("{0}&cid={1}&uid={2}&iuid={3}", WebUrls::CLAN_REQUEST_REJECT_URL(), clan->ClanID(),
                                 request.InvitedUserID, request.InviterID);
  AskForChange(Change::DeclineInvite, *clan, {url}, std::move(handler));
}

bool ClansAjaxManager::RemoveMember(const MemberPtr& member, const AnyClan& clan, DoneHandler handler) {
  // Also turns away a null member, so member can be dereferenced below.
  if (!ClanUtils::CanLocalUserRemoveMember(member)) {
    return false;
  }
  const std::string url =
      Format("{0}&uid={1}&cid={2}", WebUrls::CLAN_REMOVE_MEMBER_URL(), member->UserID(), clan->ClanID());
  AskForChange(Change::Remove, *clan, {url}, std::move(handler));
  return true;
}

bool ClansAjaxManager::ChangeMemberAccessLevel(const MemberPtr& member, const AnyClan& clan, MemberAccessLevel rank,
                                               DoneHandler handler) {
  // Refuses a null member as well, before its id is read. The rank then travels as its number in
  // the enum, so reordering MemberAccessLevel would change what is sent.
  if (!ClanUtils::CanLocalUserChangeMemberAccessLevel(member, rank)) {
    return false;
  }
  const std::string url = Format("{0}&uid={1}&cid={2}&mlvl={3}", WebUrls::CLAN_CHANGE_MEMBER_ACCESS_LEVEL_URL(),
                                 member->UserID(), clan->ClanID(), static_cast<int>(rank));
  AskForChange(Change::ChangeMemberLevel, *clan, {url}, std::move(handler));
  return true;
}

ClanRequestState ClansAjaxManager::ChangeNameAndTag(const AnyClan& clan, const std::string& name,
                                                    const std::string& tag, StateHandler handler) {
  const State state = CheckNamesAndPrice(name, tag, Configuration::ClanNameTagChangingCost());
  if (state == OK) {
    // Copies the texts, since it runs after the caller's strings may be gone. Both must match, so
    // a clan with the new name but the old tag doesn't count as changed.
    const auto isDone = [name, tag] {
      return LocalUser::Clan() != nullptr && LocalUser::Clan()->Name() == name && LocalUser::Clan()->Tag() == tag;
    };
    // Calls Ask directly because a yes must also take the price, which AskForChange has no place
    // for.
    Ask<JSON_ClanResponse>({About(clan->ClanID(), WebUrls::CLAN_CHANGE_NAME_TAG_URL()),
                            {{"data[name]", name}, {"data[tag]", tag}},
                            isDone},
                           Telling(std::move(handler)),
                           [announce = Announcing(Change::ChangeNameTag, clan->ClanID())](const auto& answer) {
                             Pay(Configuration::ClanNameTagChangingCost());
                             announce(answer);
                           });
  }
  return state;
}

ClanRequestState ClansAjaxManager::ChangeDescription(const AnyClan& clan, const std::string& desc,
                                                     StateHandler handler) {
  const State state = ClanUtils::IsValidDesc(desc);
  if (state == OK) {
    // Gives no proof for the reload, so after a lost answer the handler hears UnknownError even if
    // the text was changed.
    AskForChange(Change::ChangeDescription, *clan,
                 {About(clan->ClanID(), WebUrls::CLAN_CHANGE_DESC_URL()), {{"data[desc]", desc}}}, std::move(handler));
  }
  return state;
}

bool ClansAjaxManager::ChangeClanAccessLevel(const AnyClan& clan, ClanAccessType type, int minLevel, int minTrophies,
                                             DoneHandler handler) {
  // Settings that are all the same aren't sent. The caller gets the same false as for a player
  // without the right, so it can't tell the two apart.
  const bool isSame = type == clan->ClanAccessType() && minLevel == clan->MinUserLevelToEnterClan() &&
                      minTrophies == clan->MinUserTropiesToEnterClan();
  if (isSame || !ClanUtils::CanLocalUserChangeClanAccessLevel()) {
    return false;
  }
  const std::string url = Format("{0}&cid={1}&type={2}&lvl={3}&trop={4}", WebUrls::CLAN_CHANGE_ACCESS_URL(),
                                 clan->ClanID(), static_cast<int>(type), minLevel, minTrophies);
  AskForChange(Change::ChangeAccess, *clan, {url}, std::move(handler));
  return true;
}

// ---- blueprints

bool ClansAjaxManager::AskBlueprints(const AnyClan& clan, const Blueprint& blueprint,
                                     std::function<void(int)> handler) {
  // The player must own at least one of the blueprint to ask for more.
  if (blueprint.CurrentCount() < 1) {
    return false;
  }
  // The handler gets the id of the new request, or -1 after a failure. Nothing in the clan is
  // looked at as proof, so after a lost answer it stays -1.
  Ask<JSON_ClanBlueprintRequestResponse>(
      {Format("{0}&cid={1}&bid={2}", WebUrls::CLAN_REQUEST_BP_URL(), clan->ClanID(), blueprint.ID()), {}, &IsUnknown},
      [handler](const auto& answer) { Tell(handler, IsYes(answer) ? answer->id : -1); },
      Announcing(Change::BlueprintRequest, clan->ClanID()));
  return true;
}

bool ClansAjaxManager::DonateBlueprints(const AnyClan& clan, const ClanBlueprintRequest& request, int count,
                                        DoneHandler handler) {
  // One and the same item must match the id and have something left; an item with a count of 0
  // doesn't qualify.
  const bool ownsSome = std::ranges::any_of(Inventory::Instance().Blueprint(), [&](const auto& owned) {
    return owned->ID() == request.BlueprintID() && owned->CurrentCount() > 0;
  });
  if (request.IsRequestDone() || !ownsSome) {
    return false;
  }
  Ask<JSON_ClanResponse>(
      {Format("{0}&cid={1}&rid={2}&cnt={3}", WebUrls::CLAN_DONATE_BP_URL(), clan->ClanID(), request.RequestID(), count),
       {},
       &IsUnknown},
      [handler](const auto& answer) {
        // Somebody else was quicker: nothing to complain of.
        const bool isTooLate = answer && answer->GetErrorInfo() == ErrorInfo::CODE::CLAN_BLUEPRINT_INCORRECT_COUNT;
        // The order matters: isTooLate is tested first, so IsYes isn't called and its popup
        // doesn't appear. The handler still hears false, as nothing was given.
        Tell(handler, !isTooLate && IsYes(answer));
      },
      Announcing(Change::BlueprintDonate, clan->ClanID()));
  return true;
}

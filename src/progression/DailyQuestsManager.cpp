/*
 * Builds today's quests from templates and the player's record, keeps their counts in the device's
 * settings, and sends the requests that take a reward or change a quest. InitBaseList has to run
 * before InitTodayQuests, which finds the templates by id. A reward's answer ends in OnRewarded or
 * OnRefused; a change goes from the advert through SendChange to Replace. Handlers hold the quest
 * they were started for, while a new record may meanwhile fill the list with new objects, so they
 * look there again by id or index.
 */
#include "progression/DailyQuestsManager.h"

#include <algorithm>
#include <functional>

#include "boot/Auth.h"
#include "data/catalogue/Supplies.h"
#include "data/catalogue/Weapon.h"
#include "data/catalogue/Wear.h"
#include "data/json/BaseLists.h"
#include "data/json/JSONHelper.h"
#include "data/json/Quests.h"
#include "economy/ShopManager.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/json/Node.h"
#include "engine/settings/Settings.h"
#include "engine/text/Encoding.h"
#include "engine/text/Format.h"
#include "engine/text/Numbers.h"
#include "foundation/ExceptionAnalytic.h"
#include "foundation/Lookup.h"
#include "foundation/UnixTime.h"
#include "matchmaking/BattleServerConnectionController.h"
#include "network/web/Ajax.h"
#include "network/web/WebUrls.h"
#include "platform/ads/ADSManager.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "profile/PlayerReload.h"
#include "progression/RewardRequest.h"
#include "ui/framework/popups/WaitingPopup.h"
#include "ui/progression/RewardPopup.h"

namespace Quests {

namespace {

using engine::Log;
using engine::Settings;
using GameLogic::JSON::JSON_ChangeQuestResponse;
using GameLogic::JSON::JSON_CompleteQuestResponse;
using GameLogic::JSON::JSON_LocalUserTotalInfo;
using QuestState = ActiveQuest::QuestState;

constexpr float LONGEST_WAIT_SEC = 300;
// The server's clock may be a little behind.
constexpr std::int64_t SPARE_SEC = 2;
// With all its attempts.
constexpr std::int64_t LONGEST_REQUEST_SEC = 190;

void Ask(const std::string& url, const RewardRequest::Handler& onAnswer) {
  using GameUI::Popups::WaitingPopup;
  // Made before the request, because the answer's handler needs it, though the popup opens only
  // afterwards. Both share the one reference, which is still empty if the answer comes first.
  const auto waiting = std::make_shared<engine::Ref<WaitingPopup>>();
  const std::weak_ptr<void> pending =
      RewardRequest::Send(url, [waiting, onAnswer](const std::string& text, const JSON_LocalUserTotalInfo* record) {
        // First, since what the handler opens would cover it.
        if (*waiting) {
          (*waiting)->Destroy();
        }
        onAnswer(text, record);
      });
  // An expired pointer means that nothing is waiting any more, so no popup is opened. Otherwise it
  // stays until the request is gone, for 300 seconds at most.
  if (!pending.expired()) {
    *waiting = WaitingPopup::ShowPopupWhile([pending] { return !pending.expired(); }, LONGEST_WAIT_SEC);
  }
}

std::string RewardUrl(const ActiveQuest& quest) {
  // The server counts the places from 1, so index 0 is sent as ind=1.
  return Format("{0}&ind={1}", WebUrls::QUEST_COMPLETE_URL(), quest.Index() + 1);
}

// Something on the way to the server may answer in words of its own.
bool IsServersWord(const std::string& text) {
  // Tells a refusal from noise: {"result":false} is the server's word, while an HTML error page
  // fails to parse and is not.
  try {
    const engine::JsonNode json = engine::JsonNode::Parse(text);
    return json.IsObject() && json.Has("result");
  } catch (const engine::ParseError&) {
    return false;
  }
}

void AddContractReward(const Quest& quest) {
  using GameUI::Popups::RewardPopup;
  // An amount for the currencies, a chest type for a chest.
  const int value = quest.RewardValue();
  switch (quest.RewardType()) {
    case QuestRewardType::CHEST_TYPE: {
      GameLogic::JSON::JSON_InventoryChest chest;
      chest.cT = static_cast<std::uint32_t>(value);
      chest.cnt = 1;
      Inventory::Instance().AddChest(chest);
      break;
    }
    case QuestRewardType::RCUR:
      LocalUser::SetRCur(LocalUser::RCur() + value);
      RewardPopup::ShowInMenu(value, ShopCost::Currency::RCur);
      break;
    case QuestRewardType::VCUR:
      LocalUser::SetVCur(LocalUser::VCur() + value);
      RewardPopup::ShowInMenu(value, ShopCost::Currency::VCur);
      break;
    default:
      // Keys come with the next save of the game-logic server.
      ExceptionAnalytic::Instance().AddException(
          "[QuestsManager.AddContractReward(JSON_QuestsResultData)] Unknown chest reward RewardType={0}, "
          "RewardValue={1}",
          quest.RewardType(), value);
  }
}

}  // namespace

// ---- loading

void DailyQuestsManager::InitBaseList(const std::vector<GameLogic::JSON::JSON_QuestBase>& json) {
  // Emptied before the check, so after an empty list there are no templates, and today's quests
  // can't be built.
  _templates.clear();
  if (json.empty()) {
    ExceptionAnalytic::Instance().AddException("[QuestManager.InitBaseList(...)] jsonQuests is null or empty");
    return;
  }
  for (const GameLogic::JSON::JSON_QuestBase& quest : json) {
    _templates.emplace_back(quest);
  }
  ShopManager& shop = ShopManager::Instance();
  const auto listen = [this](auto& event, auto handler) {
    // Removed first, since this method may run again; a handler added twice would count each
    // purchase twice.
    event.Remove(this, handler);
    event.Add(this, handler);
  };
  listen(shop.OnBuyWeaponRequestDone, &DailyQuestsManager::OnBought<Weapon>);
  listen(shop.OnBuyEnhancerRequestDone, &DailyQuestsManager::OnBought<Enhancer>);
  listen(shop.OnBuyWearRequestDone, &DailyQuestsManager::OnBought<Wear>);
}

void DailyQuestsManager::InitTodayQuests(const GameLogic::JSON::JSON_Quests& json) {
  // What was counted on another day is worth nothing, also for a quest that a change may bring.
  const std::string key = Format("TimeWhenAllQuestsWillBeUpdated_{0}", LocalUser::UserID());
  const std::string renewal = Format("{0}", json.eT);
  // The time of the next renewal identifies the day. The same time means a reload within the day,
  // and the counts stay. This has to come before the quests are built below, as they read their
  // counts from the same settings.
  if (Settings::Has(key) && Settings::GetText(key) != renewal) {
    for (const Quest& quest : _templates) {
      Settings::Delete(ProgressKey(quest));
    }
  }
  Settings::SetText(key, renewal);

  _todayQuests.clear();
  const std::pair<int, int> places[] = {{json.c1, json.cs1}, {json.c2, json.cs2}, {json.c3, json.cs3}};
  for (std::uint8_t index = 0; index < std::size(places); ++index) {
    const auto [id, state] = places[index];
    // An empty place is left out, but the index still moves on. With quests only at the first and
    // third place, the list has two entries with Index 0 and 2, so position and Index may differ.
    if (id == 0) {
      continue;
    }
    if (const Quest* quest = FindTemplate(id)) {
      _todayQuests.push_back(
          std::make_shared<ActiveQuest>(*quest, index, static_cast<QuestState>(state), RestoreQuestProgress(*quest)));
    } else {
      Log::Error(Format("[DailyQuestsManager.InitTodayQuests] There is no quest {0}", id));
      ExceptionAnalytic::Instance().AddException(
          "QuestsManager.InitTodayQuest(id={0}, index={1})] Today quest will be ignored, because could not find its "
          "template.",
          id, index);
    }
  }
  _timeWhenNewQuestWillBeAvailable = json.nT;
  _timeWhenAllQuestsWillBeUpdated = json.eT;
  _userID = LocalUser::UserID();
  // The new record replaces the quests that the question was about, so a later one gets its full
  // patience again.
  _unansweredSince.reset();
}

// ---- today's quests

const Quest* DailyQuestsManager::FindTemplate(int id) const {
  const auto found = std::ranges::find(_templates, id, &Quest::ID);
  // Points into the template list, so it holds only until InitBaseList runs again.
  return found == _templates.end() ? nullptr : &*found;
}

DailyQuestsManager::QuestRef DailyQuestsManager::FindToday(int id) const {
  return FindBy(_todayQuests, id, &ActiveQuest::ID);
}

DailyQuestsManager::QuestRef DailyQuestsManager::GetQuestByIndex(int index) const {
  // Tested while still signed; a negative index turned into size_t would become a huge one.
  const bool isInside = index >= 0 && index < static_cast<int>(_todayQuests.size());
  return isInside ? _todayQuests[static_cast<std::size_t>(index)] : nullptr;
}

DailyQuestsManager::QuestRef DailyQuestsManager::GetCurrentQuest() const {
  // Goes by the state alone, so a quest that has reached its target stays the current one until
  // its reward is taken.
  return FindBy(_todayQuests, QuestState::InProgress, &ActiveQuest::State);
}

int DailyQuestsManager::GetNewNotificationsCount() const {
  return static_cast<int>(std::ranges::count_if(_todayQuests, [](const QuestRef& quest) {
    return quest->IsCompleted() && quest->State() != QuestState::Rewarded;
  }));
}

// ---- times

std::int64_t DailyQuestsManager::SecLeftToNextQuest() const {
  // With the next quest at 1000, a clock at 990 gives 12 and one at 1003 gives -1.
  return _timeWhenNewQuestWillBeAvailable + SPARE_SEC - UnixTime::CurrentPHPTime();
}
std::int64_t DailyQuestsManager::SecLeftToAllQuestsUpdating() const {
  return _timeWhenAllQuestsWillBeUpdated + SPARE_SEC - UnixTime::CurrentPHPTime();
}
bool DailyQuestsManager::CanDoCurrentQuest() const {
  // Strictly later and without the spare seconds: with the quest at 1000, it is still closed at
  // 1000 and open at 1001.
  return UnixTime::CurrentPHPTime() > _timeWhenNewQuestWillBeAvailable;
}
bool DailyQuestsManager::IsInBattleOfPastDay() const {
  const engine::Ref<BattleServerConnectionController> battles = BattleServerConnectionController::Instance();
  // The seconds left already include two to spare, so four or fewer means from two seconds before
  // the renewal on.
  const bool isDayOver = SecLeftToAllQuestsUpdating() <= 2 * SPARE_SEC;  // the server's clock may also be ahead
  return isDayOver && !_todayQuests.empty() && battles && battles->IsUserNowInBattle();
}

// ---- progress on this device

std::string DailyQuestsManager::ProgressKey(const Quest& quest) {
  // The count belongs to the user and the quest, not to the quest's place, so it survives a
  // rebuilt list.
  return Format("QuestValue__{0}_{1}", LocalUser::UserID(), quest.ID());
}
std::int16_t DailyQuestsManager::RestoreQuestProgress(const Quest& quest) {
  return static_cast<std::int16_t>(Settings::GetInt(ProgressKey(quest)));
}
void DailyQuestsManager::StoreQuestProgress(const ActiveQuest& quest) {
  Settings::SetInt(ProgressKey(quest), quest.CurrentValue());
}
void DailyQuestsManager::ResetQuestProgress(ActiveQuest& quest) {
  // Object and setting are cleared together; otherwise the next record would bring the old count
  // back.
  quest.ResetValue();
  Settings::Delete(ProgressKey(quest));
}

// ---- requests

void DailyQuestsManager::CompleteAndTakeReward(const QuestRef& quest) {
  Ask(RewardUrl(*quest), std::bind_front(&DailyQuestsManager::OnRewardAnswer, this, quest));
}

void DailyQuestsManager::TakeRewardOfPastDay(std::function<void(PastDay)> onEnd) {
  // A server that answers all but this must not keep the next day away.
  constexpr float PATIENCE = 20 * 60;
  // Asked first, since the battle may still finish a quest that isn't completed now.
  if (IsInBattleOfPastDay()) {
    return onEnd(PastDay::Open);
  }
  const QuestRef quest = GetCurrentQuest();
  // Nothing to hurry for: with more than 190 seconds left a request can still end within the day,
  // and without a finished quest, or with quests of another user, there is no reward to save. At
  // exactly 190 it goes on.
  if (SecLeftToAllQuestsUpdating() > LONGEST_REQUEST_SEC || quest == nullptr || !quest->IsCompleted() ||
      _userID != static_cast<int>(Auth::UserID())) {
    return onEnd(PastDay::Settled);
  }
  // Only the first try sets the time, so all repeated tries share one patience of 20 minutes.
  if (!_unansweredSince) {
    _unansweredSince = engine::Time::RealNow();
  }
  const auto onNoAnswer = [this, onEnd](const std::string&, AjaxRequest&) {
    // After 1200 seconds without an answer the result is Settled, and the next day's record may be
    // asked for. It is the same when the time was reset meanwhile.
    const bool isOpen = _unansweredSince && engine::Time::RealNow() - *_unansweredSince <= PATIENCE;
    onEnd(isOpen ? PastDay::Open : PastDay::Settled);
  };
  const auto onAnswer = [this, quest, onEnd, onNoAnswer](const std::string& text, AjaxRequest& request) {
    // A foreign text counts as no answer, so it neither refuses the reward nor resets the
    // patience.
    if (!IsServersWord(text)) {
      return onNoAnswer(text, request);
    }
    _unansweredSince.reset();
    const auto answer = JSONHelper::ReadAnswer<JSON_CompleteQuestResponse>(text);
    if (!answer.result) {
      // Nobody asks for it once more: by then it may be the next day's at its place.
      quest->ResetValue();
      OnTodayQuestDataUpdatedEvent();
      return onEnd(PastDay::Refused);
    }
    // The player's own request may have shared this answer and been rewarded already; the state
    // keeps the reward from being added twice.
    if (quest->State() != QuestState::Rewarded) {
      OnRewarded(quest, answer);
    }
    onEnd(PastDay::Settled);
  };
  // The player may have asked for it himself, and still wait.
  const AjaxRequestPtr request = Ajax::Request(Ajax::GetRequest(RewardUrl(*quest)));
  request->OnComplete.Add(&Ajax::Instance(), "past day", onAnswer);
  request->OnFail.Add(&Ajax::Instance(), "past day", onNoAnswer);
}

void DailyQuestsManager::OnRewardAnswer(const QuestRef& quest, const std::string& text,
                                        const JSON_LocalUserTotalInfo* record) {
  // A plain refusal from the server, with no record yet, loads the record first and lets OnRefused
  // judge by it. If a record is there already, or the text isn't the server's, OnRefused follows
  // at once.
  const auto answer = JSONHelper::ReadAnswer<JSON_CompleteQuestResponse>(text);
  if (answer.result) {
    OnRewarded(quest, answer);
  } else if (record == nullptr && IsServersWord(text)) {
    // He may have taken it on another device.
    PlayerReload::Load(std::bind_front(&DailyQuestsManager::OnRefused, this, quest, text));
  } else {
    OnRefused(quest, text, record);
  }
}

void DailyQuestsManager::OnRefused(const QuestRef& quest, const std::string& text,
                                   const JSON_LocalUserTotalInfo* record) {
  // Without a fresh record the list tells nothing new about the server's view, so it isn't
  // searched and the request counts as failed.
  const QuestRef today = record != nullptr ? FindToday(quest->ID()) : nullptr;
  if (today != nullptr && today->State() == QuestState::Rewarded) {
    // The server gave it, but its answer got lost, or went elsewhere. The player has everything by now.
    ResetQuestProgress(*today);
    OnTodayQuestDataUpdatedEvent();
    return OnQuestCompleted(today, true);
  }
  Log::Error(Format("[DailyQuestsManager.CompleteAndTakeReward] Response is null or false! response={0}", text));
  // The count isn't reset here, so a completed quest can be asked for again.
  OnQuestCompleted(quest, false);
}

void DailyQuestsManager::OnRewarded(const QuestRef& quest, const JSON_CompleteQuestResponse& answer) {
  // The answer decides the reward, replacing the one from the template, and has to be set before
  // AddContractReward reads it.
  quest->SetReward(static_cast<QuestRewardType>(answer.rT), answer.rV);
  AddContractReward(*quest);
  _timeWhenNewQuestWillBeAvailable = answer.nT;
  // A new record may have come meanwhile, with a new object for the quest.
  for (const QuestRef& each : {quest, FindToday(quest->ID())}) {
    if (each != nullptr) {
      ResetQuestProgress(*each);
      each->OnRewardHasBeenTaken();
    }
  }
  OnTodayQuestDataUpdatedEvent();
  OnQuestCompleted(quest, true);
}

void DailyQuestsManager::ChangeQuest() {
  using Vexil::ADS::ADSType;
  using Vexil::ADS::ShowResult;
  const QuestRef quest = GetCurrentQuest();
  if (quest == nullptr) {
    return;
  }
  // The quest is fixed before the advert starts, so the change is for the one that was current
  // then. An advert not watched to its end sends nothing and raises no event.
  ADSManager::Show(ADSType::ChangeContract, [this, quest](ShowResult result, const std::string& advert) {
    if (result == ShowResult::Finished) {
      SendChange(quest, advert);
    }
  });
}

void DailyQuestsManager::SendChange(const QuestRef& quest, const std::string& advert) {
  const auto onAnswer = [this, quest](const std::string& text, const JSON_LocalUserTotalInfo* record) {
    Log::Info("Response " + text);
    const auto answer = JSONHelper::ReadAnswer<JSON_ChangeQuestResponse>(text);
    if (const Quest* by = answer.result ? FindTemplate(answer.id) : nullptr) {
      return Replace(quest, *by);
    }
    // The old id missing from a fresh record shows that the change took place; the quest now at
    // the same Index is the new one.
    if (record != nullptr && FindToday(quest->ID()) == nullptr) {
      // The server changed it, but its answer got lost.
      const auto changed = std::ranges::find(_todayQuests, quest->Index(), &ActiveQuest::Index);
      ResetQuestProgress(*quest);
      return OnQuestChanged(changed == _todayQuests.end() ? nullptr : *changed, true);
    }
    if (text.empty()) {
      Log::Error("[DailyQuestsManager.ChangeQuest] error=no answer");
      OnQuestChanged(quest, false);
    }
  };
  // The advert's text is encoded because a character such as & in it would otherwise split the
  // address.
  Ask(Format("{0}&ind={1}&ads={2}", WebUrls::QUEST_CHANGE_URL(), quest->Index() + 1, engine::PercentEncode(advert)),
      onAnswer);
}

void DailyQuestsManager::Replace(const QuestRef& quest, const Quest& by) {
  const auto changed =
      std::make_shared<ActiveQuest>(by, quest->Index(), QuestState::InProgress, RestoreQuestProgress(by));
  // Removed by Index and not by pointer, since a new record may have put another object at that
  // place.
  std::erase_if(_todayQuests, [&quest](const QuestRef& each) { return each->Index() == quest->Index(); });
  _todayQuests.push_back(changed);
  // The new quest was added at the end: changing Index 1 of 0, 1, 2 leaves 0, 2, 1 until this
  // sort.
  std::ranges::sort(_todayQuests, {}, &ActiveQuest::Index);
  // Should the old quest be offered once more, it starts from nothing.
  ResetQuestProgress(*quest);
  OnQuestChanged(changed, true);
}

}  // namespace Quests

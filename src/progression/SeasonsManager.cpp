/*
 * Keeps the seasons that the web server offers and sends the player's requests for their rewards
 * and passes. Init replaces the whole list, and RenewWhenOver runs it again once the last pass has
 * ended. Both reward methods check the step here first and then share TakeStep, while a pass is
 * activated by a request of its own. When no yes arrives, the handlers compare the player's
 * record, loaded anew, with what was asked for, and so find out whether he got it after all.
 */
#include "progression/SeasonsManager.h"

#include <algorithm>

#include "data/json/BaseLists.h"
#include "data/json/JSONHelper.h"
#include "data/json/Progression.h"
#include "economy/ShopManager.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/text/Format.h"
#include "foundation/Lookup.h"
#include "foundation/TimeUtils.h"
#include "foundation/UnixTime.h"
#include "network/realtime/ConnectionManager.h"
#include "network/realtime/GMNetworkManager.h"
#include "network/web/DataCacheManager.h"
#include "network/web/WebUrls.h"
#include "profile/LocalUser.h"
#include "profile/PlayerReload.h"
#include "progression/RewardRequest.h"
#include "progression/UserSeason.h"

namespace Seasons {

namespace {

using GameLogic::JSON::JSON_ActivateSeasonData;
using GameLogic::JSON::JSON_LocalUserTotalInfo;
using GameLogic::JSON::JSON_SendToGMRequest;

// An unreadable date becomes a default DateTime, which RenewWhenOver takes for no end at all.
engine::DateTime ParseDate(const std::string& text, int seasonID) {
  engine::DateTime date;
  if (TimeUtils::CustomTryParseDateTime(text, date)) {
    return date;
  }
  // The daily reward never ends, and its dates say nothing.
  if (seasonID != SeasonsManager::DAILY_REWARD_SEASON_ID) {
    engine::Log::Error(Format("ERROR! [Season] Can`t parse time! input={0}", text));
  }
  return {};
}

// What the player's record says of a season now; none when he takes no part in it.
std::shared_ptr<UserSeason> Current(int seasonID) {
  return FindBy(LocalUser::Seasons(), seasonID, &UserSeason::ID);
}

void Tell(const SeasonsManager::Answer& onDone, bool isDone) {
  if (onDone) {
    onDone(isDone);
  }
}

// The reward of the season's next step.
bool TakeStep(const std::string& url, const std::shared_ptr<UserSeason>& season, SeasonsManager::Answer onDone) {
  // The season is held in two ways: the shared pointer tells where it stands when the answer
  // comes, the copy where it stood when the request left. Both are needed to see whether the step
  // changed in between.
  const auto onAnswer = [season, before = UserSeason(*season), onDone](const std::string& text,
                                                                       const JSON_LocalUserTotalInfo* record) {
    const auto answer = JSONHelper::ReadAnswer<JSON_SendToGMRequest>(text);
    if (!answer.result) {
      // The server may have given the reward, although its answer got lost. The season then went on.
      return Tell(onDone, record != nullptr && season->StepNum() != before.StepNum());
    }
    ConnectionManager::GMNetworkManager().CompleteSeasonItem(answer.gmreq);
    // A record that came meanwhile may be from after the step.
    ShopManager::Instance().ApplyUserSeasonReward(before);
    // Keeps the step from being counted twice. If it was 4 on sending and a reload has made it 5
    // already, DoneStep must not move it on again.
    if (season->StepNum() == before.StepNum()) {
      season->DoneStep();
    }
    Tell(onDone, true);
  };
  // An expired pointer means that the same request is still waiting, so this returns false and
  // onDone isn't called.
  return !RewardRequest::Send(url, onAnswer).expired();
}

}  // namespace

SeasonData::SeasonData(const GameLogic::JSON::JSON_SeasonData& json)
    : _id(json.i),
      _groupID(json.gid),
      _startDate(ParseDate(json.sD, json.i)),
      _endDate(ParseDate(json.eD, json.i)),
      _isEnabled(json.ena) {
  // The price and the list of rewards are optional in the JSON. Without them the cost stays empty
  // and the season has no steps.
  if (json.sc) {
    _cost.emplace(*json.sc);
  }
  if (json.il) {
    for (const GameLogic::JSON::JSON_SeasonItem& item : *json.il) {
      _rewardItems.push_back(
          {item.ind, item.indT, item.v, static_cast<RewardItem::RewardItemType>(item.vT), item.cV, item.vC, item.vO});
    }
    // The steps are put in order here, whatever order they arrive in. Steps of equal index keep
    // the order in which they came.
    std::ranges::stable_sort(_rewardItems, {}, &RewardItem::StepIndex);
  }
}

void SeasonsManager::Init(const std::vector<GameLogic::JSON::JSON_SeasonData>& json) {
  _seasons.clear();
  // New objects are made each time, so whoever still holds a season from before keeps the old
  // data; ask Get again after a renewal.
  for (const GameLogic::JSON::JSON_SeasonData& season : json) {
    _seasons.push_back(std::make_shared<SeasonData>(season));
  }
}

std::shared_ptr<SeasonData> SeasonsManager::Get(int seasonID) const {
  return FindBy(_seasons, seasonID, &SeasonData::ID);
}

engine::DateTime SeasonsManager::LastEnd() const {
  engine::DateTime last;
  for (const std::shared_ptr<SeasonData>& season : _seasons) {
    // Looks at enabled seasons of a pass only. The daily reward's end says nothing, and would
    // spoil the maximum.
    if (season->GroupID() >= 1 && season->IsEnabled()) {
      last = std::max(last, season->EndDate());
    }
  }
  return last;
}

void SeasonsManager::RenewWhenOver() {
  constexpr int SPARE_SEC = 2;  // the server's clock may be a little behind
  constexpr float PAUSE_SEC = 60;
  const engine::DateTime end = LastEnd();
  const engine::DateTime now = UnixTime::UnixTimestampToDateTime(UnixTime::CurrentPHPTime() - SPARE_SEC);
  // Goes on only when there is an end, it has passed by the server's clock, and the pause is over.
  // With an end at 12:00:00, the first request leaves when that clock reads 12:00:02.
  if (end == engine::DateTime() || end.ToUtc() > now || engine::Time::Now() < _nextRenewal) {
    return;
  }
  // Set before the answer comes, so a failed request also waits out the 60 seconds.
  _nextRenewal = engine::Time::Now() + PAUSE_SEC;
  DataCacheManager::Instance().Get(CacheType::Base, [this, end](const std::string& text) {
    const auto lists = JSONHelper::ReadAnswer<GameLogic::JSON::JSON_ShopBase>(text);
    if (lists.result && lists.sea) {
      Init(*lists.sea);
      // The player's record is loaded only if the new list ends later than the old one. Otherwise
      // the next season isn't there yet, and the record would be loaded again each minute for
      // nothing.
      if (LastEnd() > end) {
        PlayerReload::Load();
      }
    }
    return lists.result;
  });
}

bool SeasonsManager::TakeDailyBonusStepReward(const std::shared_ptr<UserSeason>& season, Answer onDone) {
  return season->CanTakeReward() && TakeStep(WebUrls::DAILY_BONUS_COMPLETE(), season, std::move(onDone));
}

bool SeasonsManager::TakeSeasonPassStepReward(const std::shared_ptr<UserSeasonPass>& pass, int stepIndex,
                                              Answer onDone) {
  // The index counts from 0 and StepNum from 1: index 3 passes only while StepNum is 4, and 4 is
  // also what the server gets as st.
  if (pass->StepState() != UserSeason::StepStateType::PROGRESS || stepIndex + 1 != pass->StepNum()) {
    return false;
  }
  return TakeStep(Format("{0}&sid={1}&st={2}", WebUrls::COMPLETE_SEASON_PASS_STEP(), pass->ID(), stepIndex + 1), pass,
                  std::move(onDone));
}

bool SeasonsManager::ActivateSeasonPass(const std::shared_ptr<SeasonData>& season, Answer onDone) {
  if (season->GroupID() < 1) {
    engine::Log::Error(
        Format("[SeasonsManager.ActivateSeasonPass] This is not a group season pass! ID={0}, GroupID={1}", season->ID(),
               season->GroupID()));
    return false;
  }
  const auto onAnswer = [season, onDone](const std::string& text, const JSON_LocalUserTotalInfo* record) {
    const auto answer = JSONHelper::ReadAnswer<JSON_ActivateSeasonData>(text);
    if (!answer.result) {
      // The yes may have been lost on its way. The pass counts as gained if the record loaded
      // since then lists it.
      return Tell(onDone, record != nullptr && Current(season->ID()) != nullptr);
    }
    // A pass without a price leaves the player's money as it is.
    if (season->Cost()) {
      LocalUser::SubShopCost(*season->Cost());
    }
    LocalUser::ProcessBoughtUserSeasonPass(std::make_shared<UserSeasonPass>(season->ID()));
    LocalUser::UpdateSeasonsPointAfterSeasonActivation(answer);
    // What the answer tells of him may be older than what a battle has brought since.
    LocalUser::RequestRefreshLite();
    Tell(onDone, true);
  };
  return !RewardRequest::Send(Format("{0}&id={1}", WebUrls::ACTIVATE_SEASON_PASS(), season->ID()), onAnswer).expired();
}

}  // namespace Seasons

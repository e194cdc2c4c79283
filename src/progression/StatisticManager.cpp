/*
 * Keeps the statistics of players by user id, loads them from the web server and adds battle
 * counts to the local player's record. A record is put into the map before its request leaves, and
 * the answer fills that same object, so those who hold the pointer see the new values. When
 * another player's record can't be loaded, it leaves the map again. Clearing takes gold after the
 * server's yes, empties the local record and loads it anew.
 */
#include "progression/StatisticManager.h"

#include <algorithm>

#include "data/config/Configuration.h"
#include "data/json/JSONHelper.h"
#include "data/json/Progression.h"
#include "engine/core/Scene.h"
#include "engine/text/Format.h"
#include "foundation/ExceptionAnalytic.h"
#include "foundation/Lookup.h"
#include "network/web/Ajax.h"
#include "network/web/WebUrls.h"
#include "profile/LocalUser.h"
#include "profile/PlayerReload.h"
#include "ui/framework/popups/PopupManager.h"

using engine::Log;
using GameLogic::JSON::JSON_Response;
using GameLogic::JSON::JSON_UserRatingAdvanced;
using Ratings::UserRatingAdvanced;

void StatisticManager::Init() {
  _userList.clear();
  // The empty record must be there before Refresh, because OnLoad fills only records that it finds
  // in the map.
  _userList[LocalUser::UserID()] = std::make_shared<UserRatingAdvanced>();
  Refresh();
}

StatisticManager::Record StatisticManager::Find(int userID) const {
  return ValueOr(_userList, userID);
}
StatisticManager::Rating StatisticManager::LocalUserAdvanced() const {
  return Find(LocalUser::UserID());
}

// ---- loading

AjaxRequestPtr StatisticManager::MakeRequest(int userID) {
  // The user id travels with the request as its tag. OnLoad and OnMissed learn from it whose
  // answer they have.
  const AjaxRequestPtr request = Ajax::GetRequest(Format("{0}&ui={1}", WebUrls::USER_INFO_VIEW_URL(), userID), userID);
  request->OnComplete.Add(this, &StatisticManager::OnLoad);
  request->OnFail.Add(this, &StatisticManager::OnMissed);
  return request;
}

void StatisticManager::Refresh() {
  // Without a user id there is nobody to ask about; this reports the scene and sends nothing.
  if (LocalUser::UserID() == 0) {
    ExceptionAnalytic::Instance().AddException("[StatisticManager.Refresh()] LocalUser.UserID is 0. curScene={0}",
                                               engine::Scene::Active().Name());
    return;
  }
  Ajax::Request(MakeRequest(LocalUser::UserID()));
}

bool StatisticManager::View(int userID, std::function<void(const Rating&)> onResponseHandler) {
  const auto answer = [handler = std::move(onResponseHandler)](const Rating& rating) {
    if (handler) {
      handler(rating);
    }
  };
  // A known record is handed out at once, and true tells the caller not to wait. The event is
  // raised as well, for listeners that gave no handler.
  if (const Rating known = Find(userID)) {
    OnUserHasBeenUpdatedEvent(known);
    answer(known);
    return true;
  }
  if (userID <= 0) {
    ExceptionAnalytic::Instance().AddException("[StatisticManager.View()] userID is 0. curScene={0}",
                                               engine::Scene::Active().Name());
    return true;
  }
  const Record record = std::make_shared<UserRatingAdvanced>();
  // Put in before the request leaves: OnLoad needs it there, and another look at the same player
  // finds it and sends no second request.
  _userList[userID] = record;
  const AjaxRequestPtr request = MakeRequest(userID);
  // Holds the record itself and not the id, since OnMissed may have erased it from the map by
  // then. After a failure the handler thus gets a record that is still empty.
  const auto onEnd = [answer, record](const std::string&, AjaxRequest&) { answer(record); };
  request->OnComplete.Add(this, "view", onEnd);
  request->OnFail.Add(this, "view", onEnd);
  Ajax::Request(request);
  return false;
}

void StatisticManager::OnLoad(const std::string& result, AjaxRequest& request) {
  const auto answer = JSONHelper::ReadAnswer<JSON_UserRatingAdvanced>(result);
  if (!answer.result) {
    ExceptionAnalytic::Instance().AddException("Error! Cant get advanced info about user. ura={0}", answer);
    // A refusal is treated like a request that failed, so another player's record doesn't stay in
    // the map empty.
    return OnMissed(result, request);
  }
  const int userID = request.Tag<int>();
  // Init may have emptied the map while the request was under way. An answer for a player who is
  // no longer in it is dropped.
  if (const Record record = Find(userID)) {
    record->Update(answer, userID == LocalUser::UserID());
    OnUserHasBeenUpdatedEvent(record);
  }
}

// Whoever looks next asks again. The player's own record stays: his battles go on counting in it.
void StatisticManager::OnMissed(const std::string&, AjaxRequest& request) {
  if (request.Tag<int>() != LocalUser::UserID()) {
    _userList.erase(request.Tag<int>());
  }
}

// ---- battles

void StatisticManager::UpdateWeaponLocal(const std::vector<engine::Value>& data) {
  // Before Init there is no record, and the counts are dropped.
  if (const Record own = Find(LocalUser::UserID())) {
    own->AddWeaponStat(data);
  }
}
void StatisticManager::UpdatePlayerLocal(const Ratings::BattleCounts& data) {
  if (const Record own = Find(LocalUser::UserID())) {
    own->AddPlayerStat(data);
  }
}

// ---- clearing

bool StatisticManager::CanClear(ClearType type) const {
  const Rating own = LocalUserAdvanced();
  if (own == nullptr) {
    return false;
  }
  switch (type) {
    case ClearType::General:
      // One total above 0 is enough to have something to clear.
      return own->Kill > 0 || own->Death > 0 || own->Shot > 0 || own->PlayedTime > 0;
    case ClearType::Weapons:
      return std::ranges::any_of(own->WeaponStat(), [](const auto& weapon) { return weapon.Accuracy > 0; });
  }
  return false;
}

void StatisticManager::ClearStatistic(ClearType type) {
  // The gold is checked before the contents, so a player who has too little sees the popup even
  // when there is nothing to clear.
  if (LocalUser::RCur() < Configuration::CLEAR_STATS_COST()) {
    if (const auto popups = GameUI::PopupManager::Instance()) {
      popups->ShowNoMoneyPopup(ShopCost::Currency::RCur, false);
    }
    return;
  }
  if (!CanClear(type)) {
    return;
  }
  // The type goes to the server as the number t, and stays on the request as its tag, so that
  // OnClearStatistic knows which part to empty.
  const AjaxRequestPtr request =
      Ajax::GetRequest(Format("{0}&t={1}", WebUrls::STATISTIC_CLEAR_URL(), static_cast<int>(type)), type);
  request->OnComplete.Add(this, &StatisticManager::OnClearStatistic);
  request->OnFail.Add(this, &StatisticManager::OnClearingInDoubt);
  Ajax::Request(request);
}

// Reached after a failure and after a refusal. Neither the gold nor the numbers are touched here;
// if the player's record could be loaded, Refresh shows what the server has now.
void StatisticManager::OnClearingInDoubt(const std::string&, AjaxRequest& request) {
  PlayerReload::IfRepeated(request, [this](const auto* record) {
    if (record != nullptr) {
      Refresh();
    }
  });
}

void StatisticManager::OnClearStatistic(const std::string& result, AjaxRequest& request) {
  if (!JSONHelper::ReadAnswer<JSON_Response>(result).result) {
    ExceptionAnalytic::Instance().AddException("LocalUser not init: {0}", Log::Mask(result));
    return OnClearingInDoubt(result, request);
  }
  // The price is taken only here, after a yes, from the amount that the player has at this moment.
  LocalUser::SetRCur(LocalUser::RCur() - Configuration::CLEAR_STATS_COST());
  // At once, so that the player can't pay a second time while the new numbers load.
  if (const Record own = Find(LocalUser::UserID())) {
    if (request.Tag<ClearType>() == ClearType::General) {
      own->ClearStatistics();
    } else {
      own->ClearWeapons();
    }
  }
  Refresh();
}

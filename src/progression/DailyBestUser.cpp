/*
 * Asks the web server for yesterday's best players and picks from the one answer the leaders in
 * kills, headshots, domination and assists. Each is copied into an object of its own, so nothing
 * refers to the answer afterwards.
 */
#include "progression/DailyBestUser.h"

#include <algorithm>

#include "data/json/JSONHelper.h"
#include "data/json/Progression.h"
#include "network/web/Ajax.h"
#include "network/web/WebUrls.h"

namespace Ratings {

using GameLogic::JSON::JSON_DailyBestUser;

void DailyBestUser::Init() {
  _loaded = false;
  Ajax::Request(WebUrls::TOP_YESTERDAY_BEST_URL(), this, &DailyBestUser::OnDailyBestUsersLoaded);
}

void DailyBestUser::OnDailyBestUsersLoaded(const std::string& result, AjaxRequest&) {
  const auto answer = JSONHelper::ReadAnswer<GameLogic::JSON::JSON_DailyBestUsers>(result);
  // Without a list the flag stays false, and players from an earlier answer stay as they are.
  if (!answer.yb) {
    engine::Log::Info("OnDailyBestUsersLoaded users is null");
    return;
  }
  // The first of several with the same count.
  const auto choose = [&answer](std::shared_ptr<BestUser>& best, BestUserType type, int JSON_DailyBestUser::* count) {
    // Compares by the count that the member pointer names: with 4, 9 and 9 the second player is
    // chosen.
    const auto found = std::ranges::max_element(*answer.yb, {}, count);
    if (found == answer.yb->end()) {
      engine::Log::Info("Array is empty");
      return;
    }
    best = std::make_shared<BestUser>(BestUser{found->i, Ajax::DecodeUtf(found->un), Ajax::DecodeUtf(found->ctag),
                                               found->e, found->k, found->d, found->h, found->a, found->cid, type});
  };
  choose(_killer, BestUserType::Killer, &JSON_DailyBestUser::k);
  choose(_headshoter, BestUserType::Headshoter, &JSON_DailyBestUser::h);
  choose(_dominator, BestUserType::Dominator, &JSON_DailyBestUser::d);
  choose(_assistant, BestUserType::Assistant, &JSON_DailyBestUser::a);
  // Also set after an empty list, which changes none of the players.
  _loaded = true;
}

}  // namespace Ratings

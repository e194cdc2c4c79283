/*
 * Builds events under the names and keys of the service and puts them into a queue, which
 * OnAfterFrame empties from the front. The static functions thus return without waiting for the
 * service, and events leave in the order they came. The queue is shared by both sides and is
 * touched only under _syncList.
 */
#include "platform/analytics/FirebaseAnalytic.h"

#include "data/config/Configuration.h"
#include "engine/services/Push.h"
#include "engine/text/Format.h"

namespace Vexil::Analytic {

REGISTER(FirebaseAnalytic)

namespace {

// As the service calls them.
constexpr const char* LEVEL = "level";
constexpr const char* VALUE = "value";
constexpr const char* SCORE = "score";
constexpr const char* CURRENCY = "virtual_currency_name";

}  // namespace

void FirebaseAnalytic::LevelUp(int level) {
  AddEvent("level_up", {{LEVEL, level}});
  // These levels get a second event with the level in its name: 7 sends level_up and levelUp_7,
  // while 11 sends level_up alone.
  if (level >= 5 && level <= 10) {
    AddEvent(Format("levelUp_{0}", level), {{VALUE, level}});
  }
}

void FirebaseAnalytic::ChangeVCur(int diff) {
  // A difference of zero sends nothing.
  if (diff > 0) {
    EarnVCur(diff);
  } else if (diff < 0) {
    SpendVCur(diff);
  }
}
void FirebaseAnalytic::EarnVCur(int money) {
  AddEvent("earn_virtual_currency", {{VALUE, money}, {CURRENCY, "vcur"}});
}
void FirebaseAnalytic::SpendVCur(int money) {
  AddEvent("spend_virtual_currency", {{VALUE, money}, {CURRENCY, "vcur"}});
}

void FirebaseAnalytic::TutorialBegin() {
  AddEvent("tutorial_begin");
}
void FirebaseAnalytic::TutorialComplete() {
  AddEvent("tutorial_complete");
}
void FirebaseAnalytic::PostScore(int level, int score) {
  AddEvent("post_score", {{LEVEL, level}, {SCORE, score}});
}
void FirebaseAnalytic::RetentionDay(int day, int level) {
  AddEvent(Format("RetentionDay_{0}", day), {{LEVEL, level}});
}
void FirebaseAnalytic::SessionDuration(int durationSec, int retentionDay) {
  // Two events for each mark: 500 seconds on day 1 give SessionDuration_500 and
  // SessionDuration_500_Day_1.
  AddEvent(Format("SessionDuration_{0}", durationSec), {{VALUE, durationSec}});
  AddEvent(Format("SessionDuration_{0}_Day_{1}", durationSec, retentionDay),
           {{VALUE, durationSec}, {LEVEL, retentionDay}});
}
void FirebaseAnalytic::BuyBattlePass() {
  AddEvent("BuyBattlePass");
}
void FirebaseAnalytic::NeedUpdateGame(const std::string& version) {
  AddEvent("NeedUpdateGame", {{VALUE, version}});
}

void FirebaseAnalytic::AddEvent(std::string name, engine::AnalyticsValues parameters) {
  engine::Log::Info("[FA] " + name);
  FirebaseAnalytic& queue = Instance();
  // Taken after the log line and the lookup of the instance, so it is held just for the push.
  const std::scoped_lock lock(queue._syncList);
  queue._items.push_back({std::move(name), std::move(parameters)});
}

void FirebaseAnalytic::OnAfterFrame() {
  std::unique_lock lock(_syncList);
  if (_items.empty()) {
    return;
  }
  // Moved out and removed before the unlock, so that Send runs without the lock and AddEvent never
  // has to wait for the service.
  const FirebaseAnalyticItem item = std::move(_items.front());
  _items.pop_front();
  lock.unlock();
  // The item has already left the queue, so while the setting is off the queue still drains, and
  // turning it on later doesn't bring old events back.
  if (Configuration::EnableFirebaseAnalytic()) {
    engine::Push::Instance().Send(item.Name, item.Parameters);
  }
}

}  // namespace Vexil::Analytic

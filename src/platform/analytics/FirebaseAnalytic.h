#pragma once

#include <deque>
#include <mutex>
#include <string>

#include "engine/services/Analytics.h"
#include "foundation/ComponentSingleton.h"

namespace Vexil::Analytic {

// Turns a few kinds of events into those that Firebase knows, and hands it one in each frame. While
// Configuration::EnableFirebaseAnalytic is off they are dropped.
class FirebaseAnalytic : public ComponentSingleton<FirebaseAnalytic> {
 public:
  static void LevelUp(int level);
  static void ChangeVCur(int diff);
  static void EarnVCur(int money);
  // The amount is negative.
  static void SpendVCur(int money);
  static void TutorialBegin();
  static void TutorialComplete();
  static void PostScore(int level, int score);
  static void RetentionDay(int day, int level);
  static void SessionDuration(int durationSec, int retentionDay);
  static void BuyBattlePass();
  static void NeedUpdateGame(const std::string& version);

  static void AddEvent(std::string name, engine::AnalyticsValues parameters = {});

 protected:
  void OnAfterFrame() override;

 private:
  struct FirebaseAnalyticItem {
    std::string Name;
    engine::AnalyticsValues Parameters;
  };
  std::mutex _syncList;
  std::deque<FirebaseAnalyticItem> _items;

  COMPONENT(FirebaseAnalytic, ComponentSingleton<FirebaseAnalytic>)
  FIELDS()
};

}  // namespace Vexil::Analytic

#pragma once

#include "engine/services/Analytics.h"
#include "foundation/Singleton.h"

namespace Vexil::Analytic {

// Hears of everything that is reported, and sends none of it: Huawei's store has no analytics so far.
class HuaweiAnalytic : public Singleton<HuaweiAnalytic> {
 public:
  // False: not sent.
  bool SetUserID(const std::string&) { return false; }
  bool AddEvent(const std::string&, const engine::AnalyticsValues&) { return false; }
  void LevelUp(int) {}
  void ChangeVCur(int) {}
  void TutorialBegin() {}
  void TutorialComplete() {}
  void PostScore(int, int) {}
  void RetentionDay(int, int) {}
  void SessionDuration(int, int) {}
  void BuyBattlePass() {}
  void NeedUpdateGame(const std::string&) {}
};

}  // namespace Vexil::Analytic

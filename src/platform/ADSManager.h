#pragma once

#include <functional>
#include <string>

#include "engine/core/Event.h"
#include "engine/reflect/Enum.h"
#include "foundation/Singleton.h"

namespace engine {
enum class AdvertResult;
}

namespace Vexil::ADS {
// What the player is rewarded for, as the web server numbers it.
NAMED_ENUM(ADSType, None = 0, VideoChest = 1, VideoSupplyChest = 2, ChangeContract = 3, LeaveBattle = 4, FreeGold = 5,
           BattleRewardX2 = 6, UpgradeKillstrike = 7, IAPPromo = 8, LevelUp = 9, FreePvpCur = 10)
NAMED_ENUM(ShowResult, Failed = 0, Skipped = 1, Finished = 2)
}  // namespace Vexil::ADS

// Adverts that reward who watches them.
class ADSManager : public Singleton<ADSManager>, public engine::EventTarget {
 public:
  // How it ended, and what the web server must be told of it.
  using OnShow = std::function<void(Vexil::ADS::ShowResult result, const std::string& srcType)>;

  // Once; does nothing in a deployment without adverts.
  static void Initialize();
  static bool HaveAds(Vexil::ADS::ADSType type);
  // One at a time. False when none can be shown: the callback then hears nothing.
  static bool Show(Vexil::ADS::ADSType type, OnShow callback);

 private:
  void OnFinished(const std::string& placement, engine::AdvertResult result);
  void OnError(const std::string& message);
  void End(Vexil::ADS::ShowResult result);

  OnShow _currentCallback;  // none while no advert is shown
  std::string _srcType;
};

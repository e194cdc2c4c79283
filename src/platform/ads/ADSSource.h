#pragma once

#include <map>
#include <string>

#include "engine/core/Event.h"
#include "engine/reflect/Enum.h"

namespace Vexil::ADS {

// What the player is rewarded for, as the web server numbers it.
NAMED_ENUM(ADSType, None = 0, VideoChest = 1, VideoSupplyChest = 2, ChangeContract = 3, LeaveBattle = 4, FreeGold = 5,
           BattleRewardX2 = 6, UpgradeKillstrike = 7, IAPPromo = 8, LevelUp = 9, FreePvpCur = 10)
NAMED_ENUM(ShowResult, Failed = 0, Skipped = 1, Finished = 2)

// How many adverts were begun in this period, and how many may be.
struct ADSLimit {
  int CurrentCount = 0;
  int MaxCount = 0;

  bool Can() const { return CurrentCount < MaxCount; }
  void Use() { ++CurrentCount; }
  void Clear() { CurrentCount = 0; }
  std::string ToText() const;
};

// Somebody who plays adverts. This base only counts them.
class ADSSource : public engine::EventTarget {
 public:
  ADSSource(int currentCount, int maxCount) : _limit{currentCount, maxCount} {}

  // An advert has ended: how, and the number of its placement.
  engine::Event<ShowResult, const std::string&> OnShow;

  virtual bool HaveAds(ADSType type) const;
  // It counts from its beginning, however it ends.
  virtual bool Show(ADSType type);
  void ClearCounter();

  const ADSLimit& Limit() const { return _limit; }
  // A placement that isn't here has only the limit of the whole source.
  const std::map<ADSType, ADSLimit>& ZoneLimit() const { return _zoneLimit; }
  virtual const char* SrcType() const { return "no"; }
  const std::string& SrcZone() const { return _srcZone; }
  std::string ToText() const;

 protected:
  virtual const char* Name() const = 0;
  void ExecuteOnShow(ShowResult result) { OnShow(result, std::string(_srcZone)); }

  std::map<ADSType, ADSLimit> _zoneLimit;

 private:
  bool IsWithinLimits(ADSType type) const;

  ADSLimit _limit;
  std::string _srcZone;
};

// For devices of that make. Only its counters decide; the manager doesn't use it.
class ADSHuawei : public ADSSource {
 public:
  using ADSSource::ADSSource;

 private:
  const char* Name() const override { return "ADSHuawei"; }
};

}  // namespace Vexil::ADS

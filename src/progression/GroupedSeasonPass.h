#pragma once

#include <memory>
#include <string>

#include "data/catalogue/Icon.h"
#include "engine/text/DateTime.h"

namespace Seasons {

class SeasonData;
class UserSeasonPass;

// A season pass: a common track and a legendary one with the same steps.
class GroupedSeasonPass {
 public:
  struct DataToPassBinder {
    std::shared_ptr<SeasonData> Data;
    // None while the player hasn't activated the track.
    std::shared_ptr<UserSeasonPass> Pass;
  };

  GroupedSeasonPass(const std::shared_ptr<SeasonData>& common, const std::shared_ptr<SeasonData>& legendary);

  const DataToPassBinder& Common() const { return _common; }
  const DataToPassBinder& Legendary() const { return _legendary; }

  // Whether the two seasons fit together. If not, it is logged why.
  bool ValidateSeasonsData() const;
  // Either may be none. False, and no change, when one belongs to another season.
  bool SetUserPasses(const std::shared_ptr<UserSeasonPass>& common, const std::shared_ptr<UserSeasonPass>& legendary);

  // ---- steps, from 0, by the player's season points
  int StepsCount() const;
  // -1, with an error line, when there is no such step.
  int GetNeededSeasonPointsForStep(int stepIndex) const;
  // The first one that isn't reached; -1 when all are.
  int CurrenStepIndex() const;
  // -1 when there is none.
  int PrevStepIndex() const;
  int NextStepIndex() const;
  // From the step before to the current one, 0 to 1. Full when all are reached.
  float CurrentStepProgress() const;
  // Reached steps whose reward waits, on the track with more of them.
  int UntakenStepsCount() const;

  // By the device's calendar.
  engine::TimeSpan TimeToEndSeason() const;
  bool IsSeasonOver() const { return TimeToEndSeason() < engine::TimeSpan(); }

  // ---- terms, and the picture or the error icon
  std::string NameLocKey() const { return Term("name"); }
  std::string InfoTitleLocKey() const { return Term("infoTitle"); }
  std::string InfoDescLocKey() const { return Term("infoDesc"); }
  std::string InfoRewardItemsListLocKey() const { return Term("infoRewardItems"); }
  engine::Ref<engine::Texture> Ico() const { return _ico.GetOrErrorIcon(); }

 private:
  std::string Term(const char* what) const;

  DataToPassBinder _common;
  DataToPassBinder _legendary;
  Icon _ico;
};

}  // namespace Seasons

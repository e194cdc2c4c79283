#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "data/json/UserInfo.h"

namespace Seasons {

class SeasonData;

// How far the player is in a season.
class UserSeason {
 public:
  using Record = GameLogic::JSON::JSON_LocalUserTotalInfo::JSON_UserSeason;
  NAMED_ENUM_IN_CLASS(StepStateType, PROGRESS, STEP_COMPLETE, COMPLETE)

  explicit UserSeason(const Record& json);
  virtual ~UserSeason() = default;

  int ID() const { return _id; }
  StepStateType StepState() const { return _stepState; }
  // From 1.
  int StepNum() const { return _stepNum; }
  const std::string& AdditinalData() const { return _additionalData; }
  // None until InitSeasonData.
  const std::shared_ptr<SeasonData>& Data() const { return _data; }
  // False for none and for another season.
  bool InitSeasonData(const std::shared_ptr<SeasonData>& season);

  // Takes over a newer record of the same season.
  virtual void UpdateFrom(const UserSeason& newer);

  virtual bool CanTakeReward() const { return _stepState == StepStateType::STEP_COMPLETE; }
  // The reward was taken.
  virtual void DoneStep() { _stepState = StepStateType::COMPLETE; }

  std::string ToStringShort() const;
  virtual std::string ToText() const;

 protected:
  void SetStep(StepStateType state, int number) {
    _stepState = state;
    _stepNum = number;
  }

 private:
  int _id;
  StepStateType _stepState;
  int _stepNum;
  std::string _additionalData;
  std::shared_ptr<SeasonData> _data;
};

// The calendar of daily rewards. A step is a day.
class DailyBonusUserSeason : public UserSeason {
 public:
  explicit DailyBonusUserSeason(const Record& json);
  // From when today's reward can be taken, by the web server's clock.
  std::int64_t TimeFromData() const { return _timeFromData; }
  // A reward that was taken stays so until the day changes.
  void UpdateFrom(const UserSeason& newer) override;
  bool CanTakeReward() const override;
  void DoneStep() override;

 private:
  std::int64_t _timeFromData = 0;
  int _lastDoneStepNum = 0;
};

// A track of a season pass. The step is the next one whose reward can be taken.
class UserSeasonPass : public UserSeason {
 public:
  using UserSeason::UserSeason;
  // One that was just activated.
  explicit UserSeasonPass(int seasonID) : UserSeason({seasonID, 0, 1, {}}) {}
  bool CanTakeReward() const override { return true; }
  void DoneStep() override { SetStep(StepStateType::PROGRESS, StepNum() + 1); }
};

}  // namespace Seasons

/*
 * Keeps the player's progress in a season. The constructor copies a JSON record, InitSeasonData
 * ties it to the SeasonData of the same ID, and UpdateFrom overwrites it in place with a newer
 * one. The daily bonus also holds a time parsed from the record's text and a mark of the last step
 * taken, and decides by both whether a reward can be taken.
 */
#include "progression/UserSeason.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "engine/text/Numbers.h"
#include "foundation/UnixTime.h"
#include "profile/LocalUser.h"
#include "progression/SeasonsManager.h"

namespace Seasons {

UserSeason::UserSeason(const Record& json)
    : _id(json.sid), _stepState(static_cast<StepStateType>(json.st)), _stepNum(json.s), _additionalData(json.d) {}

bool UserSeason::InitSeasonData(const std::shared_ptr<SeasonData>& season) {
  if (season == nullptr) {
    return false;
  }
  if (season->ID() != _id) {
    engine::Log::Error(Format("[UserSeason.InitSeasonData] Season {0} got the data of season {1}. UserID={2}", _id,
                              season->ID(), LocalUser::UserID()));
    return false;
  }
  // Reached only with matching IDs; a refused season leaves the data set before as it was.
  _data = season;
  return true;
}

void UserSeason::UpdateFrom(const UserSeason& newer) {
  SetStep(newer._stepState, newer._stepNum);
  _additionalData = newer._additionalData;
  // Copied even when null, so a newer object without season data takes it from this one too.
  _data = newer._data;
}

std::string UserSeason::ToStringShort() const {
  return Format("[UserSeason] ID={0}, StepState={1}, StepNum={2}, AdditinalData={3}", _id, _stepState, _stepNum,
                _additionalData);
}
std::string UserSeason::ToText() const {
  return Format("{0}, HasData={1}", ToStringShort(), _data != nullptr);
}

DailyBonusUserSeason::DailyBonusUserSeason(const Record& json) : UserSeason(json) {
  if (const std::optional<std::int64_t> time = engine::Parse<std::int64_t>(json.d)) {
    _timeFromData = *time;
  } else {
    engine::Log::Error(
        Format("ERROR! [DailyBonusUserSeason.ctor] Can`t parse time from 'data'! Data={0}", AdditinalData()));
  }
}

void DailyBonusUserSeason::UpdateFrom(const UserSeason& newer) {
  // A reference cast throws std::bad_cast when the newer season isn't a daily bonus.
  const auto& day = dynamic_cast<const DailyBonusUserSeason&>(newer);
  // Must compare before the base call overwrites the step. With step 3 taken, the same record
  // again keeps the mark at 3, and 3 < 3 refuses; a record with step 4 resets it to 0, and 0 < 4
  // allows.
  if (day.StepNum() != StepNum() || day._timeFromData != _timeFromData) {
    _lastDoneStepNum = 0;
  }
  UserSeason::UpdateFrom(day);
  _timeFromData = day._timeFromData;
}

bool DailyBonusUserSeason::CanTakeReward() const {
  const std::int64_t now = UnixTime::CurrentPHPTime();
  const bool can = _timeFromData < now && _lastDoneStepNum < StepNum();
  engine::Log::Info(Format("[DailyBonusUserSeason.CanTakeReward_get] res={0}, d={1}, c={2}, ID={3}",
                           _timeFromData - now, _timeFromData, now, ID()));
  return can;
}

void DailyBonusUserSeason::DoneStep() {
  UserSeason::DoneStep();
  // CanTakeReward ignores the step state here, so this mark is what stops a second taking.
  _lastDoneStepNum = StepNum();
}

}  // namespace Seasons

#pragma once

#include <memory>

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

  GroupedSeasonPass(const std::shared_ptr<SeasonData>& common, const std::shared_ptr<SeasonData>& legendary)
      : _common{common, nullptr}, _legendary{legendary, nullptr} {}

  const DataToPassBinder& Common() const { return _common; }
  const DataToPassBinder& Legendary() const { return _legendary; }

  // Whether the two seasons fit together. If not, it is logged why.
  bool ValidateSeasonsData() const;
  // Either may be none. False, and no change, when one belongs to another season.
  bool SetUserPasses(const std::shared_ptr<UserSeasonPass>& common, const std::shared_ptr<UserSeasonPass>& legendary);

 private:
  DataToPassBinder _common;
  DataToPassBinder _legendary;
};

}  // namespace Seasons

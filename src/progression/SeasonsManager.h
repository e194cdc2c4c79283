#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "data/catalogue/ShopCost.h"
#include "engine/text/DateTime.h"
#include "foundation/Singleton.h"

namespace GameLogic::JSON {
struct JSON_SeasonData;
}

namespace Seasons {

class UserSeason;
class UserSeasonPass;

// A ladder of rewards that the web server sets. Two seasons of one group are the tracks of a season pass.
class SeasonData {
 public:
  struct RewardItem {
    NAMED_ENUM_IN_CLASS(RewardItemType, NONE = 0, VCUR = 1, RCUR = 2, PCUR = 3, WEAPON_PART = 12, CARD = 19,
                        BOOSTER = 20, MEDAL = 21, WEAPON = 22, WEAR = 23, CHEST = 24, PREMIUM = 25, KILLSTRIKE = 26)
    int StepIndex = 0;
    int StepType = 0;
    // An amount, an id, a chest type or the hours of premium.
    int RewardValue = 0;
    RewardItemType RewardType = RewardItemType::NONE;
    int NeededSeasonPointsCount = 0;
    // Of boosters.
    int Count = 0;
    // The credits that the server gives in place of a thing that the player has already.
    int CreditsInstead = 0;
  };

  explicit SeasonData(const GameLogic::JSON::JSON_SeasonData& json);

  int ID() const { return _id; }
  // Below 1 for a season that belongs to no pass.
  int GroupID() const { return _groupID; }
  engine::DateTime StartDate() const { return _startDate; }
  engine::DateTime EndDate() const { return _endDate; }
  bool IsEnabled() const { return _isEnabled; }
  const std::optional<ShopCost>& Cost() const { return _cost; }
  // One for each step, in their order.
  const std::vector<RewardItem>& RewardItems() const { return _rewardItems; }

 private:
  int _id;
  int _groupID;
  engine::DateTime _startDate;
  engine::DateTime _endDate;
  bool _isEnabled;
  std::optional<ShopCost> _cost;
  std::vector<RewardItem> _rewardItems;
};

// All seasons that the server offers, and what the player takes from them.
class SeasonsManager : public Singleton<SeasonsManager> {
 public:
  // Whether the player has what he asked for. May be empty.
  using Answer = std::function<void(bool)>;

  static constexpr int DAILY_REWARD_SEASON_ID = 1;

  using Singleton::Init;
  void Init(const std::vector<GameLogic::JSON::JSON_SeasonData>& json);
  // In the server's order.
  const std::vector<std::shared_ptr<SeasonData>>& Seasons() const { return _seasons; }
  // None when there is none.
  std::shared_ptr<SeasonData> Get(int seasonID) const;
  // After the end of a season, the lists and the player's record are loaded anew: they tell of the next one. As long as
  // they don't, it asks again each minute.
  void RenewWhenOver();

  // ---- requests. False when nothing was sent, also while the same one waits for its answer; the handler then hears
  // nothing.
  bool TakeDailyBonusStepReward(const std::shared_ptr<UserSeason>& season, Answer onDone);
  // A track of a season pass, for its price.
  bool ActivateSeasonPass(const std::shared_ptr<SeasonData>& season, Answer onDone);
  // The step counts from 0, and must be the next one. The server knows whether the player has the points.
  bool TakeSeasonPassStepReward(const std::shared_ptr<UserSeasonPass>& pass, int stepIndex, Answer onDone);

 private:
  // When the last season pass ends; the earliest date when there is none.
  engine::DateTime LastEnd() const;

  std::vector<std::shared_ptr<SeasonData>> _seasons;
  float _nextRenewal = 0;
};

}  // namespace Seasons

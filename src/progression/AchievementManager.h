#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/OrderedMap.h"
#include "engine/realtime/Values.h"
#include "foundation/Singleton.h"
#include "progression/Achievement.h"

class AjaxRequest;
namespace GameLogic::JSON {
struct JSON_AchievementBase;
struct JSON_BaseDataAchievement;
}  // namespace GameLogic::JSON

// The achievements with the player's progress. The web server sets them and rewards them, the game-logic server counts.
class AchievementManager : public Singleton<AchievementManager>, public engine::EventTarget {
 public:
  using AchievementRef = std::shared_ptr<Achievement>;
  using List = std::vector<AchievementRef>;

  // The player has the reward.
  engine::Event<const AchievementRef&> OnAchievementRewardTaken;

  // ---- loading
  // Throws InvalidOperation for an empty list and a repeated id.
  void InitBaseList(const std::vector<GameLogic::JSON::JSON_AchievementBase>& json);
  // Unlocks on the player's platform what is completed.
  void Init() override;
  void MergeUsersAchievementProgressesIntoBaseList(
      const std::vector<GameLogic::JSON::JSON_BaseDataAchievement>& jsonData);
  // With what the game-logic server counted: the id of each achievement and its table.
  void Update(const engine::Table& progress);
  // Frees the icons; they load again when somebody shows them.
  void UnloadResource();

  // Set when a battle begins.
  static bool NeedLiteRefresh() { return _needLiteRefresh; }
  static void SetNeedLiteRefresh(bool need) { _needLiteRefresh = need; }

  // ---- lists
  // By id, in the server's order.
  const engine::OrderedMap<int, AchievementRef>& BaseAchievementsList() const { return _achievements; }
  // Those without a medal as reward: on offer, with the reward not yet taken; and with the reward taken.
  List& SimpleActiveAchievements() { return _simpleActive; }
  List& CompleteSimpleAchievements() { return _simpleComplete; }
  // The families of those with one: by CodeSubID, each by grade.
  const engine::OrderedMap<std::int64_t, List>& MedalsActiveAchievementsByLevels() const { return _medals; }

  // ---- rewards
  // The handler, which may be empty, hears once whether the player got it.
  void GetAchievementReward(const AchievementRef& ach, std::function<void(bool)> onResponseHandler);

  // ---- news for the player
  // Keeps what is done but not rewarded, as a battle ends; GetDoneAchievements hands it over.
  void CollectDoneButUnrewardedAchievements();
  List GetDoneAchievements() { return std::exchange(_lastBattleDone, {}); }
  // These two also make them news again.
  int GetDoneSimpleAchievementsNotificationsCount();
  int GetDoneMedalAchievementsNotificationsCount();
  // Those that the player's level opened, until he has looked at them.
  int GetNewSimpleAchievementsCount() const;
  void SetInspectedNewSimpleAchievments();

 private:
  inline static bool _needLiteRefresh = false;

  void PrepareAchievementStructures();
  void CollectMedalsAchievementsByLevels();
  void CollectSimpleAchievements();
  AchievementRef FindForRecord(int id) const;
  void OnAchievementsRewardTaken(const std::string& jsonRes, AjaxRequest& request);
  static void ApplyAchievementReward(const Achievement& ach);

  engine::OrderedMap<int, AchievementRef> _achievements;
  List _simpleActive;
  List _simpleComplete;
  engine::OrderedMap<std::int64_t, List> _medals;
  List _lastBattleDone;
};

#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "foundation/Singleton.h"
#include "progression/ActiveQuest.h"

class BattleManager;
class JexItem;
namespace GameLogic::JSON {
struct JSON_CompleteQuestResponse;
struct JSON_LocalUserTotalInfo;
struct JSON_Quests;
}  // namespace GameLogic::JSON

namespace Quests {

// The three quests of the day. They are done one after the other, with a pause after each. The client counts what the
// player does, and keeps the count on this device; the web server rewards it.
class DailyQuestsManager : public Singleton<DailyQuestsManager>, public engine::EventTarget {
 public:
  using QuestRef = std::shared_ptr<ActiveQuest>;

  // The time of the next quest changed, or all of them did.
  engine::Event<> OnTodayQuestDataUpdatedEvent;
  engine::Event<const QuestRef&> OnQuestProgressChangedEvent;
  // The answer to each reward taken: whether the player has it.
  engine::Event<const QuestRef&, bool> OnQuestCompleted;
  // The new quest and true, or the old one and false.
  engine::Event<const QuestRef&, bool> OnQuestChanged;

  // ---- loading
  void InitBaseList(const std::vector<GameLogic::JSON::JSON_QuestBase>& json);
  void InitTodayQuests(const GameLogic::JSON::JSON_Quests& json);

  // ---- today's quests, by their index
  const std::vector<QuestRef>& TodayQuests() const { return _todayQuests; }
  // By place in the list; none outside.
  QuestRef GetQuestByIndex(int index) const;
  // The one to work on; none when all are rewarded.
  QuestRef GetCurrentQuest() const;
  // Done, and not yet rewarded.
  int GetNewNotificationsCount() const;

  // ---- times by the web server's clock
  std::uint32_t TimeWhenNewQuestWillBeAvailable() const { return _timeWhenNewQuestWillBeAvailable; }
  std::uint32_t TimeWhenAllQuestsWillBeUpdated() const { return _timeWhenAllQuestsWillBeUpdated; }
  // With two seconds to spare; below 0 when it is over.
  std::int64_t SecLeftToNextQuest() const;
  std::int64_t SecLeftToAllQuestsUpdating() const;
  // The pause before the current quest is over.
  bool CanDoCurrentQuest() const;
  // He is in a battle that outlasts its day, and may still finish a quest of it.
  bool IsInBattleOfPastDay() const;

  // ---- requests. While one waits for its answer, the same one isn't sent again.
  void CompleteAndTakeReward(const QuestRef& quest);
  enum class PastDay {
    Open,     // not answered, or he is in a battle that outlasts the day and may still finish a quest: ask later
    Settled,  // ask now
    Refused   // ask now, for all that he has: he may have got the reward without hearing of it
  };
  // For whoever is about to ask for the player's record, which may bring the next day's quests. The reward of a
  // finished one is taken first: the server has it until then.
  void TakeRewardOfPastDay(std::function<void(PastDay)> onEnd);
  // The current one, for another that the server chooses, when the player watches an advert.
  void ChangeQuest();

  // ---- counting
  // Called for each battle.
  void CreateQuestGameEventsObserver(BattleManager& battle);
  // Counts for the current quest, if that accepts it.
  void ProcessQuestsByType(const QuestAction& done, int valueToAdd);

 private:
  const Quest* FindTemplate(int id) const;
  QuestRef FindToday(int id) const;
  // That may count now; none when it is done, or when the pause isn't over.
  QuestRef OpenQuest() const;

  static std::string ProgressKey(const Quest& quest);
  static std::int16_t RestoreQuestProgress(const Quest& quest);
  static void StoreQuestProgress(const ActiveQuest& quest);
  static void ResetQuestProgress(ActiveQuest& quest);

  void OnRewardAnswer(const QuestRef& quest, const std::string& text,
                      const GameLogic::JSON::JSON_LocalUserTotalInfo* record);
  void OnRefused(const QuestRef& quest, const std::string& text,
                 const GameLogic::JSON::JSON_LocalUserTotalInfo* record);
  void OnRewarded(const QuestRef& quest, const GameLogic::JSON::JSON_CompleteQuestResponse& answer);
  void SendChange(const QuestRef& quest, const std::string& advert);
  void Replace(const QuestRef& quest, const Quest& by);

  void QuestGameEventsObserver_OnBattleEndHandler(bool isItWin, std::int16_t placeInTeam, GameModeType gameMode);
  void QuestGameEventsObserver_OnUserLeftBattleHandler();
  template <class Item>
  void OnBought(const std::shared_ptr<Item>& item, bool isBought) {
    if (isBought) {
      CountPurchase(*item);
    }
  }
  void CountPurchase(const JexItem& item);

  std::vector<Quest> _templates;
  std::vector<QuestRef> _todayQuests;
  std::uint32_t _timeWhenNewQuestWillBeAvailable = 0;
  std::uint32_t _timeWhenAllQuestsWillBeUpdated = 0;
  int _userID = 0;  // whose they are
  // Real time of the first question for the past day's reward that the server left unanswered.
  std::optional<float> _unansweredSince;
};

}  // namespace Quests

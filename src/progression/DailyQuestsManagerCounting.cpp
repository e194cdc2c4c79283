/*
 * Turns battle events and purchases into progress of the player's current quest. The battle-end
 * handler and CountPurchase describe what was done as a QuestAction, and ProcessQuestsByType adds
 * to the quest if it accepts that action, then stores the progress and raises the change event.
 * OpenQuest is the gate: without a current quest that can be done and is still incomplete, nothing
 * is counted or reset.
 */
#include "data/catalogue/JexItem.h"
#include "engine/core/Log.h"
#include "engine/settings/Settings.h"
#include "progression/DailyQuestsManager.h"
#include "progression/QuestGameEventsObserver.h"

// What the player does counts for the current quest.

namespace Quests {

void DailyQuestsManager::CreateQuestGameEventsObserver(BattleManager& battle) {
  QuestGameEventsObserver& observer = QuestGameEventsObserver::Get(battle);
  observer.OnQuestEvent.Set(this, &DailyQuestsManager::ProcessQuestsByType);
  observer.OnBattleEndEvent.Set(this, &DailyQuestsManager::QuestGameEventsObserver_OnBattleEndHandler);
  observer.OnUserLeftBattleEvent.Set(this, &DailyQuestsManager::QuestGameEventsObserver_OnUserLeftBattleHandler);
  engine::Log::Info("[BATTLE LYFECIRCLE] QuestGameEventsObserver has been created");
}

DailyQuestsManager::QuestRef DailyQuestsManager::OpenQuest() const {
  const QuestRef quest = CanDoCurrentQuest() ? GetCurrentQuest() : nullptr;
  return quest != nullptr && !quest->IsCompleted() ? quest : nullptr;
}

void DailyQuestsManager::ProcessQuestsByType(const QuestAction& done, int valueToAdd) {
  const QuestRef quest = OpenQuest();
  if (quest != nullptr && quest->Accepts(done)) {
    quest->AddValue(valueToAdd);
    StoreQuestProgress(*quest);
    OnQuestProgressChangedEvent(quest);
  }
}

void DailyQuestsManager::QuestGameEventsObserver_OnBattleEndHandler(bool isItWin, std::int16_t placeInTeam,
                                                                    GameModeType gameMode) {
  const QuestGameType result = isItWin ? QuestGameType::Win : QuestGameType::Lose;
  const QuestRef quest = OpenQuest();
  if (quest == nullptr) {
    return;
  }
  const QuestAction& asked = quest->Action();
  // A series breaks when the quest asks for one result and the battle had the other. If Win is
  // asked, a loss resets the progress; a quest whose GameType is None goes on after either result.
  const bool breaksSeries = asked.QuestType == QuestType::GameMode &&
                            quest->HasRule(QuestExecutionRulesMask::Straight) &&
                            asked.GameType != QuestGameType::None && asked.GameType != result;
  // The reset has to come before this battle is counted below. The other way round, the 1 that the
  // battle itself adds would be wiped as well.
  if (quest->HasRule(QuestExecutionRulesMask::WithinOneRound) || breaksSeries) {
    ResetQuestProgress(*quest);
  }
  QuestAction done;
  done.QuestType = QuestType::GameMode;
  done.GameModeMask = GameModeTypeUtils::ConvertToMask(gameMode);
  done.GameType = result;
  done.MaxPlaceInTeam = placeInTeam;
  ProcessQuestsByType(done, 1);
}

void DailyQuestsManager::QuestGameEventsObserver_OnUserLeftBattleHandler() {
  const QuestRef quest = OpenQuest();
  if (quest != nullptr && quest->HasRule(QuestExecutionRulesMask::WithinOneRound)) {
    ResetQuestProgress(*quest);
    // What the battle has counted was saved when he left it.
    engine::Settings::Save();
  }
}

void DailyQuestsManager::CountPurchase(const JexItem& item) {
  QuestAction done;
  done.QuestType = QuestType::Buy;
  done.ItemType = item.ItemType();
  // The id is narrowed to 16 bits to fit the field that quests are matched by.
  done.ItemID = static_cast<std::int16_t>(item.ItemID());
  ProcessQuestsByType(done, 1);
}

}  // namespace Quests

/*
 * Walks the player through the chest of the tutorial's quest as a chain of events. Begin completes
 * the quest, its answer leads to opening the chest, and the chest's answer leads to a window that
 * shows the contents. Leaving that window sets the flag that makes ConditionalUpdate return false.
 * A failed check on the way goes to ForceSkip with a text that names the place. A deadline guards
 * the two waits for an answer, and StopListening takes off the listeners of all stages.
 */
#include "tutorial/menu/OpenChestTutorialStep.h"

#include "economy/ShopChestsManager.h"
#include "economy/ShopManager.h"
#include "engine/core/Time.h"
#include "engine/scenes/Scenes.h"
#include "foundation/ExceptionAnalytic.h"
#include "network/web/WebUrls.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "profile/UserKit.h"
#include "progression/DailyQuestsManager.h"
#include "tutorial/TutorialConfiguration.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/shop/chests/ChestOpeningWindow.h"
#include "ui/shop/viewer3d/CharacterView3DContainer.h"
#include "ui/shop/viewer3d/Viewer3DController.h"

namespace Tutorial::Menu {

using Quests::DailyQuestsManager;
using Self = OpenChestTutorialStep;

namespace {

ShopChestsManager& ChestsManager() {
  return ShopManager::Instance().ChestsManager();
}

// Lets the reports name things that may be null without dereferencing them.
template <class T>
std::string TextOf(const std::shared_ptr<T>& thing) {
  return thing != nullptr ? thing->ToText() : "";
}

}  // namespace

void OpenChestTutorialStep::Begin() {
  _tutorUI->SetFaderActiveState(true);
  _tutorUI->HideDescription();
  _tutorUI->SetArrowActiveState(false);
  DailyQuestsManager& quests = DailyQuestsManager::Instance();
  const auto quest =
      std::ranges::find(quests.TodayQuests(), TutorialConfiguration::TUTOR_QUEST_ID, &Quests::ActiveQuest::ID);
  if (quest == quests.TodayQuests().end()) {
    return ForceSkip(Format("[OnStartHandler()] Cant find quest in QuestsManager with id={0}",
                            TutorialConfiguration::TUTOR_QUEST_ID));
  }
  // Each wait has a deadline of its own. Begun at 100 s, this one ends at 160 s; if the quest's
  // answer comes at 130 s, the chest has until 190 s.
  _deadline = engine::Time::Now() + PATIENCE_SEC;
  // Listens before it asks, or an answer given within the call would be missed.
  quests.OnQuestCompleted.Add(this, &Self::OnQuestCompleted);
  quests.CompleteAndTakeReward(*quest);
}

void OpenChestTutorialStep::OnQuestCompleted(const std::shared_ptr<Quests::ActiveQuest>& q, bool success) {
  // Must come before the chest listener is added below, because it removes that one too.
  StopListening();
  const auto skip = [&](const char* why) { ForceSkip(Format("[OnQuestCompleted()] {0} q={1}", why, TextOf(q))); };
  if (q == nullptr) {
    return skip("Quest is null!");
  }
  if (!success) {
    return skip("success is false.");
  }
  if (q->RewardType() != Quests::QuestRewardType::CHEST_TYPE) {
    return skip("Quest RewardType is not equal to QUEST_REWARD_CHEST_TYPE.");
  }
  // The reward value may be read as a chest type only because the reward type was checked above.
  const auto& chests = Inventory::Instance().Chests();
  const auto found = std::ranges::find(chests, static_cast<Chests::ChestType>(q->RewardValue()), &InventoryChest::Type);
  if (found == chests.end()) {
    return skip("Cant find quest chest in inventory.");
  }
  // Holds the chest by a pointer of its own, so it stays alive even if opening it changes the
  // inventory.
  const std::shared_ptr<InventoryChest> chest = *found;
  _deadline = engine::Time::Now() + PATIENCE_SEC;
  ChestsManager().OnChestOpenedEvent.Add(this, &Self::OnChestOpenedEvent);
  // A refusal is known at once and needn't wait for the deadline.
  if (!ChestsManager().OpenChest(chest, nullptr)) {
    ForceSkip("[OnQuestCompleted()] Cant open chest=" + TextOf(chest));
  }
}

void OpenChestTutorialStep::OnChestOpenedEvent(const std::shared_ptr<InventoryChest>& invChest,
                                               const std::shared_ptr<Chests::ChestResult>& chestRes, bool success) {
  using namespace GameUI;
  ChestsManager().OnChestOpenedEvent.Remove(this, &Self::OnChestOpenedEvent);
  if (!success) {
    return ForceSkip(Format(
        "[OnChestOpenedEvent()] Chest opening error! UserID={0}, Region={1}, success={2}, invChest={3}, chestRes={4}",
        LocalUser::UserID(), WebUrls::CurrentRegion(), success, TextOf(invChest), TextOf(chestRes)));
  }
  if (chestRes == nullptr) {
    return ForceSkip("[OnChestOpenedEvent()] ChestResult is null! invChest=" + TextOf(invChest));
  }
  _chestOpeningWindow = WindowsManager::Instance()->Show(WindowType::ChestOpening, MainMenuHead::ViewState::None);
  // Has to come before Fill, which is given the same result.
  chestRes->CutItemsArray(TutorialConfiguration::MAX_ITEMS_COUNT_TO_SHOW_IN_CHEST_OPENING_WINDOW);
  _chestOpeningWindow.Cast<ChestOpeningWindow>()->Fill(invChest->Type(), chestRes, false, false);
  _chestOpeningWindow->OnWindowHidden.Add(this, &Self::OnWindowHidden);
  _tutorUI->SetFaderActiveState(false);
  // No answer is awaited from here on, so the player may look at the window for as long as he
  // likes.
  _deadline.reset();
}

void OpenChestTutorialStep::OnWindowHidden(const std::string&, const engine::Ref<GameUI::WindowBase>&) {
  StopListening();
  _tutorUI->SetFaderActiveState(true);
  _isOpeningChestWindowProcessed = true;
}

bool OpenChestTutorialStep::ConditionalUpdate() {
  // Without a deadline the first test already fails, and the empty optional isn't read.
  if (_deadline && engine::Time::Now() > *_deadline) {
    ForceSkip("[ConditionalUpdate()] The web server does not answer");
  }
  return !_isOpeningChestWindowProcessed;
}

void OpenChestTutorialStep::OnCompleteHandler() {
  StopListening();
  TryToSetUserKitReference();
}

// Called at stages where some of these listeners were never added or are already gone, so it
// relies on Remove accepting that. The window exists only after the chest's answer.
void OpenChestTutorialStep::StopListening() {
  DailyQuestsManager::Instance().OnQuestCompleted.Remove(this, &Self::OnQuestCompleted);
  ChestsManager().OnChestOpenedEvent.Remove(this, &Self::OnChestOpenedEvent);
  if (_chestOpeningWindow) {
    _chestOpeningWindow->OnWindowHidden.Remove(this, &Self::OnWindowHidden);
  }
}

void OpenChestTutorialStep::TryToSetUserKitReference() {
  // An engine error here is reported and goes no further, so a failed change of the soldier's look
  // doesn't break the end of the step.
  try {
    const auto viewer = GameUI::Viewer3DController::Instance();
    if (const auto kit = LocalUser::SelectedKit(); kit != nullptr && viewer && viewer->Character()) {
      viewer->Character()->SetPlayerView(kit->View());
    }
  } catch (const engine::Error& error) {
    ExceptionAnalytic::Instance().AddException(
        "[OpenChestTutorialStep.TryToSetUserKitReference] {0}. UserID={1}, CurrentScene={2}", error.TypeName(),
        LocalUser::UserID(), engine::Scene::Active().Name());
  }
}

}  // namespace Tutorial::Menu

#pragma once

#include <memory>
#include <optional>

#include "tutorial/menu/BaseMenuTutorialStep.h"

class InventoryChest;
namespace Chests {
class ChestResult;
}
namespace GameUI {
class WindowBase;
}
namespace Quests {
class ActiveQuest;
}

namespace Tutorial::Menu {

// Takes the reward of the tutorial's quest, opens that chest, and shows it until the player leaves its window.
class OpenChestTutorialStep : public BaseMenuTutorialStep {
 public:
  // For each of the two answers of the web server.
  static constexpr float PATIENCE_SEC = 60;

  using BaseMenuTutorialStep::BaseMenuTutorialStep;

 private:
  std::string StepLocKey() const override { return "OpenChest"; }
  void Begin() override;
  void OnQuestCompleted(const std::shared_ptr<Quests::ActiveQuest>& q, bool success);
  void OnChestOpenedEvent(const std::shared_ptr<InventoryChest>& invChest,
                          const std::shared_ptr<Chests::ChestResult>& chestRes, bool success);
  void OnWindowHidden(const std::string& result, const engine::Ref<GameUI::WindowBase>& next);
  bool ConditionalUpdate() override;
  void OnCompleteHandler() override;
  void StopListening();
  // The soldier puts on what the chest gave.
  static void TryToSetUserKitReference();

  engine::Ref<GameUI::WindowBase> _chestOpeningWindow;
  std::optional<float> _deadline;  // while it waits for an answer
  bool _isOpeningChestWindowProcessed = false;
};

}  // namespace Tutorial::Menu

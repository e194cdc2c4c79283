/*
 * Shows the day's quests in the lobby, describes the current one in a hover, and reminds of it
 * while a battle loads. DailyQuestsManager holds the quests; LobbyQuestsPanel listens to it while
 * enabled and reads them anew in Fill. A tap goes from OnSomeObjectClicked through ShowHover to
 * the routine DescribeCurrentQuest, which refreshes the timer each second until it is stopped.
 * ChangeQuestPopup just reports the player's choice, and ChangeQuest acts on it.
 */
#include "economy/Chests.h"
#include "engine/localisation/Localisation.h"
#include "foundation/Listening.h"
#include "platform/ads/ADSManager.h"
#include "progression/DailyQuestsManager.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/windows/UIUtils.h"
#include "ui/progression/RewardLook.h"
#include "ui/progression/quests/LobbyQuestItemView.h"
#include "ui/progression/quests/LobbyQuestsUIHover.h"

using engine::Localisation;
using engine::Ref;
using Quests::ActiveQuest;
using Quests::DailyQuestsManager;

namespace GameUI::Popups {

// Asks whether the player wants another quest for an advert.
class ChangeQuestPopup : public PopupInfo {
 public:
  // The closing result by which ChangeQuest tells consent from a cancelled or closed popup.
  static constexpr const char* ON_CHANGE_BTN_CLICKED = "ON_CHANGE_BTN_CLICKED";

  void OnChangeBtnClicked() { Destroy(ON_CHANGE_BTN_CLICKED); }
  void OnCancelBtnClicked() { Destroy(); }
  void OnCloseBtnClicked() override { OnCancelBtnClicked(); }

  COMPONENT(ChangeQuestPopup, PopupInfo)
  FIELDS()
  METHODS(OnChangeBtnClicked, OnCancelBtnClicked)
};

REGISTER(ChangeQuestPopup)

}  // namespace GameUI::Popups

namespace GameUI::QuestsUI {

// The day's quests in the lobby. A tap on any of them describes the current one.
class LobbyQuestsPanel : public UIHoverController {
 public:
  // Pairs views with quests by index. A view without a quest is switched off but still gets the
  // null from Init, so that RewardOf can't find an old quest in it.
  void Fill() {
    const DailyQuestsManager& quests = DailyQuestsManager::Instance();
    for (int index = 0; index < std::ssize(_questsViews); ++index) {
      LobbyQuestItemView& view = *_questsViews[index];
      const QuestRef quest = quests.GetQuestByIndex(index);
      view.Owner().SetActive(quest != nullptr);
      // Captures nothing: the quest is read from the view at the time of the tap.
      view.Init(quest, [](LobbyQuestItemView& done) {
        DailyQuestsManager::Instance().CompleteAndTakeReward(done.QuestModel());
      });
      if (quest != nullptr) {
        view.Fill(StateOf(*quest));
      }
    }
  }

  // The earlier routine is stopped first, or repeated taps would leave several of them writing to
  // the same timer.
  void ShowHover(const Ref<engine::Object>& clickedGo) override {
    UIHoverController::ShowHover(clickedGo);
    StopAllRoutines();
    StartRoutine(DescribeCurrentQuest());
  }

  void HideHover(const Ref<engine::Object>& clickedGo) override {
    UIHoverController::HideHover(clickedGo);
    StopAllRoutines();
  }

  // The hover goes first, as it describes the quest that may be replaced.
  void ChangeQuest() {
    HideHover(nullptr);
    if (const Ref<PopupInfo> popup = PopupManager::Instance()->ShowPopup(PopupType::ChangeQuestPopup)) {
      // Doesn't capture the panel, which may be gone by the time the popup closes. The panel
      // learns of the new quest through OnQuestChanged.
      popup->AddDestroyEventListener([](const std::string& result, const std::any&) {
        if (result == Popups::ChangeQuestPopup::ON_CHANGE_BTN_CLICKED) {
          DailyQuestsManager::Instance().ChangeQuest();
        }
      });
    }
  }

 protected:
  // Events that came while the panel was disabled went unheard, so it fills itself each time it is
  // enabled.
  void OnEnabled() override {
    UIHoverController::OnEnabled();
    Listen(true);
    HideHover(nullptr);
    Fill();
  }

  void OnDisabled() override {
    UIHoverController::OnDisabled();
    Listen(false);
  }

  // A tap on a quest shows the hover, a tap inside the hover leaves it open, and one elsewhere or
  // on nothing hides it.
  void OnSomeObjectClicked(Ref<engine::Object> go) override {
    if (go && go->Get<LobbyQuestItemView>()) {
      ShowHover(go);
    } else if (!go || !go->GetInParents<LobbyQuestsUIHover>()) {
      HideHover(go);
    }
  }

 private:
  // With the current quest at index 1, quest 0 is Rewarded, quest 2 is Locked, and quest 1 depends
  // on its progress. No current quest means that all are Rewarded; this is tested first because
  // the other tests read its index. Completion goes before CanDoCurrentQuest, so a finished quest
  // is Done even when that is false.
  static QuestViewState StateOf(const ActiveQuest& quest) {
    const DailyQuestsManager& quests = DailyQuestsManager::Instance();
    const QuestRef current = quests.GetCurrentQuest();
    return current == nullptr || quest.Index() < current->Index() ? QuestViewState::Rewarded
           : quest.Index() > current->Index()                     ? QuestViewState::Locked
           : quest.IsCompleted()                                  ? QuestViewState::Done
           : quests.CanDoCurrentQuest()                           ? QuestViewState::InProgress
                                                                  : QuestViewState::Delayed;
  }

  // One list for both directions, so that what is added on enabling is also removed on disabling.
  void Listen(bool on) {
    DailyQuestsManager& quests = DailyQuestsManager::Instance();
    SetListening(on, quests.OnTodayQuestDataUpdatedEvent, this, &LobbyQuestsPanel::Fill);
    SetListening(on, quests.OnQuestProgressChangedEvent, this, &LobbyQuestsPanel::OnQuestProgressChanged);
    SetListening(on, quests.OnQuestCompleted, this, &LobbyQuestsPanel::OnQuestAnswered);
    SetListening(on, quests.OnQuestChanged, this, &LobbyQuestsPanel::OnQuestAnswered);
  }
  // These two match the events' signatures and drop the arguments, as Fill reads the state from
  // the manager again.
  void OnQuestProgressChanged(const QuestRef&) { Fill(); }
  void OnQuestAnswered(const QuestRef&, bool) { Fill(); }

  LobbyQuestsUIHover::Reward RewardOf(const QuestRef& quest) const {
    // Looks for the view that holds this very quest object, to point at it. If none does, the
    // pointer goes to the panel's own position.
    const auto view = std::ranges::find(_questsViews, quest, [](const auto& each) { return each->QuestModel(); });
    LobbyQuestsUIHover::Reward reward{(view == _questsViews.end() ? Owner() : (*view)->Owner()).Position().x,
                                      RewardNameOf(*quest), UIUtils::GetQuestRarityColor(quest.get())};
    // For money the reward value is an amount and must not be looked up as a chest.
    const bool givesChest = quest->RewardType() == Quests::QuestRewardType::CHEST_TYPE;
    if (const auto chest = givesChest ? RewardLook::FindChest(quest->RewardValue()) : nullptr) {
      reward.PossibleDropItems = ChestInfoParser().Parse(Localisation::Translate(chest->PossibleDropTerm()));
    }
    return reward;
  }

  // Ends at once for a quest that isn't open, whose hover has no timer. Otherwise it runs until
  // ShowHover or HideHover stops it.
  engine::Routine DescribeCurrentQuest() {
    const DailyQuestsManager& quests = DailyQuestsManager::Instance();
    const auto hover = Hover().Cast<LobbyQuestsUIHover>();
    const QuestRef quest = quests.GetCurrentQuest();
    if (quest == nullptr) {
      hover->Fill();
    } else if (quests.CanDoCurrentQuest()) {
      // Who has finished it takes his reward: another quest would cost him that.
      hover->Fill(RewardOf(quest), Localisation::Translate(quest->Description()),
                  !quest->IsCompleted() && ADSManager::HaveAds(Vexil::ADS::ADSType::ChangeContract));
    } else {
      hover->Fill(RewardOf(quest));
      co_return;
    }
    const char* term = quest == nullptr ? "Gui/txtNewQuestsWillBeAvailableIn" : "Gui/txtQuestsProgressWillBeUpdated";
    for (;;) {
      // Held at 0, so that a late update doesn't show a negative time.
      const double left = std::max<double>(quests.SecLeftToAllQuestsUpdating(), 0);
      hover->FillHoverTimer(
          Format("[9f9898]{0}[-] [bfb5b5]{1}[-]", Localisation::Translate(term), engine::TimeSpan::FromSeconds(left)));
      co_await engine::Seconds(1);
    }
  }

  // In the order of the quests.
  std::vector<Ref<LobbyQuestItemView>> _questsViews;

  COMPONENT(LobbyQuestsPanel, UIHoverController)
  FIELDS(_questsViews)
  METHODS(ChangeQuest)
};

// Reminds who waits for a battle of the quest that he is at.
class LoadingBattleQuestsPanel : public engine::Component {
 protected:
  // Filled once each time it is enabled; it doesn't listen for progress.
  void OnEnabled() override {
    const DailyQuestsManager& quests = DailyQuestsManager::Instance();
    const QuestRef quest = quests.GetCurrentQuest();
    // A finished quest, or one that can't be done yet, hides the panel's contents just as a
    // missing one does.
    const bool isInProgress = quest != nullptr && quests.CanDoCurrentQuest() && !quest->IsCompleted();
    _inProgressState->SetActive(isInProgress);
    if (isInProgress) {
      _rewardSprite->SetSpriteName(RewardSpriteOf(*quest));
      _progress.Fill(*quest);
      _descriptionLabel->SetText(Format("[{0}]{1}[-]\n{2}\n{3}", UIUtils::GetQuestRarityColor(quest.get()).HexRgba(),
                                        RewardNameOf(*quest), Localisation::Translate(quest->Description()),
                                        Localisation::Translate("Gui/txtRewardUpdatesEveryDay")));
    }
  }

 private:
  Ref<engine::Object> _inProgressState;
  Ref<engine::SpriteWidget> _rewardSprite;
  QuestProgress _progress;
  Ref<engine::Label> _descriptionLabel;

  COMPONENT(LoadingBattleQuestsPanel, engine::Component)
  FIELDS(_inProgressState, _rewardSprite, _progress, _descriptionLabel)
};

REGISTER(LobbyQuestsPanel)
REGISTER(LoadingBattleQuestsPanel)

}  // namespace GameUI::QuestsUI

/*
 * Runs the season pass window: it opens it, draws steps and progress, takes rewards and counts
 * down to the season's end. Open signs the player up if needed and then shows the window, and
 * OnEnabled fills it, starts the countdown and listens for changes of the season points, which
 * lead to Refill. A pressed step is sent through SendAndWait, the helper that Activate uses too,
 * and the answer redraws the window and may show a reward popup. The drawing methods and the
 * countdown read _gsp, which Fill sets first.
 */
#include "ui/progression/seasons/SeasonPassWindow.h"

#include <numeric>

#include "engine/ui/Tween.h"
#include "foundation/TimeUtils.h"
#include "profile/LocalUser.h"
#include "progression/UserSeason.h"
#include "ui/framework/popups/MenuPopups.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/popups/WaitingPopup.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/progression/seasons/SeasonPopups.h"

using engine::Ref;
using Seasons::SeasonData;
using Seasons::SeasonsManager;

namespace GameUI::Seasons::Passes {
namespace {

constexpr float ACTIVATION_WAIT_SEC = 300;
constexpr float STEP_WAIT_SEC = 20;

// Without a season there is only the lobby.
bool HasSeason(const char* method) {
  if (LocalUser::CurrentSeasonPass() != nullptr) {
    return true;
  }
  engine::Log::Error(
      Format("[SeasonPassWindow.{0}] CurrentSeasonPass is null! LocalUser.CombinedSeasonPasses.Count={1}", method,
             LocalUser::GroupedSeasonPasses().size()));
  // The player is already being sent to another window here, so callers have to stop when they get
  // false.
  WindowsManager::Instance()->ShowInstantly(WindowType::Lobby);
  return false;
}

// Sends with a handler of its own, and keeps the player waiting until that is called. False when nothing was sent.
bool SendAndWait(const std::function<bool(SeasonsManager::Answer)>& send, SeasonsManager::Answer onDone,
                 float seconds) {
  // Shared by the answer handler and the popup's condition, because both can outlive this call.
  const auto isOpen = std::make_shared<bool>(true);
  const bool isSent = send([isOpen, onDone](bool success) {
    *isOpen = false;
    // The flag is cleared first, so the waiting popup's condition is already false when onDone
    // shows something of its own.
    onDone(success);
  });
  // The answer may arrive while send is still running. Then the flag is false by now, and there is
  // nothing left to wait for.
  if (isSent && *isOpen) {
    Popups::WaitingPopup::ShowPopupWhile([isOpen] { return *isOpen; }, seconds);
  }
  return isSent;
}

}  // namespace

REGISTER(SeasonPassInfoSideMenu)
REGISTER(SeasonPassWindow)

bool SeasonPassWindow::IsActivated(const SeasonData& season) {
  // Matches by ID alone, so the common and the legendary track are told apart by their own season
  // IDs.
  return std::ranges::count(LocalUser::Seasons(), season.ID(), &::Seasons::UserSeason::ID) > 0;
}

void SeasonPassWindow::Activate(const std::shared_ptr<SeasonData>& season, std::function<void(bool)> onDone) {
  // A reference is enough here, as SendAndWait calls send before it returns and doesn't keep it.
  const auto send = [&season](auto answer) { return SeasonsManager::Instance().ActivateSeasonPass(season, answer); };
  // A send that returns false must not have called its answer, or onDone would run twice.
  if (!SendAndWait(send, onDone, ACTIVATION_WAIT_SEC)) {
    onDone(false);
  }
}

bool SeasonPassWindow::Open() {
  if (!HasSeason("Open")) {
    return false;
  }
  // The outcome is ignored, so the window is shown after a failed sign-up as well. The manager is
  // tested because the answer can come much later.
  const auto show = [windows = WindowsManager::Instance()](bool) {
    if (windows) {
      windows->Show(WindowType::SeasonPass);
    }
  };
  const std::shared_ptr<SeasonData> common = LocalUser::CurrentSeasonPass()->Common().Data;
  IsActivated(*common) ? show(true) : Activate(common, show);
  return true;
}

bool SeasonPassWindow::NeedToShowRewardPopup(RewardLook::SeasonReward::RewardItemType rt) {
  return rt != RewardLook::SeasonReward::RewardItemType::CHEST;
}

void SeasonPassWindow::OnEnabled() {
  WindowBase::OnEnabled();
  if (HasSeason("OnEnable")) {
    // Has to come before the countdown starts, since UpdateTimeToEnd reads _gsp straight away.
    Fill(LocalUser::CurrentSeasonPass(), true);
    StartRoutine(UpdateTimeToEnd());
    LocalUser::OnSeasonPointsAmountChangedEvent.Add(this, &SeasonPassWindow::Refill);
  }
}

void SeasonPassWindow::OnDisabled() {
  WindowBase::OnDisabled();
  LocalUser::OnSeasonPointsAmountChangedEvent.Remove(this, &SeasonPassWindow::Refill);
}

void SeasonPassWindow::Fill(const std::shared_ptr<GroupedSeasonPass>& sp, bool isFillingOnEnable) {
  _gsp = sp;
  FillRankPanel();
  const auto& common = _gsp->Common().Pass;
  const auto& legendary = _gsp->Legendary().Pass;
  SetLegendaryPassViewState(legendary != nullptr);
  // The track that is further behind decides. With StepNum() 6 on the common and 3 on the
  // legendary track, the due index is 3 - 1 = 2. Without a legendary pass the common one is
  // compared with itself, and without a common pass -1 matches no step.
  const int dueStep =
      common == nullptr ? -1 : std::min(common->StepNum(), (legendary ? legendary : common)->StepNum()) - 1;
  // Cleared because this filling may find no due step. ScrollToDueStep then does nothing instead
  // of using an earlier cell.
  _currentStepTr = nullptr;
  std::vector<int> steps(_gsp->StepsCount());
  std::iota(steps.begin(), steps.end(), 0);
  _steps.Fill<SeasonPassStepView>(steps, [&](SeasonPassStepView& view, int step) {
    view.Fill(*_gsp, step, std::bind_front(&SeasonPassWindow::OnSeasonItemClicked, this));
    if (step == dueStep) {
      _currentStepTr = view.Owner();
    }
  });
  // Only an opening moves the list. A Refill leaves it where the player has scrolled to.
  if (isFillingOnEnable) {
    StartRoutine(OpenOnDueStep());
  }
  _descriptionLabelLoc->SetTerm(Format("Seasons/txtAboutBattlePassDesc_{0}", _gsp->Legendary().Data->ID()));
}

// The season may have changed meanwhile.
void SeasonPassWindow::Refill() {
  if (HasSeason("Refill")) {
    Fill(LocalUser::CurrentSeasonPass(), false);
  }
}

void SeasonPassWindow::FillRankPanel() {
  // A negative index stands for no further step and reads MAX, any other is shown counted from
  // one.
  const auto rank = [](int step) { return step < 0 ? "MAX" : std::to_string(step + 1); };
  const int current = _gsp->CurrenStepIndex();
  _userRankLabel->SetText(rank(current));
  _nextRankLabel->SetText(rank(_gsp->NextStepIndex()));
  _pointsScollBar->SetValue(_gsp->CurrentStepProgress());
  if (current < 0) {
    engine::Log::Info("[SeasonPassWindow.FillRankPanel] All steps is done!");
    _userPoints->SetText("MAX/MAX");
    return;
  }
  // Points are shown relative to the start of the current step. If the previous step needs 100,
  // the current one 250, and the player has 180, the label reads 80/150. The first step has none
  // before it and counts from 0.
  const int from = _gsp->PrevStepIndex() < 0 ? 0 : _gsp->GetNeededSeasonPointsForStep(_gsp->PrevStepIndex());
  _userPoints->SetText(
      Format("{0}/{1}", LocalUser::SeasonPoints() - from, _gsp->GetNeededSeasonPointsForStep(current) - from));
}

void SeasonPassWindow::SetLegendaryPassViewState(bool activated) {
  _buyLegendaryBtnPanel->SetActive(!activated);
  for (const Ref<engine::Object>& marker : _lockPremiumMarkers) {
    marker->SetActive(!activated);
  }
}

engine::Routine SeasonPassWindow::OpenOnDueStep() {
  _steps.Rewind();
  // New steps have their true size only once they are laid out, at the end of the frame.
  co_await engine::Frames(2);
  _steps.Rewind();
  ScrollToDueStep();
}

void SeasonPassWindow::ScrollToDueStep() const {
  if (_currentStepTr) {
    _steps.GlideTo(_currentStepTr);
  }
}

void SeasonPassWindow::OnSeasonItemClicked(const GroupedSeasonPass::DataToPassBinder& data, int stepIndex) {
  // The step view also reports presses on a track the player doesn't have, and there is no pass to
  // send for it.
  if (data.Pass == nullptr) {
    return;
  }
  const auto send = [&](auto answer) {
    return SeasonsManager::Instance().TakeSeasonPassStepReward(data.Pass, stepIndex, answer);
  };
  // Worked out before sending and copied into the handler, because the Refill there runs before
  // the popup is shown. The at() finds an item, as the view reports only steps that have one.
  const RewardLook::SeasonReward due = RewardLook::Due(data.Data->RewardItems().at(stepIndex));
  const auto onDone = [window = Ref(this), due](bool success) {
    // The window may be gone when the answer comes. The reward popup doesn't need it and is shown
    // all the same. Refill runs after a failure too.
    if (window) {
      window->Refill();
    }
    if (success && NeedToShowRewardPopup(due.RewardType)) {
      // The popup is created only when MenuPopups calls this function, so the reward travels with
      // it as a copy.
      MenuPopups::Show([due] {
        const auto popup =
            PopupManager::Instance()->ShowPopup<Popups::SeasonPassRewardPopup>(PopupType::SeasonPassRewardPopup);
        popup->Fill(due);
        return popup;
      });
    }
  };
  // Nothing was sent, so no answer will redraw the window. The list glides to the due step
  // instead.
  if (!SendAndWait(send, onDone, STEP_WAIT_SEC)) {
    ScrollToDueStep();
  }
}

void SeasonPassWindow::OnBuyBtnClicked() {
  WindowsManager::Instance()->Show(WindowType::SeasonPassesShop);
}

engine::Routine SeasonPassWindow::UpdateTimeToEnd() {
  for (;;) {
    // Read anew in each round, so a season that Refill has put into _gsp is picked up without
    // restarting the routine.
    const engine::TimeSpan left = _gsp->TimeToEndSeason();
    const bool isOver = left < engine::TimeSpan();
    // With five hours left, Days() is below 1, so the label shows a clock and is renewed every
    // second. With three days left it shows 3 and is renewed every ten seconds. A negative rest
    // means the season is over.
    const bool isLastDay = !isOver && left.Days() < 1;
    _daysLeftLocalize->SetTerm(isOver      ? "Gui/txtSeasonIsOver"
                               : isLastDay ? "Gui/txtSeasonEndInHours"
                                           : "Gui/txtSeasonEndInValue");
    _daysLeftLocLabel->Set("VALUE",
                           isLastDay ? TimeUtils::Get_HH_MM_SS_FormattedTime(left) : std::to_string(left.Days()));
    co_await engine::Seconds(isLastDay ? 1 : 10);
  }
}

}  // namespace GameUI::Seasons::Passes

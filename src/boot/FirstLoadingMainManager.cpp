/*
 * Runs the loading queue, shows its progress and troubles, and then sends the player to the
 * tutorial or to the menu. OnCreated hooks into the queue and starts it; its completion arrives in
 * LoadManagersComplete, which starts further services and hands over to StartTutorialIfNeeded. The
 * label for troubles is shared by two methods: OnFrame raises _trouble, and OnProgressChanged
 * resets it.
 */
#include "boot/FirstLoadingMainManager.h"

#include "boot/CustomSceneManager.h"
#include "boot/loading/MainLoadManager.h"
#include "economy/UpgradesNotificationsManager.h"
#include "engine/core/App.h"
#include "engine/settings/Settings.h"
#include "engine/text/Format.h"
#include "engine/ui/Label.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Slider.h"
#include "foundation/ExceptionAnalytic.h"
#include "foundation/SoundManager.h"
#include "platform/analytics/Analytic.h"
#include "platform/analytics/SessionDuration.h"
#include "platform/notifications/LocalNotificationWrapper.h"
#include "profile/LocalUser.h"
#include "progression/DailyQuestsManager.h"
#include "progression/RecentlyUnlockedFunctionalityManager.h"
#include "tutorial/MainTutorialController.h"
#include "tutorial/StartTutorialPromptPopup.h"
#include "tutorial/TutorialConfiguration.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/menu/MenuSceneManager.h"

namespace GameUI {

REGISTER(FirstLoadingMainManager)

using Vexil::Analytic::Analytic;
using Vexil::FirstLoading::LoadManager::MainLoadManager;
using Vexil::FirstLoading::LoadManager::Trouble;

namespace {

constexpr int RETENTION_DAYS[] = {2, 3, 7, 14, 30};

const char* TermOf(Trouble trouble) {
  switch (trouble) {
    case Trouble::SlowServer:
      return "Gui/txtSlowServer";
    case Trouble::NoServer:
      return "Gui/txtNoServer";
    case Trouble::BadAnswers:
      return "Gui/txtBadAnswers";
    case Trouble::None:
      break;
  }
  return "";
}

void Report(const std::string& value) {
  Analytic::AddFirstEntranceEvent(Analytic::FirstEntranceStep::FirstLoading, value);
}

}  // namespace

void FirstLoadingMainManager::OnCreated() {
  SoundManager::Instance().Init();
  CustomSceneManager::Instance().Init();
  MainLoadManager& queue = MainLoadManager::Instance();
  // The handlers are set before Load, so that nothing the queue reports from within that call is
  // lost.
  queue.OnProgressChanged.Set(this, &FirstLoadingMainManager::OnProgressChanged);
  queue.OnLoadManagersCompleted.Set(this, &FirstLoadingMainManager::LoadManagersComplete);
  queue.Load();
}

void FirstLoadingMainManager::OnEnabled() {
  _versionTextParamManager->Set("version", engine::App::Version(), true);
}

void FirstLoadingMainManager::OnFrame() {
  // std::max compares the enumerators by value, so their order in Trouble is their severity.
  // Between two progress reports the message can only climb: if the queue falls back to a lower
  // trouble, the label keeps the higher one until OnProgressChanged resets it.
  const Trouble trouble = std::max(_trouble, MainLoadManager::Instance().CurrentTrouble());
  if (trouble != _trouble && _troubleLabel) {
    _troubleLabel->SetTerm(TermOf(trouble));
    _troubleLabel->Owner().SetActive(true);
  }
  _trouble = trouble;
}

void FirstLoadingMainManager::OnProgressChanged(float progress) {
  if (_progressBar) {
    // Progress comes in percent while the bar takes a fraction: 45 sets the bar to 0.45 and the
    // text to "45%".
    _progressBar->SetValue(progress * 0.01f);
  }
  _progressPercent->SetText(Format("{0:0}%", progress));
  // The ID is looked up anew at each report, and its label is left alone until there is an ID
  // above 0.
  if (_userIdLabel && LocalUser::UserID() > 0) {
    _userIdLabel->SetText(Format("ID: {0}", LocalUser::UserID()));
    _userIdLabel->Owner().SetActive(true);
  }
  _trouble = Trouble::None;
  if (_troubleLabel) {
    _troubleLabel->Owner().SetActive(false);
  }
}

void FirstLoadingMainManager::LoadManagersComplete() {
  Report("LastStep");
  UpgradesNotificationsManager::Init();
  RecentlyUnlockedFunctionalityManager::Init();
  // This has to come before AnalyticRetentionDay, which reads the first entrance from the same
  // wrapper.
  LocalNotificationWrapper::Instance().Init();
  AnalyticRetentionDay();
  Vexil::Analytic::SessionDuration::Instance().StartSession();
  StartTutorialIfNeeded();
}

void FirstLoadingMainManager::StartTutorialIfNeeded() {
  using Quests::ActiveQuest;
  const auto& quests = Quests::DailyQuestsManager::Instance().TodayQuests();
  const auto quest = std::ranges::find(quests, Tutorial::TutorialConfiguration::TUTOR_QUEST_ID, &ActiveQuest::ID);
  // The tutorial is offered only while its quest is among today's and the reward isn't taken. The
  // test for the end must come first, since an iterator at the end can't be dereferenced.
  if (quest == quests.end() || (*quest)->State() == ActiveQuest::QuestState::Rewarded) {
    return ShowMenuScene();
  }
  try {
    PopupManager::Instance()
        ->ShowPopup<Popups::StartTutorialPromptPopup>(PopupType::StartTutorialPromptPopup)
        ->AddDestroyEventListener(this, &FirstLoadingMainManager::OnTutorialOfferClosed);
  } catch (const engine::Error& error) {
    // Without the popup nobody would call OnTutorialOfferClosed and the player would stay on this
    // scene, so the tutorial starts unasked.
    ExceptionAnalytic::Instance().AddException(
        "[FirstLoadingMainManager.LoadManagersComplete] {0}. PopupManager.HasInstance={1}", error.TypeName(),
        PopupManager::HasInstance());
    ShowTutorialScene();
  }
}

void FirstLoadingMainManager::OnTutorialOfferClosed(const std::string& result, const std::any& /*data*/) {
  // Only the skip button leads to the menu. Closing the popup with another result counts as a yes
  // to the tutorial.
  if (result == Popups::StartTutorialPromptPopup::SKIP_TUTORIAL_BTN_CLICKED) {
    Report("LastStep Skip tutorial");
    ProcessTutorialSkipping();
  } else {
    Report("LastStep Start tutorial");
    ShowTutorialScene();
  }
}

// He gets his chest all the same.
void FirstLoadingMainManager::ProcessTutorialSkipping() {
  // Both flags are static and are set before the menu scene is requested, so they are already
  // there when it comes up.
  MenuSceneManager::StartMenuTutorOnMenuLoading = MenuSceneManager::StartFastTutorial = true;
  ShowMenuScene();
}

void FirstLoadingMainManager::ShowTutorialScene() {
  Report("LastStep ShowTutorialScene");
  Tutorial::MainTutorialController::Instance().StartTutorial(true);
}

void FirstLoadingMainManager::AnalyticRetentionDay() {
  const engine::DateTime first = LocalNotificationWrapper::Instance().FirstEntranceDateTime();
  // The cast cuts off the fraction, so these are full spans of 24 hours and not calendar days:
  // from Monday 20:00 to Thursday 19:00 is about 2.96 days and gives 2.
  const int day = static_cast<int>((LocalNotificationWrapper::CurrentDateTime() - first).TotalDays());
  const std::string key = Format("RetentionDay_{0}_USER_ID_{1}", day, LocalUser::UserID());
  // The key holds the day and the user, so a second start on the same day reports nothing: user 77
  // on day 3 leaves "RetentionDay_3_USER_ID_77" behind. A listed day without a start isn't made up
  // for later, because day 8, for one, isn't in the list.
  if (std::ranges::find(RETENTION_DAYS, day) != std::end(RETENTION_DAYS) && !engine::Settings::Has(key)) {
    engine::Settings::SetInt(key, day);
    Analytic::RetentionDay(day, LocalUser::Level());
  }
}

void FirstLoadingMainManager::ShowMenuScene() {
  Report("LastStep ShowMenuScene");
  CustomSceneManager::Instance().LoadScene(SceneNames::Menu);
}

}  // namespace GameUI

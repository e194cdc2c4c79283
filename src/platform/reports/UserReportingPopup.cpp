/*
 * Runs the form in which a player reports a problem. On start it readies the inputs, has
 * UserReportingManager reach the service and take a screenshot, then shows the form. Submitting
 * checks the inputs, hands them to the manager and follows the progress through the view states.
 * The popup's end cleans the manager, but a sending goes on, so its callbacks first test whether
 * the popup still exists.
 */
#include "platform/reports/UserReportingPopup.h"

#include "engine/localisation/Localisation.h"
#include "engine/text/Format.h"
#include "engine/text/Regex.h"
#include "engine/text/Texts.h"
#include "engine/text/Unicode.h"
#include "engine/ui/DebugGui.h"
#include "profile/LocalUser.h"
#include "ui/framework/popups/GameErrorPopup.h"
#include "ui/framework/popups/PopupManager.h"

using engine::Localisation;
using engine::Ref;
using ReportType = UserReportingManager::ReportType;

namespace GameUI::Popups {
namespace {

// What one input must hold; lengths in characters.
struct Rule {
  const char* Placeholder;
  const char* Complaint;
  int Min;
  int Max;
  // An empty pattern is found in any text, so then the length alone decides.
  const char* Pattern = "";
};
constexpr Rule SUMMARY{"UserReporting/txtEnterSummary", "UserReporting/wrongSummaryLength", 10, 100};
constexpr Rule EMAIL{
    "UserReporting/txtEnterYourEmail", "UserReporting/wrongEmailFormat", 5, 60,
    R"(^(([^<>()\[\]\.,;:\s@\"]+(\.[^<>()\[\]\.,;:\s@\"]+)*)|(\".+\"))@(([^<>()[\]\.,;:\s@\"]+\.)+[^<>()[\]\.,;:\s@\"]{2,})$)"};
constexpr Rule DESCRIPTION{"UserReporting/txtEnterDesc", "UserReporting/wrongDescLength", 50, 1000};
constexpr std::size_t MAX_REPORT_TYPE_CHARACTERS_COUNT = 100;

void Prepare(engine::TextInput& input, const Rule& rule) {
  input.SetPlaceholder(Localisation::Translate(rule.Placeholder));
  input.SetCharacterLimit(rule.Max);
}

// Tells the player when it doesn't hold.
bool Check(const engine::TextInput& input, const Rule& rule) {
  // Both bounds are included: a summary of 10 or 100 passes, one of 9 or 101 doesn't.
  const int length = static_cast<int>(engine::Length16(input.Value()));
  if (length >= rule.Min && length <= rule.Max && engine::Regex(rule.Pattern).IsIn(input.Value())) {
    return true;
  }
  std::string text = engine::ReplaceAll(Localisation::Translate(rule.Complaint), "{[MIN]}", std::to_string(rule.Min));
  text = engine::ReplaceAll(text, "{[MAX]}", std::to_string(rule.Max));
  // With no popup to show it, the input is still refused.
  if (const auto popup = PopupManager::Instance()->ShowErrorPopup()) {
    popup->FilltWithText(Localisation::Translate("Errors/defaultTitle"), text, false);
  }
  return false;
}

}  // namespace

REGISTER(UserReportingPopup)

void UserReportingPopup::OnStarted() {
  InitForm();
  SetViewState(ViewState::Loading);
  // Neither this nor the next request is answered after the cleaning that comes with the popup's end.
  UserReportingManager::Instance().Configure([this](bool isReached) {
    if (isReached) {
      StartRoutine(CreateReport());
    } else {
      SetViewState(ViewState::SubmittingFailed);
    }
  });
}

// The picture is that of the last frame, which shows the game without this popup.
engine::Routine UserReportingPopup::CreateReport() {
  // Hidden for one frame so that the picture can be taken without it, then visible again before
  // the report is asked for.
  _mainWidget->SetAlpha(0);
  co_await engine::NextFrame();
  _mainWidget->SetAlpha(1);
  UserReportingManager::Instance().CreateUserReport([this](const Ref<engine::Texture>& screenshot) {
    SetViewState(ViewState::Creating);
    _screenshotThumbnailTex->SetFixedAspect(true);
    _screenshotThumbnailTex->SetTexture(screenshot);
  });
}

void UserReportingPopup::OnPopupWasDestroyed() {
  // The manager may be gone before the popup, and then there is nothing to clean.
  if (UserReportingManager::HasInstance()) {
    UserReportingManager::Instance().Clean();
  }
}

void UserReportingPopup::InitForm() {
  Prepare(*_summaryInput, SUMMARY);
  Prepare(*_emailInput, EMAIL);
  Prepare(*_descriptionInput, DESCRIPTION);
  _reportTypeDropdownList->Clear();
  // The items must stand in the order of the enum, since both the selection below and RType turn
  // places into types. The player sees a translation, for Bug that of
  // UserReporting/txtReportType_Bug.
  for (const ReportType type : {ReportType::Other, ReportType::Bug, ReportType::Suggestion, ReportType::Complaint}) {
    _reportTypeDropdownList->Add(
        Localisation::Translate("UserReporting/txtReportType_" + UserReportingManager::NameOf(type)));
  }
  _reportTypeDropdownList->Select(_reportTypeDropdownList->Items()[static_cast<int>(ReportType::Bug)]);
}

void UserReportingPopup::ClearForm() {
  for (const Ref<engine::TextInput>& input : {_summaryInput, _emailInput, _descriptionInput}) {
    input->SetValue("", false);
    input->RemoveFocus();
  }
  // Brings the length shown back to 0 with the emptied description.
  OnDescriptionTextChanged();
}

void UserReportingPopup::OnDescriptionTextChanged() {
  _descriptionLengthLabel->SetText(std::to_string(engine::Length16(_descriptionInput->Value())));
}

// The list knows just the translated text, so its place is looked up and read as the enum: place 1
// is Bug. Text that isn't found counts as Other; if two translations were equal, the first would
// win.
ReportType UserReportingPopup::RType() const {
  const std::vector<std::string>& items = _reportTypeDropdownList->Items();
  const auto selected = std::ranges::find(items, _reportTypeDropdownList->Selected());
  return selected == items.end() ? ReportType::Other : static_cast<ReportType>(selected - items.begin());
}

// Shows one view and hides the others. _stateViews must be in the order of ViewState, as the
// state's number is the place. The player can't close the popup by this button while in Creating
// or Submitting.
void UserReportingPopup::SetViewState(ViewState state) {
  _closeBtn->SetActive(state != ViewState::Creating && state != ViewState::Submitting);
  for (std::size_t place = 0; place < _stateViews.size(); ++place) {
    _stateViews[place]->SetActive(place == static_cast<std::size_t>(state));
  }
  if (state == ViewState::SubmittingFailed) {
    engine::DebugConsole::Show(true);
  }
}

void UserReportingPopup::OnSubmitBtnClicked() {
  // Stops at the first input that fails, so the player gets one complaint at a time, from the top
  // down.
  if (!Check(*_summaryInput, SUMMARY) || !Check(*_emailInput, EMAIL) || !Check(*_descriptionInput, DESCRIPTION)) {
    return;
  }
  // The translated text is checked here, but what gets sent is the fixed name from NameOf, the
  // same in all languages.
  const std::string& type = _reportTypeDropdownList->Selected();
  if (type.empty() || engine::Length16(type) > MAX_REPORT_TYPE_CHARACTERS_COUNT) {
    engine::Log::Error("[UserReportingPopup.OnSubmitBtnClicked] ReportTypeStr is too long!");
    return;
  }
  // Each callback keeps this Ref, because the sending may finish after the player has closed the
  // popup.
  const Ref<UserReportingPopup> popup(this);
  const auto onProgress = [popup](float upload, float) {
    if (popup) {
      popup->SetViewState(ViewState::Submitting);
      popup->_submittingProgressLabel->SetText(Format("{0:P}", upload));
    }
  };
  const auto onFinished = [popup](bool success, const engine::UserReport&) {
    if (popup) {
      popup->SetViewState(success ? ViewState::SubmittingSuccess : ViewState::SubmittingFailed);
    }
  };
  UserReportingManager::Instance().FillAndSubmitUserReport(
      _summaryInput->Value(), UserReportingManager::NameOf(RType()), _emailInput->Value(),
      Format("ID: {0} {1}", LocalUser::UserID(), _descriptionInput->Value()),
      [this, onProgress] {
        ClearForm();
        onProgress(0, 0);
      },
      onProgress, onFinished);
}

}  // namespace GameUI::Popups

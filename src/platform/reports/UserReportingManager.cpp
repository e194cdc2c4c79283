/*
 * Drives one user report from start to end: Configure starts the service, CreateUserReport
 * collects screenshot and logs, FillAndSubmitUserReport adds the player's words and sends it, and
 * Clean resets for the next round. Flags refuse a step that is already running. A count of
 * cleanings silences answers that arrive too late, while a sending keeps its own hold on the
 * report and outlives Clean.
 */
#include "platform/reports/UserReportingManager.h"

#include "foundation/ExceptionAnalytic.h"
#include "ui/menu/DebugLogsCollector.h"

REGISTER(UserReportingManager)

using engine::Ref;
using engine::UserReport;
using engine::UserReports;

namespace {

constexpr int SCREENSHOT_SIZE = 768;

// Returns false so that a caller can report and refuse in one statement.
bool Refuse(const std::string& reason) {
  ExceptionAnalytic::Instance().AddException(reason);
  return false;
}

// Searches from the end, so of several pairs with one name the latest wins.
std::string LastValue(const UserReport::Pairs& pairs, std::string_view name, const std::string& fallback) {
  const auto found =
      std::find_if(pairs.rbegin(), pairs.rend(), [name](const auto& pair) { return pair.first == name; });
  return found == pairs.rend() ? fallback : found->second;
}

}  // namespace

// The order must match the enum, as its number is the index: Bug is 1 and gives the second name. A
// number beyond the last makes at() throw.
std::string UserReportingManager::NameOf(ReportType type) {
  // The last begins with a Cyrillic letter, by which the service sorts it.
  return std::array{"Other", "Bug", "Suggestion", "\u0421omplaint"}.at(static_cast<std::size_t>(type));
}

// Keeps the count as it was when asked. If that was 2, the next Clean makes it 3 and the answer
// turns false for good. HasInstance comes first, so a manager that is gone isn't touched.
std::function<bool()> UserReportingManager::StillWanted() const {
  return [cleanings = _cleanings] { return HasInstance() && Instance()._cleanings == cleanings; };
}

bool UserReportingManager::Configure(std::function<void(bool)> onDoneHandler) {
  if (std::exchange(_hasClient, true)) {
    Refuse("[UserReportingManager.CreateUserReport] _currentClient is already exist!");
    // Answered at once, within the call, unlike the service's own answer below.
    onDoneHandler(false);
    return false;
  }
  StartRoutine(UpdateClient());
  UserReports::Instance().Configure([isWanted = StillWanted(), onDoneHandler](bool isReached) {
    if (isWanted()) {
      onDoneHandler(isReached);
    }
  });
  return true;
}

// Has no end of its own: it runs from Configure until Clean stops all routines.
engine::Routine UserReportingManager::UpdateClient() {
  for (;;) {
    UserReports::Instance().Update();
    co_await engine::EndOfFrame();
    UserReports::Instance().UpdateAtFrameEnd();
    co_await engine::NextFrame();
  }
}

bool UserReportingManager::CreateUserReport(std::function<void(const Ref<engine::Texture>&)> onReportHasBeenCreated) {
  if (std::exchange(_isCreatingUserReport, true)) {
    return Refuse("[UserReportingManager.CreateUserReport] Some report already creating now...");
  }
  UserReports::Instance().TakeScreenshot(SCREENSHOT_SIZE, SCREENSHOT_SIZE);
  UserReports::Instance().Create(
      [this, isWanted = StillWanted(), onReportHasBeenCreated](std::shared_ptr<UserReport> report) {
        // Must come before any member is touched, since the manager behind this may be gone.
        if (!isWanted()) {
          return;
        }
        Complete(*report);
        _currentUserReport = report;
        // Cleared before the handler runs, so the handler may already ask for another report.
        _isCreatingUserReport = false;
        if (!report->Thumbnail.empty()) {
          _thumbnail = engine::Texture::FromBytes(report->Thumbnail, "Report");
        }
        onReportHasBeenCreated(_thumbnail);
      });
  return true;
}

void UserReportingManager::Complete(UserReport& report) {
  if (report.ProjectId.empty()) {
    ExceptionAnalytic::Instance().AddException(
        "The user report's project identifier is not set. Please specify a project identifier when calling "
        "OrvelUserReporting.Configure().");
  }
  // Masked once more: a secret may have become known after the line that holds it.
  const std::string logs = engine::Log::Mask(DebugLogsCollector::Instance().GetAsOneString());
  report.Attachments.push_back(
      {"DebugLogs.txt", "DebugLogs.txt", "text/plain", logs.empty() ? "Error! Could not collect debug logs!" : logs});
  // Joins the two with a dot: a platform of Android without a version gives Android.0.0, and with
  // neither known it is Unknown.0.0.
  report.Dimensions.emplace_back("Platform.Version", LastValue(report.Metadata, "Platform", "Unknown") + "." +
                                                         LastValue(report.Metadata, "Version", "0.0"));
}

bool UserReportingManager::FillAndSubmitUserReport(
    const std::string& summary, const std::string& reportType, const std::string& email, const std::string& description,
    const std::function<void()>& submittingStartedCallback, std::function<void(float, float)> progressUpdatedCallback,
    std::function<void(bool, const UserReport&)> submittingFinishedCallback) {
  if (_isSubmitting) {
    return Refuse("[UserReportingManager.SubmitUserReport] Some report already submitting now...");
  }
  const std::shared_ptr<UserReport> report = _currentUserReport;
  if (report == nullptr) {
    return Refuse("[UserReportingManager.SubmitUserReport] _currentUserReport is null!");
  }
  _isSubmitting = true;
  // The values are copied into the report before the started callback runs. The popup empties its
  // inputs in that callback, and these parameters may refer to them.
  report->Summary = summary;
  report->Dimensions.emplace_back("Category", reportType);
  report->Fields.insert(report->Fields.end(),
                        {{"Category", reportType}, {"Description", description}, {"Email", email}});
  if (submittingStartedCallback) {
    submittingStartedCallback();
  }
  UserReports::Instance().Send(report, std::move(progressUpdatedCallback),
                               [self = Ref(this), report, submittingFinishedCallback](bool success) {
                                 if (self) {
                                   self->_isSubmitting = false;
                                   // After a Clean a newer report may be waiting here, and it must
                                   // stay. The one just sent is dropped even on failure, so
                                   // another try needs CreateUserReport first.
                                   if (self->_currentUserReport == report) {
                                     self->_currentUserReport = nullptr;
                                   }
                                 }
                                 // Outside the test of self, so the caller is answered even when
                                 // the manager is gone.
                                 if (submittingFinishedCallback) {
                                   submittingFinishedCallback(success, *report);
                                 }
                               });
  return true;
}

void UserReportingManager::Clean() {
  // Makes each StillWanted given out so far answer false. _isSubmitting is left alone, as the
  // sending goes on and clears it itself; until then a new submission is refused.
  ++_cleanings;
  _hasClient = _isCreatingUserReport = false;
  _currentUserReport = nullptr;
  engine::Destroy(std::exchange(_thumbnail, nullptr));
  StopAllRoutines();
}

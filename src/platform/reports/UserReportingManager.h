#pragma once

#include <functional>

#include "engine/render/Texture.h"
#include "engine/services/UserReports.h"
#include "foundation/ComponentSingleton.h"

// Makes a player's report, with a screenshot and the last lines of the log, and sends it. The steps come in this order;
// one that is refused answers false and is reported.
class UserReportingManager : public ComponentSingleton<UserReportingManager> {
 public:
  enum class ReportType { Other, Bug, Suggestion, Complaint };
  // As the service and the terms spell it.
  static std::string NameOf(ReportType type);

  // The handler hears whether the service can be reached.
  bool Configure(std::function<void(bool)> onDoneHandler);
  // The handler gets the screenshot, which is the manager's until Clean; none when there is no screen.
  bool CreateUserReport(std::function<void(const engine::Ref<engine::Texture>&)> onReportHasBeenCreated);
  // The callbacks may be empty.
  bool FillAndSubmitUserReport(const std::string& summary, const std::string& reportType, const std::string& email,
                               const std::string& description, const std::function<void()>& submittingStartedCallback,
                               std::function<void(float upload, float download)> progressUpdatedCallback,
                               std::function<void(bool, const engine::UserReport&)> submittingFinishedCallback);
  // At any time. Only a sending goes on, and is answered.
  void Clean();

 private:
  engine::Routine UpdateClient();
  // Whether nobody has cleaned since this was asked for.
  std::function<bool()> StillWanted() const;
  void Complete(engine::UserReport& report);

  bool _hasClient = false;
  int _cleanings = 0;
  bool _isCreatingUserReport = false;
  bool _isSubmitting = false;
  std::shared_ptr<engine::UserReport> _currentUserReport;
  engine::Ref<engine::Texture> _thumbnail;

  COMPONENT(UserReportingManager, engine::Component)
  FIELDS()
};

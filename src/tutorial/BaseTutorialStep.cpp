/*
 * Drives a tutorial step from poll to poll: KeepWaiting calls the derived step's hooks for start,
 * condition and completion, and ForceSkip sets a flag that overrules the condition.
 */
#include "tutorial/BaseTutorialStep.h"

#include "engine/text/Format.h"
#include "foundation/ExceptionAnalytic.h"
#include "network/realtime/battle/RecordReader.h"

namespace Tutorial {

bool BaseTutorialStep::KeepWaiting() {
  if (!std::exchange(_isStarted, true)) {
    OnStartHandler();
  }
  // The condition is asked before the flag, so it runs once more even after a forced skip.
  if (ConditionalUpdate() && !_skipStepFlag) {
    return true;
  }
  OnCompleteHandler();
  if (_onCompleteTutorialHandler) {
    _onCompleteTutorialHandler();
  }
  return false;
}

std::string BaseTutorialStep::ClassName() const {
  return Vexil::Network::Nexar::Battle::NameOfRecord(typeid(*this));
}

void BaseTutorialStep::ForceSkip(const std::string& errorToReport) {
  ExceptionAnalytic::Instance().AddException("[{0}.ForceSkip(...)] errorToReport={1}", ClassName(), errorToReport);
  // Set before the hook runs, so the skip stands whatever the hook does.
  _skipStepFlag = true;
  engine::Guarded([this] { OnBeforeForceSkipWillBeActivated(); });
}

std::string BaseTutorialStep::Term(const char* ending) const {
  return Format("{0}/{1}_{2}", LOCALIZATION_TABLE_NAME, StepLocKey(), ending);
}

}  // namespace Tutorial

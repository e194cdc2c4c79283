#pragma once

#include <functional>
#include <string>

#include "engine/core/Event.h"
#include "engine/core/Routine.h"

namespace Tutorial {

// One thing that the player has to do. A routine awaits it: the first question starts it, and the one that finds it
// done completes it. Nobody asks again after that.
class BaseTutorialStep : public engine::Wait, public engine::EventTarget {
 public:
  static constexpr const char* LOCALIZATION_TABLE_NAME = "TutorialLoc";

  explicit BaseTutorialStep(std::function<void()> onCompleteTutorialHandler = nullptr)
      : _onCompleteTutorialHandler(std::move(onCompleteTutorialHandler)) {}

  bool KeepWaiting() final;
  bool IsStarted() const { return _isStarted; }
  void SetIsStarted(bool isStarted) { _isStarted = isStarted; }
  // The next question starts it again.
  void ResetStep() { _isStarted = false; }

  virtual std::string TitleTerm() const { return Term("title"); }
  virtual std::string DescTerm() const { return Term("desc"); }
  // Without its namespace.
  std::string ClassName() const;

 protected:
  virtual std::string StepLocKey() const = 0;
  // True while it isn't done.
  virtual bool ConditionalUpdate() = 0;
  virtual void OnStartHandler() = 0;
  virtual void OnCompleteHandler() = 0;
  virtual void OnBeforeForceSkipWillBeActivated() {}

  // The way out of what can't be completed: it is reported, and the next question completes the step.
  void ForceSkip(const std::string& errorToReport);
  // "TutorialLoc/<key>_<ending>"
  std::string Term(const char* ending) const;

 private:
  std::function<void()> _onCompleteTutorialHandler;
  bool _isStarted = false;
  bool _skipStepFlag = false;
};

}  // namespace Tutorial

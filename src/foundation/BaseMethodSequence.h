#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "engine/core/Component.h"

// Runs steps one after another, over frames, as a routine of another component. Ends with its own destruction.
// The game itself doesn't use it: plain routines do the job.
class BaseMethodSequence {
 public:
  using Callback = std::function<void()>;

  BaseMethodSequence(const engine::Ref<engine::Component>& routineHolder, Callback onSequenceStep,
                     Callback onEndSequence);
  BaseMethodSequence(const BaseMethodSequence&) = delete;
  BaseMethodSequence& operator=(const BaseMethodSequence&) = delete;
  virtual ~BaseMethodSequence();

  // Stays true when the holder was deactivated in the middle, until the sequence is stopped or restarted.
  bool IsPlaying() const { return _sequenceRoutine.has_value(); }
  // While it plays, only a forced restart does anything.
  void PlaySequence(bool forceRestart = false);
  // Without the callback for the end.
  void StopSequence();

 protected:
  virtual engine::Routine OnProcess() = 0;
  void FinishStep() const;

 private:
  engine::Routine Run();

  engine::Ref<engine::Component> _routineHolder;
  Callback _onSequenceStep;
  Callback _onEndSequence;
  std::optional<engine::RoutineHandle> _sequenceRoutine;
};

// Calls each function once a frame until it answers false.
class MethodLoopsSequence : public BaseMethodSequence {
 public:
  MethodLoopsSequence(const engine::Ref<engine::Component>& routineHolder, Callback onSequenceStep,
                      Callback onEndSequence, std::vector<std::function<bool()>> sequences);

 private:
  engine::Routine OnProcess() override;
  std::vector<std::function<bool()>> _sequences;
};

// Runs routines. They can't start anew, so a restart goes on with those that have not ended.
class MethodEnumeratorsSequence : public BaseMethodSequence {
 public:
  MethodEnumeratorsSequence(const engine::Ref<engine::Component>& routineHolder, Callback onSequenceStep,
                            Callback onEndSequence, std::vector<engine::Routine> enumerators);

 private:
  engine::Routine OnProcess() override;
  std::vector<engine::Routine> _enumerators;
};

// Waits for one thing after another.
class MethodYieldsSequence : public BaseMethodSequence {
 public:
  MethodYieldsSequence(const engine::Ref<engine::Component>& routineHolder, Callback onSequenceStep,
                       Callback onEndSequence, std::vector<std::shared_ptr<engine::Wait>> instructions);

 private:
  engine::Routine OnProcess() override;
  std::vector<std::shared_ptr<engine::Wait>> _instructions;
};

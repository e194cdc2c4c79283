/*
 * Plays a list of steps as one routine on a holder component. PlaySequence starts Run, Run awaits
 * the OnProcess of the subclass, and OnProcess reports each finished step through FinishStep. The
 * stored handle is the only record that a sequence plays: Run clears it at the end, StopSequence
 * clears it early. The subclasses differ just in what a step is: a polled function, a routine or a
 * wait object.
 */
#include "foundation/BaseMethodSequence.h"

BaseMethodSequence::BaseMethodSequence(const engine::Ref<engine::Component>& routineHolder, Callback onSequenceStep,
                                       Callback onEndSequence)
    : _routineHolder(routineHolder),
      _onSequenceStep(std::move(onSequenceStep)),
      _onEndSequence(std::move(onEndSequence)) {}
BaseMethodSequence::~BaseMethodSequence() {
  // Run and OnProcess work on members of this object, so the routine must not go on after it is
  // gone.
  StopSequence();
}

void BaseMethodSequence::PlaySequence(bool forceRestart) {
  if (IsPlaying() && !forceRestart) {
    return;
  }
  StopSequence();
  // Run can reach its end within this call, and the end callback may even have destroyed the
  // sequence. So the result stays in a local, and the member is touched only if the routine still
  // runs; a finished handle stored there would keep IsPlaying true.
  const engine::RoutineHandle started = _routineHolder->StartRoutine(Run());
  // Steps without a wait are over by now.
  if (started.IsRunning()) {
    _sequenceRoutine = started;
  }
}
void BaseMethodSequence::StopSequence() {
  // The holder may be gone already; then there is nothing to stop and the handle is just dropped.
  if (_sequenceRoutine && _routineHolder) {
    _routineHolder->StopRoutine(*_sequenceRoutine);
  }
  _sequenceRoutine.reset();
}

void BaseMethodSequence::FinishStep() const {
  if (_onSequenceStep) {
    _onSequenceStep();
  }
}
engine::Routine BaseMethodSequence::Run() {
  co_await OnProcess();
  // Cleared before the callback, so that IsPlaying is false in there and the callback can call
  // PlaySequence without forcing it.
  _sequenceRoutine.reset();
  // The sequence may be gone when its owner has heard of the end.
  const Callback onEnd = _onEndSequence;
  if (onEnd) {
    onEnd();
  }
}

MethodLoopsSequence::MethodLoopsSequence(const engine::Ref<engine::Component>& routineHolder, Callback onSequenceStep,
                                         Callback onEndSequence, std::vector<std::function<bool()>> sequences)
    : BaseMethodSequence(routineHolder, std::move(onSequenceStep), std::move(onEndSequence)),
      _sequences(std::move(sequences)) {}
engine::Routine MethodLoopsSequence::OnProcess() {
  for (const std::function<bool()>& goesOn : _sequences) {
    // A function that answers true, true, false takes two frames; one that answers false at once
    // takes none, and the next function starts in the same frame.
    while (goesOn()) {
      co_await engine::NextFrame();
    }
    FinishStep();
  }
}

MethodEnumeratorsSequence::MethodEnumeratorsSequence(const engine::Ref<engine::Component>& routineHolder,
                                                     Callback onSequenceStep, Callback onEndSequence,
                                                     std::vector<engine::Routine> enumerators)
    : BaseMethodSequence(routineHolder, std::move(onSequenceStep), std::move(onEndSequence)),
      _enumerators(std::move(enumerators)) {}
engine::Routine MethodEnumeratorsSequence::OnProcess() {
  for (const engine::Routine& routine : _enumerators) {
    co_await routine;
    FinishStep();
  }
}

MethodYieldsSequence::MethodYieldsSequence(const engine::Ref<engine::Component>& routineHolder, Callback onSequenceStep,
                                           Callback onEndSequence,
                                           std::vector<std::shared_ptr<engine::Wait>> instructions)
    : BaseMethodSequence(routineHolder, std::move(onSequenceStep), std::move(onEndSequence)),
      _instructions(std::move(instructions)) {}
engine::Routine MethodYieldsSequence::OnProcess() {
  for (const std::shared_ptr<engine::Wait>& wait : _instructions) {
    co_await wait;
    FinishStep();
  }
}

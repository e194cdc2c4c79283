/*
 * Runs coroutines in stretches: an await notes in the state when the routine is due, and Run
 * resumes those whose moment has come at the given step. The host's list and the scheduler's list
 * share each state. Starting, stopping or stepping a routine sets a flag, and the next Run then
 * refreshes its copies of the due points and drops ended entries. Stopping a routine in the middle
 * of a stretch only marks it; its frame is freed when the stretch returns.
 */
#include "engine/core/Routine.h"

#include <algorithm>
#include <vector>

#include "engine/core/Clock.h"
#include "engine/core/Lifecycle.h"
#include "engine/core/Log.h"

namespace engine {

namespace {
bool outdated = false;  // a routine was started, ended or stepped outside of the scheduler's own steps
}

// ---- one routine

RoutineState::~RoutineState() {
  Free();
}

void RoutineState::Free() {
  if (Frame) {
    // The handle is emptied first, so a destructor in the frame that leads back here finds nothing
    // to destroy twice.
    std::exchange(Frame, {}).destroy();
  }
}

// Doesn't look at Due; that is up to the caller. An inner routine moves first, and once it is over
// this one goes on in the same call.
void RoutineState::Resume() {
  if (Over || Busy()) {
    return;
  }
  if (Inner != nullptr) {
    const std::shared_ptr<RoutineState> inner = Inner;
    inner->Resume();
    // The inner stretch may have stopped this routine; Stop left the frame alone then.
    if (Over) {
      Free();
      return;
    }
    if (!inner->Over) {
      return;
    }
    Inner.reset();
  }
  Running = true;
  Frame.resume();
  Running = false;
  if (Over || Frame.done()) {
    Over = true;
    Free();
  }
}

void RoutineState::Stop() {
  if (Over) {
    return;
  }
  Over = true;
  outdated = true;
  const bool busy = Busy();
  if (Inner != nullptr) {
    Inner->Stop();
  }
  // A frame can't be destroyed while it executes; Resume frees it on the way out.
  if (!busy) {
    Free();
  }
}

Routine Routine::promise_type::get_return_object() {
  auto state = std::make_shared<RoutineState>();
  state->Frame = std::coroutine_handle<promise_type>::from_promise(*this);
  // A plain pointer, since the state owns the frame that holds this promise; a shared one would
  // keep both alive for ever.
  State = state.get();
  return Routine(std::move(state));
}

Routine::promise_type::Pause Routine::promise_type::await_transform(NextFrame) {
  return await_transform(engine::Frames(1));
}
Routine::promise_type::Pause Routine::promise_type::await_transform(Frames wait) {
  // Frames(3) at frame 10 is due at 13; zero or less still waits one frame.
  State->Due = {WaitPoint::Step::Frame, Clock::Shared().FrameCount + std::max(wait.Count, 1)};
  return {};
}
Routine::promise_type::Pause Routine::promise_type::await_transform(Seconds wait) {
  // Both must be reached: Seconds(0.5) at frame 100 and time 5 is due from frame 101 on, once the
  // time is 5.5.
  State->Due = {WaitPoint::Step::Frame, Clock::Shared().FrameCount + 1, Clock::Shared().Now + wait.Length};
  return {};
}
Routine::promise_type::Pause Routine::promise_type::await_transform(EndOfFrame) {
  const Clock& clock = Clock::Shared();
  // Once this frame's end routines have run, the next frame's are the earliest chance.
  State->Due = {WaitPoint::Step::EndOfFrame, clock.FrameCount + (clock.EndRoutinesRan ? 1 : 0)};
  return {};
}
Routine::promise_type::Pause Routine::promise_type::await_transform(NextPhysicsStep) {
  const Clock& clock = Clock::Shared();
  State->Due = {WaitPoint::Step::Physics, clock.PhysicsCount + (clock.PhysicsRoutinesRan ? 1 : 0)};
  return {};
}

bool Routine::promise_type::Test::await_ready() const {
  // A condition already met costs no frame. A stopped routine suspends, so that Resume can free
  // it.
  return !State->Over && !Condition->KeepWaiting();
}
void Routine::promise_type::Test::await_suspend(std::coroutine_handle<>) const {
  State->Due = {WaitPoint::Step::Frame, Clock::Shared().FrameCount + 1, 0, Condition};
}

bool Routine::promise_type::Nested::await_ready() const {
  if (Inner == nullptr) {
    return true;
  }
  if (State->Over) {
    return false;
  }
  // Linked before it runs, so that a Stop meanwhile reaches the inner one too. If this stretch
  // finishes it, the outer one goes on without a pause.
  State->Inner = Inner;
  Inner->Resume();
  if (Inner->Over) {
    State->Inner.reset();
    return true;
  }
  return false;
}
void Routine::promise_type::Nested::await_suspend(std::coroutine_handle<>) const {
  State->Due = {};  // counts once somebody else has finished the inner one; the wait before this one is gone
}
void Routine::promise_type::Nested::await_resume() const {
  if (Inner != nullptr && Inner->Failure) {
    // Thrown inside the awaiting routine, which can catch it, and taken out so that it is reported
    // once.
    std::rethrow_exception(std::exchange(Inner->Failure, nullptr));
  }
}

bool Routine::Step() {
  if (Ended()) {
    return false;
  }
  // Keeps the state alive even if the stretch drops this Routine.
  const std::shared_ptr<RoutineState> kept = _state;
  outdated = true;
  kept->Resume();
  if (kept->Failure) {
    std::rethrow_exception(std::exchange(kept->Failure, nullptr));
  }
  return !kept->Over;
}

bool Routine::Ended() const {
  return _state == nullptr || _state->Over;
}

bool RoutineHandle::IsRunning() const {
  const std::shared_ptr<RoutineState> state = _state.lock();
  return state != nullptr && !state->Over;
}

// ---- all that were started

namespace {

// Beside each routine stands a copy of when it is due: one that only waits costs no look at its own memory.
struct Entry {
  WaitPoint Due;
  std::shared_ptr<RoutineState> Routine;
};
std::vector<Entry>& Started() {
  static auto& started = *new std::vector<Entry>;  // as long as the components that host them
  return started;
}

// Notes what happened to routines outside of the scheduler's own steps.
void Refresh() {
  outdated = false;
  for (Entry& entry : Started()) {
    if (entry.Routine->Over) {
      Routines::Detach(*entry.Routine);  // one that was finished by hand
    }
    entry.Due = entry.Routine->NextDue();
  }
  // Entries leave the list only here, before a pass, so the indices in Run stay valid.
  std::erase_if(Started(), [](const Entry& entry) { return entry.Routine->Over; });
}

}  // namespace

RoutineHandle Routines::Start(Component& host, const Routine& routine) {
  RoutineHandle handle;
  if (routine.Ended()) {
    return handle;
  }
  const std::shared_ptr<RoutineState> state = routine._state;
  // A routine that already has a host also has its entry; a second one would list it twice.
  if (state->Host != nullptr) {
    Detach(*state);
  } else {
    Started().push_back({{}, state});
  }
  if (host._routines == nullptr) {
    host._routines = std::make_unique<std::vector<std::shared_ptr<RoutineState>>>();
  }
  state->Host = &host;
  state->Place = host._routines->size();
  host._routines->push_back(state);
  handle._state = state;
  outdated = true;
  Resume(state);
  return handle;
}

void Routines::Detach(RoutineState& state) {
  if (Component* host = std::exchange(state.Host, nullptr)) {
    outdated = true;
    auto& list = *host->_routines;
    // The gap is filled from the back: detaching A from A, B, C leaves C, B, with C's Place now 0.
    // The state is held until the list is whole again, in case this was its last owner.
    const std::shared_ptr<RoutineState> kept = std::move(list[state.Place]);
    if (state.Place + 1 < list.size()) {
      list[state.Place] = std::move(list.back());
      list[state.Place]->Place = state.Place;
    }
    list.pop_back();
  }
}

void Routines::Resume(const std::shared_ptr<RoutineState>& state) {
  state->Resume();
  if (state->Failure) {
    Guarded([&] { std::rethrow_exception(std::exchange(state->Failure, nullptr)); });
  }
  if (state->Over) {
    Detach(*state);
  }
}

void Routines::Stop(Component& host, const RoutineHandle& routine) {
  const std::shared_ptr<RoutineState> state = routine._state.lock();
  if (state != nullptr && state->Host == &host) {
    Detach(*state);
    state->Stop();
  }
}

void Routines::StopAll(Component& host) {
  const auto all = std::exchange(host._routines, nullptr);
  if (all == nullptr) {
    return;
  }
  // All lose their host before the first is stopped: the host's list is already taken away, and a
  // destructor that stops a sibling mustn't send Detach looking for it.
  for (const std::shared_ptr<RoutineState>& state : *all) {
    state->Host = nullptr;
  }
  for (const std::shared_ptr<RoutineState>& state : *all) {
    state->Stop();
  }
}

void Routines::Run(WaitPoint::Step step) {
  if (outdated) {
    Refresh();
  }
  const Clock& clock = Clock::Shared();
  const int number = step == WaitPoint::Step::Physics ? clock.PhysicsCount : clock.FrameCount;
  const auto isDue = [step, number, now = clock.Now](const WaitPoint& due) {
    return due.At == step && number >= due.Frame && now >= due.Time;
  };
  std::vector<Entry>& started = Started();
  const std::size_t count = started.size();  // those that start meanwhile have had their stretch
  for (std::size_t i = 0; i < count; ++i) {
    if (!isDue(started[i].Due)) {
      continue;
    }
    // A copy, as a routine started during the stretch can make the vector move its entries.
    const std::shared_ptr<RoutineState> state = started[i].Routine;
    // One before it may have ended it or moved it on.
    if (state->Over || !isDue(state->NextDue())) {
      continue;
    }
    Wait* const test = state->NextDue().Test;
    bool wait = false;
    if (test != nullptr && !Guarded([&] { wait = test->KeepWaiting(); })) {
      // A test that fails can't be asked again; the routine would wait for ever.
      Detach(*state);
      state->Stop();
      continue;
    }
    if (!wait && !state->Over) {
      Resume(state);
      // A stretch resumed here needn't set the flag, so its new due point is copied at once.
      started[i].Due = state->NextDue();
    }
  }
}

}  // namespace engine

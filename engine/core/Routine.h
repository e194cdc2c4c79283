#pragma once

#include <coroutine>
#include <cstdint>
#include <exception>
#include <functional>
#include <memory>
#include <utility>

#include "engine/core/Life.h"

namespace engine {

class Component;
struct RoutineState;

// What a routine can wait for: asked at once, then once a frame. Already over means that no frame passes.
class Wait {
 public:
  virtual ~Wait() = default;
  virtual bool KeepWaiting() = 0;
};

// The other waits hold no progress: one object can be awaited again and again, also by several routines.
struct NextFrame {};
struct Frames {
  explicit Frames(int count) : Count(count) {}
  int Count;
};
// Game time, at least one frame.
struct Seconds {
  explicit Seconds(float length) : Length(length) {}
  float Length;
};
struct EndOfFrame {};
struct NextPhysicsStep {};

class Until : public Wait {
 public:
  explicit Until(std::function<bool()> test) : _test(std::move(test)) {}
  bool KeepWaiting() override { return !_test(); }

 private:
  std::function<bool()> _test;
};
class While : public Wait {
 public:
  explicit While(std::function<bool()> test) : _test(std::move(test)) {}
  bool KeepWaiting() override { return _test(); }

 private:
  std::function<bool()> _test;
};

// When a waiting routine is due.
struct WaitPoint {
  enum class Step : std::uint8_t { Frame, EndOfFrame, Physics };
  Step At = Step::Frame;
  int Frame = 0;         // not before this frame, or physics step
  double Time = 0;       // nor before this game time
  Wait* Test = nullptr;  // lives in the waiting routine
};

// A function that waits in the middle: a coroutine, stepped by the component that it was handed to. An object of its
// own: it can also be stepped by hand, or be handed on to another component, and goes on from where it stood.
class [[nodiscard]] Routine {
 public:
  struct promise_type;

  Routine() = default;
  // Runs to the next wait, ignoring the present one. False when it has ended.
  bool Step();
  bool Ended() const;
  explicit operator bool() const { return _state != nullptr; }

 private:
  friend class Component;
  friend class Routines;
  friend struct RoutineState;
  explicit Routine(std::shared_ptr<RoutineState> state) : _state(std::move(state)) {}
  std::shared_ptr<RoutineState> _state;
};

// Names a started routine. Empty, foreign and ended ones are harmless everywhere.
class RoutineHandle {
 public:
  RoutineHandle() = default;
  bool IsRunning() const;
  explicit operator bool() const { return IsRunning(); }

 private:
  friend class Component;
  friend class Routines;
  std::weak_ptr<RoutineState> _state;
};

struct RoutineState {
  bool Over = false;
  bool Running = false;
  WaitPoint Due;
  std::shared_ptr<RoutineState> Inner;  // the routine that this one awaits
  std::coroutine_handle<> Frame;
  std::exception_ptr Failure;
  Component* Host = nullptr;  // steps it, if any
  std::size_t Place = 0;      // among the host's routines

  ~RoutineState();
  // Resumes the innermost routine, and those around it that this ends.
  void Resume();
  // Ends it for good; a running stretch still goes on to its next wait.
  void Stop();
  // When the innermost routine is due. One that was finished by hand keeps nobody waiting.
  const WaitPoint& NextDue() const { return Inner != nullptr && !Inner->Over ? Inner->NextDue() : Due; }

 private:
  bool Busy() const { return Running || (Inner != nullptr && Inner->Busy()); }
  void Free();
};

struct Routine::promise_type {
  RoutineState* State = nullptr;

  Routine get_return_object();
  std::suspend_always initial_suspend() noexcept { return {}; }
  std::suspend_always final_suspend() noexcept { return {}; }
  void return_void() {}
  void unhandled_exception() { State->Failure = std::current_exception(); }

  struct Pause {
    bool await_ready() const noexcept { return false; }
    void await_suspend(std::coroutine_handle<>) const noexcept {}
    void await_resume() const noexcept {}
  };
  struct Test {
    RoutineState* State;
    Wait* Condition;
    bool await_ready() const;
    void await_suspend(std::coroutine_handle<>) const;
    void await_resume() const noexcept {}
  };
  template <class T>
  struct SharedTest : Test {
    std::shared_ptr<T> Kept;
  };
  struct Nested {
    RoutineState* State;
    std::shared_ptr<RoutineState> Inner;
    bool await_ready() const;
    void await_suspend(std::coroutine_handle<>) const;
    void await_resume() const;
  };

  Pause await_transform(NextFrame);
  Pause await_transform(Frames wait);
  Pause await_transform(Seconds wait);
  Pause await_transform(EndOfFrame);
  Pause await_transform(NextPhysicsStep);
  Test await_transform(Wait& wait) { return {State, &wait}; }
  Test await_transform(Wait&& wait) { return {State, &wait}; }
  template <class T>
    requires std::is_base_of_v<Wait, T>
  SharedTest<T> await_transform(std::shared_ptr<T> wait) {
    return {{State, wait.get()}, wait};
  }
  Nested await_transform(const Routine& inner) { return {State, inner._state}; }
};

}  // namespace engine

// A routine goes on after its caller's line has ended: it takes copies and Refs. A lambda is passed by reference too,
// and what it captured is gone by then: make it a method. Components stay.
template <class... Arguments>
struct std::coroutine_traits<engine::Routine, Arguments...> {
  template <class T, class Value = std::remove_reference_t<T>>
  static constexpr bool IS_LENT =
      std::is_reference_v<T> && std::is_const_v<Value> && !std::is_convertible_v<Value*, const engine::Component*>;
  static_assert(!(IS_LENT<Arguments> || ...), "A routine takes copies, and is no lambda");
  using promise_type = engine::Routine::promise_type;
};

#pragma once

#include <memory>
#include <vector>

#include "engine/core/Object.h"

namespace engine {

// Runs the callbacks of components in their order. Only for the core itself.
class Lifecycle {
 public:
  // First all due OnCreated of these trees, then all OnEnabled. Does nothing below an inactive parent.
  static void Activate(const std::vector<Object*>& roots);
  static void Deactivate(const std::vector<Object*>& roots);

  static void Enable(Component& component);
  static void Disable(Component& component);

  // Ends the object or component: now, or with the others at the end of the frame.
  static void End(Object& object, bool later);
  static void End(Component& component, bool later);
  static void RemoveEnded();
  // Between frames only.
  static void FreeMemory();

  static void RunStarts();
  static void RunStep(StepFlags step);

  static void EndLater(const Ref<Managed>& target, float seconds);
  static void RunTimedEnds();
  static void CallLater(Component& target, std::string method, float seconds);
  static void CancelCalls(Component& target, std::string_view method);
  static void RunTimedCalls();

  // Calls a virtual callback on all live components, those of one moment.
  static void ForAllLive(void (*call)(Component&));
  static void Pause(Component& component, bool paused) { component.OnPaused(paused); }
  static void Focus(Component& component, bool focused) { component.OnFocused(focused); }
  static void Quit(Component& component) { component.OnQuit(); }

 private:
  static void Remove(Object& object);
  static void Remove(Component& component);
  static void MarkActive(Object& object, std::vector<Component*>& found);
  static void MarkInactive(Object& object, std::vector<Component*>& found);
  static void MarkEnded(Object& object);
  static void CollectAll(Object& object, std::vector<Component*>& found);
};

// The started routines, in the order of starting.
class Routines {
 public:
  static RoutineHandle Start(Component& host, const Routine& routine);
  static void Stop(Component& host, const RoutineHandle& routine);
  static void StopAll(Component& host);
  static void Run(WaitPoint::Step step);
  // Its component steps it no more.
  static void Detach(RoutineState& state);

 private:
  static void Resume(const std::shared_ptr<RoutineState>& state);
};

}  // namespace engine

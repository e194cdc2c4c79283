/*
 * Takes components from activation through their steps to the freeing of their memory. Activate
 * creates and enables them, RunStarts and RunStep call those that are live, and End disables them
 * and marks them as ended. Remove, at once or from RemoveEnded, calls OnDestroyed and moves the
 * item from its owner to a list of the dead. FreeMemory clears the raw pointers to ended
 * components from the step and start lists and only then frees the dead, so callbacks earlier in
 * the frame may still meet such pointers.
 */
#include "engine/core/Lifecycle.h"

#include <algorithm>
#include <array>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"

namespace engine {

namespace {

// The components that one kind of step runs on, in the order of their creation.
class StepList {
 public:
  void Add(Component* component) { _added.push_back(component); }

  // Those that join during a step wait for the next one.
  const std::vector<Component*>& Sorted() {
    if (!_added.empty()) {
      const auto before = [](const Component* a, const Component* b) { return a->InstanceId() < b->InstanceId(); };
      std::sort(_added.begin(), _added.end(), before);
      // If the lowest new id is above the last one present, appending is enough. Otherwise, as
      // with 1, 4 and a new 2, the merge turns 1, 4, 2 into 1, 2, 4.
      const bool atEnd = _items.empty() || before(_items.back(), _added.front());
      const auto middle = static_cast<std::ptrdiff_t>(_items.size());
      _items.insert(_items.end(), _added.begin(), _added.end());
      _added.clear();
      if (!atEnd) {
        std::inplace_merge(_items.begin(), _items.begin() + middle, _items.end(), before);
      }
    }
    return _items;
  }

  // Takes off those that the test finds.
  template <class Test>
  void Sweep(Test&& test) {
    std::erase_if(_items, test);
    std::erase_if(_added, test);
  }

 private:
  std::vector<Component*> _items;
  std::vector<Component*> _added;
};

struct TimedEnd {
  Ref<Managed> Target;
  double Time;
};
struct TimedCall {
  Ref<Component> Target;
  std::string Method;
  double Time;
};

struct State {
  std::array<StepList, 4> Steps;
  std::vector<Component*> Starts;
  std::vector<Ref<Managed>> Ended;  // gone at the end of the frame
  std::vector<std::unique_ptr<Object>> DeadObjects;
  std::vector<std::unique_ptr<Component>> DeadComponents;
  std::vector<TimedEnd> TimedEnds;
  std::vector<TimedCall> TimedCalls;
  std::vector<TimedCall> DueCalls;  // those that run in this frame
};
State& Shared() {
  static State& state = *new State;  // the last objects of the program still end things
  return state;
}

// The place of a flag here is its index in State::Steps; Enable and RunStep both rely on that.
constexpr std::array STEPS{STEP_FRAME, STEP_PHYSICS, STEP_AFTER_FRAME, STEP_DEBUG_GUI};

}  // namespace

// ---- activation

void Lifecycle::MarkActive(Object& object, std::vector<Component*>& found) {
  // An object that is switched off or on its way out stops the walk, so everything below it stays
  // inactive whatever its own flag says.
  if (!object._activeSelf || object._ending || object._ended) {
    return;
  }
  object._active = true;
  for (const std::unique_ptr<Component>& component : object._components) {
    found.push_back(component.get());
  }
  for (const std::unique_ptr<Object>& child : object._children) {
    MarkActive(*child, found);
  }
}

// Marks the whole tree first, then calls OnCreated on all, then enables all, so that in OnEnabled
// a component finds the others that stayed active already created. Both callback passes check the
// state again, since an earlier callback may have changed it. A root is taken only if its parent
// is active or, without a parent, if it belongs to a scene.
void Lifecycle::Activate(const std::vector<Object*>& roots) {
  std::vector<Component*> found;
  for (Object* root : roots) {
    if (!root->_active && (root->_parent != nullptr ? root->_parent->_active : root->_scene != nullptr)) {
      MarkActive(*root, found);
    }
  }
  // The callbacks may deactivate, move or end any of these; their memory stays until the end of the frame.
  for (Component* component : found) {
    if (!component->_created && !component->_ended && component->_owner->_active) {
      component->_created = true;
      Guarded([component] { component->OnCreated(); });
    }
  }
  for (Component* component : found) {
    if (component->_created && component->_owner->_active) {
      Enable(*component);
    }
  }
}

void Lifecycle::Enable(Component& component) {
  if (component._live || component._ending || component._ended || !component._enabled) {
    return;
  }
  component._live = true;
  const unsigned steps = component.Class().Steps();
  for (std::size_t i = 0; i < STEPS.size(); ++i) {
    // Disable leaves a component in its step lists, and _inSteps remembers that. Without this
    // test, switching it off and on again would list it twice and run its steps twice.
    if ((steps & STEPS[i]) != 0 && (component._inSteps & STEPS[i]) == 0) {
      component._inSteps |= STEPS[i];
      Shared().Steps[i].Add(&component);
    }
  }
  // A component enabled twice before its start stands here twice; RunStarts checks _started, so
  // OnStarted still runs once.
  if (!component._started) {
    Shared().Starts.push_back(&component);
  }
  Guarded([&] { component.OnEnabled(); });
}

void Lifecycle::MarkInactive(Object& object, std::vector<Component*>& found) {
  if (!object._active) {
    return;
  }
  object._active = false;
  for (const std::unique_ptr<Component>& component : object._components) {
    found.push_back(component.get());
  }
  for (const std::unique_ptr<Object>& child : object._children) {
    MarkInactive(*child, found);
  }
}

void Lifecycle::Deactivate(const std::vector<Object*>& roots) {
  std::vector<Component*> found;
  for (Object* root : roots) {
    if (root->_active) {
      // Raised while the object still counts as active, before this call disables any of its
      // components.
      Guarded([root] { Object::OnDeactivating()(*root); });
      MarkInactive(*root, found);
    }
  }
  for (Component* component : found) {
    // An earlier one of these callbacks may have activated it again.
    if (!component->_owner->_active) {
      Disable(*component);
      Routines::StopAll(*component);
    }
  }
}

void Lifecycle::Disable(Component& component) {
  if (component._live) {
    // Cleared before the callback, so that a nested Disable from OnDisabled ends at once.
    component._live = false;
    Guarded([&] { component.OnDisabled(); });
  }
}

// ---- the end

void Lifecycle::MarkEnded(Object& object) {
  object._ended = true;
  object.MarkDying();
  for (const std::unique_ptr<Component>& component : object._components) {
    component->_ended = true;
    component->MarkDying();
  }
  for (const std::unique_ptr<Object>& child : object._children) {
    MarkEnded(*child);
  }
}

// The first call deactivates the object and then marks it and all below it as ended, so references
// still test as alive while OnDisabled runs. With later set it waits in Ended for RemoveEnded.
// Another such call changes nothing, but one without later removes the object at once, even if it
// is already waiting. Because _ending is set first, ending it again from OnDisabled doesn't
// deactivate it a second time.
void Lifecycle::End(Object& object, bool later) {
  if (!object._ending) {
    object._ending = true;
    Deactivate({&object});
    MarkEnded(object);
    if (later) {
      Shared().Ended.push_back(Ref<Managed>(object));
      return;
    }
  }
  if (!later) {
    Remove(object);
  }
}

void Lifecycle::End(Component& component, bool later) {
  if (!component._ending) {
    component._ending = true;
    Disable(component);
    Routines::StopAll(component);
    component._ended = true;
    component.MarkDying();
    if (later) {
      Shared().Ended.push_back(Ref<Managed>(component));
      return;
    }
  }
  if (!later) {
    Remove(component);
  }
}

void Lifecycle::CollectAll(Object& object, std::vector<Component*>& found) {
  for (const std::unique_ptr<Component>& component : object._components) {
    found.push_back(component.get());
  }
  for (const std::unique_ptr<Object>& child : object._children) {
    CollectAll(*child, found);
  }
}

namespace {
// Gives null when the list no longer holds the item, as after a callback that removed it already;
// the callers then have nothing to put among the dead.
template <class T>
std::unique_ptr<T> TakeOut(std::vector<std::unique_ptr<T>>& list, const T* item) {
  const auto found =
      std::find_if(list.begin(), list.end(), [item](const std::unique_ptr<T>& entry) { return entry.get() == item; });
  if (found == list.end()) {
    return nullptr;
  }
  std::unique_ptr<T> taken = std::move(*found);
  list.erase(found);
  return taken;
}
}  // namespace

void Lifecycle::Remove(Object& object) {
  std::vector<Component*> found;
  CollectAll(object, found);
  // A callback may have asked for it while the object was only being disabled.
  for (Component* component : found) {
    if (!component->_owner->_active) {
      Disable(*component);
      Routines::StopAll(*component);
    }
  }
  // From here on nothing leaves it any more.
  MarkEnded(object);
  // Collected again, since the callbacks above may have added or removed components and children.
  found.clear();
  CollectAll(object, found);
  for (Component* component : found) {
    if (component->_created) {
      // Cleared first, so that OnDestroyed runs once even if it leads to another removal of the
      // same object.
      component->_created = false;
      Guarded([component] { component->OnDestroyed(); });
    }
  }
  std::unique_ptr<Object> dead;
  if (object._parent != nullptr) {
    dead = TakeOut(object._parent->_children, &object);
  } else if (object._scene != nullptr) {
    dead = TakeOut(object._scene->_roots, &object);
  }
  if (dead != nullptr) {
    const auto markGone = [](const auto& self, Object& gone) -> void {
      gone.MarkGone();
      for (const std::unique_ptr<Component>& component : gone._components) {
        component->MarkGone();
      }
      for (const std::unique_ptr<Object>& child : gone._children) {
        self(self, *child);
      }
    };
    // The memory stays until FreeMemory, but from here on using a Ref to anything in this tree
    // throws.
    markGone(markGone, object);
    Shared().DeadObjects.push_back(std::move(dead));
  }
}

// Relies on End having disabled the component, since nothing here calls OnDisabled.
void Lifecycle::Remove(Component& component) {
  component._ended = true;
  component.MarkDying();
  if (component._created) {
    component._created = false;
    Guarded([&] { component.OnDestroyed(); });
  }
  component.MarkGone();
  if (component._owner != nullptr) {
    if (std::unique_ptr<Component> dead = TakeOut(component._owner->_components, &component)) {
      Shared().DeadComponents.push_back(std::move(dead));
    }
  }
}

void Lifecycle::RemoveEnded() {
  // OnDestroyed may end more.
  for (std::size_t i = 0; i < Shared().Ended.size(); ++i) {
    // A copy, since OnDestroyed may lengthen the list and move its entries.
    const Ref<Managed> target = Shared().Ended[i];
    try {
      // Still reaches a target that is only dying; the exception comes once it is gone for good.
      Managed& ended = *target;
      if (auto* object = dynamic_cast<Object*>(&ended)) {
        Remove(*object);
      } else if (auto* component = dynamic_cast<Component*>(&ended)) {
        Remove(*component);
      }
    } catch (const NullReference&) {
      // Gone already, with something above it.
    }
  }
  Shared().Ended.clear();
}

void Lifecycle::FreeMemory() {
  State& state = Shared();
  if (state.DeadObjects.empty() && state.DeadComponents.empty()) {
    return;
  }
  const auto ended = [](const Component* component) { return component->_ended; };
  // These lists hold raw pointers, so ended components must leave them before the memory goes, or
  // the next step would read freed objects.
  for (StepList& list : state.Steps) {
    list.Sweep(ended);
  }
  std::erase_if(state.Starts, ended);
  // Destructors may end others, which then wait for the next time.
  const auto objects = std::exchange(state.DeadObjects, {});
  // Being the later local, this is destroyed first: single components are freed before whole
  // objects.
  const auto components = std::exchange(state.DeadComponents, {});
}

// ---- steps

void Lifecycle::RunStarts() {
  std::vector<Component*>& starts = Shared().Starts;
  // By index, since OnStarted may enable more components; these are appended and start within the
  // same call.
  for (std::size_t i = 0; i < starts.size(); ++i) {
    Component* component = starts[i];
    if (component->_live && !component->_started) {
      component->_started = true;
      Guarded([component] { component->OnStarted(); });
    }
  }
  starts.clear();
}

void Lifecycle::RunStep(StepFlags step) {
  StepList& list =
      Shared().Steps[static_cast<std::size_t>(std::find(STEPS.begin(), STEPS.end(), step) - STEPS.begin())];
  const auto run = [&](auto call) {
    const std::vector<Component*>& components = list.Sorted();
    std::size_t idle = 0;
    for (Component* component : components) {
      if (!component->_live) {
        ++idle;
      } else if (component->_started) {
        // Caught for each component, so that one that throws doesn't cost the others their step.
        try {
          call(*component);
        } catch (...) {
          Log::CurrentException();
        }
      }
    }
    // Idle ones are passed over until they are both many and the majority: 65 of 129 are swept,
    // while 65 of 130 stay, since 65 isn't more than 130 / 2.
    if (idle > 64 && idle > components.size() / 2) {
      list.Sweep([step](Component* component) {
        if (component->_live) {
          return false;
        }
        // If the bit stayed set, Enable would take the component for listed, and it would get no
        // more steps.
        component->_inSteps &= static_cast<unsigned char>(~step);
        return true;
      });
    }
  };
  switch (step) {
    case STEP_FRAME:
      return run([](Component& component) { component.OnFrame(); });
    case STEP_PHYSICS:
      return run([](Component& component) { component.OnPhysicsStep(); });
    case STEP_AFTER_FRAME:
      return run([](Component& component) { component.OnAfterFrame(); });
    case STEP_DEBUG_GUI:
      return run([](Component& component) { component.OnDebugGui(); });
  }
}

// Collects everything before the first call, so that a call may change the tree without disturbing
// the walk.
void Lifecycle::ForAllLive(void (*call)(Component&)) {
  std::vector<Component*> found;
  for (Object* root : AllRoots()) {
    CollectAll(*root, found);
  }
  for (Component* component : found) {
    if (component->_live) {
      Guarded([&] { call(*component); });
    }
  }
}

// ---- what happens later

void Lifecycle::EndLater(const Ref<Managed>& target, float seconds) {
  Shared().TimedEnds.push_back({target, Clock::Shared().Now + seconds});
}

void Lifecycle::RunTimedEnds() {
  const double now = Clock::Shared().Now;
  std::vector<Ref<Managed>> due;
  std::erase_if(Shared().TimedEnds, [&](const TimedEnd& entry) {
    // An entry whose target no longer lives is taken out before its time as well, so the list
    // doesn't gather dead ones.
    if (entry.Time > now && entry.Target) {
      return false;
    }
    due.push_back(entry.Target);
    return true;
  });
  for (const Ref<Managed>& target : due) {
    Destroy(target, 0);
  }
}

void Lifecycle::CallLater(Component& target, std::string method, float seconds) {
  Shared().TimedCalls.push_back({Ref<Component>(target), std::move(method), Clock::Shared().Now + seconds});
}

// Reaches both the waiting calls and those of a RunTimedCalls in progress. The latter are only
// emptied, since erasing them would shift the list that is being walked.
void Lifecycle::CancelCalls(Component& target, std::string_view method) {
  const auto isMeant = [&](const TimedCall& call) { return call.Target == &target && call.Method == method; };
  std::erase_if(Shared().TimedCalls, isMeant);
  for (TimedCall& call : Shared().DueCalls) {
    if (isMeant(call)) {
      call.Target = nullptr;
    }
  }
}

void Lifecycle::RunTimedCalls() {
  // Taken out first: what these calls ask for waits for the next frame.
  std::vector<TimedCall>& due = Shared().DueCalls;
  std::erase_if(Shared().TimedCalls, [&due, now = Clock::Shared().Now](TimedCall& call) {
    const bool isDue = call.Time <= now;
    if (isDue) {
      due.push_back(call);
    }
    return isDue || !call.Target;
  });
  // Stable, so that calls due at the same time keep the order in which they were asked for.
  std::stable_sort(due.begin(), due.end(), [](const TimedCall& a, const TimedCall& b) { return a.Time < b.Time; });
  for (const TimedCall& call : due) {
    const Ref<Component> target = call.Target;  // one before it may have cancelled it
    if (!target) {
      continue;
    }
    Guarded([&] {
      // The name is looked up only now, so a wrong one shows up here and not in CallLater; Guarded
      // keeps it from stopping the remaining calls.
      if (const MethodInfo* method = target->Class().FindMethod(call.Method)) {
        method->Call(*target);
      } else {
        throw KeyMissing(target->Class().Name() + " has no method " + call.Method);
      }
    });
  }
  due.clear();
}

}  // namespace engine

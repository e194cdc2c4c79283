#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Log.h"

namespace engine {

// An ordered list of calls that a template binds by name and code extends: the clicks, changes and ends of widgets.
class CallList {
 public:
  // One call as a template says it. A copy of the object calls the copy's own component.
  struct Bound {
    Ref<Managed> Target;  // a component, or an object: then every component of it that has the method
    std::string Method;
    Argument Value;
  };

  void Add(Ref<Managed> target, std::string method, Argument value = {});
  // Ends with the object.
  template <class T, class C>
  void Add(T* target, void (C::*method)()) {
    _code.push_back(
        {target->Life(), target->LifeKey(), BytesOf(method), {}, [target, method] { (target->*method)(); }, false});
  }
  template <class T, class C>
  void Remove(T* target, void (C::*method)()) {
    Erase(target->Life(), target->LifeKey(), BytesOf(method), {});
  }
  void Add(const EventTarget* owner, std::string key, std::function<void()> call);
  void Remove(const EventTarget* owner, const std::string& key);
  // Runs once, then is taken off.
  void AddOnce(const EventTarget* owner, std::function<void()> call);

  void Clear();
  bool IsEmpty() const { return _bound.empty() && _code.empty(); }
  // Runs a snapshot: handlers may change the list. A failing call is logged; the others run.
  void Run();
  void operator()() { Run(); }

  std::vector<Bound>& BoundCalls() { return _bound; }
  const std::vector<Bound>& BoundCalls() const { return _bound; }

 private:
  struct Code {
    const LifeSlot* Slot;
    std::uint64_t Life;
    MethodBytes Method;
    std::string Key;
    std::function<void()> Call;
    bool Once;
  };
  void Erase(const LifeSlot* slot, std::uint64_t life, const MethodBytes& method, const std::string& key);

  std::vector<Bound> _bound;
  std::vector<Code> _code;
};

}  // namespace engine

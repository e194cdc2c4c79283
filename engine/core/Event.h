#pragma once

#include <array>
#include <atomic>
#include <cstdint>
#include <cstring>
#include <functional>
#include <memory>
#include <string>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "engine/core/Life.h"

namespace engine {

// The bytes of a pointer to a method, so that methods of any class can be kept in one list and compared.
using MethodBytes = std::array<std::uintptr_t, 2>;

template <class Method>
MethodBytes BytesOf(Method method) {
  static_assert(sizeof(Method) == sizeof(MethodBytes));
  MethodBytes bytes;
  std::memcpy(&bytes, &method, sizeof bytes);
  return bytes;
}

// One subscription, as reports print and compare it.
struct HandlerInfo {
  const void* Target = nullptr;
  std::string Method;
  std::string Class;
  bool operator==(const HandlerInfo&) const = default;
};

// Finds the names behind a method's bytes; the key for lambdas.
HandlerInfo DescribeHandler(const void* target, const MethodBytes& method, const std::type_info& type);

// A list of handlers, raised like a function. A raise runs the handlers that were there when it began, in the order
// of adding; it skips those whose object is gone by then. An exception ends the raise and reaches the raiser.
template <class... Args>
class Event {
 public:
  Event() = default;
  // Subscriptions belong to one object: a copy starts without any.
  Event(const Event&) {}
  Event& operator=(const Event&) { return *this; }

  // The subscription ends with the object.
  template <class T, class C, class R, class... P>
  void Add(T* target, R (C::*method)(P...)) {
    Insert(Make(static_cast<C*>(target), target, method));
  }
  template <class T, class C, class R, class... P>
  void Remove(T* target, R (C::*method)(P...)) {
    Erase(static_cast<C*>(target), BytesOf(method), {});
  }
  template <class T, class C, class R, class... P>
  void Add(const Ref<T>& target, R (C::*method)(P...)) {
    Add(&*target, method);
  }
  template <class T, class C, class R, class... P>
  void Remove(const Ref<T>& target, R (C::*method)(P...)) {
    if (T* live = target.Get()) {
      Remove(live, method);
    }
  }

  // The event keeps the object alive until the handler is removed.
  template <class T, class C, class R, class... P>
  void Add(const std::shared_ptr<T>& target, R (C::*method)(P...)) {
    Handler handler = Make<T, C>(static_cast<C*>(target.get()), nullptr, method);
    handler.Held = target;
    Insert(std::move(handler));
  }
  template <class T, class C, class R, class... P>
  void Remove(const std::shared_ptr<T>& target, R (C::*method)(P...)) {
    Remove(target.get(), method);
  }

  // A lambda lives as long as its owner, and is taken off by the owner and the key.
  void Add(const EventTarget* owner, std::string key, std::function<void(Args...)> function) {
    Handler handler;
    handler.Object = const_cast<EventTarget*>(owner);
    handler.Slot = owner->Life();
    handler.Life = owner->LifeKey();
    handler.Function = std::make_shared<Lambda>(Lambda{std::move(key), std::move(function)});
    handler.Call = [](const Handler& self, Reference<Args>... args) { self.Function->Run(args...); };
    Insert(std::move(handler));
  }
  void Remove(const EventTarget* owner, const std::string& key) { Erase(const_cast<EventTarget*>(owner), {}, key); }

  // A function that belongs to no object.
  void Add(void (*function)(Args...)) {
    Handler handler;
    handler.Object = reinterpret_cast<void*>(function);
    handler.Call = [](const Handler& self, Reference<Args>... args) {
      reinterpret_cast<void (*)(Args...)>(self.Object)(args...);
    };
    Insert(std::move(handler));
  }
  void Remove(void (*function)(Args...)) { Erase(reinterpret_cast<void*>(function), {}, {}); }

  void Clear() { Replace(nullptr); }
  // Replaces all handlers by one.
  template <class T, class M>
  void Set(T&& target, M method) {
    Clear();
    Add(std::forward<T>(target), method);
  }

  bool HasHandlers() const {
    const Snapshot list = TakeSnapshot();
    if (list != nullptr) {
      for (const Handler& handler : *list) {
        if (handler.IsAlive()) {
          return true;
        }
      }
    }
    return false;
  }

  std::vector<HandlerInfo> Handlers() const {
    std::vector<HandlerInfo> result;
    if (const Snapshot list = TakeSnapshot()) {
      for (const Handler& handler : *list) {
        if (handler.IsAlive()) {
          result.push_back(handler.Function != nullptr
                               ? HandlerInfo{handler.Object, handler.Function->Key, {}}
                               : DescribeHandler(handler.Object, handler.Method, *handler.Type));
        }
      }
    }
    return result;
  }

  void operator()(Args... args) const {
    const Snapshot list = TakeSnapshot();
    if (list == nullptr) {
      return;
    }
    for (const Handler& handler : *list) {
      if (!handler.IsAlive()) {
        continue;
      }
      if (handler.Shared) {
        if (const std::shared_ptr<const void> kept = handler.Weak.lock()) {
          handler.Call(handler, args...);
        }
      } else {
        handler.Call(handler, args...);
      }
    }
  }

 private:
  template <class A>
  using Reference = std::add_lvalue_reference_t<A>;

  struct Lambda {
    std::string Key;
    std::function<void(Args...)> Run;
  };

  struct Handler {
    void* Object = nullptr;  // as the class that declares the method
    const LifeSlot* Slot = nullptr;
    std::uint64_t Life = 0;
    MethodBytes Method{};
    void (*Call)(const Handler&, Reference<Args>...) = nullptr;
    bool Shared = false;  // Weak tells whether the target still exists
    const std::type_info* Type = &typeid(void);
    std::shared_ptr<const void> Held;
    std::weak_ptr<const void> Weak;
    std::shared_ptr<Lambda> Function;

    bool IsAlive() const {
      return Slot == nullptr ? !Shared || !Weak.expired() : Slot->State.load(std::memory_order_relaxed) == Life;
    }
  };
  using List = std::vector<Handler>;
  using Snapshot = std::shared_ptr<const List>;

  template <class T, class C, class M>
  static Handler Make(C* object, T* target, M method) {
    Handler handler;
    handler.Object = object;
    handler.Method = BytesOf(method);
    handler.Type = &typeid(C);
    handler.Call = [](const Handler& self, Reference<Args>... args) {
      M method;
      std::memcpy(&method, &self.Method, sizeof method);
      (static_cast<C*>(self.Object)->*method)(args...);
    };
    if (target != nullptr) {
      if constexpr (std::is_convertible_v<T*, const EventTarget*>) {
        const EventTarget* life = target;
        handler.Slot = life->Life();
        handler.Life = life->LifeKey();
      }
      if constexpr (requires { target->weak_from_this(); }) {
        handler.Weak = target->weak_from_this();
        handler.Shared = !handler.Weak.expired();
      }
      static_assert(
          std::is_convertible_v<T*, const EventTarget*> || requires { target->weak_from_this(); },
          "A plain class that subscribes derives from EventTarget, or is held by a shared_ptr");
    }
    return handler;
  }

  // Never held while code of others runs. Who waits sleeps: spinning can keep the holder from ever letting go.
  class Lock {
   public:
    explicit Lock(std::atomic_flag& flag) : _flag(flag) {
      while (_flag.test_and_set(std::memory_order_acquire)) {
        _flag.wait(true, std::memory_order_relaxed);
      }
    }
    ~Lock() {
      _flag.clear(std::memory_order_release);
      _flag.notify_one();
    }

   private:
    std::atomic_flag& _flag;
  };

  Snapshot TakeSnapshot() const {
    const Lock lock(_lock);
    return _handlers;
  }
  void Replace(std::shared_ptr<List> list) {
    const Lock lock(_lock);
    _handlers.swap(list);
  }
  // The list to change: a raise that runs keeps its own.
  List& Writable() {
    if (_handlers == nullptr) {
      _handlers = std::make_shared<List>();
    } else if (_handlers.use_count() > 1) {
      _handlers = std::make_shared<List>(*_handlers);
    } else {
      const Snapshot share = _handlers;  // unlike reading the count, comes after all that ended raises have read
    }
    return *_handlers;
  }

  void Insert(Handler handler) {
    List dead;  // freed after the lock
    const Lock lock(_lock);
    List& list = Writable();
    if (list.size() >= _sweepAt) {
      List alive;
      for (Handler& old : list) {
        (old.IsAlive() ? alive : dead).push_back(std::move(old));
      }
      list.swap(alive);
      _sweepAt = 2 * list.size() + 8;
    }
    list.push_back(std::move(handler));
  }
  void Erase(void* object, const MethodBytes& method, const std::string& key) {
    Handler removed;  // freed after the lock
    const Lock lock(_lock);
    if (_handlers == nullptr) {
      return;
    }
    for (std::size_t i = _handlers->size(); i-- > 0;) {
      const Handler& handler = (*_handlers)[i];
      if (handler.Object == object && handler.Method == method &&
          (handler.Function == nullptr ? key.empty() : handler.Function->Key == key)) {
        List& list = Writable();
        removed = std::move(list[i]);
        list.erase(list.begin() + static_cast<std::ptrdiff_t>(i));
        return;
      }
    }
  }

  std::shared_ptr<List> _handlers;
  std::size_t _sweepAt = 8;
  mutable std::atomic_flag _lock = ATOMIC_FLAG_INIT;
};

}  // namespace engine

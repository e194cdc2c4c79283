#pragma once

#include <atomic>
#include <cstddef>
#include <cstdint>
#include <functional>

#include "engine/core/Error.h"

namespace engine {

// One entry of a table that is never freed: it tells whether an object still lives, also long after it is gone.
// The serial number grows for the whole run, so an entry used again never revives an old reference.
struct LifeSlot {
  // serial << 1 | alive; 0 when gone for good.
  std::atomic<std::uint64_t> State{0};
  LifeSlot* NextFree = nullptr;
};

// Gives a plain class what components have by themselves: its subscriptions end with it, and a Ref can watch it.
class EventTarget {
 public:
  EventTarget();
  EventTarget(const EventTarget&);
  EventTarget& operator=(const EventTarget&) { return *this; }
  virtual ~EventTarget();

  const LifeSlot* Life() const { return _slot; }
  // The value of the slot's state while this lives.
  std::uint64_t LifeKey() const { return _key; }
  bool IsAlive() const { return _slot->State.load(std::memory_order_relaxed) == _key; }

 protected:
  // References test as none from here on, yet still reach the object.
  void MarkDying();
  // References throw from here on.
  void MarkGone();

 private:
  LifeSlot* _slot;
  std::uint64_t _key;
};

// A reference to an object, component or asset that somebody else owns. Tests as none once the target is destroyed;
// using it throws NullReference once the target is gone for good.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* target) : _target(target) {
    if (target != nullptr) {
      Watch(Target(target));
    }
  }
  Ref(T& target) : Ref(&target) {}
  template <class U>
    requires(!std::is_same_v<U, T> && std::is_convertible_v<U*, T*>)
  Ref(const Ref<U>& other) : _target(other._target), _slot(other._slot), _key(other._key) {}

  explicit operator bool() const { return _slot != nullptr && _slot->State.load(std::memory_order_relaxed) == _key; }

  T* operator->() const { return &**this; }
  T& operator*() const {
    if (_slot == nullptr || (_slot->State.load(std::memory_order_relaxed) | 1) != _key) {
      ThrowEmpty();
    }
    return *_target;
  }
  // The target, or null when there is none. Only for the stack.
  T* Get() const { return *this ? _target : nullptr; }

  // The same target as another class; none when it isn't one.
  template <class U>
  Ref<U> As() const {
    return Ref<U>(dynamic_cast<U*>(Get()));
  }
  // The same target as another class; throws BadCast when it isn't one, gives none for none.
  template <class U>
  Ref<U> Cast() const {
    T* target = Get();
    U* cast = dynamic_cast<U*>(target);
    if (target != nullptr && cast == nullptr) {
      throw BadCast("The object is of another class");
    }
    return Ref<U>(cast);
  }

  // By identity, also after the target is gone. Against nullptr: whether it reads as none.
  template <class U>
  bool operator==(const Ref<U>& other) const {
    return _key == other._key;
  }
  bool operator==(std::nullptr_t) const { return !*this; }
  bool operator==(const T* other) const { return Get() == other; }

  // Which target, for hashing; 0 for none. Lasts after the target is gone.
  std::uint64_t Key() const { return _key; }

 private:
  template <class U>
  friend class Ref;

  static const EventTarget* Target(T* target) {
    if constexpr (std::is_convertible_v<T*, const EventTarget*>) {
      return target;
    } else {
      return dynamic_cast<const EventTarget*>(target);
    }
  }
  void Watch(const EventTarget* target) {
    if (target == nullptr) {
      throw BadCast("Only engine objects can be referred to");
    }
    _slot = target->Life();
    _key = target->LifeKey();
  }
  [[noreturn]] static void ThrowEmpty() { throw NullReference("The reference is empty or its target is gone"); }

  T* _target = nullptr;
  const LifeSlot* _slot = nullptr;
  std::uint64_t _key = 0;
};

}  // namespace engine

template <class T>
struct std::hash<engine::Ref<T>> {
  std::size_t operator()(const engine::Ref<T>& ref) const noexcept { return std::hash<std::uint64_t>()(ref.Key()); }
};

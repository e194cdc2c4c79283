#pragma once

#include <mutex>

#include "engine/core/Component.h"
#include "engine/core/Log.h"
#include "engine/core/Object.h"

// A manager that exists once, as a component of an object of its own. It is made by the first Instance() and survives
// every scene load; a component of the same class that somebody placed elsewhere is never taken for it. The base is for
// managers that share one.
template <class T, class Base = engine::Component>
class ComponentSingleton : public Base {
 public:
  // One whose object was destroyed counts as absent.
  static T& Instance() {
    if (T* known = _instance.Get()) {
      return *known;
    }
    const std::scoped_lock lock(_lock);
    if (T* known = _instance.Get()) {
      return *known;
    }
    const std::string name = T::StaticClass().Name();
    engine::Log::Info("[ComponentSingleton] Created new singleton! " + name);
    const engine::Ref<engine::Object> object = engine::Object::Create(name);
    object->KeepAcrossScenes();
    // OnCreated runs in here, when nobody knows the instance yet: what relies on it belongs in InitializeSingleton.
    const engine::Ref<T> made = object->Add<T>();
    _instance = made;
    made->InitializeSingleton();
    return *made;
  }

  // Never makes one. False for good once the game quits: what runs then asks before it touches another manager.
  static bool HasInstance() {
    if (_isAppQuiting) {
      return false;
    }
    const std::scoped_lock lock(_lock);
    return static_cast<bool>(_instance);
  }

  virtual void InitializeSingleton() {
    engine::Log::Info("[ComponentSingleton.InitializeSingleton] " + this->Class().Name());
  }

 protected:
  void OnQuit() override {
    _isAppQuiting = true;
    _instance = nullptr;
  }
  void OnDestroyed() override { _instance = nullptr; }

 private:
  inline static bool _isAppQuiting = false;
  inline static std::recursive_mutex _lock;
  inline static engine::Ref<T> _instance;
};

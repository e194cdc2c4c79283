#pragma once

#include <memory>
#include <mutex>

// A plain object that exists once and is made by the first Instance().
template <class T>
class Singleton {
 public:
  virtual ~Singleton() = default;

  static T& Instance() {
    const std::scoped_lock lock(_lock);
    if (_instance == nullptr) {
      _instance = std::make_unique<T>();
    }
    return *_instance;
  }
  static bool HasInstance() {
    const std::scoped_lock lock(_lock);
    return _instance != nullptr;
  }

  // For subclasses; who needs it calls it.
  virtual void Init() {}

 private:
  inline static std::recursive_mutex _lock;
  inline static std::unique_ptr<T> _instance;
};

#pragma once

// A component that hears when its object leaves and enters the pool.
class IPoolObject {
 public:
  virtual ~IPoolObject() = default;
  virtual void OnPop() = 0;
  virtual void OnSendToPool() = 0;
  // The owner of several pooled objects calls it before its own object is returned.
  virtual void AddToPool() = 0;
};

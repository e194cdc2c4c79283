#pragma once

#include "foundation/Singleton.h"

namespace AndroidNativePlugins::RateUs {

// Opens the game's page in one kind of store.
class IRateUsNativeProxy {
 public:
  virtual ~IRateUsNativeProxy() = default;
  virtual void OpenRatePage() = 0;
};

struct AndroidRateUsProxy : IRateUsNativeProxy {
  void OpenRatePage() override;
};
// The game itself doesn't use it: AndroidRateUsProxy does the job.
struct HuaweiRateUsProxy : IRateUsNativeProxy {
  void OpenRatePage() override;
};
// The game itself doesn't use it: AndroidRateUsProxy does the job.
struct IOSRateUsProxy : IRateUsNativeProxy {
  void OpenRatePage() override;
};
// The game itself doesn't use it.
struct MockRateUsProxy : IRateUsNativeProxy {
  void OpenRatePage() override {}
};

}  // namespace AndroidNativePlugins::RateUs

class RateUsManager : public Singleton<RateUsManager> {
 public:
  void OpenRatePage() { _ctrl.OpenRatePage(); }

 private:
  AndroidNativePlugins::RateUs::AndroidRateUsProxy _ctrl;
};

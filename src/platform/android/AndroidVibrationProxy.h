#pragma once

#include "platform/android/AndroidNativeClassProxy.h"

namespace AndroidNativePlugins::Vibration {

// A device's vibrator.
class IVibrationProxy {
 public:
  virtual ~IVibrationProxy() = default;
  virtual void Vibrate(std::int64_t durationMilliseconds) = 0;
  // The amplitude goes up to 255.
  virtual void Vibrate(std::int64_t durationMilliseconds, int amplitude) = 0;
};

class AndroidVibrationProxy : public BaseAndroidNativeClassProxy, public IVibrationProxy {
 public:
  AndroidVibrationProxy() : BaseAndroidNativeClassProxy("getVibrationController") {}

  void Vibrate(std::int64_t durationMilliseconds) override { Call("vibrate", {durationMilliseconds}); }
  void Vibrate(std::int64_t durationMilliseconds, int amplitude) override {
    Call("vibrate", {durationMilliseconds, amplitude});
  }
};

// Knows one vibration only. The game itself doesn't use it: AndroidVibrationProxy does the job.
class IOSVibrationProxy : public IVibrationProxy {
 public:
  void Vibrate(std::int64_t durationMilliseconds) override;
  void Vibrate(std::int64_t durationMilliseconds, int) override { Vibrate(durationMilliseconds); }
};

// The game itself doesn't use it.
class MockVibrationProxy : public IVibrationProxy {
 public:
  void Vibrate(std::int64_t) override {}
  void Vibrate(std::int64_t, int) override {}
};

}  // namespace AndroidNativePlugins::Vibration

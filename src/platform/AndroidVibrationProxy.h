/*
 * Passes vibration requests on to the Android plugin through Call, with a duration in milliseconds
 * alone or together with an amplitude; nothing is kept between two requests.
 */
#pragma once

#include "platform/AndroidNativeClassProxy.h"

namespace AndroidNativePlugins {

// The device's vibrator.
class AndroidVibrationProxy : public BaseAndroidNativeClassProxy {
 public:
  AndroidVibrationProxy() : BaseAndroidNativeClassProxy("getVibrationController") {}

  void Vibrate(std::int64_t durationMilliseconds) { Call("vibrate", {durationMilliseconds}); }
  // The amplitude goes up to 255.
  void Vibrate(std::int64_t durationMilliseconds, int amplitude) { Call("vibrate", {durationMilliseconds, amplitude}); }
};

}  // namespace AndroidNativePlugins

/*
 * Falls back on the bridge's plain vibration, which takes no duration, so the requested length is
 * ignored.
 */
#include "platform/android/AndroidVibrationProxy.h"

#include "engine/core/Log.h"

void AndroidNativePlugins::Vibration::IOSVibrationProxy::Vibrate(std::int64_t) {
  engine::Log::Error("[IOSVibrationProxy] iOS has no vibration of its own: the plain one of the device is used");
  engine::NativeBridge::Instance().Vibrate();
}

#pragma once

#include "platform/android/AndroidNativeController.h"

// The way to the vibrator of whatever device the game runs on. Whether the player wants it is the caller's question.
class VibrationControllerWrapper {
 public:
  static AndroidNativePlugins::Vibration::IVibrationProxy& Instance() {
    return AndroidNativePlugins::AndroidNativeController::Instance().VibrationProxy();
  }
};

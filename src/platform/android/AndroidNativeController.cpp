/*
 * Finds the running activity through the player class and calls its methods by name. The activity
 * is looked up afresh at each call and not kept. A step that fails is logged here and gives none,
 * so callers test one pointer or bool.
 */
#include "platform/android/AndroidNativeController.h"

#include "engine/text/Format.h"

namespace AndroidNativePlugins {

REGISTER(AndroidNativeController)

using engine::Log;
using engine::NativeBridge;

namespace {

std::shared_ptr<engine::NativeObject> CurrentActivity() {
  const auto player = NativeBridge::Instance().Class(NativeBridge::PLAYER_CLASS);
  const auto activity = player == nullptr ? nullptr : engine::ObjectOf(player->Field("currentActivity"));
  if (activity == nullptr) {
    Log::Error("[AndroidNativeController._CurrentActivity.get] Error! currentActivity could not be created!");
  }
  return activity;
}

}  // namespace

std::shared_ptr<engine::NativeObject> AndroidNativeController::GetAndroidJavaObjectOfActivity(
    const std::string& methodName) {
  const auto activity = CurrentActivity();
  if (activity == nullptr) {
    Log::Error(Format("[AndroidNativeController.GetAndroidJavaObjectOfActivity({0})] Error! CurrentActivity is null!",
                      methodName));
  }
  // A missing activity falls through to the second check on purpose of one exit, so the log then
  // holds three errors: one from CurrentActivity and two from here.
  const auto object = activity == nullptr ? nullptr : engine::ObjectOf(activity->Call(methodName));
  if (object == nullptr) {
    Log::Error(
        Format("[AndroidNativeController.GetAndroidJavaObjectOfActivity({0})] Error! Cant find androidJavaObject. It "
               "is null!",
               methodName));
  }
  return object;
}

bool AndroidNativeController::CloseApp() {
  const auto activity = CurrentActivity();
  // The null test comes first, because the lambda uses the activity without a check of its own.
  return activity != nullptr && engine::Guarded([&activity] { activity->Call("closeApp"); });
}

}  // namespace AndroidNativePlugins

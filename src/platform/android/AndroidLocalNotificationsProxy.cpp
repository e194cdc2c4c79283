/*
 * Translates requests for notifications into calls of the Android plugin by method name. Strings
 * are first wrapped with Text, while numbers go as they are. The order and the types of the
 * arguments have to match the plugin's methods, which the C++ compiler can't check.
 */
#include "platform/android/AndroidLocalNotificationsProxy.h"

#include "engine/text/DateTime.h"

namespace AndroidNativePlugins {
namespace {

// What the plugin counts the delay from.
std::int64_t NowMillis() {
  // Milliseconds, whereas the delays are in seconds: with a delay of 60, a notification asked for
  // at 1,000,000 is due at 1,060,000.
  return engine::DateTime::UtcNow().ToUnixMilliseconds();
}

}  // namespace

void AndroidLocalNotificationsProxy::CreateChannel(const std::string& channelID, const std::string& channelName,
                                                   const std::string& channelDesc) {
  // Since Android 8 a notification needs an existing channel, so this has to come before
  // scheduling with the same channelID.
  Call("createChannel", {Text(channelID), Text(channelName), Text(channelDesc)});
}

void AndroidLocalNotificationsProxy::ScheduleSimpleNotification(int id, const std::string& title,
                                                                const std::string& desc, const std::string& channelID,
                                                                std::int64_t delayInSec, std::int64_t repeatAfterSec) {
  Call("scheduleSimpleNotification",
       {id, Text(title), Text(desc), Text(channelID), delayInSec, repeatAfterSec, NowMillis()});
}

void AndroidLocalNotificationsProxy::ScheduleNotificationWithLargeImage(
    int id, const std::string& title, const std::string& desc, const std::string& channelID, std::int64_t delayInSec,
    std::int64_t repeatAfterSec, const std::string& largePictureDrawableResName) {
  // The picture is given as the name of a drawable resource and comes last, after the current
  // time.
  Call("scheduleNotificationWithLargeImage", {id, Text(title), Text(desc), Text(channelID), delayInSec, repeatAfterSec,
                                              NowMillis(), Text(largePictureDrawableResName)});
}

bool AndroidLocalNotificationsProxy::CancelLocalNotification(int id) {
  Call("cancelNotification", {id});
  return true;
}

int AndroidLocalNotificationsProxy::CancelAllNotifications() {
  const engine::NativeValue answer = Call("cancelAll");
  // Null when the answer holds no 32-bit integer, for example because there is no plugin; that
  // counts as 0 cancelled.
  const auto* count = std::get_if<std::int32_t>(&answer);
  return count == nullptr ? 0 : *count;
}

}  // namespace AndroidNativePlugins

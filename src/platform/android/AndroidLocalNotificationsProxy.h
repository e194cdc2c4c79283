/*
 * Offers typed C++ functions for a plugin object that the base class fetches and calls by name. A
 * channel is created first, then notifications are scheduled on it, and their ids serve to cancel
 * them.
 */
#pragma once

#include "platform/android/AndroidNativeClassProxy.h"

namespace AndroidNativePlugins {

// The device's notifications. A repeat of 0 seconds is none.
class AndroidLocalNotificationsProxy : public BaseAndroidNativeClassProxy {
 public:
  // Names the getter on the activity; the plugin object itself is fetched at the first call, not
  // here.
  AndroidLocalNotificationsProxy() : BaseAndroidNativeClassProxy("getLocalNotificationsManager") {}

  void CreateChannel(const std::string& channelID, const std::string& channelName, const std::string& channelDesc);
  void ScheduleSimpleNotification(int id, const std::string& title, const std::string& desc,
                                  const std::string& channelID, std::int64_t delayInSec, std::int64_t repeatAfterSec);
  void ScheduleNotificationWithLargeImage(int id, const std::string& title, const std::string& desc,
                                          const std::string& channelID, std::int64_t delayInSec,
                                          std::int64_t repeatAfterSec, const std::string& largePictureDrawableResName);
  // Always true.
  bool CancelLocalNotification(int id);
  // How many there were.
  int CancelAllNotifications();
};

}  // namespace AndroidNativePlugins

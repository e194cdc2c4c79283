/*
 * Passes notification records field by field to the native Android proxy or, in the mock, writes
 * them to the log. The device is given DelayInSec, not FireDate, so whoever fills a record must
 * keep the two in step. Nothing is kept here between calls.
 */
#include "platform/notifications/LocalNotificationsWrappers.h"

#include "engine/core/Log.h"
#include "platform/android/AndroidNativeController.h"

namespace LocalNotifications {
namespace {

// Looked up anew for each call, so no wrapper holds a reference that might outlive the controller.
AndroidNativePlugins::AndroidLocalNotificationsProxy& Proxy() {
  return AndroidNativePlugins::AndroidNativeController::Instance().LocalNotificationsProxy();
}

void LogMock(const std::string& operation, const std::string& nd) {
  engine::Log::Info("MockLocalNotificationsWrapper [" + operation + "] nd=" + nd);
}

}  // namespace

int AndroidLocalNotificationsWrapper::CancelAllNotifications() {
  return Proxy().CancelAllNotifications();
}

// The id is the one the notification was scheduled with, NotificationData::ID.
bool AndroidLocalNotificationsWrapper::CancelNotifications(int id) {
  return Proxy().CancelLocalNotification(id);
}

void AndroidLocalNotificationsWrapper::CreateChannel(const std::string& channelID, const std::string& channelName,
                                                     const std::string& channelDesc) {
  Proxy().CreateChannel(channelID, channelName, channelDesc);
}

void AndroidLocalNotificationsWrapper::ScheduleNotification(const NotificationData& nd) {
  // The closing 0 is the repeat interval: this one comes once.
  Proxy().ScheduleSimpleNotification(nd.ID, nd.Title, nd.Message, nd.ChannelID, nd.DelayInSec, 0);
}

// The interval travels in seconds, so a unit of Day is sent as 86400. An unknown unit gives 0, the
// same as a notification that doesn't repeat.
void AndroidLocalNotificationsWrapper::ScheduleRepeatableNotification(const RepeatableNotificationData& nd) {
  Proxy().ScheduleSimpleNotification(nd.ID, nd.Title, nd.Message, nd.ChannelID, nd.DelayInSec, nd.RepeatAfterSec());
}

void AndroidLocalNotificationsWrapper::ScheduleNotificationWithLargePicture(
    const NotificationWithLargetPictureData& nd) {
  Proxy().ScheduleNotificationWithLargeImage(nd.ID, nd.Title, nd.Message, nd.ChannelID, nd.DelayInSec, 0,
                                             nd.LargeIconDrawableResName);
}

void AndroidLocalNotificationsWrapper::ScheduleRepeatableNotificationWithLargePicture(
    const RepeatableNotificationWithLargetPictureData& nd) {
  Proxy().ScheduleNotificationWithLargeImage(nd.ID, nd.Title, nd.Message, nd.ChannelID, nd.DelayInSec,
                                             nd.RepeatAfterSec(), nd.LargeIconDrawableResName);
}

void MockLocalNotificationsWrapper::ScheduleNotification(const NotificationData& nd) {
  LogMock("ScheduleNotification", nd.ToText());
}

// This record has no ToText of its own, so the line shows type and date but not the repeat unit.
void MockLocalNotificationsWrapper::ScheduleRepeatableNotification(const RepeatableNotificationData& nd) {
  LogMock("ScheduleRepeatableNotification", nd.ToText());
}

// ToText isn't virtual; the parameter's type picks the version that logs the picture's name,
// without type or date.
void MockLocalNotificationsWrapper::ScheduleNotificationWithLargePicture(const NotificationWithLargetPictureData& nd) {
  LogMock("ScheduleNotificationWithLargePicture", nd.ToText());
}

void MockLocalNotificationsWrapper::ScheduleRepeatableNotificationWithLargePicture(
    const RepeatableNotificationWithLargetPictureData& nd) {
  LogMock("ScheduleRepeatableNotificationWithLargePicture", nd.ToText());
}

}  // namespace LocalNotifications

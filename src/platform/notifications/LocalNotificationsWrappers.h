/*
 * Defines what can be asked of a device's local notifications: cancelling, making a channel, and
 * scheduling once or repeatedly, with or without a picture. Each base method has a default body,
 * so a kind of device overrides just what it supports. LocalNotificationWrapper holds the Android
 * kind by value and calls it directly.
 */
#pragma once

#include "platform/notifications/NotificationData.h"

namespace LocalNotifications {

// Hands notifications to one kind of device. What a kind doesn't override, it can't do.
class BaseLocalNotificationsWrapper {
 public:
  virtual ~BaseLocalNotificationsWrapper() = default;

  // None of the kinds below overrides it, so for them it does nothing.
  virtual void Init() {}
  // How many there were.
  virtual int CancelAllNotifications() { return 0; }
  virtual bool CancelNotifications(int /*id*/) { return false; }
  virtual void CreateChannel(const std::string& /*channelID*/, const std::string& /*channelName*/,
                             const std::string& /*channelDesc*/) {}
  virtual void ScheduleNotification(const NotificationData&) {}
  virtual void ScheduleRepeatableNotification(const RepeatableNotificationData&) {}
  // Falls back to the plain notification: the text still goes out, the picture is dropped. The
  // inner call is virtual and reaches the derived class's own version.
  virtual void ScheduleNotificationWithLargePicture(const NotificationWithLargetPictureData& nd) {
    ScheduleNotification(nd);
  }
  // The same fallback. The repeat unit survives, as it belongs to the record's base.
  virtual void ScheduleRepeatableNotificationWithLargePicture(const RepeatableNotificationWithLargetPictureData& nd) {
    ScheduleRepeatableNotification(nd);
  }
};

// Overrides both picture methods as well, so the fallbacks to plain text aren't taken here.
class AndroidLocalNotificationsWrapper : public BaseLocalNotificationsWrapper {
 public:
  int CancelAllNotifications() override;
  bool CancelNotifications(int id) override;
  void CreateChannel(const std::string& channelID, const std::string& channelName,
                     const std::string& channelDesc) override;
  void ScheduleNotification(const NotificationData& nd) override;
  void ScheduleRepeatableNotification(const RepeatableNotificationData& nd) override;
  void ScheduleNotificationWithLargePicture(const NotificationWithLargetPictureData& nd) override;
  void ScheduleRepeatableNotificationWithLargePicture(const RepeatableNotificationWithLargetPictureData& nd) override;
};

// The game itself doesn't use it: AndroidLocalNotificationsWrapper does the job.
class IOSLocalNotificationsWrapper : public BaseLocalNotificationsWrapper {};

// Only logs. The game itself doesn't use it.
class MockLocalNotificationsWrapper : public BaseLocalNotificationsWrapper {
 public:
  // Cancelling and channels stay with the base: they answer 0 or false and leave no log line.
  void ScheduleNotification(const NotificationData& nd) override;
  void ScheduleRepeatableNotification(const RepeatableNotificationData& nd) override;
  void ScheduleNotificationWithLargePicture(const NotificationWithLargetPictureData& nd) override;
  void ScheduleRepeatableNotificationWithLargePicture(const RepeatableNotificationWithLargetPictureData& nd) override;
};

}  // namespace LocalNotifications

#pragma once

#include <optional>

#include "foundation/ComponentSingleton.h"
#include "platform/notifications/LocalNotificationsWrappers.h"

// Decides what the device tells a player who is away: nothing is pending while he plays. Also knows when he came first.
class LocalNotificationWrapper : public ComponentSingleton<LocalNotificationWrapper> {
 public:
  using NotificationType = LocalNotifications::NotificationType;
  // Hours of the day. What would come more than an hour before the first, or from the last on, waits for the first.
  struct Hours {
    int Min;
    int Max;
  };

  // Remembers the first entrance, for all later runs too.
  void Init();
  void RescheduleNotifications();
  // One in half a minute, for administrators only.
  void ScheduleTextNotification();
  // Answers when it comes.
  engine::DateTime ScheduleNotification(NotificationType type, engine::DateTime fireTime, Hours hours,
                                        std::optional<LocalNotifications::CalendarUnit> repeat = {},
                                        const std::string& picture = {});

  static std::string GetNotificationChannelID(NotificationType type);
  static engine::DateTime CurrentDateTime() { return engine::DateTime::Now(); }
  // In local time; the earliest date before Init.
  engine::DateTime FirstEntranceDateTime() const { return _firstEntrance; }

 protected:
  void OnCreated() override { _manager.CancelAllNotifications(); }
  void OnPaused(bool paused) override;

 private:
  void Schedule_SupplyIsAvailable();
  void Schedule_Absent();

  LocalNotifications::AndroidLocalNotificationsWrapper _manager;
  engine::DateTime _firstEntrance;

  COMPONENT(LocalNotificationWrapper, engine::Component)
  FIELDS()
};

#pragma once

#include <cstdint>
#include <string>

#include "engine/reflect/Enum.h"
#include "engine/text/DateTime.h"

namespace LocalNotifications {

// The number is also the notification's id on the device, the name is part of its terms.
NAMED_ENUM(NotificationType, Test_Notification = -1, None = 0, SupplyIsAvailable = 1, Absent_1_Day = 2,
           Absent_2_Day = 3, Absent_3_Day = 4, Absent_4_Day = 5, Absent_5_Day = 6, Absent_6_Day = 7, Absent_7_Day = 8)
enum class CalendarUnit { Month = 8, Day = 16, Hour = 32, Minute = 64, Second = 128, Week = 256 };

struct NotificationData {
  int ID = 0;
  std::string Title;
  std::string Message;
  std::string ChannelID;
  engine::DateTime FireDate;  // local
  std::int64_t DelayInSec = 0;

  NotificationType Type() const { return static_cast<NotificationType>(ID); }
  bool IsFired() const { return FireDate < engine::DateTime::Now(); }
  std::string ToText() const;
};

struct RepeatableNotificationData : NotificationData {
  CalendarUnit RepeatUnit{};

  // 0 for an unknown one.
  static std::int64_t CalendarUnitToSeconds(CalendarUnit unit);
  std::int64_t RepeatAfterSec() const { return CalendarUnitToSeconds(RepeatUnit); }
};

// The picture is a resource of the device's package.
struct NotificationWithLargetPictureData : NotificationData {
  std::string LargeIconDrawableResName;
  std::string ToText() const;
};

struct RepeatableNotificationWithLargetPictureData : RepeatableNotificationData {
  std::string LargeIconDrawableResName;
  std::string ToText() const;
};

}  // namespace LocalNotifications

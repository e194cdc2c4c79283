/*
 * Turns repeat units into seconds for the device and notification records into text for the log.
 */
#include "platform/notifications/NotificationData.h"

#include "engine/text/Format.h"

namespace LocalNotifications {

// A month counts as 30 days, 2592000 seconds, so a monthly repeat drifts from its calendar date. A
// RepeatUnit left at its default is in no row and gives 0.
std::int64_t RepeatableNotificationData::CalendarUnitToSeconds(CalendarUnit unit) {
  constexpr std::int64_t DAY = 86400;
  static const std::map<CalendarUnit, std::int64_t> SECONDS = {
      {CalendarUnit::Second, 1}, {CalendarUnit::Minute, 60},    {CalendarUnit::Hour, 3600},
      {CalendarUnit::Day, DAY},  {CalendarUnit::Week, 7 * DAY}, {CalendarUnit::Month, 30 * DAY}};
  return SECONDS.contains(unit) ? SECONDS.at(unit) : 0;
}

std::string NotificationData::ToText() const {
  return Format("[NotificationData] Type={0}, FireDate={1}", Type(), FireDate);
}

// Hides the base's ToText rather than overriding it: through a NotificationData reference the
// base's text comes out.
std::string NotificationWithLargetPictureData::ToText() const {
  return "[NotificationWithLargetPictureData] LargeIconDrawableResName=" + LargeIconDrawableResName;
}

std::string RepeatableNotificationWithLargetPictureData::ToText() const {
  return "[RepeatableNotificationWithLargetPictureData] LargeIconDrawableResName=" + LargeIconDrawableResName;
}

}  // namespace LocalNotifications

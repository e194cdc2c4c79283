/*
 * Schedules the game's local notifications when the game is paused and cancels them when it comes
 * back, so they are meant for a player who is away. Each one passes through ScheduleNotification,
 * which moves it into the permitted hours, fills in the translated texts and picks the manager's
 * method. Init has to run first, since it prepares the manager and the channel that the
 * notifications name.
 */
#include "platform/notifications/LocalNotificationWrapper.h"

#include "economy/Chests.h"
#include "engine/localisation/Localisation.h"
#include "engine/settings/Settings.h"
#include "engine/text/Format.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"

REGISTER(LocalNotificationWrapper)

using engine::DateTime;
using engine::Log;
using engine::Settings;
using engine::TimeSpan;
using namespace LocalNotifications;

namespace {

constexpr const char* GAME_CHANNEL_ID = "GAME_CHANNEL_ID";
constexpr const char* FIRST_ENTRANCE_PREFS_KEY = "LocalNotificationWrapper_FirstEntrance";
constexpr LocalNotificationWrapper::Hours HOURS_FOR_ABSENT{14, 21};
constexpr LocalNotificationWrapper::Hours HOURS_FOR_SUPPLY{9, 22};
constexpr LocalNotificationWrapper::Hours HOURS_FOR_TEST{6, 23};

DateTime Restrict(DateTime fireTime, LocalNotificationWrapper::Hours hours, DateTime now) {
  // The hour plus one must lie within the limits, so that the whole hour ends by Max. With Max 22,
  // 21:59 gives 22 and stays, while 22:10 gives 23 and moves. At 23 o'clock the sum is 24, not 0,
  // so it is still too late.
  if (const int next = fireTime.Hour() + 1; next >= hours.Min && next <= hours.Max) {
    return fireTime;
  }
  // An evening's notice comes the morning after, never before its time.
  const DateTime moved = fireTime.Date() + TimeSpan::FromHours(hours.Min);
  // With Min 9, a time of 03:00 moves to 09:00 the same day. For 22:10, 09:00 that day is already
  // past, so a day is added. The comparison includes now, because a repeated notification may
  // start from a past time.
  return moved < std::max(now, fireTime) ? moved + TimeSpan::FromDays(1) : moved;
}

std::string Text(NotificationType type, const char* kind) {
  return engine::Localisation::Translate(Format("LocalNotifications/{0}_{1}", type, kind), true);
}

}  // namespace

void LocalNotificationWrapper::Init() {
  _manager.Init();
  _manager.CreateChannel(GAME_CHANNEL_ID, "Game", "Game Notifications");
  // Written at the first start only, so later starts keep the original time.
  if (!Settings::Has(FIRST_ENTRANCE_PREFS_KEY)) {
    Settings::SetText(FIRST_ENTRANCE_PREFS_KEY, CurrentDateTime().ToText());
  }
  // What can't be read counts as now, and stays as it is.
  _firstEntrance = DateTime::Parse(Settings::GetText(FIRST_ENTRANCE_PREFS_KEY)).value_or(CurrentDateTime());
}

std::string LocalNotificationWrapper::GetNotificationChannelID(NotificationType) {
  return GAME_CHANNEL_ID;
}

void LocalNotificationWrapper::OnPaused(bool paused) {
  if (paused) {
    RescheduleNotifications();
  } else {
    _manager.CancelAllNotifications();
  }
}

void LocalNotificationWrapper::RescheduleNotifications() {
  // Cancelling first removes notices whose reason is gone: the supply one, for example, isn't
  // scheduled again when no chest is being unlocked.
  _manager.CancelAllNotifications();
  Schedule_SupplyIsAvailable();
  Schedule_Absent();
}

void LocalNotificationWrapper::Schedule_SupplyIsAvailable() {
  // Only this notice is given up; RescheduleNotifications still goes on to the absence ones.
  if (!Inventory::IsCreated()) {
    Log::Error(
        "[LocalNotificationWrapper.Schedule_SupplyIsAvailable()] Inventory is not created or has been destroyed!");
    return;
  }
  const auto& chests = Inventory::Instance().Chests();
  const auto supply = std::ranges::find(chests, Chests::ChestType::SUPPLY, &InventoryChest::Type);
  // No supply chest counts as zero seconds, and zero means that there is nothing to wait for.
  if (const float seconds = supply == chests.end() ? 0 : (*supply)->UnlockingTotalSecLeft(); seconds > 0) {
    ScheduleNotification(NotificationType::SupplyIsAvailable, CurrentDateTime() + TimeSpan::FromSeconds(seconds),
                         HOURS_FOR_SUPPLY);
  }
}

// From tomorrow on, each day an hour later.
void LocalNotificationWrapper::Schedule_Absent() {
  // 24 + 14 is 38 hours after today's midnight, which is 14:00 tomorrow.
  DateTime fireTime = CurrentDateTime().Date() + TimeSpan::FromHours(24 + HOURS_FOR_ABSENT.Min);
  // Steps through the numbers between the two types, so the absence types must stay consecutive.
  for (int id = static_cast<int>(NotificationType::Absent_1_Day);
       id <= static_cast<int>(NotificationType::Absent_7_Day); ++id) {
    // Each repeats weekly. The next time builds on the returned one, which may have been moved:
    // 14:00 plus 25 hours is 15:00 a day later. A seventh notice falls at 20:00, the last hour
    // that a Max of 21 lets through.
    fireTime = ScheduleNotification(static_cast<NotificationType>(id), fireTime, HOURS_FOR_ABSENT, CalendarUnit::Week) +
               TimeSpan::FromHours(25);
  }
}

void LocalNotificationWrapper::ScheduleTextNotification() {
  // For others this does nothing, and says nothing.
  if (LocalUser::Permission().Admin) {
    ScheduleNotification(NotificationType::Test_Notification, CurrentDateTime() + TimeSpan::FromSeconds(30),
                         HOURS_FOR_TEST);
  }
}

DateTime LocalNotificationWrapper::ScheduleNotification(NotificationType type, DateTime fireTime, Hours hours,
                                                        std::optional<CalendarUnit> repeat,
                                                        const std::string& picture) {
  // Read once, so that the check, the move and the delay all use the same moment.
  const DateTime now = CurrentDateTime();
  if (fireTime < now && !repeat) {
    Log::Error(Format("[ScheduleNotification(...)] Fire time is not suitable, notification will be ignored! type={0}, "
                      "fireTime={1}",
                      type, fireTime),
               nullptr, "LocalNotificationWrapper");
    // A notice that is too late also removes the one scheduled earlier under the same id. The
    // caller gets the present time back.
    _manager.CancelNotifications(static_cast<int>(type));
    return now;
  }
  fireTime = Restrict(fireTime, hours, now);
  // The type's number is the id, and cancelling goes by the same number. The delay is rounded up,
  // so 29.2 seconds become 30 and the notice doesn't come early.
  const NotificationData nd{.ID = static_cast<int>(type),
                            .Title = Text(type, "title"),
                            .Message = Text(type, "msg"),
                            .ChannelID = GetNotificationChannelID(type),
                            .FireDate = fireTime,
                            .DelayInSec = static_cast<std::int64_t>(std::ceil((fireTime - now).TotalSeconds()))};
  // The case with both comes first; otherwise the plain repeat would take it and drop the picture.
  if (repeat && !picture.empty()) {
    _manager.ScheduleRepeatableNotificationWithLargePicture({{nd, *repeat}, picture});
  } else if (repeat) {
    _manager.ScheduleRepeatableNotification({nd, *repeat});
  } else if (!picture.empty()) {
    _manager.ScheduleNotificationWithLargePicture({nd, picture});
  } else {
    _manager.ScheduleNotification(nd);
  }
  // The time after the move, not the requested one: Schedule_Absent counts on from it.
  return fireTime;
}

#include "platform/LocalNotificationWrapper.h"

#include "engine/settings/Settings.h"

REGISTER(LocalNotificationWrapper)

using engine::DateTime;
using engine::Settings;

namespace {
constexpr const char* FIRST_ENTRANCE_PREFS_KEY = "LocalNotificationWrapper_FirstEntrance";
}

void LocalNotificationWrapper::Init() {
  if (!Settings::Has(FIRST_ENTRANCE_PREFS_KEY)) {
    Settings::SetText(FIRST_ENTRANCE_PREFS_KEY, CurrentDateTime().ToText());
  }
  // What can't be read counts as now, and stays as it is.
  _firstEntrance = DateTime::Parse(Settings::GetText(FIRST_ENTRANCE_PREFS_KEY)).value_or(CurrentDateTime());
}

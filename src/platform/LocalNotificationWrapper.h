#pragma once

#include "engine/text/DateTime.h"
#include "foundation/ComponentSingleton.h"

// Knows when the player came first on this device.
class LocalNotificationWrapper : public ComponentSingleton<LocalNotificationWrapper> {
 public:
  // Remembers the first entrance, for all later runs too.
  void Init();

  static engine::DateTime CurrentDateTime() { return engine::DateTime::Now(); }
  // In local time; the earliest date before Init.
  engine::DateTime FirstEntranceDateTime() const { return _firstEntrance; }

 private:
  engine::DateTime _firstEntrance;

  COMPONENT(LocalNotificationWrapper, engine::Component)
  FIELDS()
};

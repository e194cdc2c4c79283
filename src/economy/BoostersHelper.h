#pragma once

#include "data/catalogue/ItemTypes.h"

// Grenades and boosters are sold in packs of four sizes, which the price keeps under its durations.
class BoostersHelper {
 public:
  static int GetBoosterOfferCount(DurationType pack) {
    switch (pack) {
      case DurationType::DAY:
        return 10;
      case DurationType::WEEK:
        return 30;
      case DurationType::MONTH:
        return 50;
      case DurationType::PERMANENT:
        return 100;
      default:
        return 0;
    }
  }
};

#pragma once

#include <string>

#include "engine/core/Event.h"

// The language of the interface, as the player sets it.
class CustomLanguageManager {
 public:
  // All labels show the new language already.
  inline static engine::Event<> OnCurrentLanguageCodeHasBeenChangedEvent;

  // By name: "English".
  static std::string CurrentLanguage();
  static void SetCurrentLanguage(const std::string& language);
};

/*
 * Passes the language on to the localisation and raises the event only on a real change, after the
 * new language is set.
 */
#include "ui/menu/CustomLanguageManager.h"

#include "engine/localisation/Localisation.h"

std::string CustomLanguageManager::CurrentLanguage() {
  return engine::Localisation::Language();
}

void CustomLanguageManager::SetCurrentLanguage(const std::string& language) {
  if (language != CurrentLanguage()) {
    engine::Localisation::SetLanguage(language);
    OnCurrentLanguageCodeHasBeenChangedEvent();
  }
}

/*
 * Finds the display text of an action by the name of its enumerator.
 */
#include "battle/hud/input/TRInput.h"

#include "ui/menu/LanguageManager.h"

std::string TRInput::ToDisplayString(TRKeyCodeDefault key) {
  return LanguageManager::GetText(NameOf(key));
}

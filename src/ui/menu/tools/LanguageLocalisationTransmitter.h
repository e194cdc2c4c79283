#pragma once

#include <string>

#include "engine/core/Component.h"

// Writes the names and descriptions of one kind of item from the translation files "Languages/default" and
// "Languages/default_eng" into files with one to a line, for a spreadsheet. The game itself doesn't use it.
class LanguageLocalisationTransmitter : public engine::Component {
 protected:
  void OnStarted() override;

 private:
  std::string NeededKey;  // a part of the keys that are wanted
  std::string neededKeysFile = "Assets/Resources/Languages/NeededKeys.txt";
  std::string neededValuesFile = "Assets/Resources/Languages/NeededValues.txt";
  std::string neededEnglishValuesFile = "Assets/Resources/Languages/NeededEnglishValues.txt";

  COMPONENT(LanguageLocalisationTransmitter, engine::Component)
  FIELDS(NeededKey, neededKeysFile, neededValuesFile, neededEnglishValuesFile)
};

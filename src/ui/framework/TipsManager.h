#pragma once

#include <string>

#include "engine/reflect/Enum.h"

// Chooses tips from the terms "Tips/<category>_<number>", numbered from 1 without gaps.
class TipsManager {
 public:
  // Any = one of the others; end is no category.
  NAMED_ENUM_IN_CLASS(Category, Any, LoadingScreen, HomeScreen, WeaponScreen, EquipmentsScreen, BoostersScreen,
                      ComradesScreen, QuestsScreen, ModesScreen, BankScreen_GoldTab, BankScreen_CreditsTab,
                      BankScreen_CasesTab, BankScreen_PacksTab, BankScreen_PremiumsTab, end)

  // A term, by chance.
  static std::string GetTip(Category category);
  static std::string TipByKey(const std::string& key) { return "Tips/" + key; }
};

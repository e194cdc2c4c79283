/*
 * Holds nothing but string constants, which a caller joins into a localisation term by himself.
 * Groups bring their own slash, and most prefixes and suffixes their own underscore, so the pieces
 * are put together without separators. They are plain character pointers, so the first has to
 * become a std::string before another can be added: std::string(WeaponsTerm) + WeaponsPrefix + "x"
 * + Name gives "Weapons/w_x_name".
 */
#pragma once

// What the terms of items are made of: group, prefix, the key of the item, suffix. "Weapons/w_" + name + "_name".
// The game itself doesn't use it.
struct LocalizationHelper {
  // ---- groups
  static constexpr const char* WeaponTerm = "Weapon/";
  // Not the same group as "Weapon/" above. Wears and Wear differ in the same way.
  static constexpr const char* WeaponsTerm = "Weapons/";
  static constexpr const char* AssemblagesTerm = "Assemblages/";
  static constexpr const char* AbilitiesTerm = "Abilities/";
  static constexpr const char* EnhancersTerm = "Enhancers/";
  // The spelling is part of the term, so correcting it here would lead to another key.
  static constexpr const char* AchivementsTerm = "Achivements/";
  static constexpr const char* TauntsTerm = "Taunts/";
  static constexpr const char* WearsTerm = "Wears/";
  static constexpr const char* WeaponPartsTerm = "WeaponParts/";
  static constexpr const char* WearTerm = "Wear/";
  static constexpr const char* ShopMoneyTerm = "ShopMoney/";
  static constexpr const char* ShopGemsTerm = "ShopGems/";
  static constexpr const char* TipsTerm = "Tips/";
  static constexpr const char* GUITerm = "Gui/";
  // The value says Timers, unlike the name of the constant.
  static constexpr const char* TimeTerm = "Timers/";
  static constexpr const char* MapsTerm = "Maps/";
  static constexpr const char* LocalNotifTerm = "LocalNotifications/";
  static constexpr const char* PopupsTerm = "Popups/";
  static constexpr const char* GrenadesTerm = "Grenades/";
  static constexpr const char* BoosterTerm = "Boosters/";
  static constexpr const char* KillStreakTerm = "Killstreaks/";
  static constexpr const char* CardTerm = "Card/";

  // ---- prefixes
  static constexpr const char* AssemblagesPrefix = "assemblage_";
  static constexpr const char* EnhancersPrefix = "enhancer_";
  static constexpr const char* AbilityNamePrefix = "ability_name_";
  static constexpr const char* AbilityDescPrefix = "ability_desc_";
  // Has no underscore of its own, so the key follows it directly.
  static constexpr const char* AchivementsPrefix = "ach";
  static constexpr const char* TauntsPrefix = "taunt_";
  static constexpr const char* WeaponsPrefix = "w_";
  static constexpr const char* GrenadePrefix = "g_";
  static constexpr const char* BoosterPrefix = "b_";
  static constexpr const char* KillStreakPrefix = "ks_";
  static constexpr const char* WearsPrefix = "wear_";
  static constexpr const char* WeaponPartsPrefix = "wpnParts_";
  // Stands with the prefixes and ends in an underscore, not in the slash of a group.
  static constexpr const char* ShopSetTerm = "ShopSets_";

  // ---- suffixes
  static constexpr const char* Name = "_name";
  // Also the beginning of "_descupgrade" and "_desca", so a search for it inside a term finds
  // those as well.
  static constexpr const char* Descr = "_desc";
  static constexpr const char* SubType = "_subType";
  static constexpr const char* Value = "_value";
  static constexpr const char* DescrUpgrade = "_descupgrade";
  static constexpr const char* AdditionDescr = "_desca";
  static constexpr const char* NegativeDescr = "_ndesc";

  // A whole word, without the underscore of the suffixes above.
  static constexpr const char* Discount = "txtDiscount";
};

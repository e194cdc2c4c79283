/*
 * Copies a wear's record into its fields and derives the text terms, icon paths and menu model
 * path from its type and system name.
 */
#include "data/catalogue/Wear.h"

#include "data/json/Catalogue.h"
#include "engine/text/Format.h"

Wear::Wear(const GameLogic::JSON::JSON_Wear& json)
    : JexItem(json, json.w_id, json.ord),
      _type(static_cast<JexWearType>(json.wt)),
      _armor(json.stArm),
      _movementSpeed(json.stMSp),
      _headshotProtection(json.stPHe),
      _health(json.stAHe),
      _grenades(json.stAGr),
      _explosionProtection(json.stPEx),
      _headDamage(json.stDHe),
      _grenadeDamage(json.stDGr),
      _armorPenetration(json.stPen),
      _damageProtection(json.stPDa),
      _machineGunProtection(json.stPD04),
      _subMachineGunProtection(json.stPD17),
      _gatlingGunProtection(json.stPD06),
      _shotgunProtection(json.stPD07),
      _sniperRifleProtection(json.stPD10) {
  // Type and system name are both part of the asset keys, so renaming either one here means
  // renaming the texts and icons too. The large icon has the same path with "_big" at the end.
  const std::string term = Format("Wears/wear_{0}_{1}", _type, SystemName());
  SetTerms(term + "_name", term + "_desc", term + "_subType");
  const std::string icon = Format("Gui/Icons/Items/{0}/{1}", _type, SystemName());
  SetIcons(icon, icon + "_big");
}

// An empty path means that there is no separate model.
std::string Wear::ResourceMenuModelPath() const {
  return _type == JexWearType::Others ? "Wears/" + SystemName() : std::string();
}

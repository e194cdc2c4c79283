/*
 * Builds grenades from the catalogue's records and finds the model to show for each. The
 * constructor derives the type from the system name, not from a number in the record. ModelName
 * hands both to GetKnownSystemName, which keeps the name if its model is among the assets and
 * otherwise takes a basic name of the same type.
 */
#include <algorithm>

#include "data/catalogue/Supplies.h"
#include "data/catalogue/Weapon.h"
#include "data/json/Catalogue.h"
#include "engine/assets/Assets.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"

namespace {

// None and Explosive both end in the default branch, where alone spins matters: M61 with it, M67
// without.
const char* FirstOf(GrenadeType type, bool spins) {
  switch (type) {
    case GrenadeType::Flashbang:
      return "M84";
    case GrenadeType::Smoke:
      return "M18";
    case GrenadeType::Fire:
      return "M14";
    case GrenadeType::Toxic:
      return "M18Toxic";
    default:
      return spins ? "M61" : "M67";
  }
}

}  // namespace

// The low byte of ws is the slot, so 258 (0x102) gives 2, Tactical. The type can be read through
// SystemName() here because the base class is built before the members.
Grenade::Grenade(const GameLogic::JSON::JSON_Grenade& json)
    : ConsumableJexItem(json, json.id, json.ord),
      _type(DetermineGrenadeTypeByItsSystemName(SystemName())),
      _slot(static_cast<GrenadeSlotNumber>(json.ws & 0xff)),
      _ammo(json.ammo),
      _damage(json.stDa),
      _delay(json.lt / 1000),
      _rapidity(json.stRa),
      _distance(json.stDi),
      _deviation(json.stDe) {
  const std::string icon = Format("Gui/Icons/Items/Grenades/{0}", ItemID());
  SetIcons(icon, icon + "_big");
  const std::string term = Format("Grenades/g_{0}", ItemID());
  SetTerms(term + "_name", term + "_desc", "Grenades/g_" + SystemName() + "_subType");
}

::GrenadeType Grenade::DetermineGrenadeTypeByItsSystemName(std::string_view systemName) {
  using enum ::GrenadeType;
  // Names must match whole and in case, so a variant such as M67_NewYear needs an entry of its
  // own.
  static constexpr std::pair<std::string_view, ::GrenadeType> types[] = {{"M67", Explosive},
                                                                         {"M61", Explosive},
                                                                         {"M67_NewYear", Explosive},
                                                                         {"M61_Legendary", Explosive},
                                                                         {"Halloween", Explosive},
                                                                         {"M84", Flashbang},
                                                                         {"M18", Smoke},
                                                                         {"M14", Fire},
                                                                         {"M18Toxic", Toxic}};
  const auto* found = std::ranges::find(types, systemName, &std::pair<std::string_view, ::GrenadeType>::first);
  if (found == std::end(types)) {
    engine::Log::Error(
        Format("[DetermineGrenadeTypeByItsSystemName] Unknown system name '{0}'! GrenadeType.Explosion will be used!",
               systemName));
    return Explosive;
  }
  return found->second;
}

std::string Grenade::ModelName() const {
  return Weapon::GetModelNameBySystemName(GetKnownSystemName(SystemName(), _type));
}

std::string Grenade::GetKnownSystemName(const std::string& systemName, ::GrenadeType type, bool spins) {
  const std::string model = Weapon::GetModelNameBySystemName(systemName);
  // The check is made on the model, but a system name is returned, so the caller has to convert it
  // again, as ModelName does. The name from FirstOf isn't looked up among the assets.
  return engine::Assets::Has("Grenades/FirstLookPrefabs/" + model) ? systemName : FirstOf(type, spins);
}

std::string Grenade::ToText() const {
  return Format("[Grenade] ItemID={0}, Count={1}, Slot={2}({3})", ItemID(), Count(), _slot, static_cast<int>(_slot));
}

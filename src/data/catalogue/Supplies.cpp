/*
 * Builds boosters, killstreaks and enhancers from their JSON records: the constructors copy the
 * numbers and derive the paths of icons and the keys of texts. Boosters and enhancers derive these
 * from the item ID, killstreaks from their type, so killstreaks of one type share pictures and
 * texts. The remaining methods choose models and textures or compose further paths and keys from
 * the same values.
 */
#include "data/catalogue/Supplies.h"

#include "data/catalogue/Weapon.h"
#include "data/json/Catalogue.h"
#include "engine/assets/Assets.h"
#include "engine/localisation/Localisation.h"
#include "engine/text/Format.h"

// The base class is constructed first, so SystemName() can already be used for the model.
Booster::Booster(const GameLogic::JSON::JSON_Booster& json)
    : ConsumableJexItem(json, json.id, json.ord),
      _type(static_cast<Type>(json.bt)),
      _slot(json.bs),
      _cooldown(json.bc),
      _value(json.bv),
      _modelName(GetKnownModelName(SystemName())) {
  const std::string icon = Format("Gui/Icons/Items/Boosters/{0}", ItemID());
  SetIcons(icon, icon + "_big");
  const std::string term = Format("Boosters/b_{0}", ItemID());
  SetTerms(term + "_name", term + "_desc", term + "_subType");
  // Registers an empty text as the fallback for the usage limit, whose key isn't among the terms
  // set above.
  engine::Localisation::SetFallback(term + "_usageLimit", "");
}

std::string Booster::GetKnownModelName(std::string_view systemName) {
  // Drops "_Sup" from the name, so a variant with that mark shares the model of the plain booster.
  const std::string name = Weapon::GetModelNameBySystemName(systemName);
  // Looks for the first-person prefab, and its presence decides the name for the menu model too.
  return engine::Assets::Has("Boosters/FirstLookPrefabs/" + name) ? name : "Medkit";
}

std::string Booster::ToText() const {
  return Format("[Booster] ItemID={0}, Order={1}, base={2}", ItemID(), Order(), JexItem::ToText());
}

// The type is taken from the lowest byte of json.t: 258, which is 0x102, gives 2. It has to be set
// before the body, which builds paths from it.
KillStreak::KillStreak(const GameLogic::JSON::JSON_KillStreak& json)
    : JexItem(json, json.i, json.ord),
      _type(static_cast<KillStreakType>(json.t & 0xff)),
      _cooldown(json.cd),
      _costExecution(json.c),
      _range(json.stDi),
      _damage(json.stDa),
      _mobility(json.stSp),
      _ammo(json.stAm),
      _health(json.stHe),
      _armor(json.stAr),
      _strength(json.stSt),
      _durationSec(json.stDu) {
  const std::string icon = Format("Gui/Icons/Items/KillStreaks/{0}", _type);
  SetIcons(icon, icon + "_big");
  const std::string term = Format("Killstreaks/ks_{0}", _type);
  SetTerms(term + "_name", term + "_desc", term + "_subType");
}

std::string KillStreak::ResourceMenuModelPath() const {
  return Format("Gui/Prefabs/Menu3DModels/KillStreaks/KillstreakTablet_{0}", _type);
}

// A new killstreak that is carried like a weapon has to be added to this list, or it counts as one
// that isn't.
bool KillStreak::IsWeaponKillstreak() const {
  return _type == KillStreakType::RocketLauncher || _type == KillStreakType::Shield ||
         _type == KillStreakType::Juggernaut || _type == KillStreakType::Flamer;
}

std::string KillStreak::ReadyLocalizedMessage() const {
  return Format("Battlescreens/killStreakReady_{0}", _type);
}

std::string KillStreak::GetKillstreakModelnameByType(KillStreakType type) {
  switch (type) {
    case KillStreakType::Radar:
    // Both radar kinds share one model.
    case KillStreakType::AntiRadar:
      return "Tablet";
    case KillStreakType::Turret:
      return "Turret";
    case KillStreakType::RCBombCar:
      return "RadioCar";
    case KillStreakType::HelicopterTurret:
      return "Copter";
    default:
      return "";
  }
}

Enhancer::Enhancer(const GameLogic::JSON::JSON_Enhancer& json)
    : JexRentableItem(json, json.e_id, json.ord), _isClan(json.iC != 0) {
  RentUntil(json.eD);
  SetIcons(Format("GUI/Icons/Enhancer/{0:000}", ItemID()));
  const std::string term = Format("Enhancers/enhancer_{0}", ItemID());
  // Enhancers have no subtype text, so the third term stays empty.
  SetTerms(term + "_name", term + "_desc", {});
}

engine::Ref<engine::Texture> Enhancer::GetEmptyTexture() {
  // Created at the first call and kept until the program ends; later calls hand out the same
  // texture.
  static const engine::Ref<engine::Texture> texture = engine::Texture::Create(1, 1);
  return texture;
}

/*
 * Builds a weapon from its JSON record and answers for its model, its upgrades and its parts. The
 * model name is settled first in the constructor, because the icons are named after it. The slots
 * for parts are created on first use, so a weapon that is only listed doesn't need them. The list
 * of possible parts is filled from outside through AddPossibleWeaponPart, and the sums of what
 * parts can add are taken from it.
 */
#include "data/catalogue/Weapon.h"

#include <algorithm>
#include <cmath>

#include "data/json/Catalogue.h"
#include "economy/BaseUpgrade.h"
#include "engine/assets/Assets.h"
#include "engine/math/Scalars.h"
#include "engine/text/Format.h"
#include "engine/text/Texts.h"
#include "profile/WeaponPartSlot.h"

namespace {

// Those that everybody can begin with. None where each weapon has a way of its own, as those of killstreaks.
const char* FirstModelOf(WeaponType type) {
  // Both kinds of cold arms share one knife.
  switch (type) {
    using enum WeaponType;
    case ONE_HANDED_COLD_ARMS:
    case TWO_HANDED_COLD_ARMS:
      return "KN_Fang";
    case HAND_GUN:
      return "HG_Sparrow";
    case MACHINE_GUN:
      return "MG_Badger";
    case GATLING_GUN:
      return "GG_Monsoon";
    case SHOT_GUN:
      return "SG_Boar";
    case SNIPER_RIFLE:
      return "SR_Osprey";
    case SUB_MACHINE_GUN:
      return "SMG_Cricket";
    default:
      return nullptr;
  }
}

}  // namespace

// Members are initialised in the order of their declaration, so _type is ready when _modelName
// needs it. The ammunition is unsigned in the record and is capped at INT32_MAX, since a larger
// number wouldn't fit an int. The seventh included part is always 0 here, as the record gives six.
Weapon::Weapon(const GameLogic::JSON::JSON_Weapon& json)
    : JexRentableItem(json, json.w_id, json.ord),
      _type(static_cast<::WeaponType>(json.wt & 0xff)),
      _slot(json.ws),
      _modelName(GetKnownModelName(SystemName(), _type)),
      _firerate(engine::RoundEven(json.stRa)),
      _range(json.stDi),
      _damage(json.stDa),
      _accurary(json.stDe),
      _reloadSpeed(json.stRt),
      _moveSpeed(json.stSp),
      _power(json.stPo),
      _crit(json.krit),
      _loadedAmmo(static_cast<int>(std::min<std::uint32_t>(json.ammo, INT32_MAX))),
      _totalAmmo(static_cast<int>(std::min<std::uint32_t>(json.ammo_tot, INT32_MAX))),
      _includedParts{json.bS1, json.bS2, json.bS3, json.bS4, json.bS5, json.bS6, 0} {
  RentUntil(json.eD);
  SetIcons("GUI/Icons/Items/Weapon/" + _modelName);
  SetTerms(Format("Weapons/w_{0}_name", SystemName()), Format("Weapons/w_{0}_desc", ItemID()),
           Format("Weapons/w_{0}_subType", ItemID()));
}
// Defined here because the header only declares the two slot classes, and unique_ptr needs the
// complete types to delete them.
Weapon::~Weapon() = default;

std::string Weapon::GetModelNameBySystemName(std::string_view systemName) {
  // "KN_Fang_Sup" becomes "KN_Fang".
  return engine::ReplaceAll(systemName, "_Sup", "");
}

std::string Weapon::GetKnownModelName(std::string_view systemName, ::WeaponType type) {
  const std::string name = GetModelNameBySystemName(systemName);
  const char* similar = FirstModelOf(type);
  // The condition is the whole "or". A type without a first model keeps its own name even when the
  // prefab is missing, and the assets aren't asked.
  return similar == nullptr || engine::Assets::Has("Weapons/FirstLookPrefabs/" + name) ? name : similar;
}

const Weapon& Weapon::LastUpgrade() const {
  const BaseUpgrade* last = Upgrade() == nullptr ? nullptr : Upgrade()->GetLastLevel();
  // A chain without a last level, or whose last level gives no item, leaves this weapon as its own
  // best.
  if (last == nullptr || last->RewardShopItem() == nullptr) {
    return *this;
  }
  const Weapon* weapon = dynamic_cast<const Weapon*>(last->RewardShopItem().get());
  if (weapon == nullptr) {
    throw engine::BadCast(Format("A weapon is upgraded to something else: {0}", *last->RewardShopItem()));
  }
  return *weapon;
}

int Weapon::LoadedAmmoWith(float percentToAdd) const {
  // Rounds to the nearest whole number, halves away from zero: 30 rounds with 25 percent more are
  // 37.5, which gives 38.
  return static_cast<int>(std::lround(GetTotalPointsValue(static_cast<float>(_loadedAmmo), percentToAdd)));
}

float Weapon::TotalPower() const {
  return _power + PartSlot().TotalPowerPoints();
}

LocalWeaponPartSlot& Weapon::PartSlot() const {
  // The slot keeps to this weapon and is created once, even from const methods, which is why the
  // member is mutable.
  if (_partSlot == nullptr) {
    _partSlot = std::make_unique<LocalWeaponPartSlot>(*this);
  }
  return *_partSlot;
}
WeaponPartSlot& Weapon::IncludedPartsSlot() const {
  if (_includedPartsSlot == nullptr) {
    _includedPartsSlot = std::make_unique<WeaponPartSlot>();
  }
  return *_includedPartsSlot;
}
void Weapon::InitIncludedWeaponParts() {
  // Has to run once the parts exist, since the record holds just their numbers.
  IncludedPartsSlot().Parse(_includedParts);
}

void Weapon::AddPossibleWeaponPart(const std::shared_ptr<WeaponPart>& part) {
  // A part that is already listed isn't added twice.
  if (!IsWeaponPartSuitable(part)) {
    _possibleParts.push_back(part);
  }
}
bool Weapon::IsWeaponPartSuitable(const std::shared_ptr<WeaponPart>& part) const {
  // Compares pointers, so a different object with the same ID isn't found. A part counts as
  // suitable once it has been added.
  return std::ranges::find(_possibleParts, part) != _possibleParts.end();
}

std::string Weapon::ToText() const {
  // Rank 0 stands for a weapon without an upgrade. Printing PartSlot() creates the slot if there
  // is none yet.
  return Format("[Weapon] ItemID={0}, WeaponType={1}, IsBuyed={2}, State={3}, Upgrade={4}, PartSlot={5}", ItemID(),
                WeaponType(), IsBuyed(), State(), Upgrade() == nullptr ? 0 : Upgrade()->Rank(), PartSlot());
}

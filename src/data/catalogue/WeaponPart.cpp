/*
 * Builds a weapon part from its JSON record and answers questions about the weapons that it fits.
 * The constructor looks those weapons up in the shop and keeps weak references; the other methods
 * reach them through AllowedWeapons, which passes on just the ones that still exist. The shop
 * therefore needs its weapons before the parts are built. Whether a part is mounted or usable is
 * worked out from the weapons at each call and not stored here.
 */
#include <algorithm>

#include "data/catalogue/Weapon.h"
#include "data/json/Catalogue.h"
#include "economy/ShopManager.h"
#include "engine/math/Scalars.h"
#include "engine/text/Format.h"
#include "engine/text/Numbers.h"
#include "foundation/ExceptionAnalytic.h"
#include "profile/NewlyAddedItemsManager.h"
#include "profile/WeaponPartSlot.h"

// The type is the low byte of wpt, so 0x0103 gives type 3; higher bits are dropped.
WeaponPart::WeaponPart(const GameLogic::JSON::JSON_WeaponPart& json)
    : JexItem(json, json.id, json.ord),
      _type(static_cast<Type>(json.wpt & 0xff)),
      _fireratePercent(engine::RoundEven(json.stRa)),
      _rangePoint(json.stDi),
      _damagePercent(json.stDa),
      _accuraryPoint(json.stDe),
      _power(json.stPo),
      _zoomPoint(json.stOp),
      _reloadTimePercent(json.stRt),
      _ammoTotalPercent(json.stAm),
      _additionalAmmo(json.stAmM),
      _isInvisibleForRadar(json.stVi == 1),
      _damageAtDistancePercent(json.stDaM),
      _precisionInMotionPercent(json.stDeR),
      _armorPenetration(json.stPe),
      _aimingTime(json.stDl),
      _headDamage(json.stDaH),
      _movementSpeed(json.stSp) {
  for (const std::string& text : json.wids) {
    // An id that can't be parsed or found is reported and skipped, and the part is still built
    // with the remaining weapons.
    const std::optional<int> id = engine::Parse<int>(text);
    if (!id) {
      ExceptionAnalytic::Instance().AddException(
          "[WeaponPart.ctor(JSON_WeaponPart)] Can`t parse weapon id. id str={0} partId={1}", text, PartID());
    } else if (const auto weapon = ShopManager::Find(ShopManager::Instance().Weapons(), *id)) {
      _allowedWeapons.push_back(weapon);
    } else {
      ExceptionAnalytic::Instance().AddException(
          "[WeaponPart.ctor(JSON_WeaponPart)] Can`t find weapon in shop. wpnID={0} partId={1}", *id, PartID());
    }
  }

  // Has to come after the loop above, as the icon of a skin is named after the first weapon found.
  // A skin without weapons gets the plain icon path.
  const std::vector<std::shared_ptr<Weapon>> weapons = AllowedWeapons();
  if (_type == Type::MAGAZINE) {
    SetIcons("GUI/Icons/Items/WeaponPart/mag");
  } else if (_type == Type::SKIN && !weapons.empty()) {
    SetIcons(Format("GUI/Icons/Items/WeaponSkin/{0}_{1}", weapons.front()->ModelName(), SystemName()));
  } else {
    SetIcons("GUI/Icons/Items/WeaponPart/" + SystemName());
  }
  const std::string term = "WeaponParts/wpnParts_" + SystemName();
  SetTerms(term + "_name", term + "_desc", term + "_subType");
}

std::vector<std::shared_ptr<Weapon>> WeaponPart::AllowedWeapons() const {
  std::vector<std::shared_ptr<Weapon>> weapons;
  for (const std::weak_ptr<Weapon>& weapon : _allowedWeapons) {
    if (std::shared_ptr<Weapon> live = weapon.lock()) {
      weapons.push_back(std::move(live));
    }
  }
  return weapons;
}

// Looks in the slot of this part's own type on each weapon and compares item ids, not pointers. An
// empty slot doesn't count.
bool WeaponPart::IsEquippedWithAnyWeapon() const {
  return std::ranges::any_of(AllowedWeapons(), [this](const auto& weapon) {
    const std::shared_ptr<WeaponPart> mounted = weapon->PartSlot()[_type];
    return mounted != nullptr && mounted->ItemID() == ItemID();
  });
}

// One bought weapon is enough. False when no allowed weapon is left.
bool WeaponPart::CanBeUsed() const {
  return std::ranges::any_of(AllowedWeapons(), &Weapon::IsBuyed);
}

void WeaponPart::ChangeNewAddedStatus(bool status) {
  JexItem::ChangeNewAddedStatus(status);
  // Just a set status goes on to the weapons; clearing it on the part leaves theirs alone.
  if (!status) {
    return;
  }
  for (const std::shared_ptr<Weapon>& weapon : AllowedWeapons()) {
    if (weapon->IsBuyed() && !weapon->IsLocked()) {
      NewlyAddedItemsManager::OnNewItemAdded(weapon);
    }
  }
}

std::string WeaponPart::ToText() const {
  return Format(
      "[WeaponPart] PartID={0}, PartType={1}, AllowedWeapons={2}, base={3}, Rapidity={4}, Distance={5}, Damage={6}, "
      "Deviation={7}, Power={8}, IsEquippedToAnyWeapon={9}",
      PartID(), PartType(), AllowedWeapons().size(), JexItem::ToText(), FireratePercent(), RangePoint(),
      DamagePercent(), AccuraryPoint(), Power(), IsEquippedWithAnyWeapon());
}

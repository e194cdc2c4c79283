/*
 * Turns the base record of a catalogue item into its common state and keeps the rules of rents,
 * counts and upgrades. A subclass passes its record, id and order to the constructor, then names
 * its texts and pictures with SetTerms and SetIcons. Later, RentIsOver and ChangeCount update the
 * owned flag that IsBuyed reports by default.
 */
#include "data/catalogue/JexItem.h"

#include <algorithm>
#include <climits>

#include "data/json/Catalogue.h"
#include "economy/BaseUpgrade.h"
#include "engine/json/Json.h"
#include "engine/localisation/Localisation.h"
#include "engine/math/Scalars.h"
#include "engine/text/Format.h"
#include "foundation/UnixTime.h"
#include "foundation/Utils.h"
#include "profile/LocalUser.h"
#include "ui/menu/LanguageManager.h"

AdditionalValues::AdditionalValues(const GameLogic::JSON::JSON_AdditionalValues& json) {
  for (const auto& item : json.items) {
    Values.push_back(
        {static_cast<ValueType>(item.t), static_cast<ImpactType>(item.it), item.v, static_cast<EstimateType>(item.vt)});
  }
}

bool AdditionalValues::HasImpactType(ImpactType type) const {
  return std::ranges::find(Values, type, &Value::ImpactType) != Values.end();
}

std::string AdditionalValues::Value::ToText() const {
  return Format("[Value] Type={0}, ImpactType={1}, Val={2}, ValueType={3}", Type, ImpactType, Val, ValueType);
}
std::string AdditionalValues::ToText() const {
  std::string lines;
  for (const Value& value : Values) {
    lines += (lines.empty() ? "" : ",\n") + value.ToText();
  }
  return Format("[AdditionalValues] Values:\n{0}", lines);
}

// A filled sname wins over sn. The level is unsigned in the record and capped before the cast, so
// 4294967295 becomes 2147483647 and not a negative level, which would leave the item unlocked.
JexItem::JexItem(const GameLogic::JSON::JSON_BaseItem& json, int itemID, int order)
    : _itemID(itemID),
      _order(order),
      _systemName(json.sname.empty() ? json.sn : json.sname),
      _needLvl(static_cast<int>(std::min<std::uint32_t>(json.nlvl, INT_MAX))),
      _rarity(static_cast<ItemRarityType>(json.rar)),
      _state(static_cast<ItemStateType>(json.ena)),
      _discount(json.d),
      _isHit(json.p) {
  // Disable, Upgrade and numbers without a name leave the item disabled until SetEnabled is
  // called.
  switch (_state) {
    case ItemStateType::Enable:
    case ItemStateType::OnlyInChest:
    case ItemStateType::OnlyInBank:
    case ItemStateType::OnlyInSeason:
    case ItemStateType::OnlyInAchievement:
      _isEnabled = true;
      break;
    default:
      break;
  }
  if (json.sc) {
    _cost.emplace(*json.sc);
  }
  if (json.psc) {
    _prevCost.emplace(*json.psc);
  }
  if (!json.val.empty()) {
    using Values = GameLogic::JSON::JSON_AdditionalValues;
    // The text is a bare array, wrapped first so that it can be read into a struct.
    if (const auto values = engine::Json::Read<Values>(Vexil::Utils::WrapJsonArray(json.val))) {
      _additionalValues = ::AdditionalValues(*values);
    }
  }
}
JexItem::~JexItem() = default;

void JexItem::SetTerms(const std::string& name, const std::string& desc, const std::string& subTypeDesc) {
  _name = name;
  _desc = desc;
  _subTypeDesc = subTypeDesc;
  // A thing that is newer than this client has no texts here.
  engine::Localisation::SetFallback(name, _systemName.empty() ? name : _systemName);
  engine::Localisation::SetFallback(desc, "");
  engine::Localisation::SetFallback(subTypeDesc, "");
}
void JexItem::SetIcons(const std::string& path, const std::string& bigPath) {
  _ico = Icon(path);
  _icoBig = Icon(bigPath);
}
void JexItem::UnloadIcons() {
  _ico.Unload();
  _icoBig.Unload();
}

std::string JexItem::NDescAdditional() const {
  return LanguageManager::GetText(_ndescAdditional);
}

bool JexItem::IsLocked() const {
  // NeedLvl() is virtual, so a subclass that overrides it changes the lock too. An equal level is
  // enough: 5 against 5 isn't locked.
  return LocalUser::Level() < NeedLvl();
}

bool JexItem::IsUsedByLocalUser() const {
  throw engine::InvalidOperation("JexItem.IsUsedByLocalUser() have not implemented.");
}
void JexItem::EquipToLocalUser() {
  throw engine::InvalidOperation("JexItem.EquipToLocalUser() have not implemented.");
}

std::string JexItem::ToText() const {
  return Format(
      "[JexItem] SystemName={0}, ItemID={1}, Enabled={2}, IsBuyed={3}, IsNewAdded={4}, NeedLvl={5}, ItemType={6}, "
      "State={7}, RarityType={8}, IsContainedInAnyBankSet={9}",
      SystemName(), ItemID(), IsEnabled(), IsBuyed(), IsNewlyAdded(), NeedLvl(), ItemType(), State(), RarityType(),
      IsContainedInAnyBankSet());
}

void JexRentableItem::RentIsOver() {
  SetBuyed(false);
  SetDuration(std::nullopt);
}

void JexRentableItem::RentUntil(std::int64_t end) {
  // The last second counts: with end 100 at time 90, 11 seconds are left. The difference is taken
  // before the cast because a float can't hold every whole number of a Unix time's size. For 0, an
  // earlier duration stays as it is.
  if (end != 0) {
    UpdateRentDuration(::Duration(static_cast<float>(end + 1 - UnixTime::CurrentPHPTime())));
  }
}

IUpgradableJexItem::~IUpgradableJexItem() = default;

bool IUpgradableJexItem::CanBeUpgradedToNextLevel() const {
  // The null test must come first, as the others go through the pointer.
  return _upgrade != nullptr && _upgrade->IsEnabled() && _upgrade->RewardShopItem() != nullptr && !_upgrade->IsLocked();
}

void ConsumableJexItem::ChangeCount(int newCount, bool isAdd) {
  // A negative number can be added: 3 and -3 make 0, and the item is no longer owned.
  _count = isAdd ? _count + newCount : newCount;
  SetBuyed(_count > 0);
}

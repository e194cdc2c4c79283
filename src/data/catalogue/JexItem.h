#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "data/Duration.h"
#include "data/catalogue/Icon.h"
#include "data/catalogue/ItemTypes.h"
#include "data/catalogue/ShopCost.h"

class Assemblage;
class BaseUpgrade;
class Blueprint;
namespace Bank {
class BankSetPack;
}
namespace GameLogic::JSON {
struct JSON_AdditionalValues;
struct JSON_BaseItem;
}  // namespace GameLogic::JSON

// What an item does besides its ordinary characteristics.
struct AdditionalValues {
  NAMED_ENUM_IN_CLASS_OF(ValueType, std::uint8_t, None = 0, CharacterHealth = 1, CharacterArmor = 2, CharacterSpeed = 3,
                         CharacterJump = 4, CharacterDefense = 5, WeaponDamageAll = 20, WeaponDamageShort = 21,
                         WeaponDamageMedium = 22, WeaponDamageLong = 23, WeaponSpreadAll = 24, WeaponSpreadRun = 25,
                         WeaponSpreadMax = 26, WeaponSpreadMin = 27, WeaponRangeMedium = 28, WeaponRapidity = 29,
                         WeaponAutoShotDelay = 30, WeaponOptic = 31, WeaponShake = 32, WeaponAmmoReserve = 33,
                         WeaponAmmo = 34, WeaponReload = 35, ImpactTime = 50, ImpactDamage = 51, AntiImpactTime = 60,
                         AntiImpactDamage = 61, EffectLaser = 70, EffectAntiradar = 71, EffectFlashlight = 72,
                         WeaponNoOptic = 255)
  NAMED_ENUM_IN_CLASS_OF(EstimateType, std::uint8_t, None = 0, Point = 1, Percent = 2)
  struct Value {
    AdditionalValues::ValueType Type = AdditionalValues::ValueType::None;
    ::ImpactType ImpactType = ::ImpactType::None;
    int Val = 0;
    EstimateType ValueType = EstimateType::None;
    std::string ToText() const;
  };

  AdditionalValues() = default;
  explicit AdditionalValues(const GameLogic::JSON::JSON_AdditionalValues& json);
  bool HasImpactType(ImpactType type) const;
  std::string ToText() const;

  std::vector<Value> Values;
};

// An item of the catalogue. The shop makes each item once and never frees it; everybody holds the same object, and so
// sees whether the player owns it.
class JexItem : public std::enable_shared_from_this<JexItem> {
 public:
  virtual ~JexItem();

  virtual JexItemType ItemType() const { return JexItemType::NONE; }
  // Unique within its type.
  int ItemID() const { return _itemID; }
  // The model, the icon and the terms are named after it.
  const std::string& SystemName() const { return _systemName; }
  ItemRarityType RarityType() const { return _rarity; }
  // By which lists are sorted.
  int Order() const { return _order; }

  // Localisation terms.
  const std::string& Name() const { return _name; }
  const std::string& Desc() const { return _desc; }
  const std::string& SubTypeDesc() const { return _subTypeDesc; }
  // A text.
  std::string NDescAdditional() const;

  // The error icon in place of a missing one.
  engine::Ref<engine::Texture> Ico() const { return _ico.GetOrErrorIcon(); }
  // None when missing.
  engine::Ref<engine::Texture> IcoBig() const { return _icoBig.Get(); }
  void UnloadIcons();
  // For the menu's viewer; empty when the item has none.
  virtual std::string ResourceMenuModelPath() const { return {}; }

  const std::optional<::ShopCost>& ShopCost() const { return _cost; }
  const std::optional<::ShopCost>& PrevShopCost() const { return _prevCost; }
  std::int16_t Discount() const { return _discount; }
  bool IsHit() const { return _isHit; }
  const ::AdditionalValues& AdditionalValues() const { return _additionalValues; }

  virtual int NeedLvl() const { return _needLvl; }
  // For the player's level.
  bool IsLocked() const;
  ItemStateType State() const { return _state; }
  bool IsEnabled() const { return _isEnabled; }
  void SetEnabled(bool enabled = true) { _isEnabled = enabled; }
  // The player owns it.
  virtual bool IsBuyed() const { return _isBuyed; }
  void SetBuyed(bool buyed) { _isBuyed = buyed; }

  // The one that makes this item, and the pack that contains it.
  std::shared_ptr<Blueprint> BlueprintRel() const { return _blueprint.lock(); }
  void SetBlueprintRel(const std::shared_ptr<Blueprint>& blueprint) { _blueprint = blueprint; }
  std::shared_ptr<Bank::BankSetPack> BankSetRel() const { return _bankSet.lock(); }
  void SetBankSetRel(const std::shared_ptr<Bank::BankSetPack>& pack) { _bankSet = pack; }
  bool IsContainedInAnyBankSet() const { return !_bankSet.expired(); }

  // Acquired and not looked at yet. NewlyAddedItemsManager decides.
  bool IsNewlyAdded() const { return _isNewlyAdded; }
  virtual void ChangeNewAddedStatus(bool status) { _isNewlyAdded = status; }
  virtual bool CanBeUsed() const { return true; }

  // Both throw InvalidOperation for kinds of items without it.
  virtual bool IsUsedByLocalUser() const;
  virtual void EquipToLocalUser();

  virtual std::string ToText() const;

 protected:
  JexItem() = default;
  // Throws ParseError when the additional values are no JSON array.
  JexItem(const GameLogic::JSON::JSON_BaseItem& json, int itemID, int order = 9999);
  // Each a term that begins with the first text.
  void SetTerms(const std::string& name, const std::string& desc, const std::string& subTypeDesc);
  void SetIcons(const std::string& path, const std::string& bigPath = {});
  const std::string& IconPath() const { return _ico.Path(); }

  std::string _ndescAdditional;

 private:
  int _itemID = 0;
  int _order = 9999;
  std::string _systemName;
  std::string _name;
  std::string _desc;
  std::string _subTypeDesc;
  Icon _ico;
  Icon _icoBig;
  std::optional<::ShopCost> _cost;
  std::optional<::ShopCost> _prevCost;
  int _needLvl = 0;
  ItemRarityType _rarity = ItemRarityType::Common;
  ItemStateType _state = ItemStateType::Disable;
  std::int16_t _discount = 0;
  bool _isHit = false;
  bool _isEnabled = false;
  bool _isBuyed = false;
  bool _isNewlyAdded = false;
  ::AdditionalValues _additionalValues;
  std::weak_ptr<Blueprint> _blueprint;
  std::weak_ptr<Bank::BankSetPack> _bankSet;
};

// An item that can be had for a time.
class JexRentableItem : public JexItem, public IItemWithDuration {
 public:
  // None while it isn't rented.
  const std::optional<::Duration>& RentDurationLeft() const { return Duration(); }
  void UpdateRentDuration(const ::Duration& left) { SetDuration(left); }
  void ExtendRentDuration(int sec) { Extend(sec); }
  bool IsRentActive() const { return IsRunning(); }
  void RentIsOver();
  int HashForDurationManager() const override { return ItemID(); }

 protected:
  using JexItem::JexItem;
  // A rent that ends at this second of the web server's clock; 0 = it isn't rented.
  void RentUntil(std::int64_t end);
};

// An item that can be replaced, step by step, by better ones of its chain.
class IUpgradableJexItem {
 public:
  virtual ~IUpgradableJexItem();

  // The same object.
  virtual JexItem& Item() = 0;
  // The chain; 0 or less for none.
  int UpgradeID() const { return _upgradeID; }
  void SetUpgradeID(int id) { _upgradeID = id; }
  // The step that leads from this item to the next one; none for the last of a chain.
  const std::shared_ptr<BaseUpgrade>& Upgrade() const { return _upgrade; }
  void SetUpgrade(std::shared_ptr<BaseUpgrade> upgrade) { _upgrade = std::move(upgrade); }
  bool CanBeUpgradedToNextLevel() const;

 private:
  int _upgradeID = 0;
  std::shared_ptr<BaseUpgrade> _upgrade;
};

// An item that may belong to a set.
class IPartOfAssemblage {
 public:
  std::shared_ptr<Assemblage> AssemblageRel() const { return _assemblage.lock(); }
  void SetAssemblageRel(const std::shared_ptr<Assemblage>& assemblage) { _assemblage = assemblage; }

 protected:
  ~IPartOfAssemblage() = default;

 private:
  std::weak_ptr<Assemblage> _assemblage;
};

// An item that is held in numbers.
class ConsumableJexItem : public JexItem {
 public:
  int Count() const { return _count; }
  // Adds, or sets when isAdd is false. Who has any owns the item.
  void ChangeCount(int newCount, bool isAdd);
  // The smallest pack.
  DurationType DefaultCountToBuy() const { return DurationType::DAY; }

 protected:
  using JexItem::JexItem;

 private:
  int _count = 0;
};

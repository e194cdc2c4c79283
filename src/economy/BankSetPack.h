#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "data/Duration.h"
#include "data/catalogue/Icon.h"
#include "data/catalogue/JexItem.h"
#include "economy/BankOffer.h"
#include "economy/StoreProduct.h"
#include "engine/text/DateTime.h"

namespace GameLogic::JSON {
struct JSON_BankItemPackageBase;
struct JSON_Mon;
}  // namespace GameLogic::JSON

namespace Bank {

class BankSetPack;

// Says when a special offer is due.
class BaseBankSetPackTrigger {
 public:
  virtual ~BaseBankSetPackTrigger() = default;
  virtual bool IsTriggered() const = 0;
  virtual std::string ToText() const = 0;
};

// At certain levels of the player, while the pack has a duration.
class BankSetPackLvlTrigger : public BaseBankSetPackTrigger {
 public:
  BankSetPackLvlTrigger(std::vector<int> levels, const BankSetPack& pack);
  BankSetPackLvlTrigger(int level, const BankSetPack& pack);

  // One level, or a list in its place.
  int Level() const { return _level; }
  const std::optional<std::vector<int>>& Levels() const { return _levels; }
  const BankSetPack& Pack() const { return _pack; }
  bool IsTriggered() const override;
  std::string ToText() const override;

 private:
  int _level = 0;
  std::optional<std::vector<int>> _levels;
  const BankSetPack& _pack;  // owns this
};

// A bundle of items and currencies, which can be bought once. Its duration is the time for which it is on offer.
class BankSetPack : public Banners::IBannerData, public std::enable_shared_from_this<BankSetPack> {
 public:
  enum class PackType { Permanent, Temporary, Trigger };
  // Also in the popups of the lobby.
  enum class ShowType { Common, LobbyPopup };
  using BankPackageItemType = ::BankPackageItemType;
  struct BankSetItem {
    int ID = 0;
    JexItemType ItemType = JexItemType::NONE;
    std::shared_ptr<JexItem> Item;  // none for currencies, and when the shop doesn't have it
    BankPackageItemType BankItemType = BankPackageItemType::NONE;
    int Count = 0;

    // The player has it, and can't have it twice.
    bool IsOwned() const;
  };

  // Finds its items in the shop, and tells them.
  static std::shared_ptr<BankSetPack> Create(const GameLogic::JSON::JSON_BankItemPackageBase& json);

  int ItemID() const override { return _itemID; }
  const std::string& SystemName() const { return _systemName; }
  std::int16_t LevelMin() const { return _levelMin; }
  std::int16_t LevelMax() const { return _levelMax; }
  PackType Type() const { return _type; }
  ShowType BankPackShowType() const { return _showType; }
  // The earliest date when there is none.
  engine::DateTime StartDate() const { return _startDate; }
  engine::DateTime EndDate() const { return _endDate; }
  const std::vector<BankSetItem>& Items() const { return _items; }
  // What the player got when he bought it: all that he didn't have yet, and money in place of the rest.
  const std::vector<BankSetItem>& Received() const { return _received; }
  bool HasPaidBack() const { return _hasPaidBack; }
  // Before he is given the items.
  void NoteReceived(const GameLogic::JSON::JSON_Mon& moneyInstead);
  const std::optional<::ShopCost>& ShopCost() const { return _cost; }
  const std::optional<::ShopCost>& PrevShopCost() const { return _prevCost; }
  int Order() const { return _order; }
  int Discount() const { return _discount; }
  PopularityType Popularity() const { return _popularity; }
  // None when it is sold for a currency of the game. Its order, discount and badge become those of the pack.
  const std::optional<StoreProduct>& IAP() const { return _iap; }
  void SetIAP(const StoreProduct& product);

  bool IsAccessibleForLocalUserByLevel() const;
  bool IsLocked() const { return !IsAccessibleForLocalUserByLevel(); }
  bool IsTemp() const { return Duration().has_value(); }
  bool IsAvailableByDuration() const { return !Duration() || !Duration()->IsFinished(); }
  // The player can have it now, if he doesn't have it yet, and there is something in it for him.
  bool IsOnSale() const;
  // 0 for a pack that isn't limited.
  float AvailabilitySecLeft() const { return Duration() ? Duration()->TotalSecLeft() : 0; }

  // None for a pack without one.
  const std::unique_ptr<BaseBankSetPackTrigger>& Trigger() const { return _trigger; }
  // From the server's text.
  void InitTriggerData(const std::string& jsonTr);
  void CleanTrigger() { _trigger.reset(); }
  // How long it is on offer once it is due.
  std::int64_t SpecialOfferSeconds() const;

  // None when missing.
  engine::Ref<engine::Texture> Ico() const { return _ico.Get(); }
  engine::Ref<engine::Texture> IcoBig() const { return _icoBig.Get(); }
  void UnloadIcons();

  Banners::BannerType BannerType() const override { return Banners::BannerType::BankSet; }
  Banners::BannerPriority BannerPriority() const override;
  std::string BannerSpriteName() const override { return "BankSetPack_" + _systemName; }
  engine::Ref<engine::Texture> BannerIco() const override { return IcoBig(); }
  std::string BankPackNameTerm() const override { return "Bank/ShopSets_" + std::to_string(_itemID); }

  std::string ToText() const;

 private:
  explicit BankSetPack(const GameLogic::JSON::JSON_BankItemPackageBase& json);
  void FindShopItems(const std::string& json);
  BankSetItem MakeItem(int id, int type, int value);

  int _itemID;
  std::string _systemName;
  std::int16_t _levelMin;
  std::int16_t _levelMax;
  PackType _type;
  ShowType _showType;
  engine::DateTime _startDate;
  engine::DateTime _endDate;
  std::vector<BankSetItem> _items;
  std::vector<BankSetItem> _received;
  bool _hasPaidBack = false;
  std::optional<::ShopCost> _cost;
  std::optional<::ShopCost> _prevCost;
  int _order;
  int _discount;
  PopularityType _popularity;
  std::optional<StoreProduct> _iap;
  std::unique_ptr<BaseBankSetPackTrigger> _trigger;
  Icon _ico;
  Icon _icoBig;
};

}  // namespace Bank

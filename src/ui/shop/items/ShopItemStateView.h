#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/Component.h"

class JexItem;
class ShopCost;
namespace engine {
class LocalisedParams;
}

namespace GameUI {

class SmallPriceView;

// How the player comes by an item that he doesn't own.
enum class ItemSource {
  Purchase,
  Blueprints,
  Chests,
  BankPacks,
  BankOffer,  // by itself, for real money
  Season
};
ItemSource SourceOf(const JexItem& item);

// One look of a cell.
class ShopItemStateView : public engine::Component {
 public:
  virtual void Fill(const JexItem& /*item*/) {}
  bool ActiveState() const { return Owner().ActiveSelf(); }
  void SetActiveState(bool active);

 private:
  std::vector<engine::Ref<engine::Object>> _followers;  // shown and hidden with it

  COMPONENT(ShopItemStateView, engine::Component)
  FIELDS(_followers)
};

// Tells what is the player's own from what is lent to him. Stands on the label.
class ShopItemOwnedStateView : public ShopItemStateView {
 public:
  void Fill(const JexItem& item) override;

 private:
  COMPONENT(ShopItemOwnedStateView, ShopItemStateView)
  FIELDS()
};

// Names the level that the item needs.
class ShopItemLockStateView : public ShopItemStateView {
 public:
  void Fill(const JexItem& item) override;
  void Fill(int needLvl);

 private:
  engine::Ref<engine::LocalisedParams> _needLvlLabelParams;
  std::string _needLvlParamName = "LEVEL";

  COMPONENT(ShopItemLockStateView, ShopItemStateView)
  FIELDS(_needLvlLabelParams, _needLvlParamName)
};

// The item's price, or where else it comes from.
class ShopItemNotBuyedStateView : public ShopItemStateView {
 public:
  void Fill(const JexItem& item) override;

 private:
  engine::Ref<SmallPriceView> _priceView;
  engine::Ref<engine::Object> _craftMarker;
  engine::Ref<engine::Object> _onlyInChestMarker;
  engine::Ref<engine::Object> _onlyInBankMarker;
  engine::Ref<engine::Object> _onlyInSeasonMarker;

  COMPONENT(ShopItemNotBuyedStateView, ShopItemStateView)
  FIELDS(_priceView, _craftMarker, _onlyInChestMarker, _onlyInBankMarker, _onlyInSeasonMarker)
};

}  // namespace GameUI

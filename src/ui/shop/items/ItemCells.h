#pragma once

#include <functional>
#include <memory>

#include "engine/core/Component.h"
#include "engine/math/Colour.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Pictures.h"
#include "ui/shop/RarityView.h"
#include "ui/shop/items/LevelStars.h"
#include "ui/shop/items/ShopItemStateView.h"
#include "ui/shop/upgrades/UpgradePanels.h"

class BaseUpgrade;
class IUpgradableJexItem;
class JexItem;

namespace GameUI {

// An item of the catalogue in a cell: its picture, name and rarity, and whether it is new.
class BaseJexItemViewItem : public engine::Component {
 public:
  using ItemRef = std::shared_ptr<JexItem>;

  // With the big picture, if it has one.
  virtual void Fill(const ItemRef& item) { Show(item, true); }
  void Fill(const ItemRef& item, bool isForBlueprintPurchasePopup);
  const ItemRef& ItemModel() const { return _itemData; }

  void SetNewItemState(bool isActive);
  void SetUpgradeItemState(bool isActive);
  // The player has seen it.
  void OnItemInspected();
  virtual void OnItemClicked() { OnItemInspected(); }

 protected:
  virtual void FillNameLabel(const std::string& term);

  engine::Ref<engine::TextureWidget> _tex;
  engine::Ref<engine::LocalisedLabel> _nameLoc;
  engine::Ref<engine::Label> _nameLabel;
  engine::Ref<RarityView> _rarityView;

 private:
  void Show(const ItemRef& item, bool prefersBigIcon);

  engine::Ref<engine::SpriteWidget> _frameSprite;
  engine::Ref<engine::SpriteWidget> _backgroundSprite;
  engine::Ref<engine::Object> _newItemMarkerPanel;
  engine::Ref<engine::Object> _upgradeItemMarkerPanel;
  ItemRef _itemData;

  COMPONENT(BaseJexItemViewItem, engine::Component)
  FIELDS(_tex, _nameLoc, _nameLabel, _rarityView, _frameSprite, _backgroundSprite, _newItemMarkerPanel,
         _upgradeItemMarkerPanel)
  METHODS(OnItemClicked)
};

// The cell of every list of items: it can be selected, and tells what the item is to the player.
class ShopJexItemViewItem : public BaseJexItemViewItem {
 public:
  enum class ViewState { NotBuyed, Equipped, Unequipped, Locked };
  using ClickHandler = std::function<void(ShopJexItemViewItem&)>;

  // In place of the item's own answer.
  void Init(std::function<bool(const JexItem&)> isItemEquipped) { _isItemEquipped = std::move(isItemEquipped); }
  using BaseJexItemViewItem::Fill;
  virtual void Fill(const ItemRef& item, bool isSelected, ClickHandler onClickHandler);
  virtual void FillRank(const BaseUpgrade* curUpg, const BaseUpgrade* lastUpg, bool showOnlyForBuyed);
  virtual ViewState DetermineState(const JexItem& item) const;
  // Only its mark; the name follows with the next fill.
  void Select() { _selectedState->SetActiveState(true); }
  void Deselect() { _selectedState->SetActiveState(false); }
  void OnItemClicked() override;

 protected:
  // Its stars, if the cell has any.
  void FillLevel(IUpgradableJexItem& item);

  engine::Ref<UpgradeRankPanel> _rankPanel;

 private:
  void SetState(ViewState state);

  engine::Ref<ShopItemStateView> _selectedState;
  engine::Ref<ShopItemStateView> _equippedState;
  engine::Ref<ShopItemStateView> _unequippedState;
  engine::Ref<ShopItemNotBuyedStateView> _notBuyedState;
  engine::Ref<ShopItemLockStateView> _lockedState;
  engine::Ref<LevelStars> _levelStars;
  engine::Colour _selectedTextColor = engine::Colour::White();
  engine::Colour _unselectedTextColor = engine::Colour::FromBytes(148, 158, 169);
  ClickHandler _onClickHandler;
  std::function<bool(const JexItem&)> _isItemEquipped;

  COMPONENT(ShopJexItemViewItem, BaseJexItemViewItem)
  FIELDS(_rankPanel, _selectedState, _equippedState, _unequippedState, _notBuyedState, _lockedState, _levelStars,
         _selectedTextColor, _unselectedTextColor)
};

// Counts an item as owned when a better one of its chain is.
class JexUpgradableItemView : public ShopJexItemViewItem {
 public:
  ViewState DetermineState(const JexItem& item) const override;

  COMPONENT(JexUpgradableItemView, ShopJexItemViewItem)
  FIELDS()
};

}  // namespace GameUI

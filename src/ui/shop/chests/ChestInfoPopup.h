/*
 * Declares the popup with a chest's possible contents, the cell for one item of them and the side
 * panel with the rates. The opener shows the popup and then calls Fill, which hands the parsed
 * items to the cells and the chest to the panel. How it closes matters: the result given to
 * Destroy tells the opener's listener whether it has to buy.
 */
#pragma once

#include "economy/ChestInfoParser.h"
#include "economy/Chests.h"
#include "ui/framework/popups/PopupInfo.h"
#include "ui/framework/windows/BaseSideActionMenu.h"
#include "ui/shop/CellList.h"

namespace engine {
class Label;
class LocalisedLabel;
class SpriteWidget;
class TextureWidget;
}  // namespace engine

namespace GameUI {
class BigPriceView;
class MainMenuHeadItem;
class RarityView;
}  // namespace GameUI

namespace GameUI::Popups {

// Something that a chest may contain.
class ChestInfoPopupScrollItem : public engine::Component {
 public:
  // Sets every part of the cell, including what is hidden, so nothing of an earlier item remains.
  void Fill(const ChestInfoParser::ParsedItem& item);

 private:
  void FillName(const ChestInfoParser::ParsedItem& item);

  engine::Ref<engine::TextureWidget> _itemTex;
  engine::Ref<engine::LocalisedLabel> _nameLocLabel;
  engine::Ref<engine::Label> _nameLabel;
  engine::Ref<engine::Label> _countLabel;
  engine::Ref<RarityView> _rarityView;
  engine::Ref<engine::SpriteWidget> _dropTypeIcon;
  engine::Ref<engine::Object> _blueprintBg;
  engine::Ref<engine::Object> _skinBg;

  COMPONENT(ChestInfoPopupScrollItem, engine::Component)
  FIELDS(_itemTex, _nameLocLabel, _nameLabel, _countLabel, _rarityView, _dropTypeIcon, _blueprintBg, _skinBg)
};

// How often a drop has each rarity.
class ChestInfoPopupDropRatesPanel : public Additional::BaseSideActionMenu {
 public:
  // Writes one rate for each rarity that has a label in _rates; a rarity without one isn't shown.
  void Fill(const Chests::BaseChest& chest);
  // "12%"
  static std::string GetDropRateTerm(Chests::ChestType type, ItemRarityType rarity);
  void ShowPanel() { Show(); }
  void HidePanel() { Hide(); }

 private:
  // Which rarities appear is decided by the entries here, not by the chest.
  engine::OrderedMap<ItemRarityType, engine::Ref<engine::Label>> _rates;

  COMPONENT(ChestInfoPopupDropRatesPanel, Additional::BaseSideActionMenu)
  FIELDS(_rates)
  METHODS(ShowPanel, HidePanel)
};

// Tells what a chest of the shop may contain.
class ChestInfoPopup : public PopupInfo {
 public:
  // Its opener buys.
  static constexpr const char* OPEN_CHEST_BTN_CLICKED = "OpenChestBtnClicked";

  // Has to be called before a button can buy, as it supplies the chest.
  void Fill(const std::shared_ptr<ShopChest>& chest);
  const std::shared_ptr<ShopChest>& ChestModel() const { return _chest; }

  // Buys nothing itself. Without a listener that compares the result, the click just closes the
  // popup.
  void OnOpenBtnClicked() { Destroy(OPEN_CHEST_BTN_CLICKED); }
  // Buys by itself.
  void OnBuyBtnClicked();
  void OnGoldPlusButtonClicked();
  void OnCloseBtnClicked() override { Destroy(); }

 protected:
  // Listening lasts exactly as long as the popup is enabled, so no balance event reaches a
  // disabled one.
  void OnEnabled() override { Listen(true); }
  void OnDisabled() override { Listen(false); }
  // The list is laid out again once the popup has its panel, because Fill may have done so before
  // that.
  void OnParentPanelSet(const engine::Ref<engine::Panel>&) override { _list.Reposition(); }

 private:
  void Listen(bool listens);
  void CountGold();
  void CountKeys();

  engine::Ref<engine::LocalisedLabel> _nameLocLabel;
  engine::Ref<engine::Label> _nameText;
  // All sprites of this group take one colour, as do those of the next, which has another.
  std::vector<engine::Ref<engine::SpriteWidget>> _nameBackgroundSprite;
  std::vector<engine::Ref<engine::SpriteWidget>> _canFindTextBackgroundSprite;
  CellList _list;
  engine::Ref<ChestInfoPopupDropRatesPanel> _dropRatesPanel;
  engine::Ref<BigPriceView> _priceView;
  engine::Ref<engine::SpriteWidget> _buyBtnSprite;
  engine::Ref<MainMenuHeadItem> _goldCountItem;
  engine::Ref<MainMenuHeadItem> _keysCountItem;
  // Null until Fill; the buy button passes it on as it is.
  std::shared_ptr<ShopChest> _chest;

  COMPONENT(ChestInfoPopup, PopupInfo)
  FIELDS(_nameLocLabel, _nameText, _nameBackgroundSprite, _canFindTextBackgroundSprite, _list, _dropRatesPanel,
         _priceView, _buyBtnSprite, _goldCountItem, _keysCountItem)
  METHODS(OnOpenBtnClicked, OnBuyBtnClicked, OnGoldPlusButtonClicked, OnCloseBtnClicked)
};

}  // namespace GameUI::Popups

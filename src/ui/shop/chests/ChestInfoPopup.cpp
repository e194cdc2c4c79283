/*
 * Fills the popup that tells what a chest may contain, at which rates and for what price. The
 * contents aren't taken from the chest's data: the translated text of its term is parsed into
 * items, and each becomes a cell. While the popup is enabled, it follows the player's balances.
 * Its buy button buys directly, whereas the open button leaves that to whoever opened the popup.
 */
#include "ui/shop/chests/ChestInfoPopup.h"

#include "data/catalogue/Weapon.h"
#include "economy/ShopChestsManager.h"
#include "economy/ShopManager.h"
#include "engine/localisation/Localisation.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Pictures.h"
#include "engine/ui/Tween.h"
#include "foundation/Listening.h"
#include "profile/LocalUser.h"
#include "ui/framework/windows/MainMenuHeadItem.h"
#include "ui/framework/windows/UIUtils.h"
#include "ui/shop/BigPriceView.h"
#include "ui/shop/RarityView.h"
#include "ui/shop/bank/ShopTabs.h"
#include "ui/shop/bank/ShopWindow.h"
#include "ui/shop/chests/ChestLooks.h"

namespace GameUI::Popups {

REGISTER(ChestInfoPopupScrollItem)
REGISTER(ChestInfoPopupDropRatesPanel)
REGISTER(ChestInfoPopup)

using Chests::ChestType;
using engine::Colour;
using engine::Localisation;
using enum ChestInfoParser::FakeChestDrop;

namespace {

struct ChestColours {
  Colour Name;
  Colour BehindName;
  Colour BehindTips;
};

// Types without colours of their own, such as COMMON and SUPPLY, share the blue default.
ChestColours ColoursOf(ChestType type) {
  const auto rgb = [](int r, int g, int b) { return Colour::FromBytes(r, g, b); };
  switch (type) {
    case ChestType::RARE:
      return {rgb(207, 87, 255), rgb(124, 67, 177), rgb(207, 87, 255)};
    case ChestType::LEGENDARY:
      return {rgb(255, 190, 76), rgb(232, 112, 15), rgb(219, 112, 32)};
    case ChestType::ELITE:
      return {rgb(255, 121, 93), rgb(202, 50, 21), rgb(138, 46, 38)};
    case ChestType::CHEST_TYPE_HOLLIDAY:
      return {rgb(84, 225, 154), rgb(0, 173, 93), rgb(84, 225, 154)};
    default:
      return {rgb(183, 197, 250), rgb(25, 140, 197), rgb(60, 160, 230)};
  }
}

// The kind after which its sign is named.
ChestInfoParser::FakeChestDrop SignOf(ChestInfoParser::FakeChestDrop kind) {
  // Several kinds share one sign. BLUEPRINT_WEAPON, for one, gives WEAPON, whose name then serves
  // as the sprite's name; a kind not listed here is its own sign, so a sprite of that name is
  // needed.
  switch (kind) {
    case FAKE_WEAPON_PART_SKIN:
      return WEAPON_PART;
    case FAKE_BLUEPRINT_WEAPON:
    case BLUEPRINT_WEAPON:
      return WEAPON;
    case WEAR:
    case BLUEPRINT_WEAR:
      return FAKE_BLUEPRINT_MASK;
    default:
      return kind;
  }
}

}  // namespace

void ChestInfoPopupScrollItem::Fill(const ChestInfoParser::ParsedItem& item) {
  _itemTex->SetTexture(item.Texture);
  FillName(item);
  _countLabel->SetText(item.CountInfo);
  // An item without a count shows no label at all, rather than an empty one.
  _countLabel->Owner().SetActive(!item.CountInfo.empty());
  _rarityView->SetRarity(item.Rarity);
  // The three currencies have no rarity to show.
  _rarityView->SetVisibility(item.DropType != VCUR && item.DropType != RCUR && item.DropType != PCUR);
  _blueprintBg->SetActive(item.DropType == BLUEPRINT_WEAR || item.DropType == BLUEPRINT_WEAPON);
  _skinBg->SetActive(item.DropType == WEAPON_PART);
  _dropTypeIcon->SetSpriteName(NameOf(SignOf(item.DropType)));
  // Must follow the change of sprite, since the size is that of the sprite now set.
  _dropTypeIcon->TakeNaturalSize();
}

// A weapon part is named together with the first weapon it fits, as the weapon's name in grey and
// then the part's in the colour of its rarity. If the part isn't found or fits no weapon, its own
// name is shown like that of any other item.
void ChestInfoPopupScrollItem::FillName(const ChestInfoParser::ParsedItem& item) {
  const auto part =
      item.DropType == WEAPON_PART ? ShopManager::Find(ShopManager::Instance().WeaponParts(), item.ID) : nullptr;
  const bool namesWeapon = part && !part->AllowedWeapons().empty();
  // The localised label is off while the text is composed by hand, so that it doesn't put its own
  // term there, and on again for a plain term.
  _nameLocLabel->SetEnabled(!namesWeapon);
  if (namesWeapon) {
    // Clears the rarity's colour that an earlier fill may have left; the text brings its colours
    // in its tags.
    _nameLabel->SetColour(Colour::White());
    _nameLabel->SetText(Format("[C6C7CC]{0}[-] [{1}]{2}[-]", Localisation::Translate(part->AllowedWeapons()[0]->Name()),
                               UIUtils::GetColorByRarityType(item.Rarity).HexRgb(),
                               Localisation::Translate(item.Name)));
  } else {
    _nameLocLabel->SetTerm(item.Name);
    UIUtils::SetLabelColorByRarityType(_nameLabel, item.Rarity);
  }
}

void ChestInfoPopupDropRatesPanel::Fill(const Chests::BaseChest& chest) {
  for (const auto& [rarity, label] : _rates) {
    // Chests of this type show no rates, so every label of the panel is hidden.
    label->Owner().SetActive(chest.Type() != ChestType::SUBSCRIBE_CREDIT);
    label->SetText(GetDropRateTerm(chest.Type(), rarity));
  }
}

// The percent sign is added after translation, so the term itself holds the bare number: "12"
// becomes "12%". A new chest type or rarity needs a term of its own.
std::string ChestInfoPopupDropRatesPanel::GetDropRateTerm(ChestType type, ItemRarityType rarity) {
  return Localisation::Translate(Format("ChestsDrop/dropRate_{0}_{1}", type, rarity)) + "%";
}

void ChestInfoPopup::Fill(const std::shared_ptr<ShopChest>& chest) {
  _chest = chest;
  _dropRatesPanel->Fill(*chest);
  _nameLocLabel->SetTerm(chest->NameTerm());
  _priceView->FillWithInGameCurrency(&chest->Cost(), false, true);
  _buyBtnSprite->SetSpriteName(ChestLooks::BuyButtonSprite(*chest));

  const ChestColours colours = ColoursOf(chest->Type());
  _nameText->SetColour(colours.Name);
  for (const auto& sprite : _nameBackgroundSprite) {
    sprite->SetColour(colours.BehindName);
  }
  for (const auto& sprite : _canFindTextBackgroundSprite) {
    sprite->SetColour(colours.BehindTips);
  }

  // Since the list is parsed from translated text, every language must keep to the format that the
  // parser reads.
  _list.Fill<ChestInfoPopupScrollItem>(ChestInfoParser().Parse(Localisation::Translate(chest->PossibleDropTerm())),
                                       [](auto& cell, const auto& item) { cell.Fill(item); });
  _list.Reposition();
  // Sets the balances of this moment; later changes arrive through CountGold and CountKeys.
  _goldCountItem->Fill(LocalUser::RCur());
  _keysCountItem->Fill(LocalUser::PVPCur());
}

void ChestInfoPopup::Listen(bool listens) {
  SetListening(listens, LocalUser::OnRCurAmountChangedEvent, this, &ChestInfoPopup::CountGold);
  SetListening(listens, LocalUser::OnPVPCurAmountChangedEvent, this, &ChestInfoPopup::CountKeys);
}

void ChestInfoPopup::CountGold() {
  _goldCountItem->StartAmountChanging(LocalUser::RCur());
}

void ChestInfoPopup::CountKeys() {
  _keysCountItem->StartAmountChanging(LocalUser::PVPCur());
}

// Closes without a result, so an opener that waits for OPEN_CHEST_BTN_CLICKED doesn't buy a second
// time. The chest is read before the popup is destroyed.
void ChestInfoPopup::OnBuyBtnClicked() {
  ShopManager::Instance().ChestsManager().BuyChest(_chest);
  Destroy();
}

// The popup goes first, so it doesn't stay above the bank. Nothing after Destroy touches a member.
void ChestInfoPopup::OnGoldPlusButtonClicked() {
  Destroy();
  ShopWindow::Open(Shop::GoldTab::StaticClass());
}

}  // namespace GameUI::Popups

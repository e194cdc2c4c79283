/*
 * Fills the two popups of a set pack: the offer before the purchase and the list of what was
 * received after it. Each popup hands its records to a CellList, which fills a cell for each
 * record through FILL_CELL. Both kinds of cell take name, picture and rarity from LookOf, but
 * differ when it returns nothing: the offer cell shows an empty look, while the received cell
 * hides itself and logs an error.
 */
#include "ui/shop/bank/BankSetPopups.h"

#include "battle/avatar/appearance/PlayerAppearance.h"
#include "data/catalogue/Weapon.h"
#include "data/catalogue/Wear.h"
#include "economy/ShopCostHelper.h"
#include "engine/core/Log.h"
#include "engine/localisation/Localisation.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Pictures.h"
#include "foundation/Utils.h"
#include "profile/WeaponPartSlot.h"
#include "ui/framework/popups/MenuPopups.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/widgets/TimerPanel.h"
#include "ui/framework/windows/UIUtils.h"
#include "ui/shop/RarityView.h"
#include "ui/shop/bank/OfferViews.h"
#include "ui/shop/chests/ChestLooks.h"

namespace GameUI::Popups {

REGISTER(BankSetsPopupScrollItem)
REGISTER(BankSetsPopup)
REGISTER(BankSetPurchasedPopupItem)
REGISTER(BankSetPurchasedPopup)

using engine::Localisation;
using SetItem = Bank::BankSetPack::BankSetItem;
using Kind = Bank::BankSetPack::BankPackageItemType;

namespace {

// The parts that both kinds of cell draw alike. The defaults serve an offer cell whose item has no
// look.
struct Look {
  std::string NameTerm;
  engine::Ref<engine::Texture> Picture;
  ItemRarityType Rarity = ItemRarityType::Common;
};

// Empty for whatever isn't one of the three currencies, so callers also use it as a test for
// money.
std::optional<ShopCost::Currency> CurrencyOf(const SetItem& item) {
  static const std::map<Kind, ShopCost::Currency> CURRENCIES = {{Kind::VCUR, ShopCost::Currency::VCur},
                                                                {Kind::RCUR, ShopCost::Currency::RCur},
                                                                {Kind::PCUR, ShopCost::Currency::PVPCur}};
  const auto found = CURRENCIES.find(item.BankItemType);
  return found == CURRENCIES.end() ? std::nullopt : std::optional(found->second);
}

// Falls back to the small icon when the item has no big one.
engine::Ref<engine::Texture> BigPictureOf(const JexItem& item) {
  return item.IcoBig() ? item.IcoBig() : item.Ico();
}

// None for what is neither a currency nor in the catalogue.
std::optional<Look> LookOf(const SetItem& item, bool isWearBig) {
  // Currencies come first because they are drawn without a catalogue item; the check for one below
  // would turn them away.
  if (const std::optional<ShopCost::Currency> currency = CurrencyOf(item)) {
    return Look{Format("Gui/txt{0}_Name", *currency), ChestLooks::CurrencyPicture(NameOf(item.BankItemType)),
                ShopCostHelper::GetCurrencyRarity(*currency)};
  }
  if (!item.Item) {
    return std::nullopt;
  }
  Look look{item.Item->Name(), item.Item->Ico(), item.Item->RarityType()};
  if (const auto weapon = std::dynamic_pointer_cast<Weapon>(item.Item)) {
    // A weapon that includes a skin is shown by the skin's picture, but keeps its own name and
    // rarity.
    if (const auto skin = weapon->IncludedPartsSlot()[WeaponPart::Type::SKIN]) {
      look.Picture = BigPictureOf(*skin);
    }
  } else if (isWearBig || item.BankItemType == Kind::KILLSTREAK) {
    // Killstreaks get the big picture in both popups, other items only when the caller asks for
    // it.
    look.Picture = BigPictureOf(*item.Item);
  }
  return look;
}

const auto FILL_CELL = [](auto& cell, const SetItem& item) { cell.Fill(item); };

}  // namespace

// ---- before the purchase

void BankSetsPopupScrollItem::Fill(const SetItem& item) {
  const auto wear = std::dynamic_pointer_cast<Wear>(item.Item);
  const auto part = std::dynamic_pointer_cast<WeaponPart>(item.Item);
  // Only wear of a type reserved for skins counts as a suit. It gets the big picture and, further
  // down, the type term of a weapon skin.
  const bool isSuit = wear && PlayerAppearance::IsJexWearTypeReservedForSkin(wear->WearType());

  const Look look = LookOf(item, isSuit).value_or(Look());
  _tex->SetTexture(look.Picture);
  _nameLocLabel->SetTerm(look.NameTerm);
  UIUtils::SetLabelColorByRarityType(_nameLabel, look.Rarity);
  _rarityBackground->SetSpriteName(Format("BgSetsLabel{0}", look.Rarity));
  // A count of 1 leaves the label empty; 2 or more is written out.
  _countLabel->SetText(item.Count > 1 ? Vexil::Utils::GetMoneyFormattedStr(item.Count) : "");
  _blueprintBackground->SetActive(item.ItemType == JexItemType::BLUEPRINT);
  // The order matters: an owned item is marked as paid back whatever its kind, and a part must be
  // caught before the general case because its term also needs the part type.
  _itemLocType->SetTerm(item.IsOwned() ? "Bank/txtPaidBack"
                        : isSuit       ? "BankSets/type_WEAPON_PART_SKIN"
                        : part         ? Format("BankSets/type_{0}_{1}", item.BankItemType, part->PartType())
                                       : Format("BankSets/type_{0}", item.BankItemType));
  const bool fitsAny = part && !part->AllowedWeapons().empty();
  _belongLabel->Owner().SetActive(fitsAny);
  // Only the first allowed weapon is named, even when the part fits several. The test above keeps
  // front() from being called on an empty list.
  _belongLabel->SetText(fitsAny ? Localisation::Translate(part->AllowedWeapons().front()->Name()) : "");
}

void BankSetsPopup::Fill(const std::shared_ptr<Bank::BankSetPack>& pack) {
  _nameLocLabel->SetTerm(pack->BankPackNameTerm());
  _priceView->Fill(*pack);
  ShowWhileRunning(*_timerPanel, pack);
  // Below 1 the panel is hidden, so a text of "0%" isn't seen.
  _discounts_Panel->SetActive(pack->Discount() >= 1);
  _discount_1_Label->SetText(Format("{0}%", pack->Discount()));
  _list.Fill<BankSetsPopupScrollItem>(pack->Items(), FILL_CELL);
  _list.Reposition();
}

// ---- after it

void BankSetPurchasedPopupItem::Fill(const SetItem& item) {
  const auto wear = std::dynamic_pointer_cast<Wear>(item.Item);
  // All wear but masks asks for the big picture here, while the offer asks for it only for suits.
  const std::optional<Look> look = LookOf(item, wear && wear->WearType() != JexWearType::Masks);
  if (!look) {
    // Everything below reads the look, so a record without one has to end here.
    Owner().SetActive(false);
    return engine::Log::Error(Format("[BankSetPurchasedPopup.Fill] Unrecognised item type {0}", item.BankItemType));
  }
  _nameLabel->SetText(Localisation::Translate(look->NameTerm));
  UIUtils::SetLabelColorByRarityType(_nameLabel, look->Rarity);
  _iconTexture->SetTexture(look->Picture);
  // Other kinds never show a count, so 3 grenades read "x3", but 3 of some other item show only
  // the item.
  const bool isCounted = CurrencyOf(item) || item.BankItemType == Kind::GRENADE || item.BankItemType == Kind::BOOSTER;
  _countLabel->Owner().SetActive(isCounted && item.Count > 1);
  _countLabel->SetText("x" + Vexil::Utils::GetMoneyFormattedStr(item.Count));
  _rarityView->SetRarity(look->Rarity);
  // Money has no rarity flag, though its rarity still colours the name.
  _rarityView->SetVisibility(!CurrencyOf(item));
  // All wear shares one sprite; for the rest, the name of the kind is also the name of the sprite.
  _itemType->SetSpriteName(wear ? "FAKE_BLUEPRINT_MASK" : NameOf(item.BankItemType));
  _itemType->TakeNaturalSize();
}

void BankSetPurchasedPopup::ShowInMenu(const std::shared_ptr<Bank::BankSetPack>& pack) {
  // The pack is captured by its shared pointer, so it stays alive for as long as the function is
  // kept.
  MenuPopups::Show([pack] {
    const auto popup = PopupManager::Instance()->ShowPopup<BankSetPurchasedPopup>(PopupType::BankSetPurchasedPopup);
    popup->Fill(pack);
    return popup;
  });
}

void BankSetPurchasedPopup::Fill(const std::shared_ptr<Bank::BankSetPack>& pack) {
  _setPackTitle->SetTerm(pack->BankPackNameTerm());
  _gotLabel->SetTerm(pack->HasPaidBack() ? "Bank/txtYouGotAndCredits" : "Bank/txtYouGot");
  _list.Fill<BankSetPurchasedPopupItem>(pack->Received(), FILL_CELL);
  _list.Reposition();
}

}  // namespace GameUI::Popups

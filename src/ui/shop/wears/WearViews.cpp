/*
 * Shows wears in the shop: the cell in the list, the tab of a wear type and the panel that
 * describes the selection. Skins are kept apart by team, with Shirts for one and Pants for the
 * other, yet a single tab covers both. When no wear is selected, the panel stands for the default
 * skin of the team used last, and its name, state and warning all follow from that team's type.
 */
#include "ui/shop/wears/WearViews.h"

#include <cmath>

#include "battle/avatar/appearance/PlayerAppearance.h"
#include "data/catalogue/Wear.h"
#include "economy/UpgradesNotificationsManager.h"
#include "engine/text/Format.h"
#include "engine/ui/LocalisedLabel.h"
#include "profile/LocalUser.h"
#include "profile/NewlyAddedItemsManager.h"
#include "profile/UserKit.h"
#include "ui/shop/RarityView.h"
#include "ui/shop/bank/SellBlueprintsWindow.h"
#include "ui/shop/items/CharacteristicList.h"

namespace GameUI {

REGISTER(WearScrollListItem)
REGISTER(WearsTabButton)
REGISTER(WearInfoView)

namespace {

std::vector<CharacteristicList::Line> LinesOf(const Wear& wear) {
  using enum Additional::TextFormat;
  std::vector<CharacteristicList::Line> lines = {
      {"Gui/txtStatArmor", wear.Additional_Armor()},
      {"Gui/txtStatMovementSpeed", wear.Additional_MovementSpeed(), Percent},
      {"Gui/txtStatHeadshotProtection", wear.Additional_HeadshotProtection(), Percent},
      {"Gui/txtStatHealth", wear.Additional_Health()},
      {"Gui/txtStatGrenades", wear.Additional_Grenades()},
      {"Gui/txtStatExplosionProtection", wear.Additional_ExplosionProtection(), Percent},
      {"Gui/txtStatHeadDamage", wear.Additional_HeadDamage(), Percent},
      {"Gui/txtStatGrenadeDamage", wear.Additional_GrenadeDamage(), Percent},
      {"Gui/txtStatArmorPenetration", wear.Additional_ArmorPenetration()},
      {"Gui/txtStatDamageProtection", wear.Additional_DamageProtection()},
      {"Gui/txtStatMachineGunProtection", wear.Additional_MachineGunProtection(), Percent},
      {"Gui/txtStatSubMachineGunProtection", wear.Additional_SubMachineGunProtection(), Percent},
      {"Gui/txtStatGatlingGunProtection", wear.Additional_GatlingGunProtection(), Percent},
      {"Gui/txtStatShotgunProtection", wear.Additional_ShotgunProtection(), Percent},
      {"Gui/txtStatSniperRifleProtection", wear.Additional_SniperRifleProtection(), Percent}};
  // Rounds each value up, percentages included: 2.1 becomes 3 and 0.4 becomes 1, while -2.5
  // becomes -2.
  for (CharacteristicList::Line& line : lines) {
    line.Value = std::ceil(line.Value);
  }
  return lines;
}

}  // namespace

JexWearType ShownSkinType() {
  return PlayerAppearance::GetWearByTeam(PlayerAppearance::LastUsedTeam());
}

std::string DefaultSkinNameTerm(JexWearType type) {
  return Format("Gui/defaultWear_{0}", type);
}

void WearScrollListItem::Fill(const ItemRef& item) {
  ShopJexItemViewItem::Fill(item);
  auto& wear = dynamic_cast<Wear&>(*item);
  // The two skin types tell the team, so a wear of any other type shows neither icon.
  _swatIcon->SetActive(wear.WearType() == JexWearType::Shirts);
  _terrorIcon->SetActive(wear.WearType() == JexWearType::Pants);
  // Rarity is hidden for the types that are reserved for skins.
  _rarityView->SetVisibility(!PlayerAppearance::IsJexWearTypeReservedForSkin(wear.WearType()));
  FillLevel(wear);
  SetUpgradeItemState(UpgradesNotificationsManager::ExistWearUpgrade(item));
}

void WearScrollListItem::OnItemClicked() {
  ShopJexItemViewItem::OnItemClicked();
  UpgradesNotificationsManager::RemoveInspectedWearUpgrade(ItemModel());
  // Cleared by hand, as the mark is otherwise worked out only in Fill.
  SetUpgradeItemState(false);
}

bool WearsTabButton::Holds(JexWearType type) const {
  // The Shirts tab also takes Pants, so both teams' skins are found there. It does not work the
  // other way round: a Pants tab would take no Shirts.
  return type == _wt || (_wt == JexWearType::Shirts && type == JexWearType::Pants);
}

void WearsTabButton::CountNews() {
  // The cast relies on the list below holding only items of the WEAR type; anything else would
  // throw.
  const auto isMine = [this](const auto& item) { return Holds(dynamic_cast<Wear&>(*item).WearType()); };
  SetNewItemNotificationsCount(
      NewlyAddedItemsManager::GetCount(NewlyAddedItemsManager::GetNewItemsOfType(JexItemType::WEAR), isMine));
}

std::string WearInfoView::EmptyItemNameTerm() const {
  return DefaultSkinNameTerm(ShownSkinType());
}

WearInfoView::States WearInfoView::DetermineStates() const {
  if (ItemModel()) {
    return EquipmentBaseInfoView::DetermineStates();
  }
  // The default skin is no item, so its state is derived from the kit: it counts as equipped
  // exactly when no skin of the shown type is dressed. With one dressed, the default skin is
  // unequipped.
  const bool hasSkin = LocalUser::SelectedKit()->View().IsTypeDressed(ShownSkinType());
  return {.Equipped = !hasSkin, .Unequipped = hasSkin};
}

void WearInfoView::FillCharacteristics() {
  // Null for the default skin, which then gets an empty list of characteristics.
  const auto wear = std::dynamic_pointer_cast<Wear>(ItemModel());
  _characteristics->Fill(wear ? LinesOf(*wear) : std::vector<CharacteristicList::Line>(), false);
  // The wear's own type goes first, since the player may look at a skin of the team that he did
  // not use last.
  const JexWearType type = wear ? wear->WearType() : ShownSkinType();
  // The warning appears for skin types only, the default skin included, and stays hidden for a
  // wear that is still locked.
  _skinTypeWarningLocLabel->Owner().SetActive(PlayerAppearance::IsJexWearTypeReservedForSkin(type) &&
                                              !(wear && wear->IsLocked()));
  _skinTypeWarningLocLabel->SetTerm(type == JexWearType::Shirts ? "Gui/txtAvailableSkinCTTip"
                                                                : "Gui/txtAvailableSkinTerTip");
  _sellBlueprintBtn->Fill(wear);
}

}  // namespace GameUI

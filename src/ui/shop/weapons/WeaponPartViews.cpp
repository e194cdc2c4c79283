/*
 * Supplies the pieces of the weapon part window: the cell of a part, the tabs by part type and the
 * panel that describes the selection. The panel has to know the weapon and the part type through
 * Init before it describes anything, because an empty selection brings no part that could tell
 * them. A skin cell takes its weapon from the window above it instead.
 */
#include "ui/shop/weapons/WeaponPartViews.h"

#include <cmath>

#include "engine/localisation/Localisation.h"
#include "engine/text/Format.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Pictures.h"
#include "profile/NewlyAddedItemsManager.h"
#include "profile/WeaponPartSlot.h"
#include "ui/shop/items/CharacteristicList.h"
#include "ui/shop/items/ItemStateViews.h"
#include "ui/shop/weapons/OpenWeaponPartsPanel.h"
#include "ui/shop/weapons/WeaponPartWindow.h"
#include "ui/shop/weapons/WeaponPicture.h"

namespace GameUI {

REGISTER(WeaponPartItem)
REGISTER(WeaponPartFilterButton)
REGISTER(WeaponPartsFilterPanel)
REGISTER(WeaponPartInfoPanel)

namespace {

std::vector<CharacteristicList::Line> LinesOf(const WeaponPart& part, const Weapon& weapon) {
  using enum Additional::TextFormat;
  // Aiming time is listed for sniper rifles only; any other weapon gets 0 on that line.
  const bool takesAim = weapon.WeaponType() == WeaponType::SNIPER_RIFLE;
  // The part gives a percentage, and the list shows rounds, rounded up: 15 percent of 90 rounds is
  // 13.5 and shows as 14.
  const float addedRounds =
      std::ceil(static_cast<float>(weapon.TotalAmmo()) * static_cast<float>(part.AmmoTotalPercent()) / 100);
  return {{"Gui/txtStatDamage", part.DamagePercent(), Percent},
          {"Gui/txtStatAccuracy", part.AccuraryPoint(), Percent},
          {"Gui/txtStatFirerate", part.FireratePercent(), Percent},
          {"Gui/txtStatZoom", part.ZoomPoint(), MultiplyingFactor},
          {"Gui/txtStatReload", part.ReloadTimePercent(), Percent},
          {"Gui/txtStatRange", part.RangePoint(), Meters},
          {"Gui/txtStatDamageAtDistance", part.DamageAtDistancePercent(), Percent},
          {"Gui/txtStatPrecisionInMotion", part.PrecisionInMotionPercent(), Percent},
          {"Gui/txtStatMagazine", static_cast<float>(part.AdditionalAmmo())},
          {"Gui/txtStatAmmo", addedRounds},
          {"Gui/txtStatArmorPenetration", part.ArmorPenetration()},
          {"Gui/txtStatAimingTime", takesAim ? part.AimingTime() : 0, Percent},
          {"Gui/txtStatHeadDamage", part.HeadDamage(), Percent},
          {"Gui/txtStatMovementSpeed", part.MovementSpeed(), Percent},
          {"Gui/txtStatAntiRadar", part.IsInvisibleForRadar() ? 1.0f : 0.0f, std::nullopt}};
}

}  // namespace

void WeaponPartItem::Fill(const ItemRef& item) {
  ShopJexItemViewItem::Fill(item);
  if (const auto& part = dynamic_cast<const WeaponPart&>(*item); part.PartType() == WeaponPart::Type::SKIN) {
    // Replaces the picture that the base class has set. The cell must sit under a WeaponPartWindow
    // that already has its weapon, as neither is checked here.
    _tex->SetTexture(PictureOf(*GetInParents<WeaponPartWindow>()->CurrentWeapon(), part));
  }
}

void WeaponPartItem::FillNameLabel(const std::string& term) {
  const bool isTranslated = engine::Localisation::HasTerm(term);
  _nameLoc->SetTerm(isTranslated ? term : "");
  if (!isTranslated) {
    _nameLabel->SetText(ItemModel()->SystemName());
  }
}

void WeaponPartsFilterPanel::Fill(const Weapon& weapon, WeaponPart::Type selected) {
  for (const engine::Ref<WeaponPartFilterButton>& tab : Tabs<WeaponPartFilterButton>()) {
    // A tab whose type the weapon does not take is switched off, though its count is still set.
    tab->SetState(TakesPartsOf(weapon, tab->PartType()));
    tab->SetNewItemNotificationsCount(
        NewlyAddedItemsManager::WeaponHelper::GetNewWeaponPartsCountForWeapon(tab->PartType(), weapon.ItemID()));
  }
  SelectTypeTab(FindTab(&WeaponPartFilterButton::PartType, selected));
}

void WeaponPartInfoPanel::InitCallbacks(const ItemActions& actions) {
  EquipmentBaseInfoView::InitCallbacks(actions);
  // The action is copied into the lambda because it runs later, when the referenced set of actions
  // may be gone.
  _emptyStateView->InitCallbacks([equip = actions.Equip] { ItemActions::Run(equip, nullptr); });
}

void WeaponPartInfoPanel::Init(std::shared_ptr<Weapon> weapon, WeaponPart::Type type) {
  _currentWeapon = std::move(weapon);
  _currentWpnPartType = type;
}

std::string WeaponPartInfoPanel::EmptyItemNameTerm() const {
  // The type comes from Init, since this name is asked for when there is no part.
  return Format("Gui/txtWithoutItem_{0}", _currentWpnPartType);
}

void WeaponPartInfoPanel::FillCharacteristics() {
  const auto part = std::dynamic_pointer_cast<WeaponPart>(ItemModel());
  _emptyStateView->SetState(!part);
  // Handed over as a function, so it reads the slot when it is called and not at the time of
  // filling.
  _emptyStateView->Fill([this] { return _currentWeapon->PartSlot().IsSet(_currentWpnPartType); });
  // Compares the very objects: the note says "equipped" only if this weapon's slot holds the
  // described part. It picks the wording alone; a part on no weapon gets the other term too.
  const bool isHere = part && _currentWeapon->PartSlot()[_currentWpnPartType] == part;
  _equippedNote->SetTerm(isHere ? "Gui/txtEquipped" : "Gui/txtOnAnotherWeapon");
  _empty->SetActive(
      !_characteristics->Fill(part ? LinesOf(*part, *_currentWeapon) : std::vector<CharacteristicList::Line>(), true));
  // Needs all three: no part selected, a sniper rifle, and the optic type.
  _sniperEmptyNotification->SetActive(!part && _currentWeapon->WeaponType() == WeaponType::SNIPER_RIFLE &&
                                      _currentWpnPartType == WeaponPart::Type::OPTIC);
}

}  // namespace GameUI

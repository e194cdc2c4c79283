/*
 * Draws one kit as locked with its price, as selected, or as merely bought. Fill stores the kit
 * and the weapon type, then UpdateView works out the state from the kit and from the selection
 * held by LocalUser. A click goes to the callback first and is then counted in the analytics.
 */
#include "ui/shop/kits/UIKitViewItem.h"

#include "data/catalogue/Weapon.h"
#include "data/config/Configuration.h"
#include "engine/text/Format.h"
#include "engine/ui/Label.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Pictures.h"
#include "platform/analytics/Analytic.h"
#include "profile/LocalUser.h"
#include "profile/UserKit.h"
#include "profile/UserKitsController.h"
#include "ui/shop/BigPriceView.h"

namespace GameUI {

REGISTER(UIKitViewItem)

namespace {

// Any number but 3 and 4 gets the price of the second kit.
std::optional<ShopCost> PriceOfKit(int slot) {
  if (slot == 3) {
    return Configuration::ThirdUserKitSlotPrice();
  }
  return slot == 4 ? Configuration::FourthUserKitSlotPrice() : Configuration::SecondUserKitSlotPrice();
}

}  // namespace

void UIKitViewItem::Fill(std::shared_ptr<UserKit> kit, WeaponSlot::SlotType slotToShow) {
  _kitModel = std::move(kit);
  _wpnSlotToShow = slotToShow == WeaponSlot::SlotType::None ? WeaponSlot::SlotType::Main : slotToShow;
  UpdateView();
}

void UIKitViewItem::UpdateView() {
  const bool isLocked = _kitModel->IsEmpty();
  // Compares pointers, so the cell must hold the very object that the controller has as selected,
  // not an equal copy.
  const bool isSelected = !isLocked && _kitModel == LocalUser::KitsCtrl()->SelectedKit();
  _lockedState->SetActive(isLocked);
  _unlockedStateObj->SetActive(!isLocked);
  _unselectedState->SetActive(!isLocked && !isSelected);
  _selectedState->SetActive(isSelected);
  _kitNumLocParams->Set("number", std::to_string(_kitModel->Slot()));
  _kitNumLabel->SetColour(isSelected ? _kitNumSelectedColor : _kitNumColor);
  if (isLocked) {
    _priceView->FillWithInGameCurrency(PriceOfKit(_kitModel->Slot()), false, true);
    // A locked kit stops here, before its weapon is looked up; the number above is set for both
    // kinds.
    return;
  }
  const std::shared_ptr<Weapon> weapon = _kitModel->WeaponSlot()[_wpnSlotToShow];
  _wpnSprite->Owner().SetActive(weapon != nullptr);
  _wpnSprite->SetColour(isSelected ? _wpnSpriteColor : engine::Colour(1, 1, 1, 1));
  _wpnSprite->SetSpriteName(weapon ? weapon->ModelName() : "");
  _kitNameLocLabel->SetTerm(weapon ? weapon->Name() : "");
}

void UIKitViewItem::OnItemClicked() {
  if (_onItemClicked) {
    _onItemClicked(*this);
  }
  // Kit 3 is sent as "UKT3", whether or not a callback is set.
  Vexil::Analytic::Analytic::ClickMap("E", Format("UKT{0}", _kitModel->Slot()));
}

}  // namespace GameUI

/*
 * Fills the description of a weapon and sets its values against those of the weapon in the same
 * slot of the selected kit. FillCharacteristics picks that other weapon and drops it when it is
 * the same one or can't be compared. Points adds the parts to the basic values, and FillBars turns
 * two such sets into bars with differences. With nothing to compare, the weapon is measured
 * against itself, so the differences are 0 and their panels hide.
 */
#include "ui/shop/weapons/WeaponInfo.h"

#include <cmath>

#include "battle/weapons/WeaponTypeHelper.h"
#include "economy/ShopManager.h"
#include "engine/text/Format.h"
#include "engine/ui/LocalisedLabel.h"
#include "profile/LocalUser.h"
#include "profile/UserKit.h"
#include "profile/WeaponPartSlot.h"
#include "ui/shop/bank/SellBlueprintsWindow.h"
#include "ui/shop/items/Characteristics.h"
#include "ui/shop/upgrades/UpgradePanels.h"
#include "ui/shop/weapons/OpenWeaponPartsPanel.h"

namespace GameUI {

REGISTER(WeaponPowerDiffPanel)
REGISTER(WeaponInfo)

namespace {

// The full length of the speed bar, which is used for close combat weapons alone.
constexpr float MAX_MOVEMENT_SPEED = 20;

bool IsKnife(const Weapon& weapon) {
  return WeaponTypeHelper::IsCloseCombatWeapon(weapon.WeaponType());
}

// With its parts.
struct Points {
  // Parts add points to power, accuracy and range, but a percentage to the fire rate. Rounding up
  // comes after the sum: 40.2 with 3.5 from the parts is 43.7 and becomes 44.
  explicit Points(const Weapon& weapon)
      : Power(std::ceil(weapon.Power() + weapon.PartSlot().TotalPowerPoints())),
        Accuracy(std::ceil(weapon.Accurary() + weapon.PartSlot().TotalAccuraryPoints())),
        Firerate(std::ceil(Weapon::GetTotalPointsValue(weapon.Firerate(), weapon.PartSlot().TotalFireratePercent()))),
        Range(std::ceil(weapon.Range() + weapon.PartSlot().TotalRangePoints())) {}

  float Power;
  float Accuracy;
  float Firerate;
  float Range;
};

// A maximum of 0 hides it.
void FillBar(const WeaponInfo::Bar& bar, float value, float max, float difference) {
  bar.Slider->Fill(value, max);
  // The cast cuts the fraction off towards 0. A difference of 2.8 is shown as +2, and one of -0.6
  // becomes 0 and hides the panel.
  bar.Diff->Fill(static_cast<int>(difference));
}

}  // namespace

void WeaponPowerDiffPanel::Fill(int value) {
  Owner().SetActive(value != 0);
  _valueLabel->SetColour(value < 0 ? _negativeColor : _positiveColor);
  // A negative number brings its own minus, so a sign is added to the others only.
  _valueLabel->SetText(Format(value < 0 ? "{0}" : "+{0}", value));
}

void WeaponInfo::InitCallbacks(const ItemActions& actions) {
  EquipmentBaseInfoView::InitCallbacks(actions);
  // The item is asked for when the button is used, so the upgrade goes to the weapon shown at that
  // moment and not to the one present when the callbacks were set.
  _upgradePanelView->InitCallbacks([this, upgrade = actions.Upgrade] { ItemActions::Run(upgrade, ItemModel()); });
}

void WeaponInfo::FillCharacteristics() {
  const auto weapon = std::dynamic_pointer_cast<Weapon>(ItemModel());
  std::shared_ptr<Weapon> other = LocalUser::SelectedKit()->WeaponSlot()[weapon->Slot()];
  // A weapon that is itself in the kit would only be compared with itself, so the label that names
  // the other one is hidden as well.
  if (other && (other == weapon || !other->CanCompareWith(*weapon))) {
    other = nullptr;
  }
  FillBars(*weapon, other.get());
  FillAmmo(*weapon);
  for (const engine::Ref<ImpactCharacteristicItem>& impact : _impactItems) {
    impact->SetVisibility(!weapon->IsLocked() && weapon->AdditionalValues().HasImpactType(impact->Type()));
  }
  _compareWithParamsLabel->Owner().SetActive(other && !IsKnife(*other));
  _compareWithParamsLabel->Set("weapon", other ? other->Name() : "", other != nullptr);
  _maxPowerLabel->Owner().SetActive(weapon->Power() != weapon->MaxPower());
  _maxPowerLabel->Set("VALUE", Format("{0}", weapon->MaxPower()));

  _wpnPartsPanel->Owner().SetActive(weapon->IsBuyed() || weapon->IsUsedByLocalUser());
  _wpnPartsPanel->Fill(weapon);
  _upgradePanelView->Fill(weapon.get());
  _sellBlueprintBtn->Fill(weapon);
}

void WeaponInfo::FillBars(const Weapon& weapon, const Weapon* other) {
  const Weapon& compared = other != nullptr ? *other : weapon;
  const Points own(weapon);
  const Points others(compared);
  const auto& max = ShopManager::Instance().MaxItemsCharacteristics().GetWeaponsValues(weapon.WeaponType());
  const bool isKnife = IsKnife(weapon);
  // Power alone is compared without the parts.
  FillBar(_power, own.Power, max.MaxPowerPoints, weapon.Power() - compared.Power());
  // For close combat the maximum of 0 hides accuracy, fire rate and range, which leaves power and
  // speed. For other weapons it hides the speed alone.
  FillBar(_accuracy, own.Accuracy, isKnife ? 0 : max.MaxAccuraryPoints, own.Accuracy - others.Accuracy);
  FillBar(_firerate, own.Firerate, isKnife ? 0 : max.MaxFireratePoints, own.Firerate - others.Firerate);
  FillBar(_range, own.Range, isKnife ? 0 : max.MaxRangePoints, own.Range - others.Range);
  FillBar(_movementSpeed, weapon.MoveSpeed(), isKnife ? MAX_MOVEMENT_SPEED : 0,
          weapon.MoveSpeed() - compared.MoveSpeed());
}

void WeaponInfo::FillAmmo(const Weapon& weapon) {
  const auto rounds = [&weapon](float addedPercent) {
    return static_cast<int>(
        std::ceil(Weapon::GetTotalPointsValue(static_cast<float>(weapon.TotalAmmo()), addedPercent)));
  };
  _ammoLabel->SetContainerState(!IsKnife(weapon));
  const float added = weapon.PartSlot().TotalAmmoTotalPercent();
  const int loaded = weapon.LoadedAmmoWith(added);
  // The label takes the loaded rounds, the rest and the largest total that parts can give. If the
  // total with the present parts is 120 and 30 are loaded, the first two are 30 and 90.
  _ammoLabel->Fill(loaded, rounds(added) - loaded, rounds(weapon.MaxGivenTotalAmmoPercentByWeaponPart()));
}

}  // namespace GameUI

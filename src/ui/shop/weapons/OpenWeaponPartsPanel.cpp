/*
 * Fills the buttons for the kinds of weapon parts from one weapon and then lays them out again. A
 * button shows whether its kind fits, whether such a part is on and how many new ones there are.
 * It keeps the weapon and hands it to the window of parts when clicked, so it has to be filled
 * before the first click.
 */
#include "ui/shop/weapons/OpenWeaponPartsPanel.h"

#include "engine/ui/Grid.h"
#include "engine/ui/Pictures.h"
#include "profile/NewlyAddedItemsManager.h"
#include "profile/WeaponPartSlot.h"
#include "ui/framework/widgets/SmallNotificationView.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/shop/weapons/WeaponPartWindow.h"

namespace GameUI {

REGISTER(OpenWeaponPartWinBtn)
REGISTER(OpenWeaponPartsPanel)

bool TakesPartsOf(const Weapon& weapon, WeaponPart::Type type) {
  return std::ranges::count(weapon.PossibleParts(), type, &WeaponPart::PartType) > 0;
}

void OpenWeaponPartWinBtn::Fill(const std::shared_ptr<Weapon>& weapon) {
  _weapon = weapon;
  Owner().SetActive(TakesPartsOf(*weapon, _partType));
  const bool isEquipped = weapon->PartSlot().IsSet(_partType);
  _sprite->SetColour(isEquipped ? _activeColor : _inactiveColor);
  _activeBg->SetActive(isEquipped);
  _newItemNotificationView->SetCount(
      NewlyAddedItemsManager::WeaponHelper::GetNewWeaponPartsCountForWeapon(_partType, weapon->ItemID()));
}

void OpenWeaponPartWinBtn::OnClicked() {
  WindowsManager::Instance()->Show(WindowType::WeaponParts).Cast<WeaponPartWindow>()->Init(_weapon, _partType);
}

void OpenWeaponPartsPanel::Fill(const std::shared_ptr<Weapon>& weapon) {
  for (const engine::Ref<OpenWeaponPartWinBtn>& button : _btns) {
    button->Fill(weapon);
  }
  // Filling switches buttons on and off, so the grid is arranged once they have all been filled.
  _grid->Reposition();
}

}  // namespace GameUI

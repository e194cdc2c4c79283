#pragma once

class BaseWeaponViewController;
class WeaponPartSlot;

namespace GameUI {

// The model shows these parts and no others, on the layer of the stage. What it shows already stays.
void ShowWeaponParts(BaseWeaponViewController& view, const WeaponPartSlot& parts);

}  // namespace GameUI

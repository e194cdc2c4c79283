#pragma once

#include <vector>

#include "engine/math/Colour.h"
#include "ui/shop/items/EquipmentBaseInfoView.h"

class Weapon;
namespace engine {
class LocalisedParams;
}

namespace GameUI {

class ImpactCharacteristicItem;
class ItemCharacteristicAmmoLabel;
class ItemCharacteristicSlider;
class OpenWeaponPartsPanel;
class SellBlueprintsBtn;
class UpgradePanelBase;

// "+12" or "-3" in the colour of its sign; hidden for 0.
class WeaponPowerDiffPanel : public engine::Component {
 public:
  void Fill(int value);

 private:
  engine::Ref<engine::Label> _valueLabel;
  engine::Colour _positiveColor = engine::Colour::FromBytes(0x5F, 0xCD, 0x0D);
  engine::Colour _negativeColor = engine::Colour::FromBytes(0xE5, 0x36, 0x22);

  COMPONENT(WeaponPowerDiffPanel, engine::Component)
  FIELDS(_valueLabel, _positiveColor, _negativeColor)
};

// Describes a weapon with its parts, and compares it with that of the kit when both are of one type.
class WeaponInfo : public EquipmentBaseInfoView {
 public:
  struct Bar {
    engine::Ref<ItemCharacteristicSlider> Slider;
    engine::Ref<WeaponPowerDiffPanel> Diff;
    FIELDS(Slider, Diff)
  };

  void InitCallbacks(const ItemActions& actions) override;

 protected:
  void FillCharacteristics() override;

 private:
  // The other one may be none.
  void FillBars(const Weapon& weapon, const Weapon* other);
  void FillAmmo(const Weapon& weapon);

  Bar _power;
  Bar _accuracy;
  Bar _firerate;
  Bar _range;
  Bar _movementSpeed;
  engine::Ref<ItemCharacteristicAmmoLabel> _ammoLabel;
  std::vector<engine::Ref<ImpactCharacteristicItem>> _impactItems;
  engine::Ref<engine::LocalisedParams> _compareWithParamsLabel;
  engine::Ref<engine::LocalisedParams> _maxPowerLabel;  // what upgrades lead to
  engine::Ref<OpenWeaponPartsPanel> _wpnPartsPanel;
  engine::Ref<UpgradePanelBase> _upgradePanelView;
  engine::Ref<SellBlueprintsBtn> _sellBlueprintBtn;

  COMPONENT(WeaponInfo, EquipmentBaseInfoView)
  FIELDS(_power, _accuracy, _firerate, _range, _movementSpeed, _ammoLabel, _impactItems, _compareWithParamsLabel,
         _maxPowerLabel, _wpnPartsPanel, _upgradePanelView, _sellBlueprintBtn)
};

}  // namespace GameUI

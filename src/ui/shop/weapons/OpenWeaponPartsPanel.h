#pragma once

#include "data/catalogue/Weapon.h"
#include "engine/core/Component.h"
#include "engine/math/Colour.h"

class SmallNotificationView;
namespace engine {
class Grid;
class SpriteWidget;
}  // namespace engine

namespace GameUI {

// Opens the window of parts on one kind. It is lit while the weapon has such a part on.
class OpenWeaponPartWinBtn : public engine::Component {
 public:
  WeaponPart::Type PartType() const { return _partType; }
  // Hidden when no part of its kind fits.
  void Fill(const std::shared_ptr<Weapon>& weapon);
  void OnClicked();

 private:
  WeaponPart::Type _partType = WeaponPart::Type::NONE;
  engine::Ref<engine::SpriteWidget> _sprite;
  engine::Ref<engine::Object> _activeBg;
  engine::Ref<SmallNotificationView> _newItemNotificationView;
  engine::Colour _activeColor = engine::Colour::White();
  engine::Colour _inactiveColor = engine::Colour::FromBytes(0x94, 0x9E, 0xA9);
  std::shared_ptr<Weapon> _weapon;

  COMPONENT(OpenWeaponPartWinBtn, engine::Component)
  FIELDS(_partType, _sprite, _activeBg, _newItemNotificationView, _activeColor, _inactiveColor)
  METHODS(OnClicked)
};

class OpenWeaponPartsPanel : public engine::Component {
 public:
  void Fill(const std::shared_ptr<Weapon>& weapon);

 private:
  engine::Ref<engine::Grid> _grid;
  std::vector<engine::Ref<OpenWeaponPartWinBtn>> _btns;

  COMPONENT(OpenWeaponPartsPanel, engine::Component)
  FIELDS(_grid, _btns)
};

bool TakesPartsOf(const Weapon& weapon, WeaponPart::Type type);

}  // namespace GameUI

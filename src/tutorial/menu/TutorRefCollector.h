#pragma once

#include <vector>

#include "engine/core/Object.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widget.h"

namespace Tutorial::Menu {

NAMED_ENUM(TutorGOType, None = 0, OpenEquipmentWindowButton = 1, OpenMainWeaponsWindowButton = 2,
           OpenUpgradeWeaponPopupButton = 3, OpenArmorsWindowButton = 5, OpenUpgradeArmorWindowButton = 6,
           UpgradeArmorButton = 7, FastBattleBtn = 8)

// A control of the menu that a step may lead to.
class MenuTutorialButtonToClone : public engine::Component {
 public:
  TutorGOType Type() const { return _type; }
  const engine::Ref<engine::Button>& Button() const { return _btn; }
  // What the arrow points at.
  const engine::Ref<engine::Widget>& MainWidget() const { return _mainWidget; }

 private:
  TutorGOType _type = TutorGOType::None;
  engine::Ref<engine::Button> _btn;
  engine::Ref<engine::Widget> _mainWidget;

  COMPONENT(MenuTutorialButtonToClone, engine::Component)
  FIELDS(_type, _btn, _mainWidget)
};

// All of them in the menu scene.
class TutorRefCollector : public engine::Component {
 public:
  // The first; none, and reported, when there is none.
  engine::Ref<MenuTutorialButtonToClone> GetRef(TutorGOType type) const;

 private:
  std::vector<engine::Ref<MenuTutorialButtonToClone>> _tutorialObjects;

  COMPONENT(TutorRefCollector, engine::Component)
  FIELDS(_tutorialObjects)
};

}  // namespace Tutorial::Menu

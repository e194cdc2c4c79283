#pragma once

#include "battle/hud/BattleTypes.h"
#include "engine/core/Object.h"

namespace GameUI::Battle::HUD {

// The base of the HUD's parts. The layout editor takes all of them off its copy of the HUD.
class BaseHUDObject : public engine::Component {
 public:
  // The editor's copy loses the whole object, not only the component.
  bool DestroyObjectAfterComponentDeleting() const { return _destroyObjectAfterComponentDeleting; }

 private:
  bool _destroyObjectAfterComponentDeleting = false;

  COMPONENT(BaseHUDObject, engine::Component)
  FIELDS(_destroyObjectAfterComponentDeleting)
};

}  // namespace GameUI::Battle::HUD

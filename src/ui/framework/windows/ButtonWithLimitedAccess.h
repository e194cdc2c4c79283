#pragma once

#include "engine/core/Component.h"

namespace engine {
class Button;
class LocalisedParams;
}  // namespace engine

namespace GameUI::AccessLimition {

// A button to what opens at some level. AccessLimiter knows the level.
class ButtonWithLimitedAccess : public engine::Component {
 public:
  void SetLockState(bool isLocked);
  // Shown while it is locked.
  void FillAccessMinLevel(int minLevelToAccess);

 private:
  engine::Ref<engine::Object> _unlockStateGO;
  engine::Ref<engine::Object> _lockStateGO;
  engine::Ref<engine::Button> _btnComp;
  engine::Ref<engine::LocalisedParams> _minAccessLvlParams;

  COMPONENT(ButtonWithLimitedAccess, engine::Component)
  FIELDS(_unlockStateGO, _lockStateGO, _btnComp, _minAccessLvlParams)
};

}  // namespace GameUI::AccessLimition

#pragma once

#include "ui/framework/windows/UIHover.h"

namespace GameUI {

// The figures behind the head's experience bar. The tap that closes it does nothing else.
class MainMenuExperienceInfo : public UIHover {
 protected:
  void OnHoverEnabled() override;
  void OnHoverDisabled() override;

 private:
  engine::Ref<engine::Label> _valueLabel;

  COMPONENT(MainMenuExperienceInfo, UIHover)
  FIELDS(_valueLabel)
};

}  // namespace GameUI

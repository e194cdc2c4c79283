#pragma once

#include "ui/framework/windows/TabView.h"

namespace GameUI::Old {

// By what the servers know the player and his device. Of tokens it tells only whether there is one.
class DebugInfo : public TabView {
 protected:
  void OnEnabled() override;

 private:
  engine::Ref<engine::Label> userIDLabel;
  engine::Ref<engine::Label> userNameLabel;
  engine::Ref<engine::Label> didLabel;
  engine::Ref<engine::Label> duiLabel;
  engine::Ref<engine::Label> reguidLabel;
  engine::Ref<engine::Label> regtokenLabel;
  engine::Ref<engine::Label> playerIDLabel;
  engine::Ref<engine::Label> googleTokenLabel;

  COMPONENT(DebugInfo, TabView)
  FIELDS(userIDLabel, userNameLabel, didLabel, duiLabel, reguidLabel, regtokenLabel, playerIDLabel, googleTokenLabel)
};

}  // namespace GameUI::Old

#pragma once

#include "ui/framework/popups/PopupInfo.h"

namespace GameUI {

// Holds the popups of one priority, and gives them the panel to anchor to.
class PopupLayer : public engine::Component {
 public:
  PopupPriority LayerType() const { return _layertype; }
  void AddPopup(PopupInfo& popup);
  // Lays the panel out anew, and gives it to all popups again.
  void PrepareAnchorsToUse();
  void SetState(bool active);

 protected:
  void OnEnabled() override;
  void OnPaused(bool paused) override;
  void OnFocused(bool focused) override;

 private:
  void PrepareLater();
  engine::Routine PrepareInNextFrame();

  PopupPriority _layertype = PopupPriority::Low;
  engine::Ref<engine::Panel> _panel;
  engine::RoutineHandle _waiting;

  COMPONENT(PopupLayer, engine::Component)
  FIELDS(_layertype, _panel)
};

}  // namespace GameUI

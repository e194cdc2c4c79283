#pragma once

#include "ui/framework/popups/PopupInfo.h"

namespace GameUI {

// Holds the popups of one priority, and gives them the panel to anchor to.
class PopupLayer : public engine::Component {
 public:
  PopupPriority LayerType() const { return _layertype; }
  // The one most recently added.
  const engine::Ref<PopupInfo>& LastPopup() const { return _lastPopup; }
  void AddPopup(PopupInfo& popup);
  // Those that aren't closed, shown or not.
  int ActivePopupsCount() const;
  // Lays the panel out anew, and gives it to all popups again.
  void PrepareAnchorsToUse();
  void SetState(bool active);

 protected:
  void OnEnabled() override;
  void OnPaused(bool paused) override;
  void OnFocused(bool focused) override;

 private:
  std::vector<engine::Ref<PopupInfo>> AllPopups() const;
  void PrepareLater();
  engine::Routine PrepareInNextFrame();

  PopupPriority _layertype = PopupPriority::Low;
  engine::Ref<engine::Panel> _panel;
  engine::Ref<PopupInfo> _lastPopup;
  engine::RoutineHandle _waiting;

  COMPONENT(PopupLayer, engine::Component)
  FIELDS(_layertype, _panel)
};

}  // namespace GameUI

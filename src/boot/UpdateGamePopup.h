#pragma once

#include "ui/framework/popups/PopupInfo.h"

namespace engine {
class Widget;
}

namespace GameUI::Popups {

// The server asks for a newer game: there is no way on but to the store.
class UpdateGamePopup : public PopupInfo {
 public:
  void ProceedPressed();

 protected:
  void OnParentPanelSet(const engine::Ref<engine::Panel>& panel) override;

 private:
  engine::Ref<engine::Widget> _container;

  COMPONENT(UpdateGamePopup, PopupInfo)
  FIELDS(_container)
  METHODS(ProceedPressed)
};

}  // namespace GameUI::Popups

/*
 * Opens the store page, whose address is the deployment's StorePage followed by the package ID,
 * and fits the container to the width of the parent panel.
 */
#include "boot/UpdateGamePopup.h"

#include "engine/core/App.h"
#include "engine/ui/Panel.h"
#include "network/web/Deployment.h"

namespace GameUI::Popups {

REGISTER(UpdateGamePopup)

void UpdateGamePopup::ProceedPressed() {
  engine::App::OpenUrl(Deployment::Current().StorePage + engine::App::PackageId());
}

void UpdateGamePopup::OnParentPanelSet(const engine::Ref<engine::Panel>& panel) {
  PopupInfo::OnParentPanelSet(panel);
  _container->SetWidth(static_cast<int>(panel->Width()));
}

}  // namespace GameUI::Popups

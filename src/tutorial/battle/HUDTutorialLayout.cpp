/*
 * Walks the descendants of the HUD object and destroys, switches off or leaves each HUD part as
 * its marker says; a part without a marker is switched off.
 */
#include "tutorial/battle/HUDTutorialLayout.h"

#include "battle/hud/BaseHUDObject.h"

namespace GameUI::Battle::HUD::Tutorial {

REGISTER(HUDTutorialObject)

void HUDTutorialLayout::Prepare() const {
  for (const engine::Ref<BaseHUDObject>& part : _hudObj->GetAllInDescendants<BaseHUDObject>(true)) {
    // The root is skipped, since switching it off would hide the whole HUD.
    if (!part || &part->Owner() == _hudObj.Get()) {
      continue;
    }
    const engine::Ref<engine::Object> object = part->Owner();
    const engine::Ref<HUDTutorialObject> marker = object->Get<HUDTutorialObject>();
    if (marker && marker->MustBeDestroyedForTutor) {
      engine::Destroy(object);
    } else if (!marker || marker->MustBeDisabledForTutor) {
      object->SetActive(false);
    }
  }
}

}  // namespace GameUI::Battle::HUD::Tutorial

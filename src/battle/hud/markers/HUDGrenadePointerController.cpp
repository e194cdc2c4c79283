/*
 * Shows markers for grenades on top of the pool: a marker is taken by grenade id, given its
 * picture and then enabled. Later calls find it by the same id to show or hide it.
 */
#include "battle/hud/markers/HUDGrenadePointerController.h"

#include <algorithm>

#include "engine/ui/Pictures.h"
#include "ui/framework/windows/UIUtils.h"

namespace GameUI::Battle::HUD {

REGISTER(HUDGrenadeUIPointerWrapper)
REGISTER(HUDGrenadePointerController)

void HUDGrenadeUIPointerWrapper::SetGrenade(const std::string& grenadeSystemName) {
  const auto found = std::ranges::find(_grenadeSpriteViewData, grenadeSystemName, &GrenadeViewData::_systemName);
  // An unlisted name falls back to a nameless white entry. Both setters run even then, since a
  // pooled marker may still carry the picture and tint of its last grenade.
  const GrenadeViewData view = found == _grenadeSpriteViewData.end() ? GrenadeViewData{} : *found;
  _grenadeSprite->SetSpriteName(
      view._systemName.empty() ? "" : "IconWhite_" + UIUtils::GetGrenadeSystemNameForUI(view._systemName));
  _grenadeSprite->SetColour(view._spriteColor);
}

void HUDGrenadePointerController::AddPointer(std::int64_t grenadeID, const engine::Ref<engine::Object>& grTr,
                                             const std::string& grenadeSystemName, float delayInSec) {
  if (Owner().ActiveInHierarchy()) {
    const auto pointer = Take(grenadeID, grTr, delayInSec).Cast<HUDGrenadeUIPointerWrapper>();
    pointer->SetGrenade(grenadeSystemName);
    pointer->Enable();
  }
}

void HUDGrenadePointerController::UpdatePointerVisibility(std::int64_t grenadeID, bool visible) {
  const PointerRef pointer = Find(grenadeID);
  // A freed marker keeps its id until another id takes it over, so being found isn't enough to
  // show it again.
  if (!pointer || !pointer->IsBusy()) {
    return;
  }
  if (visible) {
    pointer->Enable();
  } else {
    pointer->Disable();
  }
}

}  // namespace GameUI::Battle::HUD

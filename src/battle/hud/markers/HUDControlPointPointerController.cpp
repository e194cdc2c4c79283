#include "battle/hud/markers/HUDControlPointPointerController.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pictures.h"

namespace GameUI::Battle::HUD {

using engine::Colour;

REGISTER(HUDControlPointPointer)
REGISTER(HUDControlPointPointerController)

void HUDControlPointPointer::SetPointName(const std::string& pointName) {
  _insideTextLabel->SetText(pointName);
}

void HUDControlPointPointer::UpdatePointerView(ControlPointState state, bool isLocalUserTeam, float progress) {
  _progressSprite->SetFillAmount(progress);
  const bool captured = state == ControlPointState::Captured;
  if (!captured && state != ControlPointState::Capture && state != ControlPointState::None) {
    engine::Log::Error(Format("[HUDControlPointPointer.UpdatePointerView(...)] Unknown event type={0}", state));
    return;
  }
  const Colour side = isLocalUserTeam ? _blueTeamColor : _redTeamColor;
  _pointCapturedBackgroundSprite->SetEnabled(captured);
  _pointCapturedBackgroundSprite->SetSpriteName(isLocalUserTeam ? "controlPointPointerHighlighBlue"
                                                                : "controlPointPointerHighlighRed");
  _insideTextLabel->SetColour(captured ? side : Colour::White());
  _progressSprite->SetColour(state == ControlPointState::None ? Colour::White() : side);
}

void HUDControlPointPointerController::AddPointer(int pointID, const engine::Ref<engine::Object>& tr,
                                                  float delayInSec) {
  Take(pointID, tr, delayInSec).Cast<HUDControlPointPointer>()->SetPointName({static_cast<char>('A' + pointID)});
}

void HUDControlPointPointerController::UpdatePointerView(int pointerID, ControlPointState state, bool isLocalUserTeam,
                                                         float progress) {
  if (const PointerRef pointer = Find(pointerID)) {
    pointer.Cast<HUDControlPointPointer>()->UpdatePointerView(state, isLocalUserTeam, progress);
  }
}

void HUDControlPointPointerController::SetActivePointers(bool active) {
  for (const auto& [id, pointer] : _pointers) {
    if (active) {
      pointer->Enable();
    } else {
      pointer->Disable();
    }
  }
}

}  // namespace GameUI::Battle::HUD

#include "battle/hud/markers/HUDControlPointPointerController.h"

#include "engine/core/Log.h"
#include "engine/core/Object.h"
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

// To the nearest height at which it covers none of the earlier ones, which have found their places already. Of two that
// are equally near it takes the upper one, since below is the crosshair; but none above the highest, where buttons are.
void HUDControlPointPointer::OnAfterFrame() {
  constexpr float SIZE = 50;
  HUDUIPointerToWorld::OnAfterFrame();
  const engine::Vec3 place = Owner().LocalPosition();
  std::vector<float> taken;
  for (const auto& other : Owner().Parent()->Children()) {
    if (other.get() == &Owner()) {
      break;
    }
    if (other->ActiveSelf() && std::abs(other->LocalPosition().x - place.x) < SIZE) {
      taken.push_back(other->LocalPosition().y);
    }
  }
  std::vector<float> heights{place.y};
  for (const float height : taken) {
    heights.insert(heights.end(), {height + SIZE, height - SIZE});
  }
  std::erase_if(heights, [this, &taken](float height) {
    return height > HighestPlace() ||
           std::ranges::any_of(taken, [height](float other) { return std::abs(other - height) < SIZE - 1; });
  });
  const float nearest = std::ranges::min(heights, {}, [&place](float height) { return std::abs(height - place.y); });
  Owner().SetLocalPosition({place.x, nearest, place.z});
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

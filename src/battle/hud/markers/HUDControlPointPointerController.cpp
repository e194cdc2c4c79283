/*
 * Shows the state of control points on their markers, and keeps the badge at the point itself in
 * step: it is hidden while the marker is active and shown otherwise. The controller gets its
 * markers from the pool by the point's index and hands each new state to the right one. Markers
 * also make room for each other, in the order of their siblings.
 */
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
  // Set before the state is checked, so an unknown state still moves the fill but leaves the
  // colours and the background as they were.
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
  // The letter takes the side's colour only once the point is captured, while the progress takes
  // it during the capture too. With None both are white.
  _insideTextLabel->SetColour(captured ? side : Colour::White());
  _progressSprite->SetColour(state == ControlPointState::None ? Colour::White() : side);
}

void HUDControlPointPointer::Enable() {
  HUDUIPointerToWorld::Enable();
  // Asked after the base method has run, as that may decide whether the pointer is active. If it
  // isn't, the badge stays visible.
  ShowBadgeOnMap(!IsPointerActive());
}

void HUDControlPointPointer::Disable() {
  HUDUIPointerToWorld::Disable();
  ShowBadgeOnMap(true);
}

// One letter is enough.
void HUDControlPointPointer::ShowBadgeOnMap(bool shown) const {
  // Without a target, a control point on it or a badge, nothing happens.
  const engine::Ref<ControlPoint> point = Target() ? Target()->Get<ControlPoint>() : nullptr;
  if (point && point->Pill()) {
    point->Pill()->Owner().SetActive(shown);
  }
}

// Besides, the markers that were made before it and have found their places already.
std::vector<engine::Rectangle> HUDControlPointPointer::Covered() const {
  constexpr float SIZE = 50;
  std::vector<engine::Rectangle> covered = HUDUIPointerToWorld::Covered();
  // Stopping at itself makes the avoidance one-sided: the third marker gives way to the first two,
  // and the first to none. If two gave way to each other, neither would have a settled place.
  // Inactive siblings take no room.
  for (const auto& other : Owner().Parent()->Children()) {
    if (other.get() == &Owner()) {
      break;
    }
    if (other->ActiveSelf()) {
      const engine::Vec3 place = other->LocalPosition();
      // The local position is taken as the centre: a marker at (100, 40) covers the square from
      // (75, 15), 50 on each side.
      covered.push_back({place.x - SIZE / 2, place.y - SIZE / 2, SIZE, SIZE});
    }
  }
  return covered;
}

void HUDControlPointPointerController::AddPointer(int pointID, const engine::Ref<engine::Object>& tr,
                                                  float delayInSec) {
  // Index 0 gives "A" and 2 gives "C"; the letters end at 25.
  Take(pointID, tr, delayInSec).Cast<HUDControlPointPointer>()->SetPointName({static_cast<char>('A' + pointID)});
}

void HUDControlPointPointerController::UpdatePointerView(int pointerID, ControlPointState state, bool isLocalUserTeam,
                                                         float progress) {
  // An index without a marker is ignored, so a state may arrive before AddPointer or after the
  // marker is gone.
  if (const PointerRef pointer = Find(pointerID)) {
    pointer.Cast<HUDControlPointPointer>()->UpdatePointerView(state, isLocalUserTeam, progress);
  }
}

// Reaches only the markers held at this moment; one added later doesn't inherit the setting.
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

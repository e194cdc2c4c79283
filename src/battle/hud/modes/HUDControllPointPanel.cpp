/*
 * Shows who holds each control point and how far its capture has gone, by switching child objects
 * on and off. The panel collects its badges by sign when it is created, and each later call looks
 * the badge up and passes the change on. States that arrive before that are kept and handed to the
 * badges during creation.
 */
#include "battle/hud/modes/HUDControllPointPanel.h"

#include <algorithm>

#include "engine/math/Scalars.h"
#include "foundation/Lookup.h"

namespace GameUI::Battle::HUD {

using engine::Object;
using engine::Ref;

REGISTER(CPMSignatureController)
REGISTER(HUDControllPointPanel)

namespace {

// Picks the child by its position, so the children must stand in the order of the side numbers. A
// negative team counts as 0, nobody.
void ShowSide(const Object& variants, int team) {
  for (int i = 0; i < variants.ChildCount(); ++i) {
    variants.Child(i)->SetActive(i == std::max(team, 0));
  }
}

}  // namespace

void CPMSignatureController::SetSignColor(int team) {
  ShowSide(*signs, team);
}

void CPMSignatureController::SetSegsColor(int team) {
  for (const auto& segment : segs->Children()) {
    ShowSide(*segment, team);
  }
}

void CPMSignatureController::SetProgress(float normalizedProgress, int team) {
  const int count = segs->ChildCount();
  // With 4 segments, a progress of 0.5 lights 2. The clamp keeps values outside 0 to 1 within the
  // segments there are.
  _localProgress = std::clamp(engine::ToInt(static_cast<float>(count) * normalizedProgress), 0, count);
  for (int i = 0; i < count; ++i) {
    for (const auto& variant : segs->Child(i)->Children()) {
      variant->SetActive(i < _localProgress && variant->Name() == std::to_string(team));
    }
  }
}

void HUDControllPointPanel::OnCreated() {
  for (const Ref<CPMSignatureController>& badge : GetAllInDescendants<CPMSignatureController>(true)) {
    _controllers[badge->sign()] = badge;
    // Asked first because operator[] would insert false, and a badge without a stored state must
    // keep its own.
    if (_startStates.contains(badge->sign())) {
      badge->SetEnableState(_startStates[badge->sign()]);
    }
  }
  _startStates.clear();
}

void HUDControllPointPanel::ChangePointState(const std::string& sign, bool state) {
  if (const Ref<CPMSignatureController> badge = Find(sign)) {
    // The flag has to be set before the object is switched on: OnEnabled applies the flag, and an
    // old false would hide the badge again.
    badge->SetEnableState(state);
    badge->Owner().SetActive(state);
  } else {
    _startStates[sign] = state;
  }
}

void HUDControllPointPanel::SetPointSegmentsTeam(const std::string& sign, int team) {
  if (const Ref<CPMSignatureController> badge = Find(sign)) {
    badge->SetSegsColor(team);
  }
}

void HUDControllPointPanel::SetPointProgress(int team, const std::string& sign, float progress) {
  if (const Ref<CPMSignatureController> badge = Find(sign)) {
    badge->SetProgress(progress, team);
  }
}

void HUDControllPointPanel::SetPointTeam(const std::string& sign, int team) {
  if (const Ref<CPMSignatureController> badge = Find(sign)) {
    badge->SetSignColor(team);
  }
}

Ref<CPMSignatureController> HUDControllPointPanel::Find(const std::string& sign) const {
  return ValueOr(_controllers, sign);
}

}  // namespace GameUI::Battle::HUD

/*
 * Answers the local player's movement and look code from the battle's interface, which Hud()
 * fetches afresh at each call. While the interface is missing or not ready, buttons read as
 * unpressed and the stick falls back to the screen's origin with a fixed radius. A finger is
 * assigned by where it first touched, so sliding elsewhere doesn't change its job.
 */
#include "battle/avatar/control/HudControls.h"

#include <algorithm>
#include <cmath>

#include "battle/hud/BattleUIManager.h"
#include "battle/hud/HUDManager.h"
#include "battle/hud/HUDView.h"
#include "battle/hud/input/InputManager.h"
#include "engine/core/App.h"

using GameUI::Battle::BattleUIManager;

namespace {

constexpr float RADIUS_WITHOUT_STICK = 100;

auto* Hud() {
  const engine::Ref<BattleUIManager> ui = BattleUIManager::Instance();
  return ui && ui->IsReady() ? ui->HUD().get() : nullptr;
}

}  // namespace

bool HudControls::IsControlBlocked() {
  return BattleUIManager::Instance() && BattleUIManager::Instance()->IsControlBlocked();
}
bool HudControls::IsMovementBlocked() {
  return BattleUIManager::Instance() && BattleUIManager::Instance()->IsMovementBlocked();
}
bool HudControls::IsJumpPressed() {
  return Hud() != nullptr && Hud()->IsJumpBtnPressed();
}
bool HudControls::IsCrouchPressed() {
  return Hud() != nullptr && Hud()->IsCrouchBtnPressed();
}
void HudControls::ReleaseCrouch() {
  if (Hud() != nullptr) {
    Hud()->SetIsCrouchBtnPressed(false);
  }
}

engine::Vec2 HudControls::StickCentre() {
  return Hud() != nullptr ? Hud()->GetMovementJoystickScreenPos() : engine::Vec2();
}
float HudControls::StickRadius() {
  // The interface gives the radius squared, hence the root. Callers divide by the result, so 0 has
  // to become the default.
  const float squared = Hud() != nullptr ? Hud()->GetMovementJoystickScreenRadius() : 0;
  return squared > 0 ? std::sqrt(squared) : RADIUS_WITHOUT_STICK;
}
bool HudControls::IsForStick(const TouchInstance& finger) {
  const auto isAround = [](float stick, int screen, float at) {
    const float half = static_cast<float>(screen / 2);
    // The lower bound is clamped so that the zone stays whole on the screen: at a width of 1920, a
    // stick at 300 owns 0 to 960 and one at 1500 owns 960 to 1920.
    const float from = std::clamp(stick - half / 2, 0.0f, half);
    return at >= from && at < from + half;
  };
  const engine::Vec2 stick = StickCentre();
  const engine::Vec2 pixel = finger.StartPosition();
  return (Hud() == nullptr || Hud()->View()->IsFree(finger.Pressed())) &&
         isAround(stick.x, engine::App::ScreenWidth(), pixel.x) &&
         isAround(stick.y, engine::App::ScreenHeight(), pixel.y);
}
bool HudControls::IsForLook(const TouchInstance& finger) {
  const float middle = static_cast<float>(engine::App::ScreenWidth()) / 2;
  // A stick near the middle owns pixels on both sides of it, so the side alone doesn't decide.
  return (finger.StartPosition().x > middle) != (StickCentre().x > middle) && !IsForStick(finger);
}
void HudControls::SetStickMarker(const engine::Vec2& position) {
  if (Hud() != nullptr) {
    Hud()->SetMovementJoystickInsideMarkerPos(position);
  }
}

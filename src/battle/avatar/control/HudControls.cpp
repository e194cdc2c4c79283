#include "battle/avatar/control/HudControls.h"

#include <cmath>

#include "battle/hud/BattleUIManager.h"
#include "battle/hud/HUDManager.h"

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
  const float squared = Hud() != nullptr ? Hud()->GetMovementJoystickScreenRadius() : 0;
  return squared > 0 ? std::sqrt(squared) : RADIUS_WITHOUT_STICK;
}
void HudControls::SetStickMarker(const engine::Vec2& position) {
  if (Hud() != nullptr) {
    Hud()->SetMovementJoystickInsideMarkerPos(position);
  }
}

/*
 * Shows a flying grenade and runs its pointer on the HUD. SetGrenade binds the grenade and the
 * local player and hides the model; MovePosition then reveals it once it is far enough from the
 * camera. AddUIPointer registers a pointer under the unit's ID, CustomUpdate refreshes its
 * visibility through the virtual Threatens, and RemoveUIPointer frees it. SetGrenade has to come
 * before the pointer calls, which read the grenade, the local player and the teammate flag that it
 * stores.
 */
#include "battle/units/grenades/GrenadeBattleUnitViews.h"

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/core/IPlayersRelationshipsController.h"
#include "battle/hud/BattleUIManager.h"
#include "battle/hud/markers/HUDGrenadePointerController.h"
#include "battle/units/targeting/BlowTargets.h"
#include "battle/weapons/BattleGrenade.h"
#include "engine/core/Time.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "foundation/GameLayers.h"

REGISTER(GrenadeBattleUnitViewBase)
REGISTER(ExplosiveGrenadeBattleUnitView)
REGISTER(ExplosiveGrenadeBattleUnitViewWithRotation)
REGISTER(FlashbangGrenadeBattleUnitView)
REGISTER(FireGrenadeBattleUnitView)
REGISTER(SmokeGrenadeBattleUnitView)
REGISTER(ToxicGrenadeBattleUnitView)

namespace {

constexpr float OWN_POINTER_DELAY = 0.3f;
constexpr float ENEMY_POINTER_DELAY = 0.2f;
// Compared with a squared length, so the grenade has to move more than 0.2 units before it turns.
constexpr float MIN_HEADING_SQR_DISTANCE = 0.04f;
// A line of sight ends this far before the grenade, clear of the floor on which it lies.
constexpr float SIGHT_GAP = 0.25f;

// None while the HUD isn't there.
engine::Ref<GameUI::Battle::HUD::HUDGrenadePointerController> Pointers() {
  const auto ui = GameUI::Battle::BattleUIManager::Instance();
  return ui && ui->IsReady() ? ui->HUD()->GrenadePointerCtrl() : nullptr;
}

}  // namespace

void GrenadeBattleUnitViewBase::SetGrenade(std::shared_ptr<BattleGrenade> grenade,
                                           const IBattleUnitsGameDataProvider& gameDataProvider) {
  _grenade = std::move(grenade);
  _localPlayer = gameDataProvider.LocalPlayer();
  _model->SetActive(false);
  // The local player's own grenade does not count as a teammate's, so it still gets a pointer.
  _isOfTeammate = !UnitOwner()->IsLocalPlayer() &&
                  !gameDataProvider.PlayersRelationshipsController().IsPlayerEnemyForLocalPlayer(UnitOwner());
}

// A throw begins beside the eye, so that no wall is in between: there it would fill the view.
void GrenadeBattleUnitViewBase::MovePosition(const engine::Vec3& position) {
  constexpr float CLEAR_OF_THE_FACE = 1;
  Owner().SetPosition(position);
  // Once shown, the model is not tested again and stays visible even if the camera comes close
  // later. Without a main camera it shows at once.
  if (!_model->ActiveSelf()) {
    const engine::Ref<engine::Camera> eye = engine::Camera::Main();
    _model->SetActive(!eye || engine::Distance(eye->Owner().Position(), position) > CLEAR_OF_THE_FACE);
  }
}

void GrenadeBattleUnitViewBase::AddUIPointer() {
  const auto pointers = Pointers();
  // Remembers whether a pointer was really added: if the HUD isn't ready now, CustomUpdate and
  // RemoveUIPointer do nothing later.
  _hasPointer = pointers && !_isOfTeammate;
  if (_hasPointer) {
    pointers->AddPointer(BattleUnitID(), Owner(), _grenade->SystemName(),
                         UnitOwner()->IsLocalPlayer() ? OWN_POINTER_DELAY : ENEMY_POINTER_DELAY);
  }
}

void GrenadeBattleUnitViewBase::RemoveUIPointer() {
  const auto pointers = Pointers();
  // The exchange stands first so that the flag is cleared even when the HUD is already gone.
  if (std::exchange(_hasPointer, false) && pointers) {
    pointers->FreePointer(BattleUnitID());
    pointers->DisablePointer(BattleUnitID());
  }
}

void GrenadeBattleUnitViewBase::CustomUpdate() {
  if (!_hasPointer || _timeToUpdateHUDIndicator >= engine::Time::Now()) {
    return;
  }
  _timeToUpdateHUDIndicator = engine::Time::Now() + HUD_INDICATOR_UPDATE_INTERVAL_SEC;
  if (const auto pointers = Pointers()) {
    pointers->UpdatePointerVisibility(BattleUnitID(), Threatens(_localPlayer->Owner().Position()));
  }
}

bool GrenadeBattleUnitViewBase::Threatens(const engine::Vec3& playerPosition) const {
  return engine::Distance(playerPosition, Owner().Position()) < _grenade->Radius();
}

void ExplosiveGrenadeBattleUnitViewWithRotation::MoveRotation(const engine::Quat& rotation) {
  const engine::Vec3 position = Owner().Position();
  // Measured from the last turn and not from the last call, so slow movement adds up. A step of
  // (0.1, 0, 0.1) gives 0.02 and keeps the heading; (0.2, 0, 0.1) gives 0.05 and turns it. Only
  // the yaw is kept, so the root stays level.
  if ((position - _prevPos).SquaredLength() > MIN_HEADING_SQR_DISTANCE) {
    Owner().SetAngles({0, engine::Quat::LookAlong(position - _prevPos).Angles().y, 0});
    _prevPos = position;
  }
  _trToRotate->SetLocalRotation(rotation);
}

int FlashbangGrenadeBattleUnitView::CastMask() {
  int mask = 1 << GameLayers::DEFAULT | 1 << GameLayers::IGNORE_RAYCAST;
  for (int layer = GameLayers::AI_RESERVE_1; layer <= GameLayers::AI_RESERVE_8; ++layer) {
    mask |= 1 << layer;
  }
  return mask;
}

bool FlashbangGrenadeBattleUnitView::IsInSight(const engine::Vec3& eye, const engine::Vec3& grenade, int castMask) {
  return !engine::Physics::Linecast(eye, grenade - (grenade - eye).Normalised() * SIGHT_GAP, castMask);
}

bool FlashbangGrenadeBattleUnitView::Threatens(const engine::Vec3& playerPosition) const {
  // The distance test goes first, so a line is cast only for a player within the radius.
  return GrenadeBattleUnitViewBase::Threatens(playerPosition) &&
         IsInSight(playerPosition + BlowTargets::EYE_OFFSET, Owner().Position(), CastMask());
}

/*
 * Draws single radar points: which sprite, how wide, and for how long. The base class holds the
 * followed object, the highlight time and the last in or out state, while the fighter's view
 * chooses sprites by side and by whether the unit lives. Init shows the out-of-area look until the
 * panel has placed the point and reports otherwise through UpdateView. Clean lets go of the object
 * so that the view can serve another.
 */
#include "battle/hud/radar/RadarPointViews.h"

#include <algorithm>

#include "battle/core/IPlayersRelationshipsController.h"
#include "battle/units/combat/BaseThirdLookCombatUnit.h"
#include "battle/weapons/aim/VisibilityInfo.h"
#include "engine/math/Scalars.h"
#include "engine/ui/Pictures.h"

namespace GameUI::Battle::HUD {

using engine::Ref;

REGISTER(BaseRadarPointView)
REGISTER(BombRadarPointView)
REGISTER(CombatUnitRadarPointView)

void BaseRadarPointView::Init(const Ref<engine::Object>& appropriateTr) {
  _appropriateTransform = appropriateTr;
  UpdateView(true, true);
}

void BaseRadarPointView::Clean() {
  _appropriateTransform = nullptr;
  // With no stored state the next UpdateView counts as a change, even without force.
  _isOut.reset();
  DisablePoint();
}

void BaseRadarPointView::UpdateView(bool isOutOfTheVisibleArea, bool force) {
  // The panel calls this at each step, so an unchanged state must not set the sprite again.
  if (!force && _isOut == isOutOfTheVisibleArea) {
    return;
  }
  _isOut = isOutOfTheVisibleArea;
  if (isOutOfTheVisibleArea) {
    SetSprite(ProperOutOfVisibleAreaPointSprite(), _pointWidthSizeOutOfRadar);
  } else {
    SetSprite(ProperPointSprite(), _pointWidthSize);
  }
}

bool BaseRadarPointView::IsVisible() const {
  return _sprite->Owner().ActiveSelf();
}

void BaseRadarPointView::EnablePoint() {
  // Showing a visible point again prolongs its time.
  IncreaseDuration();
  _sprite->Owner().SetActive(true);
}

void BaseRadarPointView::DisablePoint() {
  // Without the reset, time left over would be added at the next EnablePoint.
  ResetDurationToZero();
  _sprite->Owner().SetActive(false);
}

void BaseRadarPointView::IncreaseDuration() {
  // If the target were 3 and the maximum 5, the first call would give 3 and the second 5, not 6.
  _duration = std::clamp(_duration + _targetHighlightTime, 0.0f, _maxHighlightTime);
}

void BaseRadarPointView::SetSprite(const std::string& spriteName, int width) {
  _sprite->SetSpriteName(spriteName);
  // Read after the name is set, since it belongs to the new sprite. A natural size of 32 by 16 at
  // width 20 gives a height of 10.
  const engine::Vec2 natural = _sprite->NaturalSize();
  _sprite->SetSize(width, engine::RoundToInt(engine::Div(natural.y, natural.x, 1) * static_cast<float>(width)));
}

void CombatUnitRadarPointView::Init(
    const Ref<::Battle::BaseThirdLookCombatUnit>& appropriateGameUnit,
    std::shared_ptr<::Battle::IPlayersRelationshipsController> playersRelationshipsCtrl) {
  // Both are stored before the base Init, which picks a sprite at once and needs IsEnemy for it.
  // Without a unit, everyone would look like an enemy.
  _appropriateCombatUnit = appropriateGameUnit;
  _playersRelationshipsCtrl = std::move(playersRelationshipsCtrl);
  BaseRadarPointView::Init(appropriateGameUnit->Owner());
}

void CombatUnitRadarPointView::Clean() {
  BaseRadarPointView::Clean();
  _appropriateCombatUnit = nullptr;
}

bool CombatUnitRadarPointView::IsEnemy() const {
  return !_appropriateCombatUnit || _playersRelationshipsCtrl->IsEnemyForLocalPlayer(_appropriateCombatUnit);
}

bool CombatUnitRadarPointView::ClampPosition() const {
  // A dead unit's mark is not held at the edge; it slides off with the map.
  return _appropriateCombatUnit && !_appropriateCombatUnit->IsDead();
}

bool CombatUnitRadarPointView::IsVisibleByLocalPlayer() const {
  return _appropriateCombatUnit && _appropriateCombatUnit->VisibilityInfo().IsVisible;
}

void CombatUnitRadarPointView::UpdateView(bool isOutOfTheVisibleArea, bool force) {
  if (ClampPosition()) {
    BaseRadarPointView::UpdateView(isOutOfTheVisibleArea, force);
  } else if (force) {
    Kill();
  }
}

void CombatUnitRadarPointView::Kill() {
  BaseRadarPointView::Kill();
  SetSprite(IsEnemy() ? _enemyDeadSpriteMarker : _teammateDeadSpriteMarker, _deadPointSpriteWidth);
}

const std::string& CombatUnitRadarPointView::ProperPointSprite() const {
  return IsEnemy() ? _enemySpriteMarker : _teammateSpriteMarker;
}

const std::string& CombatUnitRadarPointView::ProperOutOfVisibleAreaPointSprite() const {
  return IsEnemy() ? _enemyOutOfVisibleAreaSpriteMarker : _teammateOutOfVisibleAreaSpriteMarker;
}

}  // namespace GameUI::Battle::HUD

/*
 * Draws a map picture that turns and slides so that the local player stays at the origin of its
 * parent, and puts the fighters and the bomb on it. Init must come first: it loads the picture and
 * measures the map between two corner markers, on which PlaceOnScheme bases every conversion from
 * world to picture. UpdatePoints then moves the picture and the points at each step. Fighters
 * share a list of reusable views handed out by TakePoint. An enemy's view runs on a timer, which
 * stands still while _showAllPoints is set or the local player sees him.
 */
#include "battle/hud/radar/HUDRadarPanel.h"

#include <algorithm>

#include "battle/units/combat/BaseThirdLookCombatUnit.h"
#include "battle/weapons/WeaponTypeHelper.h"
#include "data/catalogue/Map.h"
#include "engine/assets/Assets.h"
#include "engine/core/Time.h"
#include "engine/math/Scalars.h"
#include "engine/render/Texture.h"
#include "engine/ui/Pictures.h"
#include "foundation/ExceptionAnalytic.h"

namespace GameUI::Battle::HUD {

using engine::Object;
using engine::Ref;
using engine::Vec3;

REGISTER(HUDRadarPanel)

namespace {

Ref<Object> FindMarker(const std::string& tag, const Vec3& fallbackPosition) {
  Ref<Object> marker = Object::FindWithTag(tag);
  // A scene without the marker gets a plain object in its place, so callers can use the result
  // without a null check.
  if (!marker) {
    marker = Object::Create(tag + "_STUB");
    marker->SetPosition(fallbackPosition);
  }
  return marker;
}

void Place(Object& marker, const Vec3& position, const Vec3& angles, const Vec3& scale) {
  marker.SetPose(position, engine::Quat::FromAngles(angles));
  marker.SetLocalScale(scale);
}

}  // namespace

void HUDRadarPanel::Init(const ObjectRef& relatedTransform, BattleTeam localPlayerTeam,
                         const std::string& mapSystemName,
                         std::shared_ptr<::Battle::IPlayersRelationshipsController> playersRelationshipsCtrl) {
  _relatedTransform = relatedTransform;
  _localPlayerTeam = localPlayerTeam;
  _playersRelationshipsCtrl = std::move(playersRelationshipsCtrl);
  LoadScheme(mapSystemName);
  PlaceMarkers(mapSystemName);
}

void HUDRadarPanel::LoadScheme(const std::string& mapSystemName) {
  Ref<engine::Texture> scheme = engine::Assets::Load<engine::Texture>(SCHEME_TEXTURES_RES_PATH + mapSystemName);
  // A missing picture is reported and replaced by the error icon, and the radar goes on working.
  if (!scheme) {
    ExceptionAnalytic::Instance().AddException("[HUDRadarPanel.Init(...)] Could not find scheme texture for map {0}",
                                               mapSystemName);
    scheme = engine::Assets::Load<engine::Texture>("Gui/Icons/errorIcon");
  }
  _mapSchemeTexture->SetTexture(scheme);
}

void HUDRadarPanel::PlaceMarkers(const std::string& mapSystemName) {
  // The two fallback corners span a square map 1000 units wide, centred on the world's origin.
  _mapLeftBottomRadarMarker = FindMarker(MAP_LEFT_BOTTOM_RADAR_MARKER_TAG, {-500, 0, -500});
  const ObjectRef rightTop = FindMarker(MAP_RIGHT_TOP_RADAR_MARKER_TAG, {500, 0, 500});
  // A layout read for this map overrides the corners, whether they came from the scene or from the
  // fallback, and sets the picture's size.
  if (const auto layout = GameLogic::JSON::Radar::JSON_RadarItem::ReadFromFile(mapSystemName)) {
    Place(*_mapLeftBottomRadarMarker, layout->rmlbP, layout->rmlbR, layout->rmlbS);
    Place(*rightTop, layout->rmrtP, layout->rmrtR, layout->rmrtS);
    _mapSchemeTexture->SetSize(layout->sc, layout->sc);
  }
  // The corners are taken as the ends of a square's diagonal, so the side is the root of half its
  // square. For the fallback corners that is sqrt(2000000 / 2) = 1000. A height difference between
  // the markers would count too.
  _mapSideLength = std::sqrt((_mapLeftBottomRadarMarker->Position() - rightTop->Position()).SquaredLength() / 2);
}

int HUDRadarPanel::RadarMapSize() const {
  return _mapSchemeTexture->Width();
}

void HUDRadarPanel::SetRadarMapSize(int size) {
  // A request for 40 gives 100.
  _mapSchemeTexture->SetWidth(std::clamp(size, 100, 10000));
}

// ---- each step

void HUDRadarPanel::UpdatePoints() {
  if (!_relatedTransform || !_mapLeftBottomRadarMarker) {
    return;
  }
  // The picture must turn first, because the points are placed through its transform and would
  // otherwise lag a step behind.
  RotateMapScheme();
  for (const PointRef& point : _combatUnitRadarPoints) {
    if (point->IsInited()) {
      UpdatePointPosition(*point);
      UpdatePointsVisibility(*point);
    }
  }
  if (_bombPointView->IsInited() && _bombPointView->IsVisible()) {
    UpdatePointPosition(*_bombPointView);
  }
}

// From the picture's middle, in its own units. The marker's x runs along the width, its z along the height.
Vec3 HUDRadarPanel::PlaceOnScheme(const Object& target) const {
  // The left bottom marker is the zero corner. With a side of 1000 and a picture of 200 by 200, a
  // local place of x 750, z 250 gives shares 0.75 and 0.25, and so (50, -50) from the middle.
  const Vec3 share = _mapLeftBottomRadarMarker->PointToLocal(target.Position()) * engine::Div(1.0f, _mapSideLength);
  const engine::Vec2 size = _mapSchemeTexture->LocalSize();
  return {(share.x - 0.5f) * size.x, (share.z - 0.5f) * size.y, 0};
}

void HUDRadarPanel::RotateMapScheme() {
  const Vec3 forward = _relatedTransform->Forward();
  Object& scheme = _mapSchemeTexture->Owner();
  // Looking along +z gives -90 + 90 = 0, so the picture stands upright. Looking along +x gives 0 +
  // 90, a quarter turn that brings the picture's right side to the top.
  scheme.SetLocalAngles({0, 0, std::atan2(-forward.z, forward.x) * engine::DEGREES + 90});
  // Shifts the picture back by the player's turned place, which lands him on the parent's origin.
  // The angle must already be set, as LocalRotation is read here.
  scheme.SetLocalPosition(-(scheme.LocalRotation() * PlaceOnScheme(*_relatedTransform)));
}

void HUDRadarPanel::UpdatePointPosition(BaseRadarPointView& point) const {
  point.Owner().SetPosition(_mapSchemeTexture->Owner().PointToWorld(PlaceOnScheme(*point.AppropriateTransform())));
  if (point.ClampPosition()) {
    // Read back after the world position was set, now relative to the point's parent. With half
    // sizes of 80, a place of (120, 30) becomes (80, 30) and takes the out-of-area sprite.
    const Vec3 place = point.Owner().LocalPosition();
    const engine::Vec2 half = _widgetToClampPoints->LocalSize() / 2;
    point.UpdateView(std::abs(place.x) > half.x || std::abs(place.y) > half.y, false);
    point.Owner().SetLocalPosition({std::clamp(place.x, -half.x, half.x), std::clamp(place.y, -half.y, half.y), 0});
  }
}

void HUDRadarPanel::UpdatePointsVisibility(CombatUnitRadarPointView& point) const {
  // Teammates never fade, and an enemy's time does not run while the local player sees him.
  if (!_showAllPoints && point.IsVisible() && point.IsEnemy() && !point.IsVisibleByLocalPlayer()) {
    point.ApplyTimeDeltaToDuration(engine::Time::Frame());
    if (point.Duration() < 0) {
      point.DisablePoint();
    }
  }
}

// ---- fighters

void HUDRadarPanel::UpdatePointsTeams(BattleTeam localPlayerTeam) {
  _localPlayerTeam = localPlayerTeam;
  for (const PointRef& point : _combatUnitRadarPoints) {
    if (point->IsInited()) {
      // Forced, since the sprite depends on the side too and the in or out state has not changed.
      point->UpdateView(point->IsOutOfTheVisibleArea(), true);
    }
  }
  UpdateBombVisibility();
}

void HUDRadarPanel::AddPoint(const UnitRef& bu) {
  if (!bu) {
    return;
  }
  const PointRef point = TakePoint(bu);
  point->UpdateView(point->IsOutOfTheVisibleArea(), true);
  if (_showAllPoints || !point->IsEnemy()) {
    point->EnablePoint();
  } else {
    point->DisablePoint();
  }
}

void HUDRadarPanel::ShowEnemyPoint(const UnitRef& bu) {
  // Neither side nor death is checked here; TeammateUsedRadarAction checks both before it calls.
  if (bu && !_shouldIgnoreAllEnemies) {
    TakePoint(bu)->EnablePoint();
  }
}

void HUDRadarPanel::HidePoint(const UnitRef& bu, bool autoHideByTimer) {
  const PointRef point = FindGameUnitPoint(bu);
  if (point && autoHideByTimer) {
    // Reset first, so that the point gets one highlight time and not one on top of what it had
    // left.
    point->ResetDurationToZero();
    point->IncreaseDuration();
  } else if (point) {
    point->DisablePoint();
  }
}

void HUDRadarPanel::KillPoint(const UnitRef& bu) {
  if (const PointRef point = FindGameUnitPoint(bu)) {
    point->Kill();
  }
}

void HUDRadarPanel::CleanPoint(const UnitRef& bu) {
  if (const PointRef point = FindGameUnitPoint(bu)) {
    point->Clean();
  }
}

void HUDRadarPanel::ProcessEnemyNoise(const UnitRef& noiseFrom, WeaponType wpnType, float maxWpnRadius) {
  // Compares squares to spare the root: to hear up to 20 units, pass 400. During a scan noise adds
  // nothing, and close combat weapons are not heard.
  if (noiseFrom && !noiseFrom->IsDead() && !IsScaningActive() && !WeaponTypeHelper::IsCloseCombatWeapon(wpnType) &&
      (noiseFrom->Owner().Position() - _relatedTransform->Position()).SquaredLength() < maxWpnRadius) {
    ShowEnemyPoint(noiseFrom);
  }
}

HUDRadarPanel::PointRef HUDRadarPanel::FindGameUnitPoint(const UnitRef& gameUnit) const {
  for (const PointRef& point : _combatUnitRadarPoints) {
    // Points are matched by the unit's owner object, not by the unit reference.
    if (gameUnit && point->AppropriateTransform().Get() == &gameUnit->Owner()) {
      return point;
    }
  }
  return nullptr;
}

HUDRadarPanel::PointRef HUDRadarPanel::TakePoint(const UnitRef& bu) {
  if (const PointRef own = FindGameUnitPoint(bu)) {
    return own;
  }
  // A view that is not in use is taken before a new one is cloned, so the list grows only when
  // there is none.
  const auto free = std::ranges::find_if(_combatUnitRadarPoints, [](const PointRef& p) { return !p->IsInited(); });
  const PointRef point =
      free != _combatUnitRadarPoints.end()
          ? *free
          : _combatUnitRadarPoints.emplace_back(engine::Clone(_combatUnitRadarPointViewTemaplate, _pointsParent));
  point->Init(bu, _playersRelationshipsCtrl);
  return point;
}

// ---- the bomb

void HUDRadarPanel::FollowBomb(const ObjectRef& holder) {
  _bombPointView->Init(holder);
  UpdateBombVisibility();
}

void HUDRadarPanel::UpdateBombVisibility() {
  // Depends on the side as well as on the bomb, so UpdatePointsTeams asks again after a change of
  // sides.
  if (_bombPointView->IsInited() && _localPlayerTeam == BattleTeam::Terror) {
    _bombPointView->EnablePoint();
  } else {
    _bombPointView->DisablePoint();
  }
}

}  // namespace GameUI::Battle::HUD

#pragma once

#include <memory>
#include <string>
#include <vector>

#include "battle/hud/BaseHUDObject.h"
#include "battle/hud/radar/RadarPointViews.h"
#include "network/realtime/battle/BattleTeam.h"

namespace GameUI::Battle::HUD {

// A picture of the map that turns under the player's marker, so that he looks up. Teammates are always on it, enemies
// for a while after they were seen or heard.
class HUDRadarPanel : public BaseHUDObject {
 public:
  using ObjectRef = engine::Ref<engine::Object>;
  using UnitRef = engine::Ref<::Battle::BaseThirdLookCombatUnit>;

  // Two objects of the map's scene stand at the corners of its picture.
  static constexpr const char* MAP_LEFT_BOTTOM_RADAR_MARKER_TAG = "RadarMarkerLeftBottom";
  static constexpr const char* MAP_RIGHT_TOP_RADAR_MARKER_TAG = "RadarMarkerRightTop";
  static constexpr const char* SCHEME_TEXTURES_RES_PATH = "Gui/Icons/RadarSchemes/";

  void Init(const ObjectRef& relatedTransform, BattleTeam localPlayerTeam, const std::string& mapSystemName,
            std::shared_ptr<::Battle::IPlayersRelationshipsController> playersRelationshipsCtrl);
  // Each physics step.
  void UpdatePoints();
  // After a change of sides.
  void UpdatePointsTeams(BattleTeam localPlayerTeam);
  // The picture's width.
  int RadarMapSize() const;
  void SetRadarMapSize(int size);

  // ---- fighters; none is ignored
  void AddPoint(const UnitRef& bu);
  void ShowEnemyPoint(const UnitRef& bu);
  void HidePoint(const UnitRef& bu, bool autoHideByTimer);
  void KillPoint(const UnitRef& bu);
  void CleanPoint(const UnitRef& bu);
  // The radius is squared.
  void ProcessEnemyNoise(const UnitRef& noiseFrom, WeaponType wpnType, float maxWpnRadius);
  engine::Ref<CombatUnitRadarPointView> FindGameUnitPoint(const UnitRef& gameUnit) const;

  // ---- the bomb, which only those see who plant it
  void OnPickUpBomb(const ObjectRef& owner) { FollowBomb(owner); }
  void OnDropBomb(const ObjectRef& bombView) { FollowBomb(bombView); }
  void OnBombPlanted(const ObjectRef& bombView) { FollowBomb(bombView); }

  // ---- killstreaks
  bool ShouldIgnoreAllEnemies() const { return _shouldIgnoreAllEnemies; }
  void SetShouldIgnoreAllEnemies(bool ignore) { _shouldIgnoreAllEnemies = ignore; }
  // Nobody fades.
  bool ShowAllPoints() const { return _showAllPoints; }
  void SetShowAllPoints(bool show) { _showAllPoints = show; }
  bool IsScaningActive() const { return _scanningEffectPanel->ActiveSelf(); }
  void SetIsScaningActive(bool active) { _scanningEffectPanel->SetActive(active); }
  void SetNoiseEffectState(bool active) { _noiseEffectPanel->SetActive(active); }
  void SetEnemyUsedRadarIndicatorState(bool active) { _enemyRadarUsedKS->SetActive(active); }
  void SetTeammateUsedAntiRadarIndicatorState(bool active) { _teammateAntiRadarUsedKS->SetActive(active); }

 private:
  using PointRef = engine::Ref<CombatUnitRadarPointView>;

  void LoadScheme(const std::string& mapSystemName);
  void PlaceMarkers(const std::string& mapSystemName);
  engine::Vec3 PlaceOnScheme(const engine::Object& target) const;
  void RotateMapScheme();
  void UpdatePointPosition(BaseRadarPointView& point) const;
  void UpdatePointsVisibility(CombatUnitRadarPointView& point) const;
  PointRef TakePoint(const UnitRef& bu);
  void FollowBomb(const ObjectRef& holder);
  void UpdateBombVisibility();

  ObjectRef _pointsParent;
  PointRef _combatUnitRadarPointViewTemaplate;
  engine::Ref<BombRadarPointView> _bombPointView;
  engine::Ref<engine::TextureWidget> _mapSchemeTexture;  // the origin of its parent is the player's place
  engine::Ref<engine::Widget> _widgetToClampPoints;
  ObjectRef _noiseEffectPanel;
  ObjectRef _scanningEffectPanel;
  ObjectRef _teammateAntiRadarUsedKS;
  ObjectRef _enemyRadarUsedKS;

  std::vector<PointRef> _combatUnitRadarPoints;  // free ones too
  std::shared_ptr<::Battle::IPlayersRelationshipsController> _playersRelationshipsCtrl;
  BattleTeam _localPlayerTeam = BattleTeam::None;
  ObjectRef _relatedTransform;
  ObjectRef _mapLeftBottomRadarMarker;
  float _mapSideLength = 1;
  bool _shouldIgnoreAllEnemies = false;
  bool _showAllPoints = false;

  COMPONENT(HUDRadarPanel, BaseHUDObject)
  FIELDS(_pointsParent, _combatUnitRadarPointViewTemaplate, _bombPointView, _mapSchemeTexture, _widgetToClampPoints,
         _noiseEffectPanel, _scanningEffectPanel, _teammateAntiRadarUsedKS, _enemyRadarUsedKS)
};

}  // namespace GameUI::Battle::HUD

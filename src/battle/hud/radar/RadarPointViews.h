/*
 * Holds what the radar knows of one marker: the transform it follows, which side of the edge its
 * picture stands for, and how much of its time is left. The base class keeps this state and asks
 * its subclasses for the sprite names, the side and the rule at the edge. A point counts as in use
 * from the moment it has a transform. The bomb answers with constants, while a combat unit carries
 * the unit and the relationships controller as well.
 */
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "battle/hud/BattleTypes.h"
#include "engine/core/Object.h"

namespace GameUI::Battle::HUD {

// A point of the radar that follows something in the world. Sizes are widths in units, times are seconds.
class BaseRadarPointView : public engine::Component {
 public:
  // It starts with the picture for the radar's edge.
  virtual void Init(const engine::Ref<engine::Object>& appropriateTr);
  // Free again.
  virtual void Clean();
  // The transform itself is the mark of use, so there is no separate flag to keep in step with it.
  bool IsInited() const { return static_cast<bool>(_appropriateTransform); }
  const engine::Ref<engine::Object>& AppropriateTransform() const { return _appropriateTransform; }

  virtual bool IsEnemy() const = 0;
  // Whether it waits at the radar's edge when it is beyond it.
  virtual bool ClampPosition() const = 0;
  // An empty state counts as out, so a point without a picture yet gives true, and so does one
  // just after the base Kill.
  bool IsOutOfTheVisibleArea() const { return _isOut.value_or(true); }
  virtual void UpdateView(bool isOutOfTheVisibleArea, bool force);
  // Emptied rather than set to false: an empty optional equals neither true nor false, so a
  // comparison with either side finds a difference.
  virtual void Kill() { _isOut.reset(); }

  bool IsVisible() const;
  void EnablePoint();
  void DisablePoint();
  // For how long an enemy stays after he was last revealed.
  float Duration() const { return _duration; }
  void IncreaseDuration();
  // There is no floor: 0.5 left and a delta of 0.7 give -0.2, so a test for the end must accept
  // negative values too.
  void ApplyTimeDeltaToDuration(float delta) { _duration -= delta; }
  void ResetDurationToZero() { _duration = 0; }

 protected:
  // The name goes out by reference, so an override has to return a string that outlives the call,
  // such as a member.
  virtual const std::string& ProperPointSprite() const = 0;
  virtual const std::string& ProperOutOfVisibleAreaPointSprite() const = 0;
  void SetSprite(const std::string& spriteName, int width);

 private:
  engine::Ref<engine::SpriteWidget> _sprite;
  int _pointWidthSize = 17;
  int _pointWidthSizeOutOfRadar = 25;
  float _targetHighlightTime = 2;
  float _maxHighlightTime = 4;

  engine::Ref<engine::Object> _appropriateTransform;
  std::optional<bool> _isOut;  // what the picture shows; none = neither
  float _duration = 0;

  COMPONENT(BaseRadarPointView, engine::Component)
  FIELDS(_sprite, _pointWidthSize, _pointWidthSizeOutOfRadar, _targetHighlightTime, _maxHighlightTime)
};

class BombRadarPointView : public BaseRadarPointView {
 public:
  bool IsEnemy() const override { return false; }
  bool ClampPosition() const override { return false; }

 protected:
  const std::string& ProperPointSprite() const override { return _bombSpriteMarker; }
  // Pure in the base, so a name is needed here even though ClampPosition answers false.
  const std::string& ProperOutOfVisibleAreaPointSprite() const override { return _bombOutOfVisibleAreaSpriteMarker; }

 private:
  std::string _bombSpriteMarker = "RadarPointEnemy";
  std::string _bombOutOfVisibleAreaSpriteMarker = "TeammateOutOfRadarMarker";

  COMPONENT(BombRadarPointView, BaseRadarPointView)
  FIELDS(_bombSpriteMarker, _bombOutOfVisibleAreaSpriteMarker)
};

// Another player or a unit; a skull while it is dead.
class CombatUnitRadarPointView : public BaseRadarPointView {
 public:
  // The parameters differ from the base's virtual Init, so this overloads it and does not override
  // it. The private using-declaration below closes the one-argument form to callers that hold this
  // type.
  void Init(const engine::Ref<::Battle::BaseThirdLookCombatUnit>& appropriateGameUnit,
            std::shared_ptr<::Battle::IPlayersRelationshipsController> playersRelationshipsCtrl);
  void Clean() override;

  bool IsEnemy() const override;
  bool ClampPosition() const override;
  bool IsVisibleByLocalPlayer() const;
  void UpdateView(bool isOutOfTheVisibleArea, bool force) override;
  void Kill() override;

 protected:
  const std::string& ProperPointSprite() const override;
  const std::string& ProperOutOfVisibleAreaPointSprite() const override;

 private:
  using BaseRadarPointView::Init;

  std::string _teammateSpriteMarker = "RadarPoint";
  std::string _enemySpriteMarker = "RadarPointEnemy";
  std::string _teammateOutOfVisibleAreaSpriteMarker = "TeammateOutOfRadarMarker";
  std::string _enemyOutOfVisibleAreaSpriteMarker = "EnemyOutOfRadarMarker";
  std::string _teammateDeadSpriteMarker = "TeammateIconSkullRadar";
  std::string _enemyDeadSpriteMarker = "EnemyIconSkullRadar";
  int _deadPointSpriteWidth = 21;

  engine::Ref<::Battle::BaseThirdLookCombatUnit> _appropriateCombatUnit;
  std::shared_ptr<::Battle::IPlayersRelationshipsController> _playersRelationshipsCtrl;

  COMPONENT(CombatUnitRadarPointView, BaseRadarPointView)
  FIELDS(_teammateSpriteMarker, _enemySpriteMarker, _teammateOutOfVisibleAreaSpriteMarker,
         _enemyOutOfVisibleAreaSpriteMarker, _teammateDeadSpriteMarker, _enemyDeadSpriteMarker, _deadPointSpriteWidth)
};

}  // namespace GameUI::Battle::HUD

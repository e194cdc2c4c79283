#pragma once

#include <string>

#include "battle/core/modes/ControlPoint.h"
#include "battle/hud/markers/HUDPointerPool.h"
#include "engine/math/Colour.h"

namespace GameUI::Battle::HUD {

// The letter of a control point, who holds it and how far it is taken.
class HUDControlPointPointer : public HUDUIPointerToWorld {
 public:
  void SetPointName(const std::string& pointName);
  // The progress goes from 0 to 1.
  void UpdatePointerView(ControlPointState state, bool isLocalUserTeam, float progress);
  void Enable() override;
  void Disable() override;

 protected:
  std::vector<engine::Rectangle> Covered() const override;

 private:
  void ShowBadgeOnMap(bool shown) const;

  engine::Colour _blueTeamColor = engine::Colour::White();
  engine::Colour _redTeamColor = engine::Colour::White();
  engine::Ref<engine::SpriteWidget> _progressSprite;
  engine::Ref<engine::Label> _insideTextLabel;
  engine::Ref<engine::SpriteWidget> _pointCapturedBackgroundSprite;

  COMPONENT(HUDControlPointPointer, HUDUIPointerToWorld)
  FIELDS(_blueTeamColor, _redTeamColor, _progressSprite, _insideTextLabel, _pointCapturedBackgroundSprite)
};

// The markers of control points, by their indices.
class HUDControlPointPointerController : public HUDPointerPool {
 public:
  void AddPointer(int pointID, const engine::Ref<engine::Object>& tr, float delayInSec);
  void UpdatePointerView(int pointerID, ControlPointState state, bool isLocalUserTeam, float progress);
  void SetActivePointers(bool active);

  COMPONENT(HUDControlPointPointerController, HUDPointerPool)
  FIELDS()
};

}  // namespace GameUI::Battle::HUD

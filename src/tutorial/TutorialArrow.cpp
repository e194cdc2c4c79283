/*
 * Places an arrow sprite outside one edge of a widget and moves it between two world points.
 * SetPoint stores the line, turns the sprite and starts the tween; OnFrame then recomputes both
 * ends from the widget's present corners until Dispose drops the line. FitsOnScreen reads that
 * same line and tween, so it needs a SetPoint before it and no Dispose in between.
 */
#include "tutorial/TutorialArrow.h"

#include <cmath>

#include "engine/text/Format.h"
#include "engine/ui/Pictures.h"
#include "engine/ui/Tween.h"
#include "engine/ui/UIRoot.h"

namespace Tutorial {

REGISTER(TutorialArrow)

void TutorialArrow::Line::Calculate() {
  if (Target) {
    const std::array<engine::Vec3, 4> corners = Target->WorldCorners();
    Point1 = corners.at(Side.WorldCornerIndex1);
    Point2 = corners.at(Side.WorldCornerIndex2);
    Center = (Point1 + Point2) * 0.5f;
  }
}

std::string TutorialArrow::Line::ToText() const {
  return Format("Point1={0}, Point2={1}, Center={2}, Normal={3}, corners={4} and {5}, widget={6}", Point1, Point2,
                Center, Side.Normal, Side.WorldCornerIndex1, Side.WorldCornerIndex2, Target ? Target->ToText() : "");
}

void TutorialArrow::SetArrowState(bool state) {
  _sprite->Owner().SetActive(state);
}

void TutorialArrow::SetPoint(const engine::Ref<engine::Widget>& widget, const Edge& edge) {
  _line = Line{widget, edge};
  // Turns the upward sprite against the normal: for TOP, atan2(0, -1) gives 180 degrees, so it
  // points down at the edge.
  _sprite->Owner().SetLocalAngles({0, 0, std::atan2(edge.Normal.x, -edge.Normal.y) * engine::DEGREES});
  CalculateTweenWay();
  _tween->SetEnabled(true);
  _tween->ResetToStart();
}

bool TutorialArrow::FitsOnScreen() const {
  const engine::Ref<engine::UIRoot> root = GetInParents<engine::UIRoot>();
  // Only the start is tested, since it lies _wayLength further out than the end.
  const engine::Vec3 start = root->Owner().PointToLocal(_tween->From());
  // Its tip is the middle of the sprite.
  const engine::Vec3 end = start + engine::Vec3(_line->Side.Normal) * (static_cast<float>(_sprite->Height()) / 2);
  return root->ScreenRect().Contains(end);
}

void TutorialArrow::Dispose() {
  SetArrowState(false);
  _line.reset();
}

void TutorialArrow::OnFrame() {
  if (_line) {
    CalculateTweenWay();
  }
}

void TutorialArrow::CalculateTweenWay() {
  _line->Calculate();
  _tween->SetInWorld(true);
  _tween->SetFrom(_line->Center + engine::Vec3(_line->Side.Normal.x, _line->Side.Normal.y, 0) * _wayLength);
  _tween->SetTo(_line->Center);
}

}  // namespace Tutorial

#pragma once

#include <optional>
#include <string>

#include "engine/core/Object.h"

namespace engine {
class PositionTween;
class SpriteWidget;
class Widget;
}  // namespace engine

namespace Tutorial {

// Bobs towards the middle of one edge of a widget, from outside, and follows the widget. Its sprite points up.
class TutorialArrow : public engine::Component {
 public:
  // Between two of the widget's world corners; the normal points away from it.
  struct Edge {
    int WorldCornerIndex1;
    int WorldCornerIndex2;
    engine::Vec2 Normal;
  };
  static constexpr Edge LEFT{0, 1, {-1, 0}};
  static constexpr Edge TOP{1, 2, {0, 1}};
  static constexpr Edge RIGHT{2, 3, {1, 0}};
  static constexpr Edge BOTTOM{3, 0, {0, -1}};

  // An edge of a widget, in the world.
  struct Line {
    engine::Ref<engine::Widget> Target;
    Edge Side;
    engine::Vec3 Point1{};
    engine::Vec3 Point2{};
    engine::Vec3 Center{};

    // Without the widget the points stay.
    void Calculate();
    std::string ToText() const;
  };

  void SetArrowState(bool state);
  // Doesn't show it.
  void SetPoint(const engine::Ref<engine::Widget>& widget, const Edge& edge);
  // Whether none of it is cut off on its way to that point.
  bool FitsOnScreen() const;
  // Hides it, and ends the following.
  void Dispose();

 protected:
  void OnFrame() override;

 private:
  void CalculateTweenWay();

  engine::Ref<engine::SpriteWidget> _sprite;
  engine::Ref<engine::PositionTween> _tween;
  float _wayLength = 10;  // world units
  std::optional<Line> _line;

  COMPONENT(TutorialArrow, engine::Component)
  FIELDS(_sprite, _tween, _wayLength)
};

}  // namespace Tutorial

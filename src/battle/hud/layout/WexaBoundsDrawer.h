#pragma once

#include <vector>

#include "battle/hud/BattleTypes.h"
#include "engine/core/Object.h"
#include "engine/math/Box.h"
#include "engine/math/Colour.h"

namespace GameHUDLayoutConstruction {

// A coloured frame around an item of the layout editor.
class ObjectHighlighter : public engine::Component {
 public:
  NAMED_ENUM_IN_CLASS(State, Selected, Warning, Intersection, Uninvolved)

  // The box is one of the world.
  void Fill(const engine::Box& b, State state);
  void SetSpriteCompState(bool newState);

 private:
  engine::Ref<engine::SpriteWidget> _sprite;
  engine::Vec2 _padding{12, 12};
  engine::Colour _defaultColor = engine::Colour::FromBytes(183, 230, 92);
  engine::Colour _warningColor = engine::Colour::FromBytes(255, 165, 0);
  engine::Colour _intersectionColor = engine::Colour::FromBytes(230, 54, 34);
  engine::Colour _uninvolvedColor = engine::Colour::FromBytes(0, 0, 0, 100);

  COMPONENT(ObjectHighlighter, engine::Component)
  FIELDS(_sprite, _padding, _defaultColor, _warningColor, _intersectionColor, _uninvolvedColor)
};

// Frames the selected item, and those that it overlaps.
class WexaBoundsDrawer {
 public:
  // It frames the selected item; the others get copies.
  explicit WexaBoundsDrawer(const engine::Ref<ObjectHighlighter>& highlighter);

  void Redraw(const engine::Box& selected, const std::vector<engine::Box>& intersections);
  void Clean();

 private:
  engine::Ref<ObjectHighlighter> _selectedHighlighter;
  std::vector<engine::Ref<ObjectHighlighter>> _intersectionsHighlighters;
};

}  // namespace GameHUDLayoutConstruction

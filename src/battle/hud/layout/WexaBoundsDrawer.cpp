/*
 * Lays coloured sprites over boxes given in world space, one for the selected item and one for
 * each box it meets. The latter come from a pool of copies that grows and never shrinks. Each
 * redraw hides every frame, then fills and shows those it needs, so leftovers of an earlier one
 * stay hidden.
 */
#include "battle/hud/layout/WexaBoundsDrawer.h"

#include "engine/math/Scalars.h"
#include "engine/ui/Pictures.h"
#include "foundation/Utils.h"

namespace GameHUDLayoutConstruction {

using engine::Box;
using engine::Ref;
using State = ObjectHighlighter::State;

REGISTER(ObjectHighlighter)

namespace {

void DrawBounds(ObjectHighlighter& highlighter, State state, Box bounds) {
  bounds.Centre.y += 0.002f;
  highlighter.Fill(bounds, state);
  highlighter.SetSpriteCompState(true);
}

}  // namespace

void ObjectHighlighter::Fill(const Box& b, State state) {
  Owner().SetPosition(b.Centre);  // first: the box is measured from here
  const engine::Vec3 size = Vexil::Utils::ConvertFromWorldToLocalBounds(b, Owner()).Size();
  // The padding is added once to each dimension, not once per side: with 12 and 12, a local size
  // of 100 by 40 gives a sprite of 112 by 52.
  _sprite->SetSize(engine::ToInt(size.x + _padding.x), engine::ToInt(size.y + _padding.y));
  // The colours have to stand in the order of State, whose value is the index.
  const std::array colours{_defaultColor, _warningColor, _intersectionColor, _uninvolvedColor};
  _sprite->SetColour(colours.at(static_cast<std::size_t>(state)));
}

void ObjectHighlighter::SetSpriteCompState(bool newState) {
  _sprite->SetEnabled(newState);
}

WexaBoundsDrawer::WexaBoundsDrawer(const Ref<ObjectHighlighter>& highlighter) : _selectedHighlighter(highlighter) {
  highlighter->Owner().SetName(NameOf(State::Selected));
  Clean();
}

void WexaBoundsDrawer::Redraw(const Box& selected, const std::vector<Box>& intersections) {
  // Three intersections make three copies; a later call with one makes none, and two stay hidden.
  while (_intersectionsHighlighters.size() < intersections.size()) {
    _intersectionsHighlighters.push_back(engine::Clone(_selectedHighlighter, _selectedHighlighter->Owner().Parent()));
    _intersectionsHighlighters.back()->Owner().SetName(NameOf(State::Intersection));
  }
  Clean();
  for (std::size_t i = 0; i < intersections.size(); ++i) {
    DrawBounds(*_intersectionsHighlighters[i], State::Intersection, intersections[i]);
  }
  DrawBounds(*_selectedHighlighter, intersections.empty() ? State::Selected : State::Warning, selected);
}

void WexaBoundsDrawer::Clean() {
  for (const Ref<ObjectHighlighter>& highlighter : _intersectionsHighlighters) {
    highlighter->SetSpriteCompState(false);
  }
  _selectedHighlighter->SetSpriteCompState(false);
}

}  // namespace GameHUDLayoutConstruction

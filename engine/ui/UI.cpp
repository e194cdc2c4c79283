#include "engine/ui/UI.h"

#include "engine/core/App.h"
#include "engine/text/Unicode.h"
#include "engine/ui/FontFace.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Panel.h"

namespace engine {

namespace {

// The way from an object's space to that of its parent, and on from there. Hardly any widget is turned.
Matrix Below(const Matrix& parent, const Object& object) {
  const Quat turn = object.LocalRotation();
  const Vec3 scale = object.LocalScale();
  if (turn.x == 0 && turn.y == 0 && turn.z == 0) {
    return {parent.AxisX * scale.x, parent.AxisY * scale.y, parent.AxisZ * scale.z,
            parent.Point(object.LocalPosition())};
  }
  return parent * Matrix::Pose(object.LocalPosition(), turn, scale);
}

struct BoxBuilder {
  Vec3 Lowest{1e9f, 1e9f, 1e9f};
  Vec3 Highest{-1e9f, -1e9f, -1e9f};
  bool IsEmpty = true;

  void Add(const Matrix& place, const Rectangle& rect) {
    const Vec3 corner = place.Point({rect.x, rect.y, 0});
    const Vec3 right = place.AxisX * rect.width;
    const Vec3 up = place.AxisY * rect.height;
    const auto add = [](float at, float a, float b, float& lowest, float& highest) {
      lowest = std::min(lowest, at + std::min(0.0f, a) + std::min(0.0f, b));
      highest = std::max(highest, at + std::max(0.0f, a) + std::max(0.0f, b));
    };
    add(corner.x, right.x, up.x, Lowest.x, Highest.x);
    add(corner.y, right.y, up.y, Lowest.y, Highest.y);
    add(corner.z, right.z, up.z, Lowest.z, Highest.z);
    IsEmpty = false;
  }

  // What a panel clips counts as its clip region.
  void Collect(const Object& object, const Matrix& place, bool inactive, bool children, bool top) {
    if (!top) {
      const Ref<Panel> panel = object.Get<Panel>();
      if (panel && panel->Clips() && panel->Enabled()) {
        Add(place, panel->LocalRect());
        return;
      }
    }
    const Ref<Widget> widget = object.Get<Widget>();
    if (widget && widget->Enabled()) {
      Add(place, widget->LocalRect());
    }
    if (children) {
      for (const std::unique_ptr<Object>& child : object.Children()) {
        if ((inactive || child->ActiveSelf()) && child->IsAlive()) {
          Collect(*child, Below(place, *child), inactive, children, false);
        }
      }
    }
  }

  Box Result() const { return IsEmpty ? Box() : Box::FromCorners(Lowest, Highest); }
};

// From the object's space to that of one above it; without a way through the world, which a scale of zero would close.
Matrix WayUp(const Object& object, const Object& root) {
  Matrix way;
  for (const Object* at = &object; at != &root; at = at->Parent().Get()) {
    way = Below({}, *at) * way;
  }
  return way;
}

}  // namespace

Box UI::RelativeBounds(const Ref<Object>& root, const Ref<Object>& content, bool inactive, bool children) {
  Layout::Settle();
  BoxBuilder box;
  box.Collect(*content,
              content->IsChildOf(root) ? WayUp(*content, *root) : root->WorldToLocal() * content->LocalToWorld(),
              inactive, children, true);
  return box.Result();
}

Box UI::AbsoluteBounds(const Ref<Object>& content) {
  Layout::Settle();
  BoxBuilder box;
  box.Collect(*content, content->LocalToWorld(), false, true, true);
  return box.IsEmpty ? Box{content->Position(), {}} : box.Result();
}

namespace {

// Children that had the layer of their parent go with it.
void SetLayer(Object& object, int layer) {
  const int old = object.Layer();
  if (old == layer) {
    return;
  }
  object.SetLayer(layer);
  for (const std::unique_ptr<Object>& child : object.Children()) {
    if (child->Layer() == old) {
      SetLayer(*child, layer);
    }
  }
}

}  // namespace

Ref<Object> UI::AddChild(const Ref<Object>& parent, const Ref<Object>& source) {
  const Ref<Object> child = source ? Clone(source, parent) : Object::CreateChild(parent);
  child->SetLocalPosition({});
  child->SetLocalRotation({});
  child->SetLocalScale(Vec3::One());
  SetLayer(*child, parent->Layer());
  return child;
}

Ref<TouchArea> UI::AddTouchArea(const Ref<Object>& object) {
  Ref<TouchArea> area = object->Get<TouchArea>();
  if (!area) {
    area = object->Add<TouchArea>();
  }
  const Box box = RelativeBounds(object);
  area->SetBox(box.Centre, box.Size());
  return area;
}

std::string UI::EscapeMarkup(std::string_view text) {
  constexpr std::size_t NONE = std::string::npos;
  std::string result;
  std::size_t gap = NONE;  // the end of the last blank, as long as nothing that one sees has followed
  for (std::size_t i = 0; i < text.size();) {
    const std::size_t start = i;
    const bool isMarkup = MarkupLength(text, i) > 0;
    const char32_t letter = NextCodePoint(text, i);
    const bool isBlank = letter == '\n' || IsBlank(letter);
    if (isBlank && gap != NONE) {
      result.resize(gap);  // enough blanks would begin a line as well
      continue;
    }
    result += letter == '\n' ? " " : text.substr(start, i - start);
    if (isMarkup) {
      result += "\u2060";  // takes no place, and no markup has it
    }
    if (isBlank) {
      gap = result.size();
    } else if (!IsInvisible(letter)) {
      gap = NONE;
    }
  }
  return result;
}

Vec3 UI::FromPixels(const Object& space, const Vec2& pixels) {
  const float size = 2 / static_cast<float>(std::max(1, App::ScreenHeight()));
  return space.VectorToLocal(Vec3(pixels * size));
}

}  // namespace engine

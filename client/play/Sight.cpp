/*
 * Finds things on the screen by what a person would call them, and tells where a finger can touch
 * them or why it can't. Each question walks the live object trees anew; nothing is kept between
 * calls. Collect gathers the objects that fit a description, ReachOf tests a single one, and
 * BestReach picks among several, so Locate and ObstacleOf judge by the same ranking. Describe goes
 * the other way and lists the controls and texts that the walk comes upon.
 */
#include "client/play/Sight.h"

#include <fnmatch.h>

#include <cstdio>

#include "engine/core/App.h"
#include "engine/core/Scene.h"
#include "engine/render/Camera.h"
#include "engine/text/Format.h"
#include "engine/text/Texts.h"
#include "engine/text/Unicode.h"
#include "engine/ui/Button.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Touch.h"

namespace client {

using namespace engine;

namespace {

template <class Visit>
void Walk(Object& object, const Visit& visit) {
  // When the visitor answers no, everything below the object is left out as well.
  if (object.IsAlive() && visit(object)) {
    for (const std::unique_ptr<Object>& child : object.Children()) {
      Walk(*child, visit);
    }
  }
}

// The visitor answers whether it wants the children too.
template <class Visit>
void WalkAll(const Visit& visit) {
  for (Object* root : AllRoots()) {
    Walk(*root, visit);
  }
}

bool IsNamed(const Object& object, std::string_view name) {
  const std::string own = object.Name();
  // The ending of an instantiated object is ignored: "Row" fits "Row(Clone)" but not "Row2".
  return own.starts_with(name) && (own.size() == name.size() || own.substr(name.size()).starts_with("(Clone)"));
}

bool HasPath(const Object& object, std::string_view path) {
  // Without a slash, npos + 1 is 0 and the whole path is the name.
  const std::size_t slash = path.rfind('/');
  if (!IsNamed(object, path.substr(slash + 1))) {
    return false;
  }
  // Other objects may lie in between: "Head/Settings" fits a Settings in a Row in a Head. The
  // search goes on past an ancestor that doesn't fit, up to the root.
  for (Ref<Object> above = object.Parent(); above && slash != path.npos; above = above->Parent()) {
    if (HasPath(*above, path.substr(0, slash))) {
      return true;
    }
  }
  return slash == path.npos;
}

// A term has to match exactly. The printed text is raised to capitals, as PatternOf has done with
// the pattern, so case doesn't matter there.
bool Says(const Object& object, std::string_view what, const std::string& pattern) {
  const Ref<Label> label = object.Get<Label>();
  const Ref<LocalisedLabel> term = label ? object.Get<LocalisedLabel>() : nullptr;
  return label && ((term && term->Enabled() && term->Term() == what) ||
                   fnmatch(pattern.c_str(), ToUpper(label->PrintedText()).c_str(), 0) == 0);
}

// Only the star is special.
std::string PatternOf(std::string_view what) {
  std::string pattern;
  for (const char c : ToUpper(std::string(what))) {
    // These three mean something to fnmatch too, so they get a backslash: "[5] ok?" becomes "\[5]
    // OK\?".
    pattern += c == '[' || c == '?' || c == '\\' ? std::string{'\\', c} : std::string{c};
  }
  return pattern;
}

bool IsOnScreen(const Vec2& pixel) {
  return pixel.x >= 0 && pixel.y >= 0 && pixel.x <= static_cast<float>(App::ScreenWidth()) &&
         pixel.y <= static_cast<float>(App::ScreenHeight());
}

bool IsOwnWidgetShown(const Object& object) {
  const Ref<Widget> widget = object.Get<Widget>();
  const std::optional<Vec2> pixel = widget && widget->IsVisible() ? Sight::PixelOf(object) : std::nullopt;
  return pixel && IsOnScreen(*pixel);
}

// What has no widget of its own is shown when something below it is.
bool IsShown(const Object& object) {
  if (!object.ActiveInHierarchy()) {
    return false;
  }
  // An enabled widget decides alone; shown children don't help an object whose own widget is out
  // of sight.
  if (const Ref<Widget> widget = object.Get<Widget>(); widget && widget->Enabled()) {
    return IsOwnWidgetShown(object);
  }
  return (object.Get<TouchArea>() && Sight::PixelOf(object)) ||
         std::ranges::any_of(object.Children(), [](const auto& child) { return IsShown(*child); });
}

// What takes a touch that is meant for the object.
Ref<Object> TouchedFor(const Object& object) {
  Ref<TouchArea> area = object.Get<TouchArea>();
  // A label isn't searched downwards: its touches go to an area of its own or to one above it,
  // such as the button it is written on.
  if (!area && !object.Get<Label>()) {
    area = object.GetInDescendants<TouchArea>();
  }
  area = area ? area : object.GetInParents<TouchArea>();
  return area ? Ref<Object>(area->Owner()) : nullptr;
}

// Where a finger reaches it; else why it doesn't.
struct Reach {
  std::optional<Vec2> Pixel;
  std::string Obstacle;
};

Reach ReachOf(const Object& object) {
  if (!IsShown(object)) {
    return {{}, "is hidden"};
  }
  const Ref<Object> touched = TouchedFor(object);
  if (!touched) {
    return {{}, "takes no touches"};
  }
  const Ref<Button> button = touched->Get<Button>();
  if (!touched->Get<TouchArea>()->Enabled() || (button && (!button->IsEnabled() || !button->Enabled()))) {
    return {{}, "is disabled"};
  }
  // If the touched area lies below the object, the finger aims at that area; otherwise at the
  // object itself, as the middle of a large area around it may be somewhere else.
  const std::optional<Vec2> pixel =
      Sight::PixelOf(touched->IsChildOf(Ref<Object>(const_cast<Object&>(object))) ? *touched : object);
  const Ref<Object> top = pixel ? Touches::ObjectAt(*pixel) : nullptr;
  // Without a button, something inside the area may take the touch instead, like a row in a list.
  // A button has to be hit itself.
  if (top == touched || (top && !button && top->IsChildOf(touched))) {
    return {pixel, {}};
  }
  return {{}, top ? "is covered by " + top->ScenePath() : "is out of a finger's reach"};
}

// The last few names tell it well enough.
std::string ShortPath(const Object& object) {
  std::string path = object.Name();
  int names = 1;
  // At most four names: A/B/C/D/E is told as B/C/D/E.
  for (Ref<Object> above = object.Parent(); above && names < 4; above = above->Parent(), ++names) {
    path = above->Name() + "/" + path;
  }
  return ReplaceAll(path, "(Clone)", "");
}

bool IsControl(const Object& object) {
  // A handler is found by its name in the class of any component. A touch area with neither
  // handler nor listener isn't a control.
  const auto has = [&](const char* method) {
    return std::ranges::any_of(object.Components(), [&](const auto& c) { return c->Class().FindMethod(method); });
  };
  return object.Get<TouchArea>() && (object.Get<TouchListener>() || has("OnClick") || has("OnPress"));
}

std::vector<Ref<Object>> Collect(std::string_view what, bool alsoInactive) {
  const std::string pattern = PatternOf(what);
  std::vector<Ref<Object>> found;
  WalkAll([&](Object& object) {
    // Inactive objects are neither matched nor entered, unless they are asked for.
    const bool counts = alsoInactive || object.ActiveSelf();
    if (counts && (HasPath(object, what) || Says(object, what, pattern))) {
      found.emplace_back(object);
    }
    return counts;
  });
  return found;
}

// Of those that are shown, a button that can't be reached counts before a heading with the same words.
Reach BestReach(const std::vector<Ref<Object>>& objects) {
  Reach best{{}, "is nowhere"};
  int bestRank = -1;
  for (const Ref<Object>& object : objects) {
    const Reach reach = ReachOf(*object);
    const Ref<Object> touched = TouchedFor(*object);
    // Hidden is 0, shown 1, a control adds 2 and a free pixel 1. A covered button has 3 and beats
    // a heading within reach with 2, so Locate then gives nothing rather than the heading. Of
    // equals the first stays.
    const int rank = !IsShown(*object) ? 0 : 1 + (touched && IsControl(*touched) ? 2 : 0) + (reach.Pixel ? 1 : 0);
    if (rank > bestRank) {
      best = reach;
      bestRank = rank;
    }
  }
  return best;
}

}  // namespace

std::vector<Ref<Object>> Sight::Matches(std::string_view what) {
  return Collect(what, true);
}

Ref<Object> Sight::Find(std::string_view what) {
  for (const Ref<Object>& object : Collect(what, false)) {
    if (IsShown(*object)) {
      return object;
    }
  }
  return {};
}

std::optional<Vec2> Sight::Locate(std::string_view what) {
  Vec2 pixel;
  // The last character catches anything behind the numbers: "640,360" fills two values and is a
  // pixel, "640,360x" fills three and is looked up as a description.
  if (char more = 0; std::sscanf(std::string(what).c_str(), "%f,%f%c", &pixel.x, &pixel.y, &more) == 2) {
    return pixel;
  }
  return BestReach(Collect(what, false)).Pixel;
}

std::string Sight::ObstacleOf(std::string_view what) {
  const std::vector<Ref<Object>> active = Collect(what, false);
  // Inactive objects are asked only when no active one fits, so that the answer is "is hidden"
  // instead of "is nowhere".
  return BestReach(active.empty() ? Matches(what) : active).Obstacle;
}

std::optional<Vec2> Sight::PixelOf(const Object& object) {
  const Ref<UIRect> rect = object.Get<UIRect>();
  const Vec3 middle = rect ? rect->WorldCentre() : object.Position();
  // Each interface has its camera under the same root.
  for (const Ref<Camera>& camera : Camera::All()) {
    if (camera->ActiveAndEnabled() && camera->Mask().Has(object.Layer()) && camera->Owner().Root() == object.Root()) {
      return Vec2(camera->WorldToScreen(middle));
    }
  }
  for (const Ref<Camera>& camera : Camera::All()) {
    // For what has no such camera under its root, the first orthographic one that draws its layer
    // counts.
    if (camera->ActiveAndEnabled() && camera->Mask().Has(object.Layer()) && camera->Orthographic()) {
      return Vec2(camera->WorldToScreen(middle));
    }
  }
  return {};
}

std::string Sight::TextOf(const Object& object) {
  std::string text;
  for (const Ref<Label>& label : object.GetAllInDescendants<Label>()) {
    if (!label->PrintedText().empty() && IsOwnWidgetShown(label->Owner())) {
      text += (text.empty() ? "" : " ") + label->PrintedText();
    }
  }
  return text;
}

std::string Sight::Describe() {
  std::string lines = "scene " + Scene::Active().Name() + "\n";
  WalkAll([&](Object& object) {
    const Ref<Label> label = object.Get<Label>();
    const Ref<Button> button = object.GetInParents<Button>();
    // Text below a button is told in the button's line, so the other branch leaves it out.
    if (IsControl(object) && IsShown(object)) {
      const std::string text = object.Get<Button>() ? TextOf(object) : "";
      const std::string obstacle = ReachOf(object).Obstacle;
      lines += "  touch " + ShortPath(object) + (text.empty() ? "" : " \"" + text + "\"") +
               (obstacle.empty()                     ? ""
                : obstacle.starts_with("is covered") ? " (is covered)"
                                                     : " (" + obstacle + ")") +
               "\n";
    } else if (label && !button && !label->PrintedText().empty() && IsShown(object)) {
      lines += "  text  " + ShortPath(object) + " \"" + label->PrintedText() + "\"\n";
    }
    return object.ActiveSelf();
  });
  return lines;
}

}  // namespace client

/*
 * Builds templates for tests out of the reflected fields of a class, and finds and clicks objects
 * in what was built. BuildTemplate puts the component on a root; AddFilled and Fill then call each
 * other, one adding components and the other making children for their references, until the depth
 * runs out.
 */
#include "tests/support/Templates.h"

#include "engine/assets/TemplateKey.h"
#include "engine/assets/TemplateSource.h"
#include "engine/ui/Button.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Touch.h"
#include "engine/ui/TouchArea.h"

namespace test {

using namespace engine;

namespace {

// Components that need each other come to an end here.
constexpr int DEEPEST = 3;

void AddFilled(Object& object, const ClassInfo& type, int depth);

// None for assets, interfaces and abstract classes.
const ClassInfo* ComponentClassOf(const std::type_info& type) {
  for (const ClassInfo* info : ClassInfo::All()) {
    // The type is compared first, so only the class in question is instantiated to see whether it
    // is a component.
    if (info->Type() == type && dynamic_cast<Component*>(std::unique_ptr<Managed>(info->New()).get()) != nullptr) {
      return info;
    }
  }
  return nullptr;
}

// Records and lists are opened up without adding depth, and their names grow on the way: the field
// "Label" in the second record of the list "Rows" gets a child named "Rows1.Label". An empty list
// gets none.
void Fill(Object& object, const std::string& name, const TypeInfo& type, void* value, int depth) {
  if (type.Is == TypeInfo::Kind::Record) {
    for (const FieldInfo& field : type.Fields(value)) {
      Fill(object, name + "." + field.Name, *field.Type, field.Of(value), depth);
    }
  } else if (type.Is == TypeInfo::Kind::List) {
    for (std::size_t i = 0; i < type.Count(value); ++i) {
      Fill(object, name + std::to_string(i), *type.Element(), type.At(value, i), depth);
    }
  } else if (type.Is == TypeInfo::Kind::Reference) {
    const ClassInfo* wanted = ComponentClassOf(*type.Target);
    // Marks belong to the text that was named last.
    const auto texts = object.GetAllInDescendants<LocalisedLabel>(true);
    // With no text in the tree yet, the reference goes on to the next branch.
    if (*type.Target == typeid(LocalisedParams) && !texts.empty()) {
      type.SetTarget(value, &TemplateKey::Need<LocalisedParams>(texts.back()->Owner()));
    } else if (wanted != nullptr || *type.Target == typeid(Object)) {
      Object& child = ObjectFactory::NewChild(object, name);
      if (wanted != nullptr) {
        AddFilled(child, *wanted, depth + 1);
      }
      type.SetTarget(value, &child);
    }
  }
}

// The engine's own components do without their references, but some need another beside them.
void AddFilled(Object& object, const ClassInfo& type, int depth) {
  Component& component = ObjectFactory::AddComponent(object, type);
  if (object.Get<LocalisedLabel>() || object.Get<LocalisedParams>()) {
    TemplateKey::Need<Label>(object);
    TemplateKey::Need<LocalisedLabel>(object);
  } else if (object.Get<Button>()) {
    TemplateKey::Need<SpriteWidget>(object);
    TemplateKey::Need<TouchArea>(object);
  }
  const bool isOfEngine = std::string_view(type.Type().name()).starts_with("N6engine");
  // The root is filled whatever its class. Below it only classes from outside the engine are, at
  // depths 1 and 2; at depth 3 a component is still added, but its own references stay unset.
  if (depth == 0 || (!isOfEngine && depth < DEEPEST)) {
    for (const FieldInfo& field : type.Fields(component)) {
      Fill(object, field.Name, *field.Type, field.Of(type.Memory(component)), depth);
    }
  }
}

}  // namespace

Vec2 PixelOf(const Object& object) {
  // The middle of the world is the middle of the screen, and 360 pixels are one unit: a centre at
  // (0.5, -0.25) gives the pixel (820, 270).
  const Vec3 at = object.Get<Widget>()->WorldCentre() * 360;
  return {at.x + 640, at.y + 360};
}

void Click(const Object& object) {
  Touches::Down(0, PixelOf(object));
  Touches::Up(0, PixelOf(object));
}

Ref<Object> Below(const Object& top, std::string_view path) {
  const std::size_t slash = path.find('/');
  Object* next = TemplateSource::SearchBelow(top, path.substr(0, slash));
  // For "A/B" this looks for "A" and then, below what it found, for "B". A name that is missing
  // ends the search with an empty reference.
  return next == nullptr || slash == path.npos ? Ref<Object>(next) : Below(*next, path.substr(slash + 1));
}

Ref<Object> BuildTemplate(const ClassInfo& type) {
  std::unique_ptr<Object> root = ObjectFactory::NewRoot(type.Name(), true);
  AddFilled(*root, type, 0);
  ObjectFactory::Finish(*root);
  return Keep(std::move(root));
}

}  // namespace test

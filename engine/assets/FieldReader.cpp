/*
 * Sets registered fields from JSON by the type information that each field carries. ReadField
 * finds a field by name and has Fill write to its memory; FillOther takes references, lists of
 * calls and records in short form, and goes back to Fill for the parts of such records. The
 * current target, its field and the holder are shared state: Report names them with each fault,
 * and paths to objects are followed from the holder. Wire works the other way round: it finds a
 * reference by a path of steps and points it at the holder or something below it.
 */
#include "engine/assets/FieldReader.h"

#include <deque>

#include "engine/assets/Assets.h"
#include "engine/assets/Styles.h"
#include "engine/core/Layers.h"
#include "engine/json/Json.h"
#include "engine/math/Curve.h"

namespace engine {

namespace {

using Kind = TypeInfo::Kind;

bool IsReference(const JsonNode& node) {
  return node["ref"].IsText() || node["asset"].IsText();
}

// An object has the method when one of its components has it; anything else is asked by its own
// class.
bool HasMethod(const Managed& target, const std::string& method) {
  const auto* object = dynamic_cast<const Object*>(&target);
  if (object == nullptr) {
    return target.Class().FindMethod(method) != nullptr;
  }
  const auto& components = object->Components();
  return std::any_of(components.begin(), components.end(),
                     [&](const auto& component) { return component->Class().FindMethod(method) != nullptr; });
}

bool ReadMask(const JsonNode& node, LayerMask& mask) {
  if (node.IsNumber()) {
    // -1 becomes 0xFFFFFFFF, which is every layer.
    mask.Bits = static_cast<std::uint32_t>(node.ToInt64());  // also the negative way to write it
    return true;
  }
  std::uint32_t bits = 0;
  for (const JsonNode& name : node.IsText() ? std::vector<JsonNode>{node} : node.Items()) {
    const std::optional<int> layer = name.IsText() ? Layers::Find(name.ToText()) : std::nullopt;
    if (!layer) {
      return false;
    }
    // Layers 3 and 5 give 8 | 32 = 40. The mask is written only after the loop, so an unknown name
    // leaves it as it was.
    bits |= 1u << *layer;
  }
  mask.Bits = bits;
  return true;
}

// The object or one of its components, else the nearest below it that the reference can hold.
bool PointAt(Object& object, const TypeInfo& type, void* value) {
  // Breadth first, so a fitting child is taken before a fitting grandchild, and the earlier of two
  // siblings before the later.
  for (std::deque<Object*> open{&object}; !open.empty(); open.pop_front()) {
    if (type.SetTarget(value, open.front())) {
      return true;
    }
    for (const std::unique_ptr<Object>& child : open.front()->Children()) {
      open.push_back(child.get());
    }
  }
  return false;
}

// A value somewhere inside of a field.
struct FieldPlace {
  const TypeInfo* Type;
  void* Value;

  FieldPlace Unwrapped() const {
    if (Type->Is != Kind::Optional) {
      return *this;
    }
    // An empty optional is given a value here, since a step into it needs memory to write to.
    return {Type->Element(), Type->Count(Value) != 0 ? Type->At(Value, 0) : Type->Append(Value)};
  }

  FieldPlace Member(std::string_view name) const {
    if (Type->Is == Kind::Record) {
      for (const FieldInfo& field : Type->Fields(Value)) {
        if (field.Name == name) {
          return {field.Type, field.Of(Value)};
        }
      }
    }
    throw KeyMissing("there is no member " + std::string(name));
  }

  // Lists grow as far as needed.
  FieldPlace Item(const std::string& key) const {
    // Items of a list are numbered with 16 bits, which also limits how far a path can make a list
    // grow.
    const TypeInfo* keyType = Type->Is == Kind::Map ? Type->Key() : &TypeOf<std::uint16_t>();
    if (Type->Is == Kind::Map && keyType->Is == Kind::Text) {
      return {Type->Element(), Type->Insert(Value, &key)};
    }
    // Room for the key in its own type: Fill writes it as keyType says, and Insert reads it back
    // through the same address. It starts at 0 because a 16-bit number doesn't fill it.
    std::size_t number = 0;
    if ((Type->Is != Kind::Map && Type->Is != Kind::List) ||
        !JsonFiller().Fill(JsonNode::Parse(Json::Quote(key)), *keyType, &number)) {
      throw KeyMissing("there is no item " + key);
    }
    if (Type->Is == Kind::Map) {
      return {Type->Element(), Type->Insert(Value, &number)};
    }
    // Item 2 of an empty list takes three calls of Append. A null from Append, which means that
    // nothing can be added, ends the loop.
    while (Type->Count(Value) <= number && Type->Append(Value) != nullptr) {
    }
    return {Type->Element(), Type->At(Value, number)};
  }

  // Of a list of references: a new last one; of an array the first that is empty.
  FieldPlace NextItem() const {
    const TypeInfo* element = Type->Element();
    if (void* added = Type->Append(Value)) {
      return {element, added};
    }
    for (std::size_t i = 0; i < Type->Count(Value); ++i) {
      if (element->GetTarget(Type->At(Value, i)) == nullptr) {
        return {element, Type->At(Value, i)};
      }
    }
    throw OutOfRange("the array is full");
  }

  // By steps such as "[2].label".
  FieldPlace Follow(std::string_view steps) const {
    if (steps.empty()) {
      return Unwrapped();
    }
    // For "[2].label" the end is 3: Item gets "2", and ".label" is left for the next call, where
    // no further mark is found and the end is the length. Each step has to begin with its dot or
    // bracket.
    const std::size_t end = std::min(steps.find_first_of(".[", 1), steps.size());
    const FieldPlace next = steps[0] == '.' ? Unwrapped().Member(steps.substr(1, end - 1))
                                            : Unwrapped().Item(std::string(steps.substr(1, end - 2)));
    return next.Follow(steps.substr(end));
  }
};

std::string_view FirstName(std::string_view field) {
  // "rows[2].label" gives "rows", the part that is a registered field; the rest are steps inside
  // of its value.
  return field.substr(0, field.find_first_of(".["));
}

}  // namespace

const FieldInfo* FieldReader::FindField(const Managed& target, std::string_view name) {
  const std::vector<FieldInfo>& fields = target.Class().Fields(target);
  const auto found = std::ranges::find(fields, name, &FieldInfo::Name);
  return found == fields.end() ? nullptr : &*found;
}

void FieldReader::ReadFields(Managed& target, const JsonNode& fields) {
  for (const auto& [name, node] : fields.Members()) {
    ReadField(target, name, node);
  }
}

void FieldReader::ReadField(Managed& target, std::string_view name, const JsonNode& node) {
  _target = &target;
  _field = name;
  const FieldInfo* field = FindField(target, name);
  if (field == nullptr) {
    Report({}, "is no field of this class");
  } else if (!node.IsNull() && !Fill(node, *field->Type, field->Of(target.Class().Memory(target)))) {
    Report({}, "has a value of the wrong type: " + Describe(node));
  }
}

void FieldReader::Wire(std::string_view field) {
  // Needs a holder. The test passed along accepts only components that have the field, and the
  // lookup after it relies on that when it follows the pointer without a check.
  Component& owner = _source.OwnerOf(field, *_holder, [](const Component& component, std::string_view member) {
    return FindField(component, FirstName(member)) != nullptr;
  });
  const FieldInfo& info = *FindField(owner, FirstName(field));
  // For "rows[2].label" the name is cut off by its length, and "[2].label" is followed from the
  // field's memory.
  FieldPlace place = FieldPlace{info.Type, info.Of(owner.Class().Memory(owner))}.Follow(field.substr(info.Name.size()));
  // A path that ends at a list of references means one more item, so wiring several objects to the
  // same list collects them instead of replacing the first.
  if (place.Type->Is == Kind::List && place.Type->Element()->Is == Kind::Reference) {
    place = place.NextItem();
  }
  const std::string name = owner.Class().Name() + "." + std::string(field);
  if (place.Type->Is != Kind::Reference) {
    throw BadCast(name + " is no reference");
  }
  if (!PointAt(const_cast<Object&>(*_holder), *place.Type, place.Value)) {
    throw BadCast(name + " needs a " + DottedName(*place.Type->Target) + ", and none is here or below");
  }
}

void FieldReader::Report(const std::string& place, const std::string& fault) {
  std::string field = _target == nullptr ? "" : _target->Class().Name() + "." + _field;
  // An index joins the field directly, as in "rows[2]"; a member gets a dot, as in "size.x".
  field += place.empty() || place[0] == '[' ? place : "." + place;
  _source.Tell(_style, _holder == nullptr ? "" : _holder->ScenePath() + " ", field + " " + fault);
}

std::string FieldReader::Describe(const JsonNode& value) const {
  constexpr std::size_t LONGEST = 100;
  const std::string text = value.Write();
  return text.size() > LONGEST ? text.substr(0, LONGEST) + "..." : text;
}

void FieldReader::OnUnknown(std::string_view key) {
  const std::string place = Place();
  Report(place + (place.empty() ? "" : ".") + std::string(key), "is no field of this record");
}

bool FieldReader::FillOther(const JsonNode& node, const TypeInfo& type, void* value) {
  // True means that the node was dealt with, not that a value was set. A fault reported here
  // returns true, so that ReadField doesn't complain about the type as well; false leaves the
  // complaint to the caller.
  try {
    if (type.Is == Kind::Reference) {
      return ReadReference(node, type, value);
    }
    if (type.Is == Kind::CallList) {
      return ReadCalls(node, *static_cast<CallList*>(value));
    }
  } catch (const Error& error) {
    Report(Place(), "can't be read: " + error.Message());
    return true;
  }
  return type.Is == Kind::Record && ReadShortForm(node, type, value);
}

// ---- references

// What the node points to: an object, a component or an asset. Reports a missing one.
Ref<Managed> FieldReader::Target(const JsonNode& node, const std::type_info& wanted) {
  // An asset goes before a reference when a node has both. Without "component" a reference means
  // the object itself.
  if (node.Has("asset")) {
    const std::string& path = node["asset"].ToText();
    const Ref<Managed> asset = Assets::LoadFor(path, wanted);
    if (!asset) {
      Report(Place(), "needs an asset that can't be loaded: " + path);
    }
    return asset;
  }
  const std::string& path = node["ref"].ToText();
  const Object* object = _source.Follow(_holder, path);
  if (object == nullptr) {
    Report(Place(), "refers to an object that isn't there: " + path);
    return {};
  }
  if (node.Has("component")) {
    const ClassInfo* info = ClassInfo::Find(node["component"].ToText());
    const Ref<Component> component = info == nullptr ? Ref<Component>() : object->Get(*info);
    if (!component) {
      Report(Place(), "refers to a component that isn't there: " + path + " " + node["component"].ToText());
    }
    return component;
  }
  return Ref<Managed>(const_cast<Object*>(object));
}

bool FieldReader::ReadReference(const JsonNode& node, const TypeInfo& type, void* value) {
  if (node.IsText()) {
    ReadShortReference(node.ToText(), type, value);
    return true;
  }
  if (!IsReference(node)) {
    return false;
  }
  const Ref<Managed> target = Target(node, *type.Target);
  // A missing target was reported by Target, so only one that doesn't fit is reported here.
  if (target && !type.SetTarget(value, target.Get())) {
    Report(Place(), "refers to something of another class: " + node.Write());
  }
  return true;
}

void FieldReader::ReadShortReference(const std::string& path, const TypeInfo& type, void* value) {
  // Objects go before assets: a path that leads to a fitting object is never tried as an asset.
  Object* object = _source.Search(_holder, path);
  if (object != nullptr && PointAt(*object, type, value)) {
    return;
  }
  const Ref<Managed> asset =
      path.starts_with('/') || path.starts_with('.') ? nullptr : Assets::LoadFor(path, *type.Target);
  if (!asset || !type.SetTarget(value, asset.Get())) {
    Report(Place(), "finds no " + DottedName(*type.Target) + " by the path " + path);
  }
}

// ---- calls

// Calls in braces replace those that were there; short ones join them.
bool FieldReader::ReadCalls(const JsonNode& node, CallList& calls) {
  if (node.IsText()) {
    return ReadCall(node, calls);
  }
  // The first item decides for the whole array whether the calls already there are dropped.
  if (node.IsArray() && !node[0].IsText()) {
    calls.Clear();
  }
  // Stops at the first call that can't be read; those before it stay in the list.
  return node.IsArray() &&
         std::ranges::all_of(node.Items(), [&](const JsonNode& call) { return ReadCall(call, calls); });
}

bool FieldReader::ReadCall(const JsonNode& call, CallList& calls) {
  // Short calls search for their component from the holder, so they need one.
  if (call.IsText() && _holder != nullptr) {
    ReadShortCall(call.ToText(), calls);
    return true;
  }
  if (!IsReference(call) || !call["method"].IsText()) {
    return false;
  }
  // The wanted type matters only for an asset, which is then loaded as a template.
  const Ref<Managed> target = Target(call, typeid(Object));
  const std::string& method = call["method"].ToText();
  if (target && HasMethod(*target, method)) {
    calls.Add(target, method, ReadArgument(call["value"]));
  } else if (target) {
    Report(Place(), "calls a method that isn't there: " + call["ref"].ToText() + " " + method);
  }
  return true;
}

void FieldReader::ReadShortCall(std::string_view text, CallList& calls) {
  Argument argument;
  // "Show(5)" has its bracket at 4, so one character from 5 on is the argument and "Show" the
  // method. "Show" and "Show()" both pass an empty argument.
  if (const std::size_t open = text.find('('); open != std::string_view::npos && text.ends_with(')')) {
    argument = ReadShortArgument(text.substr(open + 1, text.size() - open - 2));
    text = text.substr(0, open);
  }
  Component& owner = _source.OwnerOf(text, *_holder, [](const Component& component, std::string_view method) {
    return component.Class().FindMethod(method) != nullptr;
  });
  calls.Add(Ref<Managed>(owner), std::string(text), argument);
}

Argument FieldReader::ReadArgument(const JsonNode& node) {
  switch (node.GetKind()) {
    case JsonNode::Kind::Null:
      return {};
    case JsonNode::Kind::Bool:
      return node.ToBool();
    case JsonNode::Kind::Text:
      return node.ToText();
    case JsonNode::Kind::Number: {
      const double number = node.ToDouble();
      // Whole numbers go as integers, even when written as 3.0; 3.5 stays a double. Below 2 to the
      // power of 53 a double holds each whole number exactly, so nothing is lost.
      return number == std::nearbyint(number) && std::abs(number) < 0x1p53 ? Argument(node.ToInt64())
                                                                           : Argument(number);
    }
    default:
      break;
  }
  if (IsReference(node)) {
    return Target(node, typeid(DataAsset));
  }
  // What is left is read as two numbers, such as [3, 4].
  Vec2 pair;
  if (!Fill(node, TypeOf<Vec2>(), &pair)) {
    Report(Place(), "has an argument that no method takes");
  }
  return pair;
}

// 5, true, English, @Object or @Object:Class.
Argument FieldReader::ReadShortArgument(std::string_view text) {
  if (!text.starts_with('@')) {
    // "-5" and "0.5" are parsed as numbers, but "1e5" stays text because of its letter. Empty text
    // would pass this test too, so it is sorted out first in the next line.
    const bool isJson = text == "true" || text == "false" || text.find_first_not_of("-.0123456789") == text.npos;
    return text.empty() ? Argument() : isJson ? ReadArgument(JsonNode::Parse(text)) : Argument(std::string(text));
  }
  const std::size_t colon = text.find(':');
  // In "@Door:Lock" the colon is at 5, so four characters from 1 on give "Door". Without a colon
  // the length wraps to a huge number and substr takes all that is left.
  Ref<Managed> target(_source.Search(_holder, text.substr(1, colon - 1)));
  if (target && colon != std::string_view::npos) {
    const ClassInfo* info = ClassInfo::Find(text.substr(colon + 1));
    // An unknown class and a component that the object lacks both end as none, and so in the
    // exception below.
    target = info == nullptr ? Ref<Component>() : target.As<Object>()->Get(*info);
  }
  if (!target) {
    throw KeyMissing("there is no " + std::string(text));
  }
  return target;
}

// Records that are pleasant to write without their keys.
bool FieldReader::ReadShortForm(const JsonNode& node, const TypeInfo& type, void* value) {
  if (*type.Type == typeid(LayerMask)) {
    return ReadMask(node, *static_cast<LayerMask*>(value));
  }
  if (*type.Type == typeid(Colour) && node.IsText()) {
    // An unknown colour leaves the old value in place and is refused.
    const std::optional<Colour> colour = Styles::FindColour(node.ToText());
    *static_cast<Colour*>(value) = colour.value_or(*static_cast<Colour*>(value));
    return colour.has_value();
  }
  // Three numbers are angles; with four the node goes on to the plain list of fields at the end.
  if (*type.Type == typeid(Quat) && node.Count() == 3) {
    Vec3 angles;
    const bool fits = Fill(node, TypeOf<Vec3>(), &angles);
    *static_cast<Quat*>(value) = Quat::FromAngles(angles);
    return fits;
  }
  const std::vector<FieldInfo>& fields = type.Fields(value);
  // A list of lists of numbers is taken as the first field alone, without the braces of the
  // record.
  if (*type.Type == typeid(Curve) && node[0][0].IsNumber()) {
    return Fill(node, *fields[0].Type, fields[0].Of(value));  // its keys alone
  }
  // One number for all the numbers that the record begins with, such as both ends of a range.
  if (node.IsNumber() && *type.Type != typeid(Colour) && *type.Type != typeid(Quat)) {
    std::size_t count = 0;
    // Stops at the first field that isn't a float. With two floats and a text, 5 sets both floats
    // and leaves the text; a record that begins with another kind refuses the number.
    for (; count < fields.size() && fields[count].Type->Is == Kind::Float; ++count) {
      Fill(node, *fields[count].Type, fields[count].Of(value));
    }
    return count > 0;
  }
  const bool isVector = *type.Type == typeid(Vec2) || *type.Type == typeid(Vec3);
  // Vectors must be given whole, so [1, 2] is no Vec3. Other records may leave out their last
  // fields, which keep their values.
  const std::size_t least = isVector ? fields.size() : 1;
  if (!node.IsArray() || node.Count() < least || node.Count() > fields.size()) {
    return false;
  }
  bool fits = true;
  for (std::size_t i = 0; i < node.Count(); ++i) {
    // Fill comes before the old result, so the items after a bad one are still read and their
    // faults reported.
    fits = Fill(node[i], *fields[i].Type, fields[i].Of(value)) && fits;
  }
  return fits;
}

}  // namespace engine

#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/ui/Look.h"

namespace engine {

// The screen of a component that nobody has drawn: each reference field that is still empty gets a widget named after
// it, laid out as a form. "fill": true in a template asks for it:
//
//   {"name": "PromptPopup", "layer": "Popups", "components": [
//     {"type": "GameUI.Popups.PromptPopup", "fill": true, "fields": {"_currentType": "PromptPopup"}}]}
//
// Titles stand at the top, then pictures, texts and values in columns, lists, and buttons at the bottom. A label that
// belongs to a button by its name ("_yesBtnLabel" to "_yesBtn") is its caption. "OnYesBtnClicked" is bound to
// "_yesBtn"; such a method without a button gets one.
class Form {
 public:
  static void Fill(Component& component);

 private:
  // An empty reference field, also one inside of a record or an array.
  struct Slot {
    std::string Name;
    const TypeInfo* Type;
    void* Place;
    const ClassInfo* Wanted;  // none = an object
  };
  struct Entry {
    enum class Part { Title, Picture, Text, Value, List, Form };
    Part Is;
    Ref<Widget> Frame;
    Vec2 Size;
    Ref<Label> Caption;  // to the left of a value
  };

  Form(Component& component, const Ref<Object>& body, float width, std::string title)
      : _component(component), _body(body), _width(width), _title(std::move(title)) {}
  // Answers the size that the body needs.
  Vec2 Build();

  void Collect(const std::vector<FieldInfo>& fields, void* memory, const std::string& prefix);
  void AddButton(const std::string& name, const Slot* slot);
  void BindMethods();
  bool FillText(const Slot& slot);
  bool FillList(const Slot& slot);
  bool FillWidget(const Slot& slot);
  void FillObject(const Slot& slot);
  void FillOther(const Slot& slot);
  void AddValue(const Ref<Widget>& frame, const std::string& name);
  Ref<ScrollView> List(const std::string& name);
  Vec2 Arrange();
  void Put(const Entry& entry, const Rectangle& place) const;

  Component& _component;
  Ref<Object> _body;
  float _width;  // of a column
  std::string _title;
  std::vector<Slot> _slots;
  std::vector<Entry> _entries;
  std::map<std::string, Ref<Label>> _texts;  // by what is left of the name without "Label" and the like
  std::vector<std::pair<std::string, Ref<Button>>> _buttons;
  Ref<Button> _close;
  Ref<ScrollView> _list;
  bool _titled = false;
  bool _isInner = false;
};

}  // namespace engine

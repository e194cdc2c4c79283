#pragma once

#include "engine/reflect/CallList.h"
#include "engine/ui/Label.h"

namespace engine {

// Shows one of several texts; a click opens them as a list to choose from.
class PopupList : public Component {
 public:
  void Clear();
  void Add(std::string text);
  const std::vector<std::string>& Items() const { return _items; }
  // "" = none.
  const std::string& Selected() const { return _selected; }
  void Select(std::string text, bool notify = true);
  CallList OnChange;
  // Shows the selected text.
  const Ref<engine::Label>& Label() const { return _label; }
  void SetLabel(const Ref<engine::Label>& label);

  bool IsOpen() const { return static_cast<bool>(_list); }
  void Open();
  void Close();
  void OnClicked();

 protected:
  void OnDisabled() override;
  void OnFieldsSet() override;

 private:
  void Show();
  void OnOtherClicked(Ref<Object> object);

  std::vector<std::string> _items;
  std::string _selected;
  Ref<engine::Label> _label;
  Ref<Object> _list;  // while it is open

  COMPONENT(PopupList, Component)
  FIELDS(OnChange, FIELD_AS(_items, "Items"), FIELD_AS(_selected, "Selected"), FIELD_AS(_label, "Label"))
  METHODS(FIELD_AS(OnClicked, "OnClick"))
};

}  // namespace engine

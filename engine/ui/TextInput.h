#pragma once

#include "engine/reflect/CallList.h"
#include "engine/ui/Label.h"

namespace engine {

NAMED_ENUM(InputKind, Text, Number, Password)

// A line that the player types into, with the keyboard or the one on the touch screen.
class TextInput : public Component {
 public:
  const std::string& Value() const { return _value; }
  void SetValue(std::string text, bool notify = true);
  // Shown while it is empty.
  const std::string& Placeholder() const { return _placeholder; }
  void SetPlaceholder(std::string text);
  // In UTF-16 units; 0 = none.
  int CharacterLimit() const { return _characterLimit; }
  void SetCharacterLimit(int limit);
  InputKind Kind() const { return _kind; }
  void SetKind(InputKind kind);
  const Ref<engine::Label>& Label() const { return _label; }
  void SetLabel(const Ref<engine::Label>& label);
  Colour TextColour() const { return _textColour; }
  void SetTextColour(const Colour& colour);

  CallList OnChange;
  CallList OnSubmit;

  bool HasFocus() const;
  void Focus();
  void RemoveFocus();
  // The one that the keyboard writes into.
  static Ref<TextInput> Focused();
  // What the keyboard sends.
  void Type(std::string_view text);
  void EraseLast();
  void Submit();

  void OnClicked() { Focus(); }

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;
  void OnFieldsSet() override;

 private:
  void Show();
  // A long line isn't made smaller: what has room is its end while one writes, else its start.
  std::string PartOf(const std::string& text) const;
  // Tab goes on to the next field, with shift back, return submits, escape only ends the writing.
  void Take(std::string typed);
  Ref<TextInput> Neighbour(bool after);
  void OnOtherClicked(Ref<Object> object);

  std::string _value;
  std::string _placeholder;
  int _characterLimit = 0;
  InputKind _kind = InputKind::Text;
  bool _focusesWhenShown = false;  // there is nothing else to do before
  Ref<engine::Label> _label;
  Colour _textColour{1, 1, 1, 1};
  int _room = 0;  // the label's width when it was filled
  bool _caretShown = false;
  bool _focusedByClick = false;  // that click is not one beside it

  COMPONENT(TextInput, Component)
  FIELDS(OnChange, OnSubmit, FIELD_AS(_value, "Value"), FIELD_AS(_placeholder, "Placeholder"),
         FIELD_AS(_characterLimit, "CharacterLimit"), FIELD_AS(_kind, "Kind"),
         FIELD_AS(_focusesWhenShown, "FocusesWhenShown"), FIELD_AS(_label, "Label"),
         FIELD_AS(_textColour, "TextColour"))
  METHODS(FIELD_AS(OnClicked, "OnClick"), RemoveFocus, Submit)
};

}  // namespace engine

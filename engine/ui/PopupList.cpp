/*
 * Holds a set of texts with one selected, and on a click builds a temporary list of buttons, one
 * for each text. _list is set only while that list stands, so it is both the handle to destroy and
 * the open state. Choosing an item goes through Select, which updates the label before OnChange is
 * called.
 */
#include "engine/ui/PopupList.h"

#include "engine/ui/Look.h"
#include "engine/ui/Touch.h"
#include "engine/ui/UI.h"

namespace engine {

REGISTER(PopupList)

void PopupList::Clear() {
  Close();
  _items.clear();
}

void PopupList::Add(std::string text) {
  _items.push_back(std::move(text));
}

void PopupList::Select(std::string text, bool notify) {
  // Choosing the text that is already selected calls no listener.
  if (text == _selected) {
    return;
  }
  _selected = std::move(text);
  Show();
  if (notify) {
    OnChange();
  }
}

void PopupList::SetLabel(const Ref<engine::Label>& label) {
  _label = label;
  Show();
}

void PopupList::Show() {
  if (_label) {
    _label->SetText(_selected);
  }
}

// The list stands in a panel over everything else, below the button, or above it where more of it fits. It scrolls when
// it is longer than that.
void PopupList::Open() {
  if (IsOpen() || _items.empty()) {
    return;
  }
  constexpr int ON_TOP = 10000;
  const Ref<Widget> own = Get<Widget>();
  const Rectangle place = own ? own->LocalRect() : Rectangle{-100, -18, 200, 36};
  const float row = Theme::FINGER;
  _list = UI::AddChild(Ref<Object>(Owner()));
  _list->SetName("Items");
  _list->Add<Panel>()->SetDepth(ON_TOP);
  const Rectangle screen = _list->Get<Panel>()->LocalRect();
  const float whole = row * static_cast<float>(_items.size()) + Theme::GAP;
  const float below = place.y - screen.y - Theme::GAP;
  const float above = screen.Top() - place.Top() - Theme::GAP;
  // Below wins when the whole list fits there or when above has no more room. With a list of 300,
  // 200 below and 250 above, it opens above and is cut to 250.
  const bool isBelow = below >= std::min(whole, above);
  const float height = std::min(whole, isBelow ? below : above);
  const Ref<ScrollView> view =
      Look::List(_list, "List", {place.x, isBelow ? place.y - 2 - height : place.Top() + 2, place.width, height});
  view->Panel()->SetDepth(ON_TOP + 1);
  const Ref<Object> content = view->Owner().Child("Content");
  const float width = place.width - Theme::GAP - 10;
  for (std::size_t i = 0; i < _items.size(); ++i) {
    const std::string& text = _items[i];
    // Rows are counted down from 0 with one unit free at either edge: for a row of 40 the first
    // button covers -39 to -1, the second -79 to -41.
    const Ref<Button> item = Look::PushButton(content, text, {0, -row * static_cast<float>(i + 1) + 1, width, row - 2},
                                              text, text == _selected);
    item->Owner().Add<DragScrollItem>();
    // Closes first, so listeners of OnChange already find IsOpen false.
    item->OnClick.Add(this, text, [this, text] {
      Close();
      Select(text);
    });
  }
  view->ResetPosition();
  Touches::OnAnyClick().Add(this, &PopupList::OnOtherClicked);
}

void PopupList::Close() {
  Touches::OnAnyClick().Remove(this, &PopupList::OnOtherClicked);
  if (_list) {
    Destroy(_list);
  }
  // IsOpen reads this, so it has to be emptied for the next click to open the list again.
  _list = nullptr;
}

void PopupList::OnOtherClicked(Ref<Object> object) {
  if (!object || !object->IsChildOf(Ref<Object>(Owner()))) {
    Close();
  }
}

void PopupList::OnClicked() {
  IsOpen() ? Close() : Open();
}

void PopupList::OnDisabled() {
  Close();
  Component::OnDisabled();
}

void PopupList::OnFieldsSet() {
  Component::OnFieldsSet();
  Show();
}

}  // namespace engine

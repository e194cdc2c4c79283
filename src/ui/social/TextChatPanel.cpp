/*
 * Shows chat lines as rows of a table and keeps the newest in view. ShowLines replaces all rows at
 * once, while added lines wait in _newLines until OnAfterFrame lays them out together. Submitted
 * text goes to the virtual Send, whose answer decides whether the input is emptied.
 */
#include "ui/social/TextChatPanel.h"

#include "engine/localisation/Localisation.h"
#include "engine/text/Format.h"
#include "engine/ui/Label.h"
#include "engine/ui/UI.h"
#include "profile/LocalUser.h"
#include "social/ChatText.h"
#include "ui/social/RowList.h"

namespace GameUI {

// One line of the chat. The table gives it its width.
class MessageScrollListItem : public engine::Component {
 public:
  void Fill(const std::string& text) { _label->SetText(text); }

 private:
  engine::Ref<engine::Label> _label;

  COMPONENT(MessageScrollListItem, engine::Component)
  FIELDS(_label)
};

REGISTER(MessageScrollListItem)
REGISTER(TextChatPanel)

TextChatPanel::Line TextChatPanel::MessageLine(int senderID, const std::string& senderName, const std::string& text) {
  // The local user's name gets a colour of its own. Name and text are escaped, so that only the
  // tags written here act as markup.
  return {Format(senderID == LocalUser::UserID() ? "[FDDD50]{0}[-]: {1}" : "[4EC7FF]{0}[-]: {1}",
                 engine::UI::EscapeMarkup(senderName), engine::UI::EscapeMarkup(text)),
          senderID};
}

void TextChatPanel::OnEnabled() {
  BaseScrollPanelWithAutoScroll::OnEnabled();
  StartRoutine(ShowEndWhenLaidOut());
}

// How high a line is depends on a width that a window doesn't know before its first frame.
engine::Routine TextChatPanel::ShowEndWhenLaidOut() {
  co_await engine::NextFrame();
  ShowEnd();
}

// The rows are laid out first, because the end of the list depends on their heights. A spring
// still running would move the view away again.
void TextChatPanel::ShowEnd() {
  Table()->Reposition();
  ScrollView()->StopSpring();
  ScrollView()->ResetPosition();
}

void TextChatPanel::ShowLines(const std::vector<Line>& lines) {
  // Lines still waiting would otherwise be added after the new list at the end of the frame.
  _newLines.clear();
  FillRows<MessageScrollListItem>(*Table(), lines,
                                  [](MessageScrollListItem& row, const Line& line) { row.Fill(line.Markup); });
  ShowEnd();
}

void TextChatPanel::OnAfterFrame() {
  if (_newLines.empty()) {
    return;
  }
  // Empties the queue in the same step, so that no line is laid out twice.
  std::vector<Line> lines = std::exchange(_newLines, {});
  KeepNewestLines(lines);
  const bool readsNewest = LayOutWith([&] {
    const std::vector<engine::Ref<engine::Object>> shown = Table()->Children();
    // Hides the oldest rows beyond the limit. Were it 100, 98 rows and 5 new lines would hide rows
    // 0 to 2. The sum avoids a subtraction, which would wrap around below zero while the chat is
    // short.
    for (std::size_t i = 0; i + MOST_CHAT_LINES < shown.size() + lines.size(); ++i) {
      shown[i]->SetActive(false);
    }
    GUIHelper::FillComplicatedGUIList<MessageScrollListItem>(
        Table()->Owner(), static_cast<int>(lines.size()), false,
        [&](int index, const engine::Ref<MessageScrollListItem>& row) {
          row->Fill(lines[static_cast<std::size_t>(index)].Markup);
          // A row may have stood anywhere in the table; moving each to the end in turn puts them
          // in the order of the lines.
          row->Owner().MoveToLast();
        });
  });
  const bool hasOwn = std::ranges::count(lines, LocalUser::UserID(), &Line::SenderID) > 0;
  ScrollItemToBottom(Table()->Children().back(), hasOwn, false, readsNewest);
}

void TextChatPanel::OnInpuSubmit() {
  if (_msgInput->Value().empty()) {
    return;
  }
  // Text that Send refuses stays in the field for another try.
  if (Send(_msgInput->Value())) {
    CleanMsgInput();
  }
  _msgInput->Focus();  // he writes on
}

void TextChatPanel::CleanMsgInput() {
  _msgInput->SetPlaceholder(engine::Localisation::Translate("Gui/txtWriteAMessage"));
  _msgInput->SetValue("", false);
}

}  // namespace GameUI

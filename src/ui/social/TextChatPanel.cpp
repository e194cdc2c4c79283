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

void TextChatPanel::ShowEnd() {
  Table()->Reposition();
  ScrollView()->StopSpring();
  ScrollView()->ResetPosition();
}

void TextChatPanel::ShowLines(const std::vector<Line>& lines) {
  FillRows<MessageScrollListItem>(*Table(), lines,
                                  [](MessageScrollListItem& row, const Line& line) { row.Fill(line.Markup); });
  ShowEnd();
}

void TextChatPanel::AddLine(const Line& line) {
  const std::vector<engine::Ref<engine::Object>> lines = Table()->Children();
  if (lines.size() >= MOST_CHAT_LINES) {
    lines.front()->SetActive(false);
  }
  GUIHelper::FillComplicatedGUIList<MessageScrollListItem>(
      Table()->Owner(), 1, false, [&](int, const engine::Ref<MessageScrollListItem>& row) {
        row->Fill(line.Markup);
        row->Owner().MoveToLast();
        LayOutWith(row->Owner());
        ScrollItemToBottom(row->Owner(), line.SenderID == LocalUser::UserID(), false, lines.empty());
      });
}

void TextChatPanel::CleanMsgInput() {
  _msgInput->SetPlaceholder(engine::Localisation::Translate("Gui/txtWriteAMessage"));
  _msgInput->SetValue("", false);
}

}  // namespace GameUI

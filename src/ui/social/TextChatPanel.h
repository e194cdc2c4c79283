#pragma once

#include "engine/ui/Grid.h"
#include "engine/ui/Panel.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/TextInput.h"
#include "ui/framework/widgets/BaseScrollPanelWithAutoScroll.h"

namespace GameUI {

// What the chats of a squad and of two friends share: lines of text above an input.
class TextChatPanel : public BaseScrollPanelWithAutoScroll {
 public:
  void OnInpuSubmit();

 protected:
  struct Line {
    std::string Markup;
    int SenderID = 0;
  };

  // False when the text is to stay in the field.
  virtual bool Send(const std::string&) { return false; }
  static Line MessageLine(int senderID, const std::string& senderName, const std::string& text);

  void OnEnabled() override;
  void OnAfterFrame() override;
  // In place of all others, with the last one in view.
  void ShowLines(const std::vector<Line>& lines);
  // All lines of a frame are laid out together at its end.
  void AddLine(Line line) { _newLines.push_back(std::move(line)); }
  void CleanMsgInput();

  engine::Ref<engine::TextInput> _msgInput;

 private:
  void ShowEnd();
  engine::Routine ShowEndWhenLaidOut();

  std::vector<Line> _newLines;

  COMPONENT(TextChatPanel, BaseScrollPanelWithAutoScroll)
  FIELDS(_msgInput)
  METHODS(OnInpuSubmit)
};

}  // namespace GameUI

/*
 * Turns squad messages into lines of the base text panel, and funnels joins, departures and kicks
 * into one notice method, where a flag tells arriving from leaving.
 */
#pragma once

#include "social/squads/Squad.h"
#include "ui/social/TextChatPanel.h"

namespace GameUI::Squads {

// The squad's chat, and who comes and goes while it is shown.
class ChatPanel : public TextChatPanel {
 public:
  void Fill();
  void AddNewMessageView(const Squad::ChatMessagePtr& msg) { AddLine(LineOf(msg)); }
  void AddUserJoinedOrLeftMsgView(const Squad::Member& m, bool joined);

 protected:
  bool Send(const std::string& text) override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  static Line LineOf(const Squad::ChatMessagePtr& msg);
  void Listen(bool listens);
  void OnJoined(const Squad::MemberPtr& m) { AddUserJoinedOrLeftMsgView(*m, true); }
  void OnLeft(const Squad::MemberPtr& m) { AddUserJoinedOrLeftMsgView(*m, false); }
  // A kick reads as a plain departure; who did the kicking is dropped.
  void OnKicked(const Squad::MemberPtr& kicked, const Squad::MemberPtr&) { OnLeft(kicked); }

  COMPONENT(ChatPanel, TextChatPanel)
  FIELDS()
};

}  // namespace GameUI::Squads

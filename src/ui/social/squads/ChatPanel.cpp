/*
 * Shows the current squad's chat and sends what the player types. On enabling it starts to listen,
 * clears the input and builds the lines from the squad's stored messages; after that, events add
 * to them one by one until the panel is disabled.
 */
#include "ui/social/squads/ChatPanel.h"

#include "engine/localisation/Localisation.h"
#include "engine/text/Format.h"
#include "engine/ui/UI.h"
#include "foundation/Listening.h"
#include "social/squads/SquadController.h"

namespace GameUI::Squads {

REGISTER(ChatPanel)

using engine::Localisation;

void ChatPanel::OnEnabled() {
  TextChatPanel::OnEnabled();
  Listen(true);
  CleanMsgInput();
  Fill();
}

void ChatPanel::OnDisabled() {
  TextChatPanel::OnDisabled();
  Listen(false);
}

void ChatPanel::Listen(bool listens) {
  SquadController& squads = SquadController::Instance();
  SetListening(listens, squads.OnNewChatMessageReceivedEvent, this, &ChatPanel::AddNewMessageView);
  SetListening(listens, squads.OnNewMemberJoinedEvent, this, &ChatPanel::OnJoined);
  SetListening(listens, squads.OnMemberLeftEvent, this, &ChatPanel::OnLeft);
  SetListening(listens, squads.OnMemberHasBeenKickedEvent, this, &ChatPanel::OnKicked);
}

ChatPanel::Line ChatPanel::LineOf(const Squad::ChatMessagePtr& msg) {
  // A message without a known sender gets the id 0 and a general name.
  return msg->Sender != nullptr ? MessageLine(msg->Sender->UserID(), msg->Sender->FullName(), msg->Text)
                                : MessageLine(0, Localisation::Translate("Gui/txtPlayer"), msg->Text);
}

void ChatPanel::Fill() {
  std::vector<Line> lines;
  // Without a squad the list stays empty, and ShowLines is still called with it.
  if (const std::shared_ptr<Squad>& squad = SquadController::Instance().CurrentSquad()) {
    std::ranges::transform(squad->ChatMessages(), std::back_inserter(lines), &LineOf);
  }
  ShowLines(lines);
}

void ChatPanel::AddUserJoinedOrLeftMsgView(const Squad::Member& m, bool joined) {
  // The name is escaped so that brackets in it aren't read as markup like the colour tag around
  // it.
  AddLine({Format("[C7C7C7]{0} {1}[-]", engine::UI::EscapeMarkup(m.FullName()),
                  Localisation::Translate(joined ? "Clans/txtUserJoinedTheClan" : "Clans/txtUserLeftTheClan")),
           m.UserID()});
}

bool ChatPanel::Send(const std::string& text) {
  SquadController::Instance().SendChatMessage(text);
  // Reports success without waiting for an answer from the controller.
  return true;
}

}  // namespace GameUI::Squads

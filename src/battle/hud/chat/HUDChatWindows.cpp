/*
 * Runs the two chat windows of the battle HUD: the panel with messages and a text line, and the
 * panel of ready-made phrases. Both send through the shared BattleChatManager handed over in Init,
 * and both close on a press outside their tagged objects. The message panel redraws from the
 * manager's history when opened or when a message comes while it is open; otherwise it counts
 * unread ones. The unsent text is static, so it outlives the panel.
 */
#include "battle/hud/chat/HUDChatWindows.h"

#include "battle/hud/HUDHelpers.h"
#include "battle/hud/chat/BaseBattleChatMessage.h"
#include "data/config/StaticAndConstItems.h"
#include "engine/core/Log.h"
#include "engine/localisation/Localisation.h"
#include "engine/ui/Grid.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/Touch.h"
#include "ui/framework/widgets/FillInOrder.h"
#include "ui/framework/widgets/GUIHelper.h"
#include "ui/framework/widgets/SmallNotificationView.h"
#include "ui/framework/widgets/UIToggle.h"

namespace GameUI::Battle::HUD {

using engine::Ref;

REGISTER(HUDChatWindow)
REGISTER(HUDChatPanel)
REGISTER(HUDChatSamplesPanelItem)
REGISTER(HUDChatSamplesPanel)

void HUDChatWindow::Init(const std::shared_ptr<BattleChatManager>& chat) {
  _chat = chat;
  // Offers the team choice only where there are teams.
  _msgSpreadModeToggle->SetVisibleStateByIndex(static_cast<int>(BattleChatManager::MsgTargetMode::Team),
                                               chat->HasTeams());
}

void HUDChatWindow::SetOpen(bool open) {
  Owner().SetActive(open);
  _openBtn->SetState(open);
}

void HUDChatWindow::OnEnabled() {
  engine::Touches::OnAnyPress().Add(this, &HUDChatWindow::OnPressAnyUIObject);
  // The window may be enabled before Init. The toggle is set before the handler is added, so
  // showing "everybody" in a battle without teams can't overwrite the saved choice of the team.
  if (_chat) {
    _msgSpreadModeToggle->EnableByIndex(static_cast<int>(_chat->TargetMode()));
  }
  _msgSpreadModeToggle->OnToggleIndexChanged.Add(this, &HUDChatWindow::OnMsgSpreadModeToggled);
}

void HUDChatWindow::OnDisabled() {
  engine::Touches::OnAnyPress().Remove(this, &HUDChatWindow::OnPressAnyUIObject);
  if (_msgSpreadModeToggle) {
    _msgSpreadModeToggle->OnToggleIndexChanged.Remove(this, &HUDChatWindow::OnMsgSpreadModeToggled);
  }
}

// What lies inside of a tagged object counts as tagged.
void HUDChatWindow::OnPressAnyUIObject(Ref<engine::Object> go) {
  // Climbs from the pressed object through its parents until one has the tag. A press on no object
  // at all leaves the window open.
  for (Ref<engine::Object> above = go; above; above = above->Parent()) {
    if (above->Tag() == _tag) {
      return;
    }
  }
  if (go) {
    ResetView();
  }
}

void HUDChatWindow::OnMsgSpreadModeToggled(int index, int /*previous*/) {
  // The index is cast straight to the mode, so the toggle's order must match the enum: 0 is All, 1
  // is Team.
  BattleChatManager::SetSelectedBattleMsgTargetMode(static_cast<BattleChatManager::MsgTargetMode>(index));
}

void HUDChatPanel::Init(const std::shared_ptr<BattleChatManager>& chat) {
  // The base stores the chat first, because OnChatMessage may need it as soon as it is added.
  HUDChatWindow::Init(chat);
  chat->OnChatMessageReceivedEvent.Add(this, &HUDChatPanel::OnChatMessage);
  _msgInput->SetCharacterLimit(BattleChatManager::MAX_MESSAGE_LENGTH);
  _msgCountNotification->SetCount(0);
}

void HUDChatPanel::OnEnabled() {
  HUDChatWindow::OnEnabled();
  _dontDisterbedToggle->SetState(BattleChatManager::DontDisturbed());
  _msgInput->SetValue(_lastMsgText);
  // Opening the panel counts as reading: both the number and its label go back to 0.
  _msgCountNotification->SetCount(_newMsgCount = 0);
  if (_chat) {
    ShowHistory();
  }
}

void HUDChatPanel::OnChatMessage(const BattleChatMessage& m) {
  // The player's own messages also come back here, for instance a phrase sent while this panel is
  // closed, and don't count. With 2 unread, one's own leaves 2 and another's makes 3.
  if (IsChatOpened()) {
    ShowHistory();
  } else if (m.SenderActorID != m.LocalPlayerActorID) {
    _msgCountNotification->SetCount(++_newMsgCount);
  }
}

void HUDChatPanel::ShowHistory() {
  const std::deque<BattleChatMessage>& history = _chat->History();
  GUIHelper::HideItems<HUDChatMsgItemView>(_chatTable->Owner());
  GUIHelper::FillComplicatedGUIList<HUDChatMsgItemView>(_chatTable->Owner(), static_cast<int>(history.size()), true,
                                                        [&](int index, const Ref<HUDChatMsgItemView>& item) {
                                                          item->Fill(history[index]);
                                                          // The history runs oldest first, and each row goes
                                                          // in front of those before it: A, B, C ends up as C,
                                                          // B, A.
                                                          item->Owner().MoveToFirst();
                                                        });
  _chatTable->Reposition();
  _chatScrollView->ResetPosition();
}

void HUDChatPanel::OnToggleDontDisturbedBtnClicked() {
  BattleChatManager::SetDontDisturbed(!BattleChatManager::DontDisturbed());
  _dontDisterbedToggle->SetState(BattleChatManager::DontDisturbed());
}

void HUDChatPanel::OnSubmitMsgBtnClicked() {
  // When sending fails, the text stays in the line for another try.
  if (_chat->SendChatMessage(_msgInput->Value())) {
    _msgInput->SetValue("", false);
    _msgInput->RemoveFocus();
    // Without this the next opening would put the sent text back.
    _lastMsgText.clear();
  }
}

void HUDChatPanel::OnMsgTextChanged() {
  _lastMsgText = _msgInput->Value();
}

void HUDChatSamplesPanelItem::Fill(const std::string& sampleTerm) {
  _sampleTerm = sampleTerm;
  _locLabel->SetTerm(sampleTerm);
}

void HUDChatSamplesPanelItem::OnSampleClicked() {
  if (_onClickedHandler) {
    _onClickedHandler(*this);
  }
}

void HUDChatSamplesPanel::OnStarted() {
  const auto& terms = StaticAndConstItems::CHAT_SAMPLES_TERMS;
  FillInOrder<HUDChatSamplesPanelItem>(_grid->Owner(), terms, [this](HUDChatSamplesPanelItem& item, const auto& term) {
    // The handler holds a bare pointer to this panel, so the items must not outlive it.
    item.InitCallbacks([this](const HUDChatSamplesPanelItem& clicked) { OnSampleItemsHasBeenClicked(clicked); });
    item.Fill(std::string(term));
  });
  _grid->Reposition();
}

void HUDChatSamplesPanel::OnEnabled() {
  HUDChatWindow::OnEnabled();
  PlayUISound(BattleSoundEventType::UseWalkieTalkie_1);
}

void HUDChatSamplesPanel::OnSampleItemsHasBeenClicked(const HUDChatSamplesPanelItem& item) {
  if (item.SampleTerm().empty()) {
    engine::Log::Error(
        "[HUDChatSamplesPanel.OnSampleItemsHasBeenClicked(...)] clicked item is null or clickedItem.SampleTerm is null "
        "or empty");
    return;
  }
  // Translated before sending, so everyone receives the same finished text. It goes to whoever is
  // chosen in the toggle, as typed messages do. The panel closes whatever the result.
  _chat->SendChatMessage(engine::Localisation::Translate(item.SampleTerm()));
  PlayUISound(BattleSoundEventType::UseWalkieTalkie_2);
  ResetView();
}

}  // namespace GameUI::Battle::HUD

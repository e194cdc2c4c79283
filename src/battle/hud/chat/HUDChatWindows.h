#pragma once

#include <memory>
#include <string>

#include "battle/hud/BaseHUDObject.h"
#include "battle/hud/chat/BattleChatManager.h"

class SmallNotificationView;

namespace engine {
class ScrollView;
class TextInput;
}  // namespace engine

namespace GameUI::Additional {
class ComplexUIToggle;
class UIToggle;
}  // namespace GameUI::Additional

namespace GameUI::Battle::HUD {

// What both windows of the chat share: a button that opens it, and the choice of who is to read. A finger on
// anything that doesn't carry the window's tag closes it at once: the player can't fight while the chat is open.
class HUDChatWindow : public BaseHUDObject {
 public:
  virtual void Init(const std::shared_ptr<BattleChatManager>& chat);
  // Closes it.
  void ResetView() { SetOpen(false); }

 protected:
  explicit HUDChatWindow(const char* tag) : _tag(tag) {}

  void SetOpen(bool open);
  void OnEnabled() override;
  void OnDisabled() override;

  std::shared_ptr<BattleChatManager> _chat;

 private:
  void OnPressAnyUIObject(engine::Ref<engine::Object> go);
  void OnMsgSpreadModeToggled(int index, int previous);

  engine::Ref<Additional::ComplexUIToggle> _msgSpreadModeToggle;  // everybody, then the team
  engine::Ref<Additional::UIToggle> _openBtn;

  const char* _tag;

  COMPONENT(HUDChatWindow, BaseHUDObject)
  FIELDS(_msgSpreadModeToggle, _openBtn)
};

// The messages, newest first, and a line to write in. While it is closed, its button counts the unread.
class HUDChatPanel : public HUDChatWindow {
 public:
  static constexpr const char* CHAT_UI_GO_TAG = "HUDChatUIObjects";

  HUDChatPanel() : HUDChatWindow(CHAT_UI_GO_TAG) {}

  void Init(const std::shared_ptr<BattleChatManager>& chat) override;
  bool IsChatOpened() const { return Owner().ActiveSelf(); }
  // The next player on this device may be another.
  static void ForgetText() { _lastMsgText.clear(); }

  void OnToggleChatPanelBtnClicked() { SetOpen(!IsChatOpened()); }
  void OnToggleDontDisturbedBtnClicked();
  void OnSubmitMsgBtnClicked();
  void OnMsgTextChanged();

 protected:
  void OnEnabled() override;

 private:
  void OnChatMessage(const BattleChatMessage& m);
  void ShowHistory();

  inline static std::string _lastMsgText;  // not sent yet; kept from battle to battle

  engine::Ref<engine::ScrollView> _chatScrollView;
  engine::Ref<engine::TableLayout> _chatTable;
  engine::Ref<engine::TextInput> _msgInput;
  engine::Ref<Additional::UIToggle> _dontDisterbedToggle;
  engine::Ref<SmallNotificationView> _msgCountNotification;

  int _newMsgCount = 0;

  COMPONENT(HUDChatPanel, HUDChatWindow)
  FIELDS(_chatScrollView, _chatTable, _msgInput, _dontDisterbedToggle, _msgCountNotification)
  METHODS(OnToggleChatPanelBtnClicked, OnToggleDontDisturbedBtnClicked, OnSubmitMsgBtnClicked, OnMsgTextChanged)
};

// One ready-made phrase.
class HUDChatSamplesPanelItem : public engine::Component {
 public:
  void Fill(const std::string& sampleTerm);
  void InitCallbacks(std::function<void(const HUDChatSamplesPanelItem&)> handler) {
    _onClickedHandler = std::move(handler);
  }
  const std::string& SampleTerm() const { return _sampleTerm; }
  void OnSampleClicked();

 private:
  engine::Ref<engine::LocalisedLabel> _locLabel;

  std::string _sampleTerm;
  std::function<void(const HUDChatSamplesPanelItem&)> _onClickedHandler;

  COMPONENT(HUDChatSamplesPanelItem, engine::Component)
  FIELDS(_locLabel)
  METHODS(OnSampleClicked)
};

// Phrases that one tap sends, in the sender's language.
class HUDChatSamplesPanel : public HUDChatWindow {
 public:
  static constexpr const char* CHAT_SAMPLES_UI_GO_TAG = "HUDChatSamplesUIObjects";

  HUDChatSamplesPanel() : HUDChatWindow(CHAT_SAMPLES_UI_GO_TAG) {}

  void OnToggleChatSamplesPanelBtnClicked() { SetOpen(!Owner().ActiveSelf()); }

 protected:
  void OnStarted() override;
  void OnEnabled() override;

 private:
  void OnSampleItemsHasBeenClicked(const HUDChatSamplesPanelItem& item);

  engine::Ref<engine::Grid> _grid;

  COMPONENT(HUDChatSamplesPanel, HUDChatWindow)
  FIELDS(_grid)
  METHODS(OnToggleChatSamplesPanelBtnClicked)
};

}  // namespace GameUI::Battle::HUD

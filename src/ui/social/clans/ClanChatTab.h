#pragma once

#include "ui/framework/widgets/BaseScrollPanelWithAutoScroll.h"
#include "ui/framework/widgets/TimerPanel.h"
#include "ui/framework/windows/TabView.h"
#include "ui/social/clans/ClanEventViews.h"

class Blueprint;

namespace GameUI::Additional {

// The wait until the player may ask his clan for blueprints again.
class BlueprintRequestsTimerPanel : public TimerPanel {
 public:
  void UpdateTimer() override;

  COMPONENT(BlueprintRequestsTimerPanel, TimerPanel)
  FIELDS()
};

}  // namespace GameUI::Additional

namespace GameUI::Clans {

// Messages, the members' coming and going, and their requests for blueprints in one list, the newest at the bottom.
class ClanChatTab : public TabView {
 public:
  void Fill(const ClanPtr& clan, bool resetScrollPos);
  void Clean() { _clan = nullptr; }
  void UpdateView();

  void OnWriteMsgBtnClicked();
  void OnAskBPBtnClicked();
  void OnScrollToBottomMsgBtnClicked();

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnAfterFrame() override;

 private:
  template <class Record>
  using Told = const std::shared_ptr<Record>&;
  using Messages = ClansLogic::ClanExtended::List<ClansLogic::ClanChatMessage>;

  void Listen(bool listens);
  // Anew, these are all views of their kind; else they come on top.
  template <class View, class Record>
  void Show(const std::vector<std::shared_ptr<Record>>& records, bool anew);
  void ShowMessages(Messages messages, bool anew);
  void AddEntries(const std::function<void()>& show, bool hasOwn);
  template <class View, class Record>
  void AddHappening(Told<Record> record);
  void FillRequests();
  // Leaves room for so many new ones.
  template <class View>
  void HideOldest(std::size_t newOnes);
  void Reposition();
  void Follow(const engine::Ref<engine::Object>& entry, bool always);
  void UpdateMarkers();
  void UpdateSendersStates();
  void UpdateRequests();
  void SetBlueprintRequestPanelState(bool active);
  void OnMessageReceived(Told<ClansLogic::ClanChatMessage> message) { _newMessages.push_back(message); }
  void OnBlueprintRequested(Told<ClansLogic::ClanBlueprintRequest> request);
  void OnBPHasBeenChosen(const Blueprint& blueprint);
  void OnShareBlueprintsBtnClicked(const BlueprintsExchangeItem& view);

  engine::Ref<BaseScrollPanelWithAutoScroll> _autoScrollPanel;
  engine::Ref<engine::Object> _emptyNote;
  engine::Ref<engine::Object> _bpRequestBtnGO;
  engine::Ref<engine::Object> _bpRequestInactivePanelGO;
  engine::Ref<Additional::BlueprintRequestsTimerPanel> _bpRequestTimer;
  // They count the requests that lie above and below what is seen.
  engine::Ref<engine::Object> _blueprintRequestTopBtnGO;
  engine::Ref<engine::Label> _blueprintRequestTopBtnLabel;
  engine::Ref<engine::Object> _blueprintRequestBottomBtnGO;
  engine::Ref<engine::Label> _blueprintRequestBottomBtnLabel;
  engine::Ref<engine::Object> _newChatMsgBottomBtnGO;
  ClanPtr _clan;
  Messages _newMessages;  // those of this frame, which are laid out together at its end

  COMPONENT(ClanChatTab, TabView)
  FIELDS(_autoScrollPanel, _emptyNote, _bpRequestBtnGO, _bpRequestInactivePanelGO, _bpRequestTimer,
         _blueprintRequestTopBtnGO, _blueprintRequestTopBtnLabel, _blueprintRequestBottomBtnGO,
         _blueprintRequestBottomBtnLabel, _newChatMsgBottomBtnGO)
  METHODS(OnWriteMsgBtnClicked, OnAskBPBtnClicked, OnScrollToBottomMsgBtnClicked)
};

}  // namespace GameUI::Clans

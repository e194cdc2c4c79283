/*
 * Keeps the clan chat in one scrolling table, where messages, comings and goings and open
 * blueprint requests are ordered by their event time. Fill rebuilds it from the clan, and while
 * the tab is enabled the events of the network link add or refresh entries. Chat messages are
 * collected in _newMessages and laid out together in OnAfterFrame, while member events and
 * requests are shown as they come. After a change the list may follow the new entry, and the
 * markers for what lies out of sight are counted again.
 */
#include "ui/social/clans/ClanChatTab.h"

#include "data/catalogue/Blueprint.h"
#include "engine/core/Log.h"
#include "engine/localisation/Localisation.h"
#include "engine/ui/Label.h"
#include "engine/ui/LocalisedLabel.h"
#include "foundation/Listening.h"
#include "foundation/TimeUtils.h"
#include "network/realtime/ConnectionManager.h"
#include "profile/LocalUser.h"
#include "social/ChatText.h"
#include "social/clans/ClansAjaxManager.h"
#include "social/links/ClanNetworkManager.h"
#include "ui/framework/Redrawing.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/widgets/NativeKeyboard.h"
#include "ui/social/RowList.h"
#include "ui/social/clans/ClanAskBlueprintsPopup.h"

namespace GameUI::Additional {

REGISTER(BlueprintRequestsTimerPanel)

void BlueprintRequestsTimerPanel::UpdateTimer() {
  // Without a timed item or a duration the text stays as it was.
  if (TimedItem() && TimedItem()->Duration()) {
    TimerParams()->Set("TIMER", TimeUtils::GetShortTimeLocalization(TimedItem()->Duration()->TotalSecLeft()));
  }
}

}  // namespace GameUI::Additional

namespace GameUI::Clans {

REGISTER(ClanChatTab)

using namespace ClansLogic;
using engine::Object;
using engine::Ref;

// ---- the list

template <class View, class Record>
void ClanChatTab::Show(const std::vector<std::shared_ptr<Record>>& records, bool anew) {
  // Anew, the records are the complete set of their kind, so even an empty list must go on to
  // replace what was shown. As an addition, an empty list changes nothing.
  if (records.empty() && !anew) {
    return;
  }
  const auto fill = [&](int index, const Ref<View>& view) {
    const std::shared_ptr<Record>& record = records[static_cast<std::size_t>(index)];
    // The record's type picks the branch at compile time. Messages and requests also need the
    // member behind them, while the other events carry the names they show.
    if constexpr (std::is_same_v<Record, ClanChatMessage>) {
      view->Fill(*record, _clan->GetMember(record->SenderID));
    } else if constexpr (std::is_same_v<Record, ClanBlueprintRequest>) {
      view->InitCallbacks([this](const BlueprintsExchangeItem& clicked) { OnShareBlueprintsBtnClicked(clicked); });
      view->Fill(record, _clan->GetMember(record->UserID()));
    } else {
      view->Fill(*record);
    }
    view->Owner().MoveToLast();
  };
  GUIHelper::FillComplicatedGUIList<View>(_autoScrollPanel->Table()->Owner(), static_cast<int>(records.size()), anew,
                                          fill);
}

void ClanChatTab::ShowMessages(Messages messages, bool anew) {
  // The order matters: sort by time, cut to the newest lines, then split. The stable partition
  // puts the player's own messages in front and keeps both parts in time order: other's at 1, own
  // at 2, other's at 3 become 2 and then 1, 3.
  std::ranges::stable_sort(messages, {}, [](const auto& message) { return message->MessageTime; });
  KeepNewestLines(messages);
  const auto others = std::ranges::stable_partition(
      messages, [](const auto& message) { return message->SenderID == LocalUser::UserID(); });
  if (!anew) {
    // ChatMessage is the base of own and others' views, so both share one limit.
    HideOldest<ChatMessage>(messages.size());
  }
  Show<OtherUserChatMessage>(Messages(others.begin(), others.end()), anew);
  Show<LocalUserChatMessage>(Messages(messages.begin(), others.begin()), anew);
}

void ClanChatTab::AddEntries(const std::function<void()>& show, bool hasOwn) {
  const bool readsNewest = _autoScrollPanel->LayOutWith(show);
  _emptyNote->SetActive(false);
  // An own message sets always even when the reader has scrolled away from the newest entry.
  Follow(_autoScrollPanel->Table()->Children().back(), hasOwn || readsNewest);
}

template <class View, class Record>
void ClanChatTab::AddHappening(Told<Record> record) {
  const auto show = [&] {
    // The views for joined, left and removed members share this base, so one limit holds for the
    // three together. Room is made before the new entry is shown.
    HideOldest<AddOrRemoveMemberMsg>(1);
    Show<View, Record>({record}, false);
  };
  AddEntries(show, false);
}

void ClanChatTab::OnAfterFrame() {
  if (_newMessages.empty()) {
    return;
  }
  // The queue is emptied before any view is filled, so a message that arrives meanwhile waits for
  // the next frame instead of being lost or shown twice.
  const Messages messages = std::exchange(_newMessages, {});
  const bool hasOwn =
      std::ranges::any_of(messages, [](const auto& message) { return message->SenderID == LocalUser::UserID(); });
  AddEntries([&] { ShowMessages(messages, false); }, hasOwn);
}

void ClanChatTab::Fill(const ClanPtr& clan, bool resetScrollPos) {
  _clan = clan;
  // A null clan has been stored by now as well. UpdateView and OnEnabled test _clan and then skip
  // the refill.
  if (!clan) {
    engine::Log::Error("[ClanChatTab.Fill] Clan is null!");
    return;
  }
  _bpRequestTimer->Init(clan);
  _bpRequestTimer->InitCallbacks([this] { SetBlueprintRequestPanelState(true); });
  SetBlueprintRequestPanelState(clan->CanMakeBlueprintsRequest());

  Show<MemberAddedMsg>(clan->InvitationAcceptedEvents(), true);
  Show<MemberLeftMsg>(clan->MemberLeftEvents(), true);
  Show<MemberHasBeenRemoved>(clan->MemberRemovedEvents(), true);
  FillRequests();
  Messages messages;
  // The clan keeps its messages grouped by sender. They are joined into one list here, and
  // ShowMessages puts them in order of time.
  for (const auto& [sender, said] : clan->ChatMessages()) {
    std::ranges::copy(said, std::back_inserter(messages));
  }
  ShowMessages(std::move(messages), true);
  // The clan's messages have just been shown in full. One still waiting here could otherwise
  // appear a second time at the end of the frame.
  _newMessages.clear();

  Reposition();
  // The list rests at its lower end.
  if (resetScrollPos) {
    _autoScrollPanel->ScrollView()->ResetPosition();
  } else {
    // Keeps the reader's place and just brings the view back within the list, which may have
    // become shorter.
    _autoScrollPanel->ScrollView()->RestrictWithinBounds(true);
  }
  UpdateMarkers();
}

void ClanChatTab::UpdateView() {
  if (_clan) {
    // The copy keeps the clan alive during the whole refill, since Fill takes its argument by
    // reference and assigns to _clan.
    Fill(ClanPtr(_clan), false);
  }
}

void ClanChatTab::FillRequests() {
  ClanExtended::List<ClanBlueprintRequest> open;
  for (const auto& [userID, request] : _clan->BlueprintsRequests()) {
    const std::shared_ptr<Blueprint>& blueprint = request->BlueprintModel();
    // BlueprintsExchangeItem::Fill uses the blueprint and its item without a test, so requests
    // lacking either are left out here, as are those that are done or whose maker is no longer a
    // member.
    if (blueprint && blueprint->ContainedItem() && !request->IsRequestDone() && _clan->GetMember(userID)) {
      open.push_back(request);
    }
  }
  ChangeRows(*_autoScrollPanel->Table(), [&] { Show<BlueprintsExchangeItem>(open, true); });
}

template <class View>
void ClanChatTab::HideOldest(std::size_t newOnes) {
  std::vector<Ref<View>> views = GetAllInDescendants<View>();
  std::ranges::stable_sort(views, {}, [](const Ref<View>& view) { return view->EventTime(); });
  // The views are sorted oldest first, so the lowest indexes go. If the limit were 50, 49 views
  // and 3 new ones would hide indexes 0 and 1, which leaves 47 + 3 = 50. The sum avoids an
  // unsigned subtraction that would wrap below zero. newOnes must not exceed the limit, or the
  // index would run past the views.
  for (std::size_t i = 0; i + MOST_CHAT_LINES < views.size() + newOnes; ++i) {
    views[i]->Owner().SetActive(false);
  }
}

void ClanChatTab::Reposition() {
  const Ref<engine::TableLayout>& table = _autoScrollPanel->Table();
  // The comparison uses the event view without a test, so each entry of this table must carry a
  // BaseClanEventView.
  table->Sort = [](Object& a, Object& b) {
    return a.Get<BaseClanEventView>()->EventTime() < b.Get<BaseClanEventView>()->EventTime();
  };
  table->Reposition();
  _emptyNote->SetActive(table->Children().empty());
}

void ClanChatTab::Follow(const Ref<Object>& entry, bool always) {
  const Ref<engine::ScrollView>& view = _autoScrollPanel->ScrollView();
  // When the whole list fits into the panel there is nothing to scroll to, so the position is
  // reset instead.
  if (GUIHelper::DoesScrollViewFitVerticallyInPanelClipping(view, _autoScrollPanel->ScrollViewPanel())) {
    view->ResetPosition();
  } else {
    _autoScrollPanel->ScrollItemToBottom(entry, false, false, always);
  }
  UpdateMarkers();
}

void ClanChatTab::UpdateMarkers() {
  const std::array<engine::Vec3, 4> corners = _autoScrollPanel->ScrollViewPanel()->WorldCorners();
  // Ordering the two heights gives bottom <= top whichever corner comes first.
  const auto [bottom, top] = std::minmax(corners[0].y, corners[2].y);
  const std::vector<Ref<Object>> entries = _autoScrollPanel->Table()->Children();
  // The side is the answer of CalculateVisibility. With three requests above the panel and none
  // below, the top marker shows "3" and the bottom one is hidden. Entries that aren't requests
  // have no BlueprintsExchangeItem and don't count.
  const auto mark = [&](int side, const Ref<Object>& marker, const Ref<engine::Label>& label) {
    const auto count = std::ranges::count_if(entries, [&](const Ref<Object>& entry) {
      const Ref<BlueprintsExchangeItem> request = entry->Get<BlueprintsExchangeItem>();
      return request && request->CalculateVisibility(top, bottom) == side;
    });
    marker->SetActive(count > 0);
    label->SetText(std::to_string(count));
  };
  mark(1, _blueprintRequestTopBtnGO, _blueprintRequestTopBtnLabel);
  mark(-1, _blueprintRequestBottomBtnGO, _blueprintRequestBottomBtnLabel);
  _newChatMsgBottomBtnGO->SetActive(!entries.empty() && !_autoScrollPanel->DoesMatchesToBottom(entries.back(), 0));
}

void ClanChatTab::SetBlueprintRequestPanelState(bool active) {
  _bpRequestBtnGO->SetActive(active);
  _bpRequestInactivePanelGO->SetActive(!active);
  // Refreshed at once, so that the panel for the wait doesn't open with an old time.
  _bpRequestTimer->UpdateTimer();
}

// ---- news

void ClanChatTab::OnEnabled() {
  TabView::OnEnabled();
  ClanNotificationsManager& news = ConnectionManager::ClanNetworkManager().NotificationManager();
  if (_clan) {
    // The number of new events is read before they are reported as seen below. It decides whether
    // the list goes to its newest end or keeps the reader's place.
    Fill(ClanPtr(_clan), news.NewClanChatEventsCount() > 0);
  }
  news.OnClanChatEventsHaveBeenSeen();
  Listen(true);
}

void ClanChatTab::OnDisabled() {
  TabView::OnDisabled();
  // The connection manager may already be gone when the tab is disabled, and then there is nothing
  // left to unsubscribe from.
  if (ConnectionManager::HasInstance()) {
    ConnectionManager::ClanNetworkManager().NotificationManager().OnClanChatEventsHaveBeenSeen();
    Listen(false);
  }
}

// Subscribing and unsubscribing run through the same list, so the two can't drift apart. A new
// event belongs here rather than in OnEnabled or OnDisabled.
void ClanChatTab::Listen(bool listens) {
  ClanNetworkManager& link = ConnectionManager::ClanNetworkManager();
  SetListening(listens, link.OnMessageReceivedEvent, this, &ClanChatTab::OnMessageReceived);
  SetListening(listens, link.OnBlueprintRequestedEvent, this, &ClanChatTab::OnBlueprintRequested);
  for (auto* joined : {&link.OnAddedInviteAcceptedEvent, &link.OnAddedNewMemberJoinedEvent}) {
    SetListening(listens, *joined, this, &ClanChatTab::AddHappening<MemberAddedMsg, ClanInvitationAcceptedEvent>);
  }
  SetListening(listens, link.OnAddedClanMemberLeftEvent, this,
               &ClanChatTab::AddHappening<MemberLeftMsg, ClanMemberLeftEvent>);
  SetListening(listens, link.OnAddedClanMemberRemovedEvent, this,
               &ClanChatTab::AddHappening<MemberHasBeenRemoved, ClanMemberRemovedEvent>);
  SetRedrawing(listens, this, &ClanChatTab::UpdateRequests, link.OnBlueprintDonatedEvent, link.OnClanMemberLeftEvent,
               link.OnClanMemberRemovedEvent);
  SetRedrawing(listens, this, &ClanChatTab::UpdateSendersStates, link.OnMembersStatesUpdatedEvent,
               link.OnMemberStateChangedEvent, link.OnMemberAccessLevelChangedEvent);
  SetRedrawing(listens, this, &ClanChatTab::UpdateView, link.OnClanRefreshedEvent);
  if (const Ref<engine::Panel> panel = _autoScrollPanel ? _autoScrollPanel->ScrollViewPanel() : nullptr) {
    SetRedrawing(listens, this, &ClanChatTab::UpdateMarkers, panel->OnClipMove);
  }
}

void ClanChatTab::OnBlueprintRequested(Told<ClanBlueprintRequest> request) {
  SetBlueprintRequestPanelState(_clan->CanMakeBlueprintsRequest());
  FillRequests();
  Reposition();
  for (const Ref<BlueprintsExchangeItem>& view : GetAllInDescendants<BlueprintsExchangeItem>()) {
    // The view is found by the identity of the request object. A request that FillRequests left
    // out has no view, and then nothing is scrolled.
    if (view->Request() == request) {
      Follow(view->Owner(), request->IsLocalUserRequest());
    }
  }
}

void ClanChatTab::UpdateRequests() {
  FillRequests();
  Reposition();
  // A donation or a member's leaving can close requests and shorten the list, so the scroll
  // position may lie beyond its end.
  _autoScrollPanel->ScrollView()->RestrictWithinBounds(true);
  UpdateMarkers();
}

void ClanChatTab::UpdateSendersStates() {
  for (const Ref<ChatMessage>& message : GetAllInDescendants<ChatMessage>()) {
    // Redraws just the sender's marks, so the list needs no new layout.
    message->UpdateSenderState();
  }
}

// ---- buttons. What they bring about is shown when the clan server tells it.

void ClanChatTab::OnWriteMsgBtnClicked() {
  ClanNetworkManager& link = ConnectionManager::ClanNetworkManager();
  // The callback holds the link by reference, so the link must outlive the open keyboard.
  NativeKeyboard::Instance().Open(link.LostLine(), engine::Localisation::Translate("Clans/txtWriteYourMessage"),
                                  engine::KeyboardType::Default, true,
                                  [&link](const std::string& text, bool wasCanceled) {
                                    if (!wasCanceled) {
                                      link.SendChatMessage(text);
                                    }
                                  });
}

void ClanChatTab::OnAskBPBtnClicked() {
  const auto popup =
      PopupManager::Instance()->ShowPopup<Popups::ClanAskBlueprintsPopup>(PopupType::ClanAskBlueprintsPopup);
  // The choice may come when the tab is gone, so the captured reference is tested before use.
  popup->InitCallback([self = Ref(this)](const Blueprint& blueprint) {
    if (self) {
      self->OnBPHasBeenChosen(blueprint);
    }
  });
  popup->Fill();
}

void ClanChatTab::OnBPHasBeenChosen(const Blueprint& blueprint) {
  const PendingAnswer answer;
  // Await is called only if AskBlueprints returns true. The callback holds its own copy of the
  // answer, which stays usable after this method has returned.
  if (ClansAjaxManager::Instance().AskBlueprints(_clan, blueprint, [answer](int) { answer.Arrive(); })) {
    answer.Await();
  }
}

void ClanChatTab::OnShareBlueprintsBtnClicked(const BlueprintsExchangeItem& view) {
  const PendingAnswer answer;
  if (ClansAjaxManager::Instance().DonateBlueprints(_clan, *view.Request(), 1, [answer](bool) { answer.Arrive(); })) {
    answer.Await();
  }
}

void ClanChatTab::OnScrollToBottomMsgBtnClicked() {
  if (const std::vector<Ref<Object>> entries = _autoScrollPanel->Table()->Children(); !entries.empty()) {
    _autoScrollPanel->ScrollItemToBottom(entries.back(), false, true, true);
  }
}

}  // namespace GameUI::Clans

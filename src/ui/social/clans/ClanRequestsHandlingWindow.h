/*
 * Declares the window for requests to enter and the row it fills for each of them. The row holds
 * its request and forwards clicks, while the window holds the clan and does the answering. The
 * routines take the request by value, because the row's own may be replaced before they go on.
 */
#pragma once

#include <functional>

#include "ui/framework/windows/WindowBase.h"
#include "ui/social/clans/ClanScreens.h"

namespace GameUI::Clans {

class ClanRequestsHandlingWindow;

namespace Common {

// Somebody who wants to enter.
class ClanRequestItemView : public engine::Component {
 public:
  void Fill(const ClansLogic::ClanRequest& request);
  void FillPlaceLabel(int pos);

  void OnAcceptBtnClicked();
  void OnRejectBtnClicked();
  void OnItemClicked();

 private:
  engine::Ref<engine::Label> _positionLabel;
  engine::Ref<engine::Label> _nameLabel;
  engine::Ref<engine::Label> _tropiesCountLabel;
  engine::Ref<engine::Label> _userLevelLabel;
  // What the buttons act on, until the next Fill replaces it.
  ClansLogic::ClanRequest _request;

  COMPONENT(ClanRequestItemView, engine::Component)
  FIELDS(_positionLabel, _nameLabel, _tropiesCountLabel, _userLevelLabel)
  METHODS(OnAcceptBtnClicked, OnRejectBtnClicked, OnItemClicked)
};

}  // namespace Common

// The requests to enter the player's clan, the newest first. A row goes when the clan server has told its answer.
class ClanRequestsHandlingWindow : public WindowBase {
 public:
  // Stores the clan without drawing it. The drawing happens on enabling, after the fading and on
  // clan events.
  void Fill(const ClanPtr& clan) { _clan = clan; }
  void OnShowFadingIsDone() override;

  void OnAcceptBtnClicked(const ClansLogic::ClanRequest& request);
  void OnRejectBtnClicked(const ClansLogic::ClanRequest& request);
  void OnScrollItemOptionBtnClicked(const ClansLogic::ClanRequest& request) { StartRoutine(OfferActionsOn(request)); }
  void OnApproveAllRequestsBtnClicked() { StartRoutine(AnswerAll(true)); }
  void OnRemoveAllRequestsBtnClicked() { StartRoutine(AnswerAll(false)); }

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Listen(bool listens);
  void UpdateView();
  void OnClanChanged();
  // Leaves for the lobby unless _clan is still the player's.
  void OnClanRemoved() { LeaveUnlessOwnClan(_clan); }
  engine::Routine OfferActionsOn(ClansLogic::ClanRequest request);
  engine::Routine RejectMemberOfOtherClan(ClansLogic::ClanRequest request);
  // True approves, false rejects, and both ask for a confirmation first.
  engine::Routine AnswerAll(bool approves);

  // After each UpdateView one of these two is active: this one when there are requests, the other
  // when there are none.
  engine::Ref<engine::Object> _activeStateGO;
  engine::Ref<engine::Object> _inactiveStateGO;
  RowList _list;
  // Compared by pointer with LocalUser::Clan(), so it has to be that same object and not a copy of
  // it.
  ClanPtr _clan;

  COMPONENT(ClanRequestsHandlingWindow, WindowBase)
  FIELDS(_activeStateGO, _inactiveStateGO, _list)
  METHODS(OnApproveAllRequestsBtnClicked, OnRemoveAllRequestsBtnClicked)
};

}  // namespace GameUI::Clans

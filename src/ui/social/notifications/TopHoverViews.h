#pragma once

#include "engine/core/Component.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Pictures.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Tween.h"
#include "social/clans/ClanNotificationsManager.h"
#include "social/friends/Friend.h"
#include "social/squads/Squad.h"

namespace GameUI::TopHoverNotifications {

// A notice that slides in at the top of the screen. A new one takes the place of the old one.
class BaseView : public engine::Component {
 public:
  // Forced, it is there at once.
  void StartShowTween(bool force) { Slide(true, force); }
  void StartHideTween(bool force) { Slide(false, force); }
  void SetContainerActiveState(bool active) { _container->SetActive(active); }

 protected:
  float TweenDuration() const { return _tweenPos->Duration(); }
  // Ends its routine, and puts it away at once.
  void TakeDown();

 private:
  void Slide(bool in, bool force);

  engine::Ref<engine::Object> _container;
  engine::Ref<engine::PositionTween> _tweenPos;

  COMPONENT(BaseView, engine::Component)
  FIELDS(_container, _tweenPos)
};

// An invitation, until it is answered or runs out.
class SquadInviteView : public BaseView {
 public:
  // The handler is called once, however the notice ends.
  void Show(const Squad::ReceivedInvitation& invite, std::function<void()> onDoneHandler);
  // It lies over all other notices.
  static bool IsAnyShown() { return _shown && _shown->_invite; }
  bool IsFrom(int squadID) const { return _invite && _invite->SquadID == squadID; }
  void ResetView();
  void HideAndClean();
  void SetButtonsEnableStates(bool enable);

  void OnApplyBtnClicked();
  void OnCancelBtnClicked();

 protected:
  void OnDisabled() override;

 private:
  engine::Routine CountDown();
  void ReportDone();

  inline static engine::Ref<SquadInviteView> _shown;

  engine::Ref<engine::LocalisedParams> _inviterNameLocParams;
  engine::Ref<engine::Button> _applyBtn;
  engine::Ref<engine::Button> _cancelBtn;
  engine::Ref<engine::Slider> _slider;
  std::optional<Squad::ReceivedInvitation> _invite;
  std::function<void()> _onDoneHandler;

  COMPONENT(SquadInviteView, BaseView)
  FIELDS(_inviterNameLocParams, _applyBtn, _cancelBtn, _slider)
  METHODS(OnApplyBtnClicked, OnCancelBtnClicked)
};

// Good or bad news, which go by themselves. All kinds have the same place, one after the other, and none is told while
// an invitation lies over it.
class NewsView : public BaseView {
 protected:
  void Announce(bool positive);

 private:
  engine::Routine Linger();

  inline static engine::Ref<NewsView> _shown;
  engine::RoutineHandle _lingering;

  float _showingDurationSec = 1;
  engine::Ref<engine::SpriteWidget> _colorSprite;
  engine::Colour _positiveColor = engine::Colour::FromBytes(73, 219, 101, 96);
  engine::Colour _negativeColor = engine::Colour::FromBytes(255, 58, 43, 121);

  COMPONENT(NewsView, BaseView)
  FIELDS(_showingDurationSec, _colorSprite, _positiveColor, _negativeColor)
};

class ClanNotificationView : public NewsView {
 public:
  void Show(const std::string& clanTag, const std::string& clanName, ClanNotificationsManager::EventType et,
            bool positive);

 private:
  engine::Ref<engine::Label> _clanName;
  engine::Ref<engine::LocalisedLabel> _msg;

  COMPONENT(ClanNotificationView, NewsView)
  FIELDS(_clanName, _msg)
};

// The answer of somebody whom the player has asked to be his friend.
class InboxFriendRequestAcceptedView : public NewsView {
 public:
  void Show(const std::string& userName, bool positive);
  void OnOKBtnClicked();

 private:
  engine::Ref<engine::Label> _friendNameLabel;
  engine::Ref<engine::LocalisedLabel> _descLocLabel;

  COMPONENT(InboxFriendRequestAcceptedView, NewsView)
  FIELDS(_friendNameLabel, _descLocLabel)
  METHODS(OnOKBtnClicked)
};

// Tells that a friend has written. The game itself only counts such messages, on the friends' button.
class PrivateMessageView : public BaseView {
 public:
  void Show(const Friends::Friend& f);
  void ResetView();
  void HideAndClean();
  void SetButtonsEnableStates(bool enable) { _readBtn->SetIsEnabled(enable); }
  void OnReadBtnClicked() { HideAndClean(); }

 private:
  engine::Ref<engine::Label> _senderNameLabel;
  engine::Ref<engine::Button> _readBtn;

  COMPONENT(PrivateMessageView, BaseView)
  FIELDS(_senderNameLabel, _readBtn)
  METHODS(OnReadBtnClicked)
};

}  // namespace GameUI::TopHoverNotifications

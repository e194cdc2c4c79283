#pragma once

#include <functional>

#include "ui/social/clans/ClanScreens.h"

namespace engine {
class Button;
class LocalisedParams;
class Slider;
class TextureWidget;
}  // namespace engine

// The entries of a clan's chat.
namespace GameUI::Clans {

class BaseClanEventView : public engine::Component {
 public:
  // Seconds on the clan server's clock.
  std::int64_t EventTime() const { return _eventTime; }

 protected:
  std::int64_t _eventTime = 0;

  COMPONENT(BaseClanEventView, engine::Component)
  FIELDS()
};

// The side, the bubble and the name's colour are those of the template.
class ChatMessage : public BaseClanEventView {
 public:
  // The sender is none when he has left.
  void Fill(const ClansLogic::ClanChatMessage& msg, const MemberPtr& sender);
  void UpdateSenderState();

 private:
  MemberMarks _marks;
  engine::Ref<engine::Label> _nameLabel;
  engine::Ref<engine::Label> _msgLabel;
  engine::Ref<engine::LocalisedLabel> _timeLoc;
  engine::Ref<engine::LocalisedParams> _timeLocParams;
  MemberPtr _sender;

  COMPONENT(ChatMessage, BaseClanEventView)
  FIELDS(_marks, _nameLabel, _msgLabel, _timeLoc, _timeLocParams)
};

class LocalUserChatMessage : public ChatMessage {
  COMPONENT(LocalUserChatMessage, ChatMessage)
  FIELDS()
};

class OtherUserChatMessage : public ChatMessage {
  COMPONENT(OtherUserChatMessage, ChatMessage)
  FIELDS()
};

class AddOrRemoveMemberMsg : public BaseClanEventView {
 protected:
  // With a second name, the first one has excluded him.
  void Show(bool isEntrance, const std::string& name1, const std::string& name2, std::int64_t eventTime);

 private:
  engine::Ref<engine::LocalisedLabel> _msgLocLabel;
  engine::Ref<engine::LocalisedParams> _msgParams;

  COMPONENT(AddOrRemoveMemberMsg, BaseClanEventView)
  FIELDS(_msgLocLabel, _msgParams)
};

class MemberAddedMsg : public AddOrRemoveMemberMsg {
 public:
  void Fill(const ClansLogic::ClanInvitationAcceptedEvent& e) { Show(true, e.InvitedUserName, {}, e.Time); }

  COMPONENT(MemberAddedMsg, AddOrRemoveMemberMsg)
  FIELDS()
};

class MemberLeftMsg : public AddOrRemoveMemberMsg {
 public:
  void Fill(const ClansLogic::ClanMemberLeftEvent& e) { Show(false, e.LeftMemberName, {}, e.Time); }

  COMPONENT(MemberLeftMsg, AddOrRemoveMemberMsg)
  FIELDS()
};

class MemberHasBeenRemoved : public AddOrRemoveMemberMsg {
 public:
  void Fill(const ClansLogic::ClanMemberRemovedEvent& e) { Show(false, e.RemoverName, e.RemovedMemberName, e.Time); }

  COMPONENT(MemberHasBeenRemoved, AddOrRemoveMemberMsg)
  FIELDS()
};

// A member's open request for blueprints, with the button that gives him one.
class BlueprintsExchangeItem : public BaseClanEventView {
 public:
  using Handler = std::function<void(const BlueprintsExchangeItem&)>;

  void InitCallbacks(Handler onDonateBtnClicked) { _donateBtnClickedHandler = std::move(onDonateBtnClicked); }
  // The shop must know the blueprint and its item. The member may be none.
  void Fill(const ClansLogic::BlueprintRequestPtr& request, const MemberPtr& memberMadeRequest);
  const ClansLogic::BlueprintRequestPtr& Request() const { return _request; }
  // 1 when it lies above these heights in the world, -1 below, else 0.
  int CalculateVisibility(float scrollPanelTopY, float scrollPanelBottomY) const;

  void OnDonateBtnClicked() { _donateBtnClickedHandler(*this); }

 protected:
  void OnDisabled() override { Listen(false); }

 private:
  void Listen(bool listens);
  void UpdateLocalUserBPCount();

  engine::Ref<engine::Label> _nameLabel;
  engine::Colour _localUserNameColor = engine::Colour::FromBytes(0xFF, 0xC2, 0x33);
  engine::Colour _memberNameColor = engine::Colour::FromBytes(0x3E, 0xC0, 0xFF);
  engine::Ref<engine::Label> _bpItemNameLabel;
  engine::Ref<engine::LocalisedLabel> _bpItemLocNameLabel;
  engine::Ref<engine::TextureWidget> _bpTexture;
  engine::Ref<engine::LocalisedParams> _youHaveTextParams;
  engine::Ref<engine::Label> _progressBarText;
  engine::Ref<engine::Slider> _progressBar;
  engine::Ref<engine::Button> _donateBtn;
  ClansLogic::BlueprintRequestPtr _request;
  Handler _donateBtnClickedHandler;

  COMPONENT(BlueprintsExchangeItem, BaseClanEventView)
  FIELDS(_nameLabel, _localUserNameColor, _memberNameColor, _bpItemNameLabel, _bpItemLocNameLabel, _bpTexture,
         _youHaveTextParams, _progressBarText, _progressBar, _donateBtn)
  METHODS(OnDonateBtnClicked)
};

}  // namespace GameUI::Clans

#pragma once

#include <functional>

#include "ui/social/clans/ClanActionErrorHover.h"
#include "ui/social/clans/ClanScreens.h"

namespace GameUI::Clans {

// One clan in a list. In some lists it has a button that asks to enter.
class ClanItemView : public engine::Component {
 public:
  using Handler = std::function<void(ClanItemView&)>;
  using ErrorHover = engine::Ref<Additional::ClanActionErrorHover>;

  // A row for each clan, those with the most trophies first. Lists without the button need no hover and no handler.
  static void FillList(const RowList& list, std::vector<AnyClan> clans, const ErrorHover& errorHover,
                       const Handler& onItemClicked, const Handler& onSendEnterRequestBtnClicked);

  void Fill(const AnyClan& clan, const ErrorHover& errorHover, Handler onItemClicked,
            Handler onSendEnterRequestBtnClicked);
  // Shows the clan as it is by now.
  void Redraw();
  void FillPlaceLabel(int pos);
  const AnyClan& ClanModel() const { return _clan; }
  bool AlreadySentRequest() const { return _alreadySentRequest; }
  void SetAlreadySentRequest(bool isSent);
  bool CanEnterTheClan() const;

  void OnItemClicked() { _onItemClickedHandler(*this); }
  void OnSendRequestBtnClicked();

 private:
  void UpdateSendEnterRequestBtnState();
  // Explains a refusal.
  bool ProcessSendEnterRequestBtnClicking();

  engine::Ref<engine::Label> _positionLabel;
  engine::Ref<engine::Label> _nameLabel;
  engine::Ref<engine::Label> _trophiesCountLabel;
  engine::Ref<engine::Label> _membersCountLabel;
  AccessTypeView _accessTypeView;
  engine::Colour _sendRequestBtnActiveColor = engine::Colour::White();
  engine::Colour _sendRequestBtnInactiveColor = engine::Colour::FromBytes(255, 255, 255, 160);
  engine::Ref<engine::SpriteWidget> _sendEnterRequestBtnSprite;
  engine::Ref<engine::LocalisedLabel> _sendEnterRequestBtnLocLabel;
  engine::Ref<engine::Object> _checkedSpriteGO;
  AnyClan _clan;
  bool _alreadySentRequest = false;
  Handler _onItemClickedHandler;
  Handler _onSendEnterRequestBtnClicked;
  ErrorHover _sendEnterRequestErrorHover;

  COMPONENT(ClanItemView, engine::Component)
  FIELDS(_positionLabel, _nameLabel, _trophiesCountLabel, _membersCountLabel, _accessTypeView,
         _sendRequestBtnActiveColor, _sendRequestBtnInactiveColor, _sendEnterRequestBtnSprite,
         _sendEnterRequestBtnLocLabel, _checkedSpriteGO)
  METHODS(OnItemClicked, OnSendRequestBtnClicked)
};

}  // namespace GameUI::Clans

#pragma once

#include <functional>

#include "ui/social/clans/ClanScreens.h"

namespace engine {
class LocalisedParams;
}

namespace GameUI::Clans::Common {

// One member in a clan's list.
class ClanMemberItemView : public engine::Component {
 public:
  using Handler = std::function<void(const ClanMemberItemView&)>;

  void InitCallbacks(Handler onOptionBtnClicked) { _onOptionBtnClicked = std::move(onOptionBtnClicked); }
  void Fill(const MemberPtr& member);
  void FillPlaceLabel(int place);
  virtual void UpdateSenderState() { _marks.ShowStatus(_member); }
  const MemberPtr& MemberModel() const { return _member; }

  void OnOptionBtnClicked() { _onOptionBtnClicked(*this); }

 private:
  MemberMarks _marks;
  engine::Ref<engine::Label> _placeLabel;
  engine::Ref<engine::Label> _nameLabel;
  engine::Ref<engine::Label> _levelLabel;
  engine::Ref<engine::Label> _tropiesCountLabel;
  engine::Ref<engine::SpriteWidget> _tropiesSprite;
  MemberPtr _member;
  Handler _onOptionBtnClicked;

  COMPONENT(ClanMemberItemView, engine::Component)
  FIELDS(_marks, _placeLabel, _nameLabel, _levelLabel, _tropiesCountLabel, _tropiesSprite)
  METHODS(OnOptionBtnClicked)
};

// Of another clan, whose members don't tell where they are.
class ClanInfoMemberItemView : public ClanMemberItemView {
 public:
  void UpdateSenderState() override {}

  COMPONENT(ClanInfoMemberItemView, ClanMemberItemView)
  FIELDS()
};

// A clan's description, its rules of entry, and its members by rank and trophies.
class BaseClanInfoPanel : public engine::Component {
 public:
  void InitCallbacks(ClanMemberItemView::Handler onMemberItemClicked);
  // Without a clan it tells of an error.
  void Fill(const ClanPtr& clanInfo);
  // The same clan as it is now; the list stays where the player has scrolled it.
  void Refill();
  const ClanPtr& Clan() const { return _clan; }

 private:
  void FillDescription();
  void FillClanAccessRules();
  void FillMembers();

  RowList _members;
  engine::Ref<engine::LocalisedParams> _membersClanProgressParams;
  engine::Ref<engine::Label> _descLabel;
  engine::Ref<engine::Object> _emptyDescNote;
  engine::Ref<engine::Label> _minLvlLabel;
  engine::Ref<engine::Label> _minTrophiesCountLabel;
  AccessTypeView _accessTypeView;
  ClanPtr _clan;
  ClanMemberItemView::Handler _onMemberItemClicked;

  COMPONENT(BaseClanInfoPanel, engine::Component)
  FIELDS(_members, _membersClanProgressParams, _descLabel, _emptyDescNote, _minLvlLabel, _minTrophiesCountLabel,
         _accessTypeView)
};

}  // namespace GameUI::Clans::Common

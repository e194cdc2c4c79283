#pragma once

#include "engine/core/Component.h"
#include "social/squads/Squad.h"

namespace engine {
class Arranger;
class Label;
}  // namespace engine

namespace GameUI::Squads {

class MemberActionMenu;

// The places of a squad, taken and free. A tap on a member offers what the owner can do with him.
class MembersListPanel : public engine::Component {
 public:
  virtual void Fill(const Squad&) {}
  void SetPanelVisibility(bool visible) { Owner().SetActive(visible); }

 protected:
  void FillPlaces(engine::Arranger& table, const Squad& s, std::vector<Squad::MemberPtr> members, int places);

 private:
  void OnMemberItemClicked(const Squad::MemberPtr& member);

  engine::Ref<MemberActionMenu> _memberActionMenu;

  COMPONENT(MembersListPanel, engine::Component)
  FIELDS(_memberActionMenu)
};

class OpenLobbyMembersListPanel : public MembersListPanel {
 public:
  void Fill(const Squad& s) override;

 private:
  engine::Ref<engine::Arranger> _membersGrid;
  engine::Ref<engine::Label> _membersCount;

  COMPONENT(OpenLobbyMembersListPanel, MembersListPanel)
  FIELDS(_membersGrid, _membersCount)
};

// Two teams; where all fight against all, one list in two columns.
class PrivateLobbyMembersListPanel : public MembersListPanel {
 public:
  void Fill(const Squad& s) override;

 private:
  engine::Ref<engine::Arranger> _team_1_table;
  engine::Ref<engine::Arranger> _team_2_table;
  engine::Ref<engine::Label> _dmMembersCount;
  engine::Ref<engine::Label> _tmTeam_1_MembersCount;
  engine::Ref<engine::Label> _tmTeam_2_MembersCount;
  engine::Ref<engine::Object> _dmDecorParent;
  engine::Ref<engine::Object> _tmDecorParent;

  COMPONENT(PrivateLobbyMembersListPanel, MembersListPanel)
  FIELDS(_team_1_table, _team_2_table, _dmMembersCount, _tmTeam_1_MembersCount, _tmTeam_2_MembersCount, _dmDecorParent,
         _tmDecorParent)
};

}  // namespace GameUI::Squads

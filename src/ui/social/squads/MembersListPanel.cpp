/*
 * Draws the places of a squad as rows and opens a side menu for the member who is tapped. Both
 * lobby panels sort members into one or two tables and pass each to FillPlaces, which pads it with
 * empty places and binds the rows to OnMemberItemClicked. A tap travels from the row through that
 * handler to MemberActionMenu, whose buttons call SquadController. Nothing here changes the squad
 * directly, so a panel shows a change once Fill is called again.
 */
#include "ui/social/squads/MembersListPanel.h"

#include "data/catalogue/Cards.h"
#include "engine/text/Format.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pictures.h"
#include "engine/ui/Tween.h"
#include "profile/LocalUser.h"
#include "social/squads/SquadController.h"
#include "ui/framework/windows/BaseSideActionMenu.h"
#include "ui/social/RowList.h"

using engine::Colour;
using engine::Ref;

namespace GameUI::Squads {

// One place of the squad.
class MemberListPanelScrollListItem : public engine::Component {
 public:
  void InitCallbacks(std::function<void(const Squad::MemberPtr&)> action) { _onItemClicked = std::move(action); }

  // None leaves it free.
  void Fill(const Squad::MemberPtr& m, bool isSquadOwner) {
    // Kept even when null, so that a row filled again as a free place forgets its former member
    // and OnItemClicked ignores taps on it.
    _member = m;
    const bool isOwn = m != nullptr && m->UserID() == LocalUser::UserID();
    _emptyState->SetActive(m == nullptr);
    _activeState->SetActive(m != nullptr);
    for (const Ref<engine::SpriteWidget>& background : _backgrounds) {
      background->SetColour(isOwn ? _ownerBackgroundColor : _usualBackgroundColor);
    }
    // A free place has no member to read, so name, marker and picture are left as they were.
    if (m == nullptr) {
      return;
    }
    _hostMarker->SetActive(isSquadOwner);
    _nameLabel->SetColour(isOwn ? _ownerLabelNameColor : _usualLabelNameColor);
    // Admins see the team number behind the name: a member of team 2 called Ann reads "Ann [T=2]".
    _nameLabel->SetText(m->FullName() + (LocalUser::Permission().Admin ? Format(" [T={0}]", m->Team()) : ""));
    const std::shared_ptr<Card> card = m->Card();
    // Switched off without a card, or a row filled again would go on showing the previous member's
    // picture.
    _cardTex->SetEnabled(card != nullptr);
    if (card != nullptr) {
      _cardTex->SetTexture(card->Ico());
    }
  }

  void OnItemClicked() {
    if (_member != nullptr) {
      _onItemClicked(_member);
    }
  }

 private:
  Ref<engine::TextureWidget> _cardTex;
  Ref<engine::Label> _nameLabel;
  std::vector<Ref<engine::SpriteWidget>> _backgrounds;
  // "Owner" is the player himself, whoever owns the squad.
  Colour _ownerBackgroundColor = Colour::FromBytes(254, 224, 103);
  Colour _usualBackgroundColor = Colour::FromBytes(76, 195, 255);
  Colour _ownerLabelNameColor = Colour::FromBytes(247, 223, 122);
  Colour _usualLabelNameColor = Colour::FromBytes(92, 190, 242);
  Ref<engine::Object> _emptyState;
  Ref<engine::Object> _activeState;
  Ref<engine::Object> _hostMarker;
  Squad::MemberPtr _member;
  std::function<void(const Squad::MemberPtr&)> _onItemClicked;

  COMPONENT(MemberListPanelScrollListItem, engine::Component)
  FIELDS(_cardTex, _nameLabel, _backgrounds, _ownerBackgroundColor, _usualBackgroundColor, _ownerLabelNameColor,
         _usualLabelNameColor, _emptyState, _activeState, _hostMarker)
  METHODS(OnItemClicked)
};

class MemberActionMenu : public Additional::BaseSideActionMenu {
 public:
  void Show(const Squad::MemberPtr& m, bool canChangeTeam, bool canKickUser) {
    // The menu remembers the member for ChangeTeam and Kick, which run later from its buttons and
    // take no argument.
    _member = m;
    _userName->SetText(m->FullName());
    _changeTeamBtn->SetIsEnabled(canChangeTeam);
    _kickUserBtn->SetIsEnabled(canKickUser);
    BaseSideActionMenu::Show();
  }

  void ChangeTeam() {
    Hide();
    if (_member != nullptr) {
      SquadController::Instance().ToggleMemberTeam(_member);
    }
  }

  void Kick() {
    Hide();
    if (_member != nullptr) {
      SquadController::Instance().KickMember(_member->UserID());
    }
  }

 private:
  Ref<engine::Label> _userName;
  Ref<engine::Button> _changeTeamBtn;
  Ref<engine::Button> _kickUserBtn;
  Squad::MemberPtr _member;

  COMPONENT(MemberActionMenu, Additional::BaseSideActionMenu)
  FIELDS(_userName, _changeTeamBtn, _kickUserBtn)
  METHODS(ChangeTeam, Kick)
};

REGISTER(MemberListPanelScrollListItem)
REGISTER(MemberActionMenu)
REGISTER(MembersListPanel)
REGISTER(OpenLobbyMembersListPanel)
REGISTER(PrivateLobbyMembersListPanel)

namespace {
// Decides both how members are spread over the tables and whether the team button can be enabled.
// It reads the squad's current mode at each call, so the answer follows a change of mode.
bool HasTeams(const Squad& s) {
  return !GameModeTypeUtils::IsAllAgainstAllMode(s.MyRoomSettings().GameMode());
}
}  // namespace

void MembersListPanel::FillPlaces(engine::Arranger& table, const Squad& s, std::vector<Squad::MemberPtr> members,
                                  int places) {
  // Brings the list to exactly one entry per place: 3 members and 8 places give 5 null entries,
  // drawn as free, while members beyond the last place are cut off. The vector is a copy, so the
  // caller's list stays whole. Places must not be negative, as the cast would make a huge size of
  // it.
  members.resize(static_cast<std::size_t>(places));
  FillRows<MemberListPanelScrollListItem>(
      table, members, [&](MemberListPanelScrollListItem& row, const Squad::MemberPtr& member) {
        row.InitCallbacks(std::bind_front(&MembersListPanel::OnMemberItemClicked, this));
        // The null test must come first, since free places reach this row function too.
        row.Fill(member, member != nullptr && member->UserID() == s.OwnerID());
      });
}

void MembersListPanel::OnMemberItemClicked(const Squad::MemberPtr& member) {
  // The squad may be gone by the time of the tap; then no menu opens.
  if (const std::shared_ptr<Squad>& s = SquadController::Instance().CurrentSquad()) {
    const bool isOwner = s->IsLocalUserSquadOwner();
    // The menu opens for anybody in the squad, but its buttons depend on the rights: kicking needs
    // the owner, and changing teams also needs a private lobby and a mode with teams.
    _memberActionMenu->Show(member, isOwner && s->Type() == Squad::LobbyType::Private && HasTeams(*s), isOwner);
  }
}

void OpenLobbyMembersListPanel::Fill(const Squad& s) {
  FillPlaces(*_membersGrid, s, s.Members(), s.MaxCapacty());
  _membersCount->SetText(Format("{0}/{1}", s.Members().size(), s.MaxCapacty()));
}

void PrivateLobbyMembersListPanel::Fill(const Squad& s) {
  const int places = s.MaxSquadTeamCapacity();
  std::vector<Squad::MemberPtr> first;
  std::vector<Squad::MemberPtr> second;
  for (const Squad::MemberPtr& member : s.SortedMembers()) {
    // With teams, the member's own number picks the table, and numbers other than 1 and 2 are not
    // listed. Without teams the first table is filled before the second: with 4 places each, 6
    // sorted members split into 4 and 2.
    const int team = HasTeams(s) ? member->Team() : std::ssize(first) < places ? 1 : 2;
    if (team == 1 || team == 2) {
      (team == 1 ? first : second).push_back(member);
    }
  }
  FillPlaces(*_team_1_table, s, first, places);
  FillPlaces(*_team_2_table, s, second, places);
  // The two decorations exclude each other, while the counters below are written in either mode.
  _dmDecorParent->SetActive(!HasTeams(s));
  _tmDecorParent->SetActive(HasTeams(s));
  _dmMembersCount->SetText(Format("{0}/{1}", s.Members().size(), s.MaxCapacty()));
  // Each team's limit is half the whole capacity: with 8 places and 3 members in team 1 this reads
  // "3/4".
  _tmTeam_1_MembersCount->SetText(Format("{0}/{1}", s.CountInTeam(1), s.MaxCapacty() / 2));
  _tmTeam_2_MembersCount->SetText(Format("{0}/{1}", s.CountInTeam(2), s.MaxCapacty() / 2));
}

}  // namespace GameUI::Squads

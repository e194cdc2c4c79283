/*
 * Changes the type, mode, map and teams of the squad, and thins it out when it is too full. The
 * setters check ownership and the squad's limits, then send a request; the squad itself is mostly
 * updated when the matching event arrives. Type, mode and map travel together through
 * SendSquadOptionsChanging and come back in Ev_OnSquadOptionChangedEvent. Team requests go through
 * ChangeMemberTeam, which notes them in _awaitedTeams until the event or a refusal arrives, so
 * that automatic choices can count moves still under way.
 */
#include "data/catalogue/Map.h"
#include "engine/core/Log.h"
#include "engine/localisation/Localisation.h"
#include "engine/text/Format.h"
#include "engine/text/Texts.h"
#include "network/realtime/ConnectionManager.h"
#include "profile/LocalUser.h"
#include "social/links/SocialNetworkManager.h"
#include "social/squads/SquadController.h"
#include "ui/framework/popups/GameErrorPopup.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/popups/PromptPopup.h"

using engine::Localisation;
using engine::Log;
using GameUI::PopupManager;
using GameUI::Popups::PromptPopup;
using LobbyType = Squad::LobbyType;

namespace {

void ShowTooManyMembers(int capacity, GameModeType mode) {
  std::string text = Localisation::Translate("Popups/kickExcessSquadPlayers_desc");
  text = engine::ReplaceAll(text, "{[MAX_CAPACITY]}", std::to_string(capacity));
  text = engine::ReplaceAll(text, "{[GAME_MODE]}",
                            Localisation::Translate(GameModeTypeUtils::GameModeLocaliaztionTerm(mode)));
  PopupManager::Instance()->ShowErrorPopup()->FilltWithText(
      Localisation::Translate("Popups/kickExcessSquadPlayers_title"), text, false);
}

}  // namespace

// ---- type, mode and map

void SquadController::SetSquadType(LobbyType type) {
  if (!IsOwned(__func__) || !_currentSquad->CanSetLobbyType(type)) {
    return;
  }
  if (type != LobbyType::Open) {
    // A squad that isn't open plays in teams, so the team requests go out before the change of
    // type.
    SetAutoTeamForEachMember();
    SendSquadOptionsChanging(type, _currentSquad->MyRoomSettings().GameMode(), _currentSquad->MyRoomSettings().Map());
    return;
  }
  const auto popup = PopupManager::Instance()->ShowPopup<PromptPopup>(GameUI::PopupType::PromptPopup);
  popup->FillWithLocalization("Popups/allSquadPlayersWillBeKicked_title", "Popups/allSquadPlayersWillBeKicked_desc");
  popup->SetBtnsSprites("BtnRedLeave", "BtnYellowCraft");
  // The popup may be answered much later. The captured pointer keeps the asked squad alive for the
  // comparison, so a yes can't empty another squad the player has since come to own, and the
  // limits are asked again because they may have changed meanwhile.
  popup->OnPopupClosed.Add(this, "open", [this, asked = _currentSquad](const std::string& result, const std::any&) {
    if (result == PromptPopup::YES_BTN_CLICKED && asked == _currentSquad && asked->CanSetLobbyType(LobbyType::Open)) {
      BecomeOpen();
    }
  });
}

// Reached only after the player has agreed. The requests go out in order: the kicks, a team for
// the owner if he has none, and the new type last.
void SquadController::BecomeOpen() {
  const Squad& squad = *_currentSquad;
  for (const MemberPtr& member : squad.Members()) {
    if (member->UserID() != squad.OwnerID()) {
      KickMember(member->UserID());
    }
  }
  // Team 0 means that he has no team yet. An owner already in team 1 or 2 stays there.
  if (const MemberPtr owner = squad.GetMember(squad.OwnerID()); owner != nullptr && owner->Team() == 0) {
    SetAutoTeamForMember(owner);
  }
  SendSquadOptionsChanging(LobbyType::Open, squad.MyRoomSettings().GameMode(), squad.MyRoomSettings().Map());
}

void SquadController::SetGameMode(GameModeType mode) {
  if (!IsOwned(__func__)) {
    return;
  }
  Squad& squad = *_currentSquad;
  // A squad exactly at capacity passes. With 5 members and a capacity of 4 the player is told to
  // remove someone, and neither the mode nor the map changes.
  if (const int capacity = Squad::GetMaxSquadCapacity(squad.Type(), mode); std::ssize(squad.Members()) > capacity) {
    ShowTooManyMembers(capacity, mode);
  } else if (squad.CanSetGameMode(mode)) {
    if (!squad.MyRoomSettings().Map()->HaveMode(mode)) {
      // A map that lacks the new mode is given up at once, without waiting for the event, so that
      // it isn't sent along with that mode.
      squad.UpdateMap(nullptr);
    }
    SendSquadOptionsChanging(squad.Type(), mode, squad.MyRoomSettings().Map());
  }
}

void SquadController::SetMap(const std::shared_ptr<Map>& map) {
  if (IsOwned(__func__) && _currentSquad->CanSetMap(map)) {
    SendSquadOptionsChanging(_currentSquad->Type(), _currentSquad->MyRoomSettings().GameMode(), map);
  }
}

// The checks stop at the first that fails, and nothing is sent then. A null map skips the map
// check and goes out as the default map's name. True means only that the operation was sent.
bool SquadController::SendSquadOptionsChanging(LobbyType type, GameModeType mode, const std::shared_ptr<Map>& map) {
  constexpr const char* CALLER = "SquadController.SendSquadOptionsChanging";
  return IsOwned(__func__) && Squad::IsOpenToLocalUser(mode, CALLER) &&
         (map == nullptr || Squad::IsOpenToLocalUser(*map, CALLER)) &&
         ConnectionManager::SocialNetworkManager().SendOpChangeSquadOptions(
             type, mode, (map != nullptr ? map : Map::GetDefaultMap())->SystemName());
}

void SquadController::Ev_OnSquadOptionChangedEvent(
    const Vexil::Network::Nexar::Social::Event::ChangeOptionSquadEvent& event) {
  if (HasSquadFor(event, "Ev_OnSquadOptionChangedEvent")) {
    // Held locally because a listener may replace _currentSquad between the steps; all three
    // updates then still go to the same squad.
    const std::shared_ptr<Squad> squad = _currentSquad;
    // Each value is set just before its own event. A listener to the type event therefore still
    // reads the old mode and map, and one to the mode event the old map.
    squad->UpdateLobbyType(static_cast<LobbyType>(event.LobbyType));
    OnSquadTypeHasBeenChangedEvent();
    squad->UpdateGameMode(static_cast<GameModeType>(event.Mode));
    OnSquadGameModeHasBeenChangedEvent();
    squad->UpdateMap(MapList::GetMap(event.Map));
    OnSquadMapHasBeenChangedEvent();
  }
}

// ---- teams

bool SquadController::ChangeMemberTeam(int userID, int team) {
  if (!IsOwned(__func__)) {
    return false;
  }
  // The target team must have a free place: with a capacity of 4, a team that counts 4 takes
  // nobody, not even one of its own.
  if (_currentSquad->CountInTeam(team) >= _currentSquad->MaxSquadTeamCapacity()) {
    Log::Error(Format("[SquadController.ChangeMemberTeam] Can`t change team. Team {0} is full!", team));
    return false;
  }
  if (_currentSquad->GetMember(userID) == nullptr ||
      !ConnectionManager::SocialNetworkManager().SendOpChangeSquadMemberTeam(userID, team)) {
    return false;
  }
  // Noted only once the request is sent, so a failed send leaves nothing to wait for. A second
  // request for the same user replaces the first.
  _awaitedTeams[userID] = team;
  return true;
}

bool SquadController::ToggleMemberTeam(const MemberPtr& member) {
  // Team 1 becomes 2; anything else, team 0 included, becomes 1.
  return IsOwned(__func__) && member != nullptr && ChangeMemberTeam(member->UserID(), member->Team() == 1 ? 2 : 1);
}

// Puts the member into the smaller team, or into team 1 when both are equal. The result says that
// a team was chosen, not that the request was sent.
bool SquadController::SetAutoTeamForMember(const MemberPtr& member) {
  if (!IsOwned(__func__) || member == nullptr) {
    return false;
  }
  // Others who have come at the same moment are on their way into a team.
  const auto count = [this](int team) {
    // A team that is awaited counts instead of the present one. Say the owner is alone in team 1
    // and two guests come at once: the first sees 1 against 0 and is sent to team 2, the second
    // sees 1 against 1 and is sent to team 1. By present teams alone both would go to team 2.
    return std::ranges::count_if(_currentSquad->Members(), [&](const MemberPtr& other) {
      const auto awaited = _awaitedTeams.find(other->UserID());
      return (awaited == _awaitedTeams.end() ? other->Team() : awaited->second) == team;
    });
  };
  ChangeMemberTeam(member->UserID(), count(2) < count(1) ? 2 : 1);
  return true;
}

// In turns, beginning with the owner.
void SquadController::SetAutoTeamForEachMember() {
  const int owner = _currentSquad->OwnerID();
  int guests = 0;
  for (const MemberPtr& member : _currentSquad->Members()) {
    // The owner gets 1 and the guests 2, 1, 2 and so on, since 2 - 0 % 2 is 2 and 2 - 1 % 2 is 1.
    // Only guests advance the counter, so the owner's place in the list doesn't matter. Whoever is
    // already in the right team causes no request.
    if (const int team = member->UserID() == owner ? 1 : 2 - guests++ % 2; team != member->Team()) {
      ChangeMemberTeam(member->UserID(), team);
    }
  }
}

void SquadController::Op_OnSquadMemberTeamChangedOpDone(
    const Vexil::Network::Nexar::Social::Operations::OperationChangeTeamSquadResponse& data, ReturnCode code) {
  // On success the entry stays until the event brings the new team; erased now, the member would
  // count in his old one.
  if (code != ReturnCode::Ok) {
    _awaitedTeams.erase(data.UserId);
  }
}

void SquadController::Ev_OnSquadMemberTeamChangedEvent(
    const Vexil::Network::Nexar::Social::Event::ChangeTeamSquadEvent& event) {
  // Erased before the listeners are told, so that an automatic choice made in a handler counts the
  // confirmed team.
  _awaitedTeams.erase(event.UserID);
  if (HasSquadFor(event, "Ev_OnSquadMemberTeamChangedEvent") &&
      _currentSquad->ChangeMemberTeam(event.UserID, event.TeamId)) {
    OnMemberTeamChangedEvent(_currentSquad->GetMember(event.UserID));
  }
}

void SquadController::KickExcessPlayersFromEndOfList(int excessMembersCount) {
  if (!IsOwned(__func__)) {
    return;
  }
  Log::Error(Format("[KickExcessPlayersFromEndOfList] excessMembersCount={0}", excessMembersCount));
  const std::vector<MemberPtr>& members = _currentSquad->Members();
  // Going from the end spares those earlier in the list. With 6 members and an excess of 2, places
  // 5 and 4 are kicked. The loop also ends when the list runs out, and an excess of zero or less
  // kicks nobody.
  for (std::size_t place = members.size(); place-- > 0 && excessMembersCount-- > 0;) {
    Log::Error(Format("[KickExcessPlayersFromEndOfList] try to kick member at {0} with name {1}", place,
                      members[place]->Name()));
    KickMember(members[place]->UserID());
  }
}

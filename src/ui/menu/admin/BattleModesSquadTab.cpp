/*
 * Works a squad by hand: creating, joining, inviting, kicking, chatting, choosing mode and map,
 * and starting a battle. Commands go to SquadController or to the squad itself, and the tab is
 * drawn from the current squad's state. Squad, invitation and connection events ask for a redraw,
 * which OnAfterFrame carries out. The mode in _mode decides which maps are listed; it comes from
 * the squad if there is one, else from the toggle last chosen.
 */
#include "ui/menu/admin/BattleModesSquadTab.h"

#include "data/catalogue/Map.h"
#include "engine/text/Format.h"
#include "engine/text/Numbers.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/TextInput.h"
#include "matchmaking/RoomConnectorsFactory.h"
#include "network/realtime/ConnectionManager.h"
#include "social/links/SocialNetworkManager.h"
#include "social/squads/SquadController.h"
#include "social/squads/SquadInvitationManager.h"
#include "ui/framework/Redrawing.h"
#include "ui/framework/widgets/NativeKeyboard.h"
#include "ui/framework/widgets/UIToggle.h"

namespace GameUI::BattleModes::Dev {

REGISTER(BattleModesSquadTab)

namespace {
SquadController& Squads() {
  return SquadController::Instance();
}
}  // namespace

void BattleModesSquadTab::OnCreated() {
  TabView::OnCreated();
  // The first toggle is lit before the handler is attached, and the handler is then called by
  // hand, so _mode and the maps list are set up whether or not lighting it raises the event. The
  // -1 says there was no earlier toggle; the handler ignores it.
  _gameModesToggle->EnableByIndex(0);
  _gameModesToggle->OnToggleIndexChanged.Add(this, &BattleModesSquadTab::OnGameModeToggleIndexChanged);
  OnGameModeToggleIndexChanged(0, -1);
}

void BattleModesSquadTab::OnEnabled() {
  TabView::OnEnabled();
  Listen(true);
  Fill();
}

void BattleModesSquadTab::OnDisabled() {
  TabView::OnDisabled();
  // Listen needs ConnectionManager for two of its sources, so it is left out when there is no
  // instance.
  if (ConnectionManager::HasInstance()) {
    Listen(false);
  }
}

void BattleModesSquadTab::Listen(bool on) {
  SquadController& squads = Squads();
  SquadInvitationManager& invitations = ConnectionManager::SquadInvitationManager();
  // The same events are added and removed here, which keeps the two sides in step.
  SetRedrawing(on, this, &BattleModesSquadTab::FillLater, ConnectionManager::SocialNetworkManager().OnConnectedEvent,
               squads.OnLocalUserCreatedNewSquadEvent, squads.OnLocalUserJoinedEvent, squads.OnLocalUserLeftEvent,
               squads.OnNewMemberJoinedEvent, squads.OnMemberLeftEvent, squads.OnMemberHasBeenKickedEvent,
               squads.OnNewChatMessageReceivedEvent, squads.OnMemberTeamChangedEvent,
               invitations.OnReceivedInvitationAddedEvent, invitations.OnReceivedInvitationsClearedEvent);
}

void BattleModesSquadTab::OnAfterFrame() {
  // The flag is cleared before Fill runs, so a change marked during the redraw is kept for the
  // next call. However often it was set since the last call, there is one Fill.
  if (std::exchange(_isStale, false)) {
    Fill();
  }
}

// ---- the lists

void BattleModesSquadTab::Fill() {
  // Null means no squad. The helpers below accept that and fill their lists with nothing, which
  // removes the lines of a squad just left. The bare pointer is not kept beyond this call.
  const Squad* squad = Squads().CurrentSquad().get();
  _squadIDLabel->SetText("SquadID=" + (squad != nullptr ? std::to_string(squad->ID()) : "null"));
  _privateSquadToggle->SetState(squad != nullptr && squad->Type() == Squad::LobbyType::Private);
  _btn->SetIsEnabled(squad != nullptr && squad->IsLocalUserSquadOwner());
  // Has to come before FillAllowedMapsList, which picks the maps by the mode set here. Without a
  // squad the last mode stays.
  if (squad != nullptr) {
    ShowMode(squad->MyRoomSettings().GameMode());
  }
  FillMembersList(squad);
  FillChat(squad);
  FillReceivedInvitesList();
  FillAllowedMapsList();
}

void BattleModesSquadTab::FillMembersList(const Squad* squad) {
  const std::vector<Squad::MemberPtr> members = squad != nullptr ? squad->Members() : std::vector<Squad::MemberPtr>();
  std::vector<std::string> texts;
  for (const Squad::MemberPtr& member : members) {
    texts.push_back(Format("UserID={0}, Team={1}", member->UserID(), member->Team()));
  }
  // The handler owns a copy of the members, so an index still fits its line after somebody joins
  // or leaves.
  DevListItem::FillList(_membersScrollView, texts,
                        [members](std::size_t index) { Squads().ToggleMemberTeam(members[index]); });
}

void BattleModesSquadTab::FillChat(const Squad* squad) {
  std::vector<std::string> texts;
  if (squad != nullptr) {
    for (const Squad::ChatMessagePtr& message : squad->ChatMessages()) {
      // A message can come without a sender, and is then listed under "null".
      const std::string sender = message->Sender != nullptr ? std::to_string(message->Sender->UserID()) : "null";
      texts.push_back(Format("UserID={0}\n{1}", sender, message->Text));
    }
  }
  DevListItem::FillList(_chatScrollView, texts);
}

void BattleModesSquadTab::FillReceivedInvitesList() {
  std::vector<std::string> texts;
  for (const Squad::ReceivedInvitation& invitation : ConnectionManager::SquadInvitationManager().ReceivedInvitation()) {
    texts.push_back(Format("SquadID={0}, InviterID={1}", invitation.SquadID, invitation.InviterID));
  }
  DevListItem::FillList(_invitesScrollView, texts);
}

void BattleModesSquadTab::FillAllowedMapsList() {
  const MapList::List maps = MapList::GetAllowedMaps(_mode);
  std::vector<std::string> texts;
  for (const std::shared_ptr<Map>& map : maps) {
    texts.push_back(map->SystemName());
  }
  // Lines, texts and maps share one order, so an index from any of them fits the others. The
  // handler copies the maps because it runs after this method has returned.
  const auto lines = DevListItem::FillList(_mapsScrollView, texts, [this, maps](std::size_t index) {
    if (const std::shared_ptr<Squad>& squad = Squads().CurrentSquad()) {
      // The squad is updated before the refill, since the colours below are read from its
      // settings. Without a squad a click does nothing.
      squad->UpdateMap(maps[index]);
      FillAllowedMapsList();
    }
  });
  const std::shared_ptr<Squad>& squad = Squads().CurrentSquad();
  for (std::size_t i = 0; i < lines.size(); ++i) {
    // The squad's map is red and the others white. With no squad, all are white.
    const bool isChosen = squad != nullptr && squad->MyRoomSettings().Map() == maps[i];
    lines[i]->SetTextColour(isChosen ? engine::Colour(1, 0, 0, 1) : engine::Colour::White());
  }
}

GameModeType BattleModesSquadTab::ModeOf(const engine::Ref<Additional::UIToggle>& toggle) {
  // The mode is read from the name of the toggle's owner, so that name must parse as a
  // GameModeType; value() throws if it doesn't.
  return engine::Parse<GameModeType>(toggle->Owner().Name(), true).value();
}

// A new squad brings its own, whatever was lit before.
void BattleModesSquadTab::ShowMode(GameModeType mode) {
  _mode = mode;
  _gameModesToggle->DisableAll();
  const std::vector<engine::Ref<Additional::UIToggle>>& toggles = _gameModesToggle->Toggles();
  // ModeOf turns each toggle into its mode for the search, so the position of the match is the
  // index to light: a mode on the third toggle gives 2.
  _gameModesToggle->EnableByIndex(static_cast<int>(std::ranges::find(toggles, mode, &ModeOf) - toggles.begin()));
}

void BattleModesSquadTab::OnGameModeToggleIndexChanged(int newToggleIndex, int /*prevToggleIndex*/) {
  // The mode is stored first because the maps list depends on it. It changes without a squad too,
  // so the maps of each mode can be looked through before creating one.
  _mode = ModeOf((*_gameModesToggle)[newToggleIndex]);
  if (const std::shared_ptr<Squad>& squad = Squads().CurrentSquad()) {
    squad->UpdateGameMode(_mode);
  }
  FillAllowedMapsList();
}

// ---- commands

void BattleModesSquadTab::OnCreateBtnClicked() {
  // The new squad starts with this fixed mode and map, whichever toggle is lit.
  Squads().CreateSquad(Squad::LobbyType::Open, GameModeType::TEAM_DEATHMATCH, "map_Default_name", nullptr);
}

void BattleModesSquadTab::OnJoinBtnClicked() {
  // Input that doesn't parse as a number is ignored without a message. Inviting and kicking below
  // treat theirs the same way.
  if (const std::optional<int> squadID = engine::Parse<int>(_joinSquadInput->Value())) {
    Squads().JoinSquad(*squadID, nullptr);
  }
}

void BattleModesSquadTab::OnLeaveBtnClicked() {
  Squads().LeaveCurrentSquad(nullptr);
}

void BattleModesSquadTab::OnInviteBtnClicked() {
  if (const std::optional<int> userID = engine::Parse<int>(_inviteUserInput->Value())) {
    Squads().InviteMember(*userID);
  }
}

void BattleModesSquadTab::OnKickBtnClicked() {
  if (const std::optional<int> userID = engine::Parse<int>(_kickUserInput->Value())) {
    Squads().KickMember(*userID);
  }
}

void BattleModesSquadTab::OnPrivateSquadToggled() {
  // Without a squad the switch has nothing to change, and the next Fill turns it off again.
  if (Squads().CurrentSquad() != nullptr) {
    Squads().SetSquadType(_privateSquadToggle->State() ? Squad::LobbyType::Private : Squad::LobbyType::Open);
  }
}

void BattleModesSquadTab::OnWriteMsgBtnClicked() {
  // The callback captures nothing and looks up the controller when it runs, so it doesn't depend
  // on this tab still being there. Cancelling sends nothing, whatever was typed.
  NativeKeyboard::Instance().Open("", "Write your message...", engine::KeyboardType::Default, true,
                                  [](const std::string& text, bool wasCanceled) {
                                    if (!wasCanceled) {
                                      Squads().SendChatMessage(text);
                                    }
                                  });
}

void BattleModesSquadTab::OnStartBattleBtnClicked() {
  // Ownership is checked at the moment of the click, as it may have changed since the last redraw.
  // The shared pointer is a copy, which keeps the squad alive during the call.
  if (const std::shared_ptr<Squad> squad = Squads().CurrentSquad();
      squad != nullptr && squad->IsLocalUserSquadOwner()) {
    RoomConnectorsFactory::FindSquadRoom(squad);
  }
}

}  // namespace GameUI::BattleModes::Dev

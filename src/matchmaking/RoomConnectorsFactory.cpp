/*
 * Starts the way into a battle that the menu asks for: it checks what can be known beforehand,
 * makes a connector for it and lets that do the work. The result of the connector passes through
 * WaitIf, which covers the menu with a waiting popup once something has begun. FindSquadRoom shows
 * its own popup instead, tied to its connector. Nothing is kept between calls.
 */
#include "matchmaking/RoomConnectorsFactory.h"

#include "data/catalogue/Map.h"
#include "engine/core/Log.h"
#include "engine/localisation/Localisation.h"
#include "engine/text/Texts.h"
#include "engine/ui/UI.h"
#include "matchmaking/connectors/RoomConnector.h"
#include "matchmaking/connectors/RoomCreator.h"
#include "matchmaking/connectors/RoomFastConnector.h"
#include "matchmaking/connectors/SquadConnectors.h"
#include "profile/LocalUser.h"
#include "social/clans/Clan.h"
#include "social/friends/FriendsManager.h"
#include "social/squads/Squad.h"
#include "ui/framework/popups/GameErrorPopup.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/popups/WaitingPopup.h"

using namespace RoomConnectionTactics;

namespace {

// The popup goes with the menu's scene.
bool WaitIf(bool hasBegun) {
  // The connector has already been started when this runs, since its result is the argument. On
  // false no popup appears, and the result is handed on unchanged.
  if (hasBegun) {
    GameUI::PopupManager::Instance()->ShowPopup(GameUI::PopupType::WaitingPopup);
  }
  return hasBegun;
}

RoomSettingsRequest DefaultRequest(RoomConnectionMode mode, GameModeType gameMode = GameModeType::NONE) {
  return RoomSettingsRequest(RoomConnectorsFactory::CreateDefaultMyRoomSettings(mode, gameMode));
}

// Without one he would search for ever.
bool HasOpenMap(GameModeType mode) {
  // Who finds no room in any mode opens one for this.
  const GameModeType needed = mode == GameModeType::NONE ? GameModeType::TEAM_DEATHMATCH : mode;
  // Tells the player itself, so callers just return false. For NONE it looks for TEAM_DEATHMATCH
  // maps, the same mode SetRandomMapIfNeed falls back to.
  const bool has = !MapList::GetOpenMaps(needed).empty();
  if (!has) {
    GameUI::PopupManager::Instance()->ShowErrorPopup()->FillWithLocalization("Errors/defaultTitle", "Errors/NoOpenMap",
                                                                             "Gui/btnOk", false);
  }
  return has;
}

// As far as the player can know: of a friend, or of a member of his clan.
bool IsInBattle(int userID) {
  // Friends are asked first, then the clan if there is one. Somebody found in neither counts as
  // not in battle.
  std::shared_ptr<Player> known = FriendsManager::Instance().FindFriend(userID);
  if (known == nullptr && LocalUser::Clan() != nullptr) {
    known = LocalUser::Clan()->GetMember(userID);
  }
  return known != nullptr && known->OnlineStatus() == UserOnlineStatus::InBattle;
}

void ShowMemberIsInBattle(const Squad::Member& member) {
  using engine::Localisation;
  // A name is text chosen by a player and goes into a popup that reads markup, so it is escaped. A
  // member without a name is shown by his number.
  const std::string name =
      member.Name().empty() ? std::to_string(member.UserID()) : engine::UI::EscapeMarkup(member.Name());
  GameUI::PopupManager::Instance()->ShowErrorPopup()->FilltWithText(
      Localisation::Translate("Errors/defaultTitle"),
      engine::ReplaceAll(Localisation::Translate("Gui/txtSquadErrorMemberIsAlreadyInBattle"), "{[USER_ID]}", name),
      false);
}

}  // namespace

MyRoomSettings RoomConnectorsFactory::CreateDefaultMyRoomSettings(RoomConnectionMode roomConnectingMode,
                                                                  GameModeType gm) {
  MyRoomSettings settings(roomConnectingMode);
  settings.SetGameMode(gm);
  return settings;
}

bool RoomConnectorsFactory::FastJoinRoom(GameModeType gameMode) {
  // The maps are checked only on this path. The overload that takes a request goes ahead without
  // it.
  return HasOpenMap(gameMode) && FastJoinRoom(DefaultRequest(RoomConnectionMode::Fast, gameMode));
}

bool RoomConnectorsFactory::FastJoinRoom(std::optional<RoomSettingsRequest> rs) {
  // A copy, so the AIMode set below doesn't reach the caller's request.
  RoomSettingsRequest room = rs ? *rs : DefaultRequest(RoomConnectionMode::Fast);
  const int lastBeginnerLevel = Configuration::AIEnableUserLevel();
  // With a limit of 3, levels up to 3 get a room of their own and level 4 searches. A limit of
  // zero or less turns this off for everybody.
  if (lastBeginnerLevel > 0 && LocalUser::Level() <= lastBeginnerLevel) {
    room.AIMode = Configuration::DefaultAIModeForFirstBattles();
    return WaitIf(std::make_shared<RoomCreator>()->Create(room, true));
  }
  // Replaces whatever bot mode the request carried.
  room.AIMode = BattleAIMode::None;
  // The factory holds no reference to the connector once this statement ends.
  return WaitIf(std::make_shared<RoomFastConnector>()->Connect(room));
}

bool RoomConnectorsFactory::CreateRoom(std::optional<RoomSettingsRequest> rs) {
  return WaitIf(std::make_shared<RoomCreator>()->Create(rs ? *rs : DefaultRequest(RoomConnectionMode::Create), false));
}

bool RoomConnectorsFactory::JoinRoom(const std::shared_ptr<ResponseRoom>& r) {
  return WaitIf(std::make_shared<RoomConnector>()->Connect(r));
}

bool RoomConnectorsFactory::FindSquadRoom(const std::shared_ptr<Squad>& squad) {
  // Null is tested first because the members are read next. A squad of one is refused.
  if (squad == nullptr || squad->Members().size() < 2) {
    engine::Log::Error(squad == nullptr
                           ? "ERROR! RoomConnectorsFactory [FindSquadRoom] Squad is null!"
                           : "ERROR! RoomConnectorsFactory [FindSquadRoom] Squad members count must be more than 1!");
    return false;
  }
  for (const Squad::MemberPtr& member : squad->Members()) {
    // The player himself is passed over. The first member found in battle ends the search, so at
    // most one popup is shown.
    if (member->UserID() != LocalUser::UserID() && IsInBattle(member->UserID())) {
      ShowMemberIsInBattle(*member);
      return false;
    }
  }
  const auto connector = std::make_shared<CreateSquadConnector>();
  // Maps come first, so without an open one the connector isn't asked to create anything.
  if (!HasOpenMap(squad->MyRoomSettings().GameMode()) || !connector->Create(squad)) {
    return false;
  }
  // The web server may take minutes to answer.
  constexpr float LONGEST_WAIT_SEC = 300;
  // The lambda holds a share of the connector and so keeps it alive for as long as the popup holds
  // the lambda. The wait is limited to 300 seconds, which is five minutes.
  GameUI::Popups::WaitingPopup::ShowPopupWhile([connector] { return connector->IsSettingOut(); }, LONGEST_WAIT_SEC);
  return true;
}

bool RoomConnectorsFactory::JoinSquadRoom(const Vexil::Network::Config::ServerConfigPtr& battleServer,
                                          int battleSquadID) {
  return WaitIf(std::make_shared<JoinSquadConnector>()->Join(battleServer, battleSquadID));
}

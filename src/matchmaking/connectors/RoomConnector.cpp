/*
 * Joins the one room the player has picked. Connect refuses on the spot what the client can judge
 * by itself, then loads the matchmaking screen; when that is ready the server rooms are refreshed,
 * and a RoomsConnectingHelper goes for the room. Success hands over to WatchRoom, failure to a
 * popup whose closing leaves the room.
 */
#include "matchmaking/connectors/RoomConnector.h"

#include "data/catalogue/Map.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "matchmaking/BattleServerConnectionController.h"
#include "matchmaking/ServersErrorsHandler.h"
#include "matchmaking/servers/BattleServersManager.h"
#include "network/realtime/ConnectionManager.h"
#include "profile/LocalUser.h"
#include "ui/framework/popups/GameErrorPopup.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/menu/LoadingBattleWindow.h"

using GameUI::PopupManager;
using GameUI::Popups::GameErrorPopup;

namespace RoomConnectionTactics {

ClientJoiningErrorType RoomConnector::RefusalOf(const ResponseRoom& room) {
  using enum ClientJoiningErrorType;
  const std::shared_ptr<Map> map = MapList::GetMap(room.MapSystemName());
  if (map == nullptr) {
    // A map that the client's list doesn't have gets the same error as a missing room.
    return CurrentJoiningRoomIsNull;
  }
  if (!map->IsEnabled()) {
    return MapIsDisabled;
  }
  if (!room.IsRoomMapAvailByLevel()) {
    return LocalUser::Level() < map->NeedLvl() ? UserLvlIsTooLowForMap : UserLvlIsTooHighForMap;
  }
  if (!room.IsRoomAvailByLevel()) {
    // The check says no without saying which way, so the minimum decides: level 7 against a
    // minimum of 10 is too low, while a refused level of 10 or more can only be too high.
    return LocalUser::Level() < room.UserLvlMin() ? UserLvlIsTooLowForRoom : UserLvlIsTooHighForRoom;
  }
  // Nobody can enter a password, so there is no need to go and be refused.
  return room.IsRoomFull() ? RoomIsFull : room.IsPassword() ? WrongPassword : OK;
}

bool RoomConnector::Connect(const std::shared_ptr<ResponseRoom>& room) {
  if (!CheckEquippedWeapons()) {
    return false;
  }
  // A null room is refused here, before RefusalOf would dereference it.
  const ClientJoiningErrorType refusal = room ? RefusalOf(*room) : ClientJoiningErrorType::CurrentJoiningRoomIsNull;
  if (refusal != ClientJoiningErrorType::OK) {
    PopupManager::Instance()->ShowErrorPopup()->FillWithLocalization(
        "Errors/defaultTitle", Format("Errors/ClientJoiningErrorType_{0}", refusal), "Gui/btnOk", false);
    return false;
  }
  _roomToJoin = room;
  // Written into the shared room object, so other holders of this room see the mode too.
  _roomToJoin->SetRoomConnectionMode(RoomConnectionMode::Join);
  LoadMatchmakingScreen(RoomConnectionMode::Join, nullptr, GameModeType::NONE, [this] { RefreshBattleServers(); });
  return true;
}

void RoomConnector::Dispose() {
  BaseRoomConnector::Dispose();
  Release(_connectingHelper);
}

void RoomConnector::RefreshBattleServers() {
  ConnectionManager::BattleServersManager().UpdateServerRooms(
      false,
      [this](auto&, bool success) {
        success ? Join()
                : engine::Log::Error(Format(
                      "[RoomConnector.OnBattleServersRefreshed()] Cant refresh battle servers! success={0}", success));
      },
      [](auto&) { ConnectionManager::ErrorsHandler().ShowOnAllServersRefreshingFailedPopup(); });
}

void RoomConnector::Join() {
  // The list holds one room, so a single refusal empties it: the helper then hangs up, and the
  // disconnect brings success=false here. With no next room to announce, the change handler is
  // null.
  _connectingHelper = std::make_shared<RoomsConnectingHelper>(ResponseRooms{_roomToJoin}, RoomConnectionMode::Join,
                                                              nullptr, [this](bool success) {
                                                                if (!success) {
                                                                  return ShowFailure();
                                                                }
                                                                UI()->OnBattleFound();
                                                                WatchRoom();
                                                              });
  _connectingHelper->Connect();
}

void RoomConnector::ShowFailure() const {
  // Worked out afresh from the room as it is now, with fullness before time. When neither applies,
  // the reason stays empty.
  const char* why = _roomToJoin->IsRoomFull()                ? "Room is full!"
                    : _roomToJoin->IsRoomAvailToJoinByTime() ? ""
                                                             : "Room is not available to join by time!";
  const std::string text = Format("Can`t connect to room! {0}", why);
  const engine::Ref<GameErrorPopup> popup = PopupManager::Instance()->ShowErrorPopup();
  popup->FilltWithText("Disconnected from server!", text, true);
  // Captures the text by value and not the connector, because the popup is closed after this
  // method has returned and may outlast both.
  popup->AddDestroyEventListener([text](const std::string& result, const std::any&) {
    if (result == GameErrorPopup::IS_CLOSED_BY_USER_OR_TIMOUT) {
      Connection().LeaveRoomByError(text);
    }
  });
}

}  // namespace RoomConnectionTactics

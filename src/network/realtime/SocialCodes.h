/*
 * Fixes the numbers that requests, events, parameters and results carry on the link to the social
 * server. Each enum is a number space of its own, so a value means something only together with
 * the enum it is read as.
 */
#pragma once

#include <cstdint>

#include "engine/reflect/Enum.h"

// What the social server and the client call things. The server fixes the values.
namespace Vexil::Network::Nexar::Social {

// Don't cast between operations and events: 193 is ChangeTeamSquad here but ChangeOptionSquad as
// an event, and RemoveFriend is 251 here but 103 there. Some squad codes do agree, such as
// JoinSquad with 199 in both.
NAMED_ENUM_OF(OperationCode, std::uint8_t, ChangeSquadOption = 192, ChangeTeamSquad = 193, ChatMessageSquad = 194,
              GetStateSquad = 195, KickFromSquad = 196, Invite2Squad = 197, LeaveSquad = 198, JoinSquad = 199,
              CreateSquad = 200, ReadyBattleSquad = 201, ChangeState = 210, PrivateChatMessage = 245,
              RemoveOutboxRequest = 250, RemoveFriend = 251, AddFriendRequest = 252, DeclineFriendRequest = 253,
              AcceptFriendRequest = 254, FriendList = 255)

// Changes of a squad's options and teams have other numbers here than as operations.
NAMED_ENUM_OF(EventCode, std::uint8_t, ChangePlayerState = 90, AddFriend = 100, AcceptFriend = 101, DeclineFriend = 102,
              RemoveFriend = 103, PrivateChat = 105, RemoveInbox = 106, ChangeOptionSquad = 193, ChatMessageSquad = 194,
              ChangeTeamSquad = 195, KickFromSquad = 196, Invite2Squad = 197, LeaveSquad = 198, JoinSquad = 199,
              ReadyBattleSquad = 201)

NAMED_ENUM_OF(ParameterCode, std::uint8_t, ClanId = 1, State = 7, Players = 8, ServerIpV4 = 9, RoomId = 10,
              SquadId = 11, UserId = 12, ServerId = 13, Data = 14, BattleSquadId = 15, Team = 16, LobbyType = 17,
              Mode = 18, Map = 19, Friends = 20, InboxRequests = 21, OutboxRequests = 22, OwnerId = 87, InviterId = 88,
              Trophy = 90, Tag = 97, Name = 98, Message = 100, UserLevel = 104, CardId = 105, LogoId = 106,
              ApplicationVersion = 235, Time = 239, AuthKey = 240, AuthID = 241)

namespace Operations {
// Needs a signed type, since each failure is negative and 0 alone means success.
NAMED_ENUM_OF(ReturnCode, std::int16_t, SquadMemberLimit = -52, SquadNotExist = -51, SquadAlreadyExist = -50,
              UserNotFound = -20, InvalidOperation = -11, UnkownOperation = -10, SystemError = -5, AuthInvalid = -3,
              AuthNotFull = -2, AuthNotExist = -1, Ok = 0)
}  // namespace Operations

}  // namespace Vexil::Network::Nexar::Social

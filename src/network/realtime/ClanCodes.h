#pragma once

#include <cstdint>

#include "engine/reflect/Enum.h"

// What the clan server and the client call things. The server fixes the values.
namespace Vexil::Network::Nexar::Clan {

// An event has the code of the operation whose change it tells. Those from 244 on hand over what the web server signed.
NAMED_ENUM_OF(OperationCode, std::uint8_t, ServerRebooting = 1, DebugDisconnect = 8, DebugerLaunch = 9, DebugStats = 10,
              GCCollect = 11, Squad = 99, UnJoin = 100, ChatMsg = 200, ChangeState = 201, GetStates = 202,
              ChangeAccess = 244, BlueprintDonate = 245, BlueprintRequest = 246, ChangeDescription = 247,
              ChangeNameTag = 248, Leave = 249, ChangeMemberLevel = 250, Remove = 251, DeclineInvite = 252,
              AcceptInvite = 253, AddInvite = 254, Join = 255)

NAMED_ENUM_OF(ParameterCode, std::uint8_t, ClanId = 1, Signature = 2, Players = 8, ServerIpV4 = 9, RoomId = 10,
              InviterId = 88, InvitedId = 89, Trophy = 90, MemberLevel = 91, MemberId = 92, BPCount = 93,
              BPMaxCount = 94, BPRequestId = 95, BPId = 96, Tag = 97, Name = 98, Description = 99, Message = 100,
              AccessType = 101, AccessLevel = 102, AccessTrophy = 103, UserLevel = 104, ApplicationVersion = 235,
              Time = 239, AuthKey = 240, AuthID = 241, Data = 250, Code = 251)

}  // namespace Vexil::Network::Nexar::Clan

/*
 * Describes the social server's answers as plain records that are filled once, in their
 * constructors, and then handed to subscribers by const reference. Answers about a single user
 * share UserResponse and its virtual ToText; the others stand alone. A number left at 0 does not
 * tell whether the key was absent or the server sent 0.
 */
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "data/config/GameModeType.h"
#include "engine/realtime/Values.h"
#include "network/realtime/SocialCodes.h"
#include "social/squads/Squad.h"

// The social server's answers. Every key may be absent; a value of another type makes the constructor throw.
namespace Vexil::Network::Nexar::Social::Operations {

using Dictionaries = std::optional<std::vector<engine::Parameters>>;

// A friend or a squad member, entry by entry.
std::string Describe(const std::optional<engine::Parameters>& dictionary);

// Serves three answers in SquadNews: squad created, chat message sent and battle squad ready.
struct OperationSquadResponse {
  explicit OperationSquadResponse(const engine::Parameters& data);
  std::string ToText() const;

  int SquadID = 0;
  // NotInited marks an answer that named no lobby type.
  Squad::LobbyType SquadType = Squad::LobbyType::NotInited;
  GameModeType GameMode = GameModeType::NONE;
  std::string MapName;
};

struct JoinSquadResponse {
  explicit JoinSquadResponse(const engine::Parameters& data);
  std::string ToText() const;

  int SquadId = 0;
  Dictionaries Players;
  // Lobby type and mode stay plain numbers here, unlike in OperationSquadResponse, so whoever
  // reads them has to convert.
  int LobbyType = 0;
  int Mode = 0;
  std::string Map;
  int SquadOwnerID = 0;
};

struct LeaveSquadResponse {
  explicit LeaveSquadResponse(const engine::Parameters& data);
  std::string ToText() const;

  int SquadId = 0;
};

// Names the user whom an operation was about.
struct UserResponse {
  explicit UserResponse(const engine::Parameters& data);
  virtual ~UserResponse() = default;
  virtual std::string ToText() const;

  // With 0 the answer names nobody; SocialNetworkManager then cannot compare it with the friends
  // model and shows a refusal as it is.
  int UserId = 0;
};

// Adds no field. The separate type keeps the event signatures apart and gives ToText its own name
// to print.
struct Invite2SquadResponse : UserResponse {
  using UserResponse::UserResponse;
};

struct KickFromSquadResponse : UserResponse {
  using UserResponse::UserResponse;
};

struct OperationChangeTeamSquadResponse : UserResponse {
  explicit OperationChangeTeamSquadResponse(const engine::Parameters& data);
  std::string ToText() const override;

  int TeamId = 0;
};

struct OperationFriendResponse : UserResponse {
  using UserResponse::UserResponse;
};

struct AddFriendRequestResponse : OperationFriendResponse {
  explicit AddFriendRequestResponse(const engine::Parameters& data);
  std::string ToText() const override;

  // Kept undecoded; FriendsManager::ProcessOutboxRequestSending receives the record as a whole.
  std::optional<engine::Parameters> Friend;
};

struct FriendlyListResponse {
  explicit FriendlyListResponse(const engine::Parameters& data);
  std::string ToText() const;

  Dictionaries Friends;
  Dictionaries InboxRequests;
  Dictionaries OutboxRequests;
};

}  // namespace Vexil::Network::Nexar::Social::Operations

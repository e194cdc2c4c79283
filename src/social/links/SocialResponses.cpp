/*
 * Turns the keyed parameters of the social server's answers into typed records, and the records
 * into short texts for logs and error popups. A constructor reads the keys it knows, and an absent
 * key leaves the field at the default from the header. Players, friends and requests stay
 * undecoded dictionaries for the models to interpret. Derived records let UserResponse read the
 * user first and then add their own key.
 */
#include "social/links/SocialResponses.h"

#include "engine/text/Format.h"
#include "network/realtime/battle/RecordReader.h"
#include "social/links/CommunityListener.h"

namespace Vexil::Network::Nexar::Social::Operations {

using Battle::CountOf;
using Battle::RecordReader;
using engine::Parameters;
using Key = ParameterCode;

// Gives "null" for no dictionary, but an empty text for a dictionary without entries.
std::string Describe(const std::optional<Parameters>& dictionary) {
  if (!dictionary) {
    return "null";
  }
  std::string text;
  for (const auto& [key, value] : *dictionary) {
    // Puts the key's number beside its name, so an entry can be identified by either. Each entry
    // ends in a space, the last one too.
    text += Format("{2}[{0}]:{1} ", static_cast<int>(key), value, static_cast<Key>(key));
  }
  return text;
}

OperationSquadResponse::OperationSquadResponse(const Parameters& data) {
  const RecordReader read(this, data);
  read.Optional(Key::SquadId, SquadID);
  read.Optional(Key::LobbyType, SquadType);
  read.Optional<int>(Key::Mode, GameMode);
  // The map goes through TextFormOf here, while JoinSquadResponse reads it like its other keys.
  // The test for presence does by hand what Optional does elsewhere.
  if (data.Has(Key::Map)) {
    MapName = TextFormOf(data.At(Key::Map));
  }
}
std::string OperationSquadResponse::ToText() const {
  return Format("[OperationSquadResponse] SquadID={0}, SquadType={1}, GameMode={2}, MapName={3}", SquadID, SquadType,
                GameMode, MapName);
}

JoinSquadResponse::JoinSquadResponse(const Parameters& data) : Players(DictionariesIn(data, Key::Players)) {
  const RecordReader read(this, data);
  read.Optional(Key::SquadId, SquadId);
  read.Optional(Key::LobbyType, LobbyType);
  read.Optional(Key::Mode, Mode);
  read.Optional(Key::Map, Map);
  read.Optional(Key::OwnerId, SquadOwnerID);
}
std::string JoinSquadResponse::ToText() const {
  // Gives the number of players only; Describe is there for the contents of a single one.
  return Format("[JoinSquadResponse] SquadId={0}, Players={1}, LobbyType={2}, Mode={3}, Map={4}, SquadOwnerID={5}",
                SquadId, CountOf(Players), LobbyType, Mode, Map, SquadOwnerID);
}

LeaveSquadResponse::LeaveSquadResponse(const Parameters& data) {
  RecordReader(this, data).Optional(Key::SquadId, SquadId);
}
std::string LeaveSquadResponse::ToText() const {
  return Format("[LeaveSquadResponse] SquadId={0}", SquadId);
}

UserResponse::UserResponse(const Parameters& data) {
  RecordReader(this, data).Optional(Key::UserId, UserId);
}
std::string UserResponse::ToText() const {
  // The object is polymorphic, so typeid yields the derived type, and records such as
  // KickFromSquadResponse print their own name without an override. The space at the end lets
  // derived records append their fields.
  return Format("[{0}] UserId = {1} ", Battle::NameOfRecord(typeid(*this)), UserId);
}

OperationChangeTeamSquadResponse::OperationChangeTeamSquadResponse(const Parameters& data) : UserResponse(data) {
  RecordReader(this, data).Optional(Key::Team, TeamId);
}
std::string OperationChangeTeamSquadResponse::ToText() const {
  return Format("{0}TeamId = {1}", UserResponse::ToText(), TeamId);
}

AddFriendRequestResponse::AddFriendRequestResponse(const Parameters& data) : OperationFriendResponse(data) {
  RecordReader(this, data).Optional(Key::Friends, Friend);
}
std::string AddFriendRequestResponse::ToText() const {
  // Calls the base text explicitly, yet the name in brackets is still AddFriendRequestResponse,
  // for the reason given at typeid.
  return Format("{0}Friend = {1}", UserResponse::ToText(), Describe(Friend));
}

FriendlyListResponse::FriendlyListResponse(const Parameters& data)
    : Friends(DictionariesIn(data, Key::Friends)),
      InboxRequests(DictionariesIn(data, Key::InboxRequests)),
      OutboxRequests(DictionariesIn(data, Key::OutboxRequests)) {}
std::string FriendlyListResponse::ToText() const {
  return Format("[FriendlyListResponse] Friends={0}, InboxRequests={1}, OutboxRequests={2}", CountOf(Friends),
                CountOf(InboxRequests), CountOf(OutboxRequests));
}

}  // namespace Vexil::Network::Nexar::Social::Operations

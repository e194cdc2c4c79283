/*
 * Builds the events of the social server from their parameters and describes them for the log. A
 * constructor first runs EventBase, which reads the user and the time, and then reads the keys of
 * its own kind, so a message without the base keys fails before anything else is read. ToText is
 * shared by all of them and frames what the overridden FieldsText returns. A new field therefore
 * needs a place both in the constructor and in FieldsText.
 */
#include "social/links/SocialEvents.h"

#include "engine/text/Format.h"
#include "engine/text/Unicode.h"
#include "network/realtime/battle/RecordReader.h"
#include "social/links/SocialResponses.h"

namespace Vexil::Network::Nexar::Social {

using Battle::RecordReader;
using engine::Parameters;
using Key = ParameterCode;

EventBase::EventBase(const Parameters& data) {
  const RecordReader read(this, data);
  read.Required(Key::UserId, UserID);
  read.Required(Key::Time, Time);
}
// The name comes from the object's real type, so derived events need no ToText of their own. The
// overrides of FieldsText end with a space to part them from the base: a LeaveSquadEvent gives its
// name, then "SquadID=7 base:[EventBase: UserID=42 Time=1000]".
std::string EventBase::ToText() const {
  return Format("[{0}: {1}base:[EventBase: UserID={2} Time={3}]]", Battle::NameOfRecord(typeid(*this)), FieldsText(),
                UserID, Time);
}

namespace Event {

BattleSquadReadyEvent::BattleSquadReadyEvent(const Parameters& data) : EventBase(data) {
  const RecordReader read(this, data);
  read.Required(Key::SquadId, SquadId);
  read.Required(Key::BattleSquadId, BattleSquadId);
  // The description of the battle server comes as text under the ServerId key and is kept
  // unparsed.
  read.Required(Key::ServerId, BattleServerInfoJson);
}
std::string BattleSquadReadyEvent::FieldsText() const {
  return Format("SquadID={0} BattleSquadId={1} BattleServerInfoJson={2} ", SquadId, BattleSquadId,
                BattleServerInfoJson);
}

JoinSquadEvent::JoinSquadEvent(const Parameters& data) : EventBase(data) {
  const RecordReader read(this, data);
  read.Required(Key::SquadId, SquadId);
  // Of its own keys only the squad is required: AddPerson in SocialListener also leaves out an
  // empty tag, and the card, logo and level may be missing there too.
  read.Optional(Key::CardId, CardId);
  read.Optional(Key::LogoId, LogoId);
  read.Optional(Key::UserLevel, UserLevel);
  read.Optional(Key::Name, Name);
  read.Optional(Key::Tag, ClanTag);
  read.Optional(Key::Team, TeamId);
}
std::string JoinSquadEvent::FieldsText() const {
  return Format("SquadID={0} CardId={1} LogoId={2} UserLevel={3} Name={4} ClanTag={5} TeamId={6} ", SquadId, CardId,
                LogoId, UserLevel, Name, ClanTag, TeamId);
}

LeaveSquadEvent::LeaveSquadEvent(const Parameters& data) : EventBase(data) {
  RecordReader(this, data).Required(Key::SquadId, SquadId);
}
std::string LeaveSquadEvent::FieldsText() const {
  return Format("SquadID={0} ", SquadId);
}

Invite2SquadEvent::Invite2SquadEvent(const Parameters& data) : EventBase(data) {
  const RecordReader read(this, data);
  read.Required(Key::SquadId, SquadId);
  read.Required(Key::InviterId, InviterId);
  read.Optional(Key::Name, Name);
  read.Optional(Key::Tag, Tag);
}
std::string Invite2SquadEvent::FieldsText() const {
  return Format("SquadID={0} InviterId={1} Name={2} Tag={3} ", SquadId, InviterId, Name, Tag);
}

KickSquadEvent::KickSquadEvent(const Parameters& data) : EventBase(data) {
  const RecordReader read(this, data);
  read.Required(Key::SquadId, SquadId);
  read.Required(Key::AuthID, FromUserId);
}
std::string KickSquadEvent::FieldsText() const {
  return Format("SquadID={0} FromUserId={1} ", SquadId, FromUserId);
}

ChangeTeamSquadEvent::ChangeTeamSquadEvent(const Parameters& data) : EventBase(data) {
  // No squad number is read here, nor in ChangeOptionSquadEvent, so a handler has to know which
  // squad is meant.
  RecordReader(this, data).Required(Key::Team, TeamId);
}
std::string ChangeTeamSquadEvent::FieldsText() const {
  return Format("TeamId={0} ", TeamId);
}

ChatSquadEvent::ChatSquadEvent(const Parameters& data) : EventBase(data) {
  const RecordReader read(this, data);
  read.Required(Key::SquadId, SquadId);
  read.Required(Key::Message, Message);
}
std::string ChatSquadEvent::FieldsText() const {
  // ToText passes on whatever stands here, so the text itself must not be added.
  return Format("SquadID={0} Message.Length={1} ", SquadId, engine::Length16(Message));
}

ChangeOptionSquadEvent::ChangeOptionSquadEvent(const Parameters& data) : EventBase(data) {
  const RecordReader read(this, data);
  read.Required(Key::LobbyType, LobbyType);
  read.Required(Key::Mode, Mode);
  read.Required(Key::Map, Map);
}
std::string ChangeOptionSquadEvent::FieldsText() const {
  return Format("LobbyType={0} Mode={1} Map={2} ", LobbyType, Mode, Map);
}

AddFriendEvent::AddFriendEvent(const Parameters& data) : EventBase(data) {
  // The friend may be absent. Describe gets the optional as it is, so it has to handle both cases.
  RecordReader(this, data).Optional(Key::Friends, Friend);
}
std::string AddFriendEvent::FieldsText() const {
  return Format("Friend={0} ", Operations::Describe(Friend));
}

PrivateChatMsgEvent::PrivateChatMsgEvent(const Parameters& data) : EventBase(data) {
  RecordReader(this, data).Required(Key::Message, Message);
}
std::string PrivateChatMsgEvent::FieldsText() const {
  return Format("Message.Length={0} ", engine::Length16(Message));
}

ChangePlayerStateEvent::ChangePlayerStateEvent(const Parameters& data) : EventBase(data) {
  RecordReader(this, data).Required(Key::State, State);
}
std::string ChangePlayerStateEvent::FieldsText() const {
  return Format("State={0} ", State);
}

}  // namespace Event
}  // namespace Vexil::Network::Nexar::Social

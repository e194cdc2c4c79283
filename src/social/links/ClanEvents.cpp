/*
 * Turns the parameter dictionaries of the clan server's messages into typed records and writes the
 * event records out as text. An event is built from the base down: EventBase reads who acted and
 * when, then the derived constructor reads its own keys from the same dictionary. ToText works the
 * other way and asks the derived FieldsText for the middle of the line. The records under
 * Operations hold answers, share no base and have no text form.
 */
#include "social/links/ClanEvents.h"

#include "engine/text/Format.h"
#include "engine/text/Unicode.h"
#include "network/realtime/ClanCodes.h"
#include "network/realtime/battle/RecordReader.h"
#include "social/links/CommunityListener.h"

namespace Vexil::Network::Nexar::Clan {

using Battle::RecordReader;
using engine::Parameters;
using Key = ParameterCode;

// Runs before the body of a derived constructor, so a dictionary that lacks either key yields no
// event at all, whatever else it holds.
EventBase::EventBase(const Parameters& data) {
  const RecordReader read(this, data);
  read.Required(Key::AuthID, UserID);
  read.Required(Key::Time, Time);
}
std::string EventBase::ToText() const {
  // EventBase has virtual functions, so typeid(*this) gives the derived type. A non-empty fields'
  // text has to end in a space, as "base:" follows it directly: a leave by user 7 named Ann at
  // time 100 gives "Name=Ann base:[EventBase: UserID=7 Time=100]" after the event's name.
  return Format("[{0}: {1}base:[EventBase: UserID={2} Time={3}]]", Battle::NameOfRecord(typeid(*this)), FieldsText(),
                UserID, Time);
}

namespace Event {

std::string IClanMemberInfoContainer::FieldsText() const {
  return Format("Name={0} UserLevel={1} MemberID={2} Trophies={3} MemberLevel={4} ", Name, UserLevel, MemberID,
                Trophies, MemberLevel);
}

// These keys are optional here, though EvAcceptInvite requires four of them, so code that uses an
// EvJoin has to cope with fields that were not sent.
EvJoin::EvJoin(const Parameters& data) : IClanMemberInfoContainer(data) {
  const RecordReader read(this, data);
  read.Optional(Key::ClanId, ClanID);
  read.Optional(Key::Name, Name);
  read.Optional(Key::Trophy, Trophies);
  read.Optional(Key::MemberLevel, MemberLevel);
  read.Optional(Key::UserLevel, UserLevel);
  // Who enters is also who acts, so no separate key is read for the member's id.
  MemberID = UserID;
}
std::string EvJoin::FieldsText() const {
  // No space follows {1}, because the base text already ends in one.
  return Format("ClanID={0} {1}", ClanID, IClanMemberInfoContainer::FieldsText());
}

EvAddInvite::EvAddInvite(const Parameters& data) : EventBase(data) {
  const RecordReader read(this, data);
  read.Required(Key::InvitedId, InvitedId);
  read.Required(Key::Trophy, Trophy);
  read.Required(Key::Name, Name);
  read.Required(Key::UserLevel, UserLvl);
}
std::string EvAddInvite::FieldsText() const {
  return Format("InvitedId={0} Trophy={1} Name={2} UserLvl={3} ", InvitedId, Trophy, Name, UserLvl);
}

// The new member's id comes under InvitedId, while UserID keeps the id of whoever acted, so the
// two can differ. The text form is the inherited FieldsText.
EvAcceptInvite::EvAcceptInvite(const Parameters& data) : IClanMemberInfoContainer(data) {
  const RecordReader read(this, data);
  read.Required(Key::InvitedId, MemberID);
  read.Required(Key::Trophy, Trophies);
  read.Required(Key::Name, Name);
  read.Required(Key::MemberLevel, MemberLevel);
  read.Required(Key::UserLevel, UserLevel);
}

EvDeclineInvite::EvDeclineInvite(const Parameters& data) : EventBase(data) {
  const RecordReader read(this, data);
  read.Required(Key::InviterId, InviterId);
  read.Required(Key::InvitedId, InvitedId);
}
std::string EvDeclineInvite::FieldsText() const {
  return Format("InviterId={0} InvitedId={1} ", InviterId, InvitedId);
}

EvRemove::EvRemove(const Parameters& data) : EventBase(data) {
  const RecordReader read(this, data);
  read.Required(Key::MemberId, MemberID);
  read.Required(Key::Name, Name);
}
std::string EvRemove::FieldsText() const {
  return Format("MemberID={0} Name={1} ", MemberID, Name);
}

EvChangeMemberLevel::EvChangeMemberLevel(const Parameters& data) : EventBase(data) {
  const RecordReader read(this, data);
  read.Required(Key::MemberId, MemberId);
  read.Required(Key::MemberLevel, MemberLevel);
}
std::string EvChangeMemberLevel::FieldsText() const {
  return Format("MemberId={0} MemberLevel={1} ", MemberId, MemberLevel);
}

EvLeave::EvLeave(const Parameters& data) : EventBase(data) {
  RecordReader(this, data).Required(Key::Name, Name);
}
std::string EvLeave::FieldsText() const {
  return Format("Name={0} ", Name);
}

EvChangeNameTag::EvChangeNameTag(const Parameters& data) : EventBase(data) {
  const RecordReader read(this, data);
  read.Required(Key::Name, Name);
  read.Required(Key::Tag, Tag);
}
std::string EvChangeNameTag::FieldsText() const {
  return Format("Name={0} Tag={1} ", Name, Tag);
}

EvChangeDescription::EvChangeDescription(const Parameters& data) : EventBase(data) {
  RecordReader(this, data).Required(Key::Description, Description);
}
std::string EvChangeDescription::FieldsText() const {
  return Format("Description={0} ", Description);
}

EvBlueprintRequest::EvBlueprintRequest(const Parameters& data) : EventBase(data) {
  const RecordReader read(this, data);
  read.Required(Key::BPRequestId, RequestId);
  read.Required(Key::BPId, BlueprintId);
  read.Required(Key::BPMaxCount, MaxCount);
}
std::string EvBlueprintRequest::FieldsText() const {
  return Format("RequestId={0} BlueprintId={1} MaxCount={2} ", RequestId, BlueprintId, MaxCount);
}

EvDonateBlueprint::EvDonateBlueprint(const Parameters& data) : EventBase(data) {
  const RecordReader read(this, data);
  read.Required(Key::BPRequestId, RequestId);
  read.Required(Key::BPCount, Count);
}
std::string EvDonateBlueprint::FieldsText() const {
  return Format("RequestId={0} Count={1} ", RequestId, Count);
}

EvChangeAccess::EvChangeAccess(const Parameters& data) : EventBase(data) {
  const RecordReader read(this, data);
  read.Required(Key::AccessType, AccessType);
  read.Required(Key::AccessLevel, AccessLevel);
  read.Required(Key::AccessTrophy, AccessTrophy);
}
std::string EvChangeAccess::FieldsText() const {
  return Format("AccessType={0} AccessLevel={1} AccessTrophy={2} ", AccessType, AccessLevel, AccessTrophy);
}

EvChangeState::EvChangeState(const Parameters& data) : EventBase(data) {
  const RecordReader read(this, data);
  read.Required(Key::RoomId, RoomId);
  read.Required(Key::ServerIpV4, ServerIpV4);
}
std::string EvChangeState::FieldsText() const {
  return Format("RoomId={0} ServerIpV4={1} ", RoomId, ServerIpV4);
}

EvChatMessage::EvChatMessage(const Parameters& data) : EventBase(data) {
  RecordReader(this, data).Required(Key::Message, Message);
}
std::string EvChatMessage::FieldsText() const {
  // Writes the length in place of the message, so what members say to one another stays out of the
  // text form.
  return Format("Message.Length={0} ", engine::Length16(Message));
}

EvSquad::EvSquad(const Parameters& data) : EventBase(data) {
  const RecordReader read(this, data);
  read.Required(Key::Code, SquadCode);
  read.Required(Key::Data, Data);
}
std::string EvSquad::FieldsText() const {
  return Format("SquadCode={0} Data={1} ", SquadCode, Data);
}

}  // namespace Event

namespace Operations {

JoinResponse::JoinResponse(const Parameters& data) {
  RecordReader(this, data).Required(Key::Time, Time);
}

GetStatesItemResponse::GetStatesItemResponse(const Parameters& data) {
  const RecordReader read(this, data);
  read.Optional(Key::RoomId, RoomId);
  read.Optional(Key::ServerIpV4, ServerIpv4);
  read.Optional(Key::MemberId, MemberId);
}

GetStatesResponse::GetStatesResponse(const Parameters& data) {
  // value_or returns the vector by value, and the loop keeps that temporary alive until it ends.
  // When there is no list of players, it runs over an empty vector and States stays empty.
  for (const Parameters& state : DictionariesIn(data, Key::Players).value_or(std::vector<Parameters>())) {
    States.emplace_back(state);
  }
}

LocalUserJoinRequestAcceptedResponse::LocalUserJoinRequestAcceptedResponse(const Parameters& data) {
  // ClanNetworkManager takes an id of 0 as no clan and then does nothing.
  RecordReader(this, data).Optional(Key::ClanId, ClanID);
}

}  // namespace Operations
}  // namespace Vexil::Network::Nexar::Clan

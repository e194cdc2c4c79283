/*
 * Keeps one member's request for blueprints in step with the clan's events and the player's own
 * stock. Both constructors and ReplaceRequest end in FindBlueprint, which ties the object to the
 * catalogue entry whose count changes it passes on. ProcessDonation adds gifts to the totals and
 * moves _countTime along, by which later calls refuse gifts that are out of date.
 */
#include "social/clans/ClanBlueprintRequest.h"

#include "data/catalogue/Blueprint.h"
#include "economy/ShopManager.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "profile/LocalUser.h"

namespace ClansLogic {

bool ClanBlueprintDonation::IsDonatorALocalUser() const {
  return DonatorUserID == LocalUser::UserID();
}

std::string ClanBlueprintDonation::ToText() const {
  return Format(
      "[ClanBlueprintDonation] DonatorUserID={0}, RequestID={1}, DonatedBPCount={2}, IsDonatorALocalUser={3}, "
      "EventData={4}",
      DonatorUserID, RequestID, DonatedBPCount, IsDonatorALocalUser(), EventData);
}

ClanBlueprintRequest::ClanBlueprintRequest(const GameLogic::JSON::JSON_BlueprintRequests& json)
    : _info(json), _requestTime(json.d) {
  FindBlueprint();
}

ClanBlueprintRequest::ClanBlueprintRequest(const ClanEvent::EvBlueprintRequest& data)
    : _info{.i = data.RequestId, .uid = data.UserID, .bid = data.BlueprintId, .mc = data.MaxCount},
      _requestTime(data.Time),
      _countTime(data.Time) {
  FindBlueprint();
}

void ClanBlueprintRequest::FindBlueprint() {
  // The old subscription goes before the lookup, since ReplaceRequest can bring another blueprint
  // id; otherwise the request would go on reporting the stock of the former one.
  if (_blueprint != nullptr) {
    _blueprint->OnCurrentCountUpdatedEvent.Remove(this, &ClanBlueprintRequest::OnStockChanged);
  }
  const auto& catalogue = ShopManager::Instance().Blueprint();
  _blueprint = catalogue.contains(BlueprintID()) ? catalogue.at(BlueprintID()) : nullptr;
  if (_blueprint != nullptr) {
    _blueprint->OnCurrentCountUpdatedEvent.Add(this, &ClanBlueprintRequest::OnStockChanged);
  }
}

bool ClanBlueprintRequest::IsLocalUserRequest() const {
  return UserID() == LocalUser::UserID();
}

std::string ClanBlueprintRequest::ToText() const {
  return Format(
      "[ClanBlueprintRequest] UserID={0}, DonatedByLocalUser={1}, RequestID={2}, CurrentCount={3}, MaxCount={4}, "
      "RequestTime={5}, IsLocalUserRequest={6}, IsRequestDone={7}, BlueprintModel={8}",
      UserID(), DonatedByLocalUser(), RequestID(), CurrentCount(), MaxCount(), _requestTime, IsLocalUserRequest(),
      IsRequestDone(), BlueprintID());
}

void ClanBlueprintRequest::ReplaceRequest(const ClanBlueprintRequest& other) {
  if (other.UserID() == UserID()) {
    // The data is copied into the same object, so whoever holds the pointer sees the new request.
    // FindBlueprint has to come last, as it looks up the id that _info has just received.
    _info = other._info;
    _requestTime = other._requestTime;
    _countTime = other._countTime;
    FindBlueprint();
  }
}

bool ClanBlueprintRequest::ProcessDonation(const ClanBlueprintDonation& donation) {
  if (donation.RequestID != RequestID()) {
    return false;
  }
  // Equal times pass: with _countTime at 100, a gift of 99 is refused and one of 100 still counts.
  // A request built from JSON starts from 0.
  if (donation.EventData.Time < _countTime) {
    engine::Log::Error(
        Format("[ClanBlueprintRequest.ProcessDonation(...)] Donation has been ignored because of its time. "
               "_lastCurrentCountUpdatingTime={0}, donation={1}",
               _countTime, donation));
    return false;
  }
  _info.c += donation.DonatedBPCount;
  _info.uc += donation.IsDonatorALocalUser() ? donation.DonatedBPCount : 0;
  // Not the time of its arrival: the next gift may be on its way already.
  _countTime = donation.EventData.Time;
  return true;
}

}  // namespace ClansLogic

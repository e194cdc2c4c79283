#pragma once

#include <memory>

#include "data/json/Clans.h"
#include "engine/core/Event.h"
#include "social/links/ClanEvents.h"

class Blueprint;

namespace ClansLogic {

struct ClanBlueprintDonation {
  explicit ClanBlueprintDonation(const ClanEvent::EvDonateBlueprint& data)
      : DonatorUserID(data.UserID), RequestID(data.RequestId), DonatedBPCount(data.Count), EventData(data) {}
  bool IsDonatorALocalUser() const;
  std::string ToText() const;

  int DonatorUserID;
  int RequestID;
  int DonatedBPCount;
  ClanEvent::EvDonateBlueprint EventData;
};

// A member asks the others for blueprints of one kind.
class ClanBlueprintRequest : public engine::EventTarget {
 public:
  explicit ClanBlueprintRequest(const GameLogic::JSON::JSON_BlueprintRequests& json);
  explicit ClanBlueprintRequest(const ClanEvent::EvBlueprintRequest& data);

  // The player's own stock of this blueprint has changed.
  engine::Event<> OnBlueprintCountChangedEvent;

  // Who asks.
  int UserID() const { return _info.uid; }
  int RequestID() const { return _info.i; }
  int BlueprintID() const { return _info.bid; }
  // None when the shop doesn't know it.
  const std::shared_ptr<Blueprint>& BlueprintModel() const { return _blueprint; }
  int CurrentCount() const { return _info.c; }
  int MaxCount() const { return _info.mc; }
  int DonatedByLocalUser() const { return _info.uc; }
  // Seconds on the clan server's clock.
  std::int64_t RequestTime() const { return _requestTime; }
  bool IsRequestDone() const { return CurrentCount() == MaxCount(); }
  bool IsLocalUserRequest() const;
  std::string ToText() const;

  // Becomes the other request of the same member.
  void ReplaceRequest(const ClanBlueprintRequest& other);
  // False for a gift that is meant for another request, or that the count already holds.
  bool ProcessDonation(const ClanBlueprintDonation& donation);

 private:
  void FindBlueprint();
  void OnStockChanged() { OnBlueprintCountChangedEvent(); }

  GameLogic::JSON::JSON_BlueprintRequests _info;
  std::int64_t _requestTime;
  std::int64_t _countTime = 0;  // of the last event that told the count
  std::shared_ptr<Blueprint> _blueprint;
};

using BlueprintRequestPtr = std::shared_ptr<ClanBlueprintRequest>;

}  // namespace ClansLogic

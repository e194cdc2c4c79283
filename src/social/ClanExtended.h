#pragma once

#include <map>
#include <memory>
#include <string>

#include "profile/Duration.h"
#include "social/Clan.h"

namespace GameLogic::JSON {
struct JSON_Clan;
}

namespace ClansLogic {

struct ClanMember {
  int UserID = 0;
  std::string Name;
  bool IsOnline = false;  // as the clan server says
};

// The clan of the player. As a timed item it counts down until he may ask for blueprints again.
class ClanExtended : public Clan, public IItemWithDuration {
 public:
  // Without members, until the clan's own answer tells them.
  explicit ClanExtended(const GameLogic::JSON::JSON_Clan& json);

  std::map<int, std::shared_ptr<ClanMember>> Members;  // by user id
  // None when the user isn't in it.
  std::shared_ptr<ClanMember> GetMember(int userID) const;
  int GetOnlineMembersCount() const;
  // Takes over what another answer tells of the same clan.
  void UpdateInfo(const ClanExtended& other);
  int HashForDurationManager() const override { return ClanID; }
};

}  // namespace ClansLogic

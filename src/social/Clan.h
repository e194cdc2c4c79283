#pragma once

#include <map>
#include <memory>
#include <string>

#include "data/json/Clans.h"
#include "engine/reflect/Enum.h"
#include "profile/Duration.h"

namespace ClansLogic {

// Who may enter. Any is the search's filter.
NAMED_ENUM(ClanAccessType, Any = -1, Disable, ByInvite, Open)
NAMED_ENUM(MemberAccessLevel, None, Visitor, User, Moder, Admin, Owner)

// What everybody may know of a clan.
class Clan {
 public:
  explicit Clan(const GameLogic::JSON::JSON_Clan& json) : _info(json) {}
  virtual ~Clan() = default;

  int ClanID() const { return _info.cid; }
  int FounderID() const { return _info.fid; }
  const std::string& Name() const { return _info.n; }
  const std::string& Tag() const { return _info.t; }
  const std::string& TagColor() const { return _info.tc; }
  int ClanTropiesCount() const { return _info.tr; }
  // "[TAG] Name"; the name alone without a tag.
  static std::string FormClanNameWithTag(const std::string& clanTag, const std::string& clanName);

 protected:
  GameLogic::JSON::JSON_Clan _info;
};

class ClanMember {
 public:
  explicit ClanMember(const GameLogic::JSON::JSON_ClanMember& json) : _info(json) {}
  int UserID() const { return _info.uid; }
  const std::string& Name() const { return _info.n; }
  // As the clan server says.
  bool IsOnline() const { return _isOnline; }
  void SetOnline(bool online) { _isOnline = online; }

 private:
  GameLogic::JSON::JSON_ClanMember _info;
  bool _isOnline = false;
};

// The clan of the player.
class ClanExtended : public Clan, public IItemWithDuration {
 public:
  // Until the clan's own answer tells more.
  using Clan::Clan;
  explicit ClanExtended(const GameLogic::JSON::JSON_ClanExtended& json);

  // By user id.
  const std::map<int, std::shared_ptr<ClanMember>>& Members() const { return _members; }
  int GetOnlineMembersCount() const;
  // None when the user isn't in it.
  std::shared_ptr<ClanMember> GetMember(int userID) const;
  // Takes over what another answer tells of the same clan.
  void UpdateInfo(const ClanExtended& other);
  int HashForDurationManager() const override { return ClanID(); }

 private:
  std::map<int, std::shared_ptr<ClanMember>> _members;
};

}  // namespace ClansLogic

#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "data/config/MyRoomSettings.h"

class Card;

// Players who go into a battle together, as the social server told it. Only SquadController changes it.
class Squad {
 public:
  // An open squad joins others in a room; a private one has a room to itself, with two teams.
  NAMED_ENUM_IN_CLASS(LobbyType, NotInited = -1, Open, Private)

  static constexpr GameModeType DEFAULT_MAP_MODE = GameModeType::TEAM_DEATHMATCH;
  static constexpr LobbyType DEFAUL_LOBBY_TYPE = LobbyType::Open;

  class Member {
   public:
    Member(int userID, std::string name, std::string clanTag, int cardID, int logoID, std::int16_t level, int team);

    int UserID() const { return _userID; }
    const std::string& Name() const { return _name; }
    const std::string& ClanTag() const { return _clanTag; }
    // "[TAG] Name"; never empty.
    std::string FullName() const;
    int CardID() const { return _cardID; }
    // None when there is no such card.
    std::shared_ptr<::Card> Card() const;
    int LogoID() const { return _logoID; }
    std::int16_t UserLevel() const { return _level; }
    // 1 or 2; 0 for none yet.
    int Team() const { return _team; }
    void SetTeam(int team);
    // Real seconds: when he came, or last changed his team.
    float LocalTimeOfChanging() const { return _localTimeOfChanging; }
    // Below 0 when he stands before the other: the player first, then who came to his place earlier.
    int CompareTo(const Member& other) const;

   private:
    int _userID;
    std::string _name;
    std::string _clanTag;
    int _cardID;
    int _logoID;
    std::int16_t _level;
    int _team;
    float _localTimeOfChanging;
  };
  using MemberPtr = std::shared_ptr<Member>;

  struct ChatMessage {
    MemberPtr Sender;  // none when he wasn't in the squad
    std::string Text;
    std::int64_t MessageTime = 0;
    // True for the same message.
    bool CompareTo(const ChatMessage& other) const;
  };
  using ChatMessagePtr = std::shared_ptr<ChatMessage>;

  struct ReceivedInvitation {
    int SquadID = 0;
    int InviterID = 0;
    std::string InviterName;
    std::string InviterClanTag;
    std::string ToText() const;
  };

  struct SentInvitation {
    int SquadID = 0;
    int InvitedUserID = 0;
    std::string ToText() const;
  };

  // No map is any map.
  Squad(int squadID, int ownerID, LobbyType squadType = DEFAUL_LOBBY_TYPE, GameModeType gameMode = DEFAULT_MAP_MODE,
        std::shared_ptr<Map> map = nullptr);

  int ID() const { return _id; }
  int OwnerID() const { return _ownerID; }
  // One that only newer clients know counts as private: that has room for most.
  LobbyType Type() const { return _type == LobbyType::Open ? LobbyType::Open : LobbyType::Private; }
  // Only their mode and map are the squad's.
  const ::MyRoomSettings& MyRoomSettings() const { return _roomSettings; }
  // The player himself is among the members. It can't be used before.
  bool IsInited() const;
  bool IsLocalUserSquadOwner() const;
  bool CanUseOpenLobbyType() const { return true; }
  std::string ToText() const;

  // ---- members
  // In the order of coming.
  const std::vector<MemberPtr>& Members() const { return _members; }
  // In the order for showing.
  std::vector<MemberPtr> SortedMembers() const;
  // None when he isn't in it.
  MemberPtr GetMember(int userID) const;
  int CountInTeam(int team) const;
  static int GetMaxSquadCapacity(LobbyType type, GameModeType mode);
  int MaxCapacty() const { return GetMaxSquadCapacity(Type(), _roomSettings.GameMode()); }
  int MaxSquadTeamCapacity() const { return (MaxCapacty() + 1) / 2; }
  bool IsFull() const { return std::ssize(_members) >= MaxCapacty(); }
  // False when it is full, or he is in it. The player himself always finds his place: the server has let him in.
  bool AddMember(const MemberPtr& member);
  bool RemoveMember(int userID);
  bool ChangeMemberTeam(int userID, int team);

  // ---- chat, oldest first
  const std::vector<ChatMessagePtr>& ChatMessages() const { return _chatMessages; }
  // False when it is there already.
  bool AddChatMessage(const ChatMessagePtr& message);

  // ---- settings
  // The player owns the squad, may use this, and it would be a change.
  bool CanSetLobbyType(LobbyType type) const { return IsLocalUserSquadOwner() && type != _type; }
  bool CanSetGameMode(GameModeType mode) const;
  bool CanSetMap(const std::shared_ptr<Map>& map) const;
  // By the player's level. The error line for what he may not use begins with the caller's name.
  static bool IsOpenToLocalUser(GameModeType mode, const char* caller);
  static bool IsOpenToLocalUser(const Map& map, const char* caller);
  void UpdateLobbyType(LobbyType type) { _type = type; }
  void UpdateGameMode(GameModeType mode) { _roomSettings.SetGameMode(mode); }
  void UpdateMap(std::shared_ptr<Map> map) { _roomSettings.SetMap(std::move(map)); }

 private:
  int _id;
  int _ownerID;
  LobbyType _type;
  ::MyRoomSettings _roomSettings;
  std::vector<MemberPtr> _members;
  std::vector<ChatMessagePtr> _chatMessages;
};

#pragma once

#include <cstdint>
#include <memory>
#include <string>

// The small things that a clan keeps. Times are seconds on the clan server's clock. CompareTo is true for the same
// happening, which the server may tell twice.
namespace ClansLogic {

// Somebody wants to enter.
struct ClanRequest {
  int InvitedUserID = 0;
  int InviterID = 0;
  std::int64_t RequestTime = 0;
  std::string UserName;
  int UserTropies = 0;
  int UserLevel = 0;
};
using RequestPtr = std::shared_ptr<ClanRequest>;

struct ClanChatMessage {
  int SenderID = 0;
  std::string SenderName;
  std::string MessageText;
  std::int64_t MessageTime = 0;

  bool CompareTo(const ClanChatMessage& other) const {
    return SenderID == other.SenderID && MessageTime == other.MessageTime && MessageText == other.MessageText;
  }
  // With only the beginning of the text.
  std::string ToText() const;
};

// Somebody has come in, by a request or into an open clan.
struct ClanInvitationAcceptedEvent {
  int InvitedUserID = 0;
  std::string InvitedUserName;
  int InvitedUserTropies = 0;
  std::int64_t Time = 0;

  bool CompareTo(const ClanInvitationAcceptedEvent& other) const {
    return InvitedUserID == other.InvitedUserID && InvitedUserTropies == other.InvitedUserTropies && Time == other.Time;
  }
};

struct ClanMemberLeftEvent {
  int LeftUserID = 0;
  std::string LeftMemberName;
  std::int64_t Time = 0;

  bool CompareTo(const ClanMemberLeftEvent& other) const {
    return LeftUserID == other.LeftUserID && Time == other.Time;
  }
};

struct ClanMemberRemovedEvent {
  int RemovedMemberID = 0;
  std::string RemovedMemberName;
  int RemoverID = 0;
  std::string RemoverName;
  std::int64_t Time = 0;

  bool CompareTo(const ClanMemberRemovedEvent& other) const {
    return RemovedMemberID == other.RemovedMemberID && RemoverID == other.RemoverID && Time == other.Time;
  }
};

}  // namespace ClansLogic

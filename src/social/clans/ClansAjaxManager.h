#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "foundation/ComponentSingleton.h"
#include "social/clans/ClanUtils.h"

class Blueprint;
namespace GameLogic::JSON {
struct JSON_LocalUserTotalInfo;
}

// What the web server is asked about clans. It signs each change; the signature goes on to the clan server, and only
// that server's event changes LocalUser::Clan.
//
// A request that the rules refuse says so by its result, and its handler hears nothing. Of every other one the handler
// hears once, also when no answer comes. Handlers may be empty. Those that hear only a bool, a number, a clan or a list
// needn't tell the player of the server's refusal: a popup has done so.
class ClansAjaxManager : public ComponentSingleton<ClansAjaxManager> {
 public:
  using State = ClansLogic::ClanRequestState;
  using AnyClan = std::shared_ptr<ClansLogic::Clan>;
  using ClanPtr = ClansLogic::ClanPtr;
  using DoneHandler = std::function<void(bool)>;
  using StateHandler = std::function<void(State)>;
  using ClanHandler = std::function<void(const ClanPtr&)>;
  using CreationHandler = std::function<void(const ClanPtr&, State)>;
  // None after a failure.
  template <class Pointer>
  using ListHandler = std::function<void(const std::optional<std::vector<Pointer>>&)>;

  static constexpr int MIN_CLAN_NAME_LENGTH = 3;
  static constexpr int MAX_CLAN_NAME_LENGTH = 16;
  static constexpr int MIN_CLAN_TAG_LENGTH = 3;
  static constexpr int MAX_CLAN_TAG_LENGTH = 4;
  static constexpr int MIN_CLAN_DESC_LENGTH = 10;
  static constexpr int MAX_CLAN_DESC_LENGTH = 260;

  // ---- reading
  // The handler gets none when the server doesn't tell.
  void GetClanInfo(int clanID, ClanHandler handler);
  // The clan that the player's record names is read anew. Without a record it stays what it is. After an outage he may
  // know his clan and yet be outside of its room, so he also enters that.
  static void Follow(const GameLogic::JSON::JSON_LocalUserTotalInfo* record, const std::function<void()>& onEnd,
                     bool entersKnownRoom = true);
  // The player is in this clan, but the answer that tells of it got lost. It is asked for until it comes, less and less
  // often. The clan is his then, if he is still a member.
  static void EnterLater(int clanID);
  void GetClansList(ListHandler<AnyClan> handler);
  // The clans have no members in them.
  bool SearchClan(const std::string& query, int minTrophies, ClansLogic::ClanAccessType type,
                  ListHandler<ClanPtr> handler);

  // ---- coming and going
  // The room on the clan server, in which members hear of changes.
  State JoinRoom(const AnyClan& clan, DoneHandler handler);
  // In the way that the clan allows. After a join the handler hears OK before the clan is the player's.
  State TryEnterClan(const AnyClan& clan, StateHandler handler);
  State JoinClanAsFounder(const AnyClan& clan, StateHandler handler);
  State JoinClan(const AnyClan& clan, StateHandler handler);
  State SendEnterRequest(const AnyClan& clan, StateHandler handler);
  // The handler hears when the player is in its room. No clan with OK: it was founded, but couldn't be read or entered.
  State CreateClan(const std::string& name, const std::string& tag, const std::string& desc, CreationHandler handler);
  void LeaveClan(const AnyClan& clan, DoneHandler handler);
  // Tells the game-logic server which clan the player is in; none for no clan.
  void SendSetClanToGM(const AnyClan& clan, DoneHandler handler);

  // ---- leading
  // For a full clan the handler hears so at once.
  void ApproveRequest(const AnyClan& clan, const ClansLogic::ClanRequest& request, StateHandler handler);
  void RejectRequest(const AnyClan& clan, const ClansLogic::ClanRequest& request, DoneHandler handler);
  bool RemoveMember(const ClansLogic::MemberPtr& member, const AnyClan& clan, DoneHandler handler);
  bool ChangeMemberAccessLevel(const ClansLogic::MemberPtr& member, const AnyClan& clan,
                               ClansLogic::MemberAccessLevel rank, DoneHandler handler);
  State ChangeNameAndTag(const AnyClan& clan, const std::string& name, const std::string& tag, StateHandler handler);
  State ChangeDescription(const AnyClan& clan, const std::string& desc, StateHandler handler);
  // False also when nothing would change.
  bool ChangeClanAccessLevel(const AnyClan& clan, ClansLogic::ClanAccessType type, int minLevel, int minTrophies,
                             DoneHandler handler);

  // ---- blueprints; for both the player must own one of the kind
  // The handler hears the request's id, or -1.
  bool AskBlueprints(const AnyClan& clan, const Blueprint& blueprint, std::function<void(int)> handler);
  bool DonateBlueprints(const AnyClan& clan, const ClansLogic::ClanBlueprintRequest& request, int count,
                        DoneHandler handler);

 private:
  void Join(const std::string& endpoint, int clanID, bool isOpenClan, StateHandler handler);
  engine::Routine EnterCreatedClan(int clanID, CreationHandler handler);

  COMPONENT(ClansAjaxManager, engine::Component)
  FIELDS()
};

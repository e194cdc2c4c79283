#pragma once

#include <set>

#include "network/realtime/ClanCodes.h"
#include "server/Link.h"

namespace server {

using ClanChange = Vexil::Network::Nexar::Clan::OperationCode;
using ClanKey = Vexil::Network::Nexar::Clan::ParameterCode;
// Numbers and texts.
using ClanNews = std::map<ClanKey, Json>;

// A client of the clan server. The clans themselves are the web server's: here their members hear what has changed
// there, talk, and see each other.
class ClanLink : public Link {
 public:
  ClanLink(World& world, const engine::LogIn& logIn) : Link(world, "clan", logIn) {}

  // A part of a player's account: the badge of the clan that he was removed from. Until his client confirms that it
  // knows, it still finds him there, since it can hear it only in the clan's room.
  static constexpr const char* LOST = "lostClan";
  static bool HasLost(Player& player, int clan);

  // What the player's client hands over to have a change told. When it doesn't come within three seconds, the change is
  // told all the same.
  static std::string Sign(World& world, Player& player, int clan, ClanChange change, const ClanNews& news);
  // At once, to the members who are there.
  static void Announce(World& world, int player, int clan, ClanChange change, const ClanNews& news);
  // The date of what happens in a clan now. It is never before the one that a client has given its reading of the clan.
  static std::int64_t EventTime(const World& world);

 private:
  using Members = std::vector<std::shared_ptr<ClanLink>>;

  std::shared_ptr<ClanLink> Self() { return std::static_pointer_cast<ClanLink>(shared_from_this()); }
  static Members Room(World& world, int clan);
  // The members who are there; and who leaves, though he may not have entered the room yet.
  static Members Hearers(World& world, int player, int clan, ClanChange change);
  static void Announce(World& world, int player, int clan, ClanChange change, const ClanNews& news,
                       const Members& hearers, std::int64_t time);
  // All that was changed before the change with this signature, or all.
  static void TellWhatCameBefore(World& world, int clan, const std::string& signature = {});
  static void TellAll(const Members& hearers, int player, ClanChange event, engine::Parameters parameters,
                      std::int64_t time);

  void OnConnected() override;
  void OnDisconnected(engine::StatusCode reason) override;
  void Serve(std::uint8_t operation, const engine::Parameters& parameters) override;
  void Refuse(const engine::OperationRequest& request, const std::string& reason) override;
  void TakeSigned(ClanChange change, const engine::Parameters& parameters);
  void Say(const std::string& text);
  void TellWhatWasSaid();
  void TellState(ClanChange event);
  engine::Parameters DescribeStates();

  // The clan whose room he has entered, and the battle that he is in.
  int _clan = 0;
  int _battle = 0;
  int _battleServer = 0;
  bool _knowsWhatWasSaid = false;
  // Signatures of changes that were told without them; a slow client still hands them over.
  std::set<std::string> _told;
};

}  // namespace server

#pragma once

#include <set>

#include "server/community/SocialLink.h"

namespace server {

// The squads that wait in the menu. They last as long as their members are connected, also through battles. Each deed
// tells the members, and gives the answer to its operation.
class Squads {
 public:
  explicit Squads(World& world) : _world(world) {}

  // Hears of each member who has left, or whose client has gone.
  std::function<void(int player)> OnGone;
  // Hears whom an owner calls to his squad on the battle server. False when nobody waits there.
  std::function<bool(int battleSquad, int owner, const std::map<int, int>& teams)> OnCalled;

  engine::Parameters Create(Player& owner, const engine::Parameters& options);
  engine::Parameters Join(Player& player, int id);
  // To all members, himself among them: his client must have had its answer.
  void Introduce(Player& newcomer);
  engine::Parameters Leave(int player);
  // He leaves if he is in one, and his invitations lapse.
  void Forget(int player);
  engine::Parameters Invite(Player& member, int guest);
  engine::Parameters Say(int member, const std::string& text);

  // ---- only for the owner
  engine::Parameters Kick(int owner, int member);
  engine::Parameters ChangeTeam(int owner, int member, int team);
  engine::Parameters ChangeOptions(int owner, const engine::Parameters& options);
  engine::Parameters CallToBattle(int owner, const engine::Parameters& place);

 private:
  struct Member {
    int Player = 0;
    int Team = 0;
  };
  struct Squad {
    int Id = 0;
    int Owner = 0;
    engine::Parameters Options;
    std::vector<Member> Members;
    std::set<int> Invited;
    engine::Parameters Call;  // to the latest battle

    Member* Find(int player);
  };

  Squad* Find(int player);
  // Both throw when there is none.
  Squad& Of(int player);
  Squad& OwnedBy(int player);
  std::size_t CapacityWith(const engine::Parameters& options) const;
  bool IsFull(const Squad& squad) const { return squad.Members.size() >= CapacityWith(squad.Options); }
  engine::Parameters Describe(const Member& member);
  void TellAll(const Squad& squad, social::Event event, int subject, engine::Parameters parameters = {});
  // All its members to where its owner has called them. False when nobody waits there.
  bool Bring(const Squad& squad) const;
  void Remove(Squad& squad, int player);
  // Takes its invitations off the guests' screens.
  void Withdraw(const Squad& squad);

  World& _world;
  std::map<int, Squad> _squads;
  int _nextId = 1;
};

}  // namespace server

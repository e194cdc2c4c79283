#pragma once

#include <deque>

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/avatar/players/ThirdLookBattlePlayer.h"
#include "battle/core/BattleManager.h"
#include "battle/core/bomb/BombCodes.h"
#include "network/realtime/battle/BattleListener.h"
#include "tests/support/GameTest.h"
#include "tests/support/Snapshot.h"

namespace test {

// Another player who is only a link to the battle server: he does what the test says, and sees nothing.
class Puppet : public engine::EventTarget {
 public:
  // Logged in, and connecting to this address.
  Puppet(server::LocalServer& server, const std::string& name, const std::string& address);
  ~Puppet() override;

  // These only send.
  void CreateRoom(GameModeType mode);
  void Join(int roomId);
  void Spawn();
  // He tells it ten times a second from now on.
  void StandAt(const engine::Vec3& place, float yaw = 0);
  void Shoot(int victimActor, WeaponType weapon = WeaponType::MACHINE_GUN, PlayerHitZone zone = PlayerHitZone::BASE);
  void Ask(BombEventType wish);

  BattleListener Link{engine::ConnectionProtocol::Udp};
  int UserID = 0;
  int Actor = 0;
  bool KnowsBattle = false;
  bool IsAlive = false;
  // Metres a second.
  engine::Vec3 Velocity;
  // From straight up, 0, to straight down, 0.96.
  float Pitch = 0.5f;

 private:
  engine::Routine Live();

  std::optional<engine::Vec3> _place;
  float _yaw = 0;
  engine::Ref<engine::Component> _host;
};

// Battles of the whole game in Port, against puppets. Each step runs the frames that it takes.
class BattleGameTest : public GameTest {
 protected:
  // Two places on open ground, six metres apart.
  static constexpr engine::Vec3 HERE{-3, 0.05f, -25};
  static constexpr engine::Vec3 THERE{3, 0.05f, -25};

  // Without the shield after a spawn, without luck, and without firing by itself.
  explicit BattleGameTest(server::Options options = {});

  // ---- from the menu into a battle that has begun. Who made the room is Swat, the second player Terror.
  // The limit counts a fighter's kills, or a team's points.
  Puppet& CreateBattle(GameModeType mode, std::int16_t limit = 1000);
  // Both may take another way to the battle server. The second joins the newest room.
  Puppet& AddPuppet(const std::string& address = {});
  Puppet& JoinPuppet(const std::string& address = {});
  // Until he waits in it for others.
  void CreateRoom(GameModeType mode, std::int16_t limit = 1000);
  // The newest one, from the list of rooms.
  void JoinRoom();
  void WaitForBattle();
  // Until an enemy has planted the bomb. The player stands so many metres beside it; gives its place.
  engine::Vec3 BeginBesidePlantedBomb(float metres);

  // ---- in it
  static BattleManager& Battle();
  static FirstLookBattlePlayer& Me() { return *Battle().LocalPlayer(); }
  static ThirdLookBattlePlayer& Body(const Puppet& puppet) { return *Battle().FindThirdLookPlayer(puppet.Actor); }
  static BattleWeapon& InHand(const Battle::IBattlePlayer& player = Me());
  // Until he could fire.
  void WaitForFreeHands();
  // With the popup's button, if there is one.
  void Spawn(const engine::Vec3& place = HERE);
  void Spawn(Puppet& puppet, const engine::Vec3& place = THERE);
  void GoTo(const engine::Vec3& place);
  void LookAt(const engine::Vec3& point);
  // With the fire button and what he has in hand.
  void Kill(ThirdLookBattlePlayer& victim);
  void Kill(const Puppet& victim) { Kill(Body(victim)); }
  void DieBy(Puppet& killer, WeaponType weapon = WeaponType::MACHINE_GUN);
  // The HUD, his own body and that of the other, whom he faces, a second from now.
  Snapshot TakeSnapshot(const Puppet& other);
  // A line for each thing that is otherwise, but for what moves by itself.
  static std::string Differences(const Snapshot& one, const Snapshot& other);

  // ---- and back
  void WaitForEnd(float seconds = 10);
  // Through the results.
  void WaitForMenu();
  void LeaveByMenu();

  // They last as long as the test, unless it takes them out.
  std::deque<Puppet> Puppets;
};

}  // namespace test

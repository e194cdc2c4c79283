/*
 * Plays battles of the whole game against puppets, which are bare links to the battle server. A
 * puppet's handlers keep Actor, KnowsBattle and IsAlive up to date, while its routine Live serves
 * the link and sends its position as frames pass. The fixture's steps therefore mostly send or tap
 * something and then wait until the game shows the result. They build on each other: a room, a
 * puppet in it, the battle's start, then a spawn for either side.
 */
#include "tests/support/BattleGameTest.h"

#include "battle/avatar/control/LookController.h"
#include "battle/avatar/control/SoldierController.h"
#include "battle/core/GameGlobalRoutineHost.h"
#include "battle/core/bomb/BombGameMode.h"
#include "battle/hud/BattleUIManager.h"
#include "battle/hud/panels/HUDLeftTopPanel.h"
#include "battle/weapons/BattleWeapon.h"
#include "battle/weapons/ShotController.h"
#include "battle/weapons/controllers/BaseWeaponController.h"
#include "data/OptionsManager.h"
#include "data/catalogue/Map.h"
#include "engine/math/Scalars.h"
#include "engine/render/Camera.h"
#include "engine/scenes/Scenes.h"
#include "foundation/Utils.h"
#include "matchmaking/BattleServerConnectionController.h"
#include "matchmaking/RoomConnectorsFactory.h"
#include "matchmaking/rooms/RoomListManager.h"
#include "matchmaking/servers/BattleServersManager.h"
#include "network/realtime/ConnectionManager.h"
#include "network/realtime/battle/Keys.h"
#include "network/realtime/battle/Responses.h"

namespace test {

using engine::Vec3;
using namespace Vexil::Network::Nexar::Battle;

namespace {

constexpr int FRAMES_BETWEEN_MOVES = 5;
constexpr float CHEST_HEIGHT = 1.2f;

std::uint8_t Byte(auto value) {
  return static_cast<std::uint8_t>(value);
}

RoomSettingsRequest RoomInPort(GameModeType mode, std::int16_t limit) {
  RoomSettingsRequest room(RoomConnectorsFactory::CreateDefaultMyRoomSettings(RoomConnectionMode::Create, mode));
  room.Map = MapList::GetMap("Port");
  room.FragLimit = limit;
  return room;
}

server::Options Fair(server::Options options) {
  options.Changes.insert(options.Changes.begin(), {"battle rules/spawn shield=0", "battle rules/critical hit=1"});
  return options;
}

}  // namespace

// ---- puppets

Puppet::Puppet(server::LocalServer& server, const std::string& name, const std::string& address) {
  engine::Parameters logIn;
  {
    // The world is held just while the player is registered and his session opened; the hold ends
    // before the link connects, and only plain values leave the block.
    const auto held = server.Hold();
    server::Player& player = *server.TheWorld().Register(name).Player;
    UserID = player.Id;
    logIn = {{TarskParameterKeys::AuthID, UserID},
             {TarskParameterKeys::AuthKey, server.TheWorld().OpenSession(player)},
             {TarskParameterKeys::ApplicationVersion, Configuration::ApplicationIntVersion()}};
  }
  // The room's state can change before the join is answered. With Actor still 0 nothing is sent
  // then, and the join handler sets Actor first and calls this again with the state it got.
  const auto load = [this](RoomState state) {
    if (state == RoomState::Play && Actor != 0) {
      Link.SendGameState();
    }
  };
  Link.OnJoinRoomEvent.Add(this, "", [this, load](const Operations::JoinRoomResponse& room) {
    Actor = room.ActorNr;
    load(room.RoomState);
  });
  Link.OnChangedRoomStateEvent.Add(this, "", load);
  Link.OnGameStateRequestEvent.Add(this, "", [this](const auto&) { KnowsBattle = true; });
  // Spawns and deaths of others pass here too: |= lets only his own spawn without an error set the
  // flag, and the &= below lets only his own death clear it.
  Link.OnSpawnEvent.Add(this, "",
                        [this](const auto& spawn) { IsAlive |= spawn.ActorNr == Actor && !spawn.Data->ErrorData; });
  Link.OnKillPlayerEvent.Add(this, "", [this](const auto& kill) { IsAlive &= kill.TargetID != Actor; });
  Link.Connect(address, "BATTTLE", logIn);

  _host = engine::Object::Create("Puppet")->Add<GameGlobalRoutineHost>();
  // The battle's scene loads while he is already connected; his routine must go on through that.
  _host->Owner().KeepAcrossScenes();
  _host->StartRoutine(Live());
}

Puppet::~Puppet() {
  // Service is called by hand after Disconnect, since Live will not run again. The host is then
  // destroyed at once, because its routine uses this object; the reference is tested first, as the
  // host may already be gone.
  Link.Disconnect();
  Link.Service();
  if (_host) {
    engine::DestroyNow(_host->Owner());
  }
}

// Never ends by itself; destroying the host stops it. The link is updated even while he is dead or
// has no place, or he would never hear of his spawn.
engine::Routine Puppet::Live() {
  for (int frame = 0;; ++frame) {
    if (_place && IsAlive) {
      *_place += Velocity * engine::Time::Frame();
      if (frame % FRAMES_BETWEEN_MOVES == 0) {
        const Vec3 look(static_cast<float>(Configuration::MoveRotationDataSendKoef()) * Pitch, _yaw, 0);
        Link.SendMove({{TarskTransformKeys::Position, *_place},
                       {TarskTransformKeys::Rotation, Vexil::Utils::PackRotation(look)},
                       {TarskTransformKeys::TimestampInt, Link.GetServerTimestamp()}},
                      false);
      }
    }
    Link.Update();
    co_await engine::NextFrame();
  }
}

void Puppet::CreateRoom(GameModeType mode) {
  Link.SendCreateRoom("", "", RoomInPort(mode, 1000).Serialize());
}

void Puppet::Join(int roomId) {
  Link.SendJoinRoom("", 1, "", roomId);
}

void Puppet::Spawn() {
  Link.OperationRequest(OperationCode::Spawn, {{ParameterKey::Team, Byte(1)}, {ParameterKey::KitId, Byte(1)}});
}

void Puppet::StandAt(const Vec3& place, float yaw) {
  // Nothing is sent here: Live does so once he is alive. The place outlasts his death and is used
  // again after the next spawn, until another call.
  _place = place;
  _yaw = yaw;
}

void Puppet::Shoot(int victimActor, WeaponType weapon, PlayerHitZone zone) {
  // The victim is named by his actor number and not found by aim; the rotation is the same
  // wherever he stands. Without a StandAt before, the shot comes from the origin.
  Link.SendShot(
      {{TarskTransformKeys::Position, _place.value_or(Vec3())},
       {TarskTransformKeys::TimestampInt, Link.GetServerTimestamp()},
       {TarskTransformKeys::Rotation, 0x7F7FFE},
       {TarskParameterKeys::WeaponType, Byte(weapon)},
       {TarskParameterKeys::Targets, std::vector{ShotTarget(victimActor, ShotTargetType::PLAYER, Byte(zone))}}});
}

void Puppet::Ask(BombEventType wish) {
  Link.SendRequest(EventCode::PlayerUpdateGameMode,
                   {{TarskParameterKeys::GameModeData, engine::Table{{TarskBombKeys::BombEventType, Byte(wish)}}}});
}

// ---- into a battle

BattleGameTest::BattleGameTest(server::Options options) : GameTest(Fair(std::move(options))) {
  OptionsManager::SetEnableAutoshot(false);
}

void BattleGameTest::CreateRoom(GameModeType mode, std::int16_t limit) {
  EXPECT_TRUE(RoomConnectorsFactory::CreateRoom(RoomInPort(mode, limit)));
  Player.WaitUntil([] { return BattleServerConnectionController::Instance()->IsUserNowInBattle(); },
                   "the room is made");
}

void BattleGameTest::JoinRoom() {
  const RoomListManager::RoomTable& servers = RoomListManager::Instance().Rooms();
  // Emptied first, or a list from before could end the wait at once. The reference goes on showing
  // the table as it is filled.
  RoomListManager::Instance().Clear();
  ConnectionManager::BattleServersManager().UpdateServerRooms(false, nullptr);
  Player.WaitUntil([&servers] { return !servers.empty() && !servers[0].Rooms.empty(); }, "a room is listed");
  EXPECT_TRUE(RoomConnectorsFactory::JoinRoom(servers[0].Rooms.back()));
  WaitForBattle();
}

Puppet& BattleGameTest::CreateBattle(GameModeType mode, std::int16_t limit) {
  CreateRoom(mode, limit);
  Puppet& opponent = JoinPuppet();
  WaitForBattle();
  return opponent;
}

Puppet& BattleGameTest::AddPuppet(const std::string& address) {
  // References to elements of a deque outlive emplace_back, so puppets given out earlier stay
  // valid. The frame number tells their names apart.
  Puppet& puppet = Puppets.emplace_back(Server, "Puppet" + std::to_string(engine::Time::FrameCount()),
                                        address.empty() ? Server.Address("battle") : address);
  Player.WaitUntil([&puppet] { return puppet.Link.IsPeerConnected(); }, "the puppet is connected");
  return puppet;
}

Puppet& BattleGameTest::JoinPuppet(const std::string& address) {
  Puppet& puppet = AddPuppet(address);
  {
    const auto held = Server.Hold();
    // The last key of the ordered rooms is the highest id: with rooms 3 and 4 he joins 4.
    puppet.Join(Server.TheRooms().All().rbegin()->first);
  }
  Player.WaitUntil([&puppet] { return puppet.KnowsBattle; }, "the puppet has joined");
  return puppet;
}

void BattleGameTest::WaitForBattle() {
  const auto hasBegun = [] {
    const auto& battle = BattleServerConnectionController::Instance()->Battle();
    // The battle is null until it is made, hence the order of these tests.
    return battle != nullptr && battle->IsInit() && battle->GameState() == GameStateType::Play;
  };
  Player.WaitUntil(hasBegun, "the battle has begun", 40);
}

// ---- in it

BattleManager& BattleGameTest::Battle() {
  const auto& battle = BattleServerConnectionController::Instance()->Battle();
  return battle != nullptr ? *battle : throw client::StepFailed("There is no battle");
}

Vec3 BattleGameTest::BeginBesidePlantedBomb(float metres) {
  Puppet& enemy = CreateBattle(GameModeType::BOMB);
  const auto& mode = dynamic_cast<GameLogic::GameMods::Bomb::BombGameMode&>(*Battle().GameMode());
  const Vec3 site = mode.GetPoint(1)->Owner().Position() + Vec3(0, 0.05f, 0);
  Player.WaitUntil([&] { return mode.CurrentBombModeState() == BombModeState::BombPlacement; }, "a round begins", 40);
  Spawn(enemy, site);
  Spawn(site + Vec3(metres, 0, 0));
  Player.WaitUntil([&] { return mode.Bomb().Captured(); }, "the enemy has the bomb");
  // By now he stands on the site and the bomb is captured; he is moved off only once it is
  // planted.
  enemy.Ask(BombEventType::DeploymentStart);
  Player.WaitUntil([&] { return mode.Bomb().State() == BombState::Activated; }, "it is planted");
  enemy.StandAt(THERE);
  return site;
}

void BattleGameTest::Spawn(const Vec3& place) {
  const auto mayFight = [] { return client::Sight::Locate("Fight").has_value() && Me().CanSpawn(); };
  Player.WaitUntil([&] { return !Me().IsDead() || mayFight(); }, "he may fight", 30);
  // He may have come alive without the button during the wait, so this is asked again before the
  // tap.
  if (Me().IsDead()) {
    Player.Tap("Fight");
  }
  Player.WaitUntil([] { return !Me().IsDead(); }, "he is alive", 30);
  GoTo(place);
}

void BattleGameTest::Spawn(Puppet& puppet, const Vec3& place) {
  puppet.Spawn();
  // His link and the player's game hear of the spawn separately, so both are asked. The place is
  // then checked on the body that the game shows.
  Player.WaitUntil([&puppet] { return puppet.IsAlive && !Body(puppet).IsDead(); }, "the puppet is alive");
  puppet.StandAt(place, 270);
  Player.WaitUntil([&] { return engine::Distance(Body(puppet).Owner().Position(), place) < 0.1f; }, "he is there");
}

BattleWeapon& BattleGameTest::InHand(const Battle::IBattlePlayer& player) {
  return *player.WeaponController()->CurrentWeapon();
}

void BattleGameTest::WaitForFreeHands() {
  Player.WaitUntil(
      [] { return InHand().CurrentState() == WeaponState::ReadyToShooting && !Me().ShotController()->IsBusy(); },
      "his hands are free");
}

void BattleGameTest::GoTo(const Vec3& place) {
  Me().SoldierController()->Spawn(place, Me().Owner().Angles());
  RunSeconds(0.6f);
}

void BattleGameTest::LookAt(const Vec3& point) {
  const Vec3 angles = engine::Quat::LookAlong(point - Me().Camera()->Owner().Position()).Angles();
  // AngleDifference gives the signed pitch: 350 degrees becomes 10 the other way.
  Me().GetInDescendants<LookController>()->ResetRotation(angles.y, engine::AngleDifference(0, angles.x));
  Run();
}

void BattleGameTest::Kill(ThirdLookBattlePlayer& victim) {
  constexpr int MOST_PULLS = 60;
  // Each pull aims anew and holds the button for 12 frames at most, fewer if he dies. The button
  // is lifted either way, so it is not still down when the next round finds him dead and returns.
  for (int pulls = 0; pulls < MOST_PULLS; ++pulls) {
    LookAt(victim.Owner().Position() + Vec3::Up() * CHEST_HEIGHT);
    if (victim.IsDead()) {
      return Run(3);
    }
    Player.Press("Fire/HudButton");
    for (int frame = 0; frame < 12 && !victim.IsDead(); ++frame) {
      Run();
    }
    Player.Lift("Fire/HudButton");
  }
  throw client::StepFailed("The victim doesn't die");
}

void BattleGameTest::DieBy(Puppet& killer, WeaponType weapon) {
  for (int shots = 0; shots < 30 && !Me().IsDead(); ++shots) {
    killer.Shoot(Me().ActorID(), weapon);
    Run(5);
  }
  // The news of the last hit may still be on its way after the loop.
  Player.WaitUntil([] { return Me().IsDead(); }, "he is dead", 1);
}

Snapshot BattleGameTest::TakeSnapshot(const Puppet& other) {
  for (const float seconds : {0.7f, 0.2f}) {  // the other may still have been on his way
    LookAt(Body(other).Owner().Position() + Vec3::Up() * CHEST_HEIGHT);
    RunSeconds(seconds);
  }
  Snapshot snapshot;
  const auto hud = GameUI::Battle::BattleUIManager::Instance()->HUD();
  snapshot.Add(*hud->HudGO());
  snapshot.Add(hud->LeftTopPanel()->Owner());
  snapshot.Add(Me().Owner());
  snapshot.Add(Body(other).Owner());
  return snapshot;
}

std::string BattleGameTest::Differences(const Snapshot& one, const Snapshot& other) {
  // A difference under these names goes unreported, so score and points must be checked apart from
  // the snapshots.
  return one.DifferencesTo(other, {"Clock", "Points", "Score/Label", "Crosshairs", "AudioSource.Pitch", "ShakeCurve",
                                   "WeaponHolder Place", "Hold Place", "Ribcage Place", "Neck Place", "Shell"});
}

// ---- and back

void BattleGameTest::WaitForEnd(float seconds) {
  // Battle() throws if the battle is gone, so this has to come before WaitForMenu or LeaveByMenu.
  Player.WaitUntil([] { return Battle().GameState() == GameStateType::Pause; }, "the battle is over", seconds);
}

void BattleGameTest::WaitForMenu() {
  Player.GoToLobby();
}

void BattleGameTest::LeaveByMenu() {
  Player.Tap("Menu");
  Player.Tap("Battlescreens/btnLeave");
  Player.Tap("Popups/btnLeaveBattle");
  WaitForMenu();
}

}  // namespace test

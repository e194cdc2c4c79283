/*
 * Plays real battles in a launched game and checks what reaches the player's eyes and ears. The
 * shared fixture launches the game, then listens to the audio engine and keeps the path and place
 * of the clips that are played. A test opens a battle with puppets as the other players, works the
 * buttons and keys through Player, lets frames or seconds pass, and then looks at scene objects,
 * cameras, animations and the recorded sounds. That record only grows until a test clears it, so a
 * count means something only from a known starting point. Derived fixtures change nothing but the
 * newcomer's outfit.
 */
#include "battle/avatar/control/LookController.h"
#include "battle/presentation/cameras/BattleCameraManager.h"
#include "battle/presentation/cameras/MouseLook.h"
#include "battle/presentation/cameras/SmoothFollow.h"
#include "battle/presentation/effects/BattleEffectManager.h"
#include "battle/presentation/effects/DecalManager.h"
#include "battle/presentation/weapon_views/BaseWeaponViewController.h"
#include "battle/weapons/BattleWeapon.h"
#include "battle/weapons/Shot.h"
#include "battle/weapons/ShotController.h"
#include "battle/weapons/controllers/BaseWeaponController.h"
#include "client/play/Beginner.h"
#include "data/OptionsManager.h"
#include "data/catalogue/Map.h"
#include "engine/animation/Animator.h"
#include "engine/assets/Assets.h"
#include "engine/audio/Audio.h"
#include "engine/audio/Voice.h"
#include "engine/text/Format.h"
#include "foundation/GameLayers.h"
#include "matchmaking/RoomConnectorsFactory.h"
#include "matchmaking/RoomSettingsResponse.h"
#include "server/battle/Armoury.h"
#include "server/battle/Match.h"
#include "tests/support/BattleGameTest.h"

namespace {

using engine::Object;
using engine::Vec3;
using test::Puppet;
using testing::Contains;

constexpr int SHOTGUN = 71;
constexpr int SNIPER_RIFLE = 101;

// What the player sees and hears of a battle.
class PresentationTest : public test::BattleGameTest, public engine::EventTarget {
 protected:
  // The outfit goes to the base before Launch, so the newcomer already has it when the game
  // starts. The listener is added after Launch; what plays during the launch itself is not
  // recorded.
  explicit PresentationTest(server::Outfit outfit = {}) : BattleGameTest({.Newcomer = std::move(outfit)}) {
    Launch();
    engine::Audio::OnPlayed().Add(this, "ear", [this](engine::AudioSource& source, engine::AudioClip& clip, float) {
      // Repeats are kept in Heard, so a count is a number of plays. HeardFrom holds one place for
      // each path, that of the latest play.
      Heard.push_back(clip.Path());
      HeardFrom[clip.Path()] = source.Owner().Position();
    });
  }

  static LookController& Look() { return *Me().GetInDescendants<LookController>(true); }
  // The lookup has to reach inactive objects too, since tests also ask for this camera while it is
  // switched off. If there is none, at(0) throws.
  static engine::Ref<Object> Overview() { return Object::FindAll<MouseLook>(true).at(0)->Owner(); }
  // Where the weapon's sight shows; the middle of the screen is (0.5, 0.5).
  static engine::Vec2 Sight() {
    // The weapon has a camera of its own with its own field of view, so the point must be
    // projected through that one and not through the main camera.
    return Look().WeaponCamera()->WorldToViewport(InHand().WeaponView()->AimTarget()->Position());
  }
  // A clip counts when its path contains the given text anywhere. "SoundsMe/Magazine" therefore
  // also counts "SoundsMe/MagazineIn", so the text must be long enough to tell clips apart.
  int Count(std::string_view clip) const {
    return static_cast<int>(
        std::ranges::count_if(Heard, [clip](const std::string& path) { return path.find(clip) != path.npos; }));
  }
  // The battle is heard from where the picture is taken.
  static void ExpectEarsAt(const engine::Ref<Object>& camera) {
    const std::vector<engine::Ref<engine::AudioListener>> ears = Object::FindAll<engine::AudioListener>();
    // Two listeners, or none, would already be wrong. The assertion leaves only this helper, not
    // the test that calls it, but it keeps ears[0] from being read on an empty list.
    ASSERT_EQ(ears.size(), 1u);
    EXPECT_EQ(ears[0]->Owner().ScenePath(), camera->ScenePath());
  }
  void WaitForEffect(const std::string& name, float seconds = 2) {
    Player.WaitUntil([&name] { return static_cast<bool>(Object::FindByName(name)); }, name + " shows", seconds);
  }
  // The button is held for the given number of frames, so an automatic weapon may fire more than
  // once while a slow one fires a single shot.
  void Fire(int frames = 2) {
    Player.Press("BottomRight/Fire");
    Run(frames);
    Player.Lift("BottomRight/Fire");
  }
  // Alive and ready, with an enemy who stands aside.
  Puppet& Begin() {
    Puppet& enemy = CreateBattle(GameModeType::TEAM_DEATHMATCH, 30000);
    Spawn();
    Spawn(enemy);
    RunSeconds(1);
    return enemy;
  }

  static constexpr Vec3 WALL{-1, 1.6f, -34};
  std::vector<std::string> Heard;  // the paths of clips
  std::map<std::string, Vec3> HeardFrom;
};

// Takes the rifle through firing, aiming, reloading, inspecting and a change to the pistol in one
// battle. Heard is not cleared on the way, so the counts cover the whole test so far.
TEST_F(PresentationTest, ARifleMarksTheWallAimsAndReloads) {
  Begin();
  EXPECT_EQ(InHand().WeaponView()->RenderController()->All()[0]->SharedMaterial()->MainTexture()->Name(), "Plain");
  LookAt(WALL);
  const int loaded = InHand().LoadedAmmo();
  Player.Press("BottomRight/Fire");
  RunSeconds(0.5f);
  // While he keeps firing, a flash may be half over already. Waiting first for none and then for
  // the next one puts the picture at the start of a flash.
  Player.WaitUntil([] { return !Object::FindByName("MuzzleFlash"); }, "a flash is over");
  WaitForEffect("MuzzleFlash");
  Screenshot("RifleFires");
  Player.Lift("BottomRight/Fire");
  RunSeconds(0.5f);
  // How many shots fit into the time is not fixed, so the ammunition spent gives the number that
  // sounds, hits and holes must match. Half a second after the button is lifted, the last of them
  // has had time to show.
  const int shots = loaded - InHand().LoadedAmmo();
  EXPECT_GT(shots, 3);
  EXPECT_EQ(Count("SoundsMe/Rifle"), shots);
  EXPECT_EQ(Count("Hits/"), shots);
  EXPECT_EQ(std::ssize(Object::FindAll<ShotDecal>()), shots);

  Player.Tap("BottomRight/Aim");
  RunSeconds(0.6f);
  Screenshot("RifleAims");
  EXPECT_LT(Distance(Sight(), engine::Vec2(0.5f, 0.5f)), 0.01f);
  // The optics value divides the angle of the main view: a value of 2 would halve it. The weapon's
  // own camera is checked separately, as it narrows to an angle of its own.
  EXPECT_NEAR(Me().Camera()->FieldOfView(), OptionsManager::Fov() / InHand().GetOpticsValue(), 0.01f);
  EXPECT_NEAR(Look().WeaponCamera()->FieldOfView(), 30.855f, 0.01f);

  Player.Tap("BottomRight/Reload");
  RunSeconds(1);
  Screenshot("RifleReloads");
  // Reloading takes him out of aiming, so the main view must be back at exactly the chosen angle
  // while the reload still goes on.
  EXPECT_EQ(Me().Camera()->FieldOfView(), OptionsManager::Fov());
  Player.WaitUntil([] { return !InHand().IsReloading(); }, "it is reloaded");
  Run(3);
  EXPECT_TRUE(InHand().WeaponView()->Animator()->Current(0).Is("Idle"));
  // One reload plays two clips whose paths contain this text.
  EXPECT_EQ(Count("SoundsMe/Magazine"), 2);

  Player.Tap("BottomRight/Inspect");
  RunSeconds(0.8f);
  Player.Tap("BottomRight/Aim");
  RunSeconds(0.6f);
  Screenshot("AimAfterInspection");
  // An inspection moves the weapon about. Aiming after it must bring the sight to the same middle
  // as the first time, without an offset left over.
  EXPECT_LT(Distance(Sight(), engine::Vec2(0.5f, 0.5f)), 0.01f);
  EXPECT_TRUE(InHand().WeaponView()->Animator()->Current(0).Is("AimIdle"));
  Player.Tap("BottomRight/Aim");

  Player.Tap("TopRight/Weapon");
  RunSeconds(1.5f);
  Fire();
  Screenshot("PistolFires");
  EXPECT_EQ(Count("SoundsMe/HandGun"), 1);
}

// Puts a shot right after each of several deeds that move the weapon or empty the hands. Sound and
// flash must be there within two frames; neither may wait for an animation to end.
TEST_F(PresentationTest, AShotShowsAndIsHeardAtOnceWhateverHeHasJustDone) {
  Begin();
  // The argument says how many frames pass between letting go of the key and the shot: 0 fires as
  // he stops, 4 and 10 fire at later points of his coming to rest.
  const auto run = [this](int framesSince) {
    Player.SetKeys("w", true);
    RunSeconds(1);  // so long until he swings his gun
    Player.SetKeys("w", false);
    Run(framesSince);
  };
  const auto throwGrenade = [this] {
    Player.Hold("g", 0.1f);
    Player.WaitUntil([] { return Me().ShotController()->AreHandsFree(); }, "his hands are free");
    // Free hands mean that he may fire, so the weapon has to be shown by then as well.
    EXPECT_TRUE(InHand().WeaponView()->VisualState());
  };
  const std::pair<const char*, std::function<void()>> deeds[] = {{"runs", [&] { run(0); }},
                                                                 {"stops", [&] { run(4); }},
                                                                 {"stands again", [&] { run(10); }},
                                                                 {"has thrown a grenade", throwGrenade}};
  for (const auto& [name, deed] : deeds) {
    // A run has carried him away, so he is put back first. Only then can he be turned to the wall,
    // since the direction depends on where he stands.
    GoTo(HERE);
    LookAt(WALL);
    deed();
    // Cleared after the deed, so that the count of 1 is about this shot alone.
    Heard.clear();
    Player.Press("BottomRight/Fire");
    Run(2);
    EXPECT_EQ(Count("SoundsMe/Rifle"), 1) << name;
    EXPECT_TRUE(Object::FindByName("MuzzleFlash")) << name;
    Player.Lift("BottomRight/Fire");
    // The flash is looked up by name. Without this pause the next round could find the one left
    // from this round and pass without a flash of its own.
    RunSeconds(1);
  }
}

TEST_F(PresentationTest, TheSightComesToHisEyeWithTheViewAlsoRightAfterAThrow) {
  Begin();
  Player.Hold("g", 0.1f);
  Player.WaitUntil([] { return Me().ShotController()->AreHandsFree(); }, "his hands are free");
  Player.Tap("BottomRight/Aim");
  // A quarter of a second is all the arms get. If the view zoomed in faster than they rose, the
  // animation would not be in its aiming pose yet.
  RunSeconds(0.25f);
  EXPECT_TRUE(InHand().WeaponView()->Animator()->Current(0).Is("AimIdle"));
}

TEST_F(PresentationTest, WhoIsHandedAWeaponHoldsOneAtATime) {
  Begin();
  engine::Parameters handed;
  {
    // The description is made from the server's own match while the server is held. The block ends
    // the hold before the client picks the weapon and frames run, which is why the result is
    // declared outside it.
    const auto held = Server.Hold();
    server::Match& match = *Server.TheRooms().Open(Server.TheRooms().All().rbegin()->first);
    handed =
        match.Armoury().DescribeHanding(*match.Find(Me().ActorID()), server::Weapon::Plain(match.Goods(), SHOTGUN));
  }
  Battle().PickWeapon(handed.Get<engine::Parameters>(1), {}, {}, handed.Get<int>(2));
  // A second weapon might be there for a few frames only, so the number is checked after each of
  // 60 frames. The assertion stops at the first bad one and names it.
  for (int frame = 0; frame < 60; ++frame) {
    Run();
    ASSERT_EQ(Me().GetAllInDescendants<BaseWeaponViewController>().size(), 1u) << frame;
  }
  EXPECT_EQ(InHand().WeaponID(), SHOTGUN);
}

// Does the same for another player's body as the tests above do for his own. The deeds are called
// on the body directly, and the number beside each is the time that passes before the shot.
TEST_F(PresentationTest, SoAreThoseOfOthers) {
  const Puppet& enemy = Begin();
  ThirdLookBattlePlayer& body = Body(enemy);
  LookAt(THERE + Vec3::Up() * 1.2f);
  // So long as each keeps his own hands.
  const std::tuple<const char*, float, std::function<void()>> deeds[] = {
      {"thrown twice", 0.7f,
       [&] {
         // The second throw starts 0.7 seconds after the first, and the loop lets another 0.7
         // seconds pass. So the shot comes 1.4 seconds after the first throw.
         body.LaunchGrenade(nullptr);
         RunSeconds(0.7f);
         body.LaunchGrenade(nullptr);
       }},
      {"switched", 1.0f, [&] { body.SwitchWeaponTo(body.WeaponController()->CurrentWeaponIndex(), 0); }},
      {"thrown", 0.7f, [&] { body.LaunchGrenade(nullptr); }},
      {"looked at his tablet", 1.1f,
       [&] { body.ShowLaunchKillstreakTabletAnimation(nullptr, KillStreakType::Radar, nullptr); }}};
  for (const auto& [name, seconds, deed] : deeds) {
    deed();
    RunSeconds(seconds);
    Heard.clear();
    // The shot is given straight to the client's battle. It has no target and points upwards, so
    // what is left to check is its sound and the weapon in the enemy's hands.
    Battle().PlayerShot(enemy.Actor, Shot({}, Vec3::Up(), WeaponType::MACHINE_GUN));
    Run(4);
    EXPECT_EQ(Count("SoundsEnemy/Rifle"), 1) << name;
    EXPECT_TRUE(InHand(body).WeaponView()->VisualState()) << name;
    // Two seconds let this deed run out, so that it does not reach into the next one.
    RunSeconds(2);
  }
  Heard.clear();
  Battle().PlayerShot(enemy.Actor, Shot({}, Vec3::Up(), WeaponType::MACHINE_GUN));
  // Here the order is turned round: the throw follows the shot in the same frame and must not
  // swallow its sound.
  body.LaunchGrenade(nullptr);
  Run(4);
  EXPECT_EQ(Count("SoundsEnemy/Rifle"), 1) << "thrown right after it";
}

TEST_F(PresentationTest, WhoDiesBeforeHeHasPutHisWeaponAwayHoldsOneInHisNextLife) {
  Puppet& enemy = Begin();
  ThirdLookBattlePlayer& body = Body(enemy);
  body.ShowLaunchKillstreakTabletAnimation(nullptr, KillStreakType::Radar, nullptr);
  // The test above gives the tablet 1.1 seconds. After half a second he still holds it, so the
  // switch is pending when he dies and must not carry over into the next life.
  RunSeconds(0.5f);
  body.SwitchWeaponTo(1, 0);  // waits until he has put the tablet away
  Kill(enemy);
  Spawn(enemy);
  LookAt(THERE + Vec3::Up() * 1.2f);
  RunSeconds(2);
  Heard.clear();
  Battle().PlayerShot(enemy.Actor, Shot({}, Vec3::Up(), WeaponType::MACHINE_GUN));
  Run(4);
  EXPECT_EQ(Count("SoundsEnemy/Rifle"), 1);
  EXPECT_TRUE(InHand(body).WeaponView()->VisualState());
}

TEST_F(PresentationTest, AVolleyIsHeardAsOneBlow) {
  const Puppet& enemy = Begin();
  // Eight targets in one shot stand for eight pellets that all hit the player, with 2 damage each
  // and 16 together.
  Shot volley({}, Vec3::Up(), WeaponType::SHOT_GUN);
  for (int pellet = 0; pellet < 8; ++pellet) {
    ShotTarget hit(Me().ActorID(), ShotTargetType::PLAYER, static_cast<std::uint8_t>(PlayerHitZone::BASE));
    hit.HealthDamage = 2;
    volley.AddTarget(hit);
  }
  // The numbers are totals after each volley. The volleys come 0.3 seconds apart: the first brings
  // a groan, the second comes too soon for another, and the third, 0.6 seconds after the first
  // groan, brings the second.
  for (const int groans : {1, 1, 2}) {
    Battle().PlayerShot(enemy.Actor, volley);
    EXPECT_EQ(Count("BattleEventSounds/Hurt"), groans);
    RunSeconds(0.3f);
  }
  // Three volleys carried 24 pellets, yet there are three of these clips: one for a volley, not
  // one for a pellet.
  EXPECT_EQ(Count("gethit_A"), 3);
}

TEST_F(PresentationTest, EachSurfaceHasItsOwnSplintersSoundAndHoles) {
  struct Surface {
    const char *Block, *Splinters, *Holes;
  };
  Begin();
  Vec3 place = HERE + Vec3(-2.5f, 1.2f, 0);
  for (const auto& [block, splinters, holes] : {Surface{"Stone", "Shtooco", "STONE"},
                                                {"Metal", "Metall", "METAL"},
                                                {"Wood", "Wood", "WOOD"},
                                                {"Glass", "Glass", "GLASS"},
                                                {"Grass", "Grass", "GRASS"}}) {
    const engine::Ref<Object> wall = engine::Clone(engine::Assets::Load<Object>(Format("Blocks/{0}", block)));
    wall->SetPosition(place);
    // The wall is 0.2 thick with its middle at place.x, so the side towards him lies at place.x +
    // 0.1. The holes are looked for there.
    wall->SetLocalScale({0.2f, 2.4f, 2});
    Run(2);
    // The three shots land side by side, half a unit apart, so that their holes do not cover each
    // other.
    for (const float side : {0.5f, 0.0f, -0.5f}) {
      RunSeconds(0.5f);
      LookAt(place + Vec3(0, 0.3f, side));
      Fire();
      WaitForEffect(Format("{0}_hit_2.0", splinters));
    }
    LookAt(place + Vec3(0, -0.2f, 0.3f));
    Run();
    Screenshot(Format("Surface{0}", block));
    // Heard is not cleared between the walls; the name of the block in the path keeps their counts
    // apart.
    EXPECT_EQ(Count(Format("Hits/{0}", block)), 3) << block;
    const auto isOwn = [&](const engine::Ref<ShotDecal>& hole) {
      // A hole belongs to this wall if it has the first sprite of this surface and lies within
      // 0.02 of the wall's face. Faces of successive walls are 0.05 apart, so holes of the wall
      // before are not counted.
      return hole->Render()->Sprite() ==
                 engine::Assets::LoadAll<engine::Sprite>(Format("Textures/Decals/Diffuse/{0}", holes)).at(0) &&
             std::abs(hole->Owner().Position().x - (place.x + 0.1f)) < 0.02f;
    };
    EXPECT_EQ(std::ranges::count_if(Object::FindAll<ShotDecal>(), isOwn), 3) << block;
    place.x += 0.05f;  // the next one hides these holes
  }
}

TEST_F(PresentationTest, TheEyeBobsWithAudibleStepsSinksAndDips) {
  Puppet& enemy = Begin();
  const auto eyeRange = [this](int frames) {
    // The range starts inside out, with 9 as the lowest and 0 as the highest, so the first height
    // measured replaces both. At 1.7 it becomes 1.7 and 1.7, and later frames widen it.
    std::pair range(9.0f, 0.0f);
    for (int i = 0; i < frames; ++i) {
      Run();
      const float height = Me().Camera()->Owner().LocalPosition().y;
      range = {std::min(range.first, height), std::max(range.second, height)};
    }
    return range;
  };
  LookAt(HERE + Vec3(-10, 1.7f, 0));
  Heard.clear();
  Player.SetKeys("w", true);
  const auto [low, high] = eyeRange(90);
  Screenshot("Running");
  Player.SetKeys("w", false);
  EXPECT_THAT(high - low, testing::AllOf(testing::Gt(0.02f), testing::Lt(0.15f)));
  EXPECT_GE(Count("BattleEventSounds/Step"), 3);

  RunSeconds(1);
  Player.Hold("space", 0.1f);
  // Standing, the eye is at 1.7. The lowest point over the jump must be below 1.6, which shows
  // that the landing presses it down.
  EXPECT_LT(eyeRange(80).first, 1.6f);
  Player.Tap("BottomRight/Crouch");
  EXPECT_NEAR(eyeRange(50).first, 1.3f, 0.01f);

  float nextLife = 0;
  // He dies crouched, with the eye at 1.3. The height is read inside the spawn event, so an eye
  // that only rises to 1.7 during later frames would be caught here.
  Battle().OnSpawnPlayer.Add(this, "", [&](const auto&, bool) { nextLife = Me().Camera()->Owner().LocalPosition().y; });
  DieBy(enemy);
  Spawn();
  EXPECT_NEAR(nextLife, 1.7f, 0.01f);
}

TEST_F(PresentationTest, AnEnemyFlashesIsHeardFromWhereHeStandsAndBleeds) {
  Puppet& enemy = Begin();
  LookAt(THERE + Vec3::Up() * 1.2f);
  enemy.Shoot(Me().ActorID());
  WaitForEffect("MuzzleFlashBig");
  // The flash hangs on the muzzle of the enemy's weapon, so it moves with him and does not stay
  // behind in the air.
  EXPECT_EQ(Object::FindByName("MuzzleFlashBig")->Parent(), InHand(Body(enemy)).WeaponView()->ShotTarget());
  Screenshot("EnemyFires");
  ASSERT_THAT(Heard, Contains("Sounds/SoundsEnemy/Rifle"));
  EXPECT_LT(Distance(HeardFrom["Sounds/SoundsEnemy/Rifle"], THERE), 2);

  RunSeconds(1);
  Fire();
  WaitForEffect("HealthHit");
  EXPECT_TRUE(Object::FindByName("HealthHit")->IsChildOf(Body(enemy).Owner()));
  Run(2);
  Screenshot("EnemyBleeds");
  // The shots of this test went at bodies. A hole would mean that a hit on a player was drawn like
  // one on a wall.
  EXPECT_THAT(Object::FindAll<ShotDecal>(), testing::IsEmpty());

  for (int tick = 0; tick < 3; ++tick) {
    // Each tick of fire keeps the flames alive. They are still there 0.4 seconds after the last
    // one and must be gone 0.9 seconds after it.
    Body(enemy).ImpactUpdate(ImpactType::Fire, 0, 0, 1);
    RunSeconds(0.4f);
  }
  Screenshot("EnemyBurns");
  EXPECT_TRUE(Object::FindByName("FlamerImpact"));
  RunSeconds(0.5f);
  EXPECT_FALSE(Object::FindByName("FlamerImpact"));
}

TEST_F(PresentationTest, TheOverviewCameraShowsTheMapTheKillerAndMates) {
  Puppet& enemy = CreateBattle(GameModeType::TEAM_DEATHMATCH);
  Puppet& mate = JoinPuppet();
  EXPECT_TRUE(Overview()->ActiveSelf());
  ExpectEarsAt(Overview());
  Screenshot("Overview");
  Spawn();
  Spawn(enemy);
  Spawn(mate, THERE + Vec3(0, 0, -1.5f));
  LookAt(THERE + Vec3(0, 1.2f, -0.7f));
  RunSeconds(0.5f);
  Screenshot("EnemyAndMate");
  EXPECT_FALSE(Overview()->ActiveSelf());
  ExpectEarsAt(Me().Camera()->Owner());

  DieBy(enemy);
  RunSeconds(1.5f);
  Screenshot("KillCamera");
  // First the camera is on the far side of HERE and looks towards the killer within 25 degrees.
  // Two seconds later it is beyond THERE, so it has travelled from the fallen player to behind the
  // one who shot him.
  EXPECT_LT(Overview()->Position().x, HERE.x);
  ExpectEarsAt(Overview());
  EXPECT_LT(AngleBetween(Overview()->Forward(), THERE - HERE), 25);
  RunSeconds(2);
  Screenshot("BehindTheKiller");
  EXPECT_GT(Overview()->Position().x, THERE.x);

  BattleCameraManager& cameras = *Battle().BattleCameraController();
  // With a single mate, each step to the next player must come back to him. The second step shows
  // that the enemy is not in the round either.
  for (int i = 0; i < 2; ++i) {
    cameras.NextPlayer();
    EXPECT_EQ(Overview()->Get<SmoothFollow>()->Target(), &Body(mate).Owner());
  }
  Spawn();
  EXPECT_FALSE(Overview()->ActiveSelf());
}

TEST_F(PresentationTest, AGrenadeShakesTheViewAndAFlashRingsInTheEars) {
  Begin();
  LookAt(WALL - Vec3::Up() * 3);
  Player.Hold("g", 0.1f);
  RunSeconds(0.4f);
  Screenshot("GrenadeInHand");
  WaitForEffect("M67_BATTLEUNIT");
  // The reference is kept because the same model is asked twice: hidden while the grenade is in
  // the hand, shown once it flies.
  const engine::Ref<Object> grenade = Object::FindByName("M67_BATTLEUNIT")->Child("Model");
  EXPECT_FALSE(grenade->ActiveSelf()) << "it would fill his view";
  Player.WaitUntil([&] { return grenade->ActiveSelf(); }, "it flies", 0.5f);
  WaitForEffect("ExploM67_BATTLEUNIT", 6);
  // Taken when the explosion appears. Nobody turns the view in the next six frames, so a
  // difference of more than 0.1 degrees comes from the shaking.
  const Vec3 steady = Me().Camera()->Owner().Forward();
  Run(6);
  Screenshot("Explosion");
  EXPECT_THAT(Heard, Contains("Sounds/Explosion"));
  EXPECT_GT(AngleBetween(Me().Camera()->Owner().Forward(), steady), 0.1f);

  // Four ticks, half a second apart, keep the ringing at full volume. It is still at 1 half a
  // second after the last tick and has to be silent 2.4 seconds after it.
  for (int tick = 0; tick < 4; ++tick) {
    Me().ImpactUpdate(ImpactType::Blindness, 0, 0, 1);
    RunSeconds(0.5f);
  }
  const engine::Ref<engine::AudioSource> ringing = Object::FindByName("ShellschokAudio")->Get<engine::AudioSource>();
  EXPECT_TRUE(ringing->IsPlaying());
  EXPECT_EQ(ringing->Volume(), 1);
  RunSeconds(1.9f);
  EXPECT_EQ(ringing->Volume(), 0);
}

TEST_F(PresentationTest, InALongFightThePoolsStopGrowing) {
  Server.Set("weapons/*/loaded=900");
  Server.Set("weapons/*/rounds=900");
  Begin();
  while (Puppets.size() < 7) {
    Spawn(JoinPuppet(), THERE + Vec3(0, 0, -0.5f * static_cast<float>(Puppets.size())));
  }
  // Each shoots at the next, who is of the other side, and comes back when he may.
  const auto fight = [this](int seconds) {
    Heard.clear();
    // Five turns of ten frames stand for a second, so 20 gives 100 turns and 1000 frames. The
    // check below asks for more than one shot a turn on average, or the pools would not have been
    // put to work.
    for (int turn = 0; turn < seconds * 5; ++turn) {
      for (std::size_t i = 0; i < Puppets.size(); ++i) {
        Puppets[i].IsAlive ? Puppets[i].Shoot(Puppets[(i + 1) % Puppets.size()].Actor) : Puppets[i].Spawn();
      }
      Run(10);
    }
    EXPECT_GT(Count("SoundsEnemy/Rifle"), 5 * seconds);
    // The idle objects are counted too, since a pool that has grown keeps them although they are
    // not shown.
    return std::ssize(Object::FindAll<WeaponsEffectsPool::BasePoolObject>(true)) +
           std::ssize(Object::FindAll<BaseWeaponViewController>(true));
  };
  const auto warm = fight(20);
  // The second fight is twice as long but may leave at most a quarter more objects: after 200, up
  // to 250. Objects that never return to their pool would go well beyond that.
  EXPECT_LE(fight(40), warm * 5 / 4);
}

class SixteenPlayersTest : public PresentationTest {
 protected:
  SixteenPlayersTest() : PresentationTest({.Level = 15}) {}
};

// Two minutes of it, since after one the pools still fill; MINUTES=10 makes it ten.
TEST_F(SixteenPlayersTest, ThePoolsStopGrowing) {
  const char* given = std::getenv("MINUTES");
  const float minutes = given != nullptr ? std::stof(given) : 2;
  // The round must outlast the test, also with MINUTES=10. The high frag limit below serves the
  // same end.
  Server.Set("modes/deathmatch/minutes=60");
  Server.Set("battle rules/killstreak time=8");
  RoomSettingsRequest room(
      RoomConnectorsFactory::CreateDefaultMyRoomSettings(RoomConnectionMode::Create, GameModeType::DEATHMATCH));
  room.Map = MapList::GetMap("Port");
  room.AIMode = BattleAIMode::SinglePlayerAI;
  room.MaxPlayers = 16;
  room.FragLimit = 30000;
  RoomConnectorsFactory::CreateRoom(room);
  WaitForBattle();
  OptionsManager::SetEnableAutoshot(true);
  int kills = 0;
  Battle().OnPlayerKilled.Add(this, "", [&kills](auto&&...) { ++kills; });

  client::Beginner beginner(Player);
  const auto effects = [] { return BattleEffectManager::Instance().WeaponEffectsPool().Count(); };
  const auto models = [] { return static_cast<int>(Object::FindAll<BaseWeaponViewController>(true).size()); };
  std::vector<int> pooled{effects() + models()};
  for (int tenth = 1; tenth <= 10; ++tenth) {
    // A tenth of the time in seconds is minutes * 60 / 10, so the default of 2 gives 12 seconds
    // for each sample.
    for (const float end = engine::Time::Now() + minutes * 6; engine::Time::Now() < end;) {
      beginner.Play(Battle());
    }
    pooled.push_back(effects() + models());
    Screenshot(Format("Sixteen{0}", tenth));
    RecordProperty(Format("tenth{0}", tenth),
                   Format("{0} kills, {1} effects, {2} weapon models, {3} components", kills, effects(), models(),
                          Object::FindAll<engine::Component>(true).size()));
  }
  EXPECT_EQ(Battle().Players().size(), 16u);
  EXPECT_GT(kills, 20 * minutes);
  // A pool grows when more is in use at once than ever before. That gets ever rarer, though a burst may still add many;
  // what never comes back makes it grow all the time.
  std::vector<int> growths;
  // Only the second half counts. With the sample taken before play at index 0, these are the five
  // growths from pooled[5] to pooled[10].
  for (std::size_t tenth = 6; tenth <= 10; ++tenth) {
    growths.push_back(pooled[tenth] - pooled[tenth - 1]);
  }
  std::ranges::sort(growths);
  // The middle of the five sorted growths is what counts, so two bursts are forgiven: 0, 3, 4, 40,
  // 60 passes with 4, while a steady 15 in each tenth fails.
  EXPECT_LT(growths[2], 10) << testing::PrintToString(pooled);
}

class SniperTest : public PresentationTest {
 protected:
  SniperTest() : PresentationTest({.Level = 12, .Weapons = {SNIPER_RIFLE}}) {}
};

TEST_F(SniperTest, TheScopeTakesTheRiflesPlaceUntilHeDies) {
  Puppet& enemy = Begin();
  LookAt(WALL);
  Fire(10);
  RunSeconds(0.6f);
  Screenshot("SniperBolts");
  RunSeconds(2);
  EXPECT_THAT(Heard, testing::IsSupersetOf({"Sounds/SoundsMe/SniperRifle", "Sounds/SoundsMe/Bolt"}));

  LookAt(THERE + Vec3::Up() * 1.4f);
  Me().ShotController()->SetZoom(true);
  Run(3);
  // The zoom is broken off after three frames. One frame later the view must already be widening
  // again, and half a second later it must be back at exactly the chosen angle.
  const float halfway = Me().Camera()->FieldOfView();
  EXPECT_LT(halfway, OptionsManager::Fov() - 5);
  Me().ShotController()->SetZoom(false);
  Run();
  EXPECT_GT(Me().Camera()->FieldOfView(), halfway);
  RunSeconds(0.5f);
  EXPECT_EQ(Me().Camera()->FieldOfView(), OptionsManager::Fov());

  Player.Tap("BottomRight/Aim");
  RunSeconds(0.3f);
  Screenshot("Scope");
  EXPECT_FALSE(Look().WeaponCamera()->ActiveAndEnabled());
  EXPECT_LT(Me().Camera()->FieldOfView(), OptionsManager::Fov() / 1.9f);
  EXPECT_FLOAT_EQ(Look().ZoomFactor(), 0.2f);

  // He dies while looking through the scope and never leaves it himself. The next life must begin
  // with the weapon's camera on and both zooms undone.
  DieBy(enemy, WeaponType::SNIPER_RIFLE);
  Spawn();
  EXPECT_TRUE(Look().WeaponCamera()->ActiveAndEnabled());
  EXPECT_EQ(Me().Camera()->FieldOfView(), OptionsManager::Fov());
  EXPECT_EQ(Look().ZoomFactor(), 1);
}

TEST_F(SniperTest, AShotIsHeardAsFarAsItHits) {
  using engine::Mixer;
  constexpr int RATE = 22050;
  constexpr int SECONDS = 4;
  Mixer::Test::Use();
  // The buffer has two samples for each moment, left and right: 2 * 22050 * 4 makes 176400.
  std::vector<std::int16_t> heard(2 * RATE * SECONDS);
  Puppet& enemy = Begin();
  enemy.StandAt(HERE + Vec3(0, 0, InHand().LongRange()));
  RunSeconds(3);
  // Four seconds are mixed before the shot, so that sounds from the spawn have been played through
  // and do not pass for it in the second mix.
  Mixer::Mix(heard.data(), RATE * SECONDS, RATE);
  Heard.clear();
  enemy.Shoot(0, WeaponType::SNIPER_RIFLE);
  RunSeconds(0.3f);
  // Exactly this one clip may have started since the clearing; another would make the loudness
  // below say nothing about the shot.
  ASSERT_THAT(Heard, testing::ElementsAre("Sounds/SoundsEnemy/SniperRifle"));
  EXPECT_GT(Distance(HeardFrom[Heard[0]], HERE), 90);
  Mixer::Mix(heard.data(), RATE * SECONDS, RATE);
  // Samples reach up to 32767, so the peak has to exceed about a twentieth of full loudness even
  // from more than 90 away.
  EXPECT_GT(std::ranges::max(heard), 1500);
}

class ShotgunTest : public PresentationTest {
 protected:
  ShotgunTest() : PresentationTest({.Level = 12, .Weapons = {SHOTGUN}}) {}
};

TEST_F(ShotgunTest, ItScattersPumpsAndTakesShellByShell) {
  Puppet& enemy = Begin();
  LookAt(WALL);
  Fire();
  Screenshot("ShotgunFires");
  // One pull of the trigger leaves eight holes, one for each pellet.
  EXPECT_EQ(Object::FindAll<ShotDecal>().size(), 8u);
  RunSeconds(1.5f);
  Fire();
  RunSeconds(1.5f);
  EXPECT_EQ(Count("SoundsMe/Bolt"), 2);

  Player.Tap("BottomRight/Reload");
  RunSeconds(0.6f);
  Screenshot("ShotgunReloads");
  // Two shots were fired, so two shells are missing. They go in one by one, which is why the clip
  // for it must be heard twice by the end.
  Player.WaitUntil([] { return InHand().LoadedAmmo() == InHand().MaxLoadedAmmo(); }, "it is full");
  RunSeconds(1.5f);
  EXPECT_EQ(Count("SoundsMe/MagazineIn"), 2);
  EXPECT_TRUE(InHand().WeaponView()->Animator()->Current(0).Is("Idle"));

  LookAt(THERE + Vec3::Up() * 1.2f);
  // The enemy fires only after the player has fired his own shotgun, so this also covers a flash
  // whose object has served a weapon in the player's own hands before.
  enemy.Shoot(Me().ActorID(), WeaponType::SHOT_GUN);
  WaitForEffect("MuzzleFlashBig");
  Screenshot("FlashAfterOwnShots");
  EXPECT_EQ(Object::FindByName("MuzzleFlashBig")->Layer(), GameLayers::IGNORE_PHYSICS) << "it would show through walls";
}

}  // namespace

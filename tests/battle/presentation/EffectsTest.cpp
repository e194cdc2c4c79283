/*
 * Checks the short-lived pictures and sounds of a battle: pooled weapon effects, tracers, bullet
 * holes, explosions, smoke and fire, along with decorations of a map. A test takes an effect from
 * its pool or launches it, runs frames until it has ended, and then looks at the pool's counts or
 * at the objects left. The pools are reached through singletons, so a count depends on what the
 * same test took before. Where a test provokes an error line it also has to take it.
 */
#include "battle/presentation/effects/DecalManager.h"
#include "battle/presentation/effects/MuzzleEffect.h"
#include "battle/presentation/effects/Tracers.h"
#include "battle/presentation/map_effects/AlphaTween.h"
#include "battle/presentation/map_effects/MomentLightning.h"
#include "battle/presentation/unit_effects/FireGrenadeExplosionEffectView.h"
#include "battle/presentation/unit_effects/SmokeParticleEffect.h"
#include "battle/presentation/unit_effects/WhizzbangManager.h"
#include "battle/weapons/Shot.h"
#include "data/OptionsManager.h"
#include "engine/physics/Physics.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Particles.h"
#include "engine/scenes/Scenes.h"
#include "foundation/GameLayers.h"
#include "foundation/Utils.h"
#include "tests/battle/presentation/StageTest.h"

namespace {

using namespace engine;
using namespace testing;
using engine::Ref;
using WeaponsEffectsPool::BasePoolObject;

// Waits far longer than the test that starts it runs, so finding it ended means that something
// stopped it.
Routine Last() {
  co_await Seconds(100);
}

class EffectsTest : public test::StageTest {
 protected:
  static int Idle(const std::string& name) {
    return PoolWrapper::Instance().CountInPool(GroupKey::WeaponEffects, name);
  }
  static std::vector<Ref<ShotDecal>> Holes() {
    std::vector<Ref<ShotDecal>> holes = Object::FindAll<ShotDecal>();
    // A hole counts as there only while its renderer is on; objects kept for later don't show.
    std::erase_if(holes, [](const auto& hole) { return !hole->Render()->Enabled(); });
    return holes;
  }
  static Shot ShotAt(std::initializer_list<ShotTargetType> targets, WallHitZone zone = WallHitZone::NONE) {
    Shot shot({}, Vec3::Up(), WeaponType::MACHINE_GUN);
    // The targets keep their order and share one zone. An empty list makes a shot that hit
    // nothing.
    for (const ShotTargetType type : targets) {
      shot.AddTarget({0, type, static_cast<std::uint8_t>(zone)});
    }
    return shot;
  }

  WhizzbangManager Units{nullptr, {}};
};

TEST_F(EffectsTest, EveryShortEffectShowsAndComesBackByItself) {
  for (const char* name : {"MachineGunSpark", "Metall_hit_2.0", "Wood_hit_2.0", "Shtooco_hit_2.0", "Grass_hit_2.0",
                           "Glass_hit_2.0", "HealthHit", "HealthHitHead", "HealthHitJager", "MuzzleFlash",
                           "MuzzleFlashBig", "MuzzleFlashAimed", "MuzzlePuff", "Explo", "RocketExplo", "BombExplo"}) {
    SCOPED_TRACE(name);
    const Ref<BasePoolObject> effect = Effects().GetFromPool(name);
    Run();
    EXPECT_GT(effect->GetInDescendants<ParticleSystem>()->ParticleCount(), 0);
    RunUntil([&] { return !effect->Owner().ActiveSelf(); });
    // Getting the same object again shows that it went back to the pool without help.
    EXPECT_EQ(Effects().GetFromPool(name, false), effect);
  }
}

// Both looks take it from one pool, and what is drawn with the own weapon shows through walls.
TEST_F(EffectsTest, AFlashIsDrawnWithTheWeaponThatFires) {
  const Ref<Object> muzzle = Object::Create("Muzzle");
  for (const char* name : {"MuzzleFlash", "MuzzleFlashBig", "MuzzleFlashAimed", "MuzzlePuff"}) {
    // Empty on the first layer, so the comparison below starts to matter on the second.
    Ref<BasePoolObject> last;
    for (const int layer : {GameLayers::WEAPON_CAMERA, GameLayers::IGNORE_PHYSICS}) {
      muzzle->SetLayer(layer);
      const Ref<BasePoolObject> flash = Effects().GetAttached(name, muzzle);
      EXPECT_EQ(flash->Owner().Layer(), layer) << name;
      // The layer has to reach the child of the mesh's object too, not just the root of the flash.
      EXPECT_EQ(flash->Owner().GetInDescendants<MuzzleEffectMesh>()->Owner().Children()[0]->Layer(), layer) << name;
      EXPECT_TRUE(!last || flash == last);
      last = flash;
      // Without this the flash would still be in use on the second layer, and the pool couldn't
      // hand out the same one.
      flash->ResetAndReturnToPool();
    }
  }
}

// Else the first explosion of a battle would stop the picture for a moment.
TEST_F(EffectsTest, TheLoadingOfABattleTakesAllOfThem) {
  ResourceGroup& group = *PoolWrapper::Instance()[GroupKey::WeaponEffects];
  group.PrepareFiles2Load();
  for (const std::string& name : Vexil::Utils::GetFilenamesFromDirectory("content/WeaponEffects/", "template")) {
    if (!name.starts_with("Parts/")) {
      // The line breaks on both sides make it a whole line: the entry of "MuzzleFlashBig" doesn't
      // count for "MuzzleFlash".
      EXPECT_THAT(group.ToText(), HasSubstr("\nWeaponEffects/" + name + "\n"));
    }
  }
}

TEST_F(EffectsTest, ThePoolCountsEachEffectOnceAndForgetsItsLastUse) {
  const Ref<BasePoolObject> lost = Effects().GetFromPool("RocketExplo");
  BattleEffectManager::Instance().HelicopterExplosionEffect({}, {});
  EXPECT_EQ(Effects().Count(), 2);
  RunSeconds(3);
  // After three seconds the effects have ended, yet the count stays at 2, so an effect isn't
  // counted anew when it comes back.
  EXPECT_EQ(Effects().Count(), 2);
  // Destroyed behind the pool's back: the pool must still be able to hand out two usable ones
  // afterwards.
  DestroyNow(lost->Owner());
  for (int i = 0; i < 2; ++i) {
    // Reused or new, a copy must have the template's scale, with nothing left over from an
    // explosion that changed it.
    EXPECT_EQ(Effects().GetFromPool("RocketExplo")->Owner().LocalScale(),
              Assets::Load<Object>("WeaponEffects/RocketExplo")->LocalScale());
  }
  BattleEffectManager::Instance().Clean();
  EXPECT_FALSE(BattleEffectManager::HasInstance());
  // With true the search includes inactive objects, so idle copies would be found as well.
  EXPECT_THAT(Object::FindAll<BasePoolObject>(true), IsEmpty());

  EXPECT_THROW(Effects().GetFromPool("Nothing"), KeyMissing);
  // The unknown name also leaves an error line. It is taken unread, as the exception has been
  // checked already.
  TakeErrors();
}

TEST_F(EffectsTest, ATracerRestsFliesAndStopsAtItsTarget) {
  const auto tracer = Effects().GetFromPool("MachineGun_fire", false).Cast<BulletTracer>();
  tracer->Play({0, 1, 0}, {0, 1, 10});
  Run();
  // The first frame leaves the tracer at its start; it moves from the second one on.
  EXPECT_EQ(tracer->Owner().Position(), Vec3(0, 1, 0));
  Run();
  EXPECT_GT(tracer->Owner().Position().z, 1);
  RunUntil([&] { return !tracer->Owner().ActiveSelf(); });
  // The last step may not overshoot: the tracer is switched off exactly at its target.
  EXPECT_EQ(tracer->Owner().Position(), Vec3(0, 1, 10));
}

TEST_F(EffectsTest, AnArrowSticksShortOfItsTarget) {
  const Ref<ArrowTracer> arrow = Make(R"({"ArrowTracer": {}})")->Get<ArrowTracer>();
  arrow->SetTarget({0, 0, 10.5f});
  Run(20);
  // It stops 2 short of the target: 10.5 - 2 = 8.5.
  EXPECT_EQ(arrow->Owner().Position(), Vec3(0, 0, 8.5f));
}

TEST_F(EffectsTest, HolesAreCappedFadeOneByOneAndLeaveOtherRoutinesAlone) {
  using enum ShotTargetType;
  const Ref<Component> host = Make(R"({"MouseLook": {}})")->Get<Component>();
  // Runs on the same host as the manager's own routines, to tell at the end whether clearing the
  // decals stops more than it should.
  const RoutineHandle other = host->StartRoutine(Last());
  DecalManager decals(host, 5, 10);
  // None of these may leave a hole: a shot without a target, one that hit a player besides the
  // wall, and one that hit a unit.
  for (const Shot& shot : {ShotAt({}), ShotAt({WALLS, PLAYER}), ShotAt({BATTLE_UNIT})}) {
    decals.CreateDecal(shot, {});
  }
  Make(R"({"Camera": {}, "tag": "MainCamera"})");
  decals.CreateDecal(ShotAt({WALLS}), {0, 995, 0});  // the sky
  EXPECT_THAT(Holes(), IsEmpty());

  for (int i = 0; i < 12; ++i) {
    // The zone takes the values 0, 16, 32, 48, 64 and 80, each of them twice in twelve shots.
    decals.CreateDecal(ShotAt({WALLS}, static_cast<WallHitZone>(i % 6 * 16)), {});
  }
  // Twelve shots, but ten objects even with the inactive ones counted: the cap holds for objects,
  // not just for visible holes.
  EXPECT_EQ(Object::FindAll<ShotDecal>(true).size(), 10u);
  for (const Ref<ShotDecal>& hole : Holes()) {
    EXPECT_TRUE(hole->Render()->Sprite());
    EXPECT_GT(hole->Owner().Position().y, 0.012f) << "paint hides it";
  }
  RunSeconds(10.1f);
  // Two of ten are gone after 10.1 seconds. If they all faded together there would be ten or none.
  EXPECT_THAT(Holes(), SizeIs(8));
  decals.ClearDecals();
  EXPECT_THAT(Holes(), IsEmpty());
  // Stopping all routines of the host would have ended this one too.
  EXPECT_TRUE(other.IsRunning());
}

TEST_F(EffectsTest, OnlySixOfSevenExplosionsAreKept) {
  for (int i = 0; i < 7; ++i) {
    // All seven are launched without a frame between them, so none can have come back for reuse.
    EXPECT_EQ(Units.LaunchGrenadeExplosion({}, Vec3::Right(), "M67")->Owner().Forward(), Vec3::Right());
  }
  RunSeconds(3);
  EXPECT_EQ(Idle("ExploM67_BATTLEUNIT"), 6);
  // Inactive ones are counted too, so the seventh was destroyed and not merely left out of the
  // pool.
  EXPECT_THAT(Object::FindAll<BaseBattleUnitParticleEffect>(true), SizeIs(6));

  // Unlike the weapon effects, a missing unit effect gives null and an error line instead of an
  // exception.
  EXPECT_FALSE(Units.LaunchGrenadeExplosion({}, {}, "Nothing"));
  EXPECT_THAT(TakeErrors(), Contains(HasSubstr("Can't find effect with name ExploNothing_BATTLEUNIT")));
}

TEST_F(EffectsTest, EveryEffectOfAUnitEnds) {
  const std::vector<Ref<BaseBattleUnitParticleEffect>> effects = {Units.LaunchRadioCarHide({}),
                                                                  Units.LaunchRadioCarExplosion({}),
                                                                  Units.LaunchTurretHide({}),
                                                                  Units.LaunchTurretExplosion({}),
                                                                  Units.LaunchRocketExplosion({}, {}),
                                                                  Units.LaunchFlashbangExplosion({}, {}),
                                                                  Units.LaunchGrenadeExplosion({}, {}, "M61"),
                                                                  Units.LaunchToxicSmokeExplosion({}, {})};
  Run(10);
  for (const Ref<BaseBattleUnitParticleEffect>& effect : effects) {
    ASSERT_TRUE(effect);
    // Checked before the stop, so that an effect which never showed a particle can't pass as one
    // that ended.
    EXPECT_TRUE(effect->IsAnyParticleAlive()) << effect->Name();
    effect->StopParticlesSmoothly();
  }
  // The search leaves out inactive objects, so an empty result means that each effect has switched
  // itself off or is gone, within the ten seconds of RunUntil.
  RunUntil([] { return Object::FindAll<BaseBattleUnitParticleEffect>().empty(); });
}

TEST_F(EffectsTest, SmokeBlocksSightButNoBulletsUntilItStops) {
  const Ref<SmokeParticleEffect> smoke = Units.LaunchSmokeExplosion({}, {});
  // A line through the cloud at a height of 1.6, from x -9 to 9; the mask chooses the layers that
  // can stop it.
  const auto isBlocked = [](int mask = Physics::DefaultMask()) {
    return static_cast<bool>(Physics::Linecast({-9, 1.6f, 0}, {9, 1.6f, 0}, mask));
  };
  Run(2);
  // Right after the launch the view is still free; the smoke needs time before it blocks.
  EXPECT_FALSE(isBlocked());
  RunSeconds(5);
  EXPECT_TRUE(isBlocked());
  // The same line passes with this mask, so the block hangs on the layer. The literal is too large
  // for an int and therefore unsigned, hence the cast.
  EXPECT_FALSE(isBlocked(static_cast<int>(0xFFDFFCEB)));
  smoke->StopParticlesSmoothly();
  Run(2);
  EXPECT_FALSE(isBlocked());

  // It doesn't outlast the battle's scene.
  WriteAsset("Scenes/Empty.scene", R"({"roots": []})");
  Scenes::Load("Empty");
  Run(2);
  // The smoke is back in its pool and wasn't lost with the old scene.
  EXPECT_EQ(Idle("ExploM18_BATTLEUNIT"), 1);
}

TEST_F(EffectsTest, AGasCloudStopsHissingBitByBit) {
  const Ref<ToxicSmokeParticleEffect> cloud = Units.LaunchToxicSmokeExplosion({}, {});
  cloud->PlayActionAudioSource();
  const Ref<AudioSource> hiss = Object::FindByName("Action")->Get<AudioSource>();
  RunSeconds(0.5f);
  // Later volumes are compared with this one, so the test doesn't depend on how loud the hiss is
  // set.
  const float before = hiss->Volume();
  cloud->StopActionAudioSource();
  RunSeconds(0.7f);
  EXPECT_LT(hiss->Volume(), before * 0.7f);
  // Quieter but still playing: the sound fades and isn't cut off. It may stop only below a tenth
  // of its volume.
  EXPECT_TRUE(hiss->IsPlaying());
  RunUntil([&] { return !hiss->IsPlaying(); });
  EXPECT_LT(hiss->Volume(), before * 0.1f);
}

TEST_F(EffectsTest, FlamesStandOnTheGroundAndWaitForTheirSound) {
  // The ground fills y from -1.5 to -0.5. The fire is launched above it at 0, so the flames must
  // come down to 0.15 above its top: -0.5 + 0.15 = -0.35.
  Make(R"({"position": [0, -1, 0], "BoxCollider.Size": [2, 1, 2]})");
  const Ref<FireGrenadeExplosionEffectView> fire = Units.LaunchFireGrenadeExplosion({}, Vec3::Right());
  const std::vector<Ref<ParticleSystem>> flames = fire->GetAllInDescendants<ParticleSystem>();
  ASSERT_THAT(flames, SizeIs(1));
  EXPECT_NEAR(flames[0]->Owner().Position().y, -0.35f, 0.01f);

  fire->PlayActionAudio();
  fire->StopParticlesSmoothly();
  fire->PlaySuppressingAudio();
  Run(3);
  EXPECT_FALSE(fire->IsAnyParticleAlive());
  // The flames are gone but the sound isn't, and the effect may return to its pool only when both
  // are over.
  EXPECT_TRUE(fire->IsPlaying());
  RunUntil([] { return Idle("ExploM14_BATTLEUNIT") == 1; });
}

TEST_F(EffectsTest, TheSoundOfAHitKnowsTheFirstOneAndTheHalfMark) {
  // The numbers are health before the hit, full health and damage. With 60 of 100, a damage of 11
  // leaves 49 and crosses the half, while 10 leaves exactly 50 and doesn't. At 49 the half was
  // passed earlier, so the mark isn't given again. Full health of 0 must give 0 percent and no
  // division by zero.
  EXPECT_TRUE(DamageSoundInfo(200, 200, 10).isfirstHit);
  EXPECT_TRUE(DamageSoundInfo(60, 100, 11).isHalfIndicatorMark);
  EXPECT_FALSE(DamageSoundInfo(60, 100, 10).isHalfIndicatorMark);
  EXPECT_FALSE(DamageSoundInfo(49, 100, 19).isHalfIndicatorMark);
  EXPECT_EQ(DamageSoundInfo(0, 0, 5).overallPlayerDamagedPercent, 0);
}

TEST_F(EffectsTest, DecorationsAndVolumesFollowTheOptions) {
  const ObjectRef map = Make(R"({"AdditionalEffectManager.managedEffects": [{"EffectObject": "Leaves"}], "children": [
    {"name": "Leaves"}, {"name": "Music", "AudioSource": {"Clip": "Sounds/Ringing", "Loop": true},
      "AudioSourceVC": {"SoundType": "music", "_volumePercent": 0.5}}]})");
  const Ref<AudioSource> music = map->GetInDescendants<AudioSource>();
  OptionsManager::SetQualityLevelIndex(2);
  Run();
  EXPECT_TRUE(map->Child("Leaves")->ActiveSelf());
  EXPECT_FLOAT_EQ(music->Volume(), 0.25f);
  OptionsManager::SetQualityLevelIndex(1);
  OptionsManager::SetSoundVolumeEffect(0);
  Run();
  EXPECT_FALSE(map->Child("Leaves")->ActiveSelf());
  // At volume 0 the source has to stop, not to play on unheard.
  EXPECT_FALSE(music->IsPlaying());
}

TEST_F(EffectsTest, AFadeIsEvenOrSlowsDown) {
  const ObjectRef thing =
      Make(R"({"MeshRenderer": {}, "MapEffects.AlphaTween": {}, "Rotator.speedVector": [0, 2, -5]})");
  const Ref<MapEffects::AlphaTween> fade = thing->Get<MapEffects::AlphaTween>();
  for (const auto& [isEven, alpha] : {std::pair(true, 0.5f), std::pair(false, 0.467f)}) {
    fade->Launch(1, 0, 1, isEven);
    // 25 frames of 0.02 seconds are half of the fade's one second. The even fade from 1 to 0 is
    // then at 0.5; the other one is quicker at first and already at 0.467.
    Run(25);
    EXPECT_NEAR(thing->Get<Renderer>()->Material()->MainColour().a, alpha, 0.005f);
  }
  // Both rounds together make 50 frames, and 50 * 2 = 100 about y. The -5 for z must have no
  // effect.
  EXPECT_EQ(thing->Angles(), Vec3(0, 100, 0));
  fade->Launch(1, 1, 1);
  // From 1 to 1 there is nothing to fade, so it is finished before any frame runs.
  EXPECT_TRUE(fade->Finished());
}

TEST_F(EffectsTest, LightningBendsItsOwnCopyOfTheMesh) {
  const ObjectRef bolt = Make(R"({"MeshRenderer": {"Shape": "Sphere", "Size": [2, 0.1, 0.1]}, "MomentLightning": {}})");
  // Kept from before the first frame, as the renderer has another mesh afterwards. Bending this
  // one would bend it for all who share it.
  const Ref<Mesh> shared = bolt->Get<MeshRenderer>()->SharedMesh();
  const std::vector<Vec3> straight = shared->Vertices();
  Run(2);
  EXPECT_EQ(shared->Vertices(), straight);
  EXPECT_NE(bolt->Get<MeshRenderer>()->SharedMesh()->Vertices(), straight);
}

}  // namespace

/*
 * Runs particles, trails, levels of detail and decals over simulated time and checks their state
 * between frames. Particle systems are built stopped, started by hand and then watched through the
 * end of emission and the death of their last particle. Questions to a system include those below
 * it unless false is passed. The decal test uses a component that notes the colliders each landing
 * may choose from.
 */
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/Decal.h"
#include "engine/render/Lines.h"
#include "engine/render/LodGroup.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Particles.h"
#include "tests/support/Support.h"

using namespace engine;

namespace {

class RenderEffectsTest : public test::EngineTest {
 protected:
  static Ref<ParticleSystem> MakeParticles(float duration, float lifetime) {
    const Ref<Object> object = Object::Create("Effect");
    // The object is off while it is set up, so that by its first activation the system already
    // knows not to play by itself.
    object->SetActive(false);
    const Ref<ParticleSystem> particles = object->Add<ParticleSystem>();
    particles->SetPlaysWhenActivated(false);
    particles->SetDuration(duration);
    particles->SetLifetime(lifetime);
    object->SetActive(true);
    return particles;
  }
};

TEST_F(RenderEffectsTest, ParticlesLiveAsLongAsTheLastOne) {
  const Ref<ParticleSystem> particles = MakeParticles(1, 0.5f);
  EXPECT_FALSE(particles->IsAlive());
  particles->Play();
  // It has to count as alive while ParticleCount is still 0, or whoever polls IsAlive would take
  // it for finished.
  EXPECT_TRUE(particles->IsAlive()) << "an effect would return to its pool before it began";
  EXPECT_TRUE(particles->IsPlaying());
  EXPECT_EQ(particles->ParticleCount(), 0);
  RunSeconds(0.9f);
  EXPECT_GT(particles->ParticleCount(), 0);
  EXPECT_TRUE(particles->IsEmitting());
  // Now at 1.1 s: emission ended at 1, but a particle born just before that lives until nearly
  // 1.5. At 1.6 s all are gone.
  RunSeconds(0.2f);
  EXPECT_FALSE(particles->IsEmitting());
  EXPECT_TRUE(particles->IsAlive());
  RunSeconds(0.5f);
  EXPECT_FALSE(particles->IsAlive());
  EXPECT_FALSE(particles->IsPlaying());
  particles->Play();
  EXPECT_TRUE(particles->IsAlive());
  RunSeconds(0.9f);
  // Playing again must start from time zero with nothing left over that holds emission back.
  EXPECT_GT(particles->ParticleCount(), 0) << "as the first time";
}

TEST_F(RenderEffectsTest, LoopingParticlesLiveUntilStopped) {
  const Ref<ParticleSystem> particles = MakeParticles(0.3f, 0.4f);
  particles->SetLooping(true);
  particles->Play();
  RunSeconds(2);
  EXPECT_TRUE(particles->IsEmitting());
  // The time wraps at the duration instead of growing to 2.
  EXPECT_LE(particles->Time(), 0.3f);
  particles->StopEmitting();
  EXPECT_TRUE(particles->IsAlive());
  // The last particles live 0.4 s after the stop, so 0.5 s is enough. StopAndClear below needs no
  // time at all.
  RunSeconds(0.5f);
  EXPECT_FALSE(particles->IsAlive());
  particles->Play();
  RunSeconds(0.2f);
  particles->StopAndClear();
  EXPECT_FALSE(particles->IsAlive());
}

TEST_F(RenderEffectsTest, ParticlesActOnTheSystemsBelow) {
  const Ref<ParticleSystem> smoke = MakeParticles(0.1f, 0.1f);
  const Ref<ParticleSystem> sparks = MakeParticles(1, 1);
  sparks->Owner().SetParent(smoke->Owner());
  smoke->Play();
  // Smoke is over after 0.1 + 0.1 = 0.2 s. Sparks was started through its parent and emits for 1
  // s, so it alone keeps the whole alive.
  RunSeconds(0.5f);
  EXPECT_FALSE(smoke->IsAlive(false));
  EXPECT_TRUE(smoke->IsAlive());
  // Switched off in the middle, as pools do; nothing is left when it comes back.
  smoke->Owner().SetActive(false);
  // Switching on doesn't restart anything, since MakeParticles turned that off. What is left would
  // thus be a remnant of the earlier run.
  smoke->Owner().SetActive(true);
  EXPECT_FALSE(smoke->IsAlive());
  EXPECT_EQ(sparks->ParticleCount(), 0);
}

TEST_F(RenderEffectsTest, EmitsByHandWhileStopped) {
  const Ref<ParticleSystem> flame = MakeParticles(5, 0.2f);
  flame->Emit(3);
  EXPECT_EQ(flame->ParticleCount(), 3);
  EXPECT_FALSE(flame->IsEmitting());
  RunSeconds(0.1f);
  // Still exactly three: time moves on for particles emitted by hand, but a stopped system adds
  // none of its own. Their lifetime of 0.2 s ends before the check at 0.3 s.
  EXPECT_EQ(flame->ParticleCount(), 3);
  RunSeconds(0.2f);
  EXPECT_FALSE(flame->IsAlive());
}

TEST_F(RenderEffectsTest, TrailFollowsAndFades) {
  const Ref<TrailRenderer> trail = Object::Create("Tracer")->Add<TrailRenderer>();
  trail->SetLength(0.2f);
  for (int i = 1; i <= 20; ++i) {
    trail->Owner().SetPosition({static_cast<float>(i), 0, 0});
    Run();
  }
  // 0.2 s of 20 ms each, and the one at its age's border.
  EXPECT_NEAR(trail->PointCount(), 10, 1);
  // The point at 12 is 8 frames or 0.16 s old and still counts; the one at 5 is 15 frames or 0.3 s
  // old and must have left the bounds.
  EXPECT_TRUE(trail->WorldBounds().Contains({12, 0, 0}));
  EXPECT_FALSE(trail->WorldBounds().Contains({5, 0, 0}));
  trail->Clear();
  EXPECT_EQ(trail->PointCount(), 0);
}

TEST_F(RenderEffectsTest, LevelOfDetailFollowsTheDistance) {
  const Ref<Camera> camera = Object::Create("Camera")->Add<Camera>();
  camera->Owner().SetTag("MainCamera");
  camera->SetFieldOfView(90);
  const Ref<Object> model = Object::Create("Model");
  std::vector<LodLevel> levels;
  for (const float height : {0.5f, 0.1f}) {
    const Ref<MeshRenderer> renderer = Object::CreateChild(model, "lod")->Add<MeshRenderer>();
    levels.push_back({height, 0, {renderer}});
  }
  const Ref<LodGroup> group = model->Add<LodGroup>();
  group->SetLevels(levels);
  // A cube of 1 m fills 1 / (2 x distance) of the height.
  const struct {
    float Distance;
    // By that formula 0.9 m gives 0.56, above 0.5; 2 m gives 0.25 and 4.9 m gives 0.102, both
    // above 0.1; 6 m gives 0.083, below the last level, so -1 stands for none.
    int Level;
  } cases[] = {{0.9f, 0}, {2, 1}, {4.9f, 1}, {6, -1}};
  for (const auto& c : cases) {
    model->SetPosition({0, 0, c.Distance});
    Run();
    EXPECT_EQ(group->CurrentLevel(), c.Level) << c.Distance;
    for (int i = 0; i < 2; ++i) {
      // With level -1 this expects both renderers to be hidden.
      EXPECT_EQ(levels[static_cast<std::size_t>(i)].Renderers[0]->IsHiddenByLevel(), i != c.Level);
    }
  }
  group->ForceLevel(0);
  // Forcing takes effect at once, without a Run. Disabling the group likewise releases the
  // renderers it had hidden.
  EXPECT_EQ(group->CurrentLevel(), 0);
  group->SetEnabled(false);
  EXPECT_FALSE(levels[1].Renderers[0]->IsHiddenByLevel());
}

TEST_F(RenderEffectsTest, AnEffectPlaysAsLongAsAnyOfItsParts) {
  const Ref<ParticleSystem> flash = MakeParticles(0.1f, 0.1f);
  MakeParticles(2, 0.5f)->Owner().SetParent(Ref<Object>(flash->Owner()));
  flash->Play();
  RunSeconds(1);
  // The flash itself ended after 0.2 s, while its child emits for 2 s. The calls without an
  // argument therefore have to answer for both.
  EXPECT_FALSE(flash->IsPlaying(false));
  EXPECT_TRUE(flash->IsPlaying());
  EXPECT_TRUE(flash->IsEmitting());
}

// Subscribes as late as a component can, and writes down what the mark could land on.
class CandidateList : public Component {
 public:
  std::vector<std::string> Names;

 protected:
  // The decal must not choose its collider before this has run, or the first landing would go by
  // without being noted.
  void OnStarted() override { Get<Decal>()->OnCandidates.Add(this, &CandidateList::Note); }

 private:
  void Note(std::vector<Ref<Collider>>& candidates) {
    for (const Ref<Collider>& candidate : candidates) {
      Names.push_back(candidate->Owner().Name());
    }
  }
  COMPONENT(CandidateList, Component)
  FIELDS()
};
REGISTER(CandidateList)

TEST_F(RenderEffectsTest, ADecalWaitsForItsFilterAndLandsAnewWhereItIsUsedAgain) {
  for (const auto& [name, x] : {std::pair("Left", -5.0f), {"Right", 5.0f}}) {
    const Ref<Object> wall = Object::Create(name);
    wall->SetPosition({x, 0, 0});
    wall->Add<MeshRenderer>()->SetShape(Shape::Box, Vec3::One());
    wall->Add<BoxCollider>();
  }
  const Ref<Object> mark = Object::Create("Mark");
  // On the front face of the left wall, a 1 m cube around z = 0. The walls stand 10 m apart, so a
  // landing finds one of them.
  mark->SetPosition({-5, 0, -0.5f});
  mark->Add<Decal>();
  const Ref<CandidateList> list = mark->Add<CandidateList>();
  Run(3);
  mark->SetActive(false);
  mark->SetActive(true);
  // Moved after it was switched on again, as a pool would do. Landing right at activation would
  // note Left a second time.
  mark->SetPosition({5, 0, -0.5f});
  Run(3);
  mark->SetPosition({-5, 0, -0.5f});
  Run(3);
  // One entry per landing although three frames pass each time. The last comes from a move alone,
  // without switching off.
  EXPECT_THAT(list->Names, testing::ElementsAre("Left", "Right", "Left"));
}

}  // namespace

/*
 * Runs the animation helpers against one small weapon set, whose clip library and state graph are
 * written as assets in the fixture's constructor. A test puts a ClipPlayer or an Animator on the
 * shared object, starts something, lets simulated time pass and then looks at a counter or flag
 * that a callback has changed. The times in the tests only make sense beside the clip lengths in
 * those assets.
 */
#include "foundation/AnimationExtension.h"

#include "engine/assets/Assets.h"
#include "tests/support/Support.h"

namespace {

using engine::Object;
using testing::ElementsAre;
using testing::IsEmpty;

class AnimationExtensionTest : public test::EngineTest {
 protected:
  AnimationExtensionTest() {
    // Idle loops over 1 second and Reload runs once for 0.5 seconds. Changing these keys shifts
    // the expected times and speeds in the tests below.
    WriteAsset("Weapon.clips", R"({
      "poses": {"Low": {"Bar": {"at": [0, 0, 0]}}, "High": {"Bar": {"at": [1, 0, 0]}}},
      "clips": {"Idle": {"loop": true, "keys": [[0, "Low"], [1, "Low"]]},
                "Reload": {"keys": [[0, "Low"], [0.5, "High"]]}}})");
    WriteAsset("Weapon.graph", R"({
      "clips": ["Weapon"],
      "parameters": {"Reload": "trigger", "ReloadSpeed": 1},
      "layers": [{"name": "Base", "entry": "Idle", "states": {"Idle": {}, "Reload": {"speed": "ReloadSpeed"}},
                  "ways": [["Idle", "Reload", "Reload", 0.1]]}]})");
    Bar = Object::Create("bar");
    Object::CreateChild(Bar, "Bar");
  }
  engine::Ref<engine::ClipPlayer> Player() {
    const engine::Ref<engine::ClipPlayer> player = Bar->Add<engine::ClipPlayer>();
    player->SetLibrary(engine::Assets::Load<engine::ClipLibrary>("Weapon"));
    return player;
  }
  engine::Ref<Object> Bar;
};

class Ear : public engine::EventTarget {
 public:
  int Heard = 0;
  void Hear() { ++Heard; }
};

TEST_F(AnimationExtensionTest, TellsWhenAQueuedClipHasFinished) {
  const engine::Ref<engine::ClipPlayer> player = Player();
  int ended = 0;
  AnimationExtension::CrossFadeAnimation(player, player, "Reload", [&] { ++ended; });
  // Reload lasts 0.5 seconds, so the callback is still due at 0.4 and has come by 0.7, once only.
  RunSeconds(0.4f);
  EXPECT_EQ(ended, 0);
  RunSeconds(0.3f);
  EXPECT_EQ(ended, 1);
}

TEST_F(AnimationExtensionTest, CallsListenersWhenAClipPassesTheirTime) {
  const engine::Ref<engine::ClipPlayer> player = Player();
  Ear ear;
  Ear other;
  for (Ear* target : {&ear, &other}) {
    // Both targets ask for the same time in the same clip. The second request is refused with an
    // error, so the clip keeps one event and only the first target hears it.
    AnimationExtension::AddAnimationFrameListener(player, target, &Ear::Hear, "Reload", 0.3f);
  }
  EXPECT_THAT(TakeErrors(), ElementsAre("Already contained in time line events"));
  EXPECT_EQ(player->Clip("Reload")->Events().size(), 1u);
  player->Play("Reload");
  RunSeconds(1);
  EXPECT_EQ(ear.Heard, 1);
  EXPECT_EQ(other.Heard, 0);

  AnimationExtension::RemoveAnimationFrameListener(player, &ear, &Ear::Hear, "Reload", 0.3f);
  // Sending the time by hand, without playing the clip, shows that the broadcaster itself has let
  // go of the listener.
  Bar->Get<AnimationExtension::Broadcaster>()->Broadcast(0.3f);
  EXPECT_EQ(ear.Heard, 1);
  EXPECT_THROW(AnimationExtension::AddAnimationFrameListener(player, &ear, &Ear::Hear, "None", 0),
               engine::NullReference);
}

TEST_F(AnimationExtensionTest, AStateLastsAsLongAsItIsTold) {
  const engine::Ref<engine::Animator> animator = Bar->Add<engine::Animator>();
  animator->SetGraph(engine::Assets::Load<engine::AnimatorGraph>("Weapon"));
  ASSERT_THAT(TakeErrors(), IsEmpty());
  EXPECT_EQ(AnimationExtension::GetCurrentSingleClipLenght(animator, 0), 1);
  // No transition is under way, so there is no next clip and the helper gives 0.01 instead of
  // zero.
  EXPECT_EQ(AnimationExtension::GetNextSingleClipLenght(animator, 0), 0.01f);

  bool entered = false;
  // The speed is the clip's length divided by the wanted one: 0.5 / 2 = 0.25, which is checked
  // after the trigger.
  animator->StartRoutine(
      AnimationExtension::SetParameterAfterAnimationEngageEnumerator(animator, "Reload", 0, "ReloadSpeed", 2));
  animator->StartRoutine(AnimationExtension::AfterAnimationEngage(animator, "Reload", 0, [&] { entered = true; }));
  RunSeconds(0.2f);
  EXPECT_FALSE(entered);
  animator->SetTrigger("Reload");
  Run(3);
  EXPECT_TRUE(entered);
  EXPECT_EQ(animator->GetFloat("ReloadSpeed"), 0.25f);

  // Already there: at once.
  RunSeconds(1);
  entered = false;
  animator->StartRoutine(AnimationExtension::AfterAnimationEngage(animator, "Reload", 0, [&] { entered = true; }));
  EXPECT_TRUE(entered);
}

}  // namespace

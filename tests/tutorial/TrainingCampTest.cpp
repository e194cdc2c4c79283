/*
 * Checks the training camp's content against the code that runs on it: the last step of the route
 * against the mark in its template, the shooting target's fall and rise, and the HUD parts that
 * are kept, destroyed or switched off for the tutorial. The fixture sets the client up on the
 * content folder, and the tests load or clone templates from there, so a change to a template can
 * fail them as well as a change to the code.
 */
#include "client/Setup.h"
#include "engine/assets/Assets.h"
#include "engine/ui/Tween.h"
#include "foundation/PoolWrapper.h"
#include "tests/support/Support.h"
#include "tutorial/TutorialRout.h"
#include "tutorial/battle/HUDTutorialLayout.h"
#include "tutorial/battle/TargetView.h"

namespace {

using namespace engine;
using Tutorial::TutorialRout;

class TrainingCampTest : public test::EngineTest {
 protected:
  TrainingCampTest() { client::SetUp("content"); }
};

TEST_F(TrainingCampTest, TheRouteEndsAtTheMark) {
  const int last = TutorialRout::DataCount() - 1;
  EXPECT_EQ(TutorialRout::GetPosition(last),
            Assets::Load<Object>("Battle/GameTutorial")->Child("MoveTarget")->LocalPosition());
  EXPECT_EQ(TutorialRout::GetScale(last), Vec3::One());
}

TEST_F(TrainingCampTest, ARangeTargetFallsWithItsFifthHitAndRisesAgain) {
  PoolWrapper::Instance().Init();
  const Ref<Object> object = Clone(Assets::Load<Object>("Tutorials/RangeTarget"));
  const Ref<Battle::TargetView> target = object->Get<Battle::TargetView>();
  const Ref<RotationTween> swing = object->Get<RotationTween>();
  const Ref<Object> pointer = Object::FindByName("tutorial_target_pointer");
  const Ref<Collider> head = object->Child("Head")->Get<Collider>();
  EXPECT_EQ(target->GetNearTargetPoint({0, 2, 0})->collider, head);
  EXPECT_TRUE(target->isReachOneOfPart(head));
  EXPECT_FALSE(target->isReachOneOfPart(*pointer));

  // Hits 1 to 4 leave the pointer active. Hit 5 hides it and starts the swing, and hit 6 must
  // change nothing on a target that is already down.
  for (int hit = 1; hit <= 6; ++hit) {
    target->DamageTarget();
    EXPECT_EQ(pointer->ActiveSelf(), hit < 5);
    EXPECT_EQ(swing->Enabled(), hit >= 5);
  }
  target->RiseUpTarget();
  EXPECT_TRUE(pointer->ActiveSelf());
  EXPECT_FALSE(swing->IsForward());
  // All 5 are back although six hits were dealt.
  EXPECT_EQ(target->Lifes(), 5);
}

TEST_F(TrainingCampTest, AMarkerKeepsAPartOfTheHudOrHasItDestroyed) {
  using GameUI::Battle::HUD::Tutorial::HUDTutorialObject;
  const Ref<Object> hud = Clone(Assets::Load<Object>("Gui/Battle/HUD"));
  const Ref<Object> kept = hud->Child("Hits");
  const Ref<Object> destroyed = hud->Child("Medals");
  kept->Add<HUDTutorialObject>()->MustBeDisabledForTutor = false;
  destroyed->Add<HUDTutorialObject>()->MustBeDestroyedForTutor = true;
  // Aiming gets no marker here. Were it inactive from the start, the last check would prove
  // nothing.
  ASSERT_TRUE(hud->Child("Aiming")->ActiveSelf());

  GameUI::Battle::HUD::Tutorial::HUDTutorialLayout(hud).Prepare();
  // The destruction may wait for a frame; afterwards the Ref to the destroyed object tests false.
  Run();
  EXPECT_TRUE(kept->ActiveInHierarchy());
  EXPECT_FALSE(destroyed);
  EXPECT_FALSE(hud->Child("Aiming")->ActiveSelf());
}

}  // namespace

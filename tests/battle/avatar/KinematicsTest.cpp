/*
 * Checks the kinematics of the avatars: arms, chains, looks, fingers, hanging parts, constraints,
 * shared rotations, the sorting of movement and the reordering of skin bones. Most tests write a
 * small model as JSON, let Make turn it into objects, move a part and compare the poses after some
 * frames. The jobs of JobsCalculator and the movement states are called directly instead, without
 * a component in between.
 */
#include "battle/avatar/animation/AnimationUtilities.h"
#include "battle/avatar/appearance/SkinnedMeshBinder.h"
#include "battle/avatar/kinematics/BoneTransformWeight.h"
#include "battle/avatar/kinematics/ConstraintBind.h"
#include "battle/avatar/kinematics/InverseKinematics.h"
#include "battle/avatar/kinematics/LookAt.h"
#include "battle/avatar/kinematics/RotationGroup.h"
#include "battle/avatar/kinematics/SimulationJoint.h"
#include "engine/assets/Assets.h"
#include "engine/math/Scalars.h"
#include "tests/support/Support.h"

using namespace engine;

namespace {

class KinematicsTest : public test::EngineTest {
 protected:
  Ref<Object> Make(const std::string& text) {
    // The text is written under one fixed name and then loaded by it. No test here makes more than
    // one model.
    WriteAsset("Model.template", text);
    return Clone(Assets::Load<Object>("Model"));
  }
  void TearDown() override { EXPECT_THAT(TakeErrors(), testing::IsEmpty()); }
};

// Bones of 0.3 and 0.2 along z.
const std::string ARM = R"({"InverseKinematics": {}, "children": [
  {"name": "Upper", "field": "upperArm", "children": [{"name": "Fore", "position": [0, 0, 0.3], "field": "forearm",
    "children": [{"name": "Hand", "position": [0, 0, 0.2], "field": "hand"}]}]},
  {"name": "Elbow", "position": [0, -1, 0], "field": "elbow"},
  {"name": "Target", "rotation": [0, 40, 0], "field": "target"}]})";

TEST_F(KinematicsTest, AnArmReachesWhatItCanAndStaysWholeWhereItCannot) {
  const Ref<Object> arm = Make(ARM);
  const Ref<Object> hand = arm->Child("Upper/Fore/Hand");
  // Each pair is a target and the place that the hand reaches. The bones give at most 0.3 + 0.2 =
  // 0.5, so a target at 2 stops at 0.5. Folded they give at least 0.3 - 0.2 = 0.1, so one at 0.05
  // ends at 0.1.
  const std::pair<Vec3, Vec3> cases[] = {
      {{0.2f, 0.1f, 0.3f}, {0.2f, 0.1f, 0.3f}}, {{2, 0, 0}, {0.5f, 0, 0}}, {{0, 0, 0.05f}, {0, 0, 0.1f}}};
  for (const auto& [target, reached] : cases) {
    arm->Child("Target")->SetPosition(target);
    Run();
    EXPECT_LT(Distance(hand->Position(), reached), 0.015f) << target.x << " " << target.z;
    // The elbow object lies below the arm, so the joint has to bend down or stay level, but not
    // rise.
    EXPECT_LE(arm->Child("Upper/Fore")->Position().y, 0.001f);
    // The hand takes over the turn of the target even where it cannot reach it.
    EXPECT_NEAR(hand->Angles().y, 40, 0.01f);
  }
  const Vec3 before = hand->Position();
  // The target now lies in the shoulder itself and gives no direction to reach in, so the hand has
  // to stay where it was.
  arm->Child("Target")->SetPosition({});
  Run();
  EXPECT_EQ(hand->Position(), before);
}

TEST_F(KinematicsTest, AGripComesBackAsItWasKept) {
  const Ref<InverseKinematics> arm = Make(ARM)->Get<InverseKinematics>();
  arm->Target()->SetLocalPosition({1, 2, 3});
  arm->SetForearmOffsetRotation({10, -20, 30});
  // The grip is copied before the arm is disturbed, and ApplyData has to bring back the copy, not
  // the present state.
  const InverseKinematicsConfiguration grip("Rifle", *arm);
  arm->Target()->SetPose({}, {});
  arm->Elbow()->SetPosition({});
  grip.ApplyData(*arm);
  EXPECT_EQ(arm->Target()->LocalPosition(), Vec3(1, 2, 3));
  EXPECT_NEAR(arm->Target()->LocalAngles().y, 40, 0.01f);
  EXPECT_EQ(arm->Elbow()->LocalPosition(), Vec3(0, -1, 0));
  // The offset comes back in the range from 0 to 360, so the -20 is compared as 340.
  EXPECT_LT(Distance(arm->ForearmOffsetRotation(), Vec3(10, 340, 30)), 0.01f);
}

TEST_F(KinematicsTest, TheTwoBoneJobBringsTheEndToItsTarget) {
  const Ref<Object> arm = Make(ARM);
  // The component is switched off so that only the job moves the arm.
  arm->Get<InverseKinematics>()->SetEnabled(false);
  arm->Child("Upper/Fore")->SetLocalAngles({20, 0, 0});
  arm->Child("Target")->SetPosition({0.2f, 0.1f, 0.2f});
  JobsCalculator::IKSolveAnimation(SampledPose(0.02f), JointHandle(arm->Child("Upper")),
                                   JointHandle(arm->Child("Upper/Fore")), JointHandle(arm->Child("Upper/Fore/Hand")),
                                   SceneHandle(arm->Child("Target")));
  EXPECT_LT(Distance(arm->Child("Upper/Fore/Hand")->Position(), Vec3(0.2f, 0.1f, 0.2f)), 0.001f);
  // The side of 9 is too long for legs of 1 and 1: the cosine would be (1 + 1 - 81) / 2 and is
  // held at -1, which gives PI. Below, 0.5 is too short for legs of 2 and 1, the cosine would be
  // 1.19, and the angle is 0.
  EXPECT_FLOAT_EQ(JobsCalculator::TriangleAngle(9, Vec3::Up(), Vec3::Right()), PI);
  EXPECT_EQ(JobsCalculator::TriangleAngle(0.5f, Vec3::Up() * 2, Vec3::Right()), 0);
}

TEST_F(KinematicsTest, AChainTrailsItsRootAtItsOwnLengthAndSettles) {
  const Ref<Object> root = Make(ARM);
  root->Get<InverseKinematics>()->SetEnabled(false);
  std::vector<JointHandle> joints;
  std::vector<JobsCalculator::DumpingTransformJobInfo> infos;
  for (const char* path : {"Upper", "Upper/Fore", "Upper/Fore/Hand"}) {
    joints.emplace_back(root->Child(path));
    infos.push_back(JobsCalculator::DumpingTransformJobInfo::FromTransform(*root->Child(path)));
  }
  // With a count of 0 nothing is computed and only the present place of the hand is returned.
  const auto step = [&](int count) {
    for (const SampledPose pose(0.02f); count > 0; --count) {
      // The positions come first, because the rotations are then computed from the infos that this
      // call has updated.
      JobsCalculator::ComputeDampedPositions(pose, SceneHandle(root), infos, 0.2f, false);
      JobsCalculator::ComputeJointLocalRotations(pose, SceneHandle(root), joints, infos);
    }
    return root->Child("Upper/Fore/Hand")->Position();
  };
  root->Move({0.2f, 0, 0});
  // The root has moved by 0.2, and after one step the hand has made less than half of it. In the
  // end it is right behind the root again at the full length of 0.5.
  EXPECT_LT(step(1).x, 0.1f);
  EXPECT_LT(Distance(step(0), infos.back().position), 0.001f);
  EXPECT_LT(Distance(step(200), Vec3(0.2f, 0, 0.5f)), 0.001f);
}

TEST_F(KinematicsTest, DampedLooksTurnTheShortWayAndNeedATarget) {
  const Ref<Object> model = Make(R"({"children": [{"name": "Goal", "position": [-1, 0, 1]},
    {"name": "A", "LookAtDamped": {"_target": "../Goal", "_smooth": 0.3}},
    {"name": "B", "RotationDamping": {"target": "../Goal"}}, {"name": "C", "rotation": [0, 10, 0], "RotationDamping": {}}]})");
  Run(10);
  for (const char* name : {"A", "B"}) {
    // The goal lies at -45 degrees, that is 315. On the short way the angle goes down from 360, so
    // after a few frames it lies between 320 and 359; on the long way it would be a small positive
    // one.
    EXPECT_THAT(model->Child(name)->Angles().y, testing::AllOf(testing::Gt(320), testing::Lt(359))) << name;
  }
  RunSeconds(4);
  EXPECT_NEAR(model->Child("A")->Angles().y, 315, 0.1f);
  EXPECT_NEAR(model->Child("B")->Angles().y, 315, 0.1f);
  // C has no target and must keep the turn it was made with.
  EXPECT_NEAR(model->Child("C")->Angles().y, 10, 0.001f);
}

TEST_F(KinematicsTest, ALookJobRunsOnlyWhileItIsEnabled) {
  const Ref<Object> model =
      Make(R"({"template": "Characters/Soldier", "children": [{"name": "Goal", "position": [9, 0, 0]}],
    "@CATRigHead": {"LookAt": {"animator": "/", "lookTarget": "/Goal", "axis": "Up"}}})");
  const Ref<LookAt> look = model->GetInDescendants<LookAt>();
  Run(2);
  // The direction is not normalised: it is the whole way to the goal at x = 9.
  EXPECT_NEAR(look->Job()->lookDirection.x, 9, 0.2f);
  EXPECT_EQ(look->Job()->axis, Vec3::Up());
  look->SetEnabled(false);
  Run();
  EXPECT_EQ(look->Job(), nullptr);
}

TEST_F(KinematicsTest, AFingerCurlsWithItsSourceButForWhatIsLocked) {
  const Ref<Object> finger =
      Make(R"({"RotationGroup": {"_source": "", "_groupWorkingRange": [0, 80], "_groupTransform": [
      {"childTranform": "A", "Weight": 0.5}, {"childTranform": "B", "Weight": 1, "LockX": true, "LockY": true, "LockZ": true}]},
    "children": [{"name": "A"}, {"name": "B", "rotation": [5, 0, 0]}]})");
  const Ref<RotationGroup> group = finger->Get<RotationGroup>();
  group->Activate();
  // Half of the range from 0 to 80 is 40. A follows with its weight of 0.5 to 20, and B, with all
  // three axes locked, keeps its 5.
  group->SetSourceProgress(0.5f);
  Run();
  EXPECT_NEAR(finger->LocalAngles().x, 40, 0.01f);
  EXPECT_NEAR(finger->Child("A")->LocalAngles().x, 20, 0.01f);
  EXPECT_NEAR(finger->Child("B")->LocalAngles().x, 5, 0.01f);
}

TEST_F(KinematicsTest, ADanglingPartHangsAtItsLengthAndItsLagIsBounded) {
  const Ref<Object> model = Make(R"({"SimulationCanvas": {"joints": ["Strap"], "_smoothRate": 0.001}, "children": [
    {"name": "Hook"}, {"name": "Strap", "position": [0.5, 0, 0], "SimulationJoint": {"_target": "../Hook"}}]})");
  Run(400);
  // The strap starts 0.5 to the side of the hook and has to come to rest at the same length below
  // it.
  EXPECT_LT(Distance(model->Child("Strap")->Position(), Vec3(0, -0.5f, 0)), 0.01f);
  for (int frame = 0; frame < 20; ++frame) {
    model->Move({0.1f, 0, 0});
    Run();
  }
  // The model has moved by 2 in all, yet the velocity does not exceed this small bound.
  EXPECT_NEAR(model->GetInDescendants<SimulationJoint>()->Velocity().x, 0.175f, 0.001f);
}

TEST_F(KinematicsTest, ConstraintsKeepTheirOffsetAndTheirLastWeight) {
  const Ref<Object> model = Make(R"({"ConstrainGroup": {"Weight": 1}, "children": [
    {"name": "Bind"}, {"name": "Follower", "position": [0, 0, 1]}]})");
  const Ref<ConstrainGroup> group = model->Get<ConstrainGroup>();
  // The offset is taken here, while Bind is at the origin and Follower 1 in front of it. Turned by
  // 90 degrees with Bind, this 1 points along x, which puts Follower at 5 + 1 = 6.
  group->AddConstraint(model->Child("Follower"), model->Child("Bind"));
  model->Child("Bind")->SetPose({5, 0, 0}, Quat::FromAngles(0, 90, 0));
  group->SetBind(model->Child("Bind"));
  // The weight falls to 0 before the frame, yet Follower is expected at its full offset and not
  // back at its old place.
  group->SetWeight(0);
  Run();
  EXPECT_LT(Distance(model->Child("Follower")->Position(), Vec3(6, 0, 0)), 0.001f);
  EXPECT_EQ(group->GetBindInfo().TargetPath, "Bind");
  // The model has no path below itself, so its own name is used.
  EXPECT_EQ(ConstraintTargetInfo(model).TargetPath, model->Name());
}

TEST_F(KinematicsTest, AnAdditionalRotationIsSharedWithTheParents) {
  const Ref<Object> top = Make(R"({"children": [{"name": "A", "children": [{"name": "B", "BoneTransformWeight": {
    "weight": 0.25, "additionalRotation": [0, 8, 0], "invovledParentsLevel": 2}}]}]})");
  Run();
  // The shares fall by a quarter of the 8 degrees with each level: 6 for B, 4 for its parent and 2
  // for the top.
  EXPECT_NEAR(top->Child("A/B")->LocalAngles().y, 6, 0.02f);
  EXPECT_NEAR(top->Child("A")->LocalAngles().y, 4, 0.02f);
  EXPECT_NEAR(top->LocalAngles().y, 2, 0.02f);
}

TEST_F(KinematicsTest, MovementIsSortedByItsDirectionAndSpeed) {
  struct Case {
    Vec3 Velocity;
    float Turning;
    KeyState Kind;
    bool Walks;
  };
  // Speeds of 10 and 20 tell walking from running. Without any movement the turning decides: 50
  // walks, -120 runs to the left, and 3 is too little to count.
  for (const Case& c :
       {Case{{20, 0, 0}, 0, KeyState::RunStrafeRight, false}, Case{{10, 0, 0}, 0, KeyState::WalkStrafeRight, true},
        Case{{1, 0, -20}, 0, KeyState::RuningBack, false}, Case{{}, 50, KeyState::WalkStrafeRight, true},
        Case{{}, -120, KeyState::RunStrafeLeft, false}, Case{{}, 3, KeyState::Still, false}}) {
    AdaptiveAnimationControl::State state;
    // The state carries over from step to step, so it is given 20 steps to settle, and each case
    // starts with a new one.
    for (int i = 0; i < 20; ++i) {
      AdaptiveAnimationControl::CalculateAnimationState(0.1f, c.Turning * 0.1f, c.Velocity * 0.1f, *Object::Create(),
                                                        state);
    }
    EXPECT_EQ(state.keyState, c.Kind) << NameOf(c.Kind);
    EXPECT_EQ(state.walk, c.Walks) << NameOf(c.Kind);
  }
}

TEST_F(KinematicsTest, ReorderingAndRemovingBonesLeavesTheOtherVerticesOnTheirBones) {
  const Ref<SkinnedRenderer> skin =
      Make(R"({"template": "Characters/Soldier"})")->Child("Swat")->Get<SkinnedRenderer>();
  // Each vertex is named after the bone of its first weight, or left empty when that weight is 0.
  // Names survive a reordering of the bones, whereas indices do not.
  const auto bonesOfVertices = [&] {
    std::vector<std::string> names;
    for (const BoneWeight& vertex : skin->SharedMesh()->BoneWeights()) {
      names.push_back(vertex.Weights[0] > 0 ? skin->Bones().at(vertex.Bones[0])->Name() : "");
    }
    return names;
  };
  std::vector<std::string> expected = bonesOfVertices();
  SkinnedMeshBinder::Process(*skin, std::array<std::string_view, 2>{"CATRigHead", "CATRigLLeg1"});
  EXPECT_EQ(skin->Bones()[1]->Name(), "CATRigLLeg1");
  // The bones have changed places, so the indices in the vertices must have been changed with them
  // for the names to stay the same.
  EXPECT_EQ(bonesOfVertices(), expected);

  // Index 0 is the head after the reordering above. Its vertices lose their weight and become
  // empty, while the others must still find their own bones.
  SkinnedMeshBinder::RemoveBoneFromSkinning(*skin, std::array{0});
  std::ranges::replace(expected, "CATRigHead", "");
  EXPECT_EQ(bonesOfVertices(), expected);
}

}  // namespace

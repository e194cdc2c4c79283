/*
 * Checks parts of a weapon's look one at a time: laser dot, levels of detail, ammunition belt,
 * switched textures, filtered decals and flinching bones. A test builds a small scene from JSON
 * and then either calls the part directly, as it does with the laser sight, or runs frames and
 * lets the part work by itself. WeaponPartsTest is another name for the stage fixture, so an error
 * line that isn't taken fails these tests too.
 */
#include "battle/avatar/kinematics/BoneTransformWeight.h"
#include "battle/presentation/impacts/BoneShaker.h"
#include "battle/presentation/loaders/RuntimeTextureLoader.h"
#include "battle/presentation/weapon_parts/LODGroupInfo.h"
#include "battle/presentation/weapon_parts/LaserSightEffectController.h"
#include "battle/presentation/weapon_parts/MachineGunBelt.h"
#include "battle/presentation/weapon_parts/WeaponViewStateContext.h"
#include "engine/physics/Collider.h"
#include "engine/render/Decal.h"
#include "tests/battle/presentation/StageTest.h"

namespace {

using engine::Ref;
using engine::Vec3;
using WeaponPartsTest = test::StageTest;

TEST_F(WeaponPartsTest, ALaserDotGrowsWithTheRootOfTheDistanceAndHidesBehindAnOptic) {
  Make(R"({"tag": "MainCamera", "Camera": {}})");
  const ObjectRef wall = Make(R"({"position": [0, 0, 4.5], "BoxCollider.Size": [9, 9, 1]})");
  const ObjectRef laser = Make(R"({"template": "WeaponParts/Parts/Laser"})");
  const ObjectRef dot = laser->Child("Dot");
  const auto context = std::make_shared<WeaponViewStateContext>(WeaponViewStateContext{.IsfirstLook = true});
  LaserSightEffectController& sight = *laser->Get<LaserSightEffectController>();
  sight.Init(context);
  sight.UpdateEffect();
  const float near = dot->LocalScale().x;
  // The wall is 1 thick, so its front is at z 4, and the dot floats 0.015 before it.
  EXPECT_NEAR(dot->Position().z, 3.985f, 0.001f);
  EXPECT_FALSE(laser->Child("Beam")->ActiveSelf());

  // On its next weapon it doesn't take its last size for its own.
  sight.Init(context);
  // The front moves from z 4 to 16. Four times the distance has a root of 2, so the dot must
  // double.
  wall->SetPosition({0, 0, 16.5f});
  sight.UpdateEffect();
  EXPECT_NEAR(dot->LocalScale().x, 2 * near, 0.001f);

  // The sight was given this same context, so it sees both changes on its next update without
  // another Init.
  context->IsAim = true;
  context->UpdateAtachment(WeaponPart::Type::OPTIC, true);
  sight.UpdateEffect();
  EXPECT_FALSE(dot->ActiveSelf());
}

TEST_F(WeaponPartsTest, ALaserDotStaysOnTheCrosshairAndPassesWhatBulletsPass) {
  // The muzzle is turned by -6 about y, and the 6 in the context makes up for it, so the dot
  // belongs straight ahead of the eye.
  const ObjectRef eye =
      Make(R"({"tag": "MainCamera", "Camera": {}, "children": [{"name": "Muzzle", "rotation": [0, -6, 0]}]})");
  // Nearer than the big wall: a dot that stopped at smoke would be at about z 2.5.
  Make(R"({"position": [0, 0, 3], "layer": "Smoke", "BoxCollider.Size": [9, 9, 1]})");
  Make(R"({"position": [0, 0, 10], "BoxCollider.Size": [90, 90, 1]})");
  Make(R"({"position": [0, 0, -0.45], "BoxCollider.Size": [9, 9, 0.1]})");  // behind his back
  const ObjectRef laser = Make(R"({"template": "WeaponParts/Parts/Laser"})");
  LaserSightEffectController& sight = *laser->Get<LaserSightEffectController>();
  sight.Init(std::make_shared<WeaponViewStateContext>(true, Vec3(0, 6, 0), nullptr, eye->Child("Muzzle")));
  for (const float pitch : {0.0f, 30.0f, -30.0f}) {
    eye->SetAngles({pitch, 0, 0});
    sight.UpdateEffect();
    const Vec3 dot = laser->Child("Dot")->Position();
    // The front is at 9.5, and the gap of 0.015 is kept square to the wall. Along the line of
    // sight it would shrink to about 0.013 in z at a pitch of 30, which the tolerance doesn't
    // allow.
    EXPECT_NEAR(dot.z, 9.485f, 0.001f) << pitch;
    EXPECT_LT(AngleBetween(dot, eye->Forward()), 0.1f) << pitch;
  }
}

TEST_F(WeaponPartsTest, AForcedModelShowsOnlyItsBestLevelUntilItIsReset) {
  const ObjectRef model = Make(R"({"LodGroup.Levels": [{"Renderers": ["Fine"]}, {"Renderers": ["Rough"]}], "children": [
    {"name": "Fine", "MeshRenderer": {}}, {"name": "Rough", "MeshRenderer": {}}]})");
  const auto enabled = [&model] {
    return std::array{model->Get<engine::LodGroup>()->Enabled(),
                      model->Child("Fine")->Get<engine::Renderer>()->Enabled(),
                      model->Child("Rough")->Get<engine::Renderer>()->Enabled()};
  };
  LODGroupInfo levels(model);
  levels.ForceBest(true);
  // The group itself is off as well, or it would go on choosing levels by itself.
  EXPECT_THAT(enabled(), testing::ElementsAre(false, true, false));
  levels.ResetForce();
  // After the reset both renderers are on again, and the choice between them is the group's once
  // more.
  EXPECT_THAT(enabled(), testing::ElementsAre(true, true, true));
}

TEST_F(WeaponPartsTest, ABeltMarchesAlongAChainThatLagsBehind) {
  const ObjectRef gun = Make(R"({"Animator.Graph": "Animations/FirstLookWeapon",
    "Damping": {"animator": "", "JointSmooth": 0.2, "joints": ["A", "A/B", "A/B/C"]},
    "MachineGunBelt": {"trajectoryProvider": "", "bullets": ["Round"], "progress": 0.9},
    "children": [{"name": "Round"}, {"name": "A", "children": [
      {"name": "B", "position": [0, -1, 0], "children": [{"name": "C", "position": [0, -1, 0]}]}]}]})");
  Run(5);
  EXPECT_NEAR(gun->Child("Round")->Position().y, -0.3f, 0.01f);
  // The gun jumps by 1 at once, but the last joint of the chain has to trail: still below 0.8
  // after two frames, and there after four seconds.
  gun->SetPosition({1, 0, 0});
  Run(2);
  EXPECT_LT(gun->Get<Damping>()->Keys()[2].position.x, 0.8f);
  RunSeconds(4);
  EXPECT_NEAR(gun->Get<Damping>()->Keys()[2].position.x, 1, 0.05f);
}

TEST_F(WeaponPartsTest, ASwitchLoadsOnlyTexturesOfItsList) {
  const ObjectRef thing = Make(R"({"MeshRenderer": {},
    "RuntimeTextureSwitch": {"Folder": "Weapons/Skins/", "TextureID": "Plain", "textureIDList": "Moss,Dunes"}})");
  Run();
  // Id 0 is the texture it began with, and the list counts from 1, so 2 is "Dunes". Id 3 is past
  // the end of the list and must leave "Dunes" in place.
  for (const auto& [id, shown] : {std::pair(0, "Plain"), {2, "Dunes"}, {3, "Dunes"}, {0, "Plain"}}) {
    thing->Get<RuntimeTextureSwitch>()->Switch(id);
    // The texture is loaded on demand, so it gets a few frames to arrive.
    Run(3);
    EXPECT_EQ(thing->Get<engine::Renderer>()->Material()->MainTexture()->Name(), shown);
  }
}

TEST_F(WeaponPartsTest, AFilteredDecalKeepsOnlyItsReceiver) {
  const ObjectRef mark = Make(R"({"Decal": {}, "CandidateFilter.ExclusiveReceiver": "Door", "children": [
    {"name": "Wall", "BoxCollider": {}}, {"name": "Door", "BoxCollider": {}}]})");
  std::vector<Ref<engine::Collider>> candidates = mark->GetAllInDescendants<engine::Collider>();
  // The filter takes entries out of the list that it is handed, so the same vector is checked
  // afterwards.
  mark->Get<engine::Decal>()->OnCandidates(candidates);
  ASSERT_EQ(candidates.size(), 1u);
  EXPECT_EQ(candidates[0]->Name(), "Door");
}

TEST_F(WeaponPartsTest, ABoneFlinchesAndComesBack) {
  const ObjectRef bone = Make(R"({"BoneTransformWeight": {}, "BoneShaker": {}})");
  bone->Get<BoneShaker>()->ShakeBone();
  // The weight must have dropped almost to nothing after 18 frames, and be back at exactly 1 after
  // 25 more.
  Run(18);
  EXPECT_LT(bone->Get<BoneTransformWeight>()->Weight(), 0.1f);
  Run(25);
  EXPECT_EQ(bone->Get<BoneTransformWeight>()->Weight(), 1);
}

}  // namespace

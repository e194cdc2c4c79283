/*
 * Drives the camera shake controllers and the follow camera frame by frame and checks the angles
 * and places they reach. The shake tests start a shake and then let RunShake step the engine and
 * update the controller by hand while it keeps the peak. The follower tests place targets and
 * walls, run time and look at where the camera ends up. Smoothed motion is compared with a
 * tolerance, while a shake that is over must be at exactly zero.
 */
#include "battle/presentation/cameras/SmoothFollow.h"
#include "battle/presentation/shakes/CameraExternalShakeController.h"
#include "battle/presentation/shakes/CameraShakeController.h"
#include "battle/presentation/shakes/CustomShakeController.h"
#include "engine/input/Input.h"
#include "tests/battle/presentation/StageTest.h"

namespace {

using namespace engine;
using namespace testing;
using engine::Ref;

class CameraMotionTest : public test::StageTest {
 protected:
  // The largest pitch on the way.
  template <class Controller>
  static float RunShake(Controller& controller, int frames) {
    float largest = 0;
    for (int i = 0; i < frames; ++i) {
      Run();
      controller.UpdateController();
      // The sign is dropped, so a kick of -2 counts as 2.
      largest = std::max(largest, std::abs(controller.ShakeRotation().x));
    }
    return largest;
  }

  ObjectRef Rig = Make(R"({"template": "Characters/FirstLookCameras"})");
};

TEST_F(CameraMotionTest, AShotKicksTheViewWhichComesBack) {
  CameraShakeController& recoil = *Rig->Get<CameraShakeController>();
  CameraShakeParameters none;
  // Without the default shakes there is none.
  recoil.Shake(none, WeaponType::MACHINE_GUN);
  EXPECT_EQ(RunShake(recoil, 5), 0);

  // Both vectors of Spot are equal, so a random pick has no room and the peak is known beforehand.
  CameraShakeParameters kick{.Spot = {{-2, 0, 0}, {-2, 0, 0}},
                             .ParametersType = ShakeSettingType::Spot,
                             .ShakeReturn = 0.4f,
                             .LimitReturn = true};
  recoil.Shake(kick, WeaponType::MACHINE_GUN);
  EXPECT_NEAR(RunShake(recoil, 15), 2, 0.01f);
  recoil.Shake(kick, WeaponType::MACHINE_GUN);
  // The same kick fired again must peak below 0.6, against 2 for the first one, and 15 frames
  // later nothing of it may be left.
  EXPECT_LT(RunShake(recoil, 15), 0.6f);
  EXPECT_EQ(recoil.ShakeRotation(), Vec3());
}

TEST_F(CameraMotionTest, OtherWeaponsKickLikeAMachineGunAndRollsChangeSides) {
  WeaponsData::DefaultShakes defaults;
  defaults.Load();
  ASSERT_NE(defaults.Find(WeaponType::MACHINE_GUN), nullptr);
  // Find gives a pointer, so this asks for the very same entry and not for an equal copy.
  EXPECT_EQ(defaults.Find(WeaponType::FLAMER), defaults.Find(WeaponType::MACHINE_GUN));
  EXPECT_LT(defaults.Find(WeaponType::SHOT_GUN)->GetRandomVector().x,
            defaults.Find(WeaponType::MACHINE_GUN)->GetRandomVector().x);

  // The entry leaves the shared asset before the second Load, which then has to fall back on the
  // machine gun's.
  std::erase_if(WeaponsData::WeaponsCameraShakeDataAsset::Instance()->DefaultWeaponsData,
                [](const auto& kick) { return kick.wt == WeaponType::SNIPER_RIFLE; });
  WeaponsData::DefaultShakes poorer;
  poorer.Load();
  EXPECT_EQ(poorer.Find(WeaponType::SNIPER_RIFLE), poorer.Find(WeaponType::MACHINE_GUN)) << "as a new kind of gun";

  CameraShakeParameters roll{.Radius = {1, 2}, .ParametersType = ShakeSettingType::AngleRadius};
  // One object is asked three times: the sign must flip with each call, and times the expected
  // side each value lies between 1 and 2.
  for (const float side : {1.0f, -1.0f, 1.0f}) {
    EXPECT_THAT(roll.GetRandomVector().z * side, AllOf(Ge(1), Le(2)));
  }
}

TEST_F(CameraMotionTest, AnExplosionShakesByItsPower) {
  CameraExternalShakeController& shake = *Rig->Get<CameraExternalShakeController>();
  shake.ExplosionShake(2);
  const float far = RunShake(shake, 40);
  shake.ExplosionShake(6);
  EXPECT_GT(far, 0);
  // Power 6 is three times power 2, and the peak has to grow by the same factor.
  EXPECT_NEAR(RunShake(shake, 40), 3 * far, 0.001f);
  EXPECT_EQ(shake.ShakeRotation(), Vec3());
}

TEST_F(CameraMotionTest, APatternClimbsAndSettles) {
  CustomShakeController& recoil =
      *Make(R"({"CustomShakeController._recoilForce": 0.25})")->Get<CustomShakeController>();
  CameraShakeParameters ignored;
  recoil.Shake(ignored, WeaponType::NONE);
  recoil.Shake(ignored, WeaponType::NONE);
  // No frame has run yet: both shots add up at once.
  EXPECT_EQ(recoil.ShakeRotation(), Vec3(-2.25f, 0.1625f, 0));
  RunShake(recoil, 27);
  EXPECT_EQ(recoil.ShakeRotation(), Vec3());
}

TEST_F(CameraMotionTest, TheFollowerLooksPastTheVictimAndKeepsOutOfWalls) {
  const ObjectRef killer = Make(R"({"position": [20, 0, 0]})");
  const ObjectRef victim = Make("{}");
  const ObjectRef camera = Make(R"({"SmoothFollow": {}})");
  SmoothFollow& follow = *camera->Get<SmoothFollow>();
  follow.SetTargetImmidiate(killer, {0, 4, 4});
  // The camera is placed within the call, before any frame.
  EXPECT_EQ(camera->Position(), Vec3(20, 2, -4));
  // Looking through the present target at itself is refused with an error line, which must be
  // taken or TearDown fails.
  follow.SetTroughTarget(killer, {0, 4, 4});
  EXPECT_THAT(TakeErrors(), ElementsAre("Set trought target violation"));

  follow.SetTroughTarget(victim, {0, 4, 4});
  RunSeconds(3);
  // The line from the killer at x 20 through the victim at 0 goes on to -4, from where the camera
  // looks back along +x.
  EXPECT_LT(Distance(camera->Position(), {-4, 2, 0}), 0.05f);
  EXPECT_GT(camera->Forward().x, 0.99f);
  // The wall fills x from -3 to -2, between camera and victim. One frame later the camera has to
  // be on the victim's side, 0.25 off the wall: -2 + 0.25 = -1.75.
  Make(R"({"position": [-2.5, 2, 0], "BoxCollider.Size": [1, 4, 9]})");
  Run();
  EXPECT_NEAR(camera->Position().x, -1.75f, 0.05f);
}

TEST_F(CameraMotionTest, TheFollowerGoesAroundAWallThatHisTargetLeansOn) {
  const ObjectRef mate = Make("{}");
  const ObjectRef wall = Make(R"({"position": [0, 2, -1], "BoxCollider.Size": [9, 4, 1]})");
  const ObjectRef camera = Make(R"({"SmoothFollow": {}})");
  camera->Get<SmoothFollow>()->SetTargetImmidiate(mate, {0, 4, 4});
  RunSeconds(3);
  // The wall fills z from -1.5 to -0.5 and so cuts off the wanted place at z -4. Either side will
  // do, hence the abs.
  EXPECT_GT(std::abs(camera->Position().x), 3);
  EXPECT_GT(camera->Position().z, -0.5f);
  wall->SetActive(false);
  RunSeconds(3);
  EXPECT_LT(Distance(camera->Position(), {0, 2, -4}), 0.1f);
}

TEST_F(CameraMotionTest, TheFollowerNeverLooksOutOfTheFloorBelowHisTarget) {
  const ObjectRef below = Make("{}");
  const ObjectRef above = Make(R"({"position": [0, 5, 0]})");
  // The slab fills y from 4 to 5: one target is under it, the other stands on its top.
  Make(R"({"position": [0, 4.5, 0], "BoxCollider.Size": [30, 1, 30]})");
  const ObjectRef camera = Make(R"({"SmoothFollow": {}})");
  camera->Get<SmoothFollow>()->SetTargetImmidiate(below, {0, 4, 4});
  Run(2);
  EXPECT_LT(camera->Position().y, 4);
  camera->Get<SmoothFollow>()->SetTarget(above, {0, 4, 4});
  // A single frame is given for the change of floors, so the camera can't glide slowly through the
  // slab.
  Run();
  EXPECT_GT(camera->Position().y, 5);
}

}  // namespace

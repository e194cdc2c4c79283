
/*
 * Checks the body of a remote player from its animation and sounds to its clothes, hit zones, rag
 * doll and return to the pool. The fixture takes a body from CharacterManager, dresses it, brings
 * it to life and lets frames pass. The tests then drive it through Move, Dress or the animator and
 * read the outcome from its renderers, bones, animator parameters and ray casts. A test ends with
 * an empty error list, so one that provokes an error has to take it itself.
 */
#include "battle/avatar/animation/ThirdLookPlayerAnimator.h"
#include "battle/avatar/appearance/FirstLookPlayerAppearance.h"
#include "battle/avatar/appearance/PlayerAppearance.h"
#include "battle/avatar/appearance/RimSettings.h"
#include "battle/avatar/kinematics/InverseKinematics.h"
#include "battle/avatar/players/CharacterManager.h"
#include "battle/avatar/players/ThirdLookBattlePlayer.h"
#include "battle/units/combat/PlayerBodyParts.h"
#include "data/config/Configuration.h"
#include "engine/assets/Assets.h"
#include "engine/audio/AudioSource.h"
#include "engine/physics/Physics.h"
#include "engine/render/SkinnedRenderer.h"
#include "foundation/GameLayers.h"
#include "foundation/PoolWrapper.h"
#include "foundation/SoundManager.h"
#include "network/realtime/battle/Keys.h"
#include "tests/support/Support.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// An empty list gives a table that is present but has no entries, which is how the tests dress him
// in nothing.
WearData Wears(const std::vector<KitWear>& wears) {
  WearData data(std::in_place);
  for (const KitWear& wear : wears) {
    // The count is read before the subscript adds the entry, so the keys run 0, 1, 2 in the order
    // of the list.
    Table& table = (*data)[static_cast<int>(data->Count())];
    table[TarskWearKeys::WearTypeID] = static_cast<std::int32_t>(wear.Type);
    table[TarskWearKeys::WearSystemName] = wear.SystemName;
  }
  return data;
}

// The real body of a remote player on a floor, without a battle around it.
class BodyTest : public test::EngineTest {
 protected:
  // The layers, the pool and the sounds are set up before the body is taken. Its first clothes and
  // its weapon are given here too, so each test starts from an armed, idle Swat in the default
  // skin.
  BodyTest() {
    GameLayers::SetUp();
    PoolWrapper::Instance().Init();
    SoundManager::Instance().Init();
    const Ref<Object> floor = Object::Create("Floor");
    // The floor is 1 thick and centred at -0.5, so its top lies at y = 0, and heights in the tests
    // are heights above the ground.
    floor->SetPosition({0, -0.5f, 0});
    floor->Add<BoxCollider>()->SetSize({100, 1, 100});

    _body = CharacterManager::GetRemotePlayer(GameLayers::IGNORE_PHYSICS, nullptr);
    _animator = _body->Get<ThirdLookPlayerAnimator>();
    _appearance = _body->Get<PlayerAppearance>();
    Dress({}, BattleTeam::Swat);
    _animator->Resurect();
    _animator->SetWeapon("MG_Any");
    _body->Get<Animator>()->Play("MG_Any.Idle");
    Run();
  }
  // Taking the errors also empties the list, so those that a test has already taken do not fail it
  // here.
  void TearDown() override { EXPECT_THAT(TakeErrors(), IsEmpty()); }

  // Init hands over the wears and ChangeTeam picks the side. The loads need some frames to arrive,
  // so a check of the outcome comes after the five that run here.
  void Dress(const std::vector<KitWear>& wears, BattleTeam team) {
    _appearance->Init(Wears(wears));
    _appearance->ChangeTeam(team);
    Run(5);
  }
  // The meshes that show, and the accessories.
  std::vector<std::string> Shown() const {
    std::vector<std::string> names;
    for (const Ref<Renderer>& renderer : _body->GetAllInDescendants<Renderer>()) {
      // Renderers that are disabled, hidden by their level of detail or placed under "Info" are
      // left out, so the list holds just what can be seen of him.
      if (renderer->Enabled() && !renderer->IsHiddenByLevel() && !renderer->Owner().IsChildOf(_body->Child("Info"))) {
        const Ref<SkinnedRenderer> skin = renderer.As<SkinnedRenderer>();
        // A skinned mesh is named by its asset path, anything else by the parent of its object.
        // That is why a hat appears as "Storm(Clone)" and a skin as "Characters/Swat".
        names.push_back(skin ? skin->SharedMesh()->Path() : renderer->Owner().Parent()->Name());
      }
    }
    return names;
  }
  // The pitch is from 0 (up) to 1.
  void Move(const Vec3& velocity, float seconds, float yaw = 0, float pitch = 0.5f) {
    // Time goes in steps of 0.02 s, so a call with 0.02 makes exactly one. The frame runs before
    // the step's displacement and rotation are given, so the next frame is the first that runs
    // with them.
    for (float time = 0; time < seconds; time += 0.02f) {
      Run();
      _body->Move(velocity * 0.02f);
      _animator->SetPlayerRotation(yaw, pitch * static_cast<float>(Configuration::MoveRotationDataSendKoef()));
    }
  }
  float Parameter(const char* name) const { return _body->Get<Animator>()->GetFloat(name); }
  const Object& Bone(HumanBone bone) const { return *_animator->GetBodyPart(bone)->boneTransform; }

  Ref<Object> _body;
  Ref<ThirdLookPlayerAnimator> _animator;
  Ref<PlayerAppearance> _appearance;
};

TEST(PlayerMotionStateTest, OnlyCrouchingWalkingAndTheAirTravel) {
  PlayerMotionState state;
  for (const MotionStateType local : {MotionStateType::DEAD, MotionStateType::AIM, MotionStateType::MOVE,
                                      MotionStateType::STUNNED, MotionStateType::SHOOTING}) {
    // The result tells whether something changed: setting a state that is already set returns
    // false.
    EXPECT_TRUE(state.SetState(local, true));
    EXPECT_FALSE(state.SetState(local, true));
  }
  EXPECT_FALSE(state.SetState(MotionStateType::NONE, true));
  // The five states above are set by now, yet the byte is 0, so they stay local.
  EXPECT_EQ(state.ToByte(), 0);
  state.SetState(MotionStateType::CROUCH, true);
  state.SetState(MotionStateType::AIR, true);
  // Crouching and air together give 5, which is 1 + 4. The 3 read below is 1 + 2 and holds WALK
  // but not AIR, so AIR is the bit of 4.
  EXPECT_EQ(state.ToByte(), 5);
  EXPECT_TRUE(PlayerMotionState::ReadState(MotionStateType::WALK, 3));
  EXPECT_FALSE(PlayerMotionState::ReadState(MotionStateType::AIR, 3));
}

// ---- animation

TEST_F(BodyTest, TheLegsKeepTheirGaitBetweenWalkingAndRunning) {
  Move({0, 0, 2.5f}, 2);
  EXPECT_NEAR(Parameter("WalkRun"), 0, 0.01f);
  Move({0, 0, 5}, 2);
  // The same 2.5 that gave 0 from a standstill now has to leave WalkRun at 1, because he comes
  // from a run. The value depends on what went before and not just on the speed.
  Move({2.5f, 0, 0}, 4);
  EXPECT_NEAR(Parameter("WalkRun"), 1, 0.01f);
  // DeltaX is the sideways speed as a part of 6, here about 0.42.
  EXPECT_NEAR(Parameter("DeltaX"), 2.5f / 6, 0.02f);
  Move({}, 1);
  EXPECT_FALSE(_animator->IsInMotion());
}

TEST_F(BodyTest, HisFeetStandOnTheGroundWhileHeMoves) {
  constexpr float ON_GROUND = 0.12f;  // an ankle
  // The foot is the first child of the lower leg bone.
  const auto feet = [this] {
    return std::array{Bone(HumanBone::LeftLowerLeg).Child(0)->Position(),
                      Bone(HumanBone::RightLowerLeg).Child(0)->Position()};
  };
  for (const Vec3& velocity : {Vec3(0, 0, 5.6f), Vec3(0, 0, 4.4f), Vec3(0, 0, -4.4f), Vec3(4.4f, 0, 0),
                               Vec3(-4.4f, 0, 0), Vec3(4, 0, 4), Vec3(3.1f, 0, -3.1f), Vec3(0, 0, 2)}) {
    SCOPED_TRACE(testing::Message() << velocity.x << " " << velocity.z);
    // A second of rest makes each direction start from standing, and the half second after it lets
    // the gait settle before anything is measured.
    Move({}, 1);
    Move(velocity, 0.5f);
    float slid = 0;
    int stood = 0;
    for (int frame = 0; frame < 60; ++frame) {
      const auto before = feet();
      Move(velocity, 0.02f);
      const auto now = feet();
      for (std::size_t foot = 0; foot < 2; ++foot) {
        // A foot counts as standing when its mean height over the step is below ON_GROUND, so
        // single frames of touching down or lifting off may still count.
        if (before[foot].y + now[foot].y < 2 * ON_GROUND) {
          slid += Vec3(now[foot].x - before[foot].x, 0, now[foot].z - before[foot].z).Length();
          ++stood;
        }
      }
    }
    // There are 120 samples, two feet in 60 frames. Without this minimum a body that floats would
    // pass the check of the sliding with nothing measured.
    EXPECT_GT(stood, 12);
    // A standing foot may slide a sixth of the way that the body makes in the same time: at 5.6
    // that is about 0.019 for each counted step.
    EXPECT_LT(slid, velocity.Length() / 6 * 0.02f * static_cast<float>(stood));
  }
}

TEST_F(BodyTest, EachMoveIsHeardUntilHeDies) {
  Configuration::SetUseAnimationOnDeath(true);
  const auto isHeard = [this](const Vec3& velocity, float seconds) {
    bool heard = false;
    for (float time = 0; time < seconds; time += 0.02f) {
      Move(velocity, 0.02f);
      // Once a sound was heard the result stays true, so a short step sound in the middle of the
      // span is enough.
      heard = heard || _animator->AudioSource()->IsPlaying();
    }
    return heard;
  };
  for (const float seconds : {0.2f, 0.3f, 0.5f, 0.7f}) {
    // The pause before each strafe differs too, from 1.2 to 1.7 s, so the strafes do not start at
    // the same point of the idle time.
    Move({}, 1 + seconds);
    EXPECT_TRUE(isHeard({4.4f, 0, 0}, seconds)) << "a strafe of " << seconds << " s";
    // A second of standing lets the last step fade before silence is demanded.
    Move({}, 1);
    EXPECT_FALSE(isHeard({}, 1));
  }
  Move({0, 0, 5}, 1);
  _animator->Kill({0, 0, 900}, HumanBone::Head);
  Move({0, 0, 5}, 0.4f);  // his last moves arrive after his death
  // The moves that arrived after the death must not have started new steps, and two seconds are
  // enough to notice one.
  EXPECT_FALSE(isHeard({}, 2));
  _animator->Resurect();
  EXPECT_TRUE(isHeard({0, 0, 5}, 0.4f));
}

TEST_F(BodyTest, HeAimsWhereHeLooksWhileHisLegsStand) {
  // The target of the hand hangs on the weapon, so its parent gives the direction in which the
  // weapon points.
  const Ref<Object> weapon = _body->Get<InverseKinematics>()->Target()->Parent();
  _body->Get<Animator>()->SetBool("Aiming", true);
  for (const auto& [yaw, pitch] : {std::pair(15.0f, 0.0f), std::pair(-15.0f, -30.0f), std::pair(0.0f, 30.0f)}) {
    // Degrees become the range of Move: -30 gives 0.33, 0 gives 0.5 and 30 gives 0.67. A positive
    // pitch looks down, in Move as in the quaternion below.
    Move({}, 1, yaw, pitch / 180 + 0.5f);
    EXPECT_LT(AngleBetween(weapon->Forward(), Quat::FromAngles(pitch, yaw, 0) * Vec3::Forward()), 8)
        << yaw << " " << pitch;
  }
}

TEST_F(BodyTest, TheLeftHandCanBePutOnAGrip) {
  // The present forearm offset is handed back in the last argument, so the grip is applied without
  // changing it.
  _animator->LeftIK()->SetEnabled(true);
  _animator->ApplyGripSettings({{-0.03f, 0, 0.1f}, {}}, {-0.5f, 0.9f, 0.1f},
                               _animator->LeftIK()->ForearmOffsetRotation());
  Run(2);
  EXPECT_LT(Distance(Bone(HumanBone::LeftLowerArm).Child(0)->Position(), _animator->LeftIK()->Target()->Position()),
            0.01f);
}

TEST_F(BodyTest, ShotsFindThePartThatTheyAimAtUntilHeIsHidden) {
  // The ray starts 5 behind him and goes forward. EMPTY stands both for a miss and for a collider
  // that is no body part.
  const auto zoneFromBehind = [](float x, float y) {
    const auto hit = Physics::Raycast({x, y, -5}, Vec3::Forward());
    const auto part = hit ? hit.Collider->Get<WeaponCalculation::BasePlayerBodyPart>() : nullptr;
    return part ? static_cast<PlayerHitZone>(part->HitZone()) : PlayerHitZone::EMPTY;
  };
  EXPECT_EQ(zoneFromBehind(0, 1.6f), PlayerHitZone::HEAD);
  EXPECT_EQ(zoneFromBehind(0, 0.95f), PlayerHitZone::NUTS);
  EXPECT_EQ(zoneFromBehind(-0.14f, 0.6f), PlayerHitZone::LEFT_LEG);
  EXPECT_EQ(zoneFromBehind(0.16f, 0.2f), PlayerHitZone::RIGHT_LEG);
  // The trunk is scanned in steps of 1 cm, so a gap between its colliders or a wrong zone would
  // show up with its height.
  for (float y = 1.08f; y < 1.4f; y += 0.01f) {
    EXPECT_EQ(zoneFromBehind(0, y), PlayerHitZone::BASE) << y;
  }
  _animator->Hide();
  // The scan above found BASE at this height, so EMPTY can only come from the hiding.
  EXPECT_EQ(zoneFromBehind(0, 1.3f), PlayerHitZone::EMPTY);
}

TEST_F(BodyTest, ARagDollFallsAwayFromTheShotFreezesAndStandsUpWhole) {
  const Vec3 head = Bone(HumanBone::Head).Position();
  const Vec3 knee = Bone(HumanBone::LeftLowerLeg).LocalPosition();
  _animator->Kill({0, 0, -2000}, HumanBone::UpperChest);
  // The two waits enclose the moment of freezing: the physics still runs after 4.9 s and has ended
  // after 5.1 s.
  RunSeconds(4.9f);
  EXPECT_TRUE(_animator->IsPhysicsEnabled());
  EXPECT_THAT(Bone(HumanBone::Head).Position().y, testing::AllOf(testing::Gt(0), testing::Lt(0.4f)));
  // The impulse points to -z, so the head has to land on that side, but not be flung further than
  // 3.
  EXPECT_THAT(Bone(HumanBone::Head).Position().z, testing::AllOf(testing::Gt(-3), testing::Lt(-0.5f)));
  RunSeconds(0.2f);
  EXPECT_FALSE(_animator->IsPhysicsEnabled());

  _animator->Resurect();
  Run(2);
  EXPECT_LT(Distance(Bone(HumanBone::Head).Position(), head), 0.03f);
  // The knee is compared in local coordinates and exactly, because the fall must not leave a joint
  // shifted against its parent.
  EXPECT_EQ(Bone(HumanBone::LeftLowerLeg).LocalPosition(), knee);
}

TEST_F(BodyTest, TheClipOfADeathFitsTheShot) {
  Configuration::SetUseAnimationOnDeath(true);
  // The larger component of the impulse picks the side: {10, 0, 900} falls to the front although x
  // is not 0. Impulses of 2600 and 3000 get a hard clip, those of 900 a plain one.
  const std::pair<Vec3, const char*> cases[] = {{{0, 0, -3000}, "death_hard_back"},
                                                {{10, 0, 900}, "death_front"},
                                                {{-900, 0, 10}, "death_left"},
                                                {{2600, 0, 0}, "death_hard_right"}};
  for (const auto& [impulse, clip] : cases) {
    // The case before left him dead, so he is brought back before the next shot.
    _animator->Resurect();
    _animator->Kill(impulse, HumanBone::Head);
    RunSeconds(1);
    EXPECT_TRUE(_body->Get<Animator>()->Current(4).Is(clip)) << clip;
    EXPECT_LT(Bone(HumanBone::Head).Position().y, 0.5f) << clip;
    // A positive product means that the head lies on the side to which the impulse points.
    EXPECT_GT(Dot(Bone(HumanBone::Head).Position(), impulse), 0) << clip;
  }
}

// ---- appearance

TEST_F(BodyTest, HeWearsTheSkinOfHisSideAndHisOwnThings) {
  EXPECT_THAT(Shown(), ElementsAre("Characters/Swat"));
  Dress({{JexWearType::Shirts, "Winter"},
         {JexWearType::Hats, "Storm"},
         {JexWearType::Masks, "StormMask"},
         {JexWearType::Heads, "Beard"}},
        BattleTeam::Swat);
  // The shirt takes the place of the mesh of his side, while the wear for the head adds nothing to
  // what shows.
  EXPECT_THAT(Shown(), testing::UnorderedElementsAre("Storm(Clone)", "StormMask(Clone)", "CharacterSkins/Winter"));
  EXPECT_EQ(_appearance->GetAccessoryNameThatAlreadyApply(JexWearType::Masks), "StormMask");
  _appearance->CleanAccessory(JexWearType::Masks);
  // No frame runs between the change and the check, so the mesh of the new side has to be there at
  // once. The hat stays, the shirt of the old side does not.
  _appearance->ChangeTeam(BattleTeam::Terror);
  EXPECT_THAT(Shown(), ElementsAre("Storm(Clone)", "Characters/Terror"));
  _appearance->Hide();
  EXPECT_THAT(Shown(), IsEmpty());
}

TEST_F(BodyTest, TheNextWearerGetsNothingOfTheLastOneNorOfHisLateLoads) {
  Dress({{JexWearType::Shirts, "Winter"}, {JexWearType::Hats, "Storm"}}, BattleTeam::Swat);
  // No frame runs after this Init, so its loads are still under way when the next wearer is
  // dressed and arrive during the frames of that Dress.
  _appearance->Init(Wears({{JexWearType::Shirts, "Harbour"}, {JexWearType::Hats, "Harbour"}}));
  Dress({}, BattleTeam::Swat);
  EXPECT_THAT(Shown(), ElementsAre("Characters/Swat"));
}

TEST_F(BodyTest, WearsThatAreMissingLeaveHimInTheDefault) {
  Dress({{JexWearType::Shirts, "Nothing"}, {JexWearType::Hats, "Nothing"}}, BattleTeam::Swat);
  EXPECT_THAT(Shown(), ElementsAre("Characters/Swat"));
  // Only the missing hat reports an error; the missing shirt falls back silently. Taking the error
  // here also keeps TearDown content.
  EXPECT_THAT(TakeErrors(), ElementsAre("Accessory model not found: Nothing at path: Accessories/Nothing"));
}

TEST_F(BodyTest, OnlyAShotInTheHeadKnocksTheHatOffAndHisNextLifeHasItBack) {
  Dress({{JexWearType::Masks, "StormMask"}, {JexWearType::Hats, "Recruit"}}, BattleTeam::Swat);
  const Ref<Object> hat = _body->GetInDescendants<PhysicsAccessory>()->Owner();
  // The same death is reported twice with different zones, so the zone alone decides whether the
  // hat comes off.
  _appearance->Kill(PlayerHitZone::BASE, {0, 0, -2000});
  EXPECT_TRUE(hat->IsChildOf(_body));
  _appearance->Kill(PlayerHitZone::HEAD, {0, 0, -2000});
  RunSeconds(4);
  EXPECT_LT(hat->Position().z, -1);
  EXPECT_NEAR(hat->Position().y, 0, 0.4f);
  _appearance->Resurrect(BattleTeam::Swat);
  // The positions are compared exactly: the hat has to sit on the bone again, not merely near it.
  EXPECT_EQ(hat->Position(), Bone(HumanBone::Head).Position());
}

TEST_F(BodyTest, TheBlinkOfASpawnEndsWithTheOwnRimAlsoWhenItIsBegunTwice) {
  const Ref<Material> skin = _appearance->CurrentSkin()->GetInDescendants<Renderer>()->Material();
  // The own value is read before the blink begins. The second Init comes while the rim is blinking
  // and must not take that passing value for the own one.
  const float own = skin->GetFloat("_RimPower");
  const Ref<RespawnShaderAnimator> blink = _body->Add<RespawnShaderAnimator>();
  blink->Init(1);
  RunSeconds(0.6f);
  blink->Init(1);
  RunSeconds(0.9f);
  // 1.5 s have passed since the first Init but 0.9 s since the second, so the second one has
  // started the whole second anew. It ends within the next 0.2 s.
  EXPECT_NE(skin->GetFloat("_RimPower"), own);
  RunSeconds(0.2f);
  EXPECT_EQ(skin->GetFloat("_RimPower"), own);
}

// Notes the names of the skin assets in the order in which they are handed over, so a test can see
// both what arrived and what did not.
struct Arms : IFirstLookSkinManager {
  void SetActiveSkin(SkinType) override {}
  void SetSkinAsset(SkinType, const Ref<FirstLookSkinAsset>& asset) override { Skins.push_back(asset->Name()); }
  std::vector<std::string> Skins;
};

TEST_F(BodyTest, HisOwnArmsWaitForTheirSkinAndFollowHisKit) {
  const Ref<FirstLookPlayerAppearance> appearance = Object::Create()->Add<FirstLookPlayerAppearance>();
  const auto arms = std::make_shared<Arms>();
  appearance->Init(Wears({{JexWearType::Pants, "StormTerror"}}), arms, nullptr);
  // Two sides are asked for before the skin is loaded. Only the later one leaves a name in the
  // list.
  appearance->ApplySkinAsset(SkinType::Swat);
  appearance->ApplySkinAsset(SkinType::Terror);
  EXPECT_THAT(arms->Skins, IsEmpty());
  Run(5);
  // Terror is asked for again before a frame runs, so this request leaves no trace in the list.
  appearance->ApplySkinAsset(SkinType::Swat);
  // The second kit has no pants, and the arms then get the default of the side, "Terror", rather
  // than keep those of the kit before.
  for (const WearData& kit : {Wears({{JexWearType::Pants, "HarbourTerror"}}), Wears({})}) {
    appearance->InitWear(kit);
    appearance->ApplySkinAsset(SkinType::Terror);
    Run(5);
  }
  EXPECT_THAT(arms->Skins, ElementsAre("StormTerror", "HarbourTerror", "Terror"));
}

// ---- the pool

TEST_F(BodyTest, ABodyThatWasGivenBackIsTakenAgain) {
  // The first body is still in use, so a second request has to give another one.
  EXPECT_NE(CharacterManager::GetRemotePlayer(GameLayers::IGNORE_PHYSICS, nullptr), _body);
  _body->Get<ThirdLookBattlePlayer>()->AddToPool();
  EXPECT_FALSE(_body->ActiveInHierarchy());
  EXPECT_EQ(CharacterManager::GetRemotePlayer(GameLayers::UI, nullptr), _body);
  EXPECT_TRUE(_body->ActiveInHierarchy());
  // The body is taken with another layer than the first time, and that layer has to reach the
  // bones as well.
  EXPECT_EQ(Bone(HumanBone::Head).Layer(), GameLayers::UI);
}

}  // namespace

/*
 * Plays the local player against puppets in a real team battle and checks movement, view, health,
 * death, weapons and the look of remote bodies. Input goes in through keys, stick, mouse and
 * fingers, or as messages from a puppet, and results are read from the controllers, animators and
 * bones after some frames have run. SetUp leaves both players spawned, the local one looking along
 * negative x. Time passes only when a helper runs frames, so the waits between an action and its
 * check are part of each test.
 */
#include "battle/avatar/animation/ThirdLookPlayerAnimator.h"
#include "battle/avatar/appearance/PlayerAppearance.h"
#include "battle/avatar/control/SoldierController.h"
#include "battle/core/BattleServerTimeManager.h"
#include "battle/presentation/effects/BattleEffectManager.h"
#include "battle/presentation/item_views/BaseItemViewController.h"
#include "battle/presentation/weapon_views/BaseWeaponViewController.h"
#include "battle/units/combat/BaseImpactController.h"
#include "battle/weapons/BattleWeapon.h"
#include "battle/weapons/ShotController.h"
#include "battle/weapons/controllers/BaseWeaponController.h"
#include "data/OptionsManager.h"
#include "data/config/Configuration.h"
#include "engine/animation/Animator.h"
#include "engine/core/App.h"
#include "engine/math/Scalars.h"
#include "engine/render/Camera.h"
#include "engine/text/Format.h"
#include "foundation/PoolWrapper.h"
#include "network/realtime/battle/CombatEvents.h"
#include "tests/support/BattleGameTest.h"

namespace {

using engine::Vec3;
using test::Puppet;
using testing::ElementsAre;
using testing::IsEmpty;

// The local player and one other in a real battle.
class PlayersTest : public test::BattleGameTest {
 protected:
  // The matches are set to twenty minutes because one test works through 72 pairs of actions in a
  // single battle.
  PlayersTest() : BattleGameTest({.Changes = {"modes/team/minutes=20"}}) {}

  void SetUp() override {
    Launch();
    // With aim assist or automatic shots on, the view and the weapon would act without the test's
    // input.
    OptionsManager::SetEnableAutoaim(false);
    OptionsManager::SetEnableAutoshot(false);
    _other = &CreateBattle(GameModeType::TEAM_DEATHMATCH);
    Spawn();
    Spawn(*_other);
    Face(270);
    RunSeconds(1);
  }

  void Face(float yaw) {
    // The target is nine metres from the camera at the camera's own height, so the view also comes
    // out level. Yaw 0 looks along z and 90 along x, towards the place where the other player
    // stands.
    LookAt(Me().Camera()->Owner().Position() + engine::Quat::FromAngles(0, yaw, 0) * Vec3(0, 0, 9));
  }
  static const MotorSettings& Settings() { return Me().SoldierController()->SoldierControlSettings().MotorSettings(); }
  // Over the next fifth of a second, as if he carried nothing.
  float Speed() {
    const Vec3 start = Me().SoldierController()->Position();
    const float since = engine::Time::Now();
    RunSeconds(0.2f);
    // Divides by the time that really passed, since whole frames may overshoot 0.2 seconds, and
    // then by the weapon's factor. With a factor of 0.9, a way of 0.9 m in 0.2 s is 4.5 m/s and
    // gives 5. Only the distance counts, so walking backwards is positive too.
    return Distance(Me().SoldierController()->Position(), start) / (engine::Time::Now() - since) /
           Me().WeaponController()->CurrentWeapon()->SpeedValue();
  }
  // The weapons whose models show.
  static std::vector<int> SlotsInHand(const Battle::IBattlePlayer& player) {
    std::vector<int> slots;
    for (const auto& weapon : player.WeaponController()->Weapons()) {
      // A weapon may have no view yet, or one that is hidden while an item is used; neither counts
      // as in hand.
      if (weapon->WeaponView() && weapon->WeaponView()->VisualState()) {
        slots.push_back(weapon->SlotIndex());
      }
    }
    return slots;
  }

  Puppet* _other = nullptr;
};

TEST_F(PlayersTest, TheStickAndTheKeysWalkRunAndSneak) {
  Player.Press("Joystick/Stick");
  Player.Slide("Joystick/Stick", {0, 130}, 0.06f);
  Run(3);
  EXPECT_NEAR(Speed(), Settings().Speed, 0.05f);
  // Full stick means walking at first, and running only once this delay has passed.
  RunSeconds(Configuration::RunOnDelay());
  EXPECT_NEAR(Speed(), Settings().RunSpeed, 0.05f);
  // Slides add up: 130 up and then 90 down leaves the stick 40 from its middle, which is a slow
  // walk forwards.
  Player.Slide("Joystick/Stick", {0, -90}, 0.06f);
  EXPECT_FALSE(Me().SoldierController()->IsRunning());
  EXPECT_THAT(Speed(), testing::AllOf(testing::Gt(1), testing::Lt(Settings().Speed * 0.7f)));
  Player.Lift("Joystick/Stick");
  EXPECT_NEAR(Speed(), 0, 0.01f);

  Player.SetKeys("s shift", true);
  Run(3);
  EXPECT_NEAR(Speed(), Settings().CrouchSpeed, 0.05f);
  Player.SetKeys("s shift", false);
  RunSeconds(1);
  // Once he stands still, the visible avatar must have caught up with the controller that moves
  // him.
  EXPECT_LT(Distance(Me().Owner().Position(), Me().SoldierController()->Position()), 0.01f);

  // A key goes on for longer than it takes to run, and he stays down all the same.
  GoTo(HERE);
  Player.Hold("c");
  Player.SetKeys("w", true);
  RunSeconds(Configuration::RunOnDelay() + 0.2f);
  EXPECT_NEAR(Speed(), Settings().CrouchSpeed, 0.05f);
  GoTo(HERE);
  // The same key gets him up again while w is still down, so the run can start. Going back to the
  // start first gives him the room for it.
  Player.Hold("c");
  RunSeconds(Configuration::RunOnDelay() + 0.2f);
  EXPECT_NEAR(Speed(), Settings().RunSpeed, 0.05f);
  Player.Tap("BottomRight/Aim");
  Player.WaitUntil([] { return Me().MotionState().Aim; }, "his sight is up");
  Run(2);
  EXPECT_FALSE(Me().SoldierController()->IsRunning());
}

TEST_F(PlayersTest, TheSimpleModelNeverGoesSlowerThanSneakingAndAHitStunsHim) {
  Configuration::SetMoveSimple(true);
  Configuration::SetStunningTime(600);
  Player.Press("Joystick/Stick");
  // A small push of 15 must already be faster than sneaking in this model, yet clearly slower than
  // a walk.
  Player.Slide("Joystick/Stick", {0, 15}, 0.06f);
  Run(3);
  EXPECT_THAT(Speed(), testing::AllOf(testing::Gt(Settings().CrouchSpeed), testing::Lt(Settings().Speed - 0.5f)));
  // 15 minus 145 puts the stick at 130 backwards, so only the stun can slow him now.
  Player.Slide("Joystick/Stick", {0, -145}, 0.06f);
  _other->Shoot(Me().ActorID());
  Player.WaitUntil([] { return Me().MotionState().Stunned; }, "he is stunned", 1);
  EXPECT_NEAR(Speed(), Settings().CrouchSpeed, 0.05f);
  // The first measurement takes 0.2 seconds and this wait another 0.5. That makes 0.7 seconds,
  // past the stun of 600 milliseconds.
  RunSeconds(0.5f);
  EXPECT_NEAR(Speed(), Settings().Speed, 0.05f);
}

TEST_F(PlayersTest, TheMouseTurnsHimOnlyWhileItIsCaught) {
  Player.SetKeys("alt", true);
  Run(2);
  // With alt down the mouse is free and this way must be lost. Were it kept for later, the turn
  // below would come to twice 24.3 degrees.
  Player.MoveMouse({200, 0});
  EXPECT_NEAR(Me().Owner().Angles().y, 270, 0.01f);
  Player.SetKeys("alt", false);
  Run(2);
  Player.MoveMouse({200, 200});
  Run();
  EXPECT_NEAR(Me().Owner().Angles().y, 294.3f, 0.5f);
  // Looking up makes the pitch negative, and angles are given from 0 to 360, so 24.3 degrees up
  // reads as 335.7.
  EXPECT_NEAR(Me().Camera()->Owner().Angles().x, 360 - 24.3f, 0.5f);
}

TEST_F(PlayersTest, TheOthersHearOfCrouchingAndJumpingAndOfNothingElse) {
  std::vector<int> heard;
  _other->Link.OnAnimationStateEvent.Add(_other, "",
                                         [&heard](const auto& event) { heard.push_back(event.State & ~2); });
  Player.Hold("a", 0.3f);
  Player.Tap("BottomRight/Crouch");
  RunSeconds(1);
  EXPECT_LT(Me().Camera()->Owner().LocalPosition().y, 1.4f);
  Player.Press("BottomRight/Jump");
  RunSeconds(0.4f);
  EXPECT_GT(Me().Owner().Position().y, 0.6f);
  Player.Lift("BottomRight/Jump");
  RunSeconds(1);
  // Crouching sets 1. The jump adds 4 and makes 5, then standing up takes the 1 away and leaves 4,
  // and landing gives 0. Walking sideways at the start must send nothing, or the list would be
  // longer.
  EXPECT_THAT(heard, ElementsAre(1, 5, 4, 0));
}

TEST_F(PlayersTest, AFingerOnTheRightTurnsHimAndHeCannotLookBeyondStraightUp) {
  const float turn = 100 * OptionsManager::MouseSensityX() * 0.006f;
  Player.Press("900,400");
  RunSeconds(0.2f);
  EXPECT_NEAR(Me().Owner().Angles().y, 270, 0.01f);
  Player.Slide("900,400", {100, 100});
  RunSeconds(0.2f);
  EXPECT_NEAR(Me().Owner().Angles().y, 270 + turn, 0.1f);
  // Orientation x runs from 0 for straight up to 1 for straight down over 180 degrees, with 0.5
  // level. A finger pitches half as far as it turns: for a turn of 18 degrees the pitch is 9, and
  // 0.5 becomes 0.45.
  EXPECT_NEAR(Me().SoldierController()->Orientation().x, 0.5f - turn / 2 / 180, 0.001f);
  // A second finger has its turn when the first is lifted, and doesn't make up for the way until then.
  Player.Press("1000,300");
  Player.Slide("1000,300", {200, 0});
  Player.Lift("900,400");
  Player.Slide("1000,300", {-100, 0});
  RunSeconds(0.2f);
  // The first finger turned him by 100 to the right. The second one's 200 came while it had to
  // wait and don't count, so its 100 back to the left bring him to 270 again.
  EXPECT_NEAR(Me().Owner().Angles().y, 270, 0.1f);
  Player.Lift("1000,300");
  for (int strokes = 0; strokes < 4; ++strokes) {
    Player.Drag("900,300", {0, 300});
  }
  // Compared exactly, because the value is held at its limit however far the strokes go on.
  EXPECT_EQ(Me().SoldierController()->Orientation().x, 0);
}

// A screen reports a finger more often than frames are drawn, and between them.
TEST_F(PlayersTest, ASwipeTurnsHimByAllOfItsWay) {
  constexpr float WAY = 200;
  constexpr float REPORTS = 120;  // a second
  const float turn = WAY * OptionsManager::MouseSensityX() * 0.006f;
  for (const float frame : {1 / 60.0f, 1 / 30.0f}) {
    for (const float seconds : {0.05f, 0.1f, 1.0f}) {
      for (const float begin : {0.0f, frame / 3, frame * 2 / 3}) {
        Face(270);
        // The queue is fed directly, so that reports can fall between frames at times of the
        // test's choosing.
        engine::InputQueue::FingerDown(1, {900, 400});
        int report = 1;
        // Six reports for the shortest swipe, 12 for the middle one and 120 for the longest.
        const int last = engine::ToInt(seconds * REPORTS);
        for (float now = frame; now < begin + seconds + 0.2f; now += frame) {
          // Hands over the reports due before this frame. At 30 frames a second several fall into
          // one frame, and the starting offset shifts where they are divided.
          for (; report <= last && begin + static_cast<float>(report) / REPORTS < now; ++report) {
            const engine::Vec2 place(900 + WAY * static_cast<float>(report) / static_cast<float>(last), 400);
            engine::InputQueue::FingerMoved(1, place);
            // The finger goes up in the same frame as its last move, and that last piece of the
            // way must still count.
            if (report == last) {
              engine::InputQueue::FingerUp(1, place);
            }
          }
          engine::Time::Test::RunFrame(frame);
        }
        const float turned = engine::AngleDifference(270, Me().Owner().Angles().y);
        // The same turn is expected for all 18 mixes of frame rate, duration and starting offset.
        EXPECT_NEAR(turned, turn, 0.1f) << frame << " " << seconds << " " << begin;
      }
    }
  }
}

TEST_F(PlayersTest, TheAimAssistHelpsOnlyWhileItIsOnAndHeCanSee) {
  const auto isDrawn = [this](bool blinded) {
    // The enemy stands at 90 degrees, so 87 aims just beside him. Only a pull by the aim assist
    // can take the view past 87.5, as nothing else turns it here.
    Face(87);
    for (int ticks = 0; ticks < 4; ++ticks) {
      if (blinded) {
        // Renewed before every wait of 0.2 seconds, so that he stays blind throughout.
        Me().ImpactUpdate(ImpactType::Blindness, 0, 0, 1);
      }
      RunSeconds(0.2f);
    }
    return Me().Owner().Angles().y > 87.5f;
  };
  EXPECT_FALSE(isDrawn(false));
  OptionsManager::SetEnableAutoaim(true);
  EXPECT_FALSE(isDrawn(true));
  // Lets the blindness pass before the last case, which needs clear sight.
  RunSeconds(1);
  EXPECT_TRUE(isDrawn(false));
}

TEST_F(PlayersTest, AnEnemyIsInHisWayOnlyWhileHeLives) {
  Face(90);
  Player.Hold("w", 1.6f);
  // A living enemy stops him short of the spot. Over the fallen one he must get at least a metre
  // beyond it, in only slightly more time.
  EXPECT_LT(Me().SoldierController()->Position().x, THERE.x);
  GoTo(HERE);
  Kill(*_other);
  RunSeconds(2);
  Screenshot("FallenEnemy");
  EXPECT_THAT(SlotsInHand(Body(*_other)), IsEmpty());
  EXPECT_LT(Body(*_other).ThirdLookMainAnimator()->GetBodyPart(HumanBone::Head)->boneTransform->Position().y, 0.5f);
  Face(90);
  Player.Hold("w", 1.8f);
  EXPECT_GT(Me().SoldierController()->Position().x, THERE.x + 1);
}

TEST_F(PlayersTest, HisBodyFallsInHisPlaceAndIsGoneWhenHeIsBack) {
  // The body that falls is a separate dummy, hidden while he lives.
  const engine::Ref<ThirdLookBattlePlayer> dummy = Me().DeathDummy();
  EXPECT_FALSE(dummy->PlayerAppearance()->IsVisible());
  Player.Hold("c");
  // Sets him alight again in each round, so that he surely dies burning and crouching, and death
  // and the return have to clear both.
  while (!Me().IsDead()) {
    Me().ImpactUpdate(ImpactType::Fire, 0, 0, 1);
    _other->Shoot(Me().ActorID());
    Run(5);
  }
  EXPECT_FALSE((*Me().ImpactController())[ImpactType::Fire]->IsActive());
  EXPECT_FALSE(Me().CanSpawn());
  // In milliseconds. The margin of 200 covers the frames between his death and this line.
  EXPECT_NEAR(Me().TimeTillCanSpawn(), BattleServerTimeManager::SpawnDelayMilliseconds() + 4000, 200);
  EXPECT_EQ(Me().TimeTillAutoSpawn() - Me().TimeTillCanSpawn(), 10000);
  EXPECT_TRUE(dummy->PlayerAppearance()->IsVisible());
  EXPECT_LT(Distance(dummy->Owner().Position(), HERE), 0.2f);
  RunSeconds(0.5f);
  Screenshot("OwnDeath");
  Spawn();
  EXPECT_FALSE(dummy->PlayerAppearance()->IsVisible());
  EXPECT_EQ(Me().Health(), Me().MaxHealth());
  EXPECT_FALSE(Me().MotionState().Dead || Me().MotionState().Crouch);
  EXPECT_THAT(SlotsInHand(Me()), ElementsAre(0));
}

TEST_F(PlayersTest, OnlyValuesThatTheServerNamesAreReported) {
  std::vector<bool> byDamage;
  Me().OnHealthChangedEvent.Add(_other, "", [&](Battle::BaseCombatUnit&, bool damage) { byDamage.push_back(damage); });
  // An empty value means that the server didn't name it, and it must leave what is known as it is.
  // Here only the maximum changes.
  Me().UpdateHealth(std::nullopt, 300, std::nullopt, std::nullopt);
  Me().UpdateHealth(5, std::nullopt, std::nullopt, std::nullopt);
  Me().ImpactUpdate(ImpactType::Fire, 9, 0, 1);
  EXPECT_THAT(byDamage, ElementsAre(false, true));
  // 5 less the 9 from the fire. Health may go below zero, and still he isn't dead.
  EXPECT_EQ(Me().Health(), -4);
  EXPECT_EQ(Me().MaxHealth(), 300);
  EXPECT_FALSE(Me().IsDead());
  // The handler refers to a local vector, so it has to go before the test returns.
  Me().OnHealthChangedEvent.Remove(_other, "");
}

TEST_F(PlayersTest, HisWeaponComesBackAfterOtherThingsAlsoWhenHeDiesInTheMiddle) {
  const std::pair<const char*, std::function<void()>> actions[] = {
      {"knife", [] { Me().LaunchKnife(); }},
      {"booster", [] { Me().LaunchBooster(); }},
      {"grenade", [this] { Player.Tap("BottomRight/TacticalGrenade"); }}};
  for (const auto& [name, action] : actions) {
    action();
    // The weapon must first disappear. Without this wait, an action that never began would pass
    // the check for its return.
    Player.WaitUntil([] { return !Me().WeaponController()->CurrentWeapon()->WeaponView()->VisualState(); }, name, 1);
    RunSeconds(4);
    EXPECT_THAT(SlotsInHand(Me()), ElementsAre(0)) << name;
  }
  // Only the knife and the booster are cut off by death, five frames in. Afterwards the weapon
  // must show again and the shot controller must be free.
  for (const auto& [name, action] : std::span(actions).first(2)) {
    action();
    Run(5);
    DieBy(*_other);
    Spawn();
    RunSeconds(2);
    EXPECT_THAT(SlotsInHand(Me()), ElementsAre(0)) << name;
    EXPECT_FALSE(Me().ShotController()->IsBusy()) << name;
  }
}

TEST_F(PlayersTest, WhateverARemotePlayerDoesHeEndsWithHisOneWeaponInHand) {
  ThirdLookBattlePlayer& body = Body(*_other);
  const auto switchTo = [&](int slot) { return [&body, slot] { body.SwitchWeaponTo(slot, 0); }; };
  // The order matters: the pairs below pick their second action by index, where 0, 2, 5 and 6 are
  // Pistol, Rifle, Strike and Grenade.
  const std::pair<const char*, std::function<void()>> actions[] = {
      {"Pistol", switchTo(1)},
      {"Knife", switchTo(2)},
      {"Rifle", switchTo(0)},
      {"Reload", [&] { body.StartWeaponReloading(); }},
      {"Shot", [&] { body.OnPlayShotEffect(); }},
      {"Strike", [&] { body.LaunchKnife(); }},
      {"Grenade", [&] { body.LaunchGrenade(nullptr); }},
      {"Booster", [&] { body.LaunchBooster(); }},
      {"Tablet", [&] { body.ShowLaunchKillstreakTabletAnimation(nullptr, KillStreakType::Radar, nullptr); }}};
  GoTo(THERE - Vec3(2.5f, 0, 1.5f));
  LookAt(THERE + Vec3::Up() * 1.2f);
  const auto rests = [&body] {
    // The arms rest when the upper layer plays the idle state of the very weapon he holds; the
    // idle state of another one doesn't count.
    const std::string idle = body.WeaponController()->CurrentWeapon()->ModelName() + ".Idle";
    return body.ThirdLookMainAnimator()->UpLayerCurrentStateInfo().Is(idle);
  };
  const auto expectArmed = [&](const std::string& after) {
    // The first wait keeps the idle pose from before the action from counting as its end. The
    // second makes sure that the rest lasts and isn't a moment between two clips.
    RunSeconds(0.2f);
    Player.WaitUntil(rests, "his arms rest after " + after, 4);
    RunSeconds(0.2f);
    EXPECT_THAT(SlotsInHand(body), ElementsAre(body.WeaponController()->CurrentWeaponIndex())) << after;
    EXPECT_TRUE(rests()) << after;
    // No grenade, tablet or other item may be left on the body.
    EXPECT_EQ(body.GetInDescendants<BaseItemViewController>(), nullptr) << after;
  };
  for (const auto& [name, action] : actions) {
    action();
    RunSeconds(0.7f);
    Screenshot(std::string("Remote") + name);
    expectArmed(name);
  }
  body.LaunchKnife();
  // The checks after each action see only its end, so this one confirms that the knife in slot 2,
  // and nothing else, shows during the strike.
  Player.WaitUntil([&body] { return SlotsInHand(body) == std::vector{2}; }, "he strikes with the knife", 1);
  expectArmed("Strike");
  // Messages that were held up on their way arrive close together.
  for (const float gap : {0.02f, 0.5f}) {
    for (const auto& [first, firstAction] : actions) {
      // With a gap of 0.02 seconds the second message comes when the first action has barely
      // begun, with 0.5 while it may be under way.
      for (const std::size_t second : {0, 2, 5, 6}) {
        firstAction();
        RunSeconds(gap);
        actions[second].second();
        expectArmed(Format("{0}, {1} s, {2}", first, gap, actions[second].first));
      }
    }
  }
}

TEST_F(PlayersTest, TheLegsOfARemotePlayerFollowOnlyAWideLook) {
  const engine::Object& body = Body(*_other).Owner();
  _other->StandAt(THERE, 350);
  RunSeconds(2);
  const float legs = body.Angles().y;
  EXPECT_NEAR(legs, 350, 20);
  // Ten degrees away from where the legs really ended, not from 350, as they may have stopped up
  // to 20 degrees short.
  _other->StandAt(THERE, legs + 10);
  RunSeconds(2);
  EXPECT_NEAR(body.Angles().y, legs, 0.01f);
  _other->StandAt(THERE, 0);
  _other->Velocity = {0, 0, 1};
  RunSeconds(2);
  // Once he walks, the legs must line up with his way. The difference is taken on the circle, so
  // 359.5 counts as half a degree away from 0.
  EXPECT_NEAR(engine::AngleDifference(0, body.Angles().y), 0, 1);
}

TEST_F(PlayersTest, ARemotePlayerWhoFlicksHisViewIsSeenTurningThatWay) {
  constexpr int BEND = 3;  // the layer whose time is the pitch
  const engine::Ref<engine::Animator> body = Body(*_other).GetInDescendants<engine::Animator>();
  for (const float from : {0.0f, 0.24f, 0.48f, 0.72f, 0.96f}) {
    for (const float to : {0.0f, 0.24f, 0.48f, 0.72f, 0.96f}) {
      _other->Pitch = from;
      RunSeconds(1);
      _other->Pitch = to;
      for (int frame = 0; frame < 50; ++frame) {
        Run();
        // On each frame the pitch must lie between its start and its goal. From 0.96 to 0 it has
        // to come down through the middle; a short cut over 1 would leave the range above 0.98.
        ASSERT_THAT(body->Current(BEND).Time,
                    testing::AllOf(testing::Gt(std::min(from, to) - 0.02f), testing::Lt(std::max(from, to) + 0.02f)))
            << "from " << from << " to " << to;
      }
      EXPECT_NEAR(body->Current(BEND).Time, to, 0.02f);
    }
  }

  Kill(*_other);
  // The pitch changes while he is dead, from the last 0.96. When he returns, his very first frames
  // must show 0.5 and not a swing from the old value.
  _other->Pitch = 0.5f;
  RunSeconds(8);
  _other->Spawn();
  Player.WaitUntil([this] { return !Body(*_other).IsDead(); }, "he is back");
  for (int frame = 0; frame < 30; ++frame) {
    Run();
    ASSERT_NEAR(body->Current(BEND).Time, 0.5f, 0.02f) << frame << " frames after his return";
  }
}

TEST_F(PlayersTest, TheFasterARemotePlayerGoesTheFasterHisFeetSwing) {
  const ThirdLookPlayerAnimator& body = *Body(*_other).ThirdLookMainAnimator();
  const auto stride = [&body] {
    const auto knee = [&body](HumanBone bone) { return body.GetBodyPart(bone)->boneTransform->Position(); };
    // He goes along x, so the distance between the knees on that axis is how far his legs are
    // apart, with a sign that changes as they pass each other.
    return knee(HumanBone::LeftLowerLeg).x - knee(HumanBone::RightLowerLeg).x;
  };
  GoTo(HERE + Vec3(3, 0, -3.5f));
  std::vector<float> swings;  // metres a second
  for (const float speed : {0.0f, 1.5f, 3.5f, 6.0f}) {
    _other->Velocity = {};
    // He starts 1.7 seconds of his way before the point in front of the watcher. At 6 m/s that is
    // 10.2 m, so he comes by while he is measured and photographed.
    _other->StandAt(HERE + Vec3(3 - 1.7f * speed, 0, 0), 90);
    RunSeconds(2);
    _other->Velocity = {speed, 0, 0};
    RunSeconds(1);
    float way = 0;
    for (int frame = 0; frame < 50; ++frame) {
      const float before = stride();
      // There is no Run in this loop; it is LookAt that lets frames pass while it follows him.
      LookAt(Body(*_other).Owner().Position() + Vec3::Up());
      // Adds up the way without its sign, since swings to and fro would otherwise cancel out.
      way += std::abs(stride() - before);
    }
    swings.push_back(way);
    for (int picture = 0; picture < 4; ++picture) {
      Run(3);
      LookAt(Body(*_other).Owner().Position() + Vec3::Up());
      Screenshot(Format("Legs{0}_{1}", swings.size(), picture));
    }
  }
  RecordProperty("swings", testing::PrintToString(swings));
  EXPECT_LT(swings[0], 0.05f);
  EXPECT_GT(swings[1], 0.5f);
  // Each higher speed must bring at least a fifth more: after a swing of 2.0, more than 2.4.
  EXPECT_GT(swings[2], swings[1] * 1.2f);
  EXPECT_GT(swings[3], swings[2] * 1.2f);
}

TEST_F(PlayersTest, ARemotePlayerDiesAsARagDollOrByAClipAsTheServerHasIt) {
  const ThirdLookPlayerAnimator& body = *Body(*_other).ThirdLookMainAnimator();
  for (const bool byClip : {false, true}) {
    Configuration::SetUseAnimationOnDeath(byClip);
    GoTo(THERE - Vec3(3, 0, 0));
    Kill(*_other);
    // Just one of the two may move the bones: physics for the rag doll, the animator for the clip.
    EXPECT_EQ(body.IsPhysicsEnabled(), !byClip);
    EXPECT_EQ(body.Get<engine::Animator>()->Enabled(), byClip);
    GoTo(THERE + Vec3(0.5f, 0, -3));
    Spawn(*_other);
    RunSeconds(1);
    // The return must undo whatever the fall did to the bones, after either kind of death.
    EXPECT_GT(body.GetBodyPart(HumanBone::Head)->boneTransform->Position().y, 1.4f) << "he stands again";

    // Seen from the side, with a mate to shoot him.
    Puppet& mate = JoinPuppet();
    Spawn(mate, HERE);
    LookAt(THERE + Vec3(0.5f, 0.8f, 0));
    while (!Body(*_other).IsDead()) {
      mate.Shoot(_other->Actor);
      Run(5);
    }
    for (int picture = 0; picture < 4; ++picture) {
      Screenshot(Format("Death{0}{1}", byClip ? "Clip" : "RagDoll", picture));
      // The pauses grow, 0.12, 0.24, 0.6 and 1.2 seconds, so the pictures are closest together
      // early in the fall.
      RunSeconds(0.12f * static_cast<float>(1 + picture * picture));
    }
    EXPECT_LT(body.GetBodyPart(HumanBone::Head)->boneTransform->Position().y, 0.5f);
    // The mate leaves, and the other player is spawned again, so that the second round starts like
    // the first. The reference to the mate must not be used after this.
    Puppets.pop_back();
    Spawn(*_other);
  }
}

TEST_F(PlayersTest, WhoLeavesGivesTheEffectsOfHisBodyBack) {
  std::vector<int> effects;
  for (int visitors = 0; visitors < 3; ++visitors) {
    Spawn(JoinPuppet(), THERE + Vec3(0, 0, 2));
    Body(Puppets.back()).ImpactUpdate(ImpactType::Fire, 0, 0, 1);
    Run();
    EXPECT_TRUE(engine::Object::FindByName("FlamerImpact"));
    Puppets.pop_back();
    // One remote player is left, the one from SetUp. Only then has the visitor's body been taken
    // away.
    Player.WaitUntil([] { return Battle().ThirdLookPlayers().size() == 1; }, "he has left");
    EXPECT_FALSE(engine::Object::FindByName("FlamerImpact"));
    effects.push_back(BattleEffectManager::Instance().WeaponEffectsPool().Count());
  }
  // The first visitor may make the pool grow. If later ones left effects behind or took some
  // along, the counts would differ.
  EXPECT_THAT(effects, testing::Each(effects[0]));
}

TEST_F(PlayersTest, AllBodiesGoBackToThePoolAndServeTheNextBattle) {
  const auto idle = [] {
    std::vector<int> counts;
    for (const char* name : {"Fighter_calculator", "FirstLookFighterAI", "ThirdLookFighter"}) {
      counts.push_back(PoolWrapper::Instance().CountInPool(GroupKey::Characters, name));
    }
    return counts;
  };
  const test::Snapshot first = TakeSnapshot(*_other);
  // Leaves the bodies in as many unusual states as possible: crouching, shooting, burning and
  // dead. All of it must be gone when they serve again.
  Player.Hold("c");
  Player.Hold("mouse1");
  Body(*_other).ImpactUpdate(ImpactType::Fire, 0, 0, 1);
  Kill(*_other);
  LeaveByMenu();
  const std::vector<int> afterFirst = idle();
  // At least two third-look bodies, because the local player's dummy and the remote player are
  // both of that type.
  EXPECT_THAT(afterFirst, ElementsAre(1, 1, testing::Ge(2)));
  Puppets.clear();
  Puppet& next = CreateBattle(GameModeType::TEAM_DEATHMATCH);
  Spawn();
  Spawn(next);
  // An empty text means that the reused bodies look just like fresh ones.
  EXPECT_EQ(Differences(first, TakeSnapshot(next)), "");
  Kill(next);
  LeaveByMenu();
  // Equal counts show that the second battle took its bodies from the pool and gave them back,
  // without making more.
  EXPECT_EQ(idle(), afterFirst);
}

}  // namespace

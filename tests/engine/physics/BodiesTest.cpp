/*
 * Steps the physics world with small sets of crates, joints and triggers, and compares where they
 * come to rest with heights that follow from their sizes. A helper component records the callbacks
 * and can destroy an object from inside one, which tests that the engine survives it. Most scenes
 * repeat one pattern: build, run for a while, change something, run again. Tests that loop over
 * variants destroy their objects before the next round.
 */
#include "engine/physics/Collision.h"
#include "engine/physics/Joint.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Mesh.h"
#include "tests/engine/physics/Blocks.h"
#include "tests/support/Support.h"

using namespace engine;
using test::Block;
using test::Floor;

namespace {

// Writes down what it hears, and may end an object in the middle of it.
class Ear : public Component {
 public:
  std::vector<std::string> Heard;
  Ref<Object> Victim;

 protected:
  void OnTriggerEnter(Collider& other) override { Hear("trigger " + other.Owner().Name()); }
  void OnCollisionEnter(const Collision& collision) override { Hear("enter " + collision.Object->Name()); }
  void OnCollisionStay(const Collision&) override { ++Stays; }
  void OnCollisionExit(const Collision&) override { Hear("exit"); }

 public:
  // Counted instead of written down, since a lasting contact would soon fill Heard up to its
  // limit.
  int Stays = 0;

 private:
  void Hear(std::string text) {
    Heard.push_back(std::move(text));
    // A Ref to a destroyed object is false, so ears that share a victim end it once.
    if (Victim) {
      DestroyNow(Victim);
    }
    // Stops a callback that keeps repeating, which would otherwise just make the list grow.
    if (Heard.size() > 100) {
      throw InvalidOperation("Too loud");
    }
  }

  COMPONENT(Ear, Component)
  FIELDS()
};
REGISTER(Ear)

}  // namespace

class BodiesTest : public test::EngineTest {
 protected:
  static Ref<RigidBody> Crate(const Vec3& place, const Vec3& size = {1, 1, 1}) {
    return Block(place, size)->Owner().Add<RigidBody>();
  }
};

TEST_F(BodiesTest, ACrateFallsRestsAndTellsOfItsContacts) {
  Floor()->Owner().SetName("Floor");
  const Ref<RigidBody> crate = Crate({0, 3, 0});
  const Ref<Ear> ear = crate->Owner().Add<Ear>();
  RunSeconds(0.5f);
  // Free fall for half a second: 9.81 / 2 * 0.25 is about 1.23, which leaves it near 1.77 and not
  // yet in touch with the floor.
  EXPECT_NEAR(crate->Position().y, 3 - 9.81f * 0.125f, 0.1f);
  EXPECT_TRUE(ear->Heard.empty());
  RunSeconds(2);
  // The floor's top is at 0, so a crate of size 1 rests with its centre at 0.5.
  EXPECT_NEAR(crate->Position().y, 0.5f, 0.01f);
  EXPECT_EQ(ear->Heard.front(), "enter Floor");
  EXPECT_GT(ear->Stays, 10);
  // The ray starts at 5 and meets the crate's top at 1.
  EXPECT_NEAR(Physics::Raycast({0, 5, 0}, {0, -1, 0}).Distance, 4, 0.01f);

  crate->SetPosition({0, 9, 0});
  Run();
  // The exit is reported by the step after the move, not by SetPosition itself.
  EXPECT_EQ(ear->Heard.back(), "exit");
  crate->AddImpulse({0, 0, 5});
  // The impulse shows in the velocity at once, without a step in between; 0.2 seconds at 5 then
  // make the one metre below.
  EXPECT_NEAR(crate->Velocity().z, 5, 1e-4f);
  RunSeconds(0.2f);
  EXPECT_NEAR(crate->Position().z, 1, 0.05f);
}

TEST_F(BodiesTest, AKinematicBodyGoesOnlyWhereItIsSent) {
  const Ref<RigidBody> body = Crate({0, 5, 0});
  body->SetIsKinematic(true);
  RunSeconds(1);
  EXPECT_EQ(body->Position(), Vec3(0, 5, 0));
  body->MoveTo({1, 5, 0});
  // MoveTo just notes the target; the next step carries the body there.
  EXPECT_EQ(body->Position(), Vec3(0, 5, 0));
  Run();
  EXPECT_EQ(body->Position(), Vec3(1, 5, 0));
  body->SetIsKinematic(false);
  body->AddImpulse({0, 3, 0});
  RunSeconds(0.1f);
  EXPECT_GT(body->Position().y, 5.1f);
}

TEST_F(BodiesTest, WhatABodyRestedOnCanGoAway) {
  const Ref<BoxCollider> shelf = Block({0, 2, 0}, {4, 0.2f, 4});
  Floor();
  const Ref<RigidBody> crate = Crate({0, 2.7f, 0});
  // Long enough to lie completely still on the shelf, whose top is at 2.1. The crate must notice
  // by itself when that support is moved away.
  RunSeconds(5);
  EXPECT_NEAR(crate->Position().y, 2.6f, 0.02f);
  shelf->Owner().SetPosition({50, 0, 0});
  RunSeconds(2);
  EXPECT_NEAR(crate->Position().y, 0.5f, 0.02f);
}

TEST_F(BodiesTest, PushingOutKeepsItsLimit) {
  Floor();
  const Ref<RigidBody> crate = Crate({0, -0.3f, 0});
  crate->SetMaxPushOutSpeed(1);
  Run(5);
  // It has to rise by 0.8 to get free. At a speed of 1, five steps of 0.02 seconds lift it by 0.1,
  // from -0.3 to -0.2.
  EXPECT_LT(crate->Position().y, -0.15f);
  RunSeconds(2);
  EXPECT_NEAR(crate->Position().y, 0.5f, 0.05f);
}

TEST_F(BodiesTest, LayersAndIgnoredPairsPassThrough) {
  // Bit 3 alone is set, so layer 10 meets layer 3 and passes through the floor. The rule holds
  // both ways round, as the check of (3, 10) shows.
  Physics::SetCollides(10, 1 << 3);
  const Ref<BoxCollider> floor = Floor();
  const Ref<RigidBody> ghost = Crate({5, 2, 0});
  ghost->Owner().SetLayer(10);
  const Ref<RigidBody> exempt = Crate({-5, 2, 0});
  // Exempts this pair alone; the plain crate still lands on the same floor.
  exempt->Get<Collider>()->IgnoreCollision(floor);
  const Ref<RigidBody> plain = Crate({0, 2, 0});
  RunSeconds(2);
  EXPECT_LT(ghost->Position().y, -5);
  EXPECT_LT(exempt->Position().y, -5);
  EXPECT_NEAR(plain->Position().y, 0.5f, 0.02f);
  EXPECT_TRUE(Physics::Collides(3, 10));
  EXPECT_FALSE(Physics::Collides(0, 10));
}

TEST_F(BodiesTest, ATriggerHearsWhatEntersOnce) {
  const Ref<BoxCollider> zone = Block({}, {2, 2, 2});
  zone->SetIsTrigger(true);
  const Ref<Ear> ear = zone->Owner().Add<Ear>();
  const Ref<BoxCollider> otherZone = Block({}, {1, 1, 1});
  otherZone->SetIsTrigger(true);
  const Ref<Object> walker = Object::Create("Walker");
  walker->SetPosition({5, 0, 0});
  walker->Add<SphereCollider>();
  Run(2);
  EXPECT_TRUE(ear->Heard.empty());
  walker->SetPosition({1.4f, 0, 0});
  Run(3);
  // One entry although it stayed for several steps, and none for the other zone: triggers don't
  // report each other.
  EXPECT_THAT(ear->Heard, testing::ElementsAre("trigger Walker"));
  // Only its bounds reach into the corner.
  walker->SetPosition({1.4f, 1.4f, 0});
  Run();
  walker->SetPosition({0, 0, 0});
  Run();
  // The corner counted as outside, so coming back to the middle is a second entry.
  EXPECT_EQ(ear->Heard.size(), 2u);
  Physics::SetCollides(7, 0);
  // The walker leaves before it changes its layer, so that its return would be a new entry if
  // layer 7 still met the zone.
  walker->SetPosition({5, 0, 0});
  Run();
  walker->SetLayer(7);
  walker->SetPosition({0, 0, 0});
  Run();
  EXPECT_EQ(ear->Heard.size(), 2u);
}

TEST_F(BodiesTest, ACallbackMayEndEitherSide) {
  Floor();
  const Ref<RigidBody> first = Crate({0, 0.6f, 0});
  const Ref<RigidBody> second = Crate({3, 0.6f, 0});
  const Ref<Ear> ear = first->Owner().Add<Ear>();
  // The first ear ends its own object from inside the callback, while the second ends the object
  // of another contact in the same world. Whichever is called first, the victim must be gone and
  // the second crate unharmed.
  ear->Victim = first->Owner();
  second->Owner().Add<Ear>()->Victim = first->Owner();
  RunSeconds(1);
  EXPECT_FALSE(first);
  EXPECT_NEAR(second->Position().y, 0.5f, 0.02f);

  const Ref<BoxCollider> zone = Block({0, 9, 0}, {2, 2, 2});
  zone->SetIsTrigger(true);
  // The same for a trigger that destroys itself while it reports what is inside.
  zone->Owner().Add<Ear>()->Victim = zone->Owner();
  Block({0, 9, 0}, {1, 1, 1});
  Run(2);
  EXPECT_FALSE(zone);
  EXPECT_TRUE(TakeErrors().empty());
}

// A chain of bones that is let go in the pose of an animation.
TEST_F(BodiesTest, ARagdollStaysTogetherWithinItsLimits) {
  Floor();
  std::vector<Ref<RigidBody>> bones;
  Ref<Object> parent;
  for (int i = 0; i < 12; ++i) {
    const Ref<Object> bone = Object::Create("Bone" + std::to_string(i));
    bone->SetParent(parent);
    // Set after the parent, as a place in the world: the bones hang in a line, each 0.3 below the
    // one before.
    bone->SetPosition({0, 4 - 0.3f * static_cast<float>(i), 0});
    const Ref<CapsuleCollider> capsule = bone->Add<CapsuleCollider>();
    // The capsule hangs below the object's origin, so the origin is where the bone joins its
    // parent.
    capsule->SetCentre({0, -0.15f, 0});
    capsule->SetRadius(0.06f);
    capsule->SetHeight(0.28f);
    const Ref<RigidBody> body = bone->Add<RigidBody>();
    // Kinematic until the whole chain is built and posed, or the first bones would fall before the
    // others exist.
    body->SetIsKinematic(true);
    if (parent) {
      const Ref<Joint> joint = bone->Add<Joint>();
      // The new body is added to the list further down, so the last entry is still the parent's.
      joint->SetConnectedBody(bones.back());
      joint->SetLimits(-10, 50, 20, 20);
    }
    bones.push_back(body);
    parent = bone;
  }
  // Bends the chain while it is kinematic; the children hang below this bone and turn with it.
  bones[3]->Owner().SetLocalRotation(Quat::FromAngles(30, 0, 0));
  Run(3);
  for (const Ref<RigidBody>& bone : bones) {
    bone->SetIsKinematic(false);
  }
  bones[5]->AddImpulse({4, 0, 3});
  for (int i = 0; i < 250; ++i) {
    Run();
    for (std::size_t j = 1; j < bones.size(); ++j) {
      // The lower end of the previous bone, where the origin of this one must stay.
      const Vec3 joint = bones[j - 1]->Owner().PointToWorld({0, -0.3f, 0});
      ASSERT_LT(Distance(joint, bones[j]->Position()), 0.05f) << "bone " << j << " after step " << i;
    }
  }
  for (std::size_t j = 1; j < bones.size(); ++j) {
    EXPECT_GT(bones[j]->Position().y, 0.0f);
    EXPECT_LT(bones[j]->Position().y, 1.0f);
    const Quat turn = bones[j - 1]->Rotation().Inverse() * bones[j]->Rotation();
    // The pitch may reach 50 and the other two axes 20 each; together they can turn a little
    // further than 50, which 65 allows for.
    EXPECT_LT(AngleBetween(turn, {}), 65) << j;
  }
  bones[4]->SetIsKinematic(true);
  const Vec3 place = bones[4]->Position();
  RunSeconds(0.2f);
  // The bone must hold its place although its neighbours are still joined to it.
  EXPECT_NEAR(Distance(place, bones[4]->Position()), 0, 0.02f);
}

TEST_F(BodiesTest, AJointOutlastsTheCollidersOfBothSides) {
  Floor();
  const Ref<RigidBody> body = Crate({0, 3, 0});
  const Ref<RigidBody> arm = Crate({0, 4.2f, 0});
  arm->Owner().Add<Joint>()->SetConnectedBody(body);
  for (const Ref<RigidBody>& side : {arm, body}) {
    const Ref<Collider> collider = side->Get<Collider>();
    collider->SetEnabled(false);
    // Time enough to step while one side has no shape; the joint has to survive that and the
    // collider's return.
    RunSeconds(0.2f);
    collider->SetEnabled(true);
    RunSeconds(2);
    // The crates started at 3 and 4.2, and the joint keeps that distance of 1.2.
    EXPECT_NEAR(Distance(arm->Position(), body->Position()), 1.2f, 0.05f);
  }
}

TEST_F(BodiesTest, AJointTurnsToItsLimitsOnly) {
  const Ref<RigidBody> post = Crate({0, 5, 0}, {0.2f, 0.2f, 0.2f});
  post->SetIsKinematic(true);
  const Ref<RigidBody> arm = Crate({0, 5, 1}, {0.2f, 0.2f, 1.6f});
  const Ref<Joint> joint = arm->Owner().Add<Joint>();
  joint->SetConnectedBody(post);
  // Given in the arm's own space: one metre back from its centre at z = 1 is the middle of the
  // post.
  joint->SetAnchor({0, 0, -1});
  // Positive pitch looks down, so the arm sinks by 30 degrees.
  joint->SetLimits(-5, 30, 1, 1);
  RunSeconds(4);
  EXPECT_NEAR(arm->Owner().Angles().x, 30, 3);
}

TEST_F(BodiesTest, ABodyRestsOnGroundThatTurnsAndGrows) {
  for (const bool ofTriangles : {false, true}) {
    SCOPED_TRACE(ofTriangles);
    const Ref<Object> ground = Object::Create("Ground");
    // Both branches of the conditional must have the same type, so the added collider is cast to
    // void.
    ofTriangles ? ground->Add<MeshCollider>()->SetSharedMesh(Mesh::Of(Shape::Box)) : void(ground->Add<BoxCollider>());
    ground->SetLocalScale({8.3f, 1, 8.3f});
    const Ref<RigidBody> crate = Crate({0, 1.1f, 0});
    for (int frame = 0; frame < 200; ++frame) {
      ground->SetAngles({0, static_cast<float>(frame) * 1.7f, 0});
      // The height grows from 1 to 2 within 100 frames and then stays, which puts the top at 1 and
      // the crate at 1.5. Turning goes on throughout.
      ground->SetLocalScale({8.3f, 1 + static_cast<float>(std::min(frame, 100)) * 0.01f, 8.3f});
      Run();
    }
    EXPECT_NEAR(crate->Position().y, 1.5f, 0.1f);
    DestroyNow(ground);
    DestroyNow(Ref<Object>(crate->Owner()));
  }
}

TEST_F(BodiesTest, AFreeBodyThatIsScaledRestsOnItsNewSize) {
  Floor();
  const Ref<RigidBody> crate = Crate({0, 1.5f, 0});
  Run(2);
  crate->Owner().SetLocalScale({2, 2, 2});
  RunSeconds(2);
  // Twice the size means half the height is now 1.
  EXPECT_NEAR(crate->Position().y, 1, 0.05f);
}

TEST_F(BodiesTest, APartBelongsToTheBodyThatItHangsBelow) {
  Floor();
  const Ref<RigidBody> crate = Crate({0, 2, 0});
  const Ref<RigidBody> other = Crate({5, 0.5f, 0});
  const Ref<Object> foot = Block({0, 1, 0}, {1, 1, 1})->Owner();
  foot->SetParent(crate->Owner());
  RunSeconds(2);
  // Crate and foot fall as one body: the foot's lower side is 1.5 below the crate's centre.
  EXPECT_NEAR(crate->Position().y, 1.5f, 0.02f);
  foot->SetParent(other->Owner());
  foot->SetPosition({5, 1.5f, 0});
  RunSeconds(2);
  // Without the foot the crate drops onto its own lower side.
  EXPECT_NEAR(crate->Position().y, 0.5f, 0.02f);
  other->AddImpulse({0, 3, 0});
  RunSeconds(0.1f);
  // The impulse went to the other crate; the foot rises with it because it is now part of that
  // body.
  EXPECT_GT(foot->Position().y, 1.6f);
  // With a body of its own it lies on the other.
  const Ref<RigidBody> own = foot->Add<RigidBody>();
  RunSeconds(2);
  // Moves the lower crate out from beneath, so that the foot, now a body itself, has to find its
  // own rest.
  other->SetPosition({5, 0.5f, 5});
  RunSeconds(2);
  DestroyNow(own);
  DestroyNow(foot);
  RunSeconds(1);
  EXPECT_NEAR(other->Position().y, 0.5f, 0.02f);
}

TEST_F(BodiesTest, EachPartOfABodyHasItsOwnSayInWhatItMeets) {
  for (const bool lowerIsFirst : {false, true}) {
    const Ref<BoxCollider> floor = Floor();
    const Ref<Object> tower = Object::Create("Tower");
    tower->SetPosition({0, 2, 0});
    Ref<BoxCollider> lower = tower->Add<BoxCollider>();
    Ref<BoxCollider> upper = tower->Add<BoxCollider>();
    if (!lowerIsFirst) {
      // Swaps the roles, so the result can't depend on which collider was added first.
      std::swap(lower, upper);
    }
    lower->SetCentre({0, -1, 0});
    lower->IgnoreCollision(floor);
    // Without this the tower could tip over, and its height would no longer tell which part
    // carries it.
    tower->Add<RigidBody>()->SetFreezeRotation(true);
    RunSeconds(2);
    // If the lower part met the floor as well, the tower would rest at 1.5 instead.
    EXPECT_NEAR(tower->Position().y, 0.5f, 0.05f) << "only the upper one carries it; " << lowerIsFirst;
    DestroyNow(tower);
    DestroyNow(Ref<Object>(floor->Owner()));
  }
}

TEST_F(BodiesTest, WhatHangsOnAKinematicBodyGoesAlong) {
  const Ref<RigidBody> hook = Crate({0, 5, 0}, {0.2f, 0.2f, 0.2f});
  hook->SetIsKinematic(true);
  const Ref<RigidBody> lamp = Crate({0, 4, 0}, {0.2f, 0.2f, 0.2f});
  lamp->Owner().Add<Joint>()->SetConnectedBody(hook);
  RunSeconds(4);  // it has come to rest
  for (int frame = 1; frame <= 100; ++frame) {
    // 100 steps of 0.03 move the hook by 3 metres in small strides that the joint can follow.
    hook->MoveTo({static_cast<float>(frame) * 0.03f, 5, 0});
    Run();
  }
  // Lets the swing die down before the lamp is expected one metre below the hook again.
  RunSeconds(1);
  EXPECT_LT(Distance(lamp->Position(), Vec3(3, 4, 0)), 0.1f);
}

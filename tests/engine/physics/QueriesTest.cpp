/*
 * Checks ray casts, sphere casts and batches of rays against colliders whose surfaces are known.
 * The first suite runs the same queries on several kinds of collider, all with a surface 1 m from
 * the origin along x and y, so one set of expected distances serves them all. The second uses
 * scenes of its own for triangle winding, masks, bodies and batches, and compares the search among
 * many boxes with a test of each box alone. Random scenes have fixed seeds, so that a failure
 * comes back on the next run.
 */
#include <cmath>

#include "engine/core/Random.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/MeshRenderer.h"
#include "tests/engine/physics/Blocks.h"
#include "tests/support/Support.h"

using namespace engine;
using test::Block;

namespace {

// Metres, for results that should be exact but for rounding. Looser bounds are written where they
// are used.
constexpr float NEAR = 2e-3f;

// Each kind of collider, about a metre in radius around the origin.
struct Kind {
  const char* Name;
  // Adds the collider to the object it is given and returns it, so that the fixture can compare
  // hits with it.
  Ref<Collider> (*Make)(const Ref<Object>& object);
};
const Kind KINDS[] = {
    {"Box",
     [](const Ref<Object>& object) -> Ref<Collider> {
       const Ref<BoxCollider> box = object->Add<BoxCollider>();
       box->SetSize({2, 2, 2});
       return box;
     }},
    {"Sphere",
     [](const Ref<Object>& object) -> Ref<Collider> {
       const Ref<SphereCollider> sphere = object->Add<SphereCollider>();
       sphere->SetRadius(1);
       return sphere;
     }},
    {"Capsule",
     [](const Ref<Object>& object) -> Ref<Collider> {
       const Ref<CapsuleCollider> capsule = object->Add<CapsuleCollider>();
       capsule->SetRadius(1);
       capsule->SetHeight(3);
       // Lying along z, the capsule is longer than the others only there. The queries come along x
       // and y, where it measures 1 like the rest.
       capsule->SetDirection(Axis::Z);
       return capsule;
     }},
    {"Mesh",
     [](const Ref<Object>& object) -> Ref<Collider> {
       const Ref<MeshCollider> mesh = object->Add<MeshCollider>();
       // The same box as the first kind, but made of triangles, so the two must answer alike.
       mesh->SetSharedMesh(Mesh::Of(Shape::Box, {2, 2, 2}));
       return mesh;
     }},
    {"Shape",
     [](const Ref<Object>& object) -> Ref<Collider> {
       object->Add<MeshRenderer>()->SetShape(Shape::Cylinder, {2, 2, 2});
       return object->Add<ShapeCollider>();
     }},
};

}  // namespace

class QueriesTest : public test::EngineTest, public testing::WithParamInterface<Kind> {
 protected:
  // Must stay above the collider: members are initialised in the order of their declaration, and
  // Make needs the object.
  Ref<Object> _object = Object::Create("Target");
  Ref<Collider> _collider = GetParam().Make(_object);
};
INSTANTIATE_TEST_SUITE_P(All, QueriesTest, testing::ValuesIn(KINDS),
                         [](const auto& info) { return std::string(info.param.Name); });

TEST_P(QueriesTest, RaysAndSpheresHitTheSurface) {
  // The direction is 2 long, yet the distance is in metres and not in multiples of it: from x = -5
  // to the surface at -1 are 4.
  const Hit ray = Physics::Raycast({-5, 0, 0}, {2, 0, 0});
  ASSERT_TRUE(ray);
  EXPECT_NEAR(ray.Distance, 4, 0.03f);
  EXPECT_NEAR(ray.Point.x, -1, 0.03f);
  EXPECT_GT(Dot(ray.Normal, {-1, 0, 0}), 0.97f);
  EXPECT_EQ(ray.Collider, _collider);
  EXPECT_EQ(ray.Object, _object);

  const Hit sphere = Physics::SphereCast({0, 6, 0}, 0.5f, {0, -1, 0});
  ASSERT_TRUE(sphere);
  // The way of the sphere's centre, which stops a radius above the surface: 6 - 1.5 = 4.5. The
  // point lies on the surface itself, at y = 1.
  EXPECT_NEAR(sphere.Distance, 4.5f, 0.01f);
  EXPECT_NEAR(sphere.Point.y, 1, 0.01f);
  EXPECT_NEAR(sphere.Normal.y, 1, NEAR);

  // The misses are close ones: 3.9 m end 0.1 before the surface, the line to -1.1 does so too, and
  // the sphere at 1.7 passes 0.2 above the top.
  EXPECT_FALSE(Physics::Raycast({-5, 0, 0}, {1, 0, 0}, 3.9f));
  EXPECT_FALSE(Physics::Raycast({-5, 0, 0}, {-1, 0, 0}));
  EXPECT_FALSE(Physics::Linecast({-5, 0, 0}, {-1.1f, 0, 0}));
  EXPECT_TRUE(Physics::Linecast({-5, 0, 0}, {0, 0, 0}));
  EXPECT_FALSE(Physics::SphereCast({-5, 1.7f, 0}, 0.5f, {1, 0, 0}));
}

TEST_P(QueriesTest, WhatStartsInsideOrTouchingGoesOnToTheNext) {
  // Stands behind the target, so that a query that leaves the target out has something to hit, and
  // a plain miss is not taken for success.
  const Ref<BoxCollider> wall = Block({10, 0, 0}, {1, 9, 9});
  const Vec3 starts[] = {{0, 0, 0}, {0.5f, 0.2f, -0.3f}, {-0.9f, 0, 0}, {0.1f, -0.3f, 0.1f}};
  for (const Vec3& start : starts) {
    EXPECT_EQ(Physics::Raycast(start, {1, 0, 0}).Collider, wall);
    EXPECT_EQ(Physics::SphereCast(start, 0.3f, {1, 0, 0}).Collider, wall);
    EXPECT_EQ(Physics::SphereCast(start, 0.01f, {1, 0.01f, 0}).Collider, wall);
  }
  // It overlaps, or just touches, and goes deeper.
  EXPECT_EQ(Physics::SphereCast({-1.2f, 0, 0}, 0.5f, {1, 0, 0}).Collider, wall);
  // The sphere's lowest point is at 1.5 - 0.5 = 1, just on the top, and it moves downwards into
  // the collider. Touching at the start counts like overlapping.
  EXPECT_EQ(Physics::SphereCast({0, 1.5f, 0}, 0.5f, {1, -0.2f, 0}, 30, ALL_LAYERS).Collider, wall);
  EXPECT_EQ(Physics::Raycast({0, 1, 0}, {1, -0.1f, 0}).Collider, wall);
}

TEST_P(QueriesTest, ThePoseCountsAtOnce) {
  // No physics step runs between a change of pose and the query after it, so the query itself has
  // to see the change.
  _object->SetPosition({0, 100, 0});
  EXPECT_FALSE(Physics::Raycast({-5, 0, 0}, {1, 0, 0}));
  EXPECT_NEAR(Physics::Raycast({-5, 100, 0}, {1, 0, 0}).Distance, 4, 0.03f);
  EXPECT_NEAR(_collider->WorldBounds().Centre.y, 100, NEAR);
  const Ref<Object> parent = Object::Create("Parent");
  _object->SetParent(parent);
  // The target is still at 100 within its parent, and -100 brings it back to the origin.
  parent->SetPosition({0, -100, 0});
  EXPECT_NEAR(Physics::Raycast({-5, 0, 0}, {1, 0, 0}).Distance, 4, 0.03f);
  // Doubling the parent also doubles the child's offset to 200, hence the -200 below. The surface
  // is now 2 from the middle, and the ray finds it after 5 - 2 = 3.
  parent->SetLocalScale({2, 2, 2});
  parent->SetPosition({0, -200, 0});
  EXPECT_NEAR(Physics::Raycast({-5, 0, 0}, {1, 0, 0}).Distance, 3, 0.05f);
  EXPECT_NEAR(_collider->WorldBounds().Extents.y, 2, 0.01f);
}

TEST_P(QueriesTest, TriggersAndWhatIsOffAreNeverHit) {
  // One ray at the target, repeated after each change. Each switch is turned back before the next
  // is tried, so that a miss has one cause.
  const auto hits = [] { return static_cast<bool>(Physics::Raycast({-5, 0, 0}, {1, 0, 0})); };
  _collider->SetIsTrigger(true);
  EXPECT_FALSE(hits());
  _collider->SetIsTrigger(false);
  EXPECT_TRUE(hits());
  _collider->SetEnabled(false);
  EXPECT_FALSE(hits());
  _collider->SetEnabled(true);
  _object->SetActive(false);
  EXPECT_FALSE(hits());
  _object->SetActive(true);
  EXPECT_TRUE(hits());
  // The object must be out of the queries as soon as this returns.
  Destroy(_object);
  EXPECT_FALSE(hits());
}

class PhysicsTest : public test::EngineTest {};

// Else rays would pass through them, or hit them from inside.
TEST_F(PhysicsTest, TheTrianglesOfBasicShapesFaceOutwards) {
  for (const Shape shape : {Shape::Box, Shape::Sphere, Shape::Capsule, Shape::Cylinder, Shape::Cone, Shape::Wedge}) {
    const Ref<Mesh> mesh = Mesh::Of(shape, {1, 2, 1});
    const auto& corners = mesh->Vertices();
    const auto& triangles = mesh->Triangles();
    // The average of the corners, which lies inside each of these shapes as they are convex.
    Vec3 middle;
    for (const Vec3& corner : corners) {
      middle += corner / static_cast<float>(corners.size());
    }
    int inwards = 0;
    for (std::size_t i = 0; i < triangles.size(); i += 3) {
      const Vec3 a = corners[triangles[i]];
      // The cross product of two edges is the triangle's normal, and its sign follows from the
      // order of the corners. Facing outwards, it points away from the middle. The small bound
      // below passes over triangles without area.
      const Vec3 face = Cross(corners[triangles[i + 1]] - a, corners[triangles[i + 2]] - a);
      inwards += Dot(face, a - middle) < -1e-6f ? 1 : 0;
    }
    EXPECT_EQ(inwards, 0) << NameOf(shape) << " of " << triangles.size() / 3;
  }
}

// Ramps have sharp edges, where a sphere meets the front of one triangle and the back of another at once.
TEST_F(PhysicsTest, WhatAimsIntoAMeshHitsItAndWhatStartsInItDoesNot) {
  Random::Generator random(3);
  const auto number = [&](double low, double high) { return static_cast<float>(low + (high - low) * random.Double()); };
  for (const Shape shape : {Shape::Box, Shape::Wedge, Shape::Cone, Shape::Cylinder}) {
    const Ref<Object> object = Object::Create(std::string(NameOf(shape)));
    object->SetAngles({0, 30, 0});
    object->Add<MeshCollider>()->SetSharedMesh(Mesh::Of(shape, {4, 1, 4}));
    int missed = 0;
    int hitFromInside = 0;
    for (int i = 0; i < 1000; ++i) {
      // Inside of all these shapes.
      const Vec3 goal = object->PointToWorld({number(-0.5, 0.5), number(-0.48, -0.2), number(0, 0.6)});
      // 6 m from the middle, in any direction. The shapes reach at most 2.9 m and the spheres add
      // up to 0.6, so each cast starts outside.
      const Vec3 origin = Vec3(number(-1, 1), number(-1, 1), number(-1, 1)).Normalised() * 6;
      const Vec3 way = goal - origin;
      const float radius = number(0.05, 0.6);
      // Counts the way once if either the ray or the sphere misses.
      missed += Physics::Raycast(origin, way) && Physics::SphereCast(origin, radius, way) ? 0 : 1;
      // The same way, but from within: it leaves through the far side and meets triangles from
      // behind, which must not count.
      hitFromInside += Physics::Raycast(goal, way) || Physics::SphereCast(goal, radius, way) ? 1 : 0;
    }
    EXPECT_EQ(missed, 0) << object->Name();
    EXPECT_EQ(hitFromInside, 0) << object->Name();
    DestroyNow(object);
  }
}

TEST_F(PhysicsTest, MasksChooseTheLayers) {
  // All layers but 2. A query without a mask uses this one, and a mask given to the query takes
  // its place.
  Physics::SetDefaultMask(~(1 << 2));
  const Ref<BoxCollider> box = Block({}, {1, 1, 1});
  box->Owner().SetLayer(2);
  EXPECT_FALSE(Physics::Raycast({-5, 0, 0}, {1, 0, 0}));
  EXPECT_TRUE(Physics::Raycast({-5, 0, 0}, {1, 0, 0}, UNLIMITED, ALL_LAYERS));
  EXPECT_TRUE(Physics::Raycast({-5, 0, 0}, {1, 0, 0}, UNLIMITED, 1 << 2));
  // The highest bit of a 32-bit mask, which is the sign bit of an int. It must work like the
  // others.
  box->Owner().SetLayer(31);
  EXPECT_TRUE(Physics::Raycast({-5, 0, 0}, {1, 0, 0}));
}

TEST_F(PhysicsTest, AHitNamesTheColliderAndTheObjectOfItsBody) {
  const Ref<Object> car = Object::Create("Car");
  car->Add<RigidBody>()->SetIsKinematic(true);
  const Ref<BoxCollider> door = Block({}, {1, 1, 1});
  // The door has a collider but no body, the car a body but no collider. The hit's object is the
  // one with the body.
  door->Owner().SetParent(car);
  const Hit hit = Physics::Raycast({-5, 0, 0}, {1, 0, 0});
  EXPECT_EQ(hit.Collider, door);
  EXPECT_EQ(hit.Object, car);
}

TEST_F(PhysicsTest, ABatchAnswersInTheOrderOfItsRays) {
  const Ref<BoxCollider> near = Block({2, 0, 0}, {1, 1, 1});
  const Ref<BoxCollider> far = Block({4, 0, 0}, {1, 1, 1});
  // In turn: a ray that hits the near box, one that meets nothing, one from x = 9 backwards that
  // meets the far box first, and one whose limit of 1 ends before the near face at 1.5.
  RayBatch batch =
      Physics::RaycastBatch({{{}, {1, 0, 0}}, {{}, {0, 1, 0}}, {{9, 0, 0}, {-1, 0, 0}}, {{}, {1, 0, 0}, 1}});
  // Waits for the answers, so it has to come before the hits are read.
  batch.Complete();
  ASSERT_TRUE(batch.Done());
  ASSERT_EQ(batch.Hits().size(), 4u);
  EXPECT_EQ(batch.Hits()[0].Collider, near);
  // A miss keeps its place in the list, with no object and with point and normal at zero, so
  // indices still match the rays.
  EXPECT_FALSE(batch.Hits()[1].Object);
  EXPECT_EQ(batch.Hits()[1].Point.Length() + batch.Hits()[1].Normal.Length(), 0);
  EXPECT_EQ(batch.Hits()[2].Collider, far);
  EXPECT_FALSE(batch.Hits()[3]);
}

// All queries against a plain search through every collider.
TEST_F(PhysicsTest, TheNearestOfManyIsFound) {
  Random::Generator random(7);
  const auto number = [&](double low, double high) { return static_cast<float>(low + (high - low) * random.Double()); };
  const auto place = [&] { return Vec3(number(-20, 20), number(-20, 20), number(-20, 20)); };
  std::vector<Ref<BoxCollider>> boxes;
  for (int i = 0; i < 200; ++i) {
    boxes.push_back(Block(place(), {number(0.2, 4), number(0.2, 4), number(0.2, 4)},
                          Quat::FromAngles(number(0, 360), number(0, 360), number(0, 360))));
  }
  int hits = 0;
  for (int i = 0; i < 500; ++i) {
    const Vec3 origin = place();
    const Vec3 direction = place().Normalised();
    // Zero stands for a ray: even turns cast rays, odd ones spheres.
    const float radius = i % 2 == 0 ? 0 : number(0.05, 1);
    const auto cast = [&] {
      return radius > 0 ? Physics::SphereCast(origin, radius, direction) : Physics::Raycast(origin, direction);
    };
    const Hit all = cast();
    Hit nearest;
    // The plain search casts once per box, 200 times, so it checks 20 of the 500 queries. Being
    // multiples of 25, these are rays and spheres in turn.
    if (i % 25 == 0) {
      for (const Ref<BoxCollider>& box : boxes) {
        // Moves one box alone to layer 1, which the mask 2 (1 << 1) selects, so the cast sees
        // nothing else. It goes back to layer 0 before the next box is tried.
        box->Owner().SetLayer(1);
        const Hit one = radius > 0 ? Physics::SphereCast(origin, radius, direction, UNLIMITED, 2)
                                   : Physics::Raycast(origin, direction, UNLIMITED, 2);
        box->Owner().SetLayer(0);
        if (one && (!nearest || one.Distance < nearest.Distance)) {
          nearest = one;
        }
      }
      EXPECT_EQ(all.Collider.Key(), nearest.Collider.Key());
    }
    if (all) {
      ++hits;
      // The surface really lies there: the point is on the box, and the sphere around the end touches it.
      EXPECT_NEAR(Distance(origin + direction * all.Distance, all.Point), radius, 2e-3f);
      const Vec3 local = all.Collider->Owner().PointToLocal(all.Point);
      // The cast holds because every collider in this scene is a box.
      const Vec3 half = static_cast<BoxCollider&>(*all.Collider).Size() * 0.5f;
      // How far the point lies beyond the faces, along the worst axis: negative inside, 0 on the
      // surface. With halves of 1, the point (1, 0.5, 0) gives 0, -0.5 and -1, so 0.
      const float outside =
          std::max({std::abs(local.x) - half.x, std::abs(local.y) - half.y, std::abs(local.z) - half.z});
      EXPECT_NEAR(outside, 0, 2e-3f);
    }
  }
  // Most checks above are skipped on a miss, so enough of the 500 queries have to hit.
  EXPECT_GT(hits, 150);
}

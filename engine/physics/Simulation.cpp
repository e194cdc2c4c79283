/*
 * Steps free rigid bodies with Bullet and tells the game of their contacts. Library objects are
 * built when needed and dropped by Release when something lasting changes; a null pointer then
 * stands for "build it anew". Step takes the data round: goals are applied, resized things
 * released, poses and velocities read in, near colliders added as fixed objects, the library
 * stepped, poses written back and contacts reported. A ColliderRecord says how its collider is in:
 * through Carrier as a part of a free body, or through Fixed as an object of its own, but not
 * both.
 */
#include "engine/physics/Simulation.h"

#include <BulletCollision/CollisionDispatch/btCompoundCompoundCollisionAlgorithm.h>
#include <BulletDynamics/ConstraintSolver/btGeneric6DofSpring2Constraint.h>
#include <btBulletDynamicsCommon.h>

#include <algorithm>
#include <cmath>

#include "engine/physics/Bullet.h"
#include "engine/physics/Joint.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/World.h"

namespace engine {

namespace {

// Light things that get a hard knock would whirl otherwise. Radians per second.
constexpr float FASTEST_SPIN = 7;
// Rag-dolls need short steps.
constexpr float LONGEST_STEP = 0.0101f;
// How far around a free body other things are looked for.
constexpr float NEAR = 0.5f;

// The user index tells what the user pointer leads to: a Collider for a fixed object, a FreeBody
// for a moving one. Both have to be set together, as the casts below rely on them.
constexpr int OF_COLLIDER = 0;
constexpr int OF_BODY = 1;

btTransform PoseOf(const Vec3& position, const Quat& rotation) {
  return btTransform(ToBullet(rotation), ToBullet(position));
}

// The collider that takes part in a contact: bodies name the part of their shape.
Collider* ColliderOf(const btCollisionObject& object, int part) {
  if (object.getUserIndex() == OF_COLLIDER) {
    return static_cast<Collider*>(object.getUserPointer());
  }
  // Colliders runs parallel to the children of the compound shape, so a child's index finds its
  // collider. An index outside the list, such as -1 for no part, falls back on the first.
  const auto& colliders = static_cast<FreeBody*>(object.getUserPointer())->Colliders;
  return colliders.at(part < 0 || part >= static_cast<int>(colliders.size()) ? 0 : static_cast<std::size_t>(part));
}

bool CollidesWithAny(const Collider& collider, const std::vector<Collider*>& others) {
  return std::ranges::any_of(others, [&](const Collider* other) { return World::Collide(collider, *other); });
}

bool Collides(const Collider& collider, const btCollisionObject& object) {
  return object.getUserIndex() == OF_COLLIDER
             ? World::Collide(collider, *ColliderOf(object, 0))
             : CollidesWithAny(collider, static_cast<FreeBody*>(object.getUserPointer())->Colliders);
}

// Two bodies meet when any of their parts may; then the parts are asked pair by pair.
class Dispatcher : public btCollisionDispatcher {
 public:
  explicit Dispatcher(btCollisionConfiguration* configuration) : btCollisionDispatcher(configuration) {
    gCompoundChildShapePairCallback = gCompoundCompoundChildShapePairCallback = PartsCollide;
  }
  bool needsCollision(const btCollisionObject* a, const btCollisionObject* b) override {
    // The library's own test comes first: it turns down pairs that both sleep, and bodies whose
    // joint forbids contact.
    if (!btCollisionDispatcher::needsCollision(a, b)) {
      return false;
    }
    if (a->getUserIndex() == OF_COLLIDER) {
      return Collides(*ColliderOf(*a, 0), *b);
    }
    return std::ranges::any_of(static_cast<FreeBody*>(a->getUserPointer())->Colliders,
                               [b](const Collider* part) { return Collides(*part, *b); });
  }

 private:
  static bool PartsCollide(const btCollisionShape* a, const btCollisionShape* b) {
    const auto* first = static_cast<const Collider*>(a->getUserPointer());
    const auto* second = static_cast<const Collider*>(b->getUserPointer());
    return first == nullptr || second == nullptr || World::Collide(*first, *second);
  }
};

std::unique_ptr<btCollisionShape> NewShapeOf(Collider& collider, bool movesFreely) {
  ColliderRecord& record = World::RecordOf(collider);
  // Remembers for which state of the geometry the shape is made; HasAnotherSize compares it later.
  // The shape may be null, and callers then leave the collider out.
  record.Revision = record.Geometry.Revision();
  std::unique_ptr<btCollisionShape> shape = record.Geometry.NewShape(movesFreely);
  if (shape != nullptr) {
    shape->setUserPointer(&collider);
  }
  return shape;
}

// A free body without a collider has no place in the library's world, and no joint may lead to it.
bool IsInWorld(const std::unique_ptr<FreeBody>& free) {
  return free != nullptr && !free->Parts.empty();
}

bool HasAnotherSize(Collider* collider) {
  const ColliderRecord& record = World::RecordOf(*collider);
  return record.Revision != record.Geometry.Revision();
}

// Where a joint sits on its own object, and how its axes lie there.
btTransform FrameOf(const Vec3& anchor, const Vec3& axis, const Vec3& swingAxis) {
  // The columns are twist, swing and third, which become the joint's x, y and z. The swing axis
  // need not be square to the twist, but must not be parallel to it: twist (1, 0, 0) with swing
  // axis (1, 1, 0) gives third (0, 0, 1), and so swing (0, 1, 0).
  const Vec3 twist = axis.Normalised();
  const Vec3 third = Cross(twist, swingAxis).Normalised();
  const Vec3 swing = Cross(third, twist);
  return btTransform(btMatrix3x3(twist.x, swing.x, third.x, twist.y, swing.y, third.y, twist.z, swing.z, third.z),
                     ToBullet(anchor));
}

}  // namespace

struct Simulation::Library {
  // World comes last because it is built from the addresses of the other members and has to be
  // destroyed before them.
  btDefaultCollisionConfiguration Configuration;
  Dispatcher Pairs{&Configuration};
  btDbvtBroadphase Broadphase;
  btSequentialImpulseConstraintSolver Solver;
  btDiscreteDynamicsWorld World{&Pairs, &Broadphase, &Solver, &Configuration};
};

FreeBody::FreeBody() = default;
FreeBody::~FreeBody() = default;

Simulation& Simulation::Shared() {
  // Never freed: colliders may end after everything else.
  static Simulation* simulation = std::unique_ptr<Simulation>(new Simulation).release();
  return *simulation;
}

Simulation::Simulation() : _library(std::make_unique<Library>()) {
  btContactSolverInfo& solver = _library->World.getSolverInfo();
  solver.m_splitImpulse = 1;
  // Overlaps are undone by moving, never by speeding up.
  solver.m_splitImpulsePenetrationThreshold = 0;
}

// ---- bodies

void Simulation::Add(RigidBody& body) {
  _bodies.push_back(&body);
  ReleaseOuter(body);
}

void Simulation::Remove(RigidBody& body) {
  // Does nothing for a body that is not in the list, so OnDisabled and the destructor may both
  // come here.
  Release(body);
  std::erase(_bodies, &body);
}

// The next body above, which gives it parts when it comes, and gets them back when it goes.
void Simulation::ReleaseOuter(const RigidBody& body) {
  const Ref<Object> above = body.Owner().Parent();
  if (const Ref<RigidBody> outer = above ? above->GetInParents<RigidBody>() : nullptr) {
    Release(*outer);
  }
}

void Simulation::Rebuild(RigidBody& body) {
  // Dropping it is enough: Free builds it again with the new values, and the velocities outlive it
  // in RigidBody.
  Release(body);
}

FreeBody* Simulation::Free(RigidBody& body) {
  if (body._free == nullptr && body.ActiveAndEnabled() && !body._isKinematic) {
    Build(body);
  }
  return body._free.get();
}

void Simulation::Build(RigidBody& body) {
  auto free = std::make_unique<FreeBody>();
  const Object& owner = body.Owner();
  const Quat back = owner.Rotation().Inverse();
  const Vec3 origin = owner.Position();
  for (const Ref<Collider>& collider : owner.GetAllInDescendants<Collider>()) {
    if (!collider->ActiveAndEnabled() || collider->IsTrigger() || !(collider->Body() == &body)) {
      continue;
    }
    collider->WorldBounds();  // brings the geometry up to date
    if (auto part = NewShapeOf(*collider, true)) {
      free->Parts.push_back(std::move(part));
      free->Colliders.push_back(collider.Get());
      // Sums the centres in the body's own axes; their mean becomes the centre of mass, whatever
      // the sizes. Centres at x = 0 and x = 2 give a Middle of x = 1, and the parts then sit at -1
      // and 1 in the compound, because the library turns a body about its own origin.
      free->Middle += back * (World::GeometryOf(*collider).Centre() - origin);
    }
  }
  if (!free->Colliders.empty()) {
    free->Middle = free->Middle / static_cast<float>(free->Colliders.size());
  }
  free->Shape = std::make_unique<btCompoundShape>();
  for (std::size_t i = 0; i < free->Parts.size(); ++i) {
    const ColliderGeometry& geometry = World::GeometryOf(*free->Colliders[i]);
    free->Shape->addChildShape(PoseOf(back * (geometry.Centre() - origin) - free->Middle, back * geometry.Rotation()),
                               free->Parts[i].get());
    // Forget looks at the old Carrier, so it has to run before the new one is set; otherwise the
    // former body would keep its copy of the part.
    Forget(*free->Colliders[i]);  // also as a part of another body
    World::RecordOf(*free->Colliders[i]).Carrier = &body;
  }
  // Serves a body without parts, so that AddAngularImpulse still finds a usable inverse inertia.
  btVector3 inertia(1, 1, 1);
  if (!free->Parts.empty()) {
    free->Shape->calculateLocalInertia(body._mass, inertia);
  }
  btRigidBody::btRigidBodyConstructionInfo info(body._mass, nullptr, free->Shape.get(), inertia);
  info.m_startWorldTransform = PoseOf(origin + owner.Rotation() * free->Middle, owner.Rotation());
  // Drag is the share of speed lost in a second, hence at most 1: 0.25 leaves three quarters of
  // it.
  info.m_linearDamping = std::min(body._drag, 1.0f);
  info.m_angularDamping = std::min(body._angularDrag, 1.0f);
  free->Body = std::make_unique<btRigidBody>(info);
  btRigidBody& made = *free->Body;
  made.setUserIndex(OF_BODY);
  made.setUserPointer(free.get());
  made.setAngularFactor(body._freezeRotation ? 0.0f : 1.0f);
  btVector3 lowest;
  btVector3 highest;
  free->Shape->getAabb(btTransform::getIdentity(), lowest, highest);
  const btVector3 size = highest - lowest;
  // Half the smallest side. A step that takes the body farther than this is swept with a sphere of
  // half that radius, so that it doesn't jump through thin things. Sides of 2, 1 and 0.4 give a
  // threshold of 0.2 and a radius of 0.1; without parts, 0 turns the sweep off.
  const float thinnest = free->Parts.empty() ? 0 : std::min({size.x(), size.y(), size.z()}) / 2;
  made.setCcdMotionThreshold(thinnest);
  made.setCcdSweptSphereRadius(thinnest / 2);
  if (!free->Parts.empty()) {
    // Adding a body sets the world's gravity on it, so the gravity is cleared after that and not
    // before; ReadIn gives the body its own.
    _library->World.addRigidBody(&made);
    made.setGravity(btVector3(0, 0, 0));
  }
  body._free = std::move(free);
}

void Simulation::Release(RigidBody& body) {
  if (body._free == nullptr) {
    return;
  }
  // Links go first, since they refer to the library body that is destroyed below. WakeNear has to
  // come before the removal too, as it needs the body's entry in the broadphase.
  for (Joint* joint : _joints) {
    if (&joint->Owner() == &body.Owner() || joint->_connectedBody == &body) {
      Release(*joint);
    }
  }
  WakeNear(*body._free->Body);
  for (Collider* collider : body._free->Colliders) {
    World::RecordOf(*collider).Carrier = nullptr;
  }
  _library->World.removeRigidBody(body._free->Body.get());
  body._free = nullptr;
}

// ---- joints

void Simulation::Add(Joint& joint) {
  _joints.push_back(&joint);
}

void Simulation::Remove(Joint& joint) {
  Release(joint);
  std::erase(_joints, &joint);
}

void Simulation::Build(Joint& joint) {
  const Ref<RigidBody> own = joint.Get<RigidBody>();
  // The link stays null then, and ReadIn tries again in the next step.
  if (!own || !IsInWorld(own->_free)) {
    return;
  }
  const btTransform frame = FrameOf(joint._anchor.Scaled(joint.Owner().WorldScale()), joint._axis, joint._swingAxis);
  // The library counts from the centre of mass, not from the object's origin: with Middle (0, 1,
  // 0) an anchor at (0, 1.5, 0) becomes (0, 0.5, 0).
  const btTransform inOwn = PoseOf(-own->_free->Middle, {}) * frame;
  // The same frame as the connected body saw it when both were at rest.
  const btTransform atRest = PoseOf(joint._restPosition, joint._restRotation) * frame;
  // The fixed body stands at the world's origin, so a frame on it is a place in the world. That
  // serves a joint without a connected body, whose rest pose is then taken as it is, and one whose
  // connected body is not in the library's world.
  btRigidBody* connected = &btTypedConstraint::getFixedBody();
  btTransform inConnected = atRest;
  if (const Ref<RigidBody> other = joint._connectedBody) {
    if (IsInWorld(other->_free)) {
      connected = other->_free->Body.get();
      inConnected = PoseOf(-other->_free->Middle, {}) * atRest;
    } else {
      inConnected = PoseOf(other->Position(), other->Rotation()) * atRest;
    }
  }
  auto link = std::make_unique<btGeneric6DofSpring2Constraint>(*connected, *own->_free->Body, inConnected, inOwn);
  constexpr float RADIANS = SIMD_PI / 180;
  link->setLinearLowerLimit(btVector3(0, 0, 0));
  link->setLinearUpperLimit(btVector3(0, 0, 0));
  // The library counts these angles the other way round.
  link->setAngularLowerLimit(btVector3(-joint._highTwist, -joint._swing, -joint._swing2) * RADIANS);
  // So the twist limits swap places: from -20 to 70 degrees becomes from -70 to 20. The swings
  // reach equally far both ways and need no swap.
  link->setAngularUpperLimit(btVector3(-joint._lowTwist, joint._swing, joint._swing2) * RADIANS);
  _library->World.addConstraint(link.get(), true);
  joint._link = std::move(link);
}

// A kinematic body is not in the simulation: the joint hangs on a place in the world, which has to go along.
void Simulation::FollowConnected(Joint& joint) {
  const Ref<RigidBody> other = joint._connectedBody;
  auto& link = static_cast<btGeneric6DofSpring2Constraint&>(*joint._link);
  // A moving library body takes its frame along by itself; there is something to follow when the
  // link hangs on the fixed body.
  if (!other || !link.getRigidBodyA().isStaticObject()) {
    return;
  }
  if (IsInWorld(other->_free)) {
    Release(joint);
    return;
  }
  const btTransform place = PoseOf(other->Position(), other->Rotation()) *
                            PoseOf(joint._restPosition, joint._restRotation) *
                            FrameOf(joint._anchor.Scaled(joint.Owner().WorldScale()), joint._axis, joint._swingAxis);
  // Compared with the frame last set, so slow drift adds up until it counts: more than 0.0001 in
  // distance, or about 0.16 degrees. The w of a rotation is the cosine of half its angle, and its
  // sign makes no difference, hence the absolute value.
  const btTransform way = link.getFrameOffsetA().inverseTimes(place);
  if (way.getOrigin().length2() > 1e-8f || std::abs(way.getRotation().w()) < 0.999999f) {
    link.setFrames(place, link.getFrameOffsetB());
    link.getRigidBodyB().activate(true);
  }
}

void Simulation::Release(Joint& joint) {
  if (joint._link != nullptr) {
    _library->World.removeConstraint(joint._link.get());
    joint._link = nullptr;
  }
}

// ---- colliders

void Simulation::Release(Collider& collider) {
  ColliderRecord& record = World::RecordOf(collider);
  if (record.Fixed != nullptr) {
    // The wake needs the broadphase entry, so it precedes the removal. The object goes before its
    // shape, to which it holds a bare pointer.
    WakeNear(*record.Fixed);
    _library->World.removeCollisionObject(record.Fixed.get());
    record.Fixed = nullptr;
    record.Shape = nullptr;
    std::erase(_fixed, &collider);
  }
}

void Simulation::Forget(Collider& collider) {
  Release(collider);
  if (RigidBody* carrier = World::RecordOf(collider).Carrier) {
    Release(*carrier);
  }
}

void Simulation::Reshape(Collider& collider) {
  Release(collider);
  if (!collider.HasOwner() || _bodies.empty()) {
    return;
  }
  if (const Ref<RigidBody> body = collider.Body()) {
    Release(*body);
  }
}

void Simulation::CheckCarrier(Collider& collider) {
  RigidBody* carrier = World::RecordOf(collider).Carrier;
  const Ref<RigidBody> body = collider.Body();
  // Carrier is the body that holds the part now, body the one it belongs to by the hierarchy. When
  // they differ both are released, so that the old one loses the part and the new one gains it.
  if (carrier == body.Get() || collider.IsTrigger()) {
    return;
  }
  if (carrier != nullptr) {
    Release(*carrier);
  }
  if (body) {
    Release(*body);
  }
}

void Simulation::WakeNear(const btCollisionObject& object) {
  if (_bodies.empty() || object.getBroadphaseHandle() == nullptr) {
    return;
  }
  const btBroadphaseProxy& proxy = *object.getBroadphaseHandle();
  struct Wake : btBroadphaseAabbCallback {
    bool process(const btBroadphaseProxy* other) override {
      // Without force this wakes moving bodies but leaves static objects asleep, as Surround wants
      // them.
      static_cast<btCollisionObject*>(other->m_clientObject)->activate();
      return true;
    }
  } wake;
  _library->Broadphase.aabbTest(proxy.m_aabbMin, proxy.m_aabbMax, wake);
}

// ---- one step

void Simulation::MoveKinematic() {
  for (RigidBody* body : _bodies) {
    if (body->_hasGoal) {
      body->_hasGoal = false;
      body->Owner().SetPosition(body->_goal);
    }
    if (body->_hasTurnGoal) {
      body->_hasTurnGoal = false;
      body->Owner().SetRotation(body->_turnGoal);
    }
  }
}

// What has another size is taken out, and comes in anew where it is needed.
void Simulation::ReleaseResized() {
  World::Shared().FollowMoves();
  for (RigidBody* body : _bodies) {
    if (body->_free != nullptr && std::ranges::any_of(body->_free->Colliders, HasAnotherSize)) {
      Release(*body);
    }
  }
  // Backwards, because Release erases the entry from _fixed: three entries are visited as 2, 1, 0,
  // and what moves up has been looked at already.
  for (std::size_t i = _fixed.size(); i-- > 0;) {
    if (HasAnotherSize(_fixed[i])) {
      Release(*_fixed[i]);
    }
  }
}

// Brings in what lies near a free body, and follows what is in already.
void Simulation::Surround() {
  std::vector<Collider*> near;
  for (RigidBody* body : _bodies) {
    if (body->_free == nullptr || !body->_free->Body->isActive() || body->_free->Parts.empty()) {
      continue;
    }
    btVector3 lowest;
    btVector3 highest;
    body->_free->Body->getAabb(lowest, highest);
    // Faster bodies look farther: at speed 10 the reach is 0.5 + 10 x 0.05 = 1 on every side.
    const Vec3 reach = Vec3::One() * (NEAR + body->_velocity.Length() * 0.05f);
    near.clear();
    World::Shared().FindIn(Box::FromCorners(FromBullet(lowest) - reach, FromBullet(highest) + reach), near);
    for (Collider* collider : near) {
      ColliderRecord& record = World::RecordOf(*collider);
      // What has a carrier or a Fixed is in already. Colliders of a kinematic body have no
      // carrier, so they come in here as fixed objects. They stay until Release takes them out,
      // however far the free body goes.
      if (collider->IsTrigger() || record.Carrier != nullptr || record.Fixed != nullptr ||
          !CollidesWithAny(*collider, body->_free->Colliders)) {
        continue;
      }
      record.Shape = NewShapeOf(*collider, false);
      if (record.Shape != nullptr) {
        record.Fixed = std::make_unique<btCollisionObject>();
        record.Fixed->setCollisionShape(record.Shape.get());
        record.Fixed->setUserIndex(OF_COLLIDER);
        record.Fixed->setUserPointer(collider);
        record.Fixed->setActivationState(ISLAND_SLEEPING);  // or it is tested against those who sleep on it
        record.Fixed->setWorldTransform(PoseOf(record.Geometry.Centre(), record.Geometry.Rotation()));
        record.Outdated = false;
        _library->World.addCollisionObject(record.Fixed.get(), btBroadphaseProxy::StaticFilter,
                                           btBroadphaseProxy::AllFilter ^ btBroadphaseProxy::StaticFilter);
        _fixed.push_back(collider);
      }
    }
  }
  for (Collider* collider : _fixed) {
    ColliderRecord& record = World::RecordOf(*collider);
    // FollowMoves in World sets Outdated. The neighbours are woken by the old box, before the
    // object is placed anew, so that what rested on it can fall.
    if (record.Outdated) {
      record.Outdated = false;
      WakeNear(*record.Fixed);
      record.Fixed->setWorldTransform(PoseOf(record.Geometry.Centre(), record.Geometry.Rotation()));
      _library->World.updateSingleAabb(record.Fixed.get());
    }
  }
}

void Simulation::ReadIn() {
  for (RigidBody* body : _bodies) {
    FreeBody* free = Free(*body);
    if (free == nullptr) {
      continue;
    }
    btRigidBody& moved = *free->Body;
    // The game's pose wins over the library's. The body stands at the centre of mass: an unturned
    // object at (5, 0, 0) with Middle (0, 1, 0) puts it at (5, 1, 0).
    if (free->Moved) {
      free->Moved = false;
      const Object& owner = body->Owner();
      moved.setWorldTransform(PoseOf(owner.Position() + owner.Rotation() * free->Middle, owner.Rotation()));
      moved.setInterpolationWorldTransform(moved.getWorldTransform());
      moved.activate(true);
    }
    // The component keeps the velocities between steps, so they are handed over each time.
    moved.setLinearVelocity(ToBullet(body->_velocity));
    moved.setAngularVelocity(ToBullet(ClampLength(body->_angularVelocity, FASTEST_SPIN)));
    moved.setGravity(body->_useGravity ? ToBullet(Physics::Gravity()) : btVector3(0, 0, 0));
  }
  // After the bodies, as a link needs them built. The two tests are separate because
  // FollowConnected may drop the link, which is then made again at once.
  for (Joint* joint : _joints) {
    if (joint->_link != nullptr) {
      FollowConnected(*joint);
    }
    if (joint->_link == nullptr) {
      Build(*joint);
    }
  }
}

void Simulation::WriteBack() {
  // A parent first: it takes along what hangs below it.
  std::vector<std::pair<int, RigidBody*>> order;
  for (RigidBody* body : _bodies) {
    if (body->_free != nullptr) {
      int depth = 0;
      for (Ref<Object> up = body->Owner().Parent(); up; up = up->Parent()) {
        ++depth;
      }
      order.emplace_back(depth, body);
    }
  }
  std::ranges::stable_sort(order, {}, &std::pair<int, RigidBody*>::first);
  _writing = true;
  for (const auto& [depth, body] : order) {
    const btRigidBody& moved = *body->_free->Body;
    const Quat rotation = FromBullet(moved.getWorldTransform().getRotation());
    // The reverse of ReadIn: the turned Middle is taken off again, so (5, 1, 0) becomes (5, 0, 0).
    const Vec3 position = FromBullet(moved.getWorldTransform().getOrigin()) - rotation * body->_free->Middle;
    body->_velocity = FromBullet(moved.getLinearVelocity());
    body->_angularVelocity = FromBullet(moved.getAngularVelocity());
    Object& owner = body->Owner();
    // A sleeper is left alone unless its object is off by more than 0.0001, as when a parent
    // written before it took it along.
    if (moved.isActive() || (position - owner.Position()).SquaredLength() > 1e-8f) {
      owner.SetPose(position, rotation);
      owner.LocalToWorld();  // so that the next change is noticed
    }
  }
  _writing = false;
}

void Simulation::Step(float seconds) {
  MoveKinematic();
  const bool anyFree = std::ranges::any_of(_bodies, [](const RigidBody* body) { return !body->_isKinematic; });
  if (anyFree) {
    ReleaseResized();
    ReadIn();
  }
  if (anyFree && seconds > 0) {
    Surround();
  }
  const bool anyAwake = std::ranges::any_of(
      _bodies, [](const RigidBody* body) { return body->_free != nullptr && body->_free->Body->isActive(); });
  if (anyAwake && seconds > 0) {
    // For 0.02 seconds the quotient is about 1.98, which makes 2 steps of 0.01 each.
    const int count = static_cast<int>(std::ceil(seconds / LONGEST_STEP));
    const float step = seconds / static_cast<float>(count);
    std::vector<std::pair<RigidBody*, btVector3>> before;
    for (int i = 0; i < count; ++i) {
      before.clear();
      for (RigidBody* body : _bodies) {
        if (body->_free != nullptr && body->_free->Body->isActive()) {
          before.emplace_back(body, body->_free->Body->getWorldTransform().getOrigin());
        }
      }
      // With 0 substeps the library makes one step of just this length.
      _library->World.stepSimulation(step, 0);
      // What it moved beyond its speed was pushed out of something.
      for (const auto& [body, from] : before) {
        btRigidBody& moved = *body->_free->Body;
        // Where its speed alone would have taken it. With a push-out speed of 10 and a step of
        // 0.01 the rest may be 0.1 at most, so a push of 0.3 is cut to 0.1 in the same direction.
        const btVector3 own = from + moved.getLinearVelocity() * step;
        const btVector3 push = moved.getWorldTransform().getOrigin() - own;
        const float limit = body->_maxPushOutSpeed * step;
        if (push.length2() > limit * limit) {
          moved.getWorldTransform().setOrigin(own + push.normalized() * limit);
        }
      }
    }
    // Before Report, so that callbacks see the poses and velocities after the step.
    WriteBack();
  }
  // Among sleepers a contact can only end, when something is taken away.
  if (anyAwake || _library->Pairs.getNumManifolds() != _reportedManifolds) {
    Report();
  }
}

void Simulation::Report() {
  _reportedManifolds = _library->Pairs.getNumManifolds();
  std::map<Pair, Touch> touches;
  for (int i = 0; i < _library->Pairs.getNumManifolds(); ++i) {
    const btPersistentManifold& manifold = *_library->Pairs.getManifoldByIndexInternal(i);
    for (int j = 0; j < manifold.getNumContacts(); ++j) {
      const btManifoldPoint& point = manifold.getContactPoint(j);
      // The library also keeps points of shapes that are merely close; those more than 0.01 apart
      // count as no contact.
      if (point.getDistance() > 0.01f) {
        continue;
      }
      Collider* first = ColliderOf(*manifold.getBody0(), point.m_index0);
      Collider* second = ColliderOf(*manifold.getBody1(), point.m_index1);
      const Ref<RigidBody> firstBody = first->Body();
      const Ref<RigidBody> secondBody = second->Body();
      const Vec3 speed = (firstBody ? firstBody->Velocity() : Vec3()) - (secondBody ? secondBody->Velocity() : Vec3());
      const Vec3 place = FromBullet(point.getPositionWorldOnB());
      const Vec3 normal = FromBullet(point.m_normalWorldOnB);
      const auto objectOf = [](Collider& collider, const Ref<RigidBody>& body) {
        return Ref<Object>(body ? body->Owner() : collider.Owner());
      };
      // The first point found speaks for the pair; later ones change nothing. Either side gets the
      // other's speed against its own: with the first at 3 and the second at 1 along x, speed is
      // 2, so AsFirst holds -2 and AsSecond 2.
      touches.try_emplace({first->LifeKey(), second->LifeKey()},
                          Touch{{first, second, secondBody, objectOf(*second, secondBody), place, normal, -speed},
                                {second, first, firstBody, objectOf(*first, firstBody), place, -normal, speed}});
    }
  }
  // Swapped in before anyone is told; the old list shows which pairs are new and which have ended.
  const std::map<Pair, Touch> before = std::exchange(_touches, std::move(touches));
  using Tell = void (*)(const Ref<Object>&, const Collision&);
  const auto tell = [](const Touch& touch, Tell call) {
    // Both the collider's object and that of its body hear it.
    for (const auto& [own, other] : {std::pair(&touch.AsFirst, &touch.AsSecond), {&touch.AsSecond, &touch.AsFirst}}) {
      if (own->Own) {
        const Ref<Object> object(own->Own->Owner());
        call(object, *own);
        // Here other->Object belongs to the own side, as either view names its counterpart. With
        // the collider on a hand and the body on the root, the hand hears first, then the root; if
        // both are one object, it hears once.
        if (other->Object && !(other->Object == object)) {
          call(other->Object, *own);
        }
      }
    }
  };
  for (const auto& [pair, touch] : _touches) {
    const bool known = before.contains(pair);
    tell(touch, known ? &PhysicsCallbacks::CollisionStay : &PhysicsCallbacks::CollisionEnter);
  }
  for (const auto& [pair, touch] : before) {
    // An ended pair is told with the place, normal and speed of its last report.
    if (!_touches.contains(pair)) {
      tell(touch, &PhysicsCallbacks::CollisionExit);
    }
  }
}

}  // namespace engine

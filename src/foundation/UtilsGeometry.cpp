/*
 * Does the arithmetic for packed rotations, boxes, points, angles, camera views and rays. Nothing
 * is kept here between calls: swings take their phase from the game's time, and damping leaves its
 * speeds in the caller's vector. The searches by height share SortBy, which reorders the caller's
 * list before an end of it is picked. Clamping a whole rotation goes through ClampAngle for each
 * axis, and that compares angles around the circle with IsAhead.
 */
#include "engine/core/Time.h"
#include "engine/math/Scalars.h"
#include "engine/realtime/Values.h"
#include "engine/render/Camera.h"
#include "foundation/Utils.h"

namespace Vexil {

using engine::Quat;
using engine::Vec3;

std::int32_t Utils::PackRotation(const Vec3& angles) {
  // Each angle has 9 bits; one above 511 would spill into its neighbour, and a negative one would
  // set the higher bits too. (90, 180, 45) becomes 90 + 180 * 512 + 45 * 262144 = 11888730.
  return engine::ToInt(angles.x) | engine::ToInt(angles.y) << 9 | engine::ToInt(angles.z) << 18;
}
Vec3 Utils::UnpackVector3(std::int32_t packed) {
  // The shift binds before the mask: 11888730 >> 9 is 23220, whose lowest 9 bits are 180, the y
  // angle.
  const auto angle = [packed](int shift) { return static_cast<float>(packed >> shift & 0x1FF); };
  return {angle(0), angle(9), angle(18)};
}
Vec3 Utils::FromHashtable(const engine::Table& table) {
  const auto part = [&table](std::uint8_t key) { return table.Get<float>(key); };
  return {part(1), part(2), part(3)};
}

std::vector<Vec3> Utils::GetBoundsVertices(const engine::Box& box) {
  const Vec3 low = box.Lowest();
  const Vec3 high = box.Highest();
  return {low, {low.x, high.y, low.z}, high, {high.x, low.y, high.z}};
}
engine::Box Utils::ConvertFromWorldToLocalBounds(const engine::Box& world, const ObjectRef& space) {
  const auto local = [&](const Vec3& offset) { return space->PointToLocal(world.Centre + offset); };
  const Vec3 right(world.Extents.x, 0, 0);
  const Vec3 up(0, world.Extents.y, 0);
  const Vec3 size(std::abs(local(right).x) + std::abs(local(-right).x), std::abs(local(up).y) + std::abs(local(-up).y),
                  0);
  return {local({}), size * 0.5f};
}
engine::Box Utils::viewportBounds(float size) {
  return {{0.5f, 0.5f, 0.5f}, Vec3::One() * (size * 0.5f)};
}
std::vector<Vec3> Utils::GetWorldDirectionsForBoundsSides(const engine::Box& box, bool normalise) {
  const Vec3 sides[] = {{box.Extents.x, 0, 0}, {0, box.Extents.y, 0}, {0, 0, box.Extents.z}};
  Vec3 longest = sides[0];
  Vec3 shortest = sides[0];
  for (const Vec3& side : sides) {
    // Strict comparisons keep the earlier axis on a tie: extents (2, 1, 1) make x the longest, y
    // the shortest and z the middle.
    longest = side.SquaredLength() > longest.SquaredLength() ? side : longest;
    shortest = side.SquaredLength() < shortest.SquaredLength() ? side : shortest;
  }
  Vec3 middle = sides[0];
  for (const Vec3& side : sides) {
    middle = side != longest && side != shortest ? side : middle;
  }
  if (normalise) {
    return {longest.Normalised(), middle.Normalised(), shortest.Normalised()};
  }
  return {longest, middle, shortest};
}

Vec3 Utils::HeightCalpmedProject(const Vec3& point, const Vec3& from, const Vec3& to) {
  const Vec3 line = to - from;
  // The dot product over the squared length is the share of the line at the foot of the
  // perpendicular: for (3, 4, 0) and a line from the origin to (10, 0, 0) it is 30 / 100 = 0.3.
  return engine::Lerp(from, to, engine::Div(Dot(point - from, line), line.SquaredLength()));
}
Vec3 Utils::HorizontalProject(const Vec3& point, const Vec3& from, const Vec3& to) {
  // Expects from to be the lower end. The two early answers keep the share between 0 and 1 and
  // also catch a level line, which would divide by zero. Heights 2 to 6 and a point at 3 give
  // 0.25.
  if (point.y <= from.y) {
    return from;
  }
  return point.y > to.y ? to : engine::Lerp(from, to, (point.y - from.y) / (to.y - from.y));
}
Vec3 Utils::ClampVectorByHeight(const Vec3& point, float min, float max) {
  // If min exceeds max, max wins; std::clamp would be undefined there.
  return {point.x, std::min(std::max(point.y, min), max), point.z};
}

namespace {
template <class Rank>
void SortBy(std::vector<Vec3>& points, Rank rank) {
  // The callers take the front or back right after sorting, which an empty list doesn't have.
  if (points.empty()) {
    throw engine::OutOfRange("There are no points to choose from");
  }
  // Points of equal rank keep their order, so the upper search answers the last of several highest
  // points and the lower search the first of several lowest.
  std::stable_sort(points.begin(), points.end(), [&](const Vec3& a, const Vec3& b) { return rank(a) < rank(b); });
}
float HeightOf(const Vec3& point) {
  return point.y;
}
}  // namespace

Vec3 Utils::GetHeightUpperVector(std::vector<Vec3>& points) {
  SortBy(points, HeightOf);
  return points.back();
}
Vec3 Utils::GetHeightLowerVector(std::vector<Vec3>& points) {
  SortBy(points, HeightOf);
  return points.front();
}
Vec3 Utils::GetHeightMatchingVector(std::vector<Vec3>& points, const Vec3& point) {
  SortBy(points, [&](const Vec3& other) { return std::abs(other.y - point.y); });
  return points.front();
}

float Utils::pingPongSwingAngle(float min, float max, float speed) {
  // The share runs from 0 to 1 and back, so a full swing there and back takes 2 / speed seconds.
  return engine::Lerp(min, max, engine::PingPong(engine::Time::Now() * speed, 1));
}
Quat Utils::pingPongSwing(const Quat& rotation, const Vec3& axis, float min, float max, float speed) {
  return rotation * Quat::FromAngles(rotation.Angles() + axis * pingPongSwingAngle(min, max, speed));
}
Quat Utils::SmoothDampQuaternionRotation(const Quat& current, const Quat& target, Vec3& velocity, float smoothTime) {
  const Vec3 from = current.Angles();
  const Vec3 to = target.Angles();
  // Each angle is damped on its own, with its own component of the velocity, which is updated in
  // place for the next frame.
  const auto damp = [&](float a, float b, float& speed) {
    return engine::SmoothDampAngle(a, b, speed, smoothTime, engine::NO_LIMIT, engine::Time::Frame());
  };
  const float pitch = damp(from.x, to.x, velocity.x);
  const float yaw = damp(from.y, to.y, velocity.y);
  const float roll = damp(from.z, to.z, velocity.z);
  return Quat::FromAngles(pitch, yaw, roll);
}
Quat Utils::lookRotationAxis(const Vec3& direction, const Vec3& axis) {
  return Quat::LookAlong(direction) * Quat::FromAngles(axis * 90);
}
float Utils::ClampEulerAngle(float angle, float min, float max) {
  // 350 counts as -10, so limits of -30 and 30 leave it at -10.
  return std::min(std::max(angle > 180 ? angle - 360 : angle, min), max);
}

namespace {
// Whether going from the limit up to the angle is the short way. Both in [0, 360).
bool IsAhead(float angle, float limit) {
  // Both are reduced to half a circle. In the same half the larger one is ahead; in different
  // halves the smaller remainder is. Angle 10 against limit 350 compares 10 with 170 and is ahead,
  // by 20 degrees.
  const float a = angle > 180 ? angle - 180 : angle;
  const float b = limit > 180 ? limit - 180 : limit;
  return (angle > 180) != (limit > 180) ? a < b : a > b;
}
}  // namespace

float Utils::ClampAngle(float angle, float min, float max) {
  const float low = engine::WrapAngle(min);
  const float high = engine::WrapAngle(max);
  float value = engine::WrapAngle(angle);
  // First the lower limit, then the upper one. For a range from 330 to 30, 300 isn't ahead of 330
  // and becomes 330; 50 is ahead of 330, but 30 isn't ahead of 50, so it becomes 30.
  value = IsAhead(value, low) ? value : low;
  return IsAhead(high, value) ? value : high;
}
Vec3 Utils::ClampEulerRotation(const Vec3& angles, float clampX, float clampY, float clampZ) {
  // A clamp of 30 gives the range from 330 through 0 to 30.
  return {ClampAngle(angles.x, 360 - clampX, clampX), ClampAngle(angles.y, 360 - clampY, clampY),
          ClampAngle(angles.z, 360 - clampZ, clampZ)};
}

engine::Vec2 Utils::ScreenSizeInWorld(const engine::Ref<engine::Camera>& camera, float distance) {
  // Half the height is the distance times the tangent of half the field of view: 90 degrees at
  // distance 5 show a height of 10.
  const float height = 2 * distance * std::tan(camera->FieldOfView() * engine::RADIANS / 2);
  return {height * camera->Aspect(), height};
}
engine::Ref<engine::Texture> Utils::ScreenshotByCamera(int width, int height,
                                                       const engine::Ref<engine::Camera>& camera) {
  const engine::Ref<engine::RenderTarget> target = engine::RenderTarget::Create(width, height);
  camera->SetTarget(target);
  camera->RenderOnce();
  // Detached before the target is destroyed below, so that the camera doesn't keep a dead one. It
  // ends without a target, whichever it had before.
  camera->SetTarget(nullptr);
  const engine::Ref<engine::Texture> picture = engine::Texture::Create(width, height);
  target->Read({0, 0, static_cast<float>(width), static_cast<float>(height)}, *picture);
  picture->Apply();
  engine::Destroy(target);
  return picture;
}
engine::Ray Utils::RefineRayOrigin(const engine::Ray& ray, const ObjectRef& caster, const Vec3& limit,
                                   float dotThreshold, float frontOffset) {
  const auto flat = [](const Vec3& v) { return engine::Vec2(v.x, v.z).Normalised(); };
  const Vec3 place = caster->Position();
  const Vec3 toLimit(limit.x - place.x, 0, limit.z - place.z);
  const Vec3 forward = caster->Forward();
  // Heights are left out of the comparison. The dot product of the unit vectors is the cosine of
  // the angle between them, so a threshold of 0.5 accepts less than 60 degrees to either side.
  if (Dot(flat(toLimit), flat(forward)) <= dotThreshold) {
    return ray;
  }
  // Measured from the caster's position, not from the old origin of the ray.
  return {place + ray.Direction * toLimit.Length() + forward * frontOffset, ray.Direction};
}

}  // namespace Vexil

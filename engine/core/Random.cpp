/*
 * Draws random numbers, points and rotations from one shared generator, which starts from a fixed
 * seed and so repeats its sequence until Seed replaces it. Generators made separately keep their
 * own state.
 */
#include "engine/core/Random.h"

#include <cmath>

namespace engine {

namespace {
Random::Generator& Shared() {
  static Random::Generator generator(0x5eed);
  return generator;
}
}  // namespace

void Random::Seed(std::uint64_t seed) {
  Shared() = Generator(seed);
}
int Random::Range(int lo, int hi) {
  return Shared().Range(lo, hi);
}
float Random::Range(float lo, float hi) {
  // The divisor is the greatest value of Next, so the factor can reach 1.
  return lo + (hi - lo) * static_cast<float>(Shared().Next() / 4294967295.0);
}

Vec3 Random::InUnitSphere() {
  for (;;) {
    const Vec3 point(Range(-1.0f, 1.0f), Range(-1.0f, 1.0f), Range(-1.0f, 1.0f));
    if (point.SquaredLength() <= 1) {
      return point;
    }
  }
}
Vec3 Random::OnUnitSphere() {
  for (;;) {
    const Vec3 point = InUnitSphere();
    // Points within 0.1 of the centre are drawn again, as so short a vector normalises badly.
    if (point.SquaredLength() > 0.01f) {
      return point.Normalised();
    }
  }
}
Vec2 Random::InUnitDisc() {
  for (;;) {
    const Vec2 point(Range(-1.0f, 1.0f), Range(-1.0f, 1.0f));
    if (point.SquaredLength() <= 1) {
      return point;
    }
  }
}
Quat Random::Rotation() {
  return Quat::Between(Vec3::Forward(), OnUnitSphere()) * Quat::AboutAxis(Vec3::Forward(), Range(0.0f, 360.0f));
}

// A splitmix64 stream: small, quick, and good enough for spread and bots.
Random::Generator::Generator(std::uint64_t seed) : _state(seed) {}
std::uint32_t Random::Generator::Next() {
  std::uint64_t z = _state += 0x9e3779b97f4a7c15u;
  z = (z ^ (z >> 30)) * 0xbf58476d1ce4e5b9u;
  z = (z ^ (z >> 27)) * 0x94d049bb133111ebu;
  return static_cast<std::uint32_t>((z ^ (z >> 31)) >> 32);
}
int Random::Generator::Range(int lo, int hi) {
  // In 64 bits, as hi - lo can exceed an int. With lo 3 and hi 7, a draw of 0.9 gives 3 + 3 = 6.
  // An empty range takes no draw.
  const std::int64_t width = static_cast<std::int64_t>(hi) - lo;
  return width <= 0 ? lo : static_cast<int>(lo + static_cast<std::int64_t>(Double() * static_cast<double>(width)));
}
double Random::Generator::Double() {
  const std::uint64_t high = Next();
  // 32 high bits and 21 low ones make 53, divided by 2 to the power 53.
  return static_cast<double>((high << 21) ^ (Next() >> 11)) / 9007199254740992.0;
}

}  // namespace engine

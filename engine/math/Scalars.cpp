/*
 * Number helpers that wrap and compare values, ease them towards goals, clamp doubles into
 * integers and compute gradient noise. The angle functions rest on Repeat by way of WrapAngle, and
 * the SmoothDamp overloads end in one template that reads and replaces the caller's velocity. The
 * one thing kept between calls is the noise table, built on first use.
 */
#include "engine/math/Scalars.h"

#include <algorithm>
#include <array>
#include <limits>

#include "engine/core/Error.h"

namespace engine {

float Repeat(float value, float length) {
  if (!(length > 0) || !std::isfinite(value)) {
    return 0;
  }
  const float rest = std::fmod(value, length);
  const float wrapped = rest < 0 ? rest + length : rest;
  // A tiny negative rest plus the length can round up to the length itself: -1e-9 in 360 gives
  // 360, which becomes 0. Adding 0.0f turns a negative zero into a positive one.
  return wrapped < length ? wrapped + 0.0f : 0.0f;
}

float PingPong(float value, float length) {
  const float wrapped = Repeat(value, length * 2);
  return length - std::abs(wrapped - length);
}

float WrapAngle(float degrees) {
  return Repeat(degrees, 360);
}

float AngleDifference(float from, float to) {
  const float difference = WrapAngle(to - from);
  // From 350 to 10, -340 wraps to 20; from 10 to 350, 340 becomes -20. Exactly opposite angles
  // give +180.
  return difference > 180 ? difference - 360 : difference;
}

float LerpAngle(float a, float b, float factor) {
  return a + AngleDifference(a, b) * Clamp01(factor);
}

float MoveTowards(float from, float to, float step) {
  return std::abs(to - from) <= step ? to : from + Sign(to - from) * step;
}

bool Approximately(float a, float b) {
  const float larger = std::max(std::abs(a), std::abs(b));
  // The tiny floor makes 0 equal to 0, which the strict comparison would otherwise deny.
  return std::abs(b - a) < std::max(1e-6f * larger, 8 * std::numeric_limits<float>::denorm_min());
}

namespace {

template <class V>
V Damped(const V& current, const V& target, V& velocity, float time, float maxSpeed, float step, V (*clamp)(V, float),
         bool (*passed)(V, V)) {
  if (!(step > 0)) {
    return current;
  }
  const float smoothTime = std::max(time, 0.0001f);
  const float omega = 2 / smoothTime;
  const float x = omega * step;
  // A cheap approximation of exp(-x): time 0.5 and step 0.1 give x = 0.4 and a decay of about
  // 0.670.
  const float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
  // Capping the lag caps the speed: a far target is replaced by a nearer goal on the same line.
  const V change = clamp(current - target, maxSpeed * smoothTime);
  const V goal = current - change;
  const V pull = (velocity + change * omega) * step;
  const V next = goal + (change + pull) * decay;
  // Never beyond the goal.
  if (passed(target - current, next - target)) {
    velocity = V();
    return target;
  }
  velocity = (velocity - pull * omega) * decay;
  return next;
}

template <class V>
V DampedVector(const V& current, const V& target, V& velocity, float time, float maxSpeed, float step) {
  return Damped<V>(
      current, target, velocity, time, maxSpeed, step, [](V v, float longest) { return ClampLength(v, longest); },
      [](V way, V beyond) { return Dot(way, beyond) > 0; });
}

}  // namespace

float SmoothDamp(float current, float target, float& velocity, float time, float maxSpeed, float step) {
  return Damped<float>(
      current, target, velocity, time, maxSpeed, step,
      [](float v, float longest) { return std::clamp(v, -longest, longest); },
      [](float way, float beyond) { return way * beyond > 0; });
}
float SmoothDampAngle(float current, float target, float& velocity, float time, float maxSpeed, float step) {
  // The target becomes the nearest equal angle, 370 for 350 to 10, so the result can leave [0,
  // 360).
  return SmoothDamp(current, current + AngleDifference(current, target), velocity, time, maxSpeed, step);
}
Vec2 SmoothDamp(const Vec2& current, const Vec2& target, Vec2& velocity, float time, float maxSpeed, float step) {
  return DampedVector(current, target, velocity, time, maxSpeed, step);
}
Vec3 SmoothDamp(const Vec3& current, const Vec3& target, Vec3& velocity, float time, float maxSpeed, float step) {
  return DampedVector(current, target, velocity, time, maxSpeed, step);
}

double RoundEven(double value) {
  return std::nearbyint(value);
}
float RoundEven(float value) {
  return std::nearbyint(value);
}

namespace {

template <class T>
T Clamped(double value) {
  // The first power of two above the range, exact as a double, which the largest 64-bit integer is
  // not. Casting a value outside the range would be undefined.
  const double end = std::ldexp(1.0, std::numeric_limits<T>::digits);
  if (std::isnan(value)) {
    return 0;
  }
  return value >= end    ? std::numeric_limits<T>::max()
         : value <= -end ? std::numeric_limits<T>::min()
                         : static_cast<T>(value);
}

}  // namespace

std::int32_t ToInt(double value) {
  return Clamped<std::int32_t>(value);
}
std::int64_t ToLong(double value) {
  return Clamped<std::int64_t>(value);
}

void ThrowOverflow() {
  throw Overflow("The number is outside the range of its type");
}

namespace {

// The numbers 0 to 255 in a fixed disorder.
const std::array<std::uint8_t, 256>& Disorder() {
  static const std::array<std::uint8_t, 256> table = [] {
    std::array<std::uint8_t, 256> result{};
    for (std::size_t i = 0; i < result.size(); ++i) {
      result[i] = static_cast<std::uint8_t>(i);
    }
    std::uint32_t state = 0x9E3779B9;
    for (std::size_t i = result.size() - 1; i > 0; --i) {
      state = state * 1664525 + 1013904223;
      // Swapping keeps each number in the table exactly once. The fixed start and factors make the
      // order, and so the noise, the same in every run.
      std::swap(result[i], result[(state >> 16) % (i + 1)]);
    }
    return result;
  }();
  return table;
}

float Slope(int hash, float x, float y, float z) {
  // Twelve directions to the edges of a cube, four of them twice.
  const int h = hash & 15;
  const float u = h < 8 ? x : y;
  const float v = h < 4 ? y : h == 12 || h == 14 ? x : z;
  return ((h & 1) ? -u : u) + ((h & 2) ? -v : v);
}

}  // namespace

float PerlinNoise(float x, float y, float z) {
  const auto& p = Disorder();
  // Cells wrap at 256, so the noise repeats after 256 units on each axis; the mask also takes cell
  // -1 to 255.
  const auto cell = [](float v) { return static_cast<int>(ToLong(std::floor(v)) & 255); };
  // Flat at 0 and 1, so neighbouring cells join without a crease.
  const auto fade = [](float t) { return t * t * t * (t * (t * 6 - 15) + 10); };
  const int cx = cell(x), cy = cell(y), cz = cell(z);
  const float fx = x - std::floor(x), fy = y - std::floor(y), fz = z - std::floor(z);

  const auto corner = [&](int dx, int dy, int dz) {
    // The table is looked up three times in a chain, so the hash depends on the order of the
    // coordinates.
    const int row = p[static_cast<std::size_t>((cx + dx) & 255)];
    const int column = p[static_cast<std::size_t>((row + cy + dy) & 255)];
    return Slope(p[static_cast<std::size_t>((column + cz + dz) & 255)], fx - static_cast<float>(dx),
                 fy - static_cast<float>(dy), fz - static_cast<float>(dz));
  };
  const auto edge = [&](int dy, int dz) { return Lerp(corner(0, dy, dz), corner(1, dy, dz), fade(fx)); };
  const auto side = [&](int dz) { return Lerp(edge(0, dz), edge(1, dz), fade(fy)); };
  return Lerp(side(0), side(1), fade(fz));
}

}  // namespace engine

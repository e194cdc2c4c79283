#pragma once

#include <cmath>
#include <cstdint>
#include <limits>
#include <type_traits>

#include "engine/math/Vectors.h"

namespace engine {

inline constexpr float PI = 3.14159274f;
inline constexpr float DEGREES = 57.29578f;      // times radians
inline constexpr float RADIANS = 0.0174532924f;  // times degrees

// Zero counts as positive.
constexpr float Sign(float value) {
  return value >= 0 ? 1.0f : -1.0f;
}
// Not a number gives 0.
constexpr float Clamp01(float value) {
  return value > 1 ? 1.0f : value > 0 ? value : 0.0f;
}

// All blends clamp their factor to 0..1.
constexpr float Lerp(float a, float b, float factor) {
  return a + (b - a) * Clamp01(factor);
}
constexpr Vec2 Lerp(const Vec2& a, const Vec2& b, float factor) {
  return a + (b - a) * Clamp01(factor);
}
constexpr Vec3 Lerp(const Vec3& a, const Vec3& b, float factor) {
  return a + (b - a) * Clamp01(factor);
}
// Where the value lies between the two, 0..1; 0 when they are equal.
constexpr float InverseLerp(float a, float b, float value) {
  return a == b ? 0.0f : Clamp01((value - a) / (b - a));
}
constexpr float SmoothStep(float a, float b, float factor) {
  const float t = Clamp01(factor);
  return a + (b - a) * (t * t * (3 - 2 * t));
}

// The value wrapped into [0, length), and mirrored at every other length.
float Repeat(float value, float length);
float PingPong(float value, float length);

// Degrees. The difference is the short way, -180 to 180.
float AngleDifference(float from, float to);
float LerpAngle(float a, float b, float factor);
// In [0, 360).
float WrapAngle(float degrees);

// Lands exactly on the goal.
float MoveTowards(float from, float to, float step);

// Equal but for the rounding of a few steps.
bool Approximately(float a, float b);

// Follows a goal like a critically damped spring that needs about `time` seconds. The velocity is kept by the caller
// from call to call. A step of 0 changes nothing.
inline constexpr float NO_LIMIT = std::numeric_limits<float>::infinity();
float SmoothDamp(float current, float target, float& velocity, float time, float maxSpeed, float step);
float SmoothDampAngle(float current, float target, float& velocity, float time, float maxSpeed, float step);
Vec2 SmoothDamp(const Vec2& current, const Vec2& target, Vec2& velocity, float time, float maxSpeed, float step);
Vec3 SmoothDamp(const Vec3& current, const Vec3& target, Vec3& velocity, float time, float maxSpeed, float step);

// To the nearest whole number, halves to the even one.
double RoundEven(double value);
float RoundEven(float value);

// Towards zero, clamped to the range of the result; not a number gives 0.
std::int32_t ToInt(double value);
std::int64_t ToLong(double value);
inline std::int32_t FloorToInt(double value) {
  return ToInt(std::floor(value));
}
inline std::int32_t CeilToInt(double value) {
  return ToInt(std::ceil(value));
}
inline std::int32_t RoundToInt(double value) {
  return ToInt(RoundEven(value));
}

[[noreturn]] void ThrowOverflow();

// The value in another number type, cut towards zero; throws Overflow when it doesn't fit.
template <class To, class From>
To Checked(From value) {
  static_assert(std::is_integral_v<To> && std::is_arithmetic_v<From>);
  if constexpr (std::is_floating_point_v<From>) {
    // Both bounds are powers of two, so they are exact in every floating type.
    const From cut = std::trunc(value);
    const From end = std::ldexp(From(1), std::numeric_limits<To>::digits);
    if (!(cut < end && cut >= (std::is_signed_v<To> ? -end : From(0)))) {
      ThrowOverflow();
    }
  } else {
    const To result = static_cast<To>(value);
    if (static_cast<From>(result) != value || (result < To(0)) != (value < From(0))) {
      ThrowOverflow();
    }
  }
  return static_cast<To>(value);
}

// For divisors that come from outside.
template <class T>
constexpr T Div(T a, std::type_identity_t<T> b, std::type_identity_t<T> ifZero = T(0)) {
  return b == T(0) ? ifZero : a / b;
}

// Gradient noise, about -1..1, zero at whole coordinates; the same for the same place in every run.
float PerlinNoise(float x, float y, float z);

}  // namespace engine

#pragma once

#include <cstdint>

#include "engine/math/Rotation.h"

namespace engine {

class Random {
 public:
  static void Seed(std::uint64_t seed);
  // Without hi; lo when both are equal.
  static int Range(int lo, int hi);
  // With both ends.
  static float Range(float lo, float hi);
  static float Value() { return Range(0.0f, 1.0f); }
  static Vec3 InUnitSphere();
  static Vec3 OnUnitSphere();
  static Vec2 InUnitDisc();
  static Quat Rotation();

  // A stream of its own.
  class Generator {
   public:
    explicit Generator(std::uint64_t seed);
    std::uint32_t Next();
    // Without hi.
    int Range(int lo, int hi);
    // In [0, 1).
    double Double();

   private:
    std::uint64_t _state;
  };
};

}  // namespace engine

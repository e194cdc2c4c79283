#pragma once

// Between the engine's numbers and the library's. Only for .cpp files of this folder that use the library.

#include <LinearMath/btTransform.h>

#include "engine/math/Rotation.h"

namespace engine {

inline btVector3 ToBullet(const Vec3& v) {
  return {v.x, v.y, v.z};
}
inline btQuaternion ToBullet(const Quat& q) {
  return {q.x, q.y, q.z, q.w};
}
inline Vec3 FromBullet(const btVector3& v) {
  return {v.x(), v.y(), v.z()};
}
inline Quat FromBullet(const btQuaternion& q) {
  return {q.x(), q.y(), q.z(), q.w()};
}

}  // namespace engine

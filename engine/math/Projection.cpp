/*
 * Does the matrix work of a camera by handing the 16 cells to glm and copying the results back.
 * Read and Written rely on both sides storing whole columns one after the other.
 */
#include "engine/math/Projection.h"

#include <algorithm>
#include <glm/ext/matrix_clip_space.hpp>
#include <glm/ext/matrix_float4x4.hpp>
#include <glm/gtc/type_ptr.hpp>
#include <glm/matrix.hpp>

#include "engine/math/Scalars.h"

namespace engine {

namespace {

glm::mat4 Read(const Projection& projection) {
  return glm::make_mat4(projection.Cells.data());
}

Projection Written(const glm::mat4& matrix) {
  Projection result;
  std::copy_n(glm::value_ptr(matrix), result.Cells.size(), result.Cells.begin());
  return result;
}

}  // namespace

// The axes end in 0 and the origin in 1, so the origin moves points while their w stays 1.
Projection::Projection(const Matrix& m)
    : Cells{m.AxisX.x, m.AxisX.y, m.AxisX.z, 0, m.AxisY.x,  m.AxisY.y,  m.AxisY.z,  0,
            m.AxisZ.x, m.AxisZ.y, m.AxisZ.z, 0, m.Origin.x, m.Origin.y, m.Origin.z, 1} {}

Projection Projection::Perspective(float degrees, float aspect, float near, float far) {
  // glm takes radians. LH lets z grow away from the viewer, and NO maps depth to -1..1.
  return Written(glm::perspectiveLH_NO(RADIANS * degrees, aspect, near, far));
}

Projection Projection::Orthographic(float halfHeight, float aspect, float near, float far) {
  // A halfHeight of 5 at aspect 2 spans -10..10 across and -5..5 upright.
  const float halfWidth = halfHeight * aspect;
  return Orthographic(-halfWidth, halfWidth, -halfHeight, halfHeight, near, far);
}

Projection Projection::Orthographic(float left, float right, float bottom, float top, float near, float far) {
  return Written(glm::orthoLH_NO(left, right, bottom, top, near, far));
}

Projection Projection::operator*(const Projection& o) const {
  return Written(Read(*this) * Read(o));
}

Projection Projection::Inverse() const {
  return Written(glm::inverse(Read(*this)));
}

Vec3 Projection::Point(const Vec3& point) const {
  // The fourth number 1 makes the matrix's translation count.
  const glm::vec4 result = Read(*this) * glm::vec4(point.x, point.y, point.z, 1);
  return result.w == 0 ? Vec3() : Vec3(result.x, result.y, result.z) / result.w;
}

}  // namespace engine

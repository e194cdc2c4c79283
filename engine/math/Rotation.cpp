#include "engine/math/Rotation.h"

#include <algorithm>
#include <array>

#include "engine/math/Scalars.h"

namespace engine {

namespace {

using Row = std::array<double, 3>;

Row CrossOf(const Row& a, const Row& b) {
  return {a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0]};
}
double DotOf(const Row& a, const Row& b) {
  return a[0] * b[0] + a[1] * b[1] + a[2] * b[2];
}

float Length(const Quat& q) {
  return std::sqrt(Dot(q, q));
}

Quat Blend(const Quat& a, float partA, const Quat& b, float partB) {
  return Quat(a.x * partA + b.x * partB, a.y * partA + b.y * partB, a.z * partA + b.z * partB,
              a.w * partA + b.w * partB)
      .Normalised();
}

// The rotation whose axes are these, square to each other and of length 1.
Quat FromAxes(const Vec3& x, const Vec3& y, const Vec3& z) {
  // Four times the squares of w, x, y and z: the largest one is safe to divide by.
  const std::array<float, 4> squares = {1 + x.x + y.y + z.z, 1 + x.x - y.y - z.z, 1 - x.x + y.y - z.z,
                                        1 - x.x - y.y + z.z};
  switch (std::max_element(squares.begin(), squares.end()) - squares.begin()) {
    case 0:
      return Quat(y.z - z.y, z.x - x.z, x.y - y.x, squares[0]).Normalised();
    case 1:
      return Quat(squares[1], x.y + y.x, z.x + x.z, y.z - z.y).Normalised();
    case 2:
      return Quat(x.y + y.x, squares[2], y.z + z.y, z.x - x.z).Normalised();
    default:
      return Quat(z.x + x.z, y.z + z.y, squares[3], x.y - y.x).Normalised();
  }
}

float SquaredDifference(const Quat& a, const Quat& b) {
  const float sign = Sign(Dot(a, b));
  const Quat d(a.x - sign * b.x, a.y - sign * b.y, a.z - sign * b.z, a.w - sign * b.w);
  return Dot(d, d);
}

// Rounding below zero must not read as nearly a full turn.
float ReadAngle(double radians) {
  const float degrees = WrapAngle(static_cast<float>(radians * (180 / 3.14159265358979323846)));
  return degrees > 359.9999f ? 0 : degrees;
}

// Without a clamp: a negative part turns away.
Quat Turned(const Quat& a, const Quat& b, float part) {
  const float sign = Sign(Dot(a, b));
  const float half = RADIANS * AngleBetween(a, b) / 2;
  const float sine = std::sin(half);
  if (sine < 1e-4f) {
    return Blend(a, 1 - part, b, part * sign);
  }
  return Blend(a, std::sin((1 - part) * half) / sine, b, sign * std::sin(part * half) / sine);
}

}  // namespace

Quat Quat::FromAngles(const Vec3& degrees) {
  const auto half = [](float angle) { return static_cast<double>(angle) * (3.14159265358979323846 / 360); };
  const double sp = std::sin(half(degrees.x)), cp = std::cos(half(degrees.x));
  const double sy = std::sin(half(degrees.y)), cy = std::cos(half(degrees.y));
  const double sr = std::sin(half(degrees.z)), cr = std::cos(half(degrees.z));
  return {static_cast<float>(cy * sp * cr + sy * cp * sr), static_cast<float>(sy * cp * cr - cy * sp * sr),
          static_cast<float>(cy * cp * sr - sy * sp * cr), static_cast<float>(cy * cp * cr + sy * sp * sr)};
}

Quat Quat::AboutAxis(const Vec3& axis, float degrees) {
  const Vec3 unit = axis.Normalised();
  if (unit.SquaredLength() == 0) {
    return {};
  }
  const Vec3 v = unit * std::sin(RADIANS * degrees / 2);
  return {v.x, v.y, v.z, std::cos(RADIANS * degrees / 2)};
}

Quat Quat::LookAlong(const Vec3& direction, const Vec3& up) {
  const Vec3 z = direction.Normalised();
  if (z.SquaredLength() == 0) {
    return {};
  }
  const Vec3 x = Cross(up.SquaredLength() > 0 ? up.Normalised() : Vec3::Up(), z).Normalised();
  if (x.SquaredLength() == 0) {
    return Between(Vec3::Forward(), z);
  }
  return FromAxes(x, Cross(z, x), z);
}

Quat Quat::Between(const Vec3& from, const Vec3& to) {
  const Row a{from.x, from.y, from.z};
  const Row b{to.x, to.y, to.z};
  const double lengths = std::sqrt(DotOf(a, a) * DotOf(b, b));
  if (lengths == 0) {
    return {};
  }
  const double w = 1 + DotOf(a, b) / lengths;
  if (w < 1e-12) {
    // Opposite: any axis square to them serves, an upright one if there is one.
    const Vec3 upright = ProjectOnPlane(Vec3::Up(), from).Normalised();
    return AboutAxis(upright.SquaredLength() > 0 ? upright : Vec3::Right(), 180);
  }
  const Row axis = CrossOf(a, b);
  const double size = std::sqrt(2 * w) * lengths;
  return {static_cast<float>(axis[0] / size), static_cast<float>(axis[1] / size), static_cast<float>(axis[2] / size),
          static_cast<float>(std::sqrt(w / 2))};
}

Vec3 Quat::Angles() const {
  // With half angles p, y and r these four are (cos p + sin p) times the cosine and sine of y - r, and (cos p - sin p)
  // times those of y + r: exact everywhere, where sines read from a matrix lose all digits near a pitch of 90 degrees.
  const double differenceCos = static_cast<double>(w) + x;
  const double differenceSin = static_cast<double>(y) - z;
  const double sumCos = static_cast<double>(w) - x;
  const double sumSin = static_cast<double>(y) + z;
  const double plus = std::hypot(differenceCos, differenceSin);
  const double minus = std::hypot(sumCos, sumSin);

  double sum = std::atan2(sumSin, sumCos);
  double difference = std::atan2(differenceSin, differenceCos);
  // Straight up or down, yaw and roll turn about the same line: all of it is yaw.
  constexpr double NOTHING = 1e-6;
  if (minus < NOTHING) {
    sum = difference;
  } else if (plus < NOTHING) {
    difference = sum;
  }
  return {ReadAngle(2 * std::atan2(plus, minus) - 3.14159265358979323846 / 2), ReadAngle(sum + difference),
          ReadAngle(sum - difference)};
}

Vec3 Quat::AnglesNear(const Vec3& hint) const {
  // Finer than equality, so that slow turns aren't swallowed.
  return SquaredDifference(*this, FromAngles(hint)) < 1e-12f
             ? Vec3(WrapAngle(hint.x), WrapAngle(hint.y), WrapAngle(hint.z))
             : Angles();
}

Quat Quat::Inverse() const {
  return {-x, -y, -z, w};
}

Quat Quat::Normalised() const {
  const float length = Length(*this);
  return length > 0 ? Quat(x / length, y / length, z / length, w / length) : Quat();
}

bool Quat::operator==(const Quat& o) const {
  return SquaredDifference(*this, o) < 1e-10f;
}

float AngleBetween(const Quat& a, const Quat& b) {
  const Quat turn = a.Inverse() * b;
  return 2 * DEGREES * std::atan2(Vec3(turn.x, turn.y, turn.z).Length(), std::abs(turn.w));
}

Quat Lerp(const Quat& a, const Quat& b, float factor) {
  const float t = Clamp01(factor);
  return Blend(a, 1 - t, b, t * Sign(Dot(a, b)));
}

Quat TurnTowards(const Quat& from, const Quat& to, float degrees) {
  const float angle = AngleBetween(from, to);
  return angle <= degrees || angle == 0 ? to : Turned(from, to, degrees / angle);
}

Matrix Matrix::Pose(const Vec3& position, const Quat& rotation, const Vec3& scale) {
  return {rotation * Vec3(scale.x, 0, 0), rotation * Vec3(0, scale.y, 0), rotation * Vec3(0, 0, scale.z), position};
}

namespace {

using Square = std::array<Row, 3>;

Square Transposed(const Square& m) {
  Square result;
  for (std::size_t i = 0; i < 3; ++i) {
    result[i] = {m[0][i], m[1][i], m[2][i]};
  }
  return result;
}

// Given the columns, the rows of the inverse.
Square Inverted(const Square& c) {
  const Row yz = CrossOf(c[1], c[2]), zx = CrossOf(c[2], c[0]), xy = CrossOf(c[0], c[1]);
  const double determinant = DotOf(c[0], yz);
  Square rows = {yz, zx, xy};
  for (Row& row : rows) {
    for (double& value : row) {
      value /= determinant;
    }
  }
  return rows;
}

// A direction square to all three, which lie in one plane; zero when they lie on one line.
Row NormalOf(const Square& vectors, double smallest) {
  Row normal{};
  double longest = smallest;
  for (std::size_t i = 0; i < 3; ++i) {
    const Row candidate = CrossOf(vectors[i], vectors[(i + 1) % 3]);
    const double length = std::sqrt(DotOf(candidate, candidate));
    if (length > longest) {
      longest = length;
      normal = {candidate[0] / length, candidate[1] / length, candidate[2] / length};
    }
  }
  return normal;
}

// The closest there is to an inverse of a flat transform: what lies outside its plane or line gives zero.
Square FlatInverted(const Square& c) {
  const double size = DotOf(c[0], c[0]) + DotOf(c[1], c[1]) + DotOf(c[2], c[2]);
  if (size == 0) {
    return {};
  }
  const Row out = NormalOf(c, 1e-6 * size);
  const Row in = NormalOf(Transposed(c), 1e-6 * size);
  Square result = c;
  if (DotOf(out, out) == 0 || DotOf(in, in) == 0) {
    for (Row& row : result) {
      for (double& value : row) {
        value /= size;
      }
    }
    return result;
  }
  // Lend it the missing direction, as large as the others are, and take it away again.
  const double lent = std::sqrt(size);
  for (std::size_t i = 0; i < 3; ++i) {
    for (std::size_t k = 0; k < 3; ++k) {
      result[i][k] += lent * in[i] * out[k];
    }
  }
  result = Inverted(result);
  for (std::size_t i = 0; i < 3; ++i) {
    for (std::size_t k = 0; k < 3; ++k) {
      result[i][k] -= in[i] * out[k] / lent;
    }
  }
  return result;
}

}  // namespace

Matrix Matrix::Inverse() const {
  const Square columns = {Row{AxisX.x, AxisX.y, AxisX.z}, Row{AxisY.x, AxisY.y, AxisY.z},
                          Row{AxisZ.x, AxisZ.y, AxisZ.z}};
  const double determinant = DotOf(columns[0], CrossOf(columns[1], columns[2]));
  const double volume = std::sqrt(DotOf(columns[0], columns[0]) * DotOf(columns[1], columns[1])) *
                        std::sqrt(DotOf(columns[2], columns[2]));
  const Square rows = std::abs(determinant) > 1e-6 * volume ? Inverted(columns) : FlatInverted(columns);

  const auto column = [&rows](std::size_t i) {
    return Vec3(static_cast<float>(rows[0][i]), static_cast<float>(rows[1][i]), static_cast<float>(rows[2][i]));
  };
  Matrix result{column(0), column(1), column(2), {}};
  result.Origin = -result.Vector(Origin);
  return result;
}

}  // namespace engine

/*
 * Turns catalogue rows and places into the tables that battle messages carry, and reads places
 * back from what clients send.
 */
#include "server/battle/Wire.h"

namespace server {
namespace {

engine::Value InWidth(const Json& number, const std::string& width) {
  if (width == "bool") {
    return number != 0;
  }
  if (width == "byte") {
    return number.get<std::uint8_t>();
  }
  if (width == "short") {
    return number.get<std::int16_t>();
  }
  // Any width other than the four named here ends up as a float.
  return width == "int" ? engine::Value(number.get<int>()) : engine::Value(number.get<float>());
}

}  // namespace

Table ToTable(const Parameters& parameters) {
  Table table;
  for (const auto& [key, value] : parameters) {
    table[key] = value;
  }
  return table;
}

Parameters RowOf(const Catalogue& goods, const std::string& list, std::size_t row, const std::string& width) {
  Parameters cells;
  for (const auto& [key, value] : goods.List(list).at(row).items()) {
    // Columns whose name doesn't begin with a digit have no protocol key and are left out. A width
    // given by the caller overrides that of every column.
    if (std::isdigit(static_cast<unsigned char>(key[0]))) {
      cells[std::stoi(key)] = InWidth(value, width.empty() ? goods.Width(list, key) : width);
    }
  }
  return cells;
}

Table TransformOf(const Vec3& place, float turn) {
  using Key = TarskTransformKeys;
  return {{Key::X, place.x}, {Key::Y, place.y}, {Key::Z, place.z}, {Key::RotationY, turn}};
}

Vec3 CheckedPlace(const Vec3& place) {
  constexpr float FARTHEST = 100'000;
  // Written as a negated "less than" so that NaN, which fails every comparison, is refused along
  // with infinity.
  if (!(place.Length() < FARTHEST)) {
    throw Denied("No such place");
  }
  return place;
}

Vec3 PlaceIn(const Table& transform) {
  using Key = TarskTransformKeys;
  return CheckedPlace({transform.Get<float>(Key::X), transform.Get<float>(Key::Y), transform.Get<float>(Key::Z)});
}

}  // namespace server

#pragma once

#include "engine/math/Vectors.h"
#include "network/realtime/battle/Codes.h"
#include "network/realtime/battle/Keys.h"
#include "server/Link.h"

// How things stand in battle messages. The clients read every number with its exact width.
namespace server {

using engine::Parameters;
using engine::Table;
using engine::Vec3;
using Event = Vexil::Network::Nexar::Battle::EventCode;
using Operation = Vexil::Network::Nexar::Battle::OperationCode;
namespace Keys = Vexil::Network::Nexar::Battle::Keys;
using Vexil::Network::Nexar::Battle::ParameterKey;
using Vexil::Network::Nexar::Battle::ReturnCode;

template <class T>
std::uint8_t Byte(T value) {
  return static_cast<std::uint8_t>(value);
}
template <class T>
std::int16_t Short(T value) {
  return static_cast<std::int16_t>(value);
}

Table ToTable(const Parameters& parameters);
// The cells of a row that stand under a key of the protocol, in the width of their column, or all in one.
Parameters RowOf(const Catalogue& goods, const std::string& list, std::size_t row = 0, const std::string& width = {});

// A place, and the direction in degrees in which one looks from there.
Table TransformOf(const Vec3& place, float turn = 0);
// What a client sent as a place; throws when it is none.
Vec3 CheckedPlace(const Vec3& place);
Vec3 PlaceIn(const Table& transform);

}  // namespace server

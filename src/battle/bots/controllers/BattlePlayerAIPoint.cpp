/*
 * Builds the points that bots head for, from the server's data or from an element of a map, and
 * turns the yaw of each into a direction vector.
 */
#include "battle/bots/controllers/BattlePlayerAIPoint.h"

#include <charconv>

#include "engine/core/Error.h"
#include "engine/json/Xml.h"
#include "engine/math/Rotation.h"
#include "network/realtime/AIDataContract.h"

namespace BattlePlayerAI {

namespace {

// Used when the server sends no weight; a map's element must have one.
constexpr std::uint8_t DEFAULT_WEIGHT = 100;

// Pitch and roll are 0, so the direction stays level; a yaw of 0 gives Forward itself.
engine::Vec3 DirectionOf(float yaw) {
  return engine::Quat::FromAngles(0, yaw, 0) * engine::Vec3::Forward();
}

template <class T>
T Read(const engine::XmlElement& element, const std::string& attribute) {
  const std::string text = element.Attribute(attribute);
  T value{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  // The number must fill the whole text: "12" is read, while "12a", " 12" and an empty text throw,
  // as does "300" for a std::uint8_t.
  if (error != std::errc() || end != text.data() + text.size()) {
    throw engine::ParseError("A point for bots has no number for " + attribute);
  }
  return value;
}

}  // namespace

BattlePlayerAIPoint::BattlePlayerAIPoint(
    const Vexil::Network::Nexar::Battle::DataContract::AI::AIPointDataContract& data)
    : Team(data.Team),
      Type(static_cast<BattlePlayerAIDestinationType>(data.Type)),
      Position(data.Position),
      Direction(DirectionOf(data.Rotation)),
      Weight(data.Weight.value_or(DEFAULT_WEIGHT)) {}

BattlePlayerAIPoint::BattlePlayerAIPoint(const engine::XmlElement& element)
    : Team(Read<std::uint8_t>(element, "team")),
      Type(static_cast<BattlePlayerAIDestinationType>(Read<std::uint8_t>(element, "type"))),
      Position(Read<float>(element, "x"), Read<float>(element, "y"), Read<float>(element, "z")),
      Direction(DirectionOf(Read<float>(element, "rot"))),
      Weight(Read<std::uint8_t>(element, "weight")) {}

}  // namespace BattlePlayerAI

/*
 * Turns the nested tables that describe a room's bots into typed records. AIDataContract reads the
 * outer table and hands each inner one to the constructor of the record it belongs to: six value
 * ranges, the motor settings and the list of points. Each constructor wraps its table in a
 * RecordReader and copies the fields out by key.
 */
#include "network/realtime/battle/BotRecords.h"

#include "engine/text/Format.h"
#include "network/realtime/battle/RecordReader.h"

namespace Vexil::Network::Nexar::Battle::DataContract::AI {

using engine::Parameters;

template <class T>
AIDegrateValueDataContract<T>::AIDegrateValueDataContract(const Parameters& table) {
  const RecordReader from(this, table);
  from.Required(TarskAIKeys::DegradeStart, Start);
  from.Required(TarskAIKeys::DegradeStep, Step);
  from.Required(TarskAIKeys::DegradeMin, Min);
  from.Required(TarskAIKeys::DegradeMax, Max);
}
// The template's constructor is defined in this source file, so other sources can link only
// against the types instantiated here. A range of another type needs its own line.
template struct AIDegrateValueDataContract<std::uint8_t>;
template struct AIDegrateValueDataContract<std::int32_t>;
template struct AIDegrateValueDataContract<float>;

AIPointDataContract::AIPointDataContract(const Parameters& table) {
  const RecordReader from(this, table);
  from.Required(TarskAIPointKeys::Position, Position);
  from.Required(TarskAIPointKeys::Rotation, Rotation);
  from.Required(TarskAIPointKeys::Team, Team);
  from.Required(TarskAIPointKeys::Type, Type);
  from.Optional(TarskAIPointKeys::Weight, Weight);
}

// The vector's range constructor calls the explicit table constructor for each element, so the
// points keep the order of the tables and an empty list gives an empty vector.
std::vector<AIPointDataContract> AIPointDataContract::ToArray(const std::vector<Parameters>& tables) {
  return {tables.begin(), tables.end()};
}

std::string AIPointDataContract::ToText() const {
  return Format("AIPointDataContract Position:{0} Rotation:{1} Team:{2} Type:{3} Weight:{4}", Position, Rotation, Team,
                Type, Weight);
}

AIMotorConfigDataContract::AIMotorConfigDataContract(const Parameters& table) {
  const RecordReader from(this, table);
  from.Optional(TarskAIKeys::JumpHeight, JumpHeight);
  from.Optional(TarskAIKeys::JumpDuration, JumpDuration);
}

AIDataContract::AIDataContract(const Parameters& table) {
  const RecordReader from(this, table);
  // The record type is deduced from the field, so one lambda serves the byte, int and float ranges
  // as well as the motor settings. The field is replaced as a whole.
  const auto nested = [&from](TarskAIKeys key, auto& field) {
    field = std::remove_reference_t<decltype(field)>(from.template Get<Parameters>(key));
  };
  from.Required(TarskAIKeys::Radar, Radar);
  from.Required(TarskAIKeys::Chase, Chase);
  from.Required(TarskAIKeys::Speed, Speed);
  from.Required(TarskAIKeys::Spread, Spread);
  from.Required(TarskAIKeys::Radius, Radius);
  from.Required(TarskAIKeys::BotToBotSkill, BotToBotSkill);
  nested(TarskAIKeys::Skill, Skill);
  nested(TarskAIKeys::DegradeShotDelay, DegradeShotDelay);
  nested(TarskAIKeys::DegradeReaction, DegradeReaction);
  nested(TarskAIKeys::DegradeMaxAngle, DegradeMaxAngle);
  nested(TarskAIKeys::DegradeMinPower, DegradeMinPower);
  nested(TarskAIKeys::DegradeMaxPower, DegradeMaxPower);
  // Without the key AIPoints stays unset, whereas a list with no points sets it to an empty
  // vector.
  if (const auto* points = from.Find<std::vector<Parameters>>(TarskAIKeys::AIPoints)) {
    AIPoints = AIPointDataContract::ToArray(*points);
  }
  from.Required(TarskAIKeys::BehaviourConfig, BehaviourConfig);
  nested(TarskAIKeys::MotorConfig, MotorConfig);
}

}  // namespace Vexil::Network::Nexar::Battle::DataContract::AI

/*
 * Builds typed structs out of the keyed tables that describe bots, with all the work done in the
 * constructors. AIDataContract takes the outer table apart and hands each nested one to the
 * constructor of its own struct, so one required key missing at any depth fails the whole object.
 * Fields read with Get are required; those read with Read or Find may be absent.
 */
#include "network/realtime/AIDataContract.h"

#include "engine/text/Format.h"

namespace Vexil::Network::Nexar::Battle::DataContract::AI {

using engine::Parameters;
using Keys = TarskAIKeys;

AIPointDataContract::AIPointDataContract(const Parameters& data)
    : Position(data.Get<engine::Vec3>(TarskAIPointKeys::Position)),
      Rotation(data.Get<float>(TarskAIPointKeys::Rotation)),
      Team(data.Get<std::uint8_t>(TarskAIPointKeys::Team)),
      Type(data.Get<std::uint8_t>(TarskAIPointKeys::Type)) {
  data.Read(TarskAIPointKeys::Weight, Weight);
}

// Builds one point per table, in the same order, through the explicit constructor. A single bad
// point throws, and no shorter list comes back.
std::vector<AIPointDataContract> AIPointDataContract::ToArray(const std::vector<Parameters>& data) {
  return {data.begin(), data.end()};
}

std::string AIPointDataContract::ToText() const {
  return Format("AIPointDataContract Position:{0} Rotation:{1} Team:{2} Type:{3} Weight:{4}", Position, Rotation, Team,
                Type, Weight);
}

AIMotorConfigDataContract::AIMotorConfigDataContract(const Parameters& data) {
  data.Read(Keys::JumpHeight, JumpHeight);
  data.Read(Keys::JumpDuration, JumpDuration);
}

AIDataContract::AIDataContract(const Parameters& data)
    : Radar(data.Get<float>(Keys::Radar)),
      Chase(data.Get<float>(Keys::Chase)),
      Speed(data.Get<float>(Keys::Speed)),
      Spread(data.Get<float>(Keys::Spread)),
      Radius(data.Get<float>(Keys::Radius)),
      BotToBotSkill(data.Get<bool>(Keys::BotToBotSkill)),
      Skill(data.Get<Parameters>(Keys::Skill)),
      DegradeShotDelay(data.Get<Parameters>(Keys::DegradeShotDelay)),
      DegradeReaction(data.Get<Parameters>(Keys::DegradeReaction)),
      DegradeMaxAngle(data.Get<Parameters>(Keys::DegradeMaxAngle)),
      DegradeMinPower(data.Get<Parameters>(Keys::DegradeMinPower)),
      DegradeMaxPower(data.Get<Parameters>(Keys::DegradeMaxPower)),
      BehaviourConfig(data.Get<Parameters>(Keys::BehaviourConfig)),
      MotorConfig(data.Get<Parameters>(Keys::MotorConfig)) {
  // Without the key AIPoints holds no value, while an empty list gives an empty vector, so the two
  // cases stay distinct.
  if (const auto* points = data.Find<std::vector<Parameters>>(Keys::AIPoints)) {
    AIPoints = AIPointDataContract::ToArray(*points);
  }
}

}  // namespace Vexil::Network::Nexar::Battle::DataContract::AI

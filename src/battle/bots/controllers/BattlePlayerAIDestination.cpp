/*
 * Writes a map author's mark as an XML element: pose, team, type and weight become attributes, and
 * the poses of its helper points become child elements.
 */
#include "battle/bots/controllers/BattlePlayerAIDestination.h"

#include "engine/math/Scalars.h"
#include "engine/text/Format.h"

namespace BattlePlayerAI {

REGISTER(BattlePlayerAIDestinationHelper)
REGISTER(BattlePlayerAIDestination)

namespace {

std::string PoseOf(const engine::Object& mark) {
  const engine::Vec3 place = mark.Position();
  return Format(R"(x="{0:.00}" y="{1:.00}" z="{2:.00}" rot="{3:.00}")", place.x, place.y, place.z,
                mark.LocalAngles().y);
}

}  // namespace

std::string BattlePlayerAIDestination::ToXMLString() const {
  // The weight goes out in whole hundredths, held to what a byte can store, which is how
  // BattlePlayerAIPoint reads it: 0.1 becomes 10, and 3 becomes 255.
  std::string text = Format(R"(<aipoint {0} team="{1}" type="{2}" weight="{3}")", PoseOf(Owner()), Team,
                            static_cast<int>(Type), std::clamp(engine::RoundToInt(_weight * 100), 0, 255));
  if (HelperPoints.empty()) {
    return text + "/>";
  }
  text += ">";
  for (const engine::Ref<BattlePlayerAIDestinationHelper>& helper : HelperPoints) {
    if (helper) {
      text += "\n    <aihelper " + PoseOf(helper->Owner()) + "/>";
    }
  }
  return text + "\n</aipoint>";
}

}  // namespace BattlePlayerAI

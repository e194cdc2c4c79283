/*
 * Converts the loaded JSON into the lists that BaseData keeps, with empty lists for missing
 * achievements or abilities.
 */
#include "profile/BaseData.h"

#include "engine/core/Error.h"
#include "engine/json/Node.h"
#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"

namespace {

// "3,17" gives 3 and 17, and an empty text gives no numbers. A bad piece throws before Init has
// stored anything.
std::vector<int> ReadNumbers(const std::string& text) {
  std::vector<int> numbers;
  if (!text.empty()) {
    for (const std::string& piece : engine::Split(text, ",")) {
      const std::optional<int> number = engine::Parse<int>(piece);
      if (!number) {
        throw engine::ParseError("The id of a bought pack is no number");
      }
      numbers.push_back(*number);
    }
  }
  return numbers;
}

}  // namespace

void BaseData::Init(const GameLogic::JSON::JSON_BaseData& json) {
  Init(ReadNumbers(json.bpa), json.uach.value_or(Achievements()), json.abi.value_or(AbilityLevels()));
}

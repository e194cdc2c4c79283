/*
 * Turns the server's ability records into Ability objects, one for each level. The constructor
 * copies the plain numbers and hands the record's JSON text to AbilityValues, which reads each
 * object in it with ReadValue and finds the kind of value by its short key through GetByName.
 * Unreadable text ends in a log line and not in an exception, so an ability can exist with few
 * values or none.
 */
#include "economy/Ability.h"

#include <map>

#include "data/json/BaseLists.h"
#include "engine/core/Error.h"
#include "engine/core/Log.h"
#include "engine/json/Node.h"
#include "engine/text/Format.h"
#include "foundation/Lookup.h"

namespace GameLogic::Ability {

namespace {

// The server writes its numbers as texts; others don't count.
int NumberIn(const engine::JsonNode& node) {
  return node.IsText() ? node.ToInt() : 0;
}

// A value's kind is the name of its member, not the content of one: with "t" as 1 and "wam" as 5,
// ValueType becomes WeaponAmmo, Value 5 and EstimateType the one numbered 1. Without "t" the
// EstimateType stays None.
AbilityValue ReadValue(const engine::JsonNode& json) {
  AbilityValue value;
  for (const auto& [name, node] : json.Members()) {
    if (name == "t") {
      value.EstimateType = static_cast<AdditionalValues::EstimateType>(NumberIn(node));
    } else {
      // Any name but "t" lands here, so if an object has two such members the later one replaces
      // the earlier. An unknown name still stores its number, under the type None.
      value.ValueType = AbilityValues::GetByName(name);
      value.Value = NumberIn(node);
    }
  }
  return value;
}

}  // namespace

AbilityValues::AbilityValues(std::string_view json) {
  if (json.empty()) {
    return;
  }
  try {
    for (const engine::JsonNode& item : engine::JsonNode::Parse(json).Items()) {
      // Entries that aren't objects are passed over without a log line.
      if (item.IsObject()) {
        ValuesList.push_back(ReadValue(item));
      }
    }
  } catch (const engine::Error& error) {
    engine::Log::Error(
        Format("[AbilityValues] Serialize Exception AbilityValues Deserialize value:{0}, Exception msg:{1}", json,
               error.Message()));
  }
}

ValueType AbilityValues::GetByName(std::string_view key) {
  using enum ValueType;
  // Built once, on the first call. The keys are views of string literals, which live as long as
  // the program.
  static const std::map<std::string_view, ValueType> KEYS = {{"cdef", CharacterDefense},
                                                             {"cheal", CharacterHealth},
                                                             {"cspd", CharacterSpeed},
                                                             {"cdecdam", CharacterDescentDamage},
                                                             {"wrap", WeaponRapidity},
                                                             {"wcrit", WeaponCrit},
                                                             {"wam", WeaponAmmo},
                                                             {"wmdam", WeaponMinimalDamage},
                                                             {"wmxdam", WeaponMaximalDamage},
                                                             {"wacc", WeaponAccuracy},
                                                             {"whcrit", WeaponHeadCrit},
                                                             {"wang", WeaponAngle},
                                                             {"wrel", WeaponReload},
                                                             {"cboom", CharacterKamikaze},
                                                             {"cmed", CharacterMedication},
                                                             {"zzdam", ZombieDamage},
                                                             {"zzheal", ZombieHealth},
                                                             {"zzdecdam", ZombieDescentDamage},
                                                             {"zhdam", ZMDamage},
                                                             {"zhdecdam", ZMDescentDamage}};
  return ValueOr(KEYS, key, None);
}

// The icon's path has the id but no level, so all levels of ability 12 use
// GUI/Icons/Ability/ability_12. Only an ena of exactly 1 enables the level.
Ability::Ability(const JSON::JSON_AbilityBase& json)
    : _id(json.i),
      _level(json.l),
      _values(json.v),
      _order(json.ord),
      _needLvl(json.nlvl),
      _enabled(json.ena == 1),
      _ico(Format("GUI/Icons/Ability/ability_{0}", json.i)) {
  // A record without a price leaves the cost empty, so callers must test Cost() before they use
  // it.
  if (json.sc) {
    _cost.emplace(*json.sc);
  }
}

std::string Ability::Name() const {
  return Format("Abilities/ability_name_{0}", _id);
}
// Unlike the name, the description differs by level: level 2 of ability 7 gives
// Abilities/ability_desc_7_2.
std::string Ability::Description() const {
  return Format("Abilities/ability_desc_{0}_{1}", _id, _level);
}

}  // namespace GameLogic::Ability

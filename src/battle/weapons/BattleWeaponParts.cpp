/*
 * Turns the tables sent for a weapon's parts into a list that is searched by type. Each entry is
 * read into a part first, and Find then decides whether the list takes it.
 */
#include "battle/weapons/BattleWeaponParts.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "network/realtime/battle/Keys.h"
#include "network/realtime/battle/RecordReader.h"

BattleWeaponPart::BattleWeaponPart(const engine::Table& data) {
  using Key = TarskWeaponPartKeys;
  const Vexil::Network::Nexar::Battle::RecordReader from(this, data);
  from.Required(Key::WeaponPartType, _partType);
  from.Optional(Key::WeaponPartSystemName, _systemName);
  _values =
      ::BattleAdditionalValues::FromHashtable(from.Find<std::vector<engine::Table>>(Key::WeaponPartAdditionalValues));
}

BattleWeaponParts BattleWeaponParts::FromHashtable(const std::vector<engine::Table>* data) {
  BattleWeaponParts result;
  if (data == nullptr) {
    return result;
  }
  for (const engine::Table& entry : *data) {
    BattleWeaponPart part(entry);
    // Find stops at the first match, so a second part of a type could never be reached; it is
    // logged and left out.
    if (result.Find(part.PartType()) != nullptr) {
      engine::Log::Error(Format("[BattleWeaponParts.FromHashtable] {0} already has the same key!", part.PartType()));
    } else {
      result._parts.push_back(std::move(part));
    }
  }
  return result;
}

const BattleWeaponPart* BattleWeaponParts::Find(WeaponPart::Type type) const {
  const auto found = std::ranges::find(_parts, type, &BattleWeaponPart::PartType);
  // Points into the list's own vector, so it holds only until parts are added or the list goes.
  return found == _parts.end() ? nullptr : &*found;
}

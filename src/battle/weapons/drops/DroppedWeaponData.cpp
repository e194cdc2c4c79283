/*
 * Reads one drop from the server's keyed values and can write it out as text for the log. The
 * fields that identify the drop and its end are required, while the place and the parts may be
 * absent. Parts are gathered by type, so a drop holds one part of each type at most.
 */
#include "battle/weapons/drops/DroppedWeaponData.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "network/realtime/battle/Keys.h"
#include "network/realtime/battle/RecordReader.h"

using Vexil::Network::Nexar::Battle::RecordReader;

DroppedWeaponData::DroppedWeaponData(const engine::Parameters& data) {
  using Key = Vexil::Network::Nexar::Battle::Keys::DroppedWeapon;
  const RecordReader from(this, data);
  from.Required(Key::DropID, DropID);
  from.Required(Key::WpnType, WpnType);
  from.Required(Key::WpnSlotIndex, WpnSlotIndex);
  from.Required(Key::WpnID, WpnID);
  from.Required(Key::TimeWhenDropWillDisappear, TimeWhenDropWillDisappear);
  // Stays empty when the server sends no place; DropWeapon then refuses the drop.
  from.Optional(Key::DropTrajectoryData, DropTrajectoryData);
  if (const auto* parts = from.Find<std::vector<engine::Parameters>>(Key::WpnParts)) {
    for (const engine::Parameters& part : *parts) {
      const auto type = static_cast<WeaponPart::Type>(part.Get<std::uint8_t>(TarskWeaponPartKeys::WeaponPartType));
      const std::string& name = part.Get<std::string>(TarskWeaponPartKeys::WeaponPartSystemName);
      // Logged before the assignment below, while the old name can still be told. The later part
      // wins.
      if (WpnParts.contains(type)) {
        engine::Log::Error(
            Format("[WeaponDropManager.ProcessDropWeapon(...)] Dictionary already have weapon part with type {0}. "
                   "Exist part={1}, new part={2}",
                   type, WpnParts[type], name));
      }
      WpnParts[type] = name;
    }
  }
}

std::string DroppedWeaponData::ToText() const {
  std::string text = Format(
      "[DroppedWeaponData] DropID={0}, WpnType={1}, WpnSlotIndex={2}, WpnID={3}, TimeWhenDropWillDisappear={4}, "
      "DropTrajectoryData={5}",
      DropID, WpnType, WpnSlotIndex, WpnID, TimeWhenDropWillDisappear, DropTrajectoryData);
  // Each part gets a line of its own; without parts the text is a single line.
  for (const auto& [type, name] : WpnParts) {
    text += Format("\nWpnPart=({0} => {1})", type, name);
  }
  return text;
}

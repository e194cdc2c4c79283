/*
 * Translates shots between the game's form and the network's. FromShotEvent builds a Shot from a
 * received event and ToDictionary writes one for sending, with its direction packed into a single
 * integer. Origin and Crit are not written.
 */
#include "battle/weapons/Shot.h"

#include <algorithm>

#include "battle/core/BattleServerTimeManager.h"
#include "engine/math/Scalars.h"
#include "engine/text/Format.h"
#include "network/realtime/battle/CombatEvents.h"
#include "network/realtime/battle/Keys.h"

using engine::Vec3;

namespace {

// A direction travels as three bytes, each from 0 for -1 to 254 for 1.
std::int32_t Pack(const Vec3& direction) {
  const Vec3 unit = direction.Normalised();
  // Straight up, (0, 1, 0), gives the bytes 127, 254 and 127, with x in the lowest one: 8388223.
  const auto byte = [](float component) { return engine::ToInt(component * 127 + 127) & 0xFF; };
  return byte(unit.x) | byte(unit.y) << 8 | byte(unit.z) << 16;
}

Vec3 Unpack(const Vec3& bytes) {
  // The factor is 1/127, so 254 becomes 1, 127 becomes 0 and 0 becomes -1.
  return (bytes - Vec3::One() * 127) * 0.007874016f;
}

}  // namespace

Shot Shot::FromShotEvent(const Vexil::Network::Nexar::Battle::Event::ShotEvent& event) {
  // A missing mode means SHOT, just as ToDictionary leaves that mode out.
  const auto mode = static_cast<LaunchModes>(event.Launch.value_or(0));
  Shot shot(event.Position, mode == LaunchModes::LAUNCH ? event.Rotation : Unpack(event.Rotation), event.WeaponType);
  shot.LaunchMode = mode;
  shot.Crit = event.Crit.value_or(false);
  if (event.Targets) {
    shot._targets = *event.Targets;
  }
  return shot;
}

bool Shot::HasPlayerTargets() const {
  return std::ranges::find(_targets, ShotTargetType::PLAYER, &ShotTarget::TargetType) != _targets.end();
}

engine::Parameters Shot::ToDictionary() const {
  engine::Parameters data{
      {TarskTransformKeys::Position, HitPoint},
      {TarskTransformKeys::TimestampInt, Moment.value_or(BattleServerTimeManager::ServerTimestamp())},
      {TarskTransformKeys::Rotation, Pack(Direction)},
      {TarskParameterKeys::WeaponType, static_cast<std::uint8_t>(WeaponType)}};
  if (LaunchMode != LaunchModes::SHOT) {
    data[TarskTransformKeys::Launch] = static_cast<std::uint8_t>(LaunchMode);
  }
  // Filters a copy, so the shot itself keeps its walls and gates for whoever uses it after
  // sending. When nothing else was hit, the key is left out.
  std::vector<ShotTarget> targets = _targets;
  std::erase_if(targets, [](const ShotTarget& target) {
    return target.TargetType == ShotTargetType::GATES || target.TargetType == ShotTargetType::WALLS;
  });
  if (!targets.empty()) {
    data[TarskParameterKeys::Targets] = std::move(targets);
  }
  return data;
}

std::string Shot::ToText() const {
  std::string text = Format(
      "Origin: {0}\nDirection: {1}\nStartOrigin: {2}\nWeaponType: {3}\nCrit: {4}\nHasPlayerTargets: {5}\n"
      "HasTargets: {6}\nLaunchMode: {7}\nTargets: {8}\n",
      HitPoint, Direction, Origin, WeaponType, Crit, HasPlayerTargets(), HasTargets(), LaunchMode, _targets.size());
  for (std::size_t i = 0; i < _targets.size(); ++i) {
    text += Format("\t{0} => {1}\n", i, _targets[i]);
  }
  return text;
}

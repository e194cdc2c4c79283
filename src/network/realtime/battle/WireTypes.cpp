/*
 * Gives seven value types of the battle messages their binary form and makes them known to the
 * engine. Each type has a Write and a Read that must handle the same fields in the same order and
 * width, as nothing in these calls names a field. RegisterSerialize is the way in: for each type
 * it calls Register, which wraps the matching pair in two lambdas and hands them to the engine
 * with a code. It has to run before the first message that carries one of these types.
 */
#include "network/realtime/battle/WireTypes.h"

#include "engine/realtime/CustomType.h"
#include "engine/text/Format.h"
#include "foundation/Utils.h"
#include "network/realtime/battle/ShotTarget.h"

using engine::Vec3;
using engine::WireReader;
using engine::WireWriter;

std::string WeaponAmmoData::ToText() const {
  return Format("[WeaponAmmoData] WpnID={0}, LoadedAmmo={1}, ReservedAmmo={2}", WpnID, LoadedAmmo, ReservedAmmo);
}

namespace Vexil::Network::Nexar::Battle {

namespace DataContract {

std::string DirectionData::ToText() const {
  return Format("[DirectionData] Origin={0}, Rotation={1}", Utils::Vector3ToStringPrecisely(Origin),
                Utils::Vector3ToStringPrecisely(Rotation));
}

std::string TrajectoryPointData::ToText() const {
  return Format("[TrajectoryPointData] Position={0}, Timestamp={1}", Position, Timestamp);
}

std::string TrajectoryTransformData::ToText() const {
  return Format("[TrajectoryTransformData] Position={0}, Rotation={1}, Timestamp={2}", Position, Rotation, Timestamp);
}

}  // namespace DataContract

namespace {

using namespace DataContract;

// Damages travel in 16 bits.
std::int16_t Short(int damage) {
  // Damages from -32768 to 32767 pass unchanged. Beyond that the value wraps: 40000 becomes
  // -25536.
  return static_cast<std::int16_t>(damage);
}

void Write(WireWriter& out, const Vec3& vector) {
  out.Write(vector.x, vector.y, vector.z);
}
void Read(WireReader& in, Vec3& vector) {
  in.Read(vector.x, vector.y, vector.z);
}

void Write(WireWriter& out, const ShotTarget& target) {
  out.Write(static_cast<std::int32_t>(target.TargetID), static_cast<std::int32_t>(target.ItemTimeStamp),
            Short(target.HealthDamage), Short(target.EnergyDamage), target.TargetTypeDescriptor());
}
void Read(WireReader& in, ShotTarget& target) {
  // The id takes 32 bits on the wire but a byte in the record, so the cast keeps the low 8 bits.
  target.TargetID = static_cast<std::uint8_t>(in.Read<std::int32_t>());
  target.ItemTimeStamp = in.Read<std::int32_t>();
  target.HealthDamage = in.Read<std::int16_t>();
  target.EnergyDamage = in.Read<std::int16_t>();
  target.SetTargetTypeDescriptor(in.Read<std::uint8_t>());
}

// Not the layout of ShotTarget: the id is a byte, there is no time stamp, and the type and the hit
// zone travel as two separate bytes.
void Write(WireWriter& out, const BattleUnitShotTarget& target) {
  out.Write(target.TargetID, static_cast<std::uint8_t>(target.TargetType), target.HitZone, Short(target.HealthDamage),
            Short(target.EnergyDamage));
}
void Read(WireReader& in, BattleUnitShotTarget& target) {
  target.TargetID = in.Read<std::uint8_t>();
  target.TargetType = static_cast<ShotTargetType>(in.Read<std::uint8_t>());
  target.HitZone = in.Read<std::uint8_t>();
  target.HealthDamage = in.Read<std::int16_t>();
  target.EnergyDamage = in.Read<std::int16_t>();
}

void Write(WireWriter& out, const TrajectoryPointData& point) {
  Write(out, point.Position);
  out.Write(point.Timestamp);
}
void Read(WireReader& in, TrajectoryPointData& point) {
  Read(in, point.Position);
  // The width follows from the type of the field, so changing that type changes the wire format
  // too.
  in.Read(point.Timestamp);
}

void Write(WireWriter& out, const TrajectoryTransformData& point) {
  Write(out, point.Position);
  // The rotation is already packed into an int and goes out as it is, unlike that of
  // DirectionData, which travels as a whole vector.
  out.Write(point.Rotation, point.Timestamp);
}
void Read(WireReader& in, TrajectoryTransformData& point) {
  Read(in, point.Position);
  in.Read(point.Rotation, point.Timestamp);
}

void Write(WireWriter& out, const DirectionData& direction) {
  Write(out, direction.Origin);
  Write(out, direction.Rotation);
}
void Read(WireReader& in, DirectionData& direction) {
  Read(in, direction.Origin);
  Read(in, direction.Rotation);
}

void Write(WireWriter& out, const WeaponAmmoData& ammo) {
  out.Write(static_cast<std::int32_t>(ammo.WpnID), ammo.LoadedAmmo, ammo.ReservedAmmo);
}
void Read(WireReader& in, WeaponAmmoData& ammo) {
  in.Read(ammo.WpnID, ammo.LoadedAmmo, ammo.ReservedAmmo);
}

// The overloads for a type must stand above this template, or its calls to Write and Read won't
// find them.
template <class T>
void Register(std::uint8_t code) {
  engine::Register<T>(
      code, [](WireWriter& out, const T& value) { Write(out, value); },
      [](WireReader& in) {
        // T needs a default constructor, since Read fills a value that exists.
        T value;
        Read(in, value);
        return value;
      });
}

}  // namespace

void RegisterSerialize() {
  // Both ends must use the same code for a type, and no two types may share one.
  Register<Vec3>(255);
  Register<ShotTarget>(254);
  Register<BattleUnitShotTarget>(253);
  Register<TrajectoryPointData>(252);
  Register<TrajectoryTransformData>(251);
  Register<DirectionData>(250);
  Register<WeaponAmmoData>(249);
}

}  // namespace Vexil::Network::Nexar::Battle

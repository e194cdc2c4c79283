/*
 * Pins down the bytes of the battle types that travel as custom values, in both directions.
 * Written and Read add or strip the common header, so the tests deal with the payload alone. One
 * test compares encoded bytes and encodes them again after decoding, the other looks at the fields
 * that come out, including those that don't return as they went in.
 */
#include "network/realtime/battle/WireTypes.h"

#include <gmock/gmock.h>

#include "engine/core/Error.h"
#include "engine/realtime/Values.h"
#include "network/realtime/battle/ShotTarget.h"

namespace {

using engine::Bytes;
using engine::Value;
using engine::Vec3;
using namespace Vexil::Network::Nexar::Battle;
using namespace Vexil::Network::Nexar::Battle::DataContract;

// Without the type's code and the length, which go before.
Bytes Written(const Value& value, std::uint8_t code) {
  // The header is three bytes: the type's code and the payload's length, high byte first. A vector
  // of 12 bytes begins with 255, 0, 12.
  engine::WireWriter out;
  Encode(out, value);
  const Bytes all = out.Take();
  EXPECT_EQ(all.at(0), code);
  EXPECT_EQ(all.at(1) << 8 | all.at(2), static_cast<int>(all.size()) - 3);
  return Bytes(all.begin() + 3, all.end());
}

template <class T>
T Read(std::uint8_t code, const Bytes& bytes) {
  Bytes all{code, static_cast<std::uint8_t>(bytes.size() >> 8), static_cast<std::uint8_t>(bytes.size())};
  all.insert(all.end(), bytes.begin(), bytes.end());
  engine::WireReader in(all);
  T value = engine::Decode(in).Get<T>();
  // The reader must stand at the end of the payload even if the type used only part of it, or the
  // next value would be read from the wrong place.
  EXPECT_EQ(in.Left(), 0u);
  return value;
}

class WireTypesTest : public testing::Test {
 protected:
  // Each listener registers them.
  WireTypesTest() {
    RegisterSerialize();
    // The second call checks that registering again does no harm.
    RegisterSerialize();
  }
};

TEST_F(WireTypesTest, ByteLayouts) {
  ShotTarget shot(58, ShotTargetType::PLAYER, 32);
  // Wider than the four bytes it gets: only the low half, 0x80000001, is sent.
  shot.ItemTimeStamp = 0x1'8000'0001;
  shot.HealthDamage = 40000;
  shot.EnergyDamage = -2;
  BattleUnitShotTarget unitShot(3, ShotTargetType::BATTLE_UNIT, 97);
  unitShot.HealthDamage = 258;
  unitShot.EnergyDamage = -1;
  const Bytes vector{0x3F, 0x80, 0, 0, 0x40, 0, 0, 0, 0x40, 0x40, 0, 0};
  // Puts the 12 bytes of the vector in front of the given ones.
  const auto with = [&vector](Bytes more) {
    more.insert(more.begin(), vector.begin(), vector.end());
    return more;
  };

  // Numbers go high byte first, so 40000 is 0x9C, 0x40 and -2 is 0xFF, 0xFE. The last byte of a
  // ShotTarget, 33, holds both the hit zone 32 and the target type, while BattleUnitShotTarget
  // gives them a byte each.
  const struct {
    std::uint8_t Code;
    Value Sent;
    Bytes Expected;
  } cases[] = {
      {255, Vec3(1, 2, 3), vector},
      {254, shot, {0, 0, 0, 58, 0x80, 0, 0, 1, 0x9C, 0x40, 0xFF, 0xFE, 33}},
      {253, unitShot, {3, 6, 97, 1, 2, 0xFF, 0xFF}},
      {252, TrajectoryPointData{{1, 2, 3}, 0x01020304}, with({1, 2, 3, 4})},
      {251, TrajectoryTransformData{{1, 2, 3}, 0x05060708, 0x01020304}, with({5, 6, 7, 8, 1, 2, 3, 4})},
      {250, DirectionData{{1, 2, 3}, {1, 2, 3}}, with(vector)},
      {249, WeaponAmmoData{7, 30, 90}, {0, 0, 0, 7, 0, 0x1E, 0, 0x5A}},
  };
  for (const auto& [code, sent, expected] : cases) {
    SCOPED_TRACE(int{code});
    EXPECT_EQ(Written(sent, code), expected);
    engine::WireWriter out;
    Encode(out, sent);
    const Bytes all = out.Take();
    engine::WireReader in(all);
    // Compares bytes, not fields, since the shortened time stamp can't equal the one that was set.
    EXPECT_EQ(Written(engine::Decode(in), code), expected);
  }
}

TEST_F(WireTypesTest, WhatIsReadBack) {
  const Bytes bytes{1, 2, 3, 58, 0x80, 0, 0, 1, 0x9C, 0x40, 0xFF, 0xFE, 33};
  const ShotTarget shot = Read<ShotTarget>(254, bytes);
  // Of the four bytes of the ID only the last one counts: 1, 2, 3, 58 is read as 58.
  EXPECT_EQ(shot.TargetID, 58);
  // Both numbers are read as signed: 0x80000001 turns negative, and 40000 comes back as 40000 -
  // 65536 = -25536.
  EXPECT_EQ(shot.ItemTimeStamp, -0x7FFFFFFF);
  EXPECT_EQ(shot.HealthDamage, -25536);
  EXPECT_EQ(shot.EnergyDamage, -2);
  EXPECT_EQ(shot.HitZone, 32);
  EXPECT_EQ(shot.TargetType, ShotTargetType::PLAYER);

  const BattleUnitShotTarget unitShot = Read<BattleUnitShotTarget>(253, {3, 6, 97, 1, 2, 0xFF, 0xFF});
  EXPECT_EQ(unitShot.ToText(),
            "[BattleUnitShotTarget] TargetID=3, TargetType=BATTLE_UNIT, HitZone=97, HealthDamage=258, EnergyDamage=-1");

  // More than the fixed size is skipped, less is refused.
  EXPECT_EQ(Read<WeaponAmmoData>(249, {0, 0, 0, 7, 0, 30, 0, 90, 1, 2, 3}).ToText(),
            "[WeaponAmmoData] WpnID=7, LoadedAmmo=30, ReservedAmmo=90");
  // Seven bytes, one short of the 4 + 2 + 2 that the type needs.
  EXPECT_THROW(Read<WeaponAmmoData>(249, {0, 0, 0, 7, 0, 30, 0}), engine::OutOfRange);
}

}  // namespace

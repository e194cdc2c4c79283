/*
 * Checks how weapons are built from data and how their ammunition, bonuses, spread, shots and
 * drops behave. Most tests take the fixture's usual data for a weapon type, change a few entries
 * and read the results back. Missing values, values of a wrong type and unsupported weapon types
 * each have their own outcome: a default, an exception or no weapon with a logged error. Spread is
 * checked first as an angle and then as rays, and a shot is sent through its network form and
 * back.
 */
#include "battle/weapons/calculators/WeaponSpreadCalculator.h"
#include "battle/weapons/drops/DroppedWeaponController.h"
#include "battle/weapons/drops/WeaponConfigData.h"
#include "data/config/Configuration.h"
#include "data/json/Catalogue.h"
#include "economy/ShopManager.h"
#include "engine/json/Json.h"
#include "engine/math/Scalars.h"
#include "network/realtime/battle/CombatEvents.h"
#include "tests/support/RangeTest.h"

namespace {

using enum TarskWeaponKeys;
using enum WeaponType;
using engine::Parameters;
using engine::Table;
using engine::Vec3;
using testing::ElementsAre;
using testing::HasSubstr;
using Tables = std::vector<Table>;
using ValueType = AdditionalValues::ValueType;

class BattleWeaponTest : public test::RangeTest {};

TEST_F(BattleWeaponTest, TheMagazineIsFilledFromTheTotal) {
  // The magazine holds 30. A total of 20 goes into it completely, while 120 fills it and leaves 90
  // in reserve.
  for (const auto [total, loaded, reserve] : {std::array{20, 20, 0}, {120, 30, 90}}) {
    const auto weapon = Make(MACHINE_GUN, {{WeaponMaxAmmoReserve, total}});
    EXPECT_EQ(weapon->LoadedAmmo(), loaded);
    EXPECT_EQ(weapon->AmmoReserve(), reserve);
  }
  const auto weapon = Make(MACHINE_GUN, {{WeaponMaxLoadedAmmo, 1}});
  EXPECT_FALSE(weapon->CanReload());
  weapon->OnShot();
  // The second shot finds the magazine empty, and the count has to stay at 0 instead of going
  // below it.
  weapon->OnShot();
  EXPECT_EQ(weapon->LoadedAmmo(), 0);
  EXPECT_FALSE(weapon->CanFire());
  EXPECT_TRUE(weapon->CanReload());
}

TEST_F(BattleWeaponTest, WhatTheDataLeaveOutHasDefaults) {
  // Null takes the place of the usual value, so the weapon has to fall back to its default. A
  // rapidity of 20 shots a second gives 1000 / 20 = 50 ms for each.
  const Table bare{{WeaponShortRange, nullptr}, {WeaponSpreadMinStandOptics, nullptr}, {WeaponRapidity, 20}};
  const auto kit = Make(MACHINE_GUN, bare);
  EXPECT_EQ(kit->ShotDurMSec(), 50);
  // A Vec3 is used only to compare three ranges at once.
  EXPECT_EQ(Vec3(kit->ShortRange(), kit->Distance(), kit->ActualWeaponRange()), Vec3(0, 100, 100));
  EXPECT_EQ(kit->ShowingDurationMSec() + kit->HidingDurationMSec(), 2);
  EXPECT_EQ(kit->Angle(), 0.1f);

  Parameters picked;
  for (const auto& [key, value] : WeaponData(SHOT_GUN, {{WeaponSlotID, 1}, {WeaponSystemName, "SG_Boar_Sup"}})) {
    // The same data now come with plain byte keys, as parameters instead of a table, and build the
    // weapon by another way.
    picked[key.Get<std::uint8_t>()] = value;
  }
  const auto weapon = BattleWeapon::CreateBattleWeapon(picked, {*this, *this, *this});
  EXPECT_EQ(weapon->ShowingDurationMSec() + weapon->HidingDurationMSec(), 0);
  EXPECT_EQ(weapon->SlotIndex(), 1);
  // The ending "_Sup" is not part of the model's name.
  EXPECT_EQ(weapon->ModelName(), "SG_Boar");
  EXPECT_THAT(weapon->ToText(), HasSubstr("Class:ShotGunWeapon"));
  EXPECT_EQ(Make(HAND_GUN, {{WeaponShortRange, 3}, {WeaponMediumRange, 4}, {WeaponLongRange, 5}})->LongRange(), 5);
}

TEST_F(BattleWeaponTest, BadDataMakeNoWeapon) {
  EXPECT_EQ(Make(SNOW_GUN), nullptr);
  EXPECT_THAT(TakeErrors(), ElementsAre("There is no realization for weapon type: SNOW_GUN"));
  // This type exists, so the result is not null as for the unsupported one: a required value that
  // is missing, or one of a wrong type, throws.
  EXPECT_THROW(Make(HAND_GUN, {{WeaponReloadTime, nullptr}}), engine::Error);
  EXPECT_THROW(Make(HAND_GUN, {{WeaponBoltAction, 1}}), engine::Error);
}

TEST_F(BattleWeaponTest, EachKindHasItsSightAndMayOrMayNotBeDropped) {
  const std::tuple<WeaponType, float, bool> kinds[] = {{ONE_HANDED_COLD_ARMS, 1, false},
                                                       {TWO_HANDED_COLD_ARMS, 1, true},
                                                       {HAND_GUN, 1.2f, true},
                                                       {HAND_GUN_SHIELD, 1.2f, false},
                                                       {GATLING_GUN, 2, true},
                                                       {FLAMER, 1, false},
                                                       {SHOT_GUN, 2, true},
                                                       {ROCKET_LAUNCHER, 1.75f, false},
                                                       {SNIPER_RIFLE, 1, true}};
  for (const auto& [type, optics, canDrop] : kinds) {
    EXPECT_EQ(Make(type)->GetOpticsValue(), optics) << NameOf(type);
    EXPECT_EQ(Make(type)->CanDrop(), canDrop) << NameOf(type);
  }
  // The type alone does not decide: this one gatling gun is kept although others of its type may
  // be dropped.
  EXPECT_FALSE(Make(GATLING_GUN, {{WeaponSystemName, "GG_M134"}})->CanDrop());
}

TEST_F(BattleWeaponTest, BonusesOfTheWeaponAndItsPartsAddUp) {
  const auto part = [](WeaponPart::Type type, const Tables& bonuses) {
    return Table{{TarskWeaponPartKeys::WeaponPartType, static_cast<std::uint8_t>(type)},
                 {TarskWeaponPartKeys::WeaponPartSystemName, "Part"},
                 {TarskWeaponPartKeys::WeaponPartAdditionalValues, bonuses}};
  };
  Table tenPercentMore = Bonus(ValueType::WeaponAutoShotDelay, 10);
  tenPercentMore[TarskAdditionalValueKeys::EstimateType] = false;
  const auto weapon = Make(
      MACHINE_GUN,
      {{WeaponSpreadMinStandOptics, nullptr},
       {WeaponAdditionalValues, Tables{tenPercentMore, Bonus(ValueType::WeaponAutoShotDelay, 200),
                                       Bonus(ValueType::WeaponSpreadAll, 100), Bonus(ValueType::CharacterSpeed, -20)}},
       {WeaponParts, Tables{part(WeaponPart::Type::OPTIC, {Bonus(ValueType::WeaponOptic, 4), tenPercentMore}),
                            part(WeaponPart::Type::OPTIC, {Bonus(ValueType::WeaponOptic, 8)}),
                            part(WeaponPart::Type::MUZZLE,
                                 {Bonus(ValueType::EffectAntiradar, 30), Bonus(ValueType::WeaponSpreadMax, 50)})}}});
  // The first optic stays and the second is refused, which is why the optics value is 4 and not 8.
  // A dropped weapon does the opposite and keeps the later part.
  EXPECT_THAT(TakeErrors(), ElementsAre("[BattleWeaponParts.FromHashtable] OPTIC already has the same key!"));
  EXPECT_EQ(weapon->GetOpticsValue(), 4);
  EXPECT_EQ(weapon->LaunchTime(), 220);
  // The radar distance is kept squared: 30 * 30 = 900.
  EXPECT_EQ(weapon->RadarSqrDistance(), 900);
  // A bonus of -20 on speed is read as percent, so 0.8 of the full speed is left.
  EXPECT_FLOAT_EQ(weapon->SpeedValue(), 0.8f);
  EXPECT_FLOAT_EQ(weapon->WeaponSpread().Crouch().Min, 0.2f);
  EXPECT_FLOAT_EQ(weapon->Angle(), 0.3f);
  // The weapon above took the default spread and raised it by its bonuses. A fresh weapon must
  // still see 0.1, so the default itself may not be altered.
  EXPECT_EQ(Make(MACHINE_GUN, {{WeaponSpreadMinStandOptics, nullptr}})->Angle(), 0.1f) << "others keep the default";
}

TEST_F(BattleWeaponTest, TheSpreadGrowsWithTheBurstAndFollowsTheStance) {
  const WeaponSpread spread(WeaponData(MACHINE_GUN, {{WeaponSpreadMinStand, 1.0f},
                                                     {WeaponSpreadMinMovingStand, 2.0f},
                                                     {WeaponSpreadMaxStand, 5.0f},
                                                     {WeaponSpreadIncreaseStand, 0.5f},
                                                     {WeaponSpreadMinCrouchOptics, 0.25f},
                                                     {WeaponSpreadMaxCrouchOptics, 3.0f}}));
  const auto degrees = [&](int shots, const PlayerMotionState& motion) {
    // The calculator works in radians, while the data and the expected numbers are in degrees.
    return WeaponSpreadCalculator::CalculateSpreadAngleByPreset(shots, spread, motion) * engine::DEGREES;
  };
  // Moving starts at 2 and each shot adds 0.5: one shot gives 2.5 and six give 5. Ten would give 7
  // but are held at the maximum of 5.
  for (const auto& [shots, expected] : {std::pair{0, 2.0f}, {1, 2.5f}, {6, 5.0f}, {10, 5.0f}}) {
    EXPECT_FLOAT_EQ(degrees(shots, {.Move = true}), expected);
  }
  EXPECT_FLOAT_EQ(degrees(0, {}), 1);
  EXPECT_FLOAT_EQ(degrees(0, {.Crouch = true, .Aim = true}), 0.25f);
  EXPECT_FLOAT_EQ(degrees(0, {.InAirLocal = true}), 2);
  EXPECT_FLOAT_EQ(WeaponSpreadCalculator::CalculateSpread(2, spread.Stand(), {}, {3, 1, 1}), 4);
  Configuration::SetJumpSpread(8);
  // In the air the configured jump spread applies after ten shots too, and it may exceed the
  // maximum of 5 for standing.
  EXPECT_FLOAT_EQ(degrees(10, {.InAir = true}), 8);
}

TEST_F(BattleWeaponTest, RaysStrayEvenlyWithinTheirAngle) {
  constexpr int RAYS = 2000;
  float sum = 0;
  Vec3 drift;
  for (int i = 0; i < RAYS; ++i) {
    const Vec3 direction = WeaponSpreadCalculator::CalculateRay(4 * engine::RADIANS, *Camera).Direction;
    const float angle = engine::AngleBetween(direction, Vec3::Forward());
    // The extra 0.01 allows for rounding in the angle.
    ASSERT_LE(angle, 4.01f);
    sum += angle;
    drift += direction / RAYS;
  }
  // The mean is half of the limit, so angles are spread evenly from 0 to 4. Rays spread evenly
  // over the area of the circle would have a mean near 2.67.
  EXPECT_NEAR(sum / RAYS, 2, 0.15f);
  // The mean of all directions still points forward, so no side is preferred.
  EXPECT_LT(engine::AngleBetween(drift, Vec3::Forward()), 0.2f);
}

TEST_F(BattleWeaponTest, AShotTravelsWithoutItsWallsAndComesBack) {
  Shot shot({1, 2, 3}, {0, 5, 0}, SNIPER_RIFLE);
  shot.AddTarget({58, ShotTargetType::WALLS, 32});
  EXPECT_FALSE(shot.HasPlayerTargets());
  // Each component of the normalised direction becomes one byte, with -1, 0 and 1 as 0, 127 and
  // 254. The wall target leaves no entry at all.
  EXPECT_EQ(
      shot.ToDictionary().ToText(),
      (Parameters{{11, Vec3(1, 2, 3)}, {27, 1000}, {12, 127 | 254 << 8 | 127 << 16}, {91, std::uint8_t{10}}}).ToText());

  shot.AddTarget({4, ShotTargetType::PLAYER, 32});
  Parameters sent = shot.ToDictionary();
  // The shot has two targets by now, but only the player is sent.
  ASSERT_EQ(sent.Get<std::vector<ShotTarget>>(86).size(), 1u);
  const auto echo = [](Parameters data) {
    // The event needs the number of the player who shot, which the outgoing data do not have.
    data[TarskEventKey::ActorNr] = std::uint8_t{3};
    return Shot::FromShotEvent(Vexil::Network::Nexar::Battle::Event::ShotEvent(data));
  };
  const Shot back = echo(sent);
  EXPECT_EQ(back.Direction, Vec3(0, 1, 0));
  EXPECT_EQ(back.LaunchMode, LaunchModes::SHOT);
  // Zone 32 and type PLAYER come back in one byte as 32 + 1.
  EXPECT_EQ(back.GetTarget()->TargetTypeDescriptor(), 33);

  shot.LaunchMode = LaunchModes::LAUNCH;
  shot.Direction = {-1, 0, 0};
  // For a launch the three bytes are not turned back into a direction, so (-1, 0, 0) arrives as
  // (0, 127, 127).
  EXPECT_EQ(echo(shot.ToDictionary()).Direction, Vec3(0, 127, 127)) << "a launch keeps its bytes";
}

TEST_F(BattleWeaponTest, ADropKeepsTheLaterOfTwoPartsOfOneType) {
  // Both parts get the same type, which makes them compete for one place in the drop.
  const auto part = [](const char* name) { return Parameters{{1, std::uint8_t{1}}, {2, name}}; };
  Parameters data{{0, std::uint8_t{9}},
                  {1, std::uint8_t{3}},
                  {2, std::uint8_t{1}},
                  {3, 31},
                  {5, 9000},
                  {4, std::vector{part("Dot"), part("Scope")}}};
  const DroppedWeaponData drop(data);
  EXPECT_EQ(drop.WpnParts.at(WeaponPart::Type::OPTIC), "Scope");
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Exist part=Dot, new part=Scope")));
  const auto weapon = BattleWeapon::CreateBattleWeapon(drop, "HG_Sparrow", {*this, *this, *this});
  EXPECT_EQ(weapon->WeaponID(), 31);
  EXPECT_FALSE(weapon->HasAmmo());
  // The value 9 is unchanged, but as an int and not a byte it is refused.
  data[0] = 9;
  EXPECT_THROW(DroppedWeaponData{data}, engine::Error);
}

TEST_F(BattleWeaponTest, ADropWithoutItsModelShowsOneOfItsType) {
  // The shop knows weapon 31 under a name that has no prefab, so each drop must fall back to a
  // model chosen by its type.
  const auto json = engine::Json::Read<GameLogic::JSON::JSON_Weapon>(R"({"w_id": 31, "sname": "HG_Nowhere"})");
  ShopManager::Instance().Weapons().push_back(std::make_shared<Weapon>(*json));
  DroppedWeaponController drops;
  DroppedWeaponData drop;
  drop.WpnID = 31;
  drop.DropTrajectoryData.emplace();
  for (const auto& [type, model] : {std::pair(HAND_GUN, "HG_Glock18"),
                                    {MACHINE_GUN, "MG_AK47"},
                                    {SHOT_GUN, "SG_Remington870"},
                                    {SNIPER_RIFLE, "SR_AWP"},
                                    {SUB_MACHINE_GUN, "MG_Famas_F1"}}) {
    drop.WpnType = type;
    // Each pass is a new drop and the earlier ones stay, so the number of drops equals the latest
    // ID.
    ++drop.DropID;
    drops.DropWeapon(drop);
    ASSERT_EQ(drops.Drops().size(), drop.DropID) << model;
    EXPECT_THAT(drops.Drops().back()->Name(), testing::StartsWith(model));
    EXPECT_THAT(TakeErrors(), ElementsAre("Cant find prefab at path Weapons/Prefabs/HG_Nowhere"));
  }
}

TEST_F(BattleWeaponTest, PosesAreFoundByTheirExactName) {
  const auto poses = engine::Json::Read<WeaponConfigData>(
      R"({"data": [{"name": "Gun", "PosX": 1, "QuatY": 1}, {"name": "Gun", "PosX": 2}]})");
  // Two entries have this name, and the first one wins. Coordinates that the JSON leaves out are
  // 0.
  EXPECT_EQ(poses->GetPosition("Gun"), Vec3(1, 0, 0));
  EXPECT_EQ(poses->GetOrientation("Gun"), engine::Quat(0, 1, 0, 0));
  EXPECT_EQ(poses->GetPosition("gun"), Vec3());
  // These poses were only read into a local object, so the shared configuration does not know
  // "Gun" and gives no rotation.
  EXPECT_EQ(WeaponTransformConfiguration::GetWeaponDropOrientation("Gun"), engine::Quat());
}

}  // namespace

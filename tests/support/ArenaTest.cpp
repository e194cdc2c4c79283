/*
 * Builds a battlefield for units: the constructor fills the shop with grenades, sets up the
 * effects and makes a BattleUnitsManagerAI whose callbacks write into the fixture's own counters
 * and lists. A test describes a unit, adds it to Units, lets time run with Pass and then reads
 * Shots, Blows, Moves or SelfDestructions. Effects, sounds, shop and pools are shared instances;
 * TearDown cleans the units first and the effects last.
 */
#include "tests/support/ArenaTest.h"

#include "battle/core/GameGlobalRoutineHost.h"
#include "battle/core/modes/TeamDeathmatchMode.h"
#include "battle/presentation/effects/BattleEffectManager.h"
#include "battle/units/CopterWaypoint.h"
#include "battle/units/grenades/ThirdLookGrenadesBattleUnitController.h"
#include "data/catalogue/Supplies.h"
#include "data/json/Catalogue.h"
#include "economy/ShopManager.h"
#include "engine/text/Format.h"
#include "foundation/PoolWrapper.h"
#include "foundation/SoundManager.h"
#include "foundation/Spline.h"

namespace test {

namespace {

// By their ids in the catalogue; all but the last stand in the order of GrenadeType.
constexpr const char* GRENADES[] = {"M67", "M84", "M18", "M14", "M18Toxic", "M61"};
constexpr int FIRST_GRENADE_ID = 10;

class TwoTeams : public TeamDeathmatchMode {
 public:
  TwoTeams() : TeamDeathmatchMode(nullptr, nullptr) {}
  bool IsPlayerEnemyForLocalPlayer(const BattlePlayerRef& player) const override { return player->Team() != 1; }
};

class ShootersFactory : public BattleUnitsFactory {
 public:
  using BattleUnitsFactory::BattleUnitsFactory;
  bool ShouldUnitBeControlled(const PlayerRef& owner) const override { return owner->ActorID() == 1; }
};

// Straight from corner to corner.
engine::Ref<Spline> Path(const std::vector<engine::Vec3>& corners, bool isLoop) {
  std::vector<CopterWaypoint> points;
  for (const engine::Vec3& corner : corners) {
    // The three points of a waypoint coincide, so nothing pulls the curve off the straight line.
    points.push_back({corner, corner, corner});
  }
  const engine::Ref<Spline> path = Spline::createSpline(points);
  path->IsLoop = isLoop;
  return path;
}

std::string TextOf(const BattleUnitShotTarget& target) {
  return Format("{0} {1}", target.TargetType == ShotTargetType::PLAYER ? "player" : "unit", target.TargetID) +
         (target.HitZone != 0 ? Format(" ({0})", target.HitZone) : "");
}

}  // namespace

ArenaTest::ArenaTest() {
  PoolWrapper::Instance().Init();
  SoundManager::Instance().Init();
  // Ids follow the array, from 10 for M67 to 15 for M61; DescribeThrow counts on this.
  for (int id = FIRST_GRENADE_ID; const char* name : GRENADES) {
    GameLogic::JSON::JSON_Grenade json;
    json.id = id++;
    json.sname = name;
    ShopManager::Instance().Grenades().push_back(std::make_shared<Grenade>(json));
  }
  const auto mode = std::make_shared<TwoTeams>();
  const auto root = engine::Object::Create("Battle");
  BattleEffectManager::Instance().Init(root->Add<GameGlobalRoutineHost>(), mode, nullptr);
  // The callbacks from CreationData hold this fixture. Units is declared after the lists and
  // counters they write to, so it is destroyed before them.
  Units = std::make_unique<BattleUnitsManagerAI>(std::make_shared<ShootersFactory>(CreationData()), mode, *this, root,
                                                 nullptr, *this);
  AddWall({0, -0.5f, 0}, {60, 1, 60});
  TakeLog();
}

void ArenaTest::TearDown() {
  Units->Clean();
  // A view left after Clean is a unit that was not taken down. Errors must be taken by the test
  // that expects them, or it fails here.
  EXPECT_THAT(engine::Object::FindAll<BattleUnitViewBase>(), testing::IsEmpty());
  EXPECT_THAT(TakeErrors(), testing::IsEmpty());
  BattleEffectManager::Instance().Clean();
}

BattleUnitsCreationData ArenaTest::CreationData() {
  // The way in ends at (0, 10, -10), where the closed round begins, so the two join without a
  // jump.
  return {Path({{0, 10, -40}, {0, 10, -10}}, false),
          Path({{0, 10, -10}, {10, 10, 0}, {0, 10, 10}, {-10, 10, 0}}, true),
          [this](auto&, auto&, auto&) { ++Moves; },
          [this](auto&, const BattleUnitShotData& shot) { Shots.push_back(shot); },
          [this](auto&, const Vec3& point, const auto& targets) {
            Blows.push_back({point});
            std::ranges::transform(targets, std::back_inserter(Blows.back().Targets), TextOf);
          },
          [this](auto&) { ++SelfDestructions; }};
}

void ArenaTest::Pass(int milliseconds) {
  // Time passes in whole steps of 20: Pass(50) makes three and moves the clock by 60. The clock
  // goes first, so that physics and units see the new time.
  for (int passed = 0; passed < milliseconds; passed += 20) {
    Clock.SetAfter(Clock.Now, 20);
    Run();
    Units->UpdateUnits();
  }
}

ArenaTest::Description ArenaTest::Describe(BattleUnitType type, const Vec3& position) {
  Description unit;
  unit.UnitID = ++_lastUnitID;
  unit.Type = type;
  unit.Position = position;
  unit.Rotation = Vec3();
  unit.Health = unit.MaxHealth = 100;
  unit.MoveSpeed = 6;
  unit.BlowRadius = 4;
  unit.WeaponData.emplace();
  const WeaponType weapon = type == BattleUnitType::Rocket ? WeaponType::ROCKET_LAUNCHER : WeaponType::MACHINE_GUN;
  for (const auto& [key, value] :
       WeaponData(weapon, {{TarskWeaponKeys::WeaponMaxLoadedAmmo, 5}, {TarskWeaponKeys::WeaponLongRange, 25.0f}})) {
    (*unit.WeaponData)[key.Get<std::uint8_t>()] = value;
  }
  return unit;
}

ArenaTest::Description ArenaTest::DescribeThrow(const engine::Ref<Figure>& owner, GrenadeType type, const Vec3& landing,
                                                bool spins) {
  using Key = GrenadesParametrKeys;
  // A type of value 3 gives 10 + 3 - 1 = 12, which is M18; a spinning one takes the last id, 15,
  // whatever its type.
  const int id = FIRST_GRENADE_ID + (spins ? 5 : static_cast<int>(type) - 1);
  const engine::Table grenade{{Key::GrenadeID, id},
                              {Key::Radius, RADIUS},
                              {Key::GrenadeType, static_cast<std::uint8_t>(type)},
                              {Key::MovementType, std::uint8_t{spins}}};
  const auto grenades = std::make_shared<ThirdLookGrenadesBattleUnitController>();
  grenades->InitGrenadesData(owner, engine::Dictionary<std::int32_t, engine::Table>{{1, grenade}}, *this);
  owner->Carry(grenades);

  Description unit = Describe(BattleUnitType::Grenade, {});
  unit.GrenadeSlotIndex = 1;
  unit.TimeToBlow = Clock.Now + 600;
  // Starts 2 above the landing point and 4 before it along z, and lies there for the 400 ms
  // between arriving and blowing.
  unit.MoveTrajectoryPoints = {{landing + Vec3(0, 2, -4), Clock.Now}, {landing, Clock.Now + 200}};
  return unit;
}

int ArenaTest::Showing(std::string_view name) {
  std::set<engine::Object*> objects;
  for (const engine::Ref<engine::Component>& component : engine::Object::FindAll<engine::Component>()) {
    if (component->Owner().Name() == name) {
      // An object turns up once for each of its components; the set counts it once.
      objects.insert(&component->Owner());
    }
  }
  return static_cast<int>(objects.size());
}

}  // namespace test

#pragma once

#include "battle/units/BattleUnitViewBase.h"
#include "battle/units/BattleUnitsManager.h"
#include "network/realtime/battle/StateRecords.h"
#include "tests/support/RangeTest.h"

namespace test {

// Units with their real models and effects among figures, without a server: the test reads what they report, and
// answers. This client runs the units of the shooter.
class ArenaTest : public RangeTest {
 protected:
  using Description = BattleUnitsFactory::Description;
  using UnitRef = std::shared_ptr<BattleUnitBase>;
  using Vec3 = engine::Vec3;

  struct Blow {
    Vec3 Point;
    std::vector<std::string> Targets;  // "player 2", "unit 7"; with the zone if there is one: "player 2 (32)"
  };

  static constexpr float RADIUS = 5;  // of every grenade

  ArenaTest();
  void TearDown() override;

  // Physics steps, with the battle's clock.
  void Pass(int milliseconds);
  // With 100 health and a gun of 5 rounds. The ids count from 1.
  Description Describe(BattleUnitType type, const Vec3& position);
  UnitRef Add(const engine::Ref<Figure>& owner, BattleUnitType type, const Vec3& position) {
    return Units->Add(owner, Describe(type, position));
  }
  // It flies for 200 ms, and blows after 600.
  Description DescribeThrow(const engine::Ref<Figure>& owner, GrenadeType type, const Vec3& landing,
                            bool spins = false);
  UnitRef Throw(const engine::Ref<Figure>& owner, GrenadeType type, const Vec3& landing) {
    return Units->Add(owner, DescribeThrow(owner, type, landing));
  }
  // How many active objects of this name there are.
  static int Showing(std::string_view name);

  std::vector<Blow> Blows;
  std::vector<BattleUnitShotData> Shots;
  int Moves = 0;
  int SelfDestructions = 0;
  std::unique_ptr<BattleUnitsManagerAI> Units;

 private:
  BattleUnitsCreationData CreationData();

  std::uint8_t _lastUnitID = 0;
};

}  // namespace test

/*
 * Checks how a combat unit announces team changes and timed impacts, and how a shot target packs
 * its zone and type. The fixture gives a unit a controller with a 0.7 s lifetime and turns its
 * start, refresh and end events into strings. A test ticks an impact, lets time pass and compares
 * the strings collected since its last look. Time only counts while frames run, because the unit
 * updates its controller from its own frame.
 */
#include "battle/units/combat/BaseCombatUnit.h"
#include "battle/units/combat/ShootingUtils.h"
#include "engine/text/Format.h"
#include "tests/support/Support.h"

namespace {

using Battle::BaseCombatUnit;
using testing::ElementsAre;
using testing::IsEmpty;

// Starting at -2 adds about two seconds to the lifetime: with the fixture's 0.7 s, Blindness is
// still there after 2.6 s and gone after 2.8 s.
class LongEffect : public Battle::BaseImpactEffect {
  float StartValue() const override { return -2; }
};

// Blindness lasts longer, and frost has no effect.
class Impacts : public Battle::BaseImpactController {
 public:
  using BaseImpactController::BaseImpactController;

 private:
  void OnActivateNewEffect(ImpactType type, std::uint8_t value) override {
    // Frost gets neither an entry in _effects nor an activation, which sets up the case of an
    // impact that the controller is asked for but cannot find.
    if (type != ImpactType::Frost) {
      _effects[type] =
          type == ImpactType::Blindness ? std::make_unique<LongEffect>() : std::make_unique<Battle::BaseImpactEffect>();
      OnActivateEffect(type, value);
    }
  }
};

class Fighter : public BaseCombatUnit {
 public:
  // Can be filled only once the unit exists, since Impacts is built from the unit. OnFrame uses it
  // unchecked, so it must be set before the first frame.
  std::unique_ptr<Impacts> Controller;

  Battle::CombatUnitType CombatUnitType() const override { return Battle::CombatUnitType::None; }
  Battle::BaseImpactController* ImpactController() const override { return Controller.get(); }

 protected:
  void OnFrame() override { Controller->UpdateController(); }

  COMPONENT(Fighter, BaseCombatUnit)
  FIELDS()
};
REGISTER(Fighter)

class CombatUnitTest : public test::EngineTest, public engine::EventTarget {
 protected:
  CombatUnitTest() {
    // Subscribed before the controller is built. No expected list contains "too early", so a
    // handler added at this point must stay silent afterwards.
    Unit->OnEffectStart().Add(this, "early",
                              [this](BaseCombatUnit&, ImpactType, std::uint8_t) { _heard.push_back("too early"); });
    Unit->Controller = std::make_unique<Impacts>(*Unit, 0.7f);
    Unit->OnEffectStart().Add(this, "start", [this](BaseCombatUnit&, ImpactType type, std::uint8_t value) {
      _heard.push_back(Format("start {0} {1}", type, value));
    });
    Unit->OnEffectRefresh().Add(
        this, "refresh", [this](BaseCombatUnit&, ImpactType type) { _heard.push_back("refresh " + NameOf(type)); });
    Unit->OnEffectEnd().Add(this, "end",
                            [this](BaseCombatUnit&, ImpactType type) { _heard.push_back("end " + NameOf(type)); });
  }

  void Tick(ImpactType type) { Unit->Controller->UpdateEffect(type, 7); }
  // Hands over the list and leaves an empty one, so each call returns only what was heard since
  // the call before.
  std::vector<std::string> Heard() { return std::exchange(_heard, {}); }

  engine::Ref<Fighter> Unit = engine::Object::Create()->Add<Fighter>();

 private:
  std::vector<std::string> _heard;
};

TEST_F(CombatUnitTest, OnlyARealChangeOfTheTeamIsAnnounced) {
  std::vector<std::string> changes;
  Unit->OnTeamChangedEvent.Add(this, "team", [&](BaseCombatUnit& unit, std::int16_t before, std::int16_t now) {
    changes.push_back(Format("{0} to {1}, is {2}", before, now, unit.Team()));
  });
  // The team starts at 0, so the second 1 changes nothing and three calls give two events. The
  // handler also reads Team() to show that the new value is already set when the event fires.
  for (const std::int16_t team : {1, 1, 2}) {
    Unit->SetTeam(team);
  }
  EXPECT_THAT(changes, ElementsAre("0 to 1, is 1", "1 to 2, is 2"));
}

TEST_F(CombatUnitTest, AnImpactLastsWhileItsTicksKeepComing) {
  Tick(ImpactType::Fire);
  RunSeconds(0.5f);
  Tick(ImpactType::Fire);
  // 1.16 s after the start but only 0.66 s after the second tick, so the impact lives on: a
  // refresh restarts the 0.7 s. Another 0.14 s makes 0.8 s and ends it, and the next tick is a
  // start again.
  RunSeconds(0.66f);
  EXPECT_THAT(Heard(), ElementsAre("start Fire 7", "refresh Fire"));
  RunSeconds(0.14f);
  Tick(ImpactType::Fire);
  EXPECT_THAT(Heard(), ElementsAre("end Fire", "start Fire 7"));
}

TEST_F(CombatUnitTest, ImpactsEndYoungestFirstAndBlindnessLater) {
  for (const ImpactType type : {ImpactType::Blindness, ImpactType::Fire, ImpactType::Poison}) {
    Tick(type);
  }
  // Drops the three start entries, so that the lists below hold only ends.
  Heard();
  RunSeconds(2.6f);
  EXPECT_THAT(Heard(), ElementsAre("end Poison", "end Fire"));
  RunSeconds(0.2f);
  EXPECT_THAT(Heard(), ElementsAre("end Blindness"));
}

TEST_F(CombatUnitTest, AnImpactWithoutEffectIsLoggedOnceAndNeverAnnounced) {
  Tick(ImpactType::Frost);
  Tick(ImpactType::Blood);
  Tick(ImpactType::Frost);
  Run(5);
  Unit->Controller->DisableController();
  EXPECT_THAT(Heard(), ElementsAre("start Blood 7", "end Blood"));
  EXPECT_THAT(TakeErrors(), ElementsAre("_effects does not has Frost impact!"));
  // Disabling twice must not report the end of Blood a second time.
  Unit->Controller->DisableController();
  EXPECT_THAT(Heard(), IsEmpty());
}

TEST(ShotTargetTest, ZoneAndTypeShareOneByte) {
  using WeaponCalculation::ShootingUtils;
  // The ID keeps only its low byte: 1338 = 5 * 256 + 58.
  EXPECT_EQ(ShotTarget(1338, ShotTargetType::WALLS, 0).TargetID, 58);
  EXPECT_EQ(ShootingUtils::CreateShieldShotTarget().TargetTypeDescriptor(), 18);
  const auto glass = static_cast<std::uint8_t>(ShootingUtils::GetWallHitZoneByTag("HitZoneGlass"));
  EXPECT_EQ(ShotTarget(58, ShotTargetType::WALLS, glass).TargetTypeDescriptor(), 85);
  // The tag is matched with its case, and an unknown tag gives NONE.
  EXPECT_EQ(ShootingUtils::GetWallHitZoneByTag("hitzoneglass"), WallHitZone::NONE);

  ShotTarget target;
  target.SetTargetTypeDescriptor(33);
  EXPECT_EQ(target.HitZone, static_cast<int>(PlayerHitZone::HEAD));
  EXPECT_EQ(target.TargetType, ShotTargetType::PLAYER);
}

}  // namespace

/*
 * Builds a small shooting range without the rest of the game: figures with a body and a head to
 * hit, walls, a camera at eye height and a clock set by hand. The test itself is handed to each
 * weapon as all three of its hosts. Make creates a weapon from the data, and At moves the clock
 * and updates it. The constructor writes the template first, because AddFigure loads it.
 */
#include "tests/support/RangeTest.h"

#include "battle/core/movement/NetworkPlayerInterpolator.h"
#include "battle/units/boosters/BoosterController.h"
#include "engine/assets/Template.h"
#include "foundation/Utils.h"

using engine::Object;
using engine::Ref;
using engine::Table;

namespace test {

REGISTER(Figure)

RangeTest::RangeTest() {
  GameLayers::SetUp();
  // The body reaches from 0 to 1.8 and the head from 1.8 to 2.2, so the boxes meet without
  // overlapping.
  WriteAsset("Figure.template", R"({"layer": "Ignore Physics", "children": [
    {"name": "CATBody", "position": [0, 0.9, 0], "BoxCollider.Size": [0.6, 1.8, 0.6],
     "WeaponCalculation.ThirdLookPlayerBodyPart._hitZone": "BASE", "AssistTarget": {}},
    {"name": "CATHead", "position": [0, 2, 0], "BoxCollider.Size": [0.3, 0.4, 0.3],
     "WeaponCalculation.ThirdLookPlayerBodyPart._hitZone": "HEAD", "AssistTarget": {}}], "active": false})");
  Shooter = AddFigure({}, OWN_TEAM);
  Vexil::Utils::SetLayerRecursively(Shooter->Owner(), GameLayers::IGNORE_MY_PHYSICS);
  Camera = Object::Create("Eye")->Add<engine::Camera>();
  Camera->Owner().SetPosition({0, EYE_HEIGHT, 0});
  Clock.Set(1000);
}

Table RangeTest::WeaponData(WeaponType type, const Table& changes) {
  using enum TarskWeaponKeys;
  Table data{{WeaponID, 7},
             {WeaponTypeID, static_cast<int>(type)},
             {WeaponSlotID, 0},
             {WeaponSystemName, "MG_Test"},
             {WeaponVelocity, 2000},
             {WeaponMaxLoadedAmmo, 30},
             {WeaponMaxAmmoReserve, 120},
             {WeaponRapidity, 100},
             {WeaponBoltAction, false},
             {WeaponReloadTime, 2000},
             {ReloadingType, std::uint8_t{1}},
             {WeaponShortRange, 2.0f},
             {WeaponMediumRange, 6.0f},
             {WeaponLongRange, 12.0f}};
  for (std::uint8_t spreadKey = 56; spreadKey <= 71; ++spreadKey) {
    data[spreadKey] = 0.0f;
  }
  // Applied last, so a change wins over each default above, the zeros included. A null takes the
  // key out altogether, for data that lacks it.
  for (const auto& [key, value] : changes) {
    if (value.IsNull()) {
      data.Remove(key);
    } else {
      data[key] = value;
    }
  }
  return data;
}

std::shared_ptr<BattleWeapon> RangeTest::Make(WeaponType type, const Table& changes) {
  return BattleWeapon::CreateBattleWeapon(0, type, WeaponData(type, changes), {*this, *this, *this});
}

Table RangeTest::Bonus(AdditionalValues::ValueType type, float value) {
  return {{TarskAdditionalValueKeys::ValueType, static_cast<std::uint8_t>(type)},
          {TarskAdditionalValueKeys::Value, value}};
}

Ref<Figure> RangeTest::AddFigure(const engine::Vec3& feet, std::int16_t team) {
  const Ref<Object> body = engine::Clone(engine::Assets::Load<Object>("Figure"), feet, {});
  const Ref<Figure> figure = body->Add<Figure>();
  _players.push_back(figure);
  // Numbers follow the order of adding, from 1, which is the shooter. The figure enters while the
  // template's clone is still inactive, and its targets are collected only once it is active.
  figure->Enter(static_cast<std::uint8_t>(_players.size()), team);
  body->SetActive(true);
  figure->CollectAssistTargets();
  return figure;
}

Ref<Object> RangeTest::AddWall(const engine::Vec3& centre, const engine::Vec3& size) {
  const Ref<Object> wall = Object::Create("Wall");
  wall->SetTag("HitZoneWood");
  wall->SetPosition(centre);
  wall->Add<engine::BoxCollider>()->SetSize(size);
  return wall;
}

// Makes a single update, however far the clock has jumped: from 1000 to 3000 the weapon sees no
// time between.
WeaponState RangeTest::At(int time, BattleWeapon& weapon) {
  Clock.Set(time);
  weapon.UpdateWeapon(nullptr);
  return weapon.CurrentState();
}

}  // namespace test

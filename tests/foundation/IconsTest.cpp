/*
 * Looks up icons for clothes and weapons, and kit slots for weapon types, from small catalogue
 * entries built in the tests. Pictures are written as assets when needed, and weapons and parts go
 * into the shared ShopManager, where the lookups find them. Names of textures and the logged
 * errors show which way a lookup went.
 */
#include "data/catalogue/Weapon.h"
#include "data/catalogue/Wear.h"
#include "data/json/Catalogue.h"
#include "economy/ShopManager.h"
#include "engine/text/Encoding.h"
#include "foundation/Utils.h"
#include "tests/support/Support.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Vexil::Utils;

class IconsTest : public test::EngineTest {
 protected:
  // The game's albums have a picture for any name.
  IconsTest() {
    for (const std::string album : {"Weapon", "WeaponSkin", "Shirts", "Hats"}) {
      WriteAsset("Gui/Icons/Items/" + album + ".album", R"({"size": [1, 1], "pictures": {}})");
    }
  }
  void Draw(const std::string& path) {
    // One pixel.
    WriteAsset(path + ".png",
               *engine::FromBase64("iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGA"
                                   "WjR9awAAAABJRU5ErkJggg=="));
  }
  // A missing texture becomes "none", which keeps it apart from the "errorIcon" that some lookups
  // fall back to.
  static std::string NameOf(const engine::Ref<engine::Texture>& icon) { return icon ? icon->Name() : "none"; }
};

TEST_F(IconsTest, ClothesShowTheirBigIcon) {
  const auto show = [](const char* name, JexWearType type) {
    GameLogic::JSON::JSON_Wear json;
    json.sn = name;
    json.wt = static_cast<std::int16_t>(type);
    return NameOf(Utils::ParseTextureForWear(std::make_shared<Wear>(json)));
  };
  Draw("Gui/Icons/Items/Shirts/Tunic_big");
  Draw("Gui/Icons/Items/Hats/Helmet");
  // A shirt is looked up with "_big" after its name, and a missing one gives no texture and no
  // error. A hat is found under its plain name, and a missing one is logged and shown as
  // errorIcon.
  EXPECT_EQ(show("Tunic", JexWearType::Shirts), "Tunic_big");
  EXPECT_EQ(show("Vest", JexWearType::Shirts), "none");
  EXPECT_EQ(show("Helmet", JexWearType::Hats), "Helmet");
  EXPECT_THAT(TakeErrors(), IsEmpty());
  EXPECT_EQ(show("Cap", JexWearType::Hats), "errorIcon");
  EXPECT_THAT(TakeErrors(), ElementsAre("[Utis.ParseTextureForWear] Can't parse texture for wear Cap."));
  EXPECT_FALSE(Utils::ParseTextureForWear(nullptr));
}

TEST_F(IconsTest, AWeaponShowsTheSkinThatItComesWith) {
  ShopManager& shop = ShopManager::Instance();
  GameLogic::JSON::JSON_Weapon json;
  json.w_id = 5;
  json.sn = "Rifle";
  // This number is the id of the part made further down, whose wids in turn name this weapon's id
  // 5. The two entries have to match for the skin to be found.
  json.bS6 = 70;
  const auto weapon = std::make_shared<Weapon>(json);
  shop.Weapons().push_back(weapon);
  EXPECT_EQ(NameOf(Utils::ParseTextureForWeapon(weapon)), "errorIcon");
  EXPECT_THAT(TakeErrors(), ElementsAre("[Utis.ParseTextureForWeapon] Can't parse texture for weapon Rifle."));

  Draw("Gui/Icons/Items/Weapon/Rifle");
  Draw("Gui/Icons/Items/WeaponSkin/Rifle_Snow");
  const auto plain = std::make_shared<Weapon>(json);
  EXPECT_EQ(NameOf(Utils::ParseTextureForWeapon(plain)), "Rifle");

  GameLogic::JSON::JSON_WeaponPart part;
  part.id = 70;
  part.sn = "Snow";
  part.wpt = 6;
  part.wids = {"5"};
  shop.WeaponParts().push_back(std::make_shared<WeaponPart>(part));
  // The part must be in the shop before this call, which ties it to the weapon. From then on the
  // icon's name is built from both names, Rifle and Snow, instead of Rifle alone.
  plain->InitIncludedWeaponParts();
  EXPECT_EQ(NameOf(Utils::ParseTextureForWeapon(plain)), "Rifle_Snow");
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(IconsTest, TheFirstWeaponOfATypeTellsItsPlaceInAKit) {
  // Two hand guns with different slots are added in this order, so the answer 2 shows that the
  // first match decides.
  for (const std::int16_t slot : {2, 3}) {
    GameLogic::JSON::JSON_Weapon json;
    json.wt = static_cast<std::int16_t>(WeaponType::HAND_GUN);
    json.ws = slot;
    ShopManager::Instance().Weapons().push_back(std::make_shared<Weapon>(json));
  }
  EXPECT_EQ(Utils::GetSlotByWeaponType(WeaponType::HAND_GUN), 2);
  // The shop has no weapon of this type, so the slot is 0 and the gap is logged.
  EXPECT_EQ(Utils::GetSlotByWeaponType(WeaponType::FLAMER), 0);
  EXPECT_THAT(TakeErrors(), ElementsAre("Have not slot for weapon type FLAMER"));
}

}  // namespace

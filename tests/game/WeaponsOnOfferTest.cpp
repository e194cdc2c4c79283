/*
 * Drives a real battle with one weapon type per test and checks what the player would see and
 * hear. A loop goes over the weapons on offer: Equip gives weapon and parts to everybody,
 * BeginLife starts new lives that carry them, then the views of both men are compared with the
 * models that Equip returned. The weapon is next swung or fired, aimed and reloaded, and the enemy
 * is killed to make way for the next turn. The helpers share the puppet _enemy and the string
 * _heard, which must be cleared before the act whose sounds are to be checked.
 */
#include "battle/avatar/animation/ThirdLookPlayerAnimator.h"
#include "battle/avatar/control/LookController.h"
#include "battle/presentation/effects/BasePoolObject.h"
#include "battle/presentation/weapon_parts/LaserSightEffectController.h"
#include "battle/presentation/weapon_parts/WeaponPartViewController.h"
#include "battle/presentation/weapon_views/BaseWeaponViewController.h"
#include "battle/weapons/BattleWeapon.h"
#include "battle/weapons/ShotController.h"
#include "battle/weapons/controllers/BaseWeaponController.h"
#include "data/OptionsManager.h"
#include "engine/animation/Animator.h"
#include "engine/audio/Audio.h"
#include "engine/render/Particles.h"
#include "tests/support/BattleGameTest.h"

namespace {

using engine::Vec3;
using server::Json;

// The weapons of the local server, type by type, in the hands of the player and of an enemy who faces him. Each comes
// with the next life, with other parts than the one before, so that the models and parts of the pools are reused.
class WeaponsOnOfferTest : public test::BattleGameTest,
                           public engine::EventTarget,
                           public testing::WithParamInterface<WeaponType> {
 protected:
  static constexpr Vec3 NEARBY = HERE + Vec3(1.6f, 0, 0);
  static constexpr Vec3 WALL{-1, 1.6f, -34};

  WeaponsOnOfferTest() : BattleGameTest({.Changes = {"modes/team/minutes=20"}}) {}

  void SetUp() override {
    Launch();
    OptionsManager::SetEnableAutoaim(false);
    _enemy = &CreateBattle(GameModeType::TEAM_DEATHMATCH, 30000);
    // The path of each clip played is appended with a space behind it, so the checks look for
    // substrings and not for a single sound.
    engine::Audio::OnPlayed().Add(
        this, "ear", [this](engine::AudioSource&, engine::AudioClip& clip, float) { _heard += clip.Path() + " "; });
  }

  // ALL_WEAPONS takes them all; else two, which shows that the type works.
  std::vector<Json> Offers() {
    // Held until the return, while the goods are read. The offers are copies, so the caller can
    // use them after the hold has ended.
    const auto held = Server.Hold();
    std::vector<Json> offers;
    for (const Json& weapon : Server.TheWorld().Goods.List("weapons")) {
      // Being set is enough for ALL_WEAPONS: its value isn't read, so an empty one counts too.
      if (weapon["wt"] == static_cast<int>(GetParam()) && (offers.size() < 2 || std::getenv("ALL_WEAPONS"))) {
        offers.push_back(weapon);
      }
    }
    return offers;
  }

  // For everybody. Of each type of parts that fit, the turn picks one; the first turn none. Gives their models.
  std::map<WeaponPart::Type, std::string> Equip(int weaponID, std::size_t turn) {
    // This has to come before the parts: they are written into the weapon that a player owns, and
    // the result of Owned is dereferenced without a test.
    Server.Equip({.Weapons = {weaponID}});
    const auto held = Server.Hold();
    std::map<int, std::vector<Json>> fitting;
    for (const Json& part : Server.TheWorld().Goods.List("weapon parts")) {
      // "wids" lists the weapons as strings, hence the conversion; the bare number would match
      // none of them.
      if (turn > 0 && std::ranges::count(part["wids"], Json(std::to_string(weaponID))) > 0) {
        fitting[part["wpt"]].push_back(part);
      }
    }
    std::map<WeaponPart::Type, std::string> models;
    for (const auto& [type, parts] : fitting) {
      // With three parts of a type, turn 1 takes index 1, turn 2 index 2 and turn 3 index 0 again.
      // A type with one part gives that one in each turn but the first.
      const Json& part = parts[turn % parts.size()];
      models[static_cast<WeaponPart::Type>(type)] = part["sname"];
      // All players get the same part, so one map of models serves to check both the player and
      // the enemy.
      for (auto& [id, player] : Server.TheWorld().Players()) {
        (*player.Owned("we", weaponID))["s" + std::to_string(type)] = part["id"];
      }
    }
    return models;
  }

  // Without the wait that the respawn screen asks for.
  void BeginLife(int slot) {
    // The enemy comes first because he is the one who kills the player below. A player who is
    // already dead, or not yet in the battle, skips that death.
    Spawn(*_enemy, NEARBY);
    if (!Me().IsDead()) {
      DieBy(*_enemy, WeaponType::HAND_GUN);
    }
    // The request is sent from within the condition, so it is repeated until it returns true.
    Player.WaitUntil([] { return Battle().SendSpawnRequest(); }, "he may ask for a life");
    Player.WaitUntil([] { return !Me().IsDead(); }, "he is alive");
    GoTo(HERE);
    // Slots count from 0 here but the keys from 1: slot 2 is key "3". Slot 0 needs no switch; the
    // test's check of the name in hand confirms that.
    if (slot != 0) {
      Body(*_enemy).SwitchWeaponTo(slot, 0);
      Player.Hold(std::to_string(slot + 1));
    }
    Settle();
  }

  void Settle() {
    // Gives an action just asked for the time to begin. Without it the waits below could be met by
    // the rest that came before it.
    Run(5);
    WaitForFreeHands();
    Player.WaitUntil([] { return Plays("Idle"); }, "its model rests", 0.7f);
  }

  static bool Plays(std::string_view state) { return InHand().WeaponView()->Animator()->Current(0).Is(state); }

  static void ExpectParts(BaseWeaponViewController& view, const std::map<WeaponPart::Type, std::string>& models) {
    for (const auto& [type, model] : models) {
      // A skin is no model in a slot but a texture on the weapon, so it is enough that one
      // renderer shows it. Renderers without a main texture are passed over.
      if (type == WeaponPart::Type::SKIN) {
        const auto shows = [&](const engine::Ref<engine::Renderer>& renderer) {
          const auto paint = renderer->SharedMaterial()->MainTexture();
          return paint && paint->Name() == model;
        };
        EXPECT_TRUE(std::ranges::any_of(view.RenderController()->All(), shows)) << model;
      } else {
        // A missing slot is compared as "no slot", so it fails with a readable message where a
        // null pointer would be dereferenced.
        EXPECT_EQ(view.Slot(type) ? view.Slot(type)->AttachedPartSystemName() : "no slot", model);
      }
    }
  }

  // He fires at the middle of his screen.
  static void ExpectLaserAhead(const BaseWeaponViewController& view) {
    // Weapons without a laser pass unchecked. For the others, (0.5, 0.5) is the middle of the
    // viewport, and the dot may be 0.03 of it away.
    if (const auto laser = view.GetInDescendants<LaserSightEffectController>()) {
      const auto dot = laser->GetInDescendants<engine::SpriteRenderer>();
      ASSERT_TRUE(dot);
      EXPECT_LT(Distance(engine::Vec2(Me().Camera()->WorldToViewport(dot->Owner().Position())), {0.5f, 0.5f}), 0.03f);
    }
  }

  void FireAimAndReload(const std::string& name) {
    BaseWeaponViewController& view = *InHand().WeaponView();
    LookAt(WALL);
    // Taken before the shot, as the recoil is measured against it further down.
    const Vec3 steady = Me().ViewDirection();
    _heard.clear();
    // The trigger is held until the flash is there, so that weapons that don't fire at the first
    // touch get their time too.
    Player.Press("BottomRight/Fire");
    Player.WaitUntil([&view] { return view.GetInDescendants<WeaponsEffectsPool::PooledParticlesEffect>() != nullptr; },
                     "it flashes", 1);
    Screenshot(name + "Fires");
    Player.Lift("BottomRight/Fire");
    EXPECT_GT(AngleBetween(Me().ViewDirection(), steady), 0.01f);
    EXPECT_THAT(_heard, testing::HasSubstr("SoundsMe/"));
    EXPECT_TRUE(view.BulletTarget()->GetInDescendants<engine::ParticleSystem>());
    // The laser is only compared with the middle of the screen once the weapon rests again, as the
    // shot has just moved the view.
    Settle();
    ExpectLaserAhead(view);

    Player.Tap("BottomRight/Aim");
    RunSeconds(0.5f);
    Screenshot(name + "Aims");
    const auto& camera = *Me().Get<LookController>()->WeaponCamera();
    EXPECT_LT(Distance(engine::Vec2(camera.WorldToViewport(view.AimTarget()->Position())), {0.5f, 0.5f}), 0.02f);

    // The shots above have used up ammunition, so the full magazine at the end must come from this
    // reload. Half a second in, the model must have left its idle state.
    Player.Tap("BottomRight/Reload");
    RunSeconds(0.5f);
    Screenshot(name + "Reloads");
    EXPECT_FALSE(Plays("Idle"));
    Settle();
    EXPECT_EQ(InHand().LoadedAmmo(), InHand().MaxLoadedAmmo());
    // Aim was tapped and not tapped again, so the zoom is switched off here for the next weapon.
    Me().ShotController()->SetZoom(false);
  }

  void Swing(const std::string& name) {
    // The enemy stands on the positive x side and the view goes to the negative one, so the blow
    // meets the air and its sound is that of a swing.
    LookAt(HERE + Vec3(-5, 1.6f, 0));
    _heard.clear();
    Player.Tap("BottomRight/Fire");
    Player.WaitUntil([] { return InHand().CurrentState() == WeaponState::KnifeIsInAction; }, "it strikes", 1);
    Screenshot(name + "Fires");
    EXPECT_TRUE(Plays("Hit1") || Plays("Hit2"));
    Settle();
    EXPECT_THAT(_heard, testing::HasSubstr("SoundsMe/Swing"));
  }

  test::Puppet* _enemy = nullptr;
  std::string _heard;
};

TEST_P(WeaponsOnOfferTest, AreDrawnWithTheirPartsFireAimReloadAndKill) {
  const std::vector<Json> offers = Offers();
  ASSERT_FALSE(offers.empty());
  for (std::size_t turn = 0; turn < offers.size(); ++turn) {
    const std::string name = offers[turn]["sname"];
    SCOPED_TRACE(name);
    // Equipping precedes the new life, since the parts come into the hands only with the next
    // spawn.
    const auto parts = Equip(offers[turn]["w_id"], turn);
    BeginLife(offers[turn]["ws"].get<int>() - 1);
    ASSERT_EQ(InHand().SystemName(), name);
    _enemy->StandAt(NEARBY, 200);
    LookAt(NEARBY + Vec3(0, 1.35f, -0.1f));
    RunSeconds(0.7f);
    Screenshot(name + "Held");
    ExpectParts(*InHand().WeaponView(), parts);
    ExpectParts(*InHand(Body(*_enemy)).WeaponView(), parts);

    InHand().IsColdWeapon() ? Swing(name) : FireAimAndReload(name);
    // His death lets the next BeginLife spawn him with the next weapon.
    Kill(*_enemy);
  }
}

// One test per type, named after it. GoogleTest wants these names unique and made of letters,
// digits and underscores, which NameOf has to supply.
INSTANTIATE_TEST_SUITE_P(Types, WeaponsOnOfferTest,
                         testing::Values(WeaponType::ONE_HANDED_COLD_ARMS, WeaponType::HAND_GUN,
                                         WeaponType::MACHINE_GUN, WeaponType::SUB_MACHINE_GUN, WeaponType::GATLING_GUN,
                                         WeaponType::SHOT_GUN, WeaponType::SNIPER_RIFLE),
                         [](const auto& type) { return NameOf(type.param); });

}  // namespace

/*
 * Puts another player's body through random deeds in a bomb round and checks that his hands show
 * the weapon he fires and nothing else. Begin starts the battle, gives him the bomb and counts the
 * sounds of his shots; Deeds lists what can happen to him, and the tests run these with pauses
 * often too short for a deed to end. IsHeard fires once and looks for a new sound, and
 * ExpectOnlyHisWeapon compares the views on his body with the weapon in his hand. The test
 * parameter seeds the dice, so a failing sequence can be played again.
 */
#include "battle/core/bomb/BombGameMode.h"
#include "battle/core/bomb/ThirdLookBombViewController.h"
#include "battle/core/movement/NetworkTransform.h"
#include "battle/presentation/item_views/BaseItemViewController.h"
#include "battle/presentation/weapon_views/BaseWeaponViewController.h"
#include "battle/weapons/BattleWeapon.h"
#include "battle/weapons/Shot.h"
#include "battle/weapons/controllers/BaseWeaponController.h"
#include "engine/audio/Audio.h"
#include "engine/text/Format.h"
#include "network/realtime/battle/Keys.h"
#include "server/battle/Armoury.h"
#include "server/battle/Match.h"
#include "tests/support/BattleGameTest.h"
#include "tests/support/Dice.h"

namespace {

using engine::Vec3;

constexpr int LAUNCHER = 3;
constexpr int RADAR = 1;
constexpr int TURRET = 4;
constexpr int KNIFE_SLOT = 2;

std::uint8_t Byte(auto value) {
  return static_cast<std::uint8_t>(value);
}

// What the hands of another player show, whatever he does and however soon one deed follows the other.
class OthersHandsTest : public test::BattleGameTest,
                        public testing::WithParamInterface<int>,
                        public engine::EventTarget,
                        public test::Dice {
 protected:
  struct Deed {
    const char* Name;
    float Seconds;  // until his own hands are free again
    std::function<void()> Do;
  };

  OthersHandsTest()
      : BattleGameTest({.Changes = {"battle rules/round=3600", "battle rules/warm-up=3", "battle rules/choosing=2"}}),
        Dice(GetParam()) {
    // The order of the killstreaks counts, for the deeds name them by place: 0 is the launcher, 1
    // the radar.
    Server.Equip(
        {.Level = 30, .Weapons = {41, 31}, .Grenades = {10}, .Boosters = {1}, .Killstreaks = {LAUNCHER, RADAR}});
    Launch();
  }

  void Begin() {
    _puppet = &CreateBattle(GameModeType::BOMB);
    const auto& mode = dynamic_cast<GameLogic::GameMods::Bomb::BombGameMode&>(*Battle().GameMode());
    Player.WaitUntil([&] { return mode.CurrentBombModeState() == BombModeState::BombPlacement; }, "a round begins", 20);
    Spawn(*_puppet);
    Spawn();
    LookAt(THERE + Vec3::Up());
    // Later checks want the bomb on his back, so nothing starts before he has it.
    Player.WaitUntil([this] { return Him().HasBomb(); }, "he has the bomb");
    // Sounds from elsewhere are left out: the source must sit on his body and the clip's path must
    // end in one of these names. The body is asked for anew at each sound, as he dies and returns
    // during a run.
    engine::Audio::OnPlayed().Add(this, "", [this](engine::AudioSource& source, engine::AudioClip& clip, float) {
      for (const char* sound : {"Rifle", "Gun", "Launcher", "/Swing"}) {
        _shotsHeard += source.Owner().IsChildOf(Him().Owner()) && clip.Path().ends_with(sound);
      }
    });
  }

  ThirdLookBattlePlayer& Him() const { return Body(*_puppet); }
  int Slot() const { return Him().WeaponController()->CurrentWeaponIndex(); }

  // The table names him as the bearer whatever the news is, so after an interrupted planting the
  // bomb is still his.
  void TellOfBomb(BombEventType news) {
    Battle().GameMode()->UpdateGameModeData(
        {{TarskBombKeys::BombEventType, Byte(news)},
         {TarskBombKeys::BombData, engine::Table{{TarskBombKeys::BombBearer, _puppet->Actor}}}});
  }
  void Switch(int slot) { Battle().SwitchingWeaponByThirdPerson(Byte(_puppet->Actor), Byte(slot), 0); }
  void Shoot() {
    // The kind of shot follows from what he holds at this moment, not from the slot last asked
    // for. A rocket launcher has a call of its own, and a cold weapon is launched rather than
    // shot.
    const WeaponType type = InHand(Him()).Type();
    if (type == WeaponType::ROCKET_LAUNCHER) {
      Battle().MakeSpecialShotForThirdLook(Byte(_puppet->Actor), type);
    } else {
      Shot shot({}, Vec3::Up(), type);
      shot.LaunchMode = InHand(Him()).IsColdWeapon() ? LaunchModes::LAUNCH : LaunchModes::SHOT;
      Battle().PlayerShot(_puppet->Actor, shot);
    }
  }
  void Promote() {
    // Declared outside the braces, so that the description outlives the hold: the match is read
    // while the server is held, and the client is told after it is let go.
    engine::Parameters told;
    {
      const auto held = Server.Hold();
      server::Match& match = *Server.TheRooms().Open(Server.TheRooms().All().rbegin()->first);
      const int gun = OneOf({41, 34, 31, 61});
      told = match.Armoury().DescribeHanding(*match.Find(_puppet->Actor), server::Weapon::Plain(match.Goods(), gun));
    }
    Battle().PickWeaponForThirdLook(Byte(_puppet->Actor), told.Get<engine::Parameters>(1), {}, {}, {});
  }
  void DieAndReturn() {
    // Half of the time he dies in the middle of a stab: 0.4 seconds in, where the deed takes 0.6.
    if (Chance(0.5)) {
      Battle().LaunchKnife(Byte(_puppet->Actor));
      RunSeconds(0.4f);
    }
    Battle().KillPlayer(BattleManager::KillPlayerEvent::CreateForTutorial(
        Me().ActorID(), 100, 0, _puppet->Actor, KillerType::Weapon, Byte(WeaponType::MACHINE_GUN), 41));
    // No time passes between the death and this look, so his hands have to be empty at once.
    EXPECT_EQ(Held(), "") << "by the dead";
    RunSeconds(static_cast<float>(AnyShare()));
    BattleManager::SpawnData data;
    data.Team = Him().Team();
    data.Health = data.Energy = 100;
    data.Transform = NetworkTransform::FromPoint(THERE, {}).ToHashtable(true);
    Battle().SpawnPlayer(_puppet->Actor, data);
    // He returns as the bearer; without this the check for the bomb on his back could fail for a
    // reason that has nothing to do with his hands.
    TellOfBomb(BombEventType::Captured);
  }
  void PlantAndStop(float seconds) {
    TellOfBomb(BombEventType::DeploymentStart);
    RunSeconds(seconds);
    TellOfBomb(BombEventType::DeploymentInterupt);
  }

  std::vector<Deed> Deeds() {
    const std::uint8_t he = Byte(_puppet->Actor);
    // A switch never picks the slot he is in. From slot 1, Any(2) gives 0 or 1, so (1 + 1 + 0) % 3
    // is 2 and (1 + 1 + 1) % 3 is 0.
    return {{"shot", 0.1f, [this] { Shoot(); }},
            {"reload", 0.3f, [he] { Battle().ReloadWeaponByThirdPerson(he); }},
            {"switch", 0.8f, [this] { Switch((Slot() + 1 + Any(2)) % 3); }},
            {"stab", 0.6f, [he] { Battle().LaunchKnife(he); }},
            {"grenade", 0.7f, [he] { Battle().LaunchGrenadeBattleUnitByThirdPerson(he, 0); }},
            {"medkit", 0.9f, [he] { Battle().ActivateBoosterForThirdLook(he); }},
            {"radar", 1.1f, [he] { Battle().LaunchKillstreakByThirdPerson(he, 1); }},
            {"launcher", 0.8f,
             [this, he] {
               Battle().LaunchKillstreakByThirdPerson(he, 0);
               Battle().ActivateKillstreakByThirdPerson(he, 0, {});
               Switch(0);
             }},
            {"launcher gone", 0.8f,
             [this, he] {
               // Without a launcher in his hands this deed does nothing, and only its pause
               // remains.
               if (InHand(Him()).Type() == WeaponType::ROCKET_LAUNCHER) {
                 Battle().FinishKillstreakByThirdPerson(he, KillStreakType::RocketLauncher);
                 Switch(0);
               }
             }},
            {"tap on plant", 0.4f, [this] { PlantAndStop(0.3f * static_cast<float>(AnyShare())); }},
            {"plant", 0.4f, [this] { PlantAndStop(2.9f * static_cast<float>(AnyShare())); }},
            {"promotion", 0.8f, [this] { Promote(); }},
            {"death", 0.4f, [this] { DieAndReturn(); }}};
  }

  // All that shows in his hands.
  std::string Held() {
    std::string names;
    for (const auto& weapon : Him().GetAllInDescendants<BaseWeaponViewController>()) {
      names += weapon->Name() + " ";
    }
    for (const auto& item : Him().GetAllInDescendants<BaseItemViewController>()) {
      names += item->Name() + " ";
    }
    // The bomb is on his body either way; it counts as held only when it hangs in the container of
    // the right hand.
    const engine::Ref<ThirdLookBombViewController> bomb = Him().GetInDescendants<ThirdLookBombViewController>();
    const bool isInHand = bomb && bomb->Owner().IsChildOf(*Him().WeaponController()->RightWeaponContainer());
    return names + (isInHand ? "the bomb " : "");
  }
  void ExpectOnlyHisWeapon(const std::string& story) {
    // The whole text is compared, so a grenade, a second weapon or the bomb left in his hands
    // makes it longer and fails.
    EXPECT_EQ(Held(), InHand(Him()).WeaponView()->Name() + " ") << story;
    EXPECT_TRUE(Him().GetInDescendants<ThirdLookBombViewController>()) << "no bomb on his back: " << story;
  }
  bool IsHeard() {
    const int before = _shotsHeard;
    Shoot();
    // A cold weapon gets three times as long for its sound to come.
    Run(InHand(Him()).IsColdWeapon() ? 12 : 4);
    return _shotsHeard > before;
  }

  test::Puppet* _puppet = nullptr;
  int _shotsHeard = 0;
};

TEST_P(OthersHandsTest, HoldTheWeaponThatFires) {
  Begin();
  const std::vector<Deed> deeds = Deeds();
  for (int run = 0; run < 25; ++run) {
    std::string story;
    // The first two values cut a pause short by a random share, and 1.2 waits the deed out in
    // full. For the medkit with its 0.9 seconds that is up to 0.27, up to 0.9, or exactly 1.08
    // seconds.
    const double haste = OneOf({0.3, 1.0, 1.2});
    for (int i = 0; i < 3; ++i) {
      const Deed& deed = deeds[static_cast<std::size_t>(Any(deeds.size()))];
      const float pause = deed.Seconds * static_cast<float>(haste * (haste > 1 ? 1 : AnyShare()));
      deed.Do();
      RunSeconds(pause);
      story += Format("{0}, {1} s, ", deed.Name, pause);
    }
    EXPECT_TRUE(IsHeard()) << story << InHand(Him()).SystemName();
    ExpectOnlyHisWeapon(story + "fired");
    // Longer than the slowest deed, 1.1 seconds, so one that ends late and still changes his hands
    // is caught too.
    RunSeconds(2.5f);
    ExpectOnlyHisWeapon(story + "fired, waited");
  }
}

// After a hitch all that he has done meanwhile is told at once.
TEST_P(OthersHandsTest, HoldTheKnifeThatStrikesAsSoonAsTheTurretStands) {
  // This takes the place of the fixture's equipment and has to come before the battle; the turret
  // is then killstreak 0.
  Server.Equip({.Level = 30, .Killstreaks = {TURRET}});
  Begin();
  Switch(KNIFE_SLOT);
  RunSeconds(static_cast<float>(1 + AnyShare()));
  Battle().LaunchKillstreakByThirdPerson(Byte(_puppet->Actor), 0);
  RunSeconds(1);
  EXPECT_EQ(Held(), "") << "he places it";
  Battle().ActivateKillstreakByThirdPerson(Byte(_puppet->Actor), 0, {});
  // No frame is run between the turret's standing and this strike; that is the hitch.
  EXPECT_TRUE(IsHeard());
  ExpectOnlyHisWeapon("turret, strike");
}
// The end is not included: the seeds are 0, 1 and 2.
INSTANTIATE_TEST_SUITE_P(Seeds, OthersHandsTest, testing::Range(0, 3));

}  // namespace

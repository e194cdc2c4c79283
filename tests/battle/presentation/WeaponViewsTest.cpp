/*
 * Puts weapon, grenade, item and arm views on a test stage, drives them by frames or seconds, and
 * compares animator states, sounds, errors, attached parts and pool counts. In the first fixture,
 * views are made through InOwnHands, Drawn or Carried below one shared Hands object, whose
 * AudioSource the first look weapons play through. Park hands a view to the pool, and a later
 * Drawn of the same model must get that very object back. The second fixture works one third look
 * animator, whose callbacks append words to a string, so that a single comparison covers both the
 * order and the number of reactions.
 */
#include "battle/presentation/animator_events/AnimatorEventBehavior.h"
#include "battle/presentation/animator_events/WeaponDescription.h"
#include "battle/presentation/first_look/KnifeWeaponViewController.h"
#include "battle/presentation/item_views/BaseItemViewController.h"
#include "battle/presentation/item_views/GrenadeViewController.h"
#include "battle/presentation/loaders/PersonModelLoader.h"
#include "battle/presentation/third_look/ThirdLookWeaponAnimator.h"
#include "battle/presentation/third_look/ThirdLookWeaponViewController.h"
#include "battle/presentation/weapon_parts/WeaponPartViewController.h"
#include "battle/weapons/BattleWeapon.h"
#include "engine/assets/Assets.h"
#include "engine/render/Particles.h"
#include "engine/render/SkinnedRenderer.h"
#include "network/realtime/battle/Keys.h"
#include "tests/battle/presentation/StageTest.h"
#include "tests/support/Templates.h"

namespace {

using namespace engine;
using namespace testing;
using engine::Ref;
using PartType = WeaponPart::Type;

// Holds just the values that tests vary. An initialiser may name one and keep the others: {.Shot =
// 60} still has a Reload of 2000 and full reloading.
struct Timing {
  int Shot = 100;
  int Reload = 2000;
  BaseWeapon::ReloadingTypes Reloading = BaseWeapon::ReloadingTypes::Full;
};

class WeaponViewsTest : public test::StageTest {
 protected:
  // Builds the weapon's data table, loads the first look model below Hands and returns the view
  // hidden, so each caller decides how and when it is shown.
  Ref<WeaponViewController> InOwnHands(const std::string& model, const Timing& timing = {}) {
    using Key = TarskWeaponKeys;
    Table data;
    for (const Key key :
         {Key::WeaponID, Key::WeaponTypeID, Key::WeaponVelocity, Key::WeaponMaxLoadedAmmo, Key::WeaponMaxAmmoReserve}) {
      // One filler serves five entries; no test reads them back.
      data[key] = 4;
    }
    data[Key::WeaponRapidity] = timing.Shot;
    data[Key::WeaponReloadTime] = timing.Reload;
    data[Key::WeaponBoltAction] = false;
    data[Key::ReloadingType] = static_cast<std::uint8_t>(timing.Reloading);

    const auto view = PersonModelLoader::LoadWeaponFirstLook(model, Hands, GameLayers::WEAPON_CAMERA)
                          .WeaponView.Cast<WeaponViewController>();
    view->InitView(BattleWeapon(0, data));
    view->InitAudioSource(Hands->Get<AudioSource>());
    view->SetVisualState(false);
    return view;
  }
  // Heard is cleared after the two frames, so sounds made by showing the weapon don't count in a
  // test's exact list.
  Ref<WeaponViewController> Drawn(const std::string& model, const Timing& timing = {}) {
    const Ref<WeaponViewController> view = InOwnHands(model, timing);
    view->ShowWeaponImmidiate();
    Run(2);
    Heard.clear();
    return view;
  }
  Ref<BaseWeaponViewController> Carried(const std::string& model) {
    return PersonModelLoader::LoadWeapon(model, Hands, GameLayers::IGNORE_PHYSICS).WeaponView;
  }
  // Both looks of a weapon go by the same model name, so the group has to be picked by the look;
  // otherwise a first look view could be filed among the third look ones.
  static void Park(const Ref<BaseWeaponViewController>& view, const std::string& model) {
    PoolWrapper::Instance().AddComplexObjectToPool(
        view->IsThirdLookController() ? GroupKey::ThirdLookWeapon : GroupKey::FirstLookWeapon, view, model);
  }
  static Ref<Material> MaterialOf(const Ref<BaseWeaponViewController>& view) {
    return test::Below(view->Owner(), "paintpart")->Get<Renderer>()->SharedMaterial();
  }
  // An empty string stands for a material without a main texture, so tests can compare an
  // unpainted weapon like any other.
  static std::string PaintOf(const Ref<BaseWeaponViewController>& view) {
    const Ref<Texture> paint = MaterialOf(view)->MainTexture();
    return paint ? paint->Name() : "";
  }
  // Looks at layer 0, where the first look weapons have their states; the arms further down are
  // read on layer 1.
  static bool IsIn(const Ref<WeaponViewController>& view, std::string_view state) {
    return view->Animator()->Current(0).Is(state);
  }

  ObjectRef Hands = Make(R"({"AudioSource": {}})");
};

TEST_F(WeaponViewsTest, EveryWeaponIsThereInBothLooksAndIsHeardWhenItFires) {
  std::vector<Ref<Object>> models = Assets::LoadAll<Object>("Weapons/FirstLookPrefabs");
  std::erase_if(models, [](const Ref<Object>& model) { return model->Name() == "Bomb"; });
  // Without this count, an empty folder would let the loop pass with nothing checked.
  EXPECT_GT(models.size(), 40u);
  for (const Ref<Object>& model : models) {
    SCOPED_TRACE(model->Name());
    const Ref<BaseWeaponViewController> carried = Carried(model->Name());
    ASSERT_TRUE(carried);
    EXPECT_TRUE(carried->IsThirdLookController());
    EXPECT_TRUE(carried->ShotTarget());
    const Ref<WeaponViewController> own = Drawn(model->Name());
    own->Shot();
    Run(6);
    // The matcher list has one entry, so the shot must make exactly one sound; a second one would
    // fail as surely as silence.
    EXPECT_THAT(Heard, ElementsAre(StartsWith("Sounds/SoundsMe/")));
    EXPECT_THAT(TakeErrors(), IsEmpty());
    DestroyNow(own->Owner());
    DestroyNow(carried->Owner());
  }
}

TEST_F(WeaponViewsTest, DrawingReloadingAndPuttingAwayLastAsLongAsTheWeaponSays) {
  const Ref<WeaponViewController> view = InOwnHands("MG_Badger");
  int ends = 0;
  const auto count = [&ends] { ++ends; };
  // Added once, before the rounds, so each round counts three ends: shown makes 1, reloaded 2,
  // hidden 3.
  view->OnReloadComplete.Add(this, "count", count);
  // Three rounds: a reaction that was bound at each showing would count double.
  for (int round = 0; round < 3; ++round) {
    ends = 0;
    view->ShowWeapon(count, 0.8f);
    EXPECT_NEAR(RunUntil([&] { return ends == 1; }), 0.8f, 0.07f);
    // With the default shot time of 100, ShotSpeed comes to 2 for this model.
    EXPECT_FLOAT_EQ(view->Animator()->GetFloat("ShotSpeed"), 2);
    // The duration passed with the call must win over the Reload of 2000 in the weapon's data.
    view->Reload({}, 2.6f);
    EXPECT_NEAR(RunUntil([&] { return ends == 2; }), 2.6f, 0.07f);
    view->HideWeapon([] { FAIL() << "Only the last callback runs"; });
    // No frame passes between the two calls, so this one has to replace the callback of the first,
    // and its 0.6 seconds are the ones that count.
    view->HideWeapon(count, 0.6f);
    EXPECT_NEAR(RunUntil([&] { return ends == 3; }), 0.6f, 0.09f);
    EXPECT_FALSE(view->VisualState());
  }
}

TEST_F(WeaponViewsTest, EachShotOfABurstFlashesSoundsAndThrowsAShell) {
  const Ref<WeaponViewController> view = Drawn("SMG_Cricket", {.Shot = 60});
  for (int shot = 0; shot < 5; ++shot) {
    view->Shot();
    Run(1);
    // The flash is looked up one frame after the shot. It has to be on the weapon camera's layer,
    // like the weapon it belongs to.
    EXPECT_EQ(view->ShotTarget()->Child("MuzzleFlash")->Layer(), GameLayers::WEAPON_CAMERA);
    Run(2);
  }
  EXPECT_THAT(Heard, AllOf(SizeIs(5), Each("Sounds/SoundsMe/SubMachineGun")));
  // Counts the shells that exist together, so none may expire during the burst: five shots of
  // three frames each, 15 frames in all.
  EXPECT_EQ(view->BulletTarget()->GetInDescendants<ParticleSystem>()->ParticleCount(), 5);
}

TEST_F(WeaponViewsTest, ASuppressorChangesTheShotAndLowQualityDropsTheShells) {
  // Set before the weapon is made and shown, so the level already holds when the shot is fired.
  App::SetQualityLevel(1);
  const Ref<WeaponViewController> view = Drawn("MG_Badger");
  // Taken before the suppressor goes on, because attaching it moves the shot target about 0.15
  // forward.
  const float barrel = view->ShotTarget()->Position().z;
  view->Attach("Hush", PartType::MUZZLE);
  view->Shot();
  Run(2);
  EXPECT_THAT(Heard, ElementsAre("Sounds/SoundsMe/Silenced"));
  EXPECT_NEAR(view->ShotTarget()->Position().z, barrel + 0.15f, 0.05f);
  EXPECT_EQ(view->BulletTarget()->ChildCount(), 0);
}

TEST_F(WeaponViewsTest, AShotgunLoadsShellsUntilItsOwnCountIsDoneOrAShotEndsIt) {
  // The shot takes as long as the bolt, which leaves its own clip no time.
  const Ref<WeaponViewController> view = Drawn("SG_Boar", {850, 400, BaseWeapon::ReloadingTypes::Partial});
  EXPECT_TRUE(std::isfinite(view->Animator()->GetFloat("ShotSpeed")));
  const AmmoData ammo(3, 8, 2);
  view->StartReload(ammo);
  // Four reports arrive but only two shells may be heard: once the weapon's own count is done,
  // further reports change nothing and the view returns to Idle.
  for (int report = 0; report < 4; ++report) {
    view->Reload(ammo);
    RunSeconds(0.5f);
  }
  EXPECT_THAT(Heard, ElementsAre("Sounds/SoundsMe/MagazineIn", "Sounds/SoundsMe/MagazineIn"));
  EXPECT_TRUE(IsIn(view, "Idle"));

  view->StartReload(ammo);
  // The repeated start is deliberate: it must log one message and leave the reload running, so
  // that the shot below has something to end.
  view->StartReload(ammo);
  EXPECT_THAT(TakeErrors(), ElementsAre("ReloadIdle has been already enabled!"));
  RunSeconds(0.5f);
  view->Shot();
  RunUntil([&] { return IsIn(view, "Idle"); });
  // Only the last sound is compared, since shells may have been heard in the half second before
  // the shot.
  EXPECT_EQ(Heard.back(), "Sounds/SoundsMe/ShotGun");
}

TEST_F(WeaponViewsTest, ASniperRifleIsEmptyFromTheShotToTheBolt) {
  const Ref<WeaponViewController> view = Drawn("SR_Osprey", {.Shot = 1300});
  view->Shot();
  RunSeconds(0.3f);
  // The flag must be up 0.3 seconds after the shot, with no bolt yet, and down again once the bolt
  // has brought the weapon back to Idle.
  EXPECT_TRUE(view->Animator()->GetBool("EmptyReiciver"));
  int begun = 0;
  // The callback has to run exactly once, however many frames the bolt takes.
  view->Bolt([&begun] { ++begun; });
  EXPECT_NEAR(RunUntil([&] { return IsIn(view, "Idle"); }), 0.85f, 0.07f);
  EXPECT_EQ(begun, 1);
  EXPECT_FALSE(view->Animator()->GetBool("EmptyReiciver"));
}

TEST_F(WeaponViewsTest, AKnifeHasNoContextAndHidesAfterAQuickStrike) {
  const auto knife = InOwnHands("KN_Fang").Cast<KnifeWeaponViewController>();
  // Skin and aim are asked for while the knife is still hidden; neither may keep the strike below
  // from running.
  knife->Attach("Moss", PartType::SKIN);
  knife->Aim(true);
  int strikes = 0;
  knife->ShowWeapon(nullptr);
  // Follows ShowWeapon without a frame in between, so the strike has to work on a knife that is
  // still being drawn. Nothing calls HideWeapon: the wait ends only if the knife hides by itself.
  knife->QuickShot([&strikes] { ++strikes; });
  RunUntil([&] { return !knife->VisualState(); });
  EXPECT_EQ(strikes, 1);
}

TEST_F(WeaponViewsTest, AFlamerKeepsOneStreamAndTakesANewOneInTheNextBattle) {
  const Ref<WeaponViewController> view = Drawn("FL_Flamethrower");
  for (int battle = 0; battle < 2; ++battle) {
    for (int shot = 0; shot < 2; ++shot) {
      // Comes before each shot, so the second shot of a battle also meets a view that was just set
      // up again, and must still find the running stream instead of adding another.
      view->ReinitView();
      view->Shot();
      Run(4);
    }
    // Has to stop the test on failure, because the next line reaches into the child's particles.
    ASSERT_EQ(view->ShotTarget()->ChildCount(), 1);
    EXPECT_GT(view->ShotTarget()->GetInDescendants<ParticleSystem>()->ParticleCount(), 3);
    // Ends the battle for the effects. The second pass of the outer loop then needs one live
    // stream again, so the view can't hold on to the one that was cleaned away.
    BattleEffectManager::Instance().Clean();
  }
}

TEST_F(WeaponViewsTest, AReusedModelShowsNothingOfItsLastOwner) {
  // With 0 the weapon is parked while its skin is still loading, with 5 after the skin shows. The
  // first case catches a load that ends late and paints the next owner's weapon.
  for (const int framesBeforeParking : {0, 5}) {
    const Ref<WeaponViewController> first = Drawn("MG_Otter");
    const Colour own = MaterialOf(first)->MainColour();
    first->Attach("Embers", PartType::SKIN);
    first->Attach("RedDot", PartType::OPTIC);
    Run(framesBeforeParking);
    EXPECT_EQ(PaintOf(first), framesBeforeParking > 0 ? "Embers" : "");
    // Unlike the skin, the optic works at once, even with no frame run: it hides the slot's own
    // sight.
    EXPECT_FALSE(first->Slot(PartType::OPTIC)->SlotContainer()->Child("Own")->ActiveSelf());
    Park(first, "MG_Otter");

    const Ref<WeaponViewController> second = Drawn("MG_Otter");
    // Proves that the pool gave back the same object; on a fresh model all the checks below would
    // pass without meaning anything.
    ASSERT_EQ(second, first);
    Run(5);
    EXPECT_EQ(PaintOf(second), "");
    EXPECT_EQ(MaterialOf(second)->MainColour(), own);
    EXPECT_FALSE(second->HasAttachedAim());
    EXPECT_TRUE(second->Slot(PartType::OPTIC)->SlotContainer()->Child("Own")->ActiveSelf());
    // Exactly one: the optic went back to the pool with the weapon, and the second pass took it
    // from there instead of making another.
    EXPECT_EQ(PoolWrapper::Instance().CountInPool(GroupKey::WeaponParts, "RedDot"), 1);
    Park(second, "MG_Otter");
  }
}

TEST_F(WeaponViewsTest, ReusedHandsHaveTheirOwnSleevesAgain) {
  const Ref<WeaponViewController> first = Drawn("MG_Otter");
  first->InitSkin();
  first->EnableSkin(SkinType::Swat);
  const Ref<SkinnedRenderer> hands = test::Below(first->Owner(), "HandsSwat")->Get<SkinnedRenderer>();
  // Has to be read before the skin texture is replaced, as it is the value to return to.
  const Ref<Texture> own = hands->Material()->MainTexture();
  first->SetSkinDiffuseTexture(SkinType::Swat, Assets::Load<Texture>("Textures/Effects/Star"));
  // Makes sure that the sleeves really changed; otherwise the last check would hold without any
  // reset.
  ASSERT_NE(hands->SharedMaterial()->MainTexture(), own);
  Park(first, "MG_Otter");

  ASSERT_EQ(Drawn("MG_Otter"), first);
  first->InitSkin();
  first->EnableSkin(SkinType::Swat);
  EXPECT_EQ(hands->SharedMaterial()->MainTexture(), own);
}

TEST_F(WeaponViewsTest, TheLastSkinShowsWhicheverLoadEndsFirst) {
  // This skin is a whole material, while Moss shows as the main texture of one, so the two kinds
  // can be set against each other.
  WriteAsset("Weapons/Materials/Skins/UPGold.data", R"({"type": "Material", "fields": {"Colour": "FFD700"}})");
  WriteAsset("Weapons/Prefabs/Textured.template", R"({"template": "Weapons/ThirdLook/MachineGun",
    "ThirdLookWeaponViewController._textureController": {"DiffuseTexturePath": "Weapons/Skins/Dunes"}})");
  // Hidden at first, it starts to load its own textures long after the skin is there.
  const Ref<BaseWeaponViewController> view = Carried("Textured");
  view->SetVisualState(false);
  view->Attach("UPGold", PartType::SKIN);
  Run(5);
  view->ShowWeapon(nullptr);
  Run(5);
  // The model's own textures were asked for last, yet the material skin that was already there
  // must stay.
  EXPECT_EQ(MaterialOf(view)->Name(), "UniqMatInstance");

  view->Attach("UPGold", PartType::SKIN);
  view->Attach("Moss", PartType::SKIN);
  // Starts the view again while both skins are pending, so that three requests compete; the skin
  // attached last has to win.
  view->Start();
  Run(5);
  EXPECT_EQ(PaintOf(view), "Moss");
  view->Dettach(PartType::SKIN);
  // No frame is run after detaching, so the model's own texture must be back at once.
  EXPECT_EQ(PaintOf(view), "Dunes");
}

TEST_F(WeaponViewsTest, ALateralSlotTakesOpticsThroughOneAdapter) {
  WriteAsset("Weapons/Prefabs/Lateral.template",
             R"({"template": "Weapons/ThirdLook/MachineGun", "children": [{"name": "Rail"}],
    "ThirdLookWeaponViewController.weaponSlots": {"OPTIC": {"slotСompatibility": "Lateral", "slotContainer": "Rail"},
      "MUZZLE": {"slotСompatibility": "UpDown", "slotContainer": "Model/Dummy_suppressor"}}})");
  const Ref<BaseWeaponViewController> view = Carried("Lateral");
  const ObjectRef rail = view->Owner().Child("Rail");
  view->Attach("RedDot", PartType::OPTIC);
  view->Attach("HoloSight", PartType::OPTIC);
  // The second optic replaces the first one, and the adapter that holds it remains the rail's
  // single child.
  EXPECT_EQ(rail->ChildCount(), 1);
  // The path shows the adapter: 666 hangs on the rail and the optic hangs on the dummy inside it.
  EXPECT_EQ(view->AimTarget(), rail->Child("666/Dummy_optical/HoloSight/Dummy_target"));
  view->Dettach(PartType::OPTIC);
  EXPECT_EQ(rail->ChildCount(), 0);
  // A part that the slot can't take doesn't stay in the world.
  view->Attach("666", PartType::MUZZLE);
  EXPECT_FALSE(view->Slot(PartType::MUZZLE)->CurrentAttachedPartView());
  // The three are RedDot, HoloSight and one 666, which the muzzle slot refused.
  EXPECT_EQ(PoolWrapper::Instance().CountInPool(GroupKey::WeaponParts), 3);
}

TEST_F(WeaponViewsTest, WhatIsMissingIsToldAndWrappersAreTakenOff) {
  EXPECT_FALSE(PersonModelLoader::LoadWeapon("Nothing", Hands, 0).WeaponObject);
  // The two looks fail differently: the third look gives back an empty result, the first look
  // throws. Both log, in the order of the calls.
  EXPECT_THROW(PersonModelLoader::LoadWeaponFirstLook("Nothing", Hands, 0), Error);
  EXPECT_THAT(TakeErrors(),
              ElementsAre("Cant find prefab at path Weapons/Prefabs/Nothing", HasSubstr("FirstLookPrefabs/Nothing")));

  WriteAsset("Weapons/Prefabs/Wrapped.template", R"({"children": [{"name": "Dummy_delete"},
    {"name": "Dummy_gun", "template": "Weapons/Prefabs/HG_Rook"}, {"name": "Dummy_other"}]})");
  // The weapon ends up directly below Hands, without the Wrapped object or the siblings of
  // Dummy_gun in its path.
  EXPECT_EQ(Carried("Wrapped")->Owner().ScenePath(), Hands->Name() + "/Dummy_gun");
}

TEST_F(WeaponViewsTest, GrenadesTabletsAndBoostersHideThemselvesWhenTheyAreDone) {
  std::string told;
  const Ref<BaseGrenadeViewController> grenade = PersonModelLoader::LoadGrenadeFirstLook("M67", Hands, 8).GrenadeView;
  grenade->InitSkin();
  grenade->EnableSkin(SkinType::Terror);
  EXPECT_TRUE(grenade->Owner().Child("HandsTerror")->Get<SkinnedRenderer>()->Enabled());
  EXPECT_FALSE(grenade->Owner().Child("HandsSwat")->Get<SkinnedRenderer>()->Enabled());
  grenade->InitAudioSource(Hands->Get<AudioSource>());
  grenade->OnWeaponHide = [&told] { told += "thrown "; };
  grenade->ShowGrenade([&told] { told += "shown "; });
  grenade->LaunchGrenade();
  RunUntil([&] { return !grenade->Owner().ActiveSelf(); });

  for (const ObjectRef& model : {PersonModelLoader::LoadKillstreakFirstLook("Tablet", Hands, 8),
                                 PersonModelLoader::LoadBoosterFirstLook("Medkit", Hands, 8)}) {
    const Ref<BaseItemViewController> item = model->Get<BaseItemViewController>();
    // Launch has to bring up an item that is hidden, and the wait then ends when the item has
    // hidden itself again.
    item->Hide();
    item->Launch([&told] { told += "used "; });
    RunUntil([&] { return !item->VisualState(); });
  }
  EXPECT_EQ(told, "shown thrown used used ");
}

// The callbacks are set before the first weapon is forced, and that must not trigger them: the
// tests start from an empty Told.
class ArmsTest : public test::StageTest {
 protected:
  ArmsTest() {
    Arms->OnWeaponRaiseUp = [this] { Told += "up "; };
    Arms->OnWeaponHide = [this] { Told += "down "; };
    Arms->Initialize(nullptr);
    Arms->ForceSetWeapon("MG_Badger");
    Run();
  }
  bool IsIn(std::string_view state) const { return Arms->Animator()->Current(1).Is(state); }

  Ref<ThirdLookWeaponAnimator> Arms =
      Make(
          R"({"template": "Characters/Rig", "Animator.Graph": "Animations/Soldier", "ThirdLookWeaponAnimator._animator": ""})")
          ->Get<ThirdLookWeaponAnimator>();
  std::string Told;
};

TEST_F(ArmsTest, ASwitchTakesTheTimesOfBothWeapons) {
  // The new weapon is raised from within the callback of the old one, so the two durations follow
  // each other: down after about 0.84 seconds, then 0.3 more until the new Idle.
  Arms->HideWeapon([this] { Arms->ShowWeapon("HG_Rook", 0.3f); }, 1);
  EXPECT_NEAR(RunUntil([&] { return !Told.empty(); }), 0.84f, 0.07f);
  EXPECT_NEAR(RunUntil([&] { return IsIn("HG_Rook.Idle"); }), 0.3f, 0.09f);
  EXPECT_EQ(Told, "down up ");
}

TEST_F(ArmsTest, TheWeaponComesBackAfterAGrenadeAndAfterTheTablet) {
  Arms->LaunchGrenade();
  RunUntil([&] { return IsIn("Grenade.Throw"); });
  RunUntil([&] { return IsIn("MG_Badger.Idle"); });
  // Overtaken by the next launch in the same frame; its callback must not run.
  Arms->LaunchKillStreak(KillStreakType::Juggernaut, [this] { Told += "never "; });
  Arms->LaunchKillStreak(KillStreakType::Radar, [this] { Told += "launched "; });
  RunSeconds(3);
  // The grenade accounts for the first "down up". The tablet adds "launched up" with no "down" of
  // its own.
  EXPECT_EQ(Told, "down up launched up ");
  EXPECT_TRUE(IsIn("MG_Badger.Idle"));
}

TEST_F(ArmsTest, TheAimIsHeldForTwoSecondsAfterTheLastShot) {
  Arms->Shot();
  RunSeconds(1.5f);
  Arms->Shot();
  // The time runs from the second shot. Counted from the first, which was 1.5 seconds earlier,
  // only 0.5 would be left here.
  EXPECT_NEAR(RunUntil([&] { return !Arms->Animator()->GetBool("ShotTimeout"); }), 2, 0.05f);
}

struct Listener : EventTarget {
  // Appends the number of the event type, so a string such as "02" gives both what was heard and
  // in which order.
  void Hear(StateEventType type) { Heard += std::to_string(static_cast<int>(type)); }
  std::string Heard;
};

TEST_F(ArmsTest, AHandlerIsSilentOnALightLayerAndAStateTakesEachMethodOnce) {
  Listener first;
  Listener second;
  BaseStateHandler handler;
  handler.Subscribe(&first, &Listener::Hear);
  handler.Subscribe(&first, &Listener::Hear);
  handler.OnEnter(*Arms->Animator(), {}, 1);
  Arms->Animator()->SetLayerWeight(1, 0.5f);
  // At a layer weight of 0.5 the handler must keep quiet, so this update adds no digit.
  handler.OnUpdate(*Arms->Animator(), {}, 1);

  AnimatorEventBehavior behaviour;
  behaviour.AddStateEvent("Away", &first, &Listener::Hear);
  // Same state and same method, but another target: the method alone decides that it is already
  // there, so second never hears anything.
  behaviour.AddStateEvent("Away", &second, &Listener::Hear);
  behaviour.OnExit(*Arms->Animator(), {.NameHash = Animator::Hash("Away")}, 1);
  // One digit comes from OnEnter, although first subscribed twice, and one from OnExit. A double
  // subscription would have given "00" at the start.
  EXPECT_EQ(first.Heard, "02");
  EXPECT_EQ(second.Heard, "");
}

}  // namespace

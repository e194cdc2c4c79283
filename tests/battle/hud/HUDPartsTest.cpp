/*
 * Loads the game's own HUD templates under a UI root and works their parts as a battle would:
 * markers, crosshair, medals, toasts, layout, bars and touches. Each test sets something, lets
 * frames or seconds run, and reads the positions, alphas and active flags that result, because
 * much of the HUD changes through animations and not at the call. Several tests switch the HUD off
 * and on halfway, to see what is dropped and what survives. The expected numbers depend on the
 * templates, so a change in the content can break a test without any change in code.
 */
#include "battle/core/score/FragKill.h"
#include "battle/hud/HUDView.h"
#include "battle/hud/controls/HUDButtons.h"
#include "battle/hud/infopanels/InfoProgressBars.h"
#include "battle/hud/input/InputManager.h"
#include "battle/hud/layout/DraggableItemWithBounds.h"
#include "battle/hud/layout/HUDLayout.h"
#include "battle/hud/layout/HUDLayoutDataManager.h"
#include "battle/hud/markers/CrosshairViews.h"
#include "battle/hud/markers/HUDCrossHairs.h"
#include "battle/hud/markers/HUDGrenadePointerController.h"
#include "battle/hud/messages/HUDToastMessagePanel.h"
#include "battle/hud/messages/InGameMessageViews.h"
#include "battle/hud/modes/HUDControllPointPanel.h"
#include "battle/hud/modes/HUDPartsVisibility.h"
#include "battle/hud/panels/HUDKillReward.h"
#include "battle/hud/panels/HUDOverlays.h"
#include "battle/hud/scores/TeamViewPanel.h"
#include "client/Setup.h"
#include "data/catalogue/WeaponType.h"
#include "data/config/RewardType.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Template.h"
#include "engine/render/Camera.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pictures.h"
#include "engine/ui/Tween.h"
#include "engine/ui/UIRoot.h"
#include "foundation/Utils.h"
#include "network/realtime/battle/BattleUnitType.h"
#include "tests/support/Support.h"
#include "tests/support/Templates.h"

namespace {

using namespace engine;
using namespace GameUI::Battle::HUD;
using GameHUDLayoutConstruction::HUDLayout;
using GameLogic::Reward::RewardType;

// The real HUD, without a battle.
class HUDPartsTest : public test::EngineTest {
 protected:
  HUDPartsTest() {
    // Comes before the loads below. After it Root has to be the first, since Make() hangs what it
    // clones under Root's object.
    client::SetUp("content");
    Root = Clone(Assets::Load<UIRoot>("Gui/Battle/UIRoot"));
    Hud = Make("Gui/Battle/HUD");
    View = Hud->Get<HUDView>();
    Eye = Object::Create("Eye")->Add<Camera>();
    // With 90 degrees the view reaches as far up as it is deep. At a depth of 10 on a height of
    // 500 one unit is therefore 25 pixels, which the marker tests count with.
    Eye->SetFieldOfView(90);
  }

  Ref<Object> Make(const std::string& path) { return Clone(Assets::Load<Object>(path), Root->Owner()); }
  // Finds a part of the HUD by the end of its path in the tree, so the tests needn't spell out
  // where it hangs.
  Ref<Object> Part(std::string_view path) const { return test::Below(*Hud, path); }
  static Ref<Object> TargetAt(const Vec3& place) {
    const Ref<Object> target = Object::Create("Target");
    target->SetPosition(place);
    return target;
  }

  Ref<UIRoot> Root;
  Ref<Object> Hud;
  Ref<HUDView> View;
  Ref<Camera> Eye;
};

TEST_F(HUDPartsTest, TheScoreOfATeamHasOneSizeUpToTheHighestLimit) {
  for (const char* place :
       {"Gui/Battle/Scores/Team", "Gui/Battle/Tables/Teams", "Gui/Prefabs/Popups/TMBattleShortResultPopup"}) {
    const auto team = Make(place)->GetInDescendants<GameUI::TeamViewPanel>(true);
    const auto score = test::Below(team->Owner(), "Points")->Get<Label>();
    team->Fill(true, true, 4000);
    // Equal sizes mean that the label didn't have to shrink its text to fit; 4000 is the widest
    // score tried.
    EXPECT_EQ(score->PrintedFontSize(), score->FontSize()) << place;
  }
}

TEST_F(HUDPartsTest, AMarkerLiesOverItsTargetOrWaitsAtTheEdgeWithAnArrow) {
  const auto pointer = Make("Gui/Battle/Modes/BombPointer")->Get<HUDDroppedBombPointer>();
  // Markers stop at 92 percent of the half width: 0.92 * 500 = 460.
  const float edge = 0.46f * 1000;
  const float lift = 0.8f;  // of the template, for the height only
  struct Case {
    Vec3 Target;
    Vec2 Place;
    std::optional<float> Arrow;
  };
  // The first target ends up 2 units above the eye's axis, so 2 * 25 = 50 pixels. The arrow's
  // angle runs anticlockwise from up: 0 is up, 90 left, 270 right. A target behind the eye keeps
  // its side, so x = 5 goes to the right edge and x = -5 to the left.
  for (const Case& c :
       {Case{{0, 2 - lift, 10}, {0, 50}, {}}, Case{{0, 30, 10}, {0, 70}, 0}, Case{{90, 0, 10}, {edge, 2.2f}, 270},
        Case{{5, 0, -10}, {edge, 17.9f}, 270}, Case{{-5, 0, -10}, {-edge, 17.9f}, 90}}) {
    SCOPED_TRACE(testing::Message() << c.Target.x << " " << c.Target.y << " " << c.Target.z);
    pointer->Init(Eye, TargetAt(c.Target), 1000, 500, 0);
    pointer->Enable();
    Run();
    EXPECT_LT(Distance(Vec2(pointer->Owner().LocalPosition()), c.Place), 0.2f);
    const Ref<Object> arrow = test::Below(pointer->Owner(), "Edge");
    EXPECT_EQ(arrow->ActiveSelf(), c.Arrow.has_value());
    if (c.Arrow) {
      EXPECT_NEAR(arrow->LocalAngles().z, *c.Arrow, 0.1);
    }
  }
}

TEST_F(HUDPartsTest, AMarkerFindsItsPlaceOnAWindowOfAnotherShape) {
  const auto pointer = Make("Gui/Battle/Modes/BombPointer")->Get<HUDDroppedBombPointer>();
  App::SetScreen(1280, 720);
  // The root is given instead of a fixed size, so the marker, enabled once, has to follow each
  // later change of the screen.
  pointer->Init(Eye, TargetAt({90, 0, 10}), *Root, 0);
  pointer->Enable();
  // The last number is half the root's width in its own units. 2340 by 1080 is brought to a height
  // of 720, which makes 1560 wide and 780 for the half; 1024 by 768 keeps a width of 1280.
  for (const auto& [width, height, edge] : {std::tuple(1280, 720, 640), {2340, 1080, 780}, {1024, 768, 640}}) {
    App::SetScreen(width, height);
    Run();
    EXPECT_NEAR(pointer->Owner().LocalPosition().x, 0.92f * static_cast<float>(edge), 1) << width;
  }
}

TEST_F(HUDPartsTest, AMarkerMakesRoomForWhatIsShownInItsPlace) {
  const auto pointer = Make("Gui/Battle/Modes/BombPointer")->Get<HUDDroppedBombPointer>();
  const Ref<Object> feed = Object::CreateChild(Root->Owner());
  const auto line = Object::CreateChild(feed)->Add<SpriteWidget>();
  line->SetSize(200, 60);
  line->Owner().SetLocalPosition({0, 40, 0});
  // The container is handed over, not the line, so what counts is whatever its children show at
  // the time.
  pointer->KeepClearOf({feed});
  pointer->Init(Eye, TargetAt({0, 1.2f, 10}), 1000, 500, 0);
  pointer->Enable();
  RunSeconds(1);
  // The line covers 10 to 70 and the marker wants 50. Above is the limit of 70, so it goes below:
  // the line's middle at 40, less its half height of 30, less the marker's own 25.
  EXPECT_NEAR(pointer->Owner().LocalPosition().y, 40 - 30 - 25, 1) << "above it there is no room";
  line->Owner().SetActive(false);
  RunSeconds(1);
  EXPECT_NEAR(pointer->Owner().LocalPosition().y, 50, 1);
}

TEST_F(HUDPartsTest, GrenadeMarkersWaitForTheirDelayAndAreUsedAgain) {
  HUDGrenadePointerController& pointers = *View->GrenadePointerCtrl();
  // Lists just the active markers, so one that was freed drops out though its object still exists.
  const auto shown = [&] { return pointers.GetAllInDescendants<HUDGrenadeUIPointerWrapper>(); };
  pointers.Init(Root, Eye);
  pointers.AddPointer(1, TargetAt({0, 0, 5}), "M67", 0.3f);
  RunSeconds(0.2f);
  EXPECT_FALSE(shown().at(0)->IsContainerActive());
  RunSeconds(0.2f);
  EXPECT_TRUE(shown().at(0)->IsContainerActive());

  const auto first = shown().at(0);
  // Calls with a number that was already freed must do nothing; above all, the visibility update
  // must not bring the marker back.
  pointers.FreePointer(1);
  pointers.DisablePointer(1);
  pointers.UpdatePointerVisibility(1, true);
  EXPECT_TRUE(shown().empty());
  pointers.AddPointer(2, TargetAt({0, 0, 5}), "M84", 0);
  pointers.AddPointer(3, TargetAt({0, 0, 5}), "M84", 0);
  // Marker 2 gets the object that marker 1 gave back, and marker 3 needs a new one.
  EXPECT_THAT(shown(), testing::ElementsAre(first, testing::_));
  // The numbers of units begin anew after 255.
  pointers.AddPointer(1, TargetAt({0, 0, 5}), "M67", 0);
  EXPECT_EQ(shown().size(), 3);

  pointers.ResetView();
  Hud->SetActive(false);
  // A grenade thrown while the HUD is off gets no marker afterwards either.
  pointers.AddPointer(4, TargetAt({0, 0, 5}), "M67", 0);
  Hud->SetActive(true);
  EXPECT_TRUE(shown().empty());
}

TEST_F(HUDPartsTest, TheCrosshairFollowsWeaponSpreadHitsAndKills) {
  HUDCrossHairs& crosshairs = *View->Crosshairs();
  crosshairs.SetType(WeaponType::FLAMER);
  crosshairs.SetType(WeaponType::SHOT_GUN);
  EXPECT_TRUE(Part("Guns")->ActiveSelf());
  EXPECT_FALSE(Part("Launchers")->ActiveSelf());

  // The width is twice this, cut to a whole number: 75.8 becomes 75. A shot then adds 10 for a
  // short time.
  crosshairs.SetRectSize(37.9f);
  RunSeconds(1);
  EXPECT_EQ(Part("Kick")->Get<Widget>()->LocalSize(), Vec2(75, 75));
  crosshairs.AddShotKickStep();
  EXPECT_EQ(Part("Kick")->Get<Widget>()->Width(), 85);

  const Ref<Widget> hits = Part("Guns/Hits")->Get<Widget>();
  const Ref<Widget> kills = Part("Guns/Kills")->Get<Widget>();
  EXPECT_EQ(hits->Alpha() + kills->Alpha(), 0);
  // Many hits in one frame must not pile up: the alpha ends at 1 and the width at 85, however
  // often the call comes.
  for (int i = 0; i < 50; ++i) {
    crosshairs.ShowHitIndicators();
  }
  EXPECT_EQ(hits->Alpha(), 1);
  EXPECT_EQ(hits->Width(), 85);
  crosshairs.ShowKillIndicators();
  // Hits that follow a kill at once must not cover its marks.
  crosshairs.ShowHitIndicators();
  EXPECT_EQ(hits->Alpha(), 0) << "the kill's marks are fresh";
  EXPECT_EQ(kills->Alpha(), 1);
  RunSeconds(2);
  EXPECT_LT(kills->Alpha(), 0.05);
  EXPECT_EQ(Part("Kick")->Get<Widget>()->Width(), 75) << "as before the shot";
}

TEST_F(HUDPartsTest, MedalsComeOneAfterTheOtherAndAreDroppedWithTheHUD) {
  const Ref<Label> name = Part("Medals/Centre")->GetInDescendants<Label>(true);
  for (const RewardType type : {RewardType::Kill, RewardType::KillX2, RewardType::KillFirstBlood}) {
    View->SetKillReward(type);
  }
  // The name is written out letter by letter, so right after the call only its first letter stands
  // there.
  EXPECT_EQ(name->Text(), "K");
  std::vector<std::string> seen;
  for (int frame = 0; frame < 300 && Part("Centre")->ActiveSelf(); ++frame) {
    Run();
    // The first frames are skipped because the name is still growing in them. After that only
    // changes are noted, and the bound of 300 frames ends the loop if the medals don't.
    if (frame > 5 && (seen.empty() || seen.back() != name->Text())) {
      seen.push_back(name->Text());
    }
  }
  EXPECT_THAT(seen, testing::ElementsAre("Kill", "Kills ×2", "First blood"));
  EXPECT_FALSE(Part("Centre")->ActiveSelf());

  View->SetKillReward(RewardType::Kill);
  View->SetKillReward(RewardType::KillX2);
  RunSeconds(1.2f);
  // Switching the HUD off in the middle must drop both the medal in the centre and the one still
  // waiting.
  Hud->SetActive(false);
  Hud->SetActive(true);
  RunSeconds(0.5f);
  EXPECT_FALSE(Part("Centre")->ActiveSelf() || Part("Next")->ActiveSelf());
  Hud->SetActive(false);
  // A medal given while the HUD is off isn't lost, unlike those dropped above: it shows as soon as
  // the HUD is back.
  View->SetKillReward(RewardType::KillX3);
  Hud->SetActive(true);
  RunSeconds(0.5f);
  EXPECT_EQ(name->Text(), "Kills ×3") << "it doesn't wait for the next one";
  RunSeconds(2);
  View->SetKillReward(RewardType::KillAssist);
  RunSeconds(0.5f);
  EXPECT_EQ(name->Text(), "Assist");
  // The centre is used again after a medal has left it, so its alpha and place must be back at
  // their start and not where the last animation ended.
  EXPECT_EQ(name->FinalAlpha(), 1);
  EXPECT_EQ(Part("Centre")->LocalPosition(), Vec3::Zero());
}

TEST_F(HUDPartsTest, EveryToastHasATextAndPasses) {
  using Type = HUDToastMessagePanel::MessageType;
  const Ref<Label> text = Part("Toast")->GetInDescendants<Label>();
  // The loop ends at KillstreakMustWait, so a type numbered after it would go untested.
  for (int type = 1; type <= static_cast<int>(Type::KillstreakMustWait); ++type) {
    const std::string before = text->Text();
    View->ToastMessagePanel()->Show(static_cast<Type>(type), false);
    RunSeconds(0.5f);
    // Each text is compared with the one before, so two neighbouring types with the same wording
    // would fail here.
    EXPECT_NE(text->Text(), before) << type;
    EXPECT_THAT(text->Text(), testing::Not(testing::HasSubstr("/")));
    EXPECT_GT(text->FinalAlpha(), 0.9);
    EXPECT_NE(Part("Toast/Icon")->Get<SpriteWidget>()->Sprite(), nullptr);
  }
  RunSeconds(3);
  EXPECT_EQ(text->FinalAlpha(), 0);

  View->ToastMessagePanel()->Show(Type::BombHasBeenPlanted, false);
  RunSeconds(1);
  Hud->SetActive(false);
  Hud->SetActive(true);
  Run();
  EXPECT_EQ(text->FinalAlpha(), 0) << "it doesn't come back with the HUD";
}

TEST_F(HUDPartsTest, AKillHasTheIconOfItsZoneOrElseOfItsWeapon) {
  const auto iconOf = [](int victim, KillerType killer, auto source, PlayerHitZone zone = PlayerHitZone::BASE) {
    const FragKill::Blow blow{.KillerType = killer, .SourceType = static_cast<std::uint8_t>(source), .HitZone = zone};
    return InGameFragMessageView::GetSpriteName({{.UserID = 1}, {.UserID = victim}, blow, FragType::None, 1});
  };
  // The order of the choice matters: a kill of oneself wins over the head shot, and the head shot
  // over the weapon. Only after these does the source give the icon.
  EXPECT_EQ(iconOf(1, KillerType::BattleUnit, BattleUnitType::Grenade, PlayerHitZone::HEAD), "Killicons_suicide");
  EXPECT_EQ(iconOf(2, KillerType::Weapon, WeaponType::FLAMER, PlayerHitZone::HEAD), "Killicons_headshot");
  EXPECT_EQ(iconOf(2, KillerType::Weapon, WeaponType::FLAMER), "kill_FL_Flamethrower") << "without an id";
  EXPECT_EQ(iconOf(2, KillerType::BattleUnit, BattleUnitType::RadioCar), "kill_RCar");
  EXPECT_EQ(iconOf(2, KillerType::BattleUnit, BattleUnitType::Copter), "kill_Copter");
}

TEST_F(HUDPartsTest, TheKillFeedDrawsEachWeaponAsTheWeaponPanelDoes) {
  const auto shapeOf = [](const std::string& name) {
    const AtlasSprite* sprite = Atlas::Default()->Sprite(name);
    // A missing sprite yields a text with its name, so two missing sprites of different names
    // don't pass as the same shape.
    return sprite == nullptr ? "none for " + name : sprite->Shape;
  };
  const std::vector<std::string> models =
      Vexil::Utils::GetFilenamesFromDirectory("content/Weapons/Prefabs/", "template");
  // Without this check a wrong path would give an empty list, and the loop would pass without
  // comparing anything.
  EXPECT_FALSE(models.empty());
  for (const std::string& model : models) {
    EXPECT_EQ(shapeOf(Vexil::Utils::GetFragSpriteName(model)), shapeOf(model)) << model;
  }
}

TEST_F(HUDPartsTest, ModesHideTheirPartsAndBringThemBack) {
  const auto modes = Hud->GetInDescendants<HUDPartsVisibilityControllerForGameMode>();
  modes->Init(GameModeType::BOMB, std::nullopt);
  modes->ChangeState(false);
  // Hiding twice must not record the hidden state as the one to restore, or the fire button would
  // stay away for good.
  modes->ChangeState(false);
  EXPECT_FALSE(Part("BottomRight/Fire")->ActiveSelf());
  modes->RestoreState();
  EXPECT_TRUE(Part("BottomRight/Fire")->ActiveSelf());

  // The pair decides about the two grenades, in the order explosive, tactical. The fire button,
  // hidden for the bomb mode above, stays here.
  modes->Init(GameModeType::DEATHMATCH_KNIVES, HUDModeConfig::value_type{true, false});
  modes->ChangeState(false);
  EXPECT_TRUE(Part("ExplosiveGrenade")->ActiveSelf());
  EXPECT_FALSE(Part("TacticalGrenade")->ActiveSelf());
  EXPECT_TRUE(Part("BottomRight/Fire")->ActiveSelf());
}

TEST_F(HUDPartsTest, APulseEndsAtTheScaleThatItBeganWith) {
  const auto button = Part("Reload/Pulse")->Get<HUDReloadBtn>();
  button->Owner().SetLocalScale(Vec3::One() * 2);
  button->UpdateTweenScaleFromToValues();
  button->SetAnimationState(true);
  RunSeconds(0.3f);
  EXPECT_GT(button->Owner().LocalScale().x, 2.05f);
  // Called in the middle of a pulse, this must not take the enlarged scale as the new resting one.
  // Stopping then returns to exactly 2.
  button->UpdateTweenScaleFromToValues();
  button->SetAnimationState(false);
  EXPECT_EQ(button->Owner().LocalScale(), Vec3::One() * 2);
  EXPECT_EQ(button->Get<Widget>()->Alpha(), 1);
}

TEST_F(HUDPartsTest, BlindnessHoldsThenFadesAndDoesNotOutliveADeath) {
  const auto overlay = Make("Gui/Battle/BlindOverlay")->Get<HUDBlindOverlay>();
  const Ref<Widget> white = test::Below(overlay->Owner(), "White")->Get<Widget>();
  const Ref<Texture> first = Texture::Create(4, 4);
  overlay->StartSequence(first, 0.8f);
  // The overlay stays at its strength until EndSequence() is called, however long that takes; only
  // then does the fade begin, and it is half done after half a second.
  RunSeconds(3);
  EXPECT_FLOAT_EQ(white->Alpha(), 0.8f);
  overlay->EndSequence();
  RunSeconds(0.5f);
  EXPECT_NEAR(white->Alpha(), 0.4, 0.05);
  RunSeconds(1.7f);
  EXPECT_FALSE(overlay->Owner().ActiveSelf());

  overlay->StartSequence(Texture::Create(4, 4), 1);
  // The overlay owns the texture it is given: by the time the second one is in use the first has
  // been destroyed, so a caller must not go on using it.
  EXPECT_FALSE(first);
  overlay->Hide();
  // The end may still be announced after the overlay was hidden, and must not make it visible
  // again.
  overlay->EndSequence();
  Run(2);
  EXPECT_FALSE(white->IsVisible());
}

TEST_F(HUDPartsTest, ALayoutIsReadLenientlyAndWrittenWithPoints) {
  const HUDLayout layout(Hud);
  const Vec3 jump = Part("BottomRight/Jump")->LocalPosition();
  // Unknown names are skipped, and parts that aren't listed stay where they are. A comma is read
  // as a decimal point, while "abc" and the missing z leave the scale at 1. What is written back
  // uses points only.
  layout.Restore(R"([{"name":"Nobody"},
    {"name":"Fire","position":{"x":"-210,5","y":"220.25","z":"0"},"scale":{"x":"2","y":"abc"}}])");
  EXPECT_EQ(Part("BottomRight/Jump")->LocalPosition(), jump);
  EXPECT_THAT(layout.FormCurrentLayoutJSON(),
              testing::HasSubstr(R"({"name":"Fire","position":{"x":"-210.5","y":"220.25","z":"0"},)"
                                 R"("scale":{"x":"2","y":"1","z":"1"}})"));
  EXPECT_THROW(layout.Restore("{}"), Error);
  layout.DisableDragAbility();
  // Only parts that can be dragged are written, so none are left here.
  EXPECT_EQ(layout.FormCurrentLayoutJSON(), "[]");
}

TEST_F(HUDPartsTest, AStoredLayoutKeepsWhatMayLieOnOthers) {
  const auto item = [](const std::string& name, int x, const std::string& fields = "") {
    return R"({"size": 50, "class": "GameHUDLayoutConstruction.DraggableItemWithWexaBounds", "name": ")" + name +
           R"(", "position": [)" + std::to_string(x) + ", 0, 0], \"fields\": {" + fields + "}}";
  };
  const std::string items = item("Plain", 0) + "," + item("Badge", 100, R"("_canStayInIntersections": true)") + "," +
                            item("Leader", 200) + "," + item("Follower", 300, R"("_followedItem": "../Leader")") + "," +
                            item("Other", 400);
  const auto parts = TemplateReader::ReadTemplate(R"({"children": [)" + items + "]}", "test.template");
  const Ref<Object> hud = Clone(Ref<Object>(*parts), Root->Owner());
  const HUDLayout layout(hud);
  auto& stored = GameHUDLayoutConstruction::HUDLayoutDataManager::Instance();
  // Has to happen before anything is moved, because these places are the ones a control falls back
  // to.
  stored.StoreDefaultLayoutIfNeed(layout.FormCurrentLayoutJSON());
  // Items are 50 wide. Badge at 10 covers -15 to 35 and Plain covers -25 to 25, so they overlap,
  // and only its field lets Badge stay there.
  hud->Child("Badge")->SetLocalPosition({10, 0, 0});
  hud->Child("Leader")->SetLocalPosition({200, 100, 0});
  layout.Store();
  layout.Restore();
  EXPECT_EQ(hud->Child("Badge")->LocalPosition(), Vec3(10, 0, 0));
  EXPECT_EQ(hud->Child("Leader")->LocalPosition(), Vec3(200, 100, 0));
  // The follower was never moved by hand. It takes its leader's place on restoring and may lie on
  // it.
  EXPECT_EQ(hud->Child("Follower")->LocalPosition(), Vec3(200, 100, 0));

  hud->Child("Other")->SetLocalPosition({10, 10, 0});
  layout.Store();
  layout.Restore();
  EXPECT_EQ(hud->Child("Other")->LocalPosition(), Vec3(400, 0, 0)) << "it may not lie on the plain one";
}

// Else the editor would refuse to drop a control where it stood.
TEST_F(HUDPartsTest, NoControlOverlapsAnother) {
  const auto items = Hud->GetAllInDescendants<GameHUDLayoutConstruction::BaseDraggableItemWithBounds>(true);
  Run();
  for (const auto& item : items) {
    // A loop of its own, so that no bounds are compared before both items of the pair have been
    // through Init().
    item->Init(nullptr);
  }
  for (const auto& a : items) {
    for (const auto& b : items) {
      EXPECT_TRUE(a == b || !a->Bounds().Overlaps(b->Bounds())) << a->Name() << " and " << b->Name();
    }
  }
}

TEST_F(HUDPartsTest, ABarOverAFighterFlashesOnlyForDamage) {
  const auto bar = Clone(Assets::Load<Object>("Gui/Battle/UnitInfoPanel"))->GetInDescendants<Battle::HPProgressBar>();
  auto segments = bar->GetAllInDescendants<SpriteRenderer>();
  // The track behind the segments is a sprite too and would spoil the count.
  std::erase_if(segments, [](const auto& part) { return part->Name() == "Track"; });
  const auto lit = [&] { return std::ranges::count_if(segments, [](const auto& part) { return part->Enabled(); }); };
  bar->SetValue(0, false);
  // Even at 0 one segment stays enabled, but with an alpha of 0, so the number of enabled ones
  // doesn't tell what can be seen.
  EXPECT_EQ(lit(), 1);
  EXPECT_EQ(segments[0]->Colour().a, 0);
  bar->SetValue(0.5f, true);
  RunSeconds(0.4f);
  EXPECT_EQ(lit(), 4);
  EXPECT_GT(segments[0]->Colour().a, 0.5);
  RunSeconds(1.2f);
  EXPECT_EQ(segments[0]->Colour().a, 0);
}

TEST_F(HUDPartsTest, ABadgeLightsItsSegmentsInTheColourOfASide) {
  const auto badge = Clone(test::BuildTemplate<CPMSignatureController>());
  const Ref<Object> segments = badge->Owner().Child("segs");
  // Each of the eight segments holds one picture per side, found by the names "1" and "2".
  for (int i = 0; i < 8; ++i) {
    const Ref<Object> segment = Object::CreateChild(segments);
    Object::CreateChild(segment, "1");
    Object::CreateChild(segment, "2");
  }
  badge->SetProgress(1, 1);
  badge->SetProgress(0.99f, 2);
  // 0.99 * 8 is 7.92, cut to 7, so the last segment lights up only at a full 1. The change of side
  // must also put out the pictures of side 1, lit by the call before.
  EXPECT_EQ(badge->localProgress(), 7);
  EXPECT_TRUE(segments->Child(6)->Child("2")->ActiveSelf());
  EXPECT_FALSE(segments->Child(6)->Child("1")->ActiveSelf() || segments->Child(7)->Child("1")->ActiveSelf());
}

TEST_F(HUDPartsTest, AFingerCountsByWhereItBeganAndOnlyFromItsBeginning) {
  const Ref<InputManager> fingers = Object::Create()->Add<InputManager>();
  // A finger's event waits in the queue until a frame has run, so UpdateTouches() has to come
  // after it.
  const auto step = [&] {
    Run();
    fingers->UpdateTouches();
  };
  InputQueue::FingerDown(1, {10, 20});
  step();
  InputQueue::FingerMoved(1, {900, 20});
  step();
  EXPECT_EQ(fingers->Touches().at(1).StartPosition(), Vec2(10, 20));
  EXPECT_EQ(fingers->Touches().at(1).Touch().Position, Vec2(900, 20));
  fingers->ClearTouches();
  InputQueue::FingerDown(2, {30, 40});
  step();
  // Finger 1 is still down, but its beginning was cleared away, and without one it isn't taken up
  // again.
  EXPECT_FALSE(fingers->Touches().contains(1));
  InputQueue::FingerUp(2, {30, 40});
  step();
  EXPECT_TRUE(fingers->Touches().empty());
}

}  // namespace

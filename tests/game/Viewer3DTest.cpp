/*
 * Puts the shop's items and the soldier on the menu's 3D stage and checks where they appear and
 * how they change, turn, zoom and dress. An item goes through the container of its kind: it is
 * handed over as data, its model is made, and the container is enabled. PlaceOnScreen then
 * measures the model through the stage's camera. Changes are spread over frames, so the tests run
 * frames or wait between an action and its check. The viewer, the shop and the selected kit are
 * shared objects, so what one step leaves in them is seen by the next.
 */
#include <set>

#include "battle/avatar/appearance/PlayerAppearance.h"
#include "battle/presentation/weapon_views/BaseWeaponViewController.h"
#include "data/catalogue/Supplies.h"
#include "data/catalogue/Wear.h"
#include "economy/ShopManager.h"
#include "engine/assets/Assets.h"
#include "engine/core/App.h"
#include "engine/json/Json.h"
#include "engine/render/Camera.h"
#include "engine/render/Device.h"
#include "engine/render/SkinnedRenderer.h"
#include "foundation/PoolWrapper.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "profile/UserKit.h"
#include "profile/UserKitsController.h"
#include "tests/support/GameTest.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/shop/viewer3d/CharacterView3DContainer.h"
#include "ui/shop/viewer3d/MenuPoseManager.h"
#include "ui/shop/viewer3d/Viewer3DController.h"
#include "ui/shop/viewer3d/Viewer3DDragController.h"
#include "ui/shop/viewer3d/WeaponView3DContainer.h"

namespace {

using namespace GameUI;
using engine::InputQueue;
using engine::Object;
using engine::Ref;
using testing::ElementsAre;
using testing::UnorderedElementsAre;

// The stage with no window before it.
class Viewer3DTest : public test::GameTest {
 protected:
  Viewer3DTest() : GameTest({.Newcomer = {.Weapons = {44, 41}}}) {}
  void SetUp() override {
    Launch();
    WindowsManager::Instance()->ActiveWindow()->Owner().SetActive(false);
  }

  static Viewer3DController& Viewer() { return *Viewer3DController::Instance(); }
  static ShopManager& Shop() { return ShopManager::Instance(); }
  static UserKit& Kit() { return *LocalUser::KitsCtrl()->SelectedKit(); }

  static Ref<Object> Show(ContainedItemType kind, const std::shared_ptr<JexItem>& item) {
    Viewer()[kind]->InitDataModel(item);
    // The container gets the item before the model is made and is enabled last. An item that is
    // already on show gives back the model that stands there.
    const Ref<Object> model = Viewer()[kind]->Instantiate3DModel(item->ResourceMenuModelPath(), item->SystemName());
    Viewer()[kind]->EnableCurrent();
    return model;
  }
  static Ref<Object> ShowWeapon(int id) {
    return Show(ContainedItemType::Weapon, ShopManager::Find(Shop().Weapons(), id));
  }
  void WaitForTheChange() {
    Player.WaitUntil([] { return !Viewer().Weapon()->IsWeaponChangingActive(); }, "the weapon has come", 3);
  }
  // Of all that is drawn of it, as parts of the screen.
  static engine::Box PlaceOnScreen(const Object& model) {
    const auto camera = Viewer().GetInDescendants<engine::Camera>();
    // It stays without a value until a first corner is measured, so a model without renderers
    // gives a default box.
    std::optional<engine::Box> place;
    for (const Ref<engine::Renderer>& renderer : model.GetAllInDescendants<engine::Renderer>()) {
      // The bounds of a skinned one are only a guess.
      const auto skinned = renderer.As<engine::SkinnedRenderer>();
      const engine::Box box = skinned
                                  ? engine::BoxInWorld(skinned->SharedMesh()->Bounds(), skinned->Owner().LocalToWorld())
                                  : renderer->WorldBounds();
      for (const engine::Vec3& corner : {box.Lowest(), box.Highest()}) {
        // Both corners are projected at the depth of the box's centre, so a deep model is not made
        // larger by its nearer side. The result is in parts of the view: corners at 0.3 and 0.7
        // give a centre of 0.5 and a size of 0.4.
        const engine::Vec3 point = camera->WorldToViewport({corner.x, corner.y, box.Centre.z});
        // The first point starts a box without size and the later ones widen it. The cast to void
        // gives both branches of the conditional the same type.
        place ? place->Grow(point) : void(place = {point, {}});
      }
    }
    return place.value_or(engine::Box());
  }
};

TEST_F(Viewer3DTest, EverythingOnOfferHasAModelInTheMiddleOfTheStage) {
  const auto showAll = [this](ContainedItemType kind, const auto& items) {
    for (const std::shared_ptr<JexItem> item : items) {
      const Ref<Object> model = Show(kind, item);
      // A failed ASSERT returns from the lambda alone, so the remaining items of this kind are
      // skipped and the other kinds are still shown.
      ASSERT_TRUE(model) << item->SystemName();
      // Ends a change at once.
      Viewer()[kind]->DisableCurrent();
      EXPECT_FALSE(model->ActiveInHierarchy());
      Viewer()[kind]->EnableCurrent();
      Run(2);
      const engine::Box place = PlaceOnScreen(*model);
      // The centre may lie from 0.4 to 0.6 across and from 0.46 to 0.7 in height, and the longer
      // side may take from 0.2 to 0.6 of the view.
      EXPECT_NEAR(place.Centre.x, 0.5f, 0.1f) << item->SystemName();
      EXPECT_NEAR(place.Centre.y, 0.58f, 0.12f) << item->SystemName();
      EXPECT_GT(std::max(place.Size().x, place.Size().y), 0.2f) << item->SystemName();
      EXPECT_LT(std::max(place.Size().x, place.Size().y), 0.6f) << item->SystemName();
      if (!item->SystemName().ends_with("_Sup")) {
        Screenshot("model_" + item->SystemName());
      }
    }
    // The stage is cleared before the next kind comes, since the kinds have containers of their
    // own and would be seen together.
    Viewer()[kind]->DisableCurrent();
  };
  showAll(ContainedItemType::Weapon, Shop().Weapons());
  showAll(ContainedItemType::Grenade, Shop().Grenades());
  showAll(ContainedItemType::Boosters, Shop().Boosters());
  showAll(ContainedItemType::KillStreak, Shop().KillStreaks());
  showAll(ContainedItemType::Wear, Shop().WearOthers());
}

TEST_F(Viewer3DTest, WeaponsSlideInAndOutAndAChangeCanBeginAtAnyMoment) {
  const Ref<WeaponView3DContainer> stage = Viewer().Weapon();
  const Ref<Object> first = ShowWeapon(41);
  WaitForTheChange();
  EXPECT_EQ(ShowWeapon(41), first);
  EXPECT_FALSE(stage->IsWeaponChangingActive());

  // The stage is turned almost right round before the change, and the old model must still leave
  // towards negative x.
  stage->Container()->SetLocalAngles({0, 170, 0});
  ShowWeapon(44);
  EXPECT_TRUE(stage->IsWeaponHidingActive());
  Player.WaitUntil([&] { return stage->IsWeaponShowingActive(); }, "the next one comes", 3);
  EXPECT_LT(first->Position().x, -1);

  Ref<Object> last;
  // The twelve rounds let a change run for 0, 2, 4 and up to 22 frames before the next one cuts
  // in, so it is interrupted at different stages. Weapons 11 and 31 take turns, because asking for
  // the same one again would begin no change.
  for (int frames = 0; frames < 24; frames += 2) {
    last = ShowWeapon(frames % 4 == 0 ? 11 : 31);
    EXPECT_FALSE(first);
    Run(frames);
  }
  WaitForTheChange();
  EXPECT_NEAR(PlaceOnScreen(*last).Centre.x, 0.5f, 0.05f);
  // However many changes were cut short, one weapon is left on the stage.
  EXPECT_EQ(stage->GetAllInDescendants<BaseWeaponViewController>(true).size(), 1u);

  // Its window is left in the middle of a change.
  last = ShowWeapon(44);
  // Disabling must end the change as well, so that nothing is drawn a second later and the model
  // stands in the middle as soon as the container is enabled again.
  stage->DisableCurrent();
  RunSeconds(1);
  EXPECT_THAT(stage->GetAllInDescendants<engine::Renderer>(), testing::IsEmpty());
  stage->EnableCurrent();
  EXPECT_NEAR(PlaceOnScreen(*last).Centre.x, 0.5f, 0.05f);
}

TEST_F(Viewer3DTest, AFingerTurnsTheModelAndTwoZoomIt) {
  const Ref<Object> area = engine::Clone(engine::Assets::Load<Object>("Gui/Parts/ViewerArea"),
                                         WindowsManager::Instance()->ActiveWindow()->Owner().Parent());
  area->SetLayer(area->Parent()->Layer());
  area->Get<Viewer3DDragController>()->InitCallbacksInterface(Viewer().Weapon());
  ShowWeapon(41);
  WaitForTheChange();
  const Ref<Object> pivot = Viewer().Weapon()->Container();
  // The signed difference from zero turns an angle of 300 degrees into -60, so turns to either
  // side can be compared.
  const auto angle = [&] { return engine::AngleDifference(0, pivot->LocalAngles().y); };

  Player.Drag("640,360", {200, 0});
  const float released = angle();
  RunSeconds(2);
  EXPECT_LT(angle(), released - 10) << "It coasts on";
  // The drag and the coasting after it come to about 60 degrees together for 200 units of finger
  // travel.
  EXPECT_NEAR(angle(), -60, 8);

  const float scale = pivot->LocalScale().x;
  // The fingers lie on both sides of x 640, so their distance goes from twice the one value to
  // twice the other. With 20 and 400 they move from 40 to 800 apart. The height given is that of
  // the first finger alone.
  const auto pinch = [this](float y, float from, float to) {
    InputQueue::FingerDown(1, {640 - from, y});
    InputQueue::FingerDown(2, {640 + from, 360});
    // The touches need frames of their own before they move, or the move would have no starting
    // distance to be compared with.
    Run(2);
    InputQueue::FingerMoved(1, {640 - to, y});
    InputQueue::FingerMoved(2, {640 + to, 360});
    RunSeconds(3);
    InputQueue::FingerUp(1, {640 - to, y});
    InputQueue::FingerUp(2, {640 + to, 360});
    Run(2);
  };
  // Pinching together from the normal size changes nothing, so that size is the smallest.
  pinch(360, 200, 20);
  EXPECT_FLOAT_EQ(pivot->LocalScale().x, scale);
  pinch(-5, 20, 400);
  EXPECT_FLOAT_EQ(pivot->LocalScale().x, scale) << "One finger was outside";
  pinch(360, 20, 400);
  // The fingers' distance grows twentyfold, yet the scale stops near double, which is its upper
  // limit.
  EXPECT_NEAR(pivot->LocalScale().x, 2 * scale, 0.2f);
  EXPECT_TRUE(Viewer().Weapon()->IsZoomed());
  // Switching the touch area off must also undo the zoom.
  area->SetActive(false);
  Run(5);
  EXPECT_FLOAT_EQ(pivot->LocalScale().x, scale);
}

TEST_F(Viewer3DTest, TheSoldierTriesWearsOnWithoutTouchingTheKitAndHoldsItsMainWeapon) {
  const Ref<CharacterView3DContainer> stage = Viewer().Character();
  const Ref<Object> soldier = stage->InstantiateCharacter3DModel();
  stage->EnableCurrent();
  const auto worn = [&] {
    Run(5);
    std::vector<std::string> names;
    for (const Ref<BaseAccessoryModel>& accessory : soldier->GetAllInDescendants<BaseAccessoryModel>(true)) {
      // The name is cut before its first bracket, so "Storm(Clone)" would count as "Storm".
      // Without a bracket, find gives npos and the whole name stays.
      names.push_back(accessory->SystemName().substr(0, accessory->SystemName().find('(')));
    }
    return names;
  };
  EXPECT_THAT(worn(), ElementsAre("Recruit"));
  RunSeconds(1);
  Screenshot("soldier");

  for (const int id : {13, 14, 24, 44}) {
    stage->PlayerView()->Dress(ShopManager::Find(Shop().Wears(), id));
  }
  stage->SetTeamSkin(BattleTeam::Swat);
  EXPECT_THAT(worn(), UnorderedElementsAre("Storm", "StormMask"));
  // The kit still has hat 11, since dressing changed just what the soldier on the stage has on.
  EXPECT_EQ(Kit().View()[JexWearType::Hats]->ItemID(), 11);
  Screenshot("soldier_trying_on");
  stage->ResetViewWearSlotToSelectedKit(JexWearType::Masks, false);
  EXPECT_THAT(worn(), ElementsAre("Storm"));
  stage->ResetViewToSelectedKit();
  // The second reset finds nothing left to undo and must not disturb the result of the first.
  stage->ResetViewToSelectedKit();
  EXPECT_THAT(worn(), ElementsAre("Recruit"));

  const std::shared_ptr<Weapon> lynx = ShopManager::Find(Shop().Weapons(), 44);
  Kit().WeaponSlot().Set(lynx, false);
  Kit().WeaponSlot().Set(ShopManager::Find(Shop().Weapons(), 31), false);
  EXPECT_EQ(stage->WeaponInHands(), lynx);
  // The iterator is dereferenced at once, so weapon 44 has to have an optic among its possible
  // parts.
  const auto optic =
      *std::ranges::find(lynx->PossibleParts(), WeaponPart::Type::OPTIC, [](auto& part) { return part->PartType(); });
  // The view is taken before the part is set, so the model already in his hands has to follow the
  // inventory.
  const Ref<BaseWeaponViewController> view = soldier->GetInDescendants<BaseWeaponViewController>();
  Inventory::Instance().SetWeaponPart(lynx, optic);
  EXPECT_TRUE(view->HasAttachedAim());
  Inventory::Instance().UnsetWeaponPart(lynx, optic);
  EXPECT_FALSE(view->HasAttachedAim());

  std::set<WeaponType> held;
  for (const std::shared_ptr<Weapon>& weapon : Shop().Weapons()) {
    // The insertion succeeds for the first weapon of a type, so one per type is tried. The slot is
    // tested first, which keeps weapons of other slots from using up a type.
    if (weapon->Slot() == 1 && held.insert(weapon->WeaponType()).second) {
      weapon->SetBuyed(true);
      Kit().WeaponSlot().Set(weapon, false);
      Run(5);
      EXPECT_EQ(soldier->GetAllInDescendants<BaseWeaponViewController>(true).size(), 1u);
      Screenshot("soldier_with_" + weapon->SystemName());
    }
  }

  // A pose that was captured comes back through its file.
  InverseKinematics& hand = *soldier->Get<InverseKinematics>();
  Object& weapon = soldier->GetInDescendants<BaseWeaponViewController>()->Owner();
  const engine::Vec3 grip = hand.Target()->LocalPosition();
  MenuConfiguration poses;
  poses.SetConfiguration("Gun", {"Gun", weapon, hand, nullptr});
  weapon.SetLocalPosition({0, 0.5f, 0});
  // The same name is stored a second time after the weapon was moved, so the later pose must
  // replace the earlier one.
  poses.SetConfiguration("Gun", {"Gun", weapon, hand, nullptr});
  poses = engine::Json::Read<MenuConfiguration>(std::string_view(engine::Json::Write(poses))).value();
  // Weapon and hand are put back to zero, so the values checked below can come from the stored
  // pose alone.
  weapon.SetLocalPosition({});
  hand.Target()->SetLocalPosition({});
  poses.GetConfiguration("Gun")->ApplyWeaponOrientation(weapon);
  poses.GetConfiguration("Gun")->ApplyLeftHandData(hand);
  EXPECT_EQ(weapon.LocalPosition(), engine::Vec3(0, 0.5f, 0));
  EXPECT_EQ(hand.Target()->LocalPosition(), grip);

  const Ref<BaseWeaponViewController> last = soldier->GetInDescendants<BaseWeaponViewController>();
  // The idle characters are counted before the viewer is disposed of. The soldier must return to
  // the pool, inactive but alive, while the weapon he held is destroyed.
  const int idle = PoolWrapper::Instance().CountInPool(GroupKey::Characters);
  Viewer().Dispose();
  EXPECT_EQ(PoolWrapper::Instance().CountInPool(GroupKey::Characters), idle + 1);
  EXPECT_FALSE(soldier->ActiveInHierarchy());
  EXPECT_FALSE(last);
}

}  // namespace

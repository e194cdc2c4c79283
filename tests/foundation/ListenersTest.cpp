/*
 * Lets physics drive the two listeners: blocks are put inside a trigger, or dropped onto a floor,
 * and the calls that come out are counted or written down. The trigger is cloned from a template,
 * which wires its OnEnter to a counter by method name and says what happens after it has fired.
 */
#include "engine/assets/Assets.h"
#include "engine/core/Layers.h"
#include "engine/physics/RigidBody.h"
#include "engine/text/Format.h"
#include "foundation/CollisionListener.h"
#include "foundation/TriggerListener.h"
#include "tests/engine/physics/Blocks.h"
#include "tests/support/Support.h"

namespace {

using engine::Object;
using engine::Vec3;

class Counter : public engine::Component {
 public:
  int Entered = 0;
  void Enter() { ++Entered; }
  // METHODS makes Enter known by name, as the template's OnEnter list refers to it by text.
  COMPONENT(Counter, engine::Component)
  FIELDS()
  METHODS(Enter)
};
REGISTER(Counter)

class ListenersTest : public test::EngineTest {
 protected:
  ListenersTest() {
    engine::Layers::SetName(0, "Default");
    engine::Layers::SetName(10, "Ignore Physics");
  }
  engine::Ref<Object> Make(const std::string& decision) {
    // Doubled braces are plain braces to Format, so only {0} is filled in, with the decision. The
    // reference "." means the object itself, which carries both the collider and the counter.
    WriteAsset("Trigger.template", Format(R"({{"name": "Trigger", "components": [
      {{"type": "BoxCollider", "fields": {{"IsTrigger": true, "Size": [2, 2, 2]}}}}, {{"type": "Counter"}},
      {{"type": "TriggerListener", "fields": {{"activeTrigger": {{"ref": "."}}, "afterFireDecision": "{0}",
        "OnEnter": [{{"ref": ".", "method": "Enter"}}]}}}}]}})",
                                          decision));
    return engine::Clone(engine::Assets::Load<Object>("Trigger"));
  }
  static void Visit(int layer) {
    const engine::Ref<engine::BoxCollider> visitor = test::Block({}, Vec3::One());
    visitor->Owner().SetLayer(layer);
    // Frames have to run for the physics to notice the block, and again after it is gone, so that
    // the next visitor counts as a new one.
    Run(2);
    engine::DestroyNow(visitor->Owner());
    Run(2);
  }
};

TEST_F(ListenersTest, ATriggerHearsOnlyTheMapsLayer) {
  const engine::Ref<Object> trigger = Make("nothing");
  const engine::Ref<TriggerListener> listener = trigger->Get<TriggerListener>();
  Visit(10);
  EXPECT_EQ(trigger->Get<Counter>()->Entered, 0);
  Visit(0);
  Visit(0);
  EXPECT_EQ(trigger->Get<Counter>()->Entered, 2);
  listener->SetEnabledListener(false);
  Visit(0);
  EXPECT_EQ(trigger->Get<Counter>()->Entered, 2);
  listener->SetEnabledListener(true);
  trigger->Get<engine::BoxCollider>()->SetIsTrigger(false);
  // The listener was switched on just before, yet it reports itself off, because its state also
  // depends on the collider still being a trigger.
  EXPECT_FALSE(listener->EnabledListener());
}

TEST_F(ListenersTest, ATriggerMayFireOnlyOnce) {
  const engine::Ref<Object> disabled = Make("disable");
  Visit(0);
  // The first visitor has switched the listener off, so this one is not counted.
  Visit(0);
  EXPECT_EQ(disabled->Get<Counter>()->Entered, 1);
  EXPECT_FALSE(disabled->Get<TriggerListener>()->EnabledListener());
}

TEST_F(ListenersTest, ATriggerMayEndWithItsFirstVisitor) {
  const engine::Ref<Object> destroyed = Make("destroy");
  Visit(0);
  // A Ref does not keep its object alive and turns false once the object is destroyed.
  EXPECT_FALSE(destroyed);
  EXPECT_TRUE(TakeErrors().empty());
}

TEST_F(ListenersTest, CollisionsArePassedOn) {
  test::Floor();
  const engine::Ref<engine::BoxCollider> box = test::Block({0, 1, 0}, Vec3::One());
  box->Owner().Add<engine::RigidBody>();
  const engine::Ref<CollisionListener> listener = box->Owner().Add<CollisionListener>();
  std::string heard;
  const auto note = [&](const char* what) {
    return [&heard, what](Object& self, const engine::Collision&) {
      EXPECT_EQ(self.Name(), "Block");
      // Staying in contact is reported again and again. Writing a word only when it differs from
      // the last one leaves the order of the phases.
      if (!heard.ends_with(what)) {
        heard += what;
      }
    };
  };
  listener->OnEnter.Add(listener.Get(), "enter", note("enter "));
  listener->OnStay.Add(listener.Get(), "stay", note("stay "));
  listener->OnExit.Add(listener.Get(), "exit", note("exit "));
  RunSeconds(1);
  box->Owner().SetPosition({0, 50, 0});
  // Three frames are enough to lose the contact and far too few to fall back from a height of 50.
  Run(3);
  EXPECT_EQ(heard, "enter stay exit ");
}

}  // namespace

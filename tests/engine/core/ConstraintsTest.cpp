/*
 * Checks that an object bound by a constraint follows its sources within the same frame, even if
 * they move in its last component step, and that several sources count by weight. The fixture
 * makes a head and a camera with no link between them, and the tests add the constraints.
 */
#include "engine/core/Constraints.h"

#include "tests/support/Support.h"
#include "tests/support/Templates.h"

namespace {

using namespace engine;

// Moves its object in the last of the steps.
class Runner : public Component {
 protected:
  void OnAfterFrame() override { Owner().Move({1, 0, 0}); }
  COMPONENT(Runner, Component)
  FIELDS()
};
REGISTER(Runner)

class ConstraintsTest : public test::EngineTest {
 protected:
  Ref<Object> _head = Object::Create("head");
  Ref<Object> _camera = Object::Create("camera");
};

TEST_F(ConstraintsTest, TheObjectIsWhereItsSourceStandsAfterAllSteps) {
  const Ref<PositionConstraint> constraint = _camera->Add<PositionConstraint>();
  constraint->AddSource(_head);
  _head->Add<Runner>();
  // The camera must not take over this turn: a PositionConstraint passes on the place alone.
  _head->SetAngles({0, 90, 0});
  Run();
  EXPECT_EQ(_camera->Position(), Vec3(0, 0, 0));
  constraint->SetActive(true);
  Run();
  // The head moves by 1 in each frame. After two frames the camera would be at 1 if the constraint
  // ran before that move.
  EXPECT_EQ(_camera->Position(), Vec3(2, 0, 0));
  EXPECT_EQ(_camera->Rotation(), Quat());

  constraint->SetEnabled(false);
  Run();
  EXPECT_EQ(_camera->Position(), Vec3(2, 0, 0));
  constraint->SetEnabled(true);
  // Without its source the constraint leaves the object where it is.
  DestroyNow(_head);
  Run();
  EXPECT_EQ(_camera->Position(), Vec3(2, 0, 0));
}

TEST_F(ConstraintsTest, SeveralSourcesCountByTheirWeights) {
  WriteAsset("Flame.template", R"({"name": "Flame", "components": [{"type": "ParentConstraint", "fields":
    {"_isActive": true, "_sources": [{"Target": {"ref": "A"}, "Weight": 3}, {"Target": {"ref": "B"}}]}}],
    "children": [{"name": "A"}, {"name": "B"}]})");
  const Ref<Object> flame = Clone(Assets::Load<Object>("Flame"));
  const Ref<Object> a = flame->Child("A");
  const Ref<Object> b = flame->Child("B");
  // As children they would move along with the flame while it follows them.
  a->SetParent(nullptr);
  b->SetParent(nullptr);
  a->SetPosition({4, 0, 0});
  b->SetPose({0, 8, 0}, Quat::FromAngles(0, 40, 0));
  Run();
  // B has no weight of its own and counts as 1. So x is 3 * 4 / 4 = 3, y is 8 / 4 = 2 and the turn
  // is 40 / 4 = 10 degrees.
  EXPECT_EQ(flame->Position(), Vec3(3, 2, 0));
  EXPECT_NEAR(flame->Angles().y, 10, 0.2f);
}

}  // namespace

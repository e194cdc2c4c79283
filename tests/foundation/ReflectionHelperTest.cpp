/*
 * Copies, converts, merges, resets and restores components through their registered fields. The
 * fixture's source object has a BetterTool with changed values and a link to a Tool on a third
 * object, and the target starts without components. The tests look at plain values and links
 * separately, because the helpers treat links in different ways.
 */
#include "foundation/ReflectionHelper.h"

#include "engine/physics/Collider.h"
#include "foundation/MonoHelper.h"
#include "tests/support/Support.h"

namespace {

using engine::Component;
using engine::Object;
using engine::Ref;
using testing::ElementsAre;
using testing::HasSubstr;
using Tolvane::MonoExtensions::MonoHelper;
using Tolvane::ReflectionExtensions::ReflectionHelper;

class Tool : public Component {
 public:
  int _size = 1;
  std::string _label = "plain";
  std::vector<float> _marks;
  Ref<Component> _link;
  COMPONENT(Tool, Component)
  FIELDS(_size, _label, _marks, _link)
};
REGISTER(Tool)
class BetterTool : public Tool {
 public:
  bool _sharp = true;
  COMPONENT(BetterTool, Tool)
  FIELDS(_sharp)
};
REGISTER(BetterTool)

class ReflectionHelperTest : public test::EngineTest {
 protected:
  Ref<Object> _source = Object::Create("source");
  Ref<Object> _target = Object::Create("target");
  Ref<BetterTool> _tool = _source->Add<BetterTool>();
  Ref<Object> _elsewhere = Object::Create("elsewhere");
  Ref<Tool> _linked = _elsewhere->Add<Tool>();

  ReflectionHelperTest() {
    // These differ from the class defaults, so a copied value can be told from that of a fresh
    // component.
    _tool->_size = 7;
    _tool->_marks = {1, 2};
    _tool->_link = _linked;
  }
};

TEST_F(ReflectionHelperTest, CopiesConvertsAndLinks) {
  const auto copy = ReflectionHelper::CopyComponent(_tool, _target).Cast<BetterTool>();
  EXPECT_EQ(copy->_size, 7);
  // A plain copy keeps pointing at the source's linked component.
  EXPECT_EQ(copy->_link, _linked);

  ReflectionHelper::CopyComponentWithLinks(_tool, copy);
  // With links, the linked object gets a counterpart below the target, and the copy points there.
  EXPECT_EQ(copy->_link->Owner().ScenePath(), "target/elsewhere");

  const auto base = ReflectionHelper::ConvertToBase(copy).Cast<Tool>();
  // Converting replaces the component, so the old Ref turns false and only the returned one may be
  // used. The values are carried over, both down to the base and up again.
  EXPECT_FALSE(copy);
  EXPECT_EQ(base->_size, 7);
  EXPECT_EQ(ReflectionHelper::ExchangeHeirComponent<BetterTool>(base)->_marks.size(), 2u);
  EXPECT_EQ(ReflectionHelper::GetAllDerivedTypes(Tool::StaticClass()).front(), &BetterTool::StaticClass());
}

TEST_F(ReflectionHelperTest, MergesOneObjectIntoAnother) {
  // The namesake lies one level deeper than the target's own children, so the merge has to search
  // the whole tree to find it.
  const Ref<Object> known = Object::CreateChild(Object::CreateChild(_target, "a"), "elsewhere");
  const Ref<Tool> there = known->Add<Tool>();
  ReflectionHelper::MergeObject(_target, _source);
  // The link goes to the Tool already there, not to the source's or a new one. The plain value
  // stays at its default of 1.
  EXPECT_EQ(_target->Get<BetterTool>()->_link, there);
  EXPECT_EQ(_target->Get<BetterTool>()->_size, 1);
  EXPECT_EQ(_target->Name(), "target(merged from source)");
  // The source comes first here, while MergeObject takes the target first. This call brings the
  // plain values over.
  ReflectionHelper::MergeObjectComponents(_source, _target);
  EXPECT_EQ(_target->Get<BetterTool>()->_size, 7);
}

TEST_F(ReflectionHelperTest, AListIsCompletedWithWhatTheObjectHasGained) {
  std::vector<Ref<Component>> components{_linked, _tool};
  ReflectionHelper::SyncWithGameObject(_source, components);
  // The list may hold components of other objects, which are kept, and those already listed are
  // not added twice.
  EXPECT_THAT(components, ElementsAre(_linked, _tool));
  const Ref<Tool> gained = _source->Add<Tool>();
  ReflectionHelper::SyncWithGameObject(_source, components);
  EXPECT_THAT(components, ElementsAre(_linked, _tool, gained));
}

TEST_F(ReflectionHelperTest, WhatIsResetCanBeLoadedAgain) {
  EXPECT_THAT(
      ReflectionHelper::GetInfoAboutComponent(_tool),
      HasSubstr(
          "Name:<color=blue>_size</color>, isPublic:<color=red>False</color>,type:<color=white>int</color>, 7 \n"));
  ReflectionHelper::ResetComponent(_tool);
  // A reset empties the fields and does not return to the class defaults, which would be 1 and
  // "plain".
  EXPECT_EQ(_tool->_size, 0);
  EXPECT_EQ(_tool->_label, "");
  EXPECT_FALSE(_tool->_link);
  ReflectionHelper::LoadComponent(_tool);
  // Loading brings back the values from before the reset, 7 and the link, and not the defaults.
  EXPECT_EQ(_tool->_size, 7);
  EXPECT_EQ(_tool->_label, "plain");
  EXPECT_EQ(_tool->_link, _linked);
}

TEST_F(ReflectionHelperTest, CollidersComeFirst) {
  _source->Add<engine::BoxCollider>();
  const MonoHelper::Components components = MonoHelper::GetAllComponents(_source);
  ASSERT_EQ(components.size(), 2u);
  // The collider was added after the tool, so its place at the front comes from sorting, not from
  // the order of adding.
  EXPECT_TRUE(components[0].As<engine::Collider>());
  MonoHelper::ComponentsState(_source, false, false);
  EXPECT_FALSE(_tool->Enabled());
  EXPECT_FALSE(components[0]->Enabled());
}

}  // namespace

/*
 * Checks what macros record about enumerations and component classes, and what can be done with it
 * at run time. Base, Derived and Silent form a chain, which Interface joins at Derived. COMPONENT
 * states the bases of a class, FIELDS and METHODS what can be reached by name. The tests add such
 * components to an Object, then walk through their fields, look them up by a base and call a
 * method by its name.
 */
#include "engine/core/Component.h"
#include "engine/reflect/CallList.h"
#include "tests/support/Support.h"

namespace Outer::Inner {

// MapItems and Same share the value 4, and All is 1 | 4 = 5. The text of Odd starts with a
// Cyrillic letter that looks like a Latin C; typed anew with a Latin one, the comparison below
// would fail.
NAMED_ENUM(GroupKey, Characters = 1, WeaponEffects, MapItems = 4, Same = 4, All = Characters | MapItems,
           FIELD_AS(Odd, "Сomplaint") = 0x20)

class Interface {
 public:
  virtual ~Interface() = default;
  virtual int Answer() = 0;
};

class Base : public engine::Component {
 public:
  NAMED_ENUM_IN_CLASS(Slot, First, Second)
  int _base = 1;
  virtual std::string Speak(int) { return "base"; }
  std::string Said;
  void Say(GroupKey key) { Said = NameOf(key); }

  COMPONENT(Base, engine::Component)
  FIELDS(_base)
  METHODS(Speak, Say)
};

class Derived : public Base, public Interface {
 public:
  int Answer() override { return 42; }
  engine::Ref<Base> _other;
  std::vector<engine::OrderedMap<std::string, float>> _deep;
  GroupKey _key{};

  COMPONENT(Derived, Base, Interface)
  FIELDS(_other, _deep, FIELD_AS(_key, "the key"))
};
// Lists no fields or methods of its own, so whatever is found through it comes from its bases.
class Silent : public Derived {
  COMPONENT(Silent, Derived)
};

REGISTER(Base)
REGISTER(Derived)
REGISTER(Silent)

}  // namespace Outer::Inner

namespace {

using namespace engine;
using namespace Outer::Inner;
using testing::ElementsAre;

TEST(ReflectTest, EnumerationsKnowTheirNames) {
  EXPECT_EQ(NameOf(GroupKey::WeaponEffects), "WeaponEffects");
  EXPECT_EQ(NameOf(GroupKey::Same), "MapItems");  // the first declared
  EXPECT_EQ(NameOf(GroupKey::All), "All");
  // A value without a name is shown as its number.
  EXPECT_EQ(NameOf(GroupKey(77)), "77");
  EXPECT_EQ(NameOf(GroupKey::Odd), "Сomplaint");
  EXPECT_EQ(NameOf(Base::Slot::Second), "Second");
  EXPECT_EQ(Parse<GroupKey>("Same"), GroupKey::MapItems);
  // Case matters unless the second argument is true.
  EXPECT_EQ(Parse<GroupKey>("mapitems"), std::nullopt);
  EXPECT_EQ(Parse<GroupKey>("mapitems", true), GroupKey::MapItems);
}

class ClassTest : public test::EngineTest {};

TEST_F(ClassTest, FieldsComeBasesFirst) {
  const Ref<Silent> silent = Object::Create("x")->Add<Silent>();
  std::vector<std::string> names;
  for (const FieldInfo& field : silent->Class().Fields(*silent)) {
    names.push_back(field.Name);
  }
  EXPECT_THAT(names, ElementsAre("_base", "_other", "_deep", "the key"));

  const FieldInfo& deep = silent->Class().Fields(*silent)[2];
  silent->_deep.resize(2);
  silent->_deep[1]["a"] = 2;
  void* list = deep.Of(silent->Class().Memory(*silent));
  EXPECT_EQ(deep.Type->Count(list), 2u);
  const TypeInfo& map = *deep.Type->Element();
  // Goes down without knowing the types: the list's element 1 is a map, whose entry 0 gives its
  // value, the 2 stored under "a".
  EXPECT_EQ(*static_cast<float*>(map.At(deep.Type->At(list, 1), 0)), 2);
}

TEST_F(ClassTest, ComponentsAreFoundByAnyOfTheirBases) {
  const Ref<Object> object = Object::Create("x");
  object->Add<Base>();
  const Ref<Silent> silent = object->Add<Silent>();
  // The plain Base was added first but has no Interface, so the search has to go on to Silent.
  EXPECT_EQ(object->Get<Interface>()->Answer(), 42);
  EXPECT_EQ(object->Get<Derived>(), silent);
  EXPECT_EQ(object->GetAll<Base>().size(), 2u);
  EXPECT_EQ(Ref<Interface>(silent).As<Base>(), silent);
  // When the type doesn't fit, As gives an empty Ref and Cast throws.
  EXPECT_FALSE(object->Get<Base>().As<Interface>());
  EXPECT_THROW(object->Get<Base>().Cast<Interface>(), BadCast);

  // A class is found by its full name, with dots between the namespaces, as well as by its bare
  // name.
  EXPECT_EQ(ClassInfo::Find("Outer.Inner.Derived"), &Derived::StaticClass());
  EXPECT_EQ(ClassInfo::Find("Silent"), &Silent::StaticClass());
  EXPECT_EQ(ClassInfo::Find("Nothing"), nullptr);
  EXPECT_TRUE(silent->Class().IsA(Base::StaticClass()));

  // Say wants a GroupKey: the text is looked up among the names, and the number 1 below becomes
  // Characters.
  CallByName(object, "Say", "WeaponEffects");
  EXPECT_EQ(silent->Said, "WeaponEffects");
  CallByName(object, "Say", 1);
  EXPECT_EQ(silent->Said, "Characters");
}

}  // namespace

#include <chrono>
#include <iostream>
#include <random>

#include "engine/core/Scene.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "tests/support/Support.h"

// Not among the compiler's headers.
extern "C" void __sanitizer_set_death_callback(void (*callback)());

// Worlds of all the engine's components, in which some of them destroy, move, switch and copy whatever they can reach,
// inside of their own callbacks. The sanitizers end the test when the engine uses what is gone.
namespace engine {
namespace {

constexpr std::chrono::seconds LENGTH{20};
constexpr std::size_t LARGEST_COPY = 12;  // components
constexpr int DEEPEST = 3;                // callbacks that meddle inside of callbacks that do

unsigned seed = 1;  // of this world; the test begins with MUTATION_SEED
std::mt19937 dice;
std::vector<Ref<Object>> objects;

std::size_t Below(std::size_t limit) {
  return dice() % limit;
}
bool Flip() {
  return Below(2) == 0;
}

const std::vector<const ClassInfo*>& Classes() {
  static const std::vector<const ClassInfo*> classes = [] {
    std::vector<const ClassInfo*> found;
    for (const ClassInfo* info : ClassInfo::All()) {
      // The game's classes lie in other namespaces, and those of tests have no name elsewhere.
      const std::string_view name = info->Type().name();
      const bool isEngines = name.starts_with("N6engine") && name.find("_GLOBAL_") == name.npos;
      const std::unique_ptr<Managed> sample(isEngines && info->Name() != "Gallery" ? info->New() : nullptr);
      if (dynamic_cast<Component*>(sample.get()) != nullptr) {
        found.push_back(info);
      }
    }
    return found;
  }();
  return classes;
}

// Also one that is being destroyed, now and then one that is gone.
Ref<Object> AnyObject() {
  return objects.empty() ? Ref<Object>() : objects[Below(objects.size())];
}

// Checks that the callbacks come in their order, and meddles in each.
class Meddler : public Component {
 public:
  static void Meddle();
  void Again() { Meddle(); }
  Routine Wait() {
    for (;;) {
      switch (Below(4)) {
        case 0:
          co_await EndOfFrame();
          break;
        case 1:
          co_await NextPhysicsStep();
          break;
        case 2:
          co_await Wait();
          break;
        default:
          co_await NextFrame();
      }
      Meddle();
    }
  }

 protected:
  void OnCreated() override { Step(State::New, State::Off); }
  void OnEnabled() override { Step(State::Off, State::On); }
  void OnDisabled() override { Step(State::On, State::Off); }
  void OnDestroyed() override { Step(State::Off, State::Gone); }
  void OnStarted() override {
    EXPECT_FALSE(std::exchange(_hasStarted, true)) << "World " << seed;
    Step(State::On, State::On);
  }
  void OnFrame() override { Run(); }
  void OnPhysicsStep() override { Run(); }
  void OnAfterFrame() override { Run(); }
  void OnTriggerEnter(Collider&) override { Meddle(); }
  void OnCollisionEnter(const Collision&) override { Meddle(); }
  void OnCollisionExit(const Collision&) override { Meddle(); }

 private:
  enum class State { New, Off, On, Gone };
  void Step(State from, State to) {
    EXPECT_EQ(_state, from) << "World " << seed;
    _state = to;
    Meddle();
  }
  void Run() {
    EXPECT_TRUE(_hasStarted) << "World " << seed;
    if (Below(8) == 0) {
      Step(State::On, State::On);
    }
  }

  State _state = State::New;
  bool _hasStarted = false;

  COMPONENT(Meddler, Component)
  FIELDS()
  METHODS(Again)
};
REGISTER(Meddler)

void Change(Object& object, const Ref<Object>& other) {
  const Ref<Meddler> meddler = object.Get<Meddler>();
  const Ref<RigidBody> body = object.Get<RigidBody>();
  const std::vector<Ref<Component>> components = object.GetAll<Component>();
  const Ref<Component> component = components.empty() ? Ref<Component>() : components[Below(components.size())];
  switch (Below(22)) {
    case 0:
      return Destroy(&object);
    case 1:
      return DestroyNow(&object);
    case 2:
      return Destroy(&object, 0.05f);
    case 3:
      return Destroy(component);
    case 4:
      return DestroyNow(component);
    case 5:
    case 6:
      return object.SetParent(other, Flip());
    case 7:
      return object.SetParent(nullptr, Flip());
    case 8:
      return object.KeepAcrossScenes();
    case 9:
      return object.SetSiblingIndex(static_cast<int>(Below(5)));
    case 10:
    case 11:
      return object.SetActive(Flip());
    case 12:
      return component ? component->SetEnabled(Flip()) : void();
    case 13:
      return object.SetPose({static_cast<float>(Below(4)), static_cast<float>(Below(4)), 0},
                            Quat::FromAngles(0, 90.0f * static_cast<float>(Below(4)), 0));
    case 14:
      return object.SetLocalScale(Vec3::One() * (1 + static_cast<float>(Below(3))));
    case 15:
      return body ? body->SetIsKinematic(Flip()) : void();
    case 16:
      return body ? body->AddAngularImpulse({1, 0, 0}) : void();
    case 17:
      return meddler ? void(meddler->StartRoutine(meddler->Wait())) : void();
    case 18:
      return meddler ? meddler->CallLater("Again", 0.01f * static_cast<float>(Below(5))) : void();
    case 19:
      if (object.GetAllInDescendants<Component>(true).size() < LARGEST_COPY) {
        objects.push_back(Clone(Ref<Object>(object), Flip() ? other : nullptr));
      }
      return;
    case 20:
      object.Add<Meddler>();
      return;
    default:
      object.Add(*Classes()[Below(Classes().size())]);
  }
}

void Meddler::Meddle() {
  static int depth = 0;
  if (depth == DEEPEST) {
    return;
  }
  ++depth;
  if (const Ref<Object> object = AnyObject()) {
    Change(*object, AnyObject());
  }
  --depth;
}

void AddObject() {
  const Ref<Object> object = objects.emplace_back(Object::Create());
  object->Add(*Classes()[Below(Classes().size())]);
  if (Flip()) {
    // Something that falls, and a part of it.
    object->Add<RigidBody>();
    objects.emplace_back(Object::CreateChild(object))->Add<BoxCollider>();
  }
  object->Add<Meddler>();
}

// What is on is enabled, and all else isn't.
void Check(const Object& object) {
  for (const std::unique_ptr<Component>& component : object.Components()) {
    EXPECT_EQ(component->ActiveAndEnabled(), object.ActiveInHierarchy() && component->Enabled())
        << component->Class().Name() << " in world " << seed;
  }
  for (const std::unique_ptr<Object>& child : object.Children()) {
    EXPECT_EQ(child->ActiveInHierarchy(), object.ActiveInHierarchy() && child->ActiveSelf()) << "World " << seed;
    Check(*child);
  }
}

class MeddlingTest : public test::EngineTest {};

TEST_F(MeddlingTest, NothingThatComponentsDoToEachOtherHarmsTheEngine) {
  if (const char* text = std::getenv("MUTATION_SEED")) {
    seed = static_cast<unsigned>(std::atoi(text));
  }
  __sanitizer_set_death_callback([] { std::cerr << "MUTATION_SEED=" << seed << " shows it again" << std::endl; });
  Log::Enabled = false;  // much of this is worth an error line
  int worlds = 0;
  for (const auto end = std::chrono::steady_clock::now() + LENGTH;
       std::chrono::steady_clock::now() < end && !HasFailure(); ++worlds, ++seed) {
    dice.seed(seed);
    for (int frame = 0; frame < 50; ++frame) {
      while (objects.size() < 10) {
        Guarded(AddObject);
      }
      Run();
      for (const Object* root : AllRoots()) {
        Check(*root);
      }
      std::erase_if(objects, [](const Ref<Object>& object) { return !object && Flip(); });
      if (Below(50) == 0) {
        Scene::Close(Scene::Active());
      }
    }
    objects.clear();  // from here on they leave each other alone, and the next world begins empty
    for (Object* root : AllRoots()) {
      DestroyNow(root);
    }
    TakeLog();
  }
  std::cout << worlds << " worlds\n";
}

}  // namespace
}  // namespace engine

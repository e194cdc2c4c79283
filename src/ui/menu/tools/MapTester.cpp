/*
 * Helps to check a map by marking positions with coloured cubes, logging the trigger zones that
 * have faults and showing one zone alone. InitColliders has to run first, because it fills the
 * list that CheckColliders and SelectCollider walk. Both count the zones from 1 in the order of
 * that list, so a number from the log can be given to SelectCollider.
 */
#include "ui/menu/tools/MapTester.h"

#include "battle/core/markup/BaseEnterTrigger.h"
#include "engine/core/Log.h"
#include "engine/physics/Collider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/text/Format.h"
#include "foundation/Utils.h"

REGISTER(MapTester)

using engine::Colour;
using engine::Object;
using engine::Ref;

void MapTester::OnStarted() {
  for (const engine::Vec3& position : _markers) {
    RegisterPosition("markers", position, 100);
  }
}

void MapTester::RegisterPosition(const std::string& name, const engine::Vec3& position, int count) {
  // Only the latest group is remembered: going from one name to another and back makes a second
  // group with the first name.
  if (!_group || _group->Name() != name) {
    _group = Object::Create(name);
  }
  const Ref<Object> cube = Object::CreateChild(_group, "Cube");
  cube->SetPosition(position);
  // Red from 100, green from 50 to 99, blue below; so the highest corner of a zone is red and the
  // lowest blue.
  cube->Add<engine::MeshRenderer>()->SetColour(count >= 100 ? Colour(1, 0, 0, 1)
                                               : count < 50 ? Colour(0, 0, 1, 1)
                                                            : Colour(0, 1, 0, 1));
}

void MapTester::InitColliders() {
  _triggers = Object::FindAll<BaseEnterTrigger>();
  for (const Ref<BaseEnterTrigger>& trigger : _triggers) {
    const Ref<engine::Renderer> renderer = trigger->Get<engine::Renderer>();
    // Without a renderer the collider gives the bounds, so a zone needs one of the two.
    const engine::Box box = renderer ? renderer->WorldBounds() : trigger->Get<engine::Collider>()->WorldBounds();
    RegisterPosition("smertipod", box.Highest(), 100);
    RegisterPosition("smertipod", box.Lowest(), 10);
  }
}

void MapTester::CheckColliders() {
  for (int number = 0; const Ref<BaseEnterTrigger>& trigger : _triggers) {
    // The count goes up as the lambda is made, so a zone that is gone uses up its number too.
    const auto check = [number = ++number](bool isSound, const char* fault) {
      if (!isSound) {
        engine::Log::Error(Format("[MapTester] Zone {0} {1}", number, fault));
      }
      return isSound;
    };
    // The further checks read the trigger, so they wait for this one; they don't depend on each
    // other, and one zone may log several faults.
    if (check(static_cast<bool>(trigger), "is gone")) {
      const Ref<engine::Collider> collider = trigger->Get<engine::Collider>();
      check(trigger->Enabled(), "is disabled");
      check(trigger->Owner().ActiveInHierarchy(), "is on an inactive object");
      check(collider && collider->Enabled(), "has no collider that works");
    }
  }
}

void MapTester::SelectCollider(int index) {
  for (int number = 0; const Ref<BaseEnterTrigger>& trigger : _triggers) {
    // Counted before the trigger is tested, to keep the numbers of CheckColliders. An index that
    // fits no zone, such as 0, switches off all that are left.
    const bool isChosen = ++number == index;
    if (trigger) {
      trigger->Owner().SetActive(isChosen);
      Vexil::Utils::ChangeComponentEnableState(trigger->Get<engine::Renderer>(), isChosen);
    }
  }
}

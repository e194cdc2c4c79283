/*
 * Moves a character controller by hand, one Step at a time. The controller reports what it touches
 * to a ContactList on the same object, and Step concludes from that whether the walker stands,
 * which decides how the next Step treats gravity. Jump moves nothing itself: it sets the state
 * that the next Step starts from.
 */
#pragma once

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/core/Object.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Collision.h"

namespace test {

// Keeps the contacts of the last move.
class ContactList : public engine::Component {
 public:
  std::vector<engine::ControllerContact> Contacts;

 protected:
  void OnControllerContact(const engine::ControllerContact& contact) override { Contacts.push_back(contact); }

  COMPONENT(ContactList, engine::Component)
  FIELDS()
};

// Moves a controller as soldiers do: pressed to the ground while it stands, falling by its own speed else.
class Walker {
 public:
  explicit Walker(const engine::Vec3& feet, float height = 1.8f, float radius = 0.3f) {
    Object = engine::Object::Create("Walker");
    Object->SetPosition(feet);
    Controller = Object->Add<engine::CharacterController>();
    Controller->SetHeight(height);
    Controller->SetRadius(radius);
    // The centre lies half the height up, so the object's position is at the feet.
    Controller->SetCentre({0, height / 2, 0});
    _contacts = Object->Add<ContactList>();
  }

  void Step(const engine::Vec3& velocity, float seconds) {
    engine::Vec3 offset = velocity * seconds;
    // At least as far down as the way along the ground, which keeps the walker on slopes of up to
    // 45 degrees.
    const float press = std::max(Controller->StepOffset(), offset.Length());
    _fall = Grounded ? -18 * seconds : std::max(_fall - 18 * seconds, -30.0f);
    offset.y = _fall * seconds - (Grounded ? press : 0);
    _contacts->Contacts.clear();
    const bool before = Grounded;
    Flags = Controller->Move(offset);
    Grounded = false;
    for (const engine::ControllerContact& contact : Contacts()) {
      Grounded = Grounded || (contact.Direction.y < 0 && contact.Normal.y > 0.01f);
    }
    // The ground ended during this step: the press is taken back, so that the fall begins at the
    // edge's height.
    if (before && !Grounded) {
      Object->Move({0, press, 0});
    }
  }
  void Jump(float height) {
    Grounded = false;
    // The speed that just reaches the height against a gravity of 18: a height of 1 needs 6.
    _fall = std::sqrt(2 * height * 18);
  }
  const std::vector<engine::ControllerContact>& Contacts() const { return _contacts->Contacts; }
  engine::Vec3 Feet() const { return Object->Position(); }

  engine::Ref<engine::Object> Object;
  engine::Ref<engine::CharacterController> Controller;
  engine::CollisionFlags Flags = engine::CollisionFlags::None;
  bool Grounded = true;

 private:
  engine::Ref<ContactList> _contacts;
  float _fall = 0;
};

}  // namespace test

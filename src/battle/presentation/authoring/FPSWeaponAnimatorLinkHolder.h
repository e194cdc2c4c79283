#pragma once

#include "engine/animation/Animator.h"

// Keeps the graph of a first-look model while the model is put together.
// The game itself doesn't use it: templates name the graph.
class FPSWeaponAnimatorLinkHolder : public engine::Component {
 public:
  void SetLink(const engine::Ref<engine::AnimatorGraph>& link) { _link = link; }
  // Gives it to an animator.
  void PeekLink(engine::Animator& animator) const;
  // Hands it to another object, and ends.
  void MoveLinker(const engine::Ref<engine::Object>& target);

 private:
  engine::Ref<engine::AnimatorGraph> _link;

  COMPONENT(FPSWeaponAnimatorLinkHolder, engine::Component)
  FIELDS(_link)
};

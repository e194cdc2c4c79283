#pragma once

#include <memory>
#include <span>
#include <string_view>

#include "engine/animation/AnimationClip.h"
#include "engine/core/Component.h"

namespace engine {

class Animator;

// What a layer of an animator plays, as it stood at the question. Only for the stack.
struct StateInfo {
  // Of the state's name, and of "Layer.Name"; 0 when there is no state.
  int NameHash = 0;
  int PathHash = 0;
  // 1 = the end; grows on while the state loops.
  float Time = 0;
  // Empty for a state without movement, and for the next state while no transition is under way.
  std::span<const std::shared_ptr<AnimationClip>> Clips;

  // By either name.
  bool Is(std::string_view name) const;
};

// Sits on a state or on a whole layer of an animator's graph and hears of its states. Each animator has its own, for
// its whole life; they belong to no object.
class StateBehaviour : public Component {
 public:
  virtual void OnEnter(Animator&, const StateInfo&, int /*layer*/) {}
  // Once in each step between enter and exit.
  virtual void OnUpdate(Animator&, const StateInfo&, int /*layer*/) {}
  // The animator's object may be deactivated in it.
  virtual void OnExit(Animator&, const StateInfo&, int /*layer*/) {}

  COMPONENT(StateBehaviour, Component)
  FIELDS()
};

}  // namespace engine

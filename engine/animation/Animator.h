#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/animation/AnimatorGraph.h"
#include "engine/animation/StateBehaviour.h"
#include "engine/core/Component.h"

namespace engine {

class AnimationJobBase;
class AnimatorRun;
using BehaviourSet = std::vector<std::unique_ptr<StateBehaviour>>;

// Moves the bones below its object as a graph of states says. In a template:
//   {"type": "Animator", "fields": {"Graph": {"asset": "Animations/Soldier"}}}
//
// Activation puts it into the graph's entry state at once, with all parameters and weights at their defaults;
// deactivation forgets the state, and no behaviour hears an exit. Disabling only the component halts it where it is.
class Animator : public Component {
 public:
  Animator();
  ~Animator() override;

  Ref<AnimatorGraph> Graph() const { return _graph; }
  // Starts anew, with new behaviours.
  void SetGraph(const Ref<AnimatorGraph>& graph);

  // An unknown name is a warning. On an inactive object nothing happens, as with all that follows.
  void SetTrigger(std::string_view name) { SetFloat(name, 1); }
  void ResetTrigger(std::string_view name) { SetFloat(name, 0); }
  void SetBool(std::string_view name, bool value) { SetFloat(name, value ? 1.0f : 0.0f); }
  bool GetBool(std::string_view name) const { return GetFloat(name) > 0.5f; }
  void SetFloat(std::string_view name, float value);
  // Approaches the value, quickly at first: a step as long as the damping covers nearly all of the way.
  void SetFloat(std::string_view name, float value, float damping, float step);
  float GetFloat(std::string_view name) const;

  // Both happen in the next step, which shows exactly the time given (1 = the end): played each frame, it scrubs.
  // Layer -1 = the first that has the state.
  void Play(std::string_view state, int layer = -1, float time = 0) { Play(Hash(state), layer, time); }
  void Play(int stateHash, int layer = -1, float time = 0);
  // The length is a part of that of the state that is left.
  void CrossFade(std::string_view state, float length = 0.25f, int layer = -1);

  float LayerWeight(int layer) const;
  void SetLayerWeight(int layer, float weight);
  float Speed() const { return _speed; }
  void SetSpeed(float speed) { _speed = speed; }
  // Whether clips call their methods.
  bool FireEvents() const { return _fireEvents; }
  void SetFireEvents(bool fire) { _fireEvents = fire; }

  StateInfo Current(int layer) const;
  // The goal of the transition under way. Each transition can be seen for a frame at least.
  StateInfo Next(int layer) const;
  static int Hash(std::string_view text) { return RememberName(text); }

  // Moves on by so many seconds, at once.
  void Step(float seconds);
  // Puts the bones back to rest, finds them anew and starts the graph again.
  void Rebind();

  // Those on states and layers of the graph, in the order of its file; also while inactive.
  template <class T>
  std::vector<Ref<T>> Behaviours() const {
    std::vector<Ref<T>> result;
    if (const auto& all = AllBehaviours()) {
      for (const std::unique_ptr<StateBehaviour>& behaviour : *all) {
        if (T* found = dynamic_cast<T*>(behaviour.get())) {
          result.push_back(Ref<T>(found));
        }
      }
    }
    return result;
  }

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  friend class AnimationJobBase;

  const std::shared_ptr<const BehaviourSet>& AllBehaviours() const;
  // The graph as it runs; none while the object is inactive or has no graph. Made when first asked for, since others
  // may ask before the animator itself is enabled.
  AnimatorRun* Run() const;
  void Forget();
  void ForgetWhileDisabled(Object& inactive);
  float* Value(std::string_view name) const;
  // Puts the layer that has the state in place of -1.
  const StateGraph::State* FindState(int hash, int& layer) const;

  Ref<AnimatorGraph> _graph;
  float _speed = 1;
  bool _fireEvents = true;
  std::unique_ptr<Rig> _rig;
  std::vector<Ref<AnimationJobBase>> _jobs;
  mutable std::shared_ptr<AnimatorRun> _run;
  mutable std::shared_ptr<const BehaviourSet> _behaviours;

  COMPONENT(Animator, Component)
  FIELDS(FIELD_AS(_graph, "Graph"), FIELD_AS(_speed, "Speed"), FIELD_AS(_fireEvents, "FireEvents"))
};

}  // namespace engine

#pragma once

#include <memory>
#include <vector>

#include "engine/animation/Animator.h"

namespace engine {

// A graph as one animator runs it, from an activation to the next deactivation.
class AnimatorRun {
 public:
  AnimatorRun(Animator& animator, std::shared_ptr<const StateGraph> graph,
              std::shared_ptr<const BehaviourSet> behaviours);

  const StateGraph& Graph() const { return *_graph; }
  std::vector<float>& Values() { return _values; }
  float& Weight(int layer) { return _layers.at(static_cast<std::size_t>(layer)).Weight; }
  StateInfo Current(int layer) const { return Info(_layers.at(static_cast<std::size_t>(layer)).Now); }
  StateInfo Next(int layer) const { return Info(_layers.at(static_cast<std::size_t>(layer)).Next); }

  // Both take effect in the next step.
  void Jump(int layer, const StateGraph::State& state, float time);
  void Fade(int layer, const StateGraph::State& state, float partOfPresent);

  // False when a callback has ended this run.
  bool Step(float seconds);
  void ShowPose(const Rig& rig);
  // Nobody hears anything from here on.
  void End() { _over = true; }

 private:
  struct Playing {
    const StateGraph::State* State = nullptr;
    double Time = 0;    // 1 = the end
    double Called = 0;  // up to here the clip's methods were called
    bool Entered = false;
  };
  struct Layer {
    float Weight = 1;
    Playing Now;
    Playing Next;
    float Fade = 0;
    float Faded = 0;
    // What was asked for since the last step; a fade below zero = at once.
    Playing Wanted;
    float WantedFade = 0;
    Pose Shown;               // in the last step
    Pose Left;                // when the transition began
    std::vector<char> Moves;  // which bones
  };
  using Moment = void (StateBehaviour::*)(Animator&, const StateInfo&, int);

  static StateInfo Info(const Playing& playing);
  static Playing From(const StateGraph::State& state, double time);
  void StepLayer(int number, float seconds);
  void Advance(Playing& playing, float seconds);
  void CallMethods(Playing& playing);
  void ChangeAtOnce(int number, const Playing& to);
  void BeginTransition(int number, const Playing& to, float fade);
  void Leave(int number);
  const StateGraph::Transition* TakeTransition(const Playing& from);
  void Tell(Moment moment, int layer, const Playing& playing);
  // The share of each clip of a state.
  const std::vector<float>& Shares(const StateGraph::State& state);
  float Length(const StateGraph::State& state);

  Animator& _animator;
  std::shared_ptr<const StateGraph> _graph;
  std::shared_ptr<const BehaviourSet> _behaviours;
  std::vector<float> _values;
  std::vector<float> _blended;  // as blends see them: a flag fades
  std::vector<Layer> _layers;
  std::vector<float> _shares;
  Pose _pose;
  bool _over = false;
};

}  // namespace engine

/*
 * Plays a state graph for one animator: Step moves its layers on in time, and ShowPose turns what
 * they play into a pose for the rig. A layer holds its state in Now and, during a blend, the state
 * it goes to in Next, with times counted in lengths of the state, so that 1 is the end. Jump and
 * Fade only leave a wish, which goes before the graph's own transitions. Behaviours and clip
 * events may end the run in the midst of a step, so _over is asked again after them.
 */
#include "engine/animation/AnimatorRun.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "engine/core/Log.h"

namespace engine {

namespace {

// Seconds that a blend takes to follow a flag.
constexpr float FLAG_FADE = 0.15f;

}  // namespace

AnimatorRun::AnimatorRun(Animator& animator, std::shared_ptr<const StateGraph> graph,
                         std::shared_ptr<const BehaviourSet> behaviours)
    : _animator(animator),
      _graph(std::move(graph)),
      _behaviours(std::move(behaviours)),
      _layers(_graph->Layers().size()) {
  for (const StateGraph::Parameter& parameter : _graph->Parameters()) {
    _values.push_back(parameter.Default);
  }
  _blended = _values;
  for (std::size_t i = 0; i < _layers.size(); ++i) {
    const StateGraph::Layer& layer = _graph->Layers()[i];
    _layers[i].Weight = layer.Weight;
    // The entry state must exist, as the result of Find isn't checked. It is entered only in the
    // first step, so no behaviour is called while the run is being built.
    _layers[i].Now = From(*_graph->Find(static_cast<int>(i), layer.Entry), 0);
    _layers[i].Shown = Pose(_graph->Bones().Names().size());
  }
}

StateInfo AnimatorRun::Info(const Playing& playing) {
  if (playing.State == nullptr) {
    return {};
  }
  return {playing.State->NameHash, playing.State->PathHash, static_cast<float>(playing.Time), playing.State->Clips};
}

AnimatorRun::Playing AnimatorRun::From(const StateGraph::State& state, double time) {
  // A call that stands right at the start is due too.
  return {&state, time, time - 1e-6};
}

void AnimatorRun::Jump(int layer, const StateGraph::State& state, float time) {
  Layer& target = _layers.at(static_cast<std::size_t>(layer));
  target.Wanted = From(state, time);
  target.WantedFade = -1;
}

void AnimatorRun::Fade(int layer, const StateGraph::State& state, float partOfPresent) {
  Layer& target = _layers.at(static_cast<std::size_t>(layer));
  target.Wanted = From(state, 0);
  // A part of the present state's length: 0.25 of a state of 2 s fades for 0.5 s. Below zero would
  // mean at once, hence the floor.
  target.WantedFade = std::max(partOfPresent, 0.0f) * Length(*target.Now.State);
}

bool AnimatorRun::Step(float seconds) {
  for (std::size_t i = 0; i < _values.size(); ++i) {
    const bool fades = _graph->Parameters()[i].What == StateGraph::Parameter::Kind::Bool;
    const float reach = seconds / FLAG_FADE;
    // With a step of 0.03 s the reach is 0.2, so a flag that goes from 0 to 1 takes five steps.
    // Conditions read _values and see the change without this delay.
    _blended[i] = fades ? std::clamp(_values[i], _blended[i] - reach, _blended[i] + reach) : _values[i];
  }
  for (std::size_t i = 0; i < _layers.size() && !_over; ++i) {
    StepLayer(static_cast<int>(i), seconds);
  }
  return !_over;
}

// In each step a state hears exactly one of enter, update and exit.
void AnimatorRun::StepLayer(int number, float seconds) {
  Layer& layer = _layers[static_cast<std::size_t>(number)];
  Advance(layer.Now, seconds);
  Advance(layer.Next, seconds);
  if (_over) {
    return;
  }
  if (layer.Wanted.State != nullptr) {
    // Emptied before the change, so that a wish that a behaviour leaves in OnExit stays for the
    // next step.
    const Playing wanted = std::exchange(layer.Wanted, {});
    if (layer.WantedFade < 0) {
      ChangeAtOnce(number, wanted);
    } else {
      BeginTransition(number, wanted, layer.WantedFade);
    }
  } else if (const StateGraph::Transition* transition = TakeTransition(layer.Next.State ? layer.Next : layer.Now)) {
    BeginTransition(number, From(*_graph->Find(number, transition->To), 0), transition->Fade);
  } else if (layer.Next.State != nullptr) {
    layer.Faded += seconds;
    if (layer.Faded >= layer.Fade) {
      Leave(number);
    }
  }
  for (Playing* playing : {&layer.Now, &layer.Next}) {
    if (playing->State != nullptr && !_over) {
      Tell(std::exchange(playing->Entered, true) ? &StateBehaviour::OnUpdate : &StateBehaviour::OnEnter, number,
           *playing);
      CallMethods(*playing);
    }
  }
}

void AnimatorRun::Advance(Playing& playing, float seconds) {
  // What hasn't been shown yet starts where it is.
  if (playing.State == nullptr || !playing.Entered) {
    return;
  }
  const int speed = playing.State->Rule->SpeedParameter;
  const double step = seconds * (speed < 0 ? 1 : _values[static_cast<std::size_t>(speed)]) / Length(*playing.State);
  // 0.1 s of a state of 2 s is a step of 0.05. A length of 0 makes the division infinite or no
  // number, and then the state moves on by a whole length.
  playing.Time += std::isfinite(step) ? step : 1;
  if (!playing.State->Loops) {
    playing.Time = std::clamp(playing.Time, 0.0, 1.0);
  }
  CallMethods(playing);
}

void AnimatorRun::CallMethods(Playing& playing) {
  // Moved on even when nothing is called, so that calls passed over while FireEvents is off don't
  // come later. Playing backwards calls nothing.
  const double from = std::exchange(playing.Called, playing.Time);
  const StateGraph::State& state = *playing.State;
  if (from < playing.Time && _animator.FireEvents() && !state.Clips.empty() && !_over) {
    // Of blended clips only the strongest, so that a step sounds once.
    const std::vector<float>& shares = Shares(state);
    const auto strongest = std::max_element(shares.begin(), shares.end()) - shares.begin();
    const std::shared_ptr<AnimationClip> clip = state.Clips[static_cast<std::size_t>(strongest)];
    clip->FireEvents(_animator.Owner(), from * clip->Length(), playing.Time * clip->Length());
  }
}

void AnimatorRun::ChangeAtOnce(int number, const Playing& to) {
  Layer& layer = _layers[static_cast<std::size_t>(number)];
  if (layer.Next.State != nullptr) {
    Leave(number);
  }
  // Going to the state that already plays only sets its time: it hears neither OnExit nor OnEnter.
  if (layer.Now.State == to.State) {
    layer.Now.Time = to.Time;
    layer.Now.Called = to.Called;
  } else if (!_over) {
    layer.Next = to;
    Leave(number);
  }
}

void AnimatorRun::BeginTransition(int number, const Playing& to, float fade) {
  Layer& layer = _layers[static_cast<std::size_t>(number)];
  if (layer.Next.State != nullptr) {
    Leave(number);
  }
  layer.Next = to;
  layer.Fade = fade;
  layer.Faded = 0;
  // The blend starts from the pose last shown, so cutting short another blend causes no leap.
  layer.Left = layer.Shown;
}

void AnimatorRun::Leave(int number) {
  Layer& layer = _layers[static_cast<std::size_t>(number)];
  // A state replaced before its first step never heard OnEnter, so it hears no OnExit either.
  if (layer.Now.Entered) {
    Tell(&StateBehaviour::OnExit, number, layer.Now);
  }
  layer.Now = std::exchange(layer.Next, {});
}

const StateGraph::Transition* AnimatorRun::TakeTransition(const Playing& from) {
  for (const StateGraph::Transition& transition : from.State->Transitions) {
    const auto holds = [this](const StateGraph::Condition& condition) {
      const float value = _values[static_cast<std::size_t>(condition.Parameter)];
      return condition.Above ? value > condition.Limit : value < condition.Limit;
    };
    if ((transition.AtEnd && from.Time < 1) || !std::all_of(transition.When.begin(), transition.When.end(), holds)) {
      continue;
    }
    // Triggers are used up only by a transition that is taken. The layers share _values, so of two
    // layers that wait for the same trigger in one step, the one with the lower number gets it.
    for (const StateGraph::Condition& condition : transition.When) {
      const std::size_t number = static_cast<std::size_t>(condition.Parameter);
      if (_graph->Parameters()[number].What == StateGraph::Parameter::Kind::Trigger) {
        _values[number] = 0;
      }
    }
    return &transition;
  }
  return nullptr;
}

void AnimatorRun::Tell(Moment moment, int number, const Playing& playing) {
  const StateInfo info = Info(playing);
  for (const std::vector<int>* list :
       {&playing.State->Rule->Behaviours, &_graph->Layers()[static_cast<std::size_t>(number)].Behaviours}) {
    for (const int place : *list) {
      StateBehaviour* behaviour = (*_behaviours)[static_cast<std::size_t>(place)].get();
      if (behaviour != nullptr && !_over) {
        Guarded([&] { (behaviour->*moment)(_animator, info, number); });
      }
    }
  }
}

// Each clip counts by how far the parameters have gone towards it on the way from every other one.
const std::vector<float>& AnimatorRun::Shares(const StateGraph::State& state) {
  // The result lies in _shares and holds only until the next call, which Length may make too.
  _shares.assign(state.Clips.size(), 1);
  const std::vector<int>& parameters = state.Rule->BlendParameters;
  if (parameters.empty()) {
    return _shares;
  }
  std::array<float, 3> place{};
  for (std::size_t i = 0; i < parameters.size(); ++i) {
    place[i] = _blended[static_cast<std::size_t>(parameters[i])];
  }
  const Vec3 at(place[0], place[1], place[2]);
  float sum = 0;
  for (std::size_t i = 0; i < _shares.size(); ++i) {
    const Vec3 point = state.Points[i];
    for (std::size_t j = 0; j < _shares.size(); ++j) {
      if (const Vec3 offset = state.Points[j] - point; j != i) {
        // Clips at 0 and 1 with the parameter at 0.25 get 1 - 0.25 = 0.75 and 1 - 0.75 = 0.25. Two
        // clips at the same place give 0 / 0, which std::min passes over only because it is the
        // second argument.
        _shares[i] = std::min(_shares[i], 1 - Dot(at - point, offset) / offset.SquaredLength());
      }
    }
    _shares[i] = std::max(_shares[i], 0.0f);
    sum += _shares[i];
  }
  for (float& share : _shares) {
    share /= sum;
  }
  return _shares;
}

float AnimatorRun::Length(const StateGraph::State& state) {
  if (state.Clips.size() == 1) {
    return state.Clips.front()->Length();
  }
  // The mean of how fast the clips repeat: of the lengths, a long one that hardly counts would slow down all others.
  const std::vector<float>& shares = Shares(state);
  // Clips of 1 s and 3 s at half each give a rate of 0.5 + 0.167, so 1.5 s rather than 2. A state
  // without clips has a rate of 0 and lasts 1 s.
  float rate = 0;
  for (std::size_t i = 0; i < shares.size(); ++i) {
    rate += shares[i] / std::max(state.Clips[i]->Length(), 1e-3f);
  }
  return rate > 0 ? 1 / rate : 1;
}

void AnimatorRun::ShowPose(const Rig& rig) {
  _pose = rig.Rest();
  for (std::size_t i = 0; i < _layers.size(); ++i) {
    Layer& layer = _layers[i];
    layer.Shown.Clear();
    if (layer.Weight <= 0) {
      continue;
    }
    if (layer.Moves.empty()) {
      layer.Moves = rig.Below(_graph->Layers()[i].Mask);
    }
    const bool changes = layer.Next.State != nullptr;
    // A blend samples only the new state: the old one is the still pose in Left, though its time
    // and calls go on.
    const Playing& playing = changes ? layer.Next : layer.Now;
    const StateGraph::State& state = *playing.State;
    const std::vector<float>& shares = Shares(state);
    // A looping state at 2.25 shows a quarter of the clip; one that doesn't loop must keep 1 to
    // show its end.
    const float part = static_cast<float>(state.Loops ? playing.Time - std::floor(playing.Time) : playing.Time);
    for (std::size_t clip = 0; clip < state.Clips.size(); ++clip) {
      if (shares[clip] > 0) {
        layer.Shown.Add(*state.Clips[clip], state.Bones[clip], part * state.Clips[clip]->Length(), shares[clip],
                        rig.Rest());
      }
    }
    layer.Shown.Finish();
    if (changes) {
      layer.Shown.ComeFrom(layer.Left, layer.Fade > 0 ? layer.Faded / layer.Fade : 0);
    }
    _pose.Cover(layer.Shown, layer.Weight, layer.Moves);
  }
  rig.Apply(_pose);
}

}  // namespace engine

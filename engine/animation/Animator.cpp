/*
 * Steps the live animators once a frame: each advances its running graph, writes the pose to its
 * rig and then lets the jobs correct it. Questions about parameters, states and layers go through
 * Run(), which makes the running graph when first needed and gives null while the object is
 * inactive or has no graph, so callers check for null. Behaviours are kept apart from the run and
 * survive it until another graph is set. The rig is bound in the first step that shows a pose and
 * lasts until Rebind().
 */
#include "engine/animation/Animator.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "engine/animation/AnimationJob.h"
#include "engine/animation/AnimatorRun.h"
#include "engine/assets/Missing.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/json/Json.h"

namespace engine {

REGISTER(Animator)
REGISTER(StateBehaviour)

namespace {

std::vector<Ref<Animator>>& Live() {
  static std::vector<Ref<Animator>> animators;
  return animators;
}

const FrameHook animate(Frame::Stage::Animate, [] {
  // By index: a behaviour may activate others, which then take their first step in the same frame.
  for (std::size_t i = 0; i < Live().size(); ++i) {
    // A copy of the reference, since a step that enables another animator appends to the list and
    // may move its storage.
    if (const Ref<Animator> animator = Live()[i]) {
      animator->Step(Time::Frame());
    }
  }
  std::erase_if(Live(), [](const Ref<Animator>& animator) { return !animator; });
});

// Gives null for a class that is unknown or no StateBehaviour, with one warning for each class
// name. Fields that the description leaves out keep what the constructor gave them.
std::unique_ptr<StateBehaviour> MakeBehaviour(const StateGraph::Behaviour& description) {
  const ClassInfo* type = ClassInfo::Find(description.Class);
  std::unique_ptr<Managed> made(type == nullptr ? nullptr : type->New());
  if (dynamic_cast<StateBehaviour*>(made.get()) == nullptr) {
    static std::set<std::string> missing;
    if (missing.insert(description.Class).second) {
      Log::Warning("There is no state behaviour '" + description.Class + "'");
    }
    return nullptr;
  }
  for (const FieldInfo& field : type->Fields(*made)) {
    if (const JsonNode value = description.Fields[field.Name]; !value.IsNull()) {
      Json::ReadNode(value, *field.Type, field.Of(type->Memory(*made)));
    }
  }
  return std::unique_ptr<StateBehaviour>(static_cast<StateBehaviour*>(made.release()));
}

}  // namespace

bool StateInfo::Is(std::string_view name) const {
  const int hash = HashOfName(name);
  return NameHash != 0 && (hash == NameHash || hash == PathHash);
}

Animator::Animator() = default;
Animator::~Animator() = default;

void Animator::SetGraph(const Ref<AnimatorGraph>& graph) {
  _graph = graph;
  // Must go before Rebind(), whose Run() would otherwise give the old graph's behaviours to the
  // new run.
  _behaviours = nullptr;
  Rebind();
}

void Animator::Rebind() {
  // The new rig takes the present pose for that of rest.
  if (_rig != nullptr) {
    _rig->Apply(_rig->Rest());
    _rig = nullptr;
  }
  Forget();
  Run();
}

void Animator::Forget() {
  if (_run != nullptr) {
    // Step() holds a share of the run while stepping, so letting go here need not destroy it;
    // End() is called outright.
    _run->End();
    _run = nullptr;
  }
}

const std::shared_ptr<const BehaviourSet>& Animator::AllBehaviours() const {
  if (_behaviours == nullptr && _graph) {
    auto behaviours = std::make_shared<BehaviourSet>();
    for (const StateGraph::Behaviour& description : _graph->Content()->Behaviours()) {
      // A null is kept as well: states and layers refer to behaviours by their number in this
      // list.
      behaviours->push_back(MakeBehaviour(description));
    }
    _behaviours = std::move(behaviours);
  }
  return _behaviours;
}

AnimatorRun* Animator::Run() const {
  if (_run == nullptr && _graph && HasOwner() && Owner().ActiveInHierarchy()) {
    _run = std::make_shared<AnimatorRun>(const_cast<Animator&>(*this), _graph->Content(), AllBehaviours());
  }
  return _run.get();
}

void Animator::OnEnabled() {
  Object::OnDeactivating().Remove(this, &Animator::ForgetWhileDisabled);
  // If only the component was disabled, the run still exists and goes on where it stood; after a
  // deactivation this starts a new one.
  Run();
  Live().push_back(Ref<Animator>(this));
}

void Animator::OnDisabled() {
  // Emptied and not erased, because the frame hook may be walking the list by index; it removes
  // the gaps after its loop.
  std::replace(Live().begin(), Live().end(), Ref<Animator>(this), Ref<Animator>());
  if (!Owner().ActiveInHierarchy()) {
    Forget();
  } else {
    // The run is kept, but the object may still be deactivated while this component is disabled,
    // and then the state has to be forgotten too.
    Object::OnDeactivating().Add(this, &Animator::ForgetWhileDisabled);
  }
}

void Animator::ForgetWhileDisabled(Object& inactive) {
  if (Owner().IsChildOf(inactive)) {
    Forget();
  }
}

float* Animator::Value(std::string_view name) const {
  AnimatorRun* run = Run();
  const int number = run == nullptr ? -1 : run->Graph().FindParameter(name);
  if (run != nullptr && number < 0) {
    Log::Warning("The animator of '" + Name() + "' has no parameter '" + std::string(name) + "'", this);
    Missing::Report("animator parameter", std::string(name) + " of " + Name());
  }
  return number < 0 ? nullptr : &run->Values()[static_cast<std::size_t>(number)];
}

void Animator::SetFloat(std::string_view name, float value) {
  if (float* place = Value(name)) {
    *place = value;
  }
}

void Animator::SetFloat(std::string_view name, float value, float damping, float step) {
  if (float* place = Value(name)) {
    // A step as long as the damping covers 1 - e^-4, about 0.98 of the way, and a quarter of that
    // 1 - e^-1, about 0.63. Two half steps leave e^-2 each, together the same e^-4, so the frame
    // rate doesn't matter. Without damping the value is set outright.
    constexpr float NEARLY_ALL = 4;  // time constants, which leave a fiftieth of the way
    *place += (value - *place) * (damping > 0 ? 1 - std::exp(-NEARLY_ALL * step / damping) : 1);
  }
}

float Animator::GetFloat(std::string_view name) const {
  const float* place = Value(name);
  return place == nullptr ? 0 : *place;
}

const StateGraph::State* Animator::FindState(int hash, int& layer) const {
  const AnimatorRun* run = Run();
  if (run == nullptr) {
    return nullptr;
  }
  const int count = static_cast<int>(run->Graph().Layers().size());
  // With three layers, -1 searches 0 to 2, 1 searches only itself, and 5 searches none and ends in
  // the warning.
  for (int i = std::max(layer, 0); i < (layer < 0 ? count : std::min(layer + 1, count)); ++i) {
    if (const StateGraph::State* state = run->Graph().Find(i, hash)) {
      layer = i;
      return state;
    }
  }
  Log::Warning("The animator of '" + Name() + "' has no state '" + NameOfHash(hash) + "'", this);
  Missing::Report("animator state", NameOfHash(hash) + " of " + Name());
  return nullptr;
}

void Animator::Play(int stateHash, int layer, float time) {
  if (const StateGraph::State* state = FindState(stateHash, layer)) {
    _run->Jump(layer, *state, time);
  }
}

void Animator::CrossFade(std::string_view name, float length, int layer) {
  if (const StateGraph::State* state = FindState(Hash(name), layer)) {
    _run->Fade(layer, *state, length);
  }
}

float Animator::LayerWeight(int layer) const {
  AnimatorRun* run = Run();
  return run == nullptr ? 0 : run->Weight(layer);
}

void Animator::SetLayerWeight(int layer, float weight) {
  if (AnimatorRun* run = Run()) {
    run->Weight(layer) = std::clamp(weight, 0.0f, 1.0f);
  }
}

StateInfo Animator::Current(int layer) const {
  const AnimatorRun* run = Run();
  return run == nullptr ? StateInfo() : run->Current(layer);
}

StateInfo Animator::Next(int layer) const {
  const AnimatorRun* run = Run();
  return run == nullptr ? StateInfo() : run->Next(layer);
}

void Animator::Step(float seconds) {
  Run();
  // This share keeps the run alive if something called during the step forgets it or sets another
  // graph.
  if (const std::shared_ptr<AnimatorRun> run = _run) {
    if (!run->Step(seconds * _speed)) {
      return;
    }
    if (_rig == nullptr) {
      _rig = std::make_unique<Rig>();
      _rig->Bind(Owner(), run->Graph().Bones());
    }
    run->ShowPose(*_rig);
  }
  // Jobs get the unscaled seconds, as the speed applies to the graph alone. Without a run they
  // still work, on the pose as it stands.
  SampledPose stream(seconds);
  for (std::size_t i = 0; i < _jobs.size(); ++i) {
    if (const Ref<AnimationJobBase> job = _jobs[i]) {
      Guarded([&] { job->Run(stream); });
    }
  }
  std::erase_if(_jobs, [](const Ref<AnimationJobBase>& job) { return !job; });
}

AnimationJobBase::AnimationJobBase(const Ref<Animator>& animator) {
  // The animator doesn't own the job: once the job is freed its entry is empty, and the next
  // Step() that reaches its end drops it.
  animator->_jobs.push_back(Ref<AnimationJobBase>(this));
}

}  // namespace engine

/*
 * Runs the layers of one bot's mind and stores the parameters through which handlers and links
 * communicate. Each layer receives this controller when it is updated, so all of them share one
 * set of parameters, found by name and kind together. LoadController gives out a copy of the
 * controller in the asset, which keeps the values of one bot apart from those of another.
 * AIController adds the methods that change the lists of layers and parameters.
 */
#include "battle/bots/state_machine/RuntimeAIController.h"

#include "battle/bots/state_machine/AIControllerAsset.h"
#include "engine/assets/Assets.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"

namespace BattlePlayerAI {

using Parameter = AIStateMachineParameter;
using engine::Log;

std::shared_ptr<RuntimeAIController> RuntimeAIController::LoadController(const std::string& path) {
  const engine::Ref<AIControllerAsset> asset = engine::Assets::Load<AIControllerAsset>(path);
  if (!asset) {
    Log::Error("[RuntimeAIController.LoadController] There is no state machine " + path);
    return nullptr;
  }
  return asset->Controller().DoInstance();
}

void RuntimeAIController::Initialize() {
  for (AIStateMachineLayer& layer : _layers) {
    layer.Initialize();
  }
}

void RuntimeAIController::Reset() {
  for (Parameter& parameter : _parameters) {
    // Only name and type are carried over, and the values fall back to their defaults. The element
    // stays in place, so pointers from GetParameter remain valid; OnParameterValueChanged isn't
    // raised.
    parameter = {parameter.Name, parameter.Type};
  }
  for (AIStateMachineLayer& layer : _layers) {
    layer.Reset();
  }
}

void RuntimeAIController::UpdateStateMachine() {
  // The order matters: what layer 0 writes is seen by layer 1 in the same call, and a trigger that
  // layer 0 uses up is gone for layer 1.
  for (AIStateMachineLayer& layer : _layers) {
    if (layer.IsEnable) {
      layer.UpdateLayer(*this);
    }
  }
}

// ---- layers

AIStateMachineLayer* RuntimeAIController::Layer(int index) {
  return HasLayer(index) ? &_layers[index] : nullptr;
}

void RuntimeAIController::AddLayerHandler(int index, std::shared_ptr<IAIStateBehaviour> handler) {
  if (AIStateMachineLayer* layer = Layer(index)) {
    layer->AddHandler(std::move(handler));
  }
}

void RuntimeAIController::RemoveLayerHandler(int index, const std::shared_ptr<IAIStateBehaviour>& handler) {
  if (AIStateMachineLayer* layer = Layer(index)) {
    layer->RemoveHandler(handler);
  }
}

void RuntimeAIController::SetLayerState(int index, bool enabled) {
  if (AIStateMachineLayer* layer = Layer(index)) {
    const bool before = std::exchange(layer->IsEnable, enabled);
    // Raised even when nothing changes: enabling an enabled layer reports true and true.
    OnLayerActiveStateChanged(layer->Name, before, enabled);
  }
}

int RuntimeAIController::LayerNameToIndex(const std::string& name) const {
  const auto found = std::ranges::find(_layers, name, &AIStateMachineLayer::Name);
  return found == _layers.end() ? -1 : static_cast<int>(found - _layers.begin());
}

bool RuntimeAIController::IsStateExist(const std::string& name) const {
  return std::ranges::any_of(_layers, [&name](const AIStateMachineLayer& layer) { return layer.IsStateExist(name); });
}

void RuntimeAIController::ForceState(const std::string& name) {
  // none_of stops at the first layer whose ForceState succeeds, which leaves a state of the same
  // name in a later layer alone. An algorithm that visits every layer would move them all.
  if (std::ranges::none_of(_layers, [&name](AIStateMachineLayer& layer) { return layer.ForceState(name); })) {
    Log::Error("Forced state does not exist Name:" + name);
  }
}

// ---- parameters

Parameter* RuntimeAIController::GetParameter(std::string_view name, AIParameterKind kind) {
  for (Parameter& parameter : _parameters) {
    if (parameter.Type == kind && parameter.Name == name) {
      return &parameter;
    }
  }
  return nullptr;
}

template <class T>
void RuntimeAIController::Set(std::string_view name, AIParameterKind kind, T Parameter::* field, T value) {
  Parameter* parameter = GetParameter(name, kind);
  // The exchange has to stay left of the ||, because it does the write; with the kind tested
  // first, a trigger would never be set. Writing 3 over 3 raises no event, but each SetTrigger on
  // a declared trigger does.
  if (parameter != nullptr && (std::exchange(parameter->*field, value) != value || kind == AIParameterKind::Trigger)) {
    OnParameterValueChanged(parameter->Name, kind);
  }
}

template <class T>
T RuntimeAIController::Get(std::string_view name, AIParameterKind kind, T Parameter::* field, T ifMissing) {
  const Parameter* parameter = GetParameter(name, kind);
  if (parameter == nullptr) {
    Log::Warning(Format("{0} parameter with name {1} does not exist ", kind, std::string(name)));
    return ifMissing;
  }
  return parameter->*field;
}

void RuntimeAIController::SetBool(std::string_view name, bool value) {
  Set(name, AIParameterKind::Bool, &Parameter::BoolValue, value);
}

void RuntimeAIController::SetFloat(std::string_view name, float value) {
  Set(name, AIParameterKind::Float, &Parameter::FloatValue, value);
}

void RuntimeAIController::SetInt(std::string_view name, int value) {
  Set(name, AIParameterKind::Int, &Parameter::IntValue, value);
}

void RuntimeAIController::SetTrigger(std::string_view name) {
  Set(name, AIParameterKind::Trigger, &Parameter::BoolValue, true);
}

void RuntimeAIController::ResetTrigger(std::string_view name) {
  if (Parameter* trigger = GetParameter(name, AIParameterKind::Trigger)) {
    trigger->BoolValue = false;
  }
}

bool RuntimeAIController::GetBool(std::string_view name) {
  // A Bool wins over a trigger of the same name. Reading a trigger clears it: after one SetTrigger
  // the first call gives true, the second false. The last line is reached only when neither
  // exists, and is there for its warning.
  if (const Parameter* flag = GetParameter(name, AIParameterKind::Bool)) {
    return flag->BoolValue;
  }
  if (Parameter* trigger = GetParameter(name, AIParameterKind::Trigger)) {
    return std::exchange(trigger->BoolValue, false);
  }
  return Get(name, AIParameterKind::Bool, &Parameter::BoolValue, false);
}

float RuntimeAIController::GetFloat(std::string_view name) {
  return Get(name, AIParameterKind::Float, &Parameter::FloatValue, -1.0f);
}

int RuntimeAIController::GetInt(std::string_view name) {
  return Get(name, AIParameterKind::Int, &Parameter::IntValue, -1);
}

// ---- building one

void AIController::RemoveLayer(const std::string& name) {
  if (const int index = LayerNameToIndex(name); index >= 0) {
    // Later layers move down by one: once layer 1 of three is removed, the former layer 2 has
    // index 1, and an index kept elsewhere is out of date.
    _layers.erase(_layers.begin() + index);
  }
}

Parameter& AIController::AddParameter(const std::string& name, AIParameterKind kind) {
  Parameter& parameter = _parameters.emplace_back(Parameter{name, kind});
  // Listeners run before the caller can write through the returned reference, so they find the new
  // parameter with its defaults.
  OnParameterChanged();
  return parameter;
}

void AIController::RemoveParameter(const std::string& name, AIParameterKind kind) {
  const auto found =
      std::ranges::find_if(_parameters, [&](const Parameter& own) { return own.Name == name && own.Type == kind; });
  if (found != _parameters.end()) {
    _parameters.erase(found);
    OnParameterChanged();
  }
}

bool AIController::IsValidParameterName(const std::string& name) const {
  // Stricter than GetParameter: the name counts as taken whatever its kind.
  return std::ranges::find(_parameters, name, &Parameter::Name) == _parameters.end();
}

void AIController::ValidateParameterNameForThisController(std::string& name) const {
  name = UniqueName(name, " ", [this](const std::string& tried) { return !IsValidParameterName(tried); });
}

}  // namespace BattlePlayerAI

#pragma once

#include <deque>

#include "battle/bots/state_machine/AIStateMachineLayer.h"

namespace BattlePlayerAI {

// A value that handlers write and links test. A trigger is a flag that its test clears.
struct AIStateMachineParameter {
  std::string Name;
  AIParameterKind Type = AIParameterKind::Bool;
  float FloatValue = 0;
  int IntValue = 0;
  bool BoolValue = false;
};

// The mind of one bot: its layers and its parameters. An index out of range and the write of a parameter that isn't
// declared are ignored.
class RuntimeAIController {
 public:
  engine::Event<const std::string&, AIParameterKind> OnParameterValueChanged;
  // The layer's name, whether it was enabled, and whether it is.
  engine::Event<const std::string&, bool, bool> OnLayerActiveStateChanged;

  // None, and logged, when there is no such asset.
  static std::shared_ptr<RuntimeAIController> LoadController(const std::string& path);
  // With places and values of its own, on the same graphs.
  std::shared_ptr<RuntimeAIController> DoInstance() const { return std::make_shared<RuntimeAIController>(*this); }

  // Handlers are added afterwards.
  void Initialize();
  // All values to zero, all layers to their default state. The handlers aren't told.
  void Reset();
  void UpdateStateMachine();

  // ---- layers
  const std::deque<AIStateMachineLayer>& Layers() const { return _layers; }
  int LayersCount() const { return static_cast<int>(_layers.size()); }
  // None out of range.
  AIStateMachineLayer* Layer(int index);
  void AddLayerHandler(int index, std::shared_ptr<IAIStateBehaviour> handler);
  void SetLayerState(int index, bool enabled);
  // -1 when absent.
  int LayerNameToIndex(const std::string& name) const;
  RuntimeLayerPlaybackInfo GetLayerStateInfo(int index) const { return _layers.at(index).GetLayerRuntimeInfo(); }

  bool IsStateExist(const std::string& name) const;
  // On the first layer that has it. The handlers aren't told.
  void ForceState(const std::string& name);
  bool ForceState(const std::string& name, int index) { return HasLayer(index) && _layers[index].ForceState(name); }

  // ---- parameters; the read of one that isn't declared logs, and gives false or -1
  const std::deque<AIStateMachineParameter>& Parameters() const { return _parameters; }
  AIStateMachineParameter* GetParameter(std::string_view name, AIParameterKind kind);
  void SetBool(std::string_view name, bool value);
  void SetFloat(std::string_view name, float value);
  void SetInt(std::string_view name, int value);
  void SetTrigger(std::string_view name);
  void ResetTrigger(std::string_view name);
  // Also of a trigger, which it uses up.
  bool GetBool(std::string_view name);
  float GetFloat(std::string_view name);
  int GetInt(std::string_view name);

  // ---- nothing in the game calls these
  bool IsLayerInitialized(int index) const { return HasLayer(index) && _layers[index].IsInitialized(); }
  void RemoveLayerHandler(int index, const std::shared_ptr<IAIStateBehaviour>& handler);
  std::string LayerIndexToName(int index) const { return HasLayer(index) ? _layers[index].Name : ""; }
  int ParametersCount() const { return static_cast<int>(_parameters.size()); }

 protected:
  std::deque<AIStateMachineLayer> _layers;
  std::deque<AIStateMachineParameter> _parameters;

 private:
  bool HasLayer(int index) const { return index >= 0 && index < LayersCount(); }
  template <class T>
  void Set(std::string_view name, AIParameterKind kind, T AIStateMachineParameter::* field, T value);
  template <class T>
  T Get(std::string_view name, AIParameterKind kind, T AIStateMachineParameter::* field, T ifMissing);
};

// One that can be built and changed.
class AIController : public RuntimeAIController {
 public:
  engine::Event<> OnParameterChanged;

  bool IsExecute() const { return std::ranges::any_of(_layers, &AIStateMachineLayer::IsExecute); }

  AIStateMachineLayer& AddLayer(const std::string& name) { return _layers.emplace_back(name); }
  void RemoveLayer(const std::string& name);
  bool IsLayerExist(const std::string& name) const { return LayerNameToIndex(name) >= 0; }

  AIStateMachineParameter& AddParameter(const std::string& name, AIParameterKind kind);
  void RemoveParameter(const std::string& name, AIParameterKind kind);
  // No parameter has it.
  bool IsValidParameterName(const std::string& name) const;
  // Gives a name that is taken a number.
  void ValidateParameterNameForThisController(std::string& name) const;
};

}  // namespace BattlePlayerAI

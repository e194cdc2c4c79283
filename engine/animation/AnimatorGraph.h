#pragma once

#include <deque>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/animation/AnimationClip.h"
#include "engine/animation/Rig.h"

namespace engine {

// A number for a name, the same in every run.
int HashOfName(std::string_view name);
// The same. A graph then finds the state by it, also when the name stands in no file because a * stood for it.
int RememberName(std::string_view name);
// "" when nobody has remembered it.
std::string NameOfHash(int hash);

// The states of an animator and the ways between them, as its animators share them: it outlives the asset.
class StateGraph {
 public:
  struct Parameter {
    enum class Kind { Float, Bool, Trigger };
    std::string Name;
    Kind What = Kind::Float;
    float Default = 0;
  };

  struct Condition {
    int Parameter = 0;
    bool Above = true;
    float Limit = 0.5f;
  };
  struct Transition {
    std::string To;
    std::vector<Condition> When;
    bool AtEnd = false;
    float Fade = 0;  // seconds
  };

  // What is said of a state in a file. Its name may hold a *.
  struct StateRule {
    std::string Name;
    int SpeedParameter = -1;
    bool Hold = false;
    std::vector<int> BlendParameters;
    std::vector<std::pair<std::string, Vec3>> Clips;
    std::vector<int> Behaviours;  // numbers in the graph's list
  };
  struct State {
    const StateRule* Rule = nullptr;
    int NameHash = 0;
    int PathHash = 0;
    bool Loops = true;
    std::vector<std::shared_ptr<AnimationClip>> Clips;
    std::vector<std::vector<int>> Bones;  // for each clip, those of its tracks
    std::vector<Vec3> Points;             // for each clip, its place among the blend parameters
    std::vector<Transition> Transitions;  // the first whose conditions hold is taken
  };
  struct TransitionRule {
    std::vector<std::string> From;  // empty = any
    Transition Goal;
  };
  struct Layer {
    std::string Name;
    float Weight = 1;
    std::vector<std::string> Mask;
    std::string Entry;
    std::string Rest;
    std::deque<StateRule> States;
    std::vector<TransitionRule> Transitions;
    std::vector<int> Behaviours;
  };
  struct Behaviour {
    std::string Class;
    JsonNode Fields;
  };

  const std::vector<Parameter>& Parameters() const { return _parameters; }
  // -1 when absent.
  int FindParameter(std::string_view name) const;
  const std::vector<Layer>& Layers() const { return _layers; }
  const std::vector<Behaviour>& Behaviours() const { return _behaviours; }
  const BoneTable& Bones() const { return _bones; }
  // None when the layer has no such state.
  const State* Find(int layer, int nameHash) const;
  const State* Find(int layer, std::string_view name) const { return Find(layer, RememberName(name)); }

 private:
  friend class GraphReader;
  const State* Make(std::size_t layer, const std::string& name) const;
  std::shared_ptr<AnimationClip> FindClip(std::string_view name) const;

  std::vector<Parameter> _parameters;
  std::vector<Layer> _layers;
  std::vector<Behaviour> _behaviours;
  std::vector<std::shared_ptr<AnimationClip>> _clips;
  mutable BoneTable _bones;
  // States are made when they are first asked for, since a * stands for any name.
  mutable std::deque<State> _states;
  mutable std::vector<std::unordered_map<int, const State*>> _found;  // for each layer
};

// A graph as a file "*.graph", which may build on another one:
//
//   {"like": "Animations/FirstLookWeapon", "clips": ["Animations/Pistol"],
//    "parameters": {"Shot": "trigger", "Aiming": false, "Speed": 0},
//    "layers": [{"name": "Base", "weight": 1, "bones": ["Spine"], "entry": "Get", "rest": "Idle",
//      "states": {"Get": {"speed": "GetSpeed", "behaviours": {"BaseStateHandler": {"StateName": "Get"}}}, "Idle": {},
//                 "Move": {"blend": ["DeltaX", "DeltaZ"], "clips": {"Stand": [0, 0], "Walk": [0, 1]}}},
//      "ways": [["Idle", "Move", "Speed>0.5 !Aiming", 0.2], ["any", "Shot", "Shot"]]}]}
//
// Rules that keep the files short:
// - A state plays the clip of its own name unless it names others; [] = none.
// - A state whose clip doesn't loop goes to the layer's "rest" at the clip's end, unless a way of its own takes it
//   elsewhere at the "end".
// - The first way whose conditions hold is taken; those of a file come before those of the graph that it builds on. It
//   doesn't wait for the end of a blend, so a clip's calls that others rely on stand at its beginning.
// - "any" = from every state but those with "hold", which only their own ways leave.
// - A * stands for any text: "*.Idle" is the state of "Rifle.Idle" and of "Knife.Idle". Of several names that fit, the
//   longest counts, for clips too. In the goal of a way it stands for the beginning of the state's name: "*.Idle" is
//   "Rifle.Idle" from "Rifle.Shot".
// - A blend weighs clips by how near the parameters are to their places; it follows a flag within 0.15 s.
// - A layer moves only the bones named in "bones" and those below them; without the list, all.
class AnimatorGraph : public Asset {
 public:
  // Throws ParseError for a graph that can't be played.
  static std::unique_ptr<AnimatorGraph> Read(std::string_view json);
  const std::shared_ptr<const StateGraph>& Content() const { return _content; }

 private:
  std::shared_ptr<const StateGraph> _content;

  COMPONENT(AnimatorGraph, Asset)
  FIELDS()
};

}  // namespace engine

/*
 * Turns a JSON mind into a controller with layers, states and links. The chain of files is
 * collected first and then walked twice: from the base up to declare parameters and layers, then
 * from the file itself down to the base to add entries and ways. The first walk has to be finished
 * before the second, because conditions are checked against the declared parameters and ways go
 * into layers that exist. The loader calls this for an asset file and then warns of states that
 * nothing leaves.
 */
#include "battle/bots/state_machine/AIControllerAsset.h"

#include <sstream>

#include "engine/assets/Assets.h"
#include "engine/assets/KnownKeys.h"
#include "engine/core/Log.h"
#include "engine/json/Node.h"

namespace BattlePlayerAI {

REGISTER(AIControllerAsset)

namespace {

using engine::JsonNode;
using engine::ParseError;

constexpr const char* EXTENSION = ".mind";
constexpr std::size_t MOST_FILES = 8;

std::vector<std::string> WordsOf(const JsonNode& text) {
  // Null gives no words, so a way without conditions yields a link that holds at once.
  std::istringstream words(text.IsNull() ? "" : text.ToText());
  return {std::istream_iterator<std::string>(words), {}};
}

// The file itself, then those that it builds on.
std::vector<JsonNode> FilesOf(std::string_view json) {
  std::vector<JsonNode> files{JsonNode::Parse(json)};
  while (files.back().Has("like")) {
    const std::string path = files.back()["like"].ToText();
    const std::unique_ptr<engine::AssetFile> base = engine::Assets::Read(path, EXTENSION);
    // The limit counts the first file too. It also ends a chain that leads back to itself, which
    // would otherwise be read forever.
    if (base == nullptr || files.size() == MOST_FILES) {
      throw ParseError("It can't build on " + path);
    }
    files.push_back(JsonNode::Parse(base->Bytes));
  }
  return files;
}

void ReadParameters(const JsonNode& kinds, AIController& controller) {
  for (const auto& [kindName, names] : kinds.Members()) {
    const std::optional<AIParameterKind> kind = engine::Parse<AIParameterKind>(kindName);
    if (!kind) {
      throw ParseError("There are no parameters of the kind " + kindName);
    }
    for (const std::string& name : WordsOf(names)) {
      controller.AddParameter(name, *kind);
    }
  }
}

AILinkCondition ReadCondition(const std::string& word, AIController& controller) {
  struct Comparison {
    std::string_view Sign;
    AILinkConditionMode Mode;
    AIParameterKind Kind;
  };
  // The sign fixes the parameter's kind as well as the comparison, so "Distance=20" is refused
  // when Distance is a Float.
  static constexpr Comparison COMPARISONS[] = {{"!=", AILinkConditionMode::NotEqual, AIParameterKind::Int},
                                               {"=", AILinkConditionMode::Equals, AIParameterKind::Int},
                                               {">", AILinkConditionMode::Greater, AIParameterKind::Float},
                                               {"<", AILinkConditionMode::Less, AIParameterKind::Float}};
  for (const auto& [sign, mode, kind] : COMPARISONS) {
    const std::size_t at = word.find(sign);
    // A sign counts only when a parameter of its kind stands before it; else the next one is
    // tried, and at last the word is taken as a flag. "WeaponType!=1" is cut at 10, which gives
    // the name WeaponType and, from 12 on, the threshold 1.
    if (at != std::string::npos && controller.GetParameter(word.substr(0, at), kind) != nullptr) {
      return {word.substr(0, at), mode, JsonNode::Parse(word.substr(at + sign.size())).ToFloat()};
    }
  }
  // Flags have no threshold: "!Roam" becomes IfNot on Roam. Bools and triggers are written alike.
  const bool isNegated = word.starts_with('!');
  const std::string name = word.substr(isNegated ? 1 : 0);
  if (controller.GetParameter(name, AIParameterKind::Bool) == nullptr &&
      controller.GetParameter(name, AIParameterKind::Trigger) == nullptr) {
    throw ParseError("No parameter fits the condition " + word);
  }
  return {name, isNegated ? AILinkConditionMode::IfNot : AILinkConditionMode::If};
}

AIState& StateOf(AIStateMachine& machine, const std::string& name) {
  // The search comes first because AddState would give a taken name a number, and a second mention
  // of "Roam" would become a separate state.
  AIState* known = machine.FindState(IdOfName(name));
  return known != nullptr ? *known : machine.AddState(name);
}

void ReadLayer(const JsonNode& layer, AIController& controller) {
  engine::ExpectOnly({"name", "entry", "ways"}, layer);
  AIStateMachine& machine = controller.Layer(controller.LayerNameToIndex(layer["name"].ToText()))->LayerStateMachine();
  // The file on top is read before its base, so the first entry found is kept and a base can't
  // replace it.
  if (layer.Has("entry") && machine.DefaultState == nullptr) {
    machine.DefaultState = &StateOf(machine, layer["entry"].ToText());
  }
  for (const JsonNode& way : layer["ways"].Items()) {
    // The link keeps the state's address. States live in a list, so those that later ways add
    // don't move it.
    AILink link{.DestinationState = &StateOf(machine, way[1].ToText())};
    for (const std::string& word : WordsOf(way[2])) {
      link.AddCondition(ReadCondition(word, controller));
    }
    // Each state named gets its own copy of the link: "Roam Camping" makes two. Appending keeps
    // the order of the file, which is the order in which links are tested.
    for (const std::string& from : WordsOf(way[0])) {
      (from == "any" ? machine.AnyStateLinks : StateOf(machine, from).Links).push_back(link);
    }
  }
}

// A misspelt name is a state, too, and holds a bot until it dies.
void TellOfDeadEnds(const AIController& controller, const std::string& file) {
  for (const AIStateMachineLayer& layer : controller.Layers()) {
    for (const AIState& state : layer.LayerStateMachine().States()) {
      // Links from "any" aren't looked at, so a state that is left only through them is told of as
      // well.
      if (state.Links.empty()) {
        engine::Log::Warning(file + ": no way leaves the state " + state.Name() + " of the layer " + layer.Name);
      }
    }
  }
}

const engine::AssetLoader<AIControllerAsset> loader(EXTENSION, [](const engine::AssetFile& file) {
  std::unique_ptr<AIControllerAsset> asset = AIControllerAsset::Read(file.Bytes);
  TellOfDeadEnds(asset->Controller(), file.FullPath);
  return asset;
});

}  // namespace

std::unique_ptr<AIControllerAsset> AIControllerAsset::Read(std::string_view json) {
  auto asset = std::make_unique<AIControllerAsset>();
  AIController& controller = asset->_controller;
  const std::vector<JsonNode> files = FilesOf(json);
  for (auto file = files.rbegin(); file != files.rend(); ++file) {
    ReadParameters((*file)["parameters"], controller);
    for (const JsonNode& layer : (*file)["layers"].Items()) {
      // A layer that several files name is added once, and the ways of them all are gathered in
      // it.
      if (const std::string name = layer["name"].ToText(); !controller.IsLayerExist(name)) {
        controller.AddLayer(name);
      }
    }
  }
  for (const JsonNode& file : files) {
    engine::ExpectOnly({"like", "parameters", "layers"}, file);
    for (const JsonNode& layer : file["layers"].Items()) {
      ReadLayer(layer, controller);
    }
  }
  // Checked only after all files are read, as the entry may come from any file of the chain.
  for (const AIStateMachineLayer& layer : controller.Layers()) {
    if (layer.LayerStateMachine().DefaultState == nullptr) {
      throw ParseError("The layer " + layer.Name + " has no entry");
    }
  }
  return asset;
}

}  // namespace BattlePlayerAI

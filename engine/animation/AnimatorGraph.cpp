/*
 * Reads a graph of states from JSON into rules and makes the states themselves from these.
 * GraphReader takes in the base graphs before the file that builds on them; its Finish() then
 * makes the states without a * and checks the names that layers and transitions use. A state that
 * comes from a rule with a * is made by StateGraph::Find() when its hash is first asked for, and
 * is kept from then on. Hashes lead back to names through a table that all graphs share, so a name
 * must have passed through RememberName() before its hash can bring forth a state.
 */
#include "engine/animation/AnimatorGraph.h"

#include <algorithm>

#include "engine/assets/Assets.h"
#include "engine/assets/FieldReader.h"
#include "engine/assets/KnownKeys.h"
#include "engine/core/Log.h"

namespace engine {

REGISTER(AnimatorGraph)

namespace {

std::unordered_map<int, std::string>& KnownNames() {
  static std::unordered_map<int, std::string> names;
  return names;
}

// The * stands for at least one letter, which the comparison of sizes ensures: "FL_*.Shot" has
// nine letters, so "FL_.Shot" with eight doesn't fit and "FL_A.Shot" does. It also keeps beginning
// and end from sharing letters of a short name. Only the first * counts.
bool Fits(std::string_view name, std::string_view pattern) {
  const std::size_t star = pattern.find('*');
  return star == std::string_view::npos ? name == pattern
                                        : name.size() >= pattern.size() && name.starts_with(pattern.substr(0, star)) &&
                                              name.ends_with(pattern.substr(star + 1));
}

void FillStar(std::string& name, const std::string& star) {
  if (const std::size_t place = name.find('*'); place != std::string::npos) {
    name.replace(place, 1, star);
  }
}

bool HasStar(std::string_view name) {
  return name.find('*') != std::string_view::npos;
}

}  // namespace

int HashOfName(std::string_view name) {
  std::uint32_t hash = 2166136261u;
  for (const char letter : name) {
    // FNV-1a; the product wraps around by intent of the algorithm. Without the cast, letters
    // beyond ASCII would be extended by their sign where char is signed and give other hashes
    // there.
    hash = (hash ^ static_cast<unsigned char>(letter)) * 16777619u;
  }
  return static_cast<int>(hash);
}

int RememberName(std::string_view name) {
  const int hash = HashOfName(name);
  // The first name stays if another one has the same hash.
  KnownNames().try_emplace(hash, name);
  return hash;
}

std::string NameOfHash(int hash) {
  const auto found = KnownNames().find(hash);
  // Empty for a hash that was never remembered, which Find() takes as a sign that it can't make
  // the state yet.
  return found == KnownNames().end() ? "" : found->second;
}

int StateGraph::FindParameter(std::string_view name) const {
  const auto found = std::find_if(_parameters.begin(), _parameters.end(),
                                  [name](const Parameter& parameter) { return parameter.Name == name; });
  return found == _parameters.end() ? -1 : static_cast<int>(found - _parameters.begin());
}

const StateGraph::State* StateGraph::Find(int layer, int nameHash) const {
  // A negative layer becomes a huge number here and fails the check below like one that is too
  // high.
  const std::size_t place = static_cast<std::size_t>(layer);
  if (place >= _layers.size()) {
    return nullptr;
  }
  const auto found = _found[place].find(nameHash);
  if (found != _found[place].end()) {
    return found->second;
  }
  const std::string name = NameOfHash(nameHash);
  // A name that fits no rule is stored as null, so the rules are searched for it only once. An
  // unknown hash is not stored, since its name may still be remembered later.
  return name.empty() ? nullptr : _found[place][nameHash] = Make(place, name);
}

const StateGraph::State* StateGraph::Make(std::size_t number, const std::string& name) const {
  const Layer& layer = _layers[number];
  const StateRule* rule = nullptr;
  for (const StateRule& candidate : layer.States) {
    // A rule without * beats those with one, and among these the longest wins; of equally long
    // ones, the first. For "FL_Torch.Shot", "FL_*.Shot" goes before "*.Shot", and a rule of
    // exactly that name before both.
    if (Fits(name, candidate.Name) && (rule == nullptr || !HasStar(candidate.Name) ||
                                       (HasStar(rule->Name) && candidate.Name.size() > rule->Name.size()))) {
      rule = &candidate;
    }
  }
  if (rule == nullptr) {
    return nullptr;
  }
  // All before what follows the *: "FL_*.Shot" and "*.Shot" take the same from "FL_Torch.Shot".
  const std::string star =
      HasStar(rule->Name) ? name.substr(0, name.size() - (rule->Name.size() - rule->Name.find('*') - 1)) : "";
  // Find() hands out pointers to these states, so adding one must not move the others.
  State& state = _states.emplace_back();
  state.Rule = rule;
  state.NameHash = RememberName(name);
  state.PathHash = RememberName(layer.Name + "." + name);
  // A copy of each pair, because filling the * must not change the rule, which other states share.
  for (auto [clipName, point] : rule->Clips) {
    FillStar(clipName, star);
    if (std::shared_ptr<AnimationClip> clip = FindClip(clipName)) {
      // Bones, Clips and Points belong together by index, so a missing clip adds to none of them.
      // The bones are taken first, as the next line moves the clip away.
      state.Bones.push_back(_bones.NumbersOf(*clip));
      state.Clips.push_back(std::move(clip));
      state.Points.push_back(point);
    } else {
      Log::Warning("An animator's state '" + name + "' has no clip '" + clipName + "'");
    }
  }
  // The first clip decides for all. A state without clips counts as looping, so it isn't sent to
  // the layer's rest below.
  state.Loops = state.Clips.empty() || state.Clips.front()->Loops();

  bool leavesAtEnd = false;
  const auto add = [&](Transition transition, bool any) {
    // This state has nothing to put in place of the *: a way from any state to "*.Idle" doesn't
    // exist in a state "Walk" that has a rule of its own.
    if (HasStar(transition.To) && star.empty()) {
      return;
    }
    FillStar(transition.To, star);
    // Only a trigger leads from any state to itself; else it would start again at every step.
    if (any && transition.To == name &&
        std::none_of(transition.When.begin(), transition.When.end(), [this](const Condition& condition) {
          return _parameters[static_cast<std::size_t>(condition.Parameter)].What == Parameter::Kind::Trigger;
        })) {
      return;
    }
    // An end that also needs a condition may not be taken, so it doesn't count as a sure way out.
    leavesAtEnd |= transition.AtEnd && transition.When.empty();
    state.Transitions.push_back(std::move(transition));
  };
  for (const TransitionRule& transition : layer.Transitions) {
    const bool any = transition.From.empty();
    // From holds the rules' names as written, so "*.Shot" there means states made from that rule
    // and not those from "FL_*.Shot". A rule with Hold ignores the ways from any state, but not
    // those that name it.
    if (any ? !rule->Hold
            : std::find(transition.From.begin(), transition.From.end(), rule->Name) != transition.From.end()) {
      add(transition.Goal, any);
    }
  }
  // A state that plays once and has no sure way out returns to the layer's rest at its end,
  // without a fade. This comes last, after the written transitions. The rest state itself is left
  // out, or it would lead back to itself.
  if (!state.Loops && !leavesAtEnd && !layer.Rest.empty() && layer.Rest != rule->Name) {
    add({layer.Rest, {}, true, 0}, false);
  }
  return &state;
}

std::shared_ptr<AnimationClip> StateGraph::FindClip(std::string_view name) const {
  std::shared_ptr<AnimationClip> best;
  for (const std::shared_ptr<AnimationClip>& clip : _clips) {
    if (clip->Name() == name) {
      return clip;
    }
    // A clip's own name may have a * too, and then serves for all names that fit. As with the
    // rules, an exact name wins, then the longest pattern, then the one that comes first.
    if (Fits(name, clip->Name()) && (best == nullptr || clip->Name().size() > best->Name().size())) {
      best = clip;
    }
  }
  return best;
}

// ---- the file

class GraphReader {
 public:
  explicit GraphReader(StateGraph& graph) : _graph(graph) {}

  void Read(const JsonNode& file, int depth = 0) {
    ExpectOnly({"like", "clips", "parameters", "layers"}, file);
    std::vector<std::shared_ptr<AnimationClip>> clips;
    for (const JsonNode& path : file["clips"].Items()) {
      const Ref<ClipLibrary> library = Assets::Load<ClipLibrary>(path.ToText());
      if (!library) {
        throw ParseError("There are no clips '" + path.ToText() + "'");
      }
      clips.insert(clips.end(), library->Clips().begin(), library->Clips().end());
    }
    if (file.Has("like")) {
      const std::string& path = file["like"].ToText();
      // Files can build on each other up to eight deep; the limit also ends a chain that leads
      // back to itself.
      const std::unique_ptr<AssetFile> base = depth < MOST_BASES ? Assets::Read(path, ".graph") : nullptr;
      if (base == nullptr) {
        throw ParseError("There is no graph '" + path + "' to build on");
      }
      Read(JsonNode::Parse(base->Bytes), depth + 1);
    }
    // The file's own clips go before those of its base, which are already in the list, so
    // FindClip() prefers them where names are equal.
    _graph._clips.insert(_graph._clips.begin(), clips.begin(), clips.end());
    // Parameters come before layers, because states and conditions look up their numbers while
    // they are read.
    for (const auto& [name, value] : file["parameters"].Members()) {
      ReadParameter(name, value);
    }
    for (const JsonNode& layer : file["layers"].Items()) {
      ReadLayer(layer);
    }
  }

  // All states that need no * to be filled, so that what is wrong shows at once.
  void Finish() {
    if (_graph._layers.empty()) {
      throw ParseError("A graph needs a layer");
    }
    // Find() indexes this by layer, so it needs its full size before the first state is made.
    _graph._found.resize(_graph._layers.size());
    for (std::size_t i = 0; i < _graph._layers.size(); ++i) {
      const StateGraph::Layer& layer = _graph._layers[i];
      for (const StateGraph::StateRule& rule : layer.States) {
        if (!HasStar(rule.Name)) {
          _graph.Find(static_cast<int>(i), rule.Name);
        }
      }
      Expect(layer, layer.Entry);
      if (!layer.Rest.empty()) {
        Expect(layer, layer.Rest);
      }
      for (const StateGraph::TransitionRule& transition : layer.Transitions) {
        Expect(layer, transition.Goal.To);
        for (const std::string& from : transition.From) {
          Expect(layer, from);
        }
      }
    }
    // Later states bring no bones that the animators don't know yet.
    for (const std::shared_ptr<AnimationClip>& clip : _graph._clips) {
      _graph._bones.NumbersOf(*clip);
    }
  }

 private:
  static constexpr int MOST_BASES = 8;

  // Names with a * can be checked as well, since the * in the name is compared like a letter:
  // "FL_*.Shot" fits the rule "*.Shot".
  static void Expect(const StateGraph::Layer& layer, const std::string& name) {
    if (std::none_of(layer.States.begin(), layer.States.end(),
                     [&](const StateGraph::StateRule& rule) { return Fits(name, rule.Name); })) {
      throw ParseError("Layer '" + layer.Name + "' has no state '" + name + "'");
    }
  }

  void ReadParameter(const std::string& name, const JsonNode& value) {
    StateGraph::Parameter parameter{name};
    if (value.IsText() && value.ToText() == "trigger") {
      parameter.What = StateGraph::Parameter::Kind::Trigger;
    } else if (value.IsBool()) {
      parameter.What = StateGraph::Parameter::Kind::Bool;
      parameter.Default = value.ToBool() ? 1 : 0;
    } else {
      parameter.Default = value.ToFloat();
    }
    const int known = _graph.FindParameter(name);
    if (known < 0) {
      _graph._parameters.push_back(parameter);
    } else {
      // Replaced in its place, because conditions, speeds and blends that were read from a base
      // hold the parameter by its number.
      _graph._parameters[static_cast<std::size_t>(known)] = parameter;
    }
  }

  int Parameter(const std::string& name) const {
    const int number = _graph.FindParameter(name);
    if (number < 0) {
      throw ParseError("There is no parameter '" + name + "'");
    }
    return number;
  }

  void ReadLayer(const JsonNode& node) {
    ExpectOnly({"name", "weight", "bones", "entry", "rest", "behaviours", "states", "ways"}, node);
    const std::string& name = node["name"].ToText();
    auto layer = std::find_if(_graph._layers.begin(), _graph._layers.end(),
                              [&](const StateGraph::Layer& known) { return known.Name == name; });
    if (layer == _graph._layers.end()) {
      // A known layer is changed where it stands and keeps whatever the file doesn't mention; a
      // new one goes to the end. The iterator is taken anew, as the insertion makes the old one
      // invalid.
      layer = _graph._layers.insert(layer, StateGraph::Layer{name});
    }
    if (node.Has("weight")) {
      layer->Weight = node["weight"].ToFloat();
    }
    if (node.Has("bones")) {
      layer->Mask = ReadNames(node["bones"]);
    }
    if (node.Has("entry")) {
      layer->Entry = node["entry"].ToText();
    }
    if (node.Has("rest")) {
      layer->Rest = node["rest"].ToText();
    }
    ReadBehaviours(node["behaviours"], layer->Behaviours);
    for (const auto& [state, rule] : node["states"].Members()) {
      // A state of the same name is replaced as a whole: nothing of the base's rule, such as its
      // speed or clips, is carried over. The layer's behaviours, in contrast, are added to those
      // it has.
      std::erase_if(layer->States, [&](const StateGraph::StateRule& known) { return known.Name == state; });
      layer->States.push_back(ReadState(state, rule));
    }
    std::vector<StateGraph::TransitionRule> transitions;
    for (const JsonNode& transition : node["ways"].Items()) {
      transitions.push_back(ReadTransition(transition));
    }
    // Goes before the base's transitions in one piece, which keeps the order of the file;
    // inserting them singly at the front would reverse it.
    layer->Transitions.insert(layer->Transitions.begin(), transitions.begin(), transitions.end());
  }

  StateGraph::StateRule ReadState(const std::string& name, const JsonNode& node) {
    ExpectOnly({"speed", "hold", "blend", "clips", "behaviours"}, node);
    StateGraph::StateRule rule{name};
    if (node.Has("speed")) {
      rule.SpeedParameter = Parameter(node["speed"].ToText());
    }
    rule.Hold = node.Has("hold") && node["hold"].ToBool();
    for (const std::string& parameter : ReadNames(node["blend"])) {
      rule.BlendParameters.push_back(Parameter(parameter));
    }
    // The places of clips are Vec3, with one coordinate for each parameter.
    if (rule.BlendParameters.size() > 3) {
      throw ParseError("State '" + name + "' blends by more than three parameters");
    }
    // Without "clips" a state plays the clip of its own name. A list gives clips that all stand at
    // zero, and an object gives each its place; an empty list makes a state that plays nothing.
    if (const JsonNode clips = node["clips"]; clips.IsNull()) {
      rule.Clips.emplace_back(OwnClip(name), Vec3());
    } else if (clips.IsArray()) {
      for (const std::string& clip : ReadNames(clips)) {
        rule.Clips.emplace_back(clip, Vec3());
      }
    } else {
      for (const auto& [clip, places] : clips.Members()) {
        // A clip may stand at several places.
        for (const JsonNode& place : places[0].IsArray() ? places.Items() : std::vector<JsonNode>{places}) {
          const auto part = [&](std::size_t i) { return i < place.Count() ? place[i].ToFloat() : 0; };
          rule.Clips.emplace_back(clip, Vec3(part(0), part(1), part(2)));
        }
      }
    }
    ReadBehaviours(node["behaviours"], rule.Behaviours);
    return rule;
  }

  // "FL_*.Shot" plays what "*.Shot" does, since its * holds all of a name's beginning.
  static std::string OwnClip(const std::string& name) { return HasStar(name) ? name.substr(name.find('*')) : name; }

  void ReadBehaviours(const JsonNode& node, std::vector<int>& numbers) {
    for (const auto& [type, fields] : node.Members()) {
      ExpectFields(type, fields);
      // The number counts through the whole graph and not within the state or layer, since all
      // descriptions stand in one list.
      numbers.push_back(static_cast<int>(_graph._behaviours.size()));
      _graph._behaviours.push_back({type, fields});
    }
  }

  static void ExpectFields(const std::string& type, const JsonNode& fields) {
    const ClassInfo* info = ClassInfo::Find(type);
    const std::unique_ptr<Managed> sample(info == nullptr ? nullptr : info->New());
    for (const auto& [name, value] : fields.Members()) {
      // An unknown class passes here with any fields; the animator warns of it when it makes its
      // behaviours. For a known one, a misspelt field stops the loading.
      if (sample != nullptr && FieldReader::FindField(*sample, name) == nullptr) {
        throw ParseError("The state behaviour '" + type + "' has no field '" + name + "'");
      }
    }
  }

  // [from, to, conditions, fade]
  StateGraph::TransitionRule ReadTransition(const JsonNode& node) const {
    StateGraph::TransitionRule transition;
    transition.From = node[0].IsArray() ? ReadNames(node[0]) : std::vector<std::string>{node[0].ToText()};
    if (transition.From.front() == "any") {
      // An empty list is what Make() takes for "from any state".
      transition.From.clear();
    }
    transition.Goal.To = node[1].ToText();
    std::string_view conditions = node.Count() > 2 ? std::string_view(node[2].ToText()) : std::string_view();
    while (!conditions.empty()) {
      const std::size_t end = std::min(conditions.find(' '), conditions.size());
      ReadCondition(std::string(conditions.substr(0, end)), transition.Goal);
      // For "end Aiming" the first round takes three letters and removes four, with the space. The
      // last word has no space after it, so the removal is limited to what is left.
      conditions.remove_prefix(std::min(end + 1, conditions.size()));
    }
    // Has to follow the conditions, which set AtEnd: a way taken at the end has no fade by
    // default, others 0.1. A fourth element overrides both.
    transition.Goal.Fade = node.Count() > 3 ? node[3].ToFloat() : transition.Goal.AtEnd ? 0 : FADE;
    return transition;
  }

  // "end", "Aiming", "!Aiming", "Speed>0.5", "Speed<0.5"
  void ReadCondition(std::string text, StateGraph::Transition& transition) const {
    if (text == "end") {
      transition.AtEnd = true;
      return;
    }
    StateGraph::Condition condition;
    // "!" is looked for first, and what follows it is all name, with the usual limit. "Speed<0.5"
    // instead gives Above = false and Limit = 0.5, and the text is then cut to "Speed" for the
    // lookup.
    if (text.starts_with('!')) {
      condition.Above = false;
      text.erase(0, 1);
    } else if (const std::size_t sign = text.find_first_of("<>"); sign != std::string::npos) {
      condition.Above = text[sign] == '>';
      condition.Limit = JsonNode::Parse(text.substr(sign + 1)).ToFloat();
      text.resize(sign);
    }
    condition.Parameter = Parameter(text);
    transition.When.push_back(condition);
  }

  static std::vector<std::string> ReadNames(const JsonNode& node) {
    std::vector<std::string> names;
    for (const JsonNode& name : node.Items()) {
      names.push_back(name.ToText());
    }
    return names;
  }

  static constexpr float FADE = 0.1f;
  StateGraph& _graph;
};

std::unique_ptr<AnimatorGraph> AnimatorGraph::Read(std::string_view json) {
  auto content = std::make_shared<StateGraph>();
  GraphReader reader(*content);
  reader.Read(JsonNode::Parse(json));
  reader.Finish();
  auto graph = std::make_unique<AnimatorGraph>();
  // Handed over only after Finish(), so an error in the file throws before any graph with half its
  // content exists.
  graph->_content = std::move(content);
  return graph;
}

static const AssetLoader<AnimatorGraph> loader(".graph",
                                               [](const AssetFile& file) { return AnimatorGraph::Read(file.Bytes); });

}  // namespace engine

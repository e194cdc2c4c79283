/*
 * Reads animation clips from JSON and plays their curves and events. LibraryReader collects the
 * named nodes of a file and of the files it builds on, turns the poses into values for each bone,
 * and then makes clips whose keys refer to these poses. The order counts: poses must be there
 * before clips, and a track needs all its keys before Finish works out the slopes that Sample
 * uses. FireEvents is independent of the tracks and calls the methods due in a stretch of time.
 */
#include "engine/animation/AnimationClip.h"

#include <algorithm>
#include <cmath>

#include "engine/assets/Assets.h"
#include "engine/assets/KnownKeys.h"
#include "engine/core/Log.h"
#include "engine/core/OrderedMap.h"

namespace engine {

REGISTER(ClipLibrary)

namespace {

float Product(const BoneTrack::Value& a, const BoneTrack::Value& b) {
  return a[0] * b[0] + a[1] * b[1] + a[2] * b[2] + a[3] * b[3];
}

// The slope at a key between two stretches: flat at a turning point, else nearer to the gentler one. So the way never
// goes beyond its keys.
float Between(float before, float after) {
  // Slopes of 1 and 3 give 1.5, those of 1 and -2 give 0. The test also keeps a sum of zero out of
  // the division.
  return before * after <= 0 ? 0 : 2 * before * after / (before + after);
}

}  // namespace

// Keys have to come in order of time, since Finish and Sample take neighbours in the list for
// neighbours in time.
void BoneTrack::Add(float time, Value value) {
  // Both signs mean the same rotation: the nearer one gives the short way.
  if (_kind == Kind::Rotation && !_keys.empty() && Product(_keys.back().At, value) < 0) {
    for (float& part : value) {
      part = -part;
    }
  }
  _keys.push_back({time, value, {}});
}

void BoneTrack::Finish(bool loops) {
  const std::size_t count = _keys.size();
  const auto slope = [this](std::size_t from, std::size_t part) {
    const Key& a = _keys[from];
    const Key& b = _keys[from + 1];
    // The lower limit prevents a division by zero when two keys share a time.
    return (b.At[part] - a.At[part]) / std::max(b.Time - a.Time, 1e-6f);
  };
  // In a clip that doesn't loop, the first and last key keep the slope zero, so the movement
  // starts and ends gently.
  for (std::size_t part = 0; part < 4 && count > 1; ++part) {
    for (std::size_t i = 1; i + 1 < count; ++i) {
      _keys[i].Slope[part] = Between(slope(i - 1, part), slope(i, part));
    }
    if (loops) {
      // After the sign changes in Add, a loop may end on the rotation it began with but with the
      // opposite sign. The last stretch's slope is then turned round to fit the first key, and
      // back again for the last: 0.5 at the end counts as -0.5 at the start.
      const float sign = Product(_keys.front().At, _keys.back().At) < 0 ? -1.0f : 1.0f;
      _keys.front().Slope[part] = Between(slope(count - 2, part) * sign, slope(0, part));
      _keys.back().Slope[part] = _keys.front().Slope[part] * sign;
    }
  }
}

// Needs at least one key. Before the first and after the last, that key's value holds.
BoneTrack::Value BoneTrack::Sample(float time) const {
  if (time <= _keys.front().Time) {
    return _keys.front().At;
  }
  std::size_t next = 1;
  // Stops at the first key that isn't earlier than the time. The one before it is earlier, so the
  // length below is above zero.
  while (next < _keys.size() && _keys[next].Time < time) {
    ++next;
  }
  if (next == _keys.size()) {
    return _keys.back().At;
  }
  const Key& a = _keys[next - 1];
  const Key& b = _keys[next];
  const float length = b.Time - a.Time;
  const float t = (time - a.Time) / length;
  // A cubic curve that meets both values and both slopes. Halfway, smooth is 0.5 and the slopes
  // weigh 0.125 and -0.125 of the length; the length is needed because slopes are per unit of
  // time.
  const float smooth = t * t * (3 - 2 * t);
  const float fromA = t * (1 - t) * (1 - t) * length;
  const float fromB = t * t * (t - 1) * length;
  Value result;
  for (std::size_t i = 0; i < 4; ++i) {
    result[i] = a.At[i] + (b.At[i] - a.At[i]) * smooth + a.Slope[i] * fromA + b.Slope[i] * fromB;
  }
  return result;
}

void AnimationClip::AddEvent(ClipEvent event) {
  const auto later = [](float time, const ClipEvent& other) { return time < other.Time; };
  // Goes behind events of the same time, so these fire in the order they were added.
  _events.insert(std::upper_bound(_events.begin(), _events.end(), event.Time, later), std::move(event));
}

// The start is excluded and the end included, so stretches that adjoin fire an event once. With a
// length of 2 and an event at 0.5, going from 1.9 to 4.6 fires it at 2.5 and 4.5. An event at 0
// fires in the first round only if the start is negative.
void AnimationClip::FireEvents(const Ref<Object>& object, double from, double to) const {
  const bool repeats = _loops && _length > 0;
  const double last = repeats ? std::floor(to / _length) : 0;
  for (double round = repeats ? std::max(std::floor(from / _length), 0.0) : 0; round <= last; ++round) {
    // By index: a handler may add events.
    for (std::size_t i = 0; i < _events.size(); ++i) {
      const double time = _events[i].Time + round * _length;
      if (time > from && time <= to) {
        // Asked before each event, as the handler of the last one may have destroyed or disabled
        // the object.
        if (!object || !object->ActiveInHierarchy()) {
          return;
        }
        // A copy, because the list may move in memory when a handler adds to it.
        const ClipEvent event = _events[i];
        Guarded([&] { CallByName(object, event.Method, event.Value); });
      }
    }
  }
}

std::shared_ptr<AnimationClip> ClipLibrary::Find(std::string_view name) const {
  for (const std::shared_ptr<AnimationClip>& clip : _clips) {
    if (clip->Name() == name) {
      return clip;
    }
  }
  return nullptr;
}

// ---- the file

namespace {

struct PosedBone {
  std::optional<Quat> Rotation;
  std::optional<Vec3> Position;
};
using NamedPose = OrderedMap<std::string, PosedBone>;

Vec3 ReadVector(const JsonNode& node) {
  if (!node.IsArray() || node.Count() != 3) {
    throw ParseError("A place or angle needs three numbers");
  }
  return {node[0].ToFloat(), node[1].ToFloat(), node[2].ToFloat()};
}

// Across the plane between left and right.
std::string OtherSide(std::string bone) {
  // The capital in second place tells a side from a plain name: "LHand" becomes "RHand", "Root"
  // stays.
  if (bone.size() > 1 && (bone[0] == 'L' || bone[0] == 'R') && bone[1] >= 'A' && bone[1] <= 'Z') {
    bone[0] = bone[0] == 'L' ? 'R' : 'L';
  }
  return bone;
}

class LibraryReader {
 public:
  std::vector<std::shared_ptr<AnimationClip>> Read(const JsonNode& file) {
    Collect(file, 0);
    // A pose can build only on poses read before it, because Combine looks them up in the map that
    // is filled here.
    for (const auto& [name, node] : _poseNodes) {
      _poses[name] = ReadPose(node);
    }
    std::vector<std::shared_ptr<AnimationClip>> clips;
    const std::vector<JsonNode> beginnings = file["for"].Items();
    // Each beginning gets the full set: "A" and "B" with the clips Run and Jump give ARun, AJump,
    // BRun and BJump. Without any, one round uses the bare names.
    for (std::size_t i = 0; i < std::max<std::size_t>(beginnings.size(), 1); ++i) {
      for (const auto& [name, node] : _clipNodes) {
        clips.push_back(ReadClip((beginnings.empty() ? "" : beginnings[i].ToText()) + name, node));
      }
    }
    return clips;
  }

 private:
  static constexpr int MOST_BASES = 8;

  void Collect(const JsonNode& file, int depth) {
    ExpectOnly({"like", "for", "prefix", "poses", "clips"}, file);
    if (file.Has("like")) {
      const std::string& path = file["like"].ToText();
      // The limit ends a circle of files that build on each other; a ninth base in a chain is
      // refused like one that doesn't exist.
      const std::unique_ptr<AssetFile> base = depth < MOST_BASES ? Assets::Read(path, ".clips") : nullptr;
      if (base == nullptr) {
        throw ParseError("There are no clips '" + path + "' to build on");
      }
      // The base goes first, so what this file defines under the same name replaces it.
      Collect(JsonNode::Parse(base->Bytes), depth + 1);
    }
    if (file.Has("prefix")) {
      _prefix = file["prefix"].ToText();
    }
    for (const auto& [name, node] : file["poses"].Members()) {
      _poseNodes[name] = node;
    }
    for (const auto& [name, node] : file["clips"].Members()) {
      _clipNodes[name] = node;
    }
  }

  std::shared_ptr<AnimationClip> ReadClip(const std::string& name, const JsonNode& own) const {
    // A clip that is like another takes its keys, loop and events from there; only the name and
    // "over" are its own. The base is sought by its name in the file, without a beginning.
    const auto base = own.Has("like") ? _clipNodes.find(own["like"].ToText()) : _clipNodes.end();
    const JsonNode& node = base == _clipNodes.end() ? own : base->second;
    ExpectOnly({"like", "over", "loop", "keys", "events"}, own);
    const std::string over = own.Has("over") ? " " + own["over"].ToText() : "";
    const std::vector<JsonNode> keys = node["keys"].Items();
    if (keys.empty()) {
      throw ParseError("Clip '" + name + "' has no keys");
    }
    const bool loops = node.Has("loop") && node["loop"].ToBool();
    // The last key's time is the clip's length.
    auto clip = std::make_shared<AnimationClip>(name, keys.back()[0].ToFloat(), loops);
    OrderedMap<std::string, std::array<std::optional<BoneTrack>, 2>> tracks;
    for (const JsonNode& key : keys) {
      const float time = key[0].ToFloat();
      // With "over" set to Aim, a key with the pose Run is read as "Run Aim", so Aim wins on the
      // bones that both hold.
      for (const auto& [bone, posed] : Combine(key[1].ToText() + over)) {
        // A bone gets a key only where a pose names it; the curve runs on between those keys.
        auto& [rotation, position] = tracks[bone];
        if (posed.Rotation) {
          const Quat& turn = *posed.Rotation;
          Track(rotation, bone, BoneTrack::Kind::Rotation).Add(time, {turn.x, turn.y, turn.z, turn.w});
        }
        if (posed.Position) {
          const Vec3& place = *posed.Position;
          Track(position, bone, BoneTrack::Kind::Position).Add(time, {place.x, place.y, place.z, 0});
        }
      }
    }
    for (auto& [bone, parts] : tracks) {
      for (std::optional<BoneTrack>& track : parts) {
        if (track) {
          track->Finish(loops);
          clip->AddTrack(std::move(*track));
        }
      }
    }
    for (const JsonNode& event : node["events"].Items()) {
      clip->AddEvent({event[0].ToFloat(), event[1].ToText(), ReadValue(event[2])});
    }
    return clip;
  }

  BoneTrack& Track(std::optional<BoneTrack>& track, const std::string& bone, BoneTrack::Kind kind) const {
    return track ? *track : track.emplace(_prefix + bone, kind);
  }

  NamedPose ReadPose(const JsonNode& node) const {
    NamedPose pose;
    for (const auto& [bone, value] : node.Members()) {
      if (bone == "like") {
        // Replaces the whole pose, so "like" has to stand before the bones that change it.
        pose = Combine(value.ToText());
      } else if (value.IsArray()) {
        pose[bone].Rotation = Quat::FromAngles(ReadVector(value));
      } else {
        ExpectOnly({"at", "angles"}, value);
        if (value.Has("at")) {
          pose[bone].Position = ReadVector(value["at"]);
        }
        if (value.Has("angles")) {
          pose[bone].Rotation = Quat::FromAngles(ReadVector(value["angles"]));
        }
      }
    }
    return pose;
  }

  // "Crouch ~Aim": one pose over the other, the second with its sides exchanged.
  NamedPose Combine(std::string_view names) const {
    NamedPose result;
    while (!names.empty()) {
      const std::size_t end = std::min(names.find(' '), names.size());
      std::string name(names.substr(0, end));
      // No blank follows the last name, so the step is limited to what is left.
      names.remove_prefix(std::min(end + 1, names.size()));
      const bool mirrored = name.starts_with('~');
      name.erase(0, mirrored ? 1 : 0);
      const auto found = _poses.find(name);
      if (found == _poses.end()) {
        throw ParseError("There is no pose '" + name + "'");
      }
      for (const auto& [bone, posed] : found->second) {
        // Rotation and place are replaced separately: a later pose that only turns a bone leaves
        // its place alone.
        PosedBone& target = result[mirrored ? OtherSide(bone) : bone];
        if (posed.Rotation) {
          const Quat& turn = *posed.Rotation;
          // Mirrored left to right, a turn about x stays and turns about y and z change direction:
          // 30 degrees about y become -30.
          target.Rotation = mirrored ? Quat(turn.x, -turn.y, -turn.z, turn.w) : turn;
        }
        if (posed.Position) {
          const Vec3& place = *posed.Position;
          target.Position = mirrored ? Vec3(-place.x, place.y, place.z) : place;
        }
      }
    }
    return result;
  }

  static Argument ReadValue(const JsonNode& node) {
    switch (node.GetKind()) {
      case JsonNode::Kind::Bool:
        return node.ToBool();
      case JsonNode::Kind::Number:
        return node.ToDouble();
      case JsonNode::Kind::Text:
        return node.ToText();
      case JsonNode::Kind::Object:
        // An object in the file stands for an asset, which is loaded while the clip is read.
        return Assets::Load<DataAsset>(node["asset"].ToText());
      default:
        return {};
    }
  }

  std::string _prefix;
  OrderedMap<std::string, JsonNode> _poseNodes;
  OrderedMap<std::string, JsonNode> _clipNodes;
  OrderedMap<std::string, NamedPose> _poses;
};

}  // namespace

std::unique_ptr<ClipLibrary> ClipLibrary::Read(std::string_view json) {
  auto library = std::make_unique<ClipLibrary>();
  library->_clips = LibraryReader().Read(JsonNode::Parse(json));
  return library;
}

static const AssetLoader<ClipLibrary> loader(".clips",
                                             [](const AssetFile& file) { return ClipLibrary::Read(file.Bytes); });

}  // namespace engine

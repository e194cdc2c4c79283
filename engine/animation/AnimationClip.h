#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/json/Node.h"
#include "engine/reflect/Argument.h"

namespace engine {

// A call that a clip makes on its way: the method, on every component of the animated object that has it.
struct ClipEvent {
  float Time = 0;  // seconds
  std::string Method;
  Argument Value;
};

// How one bone moves from where it rests: through its keys, smoothly and without overshooting.
class BoneTrack {
 public:
  enum class Kind { Rotation, Position };
  // x, y, z and, for a rotation, w.
  using Value = std::array<float, 4>;
  struct Key {
    float Time;
    Value At;
    Value Slope;
  };

  BoneTrack(std::string bone, Kind kind) : _bone(std::move(bone)), _kind(kind) {}
  const std::string& Bone() const { return _bone; }
  Kind What() const { return _kind; }
  void Add(float time, Value value);
  // After the last key: finds the slopes. A looping track goes on smoothly from its end to its start.
  void Finish(bool loops);
  Value Sample(float time) const;

 private:
  std::string _bone;
  Kind _kind;
  std::vector<Key> _keys;
};

// A short piece of movement, shared by all who play it.
class AnimationClip {
 public:
  AnimationClip(std::string name, float length, bool loops) : _name(std::move(name)), _length(length), _loops(loops) {}

  const std::string& Name() const { return _name; }
  // Seconds.
  float Length() const { return _length; }
  bool Loops() const { return _loops; }

  // In order of their times.
  const std::vector<ClipEvent>& Events() const { return _events; }
  void AddEvent(ClipEvent event);
  // Calls what lies between two moments of the clip, the first left out; a moment beyond the length means another
  // round. Each call is guarded by itself.
  void FireEvents(const Ref<Object>& object, double from, double to) const;

  const std::vector<BoneTrack>& Tracks() const { return _tracks; }
  void AddTrack(BoneTrack track) { _tracks.push_back(std::move(track)); }

 private:
  std::string _name;
  float _length;
  bool _loops;
  std::vector<BoneTrack> _tracks;
  std::vector<ClipEvent> _events;
};

// A file "*.clips" of clips that are made from poses:
//
//   {"prefix": "Rig",
//    "poses": {"Stand": {"LLeg": [0, 0, 0], "RLeg": [0, 0, 0], "Hips": {"at": [0, 1, 0]}},
//              "Step": {"like": "Stand", "LLeg": [-30, 0, 0]}, "Wave": {"RArm": [-170, 0, 0]}},
//    "clips": {"Walk": {"loop": true, "keys": [[0, "Step"], [0.5, "~Step"], [1, "Step"]],
//                       "events": [[0.5, "FirstStepHandle", "Walk"]]},
//              "Greet": {"keys": [[0, "Stand"], [0.4, "Stand Wave"]]}}}
//
// A pose turns bones by angles and may move them, both from how they rest below their parents. Several poses lie over
// each other, the last on top; "over" lays one over all of another clip. "~" exchanges left and right: the bones that
// begin with L or R and a capital.
//
// A file can build on another one and has all its clips, with its own poses in place of those of the same name. Each
// text of "for" then stands before the clips' names:
//   {"like": "Animations/Arms", "for": ["HG_"], "poses": {"Hold": {"RArm": [-80, 0, 0]}}}
class ClipLibrary : public Asset {
 public:
  // Throws ParseError for what can't be played.
  static std::unique_ptr<ClipLibrary> Read(std::string_view json);

  const std::vector<std::shared_ptr<AnimationClip>>& Clips() const { return _clips; }
  // None when absent.
  std::shared_ptr<AnimationClip> Find(std::string_view name) const;

 private:
  std::vector<std::shared_ptr<AnimationClip>> _clips;

  COMPONENT(ClipLibrary, Asset)
  FIELDS()
};

}  // namespace engine

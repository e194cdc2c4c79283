#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "engine/animation/AnimationClip.h"
#include "engine/core/Object.h"

namespace engine {

// Numbers for the bones that some clips move.
class BoneTable {
 public:
  // For each track of the clip, the number of its bone.
  std::vector<int> NumbersOf(const AnimationClip& clip);
  const std::vector<std::string>& Names() const { return _names; }
  // -1 when no clip moves it.
  int Find(const std::string& bone) const;

 private:
  std::vector<std::string> _names;
  std::unordered_map<std::string, int> _numbers;
};

// Where a bone stands below its parent. Weight 0 = nothing moves it.
struct BonePose {
  Quat Rotation{0, 0, 0, 0};
  Vec3 Position;
  float Weight = 0;
};

// A pose of all bones of a table.
class Pose {
 public:
  explicit Pose(std::size_t bones = 0) : _bones(bones) {}
  BonePose& operator[](std::size_t bone) { return _bones[bone]; }
  const BonePose& operator[](std::size_t bone) const { return _bones[bone]; }
  void Clear() { _bones.assign(_bones.size(), {}); }

  // Adds a moment of a clip by its share; Finish makes a pose of the sums.
  void Add(const AnimationClip& clip, const std::vector<int>& bones, float time, float share, const Pose& rest);
  void Finish();
  // On the way from another pose to this one.
  void ComeFrom(const Pose& other, float factor);
  // Lays another pose over this one, on the bones that are marked.
  void Cover(const Pose& top, float weight, const std::vector<char>& where);

 private:
  std::vector<BonePose> _bones;
};

// The objects that stand for the bones of a table below one root.
class Rig {
 public:
  // Bones that the root lacks are left out. How they stand now is how they rest.
  void Bind(const Object& root, const BoneTable& bones);
  const Pose& Rest() const { return _rest; }
  void Apply(const Pose& pose) const;
  // Which bones are one of these, or lie below one.
  std::vector<char> Below(const std::vector<std::string>& names) const;

 private:
  std::vector<Ref<Object>> _objects;
  Pose _rest;
};

}  // namespace engine

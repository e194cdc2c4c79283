#pragma once

#include "engine/core/Object.h"
#include "engine/render/LodGroup.h"

// A model that can make its own levels of detail.
class ILODManager {
 public:
  virtual ~ILODManager() = default;
  virtual void InitLODGroup() = 0;
};

// Shows and hides a model with its levels of detail, and forces the best one.
class LODGroupInfo {
 public:
  static constexpr int bestLODindex = 0;

  // A model may have no group.
  LODGroupInfo(const engine::Ref<engine::Object>& root, const engine::Ref<engine::LodGroup>& group)
      : _root(root), _group(group) {}
  // With the group on the root, else the first one below it.
  explicit LODGroupInfo(const engine::Ref<engine::Object>& root);

  const engine::Ref<engine::LodGroup>& Group() const { return _group; }
  bool ForceMode() const { return _forceMode; }
  void SetForceMode(bool force);
  int ForcedLODIndex() const { return _forcedLODIndex; }
  void SetForcedLODIndex(int index) { _forcedLODIndex = index; }

  // Without a group it switches the root.
  void GroupState(bool state);
  void ForceBest(bool state);
  // The distance decides again.
  void ResetForce();

 private:
  engine::Ref<engine::Object> _root;
  engine::Ref<engine::LodGroup> _group;
  int _forcedLODIndex = 0;
  bool _forceMode = false;
};

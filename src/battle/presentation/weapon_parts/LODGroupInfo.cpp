/*
 * Shows or hides a model through its level-of-detail group, or through its root if it has none.
 * While forced, the group is disabled so that distance picks no level, and GroupState switches the
 * renderers by hand.
 */
#include "battle/presentation/weapon_parts/LODGroupInfo.h"

LODGroupInfo::LODGroupInfo(const engine::Ref<engine::Object>& root)
    : LODGroupInfo(root, root->GetInDescendants<engine::LodGroup>(true)) {}

void LODGroupInfo::SetForceMode(bool force) {
  _forceMode = force;
  if (_group) {
    _group->SetEnabled(!force);
  }
}

void LODGroupInfo::GroupState(bool state) {
  if (!_group) {
    _root->SetActive(state);
    return;
  }
  _group->SetEnabled(!_forceMode);
  // The best level comes last: a renderer may belong to several.
  for (int level = _group->LevelCount() - 1; level >= 0; --level) {
    for (const engine::Ref<engine::Renderer>& renderer : _group->Levels()[level].Renderers) {
      if (renderer) {
        // When forced, a renderer shared by levels 2 and 0 is switched off at 2 and on again at 0;
        // in the opposite order it would end up hidden.
        renderer->SetEnabled(state && (!_forceMode || level == bestLODindex));
      }
    }
  }
}

void LODGroupInfo::ForceBest(bool state) {
  SetForceMode(true);
  _forcedLODIndex = bestLODindex;
  GroupState(state);
}

void LODGroupInfo::ResetForce() {
  SetForceMode(false);
  _forcedLODIndex = -1;
  // Without a group GroupState would activate the root, and a reset must not show a hidden model.
  if (_group) {
    GroupState(true);
  }
}

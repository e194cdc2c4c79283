#include "battle/bots/BattleAIVisionManager.h"

#include "engine/physics/Physics.h"
#include "engine/text/Format.h"
#include "foundation/GameLayers.h"

namespace BattlePlayerAI {

namespace {

// Not the unseen capsules that move players, nor the fences that only those feel.
constexpr int SIGHT_LAYERS = ~(1 << GameLayers::IGNORE_RAYCAST);

// Any part of the unit counts. Its root doesn't: the local player shares his with turrets and cars.
bool Reaches(const BattleAIVisionItem& item, const engine::Hit& hit) {
  return hit && (hit.Object->IsChildOf(item.MainContainer) || item.Point->IsChildOf(hit.Object));
}

}  // namespace

std::string BattleAIVisionItem::ToText() const {
  return Format("[BattleAIVisionItem] OwnerActorID:{0} Ray:{1} MainContrainer:{2} Point:{3}", OwnerActorID,
                Format("Origin: {0}, Dir: {1}", Ray.Origin, Ray.Direction), MainContainer, Point);
}

void BattleAIVisionManager::Clear() {
  _list.clear();
  _hits.clear();
}

void BattleAIVisionManager::Calculate() {
  if (_list.empty()) {
    return;
  }
  std::vector<engine::RayQuery> rays;
  rays.reserve(_list.size());
  for (const BattleAIVisionItem& item : _list) {
    rays.push_back({item.Ray.Origin, item.Ray.Direction, MAX_DISTANCE_VIEW, SIGHT_LAYERS});
  }
  engine::RayBatch batch = engine::Physics::RaycastBatch(std::move(rays));
  for (std::size_t i = 0; i < _list.size(); ++i) {
    if (Reaches(_list[i], batch.Hits()[i])) {
      _hits.push_back(_list[i]);
    }
  }
}

const BattleAIVisionItem* BattleAIVisionManager::HaveTarget(std::uint8_t actorID) const {
  const auto found = std::ranges::find(_hits, actorID, &BattleAIVisionItem::OwnerActorID);
  return found == _hits.end() ? nullptr : &*found;
}

}  // namespace BattlePlayerAI

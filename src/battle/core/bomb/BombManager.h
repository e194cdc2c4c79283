#pragma once

#include "battle/core/BattleFwd.h"
#include "engine/math/Vectors.h"

class ThirdLookBombViewController;

// A bomb outside the rules of the mode: a model, and who carries it.
// The game itself doesn't use it: BombGameMode does the job.
class BombManager {
 public:
  explicit BombManager(const BattlePlayerRef& owner);

  // His user id; -1 for nobody.
  int OwnerID() const;
  // Both give the model, or none when it is missing.
  engine::Ref<ThirdLookBombViewController> PickUpBomb(const BattlePlayerRef& newOwner);
  engine::Ref<ThirdLookBombViewController> DropBomb(const engine::Vec3& dropPosition);

 private:
  bool HasView();

  BattlePlayerRef _owner;
  engine::Ref<ThirdLookBombViewController> _bombView;
};

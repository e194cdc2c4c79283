/*
 * Keeps one bomb model and its carrier. The model is loaded when first needed, then given to a
 * player or laid down.
 */
#include "battle/core/bomb/BombManager.h"

#include "battle/avatar/players/IBattlePlayer.h"
#include "battle/core/bomb/ThirdLookBombViewController.h"

BombManager::BombManager(const BattlePlayerRef& owner) {
  if (owner) {
    PickUpBomb(owner);
  }
}

int BombManager::OwnerID() const {
  return _owner ? _owner->UserID() : -1;
}

bool BombManager::HasView() {
  if (!_bombView) {
    _bombView = ThirdLookBombViewController::Load();
  }
  return static_cast<bool>(_bombView);
}

engine::Ref<ThirdLookBombViewController> BombManager::PickUpBomb(const BattlePlayerRef& newOwner) {
  // Without a model or a new owner nothing changes, and the former owner stays.
  if (HasView() && newOwner) {
    _owner = newOwner;
    _owner->PickBomb(_bombView);
  }
  return _bombView;
}

engine::Ref<ThirdLookBombViewController> BombManager::DropBomb(const engine::Vec3& dropPosition) {
  // The owner is forgotten even when there is no model to lay down.
  _owner = nullptr;
  if (HasView()) {
    _bombView->LayDown(dropPosition);
  }
  return _bombView;
}

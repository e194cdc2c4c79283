#pragma once

#include "battle/avatar/appearance/IFirstLookSkinManager.h"
#include "engine/core/Component.h"

class BombViewController;

// Keeps the bomb for the local player's hands, from the time when he first belongs to Terror.
class FirstLookBombController : public engine::Component, public IFirstLookSkinManager {
 public:
  // Loads it, hidden. A missing model is logged.
  void InitView();
  // None before that.
  const engine::Ref<BombViewController>& BombView() const { return _bombView; }
  // Hides it at once.
  void Kill();

  void SetActiveSkin(SkinType skinType) override;
  void SetSkinAsset(SkinType skinType, const engine::Ref<FirstLookSkinAsset>& skinAsset) override;

 private:
  void LoadView();

  engine::Ref<engine::Object> handsContainer;
  engine::Ref<BombViewController> _bombView;

  COMPONENT(FirstLookBombController, engine::Component)
  FIELDS(handsContainer)
};

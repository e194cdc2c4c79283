#pragma once

#include "engine/core/Object.h"

namespace GameUI::Battle::HUD::Tutorial {

// Says what becomes of a part of the HUD in the training battle. No part of the game's HUD has it.
class HUDTutorialObject : public engine::Component {
 public:
  bool MustBeDestroyedForTutor = false;
  bool MustBeDisabledForTutor = true;

  COMPONENT(HUDTutorialObject, engine::Component)
  FIELDS(MustBeDestroyedForTutor, MustBeDisabledForTutor)
};

// Cuts the HUD down for the training battle, whose steps bring back what they need.
class HUDTutorialLayout {
 public:
  explicit HUDTutorialLayout(const engine::Ref<engine::Object>& hudObj) : _hudObj(hudObj) {}

  // Switches off every part, unless its marker says otherwise.
  void Prepare() const;

 private:
  engine::Ref<engine::Object> _hudObj;
};

}  // namespace GameUI::Battle::HUD::Tutorial

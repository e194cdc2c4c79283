#pragma once

#include "engine/render/MeshRenderer.h"

namespace GameUI {

// Outlines one piece of a weapon's model. The game itself doesn't use it.
class WeaponOutlineView : public engine::Component {
 public:
  // Once for a model: its pieces can be hit by rays from then on.
  void Setup(std::string systemName);
  void SetupWeapon();
  // By the name of its object.
  void OutlineSelectedPart(std::string_view collName);
  void DeselectOutlinedPart();

 protected:
  void OnCreated() override;

 private:
  struct Piece {
    engine::Ref<engine::MeshRenderer> Renderer;
    engine::Ref<engine::Material> OwnMaterial;
  };

  std::vector<Piece> _pieces;
  engine::Ref<engine::Material> _outlineMaterial;
  std::string _systemName;

  COMPONENT(WeaponOutlineView, engine::Component)
  FIELDS()
};

}  // namespace GameUI

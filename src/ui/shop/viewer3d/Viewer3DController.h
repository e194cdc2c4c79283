#pragma once

#include "ui/shop/viewer3d/View3DContainer.h"

namespace GameUI {

class CharacterView3DContainer;
class WeaponView3DContainer;

// The 3D stage behind the menu's windows, with a container for each kind of item. A window shows an item so:
//
//   const auto stage = (*Viewer3DController::Instance())[ContainedItemType::Boosters];
//   stage->InitDataModel(booster);
//   stage->Instantiate3DModel(booster->ResourceMenuModelPath(), booster->SystemName());
//   stage->EnableCurrent();  // and DisableCurrent() when it is hidden
//
// The part "ViewerArea" in its template lets the finger turn the model.
class Viewer3DController : public engine::Component {
 public:
  // None outside of the menu.
  static engine::Ref<Viewer3DController> Instance();

  // None, and logged, for a kind without a container.
  engine::Ref<View3DContainer> operator[](ContainedItemType type) const;
  engine::Ref<CharacterView3DContainer> Character() const;
  engine::Ref<WeaponView3DContainer> Weapon() const;
  // Before the scene changes: what came from the pool goes back.
  void Dispose();

 protected:
  void OnCreated() override;

 private:
  engine::Ref<View3DContainer> GetContainer(ContainedItemType type) const;

  engine::Ref<engine::Object> _windowsContainer;
  std::vector<engine::Ref<View3DContainer>> _containers;
  engine::Ref<engine::Camera> _camera;

  COMPONENT(Viewer3DController, engine::Component)
  FIELDS(_windowsContainer, _containers, _camera)
};

}  // namespace GameUI

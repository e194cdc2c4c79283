#pragma once

#include "engine/math/Box.h"
#include "engine/math/Curve.h"
#include "ui/shop/viewer3d/View3DContainer.h"

namespace GameUI {

// Has an object between pivot and model, which is turned and shifted to frame the model.
class ModelWithCollider3DContainer : public View3DContainer {
 public:
  const ObjectRef& PositioningContainer() const { return _positioningContainer; }
  void InitContainer(const engine::Ref<engine::Camera>& camera) override;
  void ResetRotation() override;

 protected:
  // Slides it through the world in 1 / speed seconds; ends early when it is destroyed.
  static engine::Routine MoveTo(ObjectRef object, engine::Vec3 target, float speed, engine::Curve curve);
  // The longest side comes to lie across the screen.
  void RotateContainerConsiderBounds(const engine::Box& worldBounds);
  // The middle comes to lie on the pivot.
  void CenterContainerModelConsiderBounds(const engine::Box& worldBounds);

  ObjectRef _positioningContainer;

 private:
  engine::Vec3 _startPositioningRotation;

  COMPONENT(ModelWithCollider3DContainer, View3DContainer)
  FIELDS(_positioningContainer)
};

// Shows the menu model of the item that it was given; the arguments of Instantiate3DModel don't count.
class ItemView3DContainer : public ModelWithCollider3DContainer {
 public:
  // Throws BadCast for an item of another kind.
  void InitDataModel(const std::shared_ptr<JexItem>& item) override;
  ObjectRef Instantiate3DModel(const std::string& fullPath, const std::string& systemName) override;

 protected:
  virtual bool Shows(const JexItem& item) const = 0;
  // For the log.
  virtual std::string KindName() const = 0;

 private:
  std::shared_ptr<JexItem> _item;

  COMPONENT(ItemView3DContainer, ModelWithCollider3DContainer)
  FIELDS()
};

class BoosterView3DContainer : public ItemView3DContainer {
  bool Shows(const JexItem& item) const override;
  std::string KindName() const override { return "Booster"; }

  COMPONENT(BoosterView3DContainer, ItemView3DContainer)
  FIELDS()
};

class KillStreakView3DContainer : public ItemView3DContainer {
  bool Shows(const JexItem& item) const override;
  std::string KindName() const override { return "KillStreak"; }

  COMPONENT(KillStreakView3DContainer, ItemView3DContainer)
  FIELDS()
};

}  // namespace GameUI

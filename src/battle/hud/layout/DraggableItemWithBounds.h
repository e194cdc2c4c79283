#pragma once

#include <optional>
#include <vector>

#include "engine/math/Box.h"
#include "engine/ui/ScrollView.h"

namespace GameHUDLayoutConstruction {

class BaseDraggableItemWithBounds;

class IDraggableItemWithBoundsEventsListener {
 public:
  virtual ~IDraggableItemWithBoundsEventsListener() = default;
  virtual void OnPress(BaseDraggableItemWithBounds& item, bool isPressed) = 0;
  virtual void OnDrag(BaseDraggableItemWithBounds& item, engine::Vec2 delta) = 0;
  virtual void OnDragEnd(BaseDraggableItemWithBounds& item) = 0;
};

// Marks a part of the HUD that the player may move and resize. A stored layout knows it by its object's name.
class BaseDraggableItemWithBounds : public engine::DragItem {
 public:
  // For the editor, which outlives its copy's touches.
  virtual void Init(IDraggableItemWithBoundsEventsListener* listener);
  virtual void AddCollider() = 0;

  // In the world, as of the last update.
  const engine::Box& Bounds() const { return _cachedBounds; }
  virtual void UpdateBoundsCache() { _cachedBounds = CalculateBounds(); }
  bool CanStayInIntersections() const { return _canStayInIntersections; }
  // The item whose place this one is stored with; may be none.
  const engine::Ref<BaseDraggableItemWithBounds>& FollowedItem() const { return _followedItem; }
  // A stored layout may have them lie on each other.
  bool MayMeet(const BaseDraggableItemWithBounds& other) const;
  // As its template has it.
  engine::Vec3 InitScale() const { return _initScale.value_or(Owner().LocalScale()); }

  void SetPositionAndScale(const engine::Vec3& position, const engine::Vec3& scale);
  // These do nothing to an item that isn't interactable.
  void SetScaleMultiplayer(float multiplier);
  void StoreStartPositionAndScale();
  void RestoreStartPosition();
  void RestoreStartScale();
  // Wholly into its screen, if it sticks out.
  void ReturnToScreen();

 protected:
  virtual engine::Box CalculateBounds() const = 0;
  void OnItemPress(bool pressed) override;
  void OnItemMove(const engine::Vec3& delta) override;
  void OnItemDropped(const engine::Ref<engine::Object>& surface) override;

 private:
  bool _forceChangeStateToActive = false;  // the editor shows it although it starts hidden
  bool _canStayInIntersections = false;
  engine::Ref<BaseDraggableItemWithBounds> _followedItem;

  IDraggableItemWithBoundsEventsListener* _listener = nullptr;
  engine::Box _cachedBounds;
  engine::Vec3 _startPosition;
  engine::Vec3 _startScale;
  std::optional<engine::Vec3> _initScale;  // taken before the first change: a hidden item is placed, too

  COMPONENT(BaseDraggableItemWithBounds, engine::DragItem)
  FIELDS(_forceChangeStateToActive, _canStayInIntersections, _followedItem)
};

// An item that is as large as its widgets.
class DraggableItemWithWexaBounds : public BaseDraggableItemWithBounds {
 public:
  void AddCollider() override;

 protected:
  engine::Box CalculateBounds() const override;

 private:
  bool _calculateSelfAndChildrenBounds = true;
  std::vector<engine::Ref<engine::Object>> _panels;  // whose widgets count too

  COMPONENT(DraggableItemWithWexaBounds, BaseDraggableItemWithBounds)
  FIELDS(_calculateSelfAndChildrenBounds, _panels)
};

}  // namespace GameHUDLayoutConstruction

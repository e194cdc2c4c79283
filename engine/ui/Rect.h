#pragma once

#include <array>
#include <vector>

#include "engine/core/Component.h"
#include "engine/math/Box.h"
#include "engine/math/Rectangle.h"

namespace engine {

class Panel;

NAMED_ENUM(AnchorSide, Left, Right, Bottom, Top)

// Where one side of a rectangle is held: a part of the target's width or height (0 = left or bottom, 1 = right or top)
// and an offset in units. Without a target the side is free.
struct AnchorPoint {
  Ref<Object> Target;
  float Relative = 0;
  int Offset = 0;
  FIELDS(Target, Relative, Offset)
};

// What widgets and panels share: a rectangle whose sides can be anchored to others, and an alpha that reaches
// everything below. Sizes are whole UI units. What is read right after a change is final.
class UIRect : public Component {
 public:
  UIRect();
  ~UIRect() override;

  // In the object's own space.
  virtual Rectangle LocalRect() const = 0;
  // Bottom left, top left, top right, bottom right.
  std::array<Vec3, 4> WorldCorners() const;
  Vec3 WorldCentre() const;

  virtual float Alpha() const = 0;
  virtual void SetAlpha(float alpha) = 0;
  // Its own, multiplied by those of all above it.
  float FinalAlpha() const;

  // ---- anchors
  const AnchorPoint& Anchor(AnchorSide side) const { return _anchors[static_cast<std::size_t>(side)]; }
  // To the target's same side. No target frees the side: it keeps its distance to the opposite one.
  void SetAnchor(AnchorSide side, const Ref<Object>& target, int offset = 0);
  void SetAnchor(AnchorSide side, const Ref<Object>& target, float relative, int offset);
  // Takes effect with the next ResetAndUpdateAnchors.
  void SetAnchorSilently(AnchorSide side, const AnchorPoint& point) {
    _anchors[static_cast<std::size_t>(side)] = point;
  }
  // All four sides; zeros fill the target.
  void AnchorTo(const Ref<Object>& target, int left = 0, int bottom = 0, int right = 0, int top = 0);
  // The place stays.
  void ClearAnchors();
  // Forgets what it knew of the targets; they stay.
  void ResetAnchors();
  void UpdateAnchors();
  void ResetAndUpdateAnchors() {
    ResetAnchors();
    UpdateAnchors();
  }
  bool IsAnchored() const;

 protected:
  // Takes a rectangle given in the parent's space.
  virtual void TakeRect(const Rectangle& rect) = 0;
  // Everything that is anchored to this rectangle follows, now.
  void RectChanged();
  // Code gave it another size: that stays, and so does a side that alone is anchored. How far the lower left and the
  // upper right corner moved.
  void KeepSize(const Vec2& low, const Vec2& high);
  void AlphaChanged();

  void OnEnabled() override;
  void OnDisabled() override;
  void OnFieldsSet() override;
  void OnPoseChanged() override;

 private:
  friend class Layout;

  void ApplyAnchors();
  void Follow();
  void Unfollow();
  Rectangle TargetRect(const Object& target) const;

  std::array<AnchorPoint, 4> _anchors;
  std::vector<UIRect*> _targets;    // that this one follows
  std::vector<UIRect*> _followers;  // that are anchored to this one
  bool _stale = false;              // waits for its anchors to be applied
  bool _applying = false;
  bool _polled = false;  // follows a target that is no rectangle

  COMPONENT(UIRect, Component)
  FIELDS(FIELD_AS(_anchors[0], "LeftAnchor"), FIELD_AS(_anchors[1], "RightAnchor"),
         FIELD_AS(_anchors[2], "BottomAnchor"), FIELD_AS(_anchors[3], "TopAnchor"))
};

}  // namespace engine

#pragma once

#include "engine/core/Object.h"
#include "foundation/TransformVersion.h"

// Where the object that a constraint follows is found.
struct ConstraintTargetInfo {
  explicit ConstraintTargetInfo(const engine::Ref<engine::Object>& target);

  std::string TargetPath;  // below its topmost object
  std::string TargetRootName;
};

// Keeps objects at a fixed offset from another one, the bind.
class IConstraintBind {
 public:
  virtual ~IConstraintBind() = default;

  virtual engine::Ref<engine::Object> Bind() const = 0;
  // The present offset from a new bind is the one that is kept.
  virtual void SetBind(const engine::Ref<engine::Object>& bind) = 0;
  // The offset of this pose in the world is the one that is kept.
  virtual void SetInitialOffset(const engine::Vec3& position, const engine::Quat& rotation) = 0;
  ConstraintTargetInfo GetBindInfo() const { return ConstraintTargetInfo(Bind()); }
};

// For its own object, after the animation. The game itself doesn't use it: what follows a bone hangs below it.
class ConstraintBind : public engine::Component, public IConstraintBind {
 public:
  engine::Ref<engine::Object> Bind() const override { return _bind; }
  void SetBind(const engine::Ref<engine::Object>& bind) override;
  void SetInitialOffset(const engine::Vec3& position, const engine::Quat& rotation) override;
  void CalculateInitialOffset() { SetInitialOffset(Owner().Position(), Owner().Rotation()); }
  // The part of the way to its place that the object goes in each frame.
  float Weight() const { return _weight; }
  void SetWeight(float weight) { _weight = weight; }

 protected:
  void OnAfterFrame() override;

 private:
  TransformVersion _initialOffset;
  float _weight = 0;
  engine::Ref<engine::Object> _bind;

  COMPONENT(ConstraintBind, engine::Component, IConstraintBind)
  FIELDS(FIELD_AS(_initialOffset, "initialOffset"), FIELD_AS(_weight, "Weight"), FIELD_AS(_bind, "m_bind"))
};

// Several constraints with one bind and one weight. The game itself doesn't use it.
class ConstrainGroup : public engine::Component, public IConstraintBind {
 public:
  // That of the first constraint; none for an empty group.
  engine::Ref<engine::Object> Bind() const override;
  void SetBind(const engine::Ref<engine::Object>& bind) override;
  void SetInitialOffset(const engine::Vec3& position, const engine::Quat& rotation) override;
  // Reaches the constraints in the next frame; 0 doesn't.
  void SetWeight(float weight) { _weight = weight; }

  void AddConstraint(const engine::Ref<engine::Object>& constrained, const engine::Ref<engine::Object>& constraintTo);
  // The constraint stays on its object.
  void RemoveConstraint(const engine::Ref<engine::Object>& constrained);

 protected:
  void OnFrame() override;

 private:
  float _weight = 0;
  std::vector<engine::Ref<ConstraintBind>> _group;

  float _lastWeight = 0;

  COMPONENT(ConstrainGroup, engine::Component, IConstraintBind)
  FIELDS(FIELD_AS(_weight, "Weight"), FIELD_AS(_group, "group"))
};

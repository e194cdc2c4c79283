#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Layers.h"
#include "engine/math/Box.h"
#include "engine/math/Colour.h"
#include "engine/math/Projection.h"
#include "engine/render/RenderTarget.h"

namespace engine {

// What a camera paints before it draws: the sky, a colour, nothing but fresh depth, or nothing at all.
NAMED_ENUM(ClearMode, Sky, Colour, Depth, Nothing)

// Looks along its object's forward axis. Cameras draw in the order of their depth.
class Camera : public Component {
 public:
  // The first live one whose object is tagged "MainCamera", else none.
  static Ref<Camera> Main();
  // All live ones, lowest depth first.
  static std::vector<Ref<Camera>> All();

  // Degrees, vertical.
  float FieldOfView() const { return _fieldOfView; }
  void SetFieldOfView(float degrees) { _fieldOfView = degrees; }
  // Width to height: that of the target or the screen, until it is set.
  float Aspect() const;
  void SetAspect(float aspect) { _aspect = aspect; }
  bool Orthographic() const { return _orthographic; }
  void SetOrthographic(bool orthographic) { _orthographic = orthographic; }
  // Half the height of the view.
  float OrthographicSize() const { return _orthographicSize; }
  void SetOrthographicSize(float size) { _orthographicSize = size; }
  float Near() const { return _near; }
  float Far() const { return _far; }
  void SetRange(float near, float far);
  // Bit n shows layer n.
  LayerMask Mask() const { return _mask; }
  void SetMask(LayerMask mask) { _mask = mask; }
  float Depth() const { return _depth; }
  void SetDepth(float depth) { _depth = depth; }
  ClearMode Clears() const { return _clear; }
  void SetClears(ClearMode mode) { _clear = mode; }
  Colour Background() const { return _background; }
  void SetBackground(const Colour& colour) { _background = colour; }
  // None = the screen.
  Ref<RenderTarget> Target() const { return _target; }
  void SetTarget(const Ref<RenderTarget>& target) { _target = target; }

  // ---- places. Viewport: 0, 0 bottom left to 1, 1 top right; screen: pixels.
  // From the near plane on. Points outside of the view are allowed.
  Ray ViewportRay(float u, float v) const;
  Ray ViewportRay(const Vec3& point) const { return ViewportRay(point.x, point.y); }
  Ray ScreenRay(const Vec2& point) const;
  // z is the distance along the view, negative behind the camera; there x and y are mirrored.
  Vec3 WorldToViewport(const Vec3& point) const;
  Vec3 ViewportToWorld(const Vec3& point) const;
  Vec3 WorldToScreen(const Vec3& point) const;
  Vec3 ScreenToViewport(const Vec3& point) const;

  // The object's pose without its scale: x right, y up, z into the view.
  Matrix CameraToWorld() const;
  Matrix WorldToCamera() const { return CameraToWorld().Inverse(); }
  Projection ProjectionMatrix() const;
  // Whether the box touches the view.
  bool Sees(const Box& box) const;

  // Draws now, also when disabled.
  void RenderOnce();

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Vec2 PixelSize() const;

  float _fieldOfView = 60;
  float _aspect = 0;
  bool _orthographic = false;
  float _orthographicSize = 5;
  float _near = 0.1f;
  float _far = 500;
  LayerMask _mask{0xFFFFFFFF};
  float _depth = 0;
  ClearMode _clear = ClearMode::Sky;
  Colour _background;
  Ref<RenderTarget> _target;

  COMPONENT(Camera, Component)
  FIELDS(FIELD_AS(_fieldOfView, "FieldOfView"), FIELD_AS(_aspect, "Aspect"), FIELD_AS(_orthographic, "Orthographic"),
         FIELD_AS(_orthographicSize, "OrthographicSize"), FIELD_AS(_near, "Near"), FIELD_AS(_far, "Far"),
         FIELD_AS(_mask, "Mask"), FIELD_AS(_depth, "Depth"), FIELD_AS(_clear, "Clears"),
         FIELD_AS(_background, "Background"), FIELD_AS(_target, "Target"))
};

// Softens what the camera on its object has drawn.
class BlurEffect : public Component {
 public:
  float Strength() const { return _strength; }
  void SetStrength(float strength) { _strength = strength; }

 private:
  float _strength = 1;

  COMPONENT(BlurEffect, Component)
  FIELDS(FIELD_AS(_strength, "Strength"))
};

}  // namespace engine

/*
 * Declares two renderers that hold their points differently and pass them to one shared base for
 * drawing. LineRenderer keeps points that callers set, while TrailRenderer keeps points with
 * times, gathered by a Follow call in each frame. Both override WorldBounds and Draw and have a
 * WorldPoints of their own, which yields the plain positions that the base's DrawBand and BoundsOf
 * take. Colours, widths and the batch are private to the base.
 */
#pragma once

#include <memory>
#include <vector>

#include "engine/math/Colour.h"
#include "engine/render/Renderer.h"

namespace engine {

// Declaring it is enough here, since a shared_ptr may hold a type that is still incomplete.
struct Batch;

// Base of what is drawn as a band that faces the camera.
class BandRenderer : public Renderer {
 public:
  Colour StartColour() const { return _startColour; }
  Colour EndColour() const { return _endColour; }
  void SetStartColour(const Colour& colour) { _startColour = colour; }
  void SetEndColour(const Colour& colour) { _endColour = colour; }
  float StartWidth() const { return _startWidth; }
  float EndWidth() const { return _endWidth; }

 protected:
  void DrawBand(const std::vector<Vec3>& points, const Camera& camera, DrawList& list);
  Box BoundsOf(const std::vector<Vec3>& points) const;

 private:
  Colour _startColour = Colour::White();
  Colour _endColour = Colour::White();
  float _startWidth = 0.1f;
  float _endWidth = 0.1f;
  bool _additive = false;
  std::shared_ptr<Batch> _batch;

  COMPONENT(BandRenderer, Renderer)
  FIELDS(FIELD_AS(_startColour, "StartColour"), FIELD_AS(_endColour, "EndColour"), FIELD_AS(_startWidth, "StartWidth"),
         FIELD_AS(_endWidth, "EndWidth"), FIELD_AS(_additive, "Additive"))
};

class LineRenderer : public BandRenderer {
 public:
  int PointCount() const { return static_cast<int>(_points.size()); }
  // Throws OutOfRange.
  Vec3 Point(int index) const;
  void SetPoint(int index, const Vec3& point);
  // The reference is to the member itself, so iterators and references to its points don't outlast
  // a SetPoints.
  const std::vector<Vec3>& Points() const { return _points; }
  void SetPoints(std::vector<Vec3> points) { _points = std::move(points); }

  Box WorldBounds() const override;
  void Draw(const Camera& camera, DrawList& list) override;

 private:
  // Returns a new list, so the stored points stay in the space in which they were set.
  std::vector<Vec3> WorldPoints() const;

  std::vector<Vec3> _points{Vec3(), Vec3::Forward()};
  bool _worldSpace = true;  // else the points lie in the object's space

  COMPONENT(LineRenderer, BandRenderer)
  FIELDS(FIELD_AS(_points, "Points"), FIELD_AS(_worldSpace, "WorldSpace"))
};

// A band along the way that its object took.
class TrailRenderer : public BandRenderer {
 public:
  // Seconds that a point stays.
  float Length() const { return _length; }
  void SetLength(float seconds) { _length = seconds; }
  void Clear();
  int PointCount() const { return static_cast<int>(_points.size()); }

  Box WorldBounds() const override;
  void Draw(const Camera& camera, DrawList& list) override;
  // Once a frame, after everything has moved.
  void Follow();

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  // DrawBand takes bare positions, so the time has to be stripped before drawing.
  struct Place {
    Vec3 Position;
    float Time;
  };
  std::vector<Vec3> WorldPoints() const;

  float _length = 0.5f;
  float _step = 0.05f;  // metres between points
  std::vector<Place> _points;

  // The points aren't among the fields: a template sets how a trail behaves, not where it has
  // been.
  COMPONENT(TrailRenderer, BandRenderer)
  FIELDS(FIELD_AS(_length, "Length"), FIELD_AS(_step, "Step"))
};

}  // namespace engine

#pragma once

#include <memory>
#include <vector>

#include "engine/render/Batch.h"
#include "engine/ui/Widget.h"

namespace engine {

// Widgets of one panel that follow each other and share a picture, drawn at once.
class DrawCall {
 public:
  ~DrawCall();
  // Of this draw call alone: what is set here reaches no other widget.
  const Ref<Material>& OwnMaterial();
  const Batch& Content() const { return *_batch; }
  const std::vector<Widget*>& Widgets() const { return _widgets; }

 private:
  friend class Panel;
  struct Key {
    std::shared_ptr<Image> Picture;
    Ref<Material> Paint;
    int Layer = 0;
    bool operator==(const Key& o) const { return Picture == o.Picture && Paint == o.Paint && Layer == o.Layer; }
  };
  std::shared_ptr<Batch> _batch;
  std::vector<Widget*> _widgets;  // as they are drawn: by depth, then as in the hierarchy
  std::vector<Widget*> _changed;
  std::vector<std::unique_ptr<DrawCall>> _drawCalls;
  bool _collect = true;    // widgets came, went or changed their depth
  bool _group = true;      // a widget shows another picture
  bool _clipMoved = true;  // other widgets may be seen

  // ---- while it draws
  Matrix _worldToPanel;
  bool _clipped = false;
  Rectangle _visible;  // of its own clip region and those above
  Vec2 _softness;

  COMPONENT(Panel, UIRect)
  FIELDS(FIELD_AS(_alpha, "Alpha"), FIELD_AS(_depth, "Depth"), FIELD_AS(_sortingLayer, "SortingLayer"),
         FIELD_AS(_clips, "Clips"), FIELD_AS(_clipCentre, "ClipCentre"), FIELD_AS(_clipSize, "ClipSize"),
         FIELD_AS(_softClip, "SoftClip"), FIELD_AS(_clipSoftness, "ClipSoftness"))
};

}  // namespace engine

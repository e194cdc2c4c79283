#pragma once

#include <memory>
#include <vector>

#include "engine/render/Batch.h"
#include "engine/render/Material.h"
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

  Key _key;
  std::shared_ptr<Batch> _batch = std::make_shared<Batch>();
  std::vector<Widget*> _widgets;
  Ref<Material> _own;
  bool _rebuild = true;
  bool _shown = false;
};

// Draws the widgets below it, up to the next panel, with few draw calls. Can clip them to a region, which a scroll view
// moves over its content.
class Panel : public UIRect {
 public:
  ~Panel() override;

  float Alpha() const override { return _alpha; }
  void SetAlpha(float alpha) override;
  // Panels are drawn by sorting layer, then depth, then as in the hierarchy; those inside of others over them.
  int Depth() const { return _depth; }
  void SetDepth(int depth);
  int SortingLayer() const { return _sortingLayer; }
  void SetSortingLayer(int layer);

  // The clip region, else the whole screen.
  float Width() const { return LocalRect().width; }
  float Height() const { return LocalRect().height; }
  Rectangle LocalRect() const override;

  bool Clips() const { return _clips; }
  void SetClips(bool clips);
  // In the panel's own space.
  Vec2 ClipCentre() const { return _clipCentre; }
  Vec2 ClipSize() const { return _clipSize; }
  void SetClipRegion(const Vec2& centre, const Vec2& size);
  bool SoftClip() const { return _softClip; }
  void SetSoftClip(bool soft);
  Vec2 ClipSoftness() const { return _clipSoftness; }
  void SetClipSoftness(const Vec2& softness);
  Event<> OnClipMove;
  // Whether a point of the world lies in the clip regions of this panel and of those above it.
  bool Shows(const Vec3& worldPoint) const;
  // Whether a part of the rectangle lies inside of the clip regions of all panels above it.
  static bool InView(const UIRect& rect);

  void RebuildDrawCalls();
  // Draws anew what depends on the size of pixels, and lets the anchored follow.
  void ScreenChanged();
  const std::vector<std::unique_ptr<DrawCall>>& DrawCalls() const { return _drawCalls; }
  // All panels that are shown, in drawing order.
  static const std::vector<Panel*>& All();
  // Brings all batches up to date; once a frame, and when somebody can't wait.
  static void DrawAll();

 protected:
  void TakeRect(const Rectangle& rect) override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFieldsSet() override;
  void OnPoseChanged() override;

 private:
  friend class Widget;

  struct Rank;
  // What the widgets of one parent have in common.
  struct Surroundings {
    const Object* Parent = nullptr;
    int Round = 0;
    Panel* Drawer = nullptr;
    float Alpha = 1;
  };
  static void NoticeHierarchy();
  static const Surroundings& Above(const Object* parent);
  void Draw(int& order);
  void Collect();
  void CollectBelow(const Object& object);
  // The widget goes to another panel, or is hidden.
  void Drop(Widget& widget);
  void Forget(Widget& widget);
  void Group();
  void Refresh(Widget& widget);
  void Build(DrawCall& call);
  void Write(Widget& widget, DrawCall& call);
  void FindClip();
  void Clip(DrawCall& call) const;
  void ClipChanged();

  float _alpha = 1;
  int _depth = 0;
  int _sortingLayer = 0;
  bool _clips = false;
  Vec2 _clipCentre;
  Vec2 _clipSize{300, 200};
  bool _softClip = false;
  Vec2 _clipSoftness{4, 4};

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

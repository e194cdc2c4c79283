/*
 * Turns the widgets below the shown panels into batches of quads. DrawAll runs in the layout stage
 * of a frame and draws the panels in sorted order. A panel collects its widgets, finds its clip
 * region, refreshes the queued widgets, groups them into draw calls and builds those that changed.
 * Setters and callbacks mostly just raise flags such as _collect and _clipMoved for the next
 * round, and an earlier step raises flags for a later one, so the steps can't be swapped. The list
 * of shown panels, the round and the pixel raster are shared by all panels.
 */
#include "engine/ui/Panel.h"

#include "engine/core/App.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/render/Material.h"
#include "engine/ui/Ink.h"
#include "engine/ui/Layout.h"
#include "engine/ui/UIRoot.h"

namespace engine {

REGISTER(Panel)

namespace {

// A change within a draw call writes it anew from there on at worst, so none gets too long.
constexpr std::size_t WIDGETS_PER_CALL = 256;
// A text may grow by so many letters before its draw call is built anew.
constexpr std::uint32_t SPARE_CORNERS = 4 * 8;

// Not owned: OnEnabled enters a panel, OnDisabled and the destructor take it out. The order can be
// relied on only while sorted is true, so drawing order is read through All().
std::vector<Panel*> shown;
bool sorted = true;
int drawing = 0;  // the round, so that nothing is remembered beyond it

// Rectangles that don't meet give a width or height of 0 instead of a negative one: 0 to 10 and 15
// to 20 give left 15 and max(0, 10 - 15) = 0.
Rectangle Intersect(const Rectangle& a, const Rectangle& b) {
  const float left = std::max(a.x, b.x);
  const float bottom = std::max(a.y, b.y);
  return {left, bottom, std::max(0.0f, std::min(a.Right(), b.Right()) - left),
          std::max(0.0f, std::min(a.Top(), b.Top()) - bottom)};
}

// The box around a rectangle that is seen from another space.
Rectangle Around(const Matrix& way, const Rectangle& rect) {
  // One corner and the two edges that leave it are enough. An edge that points left or down moves
  // the box's own corner: after a quarter turn counterclockwise the up edge is (-height, 0), so x
  // is a.x - height and the box is as wide as the rectangle was high.
  const Vec3 a = way.Point({rect.x, rect.y, 0});
  const Vec3 right = way.AxisX * rect.width;
  const Vec3 up = way.AxisY * rect.height;
  const float x = a.x + std::min(0.0f, right.x) + std::min(0.0f, up.x);
  const float y = a.y + std::min(0.0f, right.y) + std::min(0.0f, up.y);
  return {x, y, std::abs(right.x) + std::abs(up.x), std::abs(right.y) + std::abs(up.y)};
}

// Rectangles that merely touch along an edge don't overlap.
bool Overlap(const Rectangle& a, const Rectangle& b) {
  return a.x < b.Right() && b.x < a.Right() && a.y < b.Top() && b.y < a.Top();
}

// Where the pixels of the screen lie in the world of the widgets.
struct PixelRaster {
  Vec3 Origin;  // the bottom left corner of the screen
  float Size = 0;

  // The screen is 2 units high around the first root, so at 1080 pixels one of them is 2 / 1080
  // units. Without a root or a screen Size stays 0, which Write takes as a sign not to snap.
  static PixelRaster Now() {
    PixelRaster raster;
    if (!UIRoot::List().empty() && App::ScreenHeight() > 0) {
      const Object& root = UIRoot::List().front()->Owner();
      raster.Size = 2 / static_cast<float>(App::ScreenHeight());
      raster.Origin = root.Position() - Vec3(static_cast<float>(App::ScreenWidth()) * raster.Size / 2, 1, 0);
    }
    return raster;
  }
  // Gives the way to the nearest pixel corner, not the corner itself. With the origin at 0 and
  // Size 0.01, x = 0.123 rounds to 12 pixels and gives -0.003. Size must be above 0, as it is
  // divided by.
  Vec3 ToNearest(const Vec3& point) const {
    return {std::round((point.x - Origin.x) / Size) * Size + Origin.x - point.x,
            std::round((point.y - Origin.y) / Size) * Size + Origin.y - point.y, 0};
  }
};
PixelRaster raster;

}  // namespace

// _shown tells whether the batch is entered in Batches, so one that was never added isn't removed.
DrawCall::~DrawCall() {
  if (_shown) {
    Batches::Remove(_batch);
  }
}

// Made at the first request and put into the batch at once, so nothing has to be rebuilt. _key
// keeps the shared material, so that Group still finds this draw call again and then prefers _own.
const Ref<Material>& DrawCall::OwnMaterial() {
  if (!_own) {
    _own = _key.Paint ? _key.Paint->Copy() : Material::Create("Unlit");
    _batch->Paint = _own;
  }
  return _own;
}

Panel::~Panel() {
  std::erase(shown, this);
  // Drop empties the widget's entry in _widgets but doesn't erase it, so this loop stays valid.
  // Without it the widgets would keep pointers to this panel and its draw calls.
  for (Widget* widget : _widgets) {
    if (widget != nullptr) {
      Drop(*widget);
    }
  }
}

// A panel inside of another one is never drawn beneath it, whatever its own depth says.
struct Panel::Rank {
  int Layer;
  int Depth;
  std::vector<int> Place;  // in the hierarchy
  Panel* Ranked;

  // Takes the greatest pair of layer and depth on the way up to the root. A panel of depth 1
  // inside of one of depth 5 ranks at 5 too, and Place then decides between the two.
  explicit Rank(Panel& panel) : Layer(panel._sortingLayer), Depth(panel._depth), Ranked(&panel) {
    for (const Object* at = &panel.Owner(); at != nullptr; at = at->Parent().Get()) {
      Place.push_back(at->SiblingIndex());
      const Ref<Panel> outer = at == &panel.Owner() ? Ref<Panel>() : at->Get<Panel>();
      if (outer && std::pair(outer->_sortingLayer, outer->_depth) > std::pair(Layer, Depth)) {
        Layer = outer->_sortingLayer;
        Depth = outer->_depth;
      }
    }
    // Gathered from the panel upwards, but compared from the root down. A shorter path that begins
    // a longer one is less, so {0, 2} comes before {0, 2, 1}: the outer panel is drawn first.
    std::reverse(Place.begin(), Place.end());
  }
  bool operator<(const Rank& o) const { return std::tie(Layer, Depth, Place) < std::tie(o.Layer, o.Depth, o.Place); }
};

// Siblings are drawn in their order.
void Panel::NoticeHierarchy() {
  // The revision tells that something changed, not where, so every shown panel collects anew.
  static int known = 0;
  if (known != Object::HierarchyRevision()) {
    known = Object::HierarchyRevision();
    sorted = false;
    for (Panel* panel : shown) {
      panel->_collect = true;
    }
  }
}

const std::vector<Panel*>& Panel::All() {
  NoticeHierarchy();
  if (!sorted) {
    sorted = true;
    // A rank walks up the hierarchy, so it is worked out once for each panel and not in each
    // comparison. The result goes back into shown, and callers get that live list: enabling or
    // disabling a panel while walking it changes it under them.
    std::vector<Rank> ranks;
    for (Panel* panel : shown) {
      ranks.emplace_back(*panel);
    }
    std::sort(ranks.begin(), ranks.end());
    std::transform(ranks.begin(), ranks.end(), shown.begin(), [](const Rank& rank) { return rank.Ranked; });
  }
  return shown;
}

void Panel::SetAlpha(float alpha) {
  if (alpha != _alpha) {
    _alpha = alpha;
    AlphaChanged();
  }
}

// Vertices stay as they are: the next All() sorts, and Draw hands out the order of the batches
// anew in each round.
void Panel::SetDepth(int depth) {
  _depth = depth;
  sorted = false;
}

void Panel::SetSortingLayer(int layer) {
  _sortingLayer = layer;
  sorted = false;
}

// ---- the clip region

Rectangle Panel::LocalRect() const {
  Layout::Settle();
  if (_clips) {
    return {_clipCentre.x - _clipSize.x / 2, _clipCentre.y - _clipSize.y / 2, _clipSize.x, _clipSize.y};
  }
  // Without a clip region the panel covers the screen, brought from the root's space into its own.
  // A panel without a root falls back to its clip size around its origin.
  if (const Ref<UIRoot> root = HasOwner() ? GetInParents<UIRoot>() : nullptr) {
    const Rectangle screen = root->ScreenRect();
    return Owner().Parent() == &root->Owner() && Owner().LocalPosition() == Vec3()
               ? screen
               : Around(Owner().WorldToLocal() * root->Owner().LocalToWorld(), screen);
  }
  return {-_clipSize.x / 2, -_clipSize.y / 2, _clipSize.x, _clipSize.y};
}

void Panel::SetClips(bool clips) {
  if (clips != _clips) {
    _clips = clips;
    ClipChanged();
  }
}

void Panel::SetClipRegion(const Vec2& centre, const Vec2& size) {
  // Setting the same region again neither marks panels nor raises the event.
  if (centre.x == _clipCentre.x && centre.y == _clipCentre.y && size.x == _clipSize.x && size.y == _clipSize.y) {
    return;
  }
  _clipCentre = centre;
  _clipSize = {std::max(0.0f, size.x), std::max(0.0f, size.y)};
  ClipChanged();
  // Raised last, so that listeners already find the new region.
  OnClipMove();
}

void Panel::SetSoftClip(bool soft) {
  // FindClip takes the softness from the panel's own fields alone, so the panels below needn't be
  // marked here, unlike in ClipChanged.
  _softClip = soft;
  _clipMoved = true;
}

void Panel::SetClipSoftness(const Vec2& softness) {
  _clipSoftness = softness;
  _clipMoved = true;
}

// The regions of the panels below lie within this one.
void Panel::ClipChanged() {
  _clipMoved = true;
  for (Panel* panel : shown) {
    if (panel != this && !panel->_clipMoved && HasOwner() && panel->Owner().IsChildOf(Owner())) {
      panel->_clipMoved = true;
    }
  }
  RectChanged();
}

// The rectangle comes in the parent's space, the clip region is in the panel's own. With the panel
// at (10, 0), a centre of (50, 20) becomes (40, 20); the region moves, the panel stays.
void Panel::TakeRect(const Rectangle& rect) {
  const Vec3 at = Owner().LocalPosition();
  SetClipRegion({rect.Centre().x - at.x, rect.Centre().y - at.y}, {rect.width, rect.height});
}

bool Panel::Shows(const Vec3& worldPoint) const {
  for (const Object* object = &Owner(); object != nullptr; object = object->Parent().Get()) {
    const Ref<Panel> panel = object->Get<Panel>();
    if (panel && panel->_clips && !panel->LocalRect().Contains(object->PointToLocal(worldPoint))) {
      return false;
    }
  }
  return true;
}

// A panel on the rectangle's own object counts too. The test uses the box around the rectangle, so
// a turned one may count as in view when just its box reaches into a region.
bool Panel::InView(const UIRect& rect) {
  const Matrix& place = rect.Owner().LocalToWorld();
  for (const Object* object = &rect.Owner(); object != nullptr; object = object->Parent().Get()) {
    const Ref<Panel> panel = object->Get<Panel>();
    if (panel && panel->_clips &&
        !Overlap(Around(object->WorldToLocal() * place, rect.LocalRect()), panel->LocalRect())) {
      return false;
    }
  }
  return true;
}

// Folds its own clip region and those above into one rectangle in the panel's space. _worldToPanel
// has to be set first, as the outer regions are brought here with it.
void Panel::FindClip() {
  _clipMoved = false;
  _worldToPanel = Owner().WorldToLocal();
  _clipped = _clips;
  _visible = LocalRect();
  _softness = _clips && _softClip ? _clipSoftness : Vec2();
  for (const Object* object = Owner().Parent().Get(); object != nullptr; object = object->Parent().Get()) {
    const Ref<Panel> panel = object->Get<Panel>();
    if (panel && panel->_clips) {
      const Rectangle outer = Around(_worldToPanel * object->LocalToWorld(), panel->LocalRect());
      // While nothing clips yet, _visible is just the panel's rectangle and is replaced, not cut.
      // Otherwise 0 to 100 within -50 to 60 leaves 0 to 60.
      _visible = _clipped ? Intersect(_visible, outer) : outer;
      _clipped = true;
    }
  }
  for (const std::unique_ptr<DrawCall>& call : _drawCalls) {
    Clip(*call);
  }
}

// The area is in the panel's space, so the batch gets the panel's frame along with it. FindClip
// calls this for the draw calls there are, Group for those it has just set up.
void Panel::Clip(DrawCall& call) const {
  Batch& batch = *call._batch;
  batch.Clipped = _clipped;
  if (_clipped) {
    batch.ClipFrame = Owner().LocalToWorld();
    batch.ClipArea = _visible;
    batch.ClipSoftness = _softness;
  }
}

// ---- which widgets it draws

void Panel::RebuildDrawCalls() {
  // Collecting also leads to grouping, but draw calls that end up with the same widgets keep their
  // vertices.
  _collect = true;
}

void Panel::ScreenChanged() {
  for (Widget* widget : _widgets) {
    if (widget != nullptr) {
      widget->MarkChanged();
    }
  }
  ClipChanged();
}

void Panel::Collect() {
  _collect = false;
  _group = true;
  std::vector<Widget*> before;
  before.swap(_widgets);
  for (Widget* widget : before) {
    if (widget != nullptr) {
      // Marks the widget as not found yet. One that still has -1 after the walk is gone from this
      // panel and is forgotten below; the others keep their corners and their draw call.
      widget->_place = -1;
    }
  }
  CollectBelow(Owner());
  // Stable, so that widgets of equal depth stay in the order of the hierarchy in which they were
  // gathered.
  std::stable_sort(_widgets.begin(), _widgets.end(),
                   [](const Widget* a, const Widget* b) { return a->_depth < b->_depth; });
  // Drop finds a widget's entry by its _place, so the places are given after sorting.
  for (std::size_t i = 0; i < _widgets.size(); ++i) {
    _widgets[i]->_place = static_cast<int>(i);
  }
  for (Widget* widget : before) {
    if (widget != nullptr && widget->_place < 0) {
      Forget(*widget);
    }
  }
}

// Stops at another enabled panel, which draws what is below it. A disabled one doesn't stop the
// walk, so its widgets fall to this panel.
void Panel::CollectBelow(const Object& object) {
  const Ref<Panel> panel = &object == &Owner() ? Ref<Panel>(this) : object.Get<Panel>();
  if (!object.ActiveInHierarchy() || (panel && panel != this && panel->ActiveAndEnabled())) {
    return;
  }
  for (const Ref<Widget>& widget : object.GetAll<Widget>()) {
    if (widget->ActiveAndEnabled()) {
      if (widget->_drawnBy != this) {
        if (widget->_drawnBy != nullptr) {  // it came here from another panel
          // Drop clears _drawnBy, so it has to come before this panel is entered there.
          widget->_drawnBy->Drop(*widget);
        }
        widget->_drawnBy = this;
        widget->Queue();
      }
      _widgets.push_back(widget.Get());
    }
  }
  for (const std::unique_ptr<Object>& child : object.Children()) {
    CollectBelow(*child);
  }
}

void Panel::Forget(Widget& widget) {
  if (widget._queued >= 0) {
    // Emptied and not erased, as the _queued of other widgets are places in this list.
    _changed[static_cast<std::size_t>(widget._queued)] = nullptr;
  }
  widget._place = widget._queued = -1;
  widget._drawnBy = nullptr;
  if (DrawCall* call = std::exchange(widget._drawCall, nullptr)) {
    call->_rebuild = true;  // also when the widget is back before the next picture, by then with another look
  }
}

// The gap left in _widgets keeps the places of the others valid; it lasts until the next Collect,
// which _collect asks for.
void Panel::Drop(Widget& widget) {
  _collect = true;
  if (widget._place >= 0) {
    _widgets[static_cast<std::size_t>(widget._place)] = nullptr;
  }
  Forget(widget);
}

// Multiplies the alphas of the widgets and enabled panels from the parent up to the root, such as
// 0.5 * 0.8 = 0.4, and takes the nearest enabled panel as the drawer. The last answer is kept for
// siblings that follow each other; the next call may overwrite it, so don't hold on to the
// reference.
const Panel::Surroundings& Panel::Above(const Object* parent) {
  static Surroundings last;
  if (last.Parent != parent || parent == nullptr || last.Round != drawing) {
    last = {parent, drawing, nullptr, 1};
    for (const Object* object = parent; object != nullptr; object = object->Parent().Get()) {
      if (const Ref<Widget> widget = object->Get<Widget>()) {
        last.Alpha *= widget->Alpha();
      }
      const Ref<Panel> panel = object->Get<Panel>();
      if (panel && panel->ActiveAndEnabled()) {
        last.Alpha *= panel->Alpha();
        last.Drawer = last.Drawer == nullptr ? panel.Get() : last.Drawer;
      }
    }
  }
  return last;
}

// ---- drawing

void Panel::DrawAll() {
  Layout::MarkPolled();
  Layout::Settle();
  // A widget that went to another panel, or new glyphs that made the picture grow, ask for a second round. Glyphs that
  // somebody else has asked for since the last call count too.
  constexpr int ROUNDS = 3;
  // Kept between calls, so that a change of the glyphs since the last one is noticed.
  static int ink = Ink::Generation();
  raster = PixelRaster::Now();
  NoticeHierarchy();
  for (int round = 0; round < ROUNDS; ++round) {
    ++drawing;
    // One count runs through all panels: if the first has 3 draw calls they get 0 to 2, and the
    // next panel goes on at 3.
    int order = 0;
    for (Panel* panel : All()) {
      panel->Draw(order);
    }
    const bool again = std::any_of(shown.begin(), shown.end(), [](const Panel* panel) { return panel->_collect; });
    // New glyphs make all panels draw anew, which takes another round. What is still marked after
    // the last round waits for the next call.
    if (std::exchange(ink, Ink::Generation()) != Ink::Generation()) {
      for (Panel* panel : shown) {
        panel->ScreenChanged();
      }
    } else if (!again) {
      break;
    }
  }
}

void Panel::Draw(int& order) {
  if (_collect) {
    Collect();
  }
  if (_clipMoved) {
    // Refresh tests the widgets against _visible, so this comes first; all are queued since any of
    // them may have come into view or left it.
    FindClip();
    for (Widget* widget : _widgets) {
      widget->Queue();
    }
  }
  // Goes by index and reads the size each time, as refreshing runs the widgets' own code and may
  // lengthen the list. _queued is reset beforehand, so that a widget can be queued again
  // meanwhile.
  for (std::size_t i = 0; i < _changed.size(); ++i) {
    if (Widget* widget = _changed[i]) {
      widget->_queued = -1;
      Refresh(*widget);
    }
  }
  _changed.clear();
  // After the refresh, which may find that a widget shows another picture.
  if (_group) {
    Group();
  }
  for (const std::unique_ptr<DrawCall>& call : _drawCalls) {
    if (call->_rebuild) {
      Build(*call);
    }
    call->_batch->Order = order++;
  }
}

void Panel::Refresh(Widget& widget) {
  const Surroundings& above = Above(widget.Owner().Parent().Get());
  // An enabled panel on the widget's own object draws it, before any above. Above starts at the
  // parent, so that panel's alpha is multiplied in separately.
  const Ref<Panel> own = widget.Owner().Get<Panel>();
  const bool hasOwn = own && own->ActiveAndEnabled();
  Panel* drawer = hasOwn ? own.Get() : above.Drawer;
  if (drawer != this) {
    // The widget belongs elsewhere: both panels collect, and DrawAll goes another round in which
    // it changes hands.
    _collect = true;
    if (drawer != nullptr) {
      drawer->_collect = true;
    }
    return;
  }
  widget._alphaAbove = hasOwn ? above.Alpha * own->_alpha : above.Alpha;
  const Matrix& place = widget.Owner().LocalToWorld();
  widget._inView = widget._alphaAbove * widget._colour.a > 0.001f &&
                   (!_clipped || Overlap(Around(_worldToPanel * place, widget.LocalRect()), _visible));
  if (widget._redraw) {
    // Asked for even when out of view, since the picture decides on the grouping.
    std::shared_ptr<Image> picture = widget.Picture();
    if (picture != widget._picture) {
      widget._picture = std::move(picture);
      _group = true;
    }
    // Out of view _redraw stays set, so the drawing is put off until the widget is seen.
    if (widget._inView) {
      widget._redraw = false;
      widget._quads.Corners.clear();
      widget._quads.OnPixels = false;
      Guarded([&widget] { widget.Draw(widget._quads); });
    }
  }
  DrawCall* call = widget._drawCall;
  if (call == nullptr || call->_rebuild) {
    return;
  }
  // With a room of 36 corners, growing from 4 to 20 rewrites just this widget's part, while 40
  // need the draw call built anew. When grouping is due the part isn't written here, so the call
  // is marked to be built.
  if (_group || (widget._inView && widget._quads.Corners.size() > widget._room)) {
    call->_rebuild = true;
  } else if (widget._room > 0) {
    Write(widget, *call);
  }
}

// Starts a new draw call where the key changes or the last one is full: pictures A, A, B, A make
// three, as merging the last A would change what lies over what. A widget without a picture is
// left out and doesn't part its neighbours.
void Panel::Group() {
  _group = false;
  std::vector<std::unique_ptr<DrawCall>> old;
  old.swap(_drawCalls);
  std::vector<std::vector<Widget*>> before;
  for (Widget* widget : _widgets) {
    if (widget->_picture == nullptr) {
      widget->_drawCall = nullptr;
      continue;
    }
    const DrawCall::Key key{widget->_picture, widget->Paint(), widget->Owner().Layer()};
    if (_drawCalls.empty() || !(_drawCalls.back()->_key == key) ||
        _drawCalls.back()->_widgets.size() >= WIDGETS_PER_CALL) {
      // One that showed the same before keeps its material and its buffers.
      const auto same = std::find_if(old.begin(), old.end(), [&key](const std::unique_ptr<DrawCall>& call) {
        return call != nullptr && call->_key == key;
      });
      _drawCalls.push_back(same != old.end() ? std::move(*same) : std::make_unique<DrawCall>());
      DrawCall& call = *_drawCalls.back();
      // The former widgets are kept for the comparison at the end, where a reused draw call with
      // the same list isn't built again.
      before.push_back(std::exchange(call._widgets, {}));
      call._key = key;
      call._batch->Picture = key.Picture;
      call._batch->Paint = call._own ? call._own : key.Paint;
      call._batch->Layer = key.Layer;
      Clip(call);
    }
    _drawCalls.back()->_widgets.push_back(widget);
    widget->_drawCall = _drawCalls.back().get();
  }
  for (std::size_t i = 0; i < _drawCalls.size(); ++i) {
    _drawCalls[i]->_rebuild = _drawCalls[i]->_rebuild || _drawCalls[i]->_widgets != before[i];
  }
}

void Panel::Build(DrawCall& call) {
  call._rebuild = false;
  Batch& batch = *call._batch;
  std::uint32_t count = 0;
  for (Widget* widget : call._widgets) {
    const std::uint32_t corners = widget->_inView ? static_cast<std::uint32_t>(widget->_quads.Corners.size()) : 0;
    widget->_firstCorner = count;
    // A widget out of view gets no room. A text of 5 letters with 20 corners gets 52 when it is
    // drawn on pixels; others get just what they need.
    widget->_room = corners == 0 || !widget->_quads.OnPixels ? corners : corners + SPARE_CORNERS;
    count += widget->_room;
  }
  batch.Vertices.resize(count);
  const std::size_t quads = count / 4;
  // Corners come in fours, and the indices depend on the quad's number alone, so those already
  // there stay right. Quad 2 gets 8, 9, 10, 8, 10, 11.
  const std::size_t known = batch.Indices.size() / 6;
  batch.Indices.resize(quads * 6);
  for (std::size_t i = known; i < quads; ++i) {
    const std::uint32_t first = static_cast<std::uint32_t>(i) * 4;
    const std::uint32_t corners[6] = {0, 1, 2, 0, 2, 3};
    for (std::size_t k = 0; k < 6; ++k) {
      batch.Indices[i * 6 + k] = first + corners[k];
    }
  }
  for (Widget* widget : call._widgets) {
    if (widget->_room > 0) {
      Write(*widget, call);
    }
  }
  ++batch.Revision;
  // The batch is entered in Batches only while it has vertices.
  if (call._shown != (count > 0)) {
    call._shown = count > 0;
    call._shown ? Batches::Add(call._batch) : Batches::Remove(call._batch);
  }
}

// Fills the widget's part of the vertices. Its corners must fit into _room, which Build and
// Refresh see to.
void Panel::Write(Widget& widget, DrawCall& call) {
  const Matrix& place = widget.Owner().LocalToWorld();
  Batch::Vertex* out = call._batch->Vertices.data() + widget._firstCorner;
  const std::vector<Quads::Corner>& corners = widget._quads.Corners;
  const std::size_t count = widget._inView ? corners.size() : 0;
  // From 0 to 256, so that the shift by 8 keeps full opacity: 255 * 256 >> 8 is 255, and half of
  // it gives 127.
  const std::uint32_t alpha = static_cast<std::uint32_t>(std::clamp(widget._alphaAbove, 0.0f, 1.0f) * 256 + 0.5f);
  const bool snaps = widget._quads.OnPixels && raster.Size > 0 && place.AxisX.y == 0 && place.AxisY.x == 0;
  Vec3 shift;
  for (std::size_t i = 0; i < count; ++i) {
    const Quads::Corner& corner = corners[i];
    const Vec3 point = place.Point(Vec3(corner.Position));
    // The first corner of a quad decides for all four, so that its size isn't changed by rounding.
    // Turned widgets aren't snapped.
    if (snaps && i % 4 == 0) {
      shift = raster.ToNearest(point);
    }
    const std::uint32_t opacity = ((corner.Colour >> 24) * alpha) >> 8;
    out[i] = {point + shift, corner.Uv, (corner.Colour & 0xFFFFFF) | opacity << 24};
  }
  // Without an area, the rest isn't seen.
  for (std::size_t i = count; i < widget._room; ++i) {
    out[i] = {place.Origin, {}, 0};
  }
  ++call._batch->Revision;
}

// ---- callbacks

void Panel::OnPoseChanged() {
  UIRect::OnPoseChanged();
  // _worldToPanel and the frame of the batches no longer fit. FindClip renews them, and the
  // widgets queued with it are written at their new places.
  _clipMoved = true;
}

// Fields are set past the setters, so what those would have marked is marked here.
void Panel::OnFieldsSet() {
  UIRect::OnFieldsSet();
  sorted = false;
  _collect = _clipMoved = true;
}

void Panel::OnEnabled() {
  UIRect::OnEnabled();
  if (std::find(shown.begin(), shown.end(), this) == shown.end()) {
    shown.push_back(this);
    sorted = false;
  }
  _collect = _clipMoved = true;
  if (const Ref<Object> parent = Owner().Parent()) {
    if (const Ref<Panel> above = parent->GetInParents<Panel>()) {
      above->_collect = true;  // its widgets were drawn by that one
    }
  }
}

void Panel::OnDisabled() {
  std::erase(shown, this);
  // Walks a copy, since Drop writes to _widgets. The draw calls are cleared only afterwards, as
  // Forget still marks the one a widget belongs to.
  for (Widget* widget : std::vector<Widget*>(_widgets)) {
    if (widget != nullptr) {
      Drop(*widget);
    }
  }
  _drawCalls.clear();
  if (const Ref<Object> parent = Owner().Parent()) {
    if (const Ref<Panel> above = parent->GetInParents<Panel>()) {
      above->_collect = true;
    }
  }
  UIRect::OnDisabled();
}

namespace {
const FrameHook draw(Frame::Stage::Layout, Panel::DrawAll);
}

}  // namespace engine

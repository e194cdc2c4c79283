/*
 * Keeps rectangles in place relative to the objects their sides are anchored to. Each UIRect
 * registers with the rectangles it follows, and a change of size or pose marks the followers as
 * stale in Layout. Layout::Run then applies their anchors in rounds, since placing one rectangle
 * can make others stale. Targets without a UIRect send no such news, so their followers are polled
 * instead. The links in _targets and _followers are raw pointers kept in pairs, and both ends must
 * be changed together.
 */
#include "engine/ui/Rect.h"

#include "engine/core/Log.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Panel.h"
#include "engine/ui/UIRoot.h"

namespace engine {

REGISTER(UIRect)

void Layout::Mark(UIRect& rect) {
  // The flag mirrors membership in the list, so a rectangle waits there once however often it is
  // marked.
  if (!rect._stale) {
    rect._stale = true;
    _stale.push_back(&rect);
  }
}

void Layout::Forget(UIRect& rect) {
  if (rect._stale) {
    rect._stale = false;
    // The entry is blanked, not erased, so the other entries keep their places; Run skips the
    // nulls.
    std::replace(_stale.begin(), _stale.end(), &rect, static_cast<UIRect*>(nullptr));
  }
}

void Layout::Poll(UIRect& rect, bool poll) {
  // Taking it out first keeps a rectangle from being polled twice.
  std::erase(_polled, &rect);
  if (poll) {
    _polled.push_back(&rect);
  }
}

void Layout::MarkPolled() {
  for (UIRect* rect : _polled) {
    Mark(*rect);
  }
}

void Layout::Run() {
  // Those that follow a rectangle placed here join the end of the list. Rectangles anchored in a circle never come to
  // rest, so each list of followers gets a few rounds.
  constexpr int ROUNDS = 8;
  _running = true;
  for (int round = 0; round < ROUNDS && !_stale.empty(); ++round) {
    std::vector<UIRect*> present;
    present.swap(_stale);
    // All flags fall before the first update, so a rectangle of this round can be marked again for
    // the next one by another that moves.
    for (UIRect* rect : present) {
      if (rect != nullptr) {
        rect->_stale = false;
      }
    }
    for (UIRect* rect : present) {
      if (rect != nullptr) {
        rect->UpdateAnchors();
      }
    }
  }
  // What is still waiting after the last round is dropped. Its flag must fall too, or Mark would
  // take it for listed and pass it over from then on.
  for (UIRect* rect : _stale) {
    if (rect != nullptr) {
      rect->_stale = false;
    }
  }
  _stale.clear();
  _running = false;
}

UIRect::UIRect() {
  _anchors[static_cast<std::size_t>(AnchorSide::Right)].Relative = 1;
  _anchors[static_cast<std::size_t>(AnchorSide::Top)].Relative = 1;
}

UIRect::~UIRect() {
  Layout::Forget(*this);
  Unfollow();
  for (UIRect* follower : _followers) {
    std::erase(follower->_targets, this);
  }
}

std::array<Vec3, 4> UIRect::WorldCorners() const {
  const Rectangle rect = LocalRect();
  const Matrix& place = Owner().LocalToWorld();
  return {place.Point({rect.x, rect.y, 0}), place.Point({rect.x, rect.Top(), 0}),
          place.Point({rect.Right(), rect.Top(), 0}), place.Point({rect.Right(), rect.y, 0})};
}

Vec3 UIRect::WorldCentre() const {
  return Owner().LocalToWorld().Point(Vec3(LocalRect().Centre()));
}

float UIRect::FinalAlpha() const {
  float alpha = 1;
  for (const Object* object = &Owner(); object != nullptr; object = object->Parent().Get()) {
    for (const Ref<UIRect>& rect : object->GetAll<UIRect>()) {
      alpha *= rect->Alpha();
    }
  }
  return alpha;
}

// ---- anchors

void UIRect::SetAnchor(AnchorSide side, const Ref<Object>& target, int offset) {
  SetAnchor(side, target, side == AnchorSide::Right || side == AnchorSide::Top ? 1.0f : 0.0f, offset);
}

void UIRect::SetAnchor(AnchorSide side, const Ref<Object>& target, float relative, int offset) {
  if (target && target == &Owner()) {
    Log::Warning("A widget can't be anchored to itself: " + Owner().ScenePath(), this);
    return;
  }
  _anchors[static_cast<std::size_t>(side)] = {target, relative, offset};
  ResetAndUpdateAnchors();
}

void UIRect::AnchorTo(const Ref<Object>& target, int left, int bottom, int right, int top) {
  if (target && target == &Owner()) {
    Log::Warning("A widget can't be anchored to itself: " + Owner().ScenePath(), this);
    return;
  }
  // The order is that of AnchorSide, left, right, bottom, top, and differs from that of the
  // parameters.
  _anchors = {{{target, 0, left}, {target, 1, right}, {target, 0, bottom}, {target, 1, top}}};
  ResetAndUpdateAnchors();
}

void UIRect::ClearAnchors() {
  for (AnchorPoint& anchor : _anchors) {
    anchor.Target = nullptr;
  }
  ResetAnchors();
}

void UIRect::ResetAnchors() {
  // The links are built anew from _anchors. A disabled rectangle gets none here; OnEnabled makes
  // them.
  Unfollow();
  if (ActiveAndEnabled()) {
    Follow();
  }
}

bool UIRect::IsAnchored() const {
  return std::any_of(_anchors.begin(), _anchors.end(),
                     [](const AnchorPoint& anchor) { return static_cast<bool>(anchor.Target); });
}

// The target's rectangle in the space of this one's parent. The near relatives are compared without a way through the
// world: whole numbers stay whole, and a parent that is scaled to nothing does no harm.
Rectangle UIRect::TargetRect(const Object& target) const {
  const Ref<Object> parent = Owner().Parent();
  const Ref<UIRect> rect = target.Get<UIRect>();
  const Ref<UIRoot> root = rect ? Ref<UIRoot>() : target.Get<UIRoot>();
  const Rectangle local = rect ? rect->LocalRect() : root ? root->ScreenRect() : Rectangle();
  if (parent == &target) {
    return local;
  }
  // An unrotated sibling needs only its position and scale: at x 100 with scale 2, a local
  // rectangle from -50 with width 100 starts at 0 and is 200 wide.
  if (target.Parent() == parent && target.LocalRotation() == Quat()) {
    const Vec3 at = target.LocalPosition();
    const Vec3 scale = target.LocalScale();
    return {at.x + local.x * scale.x, at.y + local.y * scale.y, local.width * scale.x, local.height * scale.y};
  }
  Matrix way = target.LocalToWorld();
  if (parent) {
    way = parent->WorldToLocal() * way;
  }
  const Vec3 a = way.Point({local.x, local.y, 0});
  const Vec3 b = way.Point({local.Right(), local.Top(), 0});
  return {std::min(a.x, b.x), std::min(a.y, b.y), std::abs(b.x - a.x), std::abs(b.y - a.y)};
}

void UIRect::UpdateAnchors() {
  // Taking a rectangle can change pose or size and lead back here; _applying ends that loop.
  if (_applying || !HasOwner() || !IsAnchored()) {
    return;
  }
  _applying = true;
  const Rectangle before = LocalRect();
  ApplyAnchors();
  // The height of a text or of a picture follows its width: then the other sides are placed once more.
  const Rectangle after = LocalRect();
  if (after.width != before.width || after.height != before.height) {
    ApplyAnchors();
  }
  Owner().LocalToWorld();  // so that the next change of the pose is heard
  _applying = false;
}

void UIRect::ApplyAnchors() {
  const Vec3 at = Owner().LocalPosition();
  const Rectangle rect = LocalRect();
  // Left, right, bottom, top.
  float sides[4] = {at.x + rect.x, at.x + rect.Right(), at.y + rect.y, at.y + rect.Top()};
  const float sizes[2] = {rect.width, rect.height};
  const Object* known = nullptr;
  Rectangle target;
  for (std::size_t i = 0; i < 4; ++i) {
    if (const Object* object = _anchors[i].Target.Get()) {
      // Neighbouring sides often share a target, as after AnchorTo, so its rectangle is worked out
      // again only when the target changes.
      if (object != known) {
        target = TargetRect(*object);
        known = object;
      }
      const float start = i < 2 ? target.x : target.y;
      const float length = i < 2 ? target.width : target.height;
      // With a target at x 10 and 200 wide, a Relative of 0.5 and an Offset of 5 put the side at
      // 10 + 100 + 5 = 115.
      sides[i] = std::round(start + length * _anchors[i].Relative + static_cast<float>(_anchors[i].Offset));
    }
  }
  // Where one side of a pair is anchored, the free one follows at the present size: a left side at
  // 115 and a width of 80 put the right side at 195. A pair without targets keeps its sides.
  for (std::size_t i = 0; i < 4; i += 2) {
    const bool low = static_cast<bool>(_anchors[i].Target);
    const bool high = static_cast<bool>(_anchors[i + 1].Target);
    if (low && !high) {
      sides[i + 1] = sides[i] + sizes[i / 2];
    } else if (high && !low) {
      sides[i] = sides[i + 1] - sizes[i / 2];
    }
  }
  // Anchors that cross give a size of 0 at the lower side, not a negative one.
  TakeRect({sides[0], sides[2], std::max(0.0f, sides[1] - sides[0]), std::max(0.0f, sides[3] - sides[2])});
}

void UIRect::KeepSize(const Vec2& low, const Vec2& high) {
  if (_applying || !IsAnchored()) {
    return;
  }
  const float moves[4] = {low.x, high.x, low.y, high.y};
  for (std::size_t i = 0; i < 4; i += 2) {
    if (_anchors[i].Target && _anchors[i + 1].Target) {
      // The change of size is rounded as a whole, so it isn't spoilt by rounding each side. For
      // moves of -2.5 and 2.5 the offsets change by -3 and 2, which gives the 5 that was asked
      // for; rounded apart they would give 6.
      const int whole = static_cast<int>(std::lround(moves[i + 1] - moves[i]));
      const int first = static_cast<int>(std::lround(moves[i]));
      _anchors[i].Offset += first;
      _anchors[i + 1].Offset += whole + first;
    }
  }
  // A pair with a single anchor kept its offset above; this puts that side back and lets the free
  // one take up the new size.
  UpdateAnchors();
}

void UIRect::Follow() {
  bool poll = false;
  for (const AnchorPoint& anchor : _anchors) {
    if (const Object* object = anchor.Target.Get()) {
      const Ref<UIRect> target = object->Get<UIRect>();
      if (!target) {
        poll = true;
      } else if (std::find(_targets.begin(), _targets.end(), target.Get()) == _targets.end()) {
        _targets.push_back(target.Get());
        target->_followers.push_back(this);
        target->WatchPose();
      }
    }
  }
  if (poll) {
    Layout::Poll(*this, true);
    _polled = true;
  }
}

void UIRect::Unfollow() {
  for (UIRect* target : _targets) {
    std::erase(target->_followers, this);
  }
  _targets.clear();
  if (_polled) {
    Layout::Poll(*this, false);
    _polled = false;
  }
}

// ---- changes

void UIRect::RectChanged() {
  if (_followers.empty()) {
    return;
  }
  for (UIRect* follower : _followers) {
    Layout::Mark(*follower);
  }
  Layout::Settle();
}

void UIRect::OnPoseChanged() {
  // A move from outside pulls an anchored rectangle back to its anchors. The moves that
  // ApplyAnchors makes itself must not count.
  if (!_applying && !_targets.empty()) {
    Layout::Mark(*this);
  }
  // Followers are only marked here; unlike RectChanged, this doesn't settle the layout at once.
  for (UIRect* follower : _followers) {
    Layout::Mark(*follower);
  }
}

void UIRect::OnEnabled() {
  Component::OnEnabled();
  WatchPose();
  Follow();
  // While disabled it followed nothing, so the targets may have moved since.
  UpdateAnchors();
}

void UIRect::OnDisabled() {
  Unfollow();
  Layout::Forget(*this);
  Component::OnDisabled();
}

void UIRect::OnFieldsSet() {
  Component::OnFieldsSet();
  if (ActiveAndEnabled()) {
    // Loaded fields go straight into _anchors, past SetAnchor, so the links have to be rebuilt to
    // match.
    ResetAndUpdateAnchors();
  }
}

// The widgets below show the change with the next frame.
void UIRect::AlphaChanged() {
  if (ActiveAndEnabled()) {
    Widget::MarkBelow(Owner());
  }
}

}  // namespace engine

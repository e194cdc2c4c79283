/*
 * Fills lists by reusing row objects and cloning the first when more are needed, sizes sprites to
 * a box, and scrolls items into view. The templates in the header turn typed views into plain
 * objects and hand them to the functions here. SpringTo and SpringToVertical first ask whether the
 * content fits the panel, then whether the item is seen, and glide only if neither holds. Nothing
 * is kept between calls: the state lives in the objects passed in.
 */
#include "ui/framework/widgets/GUIHelper.h"

#include "engine/core/Log.h"
#include "engine/math/Scalars.h"
#include "engine/text/Format.h"
#include "engine/ui/Grid.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/UI.h"
#include "foundation/Utils.h"

using engine::Box;
using engine::Object;
using engine::Ref;
using engine::Vec3;
using engine::WidgetPivot;
using Vexil::Utils;

// ---- lists

GUIHelper::Objects GUIHelper::ChildrenOf(const engine::Arranger& arranger) {
  return arranger.Children();
}

void GUIHelper::Hide(const Objects& views) {
  for (const ObjectRef& view : views) {
    Utils::ChangeGameObjectActiveState(view, false);
  }
}

// The view is cleaned before its object is hidden, and the object is kept rather than destroyed.
void GUIHelper::RefillOrHide(IGUIListItem& view, Object& object, bool hasRecord) {
  if (hasRecord) {
    view.Refill();
  } else {
    view.Clean();
    Utils::ChangeGameObjectActiveState(object, false);
  }
}

// Takes its own copy of the list, which is thinned out below. With three views of which the first
// two are active and a count of 2, forced reuse gives those two the indices 0 and 1 and hides the
// third; without it the inactive one gets index 0 and a clone gets 1.
void GUIHelper::Fill(Objects views, const ObjectRef& container, int count, bool forceReuseActiveItems,
                     const std::function<void(int, Object&)>& handler) {
  // Here the active views are hidden too, even without forced reuse.
  if (count < 1) {
    Hide(views);
    return;
  }
  if (views.empty()) {
    return;
  }
  // Source and place are taken before the active views are dropped: if all are active the list
  // becomes empty, and the clones still need both.
  const ObjectRef source = views.front();
  const int place = views.back()->SiblingIndex() + 1;
  if (!forceReuseActiveItems) {
    std::erase_if(views, [](const ObjectRef& view) { return view->ActiveSelf(); });
  }
  for (int i = 0; i < static_cast<int>(views.size()); ++i) {
    const ObjectRef& view = views[static_cast<std::size_t>(i)];
    Utils::ChangeGameObjectActiveState(view, i < count);
    if (i < count) {
      handler(i, *view);
    }
  }
  for (int i = static_cast<int>(views.size()); i < count; ++i) {
    const ObjectRef view = engine::UI::AddChild(container, source);
    view->SetActive(true);
    view->SetSiblingIndex(place);
    handler(i, *view);
  }
}

// ---- pictures

void GUIHelper::SetAndFitSprite(const Ref<engine::SpriteWidget>& sprite, const std::string& spriteName,
                                const engine::Vec2& sizeToFit) {
  sprite->SetSpriteName(spriteName);
  sprite->TakeNaturalSize();
  const auto width = static_cast<float>(sprite->Width());
  const auto height = static_cast<float>(sprite->Height());
  // A 200 by 100 sprite in a box of 50 by 80 becomes 50 by 25, a 100 by 200 one becomes 40 by 80.
  // A square takes the second branch, so the height of the box decides.
  if (width > height) {
    const int fitted = engine::ToInt(sizeToFit.x);
    sprite->SetSize(fitted, engine::ToInt(height / width * static_cast<float>(fitted)));
  } else {
    const int fitted = engine::ToInt(sizeToFit.y);
    sprite->SetSize(engine::ToInt(engine::Div(width, height) * static_cast<float>(fitted)), fitted);
  }
}

// ---- scrolling

void GUIHelper::ScrollItemToBottom(const ScrollViewRef& scrollView, const PanelRef& scrollViewPanel,
                                   const ObjectRef& item, float strength, bool restrict) {
  scrollView->StopSpring();
  scrollView->SetMomentum({});

  const ObjectRef panel(scrollViewPanel->Owner());
  const Vec3 offset = panel->PointToLocal(item->Position()) - panel->PointToLocal(scrollViewPanel->WorldCentre());
  const float height = engine::UI::RelativeBounds(panel, item).Size().y;
  // With a panel 400 high and an item 100 high whose origin is 300 below the centre, y is -300 +
  // (200 - 100) = -200, so the panel glides up by 200.
  const Vec3 way(0, offset.y + (scrollViewPanel->Height() / 2 - height), 0);
  const Ref<engine::PanelSpring> spring = engine::PanelSpring::Begin(panel, panel->LocalPosition() - way, strength);
  spring->OnFinished.Add(spring.Get(), "settle", [scrollView, restrict] {
    // This runs when the glide ends, and the view may be gone by then.
    if (!scrollView) {
      return;
    }
    if (restrict) {
      scrollView->RestrictWithinBounds(false);
    } else {
      scrollView->ResetPosition();
    }
  });
}

Vec3 GUIHelper::GetSpringPosition(const ObjectRef& equippedItem, const ScrollViewRef& scrollView,
                                  const PanelRef& scrollViewPanel) {
  const Object& panel = scrollViewPanel->Owner();
  Vec3 target = -panel.PointToLocal(equippedItem->Position());
  // On an axis that can't scroll the panel keeps its present coordinate, so the glide doesn't
  // shift it sideways.
  if (!scrollView->CanMoveHorizontally()) {
    target.x = panel.LocalPosition().x;
  }
  if (!scrollView->CanMoveVertically()) {
    target.y = panel.LocalPosition().y;
  }
  return target;
}

void GUIHelper::Spring(const ObjectRef& item, const ScrollViewRef& scrollView, const PanelRef& panel, int strength) {
  // An item seen only in part counts as visible, and the view stays where it is.
  if (!IsItemVisibleInPanel(item, panel)) {
    scrollView->StopSpring();
    engine::PanelSpring::Begin(scrollView->Owner(), GetSpringPosition(item, scrollView, panel),
                               static_cast<float>(strength));
  }
}

void GUIHelper::SpringTo(const ObjectRef& equippedItem, const ScrollViewRef& scrollView,
                         const PanelRef& scrollViewPanel, int strength) {
  if (!DoesScrollViewFitHorizontallyInPanelClipping(scrollView, scrollViewPanel)) {
    Spring(equippedItem, scrollView, scrollViewPanel, strength);
  }
}
void GUIHelper::SpringToVertical(const ObjectRef& equippedItem, const ScrollViewRef& scrollView,
                                 const PanelRef& scrollViewPanel, int strength) {
  if (!DoesScrollViewFitVerticallyInPanelClipping(scrollView, scrollViewPanel)) {
    Spring(equippedItem, scrollView, scrollViewPanel, strength);
  }
}

bool GUIHelper::DoesScrollViewFitHorizontallyInPanelClipping(const ScrollViewRef& scrollView,
                                                             const PanelRef& scrollPanel) {
  // The soft edge takes its strip at both ends, hence twice. Content 380 wide with a softness of
  // 15 needs 410 and doesn't fit a panel of 400; an exact match doesn't count as fitting either.
  const float edges = scrollPanel->SoftClip() ? 2 * scrollPanel->ClipSoftness().x : 0;
  return scrollView->ContentBounds().Size().x + edges < scrollPanel->Width();
}
bool GUIHelper::DoesScrollViewFitVerticallyInPanelClipping(const ScrollViewRef& scrollView,
                                                           const PanelRef& scrollPanel) {
  const float edges = scrollPanel->SoftClip() ? 2 * scrollPanel->ClipSoftness().y : 0;
  return scrollView->ContentBounds().Size().y + edges < scrollPanel->Height();
}

bool GUIHelper::IsItemVisibleInPanel(const ObjectRef& item, const PanelRef& panel) {
  const engine::Rectangle seen = panel->LocalRect();
  return engine::UI::RelativeBounds(panel->Owner(), item)
      .Overlaps(Box::FromCorners({seen.x, seen.y, 0}, {seen.Right(), seen.Top(), 0}));
}

void GUIHelper::CustomResetScrollViewPosition(const ScrollViewRef& scrollView, const PanelRef& scrollPanel) {
  switch (scrollView->Movement()) {
    case engine::ScrollMovement::Vertical:
      scrollView->SetContentPivot(
          DoesScrollViewFitVerticallyInPanelClipping(scrollView, scrollPanel) ? WidgetPivot::Center : WidgetPivot::Top);
      break;
    case engine::ScrollMovement::Horizontal:
      scrollView->SetContentPivot(DoesScrollViewFitHorizontallyInPanelClipping(scrollView, scrollPanel)
                                      ? WidgetPivot::Center
                                      : WidgetPivot::Left);
      break;
    default:
      // Other movements keep the pivot they have and are still reset below.
      engine::Log::Error(Format("[GUIHelper.CustomResetScrollViewPosition] Unsupported scroll view movement type: {0}",
                                NameOf(scrollView->Movement())));
  }
  scrollView->ResetPosition();
}

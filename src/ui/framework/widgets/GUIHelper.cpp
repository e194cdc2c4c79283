#include "ui/framework/widgets/GUIHelper.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "engine/ui/ScrollView.h"

namespace {

engine::Vec2 SizeWithSoftEdge(const engine::ScrollView& scrollView, const engine::Panel& panel) {
  const engine::Vec3 size = scrollView.ContentBounds().Size();
  const engine::Vec2 edge = panel.SoftClip() ? panel.ClipSoftness() : engine::Vec2();
  return {size.x + 2 * edge.x, size.y + 2 * edge.y};
}

}  // namespace

bool GUIHelper::DoesScrollViewFitHorizontallyInPanelClipping(const engine::Ref<engine::ScrollView>& scrollView,
                                                             const engine::Ref<engine::Panel>& scrollPanel) {
  return SizeWithSoftEdge(*scrollView, *scrollPanel).x < scrollPanel->Width();
}
bool GUIHelper::DoesScrollViewFitVerticallyInPanelClipping(const engine::Ref<engine::ScrollView>& scrollView,
                                                           const engine::Ref<engine::Panel>& scrollPanel) {
  return SizeWithSoftEdge(*scrollView, *scrollPanel).y < scrollPanel->Height();
}

void GUIHelper::CustomResetScrollViewPosition(const engine::Ref<engine::ScrollView>& scrollView,
                                              const engine::Ref<engine::Panel>& scrollPanel) {
  using engine::WidgetPivot;
  const engine::ScrollMovement movement = scrollView->Movement();
  if (movement == engine::ScrollMovement::Vertical) {
    const bool fits = DoesScrollViewFitVerticallyInPanelClipping(scrollView, scrollPanel);
    scrollView->SetContentPivot(fits ? WidgetPivot::Center : WidgetPivot::Top);
  } else if (movement == engine::ScrollMovement::Horizontal) {
    const bool fits = DoesScrollViewFitHorizontallyInPanelClipping(scrollView, scrollPanel);
    scrollView->SetContentPivot(fits ? WidgetPivot::Center : WidgetPivot::Left);
  } else {
    engine::Log::Error(Format("[GUIHelper.CustomResetScrollViewPosition] Unsupported scroll view movement type: {0}",
                              NameOf(movement)));
  }
  scrollView->ResetPosition();
}

#pragma once

#include "engine/core/Component.h"

namespace engine {
class Panel;
class ScrollView;
}  // namespace engine

// Helpers for lists that scroll.
class GUIHelper {
 public:
  // To its beginning; content that fits stands in the middle.
  static void CustomResetScrollViewPosition(const engine::Ref<engine::ScrollView>& scrollView,
                                            const engine::Ref<engine::Panel>& scrollPanel);
  static bool DoesScrollViewFitHorizontallyInPanelClipping(const engine::Ref<engine::ScrollView>& scrollView,
                                                           const engine::Ref<engine::Panel>& scrollPanel);
  static bool DoesScrollViewFitVerticallyInPanelClipping(const engine::Ref<engine::ScrollView>& scrollView,
                                                         const engine::Ref<engine::Panel>& scrollPanel);
};

/*
 * Rebuilds the anchors of a widget from four optional sides: the old anchors are reset, each side
 * is tied to the target or freed, and only then is the widget updated.
 */
#include "ui/framework/widgets/UIWidgetAnchors.h"

#include "engine/ui/Panel.h"

namespace GameUI::Additional {

using engine::AnchorSide;

// The sides share one type, so a wrong order still compiles: it is left, right, bottom, top.
UIWidgetAnchors::UIWidgetAnchors(engine::Ref<engine::Widget> widget, OptionalSide left, OptionalSide right,
                                 OptionalSide bottom, OptionalSide top)
    : _widget(std::move(widget)), _left(left), _right(right), _bottom(bottom), _top(top) {}

void UIWidgetAnchors::ResizeByGameObject(const engine::Ref<engine::Object>& target) {
  _widget->ResetAnchors();
  SetAnchor(AnchorSide::Left, _left, target);
  SetAnchor(AnchorSide::Top, _top, target);
  SetAnchor(AnchorSide::Right, _right, target);
  SetAnchor(AnchorSide::Bottom, _bottom, target);
  _widget->ResetAndUpdateAnchors();
}

void UIWidgetAnchors::ResizeByParentsPanel(const engine::Ref<engine::Object>& object) {
  // Needs a panel on the object or above it, as the result is used straight away.
  ResizeByGameObject(object->GetInParents<engine::Panel>()->Owner());
}

void UIWidgetAnchors::SetAnchor(AnchorSide anchor, const OptionalSide& side,
                                const engine::Ref<engine::Object>& target) {
  if (side && side->Use) {
    _widget->SetAnchor(anchor, target, _widget->Anchor(anchor).Relative, side->Offset);
  } else {
    _widget->SetAnchor(anchor, nullptr);
  }
}

}  // namespace GameUI::Additional

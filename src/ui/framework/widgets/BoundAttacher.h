#pragma once

#include "engine/ui/Widget.h"

namespace GameUI::Helper {

// The side of the other widget: its upper, lower, right and left one.
NAMED_ENUM(AttachSideType, HorizontalUpChange, HorizontalDownChange, VerticaLeftChange, VerticalRightChange)
// Start: only when somebody calls UpdateSnap.
NAMED_ENUM(CalculateType, Start, Update)

// Keeps its object at one side of a widget whose size changes.
// The game itself doesn't use it: engine::Dock does the job.
class BoundAttacher : public engine::Component {
 public:
  void UpdateSnap();

 protected:
  void OnCreated() override;
  void OnFrame() override;

 private:
  engine::Ref<engine::Object> _forSnapTransform;
  AttachSideType _type = AttachSideType::HorizontalUpChange;
  CalculateType _updateType = CalculateType::Start;
  engine::Vec3 _initialOffset;
  engine::WidgetPivot gridPivot = engine::WidgetPivot::Center;

  COMPONENT(BoundAttacher, engine::Component)
  FIELDS(_forSnapTransform, _type, _updateType, gridPivot)
  METHODS(UpdateSnap)
};

}  // namespace GameUI::Helper

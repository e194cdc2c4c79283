#pragma once

#include "engine/core/Component.h"

NAMED_ENUM(BodyTargetType, None = 0, Head = 1, Body = 2, Nuts = 3, Top = 4, Bottom = 5)

// Marks a point of a model that others aim at.
class AssistTarget : public engine::Component {
 public:
  ::BodyTargetType BodyTargetType() const { return _bodyTargetType; }
  void SetBodyTargetType(::BodyTargetType type) { _bodyTargetType = type; }

 private:
  ::BodyTargetType _bodyTargetType = ::BodyTargetType::None;

  COMPONENT(AssistTarget, engine::Component)
  FIELDS(FIELD_AS(_bodyTargetType, "BodyTargetType"))
};

#pragma once

#include "engine/core/Component.h"

namespace engine {
class AlphaTween;
class Label;
}  // namespace engine

// The small badge of a button that counts what is new; hidden while that is nothing.
class SmallNotificationView : public engine::Component {
 public:
  void SetCount(int count);

 protected:
  void OnEnabled() override;

 private:
  engine::Ref<engine::Label> _countLabel;
  engine::Ref<engine::AlphaTween> _alphaTween;
  engine::Ref<engine::Object> _MainObj;  // what is hidden; none = its own object
  int _maxCount = 0;                     // above it "9+" is shown; 0 = no limit

  COMPONENT(SmallNotificationView, engine::Component)
  FIELDS(_countLabel, _alphaTween, _MainObj, _maxCount)
};

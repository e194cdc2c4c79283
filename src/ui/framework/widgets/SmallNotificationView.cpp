/*
 * Shows a count on a badge, hides the badge at zero or below, and replays its fade whenever the
 * component is enabled.
 */
#include "ui/framework/widgets/SmallNotificationView.h"

#include "engine/ui/Label.h"
#include "engine/ui/Tween.h"
#include "foundation/Utils.h"

REGISTER(SmallNotificationView)

void SmallNotificationView::SetCount(int count) {
  Vexil::Utils::ChangeGameObjectActiveState(_MainObj ? _MainObj : engine::Ref<engine::Object>(Owner()), count > 0);
  if (_countLabel) {
    // With a limit of 9, a count of 9 shows "9" and 10 shows "9+".
    _countLabel->SetText(_maxCount != 0 && count > _maxCount ? Format("{0}+", _maxCount) : std::to_string(count));
  }
}

void SmallNotificationView::OnEnabled() {
  if (_alphaTween) {
    _alphaTween->ResetToStart();
    _alphaTween->PlayForward();
  }
}

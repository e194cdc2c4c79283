/*
 * Measures a session against a rising list of marks and reports each one through Analytic as it is
 * passed. StartSession must be called first; until then the frames do nothing.
 */
#include "platform/analytics/SessionDuration.h"

#include <array>

#include "engine/core/Time.h"
#include "engine/text/Format.h"
#include "platform/analytics/Analytic.h"
#include "platform/notifications/LocalNotificationWrapper.h"

namespace Vexil::Analytic {

REGISTER(SessionDuration)

using engine::DateTime;
using engine::Log;
using engine::Time;

namespace {

constexpr std::array POST_SECONDS = {500, 1000, 2000, 3000};
constexpr int LAST_MEASURED_DAY = 2;

}  // namespace

void SessionDuration::StartSession() {
  const DateTime first = LocalNotificationWrapper::Instance().FirstEntranceDateTime();
  // An unset date counts as day 0. Otherwise whole days count: 47 hours after the first entrance
  // is day 1.
  _retentionDay = first == DateTime() ? 0 : (LocalNotificationWrapper::CurrentDateTime() - first).Days();
  _startTime = Time::RealNow();
  // From day 3 on the index starts at the end, so the next frame removes the component without a
  // report.
  _nextPost = _retentionDay > LAST_MEASURED_DAY ? POST_SECONDS.size() : 0;
  _isRunning = true;
}

void SessionDuration::OnAfterFrame() {
  if (!_isRunning) {
    return;
  }
  if (_nextPost == POST_SECONDS.size()) {
    Log::Info("POST SESSION DURATION DESTROY");
    _isRunning = false;
    engine::Destroy(engine::Ref<engine::Managed>(Owner()));
  } else if (const int duration = POST_SECONDS[_nextPost]; Time::RealNow() >= _startTime + duration) {
    // One mark a frame: after a jump to 1100 seconds, 500 is reported now and 1000 in the next
    // frame.
    ++_nextPost;
    Analytic::SessionDuration(duration, _retentionDay);
    Log::Info(Format("POST SESSION DURATION: {0} _startTime:{1} realtimeSinceStartup:{2} retentionDay:{3}", duration,
                     _startTime, Time::RealNow(), _retentionDay));
  }
}

}  // namespace Vexil::Analytic

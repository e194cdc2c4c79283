/*
 * Makes the recorder and keeps what is sent to it in memory.
 */
#include "engine/services/Analytics.h"

namespace engine {

std::shared_ptr<Analytics> Analytics::StandIn() {
  return std::make_shared<AnalyticsRecorder>();
}

Analytics::Result AnalyticsRecorder::Send(const std::string& name, const AnalyticsValues& values) {
  if (Answer == Result::Ok) {
    // Room is made before adding: event 1001 pushes out event 1.
    if (Events.size() == LIMIT) {
      Events.erase(Events.begin());
    }
    Events.push_back({name, values});
  }
  return Answer;
}

}  // namespace engine

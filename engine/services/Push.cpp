/*
 * Plays the cloud's push service in memory: topics change at once in the caller's thread, while
 * answers and messages go out through RunOnForeignThread.
 */
#include "engine/services/Push.h"

#include "engine/services/ForeignThread.h"

namespace engine {
namespace {

void Answer(std::function<void(bool)> done, bool granted) {
  RunOnForeignThread([done = std::move(done), granted] {
    if (done != nullptr) {
      done(granted);
    }
  });
}

}  // namespace

std::shared_ptr<Push> Push::StandIn() {
  return std::make_shared<DesktopPush>();
}

void DesktopPush::CheckDependencies(std::function<void(Status)> done, std::stop_token cancelled) {
  // The status is copied at the call, but cancelling is checked only just before the answer, so a
  // stop in between still silences it.
  RunOnForeignThread([done = std::move(done), cancelled = std::move(cancelled), status = Answer] {
    if (!cancelled.stop_requested()) {
      done(status);
    }
  });
}

void DesktopPush::Subscribe(const std::string& topic, std::function<void(bool)> done) {
  if (Grants) {
    // Erasing first keeps a topic in the list once; subscribing again moves it to the end.
    std::erase(Topics, topic);
    Topics.push_back(topic);
  }
  // The qualifier is needed, since the member Answer, a status, hides the function of that name
  // here.
  engine::Answer(std::move(done), Grants);
}

void DesktopPush::Unsubscribe(const std::string& topic, std::function<void(bool)> done) {
  std::erase(Topics, topic);
  engine::Answer(std::move(done), Grants);
}

void DesktopPush::RequestPermission(std::function<void(bool)> done) {
  engine::Answer(std::move(done), Grants);
}

void DesktopPush::Deliver(PushMessage message) {
  RunOnForeignThread([this, message = std::move(message)] { OnMessage(message); });
}

}  // namespace engine

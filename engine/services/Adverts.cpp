/*
 * Answers Load and Show by raising events from functions given to PostToMainThread, so Now,
 * Failure and Result count as they are when such a function runs.
 */
#include "engine/services/Adverts.h"

#include "engine/core/Frame.h"

namespace engine {

std::shared_ptr<Adverts> Adverts::StandIn() {
  return std::make_shared<DesktopAdverts>();
}

void DesktopAdverts::Initialise(const std::string&, bool, bool) {
  _initialised = true;
}

void DesktopAdverts::Load(const std::string& placement) {
  PostToMainThread(
      [this, placement] { IsReady(placement) ? OnReady(placement) : OnError("No advert for " + placement); });
}

AdvertState DesktopAdverts::State(const std::string&) const {
  return _initialised ? Now : AdvertState::NotAvailable;
}

void DesktopAdverts::Show(const std::string& placement) {
  PostToMainThread([this, placement] {
    // Failure counts here but not in IsReady, so Load can report an advert as ready that then
    // fails to show.
    if (!IsReady(placement) || !Failure.empty()) {
      OnError(Failure.empty() ? "No advert for " + placement : Failure);
      OnFinished(placement, AdvertResult::Failed);
      return;
    }
    OnStarted(placement);
    OnFinished(placement, Result);
  });
}

}  // namespace engine

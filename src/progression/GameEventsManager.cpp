/*
 * Keeps the player's events in a list for each type and confirms queued ones one at a time. The
 * Confirm methods here only add to the queue; the routine begun by StartProcessQueue takes the
 * front event, sends it and waits for its request to end. OnDone then takes a settled event off
 * its list and tells the listeners, whatever the result.
 */
#include "progression/GameEventsManager.h"

#include <algorithm>

REGISTER(GameEventsManager)

// ---- the events

void GameEventsManager::AddToList(const EventRef& event) {
  std::vector<EventRef>& events = _events[event->Type()];
  // Ids are compared within one type only; the same id may stand in the list of another type.
  if (std::ranges::find(events, event->EventID(), &GameEvent::EventID) == events.end()) {
    events.push_back(event);
    // Levels 5 and 3 end up as 3, 5, so index 0 is the lowest. The stable sort leaves events of
    // equal order as they came.
    std::ranges::stable_sort(events, {}, &GameEvent::Order);
  }
}

bool GameEventsManager::RemoveFromList(const EventRef& event) {
  const auto found = _events.find(event->Type());
  // This compares pointers, not ids: another object with the same event id stays in the list.
  return found != _events.end() && std::erase(found->second, event) > 0;
}

bool GameEventsManager::RemoveAllFromList(GameEventType type) {
  return _events.erase(type) > 0;
}

GameEventsManager::EventRef GameEventsManager::Get(GameEventType type, int index) const {
  // GetCount gives 0 for a type without a list, so at() isn't reached for it and can't throw.
  return index >= 0 && index < GetCount(type) ? _events.at(type)[static_cast<std::size_t>(index)] : nullptr;
}

int GameEventsManager::GetCount(GameEventType type) const {
  const auto found = _events.find(type);
  return found == _events.end() ? 0 : static_cast<int>(found->second.size());
}

// ---- their confirmation

void GameEventsManager::Confirm(const EventRef& event) {
  if (event != nullptr) {
    _queue.push_back(event);
  }
}

void GameEventsManager::Confirm(GameEventType type) {
  if (const auto found = _events.find(type); found != _events.end()) {
    _queue.insert(_queue.end(), found->second.begin(), found->second.end());
  }
}

void GameEventsManager::StartProcessQueue() {
  // Without this, a second start would leave two routines taking from the same queue, and
  // confirmations would overlap.
  StopProcessQueue();
  _processing = StartRoutine(ProcessQueue());
}

void GameEventsManager::StopProcessQueue() {
  StopRoutine(_processing);
}

void GameEventsManager::Dispose() {
  _events.clear();
  _queue.clear();
  // The new routine begins with an empty queue instead of waiting for a request of the events just
  // forgotten.
  StartProcessQueue();
}

engine::Routine GameEventsManager::ProcessQueue() {
  while (true) {
    if (!_queue.empty()) {
      const EventRef event = _queue.front();
      _queue.pop_front();
      // An event can be queued twice, by itself and with its type. The later entry is skipped once
      // the first has settled it.
      if (!event->IsProcessed()) {
        const std::weak_ptr<void> pending = event->Confirm(
            [this, event](GameEvent::Result result, const std::string& text) { OnDone(event, result, text); });
        // An empty pointer counts as expired, so an event that is being confirmed already doesn't
        // hold up the queue.
        const auto isOver = [pending] { return pending.expired(); };
        co_await engine::Until(isOver);
      }
    }
    // This stands outside the condition because an empty queue must give up the frame too; the
    // loop would otherwise never return control.
    co_await engine::NextFrame();
  }
}

void GameEventsManager::OnDone(const EventRef& event, GameEvent::Result result, const std::string& text) {
  // What the server still wants confirmed is for the next time that the menu shows its news.
  if (result != GameEvent::Result::Unknown) {
    // A confirmed level has already removed itself in OnConfirmed; this call then finds nothing
    // and returns false.
    RemoveFromList(event);
    event->SetProcessed();
  }
  OnEventProcessingDoneEvent(result == GameEvent::Result::Confirmed, text, event);
}

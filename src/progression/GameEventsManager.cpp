#include "progression/GameEventsManager.h"

#include <algorithm>

#include "engine/json/Json.h"

REGISTER(GameEventsManager)

GameNewLvlEvent::GameNewLvlEvent(const Record& json) : GameEvent(json) {
  using Data = GameLogic::JSON::JSON_LocalUserTotalInfo::JSON_GameEventNewLvlAdditionalData;
  if (const std::optional<Data> data = engine::Json::Read<Data>(json.d)) {
    _level = data->lvl;
  }
}

void GameEventsManager::AddToList(const EventRef& event) {
  std::vector<EventRef>& events = _events[event->Type()];
  if (std::ranges::find(events, event->EventID(), &GameEvent::EventID) == events.end()) {
    events.push_back(event);
    std::ranges::stable_sort(events, {}, &GameEvent::Order);
  }
}

GameEventsManager::EventRef GameEventsManager::Get(GameEventType type, int index) const {
  return index >= 0 && index < GetCount(type) ? _events.at(type)[static_cast<std::size_t>(index)] : nullptr;
}

int GameEventsManager::GetCount(GameEventType type) const {
  const auto found = _events.find(type);
  return found == _events.end() ? 0 : static_cast<int>(found->second.size());
}

#pragma once

#include <map>
#include <memory>
#include <vector>

#include "foundation/ComponentSingleton.h"
#include "progression/GameEvent.h"

// The events that the player has yet to see.
class GameEventsManager : public ComponentSingleton<GameEventsManager> {
 public:
  using EventRef = std::shared_ptr<GameEvent>;

  // Once for each id.
  void AddToList(const EventRef& event);
  // None when there are fewer.
  EventRef Get(GameEventType type, int index) const;
  int GetCount(GameEventType type) const;
  // Forgets all of them, as the game starts anew.
  void Dispose() { _events.clear(); }

 private:
  std::map<GameEventType, std::vector<EventRef>> _events;

  COMPONENT(GameEventsManager, engine::Component)
  FIELDS()
};

#pragma once

#include <deque>
#include <map>
#include <memory>
#include <vector>

#include "foundation/ComponentSingleton.h"
#include "progression/GameEvent.h"
#include "progression/NewLevelEventRewards.h"

// The events that the player has yet to see. They are confirmed one after the other, while the menu wants it.
class GameEventsManager : public ComponentSingleton<GameEventsManager> {
 public:
  using EventRef = std::shared_ptr<GameEvent>;

  // A confirmation ended: whether the server agreed, its answer, and the event.
  engine::Event<bool, const std::string&, const EventRef&> OnEventProcessingDoneEvent;

  // Once for each id.
  void AddToList(const EventRef& event);
  // These two say whether there was something to remove.
  bool RemoveFromList(const EventRef& event);
  bool RemoveAllFromList(GameEventType type);
  // None when there are fewer.
  EventRef Get(GameEventType type, int index) const;
  int GetCount(GameEventType type) const;

  // In their turn. None is ignored.
  void Confirm(const EventRef& event);
  void Confirm(GameEventType type);
  void StartProcessQueue();
  void StopProcessQueue();
  // Forgets all events; for a restart of the game.
  void Dispose();

  GameEvents::NewLevelEventRewards& NewLevelRewards() { return _newLevelRewards; }

 private:
  engine::Routine ProcessQueue();
  void OnDone(const EventRef& event, GameEvent::Result result, const std::string& text);

  std::map<GameEventType, std::vector<EventRef>> _events;
  std::deque<EventRef> _queue;
  engine::RoutineHandle _processing;
  GameEvents::NewLevelEventRewards _newLevelRewards;

  COMPONENT(GameEventsManager, engine::Component)
  FIELDS()
};

#pragma once

#include <memory>
#include <vector>

#include "data/Duration.h"
#include "engine/core/Event.h"
#include "foundation/ComponentSingleton.h"

// Counts down, once a second, everything that was registered, and forgets what has run out.
class DurationManager : public ComponentSingleton<DurationManager> {
 public:
  using Item = std::shared_ptr<IItemWithDuration>;

  // For each item at each count, the last time with no time left; then OnEnd. It is still registered in there.
  engine::Event<const Item&> OnTick;
  engine::Event<const Item&> OnEnd;

  // Starts counting, anew when it runs already.
  void Init();
  // False when nothing is left to count, or when an item of that class and hash is registered: give that one a new
  // duration instead.
  bool Add(const Item& item);
  bool Remove(const Item& item);
  void Clean() { _items.clear(); }

 private:
  engine::Routine Count();
  void Calc();

  std::vector<Item> _items;
  engine::RoutineHandle _running;

  COMPONENT(DurationManager, engine::Component)
  FIELDS()
};

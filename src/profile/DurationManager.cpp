/*
 * Recounts the durations of registered items once a second and reports ticks and ends. Init starts
 * the routine, which waits a second and then calls Calc, over and over. Items are shared with
 * their owners, and handlers may change the list during a count.
 */
#include "profile/DurationManager.h"

#include <algorithm>
#include <typeinfo>

#include "engine/reflect/ClassInfo.h"
#include "engine/text/Format.h"

REGISTER(DurationManager)

void DurationManager::Init() {
  // Without this a second Init would leave two loops running, and each item would tick twice a
  // second.
  StopRoutine(_running);
  _running = StartRoutine(Count());
}

bool DurationManager::Add(const Item& item) {
  if (item == nullptr || !item->Duration()) {
    return false;
  }
  // Brought up to date first, since IsFinished below has to judge the time left now.
  item->Duration()->Calc();
  const auto isSame = [&item](const Item& other) {
    const IItemWithDuration& a = *item;
    const IItemWithDuration& b = *other;
    // The hash alone isn't enough: items of two classes that both give 7 are different and may
    // both be registered.
    return typeid(a) == typeid(b) && a.HashForDurationManager() == b.HashForDurationManager();
  };
  if (item->Duration()->IsFinished() || std::ranges::any_of(_items, isSame)) {
    return false;
  }
  _items.push_back(item);
  return true;
}

bool DurationManager::Remove(const Item& item) {
  const auto found = std::ranges::find(_items, item);
  if (found == _items.end()) {
    return false;
  }
  _items.erase(found);
  return true;
}

engine::Routine DurationManager::Count() {
  while (true) {
    co_await engine::Seconds(1);
    Calc();
  }
}

void DurationManager::Calc() {
  std::vector<Item> ended;
  // Handlers add and remove items meanwhile.
  for (std::size_t i = 0; i < _items.size(); ++i) {
    // A copy, as a handler that adds an item may move the vector's storage and one that removes it
    // may drop the last other owner.
    const Item item = _items[i];
    if (!item->Duration()) {
      const IItemWithDuration& target = *item;
      engine::Log::Error(
          Format("[DurationManager.Calc()] Item`s duration is null. ItemType={0}, HashForDurationManager={1}",
                 engine::DottedName(typeid(target)), item->HashForDurationManager()));
      Remove(item);
      return;
    }
    item->Duration()->Calc();
    OnTick(item);
    // Asked again because a handler of OnTick may have taken the duration away.
    if (item->Duration() && item->Duration()->IsFinished()) {
      ended.push_back(item);
    }
  }
  for (const Item& item : ended) {
    OnEnd(item);
    // Harmless when a handler has already removed the item: Remove then just returns false.
    Remove(item);
  }
}

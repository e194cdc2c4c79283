#pragma once

#include "engine/core/Log.h"
#include "engine/realtime/Values.h"

// What a save of the game-logic server adds to a counter: 0 for a value that is missing or isn't a number.
template <class Dictionary>
int SavedNumber(const Dictionary& saved, const typename Dictionary::Key& key) {
  const engine::Value* value = saved.Look(key);
  try {
    return value == nullptr ? 0 : value->Convert<int>();
  } catch (const engine::Error& error) {
    engine::Log::Warning("A save holds a broken number: " + error.Message());
    return 0;
  }
}

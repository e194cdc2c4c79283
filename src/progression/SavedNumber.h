#pragma once

#include "engine/core/Log.h"
#include "engine/realtime/Values.h"

// What a save of the game-logic server adds to a counter: 0 for a value that isn't a number, or too large a one.
template <class T = int>
T SavedNumber(const engine::Value& value) {
  try {
    return value.Convert<T>();
  } catch (const engine::Error& error) {
    engine::Log::Warning("A save holds a broken number: " + error.Message());
    return 0;
  }
}

// 0 also for one that is missing.
template <class Dictionary>
int SavedNumber(const Dictionary& saved, const typename Dictionary::Key& key) {
  const engine::Value* value = saved.Look(key);
  return value == nullptr ? 0 : SavedNumber(*value);
}

/*
 * Keeps two lists, calls bound by name and calls added by code, and runs the bound ones first.
 * Code entries carry their owner's life slot and key, and count as live only while the slot's
 * state equals that key. Run works on copies, so a call removed by a handler still runs in that
 * round, and one added waits for the next.
 */
#include "engine/reflect/CallList.h"

#include <algorithm>

namespace engine {

void CallList::Add(Ref<Managed> target, std::string method, Argument value) {
  _bound.push_back({target, std::move(method), std::move(value)});
}

void CallList::Add(const EventTarget* owner, std::string key, std::function<void()> call) {
  _code.push_back({owner->Life(), owner->LifeKey(), {}, std::move(key), std::move(call), false});
}

void CallList::AddOnce(const EventTarget* owner, std::function<void()> call) {
  _code.push_back({owner->Life(), owner->LifeKey(), {}, {}, std::move(call), true});
}

void CallList::Remove(const EventTarget* owner, const std::string& key) {
  Erase(owner->Life(), owner->LifeKey(), {}, key);
}

// Entries added by key have empty method bytes and those added by method an empty key, so one
// comparison serves both. The search starts at the back: of duplicates, one Remove takes off only
// the latest.
void CallList::Erase(const LifeSlot* slot, std::uint64_t life, const MethodBytes& method, const std::string& key) {
  const auto found = std::find_if(_code.rbegin(), _code.rend(), [&](const Code& code) {
    return code.Slot == slot && code.Life == life && code.Method == method && code.Key == key && !code.Once;
  });
  if (found != _code.rend()) {
    // A reverse iterator's base lies one place behind its element, so the step forward makes
    // base() point at the found entry itself.
    _code.erase(std::next(found).base());
  }
}

void CallList::Clear() {
  _bound.clear();
  _code.clear();
}

void CallList::Run() {
  // The list may change or go away while its calls run, so it isn't touched after the first one.
  const std::vector<Bound> bound = _bound;
  const std::vector<Code> code = _code;
  // One-time calls leave before anything runs, so a handler that calls Run again doesn't repeat
  // them. The copy above still holds them for this round.
  std::erase_if(_code, [](const Code& entry) { return entry.Once || entry.Slot->State != entry.Life; });

  for (const Bound& call : bound) {
    if (!call.Target) {
      continue;
    }
    Guarded([&] {
      if (const Ref<Object> object = call.Target.As<Object>()) {
        if (!CallByName(object, call.Method, call.Value)) {
          throw KeyMissing("No component of " + object->ScenePath() + " has the method " + call.Method);
        }
      } else if (const MethodInfo* method = call.Target->Class().FindMethod(call.Method)) {
        method->Call(*call.Target, call.Value);
      } else {
        throw KeyMissing(call.Target->Class().Name() + " has no method " + call.Method);
      }
    });
  }
  for (const Code& call : code) {
    // Checked again for each call, because an earlier one may have ended this owner.
    if (call.Slot->State == call.Life) {
      Guarded(call.Call);
    }
  }
}

}  // namespace engine

#pragma once

// Leaves the event with this handler once, behind all others, or without it. So one list serves both for subscribing
// and for unsubscribing.
template <class Event, class Target, class Method>
void SetListening(bool listens, Event& event, Target* target, Method method) {
  event.Remove(target, method);
  if (listens) {
    event.Add(target, method);
  }
}

#pragma once

#include <map>
#include <string>

namespace test {

// Counts the subscriptions of all events. Events keep no common list, so it finds theirs on the heap, which only the
// address sanitizer lets it see. One to a process; it knows the events that get their first handler after it is made.
class SubscriptionWatch {
 public:
  SubscriptionWatch();

  static bool CanSee();
  // Of the handlers whose objects live: by class, and lambdas by key. No other thread may subscribe meanwhile.
  std::map<std::string, int> ByHandler() const;
  int Count() const;
};

}  // namespace test

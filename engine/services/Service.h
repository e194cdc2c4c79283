#pragma once

#include <memory>
#include <vector>

namespace engine {

// Where the game reaches a service of the platform. A program starts with the desktop's stand-in, T::StandIn(); a
// platform or a test puts its own in place. Callbacks reach the game on the main thread, unless a service says
// otherwise, and every question is answered.
template <class T>
class Service {
 public:
  static T& Instance() { return *All().back(); }
  static void Use(std::shared_ptr<T> service) { All().push_back(std::move(service)); }
  // Puts a service in place and gives it back, to be scripted.
  template <class Own>
  static std::shared_ptr<Own> Use() {
    std::shared_ptr<Own> service = std::make_shared<Own>();
    Use(service);
    return service;
  }

 private:
  // The last one counts. The others stay, since answers may still be on their way from them.
  static std::vector<std::shared_ptr<T>>& All() {
    static std::vector<std::shared_ptr<T>> all = {T::StandIn()};
    return all;
  }
};

}  // namespace engine

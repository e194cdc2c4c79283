#pragma once

#include <concepts>
#include <functional>
#include <vector>

// A slot for callbacks that may be empty, may fire only once, and can be extended.
class OptionalAction {
 public:
  using Handler = std::function<void()>;

  OptionalAction() = default;
  template <std::invocable Callback>
  OptionalAction(Callback handler, bool isOneShot = false) : _isOneShot(isOneShot) {
    Modify(std::move(handler));
  }

  bool CanExecute() const { return !_handlers.empty(); }
  bool isOneShot() const { return _isOneShot; }
  // In the order of adding. An empty slot is an error line.
  void Execute();
  void Modify(Handler handler);
  // Extends this very slot.
  OptionalAction& operator+(Handler handler);

 private:
  std::vector<Handler> _handlers;
  bool _isOneShot = false;
};

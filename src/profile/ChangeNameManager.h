#pragma once

#include <memory>
#include <string>
#include <vector>

#include "data/ErrorInfo.h"
#include "engine/core/Event.h"
#include "foundation/Singleton.h"

class AjaxRequest;

// Renames the player. The web server decides whether a name will do.
class ChangeNameManager : public Singleton<ChangeNameManager>, public engine::EventTarget {
 public:
  enum class NameState { Valid = 1, NotValid = 2, Checking = 3 };

  // The server's word on a name, and what it proposes instead of it. A paid change has taken place by then, a free one
  // follows.
  engine::Event<NameState, const std::string&, const std::vector<std::string>&> OnCheckCallback;

  // Does nothing for a blank name.
  static void ChangeName(const std::string& newName, bool isPaid);

  // The server has still to answer. Another name would be another change, and cost its price too.
  bool IsChanging() const { return !_pending.expired(); }
  NameState CurrentNameState() const { return _currentNameState; }
  // The last one that the server answered to.
  const std::string& CurrentCheckingName() const { return _currentCheckingName; }
  ErrorInfo::CODE CurrentLastError() const { return _currentLastError; }

 private:
  void OnAnswer(const std::string& result, AjaxRequest& request);

  std::weak_ptr<AjaxRequest> _pending;
  NameState _currentNameState = NameState::NotValid;
  std::string _currentCheckingName;
  ErrorInfo::CODE _currentLastError = ErrorInfo::CODE::NONE;
};

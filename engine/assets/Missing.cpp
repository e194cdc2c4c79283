#include "engine/assets/Missing.h"

#include <set>

#include "engine/core/Log.h"

namespace engine {

namespace {

class Teller : public EventTarget {
 public:
  Teller() { Missing::OnMissing().Add(this, &Teller::Tell); }

 private:
  void Tell(const std::string& what) {
    // Names also come from servers and other players, who may think of new ones for ever.
    constexpr std::size_t MOST = 200;
    if (_told.size() < MOST && _told.insert(what).second) {
      Log::Warning("Missing " + what);
    }
  }

  std::set<std::string> _told;
};

}  // namespace

void Missing::TellLog() {
  static Teller teller;
}

}  // namespace engine

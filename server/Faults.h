#pragma once

#include <map>
#include <optional>
#include <string>

namespace server {

// What goes wrong with a request.
struct Fault {
  enum class Kind {
    Refuse,  // answered with "no" and Code; nothing happens
    Answer,  // answered with Text; nothing happens
    Ignore,  // no answer; nothing happens
    Lose,    // it happens, but the answer gets lost
    Delay,   // it happens, and the answer comes after Milliseconds
  };
  Kind What = Kind::Refuse;
  int Code = 100;
  std::string Text;
  int Status = 200;
  int Milliseconds = 0;
  int Times = 1;  // -1 = for good
};

// Requests that go wrong on purpose, by name: the path on the web server ("buy/bweap/"), or the server and the
// operation on the others ("gm/102", "battle/230"). "*" is any.
class Faults {
 public:
  void Add(const std::string& request, Fault fault) { _faults[request] = std::move(fault); }
  void Clear() { _faults.clear(); }
  std::optional<Fault> Take(const std::string& request);

 private:
  std::map<std::string, Fault> _faults;
};

}  // namespace server

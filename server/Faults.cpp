/*
 * Picks the fault a request meets, its own before "*", and counts it down.
 */
#include "server/Faults.h"

namespace server {

std::optional<Fault> Faults::Take(const std::string& request) {
  auto found = _faults.find(request);
  if (found == _faults.end()) {
    found = _faults.find("*");
  }
  if (found == _faults.end()) {
    return std::nullopt;
  }
  // Copied, because the entry may be erased.
  const Fault fault = found->second;
  if (fault.Times > 0 && --found->second.Times == 0) {
    _faults.erase(found);
  }
  return fault;
}

}  // namespace server

#pragma once

#include <nlohmann/json.hpp>

namespace server {

// Members keep their order, as the client's records list them.
using Json = nlohmann::ordered_json;

}  // namespace server

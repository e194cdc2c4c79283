#pragma once

#include <initializer_list>
#include <string_view>

#include "engine/json/Node.h"

namespace engine {

// For loaders, which would pass over a misspelt key without a word: throws KeyMissing when an object has others.
void ExpectOnly(std::initializer_list<std::string_view> keys, const JsonNode& object);

}  // namespace engine

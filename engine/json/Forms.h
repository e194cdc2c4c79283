#pragma once

#include "engine/json/Json.h"

namespace engine {

struct JsonForm {
  Json::CustomRead Read;
  Json::CustomWrite Write;
};

// None for the types that are written by their fields.
const JsonForm* FindForm(const TypeInfo& type);

}  // namespace engine

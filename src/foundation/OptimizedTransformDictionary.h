#pragma once

#include <string>

#include "engine/core/Object.h"
#include "engine/core/OrderedMap.h"

// Objects by name, such as the bones of a model; stored with the template that holds it.
using OptimizedTransformDictionary = engine::OrderedMap<std::string, engine::Ref<engine::Object>>;

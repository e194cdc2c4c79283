#pragma once

#include <string>

#include "engine/assets/Template.h"

namespace test {

// A template of one component that fills its empty references by itself. Clone it to get a live one.
template <class T>
engine::Ref<T> BuildTemplate() {
  const engine::ClassInfo& info = T::StaticClass();
  const std::string json =
      R"({"name": ")" + info.Name() + R"(", "components": [{"type": ")" + info.FullName() + R"(", "fill": true}]})";
  return engine::Keep(engine::TemplateReader::ReadTemplate(json, info.Name() + ".template"))->template Get<T>();
}

}  // namespace test

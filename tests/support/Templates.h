#pragma once

#include <string>

#include "engine/assets/Template.h"
#include "engine/assets/TemplateSource.h"

namespace test {

// Each name of the path may lie at any depth below the one before. None when there is no such object.
inline engine::Ref<engine::Object> Below(const engine::Object& top, std::string_view path) {
  const std::size_t slash = path.find('/');
  engine::Object* next = engine::TemplateSource::SearchBelow(top, path.substr(0, slash));
  return next == nullptr || slash == path.npos ? engine::Ref<engine::Object>(next)
                                               : Below(*next, path.substr(slash + 1));
}

// A template of one component that fills its empty references by itself. Clone it to get a live one.
template <class T>
engine::Ref<T> BuildTemplate() {
  const engine::ClassInfo& info = T::StaticClass();
  const std::string json =
      R"({"name": ")" + info.Name() + R"(", "components": [{"type": ")" + info.FullName() + R"(", "fill": true}]})";
  return engine::Keep(engine::TemplateReader::ReadTemplate(json, info.Name() + ".template"))->template Get<T>();
}

}  // namespace test

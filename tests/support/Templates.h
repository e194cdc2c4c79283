#pragma once

#include <string_view>

#include "engine/assets/Template.h"

namespace test {

// Each name of the path may lie at any depth below the one before. None when there is no such object.
engine::Ref<engine::Object> Below(const engine::Object& top, std::string_view path);

// The middle of its widget, on a screen of 1280 x 720 pixels.
engine::Vec2 PixelOf(const engine::Object& object);
// A finger comes down there and is lifted; no frame passes.
void Click(const engine::Object& object);

engine::Ref<engine::Object> BuildTemplate(const engine::ClassInfo& type);

// A template of one component; each of its references has a child of the right kind, named after the field. Clone it
// to get a live one.
template <class T>
engine::Ref<T> BuildTemplate() {
  return BuildTemplate(T::StaticClass())->template Get<T>();
}

}  // namespace test

#pragma once

#include <string>

#include "engine/assets/Template.h"
#include "tests/engine/ui/Screen.h"

namespace test {

// Widgets on a screen, wired as a template wires them.
class WidgetTest : public ScreenTest {
 protected:
  template <class T>
  engine::Ref<T> Make(const std::string& json) {
    const engine::Ref<engine::Object> source =
        engine::Keep(engine::TemplateReader::ReadTemplate(json, "test.template"));
    const engine::Ref<T> made = engine::Clone(source, engine::Ref<engine::Object>(Screen->Owner()))->template Get<T>();
    EXPECT_TRUE(made) << json;
    return made;
  }
};

}  // namespace test

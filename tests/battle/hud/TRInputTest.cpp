/*
 * Checks the text shown for key bindings: after "Kw-" comes an action's name, or for code 1 the
 * number.
 */
#include "battle/hud/input/TRInput.h"

#include <gtest/gtest.h>

namespace {

TEST(TRInputTest, BindingsShowTheirActions) {
  EXPECT_EQ(TRInput::ToDisplayString(TRInput::TRKeyCodeDefault(55)), "Kw-Weapon7");
  EXPECT_EQ(TRInput::ToDisplayString(TRInput::TRKeyCodeDefault::Zoom), "Kw-Zoom");
  EXPECT_EQ(TRInput::ToDisplayString(TRInput::TRKeyCodeDefault(1)), "Kw-1");
}

}  // namespace

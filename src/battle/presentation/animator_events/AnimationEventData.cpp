/*
 * Registers the event data types and reads the text of a global event strictly.
 */
#include "battle/presentation/animator_events/AnimationEventData.h"

#include "engine/text/Texts.h"
#include "engine/text/Unicode.h"

REGISTER(BaseEventData)
REGISTER(AnimationEventData)
REGISTER(SwitcherEventData)
REGISTER(GlobalEventData)

bool ParseGlobalEvent(const std::string& text) {
  // " True " passes as true; an empty text throws, and the error quotes the text as it came.
  const std::string word = engine::ToLower(engine::Trim(text));
  if (word != "true" && word != "false") {
    throw engine::FormatError("A global event is \"true\" or \"false\", not \"" + text + "\"");
  }
  return word == "true";
}

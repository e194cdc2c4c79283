/*
 * Builds shared pieces of log lines.
 */
#include "foundation/LogTexts.h"

#include "engine/core/Time.h"
#include "engine/reflect/ClassInfo.h"
#include "engine/text/Format.h"

std::string ShortNameOf(const std::type_info& type) {
  const std::string name = engine::DottedName(type);
  // Without a dot, rfind gives npos, and npos + 1 wraps to 0: the whole name stays.
  return name.substr(name.rfind('.') + 1);
}

std::string Stamped(const std::string& text) {
  return text + Format("\nFrame={0}, Time={1}", engine::Time::FrameCount(), engine::Time::UnscaledNow());
}

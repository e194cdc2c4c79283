/*
 * Checks a typed text before it goes out: blanks are refused, a fitting text passes unchanged, a
 * longer one is stripped and cut.
 */
#include "social/ChatText.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "engine/text/Unicode.h"
#include "foundation/Utils.h"

using Vexil::Utils;

std::optional<std::string> ChatTextToSend(const std::string& text, int limit, const char* sender) {
  if (!Utils::DoesStringContainAnyCharacterExceptOfSpaces(text)) {
    engine::Log::Error(Format("[{0}] Text is null or empty or contains only spaces. text={1}.", sender, text));
    return std::nullopt;
  }
  const std::size_t length = engine::Length16(text);
  // The limit is signed and the length isn't; a plain <= would turn -1 into a huge limit.
  if (std::cmp_less_equal(length, limit)) {
    return text;
  }
  engine::Log::Error(
      Format("[{0}] Text is too long, it will be truncated. text.Length={1}, limit={2}", sender, length, limit));
  // Stripping first keeps the cut from splitting a tag.
  return Utils::Truncate(Utils::StripBBCode(text), limit);
}

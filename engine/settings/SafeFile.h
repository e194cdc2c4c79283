#pragma once

#include <string>
#include <string_view>

namespace engine {

// "" for one that is missing or can't be read.
std::string ReadWholeFile(const std::string& path);

// Gives a file that can't be used another name, so that the next one doesn't replace it. Answers where it is now.
std::string SetAside(const std::string& path);

// Replaces the file as a whole: whenever the process or the device stops, the old or the new text is there. Readable
// by its owner only. Throws InvalidOperation when it can't be written; the old file stays then.
void ReplaceFile(const std::string& path, std::string_view text);

}  // namespace engine

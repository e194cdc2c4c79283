#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <vector>

// A chat keeps its newest lines only. All that are shown are laid out anew with each that comes, and whoever writes
// without end must not stop the games of the others.
inline constexpr std::size_t MOST_CHAT_LINES = 100;

template <class Line>
void KeepNewestLines(std::vector<Line>& lines) {
  if (lines.size() > MOST_CHAT_LINES) {
    lines.erase(lines.begin(), lines.end() - MOST_CHAT_LINES);
  }
}

// What goes out for a text that the player has typed: none for blanks only; one that is too long loses what stands in
// brackets and is then cut. Both leave an error line in the name of the sender.
std::optional<std::string> ChatTextToSend(const std::string& text, int limit, const char* sender);

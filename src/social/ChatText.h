#pragma once

#include <optional>
#include <string>

// What goes out for a text that the player has typed: none for blanks only; one that is too long loses what stands in
// brackets and is then cut. Both leave an error line in the name of the sender.
std::optional<std::string> ChatTextToSend(const std::string& text, int limit, const char* sender);

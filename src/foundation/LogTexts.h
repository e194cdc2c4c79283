#pragma once

#include <string>
#include <typeinfo>

// Pieces that lines of the log have in common.

// Without its namespaces.
std::string ShortNameOf(const std::type_info& type);
// With a second line that tells the frame and the time.
std::string Stamped(const std::string& text);

#pragma once

#include <string>

namespace client {

inline constexpr const char* FIRST_SCENE = "FirstLoadingPerfomance";

// "content" beside the program, or in a folder above it.
std::string ContentFolder();

// What the game tells the engine before anything else: where its assets and settings lie, its layers, and which texts
// are secret. The client, the tests and the tools all start with it.
void SetUp(const std::string& contentFolder = ContentFolder());

// As if the player had accepted the terms and refused personal adverts.
void AgreeToTerms();

}  // namespace client

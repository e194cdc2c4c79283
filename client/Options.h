/*
 * Carries the command line's wishes from Read to the client's run; a BadOption thrown on the way
 * ends the program with exit code 2, other errors with 1.
 */
#pragma once

#include <string>
#include <vector>

#include "client/Setup.h"
#include "engine/core/Error.h"

namespace client {

struct BadOption : engine::Error {
  using Error::Error;
};

// The command line; Help tells it.
struct Options {
  std::string Server;
  std::string Scene = FIRST_SCENE;
  std::string Screenshot;
  // A file of steps, or "-" for standard input.
  std::string Script;
  std::string DataFolder;
  std::string MoreContent;
  std::vector<std::string> ServerChanges;
  std::string Outfit;
  int Width = 1280;
  int Height = 720;
  int Frames = 0;  // 0 = until the player leaves
  // 0 = no leader to follow.
  int LockstepSocket = 0;
  bool Headless = false;
  bool Stepped = false;
  bool Strict = false;
  bool Agreed = false;
  bool Verbose = false;
  bool WantsHelp = false;

  // Throws BadOption.
  static Options Read(int count, char** texts);
  static std::string Help();
};

}  // namespace client

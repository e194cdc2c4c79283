#pragma once

#include <string>

#include "client/play/AutoPlayer.h"
#include "client/play/Complaints.h"

namespace client {

// The steps of the player in words, one to a line.
class Script {
 public:
  // In a strict one a step fails when there were complaints meanwhile; else these are only told.
  Script(AutoPlayer& player, Complaints& complaints, bool strict)
      : _player(player), _complaints(complaints), _strict(strict) {}

  // Throws StepFailed. An empty line and one that begins with "#" do nothing.
  void Do(const std::string& line);
  // A line for each kind of step.
  static std::string Help();

 private:
  AutoPlayer& _player;
  Complaints& _complaints;
  bool _strict;
};

}  // namespace client

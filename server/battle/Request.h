#pragma once

#include "server/battle/Fighter.h"

namespace server {

// One operation in a battle. What it lacks, or has with another type, throws: read all of it before anything is
// changed.
struct Request {
  const Parameters& Data;
  // Who acts: the sender, or his bot.
  Fighter& Actor;
};

}  // namespace server

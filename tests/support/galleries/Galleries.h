#pragma once

#include "engine/assets/Assets.h"

namespace test {

// Scenes that show what all screens and maps are made of. To look at one:
//   build/debug/tests --client --content tests/content --scene Gallery
inline void UseGalleries() {
  engine::Assets::SetRoots({"content", "tests/content"});
}

}  // namespace test

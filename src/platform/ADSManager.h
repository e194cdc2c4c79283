#pragma once

// Adverts that reward who watches them.
class ADSManager {
 public:
  // Once; does nothing in a deployment without adverts.
  static void Initialize();
};

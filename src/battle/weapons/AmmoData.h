#pragma once

// What a weapon's view hears whenever the ammunition changes.
struct AmmoData {
  AmmoData() = default;
  AmmoData(int loaded, int maxLoaded, int reserve)
      : loadedAmmo(loaded), ammoReserve(reserve), maxLoadedAmmo(maxLoaded) {}

  int loadedAmmo = 0;
  int ammoReserve = 0;
  int maxLoadedAmmo = 0;
};

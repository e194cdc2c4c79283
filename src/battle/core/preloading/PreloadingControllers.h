#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "engine/core/Event.h"
#include "foundation/PoolWrapper.h"

// Loads models into the pool before a battle, so that no spawn waits for them.
class IPreloadingController : public engine::EventTarget {
 public:
  // Once it has been through a load, it stays so.
  bool IsAllNecessaryItemsIsLoaded() const { return _isLoaded; }
  // Calls back once, perhaps inside the call.
  virtual void DoLoad(std::function<void()> onLoadAll) = 0;
  // A load that still runs tells nobody.
  virtual void CleanUp();

 protected:
  // A group of the pool, how many idle copies of each of its models are wanted, and how the log begins a failure.
  struct Stock {
    GroupKey Group;
    int Copies;
    const char* Failure;
  };
  void Load(std::vector<Stock> stocks, std::function<void()> onLoadAll);

 private:
  static void Fill(const Stock& stock, const std::string& name);
  void OnGroupLoaded(GroupKey group);
  void StopListening(GroupKey group);

  std::vector<GroupKey> _loading;
  std::function<void()> _onLoadAll;
  bool _isLoaded = false;
};

// All that the player may hold in his hands, from all his kits.
class LocalPlayerPreloadingController : public IPreloadingController {
 public:
  void DoLoad(std::function<void()> onLoadAll) override;

 private:
  static void PrepareDataToLoad();
};

// The ladder of the gun game: for the player's own hands, and for those of all others.
class GunGamePreloadingController : public IPreloadingController {
 public:
  void Init(const std::vector<std::int16_t>& gunGameWpnsIDs, int maxPlayers);
  void DoLoad(std::function<void()> onLoadAll) override;
  // Also destroys the idle first-look weapons.
  void CleanUp() override;

 private:
  int _thirdPlayerCount = 1;
};

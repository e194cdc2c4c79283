#pragma once

#include <functional>
#include <string>

#include "foundation/ComponentSingleton.h"
#include "network/web/DataPrefsCacheIO.h"

// Gets the large lists of the catalogue: from the web server when they have changed there, else those of the last time.
class DataCacheManager : public ComponentSingleton<DataCacheManager> {
 public:
  // Gets a list's JSON; true when it could use it. Called later, so it asks first whether its owner still lives.
  using GetAndProcessCacheData = std::function<bool(const std::string&)>;

  void Init() { _io.LoadCRCCache(); }
  // Asks on while the server can't be reached; after a few refusals the handler gets one in place of the list.
  // Throws InvalidOperation for None.
  void Get(CacheType type, GetAndProcessCacheData handler);
  // Empty for None.
  static std::string GetURLByType(CacheType type);
  // From now on each list comes in full.
  void ClearCacheFully() { _io.Clear(); }

 private:
  void OnAnswer(CacheType type, const std::string& localCRC, const GetAndProcessCacheData& handler,
                const std::string& answer);
  static void GetLater(CacheType type, const GetAndProcessCacheData& handler);
  engine::Routine GetAgain(CacheType type, GetAndProcessCacheData handler);

  DataPrefsCacheIO _io;
  int _refusals = 0;  // in a row

  COMPONENT(DataCacheManager, ComponentSingleton<DataCacheManager>)
  FIELDS()
};

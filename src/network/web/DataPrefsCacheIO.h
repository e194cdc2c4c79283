#pragma once

#include <map>
#include <string>

#include "engine/core/OrderedMap.h"
#include "engine/reflect/Enum.h"

// The lists that the web server sends only when they have changed. The names are stored.
NAMED_ENUM(CacheType, None, Shop, Assemblage, Bank, Base)

// Keeps the last answer for each list in the settings, with the checksum that came with it.
class DataPrefsCacheIO {
 public:
  void LoadCRCCache();
  // "0" when there is none.
  std::string GetCRC(CacheType type) const;
  // Empty when there is none.
  std::string Read(CacheType type);
  void Write(CacheType type, const std::string& jsonText, const std::string& crc);
  // From now on each list is asked for in full. What is stored stays until it is replaced.
  void Clear();

 private:
  std::map<CacheType, std::string> _caches;
  engine::OrderedMap<std::string, std::string> _crcCaches;  // by the list's name
};

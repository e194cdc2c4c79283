/*
 * Keeps list texts and their checksums in memory in front of the settings. Each text has a
 * settings entry of its own, while the checksums share one JSON record that Write replaces as a
 * whole. LoadCRCCache brings back only the checksums; a text is fetched by the first Read that
 * needs it.
 */
#include "network/web/DataPrefsCacheIO.h"

#include "engine/core/Log.h"
#include "engine/json/Json.h"
#include "engine/settings/Settings.h"
#include "engine/text/Format.h"
#include "foundation/Lookup.h"

using engine::Settings;

namespace {

constexpr const char* CRC_PREFS_KEY = "DataPrefsCacheIO_CRC";

std::string KeyOf(CacheType type) {
  return Format("DataPrefsCacheIO_{0}", type);
}

}  // namespace

void DataPrefsCacheIO::LoadCRCCache() {
  const std::string record = Settings::GetText(CRC_PREFS_KEY);
  if (!record.empty()) {
    engine::Guarded([&] { _crcCaches = engine::Json::Read<decltype(_crcCaches)>(engine::JsonNode::Parse(record)); });
  }
}

std::string DataPrefsCacheIO::GetCRC(CacheType type) const {
  return ValueOr(_crcCaches, NameOf(type), "0");
}

std::string DataPrefsCacheIO::Read(CacheType type) {
  std::string& text = _caches[type];
  // Empty stands for not loaded yet, so a list without stored text is looked up again at each
  // call.
  if (text.empty()) {
    text = Settings::GetText(KeyOf(type));
  }
  return text;
}

void DataPrefsCacheIO::Write(CacheType type, const std::string& jsonText, const std::string& crc) {
  // The text goes in before its checksum, so the record doesn't name a text that has yet to be
  // written.
  Settings::SetText(KeyOf(type), jsonText);
  _caches[type] = jsonText;
  _crcCaches[NameOf(type)] = crc;
  Settings::SetText(CRC_PREFS_KEY, engine::Json::Write(_crcCaches));
}

void DataPrefsCacheIO::Clear() {
  _caches.clear();
  _crcCaches.clear();
}

/*
 * Fetches a catalogue list by sending the checksum of the stored copy with the question, then
 * hands on either the new answer or the stored text. Get builds the request, OnAnswer decides what
 * becomes of the reply, and GetLater with GetAgain leads back to Get after a pause. The store and
 * the count of refusals are shared by the lists, so clearing or counting for one affects the
 * others. Init has to run before Get for checksums of an earlier session to count.
 */
#include "network/web/DataCacheManager.h"

#include "engine/json/Json.h"
#include "engine/text/Encoding.h"
#include "engine/text/Format.h"
#include "foundation/ExceptionAnalytic.h"
#include "network/web/Ajax.h"
#include "network/web/WebUrls.h"

REGISTER(DataCacheManager)

namespace {

constexpr float PAUSE_AFTER_NO = 2;  // seconds
constexpr int MOST_REFUSALS = 3;

// What every list has beside its items.
struct ServerResponse {
  bool result = false;
  std::string crc;
  FIELDS(result, crc)
};

}  // namespace

std::string DataCacheManager::GetURLByType(CacheType type) {
  switch (type) {
    case CacheType::Shop:
      return WebUrls::SHOP_ITEMS_URL();
    case CacheType::Assemblage:
      return WebUrls::ASSEMBLAGE_URL();
    case CacheType::Bank:
      return WebUrls::BANK_ITEMS_URL();
    case CacheType::Base:
      return WebUrls::BASE_LISTS_URL();
    case CacheType::None:
      break;
  }
  return {};
}

void DataCacheManager::Get(CacheType type, GetAndProcessCacheData handler) {
  const std::string url = GetURLByType(type);
  if (url.empty()) {
    throw engine::InvalidOperation(
        Format("[DataCacheManager.Get(CacheType={0}, AjaxRequest.AjaxHandler)] url is null or empty", type));
  }
  // Kept with the handler, since the stored checksum may change while the request is pending: the
  // answer is compared with what was sent.
  const std::string localCRC = _io.GetCRC(type);
  const AjaxRequestPtr request = Ajax::GetRequest(url + "&crc=" + engine::PercentEncode(localCRC));
  request->OnFail.Add(this, "fail", [type, handler](const std::string&, AjaxRequest&) { GetLater(type, handler); });
  request->OnComplete.Add(this, "answer", [this, type, localCRC, handler](const std::string& answer, AjaxRequest&) {
    OnAnswer(type, localCRC, handler, answer);
  });
  Ajax::Request(request);
}

void DataCacheManager::OnAnswer(CacheType type, const std::string& localCRC, const GetAndProcessCacheData& handler,
                                const std::string& answer) {
  std::optional<ServerResponse> response;
  try {
    response = engine::Json::Read<ServerResponse>(answer);
  } catch (const engine::Error& error) {
    ExceptionAnalytic::Instance().AddException("[DCM] Parse:" + error.Message() + " " + error.StackTrace());
  }
  const bool isAccepted = response && response->result;
  std::string list = answer;
  // With "0" sent and "a1" answered, the text is stored and passed on; with "a1" both sent and
  // answered, the list comes from the store.
  if (isAccepted && response->crc != localCRC) {
    _io.Write(type, answer, response->crc);
  } else if (isAccepted) {
    list = _io.Read(type);
  }
  _refusals = isAccepted ? 0 : _refusals + 1;
  // An unreadable answer counts as a refusal too. The first and second lead to another try, the
  // third ends the asking.
  if (_refusals == MOST_REFUSALS) {
    _refusals = 0;
    handler(R"({"result":false})");
  } else if (!isAccepted || list.empty()) {
    // Also reached when the checksum matched but no text was stored: sending the same checksum
    // again would bring no list again.
    ClearCacheFully();
    GetLater(type, handler);
  } else if (!handler(list)) {
    // The handler could not use the list, so the next Get must not match its checksum. This one is
    // not repeated.
    ClearCacheFully();
  }
}

// On the web client's object, so that it ends with everything else that waits for the server.
void DataCacheManager::GetLater(CacheType type, const GetAndProcessCacheData& handler) {
  Ajax::Instance().StartRoutine(Instance().GetAgain(type, handler));
}

// Takes its parameters by value: the coroutine goes on after the caller has returned, when
// references could dangle.
engine::Routine DataCacheManager::GetAgain(CacheType type, GetAndProcessCacheData handler) {
  co_await engine::Seconds(PAUSE_AFTER_NO);
  Get(type, handler);
}

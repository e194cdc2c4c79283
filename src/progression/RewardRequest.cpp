/*
 * Sends a request and hands its answer to one handler, with a null record when the result is good.
 * Other answers and failures go through PlayerReload, which may supply the player's record.
 */
#include "progression/RewardRequest.h"

#include "data/json/JSONHelper.h"
#include "network/web/Ajax.h"
#include "profile/PlayerReload.h"

std::weak_ptr<void> RewardRequest::Send(const std::string& url, Handler onAnswer) {
  const AjaxRequestPtr request = Ajax::GetRequest(url);
  const auto handler = std::make_shared<Handler>(std::move(onAnswer));
  // The callbacks own the handler and the caller gets a weak pointer, which expires when they are
  // gone.
  const auto onEnd = [handler](const std::string& text, AjaxRequest& answered) {
    if (JSONHelper::ReadAnswer<GameLogic::JSON::JSON_Response>(text).result) {
      (*handler)(text, nullptr);
    } else {
      PlayerReload::IfRepeated(answered, [handler, text](const GameLogic::JSON::JSON_LocalUserTotalInfo* record) {
        (*handler)(text, record);
      });
    }
  };
  request->OnComplete.Add(&Ajax::Instance(), "answer", onEnd);
  request->OnFail.Add(&Ajax::Instance(), "answer",
                      [onEnd](const std::string&, AjaxRequest& failed) { onEnd({}, failed); });
  // If Ajax gives back another request than this one, the caller gets an empty pointer.
  return Ajax::Request(request) == request ? handler : nullptr;
}

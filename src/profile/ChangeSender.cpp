#include "profile/ChangeSender.h"

#include "data/json/JSONHelper.h"
#include "engine/core/Log.h"
#include "network/realtime/ConnectionManager.h"
#include "network/realtime/GMNetworkManager.h"
#include "network/web/Ajax.h"

void ChangeSender::Send() {
  if (IsBusy()) {
    _hasMore = true;
    return;
  }
  _hasMore = false;
  const AjaxRequestPtr request = Ajax::GetRequest(_address());
  request->OnComplete.Add(this, &ChangeSender::OnComplete);
  request->OnFail.Add(this, &ChangeSender::OnFail);
  _request = request;
  Ajax::Request(request);
}

void ChangeSender::OnComplete(const std::string& text, AjaxRequest&) {
  const auto answer = JSONHelper::ReadAnswer<GameLogic::JSON::JSON_SendToGMRequest>(text);
  if (answer.result) {
    (ConnectionManager::GMNetworkManager().*_tellGM)(answer.gmreq);
  } else {
    engine::Log::Warning("[ChangeSender] Refused: " + text);
  }
  End(answer.result);
}

void ChangeSender::OnFail(const std::string&, AjaxRequest&) {
  End(false);
}

void ChangeSender::End(bool isAgreed) {
  _request.reset();
  OnAnswer(isAgreed);
  if (_hasMore) {
    Send();
  }
}

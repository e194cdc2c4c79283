/*
 * Sends the current state of something, one request at a time. Calls to Send during a request only
 * set a flag, so three of them lead to one further request. Agreement goes to the game-logic
 * server and then to the event; a refusal or a failure goes through OnRefused.
 */
#include "profile/ChangeSender.h"

#include "data/json/JSONHelper.h"
#include "engine/core/Log.h"
#include "network/realtime/ConnectionManager.h"
#include "network/realtime/GMNetworkManager.h"
#include "network/web/Ajax.h"
#include "profile/PlayerReload.h"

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

void ChangeSender::OnComplete(const std::string& text, AjaxRequest& request) {
  const auto answer = JSONHelper::ReadAnswer<GameLogic::JSON::JSON_SendToGMRequest>(text);
  if (!answer.result) {
    engine::Log::Warning("[ChangeSender] Refused: " + text);
    return OnRefused(request);
  }
  (ConnectionManager::GMNetworkManager().*_tellGM)(answer.gmreq);
  End(true);
}

void ChangeSender::OnFail(const std::string&, AjaxRequest& request) {
  OnRefused(request);
}

void ChangeSender::OnRefused(const AjaxRequest& request) {
  if (_hasMore) {
    return End(false);  // the next request tells the whole again
  }
  _request.reset();
  // The callback may come late: the sender may be gone by then, or busy with a newer request whose
  // own answer will be reported.
  PlayerReload::IfRepeated(request, [self = engine::Ref<ChangeSender>(this)](const auto*) {
    if (self && !self->IsBusy()) {
      self->OnAnswer(false);
    }
  });
}

void ChangeSender::End(bool isAgreed) {
  // Released before the event, so a handler that calls Send starts a request at once. That clears
  // the flag, and no second one follows below.
  _request.reset();
  OnAnswer(isAgreed);
  if (_hasMore) {
    Send();
  }
}

#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/core/Event.h"

class AjaxRequest;
class GMNetworkManager;

// Tells the web server the whole of something that the player changed, and hands the signed answer to the game-logic
// server. Only one request is on its way at a time; what changes meanwhile follows after the answer. So the last that
// both servers hear is what the player sees, however late or often an answer comes.
class ChangeSender : public engine::EventTarget {
 public:
  using TellGM = bool (GMNetworkManager::*)(const std::string& signature);

  // The address is asked for when a request goes out.
  ChangeSender(std::function<std::string()> address, TellGM tellGM) : _address(std::move(address)), _tellGM(tellGM) {}

  // Whether the server agreed. After an answer that may have got lost, the player's record is loaded anew first, so
  // that he sees what the server has.
  engine::Event<bool> OnAnswer;

  void Send();
  bool IsBusy() const { return !_request.expired(); }
  // Another request follows after the answer.
  bool HasMore() const { return _hasMore; }

 private:
  void OnComplete(const std::string& text, AjaxRequest& request);
  void OnFail(const std::string& reason, AjaxRequest& request);
  void OnRefused(const AjaxRequest& request);
  void End(bool isAgreed);

  std::function<std::string()> _address;
  TellGM _tellGM;
  std::weak_ptr<AjaxRequest> _request;
  bool _hasMore = false;
};

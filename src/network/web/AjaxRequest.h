#pragma once

#include <any>
#include <memory>
#include <string>

#include "engine/core/Event.h"
#include "engine/http/Http.h"

class AjaxRequest;
using AjaxRequestPtr = std::shared_ptr<AjaxRequest>;

// One question to the web server, made by Ajax::GetRequest.
class AjaxRequest {
 public:
  using AjaxHandler = engine::Event<const std::string&, AjaxRequest&>;

  // With the answer, which may well say no: its own members tell.
  AjaxHandler OnComplete;
  // After each failed attempt, with the reason if there is one; Ajax tries again by itself.
  AjaxHandler OnError;
  // Once, when it gives up.
  AjaxHandler OnFail;

  AjaxRequest(std::string url, std::any tag, engine::HttpForm form)
      : _url(std::move(url)), _tag(std::move(tag)), _form(std::move(form)) {}

  // Holds the session's key: never log it.
  const std::string& Url() const { return _url; }
  // Empty for a GET.
  const engine::HttpForm& Form() const { return _form; }
  // The caller's context. Throws std::bad_any_cast for another type.
  template <class T>
  const T& Tag() const {
    return std::any_cast<const T&>(_tag);
  }
  // How often it was tried again so far.
  int Attempt() const { return _attempt; }
  // Of the download, 0 to 1.
  float Progress() const { return _www != nullptr ? _www->Progress() : 0; }
  // The server answered each attempt that it knows nobody by what the request says. Errors of any other kind may come
  // from something on the way to it, and don't count.
  bool IsAskerUnknown() const { return _isAskerUnknown; }

 private:
  friend class Ajax;

  const std::string _url;
  const std::any _tag;
  const engine::HttpForm _form;
  std::string _key;
  int _attempt = 0;
  bool _isAskerUnknown = true;
  std::shared_ptr<engine::HttpRequest> _www;
};

#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/Routine.h"

namespace engine {

// Decides about a server's certificate where the normal check may fail for want of new roots: it is only asked on
// devices up to SDK level 22. Called on a worker thread.
class CertificateHandler {
 public:
  virtual ~CertificateHandler() = default;
  // The certificate in DER, and how the normal check ended. True = accepted.
  virtual bool Validate(const std::string& certificate, bool base) = 0;
};

// The public key of a certificate in DER, in upper-case hexadecimal digits. Throws ParseError.
std::string PublicKeyHex(const std::string& certificate);

// One request to a web server. Its answer arrives at the start of a frame.
class HttpRequest : public Wait {
 public:
  virtual ~HttpRequest() = default;

  // Once; then wait for it: co_await request.
  virtual void Send() = 0;
  // Ends it without an answer. Harmless at any time.
  virtual void Release() = 0;

  bool IsDone() const { return _done; }
  bool KeepWaiting() override { return !_done; }

  // Empty when all went well. Never holds the URL.
  const std::string& Error() const { return _error; }
  // 0 when no answer came.
  int Status() const { return _status; }
  // The body, as it came; Texture::FromBytes makes a picture of it.
  const std::string& Body() const { return _body; }
  std::int64_t BytesReceived() const { return _received; }
  // 0 to 1. An answer that doesn't tell its length jumps from 0 to 1.
  float Progress() const { return _progress; }
  float UploadProgress() const { return _uploadProgress; }

  // Before Send. For the whole exchange.
  void SetTimeout(float seconds) { _timeout = seconds; }
  void SetCertificateHandler(std::shared_ptr<CertificateHandler> handler) { _certificates = std::move(handler); }
  void AddHeader(const std::string& name, const std::string& value) { _moreHeaders.push_back(name + ": " + value); }

 protected:
  float _timeout = 30;
  std::shared_ptr<CertificateHandler> _certificates;
  std::vector<std::string> _moreHeaders;
  bool _done = false;
  int _status = 0;
  std::string _error;
  std::string _body;
  std::atomic<std::int64_t> _received = 0;
  std::atomic<float> _progress = 0;
  std::atomic<float> _uploadProgress = 0;
};

// In the order in which they go out.
using HttpForm = std::vector<std::pair<std::string, std::string>>;

// Requests to web servers. The URL goes out as given. Plain HTTP reaches only this machine, and certificates are
// always checked.
class Http {
 public:
  static std::shared_ptr<HttpRequest> Get(std::string url);
  static std::shared_ptr<HttpRequest> PostForm(std::string url, const HttpForm& fields);
  static std::shared_ptr<HttpRequest> PostRaw(std::string url, std::string type, std::string bytes);
  // Whether a request waits for its answer. For clocks that shouldn't run on meanwhile.
  static bool IsBusy();
};

}  // namespace engine

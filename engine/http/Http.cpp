/*
 * Sends HTTP requests with libcurl from a single background thread. A request is only built by Get
 * or the Post methods; Send checks its URL on the caller's thread and queues it. The carrier's
 * thread prepares it, moves its bytes and posts the outcome to the main thread, where Finish
 * publishes it unless the request was released meanwhile. The two queues are shared under a mutex,
 * while the curl handles in progress belong to the carrier's thread alone.
 */
#include "engine/http/Http.h"

#include <curl/curl.h>
#include <openssl/ssl.h>
#include <openssl/x509.h>

#include <thread>

#include "engine/core/App.h"
#include "engine/core/Error.h"
#include "engine/core/Frame.h"
#include "engine/text/Encoding.h"

namespace engine {
namespace {

// Above this level Send drops the certificate handler, and the library's own check decides alone.
constexpr int LAST_SDK_WITH_HANDLER = 22;
constexpr long MAX_REDIRECTS = 8;
// Unpacked: hundreds of times the longest list of goods.
constexpr std::size_t MAX_ANSWER = 16 << 20;

// Given a null pointer, OpenSSL allocates the buffer itself, so it is freed here. A failure gives
// a negative length and so an empty string.
std::string ToDer(X509* certificate) {
  unsigned char* bytes = nullptr;
  const int length = i2d_X509(certificate, &bytes);
  std::string der(reinterpret_cast<char*>(bytes), static_cast<std::size_t>(std::max(length, 0)));
  OPENSSL_free(bytes);
  return der;
}

// Asked by OpenSSL in place of its own check, which runs first.
int CheckCertificate(X509_STORE_CTX* check, void* handler) {
  // The library's verdict is only handed to the handler, whose answer counts: it can accept a
  // chain that failed here or refuse one that passed.
  const bool base = X509_verify_cert(check) == 1;
  X509* certificate = X509_STORE_CTX_get0_cert(check);
  bool accepted = false;
  // No exception may pass through OpenSSL's C code, so it ends here and the answer stays no.
  try {
    accepted = certificate != nullptr && static_cast<CertificateHandler*>(handler)->Validate(ToDer(certificate), base);
  } catch (const std::exception&) {
    // What can't be read is refused.
  }
  // The stored error has to agree with the returned answer, as it may be read after the handshake.
  // When both refuse, OpenSSL's more exact reason is kept.
  if (accepted) {
    X509_STORE_CTX_set_error(check, X509_V_OK);
  } else if (base) {
    X509_STORE_CTX_set_error(check, X509_V_ERR_CERT_REJECTED);
  }
  return accepted ? 1 : 0;
}

CURLcode InstallCheck(CURL*, void* context, void* handler) {
  SSL_CTX_set_cert_verify_callback(static_cast<SSL_CTX*>(context), &CheckCertificate, handler);
  return CURLE_OK;
}

// Why a URL must not be asked; empty when it may.
std::string RefusalOf(const std::string& url) {
  // This is curl's own parser, so the check sees the same host as the transfer will. A URL without
  // a scheme fails here, as no flag allows a guess.
  const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> parts(curl_url(), &curl_url_cleanup);
  char* scheme = nullptr;
  char* host = nullptr;
  if (curl_url_set(parts.get(), CURLUPART_URL, url.c_str(), CURLU_PATH_AS_IS) != CURLUE_OK ||
      curl_url_get(parts.get(), CURLUPART_SCHEME, &scheme, 0) != CURLUE_OK ||
      curl_url_get(parts.get(), CURLUPART_HOST, &host, 0) != CURLUE_OK) {
    curl_free(scheme);
    return "Malformed URL";
  }
  const std::string protocol = scheme;
  const std::string machine = host;
  curl_free(scheme);
  curl_free(host);
  // The parser returns an IPv6 host with its brackets, hence the form of the second name.
  if (protocol == "https" ||
      (protocol == "http" && (machine == "127.0.0.1" || machine == "[::1]" || machine == "localhost"))) {
    return {};
  }
  return "Only HTTPS may leave this machine";
}

class Transfer;

// Carries out all transfers on a thread of its own, so that an answer costs no more frames than the one it arrives in.
class Carrier {
 public:
  static Carrier& Instance() {
    static Carrier carrier;
    return carrier;
  }

  void Start(std::shared_ptr<Transfer> transfer) { Hand(std::move(transfer), _new); }
  void Stop(std::shared_ptr<Transfer> transfer) { Hand(std::move(transfer), _stopped); }
  // A request counts from the moment it is queued, before the thread has noticed it.
  bool IsBusy() {
    const std::lock_guard lock(_mutex);
    return _isCarrying || !_new.empty();
  }

 private:
  using List = std::vector<std::shared_ptr<Transfer>>;

  Carrier() {
    curl_global_init(CURL_GLOBAL_DEFAULT);
    _multi = curl_multi_init();
    _thread = std::thread([this] { Run(); });
  }
  // The flag is set before the wake-up, or the thread could go back to sleep for up to a second.
  // The curl handle goes only after the thread that uses it.
  ~Carrier() {
    _quit = true;
    curl_multi_wakeup(_multi);
    _thread.join();
    curl_multi_cleanup(_multi);
    curl_global_cleanup();
  }

  void Hand(std::shared_ptr<Transfer> transfer, List& list) {
    {
      const std::lock_guard lock(_mutex);
      list.push_back(std::move(transfer));
    }
    // This is the one call on the multi handle that other threads may make while it is in use.
    curl_multi_wakeup(_multi);
  }
  void Run();
  void End(CURL* handle, CURLcode result);

  CURLM* _multi;
  std::mutex _mutex;
  List _new;
  List _stopped;
  std::unordered_map<CURL*, std::shared_ptr<Transfer>> _running;  // only the thread's
  std::atomic<bool> _isCarrying = false;
  std::atomic<bool> _quit = false;
  std::thread _thread;
};

// Lives in a shared pointer, because the queues, the carrier and the posted answer each hold a
// share. The handle, the headers and the arriving bytes belong to the carrier's thread until
// Complete passes the bytes on; the result is written on the main thread.
class Transfer : public HttpRequest, public std::enable_shared_from_this<Transfer> {
 public:
  enum class Method { Get, Post };

  Transfer(std::string url, Method method, std::string type = {}, std::string bytes = {})
      : _url(std::move(url)), _method(method), _type(std::move(type)), _sent(std::move(bytes)) {}
  ~Transfer() override {
    curl_easy_cleanup(_handle);
    curl_slist_free_all(_headers);
  }

  void Send() override {
    if (std::exchange(_wasSent, true)) {
      throw InvalidOperation("The request was sent before");
    }
    if (App::SdkLevel() > LAST_SDK_WITH_HANDLER) {
      _certificates = nullptr;
    }
    // A refusal arrives later through Finish with status 0, like any other failure, so the caller
    // needs no second path for it.
    if (std::string refusal = RefusalOf(_url); !refusal.empty()) {
      PostToMainThread([self = shared_from_this(), refusal] { self->Finish(refusal, 0, {}); });
      return;
    }
    Carrier::Instance().Start(shared_from_this());
  }

  // Marking it done makes an answer that is already on its way fall flat in Finish. A second call
  // stops nothing more, and a request that was never sent has nothing to stop.
  void Release() override {
    if (_wasSent && !_done) {
      Carrier::Instance().Stop(shared_from_this());
    }
    _done = true;
    _body = {};
  }

  // ---- on the carrier's thread
  CURL* Prepare() {
    _handle = curl_easy_init();
    // Curl copies the strings among these options, but neither the body nor the list of headers.
    // Both are members, so that they last as long as the handle.
    const auto set = [this](CURLoption option, auto value) { curl_easy_setopt(_handle, option, value); };
    set(CURLOPT_URL, _url.c_str());
    set(CURLOPT_PATH_AS_IS, 1L);
    set(CURLOPT_PROTOCOLS_STR, "http,https");
    set(CURLOPT_REDIR_PROTOCOLS_STR, "https");
    set(CURLOPT_FOLLOWLOCATION, 1L);
    set(CURLOPT_MAXREDIRS, MAX_REDIRECTS);
    // A server that has moved gets the whole form there, or it would take a log-in for that of a new player.
    set(CURLOPT_POSTREDIR, CURL_REDIR_POST_301 | CURL_REDIR_POST_302);
    set(CURLOPT_NOPROXY, "localhost,127.0.0.1,::1");
    set(CURLOPT_NOSIGNAL, 1L);
    // Who gives up a request doesn't wait for its name server: neither the other requests, nor the end of the program.
    set(CURLOPT_QUICK_EXIT, 1L);
    set(CURLOPT_TIMEOUT_MS, static_cast<long>(_timeout * 1000));
    set(CURLOPT_ACCEPT_ENCODING, "gzip, deflate");
    set(CURLOPT_SSL_VERIFYPEER, 1L);
    set(CURLOPT_SSL_VERIFYHOST, 2L);
    // This replaces the check of the chain only; the host name is still compared by curl.
    if (_certificates != nullptr) {
      set(CURLOPT_SSL_CTX_FUNCTION, &InstallCheck);
      set(CURLOPT_SSL_CTX_DATA, _certificates.get());
      // A connection that this handler accepted must not serve requests without it.
      set(CURLOPT_FORBID_REUSE, 1L);
      set(CURLOPT_FRESH_CONNECT, 1L);
      set(CURLOPT_SSL_SESSIONID_CACHE, 0L);
    }
    for (const std::string& header : _moreHeaders) {
      _headers = curl_slist_append(_headers, header.c_str());
    }
    if (_method == Method::Post) {
      _headers = curl_slist_append(_headers, ("Content-Type: " + _type).c_str());
      // Without it a long body waits a second for the server's consent.
      _headers = curl_slist_append(_headers, "Expect:");
      set(CURLOPT_POST, 1L);
      set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(_sent.size()));
      set(CURLOPT_POSTFIELDS, _sent.data());
    }
    set(CURLOPT_HTTPHEADER, _headers);
    set(
        CURLOPT_WRITEFUNCTION, +[](char* bytes, std::size_t size, std::size_t count, void* self) {
          return static_cast<Transfer*>(self)->Take({bytes, size * count});
        });
    set(CURLOPT_WRITEDATA, static_cast<void*>(this));
    set(CURLOPT_NOPROGRESS, 0L);
    set(
        CURLOPT_XFERINFOFUNCTION,
        +[](void* self, curl_off_t total, curl_off_t now, curl_off_t totalUp, curl_off_t nowUp) {
          // The total is 0 while the length is unknown, which counts as no progress: 256 of 1024
          // bytes give 0.25, 256 of 0 give 0.
          const auto part = [](curl_off_t done, curl_off_t all) {
            return all > 0 ? static_cast<float>(done) / static_cast<float>(all) : 0.0f;
          };
          static_cast<Transfer*>(self)->_progress = part(now, total);
          static_cast<Transfer*>(self)->_uploadProgress = part(nowUp, totalUp);
          // Anything but 0 would abort the transfer.
          return 0;
        });
    set(CURLOPT_XFERINFODATA, static_cast<void*>(this));
    return _handle;
  }
  CURL* Handle() const { return _handle; }

  void Complete(CURLcode result) {
    // Stays 0 when no response came. Curl counts a 404 as a success, so the error for it is made
    // below, and its body is still delivered.
    long status = 0;
    curl_easy_getinfo(_handle, CURLINFO_RESPONSE_CODE, &status);
    // The library's own detailed text names the host.
    std::string error = _isTooLong           ? "The answer is too long"
                        : result == CURLE_OK ? std::string()
                                             : curl_easy_strerror(result);
    if (error.empty() && status >= 400) {
      error = "HTTP error " + std::to_string(status);
    }
    PostToMainThread([self = shared_from_this(), error = std::move(error), status] {
      self->Finish(error, static_cast<int>(status), std::move(self->_arriving));
    });
  }

 private:
  // Less than was offered ends the transfer.
  std::size_t Take(std::string_view bytes) {
    // Curl unpacks before it calls, so the limit holds for the unpacked size; exactly 16,777,216
    // bytes still pass. Refusing makes curl report a failed write, which Complete replaces by the
    // clearer text.
    if (_arriving.size() + bytes.size() > MAX_ANSWER) {
      _isTooLong = true;
      _arriving = {};
      return 0;
    }
    _arriving.append(bytes);
    _received += static_cast<std::int64_t>(bytes.size());
    return bytes.size();
  }

  void Finish(const std::string& error, int status, std::string body) {
    if (_done) {
      return;  // released meanwhile
    }
    _error = error;
    _status = status;
    _body = std::move(body);
    _progress = 1;
    _uploadProgress = 1;
    _done = true;
  }

  const std::string _url;
  const Method _method;
  const std::string _type;
  const std::string _sent;
  bool _wasSent = false;
  CURL* _handle = nullptr;
  curl_slist* _headers = nullptr;
  std::string _arriving;
  bool _isTooLong = false;
};

void Carrier::Run() {
  while (!_quit) {
    List added;
    List stopped;
    {
      const std::lock_guard lock(_mutex);
      // Set under the same lock that empties the queue, so IsBusy finds no gap between the two.
      _isCarrying = !_running.empty() || !_new.empty();
      added.swap(_new);
      stopped.swap(_stopped);
    }
    for (std::shared_ptr<Transfer>& transfer : added) {
      CURL* handle = transfer->Prepare();
      _running[handle] = std::move(transfer);
      curl_multi_add_handle(_multi, handle);
    }
    // Comes after the new ones: a request that was started and stopped in one round has its handle
    // by now and is found. One that has ended already, or was refused by Send, isn't in the map
    // and is passed over.
    for (const std::shared_ptr<Transfer>& transfer : stopped) {
      if (_running.contains(transfer->Handle())) {
        curl_multi_remove_handle(_multi, transfer->Handle());
        _running.erase(transfer->Handle());
      }
    }
    int left = 0;
    curl_multi_perform(_multi, &left);
    while (const CURLMsg* message = curl_multi_info_read(_multi, &left)) {
      if (message->msg == CURLMSG_DONE) {
        // The message is gone once its handle is removed, so its result is read here and passed by
        // value.
        End(message->easy_handle, message->data.result);
      }
    }
    // By now the answers of ended transfers are posted, so whoever sees the carrier idle has them
    // in the queue.
    _isCarrying = !_running.empty();
    // Sleeps until a socket stirs, Hand wakes it or a second is over. A wake-up that came before
    // this call isn't lost: it ends the sleep at once.
    curl_multi_poll(_multi, nullptr, 0, 1000, nullptr);
  }
  // What is still running at the end is dropped without an answer, but must leave the multi handle
  // before its own handle is cleaned up.
  for (const auto& [handle, transfer] : _running) {
    curl_multi_remove_handle(_multi, handle);
  }
  _running.clear();
}

void Carrier::End(CURL* handle, CURLcode result) {
  curl_multi_remove_handle(_multi, handle);
  const auto found = _running.find(handle);
  // The posted answer takes a share of the transfer, so it outlives its place in the map.
  found->second->Complete(result);
  _running.erase(found);
}

}  // namespace

std::string PublicKeyHex(const std::string& certificate) {
  // The parser moves this pointer forward, so it gets a copy of its own.
  const auto* bytes = reinterpret_cast<const unsigned char*>(certificate.data());
  const std::unique_ptr<X509, decltype(&X509_free)> parsed(
      d2i_X509(nullptr, &bytes, static_cast<long>(certificate.size())), &X509_free);
  if (parsed == nullptr) {
    throw ParseError("The certificate can't be read");
  }
  const ASN1_BIT_STRING* key = X509_get0_pubkey_bitstr(parsed.get());
  std::string result;
  for (int i = 0; i < key->length; ++i) {
    static constexpr char DIGITS[] = "0123456789ABCDEF";
    // High half first: the byte 0x3F becomes "3F".
    result += {DIGITS[key->data[i] >> 4], DIGITS[key->data[i] & 15]};
  }
  return result;
}

bool Http::IsBusy() {
  return Carrier::Instance().IsBusy();
}

std::shared_ptr<HttpRequest> Http::Get(std::string url) {
  return std::make_shared<Transfer>(std::move(url), Transfer::Method::Get);
}

std::shared_ptr<HttpRequest> Http::PostForm(std::string url, const HttpForm& fields) {
  std::string body;
  // Two fields a and b with the values 1 and 2 become "a=1&b=2". Names and values are encoded one
  // by one, so that the separators stay apart from their text.
  for (const auto& [name, value] : fields) {
    body += (body.empty() ? "" : "&") + PercentEncode(name) + "=" + PercentEncode(value);
  }
  return PostRaw(std::move(url), "application/x-www-form-urlencoded", std::move(body));
}

std::shared_ptr<HttpRequest> Http::PostRaw(std::string url, std::string type, std::string bytes) {
  return std::make_shared<Transfer>(std::move(url), Transfer::Method::Post, std::move(type), std::move(bytes));
}

}  // namespace engine

/*
 * Sends real requests to a small server that runs on a thread of its own in the same process, and
 * checks what comes back. The server mostly echoes the target or the body, so a test sees exactly
 * what went over the wire; special paths hold, redirect, fail or flood. Finish sends a request and
 * runs frames until it is done, and Answer turns the result into one string. The HTTPS tests put a
 * server with a certificate under the same paths.
 */
#include "engine/http/Http.h"

#include <curl/curl.h>
#include <zlib.h>

#include <thread>

#include "engine/core/Component.h"
#include "server/web/HttpLibrary.h"
#include "tests/support/Identity.h"
#include "tests/support/Support.h"

namespace {

using engine::Http;
using engine::HttpRequest;
using Request = std::shared_ptr<HttpRequest>;

// Echoes what it is asked, on a free port.
class HttpTest : public test::EngineTest {
 protected:
  // Takes the server so that HttpsTest can hand in one with a certificate. The handlers are tried
  // in the order they are added, so the catch-all ".*" has to come after the special paths.
  explicit HttpTest(std::unique_ptr<httplib::Server> server = std::make_unique<httplib::Server>())
      : _server(std::move(server)) {
    _server->Get("/held.*", [this](const httplib::Request&, httplib::Response& response) {
      // Blocks the server's thread for this request until LetGo makes the flag false.
      _isHolding.wait(true);
      response.set_content("held", "text/plain");
    });
    _server->Get("/status/(.*)", [](const httplib::Request& request, httplib::Response& response) {
      response.status = std::stoi(request.matches[1]);
      response.set_content("body", "text/plain");
    });
    _server->Get("/away", [](const httplib::Request&, httplib::Response& response) {
      response.set_redirect("http://127.0.0.1:1/other");
    });
    _server->Get("/endless", [](const httplib::Request&, httplib::Response& response) {
      response.set_chunked_content_provider("text/plain", [](std::size_t, httplib::DataSink& sink) {
        static const std::string part(1 << 20, 'x');
        // The answer has no end of its own; it stops when the write fails because the client has
        // hung up.
        return sink.write(part.data(), part.size());
      });
    });
    _server->Get("/packed/(.*)", [](const httplib::Request& request, httplib::Response& response) {
      // The number in the path counts MiB: "/packed/10" gives 10 * 1,048,576 letters. They shrink
      // to a small part of that on the wire.
      const std::string whole(std::stoul(request.matches[1]) << 20, 'x');
      uLongf size = compressBound(whole.size());
      std::string packed(size, '\0');
      // compress replaces the upper bound in size with the true length, to which the string is cut
      // below.
      compress(reinterpret_cast<Bytef*>(packed.data()), &size, reinterpret_cast<const Bytef*>(whole.data()),
               whole.size());
      response.set_header("Content-Encoding", "deflate");
      response.set_content(packed.substr(0, size), "application/x-own");
    });
    _server->Get(".*", [](const httplib::Request& request, httplib::Response& response) {
      response.set_content(request.target, "text/plain");
    });
    _server->Post("/moved/(.*)/(.*)", [](const httplib::Request& request, httplib::Response& response,
                                         const httplib::ContentReader& reader) {
      reader([](const char*, std::size_t) { return true; });
      // The path tells status and target: "301/here" stays on this server and its scheme, and what
      // isn't "here" leads to plain HTTP.
      response.set_redirect(request.matches[2] == "here" ? "/there" : "http://127.0.0.1:1/there",
                            std::stoi(request.matches[1]));
    });
    _server->Post(
        ".*", [](const httplib::Request& request, httplib::Response& response, const httplib::ContentReader& reader) {
          std::string body = request.get_header_value("Content-Type") + "|";
          reader([&body](const char* bytes, std::size_t count) {
            body.append(bytes, count);
            return true;
          });
          response.set_content(body, "text/plain");
        });
    // A connection kept open would hold up the server's end for seconds.
    _server->set_keep_alive_max_count(1);
    // Binding comes before the thread starts, so the port is known to Url by the time a test body
    // runs.
    _port = _server->bind_to_any_port("127.0.0.1");
    _thread = std::thread([this] { _server->listen_after_bind(); });
    // Waits for the listening to begin, since a stop() before that would have no effect and the
    // join in the destructor would hang.
    while (!_server->is_running()) {
      std::this_thread::yield();
    }
  }
  ~HttpTest() override {
    // Held handlers have to return first, or the server could not finish its threads; then the
    // listening ends, and the thread can be joined.
    LetGo();
    _server->stop();
    _thread.join();
  }

  void LetGo() {
    _isHolding = false;
    _isHolding.notify_all();
  }

  std::string Url(const std::string& path) const { return "http://127.0.0.1:" + std::to_string(_port) + path; }

  // Gives back the very reference it was handed, so whoever passes a temporary has to copy the
  // result within the same expression. The short sleep lets the transfer go on between frames.
  static const Request& Finish(const Request& request) {
    request->Send();
    while (!request->IsDone()) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      Run();
    }
    return request;
  }
  static std::string Answer(const Request& request) {
    Finish(request);
    return request->Error().empty() ? request->Body() : "error: " + request->Error();
  }

  std::atomic<bool> _isHolding = true;
  std::unique_ptr<httplib::Server> _server;
  int _port;
  std::thread _thread;
};

TEST_F(HttpTest, SendsTheUrlAsItIs) {
  // There is no question mark, so all of it is path. A second encoding would show as %25C3, and
  // tidying would change the doubled slash or ampersand.
  const std::string path = "/pl/i/&v=1&&jexid=7&x=../a//b&n=%C3%A4[1]";
  EXPECT_EQ(Answer(Http::Get(Url(path))), path);
}

TEST_F(HttpTest, KeepsTheOrderOfFormFieldsAndEncodesThem) {
  // A list and not a map: "data[did]" comes twice and must keep both places. The space becomes
  // %20, not a plus, and the umlaut its two UTF-8 bytes.
  const engine::HttpForm form = {{"data[did]", "z 1"}, {"b", "a&b=c+d"}, {"data[did]", "ä\n"}, {"a", ""}};
  EXPECT_EQ(Answer(Http::PostForm(Url("/auth/"), form)),
            "application/x-www-form-urlencoded|data%5Bdid%5D=z%201&b=a%26b%3Dc%2Bd&data%5Bdid%5D=%C3%A4%0A&a=");
  // The length is given, since the leading zero byte would otherwise end the text.
  const std::string bytes("\0\xFF", 2);
  EXPECT_EQ(Answer(Http::PostRaw(Url("/"), "application/x-own", bytes)), "application/x-own|" + bytes);
}

TEST_F(HttpTest, TellsWhatWentWrongButNeverWhere) {
  // Nothing lets this one go before the fixture ends, so its own limit of 0.1 seconds runs out
  // first.
  const Request silent = Http::Get(Url("/held&jexkey=secret"));
  silent->SetTimeout(0.1f);
  const std::vector<std::pair<std::string, Request>> cases = {
      {"HTTP error 404", Http::Get(Url("/status/404&jexkey=secret"))},
      {"HTTP error 500", Http::Get(Url("/status/500"))},
      {"Timeout was reached", silent},
      {curl_easy_strerror(CURLE_COULDNT_CONNECT), Http::Get("http://127.0.0.1:1/secret")},
      {"Only HTTPS may leave this machine", Http::Get("http://secret.example/")},
      {"Malformed URL", Http::Get("secret")},
      {"Malformed URL", Http::Get("file:///etc/hostname")},
      {"Unsupported protocol", Http::Get(Url("/away"))},
  };
  for (const auto& [error, request] : cases) {
    EXPECT_EQ(Finish(request)->Error(), error);
    // Several of the addresses contain the word, so an error that quoted its URL would be noticed.
    EXPECT_THAT(request->Error(), testing::Not(testing::HasSubstr("secret")));
  }
  EXPECT_EQ(cases[0].second->Status(), 404);
}

TEST_F(HttpTest, AnAnswerEndsWhereNoServersCouldBeSoLong) {
  EXPECT_EQ(Answer(Http::Get(Url("/packed/10"))).size(), 10u << 20);
  // Packed, 17 MiB of one letter are a small transfer, so the limit must count unpacked bytes; it
  // lies between 10 and 17 MiB. The endless answer has to be cut while it comes in. Neither leaves
  // a partial body.
  for (const char* path : {"/packed/17", "/endless"}) {
    const Request request = Finish(Http::Get(Url(path)));
    EXPECT_EQ(request->Error(), "The answer is too long");
    EXPECT_EQ(request->Body(), "");
  }
}

TEST_F(HttpTest, CarriesManyAtOnceWithoutHoldingAFrame) {
  std::vector<Request> requests;
  for (int i = 0; i < 20; ++i) {
    requests.push_back(Http::Get(Url(i % 2 == 0 ? "/held" : "/quick")));
    requests.back()->Send();
  }
  // A frame that waited for the answers would last until they time out.
  Run(3);
  EXPECT_FALSE(requests[0]->IsDone());
  // Given up while still held: its body stays empty even after LetGo, and the loop below starts at
  // 1 because it waits for the others alone.
  requests[0]->Release();
  LetGo();
  for (std::size_t i = 1; i < requests.size(); ++i) {
    while (!requests[i]->IsDone()) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      Run();
    }
    EXPECT_EQ(requests[i]->Body(), i % 2 == 0 ? "held" : "/quick");
    EXPECT_EQ(requests[i]->Progress(), 1);
  }
  EXPECT_EQ(requests[0]->Body(), "");
}

class Asker : public engine::Component {
 public:
  // The URL is taken by value because a routine keeps its parameters in its own frame, whereas a
  // reference could outlive the caller's string.
  engine::Routine Ask(std::string url) {
    const Request request = Http::Get(std::move(url));
    request->Send();
    co_await request;
    Answer = request->Body();
  }
  std::string Answer;

  COMPONENT(Asker, engine::Component)
  FIELDS()
};
REGISTER(Asker)

TEST_F(HttpTest, IsAwaitedByRoutines) {
  const engine::Ref<Asker> asker = engine::Object::Create()->Add<Asker>();
  const engine::RoutineHandle running = asker->StartRoutine(asker->Ask(Url("/hello")));
  while (running.IsRunning()) {
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    Run();
  }
  EXPECT_EQ(asker->Answer, "/hello");
}

// ---- certificates

class Pinned : public engine::CertificateHandler {
 public:
  explicit Pinned(std::string key) : Key(std::move(key)) {}
  // Accepts what base already accepts, or else a certificate whose public key equals Key. The key
  // is noted in Seen before the verdict, so a refused connection also tells the test what the
  // server showed.
  bool Validate(const std::string& certificate, bool base) override {
    Seen = engine::PublicKeyHex(certificate);
    return base || Seen == Key;
  }
  std::string Key;
  std::string Seen;
};

// Accepts whatever it is shown, so the redirect test doesn't depend on the certificate.
class Trusting : public engine::CertificateHandler {
 public:
  bool Validate(const std::string&, bool) override { return true; }
};

class HttpsTest : public HttpTest {
 protected:
  explicit HttpsTest(const test::Identity& identity = Own())
      : HttpTest(std::make_unique<httplib::SSLServer>(identity.Certificate.get(), identity.Key.get())) {}

  static const test::Identity& Own() {
    // Static, so the costly RSA key is made once, and the server can use the pointers for as long
    // as it lives.
    static const test::Identity own("IP:127.0.0.1", EVP_RSA_gen(2048));
    return own;
  }
  std::string Ask(int sdk, const std::shared_ptr<Pinned>& handler) const {
    // The level is shared by the whole process, so it is set anew before each request.
    engine::App::SetSdkLevel(sdk);
    const Request request = Http::Get("https://127.0.0.1:" + std::to_string(_port) + "/hello");
    request->SetCertificateHandler(handler);
    return Answer(request);
  }
};

TEST_F(HttpsTest, RefusesUnknownCertificatesUnlessAnOldDeviceKnowsTheKey) {
  const std::string refusal = "error: SSL peer certificate or SSH remote key was not OK";
  const auto pinned = std::make_shared<Pinned>("other");
  EXPECT_EQ(Ask(22, nullptr), refusal);
  EXPECT_EQ(Ask(22, pinned), refusal);
  // 540 hex digits are 270 bytes: the 256 of a 2048-bit modulus and 14 of DER framing and
  // exponent. That it is filled at all shows the handler was asked.
  EXPECT_EQ(pinned->Seen.size(), 540);
  pinned->Key = pinned->Seen;
  EXPECT_EQ(Ask(22, pinned), "/hello");
  // Neither a later request nor a newer device profits from it.
  EXPECT_EQ(Ask(22, nullptr), refusal);
  // At level 23 the matching key no longer helps, though the same handler was enough at 22.
  EXPECT_EQ(Ask(23, pinned), refusal);
}

TEST_F(HttpsTest, AFormFollowsAServerThatHasMovedButNeverInTheClear) {
  engine::App::SetSdkLevel(22);
  const std::string form = "application/x-www-form-urlencoded|key=secret";
  // The form is sent again after 301, 302 and 307, so the echo shows its type and body. In the
  // last case the move to plain HTTP ends in an error before the key is sent there.
  for (const auto& [path, answer] : std::vector<std::pair<std::string, std::string>>{
           {"301/here", form},
           {"302/here", form},
           {"307/here", form},
           {"303/here", "/there"},  // the answer lies there, and is asked for without the form
           {"302/clear", "error: Unsupported protocol"}}) {
    const Request request =
        Http::PostForm("https://127.0.0.1:" + std::to_string(_port) + "/moved/" + path, {{"key", "secret"}});
    request->SetCertificateHandler(std::make_shared<Trusting>());
    EXPECT_EQ(Answer(request), answer) << path;
  }
}

}  // namespace

#include "engine/realtime/SecureLink.h"

#include <openssl/err.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>
#include <openssl/ssl.h>

#include "engine/core/Error.h"
#include "engine/core/Log.h"

namespace engine {
namespace {

constexpr std::size_t RECORD_HEAD = 13;  // of DTLS
constexpr std::size_t RECORD_SEAL = 24;  // with the ciphers below
constexpr std::size_t LONGEST_RECORD = SSL3_RT_MAX_PLAIN_LENGTH;
constexpr std::size_t MOST_WAITING = 100;  // of what OpenSSL sends; who asks for more answers takes none

// One end of TLS or DTLS. What is to go out waits here, as OpenSSL has divided it.
struct Tunnel {
  std::unique_ptr<std::deque<Bytes>> Waiting = std::make_unique<std::deque<Bytes>>();
  std::unique_ptr<SSL, decltype(&SSL_free)> Ssl{nullptr, &SSL_free};
};

std::string LastError() {
  const char* reason = ERR_reason_error_string(ERR_peek_last_error());
  return reason == nullptr ? "OpenSSL tells no reason" : reason;
}

void Require(bool isDone) {
  if (!isDone) {
    throw InvalidOperation("No encrypted links: " + LastError());
  }
}

const BIO_METHOD* KeepsPackets() {
  static BIO_METHOD* const method = [] {
    BIO_METHOD* made = BIO_meth_new(BIO_get_new_index() | BIO_TYPE_SOURCE_SINK, "packets");
    BIO_meth_set_write(made, [](BIO* bio, const char* bytes, int length) {
      auto& waiting = *static_cast<std::deque<Bytes>*>(BIO_get_data(bio));
      if (waiting.size() == MOST_WAITING) {
        return -1;
      }
      waiting.emplace_back(bytes, bytes + length);
      return length;
    });
    BIO_meth_set_ctrl(made, [](BIO*, int command, long, void*) { return long{command == BIO_CTRL_FLUSH}; });
    return made;
  }();
  return method;
}

Tunnel MakeTunnel(SSL_CTX* context) {
  Tunnel tunnel;
  tunnel.Ssl.reset(SSL_new(context));
  Require(tunnel.Ssl != nullptr);
  BIO* output = BIO_new(KeepsPackets());
  BIO_set_data(output, tunnel.Waiting.get());
  SSL_set_bio(tunnel.Ssl.get(), BIO_new(BIO_s_mem()), output);
  if (SSL_is_dtls(tunnel.Ssl.get())) {
    DTLS_set_link_mtu(tunnel.Ssl.get(), DatagramLink::LONGEST_PACKET);
    // Microseconds until lost parts of a handshake are sent again. By itself it would begin with a second.
    DTLS_set_timer_cb(tunnel.Ssl.get(),
                      [](SSL*, unsigned last) { return last == 0 ? 250000 : std::min(2 * last, 1000000u); });
  }
  return tunnel;
}

void Put(const Tunnel& tunnel, std::span<const std::uint8_t> bytes) {
  BIO_write(SSL_get_rbio(tunnel.Ssl.get()), bytes.data(), static_cast<int>(bytes.size()));
}

// Anybody can send a record that is too short for its seal, and OpenSSL would end the link for it.
bool IsSound(std::span<const std::uint8_t> packet) {
  WireReader in(packet);
  while (in.Left() >= RECORD_HEAD) {
    in.ReadBytes(3);  // kind, version
    const bool isSealed = in.Read<std::uint16_t>() != 0;
    in.ReadBytes(6);  // number
    const std::size_t length = in.Read<std::uint16_t>();
    if (length > in.Left() || (isSealed && length < RECORD_SEAL)) {
      return false;
    }
    in.ReadBytes(length);
  }
  return true;
}

// False when a stream takes no more. A lost packet is sent again by who misses it.
bool Drain(const Tunnel& tunnel, const Link::Output& output) {
  for (; !tunnel.Waiting->empty(); tunnel.Waiting->pop_front()) {
    Bytes& next = tunnel.Waiting->front();
    const std::size_t taken = output(next);
    if (taken < next.size() && !SSL_is_dtls(tunnel.Ssl.get())) {
      next.erase(next.begin(), next.begin() + static_cast<std::ptrdiff_t>(taken));
      return false;
    }
  }
  return true;
}

// A link inside a tunnel. Nothing of it leaves before the handshake is done.
template <class Wire>
class SecureLink : public Wire {
 public:
  template <class... T>
  SecureLink(Tunnel tunnel, std::string other, T... arguments)
      : Wire(arguments...), _tunnel(std::move(tunnel)), _other(std::move(other)) {}

  void Receive(std::span<const std::uint8_t> bytes, std::uint32_t now) override {
    if (_hasFailed || (std::is_same_v<Wire, DatagramLink> && !IsSound(bytes))) {
      return;
    }
    Put(_tunnel, bytes);
    std::array<std::uint8_t, LONGEST_RECORD> plain;
    while (const int count = Try(&SSL_read, plain.data(), static_cast<int>(plain.size()))) {
      Wire::Receive(std::span(plain).first(static_cast<std::size_t>(count)), now);
    }
  }

  void Flush(std::uint32_t now, const Link::Output& output) override {
    if (!SSL_is_init_finished(_tunnel.Ssl.get())) {
      Try(&SSL_do_handshake);  // sends again what got lost, too
    }
    if (Drain(_tunnel, output) && SSL_is_init_finished(_tunnel.Ssl.get())) {
      Wire::Flush(now, [&](std::span<const std::uint8_t> plain) -> std::size_t {
        const int length = static_cast<int>(std::min(plain.size(), LONGEST_RECORD));
        return Drain(_tunnel, output) ? static_cast<std::size_t>(Try(&SSL_write, plain.data(), length)) : 0;
      });
      Drain(_tunnel, output);
    }
  }

  bool IsDrained() const override { return _tunnel.Waiting->empty() && (_hasFailed || Wire::IsDrained()); }

 private:
  // What the call gives, or 0 when it must wait for the other end. Whatever else stops it breaks the link.
  template <class Call, class... T>
  int Try(Call call, T... arguments) {
    if (_hasFailed) {
      return 0;
    }
    ERR_clear_error();
    const int result = call(_tunnel.Ssl.get(), arguments...);
    if (result <= 0 && SSL_get_error(_tunnel.Ssl.get(), result) != SSL_ERROR_WANT_READ) {
      const long check = SSL_get_verify_result(_tunnel.Ssl.get());
      Log::Warning("[SecureLink] The link with " + _other +
                   " isn't safe: " + (check == X509_V_OK ? LastError() : X509_verify_cert_error_string(check)));
      _hasFailed = this->_isBroken = true;
    }
    return std::max(result, 0);
  }

  Tunnel _tunnel;
  std::string _other;
  bool _hasFailed = false;
};

std::unique_ptr<Link> Wrap(Tunnel tunnel, const std::string& other, std::uint32_t now) {
  if (SSL_is_dtls(tunnel.Ssl.get())) {
    return std::make_unique<SecureLink<DatagramLink>>(std::move(tunnel), other, std::uint64_t{0}, now,
                                                      DatagramLink::LONGEST_PACKET - RECORD_HEAD - RECORD_SEAL);
  }
  return std::make_unique<SecureLink<StreamLink>>(std::move(tunnel), other, now);
}

}  // namespace

LinkSecurity::LinkSecurity(ConnectionProtocol protocol)
    : _context(SSL_CTX_new(protocol == ConnectionProtocol::Tcp ? TLS_method() : DTLS_method()), &SSL_CTX_free) {
  SSL_CTX* context = _context.get();
  // No newer one: in TLS 1.3 a few bytes ask for new keys, and a stranger could keep the server busy with that alone.
  const int version = protocol == ConnectionProtocol::Tcp ? TLS1_2_VERSION : DTLS1_2_VERSION;
  Require(context != nullptr && SSL_CTX_set_min_proto_version(context, version) &&
          SSL_CTX_set_max_proto_version(context, version) && SSL_CTX_set_cipher_list(context, "ECDHE+AESGCM") &&
          SSL_CTX_set_default_verify_dir(context));  // read as needed; the file with all of them takes 20 ms
  SSL_CTX_set_options(context, SSL_OP_NO_QUERY_MTU | SSL_OP_NO_RENEGOTIATION | SSL_OP_NO_TICKET);
  SSL_CTX_set_session_cache_mode(context, SSL_SESS_CACHE_OFF);
}

LinkSecurity::LinkSecurity(ConnectionProtocol protocol, const std::string& certificate, const std::string& key)
    : LinkSecurity(protocol) {
  SSL_CTX* context = _context.get();
  Require(SSL_CTX_use_certificate_chain_file(context, certificate.c_str()) == 1 &&
          SSL_CTX_use_PrivateKey_file(context, key.c_str(), SSL_FILETYPE_PEM) == 1 &&
          SSL_CTX_check_private_key(context) == 1);
  // The cookie by which a client shows that he gets what is sent to him is his id.
  SSL_CTX_set_cookie_generate_cb(context, [](SSL* tunnel, unsigned char* cookie, unsigned* length) {
    std::memcpy(cookie, SSL_get_app_data(tunnel), *length = sizeof(std::uint64_t));
    return 1;
  });
  SSL_CTX_set_cookie_verify_cb(context, [](SSL* tunnel, const unsigned char* cookie, unsigned length) {
    return int{length == sizeof(std::uint64_t) && CRYPTO_memcmp(cookie, SSL_get_app_data(tunnel), length) == 0};
  });
}

std::unique_ptr<Link> LinkSecurity::LinkTo(const std::string& host, std::uint32_t now) const {
  Tunnel tunnel = MakeTunnel(_context.get());
  SSL_set_connect_state(tunnel.Ssl.get());
  SSL_set_verify(tunnel.Ssl.get(), SSL_VERIFY_PEER, nullptr);
  Require(SSL_set1_host(tunnel.Ssl.get(), host.c_str()) == 1);  // an IP address does as well
  return Wrap(std::move(tunnel), host, now);
}

std::unique_ptr<Link> LinkSecurity::LinkFrom(const Endpoint& client, std::uint32_t now) const {
  Tunnel tunnel = MakeTunnel(_context.get());
  SSL_set_accept_state(tunnel.Ssl.get());
  return Wrap(std::move(tunnel), client.ToText(), now);
}

std::unique_ptr<Link> LinkSecurity::LinkFrom(const Endpoint& client, std::span<const std::uint8_t> packet,
                                             std::uint32_t now, const Link::Output& output) const {
  Tunnel tunnel = MakeTunnel(_context.get());
  std::uint64_t id = IdOf(client);
  SSL_set_app_data(tunnel.Ssl.get(), &id);
  Put(tunnel, packet);
  const std::unique_ptr<BIO_ADDR, decltype(&BIO_ADDR_free)> unused(BIO_ADDR_new(), &BIO_ADDR_free);
  const bool hasShown = DTLSv1_listen(tunnel.Ssl.get(), unused.get()) > 0;
  SSL_set_app_data(tunnel.Ssl.get(), nullptr);
  if (!hasShown) {
    // The cookie, if this was a greeting. It would bear the greeting's number, but with OpenSSL 3.5 the link begins
    // with 1: who has greeted repeatedly would take its first packets for repetitions. So each cookie is number 0.
    for (Bytes& cookie : *tunnel.Waiting) {
      std::ranges::fill(std::span(cookie).subspan(5, 6), 0);
    }
    Drain(tunnel, output);
    return nullptr;
  }
  SSL_clear_options(tunnel.Ssl.get(), SSL_OP_COOKIE_EXCHANGE);  // it would be asked for again
  return Wrap(std::move(tunnel), client.ToText(), now);
}

std::uint64_t LinkSecurity::IdOf(const Endpoint& client) {
  // One for all, so that a new certificate cuts no link.
  static const auto SECRET = [] {
    std::array<std::uint8_t, 32> drawn;
    Require(RAND_bytes(drawn.data(), static_cast<int>(drawn.size())) == 1);
    return drawn;
  }();
  std::array<std::uint8_t, EVP_MAX_MD_SIZE> code;
  Require(HMAC(EVP_sha256(), SECRET.data(), static_cast<int>(SECRET.size()),
               reinterpret_cast<const std::uint8_t*>(client.Raw()), client.Length(), code.data(), nullptr) != nullptr);
  return WireReader(code).Read<std::uint64_t>();
}

}  // namespace engine

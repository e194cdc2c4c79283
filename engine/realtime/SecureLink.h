#pragma once

#include <memory>
#include <string>

#include "engine/realtime/Link.h"
#include "engine/realtime/Socket.h"

struct ssl_ctx_st;

namespace engine {

// Makes links that travel inside TLS, or inside DTLS when they go over datagrams.
class LinkSecurity {
 public:
  // For a client, who trusts the authorities that the system trusts.
  explicit LinkSecurity(ConnectionProtocol protocol);
  // For a server, with PEM files: its certificate with all between that and the authority, and the key to it. Throws
  // InvalidOperation when they don't serve.
  LinkSecurity(ConnectionProtocol protocol, const std::string& certificate, const std::string& key);

  // Tells nothing before the server has proved to be this host, a name or an IP address; breaks if it can't.
  std::unique_ptr<Link> LinkTo(const std::string& host, std::uint32_t now) const;
  // The server's end of a stream.
  std::unique_ptr<Link> LinkFrom(const Endpoint& client, std::uint32_t now) const;
  // The server's end over datagrams. The client must first show that he gets what is sent to his address: until then
  // there is no link, and nothing is kept of him.
  std::unique_ptr<Link> LinkFrom(const Endpoint& client, std::span<const std::uint8_t> packet, std::uint32_t now,
                                 const Link::Output& output) const;
  // Tells clients who send datagrams apart. Nobody else can work it out.
  static std::uint64_t IdOf(const Endpoint& client);

 private:
  std::shared_ptr<ssl_ctx_st> _context;
};

}  // namespace engine

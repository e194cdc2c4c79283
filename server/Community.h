#pragma once

#include "server/Link.h"

namespace server {

// The clan and the social server: both let their players in and take note of where they are.
class CommunityLink : public Link {
 public:
  using Link::Link;

 protected:
  void Serve(std::uint8_t operation, const engine::Parameters& parameters) override;
};

}  // namespace server

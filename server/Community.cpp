#include "server/Community.h"

#include <cstdio>

namespace server {

void CommunityLink::Serve(std::uint8_t operation, const engine::Parameters&) {
  constexpr int CHANGE_STATE = 210;       // on the social server
  constexpr int CHANGE_CLAN_STATE = 201;  // on the clan server
  switch (operation) {
    case CHANGE_STATE:
    case CHANGE_CLAN_STATE:
      return Answer();
    default:
      std::fprintf(stderr, "Nothing serves operation %d of the %s server yet\n", operation, Server().c_str());
  }
}

}  // namespace server

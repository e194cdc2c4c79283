#include "server/community/Community.h"

namespace server {
namespace {

// Both let their players in and take note of where they are.
class CommunityLink : public Link {
 public:
  using Link::Link;

 protected:
  void Serve(std::uint8_t operation, const engine::Parameters&) override {
    constexpr int CHANGE_STATE = 210;       // on the social server
    constexpr int CHANGE_CLAN_STATE = 201;  // on the clan server
    if (Me() == nullptr || (operation != CHANGE_STATE && operation != CHANGE_CLAN_STATE)) {
      throw Denied("No such operation");
    }
    Answer();
  }
  void Refuse(const engine::OperationRequest& request, const std::string& reason) override {
    Answer(request.OperationCode, {}, -1, reason);
  }
};

}  // namespace

std::shared_ptr<Link> Community::Enter(const std::string& server, const engine::LogIn& logIn) {
  return std::make_shared<CommunityLink>(_world, server, logIn);
}

}  // namespace server

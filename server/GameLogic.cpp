#include "server/GameLogic.h"

#include "server/Changes.h"

namespace server {
namespace {

using engine::Parameters;
using engine::Table;

constexpr std::uint8_t EVENT_ERROR = 204;
constexpr std::uint8_t EVENT_SAVE = 205;
constexpr int SIGNATURE = 239;
constexpr int DATA = 213;
constexpr int SAVE_RESULT = 52;
constexpr int ERROR_TYPE = 53;
constexpr int ERROR_MESSAGE = 54;

constexpr int AUTH_ERROR = 31;
constexpr int SIGNATURE_INVALID = 20;

// Main counters of a save that every client expects.
constexpr int MAIN_STATS = 1;
constexpr int EXPERIENCE = 3;
constexpr int CREDITS = 4;
constexpr int TROPHIES = 8;
constexpr int EVENTS = 70;

}  // namespace

void GameLogicLink::OnConnected() {
  if (Me() == nullptr) {
    SendError(AUTH_ERROR, "");
    Disconnect(engine::StatusCode::DisconnectByServerLogic);
  }
}

void GameLogicLink::Serve(std::uint8_t operation, const Parameters& parameters) {
  if (operation < UPGRADE_COMPLETE || operation > COMPLETE_ACHIEVEMENT) {
    return Answer();
  }
  const std::string* signature = parameters.Find<std::string>(SIGNATURE);
  const bool isAccepted = signature != nullptr && _world.Redeem(*Me(), operation, *signature);
  _world.Taken.push_back({PlayerId(), operation, isAccepted});
  Answer({}, isAccepted ? OK : SIGNATURE_INVALID);
  if (isAccepted) {
    SendSave();
  }
}

void GameLogicLink::SendSave() {
  Parameters stats{{EXPERIENCE, 0}, {CREDITS, 0}, {TROPHIES, 0}};
  const Json owed = _world.TakeOwed(*Me());
  for (const auto& [counter, amount] : owed.items()) {
    stats[std::stoi(counter)] = amount.get<std::int32_t>();
  }
  Table saved{{std::uint8_t{MAIN_STATS}, stats}};
  if (std::exchange((*Me())["hasNews"], false) == true) {
    // The client then asks the web server what happened.
    saved[std::uint8_t{EVENTS}] = true;
  }
  Raise({EVENT_SAVE, {{AUTH_ID, PlayerId()}, {DATA, Table{{std::uint8_t{SAVE_RESULT}, saved}}}}});
}

void GameLogicLink::SendError(int type, const std::string& message) {
  const Table error{{std::uint8_t{ERROR_TYPE}, static_cast<std::uint8_t>(type)},
                    {std::uint8_t{ERROR_MESSAGE}, message}};
  Raise({EVENT_ERROR, {{AUTH_ID, PlayerId()}, {DATA, error}}});
}

}  // namespace server

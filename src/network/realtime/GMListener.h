#pragma once

#include <optional>

#include "network/realtime/GMCodes.h"
#include "network/realtime/QueuedListener.h"

namespace Vexil::Network::Nexar {

// What every event of the game-logic server carries.
struct GameLogicEvent {
  explicit GameLogicEvent(const engine::EventData& event);

  int PlayerAuthID;
  std::optional<engine::Table> Data;
};

// The link to the game-logic server (GM).
class GMListener : public QueuedListener {
 public:
  using QueuedListener::QueuedListener;

  engine::Event<GM::GameLogicErrorType, const std::string&> OnError;
  engine::Event<> OnBuyGrenadeDoneEvent;
  engine::Event<> OnBuyBoosterDoneEvent;
  // With the payload of a save.
  engine::Event<const engine::Table&> OnSave;

  // As QueuedListener::OpCustom. The signature is the web server's, as it came.
  bool OperationRequest(GM::OperationCode code, const std::string& signature);

  void OnEvent(const engine::EventData& event) override;
  void OnOperationResponse(const engine::OperationResponse& response) override;
  void OnStatusChanged(engine::StatusCode statusCode) override;

 private:
  // Why the connection is ending.
  engine::StatusCode _cause = engine::StatusCode::Disconnect;
};

}  // namespace Vexil::Network::Nexar

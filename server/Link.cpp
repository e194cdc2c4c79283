#include "server/Link.h"

namespace server {

Link::Link(World& world, std::string server, const engine::LogIn& logIn)
    : _world(world), _server(std::move(server)), _application(logIn.Application) {
  if (!logIn.Data.Is<engine::Parameters>()) {
    return;
  }
  const auto& data = logIn.Data.Get<engine::Parameters>();
  const std::int32_t* id = data.Find<std::int32_t>(AUTH_ID);
  const std::string* key = data.Find<std::string>(AUTH_KEY);
  if (id != nullptr && key != nullptr && _world.FindSession(*id, *key) != nullptr) {
    _player = *id;
  }
}

void Link::OnOperation(const engine::OperationRequest& request) {
  const std::optional<Fault> fault = _world.Faults.Take(_server + "/" + std::to_string(request.OperationCode));
  _operation = request.OperationCode;
  if (fault && fault->What == Fault::Kind::Refuse) {
    Answer({}, fault->Code);
  } else if (fault && fault->What == Fault::Kind::Delay) {
    _world.Later(fault->Milliseconds, [self = weak_from_this(), request] {
      if (const std::shared_ptr<Link> link = self.lock()) {
        link->Carry(request);
      }
    });
  } else if (!fault || fault->What == Fault::Kind::Lose) {
    _isMute = fault.has_value();
    Carry(request);
    _isMute = false;
  }
}

void Link::Carry(const engine::OperationRequest& request) {
  _operation = request.OperationCode;
  Serve(request.OperationCode, request.Parameters);
}

void Link::Answer(engine::Parameters parameters, int returnCode) {
  if (!_isMute) {
    engine::OperationResponse response;
    response.OperationCode = _operation;
    response.ReturnCode = static_cast<std::int16_t>(returnCode);
    response.Parameters = std::move(parameters);
    Respond(response);
  }
}

}  // namespace server

/*
 * Passes each request of a client through the planned faults and on to the derived class's Serve,
 * and turns what that throws into a refusal. The code in hand is kept in _operation, so that an
 * answer without a code of its own goes to the right request. Answers and events that leave
 * through Answer and Tell have the world saved first.
 */
#include "server/Link.h"

namespace server {

Link::Link(World& world, std::string server, const engine::LogIn& logIn)
    : _world(world), _server(std::move(server)), _application(logIn.Application) {
  if (!logIn.Data.Is<engine::Parameters>()) {
    return;
  }
  using Key = Vexil::Network::Nexar::GM::GameLogicClientParameterCode;
  const auto& data = logIn.Data.Get<engine::Parameters>();
  const engine::Value* id = data.Look(Key::AuthID);
  const engine::Value* key = data.Look(Key::AuthKey);
  if (id == nullptr || !id->Is<int>() || key == nullptr || !key->Is<std::string>()) {
    return;
  }
  if (_world.FindSession(id->Get<int>(), key->Get<std::string>()) != nullptr) {
    _player = id->Get<int>();
  } else {
    _playsElsewhere = _world.HasEnded(id->Get<int>(), key->Get<std::string>());
  }
}

void Link::OnOperation(const engine::OperationRequest& request) {
  // The name joins server and code: operation 5 at "gm" is "gm/5".
  const std::optional<Fault> fault = _world.Faults.Take(_server + "/" + std::to_string(request.OperationCode));
  _operation = request.OperationCode;
  if (fault && fault->What == Fault::Kind::Refuse) {
    Answer(EchoOf(request), fault->Code);
  } else if (fault && fault->What == Fault::Kind::Delay) {
    // The link may be gone when the delay ends, so the task holds it weakly and has a copy of the
    // request.
    _world.Later(fault->Milliseconds, [self = weak_from_this(), request] {
      if (const std::shared_ptr<Link> link = self.lock()) {
        link->Carry(request);
      }
    });
  } else if (!fault || fault->What == Fault::Kind::Lose) {
    // A lost request is still carried out; only the answer to this very operation is held back.
    _isMute = fault.has_value();
    Carry(request);
    _isMute = false;
  }
}

void Link::Carry(const engine::OperationRequest& request) {
  // Set again, because other requests may have come between a delayed one and its turn.
  _operation = request.OperationCode;
  try {
    Serve(request.OperationCode, request.Parameters);
  } catch (const std::exception& error) {
    Refuse(request, error.what());
  }
}

void Link::Answer(engine::Parameters parameters, int returnCode) {
  Answer(_operation, std::move(parameters), returnCode);
}

void Link::Answer(engine::ByteKey operation, engine::Parameters parameters, int returnCode,
                  const std::string& message) {
  if (_isMute && operation == _operation) {
    return;
  }
  _world.Save();
  Respond({operation, static_cast<std::int16_t>(returnCode), message.empty() ? std::nullopt : std::optional(message),
           std::move(parameters)});
}

void Link::Tell(engine::ByteKey event, engine::Parameters parameters, bool isReliable) {
  _world.Save();
  engine::EventData data{event, std::move(parameters)};
  for (const engine::EventData& leaving : Tamper ? Tamper(std::move(data)) : std::vector{std::move(data)}) {
    Raise(leaving, isReliable);
  }
}

}  // namespace server

#include "network/realtime/QueuedListener.h"

#include "boot/Auth.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"

namespace Vexil::Network::Nexar {

using engine::Log;

std::string QueuedListener::OpData::ToText() const {
  return Format("[OpData] sendReliable={0}, channelId={1}, {2}", SendReliable, ChannelId, Request.ToText());
}

bool QueuedListener::OpCustom(std::uint8_t customOpCode, engine::Parameters customOpParameters, bool sendReliable,
                              std::uint8_t channelId) {
  return SendOrEnqueue({{customOpCode, std::move(customOpParameters)}, sendReliable, channelId, Auth::UserID()});
}

bool QueuedListener::SendOrEnqueue(OpData operation) {
  if (Peer().Send(operation.Request, operation.SendReliable, operation.ChannelId)) {
    return true;
  }
  _notSentOperationsQueue.push_back(std::move(operation));
  Log::Info(Format("<color=#00ff00>[{0}]</color> Enqueue operations. OpData={1}. Items in queue={2}", ClassName(),
                   _notSentOperationsQueue.back(), _notSentOperationsQueue.size()));
  return false;
}

void QueuedListener::ProcessEnqueuedOperations() {
  for (std::size_t left = _notSentOperationsQueue.size(); left > 0; --left) {
    OpData operation = std::move(_notSentOperationsQueue.front());
    _notSentOperationsQueue.pop_front();
    Log::Info(Format("<color=#00ff00>[{0}]</color> Dequeue operations. OpData={1}. Items in queue={2}", ClassName(),
                     operation, _notSentOperationsQueue.size()));
    if (operation.UserID == Auth::UserID()) {
      SendOrEnqueue(std::move(operation));
    } else {
      Log::Warning(Format("[{0}] An operation of user {1} is dropped", ClassName(), operation.UserID));
    }
  }
}

}  // namespace Vexil::Network::Nexar

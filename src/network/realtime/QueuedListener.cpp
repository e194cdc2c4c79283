/*
 * Sends operations at once when it can and otherwise keeps them in a queue that Service works off.
 * OpCustom adds to the back and ProcessEnqueuedOperations takes from the front, both through the
 * same Send, which asks CanSend first.
 */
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
  // The user is noted now, because another may be logged in by the time the queue is worked off.
  OpData operation{{customOpCode, std::move(customOpParameters)}, sendReliable, channelId, Auth::UserID()};
  // While anything waits, a new operation must wait behind it, even if the peer would take it;
  // otherwise it would overtake.
  if (_notSentOperationsQueue.empty() && Send(operation)) {
    return true;
  }
  _notSentOperationsQueue.push_back(std::move(operation));
  Log::Info(Format("<color=#00ff00>[{0}]</color> Enqueue operations. OpData={1}. Items in queue={2}", ClassName(),
                   _notSentOperationsQueue.back(), _notSentOperationsQueue.size()));
  return false;
}

void QueuedListener::Service() {
  Listener::Service();
  if (CanSend()) {
    ProcessEnqueuedOperations();
  }
}

bool QueuedListener::Send(const OpData& operation) {
  return CanSend() && Peer().Send(operation.Request, operation.SendReliable, operation.ChannelId);
}

void QueuedListener::ProcessEnqueuedOperations() {
  while (!_notSentOperationsQueue.empty()) {
    const OpData& operation = _notSentOperationsQueue.front();
    if (operation.UserID != Auth::UserID()) {
      Log::Warning(Format("[{0}] An operation of user {1} is dropped", ClassName(), operation.UserID));
    } else if (Send(operation)) {
      // The operation is still in the queue here, hence the 1 less: with 3 waiting, the log says
      // 2.
      Log::Info(Format("<color=#00ff00>[{0}]</color> Dequeue operations. OpData={1}. Items in queue={2}", ClassName(),
                       operation, _notSentOperationsQueue.size() - 1));
    } else {
      // The refused operation stays in front, and the next Service tries it again.
      return;
    }
    // Reached for sent and dropped operations alike. The reference taken above is dead after this.
    _notSentOperationsQueue.pop_front();
  }
}

}  // namespace Vexil::Network::Nexar

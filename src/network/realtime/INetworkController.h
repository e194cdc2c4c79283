#pragma once

// A manager of realtime links, as the connection manager drives it.
class INetworkController {
 public:
  virtual ~INetworkController() = default;

  // Once, before anything else.
  virtual void Init() = 0;
  // Before the first connection, and again after each Dispose.
  virtual void Restart() = 0;
  // Nothing is heard or tried any more, until Restart.
  virtual void Dispose() = 0;
};

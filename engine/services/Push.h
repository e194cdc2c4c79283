#pragma once

#include <functional>
#include <optional>
#include <stop_token>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/OrderedMap.h"
#include "engine/services/Analytics.h"

namespace engine {

struct PushNotification {
  std::string Badge, Body, BodyTerm, ClickAction, Color, Icon, Sound, Tag, Title, TitleTerm;
  std::vector<std::string> BodyArguments, TitleArguments;
};

struct PushMessage {
  std::string Sender, CollapseKey, Error, ErrorDescription, From, To, Link, Id, Type, RawData;
  std::string Priority, OriginalPriority;
  bool OpenedFromNotification = false;
  int TimeToLiveSeconds = 0;
  OrderedMap<std::string, std::string> Data;
  std::optional<PushNotification> Notification;
};

// The cloud's part in the app: its start-up, messages pushed to the device, and events of its own. All callbacks and
// events come on a foreign thread.
class Push : public Service<Push> {
 public:
  enum class Status { Available, UnavailableDisabled, UnavailableInvalid, UnavailableMissing, UnavailableOther };

  virtual ~Push() = default;
  // Not called back once it is cancelled.
  virtual void CheckDependencies(std::function<void(Status)> done, std::stop_token cancelled) = 0;
  virtual void Send(const std::string& event, const AnalyticsValues& values) = 0;
  virtual void Subscribe(const std::string& topic, std::function<void(bool)> done) = 0;
  virtual void Unsubscribe(const std::string& topic, std::function<void(bool)> done) = 0;
  virtual void RequestPermission(std::function<void(bool)> done) = 0;

  Event<const PushMessage&> OnMessage;
  Event<std::string> OnToken;

  static std::shared_ptr<Push> StandIn();
};

// Is available and has no messages, unless somebody puts one in.
class DesktopPush : public Push {
 public:
  void CheckDependencies(std::function<void(Status)> done, std::stop_token cancelled) override;
  void Send(const std::string& event, const AnalyticsValues& values) override { Events.Send(event, values); }
  void Subscribe(const std::string& topic, std::function<void(bool)> done) override;
  void Unsubscribe(const std::string& topic, std::function<void(bool)> done) override;
  void RequestPermission(std::function<void(bool)> done) override;
  // As if the cloud had sent it.
  void Deliver(PushMessage message);

  Status Answer = Status::Available;
  // Whether topics and permission are granted.
  bool Grants = true;
  std::vector<std::string> Topics;
  AnalyticsRecorder Events;
};

}  // namespace engine

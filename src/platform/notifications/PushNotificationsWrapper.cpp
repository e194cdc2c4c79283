/*
 * Connects the game to Firebase messaging: it waits for the Firebase app, then registers the
 * message handler, subscribes to the default topic and asks the player for permission. Init may
 * finish at once or later in a callback, and both ways end in InitFirebase, which does its work
 * once per component. Incoming messages are written to the log and change no state here.
 */
#include "platform/notifications/PushNotificationsWrapper.h"

#include "engine/services/Push.h"
#include "engine/text/Format.h"
#include "platform/FirebaseAppWrapper.h"

REGISTER(PushNotificationsWrapper)

using engine::Log;
using engine::Push;

void PushNotificationsWrapper::Init() {
  FirebaseAppWrapper& app = FirebaseAppWrapper::Instance();
  Log::Info(Format("[PushNotificationsWrapper.Init] IsReady={0}", app.IsReady()));
  if (app.IsReady()) {
    InitFirebase();
    return;
  }
  // The answer may come after this component is gone, so the callback holds a Ref and tests it
  // before use.
  app.Init([self = engine::Ref<PushNotificationsWrapper>(this)](bool isReady) {
    if (!isReady) {
      Log::Error("[PushNotificationsWrapper.Init] Could not resolve all Firebase dependencies");
    } else if (self) {
      self->InitFirebase();
    }
  });
}

void PushNotificationsWrapper::InitFirebase() {
  // Init called twice before the app is ready would bring two callbacks here; the flag lets the
  // first through and ends the second.
  if (std::exchange(_isFirebaseInitialized, true)) {
    return;
  }
  Push& push = Push::Instance();
  // The flag belongs to one component, but the handler is static and may still be registered from
  // an earlier one. Removing it first keeps each message from being logged twice.
  push.OnMessage.Remove(&PushNotificationsWrapper::OnMessageReceived);
  push.OnMessage.Add(&PushNotificationsWrapper::OnMessageReceived);
  SubscribeToTopic(DEFAULT_TOPIC);
  push.RequestPermission([](bool isGranted) {
    Log::Info(Format("[PushNotificationsWrapper] Notifications are permitted: {0}", isGranted));
  });
}

void PushNotificationsWrapper::SubscribeToTopic(const std::string& topic,
                                                std::function<void(const std::string&)> onDoneHandler) {
  // The lambda takes its own copy of the topic and owns the handler, as both are needed after this
  // method has returned. The bool isn't read, so the log line is no proof of success.
  Push::Instance().Subscribe(topic, [topic, handler = std::move(onDoneHandler)](bool) {
    Log::Info(Format("[PushNotificationsWrapper.SubscribeToTopic] Has been subscribed to topic '{0}'", topic));
    if (handler) {
      handler(topic);
    }
  });
}

void PushNotificationsWrapper::UnsubscribeFromTopic(const std::string& topic,
                                                    std::function<void(const std::string&)> onDoneHandler) {
  // Built like SubscribeToTopic: the result goes unread and an empty handler is skipped.
  Push::Instance().Unsubscribe(topic, [topic, handler = std::move(onDoneHandler)](bool) {
    Log::Info(Format("[PushNotificationsWrapper.UnsubscribeFromTopic] Has been unsubscribed from topic '{0}'", topic));
    if (handler) {
      handler(topic);
    }
  });
}

// Static, so it needs no living component. It logs the envelope, then the data pairs, then the
// visible part.
void PushNotificationsWrapper::OnMessageReceived(const engine::PushMessage& message) {
  Log::Info(
      Format("[FirebaseMessage] From={0}, To={1}, Sender={2}, Id={3}, Type={4}, CollapseKey={5}, Link={6}, "
             "Priority={7} of {8}, TimeToLive={9}, Opened={10}, Error={11} {12}, RawData={13}",
             message.From, message.To, message.Sender, message.Id, message.Type, message.CollapseKey, message.Link,
             message.Priority, message.OriginalPriority, message.TimeToLiveSeconds, message.OpenedFromNotification,
             message.Error, message.ErrorDescription, message.RawData));
  for (const auto& [key, value] : message.Data) {
    Log::Info(Format("[FirebaseMessage.Data] {0}=>{1}", key, value));
  }
  // A message may carry data alone; then there is nothing more to log.
  if (!message.Notification) {
    Log::Info("[FirebaseMessage] FirebaseNotification is null!");
    return;
  }
  const engine::PushNotification& shown = *message.Notification;
  Log::Info(
      Format("[FirebaseNotification] Title={0} {1}, Body={2} {3}, Badge={4}, ClickAction={5}, Color={6}, "
             "Icon={7}, Sound={8}, Tag={9}",
             shown.Title, shown.TitleTerm, shown.Body, shown.BodyTerm, shown.Badge, shown.ClickAction, shown.Color,
             shown.Icon, shown.Sound, shown.Tag));
}

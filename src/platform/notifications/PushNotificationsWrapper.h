#pragma once

#include <functional>
#include <string>

#include "foundation/ComponentSingleton.h"

namespace engine {
struct PushMessage;
}

// Messages that are pushed to the device. The system shows them; the game itself only logs those that come while it
// runs.
class PushNotificationsWrapper : public ComponentSingleton<PushNotificationsWrapper> {
 public:
  static constexpr const char* DEFAULT_TOPIC = "TestSubject";
  static constexpr const char* TEST_TOPIC = "TestTopicForTesters";  // for developers

  // Starts the cloud service first when it isn't ready.
  void Init();
  // The handler gets the topic, whether or not it worked; on a foreign thread.
  void SubscribeToTopic(const std::string& topic, std::function<void(const std::string&)> onDoneHandler = nullptr);
  void UnsubscribeFromTopic(const std::string& topic, std::function<void(const std::string&)> onDoneHandler = nullptr);

 private:
  void InitFirebase();
  // On a foreign thread.
  static void OnMessageReceived(const engine::PushMessage& message);

  bool _isFirebaseInitialized = false;

  COMPONENT(PushNotificationsWrapper, engine::Component)
  FIELDS()
};

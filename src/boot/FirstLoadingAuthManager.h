#pragma once

#include <string>

#include "engine/core/Component.h"

class AuthHelperBase;

// The second scene: signs the player in to the platform while the main loading scene is being read.
class FirstLoadingAuthManager : public engine::Component {
 protected:
  void OnCreated() override;

 private:
  void SignIn();
  void OnSignedIn();
  void OnSignInError(const std::string& error);
  engine::Routine LoadNextScene();

  engine::Ref<AuthHelperBase> _authHelper;
  bool _isSignInOver = false;

  COMPONENT(FirstLoadingAuthManager, engine::Component)
  FIELDS()
};

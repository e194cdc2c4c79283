#pragma once

#include <optional>

#include "boot/accounts/AuthHelperBase.h"

namespace engine {
struct IdentitySignature;
}

// Signs in at Game Center, or as the player chooses at his first start. There is no limit of time, since he may be
// reading.
class AuthIosdHelper : public AuthHelperBase {
 public:
  void AuthorizeLite() override;

 private:
  void AskHow();
  void SignInAtGameCenter();
  void OnAuthFinished(bool success);
  void OnSignature(const std::optional<engine::IdentitySignature>& signature);
  // Advises against playing as a guest, then goes on.
  void ShowWarning();

  COMPONENT(AuthIosdHelper, AuthHelperBase)
  FIELDS()
};

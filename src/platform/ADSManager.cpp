#include "platform/ADSManager.h"

#include "boot/Deployment.h"
#include "engine/services/Adverts.h"

void ADSManager::Initialize() {
  const std::string& gameId = Deployment::Current().AdvertsGameId;
  engine::Adverts& adverts = engine::Adverts::Instance();
  if (!gameId.empty() && !adverts.IsInitialised()) {
    adverts.Initialise(gameId, false, false);
  }
}

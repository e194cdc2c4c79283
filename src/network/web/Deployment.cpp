/*
 * Looks up the deployment's settings at each call and falls back to one shared empty object, so
 * callers get a reference either way.
 */
#include "network/web/Deployment.h"

#include "engine/assets/Assets.h"
#include "engine/core/Log.h"

REGISTER(Deployment)

const Deployment& Deployment::Current() {
  if (const engine::Ref<Deployment> file = engine::Assets::Load<Deployment>("Config/Deployment")) {
    return *file;
  }
  engine::Log::Error("[Deployment] Config/Deployment is missing");
  static const Deployment none;
  return none;
}

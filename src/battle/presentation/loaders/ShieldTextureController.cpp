/*
 * Listens for changes of the skin before the skin is initialised or loads its textures, and
 * applies it to the base parts at each change; a failed Init is only logged, and the load still
 * follows.
 */
#include "battle/presentation/loaders/ShieldTextureController.h"

#include "engine/core/Log.h"

REGISTER(ShieldTextureController)

void ShieldTextureController::OnCreated() {
  _skin.OnChanged.Add(this, &ShieldTextureController::ShowSkin);
  if (!_skin.Init(_baseParts)) {
    engine::Log::Info("<color=#C575FF>Error init base mat because base part array is empty</color>", this);
  }
}
void ShieldTextureController::OnStarted() {
  _skin.LoadTextures(_textureController, true);
}
void ShieldTextureController::ShowSkin() {
  _skin.ApplyTo(_baseParts);
}

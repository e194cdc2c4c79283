/*
 * Ends assets in two stages, disabling and then destroying, and registers one loader for three
 * kinds of text file.
 */
#include "engine/assets/Asset.h"

#include "engine/assets/Assets.h"
#include "engine/core/Log.h"

namespace engine {

REGISTER(Asset)
REGISTER(DataAsset)
REGISTER(TextAsset)

void Asset::End(bool later) {
  if (IsAlive()) {
    Guarded([this] { OnDisabled(); });
    MarkDying();
    Assets::Release(*this);
  }
  // After a call with later set, a second call without it does this part alone; the flag keeps it
  // from running twice.
  if (!later && !_destroyed) {
    _destroyed = true;
    Guarded([this] { OnDestroyed(); });
    MarkGone();
  }
}

namespace {
std::unique_ptr<Managed> ReadText(const AssetFile& file) {
  auto asset = std::make_unique<TextAsset>();
  asset->SetText(file.Bytes);
  return asset;
}
const AssetLoader<TextAsset> LOADERS[] = {{".txt", ReadText}, {".json", ReadText}, {".xml", ReadText}};
}  // namespace

}  // namespace engine

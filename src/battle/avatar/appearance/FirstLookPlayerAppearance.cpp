/*
 * Turns a list of wears into loads of arm skins, a default and an own one for each side concerned,
 * and passes the results to the skin managers. Init stores the managers and calls InitWear, which
 * marks the active sides and queues the loads in _instructor. ApplySkinAsset waits for that queue,
 * then Apply chooses between own and default.
 */
#include "battle/avatar/appearance/FirstLookPlayerAppearance.h"

#include "battle/avatar/appearance/PlayerAppearance.h"
#include "engine/assets/Assets.h"

REGISTER(FirstLookSkinAsset)
REGISTER(FirstLookPlayerAppearance)

void FirstLookPlayerAppearance::Init(const WearData& wears, const std::shared_ptr<IFirstLookSkinManager>& grenadesCtrl,
                                     const std::shared_ptr<IFirstLookSkinManager>& killstreakCtrl) {
  _plainManagers = {grenadesCtrl, killstreakCtrl};
  InitWear(wears);
}

void FirstLookPlayerAppearance::InitWear(const WearData& wears) {
  // Only the marks go; loaded assets stay in the maps, so wearing the same skin again needs no new
  // load.
  _activeSkins.clear();
  for (const KitWear& wear : ReadWears(wears).value_or(std::vector<KitWear>())) {
    const SkinType skin = PlayerAppearance::GetSkinByWear(wear.Type);
    if (skin != SkinType::none) {
      SetSkinState(skin, true);
      Request(_defaultSkins, skin, NameOf(skin));
      Request(_loadedSkinAssets, skin, wear.SystemName);
    }
  }
  StopRoutine(_watch);
  _watch = StartRoutine(_instructor.Watch());
}

void FirstLookPlayerAppearance::Request(Skins& skins, SkinType type, const std::string& name) {
  // Another kit may have another skin for the same side.
  if (LoadedSkin& known = skins[type]; known.Name != name || !known.Asset) {
    // The name must be stored before the routine starts, because Load compares against it. A
    // failed load leaves Asset null, so the next request for that name tries again.
    known = {name, nullptr};
    _instructor.Enqueue(StartRoutine(Load(skins, type, name)));
  }
}

// The name is taken by value because the routine outlives the caller's string.
engine::Routine FirstLookPlayerAppearance::Load(Skins& skins, SkinType type, std::string name) {
  const auto request = engine::Assets::LoadAsync<FirstLookSkinAsset>("CharacterSkins/FirstLook/" + name);
  co_await request;
  // If "a" was asked for and then "b" for the same side, the late "a" no longer matches and is
  // dropped.
  if (skins[type].Name == name) {
    skins[type].Asset = request->Asset();
    OnSkinAssetReady(type);
  }
}

void FirstLookPlayerAppearance::SetSkinState(SkinType type, bool state) {
  if (state) {
    _activeSkins.insert(type);
  } else {
    _activeSkins.erase(type);
  }
}

engine::Ref<FirstLookSkinAsset> FirstLookPlayerAppearance::operator[](SkinType type) const {
  const auto found = _loadedSkinAssets.find(type);
  return found == _loadedSkinAssets.end() ? nullptr : found->second.Asset;
}

void FirstLookPlayerAppearance::SetActiveSkin(SkinType skinType) {
  _currentSkinType = skinType;
  ForEachManager([skinType](IFirstLookSkinManager& manager) { manager.SetActiveSkin(skinType); });
}

void FirstLookPlayerAppearance::ApplySkinAsset(SkinType type) {
  if (_instructor.IsDone()) {
    Apply(type);
  } else {
    // Own or default is decided when the queue is done, by the marks and assets of that moment.
    _instructor.SetInstructionsDone([this, type] { Apply(type); });
  }
}

void FirstLookPlayerAppearance::Apply(SkinType type) {
  // A side that is marked active but whose own asset is none still gets the default; if that is
  // none too, the managers keep what they have.
  const SkinRef asset = IsSkinActive(type) && (*this)[type] ? (*this)[type] : _defaultSkins[type].Asset;
  if (asset) {
    ForEachManager([&](IFirstLookSkinManager& manager) { manager.SetSkinAsset(type, asset); });
  }
}

void FirstLookPlayerAppearance::ForEachManager(const std::function<void(IFirstLookSkinManager&)>& call) const {
  for (const std::weak_ptr<IFirstLookSkinManager>& plain : _plainManagers) {
    if (const std::shared_ptr<IFirstLookSkinManager> manager = plain.lock()) {
      call(*manager);
    }
  }
  for (const engine::Ref<IFirstLookSkinManager>& manager : Owner().GetAll<IFirstLookSkinManager>()) {
    call(*manager);
  }
}

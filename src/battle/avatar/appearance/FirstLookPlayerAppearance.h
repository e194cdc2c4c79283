#pragma once

#include <map>
#include <optional>
#include <set>

#include "battle/avatar/appearance/IFirstLookSkinManager.h"
#include "battle/avatar/appearance/SkinRequestInstructor.h"
#include "battle/avatar/appearance/WearData.h"

// Loads the looks of the local player's arms that his wears ask for, and hands the one of his side to all who show
// them.
class FirstLookPlayerAppearance : public engine::Component {
  using SkinRef = engine::Ref<FirstLookSkinAsset>;

 public:
  engine::Event<SkinType> OnSkinAssetReady;

  // The two controllers may be none; the skin managers among the components of the object follow them.
  void Init(const WearData& wears, const std::shared_ptr<IFirstLookSkinManager>& grenadesCtrl,
            const std::shared_ptr<IFirstLookSkinManager>& killstreakCtrl);
  void InitWear(const WearData& wears);
  void SetActiveSkin(SkinType skinType);
  // As soon as all loads are done; a later call replaces one that still waits.
  void ApplySkinAsset(SkinType type);

  // Whether he wears a skin of his own on this side, and its asset once it is loaded.
  bool IsSkinActive(SkinType type) const { return _activeSkins.contains(type); }
  void SetSkinState(SkinType type, bool state);
  SkinRef operator[](SkinType type) const;
  SkinType CurrentSkinType() const { return _currentSkinType; }
  SkinRef CurrentSkinAsset() const { return (*this)[_currentSkinType]; }
  bool IsCurrentSkinCustom() const { return IsSkinActive(_currentSkinType); }

 private:
  struct LoadedSkin {
    std::string Name;
    SkinRef Asset;
  };
  using Skins = std::map<SkinType, LoadedSkin>;

  void Request(Skins& skins, SkinType type, const std::string& name);
  engine::Routine Load(Skins& skins, SkinType type, std::string name);
  void Apply(SkinType type);
  void ForEachManager(const std::function<void(IFirstLookSkinManager&)>& call) const;

  Skins _defaultSkins;
  Skins _loadedSkinAssets;
  std::set<SkinType> _activeSkins;
  std::vector<std::weak_ptr<IFirstLookSkinManager>> _plainManagers;
  SkinRequestInstructor _instructor;
  engine::RoutineHandle _watch;
  SkinType _currentSkinType = SkinType::none;

  COMPONENT(FirstLookPlayerAppearance, engine::Component)
  FIELDS()
};

#pragma once

#include <map>

#include "battle/avatar/appearance/Accessories.h"
#include "battle/avatar/appearance/SkinModel.h"
#include "battle/avatar/appearance/WearData.h"
#include "foundation/IPoolObject.h"
#include "network/realtime/battle/BattleTeam.h"
#include "network/realtime/battle/ShotTarget.h"

class PlayerView;

struct SkinLoadInfo {
  std::string systemName;
  SkinType skinType = SkinType::none;
  engine::Ref<engine::Material> mat;  // in place of the skin's own; may be none
};

// Dresses a player as others see him, in a battle and in the menu: the skin of his side or one that he bought, and what
// he wears on his head.
class PlayerAppearance : public engine::Component, public IPoolObject {
  using AccessoryRef = engine::Ref<BaseAccessoryModel>;
  using MaterialRef = engine::Ref<engine::Material>;

 public:
  // After each load; none when it failed.
  engine::Event<const AccessoryRef&> OnAddAccessory;

  static SkinType GetTeamSkin(BattleTeam team) { return static_cast<SkinType>(team); }
  static BattleTeam GetTeamBySkin(SkinType skin) { return static_cast<BattleTeam>(skin); }
  // Shirts are the skins of Swat, pants those of Terror.
  static SkinType GetSkinByWear(JexWearType wearType);
  static JexWearType GetWearByTeamSkin(SkinType skin);
  static JexWearType GetWearByTeam(BattleTeam team) { return GetWearByTeamSkin(GetTeamSkin(team)); }
  static BattleTeam GetTeamByWear(JexWearType wearType) { return GetTeamBySkin(GetSkinByWear(wearType)); }
  static bool IsJexWearTypeReservedForSkin(JexWearType wearType) { return GetSkinByWear(wearType) != SkinType::none; }
  // The side that any character was last given.
  static BattleTeam LastUsedTeam();

  // The three below, as a battle needs them.
  void Init(const WearData& wears);
  void InitSkins(bool simplifyShader);
  void InitAccessory();
  void InitWear(const WearData& wears);
  // What the character of the menu wears; those of a battle have none.
  void SetPlayerView(std::shared_ptr<const PlayerView> view) { _playerView = std::move(view); }

  // ---- side and visibility
  BattleTeam CurrentTeam() const { return _currentTeam; }
  // Without changing the look.
  void SetCurrentTeam(BattleTeam team);
  void ChangeTeam(BattleTeam team);
  void Resurrect(BattleTeam team) { ChangeTeam(team); }
  void ChangeSkin(SkinType skin);
  const engine::Ref<SkinModel>& CurrentSkin() const { return _currentSkin; }
  bool IsVisible() const { return _isVisible; }
  void Show();
  void Hide();
  // A shot in the head knocks off what he wears there.
  void Kill(PlayerHitZone hitZone, const engine::Vec3& shotImpulse);

  // ---- skins; a type that the model lacks changes nothing
  // Remembers the default look, before another one is put on.
  void CacheSkin(SkinType type);
  void CacheSkinMesh(SkinType type);
  void CacheSkinMaterial(SkinType type);
  void ResetSkinToDefault(SkinType type);
  void Revert();
  // Loads it, and puts it on unless another one was asked for meanwhile.
  void AddSkinAsset(const SkinLoadInfo& loadInfo);
  void AttachSkin(SkinType type, const engine::Ref<PlayerSkinAsset>& skinAsset);
  void AttachSkin(SkinType type, const SkinInfo& skinInfo, const MaterialRef& mat);
  void SetMenuMaterial(SkinType type, const MaterialRef& mat);
  bool IsCurrentSkinDefault() const;
  bool IsSkinDefault(SkinType type) const;

  // ---- the light on the rim
  void SetupMaterial();
  void SetupMaterialRim(float power, float shift);
  void SetupAdditionMaterial(float power, float shift);

  // ---- accessories
  // Loads it, and puts it on unless all, or those of its type, were cleaned meanwhile.
  void AddAccessory(const std::string& systemName);
  void ApplyCurrentAccessories();
  void HideAccessories();
  void CleanAccessory(JexWearType wearType);
  void CleanAccessories();
  // The system name of the first one of this type.
  std::optional<std::string> GetAccessoryNameThatAlreadyApply(JexWearType wearType) const;

  void OnPop() override {}
  void OnSendToPool() override { Hide(); }
  void AddToPool() override {}

 protected:
  void OnDestroyed() override;

 private:
  static engine::Routine LoadSkin(engine::Ref<PlayerAppearance> self, SkinLoadInfo loadInfo, int request);
  static engine::Routine LoadAccessory(engine::Ref<PlayerAppearance> self, std::string systemName, int request);
  void OnLoadSkin(const SkinLoadInfo& loadInfo, const engine::Ref<PlayerSkinAsset>& asset);
  void OnLoadAccessory(const AccessoryRef& model);
  void PutOn(const AccessoryRef& accessory);
  void ShowAdditionOfDefaultSkin(bool shown);
  engine::Ref<SkinModel> Skin(SkinType type) const;

  // One for each type of what is worn on the head.
  std::vector<SkinSlot> _headSlots;

  std::map<SkinType, engine::Ref<SkinModel>> _skins;
  engine::Ref<SkinModel> _currentSkin;
  std::vector<AccessoryRef> _accessories;
  std::shared_ptr<const PlayerView> _playerView;
  BattleTeam _currentTeam = BattleTeam::None;
  bool _isVisible = false;
  // A load counts only if these still have the value that it started with: the body may be another player's by then.
  std::map<SkinType, int> _skinRequests;
  // Loads of accessories are numbered. By type the last one before it was cleaned; under None for all types.
  int _accessoryRequests = 0;
  std::map<JexWearType, int> _cleanedAfterRequest;

  COMPONENT(PlayerAppearance, engine::Component, IPoolObject)
  FIELDS(FIELD_AS(_headSlots, "headSlots"))
};

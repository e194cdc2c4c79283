#pragma once

#include "data/catalogue/ItemTypes.h"
#include "network/realtime/battle/BattleTeam.h"
#include "ui/shop/viewer3d/View3DContainer.h"

class LocalWeaponSlot;
class PlayerAppearance;
class PlayerView;
class ThirdLookPlayerAnimator;
class ThirdLookWeaponViewController;
class Weapon;
class WeaponPart;
class Wear;
namespace engine {
class Material;
}

namespace GameUI {

class MenuPoseManager;

// The player's soldier behind the menu, as the selected kit has him: with its main weapon in his hands, and in a copy
// of its wears, so that others can be tried on without touching the kit.
class CharacterView3DContainer : public View3DContainer {
 public:
  // Takes him from the pool, once, as the selected kit has him.
  ObjectRef InstantiateCharacter3DModel();

  // The copy. He shows whatever is put on or taken off there.
  const std::shared_ptr<::PlayerView>& PlayerView() const { return _playerView; }
  void SetPlayerView(const ::PlayerView& view);
  void ResetViewToSelectedKit();
  // Forced, only the copy changes, and he still shows what he did.
  void ResetViewWearSlotToSelectedKit(JexWearType wt, bool force);

  BattleTeam CurrentTeam() const;
  void SetTeamSkin(BattleTeam team);

  // He holds the main weapon of this kit from now on.
  void OnChangeWeaponMainSlot(LocalWeaponSlot& slot);
  const std::shared_ptr<::Weapon>& WeaponInHands() const { return _currenWpn; }

  void InitContainer(const engine::Ref<engine::Camera>& camera) override;
  void ResetRotation() override;
  // He is seen whole.
  void EnableCurrent() override;
  // Until he is enabled again.
  void ShowHead() { StandAt(_headPlace); }
  void ShowAboveShelf() { StandAt(_shelfPlace); }
  // He goes back to the pool.
  void Dispose() override;

 protected:
  void OnEnabled() override { ListenToParts(true); }
  void OnDisabled() override { ListenToParts(false); }
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  using WeaponRef = std::shared_ptr<::Weapon>;
  using PartRef = std::shared_ptr<::WeaponPart>;
  using WearRef = std::shared_ptr<::Wear>;
  using MaterialRef = engine::Ref<engine::Material>;

  void PrepareCharacterView();
  void ShowSelectedKit();
  void FollowPivot();
  void StandAt(const engine::Vec3& place);

  void ListenToView(bool listens);
  void ApplyView();
  void AddAccessory(const ::Wear& wear);
  void CleanAccessories(JexWearType type);
  MaterialRef SkinMaterial(BattleTeam team) const;
  void SetProperSkinMaterial(BattleTeam team);
  void HandleOnDressUp(const WearRef& newWear, const WearRef& oldWear);
  void HandleOnDressUpWears(const std::vector<WearRef>& newWears, const std::vector<WearRef>& oldWears);
  void HandleOnUnDress(const WearRef& wear);

  void ListenToSlot(bool listens);
  void ListenToParts(bool listens);
  void OnWeaponSet(const WeaponRef& weapon, const WeaponRef& previous, bool changed);
  void OnWeaponsSet(const std::vector<WeaponRef>& weapons, bool changed);
  void OnPartSet(const ::Weapon& weapon, const PartRef& previous, const PartRef& part);
  void OnPartChanged(const ::Weapon& weapon, const PartRef& part);
  void PrepareWeaponInHandsView(const WeaponRef& weapon);
  void PutWeaponAway();

  MaterialRef SwatMenuCharacterMat;
  MaterialRef TerrorMenuCharacterMat;
  // With a suit on.
  MaterialRef SwatFSSMenuCharacterMat;
  MaterialRef TerrorSuitMenuCharacterMat;
  engine::Ref<MenuPoseManager> poseManager;
  engine::Vec3 _headPlace;   // where he stands while one looks at his head
  engine::Vec3 _shelfPlace;  // where he is seen whole above a shelf of items

  engine::Vec3 _place;
  engine::Ref<PlayerAppearance> _playerAppearance;
  engine::Ref<ThirdLookPlayerAnimator> _thirdLookPlayerAnimator;
  ObjectRef _hand;
  std::shared_ptr<::PlayerView> _playerView;
  engine::Ref<LocalWeaponSlot> _playerWeaponSlot;
  WeaponRef _currenWpn;
  engine::Ref<ThirdLookWeaponViewController> _currentWeaponView;

  COMPONENT(CharacterView3DContainer, View3DContainer)
  FIELDS(SwatMenuCharacterMat, TerrorMenuCharacterMat, SwatFSSMenuCharacterMat, TerrorSuitMenuCharacterMat, poseManager,
         _headPlace, _shelfPlace)
};

}  // namespace GameUI

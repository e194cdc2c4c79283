#pragma once

#include "battle/avatar/players/IBattlePlayer.h"
#include "battle/avatar/players/PlayerMotionState.h"
#include "engine/audio/AudioSource.h"
#include "network/realtime/battle/StateRecords.h"

class BaseWeaponViewController;
class BattleManager;
class BattleNetworkManager;
class MapWeaponController;
struct NetworkTransform;

namespace Battle {

class BaseImpactController;
class IPlayersRelationshipsController;

// What the local player and the remote ones have in common. They differ in the kind of combat unit that they are.
template <class Unit>
class BattlePlayer : public Unit, public IBattlePlayer {
 public:
  using PlayerData = Vexil::Network::Nexar::Battle::DataContract::PlayerDataDataContract;
  using SpawnData = Vexil::Network::Nexar::Battle::DataContract::SpawnDataDataContract;
  using KitData = Vexil::Network::Nexar::Battle::DataContract::CurrentKitDataContract;

  engine::Object& Owner() const override { return Unit::Owner(); }
  BaseCombatUnit& CombatUnit() override { return *this; }
  const BaseCombatUnit& CombatUnit() const override { return *this; }
  engine::Ref<engine::Object> GetFlagConnectionPoint() const override { return Owner(); }

  int UserID() const override { return _userID; }
  std::uint8_t ActorID() const override { return _actorID; }
  const std::string& UserName() const override { return _userName; }
  int ClanId() const { return _clanId; }
  const std::string& ClanTag() const override { return _clanTag; }
  int Level() const override { return _level; }
  int League() const { return _league; }
  int CardId() const override { return _cardId; }
  int FlagId() const override { return _flagId; }
  int Medal1() const override { return _medal1; }
  int Medal2() const override { return _medal2; }
  std::int16_t Team() const override { return Unit::Team(); }
  bool IsDominator() const override { return _isDominator; }
  void SetIsDominator(bool isDominator) override { _isDominator = isDominator; }

  bool IsDead() const override { return Unit::IsDead(); }
  engine::Vec3 ViewDirection() const override { return Unit::ViewDirection(); }
  PlayerMotionState MotionState() const { return _motionState; }

  std::optional<int> Health() const override { return _health; }
  std::optional<int> MaxHealth() const override { return _maxHealth; }
  std::optional<int> Armor() const override { return _armor; }
  std::optional<int> MaxArmor() const override { return _maxArmor; }
  void ChangeHealth(int hp, bool useAsMaxValue, bool changedByDamage);
  void ChangeEnergy(int energy, bool useAsMaxValue, bool changedByDamage);
  void UpdateHealth(std::optional<int> health, std::optional<int> maxHealth, std::optional<int> armor,
                    std::optional<int> maxArmor) override;
  void ImpactUpdate(ImpactType type, std::int16_t healthDamage, std::int16_t energyDamage, std::uint8_t value) override;
  BaseImpactController* ImpactController() const override { return _impactController.get(); }
  const std::shared_ptr<BattlePlayerEffectImpactModification>& ImpactEffectModification() const override {
    return _impactEffectModification;
  }
  void SetImpactEffectModification(std::shared_ptr<BattlePlayerEffectImpactModification> modification) override {
    _impactEffectModification = std::move(modification);
  }

  engine::Ref<BaseWeaponController> WeaponController() const override { return _weaponCtrl; }
  const std::shared_ptr<IBaseGrenadesController>& GrenadesCtrl() const override { return _grenadesCtrl; }
  engine::Ref<::BoosterController> BoosterController() const override { return _boosterCtrl; }
  const std::shared_ptr<Killstreaks::BattleKillstreaksController>& BattleKillstreakCtrl() const override {
    return _killstreakCtrl;
  }
  engine::Ref<engine::AudioSource> Audio() const override { return _audio; }
  engine::Ref<engine::AudioSource> SpeakerAudioSource() const override { return _speakerAudioSource; }

  bool HasBomb() const { return _hasBomb; }
  void DropBomb() override { _hasBomb = false; }
  void DeployBomb() override { _hasBomb = false; }

 protected:
  // Seconds that an impact lasts without a tick of the server.
  static constexpr float IMPACT_CHECKOUT_TIME = 0.7f;

  // He is dead until he spawns.
  void InitIdentity(std::uint8_t actorNr, const PlayerData& playerData);
  void TakeDamage(int healthDamage, int energyDamage);
  // The weapon in his hands; none while he is dead.
  WeaponRef CurrentWeapon() const;
  engine::Ref<BaseWeaponViewController> CurrentWeaponView() const;
  // Calls back, if there is a callback, with the weapon that he holds by then.
  std::function<void()> WithCurrentWeapon(WeaponCallback onDone) const;
  // His own weapon of the type, else that of the killstreak.
  WeaponRef GetOwnOrKillstreakWeapon(WeaponType weaponType, KillStreakType killstreak) const;

  // The steps of a spawn. The first throws when the data name no place; arming does when no weapon could be restored,
  // and leaves him dead.
  static NetworkTransform ReadSpawnPoint(const SpawnData& spawnData);
  void InitEquipment(const KitData& kit);
  void Arm();
  void StartLife(const SpawnData& spawnData);
  std::uint8_t SlotToSpawnWith(int defaultWpnIndex) const;
  // Nothing of what he held, used or suffered shows or sounds any more. Also for a body that never was in a battle.
  void EndLife();
  // Before his object waits in the pool.
  void ReleaseEquipment();

  int _userID = 0;
  std::uint8_t _actorID = 0;
  std::string _userName;
  int _clanId = 0;
  std::string _clanTag;
  PlayerMotionState _motionState;
  bool _hasBomb = false;

  // The battle outlives its players.
  BattleManager* _battleMngr = nullptr;
  BattleNetworkManager* _battleNetMngr = nullptr;
  MapWeaponController* _mapWpnCtrl = nullptr;
  IPlayersRelationshipsController* _relationships = nullptr;

  engine::Ref<BaseWeaponController> _weaponCtrl;
  std::shared_ptr<IBaseGrenadesController> _grenadesCtrl;
  engine::Ref<::BoosterController> _boosterCtrl;
  std::shared_ptr<Killstreaks::BattleKillstreaksController> _killstreakCtrl;
  std::shared_ptr<BaseImpactController> _impactController;
  engine::Ref<engine::AudioSource> _audio;
  engine::Ref<engine::AudioSource> _speakerAudioSource;

 private:
  int _level = 0;
  int _league = 0;
  int _cardId = 0;
  int _flagId = 0;
  int _medal1 = 0;
  int _medal2 = 0;
  bool _isDominator = false;
  int _health = 0;
  int _maxHealth = 0;
  int _armor = 0;
  int _maxArmor = 0;
  std::shared_ptr<BattlePlayerEffectImpactModification> _impactEffectModification;
};

}  // namespace Battle

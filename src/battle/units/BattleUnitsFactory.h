#pragma once

#include "battle/units/BattleUnitBase.h"
#include "engine/realtime/Values.h"

class IBattleBotController;
namespace Vexil::Network::Nexar::Battle::DataContract {
struct BattleUnitDataContract;
}

// Builds the unit that the server describes, in the form that this client needs.
class BattleUnitsFactory {
 public:
  using PlayerRef = BattleUnitBase::PlayerRef;
  using Description = Vexil::Network::Nexar::Battle::DataContract::BattleUnitDataContract;

  explicit BattleUnitsFactory(BattleUnitsCreationData creationData) : _creationData(std::move(creationData)) {}
  virtual ~BattleUnitsFactory() = default;

  const BattleUnitsCreationData& CreationData() const { return _creationData; }
  // Nothing is shown yet. None, and logged, for a description that lacks what its kind needs.
  std::shared_ptr<BattleUnitBase> Create(const PlayerRef& owner, const Description& buData,
                                         IBattleUnitsGameDataProvider& gameDataProvider) const;
  // Whether this client runs the units of this player.
  virtual bool ShouldUnitBeControlled(const PlayerRef& owner) const;

  // None without a table; none, and logged, for one that can't be read.
  static std::shared_ptr<BattleWeapon> CreateBattleWeaponForBattleUnit(const std::optional<engine::Parameters>& wpnData,
                                                                       IBattleUnitsGameDataProvider& gameDataProvider);

 private:
  BattleUnitsCreationData _creationData;
};

// In a room with bots this client also runs the units of its own bots.
class BattleUnitsFactoryAI : public BattleUnitsFactory {
 public:
  BattleUnitsFactoryAI(BattleUnitsCreationData creationData, const IBattleBotController& botCtrl)
      : BattleUnitsFactory(std::move(creationData)), _botCtrl(botCtrl) {}

  bool ShouldUnitBeControlled(const PlayerRef& owner) const override;

 private:
  const IBattleBotController& _botCtrl;
};

#pragma once

#include "battle/units/kinds/TrajectoryBattleUnit.h"
#include "battle/units/targeting/BlowTargets.h"
#include "engine/reflect/ClassInfo.h"

class BattleGrenade;
class GrenadeBattleUnitViewBase;

// A grenade that has left the hand. It flies, blows at its time, and blows again as long as the server names another.
class GrenadeBattleUnit : public TrajectoryBattleUnit, public IGrenadeBattleUnit, public IBlowableBattleUnit {
 public:
  struct Throw {
    std::shared_ptr<BattleGrenade> Grenade;
    TrajectoryBattleUnit::Flight Flight;
    std::optional<engine::Vec3> BlowNormal;
    int TimeToBlow = 0;  // milliseconds of the server
  };

  GrenadeBattleUnit(const PlayerRef& owner, std::uint8_t unitID, const Throw& thrown,
                    IBattleUnitsGameDataProvider& gameDataProvider);

  ::GrenadeType GrenadeType() const override;
  // It starts at the first point of its flight, whatever the position.
  bool Prepare(const engine::Vec3& position, const engine::Vec3& rotation) override;
  void SetPositionAndRotation(const std::optional<engine::Vec3>& position,
                              const std::optional<engine::Vec3>& rotation) override;
  void ProcessBlowingData(const engine::Vec3& blowPos, std::optional<int> nextTimeToBlow) override;
  void DestroyUnit(DestroyReason) override { ReturnModel(); }
  void RemoveUnit() override { ReturnModel(); }
  std::string ToText() const override;

  // Whom a blow at this point reaches.
  virtual std::vector<BattleUnitShotTarget> CalculateTargets(const engine::Vec3& blowPoint) const = 0;

 protected:
  // What the controllable form of every kind does: it reports each blow, and after the last one the end.
  class Fuse {
   public:
    explicit Fuse(BattleUnitsCreationData reports) : _reports(std::move(reports)) {}

    void Update(GrenadeBattleUnit& grenade);
    void OnBlown(GrenadeBattleUnit& grenade, bool blowsAgain);
    std::string Describe(const GrenadeBattleUnit& grenade) const;

   private:
    BattleUnitsCreationData _reports;
    bool _hasSentBlow = false;
    bool _hasSentSelfDestroying = false;
  };

  // For logs.
  std::string ClassName() const;
  virtual const engine::ClassInfo& ViewClass() const = 0;
  // The model is in its place.
  virtual void OnPrepared() = 0;
  virtual void ShowBlow(const engine::Vec3& blowPos) = 0;

  engine::Ref<GrenadeBattleUnitViewBase> View() const;
  bool IsTimeToBlow() const;
  BlowTargets TargetsAround(const engine::Vec3& blowPoint) const;

  std::shared_ptr<BattleGrenade> _grenade;
  std::optional<engine::Vec3> _blowNormal;

 private:
  void ReturnModel();

  int _timeToBlow;
};

// The controllable form of a kind of grenade.
template <class Kind>
class GrenadeBattleUnitControllable : public Kind, public IBattleUnitControllable {
 public:
  GrenadeBattleUnitControllable(const Kind& remote, const BattleUnitsCreationData& creationData)
      : Kind(remote), _fuse(creationData) {
    this->TakeOver();
  }

  void UpdateUnit() override { _fuse.Update(*this); }
  void ProcessBlowingData(const engine::Vec3& blowPos, std::optional<int> nextTimeToBlow) override {
    Kind::ProcessBlowingData(blowPos, nextTimeToBlow);
    _fuse.OnBlown(*this, nextTimeToBlow.has_value());
  }
  std::string ToText() const override { return _fuse.Describe(*this); }

 private:
  typename Kind::Fuse _fuse;
};

template <class Kind>
std::shared_ptr<BattleUnitBase> ControllableFormOf(const Kind& remote, const BattleUnitsCreationData& creationData) {
  return std::make_shared<GrenadeBattleUnitControllable<Kind>>(remote, creationData);
}

#pragma once

#include <map>

#include "battle/avatar/appearance/IFirstLookSkinManager.h"
#include "battle/avatar/players/IControllerProcessor.h"
#include "battle/units/boosters/BoosterController.h"

// That of the local player. It has his hands while he uses a booster.
class FirstLookBoosterController : public BoosterController, public IFirstLookSkinManager, public IControllerProcessor {
 public:
  // Only for a player who is hurt.
  bool CanLaunchBooster() const override;
  void Kill() override;

  void SetActiveSkin(SkinType skinType) override;
  void SetSkinAsset(SkinType skinType, const engine::Ref<FirstLookSkinAsset>& skinAsset) override;

  void OnSetProcessor() override {}
  void OnChangeProcessor(std::function<void()> complete) override;
  // The completion runs once: at the end of the animation or of the booster's action, whichever comes first.
  void Launch(std::int64_t launchTime, std::int64_t processTime, std::function<void()> onComplete) override;
  void Abort() override {}
  bool Process(std::int64_t timeNow) override;

 protected:
  GroupKey PoolGroup() const override { return GroupKey::FirstLookBooster; }
  engine::Ref<BaseItemViewController> LoadView(const BattleBooster& booster) override;
  void InitBooster(BattleBooster& booster) override;

 private:
  void Complete();
  void Dress(BaseItemViewController& view) const;
  void DressAll() const;

  engine::Ref<engine::Object> _handsContainer;
  std::function<void()> _onComplete;
  std::optional<SkinType> _currentSkinType;
  std::map<SkinType, engine::Ref<FirstLookSkinAsset>> _customSkins;

  COMPONENT(FirstLookBoosterController, BoosterController, IFirstLookSkinManager, IControllerProcessor)
  FIELDS(_handsContainer)
};

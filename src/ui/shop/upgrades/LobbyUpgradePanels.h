#pragma once

#include <functional>
#include <memory>

#include "engine/core/Component.h"

class BaseUpgrade;
class IItemWithDuration;
class IUpgradableJexItem;
namespace engine {
class Label;
class LocalisedLabel;
class LocalisedParams;
}  // namespace engine

namespace GameUI {

// Recommends upgrading one item. Only armour can be upgraded from here.
class UpgradeRecomendationPanel : public engine::Component {
 public:
  // None hides it. The handler, which may be empty, hears whether the player pressed the button of the popup.
  void FillAsUpgrade(std::shared_ptr<IUpgradableJexItem> item, std::function<void(bool)> onDoneHandler);
  void SetPanelTotalState(bool active) { Owner().SetActive(active); }
  void OnPanelClicked();

 private:
  void Refuse(const std::string& reason);

  engine::Ref<engine::LocalisedLabel> _upgDescLocLabel;
  engine::Ref<engine::LocalisedParams> _upgDescLocParams;
  engine::Ref<engine::LocalisedLabel> _upgradeItemLoc;
  engine::Ref<engine::Label> _upgradeItemLevel;
  std::shared_ptr<IUpgradableJexItem> _jexUpgItem;
  std::function<void(bool)> _onDoneHandler;

  COMPONENT(UpgradeRecomendationPanel, engine::Component)
  FIELDS(_upgDescLocLabel, _upgDescLocParams, _upgradeItemLoc, _upgradeItemLevel)
  METHODS(OnPanelClicked)
};

// Counts down the upgrade of a killstreak, and leads to where it can be finished at once.
class KillstreakUpgradePanel : public engine::Component {
 public:
  void Show(std::shared_ptr<BaseUpgrade> upgrade);
  void Hide() { Owner().SetActive(false); }
  void OnForceUpgradeBtnClicked();

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnTick(const std::shared_ptr<IItemWithDuration>& sender);

  engine::Ref<engine::LocalisedLabel> _nameLoc;
  engine::Ref<engine::Label> _lvlLabel;
  engine::Ref<engine::Label> _timeLabel;
  std::shared_ptr<BaseUpgrade> _upgrade;

  COMPONENT(KillstreakUpgradePanel, engine::Component)
  FIELDS(_nameLoc, _lvlLabel, _timeLabel)
  METHODS(OnForceUpgradeBtnClicked)
};

}  // namespace GameUI

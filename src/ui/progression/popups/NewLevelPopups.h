#pragma once

#include "engine/ui/LocalisedLabel.h"
#include "progression/GameEventsManager.h"
#include "ui/progression/popups/PlayerPlate.h"
#include "ui/progression/popups/RewardRequestPopup.h"
#include "ui/shop/CellList.h"

// What follows a new level, in this order.
namespace GameUI::Popups {

// Offers an advert, for which the server adds to the level's rewards.
class NewLevelVideoPopup : public PopupInfo {
 public:
  // Only after one that was watched to its end.
  static constexpr const char* SHOWED_LEVEL_UP_ADS = "SHOWED_LEVEL_UP_ADS";

  void Show(int newLevel);
  void OnButtonClicked();
  void OnCloseBtnClicked() override { Destroy(); }

 private:
  engine::Ref<engine::Label> _levelLabel;
  engine::Ref<engine::LocalisedParams> _offerLocParams;
  engine::Ref<engine::Button> _confirmBtn;

  COMPONENT(NewLevelVideoPopup, PopupInfo)
  FIELDS(_levelLabel, _offerLocParams, _confirmBtn)
  METHODS(OnButtonClicked, OnCloseBtnClicked)
};

// Shows a level with its rewards and has it confirmed, then the next one if there is one.
class NewLevelPopup : public RewardRequestPopup {
 public:
  // None closes it.
  void ProcessNewLvlData(std::shared_ptr<GameNewLvlEvent> newLvl);
  void OnButtonClicked();

 protected:
  void OnCreated() override;
  void GoOnWithoutAnswer() override { Destroy(); }

 private:
  void OnEventProcessingDone(bool, const std::string&, const GameEventsManager::EventRef& event);

  PlayerPlate _player;
  engine::Ref<engine::Label> _levelLabel;
  CellList _rewards;
  engine::Ref<engine::Button> _confirmBtn;
  std::shared_ptr<GameNewLvlEvent> _currentNewLvlEvent;

  COMPONENT(NewLevelPopup, RewardRequestPopup)
  FIELDS(_player, _levelLabel, _rewards, _confirmBtn)
  METHODS(OnButtonClicked)
};

// What the shop offers from the levels on that the player has just reached.
class NewAvailableEquipmentPopup : public PopupInfo {
 public:
  // Since this level, up to his own. Closes it when that is nothing.
  void Fill(int firstLevel);
  void OnConfirmBtnClicked() { Destroy(); }

 private:
  CellList _items;

  COMPONENT(NewAvailableEquipmentPopup, PopupInfo)
  FIELDS(_items)
  METHODS(OnConfirmBtnClicked)
};

}  // namespace GameUI::Popups

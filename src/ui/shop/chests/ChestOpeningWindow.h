#pragma once

#include "economy/ShopChestsManager.h"
#include "ui/framework/windows/WindowBase.h"
#include "ui/shop/CellList.h"

namespace engine {
class Button;
class LocalisedLabel;
class SpriteWidget;
}  // namespace engine

namespace GameUI {

class BigPriceView;

// Turns a card for each thing that a chest gave, one after the other; the player has them already. Then it offers the
// next chest of the kind or, for a chest that wasn't bought, to take the reward.
class ChestOpeningWindow : public WindowBase {
 public:
  // Right after it was asked to show. Forced, any chest ends with taking the reward. Cancellable, a touch turns all
  // cards at once.
  void Fill(Chests::ChestType ct, const ShopChestsManager::Drops& chestResult, bool forceShowAutoOpened,
            bool allowToCancelOpeningAnim);
  Chests::ChestType ChestType() const { return _chestType; }
  // After Fill: in place of going back, until the next chest or another window takes this one's place.
  void OverrideOnGetSupplyChestRewardBtnClicked(std::function<void()> handler) { _onRewardTaken = std::move(handler); }

  void OnOpenNextChestBtnClicked();
  void OnGetSupplyChestRewardBtnClicked();

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;

 private:
  void FillOffer();
  void FillCards(std::vector<Chests::ChestResult::Item> drops);
  void RestartReveal();
  engine::Routine Reveal();
  void EndReveal();
  void TurnAllCards();
  engine::Routine OfferNext();
  void ShowPanels(bool areButtonsEnabled, float alpha);
  void OnChestBought(const std::shared_ptr<ShopChest>& chest, const ShopChestsManager::Drops& drops, bool success);
  void OnHidden(const std::string& result, const engine::Ref<WindowBase>& next);

  CellList _list;
  engine::Ref<engine::LocalisedLabel> _nameLocLabel;
  engine::Ref<engine::Widget> _headWidget;
  engine::Ref<engine::Widget> _supplyPanelWidget;
  engine::Ref<engine::Button> _supplyBtn;
  engine::Ref<engine::Widget> _othersPanelWidget;
  engine::Ref<engine::Button> _othersBtn;
  engine::Ref<engine::Object> _openNextChestPanelGO;
  engine::Ref<BigPriceView> _openNextChestBtnPrice;
  engine::Ref<engine::SpriteWidget> _nextBtnSprite;

  Chests::ChestType _chestType = Chests::ChestType::NONE;
  std::shared_ptr<ShopChest> _nextChest;
  bool _isNextAsked = false;  // the player has done with this one
  ShopChestsManager::Drops _drops;
  std::function<void()> _onRewardTaken;
  float _animationTime = 3;  // seconds until the panels come
  bool _allowToCancelOpeningAnim = false;
  engine::RoutineHandle _reveal;

  COMPONENT(ChestOpeningWindow, WindowBase)
  FIELDS(_list, _nameLocLabel, _headWidget, _supplyPanelWidget, _supplyBtn, _othersPanelWidget, _othersBtn,
         _openNextChestPanelGO, _openNextChestBtnPrice, _nextBtnSprite)
  METHODS(OnOpenNextChestBtnClicked, OnGetSupplyChestRewardBtnClicked)
};

// The game itself doesn't use it.
class ChestEventSounds {
 public:
  enum class ChestEventTypes { Open_first, Open_second, Loot };
  // For the sound service.
  static std::string GetSoundByType(ChestEventTypes type);
};

}  // namespace GameUI

/*
 * Shows the shop window for season passes, with one cell for each of the player's grouped passes,
 * and sells their legendary tracks. A purchase passes a check of the player's money, then a
 * confirmation popup, then ActivateSeason, which hands it to SeasonPassWindow::Activate. The
 * handlers on this path hold the season or the window manager and not the cell, so an answer that
 * comes after the cell is gone can still be dealt with.
 */
#include "economy/BankManager.h"
#include "economy/ShopCostHelper.h"
#include "economy/StoreProduct.h"
#include "platform/analytics/Analytic.h"
#include "profile/LocalUser.h"
#include "ui/framework/popups/GameErrorPopup.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/progression/seasons/SeasonPassWindow.h"
#include "ui/shop/BigPriceView.h"

using engine::Ref;
using Seasons::GroupedSeasonPass;
using Seasons::SeasonData;

namespace GameUI::Seasons::Shop {

using Passes::SeasonPassWindow;

// The legendary track of one season, with its price.
class SeasonPassesShopScrollViewItem : public engine::Component {
 public:
  // Sets _pass, which the buy button reads, so a cell has to be filled before it can be pressed.
  void Fill(const std::shared_ptr<GroupedSeasonPass>& spData) {
    _pass = spData;
    _nameLabel->SetTerm(_pass->NameLocKey() + "COPY");
    _tex->SetTexture(_pass->Ico());
    // What the store sells has no price in the game's money.
    const SeasonData& season = *_pass->Legendary().Data;
    // Pack and season are matched by ID. A pack that is listed but disabled doesn't count, and the
    // season then keeps its price in the game's money.
    const bool isInStore = std::ranges::any_of(BankManager::BankSeasonPacks(), [&season](const auto& pack) {
      return pack->Enabled() && pack->PackId() == season.ID();
    });
    // Without a cost the price view hides itself. The last argument keeps a price of 0 visible.
    _priceView->FillWithInGameCurrency(isInStore ? std::nullopt : season.Cost(), false, true);
    _infoTitleLocLabel->SetTerm(_pass->InfoTitleLocKey());
    _infoDescLocLabel->SetTerm(_pass->InfoDescLocKey());
    _infoItemsListLocLabel->SetTerm(_pass->InfoRewardItemsListLocKey());
  }

  void OnInfoBtnClicked() { _infoPanel->SetActive(!_infoPanel->ActiveSelf()); }

  void OnBuyBtnClicked() {
    const std::shared_ptr<SeasonData> season = _pass->Legendary().Data;
    // When this is false the purchase ends here. The second argument leaves it to the check to
    // lead the player to a shop tab.
    if (ShopCostHelper::CanBuyCheck(season->Cost(),
                                    ShopCostHelper::NotEnoughMoneyBehaviourType::ShowAppropriateShopTab)) {
      // The shared pointer in the handler keeps the season alive while the player decides.
      PopupManager::Instance()->ShowPurchaseConfirmationPopup(_pass->NameLocKey(), season->Cost(),
                                                              [season](bool agrees) {
                                                                if (agrees) {
                                                                  ActivateSeason(season);
                                                                }
                                                              });
    }
  }

 private:
  static void ActivateSeason(const std::shared_ptr<SeasonData>& sd) {
    // Tested after the player has agreed, so a track that became active in the meantime isn't
    // requested a second time.
    if (SeasonPassWindow::IsActivated(*sd)) {
      engine::Log::Error(Format(
          "[SeasonPassesShopWindow.ActivateSeason] You have already activated season with ID {0} and GroupID {1}",
          sd->ID(), sd->GroupID()));
      return;
    }
    SeasonPassWindow::Activate(sd, [windows = WindowsManager::Instance()](bool isBought) {
      if (isBought) {
        Vexil::Analytic::Analytic::BuyBattlePass();
      } else if (const auto popup = windows ? PopupManager::Instance()->ShowErrorPopup() : nullptr) {
        popup->FillWithLocalization("Popups/titleAttention", "Seasons/txtPassNotBought", "Gui/btnOk", false);
      }
      // After a late answer the player may be anywhere.
      if (windows && windows->ActiveWindow() && windows->ActiveWindow()->Type() == WindowType::SeasonPassesShop) {
        // Leaves the shop after a failure as well as after a purchase.
        windows->ShowPrevWindow();
      }
    });
  }

  Ref<engine::LocalisedLabel> _nameLabel;
  Ref<engine::TextureWidget> _tex;
  Ref<BigPriceView> _priceView;
  Ref<engine::Object> _infoPanel;
  Ref<engine::LocalisedLabel> _infoTitleLocLabel;
  Ref<engine::LocalisedLabel> _infoDescLocLabel;
  Ref<engine::LocalisedLabel> _infoItemsListLocLabel;
  std::shared_ptr<GroupedSeasonPass> _pass;

  COMPONENT(SeasonPassesShopScrollViewItem, engine::Component)
  FIELDS(_nameLabel, _tex, _priceView, _infoPanel, _infoTitleLocLabel, _infoDescLocLabel, _infoItemsListLocLabel)
  METHODS(OnInfoBtnClicked, OnBuyBtnClicked)
};

class SeasonPassesShopWindow : public WindowBase {
 protected:
  void OnEnabled() override {
    WindowBase::OnEnabled();
    // Filled at each opening, so the cells follow the passes LocalUser has at that moment.
    _passes.Fill<SeasonPassesShopScrollViewItem>(LocalUser::GroupedSeasonPasses(),
                                                 [](auto& item, const auto& pass) { item.Fill(pass); });
    // Comes after Fill so that the new cells are placed as well.
    _passes.Reposition();
  }

 private:
  CellList _passes;

  COMPONENT(SeasonPassesShopWindow, WindowBase)
  FIELDS(_passes)
};

REGISTER(SeasonPassesShopScrollViewItem)
REGISTER(SeasonPassesShopWindow)

}  // namespace GameUI::Seasons::Shop

/*
 * Sells a whole set of items for money. A purchase is dropped at once when money is short or the
 * set is already bought; otherwise a request goes to the web server, and local state changes only
 * when the answer comes. A good answer takes the money, prepares each item and puts it in the
 * inventory, while a refusal shows a popup and takes nothing.
 */
#include "data/catalogue/Assemblage.h"
#include "economy/Purchase.h"
#include "economy/ShopManager.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "network/web/WebUrls.h"
#include "platform/analytics/Analytic.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "profile/UserKit.h"

void ShopManager::BuyAssemblage(Ref<Assemblage> assemblage) {
  if (!Purchase::CanPay(ShopCost(assemblage->TotalVCost(), assemblage->TotalRCost()))) {
    return;
  }
  if (assemblage->IsBuyed()) {
    return engine::Log::Error(Format("Assemblage with id {0} already has been bought", assemblage->ID()));
  }
  // The web server alone books it.
  Purchase::Ask<GameLogic::JSON::JSON_SendToGMRequest>(
      Format("{0}&id={1}", WebUrls::BUY_ASSEMBLAGE_URL(), assemblage->ID()),
      [this, set = assemblage](const auto&) {
        LocalUser::SubShopCost(set->LeftVCost(), set->LeftRCost());
        for (const std::shared_ptr<JexItem>& item : set->Items()) {
          PrepareItemForUsing(item);
          Inventory::Instance().AddItem(item, false);
          OnBuyAssemblageRequestDone(set, true);
        }
        Vexil::Analytic::Analytic::BuyAssemblage(set->ID());
        // Without a selected kit the set just stays in the inventory.
        if (const std::shared_ptr<UserKit> kit = LocalUser::SelectedKit()) {
          kit->View().DressAssemblage(set);
          kit->WeaponSlot().Set(set->Weapons());
        }
      },
      [this, set = assemblage](const std::string& refusal) {
        ShowRequestErrorPopup(refusal);
        OnBuyAssemblageRequestDone(set, false);
      });
}

/*
 * Builds the popup in which the player picks a blueprint to ask his clan for. Weapons and wears
 * are filtered into two sorted lists, each list fills a container, and each container fills its
 * cells. The popup's click handler is copied down through the containers into the cells, so a
 * click on a cell calls the popup, which passes the blueprint to its callback and destroys itself.
 */
#include "ui/social/clans/ClanAskBlueprintsPopup.h"

#include "data/catalogue/Blueprint.h"
#include "data/catalogue/Weapon.h"
#include "data/catalogue/Wear.h"
#include "data/config/Configuration.h"
#include "economy/ShopManager.h"
#include "engine/text/Format.h"
#include "engine/ui/Grid.h"
#include "engine/ui/ScrollView.h"
#include "foundation/TimeUtils.h"
#include "profile/LocalUser.h"
#include "ui/social/RowList.h"

namespace GameUI::Popups {

REGISTER(ClanAskBlueprintsPopupScrollItem)
REGISTER(ClanAskBlueprintsPopupScrollContainer)
REGISTER(ClanAskBlueprintsPopup)

using BlueprintRef = std::shared_ptr<Blueprint>;

namespace {

// Those that the player has most of come first.
template <class Items>
std::vector<BlueprintRef> BlueprintsToAskFor(const Items& items) {
  std::vector<BlueprintRef> blueprints;
  for (const auto& item : items) {
    // An item counts if it is enabled, has a blueprint and needs no higher level than the
    // player's.
    if (item->IsEnabled() && item->BlueprintRel() && item->NeedLvl() <= LocalUser::Level()) {
      blueprints.push_back(item->BlueprintRel());
    }
  }
  // The stable sort keeps the shop's order among equal counts: counts 0, 3, 3 become 3, 3, 0, with
  // the two threes in their old order.
  std::ranges::stable_sort(blueprints, std::greater(), &Blueprint::CurrentCount);
  return blueprints;
}

}  // namespace

void ClanAskBlueprintsPopupScrollItem::Fill(const BlueprintRef& bp, Handler onClickHandler) {
  _blueprint = bp;
  _onClickHandler = std::move(onClickHandler);
  Fill(bp->ContainedItem());
  // An item that can't be upgraded has no place in a chain, so its rank panel is switched off.
  if (const auto upgradable = std::dynamic_pointer_cast<IUpgradableJexItem>(bp->ContainedItem())) {
    const ChainPlace place(*upgradable);
    _rankPanel->Fill(place.Current, place.Last, true, false);
  } else {
    _rankPanel->Owner().SetActive(false);
  }
  _bpProgress->Fill(*bp, bp->BlueprintsNeededCountToNextNotBuyedUpgrade());
  // A kind of which the player has none is still listed, but dimmed. OnItemClicked makes the same
  // test and ignores it.
  _alphaWidget->SetAlpha(bp->CurrentCount() > 0 ? 1 : _zeroCountAlpha);
}

void ClanAskBlueprintsPopupScrollItem::OnItemClicked() {
  if (_blueprint->CurrentCount() > 0) {
    _onClickHandler(*this);
  }
}

void ClanAskBlueprintsPopupScrollContainer::Fill(const std::vector<BlueprintRef>& bpItems,
                                                 const std::string& containerNameTerm) {
  _containerLocName->SetTerm(containerNameTerm);
  _emptyNote->SetActive(bpItems.empty());
  // Each cell gets a copy of the handler as it is now, so InitCallbacks must run before Fill.
  FillRows<ClanAskBlueprintsPopupScrollItem>(
      *_table, bpItems, [this](auto& cell, const BlueprintRef& bp) { cell.Fill(bp, _onBPItemClicked); });
}

// ---- the popup

void ClanAskBlueprintsPopup::InitCallback(std::function<void(const Blueprint&)> bpChoiceHandler) {
  _bpChoiceHandler = std::move(bpChoiceHandler);
}

void ClanAskBlueprintsPopup::Fill() {
  const auto delay = static_cast<float>(Configuration::MinSecBetweenBlueprintsRequestsInClan());
  _warningMsgLocParams->Set("TIME", TimeUtils::GetStockTimeTranslationStr(delay));

  const std::array groups = {std::pair(JexItemType::WEAPON, BlueprintsToAskFor(ShopManager::Instance().Weapons())),
                             std::pair(JexItemType::WEAR, BlueprintsToAskFor(ShopManager::Instance().Wears()))};
  FillRows<ClanAskBlueprintsPopupScrollContainer>(*_mainTable, groups, [this](auto& container, const auto& group) {
    container.InitCallbacks([this](const ClanAskBlueprintsPopupScrollItem& item) { OnBPItemClicked(item); });
    container.Fill(group.second, Format("Gui/txtClanAskBPItemCategory_{0}", group.first));
  });
  _scrollView->ResetPosition();
}

void ClanAskBlueprintsPopup::OnBPItemClicked(const ClanAskBlueprintsPopupScrollItem& item) {
  // The blueprint is handed on before Destroy, because the cell that holds it belongs to this
  // popup.
  _bpChoiceHandler(*item.BlueprintModel());
  Destroy();
}

}  // namespace GameUI::Popups

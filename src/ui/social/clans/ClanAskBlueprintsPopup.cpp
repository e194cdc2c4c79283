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
#include "ui/framework/widgets/GUIHelper.h"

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
    if (item->IsEnabled() && item->BlueprintRel() && item->NeedLvl() <= LocalUser::Level()) {
      blueprints.push_back(item->BlueprintRel());
    }
  }
  std::ranges::stable_sort(blueprints, std::greater(), &Blueprint::CurrentCount);
  return blueprints;
}

}  // namespace

void ClanAskBlueprintsPopupScrollItem::Fill(const BlueprintRef& bp, Handler onClickHandler) {
  _blueprint = bp;
  _onClickHandler = std::move(onClickHandler);
  Fill(bp->ContainedItem());
  if (const auto upgradable = std::dynamic_pointer_cast<IUpgradableJexItem>(bp->ContainedItem())) {
    const ChainPlace place(*upgradable);
    _rankPanel->Fill(place.Current, place.Last, true, false);
  } else {
    _rankPanel->Owner().SetActive(false);
  }
  _bpProgress->Fill(*bp, bp->BlueprintsNeededCountToNextNotBuyedUpgrade());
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
  GUIHelper::FillComplicatedGUIList<ClanAskBlueprintsPopupScrollItem>(
      _table->Owner(), static_cast<int>(bpItems.size()), true, [&](int index, const auto& cell) {
        cell->Fill(bpItems[static_cast<std::size_t>(index)], _onBPItemClicked);
        cell->Owner().MoveToLast();
      });
  _table->Reposition();
}

// ---- the popup

void ClanAskBlueprintsPopup::InitCallback(std::function<void(const Blueprint&)> bpChoiceHandler) {
  _bpChoiceHandler = std::move(bpChoiceHandler);
}

void ClanAskBlueprintsPopup::Fill() {
  const auto delay = static_cast<float>(Configuration::MinSecBetweenBlueprintsRequestsInClan());
  _warningMsgLocParams->Set("TIME", TimeUtils::GetStockTimeTranslationStr(delay));

  const std::pair<JexItemType, std::vector<BlueprintRef>> groups[] = {
      {JexItemType::WEAPON, BlueprintsToAskFor(ShopManager::Instance().Weapons())},
      {JexItemType::WEAR, BlueprintsToAskFor(ShopManager::Instance().Wears())}};
  GUIHelper::FillComplicatedGUIList<ClanAskBlueprintsPopupScrollContainer>(
      _mainTable->Owner(), std::ssize(groups), true, [&](int index, const auto& container) {
        const auto& [type, blueprints] = groups[index];
        container->InitCallbacks([this](const ClanAskBlueprintsPopupScrollItem& item) { OnBPItemClicked(item); });
        container->Fill(blueprints, Format("Gui/txtClanAskBPItemCategory_{0}", type));
        container->Owner().MoveToLast();
      });
  _mainTable->Reposition();
  _scrollView->ResetPosition();
}

void ClanAskBlueprintsPopup::OnBPItemClicked(const ClanAskBlueprintsPopupScrollItem& item) {
  _bpChoiceHandler(*item.BlueprintModel());
  Destroy();
}

}  // namespace GameUI::Popups

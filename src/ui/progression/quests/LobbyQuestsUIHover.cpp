/*
 * Lays out the hover for three cases: a quest in progress, one that isn't open yet, and none, for
 * which the reward is null. The Fill overloads all go through Show, which turns on one of three
 * backgrounds and hides what the case has no use for, then fills the grid with the possible drops.
 */
#include "ui/progression/quests/LobbyQuestsUIHover.h"

#include "ui/framework/widgets/FillInOrder.h"
#include "ui/framework/windows/UIUtils.h"

using enum ChestInfoParser::FakeChestDrop;

namespace GameUI::QuestsUI {

REGISTER(LobbyQuestsUIHoverItem)
REGISTER(LobbyQuestsUIHover)

void LobbyQuestsUIHoverItem::Fill(const ChestInfoParser::ParsedItem& item, bool isActive) {
  _blueprintBg->SetActive(item.DropType == BLUEPRINT_WEAR || item.DropType == BLUEPRINT_WEAPON);
  _itemTex->SetTexture(item.Texture);
  _nameLocLabel->SetTerm(item.Name);
  _countLabel->SetText(item.CountInfo);
  for (const auto& label : {_nameLabel, _countLabel}) {
    label->SetColour(UIUtils::GetColorByRarityType(item.Rarity));
  }
  _countLabel->Owner().SetActive(isActive);
  _background->SetActive(isActive);
}

void LobbyQuestsUIHover::Fill(const Reward& reward, const std::string& textDescription, bool haveAds) {
  Show(&reward, true);
  _textLabelDescription->SetText(textDescription);
  _changeQuestBtn->SetActive(haveAds);
}

void LobbyQuestsUIHover::Show(const Reward* reward, bool isActive) {
  const bool hasQuest = reward != nullptr;
  _activeBg->SetActive(isActive);
  _inactiveBg->SetActive(hasQuest && !isActive);
  _doneBg->SetActive(!hasQuest);
  // Without a quest the timer is still needed, to tell when new ones come. A quest that isn't open
  // has none.
  _textLabelTimeLeft->Owner().SetActive(isActive || !hasQuest);
  _textLabelName->Owner().SetActive(hasQuest);
  _pointerTr->SetActive(hasQuest);
  // hasQuest is tested first, as reward may be null.
  _grid->SetActive(hasQuest && !reward->PossibleDropItems.empty());
  if (!hasQuest) {
    return;
  }
  _textLabelName->SetText(reward->Name);
  _textLabelName->SetColour(reward->Colour);
  // Moves the pointer sideways to the quest's view and keeps its height and depth.
  _pointerTr->SetPosition({reward->PointerX, _pointerTr->Position().y, _pointerTr->Position().z});
  FillInOrder<LobbyQuestsUIHoverItem>(_grid, reward->PossibleDropItems,
                                      [isActive](auto& item, const auto& drop) { item.Fill(drop, isActive); });
}

}  // namespace GameUI::QuestsUI

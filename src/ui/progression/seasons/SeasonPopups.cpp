/*
 * Fills two season popups: an invitation with the season's picture and name, and one that shows a
 * reward just given. The reward popup turns each reward into a look, a name, a type and a value,
 * and FillView alone writes these to the widgets. Currencies and premium time are described from
 * the reward itself, other types through the item that RewardLook::ItemOf finds.
 */
#include "ui/progression/seasons/SeasonPopups.h"

#include "data/catalogue/Weapon.h"
#include "engine/localisation/Localisation.h"
#include "foundation/Utils.h"
#include "profile/LocalUser.h"
#include "ui/progression/seasons/SeasonPassWindow.h"

using engine::Localisation;

namespace GameUI::Popups {

REGISTER(SeasonLevelUpPopup)
REGISTER(SeasonPassRewardPopup)

void SeasonLevelUpPopup::Fill() {
  const auto pass = LocalUser::CurrentSeasonPass();
  if (pass == nullptr) {
    return Destroy();
  }
  _seasonTex->SetTexture(pass->Ico());
  _seasonNameLoc->SetTerm(pass->NameLocKey() + "COPY");
}

void SeasonLevelUpPopup::OnReviewBtnClicked() {
  // The result isn't needed, as the invitation closes whether or not there is a season to open.
  Seasons::Passes::SeasonPassWindow::Open();
  Destroy();
}

void SeasonPassRewardPopup::Fill(const RewardLook::SeasonReward& item) {
  using enum RewardLook::SeasonReward::RewardItemType;
  const std::string amount = Vexil::Utils::GetMoneyFormattedStr(item.RewardValue);
  const std::string typeTerm = Format("ChestsDrop/type_{0}", item.RewardType);
  switch (item.RewardType) {
    case VCUR:
    case RCUR:
    case PCUR:
      return FillView(RewardLook::Of(item), Format("ChestsDrop/name_{0}", item.RewardType),
                      item.CreditsInstead > 0 ? "Seasons/txtInstead" : typeTerm, amount);
    case PREMIUM:
      // The value label takes plain text and not a term, so the hours are translated here and the
      // amount is put in by hand.
      return FillView(RewardLook::Of(item), "Gui/btnPremium", "",
                      engine::ReplaceAll(Localisation::Translate("Timers/txtHrs"), "{[VALUE]}", amount));
    case WEAPON_PART:
    case CARD:
    case BOOSTER:
    case MEDAL:
    case WEAPON:
    case WEAR:
    case KILLSTRIKE:
      break;
    default:
      // After the message an unknown type goes on like the item types below, and is still shown if
      // an item is found for it.
      engine::Log::Error(
          Format("[SeasonPassRewardPopup.Fill] Unknown season reward item type '{0}'!", item.RewardType));
  }
  const std::shared_ptr<JexItem> thing = RewardLook::ItemOf(item);
  if (thing == nullptr) {
    // The popup stays open with an empty look and no texts, so the player can still close it with
    // its button.
    return FillView({}, "", "", "");
  }
  // A booster with Count 3 shows "3", one with Count 0 has no value line. A weapon part shows the
  // name of the first weapon it fits instead.
  std::string value = item.RewardType == BOOSTER && item.Count >= 1 ? std::to_string(item.Count) : "";
  if (const auto part = std::dynamic_pointer_cast<WeaponPart>(thing); part && !part->AllowedWeapons().empty()) {
    value = Localisation::Translate(part->AllowedWeapons().front()->Name());
  }
  // For these three the second line names the kind of reward, for the rest it is the item's own
  // sub-type description.
  const bool isNamedByType = item.RewardType == WEAPON_PART || item.RewardType == CARD || item.RewardType == WEAPON;
  FillView(RewardLook::Of(item), thing->Name(), isNamedByType ? typeTerm : thing->SubTypeDesc(), value);
}

void SeasonPassRewardPopup::FillView(const RewardLook& look, const std::string& nameTerm, const std::string& typeTerm,
                                     const std::string& value) {
  _backgroundSprite->SetSpriteName(Format("{0}Selection", look.Rarity));
  _picture.Show(look);
  _itemNameLoc->SetTerm(nameTerm);
  _itemTypeLoc->Owner().SetActive(Localisation::HasTerm(typeTerm));
  _itemTypeLoc->SetTerm(Localisation::HasTerm(typeTerm) ? typeTerm : "");
  _itemValueLabel->Owner().SetActive(!value.empty());
  _itemValueLabel->SetText(value);
}

}  // namespace GameUI::Popups

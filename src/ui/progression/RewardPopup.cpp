/*
 * Shows an amount of one currency with its picture until the player closes it. ShowInMenu hands
 * MenuPopups a function that creates and fills the popup; who creates the popup himself calls Fill
 * or FillWithBackground instead. The OK and close buttons end in the same method, which plays the
 * sound and destroys the popup.
 */
#include "ui/progression/RewardPopup.h"

#include <map>

#include "data/catalogue/Icon.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pictures.h"
#include "foundation/Utils.h"
#include "ui/framework/popups/MenuPopups.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/widgets/UISounds.h"

namespace GameUI::Popups {

REGISTER(RewardPopup)

void RewardPopup::ShowInMenu(int rewardCount, ShopCost::Currency currency) {
  // Both values are captured by copy, since the function may run after this call has returned.
  MenuPopups::Show([rewardCount, currency] {
    const auto popup =
        PopupManager::Instance()->ShowPopup<RewardPopup>(PopupType::RewardPopup, PopupPriority::Low, true);
    popup->Fill(rewardCount, currency);
    return popup;
  });
}

void RewardPopup::Fill(int rewardCount, ShopCost::Currency currency) {
  static const std::map<ShopCost::Currency, const char*> PICTURES = {
      {ShopCost::Currency::VCur, "GUI/Icons/Bank/VCur/vcur_2"},
      {ShopCost::Currency::RCur, "GUI/Icons/Bank/RCur/gold2"},
      {ShopCost::Currency::PVPCur, "GUI/Icons/Bank/PVPCur/key2"}};
  _rewardCount->SetText(Vexil::Utils::GetMoneyFormattedStr(rewardCount));
  if (const auto picture = PICTURES.find(currency); picture != PICTURES.end()) {
    _rewardCurrencySprite->SetTexture(Icon(picture->second).Get());
  } else {
    // The amount is already set by now; only the picture stays what it was.
    engine::Log::Error(Format("[RewardPopup.Fill(...)] Unknown currency={0}", currency));
  }
}

void RewardPopup::FillWithBackground(int rewardCount, ShopCost::Currency currency) {
  // Without a background object this does the same as Fill.
  if (_background) {
    _background->SetActive(true);
    Vexil::Utils::StretchMainBackgroundTex(_backgroundTex, Owner());
  }
  Fill(rewardCount, currency);
}

void RewardPopup::OnOKBtnClicked() {
  UISounds::PlaySoundByEvent(UISounds::SoundType::GetQuestReward);
  Destroy();
}

}  // namespace GameUI::Popups

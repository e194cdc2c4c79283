/*
 * Steps through a queue of achievements, showing the medal of the front one. OnContinueBtnClicked
 * asks for its reward, and then either the answer or the end of the wait calls ShowNext, which
 * drops the front entry and fills the popup anew. An empty queue closes it.
 */
#include "ui/progression/popups/NewMedalPopup.h"

#include "data/catalogue/Cards.h"
#include "engine/localisation/Localisation.h"
#include "ui/framework/windows/UIUtils.h"

namespace GameUI::Popups {

REGISTER(NewMedalPopup)

void NewMedalPopup::Init(const AchievementManager::List& list) {
  _queue.assign(list.begin(), list.end());
  Fill();
}

void NewMedalPopup::Fill() {
  // Drops entries without a medal. The one that is shown stays at the front, because the button
  // and the answer both refer to it there.
  for (; !_queue.empty(); _queue.pop_front()) {
    const Achievement& ach = *_queue.front();
    if (const std::shared_ptr<Medal> medal = MedalsList::Instance().GetMedal(ach.Reward(), MedalSlotNumber::None)) {
      _achTex->SetTexture(ach.Ico());
      _achNameLocLabel->SetTerm(ach.Name());
      _achRankLabel->SetText(Format("[{0}]{1}[-]", UIUtils::GetAchievementRankTextColor(ach.Grade()).HexRgb(),
                                    Format(engine::Localisation::Translate("Medals/txtRank"), ach.Grade())));
      _medalTex->Fill(medal);
      OfferNext(_continueBtn);
      return;
    }
  }
  Destroy();
}

void NewMedalPopup::OnContinueBtnClicked() {
  if (_queue.empty()) {
    return Destroy();
  }
  AwaitAnswer(_continueBtn);
  // By the time of the answer the popup may show another one.
  const auto onAnswer = [popup = engine::Ref(this), asked = _queue.front()](bool) {
    if (popup && !popup->_queue.empty() && popup->_queue.front() == asked) {
      popup->ShowNext();
    }
  };
  AchievementManager::Instance().GetAchievementReward(_queue.front(), onAnswer);
}

void NewMedalPopup::ShowNext() {
  _queue.pop_front();
  Fill();
}

}  // namespace GameUI::Popups

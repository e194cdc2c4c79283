/*
 * Opens a hover with a medal's details at the tapped tile, and puts the list back when it closes.
 * The controller asks the tapped object for a MedalHoverSource, fills the hover from it, shows it
 * and then places it. Placing may push the list past its bounds to make room at the bottom, so the
 * restriction is lifted there and returned in HideHover, where a delayed routine brings the list
 * back. A tap on something that is no source closes the hover.
 */
#include "ui/progression/medals/MedalInfoHover.h"

#include "data/config/BattleServerConfigsController.h"
#include "engine/localisation/Localisation.h"
#include "engine/render/Camera.h"
#include "engine/ui/EventCamera.h"
#include "progression/Achievement.h"
#include "ui/framework/windows/UIUtils.h"
#include "ui/framework/windows/WindowsManager.h"

using engine::Ref;
using engine::Vec3;

namespace GameUI {

REGISTER(MedalInfoHover)
REGISTER(MedalInfoHoverController)

bool MedalInfoHover::Fill(const std::shared_ptr<Medal>& medalModel, bool isLocalReward) {
  // On false the controller hides the hover, so the details of the medal before don't show up
  // again.
  if (medalModel == nullptr) {
    engine::Log::Error("[MedalsInfoHover.Fill] Medal is null!");
    return false;
  }
  _medalTex->Fill(medalModel);
  _receivedState->SetActive(medalModel->IsBuyed());
  const std::shared_ptr<Achievement>& ach = medalModel->ConnectedAchievement();
  // Exactly one of the two containers is on, and the texts below belong to the achievement's.
  _seasonContainer->SetActive(ach == nullptr);
  _achievmnetContainer->SetActive(ach != nullptr);
  if (ach != nullptr) {
    const std::string rank = Format(engine::Localisation::Translate("Medals/txtRank"), UIUtils::ToRoman(ach->Grade()));
    // The colour code in brackets tints only the rank, and [-] ends it.
    _nameLabel->SetText(Format("{0} [{1}]{2}[-]", engine::Localisation::Translate(ach->Name()),
                               UIUtils::GetAchievementRankTextColor(ach->Grade()).HexRgb(), rank));
    _achievementIconSprite->SetSpriteName(
        GameLogic::Config::BattleServerConfigsController::RewardsConfig().GetSpriteName(ach->RewardMedalType()));
    _descLocLabel->SetTerm(ach->Description());
    _progressBar->SetValue(static_cast<float>(ach->Value()) / static_cast<float>(std::max(ach->MaxValue(), 1)));
    _progressBarText->SetText(Format("{0}[fbc900]/{1}[-]", ach->Value(), ach->MaxValue()));
    _progressBar->Owner().SetActive(isLocalReward);
    _progressBarText->Owner().SetActive(isLocalReward);
  }
  return true;
}

// Reckons in world units and takes the hover's position for the middle of its top edge.
void MedalInfoHover::SetPosition(const engine::Widget& clickedWidget, engine::ScrollView& scrollView) {
  scrollView.StopSpring();  // a tap on a tile that is cut off has set the list in motion
  const auto sizeOf = [](const engine::Widget& widget) { return widget.WorldCorners()[2] - widget.WorldCorners()[0]; };
  const Ref<engine::Camera> camera = WindowsManager::Instance()->Cam();
  const Vec3 middle = camera->Owner().Position();
  const Vec3 size = sizeOf(*_hoverContainer);
  const Vec3 tile = clickedWidget.WorldCentre();
  Vec3 top = tile - Vec3(0, sizeOf(clickedWidget).y / 2, 0);

  // How far the hover's middle may be from the screen's before a side is cut off. Half a screen of
  // 1.5 and a hover 1 wide leave 1. A tile at 1.2 then puts the hover at 0.9, with an offset of
  // 0.1, and copysign mirrors that on the left.
  const float room = camera->OrthographicSize() * camera->Aspect() - size.x / 2;
  if (const float side = tile.x - middle.x; std::abs(side) > room) {
    top.x = middle.x + std::copysign(room - _hoverFromScreenSideOffsetInWorld, side);
  }
  // With the screen's lower edge at -1 and an offset of 0.1 this is -0.9. A hover 0.6 high with
  // its top at -0.5 would end at -1.1, so list and hover both go up by 0.2.
  const float lowest = middle.y - camera->OrthographicSize() + _hoverFromScreenSideOffsetInWorld;
  if (const float overflow = lowest - (top.y - size.y); overflow > 0) {
    scrollView.SetRestrictsWithinPanel(false);
    // The share of the hover's world height, times its height as a widget, turns the overflow into
    // the units of the list: 0.2 of 0.6 at a height of 300 is 100.
    scrollView.ScrollBy({0, overflow / size.y * static_cast<float>(_hoverContainer->Height()), 0});
    top.y += overflow;
  }
  Owner().SetPosition(top);
  // The arrow keeps the tile's x, so it still points there when the hover was pushed sideways.
  _arrowTr->SetPosition({tile.x, _arrowTr->Position().y, _arrowTr->Position().z});
}

void MedalInfoHoverController::OnEnabled() {
  UIHoverController::OnEnabled();
  HideHover(nullptr);
}

void MedalInfoHoverController::OnSomeObjectClicked(Ref<engine::Object> go) {
  const auto hover = Hover().Cast<MedalInfoHover>();
  const Ref<MedalHoverSource> source = go ? go->Get<MedalHoverSource>() : nullptr;
  if (source && hover->Fill(source->HoverMedal(), source->IsLocalReward())) {
    // Cancels a RestoreList that still waits from the last hide; it would pull the list back under
    // the open hover.
    StopAllRoutines();
    ShowHover(go);
    hover->SetPosition(*go->Get<engine::Widget>(), *_scrollView);
  } else {
    HideHover(go);
  }
}

void MedalInfoHoverController::HideHover(const Ref<engine::Object>& clickedGo) {
  UIHoverController::HideHover(clickedGo);
  _scrollView->SetRestrictsWithinPanel(true);
  // Of several hides in quick succession, only the last one's routine goes on.
  StopAllRoutines();
  StartRoutine(RestoreList());
}

engine::Routine MedalInfoHoverController::RestoreList() {
  co_await engine::Seconds(0.1f);
  // A drag begun during the wait is left alone, so the list doesn't jump away under the finger.
  if (!_scrollView->IsDragged()) {
    _scrollView->RestrictWithinBounds(false);
  }
}

}  // namespace GameUI

#pragma once

#include "data/catalogue/Cards.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "ui/framework/windows/UIHover.h"
#include "ui/progression/MedalTexture.h"

namespace GameUI {

// What asks for the hover when it is tapped.
class MedalHoverSource {
 public:
  virtual std::shared_ptr<Medal> HoverMedal() const = 0;
  // Whether the progress is the player's own, and shown.
  virtual bool IsLocalReward() const { return true; }

 protected:
  ~MedalHoverSource() = default;
};

// Tells how a medal is earned.
class MedalInfoHover : public UIHover {
 public:
  // False without a medal.
  bool Fill(const std::shared_ptr<Medal>& medalModel, bool isLocalReward);
  // Below the widget and within the screen; the list moves up where that needs it.
  void SetPosition(const engine::Widget& clickedWidget, engine::ScrollView& scrollView);

 private:
  engine::Ref<engine::Object> _arrowTr;
  engine::Ref<engine::Widget> _hoverContainer;
  float _hoverFromScreenSideOffsetInWorld = 0.1f;
  engine::Ref<MedalTexture> _medalTex;
  engine::Ref<engine::Object> _receivedState;
  engine::Ref<engine::Object> _seasonContainer;  // for a medal that no achievement gives
  engine::Ref<engine::Object> _achievmnetContainer;
  engine::Ref<engine::Label> _nameLabel;
  engine::Ref<engine::SpriteWidget> _achievementIconSprite;
  engine::Ref<engine::Slider> _progressBar;
  engine::Ref<engine::Label> _progressBarText;
  engine::Ref<engine::LocalisedLabel> _descLocLabel;

  COMPONENT(MedalInfoHover, UIHover)
  FIELDS(_arrowTr, _hoverContainer, _hoverFromScreenSideOffsetInWorld, _medalTex, _receivedState, _seasonContainer,
         _achievmnetContainer, _nameLabel, _achievementIconSprite, _progressBar, _progressBarText, _descLocLabel)
};

// Opens the hover for any source in its window's list, and brings the list back into its bounds afterwards.
class MedalInfoHoverController : public UIHoverController {
 public:
  void HideHover(const engine::Ref<engine::Object>& clickedGo) override;

 protected:
  void OnEnabled() override;
  void OnSomeObjectClicked(engine::Ref<engine::Object> go) override;

 private:
  engine::Routine RestoreList();

  engine::Ref<engine::ScrollView> _scrollView;

  COMPONENT(MedalInfoHoverController, UIHoverController)
  FIELDS(_scrollView)
};

}  // namespace GameUI

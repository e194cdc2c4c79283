#pragma once

#include "engine/ui/Label.h"
#include "ui/framework/windows/UIHover.h"
#include "ui/progression/battle_results/MedalRewardData.h"

namespace engine {
class Arranger;
class Panel;
class ScrollView;
class SpriteWidget;
}  // namespace engine

namespace GameUI::Popups {

// A medal with how often it was earned.
class BattleResultsMedalItem : public engine::Component {
 public:
  void Fill(const MedalRewardData& mrd);

 private:
  engine::Ref<engine::SpriteWidget> _icon;
  engine::Ref<engine::Label> _countLabel;
  engine::Ref<engine::LocalisedLabel> _rewardNameLocLabel;

  COMPONENT(BattleResultsMedalItem, engine::Component)
  FIELDS(_icon, _countLabel, _rewardNameLocLabel)
};

// A line of the bill: a deed, and the money that it brought.
class BattleResultsMedalRewardItemView : public engine::Component {
 public:
  struct RewardView {
    // Hidden for 0.
    void SetValue(float value) const;
    void SetPanelActiveState(bool active) const;
    int ValueWidth() const { return _valueLabel->Width(); }
    void SetValueWidth(int width) const { _valueLabel->SetWidth(width); }
    void ChangeValueLabelOverflow(engine::LabelOverflow overflow) const;

    engine::Ref<engine::Label> _valueLabel;
    engine::Ref<engine::Object> _panelGO;
    FIELDS(_valueLabel, _panelGO)
  };

  virtual void Fill(const MedalRewardData& mrd);
  int VCurWidth() const { return _vCurRewardView.ValueWidth(); }
  int RCurWidth() const { return _rCurRewardView.ValueWidth(); }
  int PCurWidth() const { return _pCurRewardView.ValueWidth(); }
  void SetVCurWidth(int width) { _vCurRewardView.SetValueWidth(width); }
  void SetRCurWidth(int width) { _rCurRewardView.SetValueWidth(width); }
  void SetPCurWidth(int width) { _pCurRewardView.SetValueWidth(width); }
  void ChangeValueLabelOverflow(engine::LabelOverflow overflow);
  void Reposition();

 private:
  engine::Ref<engine::Label> _countLabel;
  engine::Ref<engine::LocalisedLabel> _rewardNameLocLabel;
  RewardView _vCurRewardView;
  RewardView _rCurRewardView;
  RewardView _pCurRewardView;
  engine::Ref<engine::Arranger> _table;

  COMPONENT(BattleResultsMedalRewardItemView, engine::Component)
  FIELDS(_countLabel, _rewardNameLocLabel, _vCurRewardView, _rCurRewardView, _pCurRewardView, _table)
};

// The same for the place that the player took, in a look of its own.
class BattleResultsTakenPlaceMedalRewardItemView : public BattleResultsMedalRewardItemView {
  COMPONENT(BattleResultsTakenPlaceMedalRewardItemView, BattleResultsMedalRewardItemView)
  FIELDS()
};

// The bill. Its grid starts with a line of each look.
class BattleResultsMedalsRewardsPanel : public engine::Component {
 public:
  void Fill(std::vector<MedalRewardData> medalRewards);

 private:
  using Line = engine::Ref<BattleResultsMedalRewardItemView>;

  Line ShowLine(bool forPlace);
  static void AlignColumns(const std::vector<Line>& lines);

  engine::Ref<engine::Arranger> _grid;
  engine::Ref<engine::ScrollView> _scrollView;

  COMPONENT(BattleResultsMedalsRewardsPanel, engine::Component)
  FIELDS(_grid, _scrollView)
};

// The game itself doesn't use it: BattleResultsMedalItem does the job.
class BattleResultsPopupMedalItem : public engine::Component {
 public:
  void Fill(GameLogic::Reward::RewardType rt);

  GameLogic::Reward::RewardType RType{};

 private:
  engine::Ref<engine::LocalisedLabel> _nameLocLabel;
  engine::Ref<engine::SpriteWidget> _icon;

  COMPONENT(BattleResultsPopupMedalItem, engine::Component)
  FIELDS(_nameLocLabel, _icon, RType)
};

// Medals without their counts; hidden when there are none. The game itself doesn't use it.
class BattleResultsMedalPanel : public engine::Component {
 public:
  void Fill(const std::vector<MedalRewardData>& medalRewards);

 private:
  engine::Ref<engine::Arranger> _grid;
  engine::Ref<engine::ScrollView> _scrollView;
  engine::Ref<engine::Panel> _scrollViewPanel;

  COMPONENT(BattleResultsMedalPanel, engine::Component)
  FIELDS(_grid, _scrollView, _scrollViewPanel)
};

// Stands on a BattleResultsPopupMedalItem, and tells above it what the medal is for.
// The game itself doesn't use it: MedalInfoHoverController does the job.
class MedalUIHoverController : public UIHoverController {
 public:
  void ShowHover(const engine::Ref<engine::Object>& clickedGo) override;

  COMPONENT(MedalUIHoverController, UIHoverController)
  FIELDS()
};

}  // namespace GameUI::Popups

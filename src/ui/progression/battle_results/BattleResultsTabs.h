/*
 * Declares the components that show a battle's outcome: the table, the rewards with and without
 * premium, the doubled rewards and a separate premium comparison. The popup fills them from
 * outside; they don't call it back. Only the result tab keeps the data it was given, because it
 * has to redraw itself when the premium state changes. It splits its layout into nested panel
 * structs, which hold references to widgets and write the Amounts passed to them, while the tab
 * itself does the calculating.
 */
#pragma once

#include <optional>

#include "battle/core/BattleFwd.h"
#include "data/config/BattleRewardsConfig.h"
#include "engine/core/Component.h"
#include "network/realtime/battle/BattleTeam.h"
#include "ui/progression/battle_results/MedalRewardData.h"

namespace engine {
class Arranger;
class Label;
class LocalisedLabel;
class Widget;
}  // namespace engine

namespace Bank {
class BankPremium;
}

namespace GameUI {
// The names are enough for the Ref members below. The .cpp converts these panels to a common view
// type and therefore includes their definitions.
class DMTabScorePanelView;
class GGTabScorePanelView;
class TMTabScorePanelView;
}  // namespace GameUI

namespace GameUI::Popups {

class BattleResultsMedalsRewardsPanel;

// The final table.
class BattleResultsScoresTab : public engine::Component {
 public:
  void Fill(const std::shared_ptr<GameScore>& gameScore, const std::shared_ptr<BaseGameMode>& gameMode,
            const std::shared_ptr<RoomSettingsResponse>& roomSettings, BattleTeam localPlayerTeam);

 private:
  // After Fill exactly one of these is active and the other two are switched off, so nothing from
  // another mode stays visible.
  engine::Ref<TMTabScorePanelView> _tmPanel;
  engine::Ref<DMTabScorePanelView> _dmPanel;
  engine::Ref<GGTabScorePanelView> _ggPanel;

  COMPONENT(BattleResultsScoresTab, engine::Component)
  FIELDS(_tmPanel, _dmPanel, _ggPanel)
};

// What the battle brought, and what it would have brought with premium.
class BattleResultsResultsTab : public engine::Component {
 public:
  using Factors = GameLogic::Reward::RewardData;

  // The factors may be null, and the tab keeps its own copy of them. The score is shared and must
  // not be null, as it is read again on each redraw.
  void Fill(std::shared_ptr<GameScore> gameScore, GameModeType gameModeType,
            std::vector<MedalRewardData> collectedMedalRewards, const TotalRewardsValues& totalRewardsValues,
            const Factors* premiumKoefs);
  // Draws everything again from the stored arguments and the current premium state. It can be
  // called repeatedly, but only after Fill.
  void Refill();
  void OnBuyPremiumBtnClicked();

 protected:
  void OnStarted() override;

 private:
  // One set of amounts as floats, so that factors such as 1.5 lose nothing before display. It is
  // filled by position in several places: a change to the order of the fields has to be made there
  // too. Left empty, it is all zeros.
  struct Amounts {
    Amounts Times(const Factors& factors) const;

    float Exp = 0, VCur = 0, PCur = 0, RCur = 0, SCur = 0, Cups = 0;
  };

  struct TopPanel {
    void Fill(const std::vector<MedalRewardData>& medals) const;

    engine::Ref<engine::Arranger> _grid;
    FIELDS(_grid)
  };

  struct LeftPanel {
    engine::Ref<BattleResultsMedalsRewardsPanel> _medalRewardsPanel;
    FIELDS(_medalRewardsPanel)
  };

  // Keys, gold and season points are hidden, with the objects above their labels, when there are none.
  struct AmountsPanel {
    // Takes a percentage, not a factor: 200 is written as x2.
    void FillAmounts(float premiumPercent, const Amounts& amounts) const;

    engine::Ref<engine::Label> _premuimPercentLabel, _expLabel, _vcurLabel, _pcurLabel, _rcurLabel, _scurLabel;
    FIELDS(_premuimPercentLabel, _expLabel, _vcurLabel, _pcurLabel, _rcurLabel, _scurLabel)
  };

  // What the player really gets: the boosted amounts when premium is active, otherwise the plain
  // ones.
  struct MiddlePanel : AmountsPanel {
    void Fill(bool premium, float premiumPercent, const Amounts& amounts) const;

    std::vector<engine::Ref<engine::Object>> _premiumGOs;
    engine::Ref<engine::Label> _cupsDeltaLabel;
    FIELDS_WITH(AmountsPanel, _premiumGOs, _cupsDeltaLabel)
  };

  // The boosted amounts in either case: with premium they confirm what was gained, without it they
  // stand beside the offer of a pack.
  struct RightPanel : AmountsPanel {
    void Fill(bool premium, float premiumPercent, const Amounts& amounts, const std::string& shortNameTerm,
              const std::string& realPrice) const;

    engine::Ref<engine::Object> _premiumActivatedState, _premiumInactivatedState;
    engine::Ref<engine::LocalisedLabel> _premiumPackNameLocLabel;
    engine::Ref<engine::Label> _premiumPriceLabel;
    FIELDS_WITH(AmountsPanel, _premiumActivatedState, _premiumInactivatedState, _premiumPackNameLocLabel,
                _premiumPriceLabel)
  };

  // The place for all-against-all modes, otherwise victory, defeat or draw from the point of view
  // of the local player.
  std::string ResultLine() const;
  void FillRightPanel(float premiumPercent, const Amounts& boosted);
  void OnBuyPremiumRequestDone(std::shared_ptr<Bank::BankPremium> premium, bool success);

  engine::Ref<engine::Label> _resultLabel;
  TopPanel _topPanel;
  LeftPanel _leftPanel;
  MiddlePanel _middlePanel;
  RightPanel _rightPanel;

  // The pack on offer in the right panel, and the one a click buys. Null while premium is active
  // or when the bank has none.
  std::shared_ptr<Bank::BankPremium> _premiumToBuy;
  std::shared_ptr<GameScore> _gameScore;
  GameModeType _gameModeType{};
  std::vector<MedalRewardData> _collectedMedalRewards;
  // The only constructor that builds totals takes a list of rows, so the inner braces pass an
  // empty one and all totals start at zero.
  TotalRewardsValues _totalRewardsValues{{}};
  // Empty when the config had no factors; Refill then shows zeros instead of amounts.
  std::optional<Factors> _premiumKoefs;

  COMPONENT(BattleResultsResultsTab, engine::Component)
  FIELDS(_resultLabel, _topPanel, _leftPanel, _middlePanel, _rightPanel)
  METHODS(OnBuyPremiumBtnClicked)
};

// What an advert would add.
class BattleResultRewardX2Tab : public engine::Component {
 public:
  // Money, gold and keys are what the totals call VCur, RCur and PCur. Gold comes before keys
  // here, unlike in Amounts, and since all are floats the compiler won't catch a mix-up.
  void Fill(float exp, float money, float gold, float keys, float scur);

 private:
  engine::Ref<engine::Object> _xpObj, _vcurObj, _rcurObj, _pcurObj, _scurObj;
  engine::Ref<engine::Label> _xpLabel, _vcurLabel, _rcurLabel, _pcurLabel, _scurLabel;

  COMPONENT(BattleResultRewardX2Tab, engine::Component)
  FIELDS(_xpObj, _vcurObj, _rcurObj, _pcurObj, _scurObj, _xpLabel, _vcurLabel, _rcurLabel, _pcurLabel, _scurLabel)
};

// The new amounts, with the old ones struck through.
class BattleResultRewardX2Tab_Total : public BattleResultRewardX2Tab {
 public:
  // Takes the amounts before multiplication and applies koef itself, so the caller must not double
  // them first. It hides the Fill of the base instead of overriding it: a call through a base
  // reference would leave the old values unwritten.
  void Fill(float exp, float money, float gold, float keys, float scur, float koef);

 private:
  static void FillOldValue(engine::Label& label, float value);

  engine::Ref<engine::Label> _xpLabelOld, _vcurLabelOld, _rcurLabelOld, _pcurLabelOld, _scurLabelOld;

  COMPONENT(BattleResultRewardX2Tab_Total, BattleResultRewardX2Tab)
  FIELDS(_xpLabelOld, _vcurLabelOld, _rcurLabelOld, _pcurLabelOld, _scurLabelOld)
};

// Two columns of amounts, with premium and without; the one that doesn't hold is dimmed.
// The game itself doesn't use it.
class PremiumStateController : public engine::Component {
 public:
  void ChangePremiumState(bool state);
  void SetData(int noPremMoney, int premMoney, int noPremExp, int premExp);

 private:
  using Labels = std::vector<engine::Ref<engine::Label>>;

  // Opacity of the column that doesn't apply, where 1 is fully visible.
  float inactiveAlpha = 0.4f;
  engine::Ref<engine::Widget> _premiumWidget, _nonPremiumWidget;
  engine::Ref<engine::Object> _premiumState, _nonPremiumState;
  // Lists, because one amount may appear in several places; an empty list is simply skipped.
  Labels _noPremExpLabels, _noPremiumMoneyLabels, _premExpLabels, _premMoneyLabels;

  COMPONENT(PremiumStateController, engine::Component)
  FIELDS(inactiveAlpha, _premiumWidget, _nonPremiumWidget, _premiumState, _nonPremiumState, _noPremExpLabels,
         _noPremiumMoneyLabels, _premExpLabels, _premMoneyLabels)
};

}  // namespace GameUI::Popups

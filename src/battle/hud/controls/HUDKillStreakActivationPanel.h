#pragma once

#include <array>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "battle/hud/BaseHUDObject.h"
#include "data/catalogue/ItemTypes.h"
#include "engine/math/Colour.h"

namespace Battle::Killstreaks {
class BattleKillstreakBase;
class BattleKillstreaksManager;
}  // namespace Battle::Killstreaks

namespace GameUI::Battle::HUD {

class HUDPartVisibilityCtrl;
class HUDToastMessagePanel;

// The buttons of the kit's two killstreaks, and the points that pay for them. While one runs, it hides the parts of the
// HUD that are of no use with it.
class HUDKillStreakActivationPanel : public BaseHUDObject {
 public:
  using Killstreak = ::Battle::Killstreaks::BattleKillstreakBase;
  using Manager = ::Battle::Killstreaks::BattleKillstreaksManager;

  // Again for each new kit.
  void Init(const std::shared_ptr<Manager>& ksMngr, const engine::Ref<FirstLookBattlePlayer>& localPlayer,
            const std::shared_ptr<BaseGameMode>& gameMode);
  void FillKillStreaks();
  void FillPointsCount();
  // Announces those that the new score pays for.
  void UpdateKillStreaksReadyStates(int oldScoreValue);
  void ResetView();
  // After all parts were shown again.
  void HidePartsOfRunning();

  void OnKillStreak_1_BtnClicked();
  void OnKillStreak_2_BtnClicked();

  // ---- the local player's killstreaks
  void OnKillStreakHasBeenLaunched(const Killstreak& ks);
  void OnKillStreakHasBeenCancelled(const Killstreak& ks);
  void OnKillStreakHasBeenActivated(const Killstreak& ks);
  void OnKillStreakHasBeenFinished(const Killstreak& ks);

  // ---- those of others
  void OnTeammateUsingRadar();
  void OnTeammateUsingAntiRadar();
  void OnEnemyUsingRadar();
  void OnEnemyUsingAntiRadar();

 protected:
  void OnPhysicsStep() override;

 private:
  using KillstreakPtr = std::shared_ptr<Killstreak>;

  struct Readiness {
    float ScoreProgress = 0;
    bool IsInUse = false;  // it runs, or as many as may
    bool IsInCooldown = false;

    bool IsPaid() const { return ScoreProgress >= 1 && !IsInCooldown; }
    bool IsReady() const { return IsPaid() && !IsInUse; }
  };

  struct ViewData {
    void UpdateStateView(const Killstreak& ks, const Readiness& readiness) const;

    engine::Ref<engine::Object> _mainPanelGO;
    engine::Ref<engine::Widget> _notEmptyMainWidget;
    engine::Ref<engine::SpriteWidget> _tex;
    engine::Colour _readyTextureTint{1, 0.9215686f, 0.0156863f};
    engine::Colour _notReadyTextureTint{0.5f, 0.5f, 0.5f};
    engine::Colour _readyProgressBarTint{1, 0.9215686f, 0.0156863f};
    engine::Colour _notReadyProgressBarTint{0.5f, 0.5f, 0.5f};
    engine::Ref<engine::SpriteWidget> _borderSprite;
    std::string _readyBorderSpriteName = "BgKillstreakSelected";
    std::string _notReadyBorderSpriteName = "BgKillstreak";
    engine::Ref<engine::SpriteWidget> _progressBarSprite;
    engine::Ref<engine::Label> _neededPointsLabel;
    engine::Ref<engine::Object> _cooldownPanel;
    engine::Ref<engine::Label> _cooldownTimeLabel;
    engine::Ref<engine::Object> _isBusyByUsageCountTextPanel;
    FIELDS(_mainPanelGO, _notEmptyMainWidget, _tex, _readyTextureTint, _notReadyTextureTint, _readyProgressBarTint,
           _notReadyProgressBarTint, _borderSprite, _readyBorderSpriteName, _notReadyBorderSpriteName,
           _progressBarSprite, _neededPointsLabel, _cooldownPanel, _cooldownTimeLabel, _isBusyByUsageCountTextPanel)
  };

  struct HUDItemsToDisable {
    KillStreakType _ksType = KillStreakType::None;
    std::vector<engine::Ref<HUDPartVisibilityCtrl>> _objs;
    FIELDS(_ksType, _objs)
  };

  Readiness ReadinessOf(const KillstreakPtr& ks) const;
  void Launch(int slot, const KillstreakPtr& ks);
  // Why one that is paid can't be launched now; empty when it can.
  std::string ReasonToWait(const Killstreak& ks) const;
  // The player's own that must end first, or none.
  KillstreakPtr ObstacleTo(const Killstreak& ks) const;
  void FillKillStreakView(const KillstreakPtr& ks, const ViewData& view) const;
  void HidePartsFor(KillStreakType type);
  void RestorePartsFor(KillStreakType type);
  bool IsHiddenByAny(const engine::Ref<HUDPartVisibilityCtrl>& part) const;

  engine::Ref<engine::Label> _currentPointsCountLabel;
  ViewData _ks_1_view;
  ViewData _ks_2_view;
  engine::Ref<HUDToastMessagePanel> _toastMsgPanelView;
  std::vector<HUDItemsToDisable> _hudItemsToDisable;

  std::shared_ptr<Manager> _ksMngr;
  engine::Ref<FirstLookBattlePlayer> _localPlayer;
  std::shared_ptr<BaseGameMode> _gameMode;
  KillstreakPtr _ks_1;
  KillstreakPtr _ks_2;
  std::set<KillStreakType> _hidingTypes;  // whose parts are hidden now

  COMPONENT(HUDKillStreakActivationPanel, BaseHUDObject)
  FIELDS(_currentPointsCountLabel, _ks_1_view, _ks_2_view, _toastMsgPanelView, _hudItemsToDisable)
  METHODS(OnKillStreak_1_BtnClicked, OnKillStreak_2_BtnClicked)
};

}  // namespace GameUI::Battle::HUD

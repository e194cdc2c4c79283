/*
 * Declares the piece that ties the bomb mode to the HUD. Init is the one public entry point;
 * everything after it is reached through private handlers, which take either the seconds of a
 * state or the actor and place of a bomb event. The planting and defusing handlers have matching
 * shapes, so the shared action methods tell them apart by a flag.
 */
#pragma once

#include <memory>

#include "battle/hud/HUDBuilders.h"
#include "battle/hud/modes/HUDGameModeExtensions.h"

// Declared without its values, which is enough to pass it by value: a scoped enum has int beneath
// it unless told otherwise.
enum class BattleSoundEventType;

namespace GameLogic::GameMods::Bomb {
class BombGameMode;
}

namespace GameUI::Battle {
class HUDManager;
}

namespace GameUI::Battle::HUD {

// The rounds of the bomb mode, and the bomb's buttons, markers and sounds.
class HUDBombModeExtension : public HUDBaseGameModeExtension {
 public:
  // The HUD owns the extension.
  void Init(HUDManager& hud, BattleManager& battleMngr, const engine::Ref<engine::UIRoot>& uiRoot,
            const Builders::BombHUDBuilder& parts);

 private:
  using Place = const engine::Vec3&;

  void Subscribe();
  void CatchUp();
  void FollowProgress();
  void OnProgressUpdate(float progress);

  // ---- the states; each with its seconds
  void OnWaitForPlayers(int seconds);
  void OnWeaponSetup(int seconds);
  void OnBombPlacement(int seconds);
  void OnChangeTeam(int seconds);
  void OnEndRound(BattleTeam winnerTeam, bool swapRound);

  // ---- the bomb
  void OnPickUp(int actorID, Place place);
  void OnDrop(int actorID, Place place);
  void OnZoneIn(int actorID, Place place);
  void OnZoneOut(int actorID, Place place);
  void OnStartPlant(int actorID, Place place);
  void OnInterruptPlant(int actorID, Place place);
  void OnCompletePlant(int actorID, Place place);
  void OnStartDefuse(int actorID, Place place);
  void OnInterruptDefuse(int actorID, Place place);
  void OnCompleteDefuse(int actorID, Place place);

  // True stands for planting and false for defusing, so one body can serve both pairs of handlers.
  void StartAction(int actorID, bool planting);
  void InterruptAction(int actorID, bool planting);
  void CompleteAction(int actorID, BattleSoundEventType sound);
  void ShowButton(bool planting);
  void ShowPartsAgain();
  bool IsLocal(int actorID) const;
  bool LocalPlayerPlants() const;
  BattlePlayerRef PlayerOf(int actorID) const;

  // A plain pointer, because the HUD owns this object and an owning reference back would form a
  // cycle.
  HUDManager* _hud = nullptr;
  engine::Ref<BattleManager> _battleMngr;
  // Shared, so the mode stays alive for as long as this pointer holds it.
  std::shared_ptr<GameLogic::GameMods::Bomb::BombGameMode> _gm;
  engine::Ref<FirstLookBattlePlayer> _localPlayer;
  engine::Ref<engine::UIRoot> _root;
  engine::Ref<HUDWarmupMessage> _warmupMsg;
  engine::Ref<HUDWinnerTeamMsgPanel> _winnerTeamMsg;
  engine::Ref<HUDDroppedBombPointer> _droppedBombPointer;
  bool _isLocalPlayerInZone = false;
};

}  // namespace GameUI::Battle::HUD

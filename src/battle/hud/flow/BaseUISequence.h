#pragma once

#include "battle/hud/BattleTypes.h"
#include "engine/core/Event.h"

namespace GameUI::Battle::UISequences {

// Decides which popup a battle shows, and when its HUD.
class BaseUISequence : public engine::EventTarget {
 public:
  explicit BaseUISequence(BattleManager& battleMngr) : _battleMngr(&battleMngr) {}
  virtual ~BaseUISequence() = default;

  virtual void Init() = 0;
  virtual void Clean() = 0;
  virtual int GetSecondsTillCanSpawn() const = 0;
  virtual int GetSecondsTillAutoSpawn() const = 0;
  virtual bool CanSpawn() const = 0;

  int OpenedWindowsCount() const { return _openedWindowsCount; }
  int OpenedPopupsCount() const { return _openedPopupsCount; }

 protected:
  BattleManager* _battleMngr;
  int _openedWindowsCount = 0;
  int _openedPopupsCount = 0;
};

}  // namespace GameUI::Battle::UISequences

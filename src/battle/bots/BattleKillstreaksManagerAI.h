#pragma once

#include "battle/units/killstreaks/BattleKillstreaksManager.h"

class BattleNetworkManagerAI;

namespace Battle::Killstreaks {

// That of a room with bots: those of this client go through the same cycle as the local player, and are shown as any
// remote one.
class BattleKillstreaksManagerAI : public BattleKillstreaksManager {
 public:
  // Throws for the link of a room without bots.
  void InitLocalPlayer(BattleNetworkManager& battleNetMngr, const PlayerRef& localPlayer) override;

  bool TryLaunchByBot(const RemoteRef& bot, std::uint8_t slot);
  void LaunchByBot(const RemoteRef& bot, std::uint8_t slot);
  bool TryActivateByBot(const RemoteRef& bot, std::uint8_t slot, const std::optional<engine::Vec3>& position,
                        const std::optional<engine::Vec3>& rotation);
  void ActivateByBot(const RemoteRef& bot, std::uint8_t slot, std::optional<int> timeOfFinishingMSec);
  bool TryFinishByBot(const RemoteRef& bot, std::uint8_t slot);
  bool TryFinishByTypeByBot(const RemoteRef& bot, KillStreakType type);
  void FinishByBot(const RemoteRef& bot, KillStreakType type);
  // It has been passed to this client, which has seen it spend points but never earn one, and can't end its launch.
  void TakeOverBot(const RemoteRef& bot);

 private:
  BattleNetworkManagerAI* _battleNetMngrAI = nullptr;
};

}  // namespace Battle::Killstreaks

#pragma once

#include <vector>

#include "foundation/ComponentSingleton.h"
#include "network/realtime/INetworkController.h"
#include "network/realtime/battle/Codes.h"

class BattleServerConnectionController;
class BattleServersManager;
class ClanNetworkManager;
class GMNetworkManager;
class ServersErrorsHandler;
class SocialNetworkManager;
class SquadInvitationManager;

// Owns the managers of all realtime links. They are made once; the first menu connects them, and again the first menu
// after each restart of the game.
class ConnectionManager : public ComponentSingleton<ConnectionManager> {
 public:
  static ::GMNetworkManager& GMNetworkManager() { return *Instance()._gmNetworkManager; }
  static ::ClanNetworkManager& ClanNetworkManager() { return *Instance()._clanNetworkManager; }
  static ::SocialNetworkManager& SocialNetworkManager() { return *Instance()._socialNetworkManager; }
  static ::SquadInvitationManager& SquadInvitationManager() { return *Instance()._squadInvitationManager; }
  static ::BattleServersManager& BattleServersManager() { return *Instance()._battleServersManager; }
  static ::BattleServerConnectionController& BattleServerConnectionController() {
    return *Instance()._battleServerConnectionController;
  }
  static ServersErrorsHandler& ErrorsHandler() { return *Instance()._errorsHandler; }
  // What a battle server holds against the player.
  static void ProcessBattleNotificationEvent(Vexil::Network::Nexar::Battle::NotificationType type);

  void InitializeSingleton() override;
  // Connects when a restart is due; else it does nothing.
  void Restart();
  // A restart is due.
  void SetRestart() { _needRestart = true; }
  // Ends all links until the next restart.
  void Disponse();

 protected:
  void OnAfterFrame() override;
  void OnQuit() override;

 private:
  // On the same object. They are restarted and disposed of in the order of adding.
  template <class T>
  engine::Ref<T> AddManager();
  void Connect();

  std::vector<engine::Ref<INetworkController>> _managers;
  engine::Ref<::GMNetworkManager> _gmNetworkManager;
  engine::Ref<::ClanNetworkManager> _clanNetworkManager;
  engine::Ref<::SocialNetworkManager> _socialNetworkManager;
  engine::Ref<::SquadInvitationManager> _squadInvitationManager;
  engine::Ref<::BattleServersManager> _battleServersManager;
  engine::Ref<::BattleServerConnectionController> _battleServerConnectionController;
  std::shared_ptr<ServersErrorsHandler> _errorsHandler;
  bool _needRestart = true;

  COMPONENT(ConnectionManager, engine::Component)
  FIELDS()
};

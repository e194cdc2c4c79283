#pragma once

#include <any>
#include <optional>

#include "boot/loading/Ping.h"
#include "engine/core/Component.h"

namespace GameUI::Popups {
class GameErrorPopup;
}

namespace Vexil::FirstLoading::LoadManager {

// Looks for the internet, and tells the player when there is none. It checks again when he has read that, and when he
// comes back to the game. It goes with its scene.
class CheckInternetLoadManagerHelper : public engine::Component {
 public:
  // Seconds from the start of a ping until nobody counts as reached.
  static constexpr float LONGEST_PING = 4;

  engine::Event<> OnAvailableInternet;

  // In place of the one before.
  static engine::Ref<CheckInternetLoadManagerHelper> Create();
  static bool HasInstance() { return static_cast<bool>(_existingHelper); }

  void StartCheckInternetRoutine();
  void CleanAndDestroy();

 protected:
  void OnFrame() override;
  void OnPaused(bool isPaused) override;

 private:
  engine::Routine CheckInternetConnection();
  void StartCheckingPing();
  void InternetAvailable();
  void InternetIsNotAvailable();
  void ErrorPopupOnClick(const std::string& result, const std::any& data);

  inline static engine::Ref<CheckInternetLoadManagerHelper> _existingHelper;
  inline static int _helpersCount = 0;

  engine::RoutineHandle _checkInetRoutine;
  std::optional<Network::Ping> _ping;
  float _pingStartTime = 0;  // real time
  // While it is open.
  engine::Ref<GameUI::Popups::GameErrorPopup> _errorPopup;

  COMPONENT(CheckInternetLoadManagerHelper, engine::Component)
  FIELDS()
};

}  // namespace Vexil::FirstLoading::LoadManager

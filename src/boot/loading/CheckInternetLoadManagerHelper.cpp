/*
 * Finds out whether the device is online and calls OnAvailableInternet when it is. A routine asks
 * for the reported reachability; if that says none, a ping starts, which OnFrame polls until it
 * answers or LONGEST_PING has passed. A timeout opens a popup, and closing it or coming back to
 * the game starts the check from the beginning.
 */
#include "boot/loading/CheckInternetLoadManagerHelper.h"

#include "data/ErrorInfo.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/text/Format.h"
#include "network/web/Deployment.h"
#include "ui/framework/popups/GameErrorPopup.h"
#include "ui/framework/popups/PopupManager.h"

namespace Vexil::FirstLoading::LoadManager {

REGISTER(CheckInternetLoadManagerHelper)

using engine::Log;
using engine::Time;

engine::Ref<CheckInternetLoadManagerHelper> CheckInternetLoadManagerHelper::Create() {
  if (_existingHelper) {
    _existingHelper->CleanAndDestroy();
  }
  const engine::Ref<engine::Object> object =
      engine::Object::Create(Format("CheckInternetLoadManagerHelper_({0})", _helpersCount++));
  _existingHelper = object->Add<CheckInternetLoadManagerHelper>();
  Log::Info(Format("[CheckInternetLoadManagerHelper.Create] {0} has been created!", object->Name()));
  return _existingHelper;
}

void CheckInternetLoadManagerHelper::CleanAndDestroy() {
  _ping.reset();
  OnAvailableInternet.Clear();
  Owner().SetActive(false);
  engine::Destroy(engine::Ref<engine::Managed>(Owner()));
}

void CheckInternetLoadManagerHelper::StartCheckInternetRoutine() {
  // OnFrame would go on polling a ping of the last check, and its timeout could open the popup in
  // the middle of the new one.
  _ping.reset();
  StopRoutine(_checkInetRoutine);
  _checkInetRoutine = StartRoutine(CheckInternetConnection());
}

engine::Routine CheckInternetLoadManagerHelper::CheckInternetConnection() {
  co_await engine::EndOfFrame();
  if (engine::Network::Instance().Reaches() != engine::Reachability::None) {
    InternetAvailable();
  } else {
    Log::Error("[CheckInternetLoadManagerHelper.CheckInternetConnection] The device has no network");
    StartCheckingPing();
  }
}

// The device may be wrong about its network.
void CheckInternetLoadManagerHelper::StartCheckingPing() {
  _pingStartTime = Time::RealNow();
  _ping.emplace(Deployment::Current().PingAddresses);
}

void CheckInternetLoadManagerHelper::OnFrame() {
  if (!_ping) {
    return;
  }
  // The answer is asked for before the clock, so one that arrives in the very frame of the timeout
  // still counts. A ping started at 10.0 is given up in the first frame at 14.0 or later.
  if (_ping->IsDone()) {
    InternetAvailable();
  } else if (Time::RealNow() - _pingStartTime >= LONGEST_PING) {
    InternetIsNotAvailable();
  }
}

void CheckInternetLoadManagerHelper::InternetAvailable() {
  // Without a ping OnFrame returns early, so the same answer isn't reported again in the next
  // frame.
  _ping.reset();
  if (_errorPopup) {
    _errorPopup->OnPopupClosed.Remove(this, &CheckInternetLoadManagerHelper::ErrorPopupOnClick);
    GameUI::PopupManager::Instance()->DestroyPopup(_errorPopup);
  }
  OnAvailableInternet();
}

void CheckInternetLoadManagerHelper::InternetIsNotAvailable() {
  _ping.reset();
  Log::Info("No Internet :(");
  // A check after a resume may fail while the popup is still open; that one stays, and no second
  // is put over it.
  if (_errorPopup) {
    return;
  }
  _errorPopup = GameUI::PopupManager::Instance()->ShowErrorPopup();
  const std::string term = ErrorInfoHelper::GetLocalizationTerm(ErrorInfo::CODE::NO_NETWORK_CONNECTION);
  _errorPopup->FillWithLocalization("ErrorsInfoTitles/" + term, "ErrorsInfoDescr/" + term,
                                    "ErrorsInfoMainButton/" + term, false);
  _errorPopup->AddDestroyEventListener(this, &CheckInternetLoadManagerHelper::ErrorPopupOnClick);
}

void CheckInternetLoadManagerHelper::ErrorPopupOnClick(const std::string&, const std::any&) {
  // Emptied before the new check, whose failure would otherwise find a popup here and show none.
  _errorPopup = nullptr;
  StartCheckInternetRoutine();
}

void CheckInternetLoadManagerHelper::OnPaused(bool isPaused) {
  if (!isPaused) {
    StartCheckInternetRoutine();
  }
}

}  // namespace Vexil::FirstLoading::LoadManager

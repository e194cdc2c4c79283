/*
 * Holds the loading queue at this step until the helper, a component on an object of its own,
 * reports a connection; then the helper is torn down and the step completes.
 */
#include "boot/loading/CheckInternetLoadManager.h"

#include "boot/loading/CheckInternetLoadManagerHelper.h"

namespace Vexil::FirstLoading::LoadManager {

CheckInternetLoadManager::CheckInternetLoadManager()
    : BaseLoadManager(LoadManagerType::CheckInternet), _helper(CheckInternetLoadManagerHelper::Create()) {}

void CheckInternetLoadManager::OnLoad() {
  _helper->OnAvailableInternet.Set(this, &CheckInternetLoadManager::OnAvailableInternet);
  _helper->StartCheckInternetRoutine();
}

void CheckInternetLoadManager::OnAvailableInternet() {
  _helper->CleanAndDestroy();
  Complete();
}

}  // namespace Vexil::FirstLoading::LoadManager

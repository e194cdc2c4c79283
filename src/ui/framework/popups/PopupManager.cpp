/*
 * Keeps a queue of open popups for each priority, the last entry being the top one, and keeps the
 * screen in step with the queues. Opening clones a template, counts what it claims of the shared
 * background and blur, and puts it into its layer and queue. Closing takes it out of the queue
 * first, then tells the listeners, then enables the one that is now on top. Both recompute from
 * the queues which layer is active and whether the windows are blocked, so a queue has to change
 * before that.
 */
#include "ui/framework/popups/PopupManager.h"

#include <algorithm>
#include <array>
#include <mutex>

#include "engine/assets/Assets.h"
#include "engine/core/Log.h"
#include "engine/render/Camera.h"
#include "engine/scenes/Scenes.h"
#include "engine/ui/Touch.h"
#include "engine/ui/Widget.h"
#include "foundation/ExceptionAnalytic.h"
#include "foundation/Utils.h"
#include "ui/framework/popups/PopupLayer.h"
#include "ui/framework/windows/WindowsManager.h"

namespace GameUI {

REGISTER(PopupManager)

namespace {

constexpr const char* TEMPLATE = "Gui/Prefabs/Other/UIRoot_Popups";
constexpr const char* POPUPS = "Gui/Prefabs/Popups/";

// Recursive, as the same thread may lock it again while Instance() loads and clones under it.
std::recursive_mutex instanceLock;
engine::Ref<PopupManager> instance;

engine::Ref<PopupInfo> FindOfType(const std::vector<engine::Ref<PopupInfo>>& queue, PopupType type) {
  const auto found = std::find_if(queue.begin(), queue.end(),
                                  [type](const engine::Ref<PopupInfo>& popup) { return popup->CurrentType() == type; });
  return found == queue.end() ? nullptr : *found;
}

// What only keeps him waiting brings nothing new, and uncovers the button that he has tapped. And who sees the battle
// behind a popup taps on and on to get back into it.
void IgnoreSecondTap(const PopupInfo& popup) {
  if (popup.CurrentType() != PopupType::WaitingPopup && popup.UseBackground()) {
    engine::Touches::IgnoreSecondTap();
  }
}

}  // namespace

// ---- the one instance

engine::Ref<PopupManager> PopupManager::Instance() {
  const std::scoped_lock lock(instanceLock);
  if (!instance) {
    if (const engine::Ref<PopupManager> source = engine::Assets::Load<PopupManager>(TEMPLATE)) {
      instance = engine::Clone(source);
      instance->Owner().KeepAcrossScenes();
    } else {
      // The instance stays empty here, so each later call tries to load the template and reports
      // again.
      ExceptionAnalytic::Instance().AddException("[PopupManager] Cant find PopupManager at {0}", TEMPLATE);
    }
  }
  return instance;
}

bool PopupManager::HasInstance() {
  const std::scoped_lock lock(instanceLock);
  return static_cast<bool>(instance);
}

void PopupManager::OnCreated() {
  engine::Component::OnCreated();
  engine::Scenes::OnLoaded().Add(this, &PopupManager::OnSceneLoaded);
  engine::Scenes::OnUnloaded().Add(this, &PopupManager::OnSceneUnloaded);
  StartRoutine(StartUp());
}

// The panels know the screen only after the first frames.
engine::Routine PopupManager::StartUp() {
  co_await engine::NextFrame();
  _lowLayer->PrepareAnchorsToUse();
  _normalLayer->PrepareAnchorsToUse();
  _criticalLayer->PrepareAnchorsToUse();
  co_await engine::NextFrame();
  // Switches off the layers that hold nothing, after their panels were laid out.
  UpdateLayers();
}

// ---- opening

engine::Ref<PopupInfo> PopupManager::ShowPopup(PopupType type, PopupPriority priority, bool canHaveDublicate) {
  if (!canHaveDublicate) {
    if (const engine::Ref<PopupInfo> open = GetPopupIfItContained(type)) {
      UpdateLayers();
      // The open one keeps its layer, whatever priority was asked for.
      return open;
    }
  }
  const engine::Ref<PopupInfo> source = FindTemplate(type);
  if (!source) {
    return {};
  }
  // What lies below is hidden only now: without the new popup, the player would stand before an empty, blocked screen.
  const engine::Ref<PopupInfo> below = GetCurrentPopup(priority);
  // Without duplicates, the same type can get here in the low layer only, which the look-up above
  // leaves out. That popup then stays enabled under the new one.
  if (below && (canHaveDublicate || below->CurrentType() != type)) {
    below->Disable();
  }
  return Open(source, priority, false);
}

engine::Ref<PopupInfo> PopupManager::ShowPopupBehind(PopupType type) {
  const engine::Ref<PopupInfo> source = FindTemplate(type);
  return source ? Open(source, PopupPriority::Low, !_lowPopupsQueue.empty()) : nullptr;
}

engine::Ref<PopupInfo> PopupManager::Open(const engine::Ref<PopupInfo>& source, PopupPriority priority, bool isBehind) {
  // It comes to life under the root, not in a scene that may be about to close.
  const engine::Ref<PopupInfo> popup = engine::Clone(source, engine::Ref<engine::Object>(Owner()));
  Claim(*popup, 1);
  // Sets the popup's priority, by which DestroyPopup() finds the queue to take it from.
  GetLayer(priority)->AddPopup(*popup);
  Queue& queue = QueueOf(priority);
  // Behind means just below the top one: with A and B open and B in view, the queue becomes A,
  // new, B, and the new one is enabled when B closes. This needs an entry to stand behind, so
  // ShowPopupBehind() asks for it only when the low queue isn't empty.
  queue.insert(queue.end() - (isBehind ? 1 : 0), popup);
  if (isBehind) {
    popup->Disable();
  } else {
    IgnoreSecondTap(*popup);
  }
  UpdateSharedState();
  UpdateLayers();
  // Listeners hear of the popup before its opener can fill it, since the opener gets it only when
  // this returns.
  OnPopupOpen(*popup);
  return popup;
}

engine::Ref<PopupInfo> PopupManager::FindTemplate(PopupType type) const {
  // The templates held here spare a load; the first one of the type is taken.
  for (const engine::Ref<PopupInfo>& popup : _popups) {
    if (popup && popup->CurrentType() == type) {
      return popup;
    }
  }
  // For PromptPopup this gives "Gui/Prefabs/Popups/PromptPopup".
  const std::string path = POPUPS + NameOf(type);
  const engine::Ref<PopupInfo> popup = engine::Assets::Load<PopupInfo>(path);
  if (!popup) {
    engine::Log::Error(Format("[PopupManager.GetPopupPrefab] Popup prefab with type {0} does not exist. Path={1}",
                              NameOf(type), path));
  }
  return popup;
}

// ---- closing

namespace {

// Runs what a popup or its listeners do; a failure is reported and answers false.
template <class F>
bool Attempt(const PopupInfo& popup, F&& step) {
  const auto report = [&popup](const std::string& message, const std::string& stack) {
    ExceptionAnalytic::Instance().AddException("Type:{0} ex:{1} st:{2}", NameOf(popup.CurrentType()), message, stack);
  };
  try {
    step();
    return true;
  } catch (const engine::Error& error) {
    report(error.Message(), error.StackTrace());
  } catch (const std::exception& error) {
    report(error.what(), "");
  }
  return false;
}

}  // namespace

bool PopupManager::DestroyPopup(const engine::Ref<PopupInfo>& info, const std::any& data) {
  if (!info) {
    return false;
  }
  PopupInfo& popup = *info;  // lasts until the end of the frame, whatever the listeners do
  const PopupPriority priority = popup.Priority();
  // Leaving the queue comes first, so that closing twice does nothing: when a listener calls
  // Destroy() on the same popup, it isn't found here any more, and the listeners aren't called
  // again.
  if (std::erase(QueueOf(priority), &popup) == 0) {
    return false;
  }
  // Has to be read before Disable(), after which the popup no longer counts as active.
  const bool wasInView = popup.Owner().ActiveInHierarchy();
  // The popup goes and the screen is free again, also when somebody fails.
  const bool isReported = Attempt(popup, [&] {
    popup.StopAllRoutines();
    popup.Disable();
    popup.ReportClosed(data);
  });
  engine::Destroy(engine::Ref<engine::Managed>(popup.Owner()));
  // Gives back what Open() claimed. It stands outside the attempt, because a count that isn't
  // lowered would keep the background or the blur on.
  Claim(popup, -1);
  UpdateSharedState();
  const bool isAnnounced = Attempt(popup, [&] { OnPopupClose(popup); });
  // Looked up only after the listeners ran, as they may have opened or closed popups in this
  // layer.
  if (const engine::Ref<PopupInfo> next = GetCurrentPopup(priority)) {
    next->Enable();
  }
  UpdateLayers();
  // Can be true only when no popup is left open in any layer, so it has to be asked after the
  // queue has changed.
  if (WouldCoverFight()) {
    engine::Touches::HearSecondTap();  // the same finger aims and fires at once
  } else if (wasInView) {
    IgnoreSecondTap(popup);
  }
  return isReported && isAnnounced;
}

void PopupManager::DestroyAllPopupsInAllLayers() {
  DestroyAll({PopupPriority::Low, PopupPriority::Normal, PopupPriority::Critical});
}

void PopupManager::DestroyAllPopupsInAllLayer(PopupPriority layer) {
  DestroyAll({layer});
}

void PopupManager::DestroyAll(const std::vector<PopupPriority>& layers) {
  // Who hears of a closed popup may open the next one. That closes too, but nobody can keep this going for ever.
  constexpr int MOST_ROUNDS = 8;
  bool isAnyOpen = true;
  for (int round = 0; isAnyOpen && round < MOST_ROUNDS; ++round) {
    // A round that finds all queues empty ends the loop. If closing A makes a listener open B, the
    // first round closes A, the second closes B, and the third finds nothing. What is still open
    // after the last permitted round stays open.
    isAnyOpen = false;
    for (const PopupPriority layer : layers) {
      // A copy, because DestroyPopup() erases from the queue itself. For an entry that a listener
      // has closed meanwhile it just answers false.
      const Queue open = QueueOf(layer);
      for (auto popup = open.rbegin(); popup != open.rend(); ++popup) {
        DestroyPopup(*popup);
        isAnyOpen = true;
      }
    }
  }
}

// ---- look-ups

PopupManager::Queue& PopupManager::QueueOf(PopupPriority layer) {
  // Whatever is neither Low nor Critical counts as Normal. GetLayer() decides in the same way, so
  // that a popup's queue and its layer belong together.
  return layer == PopupPriority::Low        ? _lowPopupsQueue
         : layer == PopupPriority::Critical ? _criticalPopupsQueue
                                            : _normalPopupsQueue;
}

const PopupManager::Queue& PopupManager::GetQueue(PopupPriority layer) const {
  // QueueOf() changes nothing itself, and the result is const again, so callers get no way to
  // write to the queue.
  return const_cast<PopupManager*>(this)->QueueOf(layer);
}

engine::Ref<PopupInfo> PopupManager::GetCurrentPopup(PopupPriority layer) const {
  const Queue& queue = GetQueue(layer);
  return queue.empty() ? nullptr : queue.back();
}

engine::Ref<PopupLayer> PopupManager::GetLayer(PopupPriority layer) const {
  return layer == PopupPriority::Low ? _lowLayer : layer == PopupPriority::Critical ? _criticalLayer : _normalLayer;
}

bool PopupManager::IsAnyPopupOpen() const {
  return !_lowPopupsQueue.empty() || !_normalPopupsQueue.empty() || !_criticalPopupsQueue.empty();
}

bool PopupManager::IsAnyPopupShown() const {
  using enum PopupPriority;
  // Asking the top one of each layer is enough, since those beneath it are disabled when it opens.
  return std::ranges::any_of(std::array{Low, Normal, Critical}, [this](PopupPriority layer) {
    const engine::Ref<PopupInfo> popup = GetCurrentPopup(layer);
    return popup && popup->Owner().ActiveInHierarchy();
  });
}

engine::Ref<PopupInfo> PopupManager::GetPopupIfItContained(PopupType type) const {
  const engine::Ref<PopupInfo> popup = FindOfType(_normalPopupsQueue, type);
  // When both layers hold the type, the one in the normal layer is returned, although the critical
  // layer is the one in view.
  return popup ? popup : FindOfType(_criticalPopupsQueue, type);
}

std::vector<engine::Ref<PopupInfo>> PopupManager::GetPopups() const {
  Queue result = _normalPopupsQueue;
  result.insert(result.end(), _criticalPopupsQueue.begin(), _criticalPopupsQueue.end());
  return result;
}

// ---- what the popups share

void PopupManager::Claim(const PopupInfo& popup, int change) {
  if (popup.UseBlur()) {
    _blurUsageCount += change;
    UpdateBlur();
  }
  if (popup.UseBackground()) {
    // Counted, because popups share one background: with two that use it the count is 2, closing
    // one leaves 1 and it stays on, closing the other gives 0 and it goes off.
    _backgroundUsageCount += change;
    Vexil::Utils::ChangeComponentEnableState(_backgroundTextureWidget, _backgroundUsageCount > 0);
  }
}

void PopupManager::UpdateBlur() {
  // Without _enableBlur the list is never filled and nothing happens here, while the count still
  // follows the popups.
  for (const engine::Ref<engine::BlurEffect>& blur : _blurComps) {
    Vexil::Utils::ChangeComponentEnableState(blur, _blurUsageCount > 0);
  }
}

void PopupManager::UpdateSharedState() {
  const bool isOpen = IsAnyPopupOpen();
  if (const engine::Ref<WindowsManager> windows = WindowsManager::Instance()) {
    windows->Block(isOpen);
  }
  Vexil::Utils::ChangeComponentEnableState(_camera, isOpen);
}

void PopupManager::UpdateLayers() {
  const bool isCritical = !_criticalPopupsQueue.empty();
  const bool isNormal = !_normalPopupsQueue.empty();
  // With a popup in the low layer and one in the critical layer, only the critical layer is
  // active. The low popup itself stays enabled, so it is back in view as soon as its layer is.
  _lowLayer->SetState(!_lowPopupsQueue.empty() && !isNormal && !isCritical);
  _normalLayer->SetState(isNormal && !isCritical);
  _criticalLayer->SetState(isCritical);
}

void PopupManager::SetLayersParentActiveState(bool active) {
  Vexil::Utils::ChangeGameObjectActiveState(_layersParent, active);
}

void PopupManager::OnSceneLoaded(engine::Scene&, engine::LoadMode) {
  UpdateSharedState();  // a popup may be open before the scene's windows are there
  if (_enableBlur) {
    // Gathered anew with each loaded scene. UpdateBlur() then brings the new effects in line with
    // popups that were open before.
    _blurComps = engine::Object::FindAll<engine::BlurEffect>(true);
    UpdateBlur();
  }
}

void PopupManager::OnSceneUnloaded(engine::Scene&) {
  DestroyAllPopupsInAllLayers();
}

}  // namespace GameUI

#pragma once

#include <any>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "data/ErrorInfo.h"
#include "data/catalogue/ShopCost.h"
#include "ui/framework/popups/PopupInfo.h"

class BaseUpgrade;
class JexItem;
namespace ClansLogic {
struct Clan;
}
namespace engine {
class BlurEffect;
class Camera;
class Scene;
class Widget;
enum class LoadMode;
}  // namespace engine

namespace GameUI {

class PopupLayer;
namespace Popups {
class GameErrorPopup;
class PromptPopup;
}  // namespace Popups

// Opens and closes the popups of all scenes. There are three layers; each holds a stack of popups of which only the top
// one is shown, and only the highest layer that holds any. While a popup is open, the windows take no touches.
class PopupManager : public engine::Component {
 public:
  // Made by the first call, and kept across scenes. None when its template is missing.
  static engine::Ref<PopupManager> Instance();
  static bool HasInstance();
  // Through Instance(), to have it before the first popup.
  void Init() { _isInited = true; }
  bool IsInited() const { return _isInited; }
  // Templates that are known without loading.
  int PopupsCount() const { return static_cast<int>(_popups.size()); }

  // After a popup was opened or closed.
  engine::Event<PopupInfo&> OnPopupOpen;
  engine::Event<PopupInfo&> OnPopupClose;

  // None when there is no such template. Without duplicates, one that is open in the normal or critical layer is
  // returned as it is.
  engine::Ref<PopupInfo> ShowPopup(PopupType type, PopupPriority priority = PopupPriority::Low,
                                   bool canHaveDublicate = false);
  // The same as the class that its opener fills. Throws BadCast when the template has another one.
  template <class T>
  engine::Ref<T> ShowPopup(PopupType type, PopupPriority priority = PopupPriority::Low, bool canHaveDublicate = false) {
    return ShowPopup(type, priority, canHaveDublicate).template Cast<T>();
  }
  // In the lowest layer, behind what is open there: that stays in view until it is closed.
  engine::Ref<PopupInfo> ShowPopupBehind(PopupType type);
  // False when it isn't open, or when a handler failed.
  bool DestroyPopup(const engine::Ref<PopupInfo>& info, const std::any& data = {});
  void DestroyAllPopupsInAllLayers();
  void DestroyAllPopupsInAllLayer(PopupPriority layer);

  // The top one; none when the layer is empty.
  engine::Ref<PopupInfo> GetCurrentPopup(PopupPriority layer) const;
  // Oldest first.
  const std::vector<engine::Ref<PopupInfo>>& GetQueue(PopupPriority layer) const;
  engine::Ref<PopupLayer> GetLayer(PopupPriority layer) const;
  bool IsAnyPopupOpen() const;
  // Those that are open may all stand aside for a window.
  bool IsAnyPopupShown() const;
  // The player is in a battle, and not between two lives: then one is open.
  bool WouldCoverFight() const;

  // These three know the normal and the critical layer only, in this order.
  bool IsContained(PopupType type) const { return static_cast<bool>(GetPopupIfItContained(type)); }
  engine::Ref<PopupInfo> GetPopupIfItContained(PopupType type) const;
  std::vector<engine::Ref<PopupInfo>> GetPopups() const;

  // Hides or shows all layers at once.
  void SetLayersParentActiveState(bool active);

  // ---- standard dialogs. Handlers may be empty; they hear true when the player agrees, false for everything else.

  // None when its template is missing.
  engine::Ref<Popups::GameErrorPopup> ShowErrorPopup();
  // Tells what the web server's no means, but not during a fight.
  void ShowRefusal(ErrorInfo::CODE code);
  engine::Ref<Popups::PromptPopup> ShowNoMoneyPopup(ShopCost::Currency currency, bool isClan,
                                                    std::function<void(bool)> onClickedHandler);
  // Who agrees is led to where the currency is sold.
  engine::Ref<Popups::PromptPopup> ShowNoMoneyPopup(ShopCost::Currency currency, bool isClan);
  // Only gold is asked about; other prices are agreed to at once. Without a price an error shows, and no answer comes.
  void ShowPurchaseConfirmationPopup(const std::string& itemNameTerm, const std::optional<ShopCost>& shopCost,
                                     ItemRarityType rarity, bool isUpgrade, std::function<void(bool)> onCheckDone);
  void ShowPurchaseConfirmationPopup(const std::string& itemNameTerm, const std::optional<ShopCost>& shopCost,
                                     std::function<void(bool)> onCheckDone);
  void ShowPurchaseConfirmationPopup(const JexItem& item, std::function<void(bool)> onCheckDone);
  // False at once when blueprints are short.
  void ShowUpgradePurchaseConfirmationPopup(const BaseUpgrade& upgrade, std::function<void(bool)> onCheckDone);
  // The callback gets the parameter, or nothing from who refuses.
  void ShowConnectSwitchAccountPopup(const std::string& userName, int level,
                                     std::function<void(const std::any&)> callback, std::any param);
  void ShowDisconnectAccountPopup(std::function<void()> callback);
  // Not during a battle. The clan may be none.
  void ShowExcludedFromClanWarningPopup(const ClansLogic::Clan* clan);

 protected:
  void OnCreated() override;

 private:
  using Queue = std::vector<engine::Ref<PopupInfo>>;

  engine::Routine StartUp();
  Queue& QueueOf(PopupPriority layer);
  engine::Ref<PopupInfo> FindTemplate(PopupType type) const;
  engine::Ref<PopupInfo> Open(const engine::Ref<PopupInfo>& source, PopupPriority priority, bool isBehind);
  void DestroyAll(const std::vector<PopupPriority>& layers);
  void Claim(const PopupInfo& popup, int change);
  void UpdateBlur();
  void UpdateSharedState();
  void UpdateLayers();
  void OnSceneLoaded(engine::Scene& scene, engine::LoadMode mode);
  void OnSceneUnloaded(engine::Scene& scene);

  engine::Ref<engine::Camera> _camera;
  bool _enableBlur = false;
  engine::Ref<engine::Widget> _backgroundTextureWidget;
  engine::Ref<engine::Object> _layersParent;
  engine::Ref<PopupLayer> _lowLayer;
  engine::Ref<PopupLayer> _normalLayer;
  engine::Ref<PopupLayer> _criticalLayer;
  std::vector<engine::Ref<PopupInfo>> _popups;

  Queue _lowPopupsQueue;
  Queue _normalPopupsQueue;
  Queue _criticalPopupsQueue;
  std::vector<engine::Ref<engine::BlurEffect>> _blurComps;
  int _blurUsageCount = 0;
  int _backgroundUsageCount = 0;
  bool _isInited = false;

  COMPONENT(PopupManager, engine::Component)
  FIELDS(_camera, _enableBlur, _backgroundTextureWidget, _layersParent, _lowLayer, _normalLayer, _criticalLayer,
         _popups)
};

}  // namespace GameUI

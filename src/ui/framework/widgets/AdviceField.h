#pragma once

#include "engine/core/Component.h"
#include "ui/framework/TipsManager.h"

namespace engine {
class LocalisedLabel;
}

namespace GameUI::Additional {

// Shows another tip of its category each time it appears.
class AdviceField : public engine::Component {
 protected:
  void OnEnabled() override;

 private:
  engine::Ref<engine::LocalisedLabel> _tipLoc;
  TipsManager::Category _category = TipsManager::Category::Any;

  COMPONENT(AdviceField, engine::Component)
  FIELDS(_tipLoc, _category)
};

}  // namespace GameUI::Additional

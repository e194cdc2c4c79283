/*
 * Takes a tip from TipsManager at each enable and gives it to the label as its term.
 */
#include "ui/framework/widgets/AdviceField.h"

#include "engine/ui/LocalisedLabel.h"

namespace GameUI::Additional {

REGISTER(AdviceField)

void AdviceField::OnEnabled() {
  _tipLoc->SetTerm(TipsManager::GetTip(_category));
}

}  // namespace GameUI::Additional

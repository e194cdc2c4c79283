/*
 * Only registers the popup; its behaviour is defined inline in the class.
 */
#include "tutorial/StartTutorialPromptPopup.h"

namespace GameUI::Popups {

REGISTER(StartTutorialPromptPopup)

}  // namespace GameUI::Popups

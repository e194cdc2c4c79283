/*
 * Searches the collected controls in list order, so of two with the same type the earlier one
 * wins.
 */
#include "tutorial/menu/TutorRefCollector.h"

#include "foundation/ExceptionAnalytic.h"

namespace Tutorial::Menu {

REGISTER(MenuTutorialButtonToClone)
REGISTER(TutorRefCollector)

engine::Ref<MenuTutorialButtonToClone> TutorRefCollector::GetRef(TutorGOType type) const {
  for (const engine::Ref<MenuTutorialButtonToClone>& entry : _tutorialObjects) {
    // Empty entries are passed over and don't end the search.
    if (entry && entry->Type() == type) {
      return entry;
    }
  }
  ExceptionAnalytic::Instance().AddException("[TutorialReferencesCollector.GetRef(TutorGOType={0})] Cant find.", type);
  return nullptr;
}

}  // namespace Tutorial::Menu

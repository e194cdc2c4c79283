#include "profile/LocalUser.h"

void LocalUser::SetLevel(std::int16_t level) {
  _level = level;
  OnLevelChangedEvent();
}

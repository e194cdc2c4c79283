/*
 * Declares a window that is filled by user ID and holds nothing but its labels.
 */
#pragma once

#include "ui/framework/windows/WindowBase.h"

namespace GameUI {

// What one player has achieved.
class PlayerInfoWindow : public WindowBase {
 public:
  // Can be called again for another user, as it sets every label anew.
  void LoadAndFill(int userID);

 private:
  engine::Ref<engine::Label> _nameLabel;
  engine::Ref<engine::Label> _levelLabel;
  engine::Ref<engine::Label> _expLabel;
  engine::Ref<engine::Label> _tropiesCountLabel;
  engine::Ref<engine::Label> _idLabel;

  COMPONENT(PlayerInfoWindow, WindowBase)
  FIELDS(_nameLabel, _levelLabel, _expLabel, _tropiesCountLabel, _idLabel)
};

}  // namespace GameUI

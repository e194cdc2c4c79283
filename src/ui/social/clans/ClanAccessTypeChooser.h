/*
 * Declares a chooser whose buttons each call a method without arguments, and these all meet in
 * Choose. Show and Hide move the panel and switch the catcher together.
 */
#pragma once

#include <functional>

#include "engine/core/Component.h"
#include "social/clans/Clan.h"

namespace engine {
class PositionTween;
}

namespace GameUI::Clans {

// Slides in with a button for each way of entering a clan, and marks the present one.
class ClanAccessTypeChooser : public engine::Component {
 public:
  using AccessType = ClansLogic::ClanAccessType;

  // Replaces the earlier handler. An empty one is allowed: a choice then only closes the chooser.
  void InitCallbacks(std::function<void(AccessType)> handler) {
    _onAccessTypeHasBeenChangedHandler = std::move(handler);
  }
  void Show(AccessType current);
  void Hide();

  void ChooseAnyClanAccessType() { Choose(AccessType::Any); }
  void ChooseDisabledClanAccessType() { Choose(AccessType::Disable); }
  void ChooseByInviteClanAccessType() { Choose(AccessType::ByInvite); }
  void ChooseOpenClanAccessType() { Choose(AccessType::Open); }

 protected:
  // Each time it is enabled it starts closed, so Show has to come after that.
  void OnEnabled() override { Hide(); }

 private:
  void Choose(AccessType type);

  // Forward brings the panel in, reverse takes it out.
  engine::Ref<engine::PositionTween> _tweenPos;
  engine::Ref<engine::Object> _catcher;  // of the taps beside it
  // Show lights the one whose key is the present type and puts out the others.
  engine::OrderedMap<AccessType, engine::Ref<engine::Object>> _marks;
  std::function<void(AccessType)> _onAccessTypeHasBeenChangedHandler;

  COMPONENT(ClanAccessTypeChooser, engine::Component)
  FIELDS(_tweenPos, _catcher, _marks)
  METHODS(Hide, ChooseAnyClanAccessType, ChooseDisabledClanAccessType, ChooseByInviteClanAccessType,
          ChooseOpenClanAccessType)
};

}  // namespace GameUI::Clans

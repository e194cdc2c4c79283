/*
 * Holds a unit's identity and its tie to the view that shows it. Between BindView and ReleaseView
 * the position is read from the view, afterwards from the value saved at release.
 */
#include "battle/units/BattleUnitBase.h"

#include "battle/avatar/players/IBattlePlayer.h"
#include "battle/units/BattleUnitViewBase.h"
#include "battle/weapons/aim/VisibilityInfo.h"
#include "engine/text/Format.h"

// The owner must exist here: its actor id is copied, so that it stays readable without the owner.
BattleUnitBase::BattleUnitBase(const PlayerRef& owner, std::uint8_t unitID, BattleUnitType type,
                               IBattleUnitsGameDataProvider& gameDataProvider)
    : _owner(owner),
      _gameDataProvider(gameDataProvider),
      _ownerActorID(owner->ActorID()),
      _unitID(unitID),
      _type(type) {}

std::string BattleUnitBase::ToText() const {
  return Format("[BattleUnit] OwnerActorID={0}, UnitID={1}, Type={2}", _ownerActorID, _unitID, _type);
}

std::string BattleUnitBase::IdentityText() const {
  return Format("Owner=U_{0} A_{1}, UnitID={2}, Type={3}", _owner ? std::optional(_owner->UserID()) : std::nullopt,
                _ownerActorID, _unitID, _type);
}

engine::Vec3 BattleUnitBase::CurrentPosition() const {
  return _view ? _view->Owner().Position() : _lastPosition;
}

void BattleUnitBase::UpdateView() {
  if (_view) {
    _view->CustomUpdate();
  }
}

void BattleUnitBase::BindView(const engine::Ref<BattleUnitViewBase>& view) {
  _view = view;
  // The flag and the visibility are cleared before Init, so Init meets a view without leftovers in
  // either.
  view->SetIsDeadFlag(false);
  view->VisibilityInfo().ResetVisibility();  // a pooled model may have been in sight as another unit
  view->Init(*this, _owner);
}

engine::Ref<engine::Object> BattleUnitBase::ReleaseView() {
  if (!_view) {
    return nullptr;
  }
  // Saved while _view is still set; later CurrentPosition would just return the old _lastPosition.
  _lastPosition = CurrentPosition();
  _view->SetIsDeadFlag(true);
  return std::exchange(_view, nullptr)->Owner();
}

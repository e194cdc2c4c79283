#pragma once

#include "data/catalogue/WeaponType.h"
#include "progression/UserRatingAdvanced.h"
#include "ui/shop/items/FilterPanel.h"
#include "ui/social/RowList.h"

namespace GameUI {

class ProfileWpnFilterButton : public BaseFilterButton {
 public:
  WeaponType WpnType() const { return _wpnType; }

 private:
  WeaponType _wpnType = WeaponType::NONE;

  COMPONENT(ProfileWpnFilterButton, BaseFilterButton)
  FIELDS(_wpnType)
};

// What a player did with each weapon, one type at a time.
class ProfileWpnInfoPanel : public engine::Component {
 public:
  // Shown from the next enabling on. Entries of the same weapon are summed up.
  void FillWeapons(const std::vector<Ratings::UserRatingWeapon>& urw);
  void FillWithFilterData(const engine::Ref<ProfileWpnFilterButton>& filter);

 protected:
  void OnCreated() override;
  void OnEnabled() override;

 private:
  RowList _list;
  engine::Ref<BaseFilterPanel> _filterPanel;
  engine::Ref<ProfileWpnFilterButton> _defaultTab;
  engine::Ref<engine::Object> _emptyState;
  std::vector<Ratings::UserRatingWeapon> _weapons;

  COMPONENT(ProfileWpnInfoPanel, engine::Component)
  FIELDS(_list, _filterPanel, _defaultTab, _emptyState)
};

}  // namespace GameUI

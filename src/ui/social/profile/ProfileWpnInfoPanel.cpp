/*
 * Lists a player's weapons with kills, headshots, hits and accuracy, filtered by weapon type.
 * FillWeapons merges the record's entries into _weapons without drawing; FillWithFilterData draws
 * the rows of one type, on enabling with the default tab and afterwards at a click on a tab. New
 * data therefore has to be in place before the panel is enabled to be seen at once.
 */
#include "ui/social/profile/ProfileWpnInfoPanel.h"

#include "data/catalogue/Weapon.h"
#include "engine/text/Format.h"
#include "engine/ui/Label.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Pictures.h"
#include "foundation/Utils.h"
#include "ui/shop/RarityView.h"

using engine::Ref;
using Ratings::UserRatingWeapon;

namespace GameUI {

// One row of the list. Its weapon must not be null, which FillWeapons ensures by leaving such
// entries out.
class ProfileWpnInfoItemView : public engine::Component {
 public:
  // The backgrounds take turns.
  void Fill(const UserRatingWeapon& w, int bgIndex) {
    // The caller counts from 1, so the first row gets _bgName2 and the second _bgName1.
    _bgSprite->SetSpriteName(bgIndex % 2 == 1 ? _bgName2 : _bgName1);
    _weaponTex->SetTexture(w.Weapon->Ico());
    _wpnNameLoc->SetTerm(w.Weapon->Name());
    _rarityView->SetRarity(w.Weapon->RarityType());
    _killsLabel->SetText(Vexil::Utils::GetMoneyFormattedStr(static_cast<int>(w.Kill)));
    _headshotsLabel->SetText(Vexil::Utils::GetMoneyFormattedStr(static_cast<int>(w.Headshot)));
    _hitsLabel->SetText(Vexil::Utils::GetMoneyFormattedStr(static_cast<int>(w.Hit)));
    // Rounded down: 45 hits in 120 shots give 4500 / 120, shown as 37%. Without shots it is 0%.
    _accyracyLabel->SetText(Format("{0}%", w.Shot > 0 ? w.Hit * 100 / w.Shot : 0));
  }

 private:
  Ref<engine::SpriteWidget> _bgSprite;
  Ref<engine::TextureWidget> _weaponTex;
  Ref<engine::LocalisedLabel> _wpnNameLoc;
  Ref<RarityView> _rarityView;
  Ref<engine::Label> _killsLabel, _headshotsLabel, _hitsLabel, _accyracyLabel;
  std::string _bgName1 = "BgStatisticItem_1";
  std::string _bgName2 = "BgStatisticItem_2";

  COMPONENT(ProfileWpnInfoItemView, engine::Component)
  FIELDS(_bgSprite, _weaponTex, _wpnNameLoc, _rarityView, _killsLabel, _headshotsLabel, _hitsLabel, _accyracyLabel,
         _bgName1, _bgName2)
};

REGISTER(ProfileWpnInfoItemView)
REGISTER(ProfileWpnFilterButton)
REGISTER(ProfileWpnInfoPanel)

void ProfileWpnInfoPanel::OnCreated() {
  engine::Component::OnCreated();
  _filterPanel->OnTabClicked.Add(
      this, "filter", [this](BaseFilterButton& tab) { FillWithFilterData(tab.Get<ProfileWpnFilterButton>()); });
}

void ProfileWpnInfoPanel::OnEnabled() {
  engine::Component::OnEnabled();
  FillWithFilterData(_defaultTab);
}

void ProfileWpnInfoPanel::FillWeapons(const std::vector<UserRatingWeapon>& urw) {
  _weapons.clear();
  for (const UserRatingWeapon& entry : urw) {
    if (entry.Weapon == nullptr) {
      continue;
    }
    // The system name decides what counts as the same weapon. The first entry is copied whole and
    // later ones add their numbers to it: 10 kills and 5 kills become one row with 15.
    const auto sum = std::ranges::find(_weapons, entry.Weapon->SystemName(),
                                       [](const UserRatingWeapon& w) { return w.Weapon->SystemName(); });
    if (sum == _weapons.end()) {
      _weapons.push_back(entry);
    } else {
      sum->Kill += entry.Kill;
      sum->Headshot += entry.Headshot;
      sum->Hit += entry.Hit;
      sum->Shot += entry.Shot;
    }
  }
}

void ProfileWpnInfoPanel::FillWithFilterData(const Ref<ProfileWpnFilterButton>& filter) {
  _filterPanel->SelectTypeTab(filter);
  // Filtered on a copy, since _weapons must keep the other types for the next tab.
  std::vector<UserRatingWeapon> shown = _weapons;
  std::erase_if(shown, [&](const UserRatingWeapon& w) { return w.Weapon->WeaponType() != filter->WpnType(); });
  int count = 0;
  _list.Fill<ProfileWpnInfoItemView>(shown, [&count](auto& row, const UserRatingWeapon& w) { row.Fill(w, ++count); });
  _emptyState->SetActive(shown.empty());
}

}  // namespace GameUI

/*
 * Declares the panel for who a player is and how he has fought. Fill is the way in: it keeps the
 * record and the own-or-other flag, from which Refill can redraw everything at any later time. The
 * private Fill methods take plain values rather than a source, so the same drawing serves both
 * LocalUser and a record.
 */
#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Pictures.h"
#include "engine/ui/Slider.h"
#include "progression/UserRatingAdvanced.h"

// Declared outside GameUI because the class lives in the global namespace.
class SmallNotificationView;

namespace GameUI {

class MedalTexture;

// Who a player is, and what he did in all battles. In his own the player changes name, card, flag and medals.
class ProfileInfoPanel : public engine::Component {
  template <class T>
  using Ref = engine::Ref<T>;

 public:
  // Of the player himself the client knows more than the record.
  void Fill(const std::shared_ptr<const Ratings::UserRatingAdvanced>& ur, bool isOwn);
  // Takes 0 for an empty slot.
  void FillMedalsPanel(int medal_1, int medal_2);

  void OnChangeMedalsBtnClicked();
  void OnChangeCardBtnClicked();
  void OnChangeFlagBtnClicked();
  void OnUserIDClicked();

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  // Without a record it sets the buttons and leaves the rest as it was.
  void Refill();
  // True for the local player's own profile; also decides between edit marks and counters of new
  // items.
  void SetButtonsState(bool active);
  void FillLeague(int trophies);
  // Takes totals, not progress within the level; the subtraction is done inside.
  void FillExperience(std::int64_t exp, std::int64_t minExp, std::int64_t maxExp);
  void FillClan(const std::string& nameWithTag);
  void FillPictures(int cardID, int flagID);
  // Reads the record even for the local player.
  void FillStatistics(const Ratings::UserRatingAdvanced& ur);

  Ref<engine::Label> _nameLabel, _levelLabel, _idLabel, _expLabel;
  Ref<engine::Slider> _expSlider;
  Ref<engine::Label> _clanLabel;
  Ref<engine::TextureWidget> _leagueTex;
  Ref<engine::LocalisedLabel> _leagueNameLoc;
  Ref<engine::SpriteWidget> _tropiesIconSprite;
  Ref<engine::Label> _tropiesCountLabel;

  Ref<engine::TextureWidget> _cardItem, _flagTex, _favoriteWeaponTex;
  Ref<engine::Object> _emptyCard, _emptyFlag, _noFavoriteWeapon;
  Ref<MedalTexture> _medal_1_Tex, _medal_2_Tex;
  // Enabled together, in his own profile alone.
  std::vector<Ref<engine::Button>> _changeBtns;
  Ref<engine::Object> _changeMedalBtnIconGO, _changeCardBtnIconGO, _changeNameBtnIconGO, _changeFlagBtnIconGO;
  Ref<SmallNotificationView> _cardNotificationsView, _medalsNotificationView;

  Ref<engine::Label> _KDLabel, _winToLoseLabel;
  Ref<engine::SpriteWidget> _KDProgressSprite, _winToLoseProgressSprite;
  Ref<engine::Label> _bestScore, _maxKillsCountInOneBattle, _totalBattlesCountLabel, _totalWinsCount, _timeInGameLabel;
  Ref<engine::Label> _kills, _headshots, _assists, _headshotPercent, _domintion, _suicide;

  // Null until the first Fill. Shared, so the record lives on as long as the panel may redraw it.
  std::shared_ptr<const Ratings::UserRatingAdvanced> _userInfo;
  // Must change together with _userInfo, as Refill uses it to pick the source of the values.
  bool _isOwn = false;

  COMPONENT(ProfileInfoPanel, engine::Component)
  FIELDS(_nameLabel, _levelLabel, _idLabel, _expLabel, _expSlider, _clanLabel, _leagueTex, _leagueNameLoc,
         _tropiesIconSprite, _tropiesCountLabel, _cardItem, _flagTex, _favoriteWeaponTex, _emptyCard, _emptyFlag,
         _noFavoriteWeapon, _medal_1_Tex, _medal_2_Tex, _changeBtns, _changeMedalBtnIconGO, _changeCardBtnIconGO,
         _changeNameBtnIconGO, _changeFlagBtnIconGO, _cardNotificationsView, _medalsNotificationView, _KDLabel,
         _winToLoseLabel, _KDProgressSprite, _winToLoseProgressSprite, _bestScore, _maxKillsCountInOneBattle,
         _totalBattlesCountLabel, _totalWinsCount, _timeInGameLabel, _kills, _headshots, _assists, _headshotPercent,
         _domintion, _suicide)
  METHODS(OnChangeMedalsBtnClicked, OnChangeCardBtnClicked, OnChangeFlagBtnClicked, OnUserIDClicked)
};

}  // namespace GameUI

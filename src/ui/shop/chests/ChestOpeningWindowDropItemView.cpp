/*
 * Turns a chest drop into the texts, picture and rarity of a card, and plays that card's reveal.
 * GetDropItemData resolves the drop against the catalogue; Fill puts the result on the widgets and
 * keeps the counts and the shuffle time that the reveal reads later. The reveal is a routine that
 * runs Shuffle, Turn and Count over many frames, started from OnEnabled. Its normal end and a
 * touch that cuts it short both go through EndCoroutinePosition, so the card looks the same either
 * way.
 */
#include "ui/shop/chests/ChestOpeningWindowDropItemView.h"

#include "data/catalogue/Blueprint.h"
#include "data/catalogue/Cards.h"
#include "data/catalogue/Supplies.h"
#include "data/catalogue/Weapon.h"
#include "data/catalogue/Wear.h"
#include "economy/ShopCostHelper.h"
#include "economy/ShopManager.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/localisation/Localisation.h"
#include "engine/math/Scalars.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Pictures.h"
#include "engine/ui/Slider.h"
#include "foundation/TimeUtils.h"
#include "foundation/Utils.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/widgets/UISounds.h"
#include "ui/framework/windows/UIUtils.h"
#include "ui/shop/chests/ChestLooks.h"

namespace GameUI {

REGISTER(ChestOpeningWindowDropItemView)

using Chests::ChestResult;
using Vexil::Utils;
using enum ChestResult::DropType;

// ---- what a drop is

namespace {

bool IsBlueprint(const ChestResult::Item& drop) {
  return drop.DType == BLUEPRINT_WEAR || drop.DType == BLUEPRINT_WEAPON;
}

// Looks for ItemID only in the list of the drop's own kind. A kind without a case here is logged
// and gives null, which GetDropItemData passes on as no data.
std::shared_ptr<JexItem> FindItem(const ChestResult::Item& drop) {
  ShopManager& shop = ShopManager::Instance();
  switch (drop.DType) {
    case ENHANCER:
      return ShopManager::Find(shop.Enhancers(), drop.ItemID);
    case WEAPON_PART:
      return ShopManager::Find(shop.WeaponParts(), drop.ItemID);
    case BOOSTER:
      return ShopManager::Find(shop.Boosters(), drop.ItemID);
    case CARD:
      return CardList::Instance().GetCard(drop.ItemID);
    case WEAPON:
    case WEAPON_TEMPORAL:
      return ShopManager::Find(shop.Weapons(), drop.ItemID);
    case WEAR:
      return ShopManager::Find(shop.Wears(), drop.ItemID);
    case GRENADE:
      return ShopManager::Find(shop.Grenades(), drop.ItemID);
    case KILLSTREAK:
      return ShopManager::Find(shop.KillStreaks(), drop.ItemID);
    default:
      engine::Log::Error(Format("[ChestOpeningWindow.GetDropItemData(...)] Unknown drop type = {0}", drop.DType));
      return nullptr;
  }
}

// The item must not be null, since one that is neither weapon nor wear is dereferenced for its own
// icon.
engine::Ref<engine::Texture> PictureOf(const std::shared_ptr<JexItem>& item) {
  if (const auto weapon = std::dynamic_pointer_cast<Weapon>(item)) {
    return Utils::ParseTextureForWeapon(weapon);
  }
  const auto wear = std::dynamic_pointer_cast<Wear>(item);
  return wear ? Utils::ParseTextureForWear(wear) : item->Ico();
}

}  // namespace

std::optional<DropItemData> GetDropItemData(const ChestResult::Item& drop) {
  DropItemData data{.Drop = drop, .Value = drop.Value == 0 ? "" : Vexil::Utils::GetMoneyFormattedStr(drop.Value)};
  // Relies on the currencies standing together in DropType from VCUR to PCUR; a kind inserted
  // between them would be taken for a currency and never looked up. Currencies other than RCUR and
  // PCUR keep the default Common rarity.
  if (drop.DType >= VCUR && drop.DType <= PCUR) {
    data.Texture = ChestLooks::CurrencyPicture(NameOf(drop.DType));
    data.NameTerm = Format("ChestsDrop/name_{0}", drop.DType);
    if (drop.DType == RCUR || drop.DType == PCUR) {
      data.Rarity =
          ShopCostHelper::GetCurrencyRarity(drop.DType == RCUR ? ShopCost::Currency::RCur : ShopCost::Currency::PVPCur);
    }
    return data;
  }

  std::shared_ptr<JexItem> item;
  // A blueprint drop carries the blueprint's ID, so the card's name, picture and rarity come from
  // the item inside it, and the two counts from the blueprint itself. An unknown blueprint leaves
  // the item null, like any other failed lookup.
  if (!IsBlueprint(drop)) {
    item = FindItem(drop);
  } else if (const std::shared_ptr<Blueprint> blueprint = ShopManager::Instance().GetBlueprintByID(drop.ItemID)) {
    item = blueprint->ContainedItem();
    data.Needed = blueprint->NeededToCraftCount();
    data.Collected = blueprint->CurrentCount();
  }
  if (!item) {
    return std::nullopt;
  }
  data.Texture = PictureOf(item);
  data.NameTerm = item->Name();
  data.Rarity = item->RarityType();
  // For these the formatted amount is replaced: a temporary item's Value is a length of time, and
  // a weapon part shows the first weapon it fits. A part without allowed weapons keeps the amount.
  if (drop.IsTempItem()) {
    data.Value = TimeUtils::GetTimeTranslationStr(drop.Value);
  } else if (const auto part = std::dynamic_pointer_cast<WeaponPart>(item); part && !part->AllowedWeapons().empty()) {
    data.Value = engine::Localisation::Translate(part->AllowedWeapons().front()->Name());
  }
  return data;
}

// ---- its card

void ChestOpeningWindowDropItemView::Fill(const DropItemData& data, bool allowToCancelOpeningAnim,
                                          float animationTime) {
  static const std::map<ItemRarityType, std::uint32_t> GLOWS = {{ItemRarityType::Common, 0x47A7D4FF},
                                                                {ItemRarityType::Rare, 0x96139BFF},
                                                                {ItemRarityType::Legendary, 0xC56E1EFF}};
  _allowToCancelOpeningAnim = allowToCancelOpeningAnim;
  _animationWorkTime = animationTime;
  _maxValue = data.Needed;
  _localValue = data.Collected;

  _backgroundSprite->SetSpriteName(Format("{0}Selection", data.Rarity));
  _blueprintBg->SetActive(IsBlueprint(data.Drop));
  _sliderBlueprintsWidget->Owner().SetActive(IsBlueprint(data.Drop));
  _skinBg->SetActive(data.Drop.DType == WEAPON_PART);
  _clockSpriteGO->SetActive(data.Drop.IsTempItem());
  _dropItemTex->SetTexture(data.Texture);
  _dropItemTypeLoc->SetTerm(Format("ChestsDrop/type_{0}", data.Drop.DType));
  _dropItemNameLoc->SetTerm(data.NameTerm);
  _dropItemValueLabel->SetText(data.Value);
  _dropItemValueLabel->Owner().SetActive(!data.Value.empty());
  _dropItemRarityTypeLoc->SetTerm(Format("ChestsDrop/dropItemType_{0}", data.Rarity));
  UIUtils::SetLabelColorByRarityType(_dropItemRarityTypeLabel, data.Rarity);
  if (GLOWS.contains(data.Rarity)) {
    _glowSprite->SetColour(UIUtils::ParseColorFromHEX(GLOWS.at(data.Rarity)));
  }
  // A card that is already enabled restarts its reveal here, after all fields are set; a hidden
  // one starts it when it gets enabled.
  if (ActiveAndEnabled()) {
    OnEnabled();
  }
}

void ChestOpeningWindowDropItemView::OnEnabled() {
  // The earlier run has to stop first, or two routines would drive the same widgets.
  StopAnimation();
  _reveal = StartRoutine(Reveal());
}

void ChestOpeningWindowDropItemView::OnFrame() {
  // A touch counts only while the reveal runs, and not while a popup is shown.
  if (_reveal && _allowToCancelOpeningAnim && engine::Input::PointerDown() &&
      !PopupManager::Instance()->IsAnyPopupShown()) {
    EndCoroutinePosition();
  }
}

engine::Routine ChestOpeningWindowDropItemView::Reveal() {
  // An earlier run may have been stopped at any point, so everything that the steps below bring in
  // is hidden again first.
  FillSlider(0);
  _sliderBlueprintsWidget->SetAlpha(0);
  _glowSprite->SetEnabled(false);
  _backgroundSprite->SetEnabled(false);
  _content->Owner().SetActive(false);
  co_await Shuffle();
  co_await Turn();
  co_await Count();
  EndCoroutinePosition();
}

engine::Routine ChestOpeningWindowDropItemView::Shuffle() {
  constexpr std::uint32_t COLOURS[] = {0xFFFFFFFF, 0xD98724FF, 0xF668E5FF};
  _animationSprite->SetEnabled(true);
  // Unscaled time keeps the shuffle's length independent of the game's time scale. The end is
  // tested once per picture, so the last one still plays its four frames.
  for (const float end = engine::Time::UnscaledNow() + _animationWorkTime; engine::Time::UnscaledNow() < end;) {
    _animationSprite->SetSpriteName(std::to_string(engine::Random::Range(1, 5)));
    // The bound 3 is the size of COLOURS and has to change with it.
    _animationSprite->SetColour(UIUtils::ParseColorFromHEX(COLOURS[engine::Random::Range(0, 3)]));
    _animationSprite->TakeNaturalSize();
    // Each picture begins at alpha 0, so the swap to the next one isn't seen.
    for (const float alpha : {0.0f, 0.5f, 1.0f, 0.5f}) {
      _animationSprite->SetAlpha(alpha);
      co_await engine::NextFrame();
    }
  }
  _animationSprite->SetEnabled(false);
}

engine::Routine ChestOpeningWindowDropItemView::Turn() {
  UISounds::PlaySoundByEvent(UISounds::SoundType::ShowCaseItem);
  // Six frames, with 200, 160, 120, 80, 40 and 0 extra units: the background shrinks from 852x1090
  // to 652x890.
  for (int units = 200; units >= 0; units -= 40) {
    EnlargeBackground(units);
    co_await engine::NextFrame();
  }
  // Made transparent before it is activated, so that it doesn't show at full strength before the
  // fade.
  _content->SetAlpha(0);
  _content->Owner().SetActive(true);
  _glowSprite->SetEnabled(true);
  for (const float alpha : {0.5f, 0.7f, 1.0f}) {
    _glowSprite->SetAlpha(alpha);
    co_await engine::Seconds(0.05f);
  }
  // Content and glow cross over in 20 steps of 0.03 s, about 0.6 s: at step 5 the content is at
  // 0.25 and the glow at 0.75.
  for (int step = 1; step <= 20; ++step) {
    _content->SetAlpha(static_cast<float>(step) / 20);
    _glowSprite->SetAlpha(1 - _content->Alpha());
    co_await engine::Seconds(0.03f);
  }
  _glowSprite->SetEnabled(false);
}

engine::Routine ChestOpeningWindowDropItemView::Count() {
  for (int frame = 1; frame <= 10; ++frame) {
    _sliderBlueprintsWidget->SetAlpha(static_cast<float>(frame) / 10);
    co_await engine::NextFrame();
  }
  co_await engine::Seconds(0.05f);
  // Integer division, with 1 as the least step so that the loop advances. A count of 39 goes up by
  // 1 and takes 38 stops; 40 goes up by 2 and takes 19. The loop ends short of the full count, for
  // 45 at 42, and EndCoroutinePosition then writes the exact number. With 0 the loop doesn't run.
  const int step = std::max(1, _localValue / 20);
  for (int shown = step; shown <= _localValue - step; shown += step) {
    FillSlider(shown);
    co_await engine::Seconds(0.05f);
  }
}

void ChestOpeningWindowDropItemView::EnlargeBackground(int units) {
  _backgroundSprite->SetEnabled(true);
  _backgroundSprite->SetSize(652 + units, 890 + units);
}

void ChestOpeningWindowDropItemView::FillSlider(int value) {
  _itemSliderLabel->SetText(Format("{0}/{1}", value, _maxValue));
  // The maximum is 0 for whatever isn't a blueprint, hence Div in place of a plain division. The
  // bar turns green once the count reaches the maximum: 29 of 30 is blue, 30 of 30 green.
  _itemSlider->SetValue(engine::Div(static_cast<float>(value), static_cast<float>(_maxValue)));
  _itemSlider->Foreground().Cast<engine::SpriteWidget>()->SetSpriteName(value < _maxValue ? "SliderBlue"
                                                                                          : "SliderGreen");
}

// Stops the routine before setting the final state, so that no later step of it can overwrite the
// widgets. It sets everything the reveal changes, and so can be called from any point of it.
void ChestOpeningWindowDropItemView::EndCoroutinePosition() {
  StopAnimation();
  _content->Owner().SetActive(true);
  _content->SetAlpha(1);
  _glowSprite->SetEnabled(false);
  _animationSprite->SetEnabled(false);
  EnlargeBackground(0);
  _sliderBlueprintsWidget->SetAlpha(1);
  FillSlider(_localValue);
}

}  // namespace GameUI

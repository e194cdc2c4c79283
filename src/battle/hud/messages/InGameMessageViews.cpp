/*
 * Fills the single lines of the message feed and hides each when its time is up. Switching a
 * line's object on starts its timer; at the end the line hides itself and then tells its handler.
 * A kill line gets its names and its sprite first and is laid out last, because the positions come
 * from the widths of what was filled in. It holds on to its kill until it is hidden, so that it
 * can be found again by that kill.
 */
#include "battle/hud/messages/InGameMessageViews.h"

#include "battle/core/score/FragKill.h"
#include "battle/hud/HUDHelpers.h"
#include "battle/hud/chat/BaseBattleChatMessage.h"
#include "data/catalogue/Weapon.h"
#include "engine/core/Log.h"
#include "engine/localisation/Localisation.h"
#include "engine/math/Scalars.h"
#include "engine/text/Texts.h"
#include "engine/ui/Label.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Pictures.h"
#include "engine/ui/UI.h"
#include "foundation/Utils.h"
#include "network/realtime/battle/BattleUnitType.h"

namespace GameUI::Battle::HUD {

using engine::Log;

REGISTER(BaseInGameMessageView)
REGISTER(InGameFragMessageViewNameLabel)
REGISTER(InGameFragMessageView)
REGISTER(InGameSystemMessageView)
REGISTER(InGameChatMessageView)

namespace {

constexpr const char* SUICIDE_SPRITE = "Killicons_suicide";

// Gives a usable sprite name in every case: an unknown unit is logged and gets the suicide sprite.
std::string SpriteOfUnit(BattleUnitType type) {
  switch (type) {
    case BattleUnitType::Turret:
      return "kill_TR_GatlingTurret";
    case BattleUnitType::Copter:
      return "kill_Copter";
    case BattleUnitType::Rocket:
      return "kill_RL_RPG7";
    case BattleUnitType::Grenade:
      return "kill_Grenade";
    case BattleUnitType::RadioCar:
      return "kill_RCar";
    default:
      Log::Error(Format("[SmallFragMessageItem.GetSpriteName] Unknown battle unit type '{0}'", type));
      return SUICIDE_SPRITE;
  }
}

// The weapons of killstreaks aren't in the catalogue.
std::string SpriteOfWeapon(std::optional<int> id, WeaponType type) {
  // A weapon found in the catalogue wins over the type. Without an ID, or with one that isn't
  // found, the type decides below.
  if (const std::shared_ptr<Weapon> weapon = id ? FindCatalogueWeapon(*id) : nullptr) {
    return Vexil::Utils::GetFragSpriteName(weapon->ModelName());
  }
  switch (type) {
    case WeaponType::FLAMER:
      return "kill_FL_Flamethrower";
    case WeaponType::GATLING_GUN:
      return "kill_GG_M134";
    case WeaponType::HAND_GUN_SHIELD:
      return "kill_HGWS_Berreta9MWS";
    default:
      // Unlike an unknown unit, this isn't logged.
      return SUICIDE_SPRITE;
  }
}

void SetX(engine::Object& object, float x) {
  object.SetLocalPosition({x, object.LocalPosition().y, object.LocalPosition().z});
}

}  // namespace

// Hide is virtual, so a kill line also lets go of its kill here. The handler comes last and thus
// finds the line already switched off, which matters when it lays out the remaining ones.
engine::Routine BaseInGameMessageView::WaitAndHide() {
  co_await engine::Seconds(_duration);
  Hide();
  if (_onItemHiddenByTimerHandler) {
    _onItemHiddenByTimerHandler();
  }
}

void InGameFragMessageViewNameLabel::Fill(const std::string& text, bool isLocalPlayer, bool isDMMode,
                                          BattleTeam localPlayerTeam, BattleTeam teamColor, const Colors& colors) {
  // Names are chosen by players, so markup in them is escaped and shown as plain text.
  _label->SetText(engine::UI::EscapeMarkup(text));
  // The first match counts: the local player has his own colour in every mode, and teams matter
  // only outside all-against-all. Blue stands for the local player's side, whichever team that is,
  // and red for the other.
  _label->SetColour(isLocalPlayer                  ? colors.Self
                    : isDMMode                     ? colors.DM
                    : teamColor == localPlayerTeam ? colors.Blue
                                                   : colors.Red);
}

engine::Vec2 InGameFragMessageViewNameLabel::LocalSize() const {
  return _label->LocalSize();
}

// The order is the ranking. A suicide hides all else, and a hit zone with its own sprite hides the
// weapon, so a rifle kill by a headshot shows the headshot sprite.
std::string InGameFragMessageView::GetSpriteName(const FragKill& frag) {
  // One byte with two meanings: the killer type below decides whether it is read as a unit or as a
  // weapon. A missing value counts as 0.
  const std::uint8_t source = frag.KillerDamageSourceInnerType().value_or(0);
  if (frag.IsSuicide()) {
    return SUICIDE_SPRITE;
  }
  if (frag.PlayerHitZone() == PlayerHitZone::HEAD) {
    return "Killicons_headshot";
  }
  if (frag.PlayerHitZone() == PlayerHitZone::NUTS) {
    return "Killicons_nuts";
  }
  if (frag.KillerType() == KillerType::BattleUnit) {
    return SpriteOfUnit(static_cast<BattleUnitType>(source));
  }
  if (frag.KillerType() == KillerType::Weapon) {
    return SpriteOfWeapon(frag.KillerDamageSourceInnerID(), static_cast<WeaponType>(source));
  }
  Log::Error(Format("[SmallFragMessageItem.GetSpriteName] Unknown killer type {0}", frag.KillerType()));
  return SUICIDE_SPRITE;
}

// A line has three places. A kill reads killer, sprite, victim; a suicide only killer and sprite;
// an assist reads assistant, help text, killer, and doesn't name the victim.
void InGameFragMessageView::Show(const std::shared_ptr<FragKill>& frag, bool isDMMode, BattleTeam localPlayerTeam,
                                 const InGameFragMessageViewNameLabel::Colors& colors) {
  _frag = frag;
  // An assist in a suicide is shown as a suicide.
  const bool isAssist = frag->FType() == FragType::Assist && !frag->IsSuicide();
  _victimLabel->Owner().SetActive(!frag->IsSuicide());
  _sprite->Owner().SetActive(!isAssist);
  _helpLabel->Owner().SetActive(isAssist);

  (isAssist ? _victimLabel : _killerLabel)
      ->Fill(frag->KillerShowedName(), frag->IsKillerALocalPlayer(), isDMMode, localPlayerTeam, frag->KillerTeamColor(),
             colors);
  if (isAssist) {
    // For an assist the label in front holds the assistant, as the killer has gone into the
    // victim's label.
    _killerLabel->Fill(frag->AssistantShowedName(), frag->IsAssistantALocalPlayer(), isDMMode, localPlayerTeam,
                       frag->AssistantTeamColor(), colors);
    if (const auto text = _helpLabel->Owner().Get<engine::LocalisedLabel>()) {
      text->Refresh();  // before the HUD is in view it has no width yet
    }
    LineUp(*_helpLabel);
  } else {
    // Filled for a suicide too, though the label is off; LineUp then leaves its width out.
    _victimLabel->Fill(frag->VictimShowedName(), frag->IsKilledALocalPlayer(), isDMMode, localPlayerTeam,
                       frag->VictimTeamColor(), colors);
    SetSprite();
    // After SetSprite, which changes the width that is used here.
    LineUp(*_sprite);
  }
}

void InGameFragMessageView::Hide() {
  BaseInGameMessageView::Hide();
  // A free line must not match a kill that is to be deleted later.
  _frag = nullptr;
}

// As high as the template has it.
void InGameFragMessageView::SetSprite() {
  _sprite->SetSpriteName(GetSpriteName(*_frag));
  // The widget has no sprite if the atlas doesn't know the name. The fallback is set before
  // measuring, so the width fits the sprite really shown.
  if (_sprite->Sprite() == nullptr) {
    Log::Error(Format("[SmallFragMessageItem.SetSprite] The atlas has no sprite '{0}'", _sprite->SpriteName()));
    _sprite->SetSpriteName(SUICIDE_SPRITE);
  }
  const engine::Vec2 natural = _sprite->NaturalSize();
  // Keeps the height and derives the width from the sprite's proportions: 128 by 64 at a height of
  // 30 becomes 60 wide.
  _sprite->SetWidth(engine::RoundToInt(engine::Div(natural.x, natural.y, 1) * _sprite->LocalSize().y));
}

// All three have their origins at their left ends.
void InGameFragMessageView::LineUp(engine::Widget& middle) {
  // The first label is taken to start at 0. With an offset of 20, a first label 100 wide and a
  // middle 60 wide, the middle goes to 120 and the last label to 200.
  const float middleX = _killerLabel->LocalSize().x + _offset;
  const float victimX = middleX + middle.LocalSize().x + _offset;
  SetX(middle.Owner(), middleX);
  SetX(_victimLabel->Owner(), victimX);
  if (_background) {
    // If that last label is 80 wide, the line ends at 300; for a suicide it ends at 200. A
    // background that starts at -10 then becomes 310 wide.
    const float end = _frag->IsSuicide() ? victimX : victimX + _victimLabel->LocalSize().x + _offset;
    _background->SetWidth(engine::CeilToInt(end - _background->Owner().LocalPosition().x));
  }
}

void InGameSystemMessageView::Fill(const std::string& term, const ScorePlayer& player, bool isDMMode,
                                   BattleTeam localPlayerTeam) {
  const bool isTeammate = player.Team() == localPlayerTeam;
  const engine::Colour colour = isDMMode ? engine::Colour::White() : isTeammate ? _teammateColor : _enemyColor;
  // The last digit of the term picks the wording: 0 for all against all, 1 for an enemy, 2 for a
  // teammate. A teammate who joins gets Battlescreens/uJoin2.
  const std::string text = engine::Localisation::Translate(term + (isDMMode ? "0" : isTeammate ? "2" : "1"));
  // The colour goes in before the name, so a name that contains the colour placeholder is left as
  // it is.
  _message->SetText(engine::ReplaceAll(engine::ReplaceAll(text, "{color}", colour.HexRgba()), "{name}",
                                       engine::UI::EscapeMarkup(player.UserName())));
}

void InGameChatMessageView::FillAsChatMessage(const BattleChatMessage& m) {
  _baseChatMsg->Fill(m);
}

}  // namespace GameUI::Battle::HUD

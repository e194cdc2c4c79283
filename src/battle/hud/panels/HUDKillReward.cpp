/*
 * Plays the player's rewards as a chain of medals, fed from a queue by one routine. The first
 * medal of a run fades in at the centre; each later one is typed out on a second, rolling item,
 * which then slides into the place of the centre one. The centre item takes over the content at
 * once and the rolling item goes back to rest, ready for the next. Disabling the panel stops the
 * chain and resets both items.
 */
#include "battle/hud/panels/HUDKillReward.h"

#include "battle/hud/HUDHelpers.h"
#include "data/config/BattleServerConfigsController.h"
#include "engine/localisation/Localisation.h"
#include "engine/text/Unicode.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pictures.h"

namespace GameUI::Battle::HUD {

using engine::AlphaTween;
using engine::Ref;
using engine::Routine;
using engine::Tween;
using engine::Vec3;
using GameLogic::Reward::RewardType;

REGISTER(BaseHUDKillRewardItem)
REGISTER(HUDKillRewardRollingItem)
REGISTER(HUDKillRewardItem)
REGISTER(HUDKillReward)

namespace {

constexpr float DELAY_BETWEEN_CHAR_TYPING = 0.005f;
constexpr float LEFT_SHIFT = 50;
constexpr float ACTIVATION_DURATION = 0.2f;
constexpr float ROLL_DURATION = 0.2f;
constexpr float FADE_DURATION = 0.1f;

std::string NameOfReward(RewardType type) {
  return engine::Localisation::Translate(GameLogic::Reward::RewardHelper::GetNameLocalizationTerm(type));
}

// The tween is taken by value because the routine goes on after the caller's reference may be
// gone. It ends as soon as the tween is no longer enabled, whatever the reason.
Routine WaitFor(Ref<Tween> tween) {
  auto runs = [tween] { return tween->Enabled(); };
  co_await engine::While(runs);
}

}  // namespace

void BaseHUDKillRewardItem::ActivateImmidate() {
  // A fade still running would overwrite the alpha set below.
  StopTweens();
  Owner().SetActive(true);
  _mainWidget->SetAlpha(1);
}

void BaseHUDKillRewardItem::DeactivateImmidiate() {
  StopTweens();
  _mainWidget->SetAlpha(0);
  Owner().SetActive(false);
}

void BaseHUDKillRewardItem::SetDefaultState() {
  DeactivateImmidiate();
  Owner().SetLocalPosition(_savedOriginPosition);
}

void BaseHUDKillRewardItem::StopTweens() {
  for (const Ref<Tween>& tween : Owner().GetAll<Tween>()) {
    tween->Stop();
  }
}

void BaseHUDKillRewardItem::ShowPicture(RewardType type) {
  ActivateImmidate();
  _graphic->SetSpriteName(GameLogic::Config::BattleServerConfigsController::RewardsConfig().GetSpriteName(type));
}

void BaseHUDKillRewardItem::ImmidiateFill(RewardType type) {
  ShowPicture(type);
  _text->SetText(NameOfReward(type));
}

Routine BaseHUDKillRewardItem::Fill(RewardType type) {
  ShowPicture(type);
  const std::string name = NameOfReward(type);
  // Length and cut must count in the same units, so that the last round shows the whole name. Ten
  // units take ten waits of 0.005 s, at least 0.05 s together.
  const int length = static_cast<int>(engine::Length16(name));
  for (int typed = 1; typed <= length; ++typed) {
    _text->SetText(std::string(engine::Cut16(name, typed)));
    co_await engine::Seconds(DELAY_BETWEEN_CHAR_TYPING);
  }
}

// Starts the growth and the fade without waiting for them, and ends when the name is typed. With a
// short name the picture can still be fading in at that point.
Routine BaseHUDKillRewardItem::FillWithActivation(RewardType type) {
  if (const Ref<engine::ScaleTween> growth = _graphic->Get<engine::ScaleTween>()) {
    growth->SetDuration(ACTIVATION_DURATION);
    Replay(growth);
  }
  _graphic->SetAlpha(0);
  Tween::Begin<AlphaTween>(_graphic->Owner(), ACTIVATION_DURATION, 1.0f)->SetClock(engine::TweenClock::PhysicsStep);
  co_await Fill(type);
}

Routine BaseHUDKillRewardItem::SimpleDeactivate(float duration) {
  co_await WaitFor(Tween::Begin<AlphaTween>(Owner(), duration, 0.0f));
  // Comes after the wait, as the object has to stay active while it fades. The next fill activates
  // it again and restores its alpha.
  Owner().SetActive(false);
}

Routine BaseHUDKillRewardItem::ComplicateDeactivate(float duration) {
  Tween::Begin<AlphaTween>(Owner(), duration, 0.0f);
  // Both tweens get the same duration, so waiting for the move covers the fade as well. The object
  // stays active with its alpha at 0.
  co_await MoveTo(Owner().LocalPosition() - Vec3::Right() * LEFT_SHIFT, duration);
  Owner().SetLocalPosition(_savedOriginPosition);
}

Routine BaseHUDKillRewardItem::MoveTo(Vec3 localPosition, float duration) {
  return WaitFor(Tween::Begin<engine::PositionTween>(Owner(), duration, localPosition));
}

// The destination is a local position of another item, used here as a local position of this one.
Routine HUDKillRewardRollingItem::Roll(Vec3 destination, float rollDuration) {
  Owner().SetLocalPosition(_savedOriginPosition);
  co_await MoveTo(destination, rollDuration);
  SetDefaultState();
  _graphic->SetAlpha(0);
}

Routine HUDKillRewardItem::RollFill(RewardType type) {
  co_await rollingItem->FillWithActivation(type);
  co_await ComplicateDeactivate(ROLL_DURATION);
  // ComplicateDeactivate has already put this item back at its origin, so the position read here
  // is the resting place. Read before that return, it would lie 50 units too far left.
  co_await rollingItem->Roll(Owner().LocalPosition(), ROLL_DURATION);
  // The rolling item has just hidden itself at this spot; filling without animation makes the two
  // look like one medal.
  ImmidiateFill(type);
}

void HUDKillRewardItem::SetDefaultState() {
  BaseHUDKillRewardItem::SetDefaultState();
  rollingItem->SetDefaultState();
}

void HUDKillReward::Add(RewardType type) {
  _medalsQueue.push_back(type);
  // A running routine picks the new entry up by itself, and a second one would fight it for the
  // same items. While the panel is inactive the reward just waits for OnEnabled.
  if (!_medalsQueueRoutine && Owner().ActiveInHierarchy()) {
    _medalsQueueRoutine = StartRoutine(MedalsQueueRoutine());
  }
}

void HUDKillReward::OnEnabled() {
  if (!_medalsQueue.empty()) {
    _medalsQueueRoutine = StartRoutine(MedalsQueueRoutine());
  }
}

void HUDKillReward::OnDisabled() {
  _medalsQueue.clear();
  StopAllRoutines();
  if (rewardItem) {
    // Puts back a medal caught halfway through a move or fade; the override resets the rolling
    // item too.
    rewardItem->SetDefaultState();
  }
}

Routine HUDKillReward::MedalsQueueRoutine() {
  while (!_medalsQueue.empty()) {  // again when one comes while the last one fades
    // With three rewards queued, the first uses FillWithActivation and the other two RollFill.
    // After the fade isFirst starts as true again, because no medal is left to push out.
    for (bool isFirst = true; !_medalsQueue.empty(); isFirst = false) {
      const RewardType type = _medalsQueue.front();
      _medalsQueue.pop_front();
      if (isFirst) {
        co_await rewardItem->FillWithActivation(type);
      } else {
        if (type != RewardType::UseKillstrike) {
          PlayUISound(BattleSoundEventType::ShowMedal);
        }
        co_await rewardItem->RollFill(type);
      }
      co_await engine::Seconds(_interval);
    }
    // A reward added during this fade starts no routine of its own; the outer loop finds it.
    co_await rewardItem->SimpleDeactivate(FADE_DURATION);
  }
}

}  // namespace GameUI::Battle::HUD

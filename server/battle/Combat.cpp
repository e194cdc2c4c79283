/*
 * Works out what hits do to fighters and units, and what follows from a death. Shots and the ticks
 * of lasting effects go through a Volley: Hit takes health and armour at once but only notes who
 * was wounded, and Settle then reports the new health and hands the dead to Kill. The event that
 * shows the hit is sent between the two, so clients hear of a shot before the death it caused.
 * Kill counts, rewards and reports a death, and Bury does what the end of a life needs, also when
 * Withdraw ends it without a killer.
 */
#include "server/battle/Combat.h"

#include <cmath>

#include "server/battle/Armoury.h"
#include "server/battle/Killstreaks.h"
#include "server/battle/Match.h"
#include "server/battle/Scores.h"
#include "server/battle/Units.h"
#include "server/battle/modes/Mode.h"

namespace server {
namespace {

using Key = TarskParameterKeys;

constexpr Vec3 CHEST(0, 1.2f, 0);
constexpr int IMPACT_TICK = 500;
constexpr std::size_t MOST_TARGETS = 32;

// Kind is a unit type or a weapon type depending on By, so it means nothing until By has been
// compared.
bool Is(const Cause& cause, BattleUnitType type) {
  return cause.By == KillerType::BattleUnit && cause.Kind == Byte(type);
}

bool IsBlade(const Cause& cause) {
  return cause.By == KillerType::Weapon && Weapon{.Type = static_cast<WeaponType>(cause.Kind)}.IsMelee();
}

// The rewards of a series follow each other, from that for two on.
void AddSeries(std::vector<RewardType>& rewards, RewardType forTwo, int length) {
  static constexpr int STEPS[] = {2, 3, 4, 5, 10, 15, 20, 25, 26};
  // Lengths between the steps earn nothing, and those above 26 count as 26, so from there on each
  // kill earns the last reward. A length of 5 is at index 3 and gives the third reward after
  // forTwo; the nine rewards must therefore follow each other in the enum.
  const int* step = std::ranges::find(STEPS, std::min(length, std::end(STEPS)[-1]));
  if (step != std::end(STEPS)) {
    rewards.push_back(static_cast<RewardType>(static_cast<int>(forTwo) + (step - STEPS)));
  }
}

void CountShot(Fighter& shooter, const Weapon& weapon, bool isShot, bool isHit) {
  for (Counters* counters : {&shooter.Score.Record.Totals, &shooter.Score.Record.Weapons[weapon.Id]}) {
    (*counters)["sh"] += isShot;
    (*counters)["hi"] += isHit;
  }
}

}  // namespace

Parameters HealthOf(const Fighter& fighter) {
  return {{TarskEventKey::ActorNr, fighter.Actor},
          {TarskGameKeys::Health, fighter.Health},
          {TarskGameKeys::MaxHealth, fighter.MaxHealth},
          {TarskGameKeys::Energy, fighter.Armour},
          {TarskGameKeys::MaxEnergy, fighter.Carried.Armour}};
}

// ---- damage

bool Volley::Reaches(const Fighter& attacker, const Fighter& victim) const {
  if (!victim.IsAlive() || _match.Now() < victim.ShieldedUntil || !_match.Rules().MayHurt()) {
    return false;
  }
  // A fighter can hurt himself only with a blast. Others are hurt when they are enemies, or when
  // the room allows friendly fire.
  return attacker.Actor == victim.Actor ? _cause.IsBlast
                                        : _match.Settings().FriendlyFire || _match.AreEnemies(attacker, victim);
}

float Volley::ShareOf(const Fighter& attacker, const Fighter& victim, PlayerHitZone zone) const {
  const Catalogue& goods = _match.Goods();
  const Loadout& worn = victim.Carried;
  // Protection is in percent, so 20 leaves 0.8 of the damage. On a head hit the head's own
  // protection multiplies in as well: with a head factor of 2 and head protection of 50, that
  // makes 0.8 * 2 * 0.5 = 0.8.
  float share = 1 - (_cause.IsBlast ? worn.BlastProtection : worn.ShotProtection) / 100;
  if (zone == PlayerHitZone::HEAD) {
    share *= goods.Rule("head hit") * (1 - worn.HeadProtection / 100);
  } else if (zone != PlayerHitZone::BASE) {
    share *= goods.Rule(zone == PlayerHitZone::NUTS ? "groin hit" : "limb hit");
  }
  // Damage to oneself is scaled by its own rule and skips the bot factors below. The bomb of the
  // game mode is left out, so it strikes its own attacker like anybody else.
  if (attacker.Actor == victim.Actor && !Is(_cause, BattleUnitType::BombInBombGameMode)) {
    return share * goods.Rule(Is(_cause, BattleUnitType::RadioCar) ? "own car" : "own damage");
  }
  // Only bots against players are scaled, by a general rule and by the mode; bots hurt each other
  // in full.
  if (attacker.IsBot() && !victim.IsBot()) {
    share *= goods.Rule("bot damage") * goods.Get("modes", "mode", _match.Settings().Mode)["bots"].get<float>();
  }
  return share;
}

void Volley::Hit(IShotTarget& hit, float damage) {
  // The hits of a shot come from the client, so the damage written in them is wiped before any way
  // out of this method.
  hit.HealthDamage = hit.EnergyDamage = 0;
  const Fighter* attacker = _match.Find(_cause.Attacker);
  if (attacker != nullptr && hit.TargetType == ShotTargetType::BATTLE_UNIT) {
    hit.HealthDamage = _match.Units().Hurt(hit.TargetID, *attacker, static_cast<int>(std::lround(damage)));
  }
  Fighter* victim = hit.TargetType == ShotTargetType::PLAYER ? _match.Find(hit.TargetID) : nullptr;
  // A hit on a unit ends here too, as it has no victim among the fighters.
  if (attacker == nullptr || victim == nullptr || !Reaches(*attacker, *victim)) {
    return;
  }
  const auto zone = _cause.IsBlast ? PlayerHitZone::BASE : static_cast<PlayerHitZone>(hit.HitZone);
  // Protection above 100 percent would make the loss negative and heal the victim, hence the floor
  // of 0.
  const int loss = std::max(static_cast<int>(std::lround(damage * ShareOf(*attacker, *victim, zone))), 0);
  // The armour takes half of it, as long as it lasts.
  hit.EnergyDamage = std::min(victim->Armour, loss / 2);
  // Health takes what the armour didn't. A loss of 51 costs 25 armour and 26 health, but with only
  // 10 armour left it costs 10 and 41.
  hit.HealthDamage = std::min(victim->Health, loss - hit.EnergyDamage);
  victim->Armour -= hit.EnergyDamage;
  victim->Health -= hit.HealthDamage;
  if (loss > 0) {
    // What was really taken, not the full loss. HelperOf later finds the assist in these sums.
    victim->Wounds[attacker->Actor] += hit.HealthDamage + hit.EnergyDamage;
    // A later hit replaces the zone, but a dead victim is no longer reached, so for him the zone
    // of the deadly hit remains.
    _wounded[victim->Actor] = zone;
  }
}

void Volley::Blast(IShotTarget& hit, float damage, float radius) {
  constexpr float AT_THE_EDGE = 0.2f;
  // A target whose place isn't known counts as standing at the edge. The share is capped at 1, so
  // one beyond the radius is still hit as at the edge; whom to hit is up to the caller.
  const float way = std::min(DistanceTo(hit).value_or(radius) / std::max(radius, 1.0f), 1.0f);
  // Falls off with the square of the distance: 100 damage with a radius of 400 is still 80 at 200,
  // and 20 at the edge.
  Hit(hit, damage * std::lerp(1.0f, AT_THE_EDGE, way * way));
}

std::optional<float> Volley::DistanceTo(const IShotTarget& hit) const {
  std::optional<Vec3> place;
  if (hit.TargetType == ShotTargetType::BATTLE_UNIT) {
    place = _match.Units().PlaceOf(hit.TargetID);
  } else if (const Fighter* fighter = _match.Find(hit.TargetID)) {
    place = fighter->Position + CHEST;
  }
  return place ? std::optional((*place - _cause.From).Length()) : std::nullopt;
}

void Volley::Settle() {
  // The list is emptied before anybody dies, so whatever a death sets off can't disturb the loop,
  // and a second call reports nobody twice.
  for (const auto& [actor, zone] : std::exchange(_wounded, {})) {
    Fighter& victim = *_match.Find(actor);
    _match.Tell(Event::UpdatePlayerEnergy, HealthOf(victim));
    if (!victim.IsAlive()) {
      _match.Combat().Kill(victim, _cause, zone);
    }
  }
  _match.Units().ClearWrecks();
}

// ---- shots and boosters

void Combat::Shoot(const Request& request) {
  using Field = TarskTransformKeys;
  // The request is read and checked in full before a round is spent, so a refused shot costs no
  // ammunition.
  Fighter& shooter = request.Actor;
  const auto type = request.Data.Get<std::uint8_t>(Key::WeaponType);
  Parameters event{{TarskEventKey::ActorNr, Byte(shooter.Actor)},
                   {Field::Position, CheckedPlace(request.Data.Get<Vec3>(Field::Position))},
                   {Field::Rotation, request.Data.Get<int>(Field::Rotation)},
                   {Key::WeaponType, type}};
  if (const std::uint8_t* launch = request.Data.Find<std::uint8_t>(Field::Launch)) {
    event[Field::Launch] = *launch;
  }
  std::vector<ShotTarget> hits;
  request.Data.Read(Key::Targets, hits);
  if (hits.size() > MOST_TARGETS || type == Byte(WeaponType::ROCKET_LAUNCHER)) {
    throw Denied("No such shot");
  }
  // A client goes on shooting until it hears that its weapon is empty or gone.
  Weapon* weapon = shooter.Find(static_cast<WeaponType>(type));
  if (weapon == nullptr || !_match.Armoury().SpendRound(shooter, *weapon)) {
    return;
  }

  // One roll decides for the whole shot, so all its pellets are critical or none is.
  const bool isCritical = _match.Roll(100) < weapon->CriticalChance;
  const float share = isCritical ? _match.Goods().Rule("critical hit") : 1;
  // Distances are measured from the position the match keeps for the shooter, not from the one in
  // the request.
  Volley volley(_match, {shooter.Actor, KillerType::Weapon, type, weapon->Id, shooter.Position + CHEST});
  std::map<std::pair<ShotTargetType, int>, int> pellets;
  for (ShotTarget& hit : hits) {
    // One target can't be struck by more pellets than the weapon fires: with 8 pellets, the ninth
    // hit on the same target does nothing. It still goes through Hit, which clears the damage the
    // client wrote.
    const bool isPossible = ++pellets[{hit.TargetType, hit.TargetID}] <= weapon->Pellets;
    volley.Hit(hit, isPossible ? share * weapon->DamageAt(volley.DistanceTo(hit).value_or(0)) : 0);
  }
  // A blade's launch is its swing. Whom that meets comes as a second shot, if it meets somebody.
  CountShot(shooter, *weapon, event.Has(Field::Launch) == weapon->IsMelee(), volley.HasHurt());
  if (!hits.empty()) {
    event[Key::Targets] = hits;
    event[Field::CriticalHit] = isCritical;
  }
  // Not before the loop, since the event carries the damage that Hit has filled in.
  _match.Tell(Event::Shot, event);
  volley.Settle();
}

void Combat::Stab(const Request& request) {
  Fighter& fighter = request.Actor;
  if (const Weapon* knife = fighter.Find(WeaponType::ONE_HANDED_COLD_ARMS)) {
    CountShot(fighter, *knife, true, false);
  }
  _match.Tell(Event::LaunchKnife, {{TarskEventKey::ActorNr, fighter.Actor}, {TarskEventKey::Data, Table()}});
}

void Combat::UseBooster(const Request& request) {
  using Field = TarskBoosterKeys;
  Fighter& user = request.Actor;
  std::optional<Booster>& booster = user.Carried.Booster;
  // Only the booster in his own loadout can be used, and only while some are left.
  if (!booster || booster->Id != request.Data.Get<std::int16_t>(Field::BoosterId) || booster->Left == 0) {
    throw Denied("No such booster");
  }
  --booster->Left;
  const int used = ++user.Score.Record.Boosters[booster->Id];
  // Neither health nor armour goes above its maximum, so what is too much is lost.
  user.Health = std::min(user.Health + booster->Value, user.MaxHealth);
  if (booster->MendsArmour) {
    user.Armour = std::min(user.Armour + booster->Value, user.Carried.Armour);
  }
  // Only the user is told how many he has used. The others learn that he used one, and then
  // everybody gets his new health.
  _match.Answer(user, Operation::ActivateBooster,
                {{Field::BoosterId, Short(booster->Id)}, {Field::BoosterUsedCount, Short(used)}});
  _match.TellOthers(user, Event::ActivateBooster, {{TarskEventKey::ActorNr, Byte(user.Actor)}});
  _match.Tell(Event::UpdatePlayerEnergy, HealthOf(user));
}

// ---- impacts

void Combat::Afflict(Fighter& victim, const Impact& impact) {
  // The life is noted too, so that an effect doesn't follow the victim past his death.
  const Affliction affliction{impact, victim.Lives, _match.Now() + impact.Duration};
  // Only a new effect starts ticking. One of the same type that is still running gets the new end
  // and strength, and its next tick picks them up; a second chain of ticks would double the
  // damage.
  if (_afflictions.insert_or_assign({victim.Actor, impact.Type}, affliction).second) {
    Tick(victim.Actor, impact.Type);
  }
}

// A client ends an effect by itself when its ticks stop.
void Combat::Tick(int actor, ImpactType type) {
  // A copy, because the entry may be erased or replaced while the tick is being handled.
  const Affliction affliction = _afflictions.at({actor, type});
  const Fighter* victim = _match.Find(actor);
  // Erasing the entry ends the chain, and lets the next Afflict start a new one. The first tick
  // comes at once, so an effect of 2000 ms strikes at 0, 500, 1000 and 1500, and the tick at 2000
  // only cleans up.
  if (victim == nullptr || !victim->IsAlive() || victim->Lives != affliction.Life || _match.Now() >= affliction.Until) {
    _afflictions.erase({actor, type});
    return;
  }
  _match.After(IMPACT_TICK, [=, this] { Tick(actor, type); });
  Volley volley(_match, affliction.What.Cause);
  IShotTarget hit{Byte(actor), ShotTargetType::PLAYER};
  volley.Hit(hit, affliction.What.Damage);
  _match.Tell(Event::Impact, {{Key::TargetID, Byte(actor)},
                              {Key::ImpactType, Byte(type)},
                              {Key::KillerHealth, Short(hit.HealthDamage)},
                              {Key::KillerEnergy, Short(hit.EnergyDamage)},
                              {Key::ImpactValue, Byte(affliction.What.Strength)}});
  volley.Settle();
}

// ---- deaths

std::vector<RewardType> Combat::CountKill(Fighter& killer, Fighter& victim, const Cause& cause, PlayerHitZone zone) {
  using enum RewardType;
  Tally& score = killer.Score;
  std::vector<RewardType> rewards;
  // The arguments are worked out whether or not the reward is due, so the exchanges and increments
  // in the calls below take place at every kill.
  const auto note = [&](bool isSo, RewardType reward, const char* total = nullptr) {
    if (isSo) {
      rewards.push_back(reward);
    }
    if (isSo && total != nullptr) {
      ++score.Record.Totals[total];
    }
  };
  const bool isHead = zone == PlayerHitZone::HEAD;
  const bool isGroin = zone == PlayerHitZone::NUTS;
  const int domination = static_cast<int>(_match.Goods().Rule("domination"));
  note(true, Kill, "k");
  note(isHead, KillCabine, "hs");
  note(isGroin, KillEngine, "ns");
  note(IsBlade(cause), KillWithKnife);
  note(Is(cause, BattleUnitType::Grenade), KillGrenade);
  // The exchange returns the old value, so only the kill that finds the flag unset earns this.
  note(!std::exchange(_match.Scores().HasBloodFlown, true), KillFirstBlood);
  // The victim's run of kills against this killer ends here. It is a revenge if that run was long
  // enough for a domination.
  note(std::exchange(victim.Score.Unanswered[killer.Actor], 0) >= domination, KillRevenge, "re");
  // Equality, not at least, so the reward comes once in a run: with a rule of 4, the fourth
  // unanswered kill earns it and the fifth doesn't.
  note(++score.Unanswered[victim.Actor] == domination, KillDomination, "dom");
  // A killer may be dead before his hit is settled. Bury has then ended his series, and this kill
  // must not begin a new one.
  if (killer.IsAlive()) {
    AddSeries(rewards, KillX2, ++score.Series);
    // Any other kill sets this series back to 0, for which AddSeries gives nothing.
    AddSeries(rewards, KillX2Cabine, score.HeadSeries = isHead ? score.HeadSeries + 1 : 0);
    AddSeries(rewards, KillX2Engine, score.GroinSeries = isGroin ? score.GroinSeries + 1 : 0);
  }
  if (cause.By == KillerType::Weapon) {
    Counters& weapon = score.Record.Weapons[cause.ItemId];
    ++weapon["k"];
    weapon["hs"] += isHead;
    weapon["ns"] += isGroin;
  }
  victim.Score.Record.Totals["dhs"] += isHead;
  victim.Score.Record.Totals["dns"] += isGroin;
  return rewards;
}

// The other enemy who has hurt the victim most, when that was enough.
Fighter* Combat::HelperOf(const Fighter& killer, const Fighter& victim) const {
  Fighter* helper = nullptr;
  // Starts at the least damage that counts as help and rises with each better candidate. With a
  // rule of 40, wounds of 30, 45 and 60 make the one with 60 the helper, and with 30 alone there
  // is none.
  int most = static_cast<int>(_match.Goods().Rule("assist"));
  for (const auto& [actor, damage] : victim.Wounds) {
    Fighter* other = _match.Find(actor);
    if (other != nullptr && actor != killer.Actor && _match.AreEnemies(*other, victim) && damage >= most) {
      helper = other;
      most = damage;
    }
  }
  return helper;
}

void Combat::Kill(Fighter& victim, const Cause& cause, PlayerHitZone zone) {
  constexpr float PUSH = 3;
  constexpr float BLAST_PUSH = 8;
  Scores& scores = _match.Scores();
  // Used without a check: Hit wounds nobody unless it has found the attacker in the match.
  Fighter& killer = *_match.Find(cause.Attacker);
  // When they aren't enemies, as with friendly fire, the killer gets no rewards and the mode hears
  // of no kill, but the victim's death still counts.
  const bool isEarned = _match.AreEnemies(killer, victim);
  const bool isBomb = Is(cause, BattleUnitType::BombInBombGameMode);
  std::vector<RewardType> ofVictim;
  ++victim.Score.Record.Totals["d"];
  // Whoever dies by the bomb of the game mode is no suicide, even if the bomb is his.
  if (killer.Actor == victim.Actor && !isBomb) {
    ++victim.Score.Record.Totals["s"];
    ofVictim.push_back(RewardType::Suicide);
  } else if (IsBlade(cause)) {
    ofVictim.push_back(RewardType::DeathByKnife);
  }
  Table kill{{Key::ActorID, killer.Actor},
             {Key::TargetID, victim.Actor},
             {Key::KillerType, static_cast<int>(cause.By)},
             {Key::KillerDamageSourceInnerType, cause.Kind},
             {Key::KillerDamageSourceDataBaseID, cause.ItemId},
             {Key::KillType, isEarned ? scores.Grant(killer, CountKill(killer, victim, cause, zone)) : engine::Bytes()},
             {Key::DeadType, scores.Grant(victim, ofVictim)},
             {Key::KillerHealth, killer.Health},
             {Key::KillerEnergy, killer.Armour},
             {Key::PlayerLevel, Short(killer.Level)},
             {Key::HitZone, Byte(zone)},
             {Key::CharacterThrowingDir,
              (victim.Position + CHEST - cause.From).Normalised() * (cause.IsBlast ? BLAST_PUSH : PUSH)}};
  // Nobody is credited with helping the bomb.
  if (Fighter* helper = isBomb ? nullptr : HelperOf(killer, victim)) {
    ++helper->Score.Record.Totals["ka"];
    kill[Key::KillAssist] = helper->Actor;
    kill[Key::AssistType] = scores.Grant(*helper, {RewardType::KillAssist});
  }
  // Clients hear of the death first, and only then of what the victim drops and what the mode
  // makes of it.
  _match.Tell(Event::KillPlayer, {{TarskEventKey::Data, kill}});
  _match.Armoury().LetFall(victim);
  Bury(victim);
  if (isEarned) {
    // Comes after Bury, so the mode has already been told that the victim is gone when it judges
    // the kill.
    _match.Rules().OnKill(killer, victim, cause);
  }
}

void Combat::Withdraw(Fighter& fighter) {
  fighter.Health = 0;
  fighter.Primed.reset();
  // He is named as his own killer with the mode as the cause. No death, suicide or reward is
  // counted, and nothing is dropped.
  _match.Tell(Event::KillPlayer,
              {{TarskEventKey::Data, Table{{Key::ActorID, fighter.Actor},
                                           {Key::TargetID, fighter.Actor},
                                           {Key::KillerType, static_cast<int>(KillerType::GameMode)}}}});
  Bury(fighter);
}

void Combat::Bury(Fighter& victim) {
  victim.DiedAt = _match.Now();
  // All three series end with the life, while the unanswered kills live on for dominations and
  // revenge.
  victim.Score.Series = victim.Score.HeadSeries = victim.Score.GroinSeries = 0;
  _match.Killstreaks().OnDeath(victim);
  _match.Rules().OnGone(victim);
}

}  // namespace server

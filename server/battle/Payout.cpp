/*
 * Turns the result of a battle into rewards, statistics and changes of the players' accounts. At
 * the end RewardPlaces grants each fighter his rewards through Scores, which adds them to his
 * Score; PayFighter then books that Score into the player's record and account. So the places have
 * to be rewarded before anyone is paid. Who leaves early goes through PayLeaver, which rewrites
 * his earnings first and then takes the same way to the account.
 */
#include "server/battle/Payout.h"

#include <cmath>

#include "server/GameLogic.h"
#include "server/Gifts.h"
#include "server/battle/Scores.h"
#include "server/battle/modes/Mode.h"

namespace server {
namespace {

using enum RewardType;

// The rewards of the places follow each other; the last one is also for all behind it.
RewardType ForPlace(RewardType first, RewardType last, int place) {
  // Place 0 is the best. With eight places in a row, place 7 gives the last reward and place 11 is
  // held at the same one.
  return static_cast<RewardType>(std::min(static_cast<int>(first) + place, static_cast<int>(last)));
}

// The profile takes both together for his battles: a draw, and one that he leaves, are battles that he hasn't won.
void CountResult(Fighter& fighter, bool hasWon) {
  ++fighter.Score.Record.Totals[hasWon ? "w" : "l"];
  fighter.Score.Record.Deeds["wins"] += hasWon;
}

void RewardAlone(Scores& scores, Fighter& fighter, int place) {
  scores.GrantLate(fighter, EndRoundDM);
  scores.GrantLate(fighter, ForPlace(End1stDM, End8stDM, place));
  CountResult(fighter, place == 0);
}

void RewardInTeam(Scores& scores, Fighter& fighter, int place, BattleTeam winner) {
  const bool hasWon = winner == fighter.Team;
  // In a draw the winner is None, so nobody of the two teams has won: each gets EndRoundTeam here
  // and a draw's reward for his place below.
  scores.GrantLate(fighter, hasWon ? EndRoundWinTeam : EndRoundTeam);
  ++fighter.Score.Record.Deeds["team battles"];
  CountResult(fighter, hasWon);
  if (winner == BattleTeam::None) {
    return scores.GrantLate(fighter, ForPlace(End1stTeamDraw, End5stTeamDraw, place));
  }
  scores.GrantLate(fighter, hasWon ? ForPlace(End1stTeamWin, End5stTeamWin, place)
                                   : ForPlace(End1stTeamLose, End5stTeamLose, place));
}

Json AmountsOf(const Worth& earned, const Scores& scores, bool hasPremium) {
  using Value = Vexil::Network::Nexar::Battle::RewardItemKey;
  // The factor belongs to the currency, so each can grow differently: 15 with a factor of 1.5
  // gives 22.5, rounded to 23. The rewards need a KoefPremium row, since ValueOf gives 0 without
  // one and a premium player would get nothing.
  const auto raised = [&](int amount, Value key) {
    return hasPremium ? static_cast<int>(std::lround(static_cast<float>(amount) * scores.ValueOf(KoefPremium, key)))
                      : amount;
  };
  return {{"experience", raised(earned.Experience, Value::Exp)},   {"vcur", raised(earned.Credits, Value::VCurrency)},
          {"rcur", raised(earned.Gold, Value::RCurrency)},         {"pcur", raised(earned.Keys, Value::PVPCurrency)},
          {"scur", raised(earned.SeasonPoints, Value::SCurrency)}, {"trop", raised(earned.Trophies, Value::Trophie)}};
}

}  // namespace

std::vector<Fighter*> RankingOf(Match& match) {
  std::vector<Fighter*> ranking;
  for (const int actor : match.Scores().Ranking()) {
    // The ranking holds actor numbers, and whoever can't be found in the match any more is left
    // out.
    if (Fighter* fighter = match.Find(actor)) {
      ranking.push_back(fighter);
    }
  }
  for (auto& [actor, fighter] : match.Fighters()) {
    if (!fighter.FirstSpawn) {
      ranking.push_back(&fighter);
    }
  }
  return ranking;
}

// Who never came to life has no place.
void RewardPlaces(World& world, Match& match) {
  // Read before anything is granted: a reward may carry team points, and these could change the
  // leader halfway through the loop.
  const BattleTeam winner = match.Scores().Leader();
  // Each team counts its own places. If the ranking is Swat, Terror, Swat, they get the places 0,
  // 0 and 1.
  std::map<BattleTeam, int> places;
  for (Fighter* fighter : RankingOf(match)) {
    if (!fighter->FirstSpawn) {
      continue;
    }
    if (match.Rules().IsForAll()) {
      RewardAlone(match.Scores(), *fighter, places[fighter->Team]++);
    } else {
      RewardInTeam(match.Scores(), *fighter, places[fighter->Team]++, winner);
    }
    // The results tell what he really loses.
    if (!fighter->IsBot()) {
      int& trophies = fighter->Score.Earned.Trophies;
      // A loss can't be greater than what the account holds: 30 lost with 12 in the account
      // becomes 12. Bots are left out because there is no account to look up.
      trophies = std::max(trophies, -(*world.Find(fighter->UserId))["info"]["trop"].get<int>());
    }
  }
}

void PayFighter(World& world, Match& match, Fighter& fighter) {
  constexpr int MINUTE = 60'000;
  // Without a first spawn there is no playing time to count, and the value is dereferenced below.
  if (!fighter.FirstSpawn) {
    return;
  }
  const Tally& score = fighter.Score;
  // A copy, so that the totals filled in here don't stay in the fighter's own score.
  BattleRecord record = score.Record;
  record.Totals["k"] = record.Totals["mki"] = score.Kills();
  record.Totals["d"] = score.Count("d");
  record.Totals["mdo"] = score.Count("dom");
  record.Totals["mre"] = score.Count("re");
  record.Totals["mpo"] = score.Earned.Points;
  // Half a minute is added so that the division rounds to the nearest minute: 90 seconds count as
  // 2, 89 as 1.
  record.Totals["pt"] = static_cast<int>((match.Now() - *fighter.FirstSpawn + MINUTE / 2) / MINUTE);

  Player& player = *world.Find(fighter.UserId);
  AddBattle(world, player, record);
  Json amounts = AmountsOf(score.Earned, match.Scores(), player["info"].value("pE", std::int64_t{0}) > world.Now());
  Credit(world, player, amounts);
  // The trophies have been credited by now; the summary of the last battle is kept without them.
  amounts.erase("trop");
  player["lastBattle"] = std::move(amounts);
  SendSave(world, player);
}

void PayLeaver(World& world, Match& match, Fighter& fighter) {
  // Only the points stay, because PayFighter writes them into his statistics. This has to come
  // before the grant below, or the price of leaving would be wiped out too.
  fighter.Score.Earned = {.Points = fighter.Score.Earned.Points};
  match.Scores().GrantLate(fighter, LeaveBattle);
  CountResult(fighter, false);
  PayFighter(world, match, fighter);
}

}  // namespace server

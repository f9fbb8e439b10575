/*
 * Builds the rankings of events from the bots' invented points and the players' recorded ones, and
 * mails the rewards when a ranking has ended. Nothing of a ranking is stored: it is computed again
 * from the progress records whenever it is needed. Mailing therefore works only while the records
 * of the old opening still exist, and a mark in each record keeps a player from getting the same
 * rewards twice.
 */
#include "gameserver/ActivityRanks.h"
#include "config/tables/ActivityCfg.h"
#include "core/Format.h"
#include "gameserver/ActivityProgress.h"
#include "gameserver/Company.h"
#include "gameserver/Mail.h"
#include "gameserver/Progress.h"

namespace {
// ---------------------------------------------------------------- points

int botPoints(int kind, int level, int botRank)
{
	constexpr int POINTS_PER_LEVEL = 120, LEVELS_PER_WIN = 5;
	constexpr int BEST_LOW_SCORE = 23, LOW_SCORE_STEP = 2; // each further bot has this many points less
	switch(kind) {
	case ActivityKind::boxHunt:
	// The best bot gets 23 points and the second 21. The twelfth gets 1, and so do all after it,
	// because the formula would go below 1 from there on.
	case ActivityKind::riverLamps: return std::max(1, BEST_LOW_SCORE - (botRank - 1) * LOW_SCORE_STEP);
	case ActivityKind::fingerGuess: return level / LEVELS_PER_WIN; // wins in a row
	default: return level * POINTS_PER_LEVEL;
	}
}

// 0 if the player didn't take part.
int pointsOfPlayer(Player &player, const ActivityInstanceRow &row, int suiteId)
{
	const auto &progressByEvent = player.data<PlayerActivities>().progressByEvent;
	const auto it = progressByEvent.find(row.id);
	if(it == progressByEvent.end())
		return 0;

	const ActivityProgress &progress = it->second;
	// Progress that continues may carry the suiteId of an earlier opening, so that id isn't
	// compared for such events.
	const bool isFromThisOpening = keepsActivityProgress(row) || progress.suiteId == suiteId;
	const auto points = progress.counts.find(0);
	return isFromThisOpening && points != progress.counts.end() ? points->second : 0;
}

DATA_ACT_RANK makeRank(const Player &player, int points)
{
	const auto &role = player.role.ga;
	return {.player_id = player.id,
			.player_name = role.name,
			.player_career = role.career,
			.player_lv = role.lv,
			.point = points};
}

// ---------------------------------------------------------------- rewards

bool hasRankRewards(int kind)
{
	using enum ActivityKind::Value;
	constexpr int RANKED[] = {drawRanks,	  rechargeRanks, boxHunt,			riverLamps,
							  mountsAndDraws, mounts,		 rechargeRanksOfAll};
	return std::ranges::count(RANKED, kind) > 0;
}

void mailRankReward(Player &player, const ActivityInstanceRow &row, int rank)
{
	// Both ends of a tier belong to it. A player without a rank has rank 0 and gets no mail,
	// because the first tier starts at 1.
	for(auto &tier : listRankRewards(player, row))
		if(tier.start_rank <= rank && rank <= tier.end_rank)
			putIntoMailBox(player, {.sender_name = "system",
									.title = table<ActivityCfg>().getTemplatesByID(row.act_template_id)->title,
									.content = fillPlaceholders("榜上第%d名。名字留在榜上，这些您带走。", {rank}),
									.attachment = tier.rewards});
}
}

ActivityRanking makeActivityRanking(Player &player, const ActivityInstanceRow &row, int suiteId)
{
	auto allBots = bots(player.server);
	// With the highest level first, the bots' points never rise along the list, which the
	// insertion of the players below depends on.
	std::ranges::stable_sort(allBots, std::greater(), [](auto &bot) { return bot->role.ga.lv; });
	ActivityRanking ranking;
	auto &ranks = ranking.ranks;
	for(auto &bot : allBots)
		ranks.push_back(makeRank(*bot, botPoints(row.act_template_id, bot->role.ga.lv, ranks.size() + 1)));

	for(auto &competitor : humanPlayers(player.server)) {
		const int points = pointsOfPlayer(*competitor, row, suiteId);
		if(points <= 0)
			continue;
		// A player goes before everyone with the same points: among 4800, 3600 and 2400, a player
		// with 3600 becomes second and the bot third.
		const auto firstNotBetter = std::ranges::find_if(ranks, [=](auto &rank) { return rank.point <= points; });
		ranks.insert(firstNotBetter, makeRank(*competitor, points));
	}

	// The ranks can be numbered only now, because every insertion moves the entries behind it.
	for(size_t i = 0; i < ranks.size(); i++) {
		ranks[i].rank = i + 1;
		if(ranks[i].player_id == player.id)
			ranking.ownRank = ranks[i].rank;
	}
	return ranking;
}

std::vector<DATA_RANK_REWARDS_CONF> listRankRewards(const Player &player, const ActivityInstanceRow &row)
{
	// The steps of these events aren't ranks.
	if(row.act_template_id == ActivityKind::halberd || row.act_template_id == ActivityKind::fingerGuess)
		return {};
	if(row.act_template_id == ActivityKind::riverLamps) { // has the same rewards as the box hunt
		for(auto &[id, otherRow] : table<ActivityCfg>().getActivityInstances())
			if(otherRow.act_template_id == ActivityKind::boxHunt)
				return listRankRewards(player, otherRow);
		return {};
	}

	// The level of each step is the last rank that gets its rewards.
	std::vector<DATA_RANK_REWARDS_CONF> tiers;
	// Steps with the levels 1, 3 and 10 become the tiers 1 to 1, 2 to 3 and 4 to 10. This needs
	// the steps in ascending order.
	int firstRank = 1;
	for(auto &step : parseActivitySteps(row, player.role.ga.career)) {
		tiers.push_back({firstRank, step.level, step.rewards});
		firstRank = step.level + 1;
	}
	return tiers;
}

void mailRankRewards(GameServer &server, const ActivityInstanceRow &row, int suiteId)
{
	if(!suiteId || !hasRankRewards(row.act_template_id))
		return;
	for(auto &player : humanPlayers(server)) {
		auto &progressByEvent = player->data<PlayerActivities>().progressByEvent;
		const auto progress = progressByEvent.find(row.id);
		const bool hasTakenPart = progress != progressByEvent.end() && progress->second.suiteId == suiteId;
		if(!hasTakenPart || progress->second.rankRewardSent)
			continue;
		// The mark doesn't affect the points, so players who already got their mail still hold
		// their places when the ranking is computed for the next one.
		progress->second.rankRewardSent = true;
		mailRankReward(*player, row, makeActivityRanking(*player, row, suiteId).ownRank);
	}
}

void mailRewardsOfEndedRankings(Player &player)
{
	const auto openEvents = the<ActivityCalendar>().openEvents();
	for(auto &[eventId, progress] : player.data<PlayerActivities>().progressByEvent) {
		// The opening must match as well as the event: if the event is open again, a record from
		// the previous opening belongs to a ranking that has ended.
		const bool isStillOpen = std::ranges::any_of(
			openEvents, [&](auto &event) { return event.row->id == eventId && event.suite->id == progress.suiteId; });
		if(!isStillOpen)
			mailRankRewards(player.server, table<ActivityCfg>().getActivityInstances().at(eventId), progress.suiteId);
	}
}

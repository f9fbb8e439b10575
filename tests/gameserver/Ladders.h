#pragma once
#include "core/Enums.h"
#include "gameserver/Company.h"
#include "gameserver/Modes.h"
#include "gameserver/Progress.h"
#include "gameserver/Skills.h"
#include "gameserver/Tasks.h"
#include "net/messages/pt_23.h"

class Archive;
class RankRewards;

// The ranking of a mode in which players fight copies of each other, as one player sees it. `function` is the mode's
// FunctionIDS, such as Arena or Ring. New players start at the bottom, below the bots. A player who beats a
// better-ranked one swaps ranks with that player.
class Ladder {
public:
	enum ChallengeResult : uint8_t { STARTED, COOLING_DOWN, NO_FIGHTS_LEFT, OPPONENT_GONE, OPPONENT_FIGHTING };
	enum PurchaseResult : uint8_t { BOUGHT, NO_PURCHASES_LEFT, NO_GOLD };
	enum RewardState : uint8_t { NO_REWARD, CLAIMABLE, CLAIMED };
	// PURCHASES_PER_DAY is the number of extra fights that a player can buy per day.
	static constexpr int COOLDOWN_SECONDS = 300, PURCHASES_PER_DAY = 5;
	static constexpr int FIGHT_PRICE = 20, COOLDOWN_PRICE = 50; // in gold; FIGHT_PRICE is for an extra fight

	Ladder(Player &player, int function) : player(player), function(function), record(player.data<Records>()[function])
	{
	}

	int rank() const { return rankOf(player.id); }
	int rankOf(ObjId playerId) const; // the last rank + 1 if this player isn't in the ranking
	ObjId playerAtRank(int rank) const; // 0 if there is no such rank
	// The ranks of `count` opponents to choose from. Batch 1 starts just above the player's rank, higher batches offer
	// better-ranked opponents.
	std::vector<int> opponentRanks(int count, int batch) const;
	// The attributes of the fighter at this rank. Real players have their own. Bots have those of a hero one to three
	// levels below this player; the first ranks are the strongest.
	DATA_BATTLE_ATTR attributesAtRank(int rank) const;
	// Seconds until the player may fight again. Rounded down, so the player needn't wait for the last fraction.
	int cooldownSeconds() const { return std::max(0.0, record.cooldownEnd - now()); }
	int remainingFights() const { return player.dailyData<ModeTimes>().remaining[function]; }
	int remainingPurchases() const; // for today; in the arena, VIPs can buy more extra fights
	PurchaseResult buyExtraFight();
	bool endCooldown(); // ends the cooldown for gold; false if the player has too little

	template <class Defender> Defender describeDefender(int rank) const
	{
		const auto defender = findPlayerById(player.server, playerAtRank(rank));
		const auto &role = defender->role.ga;
		return {.rank = rank,
				.player_id = defender->id,
				.name = role.name,
				.career = role.career,
				.gender = role.gender,
				.level = int16_t(role.lv),
				.power = attributesAtRank(rank).power};
	}

	// Starts a fight, or returns the reason why the player can't fight.
	template <class Reply> Reply challenge(ObjId opponentId)
	{
		const auto opponent = findPlayerById(player.server, opponentId);
		const ChallengeResult result = checkChallenge(opponent.get());
		if(result != STARTED)
			return {.ret = result};

		record.opponentId = opponentId;
		record.startTime = now();
		record.fightKey++;

		const auto &role = opponent->role.ga;
		const int opponentRank = rankOf(opponentId);
		Reply reply{.cipher_key = record.fightKey,
					.rank = opponentRank,
					.defender_id = opponentId,
					.defender_name = role.name,
					.defender_career = role.career,
					.defender_gender = role.gender,
					.defender_level = int16_t(role.lv),
					.defender_wing_id = role.wing_id};
		reply.defender_shining_weapon_id = role.shining_weapon;
		reply.defender_battle_attr = attributesAtRank(opponentRank);
		reply.defender_skill_infos = skillsOf(*opponent);
		return reply;
	}
	bool finishFight(int fightKey, bool won); // false if no fight with this key is running

	template <class Report> std::vector<Report> reports() const
	{
		std::vector<Report> reports;
		for(auto &report : record.reports)
			reports.push_back({.time = report.time,
							   .defender_id = report.defender_id,
							   .defender_name = report.defender_name,
							   .fight_flag = report.fight_flag,
							   .fight_result = report.fight_result,
							   .old_rank = report.old_rank,
							   .new_rank = report.new_rank});
		return reports;
	}
	int unreadReports() const { return record.unreadReports; }
	void markReportsRead() { record.unreadReports = 0; }

	// Once a day, after `rewardHour`, the player gets a new reward to claim, which depends on the current rank. If a
	// bot has the next lower rank, it then attacks the player. Returns true if there is a new reward, or if the player
	// was attacked since the last call.
	bool checkForNews(int rewardHour);
	RewardState dailyRewardState() const;
	int dailyRewardRank() const { return dailyRewardState() == NO_REWARD ? rank() : record.rewardRank; }
	std::vector<DATA_REWARD_ITEM> claimDailyReward(const RankRewards &rewards); // empty if there is no reward to claim
	// Saves or restores the player's ranks, reports and rewards.
	static void serialize(Player &player, Archive &archive);

private:
	struct Record {
		int fightKey = 0; // of the latest fight
		ObjId opponentId; // empty if no fight is running
		double startTime = 0;
		double cooldownEnd = 0; // when the player may fight again, on the wall clock
		std::vector<DATA_ARENA_REPORT> reports; // the latest first
		int unreadReports = 0;
		bool hasNewAttack = false; // whether another player has attacked since the client was last notified
		int rewardDay = 0, rewardRank = 0; // day and rank of the latest daily reward
		bool rewardClaimed = false;
		int savedRank = 0; // only used at the start of the server, to restore the ranking
	};
	using Records = std::map<int, Record>;

	std::vector<ObjId> &playersByRank() const; // everybody's ids, sorted by rank
	std::vector<ObjId> createRanking() const;
	ChallengeResult checkChallenge(const Player *opponent) const; // STARTED if the fight can start
	bool isFighting(ObjId playerId) const; // as challenger or defender
	bool startRewardDay(int rewardHour);
	void addReport(ObjId opponentId, bool hasAttacked, bool won, int oldRank);
	void letBotAttack();

	Player &player;
	const int function;
	Record &record;
};

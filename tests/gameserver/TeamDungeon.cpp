/*
 * Runs the fights of a team dungeon, sweeps that repeat a barrier without a fight, and the rules
 * by which rooms for it are made. A full run goes from startDungeonRun through enterNextMap,
 * onMapCleared and a player's request for the next map, until no map is left and every player in
 * the battle is rewarded. Sweeps advance on the player's tick instead. Both ways use the same
 * daily entries and record the pass through recordPassAndGetRewards, so either one gives the
 * first-pass reward.
 */
#include "config/tables/DungeonCfg.h"
#include "config/tables/MultiCopyCfg.h"
#include "core/Enums.h"
#include "gameserver/Company.h"
#include "gameserver/Finery.h"
#include "gameserver/Friends.h"
#include "gameserver/Guilds.h"
#include "gameserver/Kept.h"
#include "gameserver/Modes.h"
#include "gameserver/NewDay.h"
#include "gameserver/Progress.h"
#include "gameserver/Targets.h"
#include "gameserver/Tasks.h"
#include "gameserver/TeamRun.h"
#include <set>

// Team dungeons: a team fights through the maps of a barrier, one after the other.
namespace {
constexpr double SECONDS_PER_SWEEP_RUN = 3;
constexpr double SECONDS_BETWEEN_RANKINGS = 1;
constexpr size_t MAX_BOT_ROOMS = 3;
constexpr int CLEARS_FOR_TITLE = 10;

// Sweeps add to barriers but not to times, which counts won fights and leads to the title.
struct PassedTeamDungeons {
	std::set<int> barriers;
	int times = 0;
};

// All barriers share the same entries.
uint8_t &remainingTeamEntries(Player &player)
{
	// Returns a reference into the daily data, so that useTeamEntry can lower the number in place.
	return player.dailyData<ModeTimes>().remaining[FunctionIDS::TeamDungeon];
}

// If the player has no entry left, the barrier is still rewarded: a sweep may have used up the last entry during the
// fight.
void useTeamEntry(Player &player)
{
	uint8_t &entries = remainingTeamEntries(player);
	if(entries > 0)
		entries--;
}

std::vector<DATA_REWARD_ITEM> recordPassAndGetRewards(Player &player, const TeamBarrierRow &row)
{
	auto rewards = rewardsForCareer(row.reward, player.role.ga.career);
	// insert reports whether the id was new. The first-pass reward therefore comes once per
	// barrier, on top of the normal one.
	const bool isFirstPass = player.data<PassedTeamDungeons>().barriers.insert(row.id).second;
	if(isFirstPass)
		for(auto &item : rewardsForCareer(row.first_reward, player.role.ga.career))
			rewards.push_back(item);
	return rewards;
}

// ---------------------------------------------------------------- the fight

class DungeonRun : public TeamRun {
public:
	using TeamRun::TeamRun;

	// map starts at 0 and findNextMap looks for map + 1, so the first call enters map 1. The
	// search has to come before map is raised.
	void enterNextMap() // does nothing after the last map
	{
		const DungeonRow *nextMap = findNextMap();
		if(!nextMap)
			return;
		map++;
		cleared = false;
		enterMap(ObjId(nextMap->scene_res_id), foeFactors(barrier().hard_lv));
	}

	void onNextMapRequested() // called when any player asks for the next map, to which the whole team moves
	{
		// enterNextMap resets cleared, so when three players ask for the next map at once, the
		// first request moves the team and the other two do nothing.
		if(cleared)
			enterNextMap();
	}

	void update() override
	{
		TeamRun::update();
		// The base class updates on every call, while the ranking goes out at most once per
		// second.
		if(now() < rankingSentAt + SECONDS_BETWEEN_RANKINGS)
			return;
		rankingSentAt = now();
		sendDamageRanking();
	}

private:
	const TeamBarrierRow &barrier() const { return *table<MultiCopyCfg>().get(room->barrier); }
	const DungeonRow *findNextMap() const { return table<DungeonCfg>().getBaseDungeon(room->barrier, map + 1); }

	void onMapCreated() override
	{
		// The damage isn't reset between maps, so the ranking covers the whole run.
		battle->on<MonsterHurt>([this](const MonsterHurt &hit) { damageByFighter[hit.player_id] += hit.hurt; });
	}

	void onTeamDefeated() override { battle->pushAll(TeamDungeonLost{}); }

	void onMapCleared() override
	{
		// Set before the check for further maps, because onNextMapRequested waits for it. Only
		// clearing the last map goes on to the rewards.
		cleared = true;
		if(isDecided() || findNextMap())
			return;

		// Marked before rewarding, so that another call finds the run decided and pays nothing.
		// The final ranking goes out before the message about the win.
		markDecided();
		sendDamageRanking();
		battle->giveRemainingDrops();
		for(Player *player : battle->allPlayers())
			rewardPlayer(*player);
		battle->pushAll(TeamDungeonWon{room->barrier});
	}

	void rewardPlayer(Player &player)
	{
		// The entry is used up at the win and not when the run starts.
		useTeamEntry(player);
		giveRewards(player, recordPassAndGetRewards(player, barrier()));

		// The title comes with the 10th win, and giveTitle is called again at the 20th, the 30th
		// and so on.
		int &clears = player.data<PassedTeamDungeons>().times;
		clears++;
		if(clears % CLEARS_FOR_TITLE == 0)
			giveTitle(player, TEN_CLEARS_TOGETHER);

		countDailyTaskProgress(player, FunctionIDS::TeamDungeon);
		suggestFriends(player);
	}

	// Suggests team members who aren't the player's friends yet.
	void suggestFriends(Player &player)
	{
		TeammatesToBefriend strangers{room->barrier};
		for(auto &seat : room->seats)
			if(seat.player != &player && !friendIds(player).contains(seat.player->id))
				strangers.friend_infos.push_back(toPlayerCard(*seat.player));
		player.push(strangers);
	}

	void onPlayerLeft(Player &player) override
	{
		// The others are told before the base class handles the departure. The room hears of it
		// only if the fight is still open, someone remains in it and the player still belongs to
		// this room.
		if(!isDecided())
			battle->pushAll(TeammateLeftDungeon{player.role.ga.name});
		TeamRun::onPlayerLeft(player);
		if(!isDecided() && hasPlayers() && Room::of(player) == room)
			room->onPlayerLeftFight(player);
	}

	std::vector<DATA_TEAM_RANK_ITEM> makeDamageRanking()
	{
		// The total includes everyone who did damage, while the rows cover only the current seats.
		// If a fighter has left the room, the shares add up to less than WHOLE.
		int64_t totalDamage = 0;
		for(auto &[id, damage] : damageByFighter)
			totalDamage += damage;
		// Avoids dividing by 0 before the first hit. The empty ranking also means that no message
		// is sent.
		if(totalDamage <= 0)
			return {};

		constexpr int WHOLE = 10000; // shares are in hundredths of a percent
		std::vector<DATA_TEAM_RANK_ITEM> ranking;
		for(auto &seat : room->seats) {
			// Kept in 64 bits because it is multiplied by 10000 before dividing. The division
			// rounds down: 1 of 3 gives 3333, which is 33.33 percent.
			const int64_t damage = damageByFighter[seat.player->id];
			ranking.push_back({.player_name = seat.player->role.ga.name,
							   .hurt = int(damage),
							   .hurt_rate = int(damage * WHOLE / totalDamage)});
		}
		// Being stable, the sort leaves players with equal damage in seat order. They still get
		// different ranks.
		std::ranges::stable_sort(ranking, std::greater(), &DATA_TEAM_RANK_ITEM::hurt);
		for(size_t i = 0; i < ranking.size(); i++)
			ranking[i].rank = i + 1;
		return ranking;
	}

	void sendDamageRanking()
	{
		const auto ranking = makeDamageRanking();
		// Each player gets the whole ranking together with their own row, which is found by name.
		for(Player *player : battle->allPlayers())
			for(auto &ownRow : ranking)
				if(ownRow.player_name == player->role.ga.name)
					player->push(TeamDungeonDamageRanking{ownRow.rank, ownRow.hurt, ownRow.hurt_rate, ranking});
	}

	int map = 0; // number of the current map, counted from 1
	double rankingSentAt = 0; // on the wall clock
	bool cleared = false;
	std::map<ObjId, int64_t> damageByFighter;
};

void enterNextDungeon(Player &player, const EnterNextDungeon &)
{
	// The cast gives null if the player is in no run or in one of another kind, and the request is
	// then ignored.
	if(const auto run = std::dynamic_pointer_cast<DungeonRun>(TeamRun::of(player)))
		run->onNextMapRequested();
}

// ---------------------------------------------------------------- sweeps

struct Sweep {
	int barrier = 0, remainingRuns = 0;
	double nextRunTime = 0; // on the wall clock
};

TeamDungeonSweepStarted startSweep(Player &player, const StartTeamDungeonSweep &request)
{
	enum Refusal : uint8_t { LEVEL_TOO_LOW = 1, NO_ENTRIES_LEFT, ALREADY_SWEEPING = 5 };
	const auto *row = table<MultiCopyCfg>().get(request.barrier_id);
	const int entries = remainingTeamEntries(player);
	// An unknown barrier is refused in the same way as a level that is too low.
	if(!row || player.role.ga.lv < row->sweep_lv)
		return {LEVEL_TOO_LOW};
	if(entries <= 0)
		return {NO_ENTRIES_LEFT};
	if(player.data<Sweep>().remainingRuns > 0)
		return {ALREADY_SWEEPING};

	// With 3 entries left, a request for 10 runs becomes 3, and one for 0 becomes 1. The check for
	// entries above keeps the upper limit from falling below the lower one. No entry is used yet;
	// each run takes its own.
	player.data<Sweep>() = {.barrier = row->id,
							.remainingRuns = std::clamp<int>(request.num, 1, entries),
							.nextRunTime = now() + SECONDS_PER_SWEEP_RUN};
	return {};
}

TeamDungeonSweepStopped stopSweep(Player &player, const StopTeamDungeonSweep &)
{
	// Runs that are already done keep their rewards, and the remaining ones have cost nothing so
	// far.
	player.data<Sweep>().remainingRuns = 0;
	return {};
}

TeamDungeonEntries makeTeamDungeonEntries(Player &player)
{
	TeamDungeonEntries reply;
	for(auto *row : table<MultiCopyCfg>().getAllBarrier())
		reply.info_list.push_back({row->id, remainingTeamEntries(player)});
	return reply;
}

void continueSweep(Player &player)
{
	auto &sweep = player.data<Sweep>();
	if(sweep.remainingRuns <= 0 || now() < sweep.nextRunTime)
		return;

	sweep.remainingRuns--;
	// Counts from the planned time and not from now, so late ticks don't slow the sweep down. If a
	// run due at 100 is done at 107, the next is due at 103 and follows on the next tick.
	sweep.nextRunTime += SECONDS_PER_SWEEP_RUN;
	useTeamEntry(player);

	const TeamBarrierRow &row = *table<MultiCopyCfg>().get(sweep.barrier);
	// The guild bonus is added before both giving and reporting, so the message shows what the
	// player really got.
	const auto rewards = addGuildSkillBonus(player, recordPassAndGetRewards(player, row));
	giveRewards(player, rewards);
	countDailyTaskProgress(player, FunctionIDS::TeamDungeon);

	player.push(makeTeamDungeonEntries(player));
	player.push(
		TeamDungeonRunSwept{sweep.barrier, int16_t(sweep.remainingRuns), remainingTeamEntries(player), rewards});
}

// ---------------------------------------------------------------- rules of the rooms

void startDungeonRun(const std::shared_ptr<Room> &room)
{
	std::make_shared<DungeonRun>(room)->enterNextMap();
}

bool hasNoTeamEntries(Player &player, int)
{
	return !remainingTeamEntries(player);
}

int requiredLevel(int barrier)
{
	const auto *row = table<MultiCopyCfg>().get(barrier);
	// An unknown barrier asks for no level.
	return row ? row->lv : 0;
}

// The lowest difficulty gets two rooms.
std::vector<int> barriersForBots()
{
	// The limit applies to all groups together. If the first group has three difficulties, it
	// gives its barriers 0, 0 and 1, which already fills the three rooms.
	std::vector<int> barriers;
	for(auto &group : table<MultiCopyCfg>().getAllGroup())
		for(int difficulty : {0, 0, 1, 2})
			if(difficulty < std::ssize(group) && barriers.size() < MAX_BOT_ROOMS)
				barriers.push_back(group[difficulty]->id);
	return barriers;
}

const RoomKind dungeons(TeamSysType::team_dungeon, {.seatCount = 3,
													.start = startDungeonRun,
													.hasNoEntries = hasNoTeamEntries,
													.requiredLevel = requiredLevel,
													.barriersForBots = barriersForBots});

const Kept passed("teamDungeons", [](Player &player, Archive &archive) {
	auto &passed = player.data<PassedTeamDungeons>();
	archive(passed.barriers, passed.times);
});

const Feature teamDungeon([](GameServer &server) {
	answerAndUpdateDaily<RequestTeamDungeonEntries>(server, makeTeamDungeonEntries);
	server.callOnPlayerTick(continueSweep);
	server.answer<EnterNextDungeon>(enterNextDungeon);
	server.answer<StartTeamDungeonSweep>(startSweep);
	server.answer<StopTeamDungeonSweep>(stopSweep);
});
}

bool hasPassedTeamDungeon(Player &player, int barrier)
{
	// Also true after a sweep, since sweeps record the barrier too.
	return player.data<PassedTeamDungeons>().barriers.contains(barrier);
}

#include "config/tables/DungeonCfg.h"
#include "config/tables/MultiCopyCfg.h"
#include "core/Enums.h"
#include "core/WallClock.h"
#include "gameserver/Company.h"
#include "gameserver/Finery.h"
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
constexpr double SECONDS_PER_SWEEP = 3; // time for each of the runs that a sweep consists of
constexpr size_t MAX_BOT_ROOMS = 3;

struct PassedTeamDungeons {
	std::set<int> barriers;
	int times = 0;
};

std::vector<DATA_REWARD_ITEM> recordPassAndGetRewards(Player &player, const TeamBarrierRow &row)
{
	auto prize = rewardsForCareer(row.reward, player.role.ga.career);
	if(player.data<PassedTeamDungeons>().barriers.insert(row.id).second)
		for(auto &item : rewardsForCareer(row.first_reward, player.role.ga.career))
			prize.push_back(item);
	return prize;
}

class DungeonRun : public TeamRun {
public:
	using TeamRun::TeamRun;

	void enterNextMap() // does nothing after the last map
	{
		const DungeonRow *next = table<DungeonCfg>().getBaseDungeon(room->barrier, map + 1);
		if(!next)
			return;
		map++;
		cleared = false;
		enterMap(ObjId(next->scene_res_id), foeFactors(barrier().hard_lv));
	}
	void onNextMapRequested() // called when any player asks for the next map, to which the whole team moves
	{
		if(cleared)
			enterNextMap();
	}
	void update() override
	{
		TeamRun::update();
		const double now = the<WallClock>().now();
		if(now < rankingSentAt + 1)
			return;
		rankingSentAt = now;
		sendDamageRanking();
	}

private:
	const TeamBarrierRow &barrier() const { return *table<MultiCopyCfg>().get(room->barrier); }
	void onMapCreated() override
	{
		battle->on<MonsterHurt>([this](const MonsterHurt &hit) { damageByFighter[hit.player_id] += hit.hurt; });
	}
	void onTeamDefeated() override { battle->pushAll(TeamDungeonLost{}); }

	void onMapCleared() override
	{
		cleared = true;
		if(isDecided() || table<DungeonCfg>().getBaseDungeon(room->barrier, map + 1))
			return;
		markDecided();
		sendDamageRanking();
		battle->giveRemainingDrops();
		for(Player *player : battle->allPlayers()) {
			auto &times = player->dailyData<ModeTimes>().remaining[FunctionIDS::TeamDungeon];
			times -= times > 0; // a sweep may have used up the last entry meanwhile
			giveRewards(*player, recordPassAndGetRewards(*player, barrier()));
			if(++player->data<PassedTeamDungeons>().times % 10 == 0)
				giveTitle(*player, TEN_CLEARS_TOGETHER);
			countDailyTaskProgress(*player, FunctionIDS::TeamDungeon);
			suggestFriends(*player);
		}
		battle->pushAll(TeamDungeonWon{room->barrier});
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

	void onPlayerLeft(Player &who) override
	{
		if(!isDecided())
			battle->pushAll(TeammateLeftDungeon{who.role.ga.name});
		TeamRun::onPlayerLeft(who);
		if(!isDecided() && hasPlayers() && Room::of(who) == room)
			room->onPlayerLeftFight(who);
	}

	void sendDamageRanking()
	{
		std::vector<DATA_TEAM_RANK_ITEM> ranking;
		int64_t all = 0;
		for(auto &[id, damage] : damageByFighter)
			all += damage;
		for(auto &seat : room->seats)
			if(const int64_t damage = damageByFighter[seat.player->id]; all > 0)
				ranking.push_back({0, seat.player->role.ga.name, int(damage), int(damage * 10000 / all)});
		std::ranges::stable_sort(ranking, std::greater(), &DATA_TEAM_RANK_ITEM::hurt);
		for(size_t i = 0; i < ranking.size(); i++)
			ranking[i].rank = i + 1;
		for(Player *player : battle->allPlayers())
			for(auto &own : ranking)
				if(own.player_name == player->role.ga.name)
					player->push(TeamDungeonDamageRanking{own.rank, own.hurt, own.hurt_rate, ranking});
	}

	int map = 0;
	double rankingSentAt = 0; // on the wall clock
	bool cleared = false;
	std::map<ObjId, int64_t> damageByFighter;
};

struct Sweep {
	int barrier = 0, remainingRuns = 0;
	double nextRunTime = 0; // on the wall clock
};

TeamDungeonSweepStarted startSweep(Player &player, const StartTeamDungeonSweep &asked)
{
	enum : uint8_t { TOO_LOW = 1, NO_TIMES, SWEEPS = 5 };
	const auto *row = table<MultiCopyCfg>().get(asked.barrier_id);
	const int times = player.dailyData<ModeTimes>().remaining[FunctionIDS::TeamDungeon];
	if(!row || player.role.ga.lv < row->sweep_lv)
		return {TOO_LOW};
	if(player.data<Sweep>().remainingRuns > 0 || times <= 0)
		return {uint8_t(times > 0 ? SWEEPS : NO_TIMES)};
	player.data<Sweep>() = {row->id, std::clamp<int>(asked.num, 1, times), the<WallClock>().now() + SECONDS_PER_SWEEP};
	return {};
}

// All barriers share the same entries.
TeamDungeonEntries makeTeamDungeonEntries(Player &player)
{
	TeamDungeonEntries reply;
	for(auto *row : table<MultiCopyCfg>().getAllBarrier())
		reply.info_list.push_back({row->id, player.dailyData<ModeTimes>().remaining[FunctionIDS::TeamDungeon]});
	return reply;
}

void continueSweep(Player &player)
{
	auto &state = player.data<Sweep>();
	if(state.remainingRuns <= 0 || the<WallClock>().now() < state.nextRunTime)
		return;
	state.remainingRuns--;
	state.nextRunTime += SECONDS_PER_SWEEP;
	auto &times = player.dailyData<ModeTimes>().remaining[FunctionIDS::TeamDungeon];
	times -= times > 0;
	const auto prize =
		addGuildSkillBonus(player, recordPassAndGetRewards(player, *table<MultiCopyCfg>().get(state.barrier)));
	giveRewards(player, prize);
	countDailyTaskProgress(player, FunctionIDS::TeamDungeon);
	player.push(makeTeamDungeonEntries(player));
	player.push(TeamDungeonRunSwept{state.barrier, int16_t(state.remainingRuns), times, prize});
}

const Kept passed("teamDungeons", [](Player &player, Archive &chest) {
	auto &its = player.data<PassedTeamDungeons>();
	chest(its.barriers, its.times);
});

const RoomKind
	dungeons(TeamSysType::team_dungeon,
			 {.seatCount = 3,
			  .start = [](const std::shared_ptr<Room> &room) { std::make_shared<DungeonRun>(room)->enterNextMap(); },
			  .hasNoEntries = [](Player &player,
								 int) { return !player.dailyData<ModeTimes>().remaining[FunctionIDS::TeamDungeon]; },
			  .requiredLevel =
				  [](int barrier) {
					  const auto *row = table<MultiCopyCfg>().get(barrier);
					  return row ? row->lv : 0;
				  },
			  .barriersForBots =
				  [] {
					  std::vector<int> some;
					  for(auto &group : table<MultiCopyCfg>().getAllGroup())
						  for(int difficulty : {0, 0, 1, 2})
							  if(difficulty < std::ssize(group) && some.size() < MAX_BOT_ROOMS)
								  some.push_back(group[difficulty]->id);
					  return some;
				  }});

const Feature teamDungeon([](GameServer &server) {
	answerAndUpdateDaily<RequestTeamDungeonEntries>(server, makeTeamDungeonEntries);
	server.answer<EnterNextDungeon>([](Player &player, const EnterNextDungeon &) {
		if(const auto run = std::dynamic_pointer_cast<DungeonRun>(TeamRun::of(player)))
			run->onNextMapRequested();
	});
	server.answer<StartTeamDungeonSweep>(startSweep);
	server.answer<StopTeamDungeonSweep>([](Player &player, const StopTeamDungeonSweep &) {
		player.data<Sweep>().remainingRuns = 0;
		return TeamDungeonSweepStopped{};
	});
	server.callOnPlayerTick(continueSweep);
});
}

bool hasPassedTeamDungeon(Player &player, int barrier)
{
	return player.data<PassedTeamDungeons>().barriers.contains(barrier);
}

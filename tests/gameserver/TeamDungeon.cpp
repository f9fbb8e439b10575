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
constexpr double SWEEP_PACE = 3; // seconds per run
constexpr size_t ROOMS = 3; // number of rooms that bots open by themselves

struct PassedTeamDungeons {
	std::set<int> barriers;
	int times = 0;
};

std::vector<DATA_REWARD_ITEM> prizeOf(Player &player, const TeamBarrierRow &row)
{
	auto prize = rewardsOf(row.reward, player.role.ga.career);
	if(player.its<PassedTeamDungeons>().barriers.insert(row.id).second)
		for(auto &item : rewardsOf(row.first_reward, player.role.ga.career))
			prize.push_back(item);
	return prize;
}

class DungeonRun : public TeamRun {
public:
	using TeamRun::TeamRun;

	void enterNext() // does nothing after the last map
	{
		const DungeonRow *next = table<DungeonCfg>().getBaseDungeon(room->barrier, map + 1);
		if(!next)
			return;
		map++;
		cleared = false;
		enter(ObjId(next->scene_res_id), foesOf(barrier().hard_lv));
	}
	void wantsOn() // called when any player asks for the next map, to which the whole team moves
	{
		if(cleared)
			enterNext();
	}
	void goOn() override
	{
		TeamRun::goOn();
		const double now = the<WallClock>().now();
		if(now < toldAt + 1)
			return;
		toldAt = now;
		tellHurt();
	}

private:
	const TeamBarrierRow &barrier() const { return *table<MultiCopyCfg>().get(room->barrier); }
	void begun() override
	{
		battle->on<SCMD12010>([this](const SCMD12010 &hit) { hurt[hit.player_id] += hit.hurt; });
	}
	void lost() override { battle->pushAll(SCMD24105{}); }

	void passed() override
	{
		cleared = true;
		if(isDecided() || table<DungeonCfg>().getBaseDungeon(room->barrier, map + 1))
			return;
		decide();
		tellHurt();
		battle->shareOut();
		for(Player *player : battle->everybody()) {
			auto &times = player->today<ModeTimes>().left[FunctionIDS::TeamDungeon];
			times -= times > 0; // a sweep may have used the last one meanwhile
			give(*player, prizeOf(*player, barrier()));
			if(++player->its<PassedTeamDungeons>().times % 10 == 0)
				giveTitle(*player, TEN_CLEARS_TOGETHER);
			everydayTaskDone(*player, FunctionIDS::TeamDungeon);
			introduce(*player);
		}
		battle->pushAll(SCMD24100{room->barrier});
	}

	// Suggests team members who aren't the player's friends yet.
	void introduce(Player &player)
	{
		SCMD24104 strangers{room->barrier};
		for(auto &seat : room->seats)
			if(seat.player != &player && !friendsOf(player).contains(seat.player->id))
				strangers.friend_infos.push_back(toPlayerCard(*seat.player));
		player.push(strangers);
	}

	void left(Player &who) override
	{
		if(!isDecided())
			battle->pushAll(SCMD24016{who.role.ga.name});
		TeamRun::left(who);
		if(!isDecided() && goesOn() && Room::of(who) == room)
			room->goOnWithout(who);
	}

	void tellHurt()
	{
		std::vector<DATA_TEAM_RANK_ITEM> ranking;
		int64_t all = 0;
		for(auto &[id, its] : hurt)
			all += its;
		for(auto &seat : room->seats)
			if(const int64_t its = hurt[seat.player->id]; all > 0)
				ranking.push_back({0, seat.player->role.ga.name, int(its), int(its * 10000 / all)});
		std::ranges::stable_sort(ranking, std::greater(), &DATA_TEAM_RANK_ITEM::hurt);
		for(size_t i = 0; i < ranking.size(); i++)
			ranking[i].rank = i + 1;
		for(Player *player : battle->everybody())
			for(auto &own : ranking)
				if(own.player_name == player->role.ga.name)
					player->push(SCMD24020{own.rank, own.hurt, own.hurt_rate, ranking});
	}

	int map = 0;
	double toldAt = 0; // on the wall clock
	bool cleared = false;
	std::map<ObjId, int64_t> hurt;
};

struct Sweep {
	int barrier = 0, left = 0;
	double next = 0; // on the wall clock
};

SCMD24101 startSweep(Player &player, const CCMD24101 &asked)
{
	enum : uint8_t { TOO_LOW = 1, NO_TIMES, SWEEPS = 5 };
	const auto *row = table<MultiCopyCfg>().get(asked.barrier_id);
	const int times = player.today<ModeTimes>().left[FunctionIDS::TeamDungeon];
	if(!row || player.role.ga.lv < row->sweep_lv)
		return {TOO_LOW};
	if(player.its<Sweep>().left > 0 || times <= 0)
		return {uint8_t(times > 0 ? SWEEPS : NO_TIMES)};
	player.its<Sweep>() = {row->id, std::clamp<int>(asked.num, 1, times), the<WallClock>().now() + SWEEP_PACE};
	return {};
}

// All barriers share the same entries.
SCMD24106 timesLeft(Player &player)
{
	SCMD24106 told;
	for(auto *row : table<MultiCopyCfg>().getAllBarrier())
		told.info_list.push_back({row->id, player.today<ModeTimes>().left[FunctionIDS::TeamDungeon]});
	return told;
}

void sweep(Player &player)
{
	auto &his = player.its<Sweep>();
	if(his.left <= 0 || the<WallClock>().now() < his.next)
		return;
	his.left--;
	his.next += SWEEP_PACE;
	auto &times = player.today<ModeTimes>().left[FunctionIDS::TeamDungeon];
	times -= times > 0;
	const auto prize = withStudies(player, prizeOf(player, *table<MultiCopyCfg>().get(his.barrier)));
	give(player, prize);
	everydayTaskDone(player, FunctionIDS::TeamDungeon);
	player.push(timesLeft(player));
	player.push(SCMD24102{his.barrier, int16_t(his.left), times, prize});
}

const Kept passed("teamDungeons", [](Player &player, Chest &chest) {
	auto &its = player.its<PassedTeamDungeons>();
	chest(its.barriers, its.times);
});

const RoomKind dungeons(
	TeamSysType::team_dungeon,
	{.places = 3,
	 .start = [](const std::shared_ptr<Room> &room) { std::make_shared<DungeonRun>(room)->enterNext(); },
	 .lacksTimes = [](Player &player, int) { return !player.today<ModeTimes>().left[FunctionIDS::TeamDungeon]; },
	 .levelFor =
		 [](int barrier) {
			 const auto *row = table<MultiCopyCfg>().get(barrier);
			 return row ? row->lv : 0;
		 },
	 .barriers =
		 [] {
			 std::vector<int> some;
			 for(auto &group : table<MultiCopyCfg>().getAllGroup())
				 for(int difficulty : {0, 0, 1, 2})
					 if(difficulty < std::ssize(group) && some.size() < ROOMS)
						 some.push_back(group[difficulty]->id);
			 return some;
		 }});

const Feature teamDungeon([](GameServer &server) {
	answerByDay<CCMD24106>(server, timesLeft);
	server.answer<CCMD12013>([](Player &player, const CCMD12013 &) {
		if(const auto run = std::dynamic_pointer_cast<DungeonRun>(TeamRun::of(player)))
			run->wantsOn();
	});
	server.answer<CCMD24101>(startSweep);
	server.answer<CCMD24103>([](Player &player, const CCMD24103 &) {
		player.its<Sweep>().left = 0;
		return SCMD24103{};
	});
	server.go(sweep);
});
}

bool hasPassedWithTeam(Player &player, int barrier)
{
	return player.its<PassedTeamDungeons>().barriers.contains(barrier);
}

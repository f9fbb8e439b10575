#include "config/tables/DungeonCfg.h"
#include "config/tables/MultiCopyCfg.h"
#include "core/Enums.h"
#include "core/Random.h"
#include "core/WallClock.h"
#include "gameserver/Battle.h"
#include "gameserver/Modes.h"
#include "gameserver/Progress.h"
#include "gameserver/Rooms.h"
#include "gameserver/Skills.h"
#include "gameserver/Targets.h"
#include "gameserver/Tasks.h"
#include "gameserver/Town.h"
#include <set>

// What a room of a team dungeon fights: the maps of its barrier, one after another.
namespace {
constexpr double SIGN = 3; // seconds that it shows at the clients
constexpr size_t ROOMS = 3; // of others, as long as nobody else has any
constexpr int16_t FIRST_X = 200, APART = 70, Y = 70;

struct PassedTeamDungeons {
	std::set<int> barriers;
};

std::vector<DATA_REWARD_ITEM> prizeOf(Player &player, const TeamBarrierRow &row)
{
	std::vector<DATA_REWARD_ITEM> prize, goods;
	for(auto &item : rewardsOf(row.reward, player.role.ga.career))
		(item.goods_id ? goods : prize).push_back(item);
	if(!goods.empty())
		prize.push_back(goods[the<GameRandom>().upTo(goods.size()) - 1]);
	if(player.its<PassedTeamDungeons>().barriers.insert(row.id).second)
		for(auto &item : rewardsOf(row.first_reward, player.role.ga.career))
			prize.push_back(item);
	return prize;
}

class Run : public std::enable_shared_from_this<Run> {
public:
	explicit Run(std::shared_ptr<Room> room) : room(std::move(room)) {}

	bool enterNext() // false after the last map
	{
		const DungeonRow *next = table<DungeonCfg>().getBaseDungeon(room->barrier, map + 1);
		if(!next)
			return false;
		map++;
		begins = 0;
		cleared = awake = false;
		const auto before =
			std::exchange(battle, std::make_shared<Battle>(room->leader().server, ObjId(next->scene_res_id)));
		if(before)
			before->left = {};
		listen();
		int16_t x = FIRST_X;
		for(auto &seat : room->seats) {
			if(seat.player->line)
				battle->join(*seat.player, {.x = x, .y = Y});
			else
				joinAlone(*seat.player, x);
			seat.player->its<std::shared_ptr<Run>>() = shared_from_this();
			x += APART;
		}
		return true;
	}

	void goOn()
	{
		const double now = the<WallClock>().now();
		if(!begins && battle->isComplete())
			begins = now + (map == 1 ? SIGN : 0);
		if(begins && !awake && now >= begins) {
			awake = true;
			for(auto &seat : room->seats)
				if(!seat.player->line)
					battle->wake(seat.player->id, skillsOf(*seat.player));
		}
		if(now >= toldAt + 1) {
			toldAt = now;
			tellHurt();
		}
	}
	void wantsOn() // one takes all along
	{
		if(cleared)
			enterNext();
	}

private:
	void listen()
	{
		battle->on<SCMD12010>([this](const SCMD12010 &hit) { hurt[hit.player_id] += hit.hurt; });
		battle->on<SCMD12011>([this](const SCMD12011 &death) {
			if(death.instance_type == ObjType::eRole)
				fell(death.instance_id);
		});
		battle->on<SCMD12603>([this](const SCMD12603 &) { passed(); });
		battle->left = [this](Player &who) { left(who); };
	}

	// As strong as the one who needs him.
	void joinAlone(Player &who, int16_t x)
	{
		for(auto &seat : room->seats)
			if(seat.player->line)
				who.role.ba = seat.player->role.ba;
		DATA_SCENE_USER robot = looksOf(who);
		robot.x = x;
		robot.y = Y;
		robot.mount_id = 0;
		robot.battle_attr = who.role.ba;
		battle->join(robot);
	}

	void fell(ObjId who)
	{
		fallen.insert(who);
		if(!over && fallen.size() == room->seats.size()) {
			over = true;
			battle->pushAll(SCMD24105{});
		}
	}

	void passed()
	{
		cleared = true;
		if(over || table<DungeonCfg>().getBaseDungeon(room->barrier, map + 1))
			return;
		over = true;
		tellHurt();
		const TeamBarrierRow &row = *table<MultiCopyCfg>().get(room->barrier);
		for(Player *player : battle->everybody()) {
			player->today<ModeTimes>().left[FunctionIDS::TeamDungeon]--;
			give(*player, prizeOf(*player, row));
			everydayTaskDone(*player, FunctionIDS::TeamDungeon);
		}
		battle->pushAll(SCMD24100{room->barrier});
	}

	void left(Player &who)
	{
		const auto alive = shared_from_this();
		who.its<std::shared_ptr<Run>>() = nullptr;
		if(!over)
			battle->pushAll(SCMD24016{who.role.ga.name});
		if(battle->everybody().empty())
			room->fightIsOver();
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

	const std::shared_ptr<Room> room;
	std::shared_ptr<Battle> battle;
	int map = 0;
	double begins = 0, toldAt = 0; // on the wall clock
	bool awake = false, cleared = false, over = false;
	std::map<ObjId, int64_t> hurt;
	std::set<ObjId> fallen;
};

const RoomKind dungeons(TeamSysType::team_dungeon,
						{.places = 3,
						 .start = [](const std::shared_ptr<Room> &room) { std::make_shared<Run>(room)->enterNext(); },
						 .lacksTimes = [](Player &player,
										  int) { return !player.today<ModeTimes>().left[FunctionIDS::TeamDungeon]; },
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
	server.answer<CCMD24106>([](Player &player, const CCMD24106 &) {
		SCMD24106 told;
		for(auto *row : table<MultiCopyCfg>().getAllBarrier())
			told.info_list.push_back({row->id, player.today<ModeTimes>().left[FunctionIDS::TeamDungeon]});
		return told;
	});
	server.answer<CCMD12013>([](Player &player, const CCMD12013 &) {
		if(const auto run = player.its<std::shared_ptr<Run>>())
			run->wantsOn();
	});
	server.go([](Player &player) {
		if(const auto run = player.its<std::shared_ptr<Run>>())
			run->goOn();
	});
});
}

bool hasPassedWithTeam(Player &player, int barrier)
{
	return player.its<PassedTeamDungeons>().barriers.contains(barrier);
}

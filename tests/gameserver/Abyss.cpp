#include "config/tables/AbyssCfg.h"
#include "config/tables/SacredWeaponCfg.h"
#include "core/Enums.h"
#include "core/WallClock.h"
#include "gameserver/Bag.h"
#include "gameserver/Progress.h"
#include "gameserver/Tasks.h"
#include "gameserver/TeamRun.h"
#include "gameserver/Town.h"

// The abyss: the leader pays with tickets. If a player loses the connection, the fight pauses and waits.
namespace {
constexpr int PATIENCE = 120; // the fight waits this many seconds for a missing player
constexpr double LOOKS_ROUND = 3; // seconds that a player who reconnects stays in town before joining the fight again
constexpr uint8_t NO_TICKETS = 106;

const AbyssBarrierRow *barrierOf(int id)
{
	table<AbyssCfg>();
	return the<AbyssCfg>().getBarrierByID(id);
}

int ticketsFor(const AbyssBarrierRow &row, const CCMD24004 &asked)
{
	return row.ticket.requiredNum * (asked.reward_multi == 5 ? 5 : 1);
}

// For each ticket: coins by the barrier's required level, and the rewards that its table row lists.
std::vector<DATA_REWARD_ITEM> prizeOf(const Player &player, const AbyssBarrierRow &row, int tickets)
{
	constexpr int COPPER = 320;
	std::vector<DATA_REWARD_ITEM> prize{{RewardType::eCoin, COPPER * row.open_lv * tickets, 0}};
	for(auto &item : rewardsOf(row.dis_rewards, player.role.ga.career))
		prize.push_back({item.type, item.num * tickets, item.goods_id});
	return prize;
}

class Descent : public TeamRun {
public:
	Descent(std::shared_ptr<Room> room, const AbyssBarrierRow &barrier, int tickets)
		: TeamRun(std::move(room)), barrier(barrier), tickets(tickets)
	{
	}

	void start()
	{
		enter(ObjId(barrier.scenes.front().scene_res_id), foesOf(barrier.difficulty));
		room->tell(SCMD24200{}); // the team's last run may have ended in a pause
	}
	int waitsFor() const // seconds
	{
		double until = 0;
		for(auto &[who, its] : missing)
			until = std::max(until, its.until);
		return secondsUntil(until);
	}

	void goOn() override
	{
		TeamRun::goOn();
		for(auto &[who, its] : std::map(missing))
			wait(*who);
		if(leavesAt && the<WallClock>().now() >= leavesAt)
			for(Player *player : std::vector(battle->everybody()))
				enterScene(*player, TOWN);
	}

private:
	bool showsSign() const override { return false; }
	void begun() override
	{
		battle->heir = room->leader().id;
		battle->on<SCMD12012>([this](const SCMD12012 &life) { lives[life.instance_id] = life.hp; });
		battle->struck = [this](Player &who, int skill) {
			if(table<SacredWeaponCfg>().is_sacred_skill(skill) && used[who.id].insert(skill).second)
				who.push(SCMD24203{{skill}});
		};
	}

	// After a defeat the players return to town automatically.
	void lost() override { leavesAt = the<WallClock>().now() + 3; }

	void passed() override
	{
		if(isDecided())
			return;
		decide();
		for(Player *player : battle->everybody()) {
			const auto prize = prizeOf(*player, barrier, tickets);
			give(*player, prize);
			everydayTaskDone(*player, FunctionIDS::Abyss);
			player->push(SCMD24201{0, prize});
		}
	}

	void left(Player &who) override
	{
		if(who.line || isDecided()) {
			found(who); // the fight may still have waited for this player
			TeamRun::left(who);
			// Only the missing player is left now, and leads the team after reconnecting.
			if(battle->everybody().empty() && goesOn() && Room::of(who) == room) {
				room->goOnWithout(who);
				battle->heir = room->leader().id;
			}
			return;
		}
		missing.try_emplace(&who, the<WallClock>().now() + PATIENCE);
		turn(true);
	}

	void wait(Player &who)
	{
		auto &[until, backSince] = missing.at(&who);
		const double now = the<WallClock>().now();
		const bool isBack = who.line && Battle::of(who) == battle.get();
		if(Room::of(who) != room || now >= until) {
			TeamRun::left(who);
			if(Room::of(who) == room)
				goesOn() ? room->goOnWithout(who) : leaveRoom(who);
			battle->heir = room->leader().id; // the player who fights on
			found(who);
		} else if(isBack && battle->isComplete())
			found(who);
		else if(!who.line || who.scene != TOWN)
			backSince = 0;
		else if(!backSince)
			backSince = now;
		else if(now >= backSince + LOOKS_ROUND)
			comeBack(who);
	}

	void found(Player &who) // stops waiting for this player, and resumes if nobody else is missing
	{
		if(missing.erase(&who) && missing.empty())
			turn(false);
	}

	void comeBack(Player &who)
	{
		const auto &struck = used[who.id];
		room->tellTeam(who);
		Battle::Entry at = battle->whereTheyFight(place(who));
		if(const auto life = lives.find(who.id); life != lives.end())
			at.hp = life->second;
		battle->join(who, at);
		if(at.hp)
			who.push(SCMD12012{.instance_type = ObjType::eRole, .instance_id = who.id, .hp = *at.hp});
		who.push(SCMD24203{{struck.begin(), struck.end()}});
		who.push(SCMD24200{1});
	}

	void turn(bool paused)
	{
		battle->pause(paused);
		battle->pushAll(SCMD24200{paused});
	}

	const AbyssBarrierRow &barrier;
	const int tickets; // price of this run
	struct Away {
		double until, backSince = 0; // on the wall clock
	};
	std::map<Player *, Away> missing; // players who lost the connection
	double leavesAt = 0;
	std::map<ObjId, int64_t> lives;
	std::map<ObjId, std::set<int>> used; // skills of sacred weapons
};

void startAbyssRun(const std::shared_ptr<Room> &room)
{
	Player &leader = room->leader();
	const AbyssBarrierRow &row = *barrierOf(room->barrier);
	const int tickets = ticketsFor(row, room->asked);
	if(leader.line)
		takeFromBag(leader, row.ticket.ticketId, tickets);
	std::make_shared<Descent>(room, row, tickets)->start();
}

const RoomKind abyss(TeamSysType::team_abyss,
					 {.places = 2,
					  .start = startAbyssRun,
					  .brings = [](Player &leader, const CCMD24004 &asked) -> uint8_t {
						  const auto *row = barrierOf(asked.barrier_id);
						  const int needed = row ? ticketsFor(*row, asked) : 0;
						  return row && leader.its<Bag>().count(row->ticket.ticketId) >= needed ? 0 : NO_TICKETS;
					  },
					  .levelFor =
						  [](int barrier) {
							  const auto *row = barrierOf(barrier);
							  return row ? row->open_lv : 0;
						  }});

const Feature pauses([](GameServer &server) {
	server.answer<CCMD24202>([](Player &player, const CCMD24202 &) {
		const auto run = std::dynamic_pointer_cast<Descent>(TeamRun::of(player));
		return SCMD24202{run ? run->waitsFor() : 0};
	});
});
}

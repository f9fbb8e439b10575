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
constexpr int MAX_WAIT_SECONDS = 120; // the fight waits this many seconds for a missing player
// Seconds that a player who reconnects stays in town before joining the fight again.
constexpr double SECONDS_IN_TOWN = 3;
constexpr uint8_t NO_TICKETS = 106;

const AbyssBarrierRow *findAbyssBarrier(int id)
{
	table<AbyssCfg>();
	return the<AbyssCfg>().getBarrierByID(id);
}

int ticketPrice(const AbyssBarrierRow &row, const CreateTeamRoom &asked)
{
	return row.ticket.requiredNum * (asked.reward_multi == 5 ? 5 : 1);
}

// For each ticket: coins by the barrier's required level, and the rewards that its table row lists.
std::vector<DATA_REWARD_ITEM> abyssRewards(const Player &player, const AbyssBarrierRow &row, int tickets)
{
	constexpr int COPPER = 320;
	std::vector<DATA_REWARD_ITEM> rewards{{RewardType::eCoin, COPPER * row.open_lv * tickets, 0}};
	for(auto &item : rewardsForCareer(row.dis_rewards, player.role.ga.career))
		rewards.push_back({item.type, item.num * tickets, item.goods_id});
	return rewards;
}

class AbyssRun : public TeamRun {
public:
	AbyssRun(std::shared_ptr<Room> room, const AbyssBarrierRow &barrier, int tickets)
		: TeamRun(std::move(room)), barrier(barrier), tickets(tickets)
	{
	}

	void start()
	{
		enterMap(ObjId(barrier.scenes.front().scene_res_id), foeFactors(barrier.difficulty));
		room->sendToMembers(AbyssPauseChanged{}); // ends the pause that the team's last run may have left
	}
	int remainingWaitSeconds() const
	{
		double until = 0;
		for(auto &[missingPlayer, absence] : missing)
			until = std::max(until, absence.until);
		return secondsUntil(until);
	}

	void update() override
	{
		TeamRun::update();
		for(auto &[missingPlayer, absence] : std::map(missing))
			waitForMissing(*missingPlayer);
		if(returnToTownAt && the<WallClock>().now() >= returnToTownAt)
			for(Player *player : std::vector(battle->allPlayers()))
				enterScene(*player, TOWN);
	}

private:
	bool showsStartSign() const override { return false; }
	void onMapCreated() override
	{
		battle->defaultDropReceiver = room->leader().id;
		battle->on<FighterLifeChanged>(
			[this](const FighterLifeChanged &life) { lifeByFighter[life.instance_id] = life.hp; });
		battle->onSkillUsed = [this](Player &player, int skill) {
			if(table<SacredWeaponCfg>().is_sacred_skill(skill) && usedSacredSkills[player.id].insert(skill).second)
				player.push(AbyssSkillsUsed{{skill}});
		};
	}

	// After a defeat the players return to town automatically.
	void onTeamDefeated() override { returnToTownAt = the<WallClock>().now() + 3; }

	void onMapCleared() override
	{
		if(isDecided())
			return;
		markDecided();
		for(Player *player : battle->allPlayers()) {
			const auto prize = abyssRewards(*player, barrier, tickets);
			giveRewards(*player, prize);
			countDailyTaskProgress(*player, FunctionIDS::Abyss);
			player->push(AbyssResult{0, prize});
		}
	}

	void onPlayerLeft(Player &player) override
	{
		if(player.line || isDecided()) {
			stopWaitingFor(player); // the fight may still have waited for this player
			TeamRun::onPlayerLeft(player);
			// If only players who have lost the connection are left, one of them becomes the leader.
			if(battle->allPlayers().empty() && hasPlayers() && Room::of(player) == room) {
				room->onPlayerLeftFight(player);
				battle->defaultDropReceiver = room->leader().id;
			}
			return;
		}
		missing.try_emplace(&player, the<WallClock>().now() + MAX_WAIT_SECONDS);
		setPaused(true);
	}

	void waitForMissing(Player &player)
	{
		auto &[until, backSince] = missing.at(&player);
		const double now = the<WallClock>().now();
		const bool isBack = player.line && Battle::of(player) == battle.get();
		if(Room::of(player) != room || now >= until) {
			TeamRun::onPlayerLeft(player);
			if(Room::of(player) == room)
				hasPlayers() ? room->onPlayerLeftFight(player) : leaveRoom(player);
			battle->defaultDropReceiver = room->leader().id; // the room's leader is now a player who still fights
			stopWaitingFor(player);
		} else if(isBack && battle->haveAllLoaded())
			stopWaitingFor(player);
		else if(!player.line || player.scene != TOWN)
			backSince = 0;
		else if(!backSince)
			backSince = now;
		else if(now >= backSince + SECONDS_IN_TOWN)
			rejoinFight(player);
	}

	// The fight goes on if nobody else is missing.
	void stopWaitingFor(Player &player)
	{
		if(missing.erase(&player) && missing.empty())
			setPaused(false);
	}

	void rejoinFight(Player &player)
	{
		const auto &usedSkillIds = usedSacredSkills[player.id];
		room->sendMemberList(player);
		Battle::Entry at = battle->shiftToCurrentArea(entryPosition(player));
		if(const auto life = lifeByFighter.find(player.id); life != lifeByFighter.end())
			at.remainingLife = life->second;
		battle->join(player, at);
		if(at.remainingLife)
			player.push(
				FighterLifeChanged{.instance_type = ObjType::eRole, .instance_id = player.id, .hp = *at.remainingLife});
		player.push(AbyssSkillsUsed{{usedSkillIds.begin(), usedSkillIds.end()}});
		player.push(AbyssPauseChanged{1});
	}

	void setPaused(bool paused)
	{
		battle->pause(paused);
		battle->pushAll(AbyssPauseChanged{paused});
	}

	const AbyssBarrierRow &barrier;
	const int tickets; // price of this run
	// Times on the wall clock. `until`: when the fight stops waiting for the player. `backSince`: when the player
	// returned to town; 0 if the player is still away.
	struct Absence {
		double until, backSince = 0;
	};
	std::map<Player *, Absence> missing; // players who lost the connection
	double returnToTownAt = 0;
	std::map<ObjId, int64_t> lifeByFighter;
	std::map<ObjId, std::set<int>> usedSacredSkills; // skill ids by player, sent to players who rejoin
};

void startAbyssRun(const std::shared_ptr<Room> &room)
{
	Player &leader = room->leader();
	const AbyssBarrierRow &row = *findAbyssBarrier(room->barrier);
	const int tickets = ticketPrice(row, room->request);
	if(leader.line)
		takeFromBag(leader, row.ticket.ticketId, tickets);
	std::make_shared<AbyssRun>(room, row, tickets)->start();
}

const RoomKind abyss(TeamSysType::team_abyss,
					 {.seatCount = 2,
					  .start = startAbyssRun,
					  .refusalForLeader = [](Player &leader, const CreateTeamRoom &asked) -> uint8_t {
						  const auto *row = findAbyssBarrier(asked.barrier_id);
						  const int needed = row ? ticketPrice(*row, asked) : 0;
						  return row && leader.data<Bag>().count(row->ticket.ticketId) >= needed ? 0 : NO_TICKETS;
					  },
					  .requiredLevel =
						  [](int barrier) {
							  const auto *row = findAbyssBarrier(barrier);
							  return row ? row->open_lv : 0;
						  }});

const Feature pauses([](GameServer &server) {
	server.answer<RequestAbyssPauseTime>([](Player &player, const RequestAbyssPauseTime &) {
		const auto run = std::dynamic_pointer_cast<AbyssRun>(TeamRun::of(player));
		return AbyssPauseTime{run ? run->remainingWaitSeconds() : 0};
	});
});
}

#include "config/tables/AbyssCfg.h"
#include "config/tables/SacredWeaponCfg.h"
#include "core/Enums.h"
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
constexpr double SECONDS_AFTER_DEFEAT = 3; // then the players return to town automatically

const AbyssBarrierRow *findAbyssBarrier(int id)
{
	return table<AbyssCfg>().getBarrierByID(id);
}

// The leader can choose to pay five times as many tickets for five times the rewards.
int ticketPrice(const AbyssBarrierRow &row, const CreateTeamRoom &request)
{
	constexpr int HIGH_FACTOR = 5;
	const bool isHighPrice = request.reward_multi == HIGH_FACTOR;
	return isHighPrice ? HIGH_FACTOR * row.ticket.requiredNum : row.ticket.requiredNum;
}

// For each ticket: coins by the barrier's required level, and the rewards that its table row lists.
std::vector<DATA_REWARD_ITEM> abyssRewards(const Player &player, const AbyssBarrierRow &row, int tickets)
{
	constexpr int COINS_PER_LEVEL = 320;
	std::vector<DATA_REWARD_ITEM> rewards{{RewardType::eCoin, COINS_PER_LEVEL * row.open_lv * tickets, 0}};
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
		double waitsUntil = 0;
		for(auto &[player, absence] : absences)
			waitsUntil = std::max(waitsUntil, absence.waitsUntil);
		return secondsUntil(waitsUntil);
	}

	void update() override
	{
		TeamRun::update();

		const auto currentAbsences = absences; // a copy, because absences may end during the loop
		for(auto &[player, absence] : currentAbsences)
			updateAbsence(*player);

		if(returnToTownAt && now() >= returnToTownAt) {
			const std::vector<Player *> players = battle->allPlayers(); // a copy, because they leave during the loop
			for(Player *player : players)
				enterScene(*player, TOWN);
		}
	}

private:
	// Times on the wall clock.
	struct Absence {
		double waitsUntil; // when the fight stops waiting for the player
		double backInTownSince = 0; // 0 while the player is still away
	};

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

	void onTeamDefeated() override { returnToTownAt = now() + SECONDS_AFTER_DEFEAT; }

	void onMapCleared() override
	{
		if(isDecided())
			return;

		markDecided();
		for(Player *player : battle->allPlayers()) {
			const auto rewards = abyssRewards(*player, barrier, tickets);
			giveRewards(*player, rewards);
			countDailyTaskProgress(*player, FunctionIDS::Abyss);
			player->push(AbyssResult{.rewards = rewards});
		}
	}

	void onPlayerLeft(Player &player) override
	{
		const bool hasLostConnection = !player.line;
		if(hasLostConnection && !isDecided()) {
			absences.try_emplace(&player, now() + MAX_WAIT_SECONDS);
			setPaused(true);
			return;
		}

		stopWaitingFor(player); // the fight may still have waited for this player
		TeamRun::onPlayerLeft(player);
		// If only players who have lost the connection are left, one of them becomes the leader.
		if(battle->allPlayers().empty() && hasPlayers() && Room::of(player) == room) {
			room->onPlayerLeftFight(player);
			battle->defaultDropReceiver = room->leader().id;
		}
	}

	void updateAbsence(Player &player)
	{
		Absence &absence = absences.at(&player);
		const double currentTime = now();
		if(Room::of(player) != room || currentTime >= absence.waitsUntil) {
			removeMissingPlayer(player);
			return;
		}

		const bool isFighting = player.line && Battle::of(player) == battle.get();
		const bool isInTown = player.line && player.scene == TOWN;
		if(isFighting && battle->haveAllLoaded())
			stopWaitingFor(player);
		else if(!isInTown)
			absence.backInTownSince = 0;
		else if(!absence.backInTownSince)
			absence.backInTownSince = currentTime;
		else if(currentTime >= absence.backInTownSince + SECONDS_IN_TOWN)
			rejoinFight(player);
	}

	void removeMissingPlayer(Player &player)
	{
		TeamRun::onPlayerLeft(player);
		if(Room::of(player) == room) {
			if(hasPlayers())
				room->onPlayerLeftFight(player);
			else
				leaveRoom(player);
		}
		battle->defaultDropReceiver = room->leader().id; // the room's leader is now a player who still fights
		stopWaitingFor(player);
	}

	// The fight goes on if nobody else is missing.
	void stopWaitingFor(Player &player)
	{
		const bool wasMissing = absences.erase(&player) > 0;
		if(wasMissing && absences.empty())
			setPaused(false);
	}

	void rejoinFight(Player &player)
	{
		const auto &usedSkillIds = usedSacredSkills[player.id];
		room->sendMemberList(player);

		Battle::Entry entry = battle->shiftToCurrentArea(entryPosition(player));
		const auto lastLife = lifeByFighter.find(player.id);
		if(lastLife != lifeByFighter.end())
			entry.remainingLife = lastLife->second;
		battle->join(player, entry);

		if(entry.remainingLife)
			player.push(FighterLifeChanged{
				.instance_type = ObjType::eRole, .instance_id = player.id, .hp = *entry.remainingLife});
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
	std::map<Player *, Absence> absences; // of players who lost the connection
	double returnToTownAt = 0; // on the wall clock; 0 before a defeat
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

// Returns 0 if the leader has enough tickets for the barrier.
uint8_t refusalForLeader(Player &leader, const CreateTeamRoom &request)
{
	enum Refusal : uint8_t { TOO_FEW_TICKETS = 106 };
	const auto *row = findAbyssBarrier(request.barrier_id);
	if(!row || leader.data<Bag>().count(row->ticket.ticketId) < ticketPrice(*row, request))
		return TOO_FEW_TICKETS;
	return 0;
}

int requiredLevel(int barrier)
{
	const auto *row = findAbyssBarrier(barrier);
	return row ? row->open_lv : 0;
}

AbyssPauseTime makePauseTime(Player &player, const RequestAbyssPauseTime &)
{
	const auto run = std::dynamic_pointer_cast<AbyssRun>(TeamRun::of(player));
	return {run ? run->remainingWaitSeconds() : 0};
}

const RoomKind abyss(TeamSysType::team_abyss, {.seatCount = 2,
											   .start = startAbyssRun,
											   .refusalForLeader = refusalForLeader,
											   .requiredLevel = requiredLevel});

const Feature pauses([](GameServer &server) { server.answer<RequestAbyssPauseTime>(makePauseTime); });
}

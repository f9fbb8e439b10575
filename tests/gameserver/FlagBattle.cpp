#include "config/tables/OpenFunctionCfg.h"
#include "config/tables/Team3v3Cfg.h"
#include "core/Enums.h"
#include "gameserver/Battle.h"
#include "gameserver/Company.h"
#include "gameserver/Duels.h"
#include "gameserver/Guilds.h"
#include "gameserver/Kept.h"
#include "gameserver/Mail.h"
#include "gameserver/Modes.h"
#include "gameserver/Progress.h"
#include "gameserver/Rooms.h"
#include "gameserver/Skills.h"
#include "gameserver/Tasks.h"
#include "gameserver/Town.h"

// The battle for two flags, three against three. Players search alone or as a team, and are matched with others who
// search. Bots take the places that stay empty.
namespace {
constexpr size_t TEAM_SIZE = 3;
constexpr double SEARCH_SECONDS = 5, TEAMS_SHOWN_SECONDS = 1.5, MAX_TEAM_LOADING_SECONDS = 15,
				 FLAG_BATTLE_SECONDS = 420;
constexpr double FLAG_BATTLE_LIFE_FACTOR = 2; // factor for the full life of all fighters
constexpr int16_t FIRST_X[] = {340, 1580}, APART = 70, FIRST_Y = 75, DEEPER = 28;
constexpr int CLOSING_HOUR = 4, OPENING_HOUR = 6; // closed between these hours
constexpr int TIMES = 5, POINTS_WON = 40, POINTS_LOST = 15, EXPERIENCE = 12; // EXPERIENCE is per hero level
constexpr int DEPOSIT = 10;

struct Standing {
	int position = 1, exp = 0, fights = 0, victories = 0;
	long week = 0;
	bool reportedOpen = false; // whether the mode is open, as last sent to the client
};

struct FlagBattleSearch { // the search of a single player, or of a team, stored with its leader
	double since = 0; // on the wall clock; 0 for no search
};

using Side = std::vector<Player *>;

bool isFlagBattleOpen()
{
	const int hour = the<Days>().date().tm_hour;
	return hour < CLOSING_HOUR || hour >= OPENING_HOUR;
}

const Team3v3PositionRow &militaryPositionRow(const Standing &standing)
{
	return *table<Team3v3Cfg>().get_position(standing.position);
}

void addPositionPoints(Standing &standing, int points)
{
	standing.exp += points;
	while(standing.exp >= militaryPositionRow(standing).exp_limit &&
		  table<Team3v3Cfg>().get_position(standing.position + 1))
		standing.position++;
	standing.exp = std::min(standing.exp, militaryPositionRow(standing).exp_limit);
}

// ---------------------------------------------------------------- the fight

class FlagBattle : public std::enable_shared_from_this<FlagBattle> {
public:
	FlagBattle(GameServer &server, std::array<Side, 2> sides, bool golden)
		: battle(
			  std::make_shared<Battle>(server, ObjId(TEAM_3V3_SCENE_ID), Battle::FoeFactors{lampLifeFactor(sides), 1})),
		  sides(std::move(sides)), golden(golden), opensAt(now() + TEAMS_SHOWN_SECONDS)
	{
		battle->on<FlagBattleTargets>([this](const FlagBattleTargets &told) { lastCampObjects = told; });
		battle->on<FlagBattleHostResult>([this](const FlagBattleHostResult &result) { endFight(result); });
	}

	// Shows the players both teams before the scene opens.
	void showTeams()
	{
		std::array<DATA_TEAM_INFO_DETAIL, 2> teams{makeTeamInfo(0), makeTeamInfo(1)};
		for(int side : {0, 1})
			for(Player *it : sides[side]) {
				it->push(FlagBattleMatched{teams[side], teams[1 - side], campOfSide(side), campOfSide(1 - side)});
				if(it->line)
					it->data<std::shared_ptr<FlagBattle>>() = shared_from_this();
			}
		battle->sendToHost(SetFlagBattleTeams{teams[0], teams[1]});
		battle->sendToHost(SetMonstersActive{}); // the lamps don't act
	}

	void update()
	{
		if(!entered) {
			if(now() >= opensAt)
				addFighters();
			return;
		}
		if(!fightStart && (battle->haveAllLoaded() || now() >= opensAt + MAX_TEAM_LOADING_SECONDS))
			fightStart = now() + START_SIGN_SECONDS;
		if(fightStart && !fightStarted && now() >= fightStart) {
			fightStarted = true;
			for(auto &side : sides)
				for(Player *it : side)
					if(!it->line)
						battle->activateBot(it->id, skillsOf(*it));
		}
		if(fightStarted && now() >= fightStart + FLAG_BATTLE_SECONDS)
			battle->sendToHost(FinishFlagBattle{});
	}

	bool includesPlayer(Player &player) const { return !entered || Battle::of(player) == battle.get(); }
	const FlagBattleTargets &campObjects() const { return lastCampObjects; }

private:
	static uint8_t campOfSide(int side) { return side == 0 ? CampType::RED : CampType::BLUE; }

	Player &modelForBots() const // the player whose strength all bots get
	{
		Player *found = nullptr;
		for(auto &side : sides)
			for(Player *it : side)
				if(it->line && (!found || it->role.ba.power > found->role.ba.power))
					found = it;
		return found ? *found : *sides[0][0];
	}

	// Factor for the life of the lamps, so that a single fighter needs half a minute to destroy one.
	static double lampLifeFactor(const std::array<Side, 2> &sides)
	{
		constexpr double BLOWS = 90, IN_TABLE = 9900;
		double attack = 0;
		for(auto &side : sides)
			for(Player *it : side)
				if(it->line)
					attack = std::max<double>(attack, it->role.ba.total_attack);
		return std::max(1.0, attack * BLOWS / IN_TABLE);
	}

	DATA_BATTLE_ATTR fighterAttributes(Player &fighter) const
	{
		return makeDuelAttributes(fighter, modelForBots(), FLAG_BATTLE_LIFE_FACTOR);
	}

	DATA_TEAM_INFO_DETAIL makeTeamInfo(int side) const
	{
		DATA_TEAM_INFO_DETAIL team{.leader_id = sides[side][0]->id};
		for(Player *it : sides[side]) {
			team.team_members.push_back(makeTeamMember(*it, true));
			team.team_members.back().battle_attr = fighterAttributes(*it);
		}
		return team;
	}

	void addFighters()
	{
		entered = true;
		for(int side : {0, 1})
			for(size_t i = 0; i < sides[side].size(); i++) {
				Player &it = *sides[side][i];
				const int16_t x = FIRST_X[side] + (side ? APART : -APART) * i, y = FIRST_Y + DEEPER * i;
				if(it.line)
					battle->join(it, {.x = x, .y = y, .lifeFactor = FLAG_BATTLE_LIFE_FACTOR});
				else {
					DATA_SCENE_USER robot = makeSceneUser(it);
					robot.x = x;
					robot.y = y;
					robot.mount_id = 0;
					robot.battle_attr = fighterAttributes(it);
					battle->join(robot);
				}
			}
	}

	void endFight(const FlagBattleHostResult &result)
	{
		if(std::exchange(ended, true))
			return;
		for(int side : {0, 1})
			for(Player *it : sides[side])
				if(it->line && Battle::of(*it) == battle.get())
					rewardPlayer(*it, side, result);
	}

	void rewardPlayer(Player &player, int side, const FlagBattleHostResult &result)
	{
		auto &standing = player.data<Standing>();
		auto &left = player.dailyData<ModeTimes>().remaining[FunctionIDS::Team3v3];
		const bool won = result.win_camp == campOfSide(side), paid = left > 0;
		left -= paid;
		standing.fights++;
		standing.victories += won;
		FlagBattleResult message{
			.result = uint8_t(won ? 1 : 2), .remain_times = left, .total_times = TIMES, .is_golden_match = golden};
		if(golden)
			message.gold = won ? 2 * DEPOSIT : 0;
		else if(paid) {
			message.exp = won ? POINTS_WON : POINTS_LOST;
			message.experience = EXPERIENCE * player.role.ga.lv / (won ? 1 : 2);
		}
		for(auto &it : result.result_items)
			(it.camp == campOfSide(side) ? message.result_items : message.defender_result_items).push_back(it);
		addPositionPoints(standing, message.exp);
		giveRewards(player, {{RewardType::eExperience, message.experience}, {RewardType::eGold, message.gold}});
		countDailyTaskProgress(player, FunctionIDS::Team3v3);
		player.push(message);
	}

	const std::shared_ptr<Battle> battle;
	const std::array<Side, 2> sides; // red, blue
	const bool golden;
	const double opensAt; // when the scene opens, on the wall clock
	double fightStart = 0;
	bool entered = false, fightStarted = false, ended = false;
	FlagBattleTargets lastCampObjects;
};

// ---------------------------------------------------------------- matchmaking

Side searchGroup(Player &leader)
{
	Side all;
	if(const auto room = Room::of(leader))
		for(auto &seat : room->seats)
			all.push_back(seat.player);
	else
		all.push_back(&leader);
	return all;
}

int searchDeposit(Player &leader)
{
	const auto room = Room::of(leader);
	return room ? room->deposit : 0;
}

// Teams stay together, on opposite sides if possible. Single players and then bots take any free place.
std::array<Side, 2> formFlagTeams(Player &leader)
{
	std::array<Side, 2> sides{searchGroup(leader), Side()};
	const auto holds = [&](const Player &candidate) {
		return std::ranges::any_of(sides,
								   [&](auto &side) { return std::ranges::find(side, &candidate) != side.end(); });
	};
	for(auto &other : leader.server.onlinePlayers())
		if(other->data<FlagBattleSearch>().since && !holds(*other) && searchDeposit(*other) == searchDeposit(leader))
			for(int side : {1, 0})
				if(const Side group = searchGroup(*other);
				   !holds(*other) && sides[side].size() + group.size() <= TEAM_SIZE)
					sides[side].insert(sides[side].end(), group.begin(), group.end());
	for(auto &person : bots(leader.server))
		for(auto &side : sides)
			if(side.size() < TEAM_SIZE && !person->line && !holds(*person) && !Room::of(*person))
				side.push_back(person.get());
	return sides;
}

void startFlagBattle(Player &leader)
{
	const bool golden = searchDeposit(leader) > 0;
	const auto sides = formFlagTeams(leader);
	for(auto &side : sides)
		for(Player *it : side) {
			it->data<FlagBattleSearch>() = {};
			if(const auto room = Room::of(*it))
				room->removeAllMembers();
			if(golden && it->line)
				pay(*it, RewardType::eGold, DEPOSIT);
		}
	std::make_shared<FlagBattle>(leader.server, sides, golden)->showTeams();
}

void startTeamSearch(const std::shared_ptr<Room> &room)
{
	room->leader().data<FlagBattleSearch>() = {now()};
	room->inFight = true; // nobody can join the room any more
	room->sendToMembers(TeamFlagMatchingStarted{});
}

SoloFlagMatchingStarted searchAlone(Player &player)
{
	enum : uint8_t { IN_TEAM = 1, CLOSED };
	if(Room::of(player))
		return {IN_TEAM};
	if(!isFlagBattleOpen())
		return {CLOSED};
	player.data<FlagBattleSearch>() = {now()};
	return {};
}

std::optional<TeamFlagMatchingStarted> searchWithTeam(Player &player)
{
	enum : uint8_t { NOT_LEADER = 1, TOO_FEW, NOT_READY, CLOSED };
	const auto room = Room::of(player);
	if(!room || &room->leader() != &player)
		return TeamFlagMatchingStarted{NOT_LEADER};
	if(room->seats.size() < TEAM_SIZE)
		return TeamFlagMatchingStarted{TOO_FEW};
	for(auto &seat : room->seats)
		if(seat.player != &player && !seat.ready)
			return TeamFlagMatchingStarted{NOT_READY};
	if(!isFlagBattleOpen())
		return TeamFlagMatchingStarted{CLOSED};
	startTeamSearch(room);
	return {}; // the reply was already sent to the whole team
}

void updateFlagBattle(Player &player)
{
	const auto room = Room::of(player);
	Player &leader = room ? room->leader() : player;
	if(const double since = leader.data<FlagBattleSearch>().since; since && now() >= since + SEARCH_SECONDS)
		startFlagBattle(leader);
	auto &fight = player.data<std::shared_ptr<FlagBattle>>();
	if(fight && fight->includesPlayer(player))
		std::shared_ptr<FlagBattle>(fight)->update();
	else
		fight = nullptr;
}

// ---------------------------------------------------------------- ranks and weekly rewards

double secondsUntilMonday()
{
	constexpr int WEEK = 7, HOURS = 24;
	const int days = (WEEK - the<Days>().date().tm_wday) % WEEK; // whole days after today
	return the<Days>().realSecondsUntil(0) + days * HOURS * the<Days>().hourInRealSeconds();
}

// Each Monday the reward for the player's rank comes by mail. Players who have never fought have the lowest rank.
void mailWeeklyReward(Player &player)
{
	constexpr int DAY = 86400, WEEK = 7, THURSDAY = 3; // timegm() counts from 1 January 1970, a Thursday
	auto &standing = player.data<Standing>();
	std::tm date = the<Days>().date();
	const long week = (timegm(&date) / DAY + THURSDAY) / WEEK, before = std::exchange(standing.week, week);
	const OpenFunctionRow *opens = table<OpenFunctionCfg>().get(FunctionIDS::Team3v3);
	if(before && before != week && opens && player.role.ga.lv >= opens->open_lv)
		putIntoMailBox(player, {.sender_name = "双旗原",
								.title = "军阶俸禄",
								.content = "上周军阶：" + militaryPositionRow(standing).name,
								.attachment = rewardsForCareer(militaryPositionRow(standing).weekly_rewards,
															   player.role.ga.career)});
}

FlagBattleRanking makePositionRanking(Player &player)
{
	constexpr size_t LISTED = 20;
	constexpr int FIGHTS = 3, POINTS = 90;
	FlagBattleRanking message;
	const auto add = [&](Player &candidate, const Standing &standing) {
		message.rank_items.push_back({.player_id = candidate.id,
									  .name = candidate.role.ga.name,
									  .career = uint8_t(candidate.role.ga.career),
									  .gender = uint8_t(candidate.role.ga.gender),
									  .position_lv = uint8_t(standing.position),
									  .exp = standing.exp,
									  .total_fight_times = standing.fights,
									  .total_win_times = standing.victories});
	};
	for(auto &it : bots(player.server)) {
		const int level = it->role.ga.lv;
		Standing standing{.fights = FIGHTS * level, .victories = 2 * level};
		addPositionPoints(standing, POINTS * std::max(0, level - 30));
		add(*it, standing);
	}
	for(auto &it : humanPlayers(player.server))
		add(*it, it->data<Standing>());
	std::ranges::stable_sort(message.rank_items, std::greater(), &DATA_TEAM_3V3_RANK_ITEM::exp);
	message.rank_items.resize(std::min(message.rank_items.size(), LISTED));
	return message;
}

const RoomKind teams(TeamSysType::team_3v3, {.seatCount = int(TEAM_SIZE), .start = startTeamSearch});

const Kept standing("flagBattle", [](Player &player, Archive &archive) {
	auto &standing = player.data<Standing>();
	archive(standing.position, standing.exp, standing.fights, standing.victories, standing.week);
});

const Feature flagBattle([](GameServer &server) {
	server.callOnPlayerEntered([](Player &player) {
		player.data<FlagBattleSearch>() = {};
		player.data<Standing>().reportedOpen = false;
	});
	server.callOnPlayerTick([](Player &player) {
		if(bool &reported = player.data<Standing>().reportedOpen; reported != isFlagBattleOpen())
			player.push(FlagBattleOpen{reported = isFlagBattleOpen()});
		mailWeeklyReward(player);
		updateFlagBattle(player);
	});
	server.answer<RequestFlagBattleState>([](Player &player, const RequestFlagBattleState &) {
		const Standing &standing = player.data<Standing>();
		scheduleBotInvitation(player, TeamSysType::team_3v3);
		return FlagBattleState{.position_lv = uint8_t(standing.position),
							   .exp = standing.exp,
							   .exp_limit = militaryPositionRow(standing).exp_limit,
							   .remain_fight_times = player.dailyData<ModeTimes>().remaining[FunctionIDS::Team3v3],
							   .next_reward_time = int(secondsUntilMonday())};
	});
	server.answer<StartSoloFlagMatching>(
		[](Player &player, const StartSoloFlagMatching &) { return searchAlone(player); });
	server.answer<StopSoloFlagMatching>([](Player &player, const StopSoloFlagMatching &) {
		player.data<FlagBattleSearch>() = {};
		return SoloFlagMatchingStopped{};
	});
	server.answer<StartTeamFlagMatching>(
		[](Player &player, const StartTeamFlagMatching &) { return searchWithTeam(player); });
	server.answer<StopTeamFlagMatching>(
		[](Player &player, const StopTeamFlagMatching &) -> std::optional<TeamFlagMatchingStopped> {
			const auto room = Room::of(player);
			if(!room)
				return TeamFlagMatchingStopped{};
			room->leader().data<FlagBattleSearch>() = {};
			room->inFight = false;
			room->sendToMembers(TeamFlagMatchingStopped{});
			return {};
		});
	server.answer<RequestFlagBattleTargets>(
		[](Player &player, const RequestFlagBattleTargets &) -> std::optional<FlagBattleTargets> {
			const auto fight = player.data<std::shared_ptr<FlagBattle>>();
			return fight ? std::optional(fight->campObjects()) : std::nullopt;
		});
	server.answer<InviteGuildToFlagBattle>([](Player &player, const InviteGuildToFlagBattle &) {
		constexpr uint8_t NO_GUILD = 6;
		const auto guild = Guild::of(player);
		if(!guild)
			return GuildInvitedToFlagBattle{NO_GUILD};
		InviteTeammates call{.sys_type = TeamSysType::team_3v3, .invite_type = InviteType::friends};
		for(auto &member : guild->members)
			if(member.player != &player)
				call.player_id_list.push_back(member.player->id);
		return GuildInvitedToFlagBattle{sendInvitations(player, call).ret};
	});
	server.answer<RequestFlagBattleRanking>(
		[](Player &player, const RequestFlagBattleRanking &) { return makePositionRanking(player); });
});
}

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
constexpr double SEARCH_SECONDS = 5; // after this time, bots take the places that are still free
constexpr double TEAMS_SHOWN_SECONDS = 1.5, MAX_TEAM_LOADING_SECONDS = 15, FLAG_BATTLE_SECONDS = 420;
constexpr double FLAG_BATTLE_LIFE_FACTOR = 2; // factor for the full life of all fighters
constexpr int CLOSING_HOUR = 4, OPENING_HOUR = 6; // closed between these hours

constexpr int FIGHTS_PER_DAY = 5; // fights that bring rewards
constexpr int POINTS_WON = 40, POINTS_LOST = 15;
constexpr int EXPERIENCE_PER_LEVEL = 12; // for a victory; half as much for a defeat
constexpr int DEPOSIT = 10; // gold that each player pays for a golden match; the winners get it doubled

struct Standing {
	int position = 1, exp = 0, fights = 0, victories = 0;
	long week = 0; // week of the latest weekly reward
	bool reportedOpen = false; // whether the mode is open, as last sent to the client
};

struct FlagBattleSearch { // the search of a single player, or of a team, stored with its leader
	double since = 0; // on the wall clock; 0 for no search
};

using Side = std::vector<Player *>;
using Sides = std::array<Side, 2>; // red, blue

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
	FlagBattle(GameServer &server, Sides sides, bool golden)
		: battle(
			  std::make_shared<Battle>(server, ObjId(TEAM_3V3_SCENE_ID), Battle::FoeFactors{lampLifeFactor(sides), 1})),
		  sides(std::move(sides)), golden(golden), opensAt(now() + TEAMS_SHOWN_SECONDS)
	{
		battle->on<FlagBattleTargets>([this](const FlagBattleTargets &targets) { lastCampObjects = targets; });
		battle->on<FlagBattleHostResult>([this](const FlagBattleHostResult &result) { endFight(result); });
		battle->onPlayerLeft = [this](Player &player) { playersWhoLeft.push_back(player.id); };
	}

	// Shows the players both teams before the scene opens.
	void showTeams()
	{
		std::array<DATA_TEAM_INFO_DETAIL, 2> teams{makeTeamInfo(0), makeTeamInfo(1)};
		for(int side : {0, 1})
			for(Player *fighter : sides[side]) {
				const int enemySide = 1 - side;
				fighter->push(
					FlagBattleMatched{teams[side], teams[enemySide], campOfSide(side), campOfSide(enemySide)});
				if(fighter->line)
					fighter->data<std::shared_ptr<FlagBattle>>() = shared_from_this();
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
		if(fightStart && !fightStarted && now() >= fightStart)
			startFight();
		if(fightStarted && now() >= fightStart + FLAG_BATTLE_SECONDS)
			battle->sendToHost(FinishFlagBattle{});
	}

	bool includesPlayer(Player &player) const { return !entered || Battle::of(player) == battle.get(); }
	const FlagBattleTargets &campObjects() const { return lastCampObjects; }

	// The client shows a fighter who leaves as defeated, but not while it is still loading the scene. So it has to be
	// told again.
	void repeatWhoLeft(Player &player) const
	{
		for(const ObjId fighterId : playersWhoLeft)
			player.push(ObjectLeftScene{battle->scene, fighterId});
	}

private:
	static uint8_t campOfSide(int side) { return side == 0 ? CampType::RED : CampType::BLUE; }

	Player &modelForBots() const // the player whose strength all bots get
	{
		Player *strongest = nullptr;
		for(auto &side : sides)
			for(Player *fighter : side)
				if(fighter->line && (!strongest || fighter->role.ba.power > strongest->role.ba.power))
					strongest = fighter;
		return strongest ? *strongest : *sides[0][0];
	}

	// Factor for the life of the lamps, so that a single fighter needs half a minute to destroy one.
	static double lampLifeFactor(const Sides &sides)
	{
		constexpr double BLOWS_PER_LAMP = 90, LIFE_IN_TABLE = 9900;
		double highestAttack = 0;
		for(auto &side : sides)
			for(Player *fighter : side)
				if(fighter->line)
					highestAttack = std::max<double>(highestAttack, fighter->role.ba.total_attack);
		return std::max(1.0, highestAttack * BLOWS_PER_LAMP / LIFE_IN_TABLE);
	}

	DATA_BATTLE_ATTR fighterAttributes(Player &fighter) const
	{
		return makeDuelAttributes(fighter, modelForBots(), FLAG_BATTLE_LIFE_FACTOR);
	}

	DATA_TEAM_INFO_DETAIL makeTeamInfo(int side) const
	{
		DATA_TEAM_INFO_DETAIL team{.leader_id = sides[side][0]->id};
		for(Player *fighter : sides[side]) {
			team.team_members.push_back(makeTeamMember(*fighter, true));
			team.team_members.back().battle_attr = fighterAttributes(*fighter);
		}
		return team;
	}

	void addFighters()
	{
		constexpr int16_t FIRST_X[] = {340, 1580}, DISTANCE_X = 70, FIRST_Y = 75, DISTANCE_Y = 28;
		entered = true;
		for(int side : {0, 1}) {
			const int stepX = side == 0 ? -DISTANCE_X : DISTANCE_X; // each fighter stands further back
			for(size_t i = 0; i < sides[side].size(); i++)
				addFighter(*sides[side][i], FIRST_X[side] + stepX * i, FIRST_Y + DISTANCE_Y * i);
		}
	}

	void addFighter(Player &fighter, int16_t x, int16_t y)
	{
		if(fighter.line) {
			battle->join(fighter, {.x = x, .y = y, .lifeFactor = FLAG_BATTLE_LIFE_FACTOR});
			return;
		}

		DATA_SCENE_USER bot = makeSceneUser(fighter);
		bot.x = x;
		bot.y = y;
		bot.mount_id = 0;
		bot.battle_attr = fighterAttributes(fighter);
		battle->join(bot);
	}

	void startFight()
	{
		fightStarted = true;
		for(auto &side : sides)
			for(Player *fighter : side)
				if(!fighter->line)
					battle->activateBot(fighter->id, skillsOf(*fighter));
	}

	void endFight(const FlagBattleHostResult &result)
	{
		if(ended)
			return;
		ended = true;
		for(int side : {0, 1})
			for(Player *fighter : sides[side])
				if(fighter->line && Battle::of(*fighter) == battle.get())
					rewardPlayer(*fighter, side, result);
	}

	void rewardPlayer(Player &player, int side, const FlagBattleHostResult &result)
	{
		auto &standing = player.data<Standing>();
		auto &remainingFights = player.dailyData<ModeTimes>().remaining[FunctionIDS::Team3v3];
		const bool won = result.win_camp == campOfSide(side);
		const bool bringsRewards = remainingFights > 0;
		if(bringsRewards)
			remainingFights--;
		standing.fights++;
		if(won)
			standing.victories++;

		FlagBattleResult message{.result = uint8_t(won ? 1 : 2),
								 .remain_times = remainingFights,
								 .total_times = FIGHTS_PER_DAY,
								 .is_golden_match = golden};
		if(golden)
			message.gold = won ? 2 * DEPOSIT : 0;
		else if(bringsRewards) {
			message.exp = won ? POINTS_WON : POINTS_LOST;
			message.experience = EXPERIENCE_PER_LEVEL * player.role.ga.lv / (won ? 1 : 2);
		}
		for(auto &item : result.result_items)
			if(item.camp == campOfSide(side))
				message.result_items.push_back(item);
			else
				message.defender_result_items.push_back(item);

		addPositionPoints(standing, message.exp);
		giveRewards(player, {{RewardType::eExperience, message.experience}, {RewardType::eGold, message.gold}});
		countDailyTaskProgress(player, FunctionIDS::Team3v3);
		player.push(message);
	}

	const std::shared_ptr<Battle> battle;
	const Sides sides;
	const bool golden;
	const double opensAt; // when the scene opens, on the wall clock
	double fightStart = 0; // 0 before all players have loaded the scene
	bool entered = false, fightStarted = false, ended = false;
	FlagBattleTargets lastCampObjects;
	std::vector<ObjId> playersWhoLeft;
};

// ---------------------------------------------------------------- matchmaking

Side searchGroup(Player &leader)
{
	const auto room = Room::of(leader);
	if(!room)
		return {&leader};

	Side group;
	for(auto &seat : room->seats)
		group.push_back(seat.player);
	return group;
}

int searchDeposit(Player &leader)
{
	const auto room = Room::of(leader);
	return room ? room->deposit : 0;
}

bool containsPlayer(const Sides &sides, const Player &player)
{
	return std::ranges::any_of(sides, [&](auto &side) { return std::ranges::find(side, &player) != side.end(); });
}

// Adds a group of players to one side, if possible to the second one, where they fight against the leader.
void addSearchGroup(Sides &sides, const Side &group)
{
	for(int side : {1, 0})
		if(sides[side].size() + group.size() <= TEAM_SIZE) {
			sides[side].insert(sides[side].end(), group.begin(), group.end());
			return;
		}
}

// Teams stay together, on opposite sides if possible. Single players and then bots take any free place.
Sides formFlagTeams(Player &leader)
{
	Sides sides{searchGroup(leader), Side()};
	for(auto &player : leader.server.onlinePlayers()) {
		const bool isSearching = player->data<FlagBattleSearch>().since > 0;
		if(isSearching && !containsPlayer(sides, *player) && searchDeposit(*player) == searchDeposit(leader))
			addSearchGroup(sides, searchGroup(*player));
	}

	for(auto &bot : bots(leader.server))
		for(auto &side : sides)
			if(side.size() < TEAM_SIZE && !bot->line && !containsPlayer(sides, *bot) && !Room::of(*bot))
				side.push_back(bot.get());
	return sides;
}

void startFlagBattle(Player &leader)
{
	const bool golden = searchDeposit(leader) > 0;
	const Sides sides = formFlagTeams(leader);
	for(auto &side : sides)
		for(Player *fighter : side) {
			fighter->data<FlagBattleSearch>() = {};
			if(const auto room = Room::of(*fighter))
				room->removeAllMembers();
			if(golden && fighter->line)
				pay(*fighter, RewardType::eGold, DEPOSIT);
		}
	std::make_shared<FlagBattle>(leader.server, sides, golden)->showTeams();
}

void startTeamSearch(const std::shared_ptr<Room> &room)
{
	room->leader().data<FlagBattleSearch>() = {now()};
	room->inFight = true; // nobody can join the room any more
	room->sendToMembers(TeamFlagMatchingStarted{});
}

SoloFlagMatchingStarted searchAlone(Player &player, const StartSoloFlagMatching &)
{
	enum Refusal : uint8_t { ALREADY_IN_TEAM = 1, CLOSED };
	if(Room::of(player))
		return {ALREADY_IN_TEAM};
	if(!isFlagBattleOpen())
		return {CLOSED};

	player.data<FlagBattleSearch>() = {now()};
	return {};
}

SoloFlagMatchingStopped stopSearchAlone(Player &player, const StopSoloFlagMatching &)
{
	player.data<FlagBattleSearch>() = {};
	return {};
}

std::optional<TeamFlagMatchingStarted> searchWithTeam(Player &player, const StartTeamFlagMatching &)
{
	enum Refusal : uint8_t { NOT_LEADER = 1, TOO_FEW_MEMBERS, MEMBER_NOT_READY, CLOSED };
	const auto room = Room::of(player);
	if(!room || &room->leader() != &player)
		return TeamFlagMatchingStarted{NOT_LEADER};
	if(room->seats.size() < TEAM_SIZE)
		return TeamFlagMatchingStarted{TOO_FEW_MEMBERS};
	for(auto &seat : room->seats)
		if(seat.player != &player && !seat.ready)
			return TeamFlagMatchingStarted{MEMBER_NOT_READY};
	if(!isFlagBattleOpen())
		return TeamFlagMatchingStarted{CLOSED};

	startTeamSearch(room);
	return {}; // the reply was already sent to the whole team
}

std::optional<TeamFlagMatchingStopped> stopSearchWithTeam(Player &player, const StopTeamFlagMatching &)
{
	const auto room = Room::of(player);
	if(!room) { // a leader closes the room first when called to another scene
		player.data<FlagBattleSearch>() = {};
		return TeamFlagMatchingStopped{};
	}

	room->leader().data<FlagBattleSearch>() = {};
	room->inFight = false;
	room->sendToMembers(TeamFlagMatchingStopped{});
	return {}; // the reply was already sent to the whole team
}

GuildInvitedToFlagBattle inviteGuild(Player &player, const InviteGuildToFlagBattle &)
{
	enum Refusal : uint8_t { NO_GUILD = 6 };
	const auto guild = Guild::of(player);
	if(!guild)
		return {NO_GUILD};

	InviteTeammates invitation{.sys_type = TeamSysType::team_3v3, .invite_type = InviteType::friends};
	for(auto &member : guild->members)
		if(member.player != &player)
			invitation.player_id_list.push_back(member.player->id);
	return {sendInvitations(player, invitation).ret};
}

void updateFlagBattle(Player &player)
{
	const auto room = Room::of(player);
	Player &leader = room ? room->leader() : player;
	const double searchStart = leader.data<FlagBattleSearch>().since;
	if(searchStart && now() >= searchStart + SEARCH_SECONDS)
		startFlagBattle(leader);

	auto &fight = player.data<std::shared_ptr<FlagBattle>>();
	if(fight && fight->includesPlayer(player))
		std::shared_ptr<FlagBattle>(fight)->update(); // the copy keeps the fight alive if the player leaves it now
	else
		fight = nullptr;
}

std::optional<FlagBattleTargets> makeTargets(Player &player, const RequestFlagBattleTargets &)
{
	const auto fight = player.data<std::shared_ptr<FlagBattle>>();
	if(!fight)
		return {};
	fight->repeatWhoLeft(player); // the client sends this request as soon as it has loaded the scene
	return fight->campObjects();
}

// ---------------------------------------------------------------- ranks and weekly rewards

double secondsUntilMonday()
{
	constexpr int DAYS_PER_WEEK = 7, HOURS_PER_DAY = 24;
	const int daysAfterToday = (DAYS_PER_WEEK - the<Days>().date().tm_wday) % DAYS_PER_WEEK;
	return the<Days>().realSecondsUntil(0) + daysAfterToday * HOURS_PER_DAY * the<Days>().hourInRealSeconds();
}

long currentWeek() // weeks since 1970, each from Monday to Sunday
{
	constexpr int SECONDS_PER_DAY = 86400, DAYS_PER_WEEK = 7;
	constexpr int FIRST_WEEKDAY = 3; // timegm() counts from 1 January 1970, a Thursday
	std::tm date = the<Days>().date();
	return (timegm(&date) / SECONDS_PER_DAY + FIRST_WEEKDAY) / DAYS_PER_WEEK;
}

// Each Monday the reward for the player's rank comes by mail. Players who have never fought have the lowest rank.
void mailWeeklyReward(Player &player)
{
	auto &standing = player.data<Standing>();
	const long lastWeek = standing.week;
	standing.week = currentWeek();
	if(!lastWeek || lastWeek == standing.week)
		return;
	const OpenFunctionRow *function = table<OpenFunctionCfg>().get(FunctionIDS::Team3v3);
	if(!function || player.role.ga.lv < function->open_lv)
		return;

	const auto &position = militaryPositionRow(standing);
	putIntoMailBox(player, {.sender_name = "双旗原",
							.title = "军阶俸禄",
							.content = "上周军阶：" + position.name,
							.attachment = rewardsForCareer(position.weekly_rewards, player.role.ga.career)});
}

// Bots have a standing that fits their level.
Standing makeBotStanding(int level)
{
	constexpr int FIGHTS_PER_LEVEL = 3, VICTORIES_PER_LEVEL = 2, FIRST_LEVEL = 30, POINTS_PER_LEVEL = 90;
	Standing standing{.fights = FIGHTS_PER_LEVEL * level, .victories = VICTORIES_PER_LEVEL * level};
	addPositionPoints(standing, POINTS_PER_LEVEL * std::max(0, level - FIRST_LEVEL));
	return standing;
}

DATA_TEAM_3V3_RANK_ITEM makeRankingRow(const Player &player, const Standing &standing)
{
	return {.player_id = player.id,
			.name = player.role.ga.name,
			.career = uint8_t(player.role.ga.career),
			.gender = uint8_t(player.role.ga.gender),
			.position_lv = uint8_t(standing.position),
			.exp = standing.exp,
			.total_fight_times = standing.fights,
			.total_win_times = standing.victories};
}

FlagBattleRanking makePositionRanking(Player &player, const RequestFlagBattleRanking &)
{
	constexpr size_t MAX_ROWS = 20;
	FlagBattleRanking reply;
	for(auto &bot : bots(player.server))
		reply.rank_items.push_back(makeRankingRow(*bot, makeBotStanding(bot->role.ga.lv)));
	for(auto &human : humanPlayers(player.server))
		reply.rank_items.push_back(makeRankingRow(*human, human->data<Standing>()));

	std::ranges::stable_sort(reply.rank_items, std::greater(), &DATA_TEAM_3V3_RANK_ITEM::exp);
	reply.rank_items.resize(std::min(reply.rank_items.size(), MAX_ROWS));
	return reply;
}

FlagBattleState makeFlagBattleState(Player &player, const RequestFlagBattleState &)
{
	const Standing &standing = player.data<Standing>();
	scheduleBotInvitation(player, TeamSysType::team_3v3);
	return {.position_lv = uint8_t(standing.position),
			.exp = standing.exp,
			.exp_limit = militaryPositionRow(standing).exp_limit,
			.remain_fight_times = player.dailyData<ModeTimes>().remaining[FunctionIDS::Team3v3],
			.next_reward_time = int(secondsUntilMonday())};
}

void sendOpeningAndClosing(Player &player)
{
	bool &reportedOpen = player.data<Standing>().reportedOpen;
	if(reportedOpen == isFlagBattleOpen())
		return;
	reportedOpen = !reportedOpen;
	player.push(FlagBattleOpen{reportedOpen});
}

void onPlayerEntered(Player &player)
{
	player.data<FlagBattleSearch>() = {};
	player.data<Standing>().reportedOpen = false;
}

const RoomKind teams(TeamSysType::team_3v3, {.seatCount = int(TEAM_SIZE), .start = startTeamSearch});

const Kept standing("flagBattle", [](Player &player, Archive &archive) {
	auto &standing = player.data<Standing>();
	archive(standing.position, standing.exp, standing.fights, standing.victories, standing.week);
});

const Feature flagBattle([](GameServer &server) {
	server.callOnPlayerEntered(onPlayerEntered);
	server.callOnPlayerTick(sendOpeningAndClosing);
	server.callOnPlayerTick(mailWeeklyReward);
	server.callOnPlayerTick(updateFlagBattle);
	server.answer<RequestFlagBattleState>(makeFlagBattleState);
	server.answer<RequestFlagBattleRanking>(makePositionRanking);
	server.answer<StartSoloFlagMatching>(searchAlone);
	server.answer<StopSoloFlagMatching>(stopSearchAlone);
	server.answer<StartTeamFlagMatching>(searchWithTeam);
	server.answer<StopTeamFlagMatching>(stopSearchWithTeam);
	server.answer<InviteGuildToFlagBattle>(inviteGuild);
	server.answer<RequestFlagBattleTargets>(makeTargets);
});
}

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
constexpr size_t PLACES = 3;
// Seconds that a search waits for more players, until the scene opens, for loading, and of the fight.
constexpr double PATIENCE = 5, REVEAL = 1.5, LOADS = 15, SECONDS = 420;
constexpr double LIVES = 2; // factor for the full life of all fighters
constexpr int16_t FIRST_X[] = {340, 1580}, APART = 70, FIRST_Y = 75, DEEPER = 28;
constexpr int RESTS_FROM = 4, RESTS_TO = 6; // closed between these hours
constexpr int TIMES = 5, POINTS_WON = 40, POINTS_LOST = 15, EXPERIENCE = 12; // EXPERIENCE is per hero level
constexpr int DEPOSIT = 10;

struct Standing {
	int position = 1, exp = 0, fights = 0, won = 0;
	long week = 0;
	bool open = false; // whether the mode is open, as last sent to the client
};

struct Search { // the search of a single player, or of a team, stored with its leader
	double since = 0; // on the wall clock; 0 for no search
};

using Side = std::vector<Player *>;

bool isOpen()
{
	const int hour = the<Days>().date().tm_hour;
	return hour < RESTS_FROM || hour >= RESTS_TO;
}

const Team3v3PositionRow &positionOf(const Standing &his)
{
	return *table<Team3v3Cfg>().get_position(his.position);
}

void climb(Standing &his, int points)
{
	his.exp += points;
	while(his.exp >= positionOf(his).exp_limit && table<Team3v3Cfg>().get_position(his.position + 1))
		his.position++;
	his.exp = std::min(his.exp, positionOf(his).exp_limit);
}

// ---------------------------------------------------------------- the fight

class FlagBattle : public std::enable_shared_from_this<FlagBattle> {
public:
	FlagBattle(GameServer &server, std::array<Side, 2> sides, bool golden)
		: battle(std::make_shared<Battle>(server, ObjId(TEAM_3V3_SCENE_ID), Battle::Foes{lifeOfLamps(sides), 1})),
		  sides(std::move(sides)), golden(golden), enters(now() + REVEAL)
	{
		battle->on<SCMD24158>([this](const SCMD24158 &told) { objs = told; });
		battle->on<SCMD24160>([this](const SCMD24160 &result) { end(result); });
	}

	// Shows the players both teams before the scene opens.
	void announce()
	{
		std::array<DATA_TEAM_INFO_DETAIL, 2> teams{teamOf(0), teamOf(1)};
		for(int side : {0, 1})
			for(Player *it : sides[side]) {
				it->push(SCMD24155{teams[side], teams[1 - side], campOf(side), campOf(1 - side)});
				if(it->line)
					it->its<std::shared_ptr<FlagBattle>>() = shared_from_this();
			}
		battle->tell(CCMD24156{teams[0], teams[1]});
		battle->tell(CCMD12607{}); // the lamps don't act
	}

	void goOn()
	{
		if(!entered) {
			if(now() >= enters)
				enter();
			return;
		}
		if(!begins && (battle->isComplete() || now() >= enters + LOADS))
			begins = now() + SIGN;
		if(begins && !awake && now() >= begins) {
			awake = true;
			for(auto &side : sides)
				for(Player *it : side)
					if(!it->line)
						battle->wake(it->id, skillsOf(*it));
		}
		if(awake && now() >= begins + SECONDS)
			battle->tell(CCMD24162{});
	}

	bool waitsFor(Player &player) const { return !entered || Battle::of(player) == battle.get(); }
	const SCMD24158 &campObjs() const { return objs; }

private:
	static uint8_t campOf(int side) { return side == 0 ? CampType::RED : CampType::BLUE; }

	Player &strongest() const // the player whose strength all bots get
	{
		Player *found = nullptr;
		for(auto &side : sides)
			for(Player *it : side)
				if(it->line && (!found || it->role.ba.power > found->role.ba.power))
					found = it;
		return found ? *found : *sides[0][0];
	}

	// Factor for the life of the lamps, so that a single fighter needs half a minute to destroy one.
	static double lifeOfLamps(const std::array<Side, 2> &sides)
	{
		constexpr double BLOWS = 90, IN_TABLE = 9900;
		double attack = 0;
		for(auto &side : sides)
			for(Player *it : side)
				if(it->line)
					attack = std::max<double>(attack, it->role.ba.total_attack);
		return std::max(1.0, attack * BLOWS / IN_TABLE);
	}

	DATA_BATTLE_ATTR strengthOf(Player &who) const { return strengthIn(who, strongest(), LIVES); }

	DATA_TEAM_INFO_DETAIL teamOf(int side) const
	{
		DATA_TEAM_INFO_DETAIL told{.leader_id = sides[side][0]->id};
		for(Player *it : sides[side]) {
			told.team_members.push_back(asMember(*it, true));
			told.team_members.back().battle_attr = strengthOf(*it);
		}
		return told;
	}

	void enter()
	{
		entered = true;
		for(int side : {0, 1})
			for(size_t i = 0; i < sides[side].size(); i++) {
				Player &it = *sides[side][i];
				const int16_t x = FIRST_X[side] + (side ? APART : -APART) * i, y = FIRST_Y + DEEPER * i;
				if(it.line)
					battle->join(it, {.x = x, .y = y, .life = LIVES});
				else {
					DATA_SCENE_USER robot = looksOf(it);
					robot.x = x;
					robot.y = y;
					robot.mount_id = 0;
					robot.battle_attr = strengthOf(it);
					battle->join(robot);
				}
			}
	}

	void end(const SCMD24160 &result)
	{
		if(std::exchange(over, true))
			return;
		for(int side : {0, 1})
			for(Player *it : sides[side])
				if(it->line && Battle::of(*it) == battle.get())
					reward(*it, side, result);
	}

	void reward(Player &player, int side, const SCMD24160 &result)
	{
		auto &his = player.its<Standing>();
		auto &left = player.today<ModeTimes>().left[FunctionIDS::Team3v3];
		const bool won = result.win_camp == campOf(side), paid = left > 0;
		left -= paid;
		his.fights++;
		his.won += won;
		SCMD24161 told{
			.result = uint8_t(won ? 1 : 2), .remain_times = left, .total_times = TIMES, .is_golden_match = golden};
		if(golden)
			told.gold = won ? 2 * DEPOSIT : 0;
		else if(paid) {
			told.exp = won ? POINTS_WON : POINTS_LOST;
			told.experience = EXPERIENCE * player.role.ga.lv / (won ? 1 : 2);
		}
		for(auto &it : result.result_items)
			(it.camp == campOf(side) ? told.result_items : told.defender_result_items).push_back(it);
		climb(his, told.exp);
		give(player, {{RewardType::eExperience, told.experience}, {RewardType::eGold, told.gold}});
		everydayTaskDone(player, FunctionIDS::Team3v3);
		player.push(told);
	}

	const std::shared_ptr<Battle> battle;
	const std::array<Side, 2> sides; // red, blue
	const bool golden;
	const double enters; // when the scene opens, on the wall clock
	double begins = 0;
	bool entered = false, awake = false, over = false;
	SCMD24158 objs;
};

// ---------------------------------------------------------------- matchmaking

Side groupOf(Player &head)
{
	Side all;
	if(const auto room = Room::of(head))
		for(auto &seat : room->seats)
			all.push_back(seat.player);
	else
		all.push_back(&head);
	return all;
}

int depositOf(Player &head)
{
	const auto room = Room::of(head);
	return room ? room->deposit : 0;
}

// Teams stay together, on opposite sides if possible. Single players and then bots take any free place.
std::array<Side, 2> bringTogether(Player &head)
{
	std::array<Side, 2> sides{groupOf(head), Side()};
	const auto holds = [&](const Player &who) {
		return std::ranges::any_of(sides, [&](auto &side) { return std::ranges::find(side, &who) != side.end(); });
	};
	for(auto &other : head.server.players())
		if(other->its<Search>().since && !holds(*other) && depositOf(*other) == depositOf(head))
			for(int side : {1, 0})
				if(const Side group = groupOf(*other); !holds(*other) && sides[side].size() + group.size() <= PLACES)
					sides[side].insert(sides[side].end(), group.begin(), group.end());
	for(auto &person : company(head.server))
		for(auto &side : sides)
			if(side.size() < PLACES && !person->line && !holds(*person) && !Room::of(*person))
				side.push_back(person.get());
	return sides;
}

void begin(Player &head)
{
	const bool golden = depositOf(head) > 0;
	const auto sides = bringTogether(head);
	for(auto &side : sides)
		for(Player *it : side) {
			it->its<Search>() = {};
			if(const auto room = Room::of(*it))
				room->scatter();
			if(golden && it->line)
				pay(*it, RewardType::eGold, DEPOSIT);
		}
	std::make_shared<FlagBattle>(head.server, sides, golden)->announce();
}

void search(const std::shared_ptr<Room> &room)
{
	room->leader().its<Search>() = {now()};
	room->fights = true; // nobody can join the room any more
	room->tell(SCMD24153{});
}

SCMD24151 searchAlone(Player &player)
{
	enum : uint8_t { IN_TEAM = 1, CLOSED };
	if(Room::of(player))
		return {IN_TEAM};
	if(!isOpen())
		return {CLOSED};
	player.its<Search>() = {now()};
	return {};
}

std::optional<SCMD24153> searchWithTeam(Player &player)
{
	enum : uint8_t { NOT_LEADER = 1, TOO_FEW, NOT_READY, CLOSED };
	const auto room = Room::of(player);
	if(!room || &room->leader() != &player)
		return SCMD24153{NOT_LEADER};
	if(room->seats.size() < PLACES)
		return SCMD24153{TOO_FEW};
	for(auto &seat : room->seats)
		if(seat.player != &player && !seat.ready)
			return SCMD24153{NOT_READY};
	if(!isOpen())
		return SCMD24153{CLOSED};
	search(room);
	return {}; // the reply was already sent to the whole team
}

void lookOn(Player &player)
{
	const auto room = Room::of(player);
	Player &head = room ? room->leader() : player;
	if(const double since = head.its<Search>().since; since && now() >= since + PATIENCE)
		begin(head);
	auto &fight = player.its<std::shared_ptr<FlagBattle>>();
	if(fight && fight->waitsFor(player))
		std::shared_ptr<FlagBattle>(fight)->goOn();
	else
		fight = nullptr;
}

// ---------------------------------------------------------------- ranks and weekly rewards

double untilMonday()
{
	constexpr int WEEK = 7, HOURS = 24;
	const int days = (WEEK - the<Days>().date().tm_wday) % WEEK; // whole days after today
	return the<Days>().until(0) + days * HOURS * the<Days>().hour();
}

// Each Monday the reward for the player's rank comes by mail. Players who have never fought have the lowest rank.
void payWeek(Player &player)
{
	constexpr int DAY = 86400, WEEK = 7, THURSDAY = 3; // day 0 was a Thursday
	auto &his = player.its<Standing>();
	std::tm date = the<Days>().date();
	const long week = (timegm(&date) / DAY + THURSDAY) / WEEK, before = std::exchange(his.week, week);
	const OpenFunctionRow *opens = table<OpenFunctionCfg>().get(FunctionIDS::Team3v3);
	if(before && before != week && opens && player.role.ga.lv >= opens->open_lv)
		putIntoMailBox(player, {.sender_name = "双旗原",
								.title = "军阶俸禄",
								.content = "上周军阶：" + positionOf(his).name,
								.attachment = rewardsOf(positionOf(his).weekly_rewards, player.role.ga.career)});
}

SCMD24163 ranking(Player &player)
{
	constexpr size_t LISTED = 20;
	constexpr int FIGHTS = 3, POINTS = 90;
	SCMD24163 told;
	const auto add = [&](Player &who, const Standing &his) {
		told.rank_items.push_back({.player_id = who.id,
								   .name = who.role.ga.name,
								   .career = uint8_t(who.role.ga.career),
								   .gender = uint8_t(who.role.ga.gender),
								   .position_lv = uint8_t(his.position),
								   .exp = his.exp,
								   .total_fight_times = his.fights,
								   .total_win_times = his.won});
	};
	for(auto &it : company(player.server)) {
		const int level = it->role.ga.lv;
		Standing his{.fights = FIGHTS * level, .won = 2 * level};
		climb(his, POINTS * std::max(0, level - 30));
		add(*it, his);
	}
	for(auto &it : whoPlay(player.server))
		add(*it, it->its<Standing>());
	std::ranges::stable_sort(told.rank_items, std::greater(), &DATA_TEAM_3V3_RANK_ITEM::exp);
	told.rank_items.resize(std::min(told.rank_items.size(), LISTED));
	return told;
}

const RoomKind teams(TeamSysType::team_3v3, {.places = int(PLACES), .start = search});

const Kept standing("flagBattle", [](Player &player, Chest &archive) {
	auto &standing = player.its<Standing>();
	archive(standing.position, standing.exp, standing.fights, standing.won, standing.week);
});

const Feature flagBattle([](GameServer &server) {
	server.greet([](Player &player) {
		player.its<Search>() = {};
		player.its<Standing>().open = false;
	});
	server.go([](Player &player) {
		if(bool &reported = player.its<Standing>().open; reported != isOpen())
			player.push(SCMD24165{reported = isOpen()});
		payWeek(player);
		lookOn(player);
	});
	server.answer<CCMD24150>([](Player &player, const CCMD24150 &) {
		const Standing &standing = player.its<Standing>();
		callSoon(player, TeamSysType::team_3v3);
		return SCMD24150{.position_lv = uint8_t(standing.position),
						 .exp = standing.exp,
						 .exp_limit = positionOf(standing).exp_limit,
						 .remain_fight_times = player.today<ModeTimes>().left[FunctionIDS::Team3v3],
						 .next_reward_time = int(untilMonday())};
	});
	server.answer<CCMD24151>([](Player &player, const CCMD24151 &) { return searchAlone(player); });
	server.answer<CCMD24152>([](Player &player, const CCMD24152 &) {
		player.its<Search>() = {};
		return SCMD24152{};
	});
	server.answer<CCMD24153>([](Player &player, const CCMD24153 &) { return searchWithTeam(player); });
	server.answer<CCMD24154>([](Player &player, const CCMD24154 &) -> std::optional<SCMD24154> {
		const auto room = Room::of(player);
		if(!room)
			return SCMD24154{};
		room->leader().its<Search>() = {};
		room->fights = false;
		room->tell(SCMD24154{});
		return {};
	});
	server.answer<CCMD24158>([](Player &player, const CCMD24158 &) -> std::optional<SCMD24158> {
		const auto fight = player.its<std::shared_ptr<FlagBattle>>();
		return fight ? std::optional(fight->campObjs()) : std::nullopt;
	});
	server.answer<CCMD24164>([](Player &player, const CCMD24164 &) {
		constexpr uint8_t NO_GUILD = 6;
		const auto guild = Guild::of(player);
		if(!guild)
			return SCMD24164{NO_GUILD};
		CCMD24022 call{.sys_type = TeamSysType::team_3v3, .invite_type = InviteType::friends};
		for(auto &member : guild->members)
			if(member.player != &player)
				call.player_id_list.push_back(member.player->id);
		return SCMD24164{invite(player, call).ret};
	});
	server.answer<CCMD24163>([](Player &player, const CCMD24163 &) { return ranking(player); });
});
}

#include "gameserver/BoardGame.h"
#include "config/tables/DailyTaskCfg.h"
#include "config/tables/MonsterCfg.h"
#include "core/Enums.h"
#include "features/dailytask/Board.h"
#include "gameserver/Company.h"
#include "gameserver/Days.h"
#include "gameserver/Guilds.h"
#include "gameserver/HeroGrowth.h"
#include "gameserver/Kept.h"
#include "gameserver/Progress.h"
#include "gameserver/Skills.h"
#include "gameserver/Strength.h"
#include "gameserver/Tasks.h"
#include <random>

// The board game: the server throws the dice and decides what each cell brings.
namespace {
enum Refusal : uint8_t { none, NO_DICE = 1, NO_GOLD = 1, NO_COINS = 1, ENOUGH_TODAY = 2, NO_LUCKY = 3, WRONG_FACE };
constexpr int ROUND = 10, STAKE = 5000, TOAD = 42010708;

struct Fortune {
	std::mt19937 chance{11}; // fixed seed: the same sequence for every player
	int upTo(int n) { return 1 + chance() % n; }
};

int rollUpTo(Player &player, int n)
{
	return player.its<Fortune>().upTo(n);
}

const RichCellRow &cellOf(BoardGame &game)
{
	return table<DailyTaskCfg>().getRichCellCfg().at(game.pos);
}

// The guild that holds a city. The first five cities belong to guilds, the others to nobody.
std::shared_ptr<Guild> holderOf(GameServer &server, int city)
{
	const auto &all = guilds(server);
	return city > std::ssize(all) || city > 5 ? nullptr : all[city - 1];
}

std::vector<DATA_RICH_CELL> cells(Player &player)
{
	const auto &game = player.its<BoardGame>();
	std::vector<DATA_RICH_CELL> all;
	for(auto &[id, row] : table<DailyTaskCfg>().getRichCellCfg())
		if(row.type == CellType::BOX)
			all.push_back({uint8_t(id), int(std::ranges::count(game.opened, id))});
		else if(row.type == CellType::CITY) {
			const auto guild = holderOf(player.server, row.other_data);
			all.push_back({uint8_t(id), 0, guild ? guild->name : "NA"});
		}
	return all;
}

int finishRound(Player &player)
{
	auto &game = player.its<BoardGame>();
	const int done = game.round++;
	game.opened.clear();
	int points = ROUND;
	for(auto &chest : CHESTS)
		if(done % Rounds::CYCLE == chest.rounds % Rounds::CYCLE)
			points += chest.points;
	give(player, {{RewardType::eRichPoint, points, 0}});
	return points;
}

std::vector<DATA_REWARD_ITEM> openBox(Player &player, int kind)
{
	auto &game = player.its<BoardGame>();
	if(std::ranges::count(game.opened, game.pos))
		return {};
	game.opened.push_back(game.pos);
	const std::vector<DATA_REWARD_ITEM> inside{{RewardType::eCoin, 100 * kind * player.role.ga.lv, 0},
											   {RewardType::eExperience, 5 * kind, 0}};
	give(player, inside);
	return inside;
}

template <class Reply> Reply move(Player &player, int value)
{
	auto &game = player.its<BoardGame>();
	Reply told{.value = uint8_t(value), .double_dice = std::exchange(game.doubles, false)};
	game.pos += told.double_dice ? 2 * value : value;
	if(game.pos > LAST_CELL) {
		game.pos -= LAST_CELL;
		told.next_round_flag = 1;
		told.add_rich_point = finishRound(player);
	}
	const RichCellRow &cell = cellOf(game);
	game.open = cell.type;
	if(cell.type == CellType::DICE) {
		const bool lucky = rollUpTo(player, 5) == 1;
		told.dice_change_flag = lucky ? 2 : 1;
		(lucky ? game.lucky : player.today<BoardDay>().dice)++;
	}
	if(cell.type == CellType::BOX)
		told.box_rewards = openBox(player, cell.other_data);
	everydayTaskDone(player, FunctionIDS::DailyTask);
	told.cell_exp = value * player.role.ga.lv;
	give(player, {{RewardType::eExp, told.cell_exp, 0}});
	told.round = game.round;
	told.pos = game.pos;
	told.dice_num = player.today<BoardDay>().dice;
	told.lucky_dice_num = game.lucky;
	told.cell_info = cells(player);
	told.rich_point = *purse(player, RewardType::eRichPoint);
	return told;
}

int fall(Player &player, bool two)
{
	auto &ordered = player.its<BoardGame>().throws;
	if(ordered.empty())
		return rollUpTo(player, 6) + (two ? rollUpTo(player, 6) : 0);
	const int next = ordered.front();
	ordered.pop_front();
	return next;
}

SCMD30137 draw(Player &player)
{
	auto &game = player.its<BoardGame>();
	auto lot = std::exchange(game.lot, {});
	if(!lot)
		lot = Divination::Value(rollUpTo(player, Divination::GET_RICH_POINTS));
	SCMD30137 told{.ret = lot};
	const int level = player.role.ga.lv;
	const auto gain = [&](uint8_t type, int amount) {
		told.value = amount;
		give(player, {{type, amount, 0}});
	};
	switch(lot) {
	case Divination::GET_EXPERIENCE: gain(RewardType::eExperience, 2 * level); break;
	case Divination::GET_VITALITY: gain(RewardType::eVitality, 10 * level); break;
	case Divination::GET_COIN: gain(RewardType::eCoin, 100 * level); break;
	case Divination::GET_RICH_POINTS: gain(RewardType::eRichPoint, 10); break;
	case Divination::DICE_VALUE_DOUBLE: game.doubles = true; break;
	case Divination::DICE_NUM_MINUS_ONE: {
		int &dice = player.today<BoardDay>().dice;
		dice = std::max(0, dice - 1);
		break;
	}
	case Divination::LUCKY_DICE_PLUS_ONE: game.lucky++; break;
	case Divination::MOVE_TO_BEGINNING:
		told.add_rich_point = finishRound(player);
		game.pos = 1;
		break;
	}
	told.rich_point = *purse(player, RewardType::eRichPoint);
	return told;
}

// The strength of an opponent: that of a hero at the player's level, or a percentage of it.
DATA_BATTLE_ATTR strength(const Player &player, int percent = 100)
{
	DATA_BATTLE_ATTR attr;
	BattleAttr hero = heroAtLevel(player.role.ga.lv);
	hero.hp = hero.hpLim = hero.hpLim * percent / 100;
	hero.total_attack = hero.total_attack * percent / 100;
	hero.total_defence = hero.total_defence * percent / 100;
	setStrength(attr, hero);
	return attr;
}

std::vector<DATA_MIRROR_RANK> ranking(Player &player)
{
	constexpr int BEST = 160, STEP = 10, SECONDS = 21;
	std::vector<DATA_MIRROR_RANK> all;
	for(auto &other : company(player.server)) {
		const auto &role = other->role.ga;
		const int place = all.size();
		all.push_back({.player_id = other->id,
					   .player_name = role.name,
					   .player_career = uint8_t(role.career),
					   .player_lv = role.lv,
					   .percent = std::max(70, BEST - STEP * place),
					   .duration = SECONDS + 5 * place});
	}
	for(auto &other : whoPlay(player.server)) {
		const auto &game = other->its<BoardGame>();
		const auto &role = other->role.ga;
		if(game.bestPercent)
			all.push_back({.player_id = other->id,
						   .player_name = role.name,
						   .player_career = uint8_t(role.career),
						   .player_lv = role.lv,
						   .percent = game.bestPercent,
						   .duration = game.bestTime});
	}
	std::ranges::stable_sort(all, [](auto &one, auto &other) {
		return std::pair(-one.percent, one.duration) < std::pair(-other.percent, other.duration);
	});
	for(size_t i = 0; i < all.size(); i++)
		all[i].rank = i + 1;
	return all;
}

int myRank(const std::vector<DATA_MIRROR_RANK> &all, const Player &player)
{
	const auto it = std::ranges::find(all, player.id, &DATA_MIRROR_RANK::player_id);
	return it == all.end() ? 0 : it->rank;
}

bool allows(Player &player, int cell)
{
	return player.its<BoardGame>().open == cell;
}

// Accepts only one result per fight. It has to contain the key of the fight.
bool settles(Player &player, int key)
{
	auto &game = player.its<BoardGame>();
	return key && std::exchange(game.key, 0) == key;
}

int newKey(Player &player)
{
	auto &game = player.its<BoardGame>();
	game.open = CellType::START_POINT;
	return game.key = 1000 + rollUpTo(player, 100000);
}

const Kept place("board", [](Player &player, Chest &archive) {
	auto &game = player.its<BoardGame>();
	archive(game.round, game.pos, game.lucky, game.doubles, game.opened, game.bestPercent, game.bestTime);
	archive(game.open, game.mirror.last_win, game.mirror.last_percent, game.mirror.last_duration);
	archive(player.its<Fortune>().chance);
});

const Kept dice("dice", keepToday<BoardDay, &BoardDay::dice, &BoardDay::bought, &BoardDay::tolls, &BoardDay::donated>);

const Feature board([](GameServer &server) {
	server.answer<CCMD30111>([](Player &player, const CCMD30111 &) {
		const auto &game = player.its<BoardGame>();
		player.push(SCMD30111{.round = int16_t(game.round),
							  .pos = uint8_t(game.pos),
							  .dice_num = int16_t(player.today<BoardDay>().dice),
							  .double_dice = game.doubles,
							  .lucky_dice_num = int16_t(game.lucky),
							  .cell_info = cells(player),
							  .buy_dice_cost = BoardGame::PRICE,
							  .buy_lucky_dice_cost = BoardGame::LUCKY_PRICE,
							  .rich_point = *purse(player, RewardType::eRichPoint)});
		// The player may have left before the piece reached its cell, so offer the game of this cell again.
		if(game.open == CellType::GAMBLE)
			player.push(SCMD30134{});
		if(game.open == CellType::DIVINATION)
			player.push(SCMD30136{});
	});
	server.answer<CCMD30115>([](Player &player, const CCMD30115 &asked) {
		int &dice = player.today<BoardDay>().dice;
		if(dice <= 0)
			return SCMD30115{.ret = NO_DICE};
		dice--;
		return move<SCMD30115>(player, fall(player, asked.double_flag));
	});
	server.answer<CCMD30121>([](Player &player, const CCMD30121 &asked) {
		int &lucky = player.its<BoardGame>().lucky;
		if(lucky <= 0)
			return SCMD30121{.ret = NO_LUCKY};
		if(asked.value < 1 || asked.value > 6)
			return SCMD30121{.ret = WRONG_FACE};
		lucky--;
		return move<SCMD30121>(player, asked.value);
	});
	const auto buy = [](Player &player, int price) -> uint8_t {
		auto &day = player.today<BoardDay>();
		if(day.bought >= BoardGame::BOUGHT)
			return ENOUGH_TODAY;
		if(!pay(player, RewardType::eGold, price))
			return NO_GOLD;
		day.bought++;
		return none;
	};
	server.answer<CCMD30116>([buy](Player &player, const CCMD30116 &) {
		const uint8_t ret = buy(player, BoardGame::PRICE);
		int &dice = player.today<BoardDay>().dice;
		dice += ret == none;
		return SCMD30116{ret, int16_t(dice), BoardGame::PRICE};
	});
	server.answer<CCMD30119>([buy](Player &player, const CCMD30119 &) {
		const uint8_t ret = buy(player, BoardGame::LUCKY_PRICE);
		int &lucky = player.its<BoardGame>().lucky;
		lucky += ret == none;
		return SCMD30119{ret, int16_t(lucky)};
	});
	server.go([](Player &player) { // each day brings new dice
		const int today = the<Days>().today();
		if(std::exchange(player.its<BoardGame>().day, today) != today)
			player.push(SCMD30023{int16_t(player.today<BoardDay>().dice)});
	});
	server.answer<CCMD30137>([](Player &player, const CCMD30137 &) -> std::optional<SCMD30137> {
		if(!allows(player, CellType::DIVINATION))
			return {};
		player.its<BoardGame>().open = CellType::START_POINT;
		return draw(player);
	});
	server.answer<CCMD30135>([](Player &player, const CCMD30135 &bet) {
		if(!allows(player, CellType::GAMBLE) || bet.select < 1 || bet.select > 2)
			return SCMD30135{.ret = 1};
		player.its<BoardGame>().open = CellType::START_POINT;
		SCMD30135 reply;
		int sum = 0;
		for(int die = 1; die <= 3; die++) {
			reply.points.push_back({uint8_t(die), uint8_t(rollUpTo(player, 6))});
			sum += reply.points.back().point;
		}
		constexpr int SMALL = 10;
		const bool won = (sum > SMALL) == (bet.select == 1);
		reply.result = won ? 1 : 2;
		reply.coin = won ? 2 * STAKE : 0;
		give(player, {{RewardType::eCoin, reply.coin, 0}});
		return reply;
	});
});

const Feature cities([](GameServer &server) {
	server.answer<CCMD30131>([](Player &player, const CCMD30131 &) {
		if(!allows(player, CellType::CITY))
			return SCMD30131{.ret = 1};
		const RichCityRow &city = *table<DailyTaskCfg>().getRichCityCfgById(cellOf(player.its<BoardGame>()).other_data);
		SCMD30131 reply{.city_id = city.id,
						.city_name = city.name,
						.pass_money = city.pass_money,
						.guild_contribute = city.guild_contribute};
		if(const auto guild = holderOf(player.server, city.id)) {
			const Player &chief = *guild->chief().player;
			reply.guild_id = guild->id;
			reply.guild_name = guild->name;
			reply.guarder_id = chief.id;
			reply.guarder_name = chief.role.ga.name;
			reply.is_my_guild = Guild::of(player) == guild;
		}
		return reply;
	});
	const auto toll = [](Player &player) -> std::optional<int> {
		auto &game = player.its<BoardGame>();
		const RichCityRow &city = *table<DailyTaskCfg>().getRichCityCfgById(cellOf(game).other_data);
		int &paid = player.today<BoardDay>().tolls;
		if(paid >= city.pass_money_limit)
			return 0;
		if(!pay(player, RewardType::eCoin, city.pass_money))
			return {};
		paid++;
		return city.pass_money;
	};
	server.answer<CCMD30132>([toll](Player &player, const CCMD30132 &) {
		if(!allows(player, CellType::CITY))
			return SCMD30132{.ret = NO_COINS};
		const auto paid = toll(player);
		player.its<BoardGame>().open = CellType::START_POINT;
		return SCMD30132{paid ? none : NO_COINS, paid.value_or(0)};
	});
	server.answer<CCMD30133>([](Player &player, const CCMD30133 &) {
		enum : uint8_t { TAKEN = 1, OTHERS, NO_GUILD, GONE };
		if(!allows(player, CellType::CITY))
			return SCMD30133{.ret = GONE};
		const auto guild = Guild::of(player);
		const RichCityRow &city = *table<DailyTaskCfg>().getRichCityCfgById(cellOf(player.its<BoardGame>()).other_data);
		if(!guild)
			return SCMD30133{.ret = NO_GUILD};
		if(guild != holderOf(player.server, city.id))
			return SCMD30133{.ret = OTHERS};
		if(player.today<BoardDay>().donated++)
			return SCMD30133{.ret = TAKEN};
		player.its<BoardGame>().open = CellType::START_POINT;
		earnContribution(player, city.guild_contribute);
		return SCMD30133{none, city.guild_contribute};
	});
	server.answer<CCMD30147>([](Player &player, const CCMD30147 &asked) -> std::optional<SCMD30147> {
		const auto who = playerOf(player.server, asked.guarder_id);
		if(!who || !allows(player, CellType::CITY))
			return {};
		const auto &role = who->role.ga;
		return SCMD30147{.cipher_key = newKey(player),
						 .defender_id = who->id,
						 .defender_name = role.name,
						 .defender_career = uint8_t(role.career),
						 .defender_gender = uint8_t(role.gender),
						 .defender_level = int16_t(role.lv),
						 .defender_wing_id = role.wing_id,
						 .defender_battle_attr = strength(player),
						 .defender_skill_infos = skillsOf(*who)};
	});
	server.answer<CCMD30138>([toll](Player &player, const CCMD30138 &report) -> std::optional<SCMD30138> {
		enum : uint8_t { WON = 1, PAYS, POOR };
		if(cellOf(player.its<BoardGame>()).type != CellType::CITY || !settles(player, report.cipher_key))
			return {};
		if(report.result == WON)
			return SCMD30138{WON, 0};
		const auto paid = toll(player);
		return SCMD30138{paid ? PAYS : POOR, paid.value_or(0)};
	});
});

const Feature fights([](GameServer &server) {
	server.answer<CCMD30141>([](Player &player, const CCMD30141 &) -> std::optional<SCMD30141> {
		if(!allows(player, CellType::BASIN))
			return {};
		return SCMD30141{newKey(player)};
	});
	server.answer<CCMD30142>([](Player &player, const CCMD30142 &report) -> std::optional<SCMD30142> {
		if(!settles(player, report.cipher_key))
			return {};
		constexpr int MOST = 300; // coins, per hero level
		const double life = table<MonsterCfg>().get(TOAD)->hpLim;
		const int coins = MOST * player.role.ga.lv * std::clamp(report.hurt / life, 0.0, 1.0);
		give(player, {{RewardType::eCoin, coins, 0}});
		return SCMD30142{1, coins};
	});
	server.answer<CCMD30144>([](Player &player, const CCMD30144 &) {
		SCMD30144 reply = player.its<BoardGame>().mirror;
		reply.rank = ranking(player);
		reply.my_rank = myRank(reply.rank, player);
		return reply;
	});
	server.answer<CCMD30146>([](Player &player, const CCMD30146 &asked) -> std::optional<SCMD30146> {
		if(!allows(player, CellType::MIRROR))
			return {};
		const auto all = company(player.server);
		Player &who = *all[rollUpTo(player, all.size()) - 1];
		const auto &role = who.role.ga;
		return SCMD30146{.cipher_key = newKey(player),
						 .mirror_id = who.id,
						 .mirror_name = role.name,
						 .mirror_career = uint8_t(role.career),
						 .mirror_gender = uint8_t(role.gender),
						 .mirror_level = int16_t(role.lv),
						 .mirror_wing_id = role.wing_id,
						 .mirror_battle_attr = strength(player, std::clamp<int>(asked.percent, 70, 200)),
						 .mirror_skill_infos = skillsOf(who)};
	});
	server.answer<CCMD30145>([](Player &player, const CCMD30145 &report) -> std::optional<SCMD30145> {
		if(!settles(player, report.cipher_key))
			return {};
		auto &game = player.its<BoardGame>();
		const bool won = report.result == 1;
		game.mirror = {uint8_t(won ? 1 : 2), report.percent, report.duration};
		if(won && std::pair(-report.percent, int(report.duration)) < std::pair(-game.bestPercent, game.bestTime)) {
			game.bestPercent = report.percent;
			game.bestTime = report.duration;
		}
		const int level = player.role.ga.lv;
		const std::vector<DATA_REWARD_ITEM> points{{RewardType::eRichPoint, won ? level : (level + 1) / 2, 0}};
		give(player, points);
		const auto rank = ranking(player);
		return SCMD30145{report.result, points, rank, myRank(rank, player)};
	});
	server.answer<CCMD30148>([](Player &player, const CCMD30148 &) {
		player.its<BoardGame>().open = CellType::START_POINT;
		return SCMD30148{};
	});
});
}

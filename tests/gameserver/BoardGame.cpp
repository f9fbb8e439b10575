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
constexpr int POINTS_PER_ROUND = 10, GAMBLE_STAKE = 5000, TOAD = 42010708;

struct BoardRandom {
	std::mt19937 random{11}; // fixed seed: the same sequence for every player
	int randomUpTo(int n) { return 1 + random() % n; }
};

int rollUpTo(Player &player, int n)
{
	return player.data<BoardRandom>().randomUpTo(n);
}

const RichCellRow &currentCellRow(BoardGame &game)
{
	return table<DailyTaskCfg>().getRichCellCfg().at(game.cell);
}

// The guild that holds a city. The first five cities belong to guilds, the others to nobody.
std::shared_ptr<Guild> cityOwner(GameServer &server, int city)
{
	const auto &all = guilds(server);
	return city > std::ssize(all) || city > 5 ? nullptr : all[city - 1];
}

std::vector<DATA_RICH_CELL> makeCellList(Player &player)
{
	const auto &game = player.data<BoardGame>();
	std::vector<DATA_RICH_CELL> all;
	for(auto &[id, row] : table<DailyTaskCfg>().getRichCellCfg())
		if(row.type == CellType::BOX)
			all.push_back({uint8_t(id), int(std::ranges::count(game.openedBoxes, id))});
		else if(row.type == CellType::CITY) {
			const auto guild = cityOwner(player.server, row.other_data);
			all.push_back({uint8_t(id), 0, guild ? guild->name : "NA"});
		}
	return all;
}

int finishRound(Player &player)
{
	auto &game = player.data<BoardGame>();
	const int done = game.round++;
	game.openedBoxes.clear();
	int points = POINTS_PER_ROUND;
	for(auto &chest : CHESTS)
		if(done % Rounds::CYCLE == chest.rounds % Rounds::CYCLE)
			points += chest.points;
	giveRewards(player, {{RewardType::eRichPoint, points, 0}});
	return points;
}

std::vector<DATA_REWARD_ITEM> openBox(Player &player, int kind)
{
	auto &game = player.data<BoardGame>();
	if(std::ranges::count(game.openedBoxes, game.cell))
		return {};
	game.openedBoxes.push_back(game.cell);
	const std::vector<DATA_REWARD_ITEM> inside{{RewardType::eCoin, 100 * kind * player.role.ga.lv, 0},
											   {RewardType::eExperience, 5 * kind, 0}};
	giveRewards(player, inside);
	return inside;
}

template <class Reply> Reply movePiece(Player &player, int value)
{
	auto &game = player.data<BoardGame>();
	Reply reply{.value = uint8_t(value), .double_dice = std::exchange(game.doublesNextThrow, false)};
	game.cell += reply.double_dice ? 2 * value : value;
	if(game.cell > LAST_CELL) {
		game.cell -= LAST_CELL;
		reply.next_round_flag = 1;
		reply.add_rich_point = finishRound(player);
	}
	const RichCellRow &cell = currentCellRow(game);
	game.pendingCellType = cell.type;
	if(cell.type == CellType::DICE) {
		const bool lucky = rollUpTo(player, 5) == 1;
		reply.dice_change_flag = lucky ? 2 : 1;
		(lucky ? game.luckyDice : player.dailyData<BoardDay>().dice)++;
	}
	if(cell.type == CellType::BOX)
		reply.box_rewards = openBox(player, cell.other_data);
	countDailyTaskProgress(player, FunctionIDS::DailyTask);
	reply.cell_exp = value * player.role.ga.lv;
	giveRewards(player, {{RewardType::eExp, reply.cell_exp, 0}});
	reply.round = game.round;
	reply.pos = game.cell;
	reply.dice_num = player.dailyData<BoardDay>().dice;
	reply.lucky_dice_num = game.luckyDice;
	reply.cell_info = makeCellList(player);
	reply.rich_point = *currencyAmount(player, RewardType::eRichPoint);
	return reply;
}

int throwDice(Player &player, bool withTwoDice)
{
	auto &ordered = player.data<BoardGame>().nextThrows;
	if(ordered.empty())
		return rollUpTo(player, 6) + (withTwoDice ? rollUpTo(player, 6) : 0);
	const int next = ordered.front();
	ordered.pop_front();
	return next;
}

BoardDivinationDrawn drawDivination(Player &player)
{
	auto &game = player.data<BoardGame>();
	auto lot = std::exchange(game.nextDivination, {});
	if(!lot)
		lot = Divination::Value(rollUpTo(player, Divination::GET_RICH_POINTS));
	BoardDivinationDrawn reply{.ret = lot};
	const int level = player.role.ga.lv;
	const auto gain = [&](uint8_t type, int amount) {
		reply.value = amount;
		giveRewards(player, {{type, amount, 0}});
	};
	switch(lot) {
	case Divination::GET_EXPERIENCE: gain(RewardType::eExperience, 2 * level); break;
	case Divination::GET_VITALITY: gain(RewardType::eVitality, 10 * level); break;
	case Divination::GET_COIN: gain(RewardType::eCoin, 100 * level); break;
	case Divination::GET_RICH_POINTS: gain(RewardType::eRichPoint, 10); break;
	case Divination::DICE_VALUE_DOUBLE: game.doublesNextThrow = true; break;
	case Divination::DICE_NUM_MINUS_ONE: {
		int &dice = player.dailyData<BoardDay>().dice;
		dice = std::max(0, dice - 1);
		break;
	}
	case Divination::LUCKY_DICE_PLUS_ONE: game.luckyDice++; break;
	case Divination::MOVE_TO_BEGINNING:
		reply.add_rich_point = finishRound(player);
		game.cell = 1;
		break;
	}
	reply.rich_point = *currencyAmount(player, RewardType::eRichPoint);
	return reply;
}

// The strength of an opponent: that of a hero at the player's level, or a percentage of it.
DATA_BATTLE_ATTR makeOpponentAttributes(const Player &player, int percent = 100)
{
	DATA_BATTLE_ATTR attr;
	BattleAttr hero = heroAttributesAtLevel(player.role.ga.lv);
	hero.hp = hero.hpLim = hero.hpLim * percent / 100;
	hero.total_attack = hero.total_attack * percent / 100;
	hero.total_defence = hero.total_defence * percent / 100;
	fillAttributeRecord(attr, hero);
	return attr;
}

std::vector<DATA_MIRROR_RANK> makeMirrorRanking(Player &player)
{
	constexpr int BEST = 160, STEP = 10, SECONDS = 21;
	std::vector<DATA_MIRROR_RANK> all;
	for(auto &other : bots(player.server)) {
		const auto &role = other->role.ga;
		const int place = all.size();
		all.push_back({.player_id = other->id,
					   .player_name = role.name,
					   .player_career = uint8_t(role.career),
					   .player_lv = role.lv,
					   .percent = std::max(70, BEST - STEP * place),
					   .duration = SECONDS + 5 * place});
	}
	for(auto &other : humanPlayers(player.server)) {
		const auto &game = other->data<BoardGame>();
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

int rankInMirrorList(const std::vector<DATA_MIRROR_RANK> &all, const Player &player)
{
	const auto it = std::ranges::find(all, player.id, &DATA_MIRROR_RANK::player_id);
	return it == all.end() ? 0 : it->rank;
}

bool isCellPending(Player &player, int cell)
{
	return player.data<BoardGame>().pendingCellType == cell;
}

// Accepts only one result per fight. It has to contain the key of the fight.
bool acceptsFightResult(Player &player, int key)
{
	auto &game = player.data<BoardGame>();
	return key && std::exchange(game.fightKey, 0) == key;
}

int startBoardFight(Player &player)
{
	auto &game = player.data<BoardGame>();
	game.pendingCellType = CellType::START_POINT;
	return game.fightKey = 1000 + rollUpTo(player, 100000);
}

const Kept place("board", [](Player &player, Archive &archive) {
	auto &game = player.data<BoardGame>();
	archive(game.round, game.cell, game.luckyDice, game.doublesNextThrow, game.openedBoxes, game.bestPercent,
			game.bestTime);
	archive(game.pendingCellType, game.lastMirrorResult.last_win, game.lastMirrorResult.last_percent,
			game.lastMirrorResult.last_duration);
	archive(player.data<BoardRandom>().random);
});

const Kept
	dice("dice",
		 serializeToday<BoardDay, &BoardDay::dice, &BoardDay::boughtDice, &BoardDay::tollsPaid, &BoardDay::donations>);

const Feature board([](GameServer &server) {
	server.answer<RequestBoardGameState>([](Player &player, const RequestBoardGameState &) {
		const auto &game = player.data<BoardGame>();
		player.push(BoardGameState{.round = int16_t(game.round),
								   .pos = uint8_t(game.cell),
								   .dice_num = int16_t(player.dailyData<BoardDay>().dice),
								   .double_dice = game.doublesNextThrow,
								   .lucky_dice_num = int16_t(game.luckyDice),
								   .cell_info = makeCellList(player),
								   .buy_dice_cost = BoardGame::DICE_PRICE,
								   .buy_lucky_dice_cost = BoardGame::LUCKY_DICE_PRICE,
								   .rich_point = *currencyAmount(player, RewardType::eRichPoint)});
		// The player may have left before the piece reached its cell, so offer the game of this cell again.
		if(game.pendingCellType == CellType::GAMBLE)
			player.push(BoardBetOffered{});
		if(game.pendingCellType == CellType::DIVINATION)
			player.push(BoardDivinationOffered{});
	});
	server.answer<ThrowBoardDice>([](Player &player, const ThrowBoardDice &asked) {
		int &dice = player.dailyData<BoardDay>().dice;
		if(dice <= 0)
			return BoardDiceThrown{.ret = NO_DICE};
		dice--;
		return movePiece<BoardDiceThrown>(player, throwDice(player, asked.double_flag));
	});
	server.answer<ThrowLuckyDie>([](Player &player, const ThrowLuckyDie &asked) {
		int &lucky = player.data<BoardGame>().luckyDice;
		if(lucky <= 0)
			return LuckyDieThrown{.ret = NO_LUCKY};
		if(asked.value < 1 || asked.value > 6)
			return LuckyDieThrown{.ret = WRONG_FACE};
		lucky--;
		return movePiece<LuckyDieThrown>(player, asked.value);
	});
	const auto buy = [](Player &player, int price) -> uint8_t {
		auto &day = player.dailyData<BoardDay>();
		if(day.boughtDice >= BoardGame::MAX_PURCHASES)
			return ENOUGH_TODAY;
		if(!pay(player, RewardType::eGold, price))
			return NO_GOLD;
		day.boughtDice++;
		return none;
	};
	server.answer<BuyBoardDie>([buy](Player &player, const BuyBoardDie &) {
		const uint8_t ret = buy(player, BoardGame::DICE_PRICE);
		int &dice = player.dailyData<BoardDay>().dice;
		dice += ret == none;
		return BoardDieBought{ret, int16_t(dice), BoardGame::DICE_PRICE};
	});
	server.answer<BuyLuckyDie>([buy](Player &player, const BuyLuckyDie &) {
		const uint8_t ret = buy(player, BoardGame::LUCKY_DICE_PRICE);
		int &lucky = player.data<BoardGame>().luckyDice;
		lucky += ret == none;
		return LuckyDieBought{ret, int16_t(lucky)};
	});
	server.callOnPlayerTick([](Player &player) { // each day brings new dice
		const int today = the<Days>().dayNumber();
		if(std::exchange(player.data<BoardGame>().diceReportedOn, today) != today)
			player.push(BoardDiceCount{int16_t(player.dailyData<BoardDay>().dice)});
	});
	server.answer<DrawBoardDivination>(
		[](Player &player, const DrawBoardDivination &) -> std::optional<BoardDivinationDrawn> {
			if(!isCellPending(player, CellType::DIVINATION))
				return {};
			player.data<BoardGame>().pendingCellType = CellType::START_POINT;
			return drawDivination(player);
		});
	server.answer<PlaceBoardBet>([](Player &player, const PlaceBoardBet &bet) {
		if(!isCellPending(player, CellType::GAMBLE) || bet.select < 1 || bet.select > 2)
			return BoardBetPlaced{.ret = 1};
		player.data<BoardGame>().pendingCellType = CellType::START_POINT;
		BoardBetPlaced reply;
		int sum = 0;
		for(int die = 1; die <= 3; die++) {
			reply.points.push_back({uint8_t(die), uint8_t(rollUpTo(player, 6))});
			sum += reply.points.back().point;
		}
		constexpr int SMALL = 10;
		const bool won = (sum > SMALL) == (bet.select == 1);
		reply.result = won ? 1 : 2;
		reply.coin = won ? 2 * GAMBLE_STAKE : 0;
		giveRewards(player, {{RewardType::eCoin, reply.coin, 0}});
		return reply;
	});
});

const Feature cities([](GameServer &server) {
	server.answer<RequestBoardCity>([](Player &player, const RequestBoardCity &) {
		if(!isCellPending(player, CellType::CITY))
			return BoardCity{.ret = 1};
		const RichCityRow &city =
			*table<DailyTaskCfg>().getRichCityCfgById(currentCellRow(player.data<BoardGame>()).other_data);
		BoardCity reply{.city_id = city.id,
						.city_name = city.name,
						.pass_money = city.pass_money,
						.guild_contribute = city.guild_contribute};
		if(const auto guild = cityOwner(player.server, city.id)) {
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
		auto &game = player.data<BoardGame>();
		const RichCityRow &city = *table<DailyTaskCfg>().getRichCityCfgById(currentCellRow(game).other_data);
		int &paid = player.dailyData<BoardDay>().tollsPaid;
		if(paid >= city.pass_money_limit)
			return 0;
		if(!pay(player, RewardType::eCoin, city.pass_money))
			return {};
		paid++;
		return city.pass_money;
	};
	server.answer<PayBoardToll>([toll](Player &player, const PayBoardToll &) {
		if(!isCellPending(player, CellType::CITY))
			return BoardTollPaid{.ret = NO_COINS};
		const auto paid = toll(player);
		player.data<BoardGame>().pendingCellType = CellType::START_POINT;
		return BoardTollPaid{paid ? none : NO_COINS, paid.value_or(0)};
	});
	server.answer<ClaimBoardDonationPoints>([](Player &player, const ClaimBoardDonationPoints &) {
		enum : uint8_t { TAKEN = 1, OTHERS, NO_GUILD, GONE };
		if(!isCellPending(player, CellType::CITY))
			return BoardDonationPointsClaimed{.ret = GONE};
		const auto guild = Guild::of(player);
		const RichCityRow &city =
			*table<DailyTaskCfg>().getRichCityCfgById(currentCellRow(player.data<BoardGame>()).other_data);
		if(!guild)
			return BoardDonationPointsClaimed{.ret = NO_GUILD};
		if(guild != cityOwner(player.server, city.id))
			return BoardDonationPointsClaimed{.ret = OTHERS};
		if(player.dailyData<BoardDay>().donations++)
			return BoardDonationPointsClaimed{.ret = TAKEN};
		player.data<BoardGame>().pendingCellType = CellType::START_POINT;
		addContribution(player, city.guild_contribute);
		return BoardDonationPointsClaimed{none, city.guild_contribute};
	});
	server.answer<StartGovernorDuel>(
		[](Player &player, const StartGovernorDuel &asked) -> std::optional<GovernorDuelStarted> {
			const auto who = findPlayerById(player.server, asked.guarder_id);
			if(!who || !isCellPending(player, CellType::CITY))
				return {};
			const auto &role = who->role.ga;
			return GovernorDuelStarted{.cipher_key = startBoardFight(player),
									   .defender_id = who->id,
									   .defender_name = role.name,
									   .defender_career = uint8_t(role.career),
									   .defender_gender = uint8_t(role.gender),
									   .defender_level = int16_t(role.lv),
									   .defender_wing_id = role.wing_id,
									   .defender_battle_attr = makeOpponentAttributes(player),
									   .defender_skill_infos = skillsOf(*who)};
		});
	server.answer<ReportGovernorDuel>(
		[toll](Player &player, const ReportGovernorDuel &report) -> std::optional<GovernorDuelResult> {
			enum : uint8_t { WON = 1, PAYS, POOR };
			if(currentCellRow(player.data<BoardGame>()).type != CellType::CITY ||
			   !acceptsFightResult(player, report.cipher_key))
				return {};
			if(report.result == WON)
				return GovernorDuelResult{WON, 0};
			const auto paid = toll(player);
			return GovernorDuelResult{paid ? PAYS : POOR, paid.value_or(0)};
		});
});

const Feature fights([](GameServer &server) {
	server.answer<StartBasinFight>([](Player &player, const StartBasinFight &) -> std::optional<BasinFightStarted> {
		if(!isCellPending(player, CellType::BASIN))
			return {};
		return BasinFightStarted{startBoardFight(player)};
	});
	server.answer<ReportBasinFight>(
		[](Player &player, const ReportBasinFight &report) -> std::optional<BasinFightResult> {
			if(!acceptsFightResult(player, report.cipher_key))
				return {};
			constexpr int MOST = 300; // the most coins for the fight, per hero level
			const double life = table<MonsterCfg>().get(TOAD)->hpLim;
			const int coins = MOST * player.role.ga.lv * std::clamp(report.hurt / life, 0.0, 1.0);
			giveRewards(player, {{RewardType::eCoin, coins, 0}});
			return BasinFightResult{1, coins};
		});
	server.answer<RequestMirrorDuelState>([](Player &player, const RequestMirrorDuelState &) {
		MirrorDuelState reply = player.data<BoardGame>().lastMirrorResult;
		reply.rank = makeMirrorRanking(player);
		reply.my_rank = rankInMirrorList(reply.rank, player);
		return reply;
	});
	server.answer<StartMirrorDuel>(
		[](Player &player, const StartMirrorDuel &asked) -> std::optional<MirrorDuelStarted> {
			if(!isCellPending(player, CellType::MIRROR))
				return {};
			const auto all = bots(player.server);
			Player &who = *all[rollUpTo(player, all.size()) - 1];
			const auto &role = who.role.ga;
			return MirrorDuelStarted{.cipher_key = startBoardFight(player),
									 .mirror_id = who.id,
									 .mirror_name = role.name,
									 .mirror_career = uint8_t(role.career),
									 .mirror_gender = uint8_t(role.gender),
									 .mirror_level = int16_t(role.lv),
									 .mirror_wing_id = role.wing_id,
									 .mirror_battle_attr =
										 makeOpponentAttributes(player, std::clamp<int>(asked.percent, 70, 200)),
									 .mirror_skill_infos = skillsOf(who)};
		});
	server.answer<ReportMirrorDuel>(
		[](Player &player, const ReportMirrorDuel &report) -> std::optional<MirrorDuelResult> {
			if(!acceptsFightResult(player, report.cipher_key))
				return {};
			auto &game = player.data<BoardGame>();
			const bool won = report.result == 1;
			game.lastMirrorResult = {uint8_t(won ? 1 : 2), report.percent, report.duration};
			if(won && std::pair(-report.percent, int(report.duration)) < std::pair(-game.bestPercent, game.bestTime)) {
				game.bestPercent = report.percent;
				game.bestTime = report.duration;
			}
			const int level = player.role.ga.lv;
			const std::vector<DATA_REWARD_ITEM> points{{RewardType::eRichPoint, won ? level : (level + 1) / 2, 0}};
			giveRewards(player, points);
			const auto rank = makeMirrorRanking(player);
			return MirrorDuelResult{report.result, points, rank, rankInMirrorList(rank, player)};
		});
	server.answer<SkipBoardCell>([](Player &player, const SkipBoardCell &) {
		player.data<BoardGame>().pendingCellType = CellType::START_POINT;
		return BoardCellSkipped{};
	});
});
}

/*
 * Plays the board game: rolls the dice, moves the piece, gives the rewards and runs the cells'
 * games, while fights take place in the client. A move stores the type of the reached cell as
 * pendingCellType; the requests for this cell check it and, once it is used, clear it, so that a
 * landing can't be used twice. A fight additionally gets a key, which its result has to repeat.
 * The position and the lucky dice last in BoardGame, normal dice and daily limits are in BoardDay,
 * and the rolls come from a generator that each player keeps.
 */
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
constexpr int POINTS_PER_ROUND = 10;
constexpr int CITIES_OF_GUILDS = 5; // the first cities belong to guilds, the others to nobody
constexpr int BET_STAKE = 5000; // coins; a won bet brings twice as much
constexpr int TREASURE_BASIN = 42010708; // monster id
constexpr int MIN_MIRROR_PERCENT = 70, MAX_MIRROR_PERCENT = 200; // strength of a mirror image that players can choose

struct BoardRandom {
	std::mt19937 random{11}; // fixed seed: the same sequence for every player
	// Gives 1 to n: for n = 6, a random value of 17 leaves 5 and becomes 6. n has to be at least
	// 1, as it is a divisor.
	int randomUpTo(int n) { return 1 + random() % n; }
};

int rollUpTo(Player &player, int n)
{
	// Dice, divinations, fight keys and the choice of a mirror image draw from the same generator,
	// so an additional draw anywhere changes all later results.
	return player.data<BoardRandom>().randomUpTo(n);
}

int rollDie(Player &player)
{
	return rollUpTo(player, 6);
}

const RichCellRow &currentCellRow(const BoardGame &game)
{
	return table<DailyTaskCfg>().getRichCellCfg().at(game.cell);
}

// Whether the piece stands on a cell of this type that the player hasn't used yet.
bool isCellPending(Player &player, int cellType)
{
	return player.data<BoardGame>().pendingCellType == cellType;
}

void markCellUsed(Player &player)
{
	player.data<BoardGame>().pendingCellType = CellType::START_POINT; // nothing happens at the start
}

// The guild that holds a city; null if nobody does.
std::shared_ptr<Guild> cityOwner(GameServer &server, int city)
{
	const auto &allGuilds = guilds(server);
	// Cities are counted from 1, guilds from 0. With three guilds, cities 4 and 5 have no owner
	// either.
	if(city > std::ssize(allGuilds) || city > CITIES_OF_GUILDS)
		return nullptr;
	return allGuilds[city - 1];
}

// ---------------------------------------------------------------- the state of the board

std::vector<DATA_RICH_CELL> makeCellList(Player &player)
{
	const auto &game = player.data<BoardGame>();
	std::vector<DATA_RICH_CELL> cells;
	for(auto &[id, row] : table<DailyTaskCfg>().getRichCellCfg()) {
		if(row.type == CellType::BOX) {
			const int isOpened = std::ranges::count(game.openedBoxes, id);
			cells.push_back({.pos = uint8_t(id), .value = isOpened});
		} else if(row.type == CellType::CITY) {
			// For a city cell, other_data is the number of the city; for a box, it is the kind of
			// its rewards.
			const auto guild = cityOwner(player.server, row.other_data);
			cells.push_back({.pos = uint8_t(id), .str = guild ? guild->name : "NA"});
		}
	}
	return cells;
}

void sendBoardGameState(Player &player, const RequestBoardGameState &)
{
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
}

void sendNewDice(Player &player) // each day brings new dice
{
	int &reportedDay = player.data<BoardGame>().diceReportedOn;
	const int today = the<Days>().dayNumber();
	if(reportedDay == today)
		return;
	reportedDay = today;
	player.push(BoardDiceCount{int16_t(player.dailyData<BoardDay>().dice)});
}

// ---------------------------------------------------------------- moving the piece

// Returns the points that the round has brought.
int finishRound(Player &player)
{
	auto &game = player.data<BoardGame>();
	// Taken before the increment, because the chests depend on the round that has just ended.
	const int completedRounds = game.round;
	game.round++;
	game.openedBoxes.clear();

	int points = POINTS_PER_ROUND;
	// Both sides are reduced, so that a chest for the last round of a cycle matches too: there,
	// CYCLE % CYCLE and the finished round both give 0.
	for(auto &chest : CHESTS)
		if(completedRounds % Rounds::CYCLE == chest.rounds % Rounds::CYCLE)
			points += chest.points;
	giveRewards(player, {{RewardType::eRichPoint, points, 0}});
	return points;
}

// Returns the rewards in the box of the current cell. They are better for a higher `kind`.
std::vector<DATA_REWARD_ITEM> openBox(Player &player, int kind)
{
	auto &game = player.data<BoardGame>();
	// A box opens once per round, as finishRound() clears the list. Landing here again gives no
	// rewards.
	if(std::ranges::count(game.openedBoxes, game.cell))
		return {};

	game.openedBoxes.push_back(game.cell);
	// At level 20, a box of kind 2 holds 4000 coins and 10 experience; only the coins depend on
	// the level.
	const std::vector<DATA_REWARD_ITEM> rewards{{RewardType::eCoin, 100 * kind * player.role.ga.lv, 0},
												{RewardType::eExperience, 5 * kind, 0}};
	giveRewards(player, rewards);
	return rewards;
}

// Adds a die, which is sometimes a lucky one. Returns the kind of the die, as in the client's message.
uint8_t addDieOfCell(Player &player)
{
	enum : uint8_t { NORMAL_DIE = 1, LUCKY_DIE };
	constexpr int DICE_PER_LUCKY_DIE = 5; // on average
	if(rollUpTo(player, DICE_PER_LUCKY_DIE) == 1) {
		player.data<BoardGame>().luckyDice++;
		return LUCKY_DIE;
	}
	player.dailyData<BoardDay>().dice++;
	return NORMAL_DIE;
}

template <class Reply> Reply movePiece(Player &player, int value)
{
	auto &game = player.data<BoardGame>();
	Reply reply{.value = uint8_t(value), .double_dice = game.doublesNextThrow};
	// A doubled 5 moves the piece by 10. The reply has already noted the flag, which applies to
	// this one move.
	game.cell += game.doublesNextThrow ? 2 * value : value;
	game.doublesNextThrow = false;
	// The last cell itself still belongs to the round; one step beyond it is cell 1. The length is
	// subtracted only once, so a move mustn't be longer than LAST_CELL.
	if(game.cell > LAST_CELL) {
		game.cell -= LAST_CELL;
		reply.next_round_flag = 1;
		// Runs before a box is opened below, because it closes all boxes for the new round.
		reply.add_rich_point = finishRound(player);
	}

	const RichCellRow &cell = currentCellRow(game);
	// Replaces the former type, so a cell that wasn't used is lost with the next move.
	game.pendingCellType = cell.type;
	if(cell.type == CellType::DICE)
		reply.dice_change_flag = addDieOfCell(player);
	if(cell.type == CellType::BOX)
		reply.box_rewards = openBox(player, cell.other_data);

	countDailyTaskProgress(player, FunctionIDS::DailyTask);
	// Counts the thrown value, not the doubled distance: a 5 at level 20 gives 100.
	reply.cell_exp = value * player.role.ga.lv;
	giveRewards(player, {{RewardType::eExp, reply.cell_exp, 0}});

	// Filled in last, so that dice, points and boxes include what the round and the cell have
	// brought.
	reply.round = game.round;
	reply.pos = game.cell;
	reply.dice_num = player.dailyData<BoardDay>().dice;
	reply.lucky_dice_num = game.luckyDice;
	reply.cell_info = makeCellList(player);
	reply.rich_point = *currencyAmount(player, RewardType::eRichPoint);
	return reply;
}

// ---------------------------------------------------------------- dice

int rollDice(Player &player, bool withTwoDice)
{
	auto &nextThrows = player.data<BoardGame>().nextThrows;
	// Values in this queue come before random ones and don't use up the generator.
	if(!nextThrows.empty()) {
		const int value = nextThrows.front();
		nextThrows.pop_front();
		return value;
	}
	const int first = rollDie(player);
	return withTwoDice ? first + rollDie(player) : first;
}

BoardDiceThrown throwDice(Player &player, const ThrowBoardDice &request)
{
	enum Refusal : uint8_t { NO_DICE_LEFT = 1 };
	int &dice = player.dailyData<BoardDay>().dice;
	if(dice <= 0)
		return {NO_DICE_LEFT};

	// Paid before the move, since the cell may give a die: from 3 dice, a normal die won by this
	// move leaves 3 again.
	dice--;
	return movePiece<BoardDiceThrown>(player, rollDice(player, request.double_flag));
}

LuckyDieThrown throwLuckyDie(Player &player, const ThrowLuckyDie &request)
{
	enum Refusal : uint8_t { NO_LUCKY_DICE_LEFT = 3, WRONG_NUMBER };
	int &luckyDice = player.data<BoardGame>().luckyDice;
	if(luckyDice <= 0)
		return {NO_LUCKY_DICE_LEFT};
	if(request.value < 1 || request.value > 6)
		return {WRONG_NUMBER};

	luckyDice--;
	return movePiece<LuckyDieThrown>(player, request.value);
}

// Returns 0, or the reason why the player can't buy a die.
uint8_t payForDie(Player &player, int price)
{
	enum Refusal : uint8_t { NO_GOLD = 1, NO_PURCHASES_LEFT };
	// Normal and lucky dice share this daily limit. It is checked before the payment, and a failed
	// payment doesn't count as a purchase.
	int &purchases = player.dailyData<BoardDay>().boughtDice;
	if(purchases >= BoardGame::MAX_PURCHASES)
		return NO_PURCHASES_LEFT;
	if(!pay(player, RewardType::eGold, price))
		return NO_GOLD;
	purchases++;
	return 0;
}

BoardDieBought buyDie(Player &player, const BuyBoardDie &)
{
	int &dice = player.dailyData<BoardDay>().dice;
	const uint8_t refusal = payForDie(player, BoardGame::DICE_PRICE);
	if(!refusal)
		dice++;
	return {refusal, int16_t(dice), BoardGame::DICE_PRICE};
}

LuckyDieBought buyLuckyDie(Player &player, const BuyLuckyDie &)
{
	int &luckyDice = player.data<BoardGame>().luckyDice;
	const uint8_t refusal = payForDie(player, BoardGame::LUCKY_DICE_PRICE);
	if(!refusal)
		luckyDice++;
	return {refusal, int16_t(luckyDice)};
}

// ---------------------------------------------------------------- cells with a divination or a bet

BoardDivinationDrawn drawDivination(Player &player)
{
	auto &game = player.data<BoardGame>();
	// A lot that was set in advance is used once. Otherwise 1 to GET_RICH_POINTS is drawn, so this
	// has to stay the highest value of the enum.
	auto lot = std::exchange(game.nextDivination, {});
	if(!lot)
		lot = Divination::Value(rollUpTo(player, Divination::GET_RICH_POINTS));

	BoardDivinationDrawn reply{.ret = lot};
	const int level = player.role.ga.lv;
	// Gives the reward and reports its amount; the lots that don't use it leave reply.value as it
	// was.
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
		// Counts as a completed round, with its points and chests. Cell 1 is then set directly, so
		// nothing happens there.
		reply.add_rich_point = finishRound(player);
		game.cell = 1;
		break;
	}
	reply.rich_point = *currencyAmount(player, RewardType::eRichPoint);
	return reply;
}

std::optional<BoardDivinationDrawn> drawPendingDivination(Player &player, const DrawBoardDivination &)
{
	if(!isCellPending(player, CellType::DIVINATION))
		return {};
	markCellUsed(player);
	return drawDivination(player);
}

BoardBetPlaced placeBet(Player &player, const PlaceBoardBet &request)
{
	enum Refusal : uint8_t { NOT_POSSIBLE = 1 };
	enum Bet { HIGH_SUM = 1, LOW_SUM };
	constexpr int HIGHEST_LOW_SUM = 10;
	// A wrong selection is refused before the cell is used, so the bet stays open.
	if(!isCellPending(player, CellType::GAMBLE) || request.select < HIGH_SUM || request.select > LOW_SUM)
		return {NOT_POSSIBLE};
	markCellUsed(player);

	BoardBetPlaced reply;
	int sum = 0;
	for(uint8_t die = 1; die <= 3; die++) {
		const int value = rollDie(player);
		reply.points.push_back({die, uint8_t(value)});
		sum += value;
	}

	// Three dice give 3 to 18, split in equal halves: 4 + 5 + 2 = 11 is a high sum, 10 still a low
	// one.
	const Bet winningBet = sum > HIGHEST_LOW_SUM ? HIGH_SUM : LOW_SUM;
	const bool won = request.select == winningBet;
	reply.result = won ? 1 : 2;
	reply.coin = won ? 2 * BET_STAKE : 0;
	giveRewards(player, {{RewardType::eCoin, reply.coin, 0}});
	return reply;
}

BoardCellSkipped skipCell(Player &player, const SkipBoardCell &)
{
	markCellUsed(player);
	return {};
}

// ---------------------------------------------------------------- fights, which run in the client

int startBoardFight(Player &player) // returns the key of the fight
{
	auto &game = player.data<BoardGame>();
	markCellUsed(player);
	// Keys run from 1001 to 101000, so they are never 0, which stands for no fight. A new fight
	// replaces the key of the former.
	game.fightKey = 1000 + rollUpTo(player, 100000);
	return game.fightKey;
}

// Accepts only one result per fight. It has to contain the key of the fight.
bool acceptsFightResult(Player &player, int key)
{
	if(!key)
		return false;
	// The key is cleared even if the given one is wrong, so a failed attempt ends the fight too.
	const int currentKey = std::exchange(player.data<BoardGame>().fightKey, 0);
	return key == currentKey;
}

// The strength of an opponent: that of a hero at the player's level, or a percentage of it.
DATA_BATTLE_ATTR makeOpponentAttributes(const Player &player, int percent = 100)
{
	BattleAttr hero = heroAttributesAtLevel(player.role.ga.lv);
	// Multiplied before dividing, because 70 / 100 alone would be 0 with integers. Life, attack
	// and defence follow the percentage, the other values stay those of the hero.
	hero.hpLim = hero.hpLim * percent / 100;
	hero.hp = hero.hpLim;
	hero.total_attack = hero.total_attack * percent / 100;
	hero.total_defence = hero.total_defence * percent / 100;

	DATA_BATTLE_ATTR attributes;
	fillAttributeRecord(attributes, hero);
	return attributes;
}

std::optional<BasinFightStarted> startBasinFight(Player &player, const StartBasinFight &)
{
	if(!isCellPending(player, CellType::BASIN))
		return {};
	return BasinFightStarted{startBoardFight(player)};
}

// The more damage the player does to the treasure basin, the more coins it brings.
std::optional<BasinFightResult> finishBasinFight(Player &player, const ReportBasinFight &request)
{
	constexpr int MAX_COINS_PER_LEVEL = 300;
	if(!acceptsFightResult(player, request.cipher_key))
		return {};

	const double fullLife = table<MonsterCfg>().get(TREASURE_BASIN)->hpLim;
	// fullLife is a double, so the share keeps its fraction. At level 20, a quarter of the life
	// brings 1500 coins, and more than the full life still brings 6000.
	const double damageShare = std::clamp(request.hurt / fullLife, 0.0, 1.0);
	const int coins = MAX_COINS_PER_LEVEL * player.role.ga.lv * damageShare;
	giveRewards(player, {{RewardType::eCoin, coins, 0}});
	return BasinFightResult{1, coins};
}

// ---------------------------------------------------------------- cities

const RichCityRow &currentCityRow(Player &player)
{
	// Only valid while the piece stands on a city; the callers check this first.
	return *table<DailyTaskCfg>().getRichCityCfgById(currentCellRow(player.data<BoardGame>()).other_data);
}

BoardCity describeCity(Player &player, const RequestBoardCity &)
{
	enum Refusal : uint8_t { NOT_IN_CITY = 1 };
	// Describing the city leaves the cell unused, so the player can still pay, claim points or
	// fight.
	if(!isCellPending(player, CellType::CITY))
		return {NOT_IN_CITY};

	const RichCityRow &city = currentCityRow(player);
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
}

// Returns the paid coins: 0 if the player has paid often enough today. Empty if the player has too few coins.
std::optional<int> payToll(Player &player)
{
	const RichCityRow &city = currentCityRow(player);
	int &tollsPaid = player.dailyData<BoardDay>().tollsPaid;
	// With a limit of 3, the fourth toll of a day is free. This counts as success, unlike the
	// empty result below.
	if(tollsPaid >= city.pass_money_limit)
		return 0;
	if(!pay(player, RewardType::eCoin, city.pass_money))
		return {};
	tollsPaid++;
	return city.pass_money;
}

BoardTollPaid payTollOfCell(Player &player, const PayBoardToll &)
{
	enum Refusal : uint8_t { NO_COINS = 1 };
	if(!isCellPending(player, CellType::CITY))
		return {NO_COINS};

	const auto paidCoins = payToll(player);
	// Also used up if the coins didn't suffice; another attempt is then refused above.
	markCellUsed(player);
	if(!paidCoins)
		return {NO_COINS};
	return {.value = *paidCoins};
}

BoardDonationPointsClaimed claimDonationPoints(Player &player, const ClaimBoardDonationPoints &)
{
	enum Refusal : uint8_t { ALREADY_CLAIMED = 1, CITY_OF_OTHERS, NO_GUILD, NOT_IN_CITY };
	if(!isCellPending(player, CellType::CITY))
		return {NOT_IN_CITY};
	const auto guild = Guild::of(player);
	if(!guild)
		return {NO_GUILD};
	const RichCityRow &city = currentCityRow(player);
	// Also refuses a city without an owner, as null differs from the player's guild.
	if(guild != cityOwner(player.server, city.id))
		return {CITY_OF_OTHERS};
	int &donations = player.dailyData<BoardDay>().donations;
	// One claim per day for all cities together. The refusals leave the cell pending, so the toll
	// can still be paid.
	if(donations > 0)
		return {ALREADY_CLAIMED};

	donations++;
	markCellUsed(player);
	addContribution(player, city.guild_contribute);
	return {.value = city.guild_contribute};
}

std::optional<GovernorDuelStarted> startGovernorDuel(Player &player, const StartGovernorDuel &request)
{
	const auto governor = findPlayerById(player.server, request.guarder_id);
	if(!governor || !isCellPending(player, CellType::CITY))
		return {};

	const auto &role = governor->role.ga;
	// Name, looks and skills are the governor's, but the strength is that of a hero at the
	// challenger's level.
	return GovernorDuelStarted{.cipher_key = startBoardFight(player),
							   .defender_id = governor->id,
							   .defender_name = role.name,
							   .defender_career = uint8_t(role.career),
							   .defender_gender = uint8_t(role.gender),
							   .defender_level = int16_t(role.lv),
							   .defender_wing_id = role.wing_id,
							   .defender_battle_attr = makeOpponentAttributes(player),
							   .defender_skill_infos = skillsOf(*governor)};
}

// After a defeat the player has to pay the toll.
std::optional<GovernorDuelResult> finishGovernorDuel(Player &player, const ReportGovernorDuel &request)
{
	enum Result : uint8_t { WON = 1, LOST_AND_PAID, LOST_WITHOUT_COINS };
	// The start of the duel has used up the cell, so this checks the type of the cell in the
	// table. If the piece has moved to another type of cell meanwhile, the result is dropped.
	if(currentCellRow(player.data<BoardGame>()).type != CellType::CITY ||
	   !acceptsFightResult(player, request.cipher_key))
		return {};
	if(request.result == WON)
		return GovernorDuelResult{WON};

	// If the daily limit of tolls is reached, this gives 0 coins, which still counts as paid.
	const auto paidCoins = payToll(player);
	if(!paidCoins)
		return GovernorDuelResult{LOST_WITHOUT_COINS};
	return GovernorDuelResult{LOST_AND_PAID, *paidCoins};
}

// ---------------------------------------------------------------- the fight against a mirror image

// For comparing results: the smaller, the better. A stronger mirror counts more than a faster victory.
std::pair<int, int> mirrorOrder(int percent, int seconds)
{
	// Pairs compare the first values first: 150 percent in 40 seconds gives {-150, 40}, which is
	// smaller than {-140, 10}.
	return {-percent, seconds};
}

DATA_MIRROR_RANK makeMirrorRankingRow(const Player &player, int percent, int seconds)
{
	const auto &role = player.role.ga;
	return {.player_id = player.id,
			.player_name = role.name,
			.player_career = uint8_t(role.career),
			.player_lv = role.lv,
			.percent = percent,
			.duration = seconds};
}

std::vector<DATA_MIRROR_RANK> makeMirrorRanking(Player &player)
{
	std::vector<DATA_MIRROR_RANK> ranking;
	int percent = 160, seconds = 21; // result of the best bot
	for(auto &bot : bots(player.server)) {
		// The tenth bot has 70 percent and 66 seconds. Those after it stay at 70 but need 5
		// seconds more each, so the order of the bots is kept.
		ranking.push_back(makeMirrorRankingRow(*bot, std::max(MIN_MIRROR_PERCENT, percent), seconds));
		percent -= 10;
		seconds += 5;
	}
	for(auto &human : humanPlayers(player.server)) {
		const auto &game = human->data<BoardGame>();
		if(game.bestPercent)
			ranking.push_back(makeMirrorRankingRow(*human, game.bestPercent, game.bestTime));
	}

	// Stable, so with equal results the bots, which were added first, stay ahead of the humans.
	std::ranges::stable_sort(ranking, {},
							 [](const DATA_MIRROR_RANK &row) { return mirrorOrder(row.percent, row.duration); });
	for(size_t i = 0; i < ranking.size(); i++)
		ranking[i].rank = i + 1;
	return ranking;
}

int rankInMirrorList(const std::vector<DATA_MIRROR_RANK> &ranking, const Player &player) // 0 if not ranked
{
	const auto row = std::ranges::find(ranking, player.id, &DATA_MIRROR_RANK::player_id);
	return row == ranking.end() ? 0 : row->rank;
}

MirrorDuelState makeMirrorDuelState(Player &player, const RequestMirrorDuelState &)
{
	MirrorDuelState reply = player.data<BoardGame>().lastMirrorResult;
	reply.rank = makeMirrorRanking(player);
	reply.my_rank = rankInMirrorList(reply.rank, player);
	return reply;
}

// The mirror image looks like a random bot.
std::optional<MirrorDuelStarted> startMirrorDuel(Player &player, const StartMirrorDuel &request)
{
	if(!isCellPending(player, CellType::MIRROR))
		return {};

	const auto candidates = bots(player.server);
	// The roll starts at 1, hence the subtraction. There has to be at least one bot, or the roll
	// would divide by 0.
	Player &mirror = *candidates[rollUpTo(player, candidates.size()) - 1];
	const auto &role = mirror.role.ga;
	// A request for 500 percent gives 200, one for 10 gives 70.
	const int percent = std::clamp<int>(request.percent, MIN_MIRROR_PERCENT, MAX_MIRROR_PERCENT);
	return MirrorDuelStarted{.cipher_key = startBoardFight(player),
							 .mirror_id = mirror.id,
							 .mirror_name = role.name,
							 .mirror_career = uint8_t(role.career),
							 .mirror_gender = uint8_t(role.gender),
							 .mirror_level = int16_t(role.lv),
							 .mirror_wing_id = role.wing_id,
							 .mirror_battle_attr = makeOpponentAttributes(player, percent),
							 .mirror_skill_infos = skillsOf(mirror)};
}

std::optional<MirrorDuelResult> finishMirrorDuel(Player &player, const ReportMirrorDuel &request)
{
	if(!acceptsFightResult(player, request.cipher_key))
		return {};

	auto &game = player.data<BoardGame>();
	const bool won = request.result == 1;
	game.lastMirrorResult = {
		.last_win = uint8_t(won ? 1 : 2), .last_percent = request.percent, .last_duration = request.duration};
	// The result has to be strictly better to replace the best one. While bestPercent is 0, any
	// positive percentage beats it.
	if(won && mirrorOrder(request.percent, request.duration) < mirrorOrder(game.bestPercent, game.bestTime)) {
		game.bestPercent = request.percent;
		game.bestTime = request.duration;
	}

	const int level = player.role.ga.lv;
	// A defeat brings half the points, rounded up: at level 7, 7 or 4.
	const std::vector<DATA_REWARD_ITEM> rewards{{RewardType::eRichPoint, won ? level : (level + 1) / 2, 0}};
	giveRewards(player, rewards);
	// Made after the best result is updated, so a new record already shows in it.
	const auto ranking = makeMirrorRanking(player);
	return MirrorDuelResult{request.result, rewards, ranking, rankInMirrorList(ranking, player)};
}

// ---------------------------------------------------------------- registration

const Kept place("board", [](Player &player, Archive &archive) {
	auto &game = player.data<BoardGame>();
	archive(game.round, game.cell, game.luckyDice, game.doublesNextThrow, game.openedBoxes, game.bestPercent,
			game.bestTime);
	// The pending cell is kept too, so it can still be used after loading. The key of a fight
	// isn't among the kept values.
	archive(game.pendingCellType, game.lastMirrorResult.last_win, game.lastMirrorResult.last_percent,
			game.lastMirrorResult.last_duration);
	// Keeps the state of the generator; otherwise the sequence would start again from its seed.
	archive(player.data<BoardRandom>().random);
});

const Kept
	dice("dice",
		 serializeToday<BoardDay, &BoardDay::dice, &BoardDay::boughtDice, &BoardDay::tollsPaid, &BoardDay::donations>);

const Feature board([](GameServer &server) {
	server.callOnPlayerTick(sendNewDice);
	server.answer<RequestBoardGameState>(sendBoardGameState);
	server.answer<ThrowBoardDice>(throwDice);
	server.answer<ThrowLuckyDie>(throwLuckyDie);
	server.answer<BuyBoardDie>(buyDie);
	server.answer<BuyLuckyDie>(buyLuckyDie);
	server.answer<DrawBoardDivination>(drawPendingDivination);
	server.answer<PlaceBoardBet>(placeBet);
	server.answer<SkipBoardCell>(skipCell);
	server.answer<StartBasinFight>(startBasinFight);
	server.answer<ReportBasinFight>(finishBasinFight);

	server.answer<RequestBoardCity>(describeCity);
	server.answer<PayBoardToll>(payTollOfCell);
	server.answer<ClaimBoardDonationPoints>(claimDonationPoints);
	server.answer<StartGovernorDuel>(startGovernorDuel);
	server.answer<ReportGovernorDuel>(finishGovernorDuel);

	server.answer<RequestMirrorDuelState>(makeMirrorDuelState);
	server.answer<StartMirrorDuel>(startMirrorDuel);
	server.answer<ReportMirrorDuel>(finishMirrorDuel);
});
}

/*
 * Runs the demon hunt: players find, summon and share demons, spend hero cards to fight them, and
 * earn merit for the damage. The demons are in one list for the whole server, AllDemons, while
 * Hunter and HuntToday hold the data of a single player. A fight goes from startDemonFight through
 * setFightTime to finishDemonFight, linked by the hunter's demonId and fightKey. If no report
 * arrives, updateDemonFight releases the demon on a later player tick. Merit is stored per day,
 * and both the ranking and the mailed rewards are computed from it.
 */
#include "gameserver/Demons.h"
#include "config/tables/DemonCfg.h"
#include "config/tables/MonsterCfg.h"
#include "config/tables/OpenFunctionCfg.h"
#include "core/Enums.h"
#include "core/Random.h"
#include "gameserver/Company.h"
#include "gameserver/Friends.h"
#include "gameserver/HeroGrowth.h"
#include "gameserver/Kept.h"
#include "gameserver/Mail.h"
#include "gameserver/NewDay.h"
#include "gameserver/Progress.h"
#include "gameserver/Tasks.h"
#include "gameserver/Town.h"

// A demon's lost life isn't restored between fights. After some hours it flees. Friends can help with shared demons.
namespace {
constexpr ObjId LAIR{5000001}, DEMON_IN_SCENE{1001};
constexpr int DEMON_SECONDS = 3 * 3600; // how long a demon stays
// A demon is first reserved for both times together, 120 seconds. Once the client has loaded the
// scene, setFightTime replaces this with the real fighting time.
constexpr int FIGHT_SECONDS = 60, LOADING_SECONDS = 60;
constexpr int REPORT_SECONDS = 10; // how long the client may take to report the result after the fight's end

// A fight costs one to three hero cards. The more cards the player uses, the stronger is the hero.
constexpr int MAX_CARDS = 12, MAX_CARDS_PER_FIGHT = 3, CARD_RECOVERY_SECONDS = 3600;
constexpr int CARD_GOLD = 10, MAX_BOUGHT_CARDS_PER_DAY = 10;

// Starts at 1, so arrays with one entry per color are read at color - 1.
enum DemonColor { GREEN = 1, BLUE, PURPLE, ORANGE };
constexpr int DEMON_COLORS = 4;
constexpr int PURPLE_SUMMON_GOLD = 50, ORANGE_SUMMON_GOLD = 120;
constexpr int MAX_OWN_DEMONS = 4, MAX_SUMMONS_PER_DAY = 10;

enum RewardState : uint8_t { NO_REWARD, REWARD_WAITS, REWARD_CLAIMED };
enum MeritRewardState : uint8_t { MERIT_TOO_LOW = 1, MERIT_REWARD_WAITS, MERIT_REWARD_CLAIMED };

// info holds the lasting state, including the life. Its fields for remaining times are filled only
// in the copies that makeDemonInfo creates.
struct Demon {
	DATA_DEMON_INFO info;
	double fleesAt = 0, fightEndsAt = 0; // on the wall clock
	bool timeUpSent = false; // the fighter was told that the time is over

	bool isAlive() const { return info.hp > 0; }
	// Says nothing about a current fighter; prepareFight checks that separately.
	bool canBeFought() const { return isAlive() && fleesAt > now(); }
};
// Defeated demons stay in the list because their reward may still be claimed, and demons that fled
// stay too. Loops over the list therefore have to filter with canBeFought or isListed. The
// pointers keep a Demon at its address when the vector grows.
struct AllDemons {
	std::vector<std::unique_ptr<Demon>> demons;
	// Raised before it is used, so the first demon gets 13200001.
	int64_t lastId = 13200000;
};
struct Hunter {
	int cards = MAX_CARDS;
	// Only has a meaning while cards are missing; startDemonFight sets it anew when the first card
	// of a full hand is used.
	double nextCardAt = 0;
	int fightKey = 0; // the client sends this key back when it reports the result of the fight
	ObjId demonId; // the demon that the player fights
	// The keys are day numbers of the server's calendar, not of real days.
	std::map<int, int> meritByDay;
	int rewardedOn = 0; // the day on which the rewards for all days before were sent
};
struct HuntToday {
	int boughtCards = 0, summonedDemons = 0, defeatedDemons = 0;
	std::set<int> claimedRewards; // ids of the claimed merit rewards
	bool gotSharedDemon = false; // a bot has shared a demon
};

bool isFriend(Player &player, ObjId otherPlayerId)
{
	return friendIds(player).contains(otherPlayerId);
}

// A shared demon is visible to the friends of its owner, not to the friends of those who fight it.
bool canSeeDemon(Player &player, const Demon &demon)
{
	const ObjId ownerId = demon.info.player_id;
	return ownerId == player.id || (demon.info.is_shared && isFriend(player, ownerId));
}

// Whether the demon can still be fought, or still brings a reward. Bots never claim theirs.
bool isListed(const Demon &demon)
{
	// Without this check a bot's defeated demon would stay listed and saved, since its reward
	// would wait forever.
	const bool belongsToBot = demon.info.player_id.value() >= GameServer::FIRST_BOT_ID;
	return demon.canBeFought() || (!demon.isAlive() && demon.info.reward_state == REWARD_WAITS && !belongsToBot);
}

// Also finds demons that are defeated or have fled, so callers check the state themselves. Null if
// the id is unknown.
Demon *findDemonById(ObjId id)
{
	for(auto &demon : the<AllDemons>().demons)
		if(demon->info.demon_id == id)
			return demon.get();
	return nullptr;
}

// The record depends on the viewer, so it has to be made separately for each receiver.
DATA_DEMON_INFO makeDemonInfo(const Player &player, const Demon &demon)
{
	DATA_DEMON_INFO info = demon.info;
	if(info.player_id != player.id)
		info.reward_state = NO_REWARD; // the reward is for the player who found the demon
	// A defeated demon can't flee any more, so it shows no remaining time.
	info.left_time = demon.isAlive() ? secondsUntil(demon.fleesAt) : 0;
	info.fight_left_time = info.cur_fighter_id ? secondsUntil(demon.fightEndsAt) : 0;
	return info;
}

void sendDemonToViewers(GameServer &server, const Demon &demon)
{
	for(auto &player : server.onlinePlayers())
		if(canSeeDemon(*player, demon))
			player->push(DemonState{makeDemonInfo(*player, demon)});
}

// There are two demons of each color. Players with a high level meet the stronger one.
Demon &createDemon(const Player &owner, int color)
{
	constexpr int MIN_LEVEL_FOR_STRONG_DEMONS = 20;
	// How many hits of a hero a demon of each color can take. A hero lands about thirty hits per minute.
	constexpr double HITS_TO_DEFEAT[DEMON_COLORS] = {25, 50, 100, 180};
	const int ownerLevel = owner.role.ga.lv;
	const bool isStrong = ownerLevel >= MIN_LEVEL_FOR_STRONG_DEMONS;
	// The table has the strong demons after the four normal ones: a strong ORANGE demon is row 4 +
	// 4 = 8.
	const DemonRow &row = *table<DemonCfg>().get(isStrong ? color + DEMON_COLORS : color);
	// The demon's level isn't below that of its monster, even if the owner's is.
	const int level = std::max(ownerLevel, table<MonsterCfg>().get(row.monster_id)->lvl);
	// If a hero of this level has an attack of 200, a BLUE demon gets 200 * 50 = 10000 life. At
	// thirty hits per minute, an ORANGE one with its 180 hits takes about six fights of 60
	// seconds.
	const int64_t life = heroAttributesAtLevel(level).total_attack * HITS_TO_DEFEAT[color - 1];

	auto &allDemons = the<AllDemons>();
	allDemons.lastId++;
	Demon &demon = *allDemons.demons.emplace_back(std::make_unique<Demon>());
	demon.info = {.demon_id = ObjId(allDemons.lastId),
				  .demon_base_id = row.id,
				  .player_id = owner.id,
				  .player_name = owner.role.ga.name,
				  .hp = life,
				  .hp_lim = life,
				  .is_new = 1};
	demon.fleesAt = now() + DEMON_SECONDS;
	return demon;
}

// ---------------------------------------------------------------- the fight

// Only one player at a time can fight a demon. `fighter` is null if nobody fights it any more.
void setDemonFighter(GameServer &server, Demon &demon, const Player *fighter, double seconds = 0)
{
	// The name is stored with the id because clients show it without knowing the fighter. Both are
	// emptied together when the demon is released.
	demon.info.cur_fighter_id = fighter ? fighter->id : ObjId();
	demon.info.cur_fighter_name = fighter ? fighter->role.ga.name : "";
	// Without a fighter this time has no effect, as updateDemonFight stops at the empty id.
	demon.fightEndsAt = now() + seconds;
	// Has to be reset for each fight, or the next fighter wouldn't be told that the time is over.
	demon.timeUpSent = false;

	// The client gets at most 60 seconds, although the demon is reserved for 120 while the scene
	// loads.
	const DemonFighterChanged message{demon.info.demon_id, demon.info.cur_fighter_id, demon.info.cur_fighter_name,
									  uint8_t(std::min(seconds, double(FIGHT_SECONDS)))};
	for(auto &player : server.onlinePlayers())
		if(canSeeDemon(*player, demon))
			player->push(message);
}

DATA_SCENE_MON makeDemonMonster(const Demon &demon, int fighterLevel)
{
	constexpr int16_t DEMON_X = 1150, DEMON_Y = 105;
	constexpr double DAMAGE_SHARE = 0.05; // share of a hero's life that each hit of the demon takes
	const int monsterId = table<DemonCfg>().get(demon.info.demon_base_id)->monster_id;
	// The level of the fighter counts here, not that of the owner. A friend with a higher level
	// therefore meets a demon that hits harder, but has the same life.
	const int level = std::max(fighterLevel, table<MonsterCfg>().get(monsterId)->lvl);
	const BattleAttr hero = heroAttributesAtLevel(level);

	DATA_BATTLE_ATTR strength;
	fillAttributeRecord(strength, hero);
	// The life comes from the demon and replaces the hero's, so damage from earlier fights carries
	// over.
	strength.hp = demon.info.hp;
	strength.hpLim = demon.info.hp_lim;
	// The hero's defence is added to the share of life: defence 300 and life 2000 give an attack
	// of 300 + 100 = 400.
	strength.total_attack = strength.ext_attack = hero.total_defence + hero.hp * DAMAGE_SHARE;
	// A fixed instance id is enough, as startDemonFight puts a single monster into the scene.
	return {.instance_id = DEMON_IN_SCENE, .mid = monsterId, .x = DEMON_X, .y = DEMON_Y, .battle_attr = strength};
}

// Checks whether the player may fight the demon, and buys missing hero cards. Returns the code of the refusal, or 0.
uint8_t prepareFight(Player &player, const Demon *demon, const StartDemonFight &request)
{
	enum Refusal : uint8_t { NO_CARDS = 1, DEMON_IS_DEFEATED, DEMON_HAS_FLED, DEMON_IS_FOUGHT, NOT_POSSIBLE };
	const int cardCount = request.type;
	// The null check comes first because the other conditions read the demon. A player who can't
	// see the demon gets the same answer as for an unknown id.
	if(!demon || !canSeeDemon(player, *demon) || cardCount < 1 || cardCount > MAX_CARDS_PER_FIGHT)
		return NOT_POSSIBLE;
	if(!demon->isAlive())
		return DEMON_IS_DEFEATED;
	if(!demon->canBeFought())
		return DEMON_HAS_FLED;
	if(demon->info.cur_fighter_id)
		return DEMON_IS_FOUGHT;

	// Payment is the last check, so a fight that is refused for another reason costs nothing. With
	// 1 card left and 3 requested, 2 are missing and cost 20 gold.
	const int missingCards = std::max(0, cardCount - player.data<Hunter>().cards);
	if(missingCards == 0)
		return 0;
	// pay is only reached if the client has allowed automatic purchases.
	const bool hasBoughtCards = request.auto_buy && pay(player, RewardType::eGold, missingCards * CARD_GOLD);
	return hasBoughtCards ? 0 : NO_CARDS;
}

void startDemonFight(Player &player, const StartDemonFight &request)
{
	Demon *demon = findDemonById(request.demon_id);
	const uint8_t refusal = prepareFight(player, demon, request);
	if(refusal)
		return player.push(DemonFightStarted{.ret = refusal});

	// From here on demon can't be null, because prepareFight refuses null.
	auto &hunter = player.data<Hunter>();
	// The recovery time starts with the first card taken from a full hand. If it is already
	// running, it stays as it is, so the waiting time so far isn't lost. This must be checked
	// before the cards are subtracted.
	if(hunter.cards >= MAX_CARDS)
		hunter.nextCardAt = now() + CARD_RECOVERY_SECONDS;
	// Cards bought by prepareFight aren't added to the hand but used up at once. With 1 card in
	// hand and 3 in use, 1 - 3 = -2 becomes 0.
	hunter.cards = std::max(0, hunter.cards - request.type);
	hunter.demonId = request.demon_id;
	// A new key for each fight, so a late report of an earlier fight isn't counted for this one.
	hunter.fightKey++;
	demon->info.is_new = 0;
	setDemonFighter(player.server, *demon, &player, FIGHT_SECONDS + LOADING_SECONDS);
	countDailyTaskProgress(player, FunctionIDS::Demon);
	player.push(
		DemonFightStarted{.cipher_key = hunter.fightKey, .power_times = request.type, .hero_card_num = hunter.cards});
	enterScene(player, LAIR, BORN_X, BORN_Y, {makeDemonMonster(*demon, player.role.ga.lv)});
}

// The client has loaded the scene, and the fight begins.
std::optional<DemonFightTimeSet> setFightTime(Player &player, const SetDemonFightTime &request)
{
	Demon *demon = findDemonById(player.data<Hunter>().demonId);
	if(!demon)
		return {};
	// The client may shorten the fight, but can't make it longer than FIGHT_SECONDS.
	const int seconds = std::min<int>(request.time, FIGHT_SECONDS);
	// Starts the time anew and replaces the longer reservation from startDemonFight.
	setDemonFighter(player.server, *demon, &player, seconds);
	return DemonFightTimeSet{uint8_t(seconds)};
}

// Merit for a fight: a few fixed points, and more for the share of the demon's life that the player took.
int calculateMerit(const Demon &demon, int64_t damage)
{
	constexpr int MERIT_FOR_WHOLE_LIFE[DEMON_COLORS] = {100, 200, 400, 800}, FIXED_MERIT = 10;
	const int color = table<DemonCfg>().get(demon.info.demon_base_id)->color;
	// Multiplied before dividing, as the share alone would be rounded down to 0. A BLUE demon with
	// 10000 life that loses 3000 gives 10 + 200 * 3000 / 10000 = 70. A fight without damage still
	// gives 10.
	return FIXED_MERIT + MERIT_FOR_WHOLE_LIFE[color - 1] * damage / demon.info.hp_lim;
}

std::optional<DemonFightReported> finishDemonFight(Player &player, const ReportDemonFight &request)
{
	enum Refusal : uint8_t { WRONG_FIGHT = 1 };
	auto &hunter = player.data<Hunter>();
	Demon *demon = findDemonById(hunter.demonId);
	// Cleared before the report is checked, so a fight can be reported only once. A second report
	// finds no demon.
	hunter.demonId = {};
	if(!demon || request.cipher_key != hunter.fightKey) {
		// 0 can't be the key of a fight, because startDemonFight raises the key before it sends
		// it.
		const bool isRepeated = request.cipher_key == 0; // a second report of the same fight gets no reply
		return isRepeated ? std::nullopt : std::optional(DemonFightReported{.ret = WRONG_FIGHT});
	}

	// The client reports the life that is left. It is limited to the range from 0 to the stored
	// life, so a fight can't heal a demon or take more than it has: with 500 stored, a report of
	// 700 means no damage and one of -20 means 500.
	const int64_t damage = demon->info.hp - std::clamp<int64_t>(request.hp, 0, demon->info.hp);
	demon->info.hp -= damage;
	const int merit = calculateMerit(*demon, damage);
	// Counts for the day of the report, even if the fight began before midnight of the calendar. A
	// new day starts at 0.
	hunter.meritByDay[the<Days>().dayNumber()] += merit;
	if(!demon->isAlive()) {
		demon->info.reward_state = REWARD_WAITS;
		// The defeat counts for the player who landed the last hit, while the reward waits for the
		// owner.
		player.dailyData<HuntToday>().defeatedDemons++;
	}
	// Only this releases the demon for others. The message about the fighter doesn't contain the
	// life, so the whole state is sent after it.
	setDemonFighter(player.server, *demon, nullptr);
	sendDemonToViewers(player.server, *demon);
	return DemonFightReported{.demon_id = demon->info.demon_id,
							  .owner_id = demon->info.player_id,
							  .demon_base_id = demon->info.demon_base_id,
							  .demon_hp = demon->info.hp,
							  .demon_hpLim = demon->info.hp_lim,
							  .harm = int(damage),
							  .contribution = merit,
							  .is_shared = demon->info.is_shared};
}

bool isBot(GameServer &server, ObjId playerId)
{
	return std::ranges::any_of(bots(server), [=](auto &bot) { return bot->id == playerId; });
}

// Ends the fight with a demon once its time is over.
void updateDemonFight(GameServer &server, Demon &demon)
{
	const ObjId fighterId = demon.info.cur_fighter_id;
	if(!fighterId || demon.fightEndsAt > now())
		return;

	// Fighters who aren't online are either bots, whose damage is computed here, or players who
	// have left.
	const auto onlinePlayers = server.onlinePlayers();
	const auto fighter = std::ranges::find_if(onlinePlayers, [=](auto &player) { return player->id == fighterId; });
	if(fighter == onlinePlayers.end()) {
		if(isBot(server, fighterId)) {
			constexpr int BOT_FIGHTS_PER_LIFE = 12;
			const int64_t damage = demon.info.hp_lim / BOT_FIGHTS_PER_LIFE;
			// A demon with 10000 life loses 10000 / 12 = 833 per bot fight. With 500 left, the bot
			// takes only 499.
			demon.info.hp -= std::min(damage, demon.info.hp - 1); // bots leave the last hit to the players
		}
		setDemonFighter(server, demon, nullptr);
		sendDemonToViewers(server, demon);
	} else if(!demon.timeUpSent) {
		// The demon stays reserved after this message, so the client has REPORT_SECONDS to send
		// its result.
		demon.timeUpSent = true;
		(*fighter)->push(DemonFightStopped{});
	} else if(demon.fightEndsAt + REPORT_SECONDS < now()) {
		// No report has come in time, so the demon becomes free and its life remains unchanged.
		setDemonFighter(server, demon, nullptr);
	}
}

DemonRewardClaimed claimDemonReward(Player &player, const ClaimDemonReward &request)
{
	enum Refusal : uint8_t { DEMON_IS_ALIVE = 1, ALREADY_CLAIMED, DEMON_IS_GONE = 4 };
	Demon *demon = findDemonById(request.demon_id);
	if(!demon)
		return {DEMON_IS_GONE};
	if(demon->isAlive())
		return {DEMON_IS_ALIVE};
	// Friends who helped in the fight also end here, since only the owner can claim.
	if(demon->info.player_id != player.id || demon->info.reward_state != REWARD_WAITS)
		return {ALREADY_CLAIMED};

	// Changed before the reward is given, so a repeated request is refused above.
	demon->info.reward_state = REWARD_CLAIMED;
	const DemonRow &row = *table<DemonCfg>().get(demon->info.demon_base_id);
	const auto rewards = rewardsForCareer(row.rewards, player.role.ga.career);
	giveRewards(player, rewards);
	sendDemonToViewers(player.server, *demon);
	return {0, rewards};
}

// ---------------------------------------------------------------- friends

std::shared_ptr<Player> findFriendlyBot(Player &player) // null if no bot is a friend of the player
{
	for(auto &bot : bots(player.server))
		if(isFriend(player, bot->id))
			return bot;
	return nullptr;
}

DemonShared shareDemon(Player &player, const ShareDemon &request)
{
	enum Refusal : uint8_t { CANNOT_BE_SHARED = 1 };
	Demon *demon = findDemonById(request.demon_id);
	// A demon can be shared only once, which also means that a bot comes to help only once.
	if(!demon || demon->info.player_id != player.id || !demon->isAlive() || demon->info.is_shared)
		return {CANNOT_BE_SHARED};
	demon->info.is_shared = 1;
	sendDemonToViewers(player.server, *demon);
	// When these seconds are over, updateDemonFight subtracts the bot's damage.
	if(const auto bot = findFriendlyBot(player))
		setDemonFighter(player.server, *demon, bot.get(), FIGHT_SECONDS); // the bot fights it at once
	return {};
}

// Once a day a friend who is a bot shares a wounded demon.
void shareBotDemon(Player &player)
{
	auto &today = player.dailyData<HuntToday>();
	if(today.gotSharedDemon)
		return;
	// Set before the search for a bot, so a player without such a friend gets no second chance on
	// this day.
	today.gotSharedDemon = true;
	const auto bot = findFriendlyBot(player);
	if(!bot)
		return;
	// The demon belongs to the bot, so the bot's level decides its strength, and other friends of
	// this bot see it too.
	Demon &demon = createDemon(*bot, BLUE);
	demon.info.is_shared = 1;
	// Only the current life is lowered. hp_lim stays whole, so merit is still measured against the
	// full life.
	demon.info.hp = demon.info.hp_lim * 7 / 10;
	sendDemonToViewers(player.server, demon);
}

// ---------------------------------------------------------------- the ranking by merit

int meritOnDay(Player &player, int day)
{
	// Uses find because [] would add an empty entry for each day that is looked up, and the map is
	// saved with the role.
	const auto &merits = player.data<Hunter>().meritByDay;
	const auto merit = merits.find(day);
	return merit == merits.end() ? 0 : merit->second;
}

int botMerit(const Player &bot, int day) // differs from bot to bot, and from day to day
{
	constexpr int MIN_MERIT_PER_LEVEL = 8, VARIANTS = 24;
	// Depends only on id and day, so a past ranking can be computed again without storing it. Id
	// bits 3 on day 10 give (21 + 50) % 24 = 23, which makes 31 merit per level, or 620 at level
	// 20.
	const int variant = (bot.id.lower32Bits() * 7 + day * 5) % VARIANTS;
	return bot.role.ga.lv * (MIN_MERIT_PER_LEVEL + variant);
}

DATA_RANK_PLAYER makeRankingRow(const Player &hunter, int merit)
{
	const auto &role = hunter.role.ga;
	return {.player_id = hunter.id,
			.name = role.name,
			.career = role.career,
			.gender = role.gender,
			.level = int16_t(role.lv),
			.power = hunter.role.ba.power,
			.contribution = merit};
}

std::vector<DATA_RANK_PLAYER> makeMeritRanking(GameServer &server, int day)
{
	std::vector<DATA_RANK_PLAYER> rows;
	for(auto &bot : bots(server))
		rows.push_back(makeRankingRow(*bot, botMerit(*bot, day)));
	for(auto &player : humanPlayers(server))
		rows.push_back(makeRankingRow(*player, meritOnDay(*player, day)));
	// Must happen before the ranks are assigned, or rows without merit would get one.
	std::erase_if(rows, [](auto &row) { return row.contribution <= 0; });

	// Players with equal merit keep their order and get different ranks. Bots were added first, so
	// they stand before players with the same merit.
	std::ranges::stable_sort(rows, std::greater(), &DATA_RANK_PLAYER::contribution);
	for(size_t i = 0; i < rows.size(); i++)
		rows[i].rank = i + 1;
	return rows;
}

int meritRank(Player &player, int day) // 0 for a player without merit on this day
{
	for(auto &row : makeMeritRanking(player.server, day))
		if(row.player_id == player.id)
			return row.rank;
	// Ranks start at 1, so 0 can't be confused with a place.
	return 0;
}

std::vector<DATA_DEMON_RANK_REWARD> makeMeritRankRewards()
{
	constexpr int ABYSS_TICKET = 91300001, GLOW_MATERIAL = 91270001, WINGS = 90073203;
	constexpr struct {
		int firstRank, lastRank, gold, coins, spirit, tickets;
	} ROWS[] = {{1, 1, 40, 24000, 160, 3},	{2, 2, 32, 20000, 140, 2}, {3, 3, 24, 16000, 120, 1},
				{4, 10, 16, 12000, 100, 1}, {11, 50, 10, 8000, 60, 0}, {51, 1000, 5, 4000, 30, 0}};

	std::vector<DATA_DEMON_RANK_REWARD> rewards;
	for(auto &row : ROWS) {
		// The list grows by one in each pass, so the ids run from 1 upwards.
		const int id = rewards.size() + 1;
		rewards.push_back({id,
						   row.firstRank,
						   row.lastRank,
						   {{RewardType::eGold, row.gold, 0},
							{RewardType::eCoin, row.coins, 0},
							{RewardType::eFightingSpirit, row.spirit, 0}}});
		// Rows without tickets leave the item out, so no reward with an amount of 0 is sent.
		if(row.tickets > 0)
			rewards.back().rewards.push_back({RewardType::eGoods, row.tickets, ABYSS_TICKET});
	}
	// The first row gets extra rewards in a separate field; mailRankReward joins them with the
	// normal ones.
	rewards.front().ext_rewards = {{RewardType::eGoods, 3, GLOW_MATERIAL}, {RewardType::eGoods, 1, WINGS}};
	return rewards;
}

void mailRankReward(Player &player, int day)
{
	const int rank = meritRank(player, day);
	for(auto &row : makeMeritRankRewards()) {
		// Rank 0, a player without merit, lies below the first row, and ranks above 1000 lie
		// behind the last, so neither gets a mail. The rows don't overlap, so one mail is sent at
		// most.
		if(rank < row.start_rank || rank > row.end_rank)
			continue;
		OpenedMail mail{.sender_name = "system",
						.title = "伏魔榜",
						.content = "伏魔榜第" + std::to_string(rank) + "名，赏格在此。",
						.attachment = row.rewards};
		mail.attachment.insert(mail.attachment.end(), row.ext_rewards.begin(), row.ext_rewards.end());
		putIntoMailBox(player, mail);
	}
}

// The player may have been away for some days since the last hunt.
void mailRewardsForPastDays(Player &player)
{
	auto &hunter = player.data<Hunter>();
	const int today = the<Days>().dayNumber();
	const int firstDay = hunter.rewardedOn;
	// This runs on each tick of the player, but does its work only once per calendar day.
	if(firstDay == today)
		return;
	hunter.rewardedOn = today;
	// The day of the last payment is included, because its own merit wasn't final then. If that
	// was day 100 and today is 103, the days 100, 101 and 102 are paid and 103 has to wait.
	for(auto &[day, merit] : hunter.meritByDay)
		if(firstDay <= day && day < today)
			mailRankReward(player, day);
}

// ---------------------------------------------------------------- rewards for the merit of a day

MeritRewardState meritRewardState(Player &player, const DemonContributionRow &row)
{
	// Checked first, since the merit remains high enough after the claim.
	if(player.dailyData<HuntToday>().claimedRewards.contains(row.id))
		return MERIT_REWARD_CLAIMED;
	const int merit = meritOnDay(player, the<Days>().dayNumber());
	return merit >= row.contribution ? MERIT_REWARD_WAITS : MERIT_TOO_LOW;
}

std::vector<DATA_DEMON_CONTRIBUTION_REWARD_STATE> makeMeritRewardStates(Player &player)
{
	std::vector<DATA_DEMON_CONTRIBUTION_REWARD_STATE> states;
	for(auto &[id, row] : table<DemonCfg>().get_contribution_rewards())
		states.push_back({uint8_t(id), meritRewardState(player, row)});
	return states;
}

DemonMeritRewardsClaimed claimMeritRewards(Player &player, const ClaimDemonMeritRewards &)
{
	enum Refusal : uint8_t { NO_REWARDS = 2 };
	// Starts as a refusal and turns into a success with the first reward that waits. One request
	// claims all waiting rewards together.
	DemonMeritRewardsClaimed reply{.ret = NO_REWARDS};
	for(auto &[id, row] : table<DemonCfg>().get_contribution_rewards()) {
		if(meritRewardState(player, row) != MERIT_REWARD_WAITS)
			continue;
		const auto rewards = rewardsForCareer(row.rewards, player.role.ga.career);
		reply.rewards.insert(reply.rewards.end(), rewards.begin(), rewards.end());
		reply.ret = 0;
		// makeMeritRewardStates reads this set, so the states in the reply already show the claim.
		player.dailyData<HuntToday>().claimedRewards.insert(id);
	}
	giveRewards(player, reply.rewards);
	reply.states = makeMeritRewardStates(player);
	return reply;
}

// ---------------------------------------------------------------- hero cards and summoned demons

// Returns the code of the refusal, or 0.
uint8_t buyHeroCard(Player &player)
{
	enum Refusal : uint8_t { NO_GOLD = 1, NO_PURCHASES_LEFT, HAS_ALL_CARDS };
	auto &hunter = player.data<Hunter>();
	int &boughtCards = player.dailyData<HuntToday>().boughtCards;
	if(hunter.cards >= MAX_CARDS)
		return HAS_ALL_CARDS;
	if(boughtCards >= MAX_BOUGHT_CARDS_PER_DAY)
		return NO_PURCHASES_LEFT;
	// Comes after the other checks, so a refused purchase costs no gold.
	if(!pay(player, RewardType::eGold, CARD_GOLD))
		return NO_GOLD;
	// The recovery time keeps running, so buying a card doesn't delay the next free one.
	hunter.cards++;
	boughtCards++;
	return 0;
}

void recoverHeroCards(Player &player)
{
	auto &hunter = player.data<Hunter>();
	const int cardsBefore = hunter.cards;
	while(hunter.cards < MAX_CARDS && hunter.nextCardAt <= now()) { // several if the player was away
		hunter.cards++;
		// Added to the old time instead of the current one, so that started hours aren't lost. If
		// the next card was due 2.5 hours ago, the player gets 3 cards and waits another half hour
		// for the fourth.
		hunter.nextCardAt += CARD_RECOVERY_SECONDS;
	}
	if(hunter.cards != cardsBefore)
		player.push(HeroCardRegained{hunter.cards});
}

DemonSummoned summonDemon(Player &player, const SummonDemon &request)
{
	enum Refusal : uint8_t { NO_GOLD = 1, TOO_MANY_DEMONS, NO_SUMMONS_LEFT, INVALID_COLOR = 5 };
	if(request.color != PURPLE && request.color != ORANGE)
		return {INVALID_COLOR};
	// Demons that were found count as well, but defeated ones don't, even if their reward still
	// waits. The limit applies to summoning only; discoverDemon doesn't check it.
	const int ownDemons = std::ranges::count_if(the<AllDemons>().demons, [&](const std::unique_ptr<Demon> &demon) {
		return demon->info.player_id == player.id && demon->canBeFought();
	});
	if(ownDemons >= MAX_OWN_DEMONS)
		return {TOO_MANY_DEMONS};
	int &summonedDemons = player.dailyData<HuntToday>().summonedDemons;
	if(summonedDemons >= MAX_SUMMONS_PER_DAY)
		return {NO_SUMMONS_LEFT};
	// The last check, so gold is taken only if the demon really appears.
	if(!pay(player, RewardType::eGold, request.color == PURPLE ? PURPLE_SUMMON_GOLD : ORANGE_SUMMON_GOLD))
		return {NO_GOLD};

	summonedDemons++;
	sendDemonToViewers(player.server, createDemon(player, request.color));
	return {};
}

// ---------------------------------------------------------------- the state of the hunt

DemonHuntState makeHuntState(Player &player)
{
	// Comes first, so that a demon shared by a bot now is already in the lists below.
	shareBotDemon(player);
	const auto &hunter = player.data<Hunter>();
	const auto &today = player.dailyData<HuntToday>();
	const int secondsUntilNextCard = hunter.cards < MAX_CARDS ? secondsUntil(hunter.nextCardAt) : 0;
	DemonHuntState message{.hero_card_num = hunter.cards,
						   .hero_card_recover_left_time = secondsUntilNextCard,
						   .contribution = meritOnDay(player, the<Days>().dayNumber()),
						   .rewards_times = uint8_t(today.claimedRewards.size()),
						   .call_times = today.summonedDemons,
						   .kill_times = today.defeatedDemons,
						   .hero_card_buy_times = today.boughtCards};
	for(auto &demon : the<AllDemons>().demons) {
		// Friends also see a defeated demon until its owner claims the reward; makeDemonInfo hides
		// the reward from them.
		if(!canSeeDemon(player, *demon) || !isListed(*demon))
			continue;
		const bool isOwn = demon->info.player_id == player.id;
		auto &demonInfos = isOwn ? message.my_demon_infos : message.shared_demon_infos;
		demonInfos.push_back(makeDemonInfo(player, *demon));
	}
	return message;
}

ActiveDemonCount countActiveDemons(Player &player, const RequestActiveDemonCount &)
{
	// Counts own and shared demons. Unlike in the lists of the hunt, a defeated demon with a
	// waiting reward doesn't count.
	const auto count = std::ranges::count_if(the<AllDemons>().demons, [&](const std::unique_ptr<Demon> &demon) {
		return demon->canBeFought() && canSeeDemon(player, *demon);
	});
	return {uint8_t(count)};
}

// The player may have lost the connection during a fight. Other players can fight the demon now.
void releaseFoughtDemons(Player &player)
{
	for(auto &demon : the<AllDemons>().demons)
		if(demon->info.cur_fighter_id == player.id)
			setDemonFighter(player.server, *demon, nullptr);
}

void updateDemonHunt(Player &player)
{
	recoverHeroCards(player);
	mailRewardsForPastDays(player);
	// Goes through the demons of all players, on the tick of each one. This does no harm, as a
	// finished fight has no fighter any more and timeUpSent prevents a second message.
	for(auto &demon : the<AllDemons>().demons)
		updateDemonFight(player.server, *demon);
}

// Only roles are saved, so each role contains a copy of all demons that can still be fought or bring a reward.
void serializeDemons(Archive &archive)
{
	// Serves both directions: when saving, the archive stores this list; when restoring, it
	// replaces the contents with the stored ones.
	std::vector<std::pair<DATA_DEMON_INFO, double>> infosAndFlightTimes;
	for(auto &demon : the<AllDemons>().demons) {
		if(!isListed(*demon))
			continue;
		DATA_DEMON_INFO info = demon->info;
		info.cur_fighter_id = {}; // a fight ends with the server
		info.cur_fighter_name.clear();
		infosAndFlightTimes.emplace_back(info, demon->fleesAt);
	}

	archive(infosAndFlightTimes);
	if(!archive.isRestoring())
		return;
	auto &allDemons = the<AllDemons>();
	// Each restored role replaces the whole list. If it added its copy instead, the same demon
	// would appear once per role.
	allDemons.demons.clear();
	for(auto &[info, fleesAt] : infosAndFlightTimes) {
		allDemons.demons.push_back(std::make_unique<Demon>(Demon{.info = info, .fleesAt = fleesAt}));
		// Keeps new ids above those of restored demons, since an id must belong to one demon only.
		allDemons.lastId = std::max(allDemons.lastId, info.demon_id.value());
	}
}

const Kept keptHunter("demons", [](Player &player, Archive &archive) {
	auto &hunter = player.data<Hunter>();
	// demonId and fightKey are left out, because a fight doesn't outlast the server.
	archive(hunter.cards, hunter.nextCardAt, hunter.meritByDay, hunter.rewardedOn);
	serializeDemons(archive);
});
const Kept keptToday("demonsToday",
					 serializeToday<HuntToday, &HuntToday::boughtCards, &HuntToday::summonedDemons,
									&HuntToday::defeatedDemons, &HuntToday::claimedRewards, &HuntToday::gotSharedDemon>);

const Feature demons([](GameServer &server) {
	server.callOnPlayerEntered(releaseFoughtDemons);
	server.callOnPlayerTick(updateDemonHunt);
	answerAndUpdateDaily<RequestDemonHuntState>(server, makeHuntState);
	server.answer<RequestActiveDemonCount>(countActiveDemons);

	server.answer<StartDemonFight>(startDemonFight);
	server.answer<SetDemonFightTime>(setFightTime);
	server.answer<ReportDemonFight>(finishDemonFight);
	server.answer<ClaimDemonReward>(claimDemonReward);
	server.answer<ShareDemon>(shareDemon);
	server.answer<SummonDemon>(summonDemon);
	server.answer<BuyHeroCard>([](Player &player, const BuyHeroCard &) {
		const uint8_t refusal = buyHeroCard(player);
		// Read after the purchase, so the reply contains the new counts, or the unchanged ones
		// after a refusal.
		return HeroCardBought{refusal, player.data<Hunter>().cards, player.dailyData<HuntToday>().boughtCards};
	});

	answerAndUpdateDaily<RequestDemonRanking>(server, [](Player &player) {
		const auto ranking = makeDemonHunterRanking(player);
		return DemonRanking{ranking.player_rank, ranking.rank_players};
	});
	server.answer<RequestDemonRankRewards>(
		[](Player &, const RequestDemonRankRewards &) { return DemonRankRewards{makeMeritRankRewards()}; });
	answerAndUpdateDaily<RequestDemonMeritRewards>(
		server, [](Player &player) { return DemonMeritRewards{makeMeritRewardStates(player)}; });
	server.answer<ClaimDemonMeritRewards>(claimMeritRewards);
	answerAndUpdateDaily<RequestYesterdaysDemonRanking>(server, [](Player &player) {
		// Can be computed afterwards because merit is kept for each day.
		return YesterdaysDemonRanking{makeMeritRanking(player.server, the<Days>().dayNumber() - 1)};
	});
});
}

DATA_RANK_DATA makeDemonHunterRanking(Player &player)
{
	const int today = the<Days>().dayNumber();
	return {.player_rank = meritRank(player, today), .rank_players = makeMeritRanking(player.server, today)};
}

void discoverDemon(Player &player, int color)
{
	const Demon &demon = createDemon(player, color);
	player.push(DemonFound{demon.info.demon_id});
	// Only the finder gets these messages, as a new demon isn't shared yet.
	player.push(DemonState{makeDemonInfo(player, demon)});
}

void findDemonByChance(Player &player)
{
	constexpr int BARRIERS_PER_DEMON = 10; // on average
	const OpenFunctionRow *function = table<OpenFunctionCfg>().get(FunctionIDS::Demon);
	// Without a row in the table the hunt counts as closed.
	const bool isOpen = function && player.role.ga.lv >= function->open_lv;
	if(!isOpen || the<GameRandom>().fromOneTo(BARRIERS_PER_DEMON) != 1)
		return;

	// The chance in percent that the demon has this color or a more common one.
	constexpr int CUMULATED_CHANCES[DEMON_COLORS] = {50, 80, 95, 100};
	const int percent = the<GameRandom>().fromOneTo(100);
	// Finds the first entry that isn't below the number: 80 gives index 1 and therefore BLUE, 81
	// gives index 2 and PURPLE. The single chances are 50, 30, 15 and 5 percent.
	const auto chance = std::ranges::lower_bound(CUMULATED_CHANCES, percent);
	discoverDemon(player, 1 + (chance - CUMULATED_CHANCES));
}

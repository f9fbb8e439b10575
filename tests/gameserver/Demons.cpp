#include "gameserver/Demons.h"
#include "config/tables/DemonCfg.h"
#include "config/tables/MonsterCfg.h"
#include "config/tables/OpenFunctionCfg.h"
#include "core/Enums.h"
#include "core/Random.h"
#include "gameserver/Company.h"
#include "gameserver/HeroGrowth.h"
#include "gameserver/Kept.h"
#include "gameserver/Mail.h"
#include "gameserver/NewDay.h"
#include "gameserver/Progress.h"
#include "gameserver/Tasks.h"
#include "gameserver/Town.h"

// A demon's lost life isn't restored between fights. After some hours it flees. Friends can help with shared demons.
namespace {
constexpr ObjId SCENE{5000001}, IN_SCENE{1001};
constexpr int16_t DEMON_X = 1150, DEMON_Y = 105;
constexpr int DEMON_SECONDS = 3 * 3600, DEMON_FIGHT_SECONDS = 60, DEMON_LOADING_SECONDS = 60, MAX_DELAY_SECONDS = 10;
constexpr int MOST_CARDS = 12, HERO_CARD_SECONDS = 3600, CARD_PRICE = 10, CARDS_A_DAY = 10;
constexpr int PURPLE = 3, GOLDEN = 4, PRICES[] = {50, 120}, MOST_OWN = 4, CALLS_A_DAY = 10;

enum NoFight : uint8_t { NO_CARDS = 1, SLAIN, FLED, BUSY, UNKNOWN };
enum NoCard : uint8_t { NO_GOLD = 1, ENOUGH_TODAY, FULL };
enum NoCall : uint8_t { CANT_PAY = 1, OTHERS_FIRST, CALLED_OUT, WRONG = 5 };
enum NoPrize : uint8_t { STILL_ALIVE = 1, HAS_IT, GONE = 4 };
enum PrizeState : uint8_t { none, waits, taken };
enum MeritState : uint8_t { EARLY = 1, READY, TAKEN };

struct Demon {
	DATA_DEMON_INFO info;
	double fleesAt = 0, fightEndsAt = 0; // on the wall clock
	bool timeUpSent = false; // the fighter was told that the time is over
};
struct AllDemons {
	std::vector<std::unique_ptr<Demon>> demons;
	int64_t lastId = 13200000;
};
struct Hunter {
	int cards = MOST_CARDS;
	double nextCardAt = 0;
	int fightKey = 0; // the client sends this key back when it reports the result of the fight
	ObjId demon;
	std::map<int, int> meritByDay;
	int rewardedOn = 0;
};
struct HuntToday {
	int boughtCards = 0, calledDemons = 0, slainDemons = 0;
	std::set<int> claimedRewards; // ids of the claimed merit rewards
	bool gotSharedDemon = false;
};

bool isFriend(Player &player, ObjId of)
{
	return friendIds(player).contains(of);
}

bool canSeeDemon(Player &player, const Demon &demon)
{
	const auto &owner = demon.info.player_id;
	return owner == player.id || (demon.info.is_shared && isFriend(player, owner));
}

bool isDemonListed(const Demon &demon)
{
	return demon.info.hp > 0 ? demon.fleesAt > now() : demon.info.reward_state == waits;
}

DATA_DEMON_INFO makeDemonInfo(const Player &player, const Demon &demon)
{
	DATA_DEMON_INFO info = demon.info;
	if(info.player_id != player.id)
		info.reward_state = none; // the reward is for the player who found the demon
	info.left_time = info.hp > 0 ? secondsUntil(demon.fleesAt) : 0;
	info.fight_left_time = info.cur_fighter_id ? secondsUntil(demon.fightEndsAt) : 0;
	return info;
}

Demon *findDemonById(ObjId id)
{
	for(auto &it : the<AllDemons>().demons)
		if(it->info.demon_id == id)
			return it.get();
	return nullptr;
}

void sendDemonToViewers(GameServer &server, const Demon &demon)
{
	for(auto &player : server.onlinePlayers())
		if(canSeeDemon(*player, demon))
			player->push(DemonState{makeDemonInfo(*player, demon)});
}

void setDemonFighter(GameServer &server, Demon &demon, const Player *fighter, double seconds = 0)
{
	demon.info.cur_fighter_id = fighter ? fighter->id : ObjId();
	demon.info.cur_fighter_name = fighter ? fighter->role.ga.name : "";
	demon.fightEndsAt = now() + seconds;
	demon.timeUpSent = false;
	for(auto &player : server.onlinePlayers())
		if(canSeeDemon(*player, demon))
			player->push(DemonFighterChanged{demon.info.demon_id, demon.info.cur_fighter_id,
											 demon.info.cur_fighter_name,
											 uint8_t(std::min(seconds, double(DEMON_FIGHT_SECONDS)))});
}

// There are two demons of each colour. Players with a high level meet the stronger one.
Demon &createDemon(const Player &owner, int color)
{
	constexpr int PER_KIND = 4, STRONG = 20;
	// How many hits of a hero a demon of each colour can take. A hero lands about thirty hits per minute.
	constexpr double LASTS[] = {25, 50, 100, 180};
	const DemonRow &row = *table<DemonCfg>().get(color + (owner.role.ga.lv >= STRONG ? PER_KIND : 0));
	const int level = std::max(owner.role.ga.lv, table<MonsterCfg>().get(row.monster_id)->lvl);
	const int64_t life = heroAttributesAtLevel(level).total_attack * LASTS[color - 1];
	auto &lair = the<AllDemons>();
	auto &demon = *lair.demons.emplace_back(std::make_unique<Demon>());
	demon.info = {.demon_id = ObjId(++lair.lastId),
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

DATA_SCENE_MON makeDemonMonster(const Demon &demon, int level)
{
	constexpr double BLOW = 0.05; // part of a hero's life that a hit of the demon takes
	const int monster = table<DemonCfg>().get(demon.info.demon_base_id)->monster_id;
	const BattleAttr hero = heroAttributesAtLevel(std::max(level, table<MonsterCfg>().get(monster)->lvl));
	DATA_BATTLE_ATTR strength;
	fillAttributeRecord(strength, hero);
	strength.hp = demon.info.hp;
	strength.hpLim = demon.info.hp_lim;
	strength.total_attack = strength.ext_attack = hero.total_defence + hero.hp * BLOW;
	return {.instance_id = IN_SCENE, .mid = monster, .x = DEMON_X, .y = DEMON_Y, .battle_attr = strength};
}

uint8_t refusalToFightDemon(Player &player, const Demon *demon, const StartDemonFight &asked)
{
	if(!demon || !canSeeDemon(player, *demon) || asked.type < 1 || asked.type > 3)
		return UNKNOWN;
	if(demon->info.hp <= 0 || demon->fleesAt <= now())
		return demon->info.hp <= 0 ? SLAIN : FLED;
	if(demon->info.cur_fighter_id)
		return BUSY;
	const int lacks = std::max(0, asked.type - player.data<Hunter>().cards);
	return lacks && !(asked.auto_buy && pay(player, RewardType::eGold, lacks * CARD_PRICE)) ? NO_CARDS : 0;
}

void startDemonFight(Player &player, const StartDemonFight &asked)
{
	auto &hunter = player.data<Hunter>();
	Demon *demon = findDemonById(asked.demon_id);
	if(const uint8_t why = refusalToFightDemon(player, demon, asked))
		return player.push(DemonFightStarted{.ret = why});
	if(hunter.cards >= MOST_CARDS)
		hunter.nextCardAt = now() + HERO_CARD_SECONDS;
	hunter.cards = std::max(0, hunter.cards - asked.type);
	hunter.demon = asked.demon_id;
	demon->info.is_new = 0;
	setDemonFighter(player.server, *demon, &player, DEMON_FIGHT_SECONDS + DEMON_LOADING_SECONDS);
	countDailyTaskProgress(player, FunctionIDS::Demon);
	player.push(
		DemonFightStarted{.cipher_key = ++hunter.fightKey, .power_times = asked.type, .hero_card_num = hunter.cards});
	enterScene(player, SCENE, BORN_X, BORN_Y, {makeDemonMonster(*demon, player.role.ga.lv)});
}

// Merit for a fight: a few fixed points, and more for the share of the demon's life that the player took.
int calculateMerit(const Demon &demon, int64_t damage)
{
	constexpr int WHOLE[] = {100, 200, 400, 800}, FOR_COMING = 10;
	const int color = table<DemonCfg>().get(demon.info.demon_base_id)->color;
	return FOR_COMING + WHOLE[color - 1] * damage / demon.info.hp_lim;
}

// If the client reports the same fight twice, the second report has key 0 and gets no reply.
std::optional<DemonFightReported> finishDemonFight(Player &player, const ReportDemonFight &report)
{
	auto &hunter = player.data<Hunter>();
	Demon *demon = findDemonById(std::exchange(hunter.demon, {}));
	if(!demon || report.cipher_key != hunter.fightKey)
		return report.cipher_key ? std::optional(DemonFightReported{.ret = 1}) : std::nullopt;
	const int64_t harm = demon->info.hp - std::clamp<int64_t>(report.hp, 0, demon->info.hp);
	demon->info.hp -= harm;
	const int merit = calculateMerit(*demon, harm);
	hunter.meritByDay[the<Days>().dayNumber()] += merit;
	if(demon->info.hp == 0) {
		demon->info.reward_state = waits;
		player.dailyData<HuntToday>().slainDemons++;
	}
	setDemonFighter(player.server, *demon, nullptr);
	sendDemonToViewers(player.server, *demon);
	return DemonFightReported{.demon_id = demon->info.demon_id,
							  .owner_id = demon->info.player_id,
							  .demon_base_id = demon->info.demon_base_id,
							  .demon_hp = demon->info.hp,
							  .demon_hpLim = demon->info.hp_lim,
							  .harm = int(harm),
							  .contribution = merit,
							  .is_shared = demon->info.is_shared};
}

// ---------------------------------------------------------------- friends

DemonShared shareDemon(Player &player, ObjId id)
{
	Demon *demon = findDemonById(id);
	if(!demon || demon->info.player_id != player.id || demon->info.hp <= 0 || demon->info.is_shared)
		return {1};
	demon->info.is_shared = 1;
	sendDemonToViewers(player.server, *demon);
	for(auto &it : bots(player.server))
		if(isFriend(player, it->id)) {
			setDemonFighter(player.server, *demon, it.get(), DEMON_FIGHT_SECONDS); // a bot fights it at once
			break;
		}
	return {};
}

// Once a day a friend who is a bot shares a wounded demon.
void shareBotDemon(Player &player)
{
	if(std::exchange(player.dailyData<HuntToday>().gotSharedDemon, true))
		return;
	for(auto &it : bots(player.server))
		if(isFriend(player, it->id)) {
			Demon &demon = createDemon(*it, 2);
			demon.info.is_shared = 1;
			demon.info.hp = demon.info.hp_lim * 7 / 10;
			return sendDemonToViewers(player.server, demon);
		}
}

void updateDemon(GameServer &server, Demon &demon)
{
	constexpr int PART = 12; // a fight by a bot takes one twelfth of the demon's full life
	if(!demon.info.cur_fighter_id || demon.fightEndsAt > now())
		return;
	const auto all = server.onlinePlayers();
	const auto fighter = std::ranges::find_if(all, [&](auto &it) { return it->id == demon.info.cur_fighter_id; });
	if(fighter == all.end()) {
		const auto helpers = bots(server);
		if(std::ranges::find(helpers, demon.info.cur_fighter_id, &Player::id) != helpers.end())
			demon.info.hp -= std::min(demon.info.hp - 1, demon.info.hp_lim / PART);
		setDemonFighter(server, demon, nullptr);
		sendDemonToViewers(server, demon);
	} else if(!std::exchange(demon.timeUpSent, true))
		(*fighter)->push(DemonFightStopped{});
	else if(demon.fightEndsAt + MAX_DELAY_SECONDS < now())
		setDemonFighter(server, demon, nullptr);
}

// ---------------------------------------------------------------- merit

int meritOnDay(Player &player, int day)
{
	const auto &merits = player.data<Hunter>().meritByDay;
	const auto it = merits.find(day);
	return it == merits.end() ? 0 : it->second;
}

int botMerit(const Player &player, int day)
{
	constexpr int LEAST = 8, SPREAD = 24;
	return player.role.ga.lv * (LEAST + (player.id.lower32Bits() * 7 + day * 5) % SPREAD);
}

std::vector<DATA_RANK_PLAYER> makeMeritRanking(Player &player, int day)
{
	std::vector<DATA_RANK_PLAYER> all;
	const auto add = [&](const Player &hunter, int merit) {
		const auto &role = hunter.role.ga;
		if(merit > 0)
			all.push_back({.player_id = hunter.id,
						   .name = role.name,
						   .career = role.career,
						   .gender = role.gender,
						   .level = int16_t(role.lv),
						   .power = hunter.role.ba.power,
						   .contribution = merit});
	};
	for(auto &it : bots(player.server))
		add(*it, botMerit(*it, day));
	for(auto &it : humanPlayers(player.server))
		add(*it, meritOnDay(*it, day));
	std::ranges::stable_sort(all, std::greater(), &DATA_RANK_PLAYER::contribution);
	for(size_t i = 0; i < all.size(); i++)
		all[i].rank = i + 1;
	return all;
}

int meritRank(Player &player, int day)
{
	for(auto &it : makeMeritRanking(player, day))
		if(it.player_id == player.id)
			return it.rank;
	return 0;
}

std::vector<DATA_DEMON_RANK_REWARD> makeMeritRankRewards()
{
	constexpr int TICKET = 91300001, LIGHT = 91270001, WINGS = 90073203;
	constexpr struct {
		int from, to, gold, coins, spirit, tickets;
	} ROWS[] = {{1, 1, 40, 24000, 160, 3},	{2, 2, 32, 20000, 140, 2}, {3, 3, 24, 16000, 120, 1},
				{4, 10, 16, 12000, 100, 1}, {11, 50, 10, 8000, 60, 0}, {51, 1000, 5, 4000, 30, 0}};
	std::vector<DATA_DEMON_RANK_REWARD> all;
	for(auto &row : ROWS) {
		all.push_back({int(all.size()) + 1,
					   row.from,
					   row.to,
					   {{RewardType::eGold, row.gold, 0},
						{RewardType::eCoin, row.coins, 0},
						{RewardType::eFightingSpirit, row.spirit, 0}}});
		if(row.tickets)
			all.back().rewards.push_back({RewardType::eGoods, row.tickets, TICKET});
	}
	all.front().ext_rewards = {{RewardType::eGoods, 3, LIGHT}, {RewardType::eGoods, 1, WINGS}};
	return all;
}

void mailYesterdaysReward(Player &player)
{
	auto &hunter = player.data<Hunter>();
	const int today = the<Days>().dayNumber();
	if(std::exchange(hunter.rewardedOn, today) == today)
		return;
	const int rank = meritRank(player, today - 1);
	for(auto &row : makeMeritRankRewards())
		if(rank >= row.start_rank && rank <= row.end_rank) {
			OpenedMail mail{.sender_name = "system",
							.title = "伏魔榜",
							.content = "昨日伏魔榜第" + std::to_string(rank) + "名，赏格在此。",
							.attachment = row.rewards};
			mail.attachment.insert(mail.attachment.end(), row.ext_rewards.begin(), row.ext_rewards.end());
			putIntoMailBox(player, mail);
		}
}

std::vector<DATA_DEMON_CONTRIBUTION_REWARD_STATE> makeMeritStates(Player &player)
{
	table<DemonCfg>();
	std::vector<DATA_DEMON_CONTRIBUTION_REWARD_STATE> states;
	const int merit = meritOnDay(player, the<Days>().dayNumber());
	for(auto &[id, row] : table<DemonCfg>().get_contribution_rewards())
		states.push_back({uint8_t(id), player.dailyData<HuntToday>().claimedRewards.contains(id) ? TAKEN
									   : merit >= row.contribution								 ? READY
																								 : EARLY});
	return states;
}

DemonMeritRewardsClaimed claimMeritRewards(Player &player)
{
	DemonMeritRewardsClaimed reply{.ret = 2};
	for(auto &it : makeMeritStates(player))
		if(it.state == READY) {
			const auto &row = table<DemonCfg>().get_contribution_rewards().at(it.id);
			for(auto &item : rewardsForCareer(row.rewards, player.role.ga.career))
				reply.rewards.push_back(item);
			player.dailyData<HuntToday>().claimedRewards.insert(it.id);
			reply.ret = 0;
		}
	giveRewards(player, reply.rewards);
	reply.states = makeMeritStates(player);
	return reply;
}

DemonRewardClaimed claimDemonReward(Player &player, ObjId id)
{
	Demon *demon = findDemonById(id);
	if(!demon || demon->info.player_id != player.id || demon->info.hp > 0 || demon->info.reward_state != waits)
		return {uint8_t(!demon ? GONE : demon->info.hp > 0 ? STILL_ALIVE : HAS_IT)};
	demon->info.reward_state = taken;
	const auto prize =
		rewardsForCareer(table<DemonCfg>().get(demon->info.demon_base_id)->rewards, player.role.ga.career);
	giveRewards(player, prize);
	sendDemonToViewers(player.server, *demon);
	return {0, prize};
}

// ---------------------------------------------------------------- hero cards and calling demons

HeroCardBought buyHeroCard(Player &player)
{
	auto &hunter = player.data<Hunter>();
	int &bought = player.dailyData<HuntToday>().boughtCards;
	uint8_t why = hunter.cards >= MOST_CARDS ? FULL : bought >= CARDS_A_DAY ? ENOUGH_TODAY : 0;
	if(!why && !pay(player, RewardType::eGold, CARD_PRICE))
		why = NO_GOLD;
	if(!why) {
		hunter.cards++;
		bought++;
	}
	return {why, hunter.cards, bought};
}

DemonSummoned callDemon(Player &player, int color)
{
	int &called = player.dailyData<HuntToday>().calledDemons;
	const int alive = std::ranges::count_if(the<AllDemons>().demons, [&](const std::unique_ptr<Demon> &it) {
		return it->info.player_id == player.id && it->info.hp > 0 && it->fleesAt > now();
	});
	if(color != PURPLE && color != GOLDEN)
		return {WRONG};
	if(alive >= MOST_OWN || called >= CALLS_A_DAY)
		return {uint8_t(alive >= MOST_OWN ? OTHERS_FIRST : CALLED_OUT)};
	if(!pay(player, RewardType::eGold, PRICES[color - PURPLE]))
		return {CANT_PAY};
	called++;
	sendDemonToViewers(player.server, createDemon(player, color));
	return {};
}

DemonHuntState makeHuntState(Player &player)
{
	shareBotDemon(player);
	const auto &hunter = player.data<Hunter>();
	const auto &today = player.dailyData<HuntToday>();
	DemonHuntState message{.hero_card_num = hunter.cards,
						   .hero_card_recover_left_time =
							   hunter.cards < MOST_CARDS ? secondsUntil(hunter.nextCardAt) : 0,
						   .contribution = meritOnDay(player, the<Days>().dayNumber()),
						   .rewards_times = uint8_t(today.claimedRewards.size()),
						   .call_times = today.calledDemons,
						   .kill_times = today.slainDemons,
						   .hero_card_buy_times = today.boughtCards};
	for(auto &it : the<AllDemons>().demons)
		if(canSeeDemon(player, *it) && isDemonListed(*it))
			(it->info.player_id == player.id ? message.my_demon_infos : message.shared_demon_infos)
				.push_back(makeDemonInfo(player, *it));
	return message;
}

void recoverHeroCards(Player &player)
{
	auto &hunter = player.data<Hunter>();
	if(hunter.cards >= MOST_CARDS || hunter.nextCardAt > now())
		return;
	hunter.cards++;
	hunter.nextCardAt = now() + HERO_CARD_SECONDS;
	player.push(HeroCardRegained{hunter.cards});
}

const Kept hunter("demons", [](Player &player, Archive &archive) {
	auto &hunter = player.data<Hunter>();
	archive(hunter.cards, hunter.nextCardAt, hunter.meritByDay, hunter.rewardedOn);
});

const Kept today("demonsToday", serializeToday<HuntToday, &HuntToday::boughtCards, &HuntToday::calledDemons,
											   &HuntToday::slainDemons, &HuntToday::claimedRewards>);

const Feature demons([](GameServer &server) {
	// Free the demon that the player fought when the connection was lost.
	server.callOnPlayerEntered([](Player &player) {
		for(auto &it : the<AllDemons>().demons)
			if(it->info.cur_fighter_id == player.id)
				setDemonFighter(player.server, *it, nullptr);
	});
	server.callOnPlayerTick([](Player &player) {
		recoverHeroCards(player);
		mailYesterdaysReward(player);
		for(auto &it : the<AllDemons>().demons)
			updateDemon(player.server, *it);
	});
	answerAndUpdateDaily<RequestDemonHuntState>(server, makeHuntState);
	server.answer<StartDemonFight>(
		[](Player &player, const StartDemonFight &asked) { startDemonFight(player, asked); });
	server.answer<ReportDemonFight>(
		[](Player &player, const ReportDemonFight &report) { return finishDemonFight(player, report); });
	server.answer<ShareDemon>(
		[](Player &player, const ShareDemon &asked) { return shareDemon(player, asked.demon_id); });
	server.answer<BuyHeroCard>([](Player &player, const BuyHeroCard &) { return buyHeroCard(player); });
	answerAndUpdateDaily<RequestDemonRanking>(server, [](Player &player) {
		const auto hunters = makeDemonHunterRanking(player);
		return DemonRanking{hunters.player_rank, hunters.rank_players};
	});
	server.answer<RequestDemonRankRewards>(
		[](Player &, const RequestDemonRankRewards &) { return DemonRankRewards{makeMeritRankRewards()}; });
	answerAndUpdateDaily<RequestDemonMeritRewards>(
		server, [](Player &player) { return DemonMeritRewards{makeMeritStates(player)}; });
	server.answer<ClaimDemonMeritRewards>(
		[](Player &player, const ClaimDemonMeritRewards &) { return claimMeritRewards(player); });
	server.answer<ClaimDemonReward>(
		[](Player &player, const ClaimDemonReward &asked) { return claimDemonReward(player, asked.demon_id); });
	server.answer<SummonDemon>([](Player &player, const SummonDemon &asked) { return callDemon(player, asked.color); });
	server.answer<RequestActiveDemonCount>([](Player &player, const RequestActiveDemonCount &) {
		const auto &all = the<AllDemons>().demons;
		return ActiveDemonCount{uint8_t(std::ranges::count_if(all, [&](const std::unique_ptr<Demon> &it) {
			return it->info.hp > 0 && it->fleesAt > now() && canSeeDemon(player, *it);
		}))};
	});
	server.answer<SetDemonFightTime>(
		[](Player &player, const SetDemonFightTime &asked) -> std::optional<DemonFightTimeSet> {
			Demon *demon = findDemonById(player.data<Hunter>().demon);
			if(!demon)
				return {};
			const int left = std::min<int>(asked.time, DEMON_FIGHT_SECONDS);
			setDemonFighter(player.server, *demon, &player, left);
			return DemonFightTimeSet{uint8_t(left)};
		});
	answerAndUpdateDaily<RequestYesterdaysDemonRanking>(server, [](Player &player) {
		return YesterdaysDemonRanking{makeMeritRanking(player, the<Days>().dayNumber() - 1)};
	});
});
}

DATA_RANK_DATA makeDemonHunterRanking(Player &player)
{
	const int today = the<Days>().dayNumber();
	return {.player_rank = meritRank(player, today), .rank_players = makeMeritRanking(player, today)};
}

void discoverDemon(Player &player, int color)
{
	const Demon &demon = createDemon(player, color);
	player.push(DemonFound{demon.info.demon_id});
	player.push(DemonState{makeDemonInfo(player, demon)});
}

void findDemonByChance(Player &player)
{
	constexpr int ODDS = 10, OF_COLORS = 100, RARER_THAN[] = {50, 80, 95, 100};
	const OpenFunctionRow *opens = table<OpenFunctionCfg>().get(FunctionIDS::Demon);
	if(!opens || player.role.ga.lv < opens->open_lv || the<GameRandom>().fromOneTo(ODDS) != 1)
		return;
	const int luck = the<GameRandom>().fromOneTo(OF_COLORS);
	discoverDemon(player, std::ranges::lower_bound(RARER_THAN, luck) - RARER_THAN + 1);
}

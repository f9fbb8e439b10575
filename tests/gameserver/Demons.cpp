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
constexpr int STAYS = 3 * 3600, FIGHT = 60, LOADING = 60, LATE = 10; // seconds
constexpr int MOST_CARDS = 12, CARD_COMES = 3600, CARD_PRICE = 10, CARDS_A_DAY = 10;
constexpr int PURPLE = 3, GOLDEN = 4, PRICES[] = {50, 120}, MOST_OWN = 4, CALLS_A_DAY = 10;

enum NoFight : uint8_t { NO_CARDS = 1, SLAIN, FLED, BUSY, UNKNOWN };
enum NoCard : uint8_t { NO_GOLD = 1, ENOUGH_TODAY, FULL };
enum NoCall : uint8_t { CANT_PAY = 1, OTHERS_FIRST, CALLED_OUT, WRONG = 5 };
enum NoPrize : uint8_t { STILL_ALIVE = 1, HAS_IT, GONE = 4 };
enum PrizeState : uint8_t { none, waits, taken };
enum MeritState : uint8_t { EARLY = 1, READY, TAKEN };

struct Demon {
	DATA_DEMON_INFO its;
	double flees = 0, fightEnds = 0; // on the wall clock
	bool stopped = false; // the fighter was told that the time is over
};
struct Lair {
	std::vector<std::unique_ptr<Demon>> demons;
	int64_t last = 13200000;
};
struct Hunter {
	int cards = MOST_CARDS;
	double nextCard = 0;
	int key = 0; // key of the current fight; the demon is below
	ObjId demon;
	std::map<int, int> merits; // points by day
	int paidOn = 0;
};
struct HuntToday {
	int bought = 0, called = 0, slain = 0;
	std::set<int> taken; // ids of the claimed merit rewards
	bool heardOfOne = false;
};

bool isFriend(Player &player, ObjId of)
{
	return friendsOf(player).contains(of);
}

bool sees(Player &player, const Demon &demon)
{
	const auto &owner = demon.its.player_id;
	return owner == player.id || (demon.its.is_shared && isFriend(player, owner));
}

bool isThere(const Demon &demon)
{
	return demon.its.hp > 0 ? demon.flees > now() : demon.its.reward_state == waits;
}

DATA_DEMON_INFO record(const Player &player, const Demon &demon)
{
	DATA_DEMON_INFO told = demon.its;
	if(told.player_id != player.id)
		told.reward_state = none; // the reward is for the player who found the demon
	told.left_time = told.hp > 0 ? secondsUntil(demon.flees) : 0;
	told.fight_left_time = told.cur_fighter_id ? secondsUntil(demon.fightEnds) : 0;
	return told;
}

Demon *find(ObjId id)
{
	for(auto &it : the<Lair>().demons)
		if(it->its.demon_id == id)
			return it.get();
	return nullptr;
}

void tellAll(GameServer &server, const Demon &demon)
{
	for(auto &player : server.players())
		if(sees(*player, demon))
			player->push(SCMD13322{record(*player, demon)});
}

void engage(GameServer &server, Demon &demon, const Player *who, double seconds = 0)
{
	demon.its.cur_fighter_id = who ? who->id : ObjId();
	demon.its.cur_fighter_name = who ? who->role.ga.name : "";
	demon.fightEnds = now() + seconds;
	demon.stopped = false;
	for(auto &player : server.players())
		if(sees(*player, demon))
			player->push(SCMD13337{demon.its.demon_id, demon.its.cur_fighter_id, demon.its.cur_fighter_name,
								   uint8_t(std::min(seconds, double(FIGHT)))});
}

// There are two demons of each colour. Players with a high level meet the stronger one.
Demon &appear(const Player &owner, int color)
{
	constexpr int PER_KIND = 4, STRONG = 20;
	// The life of each colour, in hits of a hero. A hero lands about thirty hits per minute.
	constexpr double LASTS[] = {25, 50, 100, 180};
	const DemonRow &row = *table<DemonCfg>().get(color + (owner.role.ga.lv >= STRONG ? PER_KIND : 0));
	const int level = std::max(owner.role.ga.lv, table<MonsterCfg>().get(row.monster_id)->lvl);
	const int64_t life = heroAtLevel(level).total_attack * LASTS[color - 1];
	auto &lair = the<Lair>();
	auto &demon = *lair.demons.emplace_back(std::make_unique<Demon>());
	demon.its = {.demon_id = ObjId(++lair.last),
				 .demon_base_id = row.id,
				 .player_id = owner.id,
				 .player_name = owner.role.ga.name,
				 .hp = life,
				 .hp_lim = life,
				 .is_new = 1};
	demon.flees = now() + STAYS;
	return demon;
}

// ---------------------------------------------------------------- the fight

DATA_SCENE_MON asMonster(const Demon &demon, int level)
{
	constexpr double BLOW = 0.05; // part of a hero's life that a hit of the demon takes
	const int monster = table<DemonCfg>().get(demon.its.demon_base_id)->monster_id;
	const BattleAttr hero = heroAtLevel(std::max(level, table<MonsterCfg>().get(monster)->lvl));
	DATA_BATTLE_ATTR strength;
	setStrength(strength, hero);
	strength.hp = demon.its.hp;
	strength.hpLim = demon.its.hp_lim;
	strength.total_attack = strength.ext_attack = hero.total_defence + hero.hp * BLOW;
	return {.instance_id = IN_SCENE, .mid = monster, .x = DEMON_X, .y = DEMON_Y, .battle_attr = strength};
}

uint8_t refuses(Player &player, const Demon *demon, const CCMD13323 &asked)
{
	if(!demon || !sees(player, *demon) || asked.type < 1 || asked.type > 3)
		return UNKNOWN;
	if(demon->its.hp <= 0 || demon->flees <= now())
		return demon->its.hp <= 0 ? SLAIN : FLED;
	if(demon->its.cur_fighter_id)
		return BUSY;
	const int lacks = std::max(0, asked.type - player.its<Hunter>().cards);
	return lacks && !(asked.auto_buy && pay(player, RewardType::eGold, lacks * CARD_PRICE)) ? NO_CARDS : 0;
}

void fight(Player &player, const CCMD13323 &asked)
{
	auto &his = player.its<Hunter>();
	Demon *demon = find(asked.demon_id);
	if(const uint8_t why = refuses(player, demon, asked))
		return player.push(SCMD13323{.ret = why});
	if(his.cards >= MOST_CARDS)
		his.nextCard = now() + CARD_COMES;
	his.cards = std::max(0, his.cards - asked.type);
	his.demon = asked.demon_id;
	demon->its.is_new = 0;
	engage(player.server, *demon, &player, FIGHT + LOADING);
	everydayTaskDone(player, FunctionIDS::Demon);
	player.push(SCMD13323{.cipher_key = ++his.key, .power_times = asked.type, .hero_card_num = his.cards});
	enterScene(player, SCENE, BORN_X, BORN_Y, {asMonster(*demon, player.role.ga.lv)});
}

// Merit for a fight: a few fixed points, and more for the share of the demon's life that the player took.
int worth(const Demon &demon, int64_t harm)
{
	constexpr int WHOLE[] = {100, 200, 400, 800}, FOR_COMING = 10;
	const int color = table<DemonCfg>().get(demon.its.demon_base_id)->color;
	return FOR_COMING + WHOLE[color - 1] * harm / demon.its.hp_lim;
}

// If the client reports the same fight twice, the second report has key 0 and gets no reply.
std::optional<SCMD13324> settle(Player &player, const CCMD13324 &told)
{
	auto &his = player.its<Hunter>();
	Demon *demon = find(std::exchange(his.demon, {}));
	if(!demon || told.cipher_key != his.key)
		return told.cipher_key ? std::optional(SCMD13324{.ret = 1}) : std::nullopt;
	const int64_t harm = demon->its.hp - std::clamp<int64_t>(told.hp, 0, demon->its.hp);
	demon->its.hp -= harm;
	const int merit = worth(*demon, harm);
	his.merits[the<Days>().today()] += merit;
	if(demon->its.hp == 0) {
		demon->its.reward_state = waits;
		player.today<HuntToday>().slain++;
	}
	engage(player.server, *demon, nullptr);
	tellAll(player.server, *demon);
	return SCMD13324{.demon_id = demon->its.demon_id,
					 .owner_id = demon->its.player_id,
					 .demon_base_id = demon->its.demon_base_id,
					 .demon_hp = demon->its.hp,
					 .demon_hpLim = demon->its.hp_lim,
					 .harm = int(harm),
					 .contribution = merit,
					 .is_shared = demon->its.is_shared};
}

// ---------------------------------------------------------------- friends

SCMD13325 share(Player &player, ObjId id)
{
	Demon *demon = find(id);
	if(!demon || demon->its.player_id != player.id || demon->its.hp <= 0 || demon->its.is_shared)
		return {1};
	demon->its.is_shared = 1;
	tellAll(player.server, *demon);
	for(auto &it : company(player.server))
		if(isFriend(player, it->id)) {
			engage(player.server, *demon, it.get(), FIGHT); // a bot fights it at once
			break;
		}
	return {};
}

// Once a day a friend who is a bot shares a wounded demon.
void hearOfOne(Player &player)
{
	if(std::exchange(player.today<HuntToday>().heardOfOne, true))
		return;
	for(auto &it : company(player.server))
		if(isFriend(player, it->id)) {
			Demon &demon = appear(*it, 2);
			demon.its.is_shared = 1;
			demon.its.hp = demon.its.hp_lim * 7 / 10;
			return tellAll(player.server, demon);
		}
}

void goOn(GameServer &server, Demon &demon)
{
	constexpr int PART = 12; // a bot takes one twelfth of the demon's life
	if(!demon.its.cur_fighter_id || demon.fightEnds > now())
		return;
	const auto all = server.players();
	const auto fighter = std::ranges::find_if(all, [&](auto &it) { return it->id == demon.its.cur_fighter_id; });
	if(fighter == all.end()) {
		const auto helpers = company(server);
		if(std::ranges::find(helpers, demon.its.cur_fighter_id, &Player::id) != helpers.end())
			demon.its.hp -= std::min(demon.its.hp - 1, demon.its.hp_lim / PART);
		engage(server, demon, nullptr);
		tellAll(server, demon);
	} else if(!std::exchange(demon.stopped, true))
		(*fighter)->push(SCMD13330{});
	else if(demon.fightEnds + LATE < now())
		engage(server, demon, nullptr);
}

// ---------------------------------------------------------------- merit

int meritOf(Player &player, int day)
{
	const auto &merits = player.its<Hunter>().merits;
	const auto it = merits.find(day);
	return it == merits.end() ? 0 : it->second;
}

int usualMerit(const Player &player, int day) // a bot's merit
{
	constexpr int LEAST = 8, SPREAD = 24;
	return player.role.ga.lv * (LEAST + (player.id.low() * 7 + day * 5) % SPREAD);
}

std::vector<DATA_RANK_PLAYER> ranking(Player &player, int day)
{
	std::vector<DATA_RANK_PLAYER> all;
	const auto add = [&](const Player &who, int merit) {
		const auto &role = who.role.ga;
		if(merit > 0)
			all.push_back({.player_id = who.id,
						   .name = role.name,
						   .career = role.career,
						   .gender = role.gender,
						   .level = int16_t(role.lv),
						   .power = who.role.ba.power,
						   .contribution = merit});
	};
	for(auto &it : company(player.server))
		add(*it, usualMerit(*it, day));
	for(auto &it : whoPlay(player.server))
		add(*it, meritOf(*it, day));
	std::ranges::stable_sort(all, std::greater(), &DATA_RANK_PLAYER::contribution);
	for(size_t i = 0; i < all.size(); i++)
		all[i].rank = i + 1;
	return all;
}

int rankOf(Player &player, int day)
{
	for(auto &it : ranking(player, day))
		if(it.player_id == player.id)
			return it.rank;
	return 0;
}

std::vector<DATA_DEMON_RANK_REWARD> rankRewards()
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

void payForYesterday(Player &player)
{
	auto &his = player.its<Hunter>();
	const int today = the<Days>().today();
	if(std::exchange(his.paidOn, today) == today)
		return;
	const int rank = rankOf(player, today - 1);
	for(auto &row : rankRewards())
		if(rank >= row.start_rank && rank <= row.end_rank) {
			SCMD13303 mail{.sender_name = "system",
						   .title = "伏魔榜",
						   .content = "昨日伏魔榜第" + std::to_string(rank) + "名，赏格在此。",
						   .attachment = row.rewards};
			mail.attachment.insert(mail.attachment.end(), row.ext_rewards.begin(), row.ext_rewards.end());
			putIntoMailBox(player, mail);
		}
}

std::vector<DATA_DEMON_CONTRIBUTION_REWARD_STATE> meritStates(Player &player)
{
	table<DemonCfg>();
	std::vector<DATA_DEMON_CONTRIBUTION_REWARD_STATE> states;
	const int merit = meritOf(player, the<Days>().today());
	for(auto &[id, row] : table<DemonCfg>().get_contribution_rewards())
		states.push_back({uint8_t(id), player.today<HuntToday>().taken.contains(id) ? TAKEN
									   : merit >= row.contribution					? READY
																					: EARLY});
	return states;
}

SCMD13334 takeMerits(Player &player)
{
	SCMD13334 reply{.ret = 2};
	for(auto &it : meritStates(player))
		if(it.state == READY) {
			const auto &row = table<DemonCfg>().get_contribution_rewards().at(it.id);
			for(auto &item : rewardsOf(row.rewards, player.role.ga.career))
				reply.rewards.push_back(item);
			player.today<HuntToday>().taken.insert(it.id);
			reply.ret = 0;
		}
	give(player, reply.rewards);
	reply.states = meritStates(player);
	return reply;
}

SCMD13335 takePrize(Player &player, ObjId id)
{
	Demon *demon = find(id);
	if(!demon || demon->its.player_id != player.id || demon->its.hp > 0 || demon->its.reward_state != waits)
		return {uint8_t(!demon ? GONE : demon->its.hp > 0 ? STILL_ALIVE : HAS_IT)};
	demon->its.reward_state = taken;
	const auto prize = rewardsOf(table<DemonCfg>().get(demon->its.demon_base_id)->rewards, player.role.ga.career);
	give(player, prize);
	tellAll(player.server, *demon);
	return {0, prize};
}

// ---------------------------------------------------------------- cards and calls

SCMD13328 buyCard(Player &player)
{
	auto &his = player.its<Hunter>();
	int &bought = player.today<HuntToday>().bought;
	uint8_t why = his.cards >= MOST_CARDS ? FULL : bought >= CARDS_A_DAY ? ENOUGH_TODAY : 0;
	if(!why && !pay(player, RewardType::eGold, CARD_PRICE))
		why = NO_GOLD;
	if(!why) {
		his.cards++;
		bought++;
	}
	return {why, his.cards, bought};
}

SCMD13336 call(Player &player, int color)
{
	int &called = player.today<HuntToday>().called;
	const int alive = std::ranges::count_if(the<Lair>().demons, [&](const std::unique_ptr<Demon> &it) {
		return it->its.player_id == player.id && it->its.hp > 0 && it->flees > now();
	});
	if(color != PURPLE && color != GOLDEN)
		return {WRONG};
	if(alive >= MOST_OWN || called >= CALLS_A_DAY)
		return {uint8_t(alive >= MOST_OWN ? OTHERS_FIRST : CALLED_OUT)};
	if(!pay(player, RewardType::eGold, PRICES[color - PURPLE]))
		return {CANT_PAY};
	called++;
	tellAll(player.server, appear(player, color));
	return {};
}

SCMD13321 hunt(Player &player)
{
	hearOfOne(player);
	const auto &his = player.its<Hunter>();
	const auto &today = player.today<HuntToday>();
	SCMD13321 told{.hero_card_num = his.cards,
				   .hero_card_recover_left_time = his.cards < MOST_CARDS ? secondsUntil(his.nextCard) : 0,
				   .contribution = meritOf(player, the<Days>().today()),
				   .rewards_times = uint8_t(today.taken.size()),
				   .call_times = today.called,
				   .kill_times = today.slain,
				   .hero_card_buy_times = today.bought};
	for(auto &it : the<Lair>().demons)
		if(sees(player, *it) && isThere(*it))
			(it->its.player_id == player.id ? told.my_demon_infos : told.shared_demon_infos)
				.push_back(record(player, *it));
	return told;
}

void cardsComeBack(Player &player)
{
	auto &his = player.its<Hunter>();
	if(his.cards >= MOST_CARDS || his.nextCard > now())
		return;
	his.cards++;
	his.nextCard = now() + CARD_COMES;
	player.push(SCMD13329{his.cards});
}

const Kept hunter("demons", [](Player &player, Chest &archive) {
	auto &hunter = player.its<Hunter>();
	archive(hunter.cards, hunter.nextCard, hunter.merits, hunter.paidOn);
});

const Kept today("demonsToday",
				 keepToday<HuntToday, &HuntToday::bought, &HuntToday::called, &HuntToday::slain, &HuntToday::taken>);

const Feature demons([](GameServer &server) {
	server.greet([](Player &player) { // frees the demon that the player fought when the connection was lost
		for(auto &it : the<Lair>().demons)
			if(it->its.cur_fighter_id == player.id)
				engage(player.server, *it, nullptr);
	});
	server.go([](Player &player) {
		cardsComeBack(player);
		payForYesterday(player);
		for(auto &it : the<Lair>().demons)
			goOn(player.server, *it);
	});
	answerByDay<CCMD13321>(server, hunt);
	server.answer<CCMD13323>([](Player &player, const CCMD13323 &asked) { fight(player, asked); });
	server.answer<CCMD13324>([](Player &player, const CCMD13324 &report) { return settle(player, report); });
	server.answer<CCMD13325>([](Player &player, const CCMD13325 &asked) { return share(player, asked.demon_id); });
	server.answer<CCMD13328>([](Player &player, const CCMD13328 &) { return buyCard(player); });
	answerByDay<CCMD13331>(server, [](Player &player) {
		const auto hunters = huntersToday(player);
		return SCMD13331{hunters.player_rank, hunters.rank_players};
	});
	server.answer<CCMD13332>([](Player &, const CCMD13332 &) { return SCMD13332{rankRewards()}; });
	answerByDay<CCMD13333>(server, [](Player &player) { return SCMD13333{meritStates(player)}; });
	server.answer<CCMD13334>([](Player &player, const CCMD13334 &) { return takeMerits(player); });
	server.answer<CCMD13335>([](Player &player, const CCMD13335 &asked) { return takePrize(player, asked.demon_id); });
	server.answer<CCMD13336>([](Player &player, const CCMD13336 &asked) { return call(player, asked.color); });
	server.answer<CCMD13338>([](Player &player, const CCMD13338 &) {
		const auto &all = the<Lair>().demons;
		return SCMD13338{uint8_t(std::ranges::count_if(all, [&](const std::unique_ptr<Demon> &it) {
			return it->its.hp > 0 && it->flees > now() && sees(player, *it);
		}))};
	});
	server.answer<CCMD13339>([](Player &player, const CCMD13339 &asked) -> std::optional<SCMD13339> {
		Demon *demon = find(player.its<Hunter>().demon);
		if(!demon)
			return {};
		const int left = std::min<int>(asked.time, FIGHT);
		engage(player.server, *demon, &player, left);
		return SCMD13339{uint8_t(left)};
	});
	answerByDay<CCMD13341>(server, [](Player &player) { return SCMD13341{ranking(player, the<Days>().today() - 1)}; });
});
}

DATA_RANK_DATA huntersToday(Player &player)
{
	const int today = the<Days>().today();
	return {.player_rank = rankOf(player, today), .rank_players = ranking(player, today)};
}

void findDemon(Player &player, int color)
{
	const Demon &demon = appear(player, color);
	player.push(SCMD13320{demon.its.demon_id});
	player.push(SCMD13322{record(player, demon)});
}

void searchForDemon(Player &player)
{
	constexpr int ODDS = 10, OF_COLORS = 100, RARER_THAN[] = {50, 80, 95, 100};
	const OpenFunctionRow *opens = table<OpenFunctionCfg>().get(FunctionIDS::Demon);
	if(!opens || player.role.ga.lv < opens->open_lv || the<GameRandom>().fromOneTo(ODDS) != 1)
		return;
	const int luck = the<GameRandom>().fromOneTo(OF_COLORS);
	findDemon(player, std::ranges::lower_bound(RARER_THAN, luck) - RARER_THAN + 1);
}

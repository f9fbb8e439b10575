#include "config/tables/CampWarCfg.h"
#include "core/Enums.h"
#include "gameserver/Company.h"
#include "gameserver/Guilds.h"
#include "gameserver/HeroGrowth.h"
#include "gameserver/Kept.h"
#include "gameserver/NewDay.h"
#include "gameserver/Progress.h"
#include "gameserver/Skills.h"
#include "gameserver/Tasks.h"
#include "gameserver/Town.h"
#include "net/messages/pt_45.h"
#include <cmath>

// The war of the camps: players mine veins, and rob the veins of other players. If no other player is mining, a search
// finds the vein of a bot.
namespace {
constexpr ObjId FIELD{5000008};
// The most veins and cards; seconds until a card recovers, and the price of a card in gold.
constexpr int MOST_VEINS = 2, MOST_CARDS = 10, CARD_COMES = 3600, CARD_PRICE = 10;
// The most helpers; price of the day's first search and its increase with each search, in coins; seconds for an attack.
constexpr int HELPERS = 2, SCOUTS = 2000, DEARER = 500, ATTACK_TIME = 600;
constexpr double SHARE = 0.4; // part of a vein's yield that a robber gets
constexpr int BEHIND = 4; // defenders are this many levels below the player
enum Refusal : uint8_t {
	none,
	DIGS_ALREADY = 1,
	TOO_MANY = 3,
	TAKE_FIRST = 4,
	NO_CARD = 1,
	NO_TARGET = 4,
	SPOILS_WAIT = 5,
	GONE = 6
};

struct Dig {
	double begun = 0, done = 0; // on the wall clock
	std::vector<ObjId> helpers;
	double lost = 0; // the share that robbers took
	bool told = false; // the client knows that the vein is finished
};
struct Target {
	ObjId owner;
	int resource = 0;
	std::vector<ObjId> helpers;
	std::vector<DATA_REWARD_ITEM> holds;
	double begun = 0; // when the owner began to dig; 0 for bots
	double until = 0;
};
struct War {
	std::map<int, Dig> digs;
	std::optional<Target> target;
	int cards = MOST_CARDS, key = 0;
	double nextCard = 0;
	std::vector<DATA_REWARD_ITEM> spoils;
	std::vector<std::pair<double, DATA_DEFENSE_LOG>> attacks; // with the time of each attack
	int unread = 0;
};
struct WarToday {
	int searches = 0, cards = 0;
};

DATA_CAMP_WAR_PLAYER_INFO cardOfHelper(Player &player, ObjId id)
{
	const auto who = playerOf(player.server, id);
	if(!who)
		return {.player_id = id};
	const auto &role = who->role.ga;
	return {.player_id = id,
			.name = role.name,
			.career = role.career,
			.gender = role.gender,
			.level = int16_t(role.lv),
			.power = toPlayerCard(*who).power};
}

std::vector<DATA_REWARD_ITEM> yieldOf(int resource, double seconds, double share)
{
	std::vector<DATA_REWARD_ITEM> items;
	if(const CampWarResourceRow *row = table<CampWarCfg>().get(resource))
		for(auto &item : row->basic_rewards)
			if(const int num = std::floor(item.num * seconds / 3600 * share))
				items.push_back({uint8_t(item.type), num, item.goods_id});
	return items;
}

DATA_CAMP_WAR_EXPLOIT_INFO describe(Player &player, int resource, const Dig &dig)
{
	DATA_CAMP_WAR_EXPLOIT_INFO told{.resource_id = resource,
									.exploit_state = ExploitState::EXPLOIT_STATE_EXPLOITING,
									.exploit_left_time = secondsUntil(dig.done)};
	for(const ObjId helper : dig.helpers)
		told.assistors.push_back(cardOfHelper(player, helper));
	if(!told.exploit_left_time) {
		told.exploit_state = ExploitState::EXPLOIT_STATE_FINISH;
		told.exploit_rewards = yieldOf(resource, dig.done - dig.begun, 1 - dig.lost);
	}
	return told;
}

// Adds one card per hour until the maximum is reached.
void recoverCards(War &his)
{
	while(his.cards < MOST_CARDS && his.nextCard <= now()) {
		his.cards++;
		his.nextCard += CARD_COMES;
	}
}

int untilNextCard(const War &his)
{
	return his.cards < MOST_CARDS ? int(his.nextCard - now()) : 0;
}

void tellOfCards(Player &player)
{
	auto &his = player.its<War>();
	const int before = his.cards;
	recoverCards(his);
	if(his.cards != before)
		player.push(SCMD45117{uint8_t(his.cards), untilNextCard(his)});
}

// A target disappears after some time, but not while the player is attacking it.
void tellOfTarget(Player &player)
{
	auto &his = player.its<War>();
	if(his.key || !his.target || his.target->until > now())
		return;
	his.target.reset();
	player.push(SCMD45121{});
}

int searchCost(Player &player)
{
	return SCOUTS + DEARER * player.today<WarToday>().searches;
}

std::optional<DATA_CAMP_WAR_TARGET_INFO> describe(Player &player, const std::optional<Target> &target)
{
	if(!target || target->until < now())
		return {};
	const auto owner = cardOfHelper(player, target->owner);
	DATA_CAMP_WAR_TARGET_INFO told{.player_id = owner.player_id,
								   .name = owner.name,
								   .career = owner.career,
								   .gender = owner.gender,
								   .level = owner.level,
								   .power = owner.power,
								   .resource_id = target->resource,
								   .target_rewards = target->holds,
								   .attack_left_time = int(target->until - now())};
	for(const ObjId helper : target->helpers)
		told.assistors.push_back(cardOfHelper(player, helper));
	return told;
}

SCMD45100 record(Player &player)
{
	auto &his = player.its<War>();
	recoverCards(his);
	SCMD45100 told{.search_cost = searchCost(player),
				   .target_info = describe(player, his.target),
				   .command_card_num = uint8_t(his.cards),
				   .command_card_recover_left_time = untilNextCard(his),
				   .command_card_buy_times = player.today<WarToday>().cards,
				   .rob_rewards = his.spoils};
	for(auto &[resource, dig] : his.digs)
		told.exploit_data.push_back(describe(player, resource, dig));
	return told;
}

SCMD45101 startMining(Player &player, const CCMD45101 &asked)
{
	auto &digs = player.its<War>().digs;
	const CampWarResourceRow *row = table<CampWarCfg>().get(asked.resource_id);
	const auto before = digs.find(asked.resource_id);
	if(!row || before != digs.end())
		return {.ret = uint8_t(row && before->second.done <= now() ? TAKE_FIRST : DIGS_ALREADY)};
	if(digs.size() == MOST_VEINS)
		return {.ret = TOO_MANY};
	everydayTaskDone(player, FunctionIDS::CampWar);
	const Dig &begun = digs[asked.resource_id] = {now(), now() + row->required_time};
	return {.exploit_info = describe(player, asked.resource_id, begun)};
}

void tellOfYields(Player &player)
{
	for(auto &[resource, dig] : player.its<War>().digs)
		if(dig.done <= now() && !std::exchange(dig.told, true))
			player.push(SCMD45119{resource, describe(player, resource, dig)});
}

uint8_t help(Player &owner, int resource, ObjId helper)
{
	enum : uint8_t { LAPSED = 1, CROWDED };
	const auto it = owner.its<War>().digs.find(resource);
	if(it == owner.its<War>().digs.end())
		return LAPSED;
	auto &helpers = it->second.helpers;
	if(std::ranges::find(helpers, helper) != helpers.end())
		return none;
	if(helpers.size() == HELPERS)
		return CROWDED;
	helpers.push_back(helper);
	owner.push(SCMD45119{resource, describe(owner, resource, it->second)});
	return none;
}

// Invites helpers. Bots help at once, players have to accept.
SCMD45102 invite(Player &player, const CCMD45102 &asked)
{
	for(const ObjId id : asked.players)
		if(const auto friendly = playerOf(player.server, id)) {
			if(isPlayed(*friendly))
				friendly->push(SCMD45103{player.id, player.role.ga.name, asked.resource_id});
			else
				help(player, asked.resource_id, id);
		}
	return {};
}

// Finds another player's vein if possible, otherwise a bot's.
Target find(Player &player)
{
	for(auto &other : player.server.players())
		if(other.get() != &player)
			for(auto &[resource, dig] : other->its<War>().digs)
				if(!dig.lost)
					return {other->id, resource, dig.helpers, yieldOf(resource, dig.done - dig.begun, SHARE),
							dig.begun};
	const auto all = company(player.server);
	const int turn = player.today<WarToday>().searches + int(player.id.low() % 5), resource = 1 + turn % 3;
	Target found{all[turn % all.size()]->id, resource};
	for(int i = 1; i <= turn % (HELPERS + 1); i++)
		found.helpers.push_back(all[(turn + i) % all.size()]->id);
	found.holds = yieldOf(resource, table<CampWarCfg>().get(resource)->required_time, SHARE);
	return found;
}

SCMD45114 search(Player &player, const CCMD45114 &)
{
	auto &his = player.its<War>();
	constexpr uint8_t NO_COINS = 1, SPOILS = 3;
	if(!his.spoils.empty())
		return {.ret = SPOILS, .search_cost = searchCost(player)};
	if(!pay(player, RewardType::eCoin, searchCost(player)))
		return {.ret = NO_COINS, .search_cost = searchCost(player)};
	his.target = find(player);
	his.target->until = now() + ATTACK_TIME;
	player.today<WarToday>().searches++;
	return {.search_cost = searchCost(player), .target_info = describe(player, his.target)};
}

// Null if the owner has emptied the vein meanwhile, or another player has robbed it.
Dig *veinOf(Player &owner, const Target &target)
{
	auto &digs = owner.its<War>().digs;
	const auto it = digs.find(target.resource);
	return it == digs.end() || it->second.begun != target.begun || it->second.lost ? nullptr : &it->second;
}

DATA_CAMP_WAR_DEFENDER_INFO defenderOf(Player &player, ObjId id)
{
	const auto who = playerOf(player.server, id);
	const auto &role = who->role.ga;
	DATA_CAMP_WAR_DEFENDER_INFO told{.defender_id = id,
									 .defender_name = role.name,
									 .defender_career = role.career,
									 .defender_gender = role.gender,
									 .defender_level = int16_t(role.lv),
									 .defender_wing_id = role.wing_id,
									 .defender_skill_infos = skillsOf(*who)};
	setStrength(told.defender_battle_attr, heroAtLevel(std::max(1, player.role.ga.lv - BEHIND)));
	return told;
}

void rob(Player &player, const CCMD45107 &)
{
	auto &his = player.its<War>();
	recoverCards(his);
	const auto refuse = [&](uint8_t why) { player.push(SCMD45107{why}); };
	if(!his.cards)
		return refuse(NO_CARD);
	if(!his.target)
		return refuse(NO_TARGET);
	if(!his.spoils.empty())
		return refuse(SPOILS_WAIT);
	const auto owner = playerOf(player.server, his.target->owner);
	if(his.target->until < now() || (his.target->begun && !veinOf(*owner, *his.target))) {
		his.target.reset();
		return refuse(GONE);
	}
	if(his.cards-- == MOST_CARDS)
		his.nextCard = now() + CARD_COMES;
	his.key = 1 + his.key + int(his.target->owner.low() % 1000);
	player.push(SCMD45107{0, his.key});
	enterScene(player, FIELD);
	SCMD45116 defenders{{defenderOf(player, his.target->owner)}};
	for(const ObjId helper : his.target->helpers)
		defenders.defenders.push_back(defenderOf(player, helper));
	player.push(defenders);
}

SCMD45120 attacksOn(Player &player)
{
	const auto &his = player.its<War>();
	SCMD45120 told{.unread_num = uint8_t(his.unread)};
	for(auto [when, attack] : his.attacks) {
		attack.attack_time = now() - when;
		told.defense_logs.push_back(attack);
	}
	return told;
}

// Tells the owner about the attack and the rest of the yield.
void tellOwner(Player &robber, const Target &target, RobberyResult::Value result)
{
	const auto owner = playerOf(robber.server, target.owner);
	Dig *dig = owner ? veinOf(*owner, target) : nullptr;
	if(!dig) // the vein was emptied or robbed meanwhile, or the owner is a bot
		return;
	auto &war = owner->its<War>();
	DATA_DEFENSE_LOG attack{.id = int(war.attacks.size()) + 1, .result = result, .enemy_name = robber.role.ga.name};
	if(result == RobberyResult::RESULT_WIN) {
		dig->lost = SHARE;
		attack.rob_rewards = target.holds;
		owner->push(SCMD45119{target.resource, describe(*owner, target.resource, *dig)});
	}
	war.attacks.push_back({now(), attack});
	war.unread++;
	owner->push(attacksOn(*owner));
}

std::optional<SCMD45108> settle(Player &player, const CCMD45108 &told)
{
	auto &his = player.its<War>();
	if(!his.key || told.cipher_key != his.key || !his.target)
		return {};
	his.key = 0;
	tellOwner(player, *his.target, told.result);
	if(told.result == RobberyResult::RESULT_WIN)
		his.spoils = his.target->holds;
	return SCMD45108{told.result, his.spoils, uint8_t(his.cards)};
}

SCMD45110 takeYield(Player &player, const CCMD45110 &asked)
{
	auto &digs = player.its<War>().digs;
	const auto it = digs.find(asked.resource_id);
	if(it == digs.end() || it->second.done > now())
		return {.ret = 1};
	const auto rewards = describe(player, asked.resource_id, it->second).exploit_rewards;
	digs.erase(it);
	give(player, rewards);
	return {.resource_id = asked.resource_id, .rewards = rewards};
}

SCMD45111 takeSpoils(Player &player, const CCMD45111 &)
{
	auto &his = player.its<War>();
	if(his.spoils.empty())
		return {.ret = 1};
	const auto rewards = std::exchange(his.spoils, {});
	his.target.reset();
	give(player, rewards);
	return {.rewards = rewards};
}

SCMD45115 buyCard(Player &player, const CCMD45115 &)
{
	constexpr uint8_t NO_GOLD = 1, FULL = 3;
	auto &his = player.its<War>();
	recoverCards(his);
	if(his.cards == MOST_CARDS)
		return {.ret = FULL};
	if(!pay(player, RewardType::eGold, CARD_PRICE))
		return {.ret = NO_GOLD};
	return {.command_card_num = uint8_t(++his.cards), .command_card_buy_times = ++player.today<WarToday>().cards};
}

SCMD45120 readAttackLog(Player &player, const CCMD45120 &)
{
	player.its<War>().unread = 0;
	return attacksOn(player);
}

const Kept veins("veins", [](Player &player, Chest &archive) {
	auto &war = player.its<War>();
	archive.keys(war.digs);
	archive(war.spoils, war.cards, war.nextCard);
	for(auto &[resource, dig] : war.digs) {
		int lost = std::lround(dig.lost * 100);
		archive(dig.begun, dig.done, lost);
		dig.lost = lost / 100.0;
	}
	archive(war.attacks, war.unread);
});

const Kept today("warToday", keepToday<WarToday, &WarToday::searches, &WarToday::cards>);

// Sends the data for badges on the barracks screen, which appear even before the player opens the war's own screen.
void remind(Player &player)
{
	const auto &his = player.its<War>();
	if(!his.digs.empty() || !his.spoils.empty())
		player.push(record(player));
	if(his.unread)
		player.push(attacksOn(player));
}

const Feature campWar([](GameServer &server) {
	server.greet(remind);
	answerByDay<CCMD45100>(server, record);
	server.answer<CCMD45101>(startMining);
	server.answer<CCMD45102>(invite);
	server.answer<CCMD45104>([](Player &player, const CCMD45104 &decision) {
		const auto owner = playerOf(player.server, decision.player_id);
		return SCMD45104{owner && decision.answer == 1 ? help(*owner, decision.resource_id, player.id) : uint8_t{none}};
	});
	server.answer<CCMD45107>(rob);
	server.answer<CCMD45108>(settle);
	server.answer<CCMD45110>(takeYield);
	server.answer<CCMD45111>(takeSpoils);
	server.answer<CCMD45114>(search);
	server.answer<CCMD45115>(buyCard);
	server.answer<CCMD45118>([](Player &player, const CCMD45118 &) {
		SCMD45118 candidates;
		for(const ObjId id : friendsOf(player))
			if(const auto who = playerOf(player.server, id))
				candidates.friends.push_back(toPlayerCard(*who));
		if(const auto guild = Guild::of(player))
			for(auto &member : guild->members)
				if(member.player != &player)
					candidates.guild_members.push_back(toPlayerCard(*member.player));
		return candidates;
	});
	server.answer<CCMD45120>(readAttackLog);
	server.go(tellOfYields);
	server.go(tellOfCards);
	server.go(tellOfTarget);
});
}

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
// CARD_SECONDS is the time until a card recovers. CARD_PRICE is in gold.
constexpr int MOST_VEINS = 2, MOST_CARDS = 10, CARD_SECONDS = 3600, CARD_PRICE = 10;
// A search costs SEARCH_PRICE coins, and PRICE_PER_SEARCH more for each earlier search of the day. ATTACK_TIME is in
// seconds.
constexpr int MAX_HELPERS = 2, SEARCH_PRICE = 2000, PRICE_PER_SEARCH = 500, ATTACK_TIME = 600;
constexpr double ROBBED_SHARE = 0.4; // part of a vein's yield that a robber gets
constexpr int LEVELS_BELOW_PLAYER = 4; // defenders are this many levels below the player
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

struct MinedVein {
	double startTime = 0, endTime = 0; // on the wall clock
	std::vector<ObjId> helpers;
	double robbedShare = 0; // part of the yield that robbers have taken, from 0 to 1
	bool finishReported = false; // the client knows that the vein is finished
};
struct Target {
	ObjId owner;
	int resource = 0;
	std::vector<ObjId> helpers;
	std::vector<DATA_REWARD_ITEM> rewards;
	double miningStart = 0; // when the owner began to dig; 0 for bots
	double expiresAt = 0;
};
struct CampWarState {
	std::map<int, MinedVein> minedVeins;
	std::optional<Target> target;
	int cards = MOST_CARDS, fightKey = 0;
	double nextCardAt = 0;
	std::vector<DATA_REWARD_ITEM> spoils;
	std::vector<std::pair<double, DATA_DEFENSE_LOG>> attacks; // with the time of each attack
	int unreadAttacks = 0;
};
struct WarToday {
	int searches = 0, cards = 0;
};

DATA_CAMP_WAR_PLAYER_INFO makeWarPlayerInfo(Player &player, ObjId id)
{
	const auto helper = findPlayerById(player.server, id);
	if(!helper)
		return {.player_id = id};
	const auto &role = helper->role.ga;
	return {.player_id = id,
			.name = role.name,
			.career = role.career,
			.gender = role.gender,
			.level = int16_t(role.lv),
			.power = toPlayerCard(*helper).power};
}

std::vector<DATA_REWARD_ITEM> calculateMinedYield(int resource, double seconds, double share)
{
	std::vector<DATA_REWARD_ITEM> items;
	if(const CampWarResourceRow *row = table<CampWarCfg>().get(resource))
		for(auto &item : row->basic_rewards)
			if(const int num = std::floor(item.num * seconds / 3600 * share))
				items.push_back({uint8_t(item.type), num, item.goods_id});
	return items;
}

DATA_CAMP_WAR_EXPLOIT_INFO describe(Player &player, int resource, const MinedVein &vein)
{
	DATA_CAMP_WAR_EXPLOIT_INFO info{.resource_id = resource,
									.exploit_state = ExploitState::EXPLOIT_STATE_EXPLOITING,
									.exploit_left_time = secondsUntil(vein.endTime)};
	for(const ObjId helper : vein.helpers)
		info.assistors.push_back(makeWarPlayerInfo(player, helper));
	if(!info.exploit_left_time) {
		info.exploit_state = ExploitState::EXPLOIT_STATE_FINISH;
		info.exploit_rewards = calculateMinedYield(resource, vein.endTime - vein.startTime, 1 - vein.robbedShare);
	}
	return info;
}

// Adds one card per hour until the maximum is reached.
void recoverCards(CampWarState &war)
{
	while(war.cards < MOST_CARDS && war.nextCardAt <= now()) {
		war.cards++;
		war.nextCardAt += CARD_SECONDS;
	}
}

int secondsUntilNextCard(const CampWarState &war)
{
	return war.cards < MOST_CARDS ? int(war.nextCardAt - now()) : 0;
}

void updateCommandCards(Player &player)
{
	auto &war = player.data<CampWarState>();
	const int before = war.cards;
	recoverCards(war);
	if(war.cards != before)
		player.push(CommandCardRegained{uint8_t(war.cards), secondsUntilNextCard(war)});
}

// A target disappears after some time, but not while the player is attacking it.
void removeExpiredTarget(Player &player)
{
	auto &war = player.data<CampWarState>();
	if(war.fightKey || !war.target || war.target->expiresAt > now())
		return;
	war.target.reset();
	player.push(RobberyTargetChanged{});
}

int searchCost(Player &player)
{
	return SEARCH_PRICE + PRICE_PER_SEARCH * player.dailyData<WarToday>().searches;
}

std::optional<DATA_CAMP_WAR_TARGET_INFO> describe(Player &player, const std::optional<Target> &target)
{
	if(!target || target->expiresAt < now())
		return {};
	const auto owner = makeWarPlayerInfo(player, target->owner);
	DATA_CAMP_WAR_TARGET_INFO info{.player_id = owner.player_id,
								   .name = owner.name,
								   .career = owner.career,
								   .gender = owner.gender,
								   .level = owner.level,
								   .power = owner.power,
								   .resource_id = target->resource,
								   .target_rewards = target->rewards,
								   .attack_left_time = int(target->expiresAt - now())};
	for(const ObjId helper : target->helpers)
		info.assistors.push_back(makeWarPlayerInfo(player, helper));
	return info;
}

CampWarOverview makeCampWarState(Player &player)
{
	auto &war = player.data<CampWarState>();
	recoverCards(war);
	CampWarOverview message{.search_cost = searchCost(player),
							.target_info = describe(player, war.target),
							.command_card_num = uint8_t(war.cards),
							.command_card_recover_left_time = secondsUntilNextCard(war),
							.command_card_buy_times = player.dailyData<WarToday>().cards,
							.rob_rewards = war.spoils};
	for(auto &[resource, dig] : war.minedVeins)
		message.exploit_data.push_back(describe(player, resource, dig));
	return message;
}

VeinMiningStarted startMining(Player &player, const StartVeinMining &asked)
{
	auto &digs = player.data<CampWarState>().minedVeins;
	const CampWarResourceRow *row = table<CampWarCfg>().get(asked.resource_id);
	const auto before = digs.find(asked.resource_id);
	if(!row || before != digs.end())
		return {.ret = uint8_t(row && before->second.endTime <= now() ? TAKE_FIRST : DIGS_ALREADY)};
	if(digs.size() == MOST_VEINS)
		return {.ret = TOO_MANY};
	countDailyTaskProgress(player, FunctionIDS::CampWar);
	const MinedVein &begun = digs[asked.resource_id] = {now(), now() + row->required_time};
	return {.exploit_info = describe(player, asked.resource_id, begun)};
}

void reportFinishedVeins(Player &player)
{
	for(auto &[resource, dig] : player.data<CampWarState>().minedVeins)
		if(dig.endTime <= now() && !std::exchange(dig.finishReported, true))
			player.push(VeinMiningChanged{resource, describe(player, resource, dig)});
}

uint8_t addVeinHelper(Player &owner, int resource, ObjId helper)
{
	enum : uint8_t { LAPSED = 1, CROWDED };
	const auto it = owner.data<CampWarState>().minedVeins.find(resource);
	if(it == owner.data<CampWarState>().minedVeins.end())
		return LAPSED;
	auto &helpers = it->second.helpers;
	if(std::ranges::find(helpers, helper) != helpers.end())
		return none;
	if(helpers.size() == MAX_HELPERS)
		return CROWDED;
	helpers.push_back(helper);
	owner.push(VeinMiningChanged{resource, describe(owner, resource, it->second)});
	return none;
}

// Invites helpers. Bots help at once, players have to accept.
VeinHelpersInvited inviteVeinHelpers(Player &player, const InviteVeinHelpers &asked)
{
	for(const ObjId id : asked.players)
		if(const auto friendly = findPlayerById(player.server, id)) {
			if(isHuman(*friendly))
				friendly->push(VeinInvitation{player.id, player.role.ga.name, asked.resource_id});
			else
				addVeinHelper(player, asked.resource_id, id);
		}
	return {};
}

// Finds another player's vein if possible, otherwise a bot's.
Target findVeinToRob(Player &player)
{
	for(auto &other : player.server.onlinePlayers())
		if(other.get() != &player)
			for(auto &[resource, dig] : other->data<CampWarState>().minedVeins)
				if(!dig.robbedShare)
					return {other->id, resource, dig.helpers,
							calculateMinedYield(resource, dig.endTime - dig.startTime, ROBBED_SHARE), dig.startTime};
	const auto all = bots(player.server);
	const int turn = player.dailyData<WarToday>().searches + int(player.id.lower32Bits() % 5), resource = 1 + turn % 3;
	Target found{all[turn % all.size()]->id, resource};
	for(int i = 1; i <= turn % (MAX_HELPERS + 1); i++)
		found.helpers.push_back(all[(turn + i) % all.size()]->id);
	found.rewards = calculateMinedYield(resource, table<CampWarCfg>().get(resource)->required_time, ROBBED_SHARE);
	return found;
}

RobberyTargetFound searchForVein(Player &player, const FindRobberyTarget &)
{
	auto &war = player.data<CampWarState>();
	constexpr uint8_t NO_COINS = 1, SPOILS = 3;
	if(!war.spoils.empty())
		return {.ret = SPOILS, .search_cost = searchCost(player)};
	if(!pay(player, RewardType::eCoin, searchCost(player)))
		return {.ret = NO_COINS, .search_cost = searchCost(player)};
	war.target = findVeinToRob(player);
	war.target->expiresAt = now() + ATTACK_TIME;
	player.dailyData<WarToday>().searches++;
	return {.search_cost = searchCost(player), .target_info = describe(player, war.target)};
}

// Null if the owner has emptied the vein meanwhile, or another player has robbed it.
MinedVein *findTargetVein(Player &owner, const Target &target)
{
	auto &digs = owner.data<CampWarState>().minedVeins;
	const auto it = digs.find(target.resource);
	return it == digs.end() || it->second.startTime != target.miningStart || it->second.robbedShare ? nullptr
																									: &it->second;
}

DATA_CAMP_WAR_DEFENDER_INFO makeVeinDefender(Player &player, ObjId id)
{
	const auto who = findPlayerById(player.server, id);
	const auto &role = who->role.ga;
	DATA_CAMP_WAR_DEFENDER_INFO defender{.defender_id = id,
										 .defender_name = role.name,
										 .defender_career = role.career,
										 .defender_gender = role.gender,
										 .defender_level = int16_t(role.lv),
										 .defender_wing_id = role.wing_id,
										 .defender_skill_infos = skillsOf(*who)};
	fillAttributeRecord(defender.defender_battle_attr,
						heroAttributesAtLevel(std::max(1, player.role.ga.lv - LEVELS_BELOW_PLAYER)));
	return defender;
}

void startRobbery(Player &player, const StartRobbery &)
{
	auto &war = player.data<CampWarState>();
	recoverCards(war);
	const auto refuse = [&](uint8_t why) { player.push(RobberyStarted{why}); };
	if(!war.cards)
		return refuse(NO_CARD);
	if(!war.target)
		return refuse(NO_TARGET);
	if(!war.spoils.empty())
		return refuse(SPOILS_WAIT);
	const auto owner = findPlayerById(player.server, war.target->owner);
	if(war.target->expiresAt < now() || (war.target->miningStart && !findTargetVein(*owner, *war.target))) {
		war.target.reset();
		return refuse(GONE);
	}
	if(war.cards-- == MOST_CARDS)
		war.nextCardAt = now() + CARD_SECONDS;
	war.fightKey = 1 + war.fightKey + int(war.target->owner.lower32Bits() % 1000);
	player.push(RobberyStarted{0, war.fightKey});
	enterScene(player, FIELD);
	RobberyDefenders defenders{{makeVeinDefender(player, war.target->owner)}};
	for(const ObjId helper : war.target->helpers)
		defenders.defenders.push_back(makeVeinDefender(player, helper));
	player.push(defenders);
}

VeinAttackLog makeAttackLog(Player &player)
{
	const auto &war = player.data<CampWarState>();
	VeinAttackLog log{.unread_num = uint8_t(war.unreadAttacks)};
	for(auto [when, attack] : war.attacks) {
		attack.attack_time = now() - when;
		log.defense_logs.push_back(attack);
	}
	return log;
}

// Tells the owner about the attack and, if the robber has won, how much of the yield is left.
void reportRobberyToOwner(Player &robber, const Target &target, RobberyResult::Value result)
{
	const auto owner = findPlayerById(robber.server, target.owner);
	MinedVein *dig = owner ? findTargetVein(*owner, target) : nullptr;
	if(!dig) // the vein was emptied or robbed meanwhile, or the owner is a bot
		return;
	auto &war = owner->data<CampWarState>();
	DATA_DEFENSE_LOG attack{.id = int(war.attacks.size()) + 1, .result = result, .enemy_name = robber.role.ga.name};
	if(result == RobberyResult::RESULT_WIN) {
		dig->robbedShare = ROBBED_SHARE;
		attack.rob_rewards = target.rewards;
		owner->push(VeinMiningChanged{target.resource, describe(*owner, target.resource, *dig)});
	}
	war.attacks.push_back({now(), attack});
	war.unreadAttacks++;
	owner->push(makeAttackLog(*owner));
}

std::optional<RobberyReported> finishRobbery(Player &player, const ReportRobbery &report)
{
	auto &war = player.data<CampWarState>();
	if(!war.fightKey || report.cipher_key != war.fightKey || !war.target)
		return {};
	war.fightKey = 0;
	reportRobberyToOwner(player, *war.target, report.result);
	if(report.result == RobberyResult::RESULT_WIN)
		war.spoils = war.target->rewards;
	return RobberyReported{report.result, war.spoils, uint8_t(war.cards)};
}

VeinYieldClaimed claimYield(Player &player, const ClaimVeinYield &asked)
{
	auto &digs = player.data<CampWarState>().minedVeins;
	const auto it = digs.find(asked.resource_id);
	if(it == digs.end() || it->second.endTime > now())
		return {.ret = 1};
	const auto rewards = describe(player, asked.resource_id, it->second).exploit_rewards;
	digs.erase(it);
	giveRewards(player, rewards);
	return {.resource_id = asked.resource_id, .rewards = rewards};
}

RobberyLootClaimed claimSpoils(Player &player, const ClaimRobberyLoot &)
{
	auto &war = player.data<CampWarState>();
	if(war.spoils.empty())
		return {.ret = 1};
	const auto rewards = std::exchange(war.spoils, {});
	war.target.reset();
	giveRewards(player, rewards);
	return {.rewards = rewards};
}

CommandCardBought buyCommandCard(Player &player, const BuyCommandCard &)
{
	constexpr uint8_t NO_GOLD = 1, FULL = 3;
	auto &war = player.data<CampWarState>();
	recoverCards(war);
	if(war.cards == MOST_CARDS)
		return {.ret = FULL};
	if(!pay(player, RewardType::eGold, CARD_PRICE))
		return {.ret = NO_GOLD};
	return {.command_card_num = uint8_t(++war.cards), .command_card_buy_times = ++player.dailyData<WarToday>().cards};
}

VeinAttackLog readAttackLog(Player &player, const RequestVeinAttackLog &)
{
	player.data<CampWarState>().unreadAttacks = 0;
	return makeAttackLog(player);
}

const Kept veins("veins", [](Player &player, Archive &archive) {
	auto &war = player.data<CampWarState>();
	archive.serializeKeys(war.minedVeins);
	archive(war.spoils, war.cards, war.nextCardAt);
	for(auto &[resource, dig] : war.minedVeins) {
		int lost = std::lround(dig.robbedShare * 100);
		archive(dig.startTime, dig.endTime, lost);
		dig.robbedShare = lost / 100.0;
	}
	archive(war.attacks, war.unreadAttacks);
});

const Kept today("warToday", serializeToday<WarToday, &WarToday::searches, &WarToday::cards>);

// Sends the data for badges on the barracks screen, which appear even before the player opens the war's own screen.
void sendWarBadges(Player &player)
{
	const auto &war = player.data<CampWarState>();
	if(!war.minedVeins.empty() || !war.spoils.empty())
		player.push(makeCampWarState(player));
	if(war.unreadAttacks)
		player.push(makeAttackLog(player));
}

const Feature campWar([](GameServer &server) {
	server.callOnPlayerEntered(sendWarBadges);
	answerAndUpdateDaily<RequestCampWarOverview>(server, makeCampWarState);
	server.answer<StartVeinMining>(startMining);
	server.answer<InviteVeinHelpers>(inviteVeinHelpers);
	server.answer<AnswerVeinInvitation>([](Player &player, const AnswerVeinInvitation &decision) {
		const auto owner = findPlayerById(player.server, decision.player_id);
		return VeinInvitationAnswered{
			owner && decision.answer == 1 ? addVeinHelper(*owner, decision.resource_id, player.id) : uint8_t{none}};
	});
	server.answer<StartRobbery>(startRobbery);
	server.answer<ReportRobbery>(finishRobbery);
	server.answer<ClaimVeinYield>(claimYield);
	server.answer<ClaimRobberyLoot>(claimSpoils);
	server.answer<FindRobberyTarget>(searchForVein);
	server.answer<BuyCommandCard>(buyCommandCard);
	server.answer<RequestVeinHelperCandidates>([](Player &player, const RequestVeinHelperCandidates &) {
		VeinHelperCandidates candidates;
		for(const ObjId id : friendIds(player))
			if(const auto who = findPlayerById(player.server, id))
				candidates.friends.push_back(toPlayerCard(*who));
		if(const auto guild = Guild::of(player))
			for(auto &member : guild->members)
				if(member.player != &player)
					candidates.guild_members.push_back(toPlayerCard(*member.player));
		return candidates;
	});
	server.answer<RequestVeinAttackLog>(readAttackLog);
	server.callOnPlayerTick(reportFinishedVeins);
	server.callOnPlayerTick(updateCommandCards);
	server.callOnPlayerTick(removeExpiredTarget);
});
}

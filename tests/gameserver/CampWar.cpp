/*
 * Lets a player start timed mining on a few resources, claim the yield when the time is over, and
 * rob veins for part of theirs. The lasting state of a player is in CampWarState, the counters of
 * the day are in CampWarToday, and the tick callbacks turn passing time into messages. A robbery
 * runs through a fixed chain: a paid search stores a target, the start spends a card and issues a
 * key, the report must carry that key, and claiming the loot clears the target. Loot that is not
 * claimed blocks both the next search and the next robbery. Between players, a robbery also
 * changes the owner's state, so the owner's vein is looked up again at each step instead of being
 * kept by pointer.
 */
#include "config/tables/CampWarCfg.h"
#include "core/Enums.h"
#include "gameserver/Company.h"
#include "gameserver/Friends.h"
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
constexpr ObjId BATTLEFIELD{5000008};
constexpr int MAX_VEINS = 2, MAX_HELPERS = 2;
// The owner keeps the rest, 0.6 of the yield, because a vein can be robbed only once.
constexpr double ROBBED_SHARE = 0.4; // part of a vein's yield that a robber gets

// A robbery costs a command card.
constexpr int MAX_CARDS = 10, CARD_RECOVERY_SECONDS = 3600, CARD_GOLD = 10;

// In coins. Each earlier search of the day makes the next one more expensive.
constexpr int FIRST_SEARCH_PRICE = 2000, SEARCH_PRICE_INCREASE = 500;
constexpr int TARGET_SECONDS = 600; // how long the player can attack the target of a search

// An entry stays in the player's map after the mining time is over, until the yield is claimed.
// Until then it still occupies one of the MAX_VEINS places.
struct MinedVein {
	double startTime = 0, endTime = 0; // on the wall clock
	std::vector<ObjId> helpers;
	double robbedShare = 0; // part of the yield that robbers have taken, from 0 to 1
	bool finishReported = false; // the client knows that the vein is finished

	bool isFinished() const { return endTime <= now(); }
};
// A snapshot taken by the search. It holds copies and no pointer to the vein, because the owner
// can claim and erase the vein while the target is still stored here.
struct RobberyTarget {
	ObjId owner;
	int resourceId = 0;
	std::vector<ObjId> helpers;
	std::vector<DATA_REWARD_ITEM> rewards;
	double miningStart = 0; // when the owner began to mine the vein; 0 for bots
	double expiryTime = 0;
};
struct CampWarState {
	std::map<int, MinedVein> minedVeins; // by resource
	std::optional<RobberyTarget> target;
	int cards = MAX_CARDS;
	// Has a meaning only while cards are missing. With a full set it may lie in the past, and
	// startRobbery sets it anew when the first card is spent.
	double nextCardTime = 0;
	int fightKey = 0; // the client sends this key back with the result of a robbery; 0 while there is no fight
	std::vector<DATA_REWARD_ITEM> loot; // from robberies, not claimed yet
	std::vector<std::pair<double, DATA_DEFENSE_LOG>> attacks; // with the time of each attack
	int unreadAttacks = 0;
};
struct CampWarToday {
	int searches = 0, boughtCards = 0;
};

// For an unknown player the result contains just the ID, so callers can add it to their lists
// without a check.
DATA_CAMP_WAR_PLAYER_INFO makeWarPlayerInfo(GameServer &server, ObjId playerId)
{
	const auto player = findPlayerById(server, playerId);
	if(!player)
		return {.player_id = playerId};
	const auto &role = player->role.ga;
	return {.player_id = playerId,
			.name = role.name,
			.career = role.career,
			.gender = role.gender,
			.level = int16_t(role.lv),
			.power = toPlayerCard(*player).power};
}

// Used for both sides of a robbery: the owner's call passes what is left, the robber's call passes
// ROBBED_SHARE. An unknown resource yields nothing.
std::vector<DATA_REWARD_ITEM> calculateYield(int resourceId, double seconds, double share)
{
	constexpr double HOUR_SECONDS = 3600;
	const CampWarResourceRow *row = table<CampWarCfg>().get(resourceId);
	if(!row)
		return {};

	std::vector<DATA_REWARD_ITEM> yield;
	for(auto &hourlyReward : row->basic_rewards) {
		// Rounding down happens per reward and per side. With 3 per hour, one hour and a share of
		// 0.4, the robber gets 1 of 1.2 and the owner 1 of 1.8.
		const int count = std::floor(hourlyReward.num * seconds / HOUR_SECONDS * share);
		// Short mining times or small shares can round to 0, and such rewards are left out of the
		// list.
		if(count != 0)
			yield.push_back({uint8_t(hourlyReward.type), count, hourlyReward.goods_id});
	}
	return yield;
}

// ---------------------------------------------------------------- mining veins

DATA_CAMP_WAR_EXPLOIT_INFO makeVeinInfo(GameServer &server, int resourceId, const MinedVein &vein)
{
	DATA_CAMP_WAR_EXPLOIT_INFO info{.resource_id = resourceId,
									.exploit_state = ExploitState::EXPLOIT_STATE_EXPLOITING,
									.exploit_left_time = secondsUntil(vein.endTime)};
	for(const ObjId helperId : vein.helpers)
		info.assistors.push_back(makeWarPlayerInfo(server, helperId));
	// Rewards are filled in only when no time is left. claimYield pays out exactly this list, so
	// the client sees the same numbers that it later receives.
	if(info.exploit_left_time == 0) {
		info.exploit_state = ExploitState::EXPLOIT_STATE_FINISH;
		info.exploit_rewards = calculateYield(resourceId, vein.endTime - vein.startTime, 1 - vein.robbedShare);
	}
	return info;
}

// Refuses an unknown resource with the same code as a vein that is still being mined. The vein on
// the requested resource is checked before the limit, so a player with two veins learns that one
// of them waits to be claimed.
VeinMiningStarted startMining(Player &player, const StartVeinMining &request)
{
	enum Refusal : uint8_t { ALREADY_MINING = 1, TOO_MANY_VEINS = 3, YIELD_NOT_CLAIMED };
	auto &veins = player.data<CampWarState>().minedVeins;
	const CampWarResourceRow *row = table<CampWarCfg>().get(request.resource_id);
	if(!row)
		return {.ret = ALREADY_MINING};
	const auto existingVein = veins.find(request.resource_id);
	if(existingVein != veins.end())
		return {.ret = existingVein->second.isFinished() ? YIELD_NOT_CLAIMED : ALREADY_MINING};
	if(veins.size() == MAX_VEINS)
		return {.ret = TOO_MANY_VEINS};

	// Counted only after all refusals, so that a rejected request does not advance the daily task.
	countDailyTaskProgress(player, FunctionIDS::CampWar);
	MinedVein &vein = veins[request.resource_id];
	vein = {.startTime = now(), .endTime = now() + row->required_time};
	return {.exploit_info = makeVeinInfo(player.server, request.resource_id, vein)};
}

// Runs on each tick. The flag is set before the push, and makes sure that a finished vein is
// announced once and not on every following tick.
void reportFinishedVeins(Player &player)
{
	for(auto &[resourceId, vein] : player.data<CampWarState>().minedVeins) {
		if(!vein.isFinished() || vein.finishReported)
			continue;
		vein.finishReported = true;
		player.push(VeinMiningChanged{resourceId, makeVeinInfo(player.server, resourceId, vein)});
	}
}

VeinYieldClaimed claimYield(Player &player, const ClaimVeinYield &request)
{
	enum Refusal : uint8_t { NO_YIELD = 1 };
	auto &veins = player.data<CampWarState>().minedVeins;
	const auto vein = veins.find(request.resource_id);
	if(vein == veins.end() || !vein->second.isFinished())
		return {.ret = NO_YIELD};
	// The rewards are copied before the entry is erased, because erasing it invalidates the
	// iterator. Erasing before paying means that a repeated request finds no vein, and it frees
	// the place for a new one.
	const auto rewards = makeVeinInfo(player.server, request.resource_id, vein->second).exploit_rewards;
	veins.erase(vein);
	giveRewards(player, rewards);
	return {.resource_id = request.resource_id, .rewards = rewards};
}

// Returns the code of the refusal, or 0.
uint8_t addVeinHelper(Player &owner, int resourceId, ObjId helperId)
{
	enum Refusal : uint8_t { INVITATION_EXPIRED = 1, TOO_MANY_HELPERS };
	auto &veins = owner.data<CampWarState>().minedVeins;
	const auto vein = veins.find(resourceId);
	if(vein == veins.end())
		return INVITATION_EXPIRED;
	auto &helpers = vein->second.helpers;
	// A helper who is already on the list counts as success, so a second acceptance neither takes
	// another place nor gets a refusal, even when the list is full.
	const bool helpsAlready = std::ranges::count(helpers, helperId) > 0;
	if(helpsAlready)
		return 0;
	if(helpers.size() == MAX_HELPERS)
		return TOO_MANY_HELPERS;

	helpers.push_back(helperId);
	// The owner may not be the one who sent the request, so the change is pushed to the owner
	// instead of being returned in a reply.
	owner.push(VeinMiningChanged{resourceId, makeVeinInfo(owner.server, resourceId, vein->second)});
	return 0;
}

// Bots help at once, players have to accept the invitation.
VeinHelpersInvited inviteVeinHelpers(Player &player, const InviteVeinHelpers &request)
{
	for(const ObjId helperId : request.players) {
		const auto helper = findPlayerById(player.server, helperId);
		if(!helper)
			continue;
		if(isHuman(*helper))
			helper->push(VeinInvitation{player.id, player.role.ga.name, request.resource_id});
		else
			addVeinHelper(player, request.resource_id, helperId);
	}
	return {};
}

// The invitation is not stored on the server. Whether it still holds is decided now, by looking
// for the vein of the owner: if it was claimed meanwhile, the answer is INVITATION_EXPIRED.
VeinInvitationAnswered answerVeinInvitation(Player &player, const AnswerVeinInvitation &request)
{
	constexpr uint8_t ACCEPTED = 1;
	const auto owner = findPlayerById(player.server, request.player_id);
	if(!owner || request.answer != ACCEPTED)
		return {};
	return {addVeinHelper(*owner, request.resource_id, player.id)};
}

// The player is left out of the guild list. Somebody who is both a friend and a guild member
// appears in both lists.
VeinHelperCandidates listHelperCandidates(Player &player, const RequestVeinHelperCandidates &)
{
	VeinHelperCandidates reply;
	for(const ObjId friendId : friendIds(player))
		if(const auto friendlyPlayer = findPlayerById(player.server, friendId))
			reply.friends.push_back(toPlayerCard(*friendlyPlayer));

	if(const auto guild = Guild::of(player))
		for(auto &member : guild->members)
			if(member.player != &player)
				reply.guild_members.push_back(toPlayerCard(*member.player));
	return reply;
}

// ---------------------------------------------------------------- command cards

// Adds one card per hour until the maximum is reached.
void recoverCards(CampWarState &war)
{
	// The loop makes up for time in which nobody called it. With 7 cards and a card that was due
	// 5400 seconds ago, it adds two, and the next one is due in 1800 seconds.
	while(war.cards < MAX_CARDS && war.nextCardTime <= now()) {
		war.cards++;
		war.nextCardTime += CARD_RECOVERY_SECONDS;
	}
}

// Call recoverCards first: otherwise the time of the next card can lie in the past and the result
// is negative.
int secondsUntilNextCard(const CampWarState &war)
{
	return war.cards < MAX_CARDS ? int(war.nextCardTime - now()) : 0;
}

// Sends a message only when the number has changed, since this runs on every tick.
void updateCards(Player &player)
{
	auto &war = player.data<CampWarState>();
	const int oldCards = war.cards;
	recoverCards(war);
	if(war.cards != oldCards)
		player.push(CommandCardRegained{uint8_t(war.cards), secondsUntilNextCard(war)});
}

CommandCardBought buyCommandCard(Player &player, const BuyCommandCard &)
{
	enum Refusal : uint8_t { NO_GOLD = 1, HAS_ALL_CARDS = 3 };
	auto &war = player.data<CampWarState>();
	// Brings the number up to date before the comparison, so that nobody pays for a card when the
	// set has become full by waiting.
	recoverCards(war);
	if(war.cards == MAX_CARDS)
		return {.ret = HAS_ALL_CARDS};
	if(!pay(player, RewardType::eGold, CARD_GOLD))
		return {.ret = NO_GOLD};

	// The recovery time stays as it is. If this card completes the set, the old time no longer
	// matters, because startRobbery starts a new hour from a full set.
	war.cards++;
	int &boughtCards = player.dailyData<CampWarToday>().boughtCards;
	boughtCards++;
	return {.command_card_num = uint8_t(war.cards), .command_card_buy_times = boughtCards};
}

// ---------------------------------------------------------------- searching for a vein to rob

int searchPrice(Player &player)
{
	// The first search of a day costs 2000 coins, the second 2500, the third 3000.
	return FIRST_SEARCH_PRICE + SEARCH_PRICE_INCREASE * player.dailyData<CampWarToday>().searches;
}

// Gives an empty result for a missing or expired target, so the overview does not show a target
// that the next tick is about to remove.
std::optional<DATA_CAMP_WAR_TARGET_INFO> makeTargetInfo(GameServer &server, const std::optional<RobberyTarget> &target)
{
	if(!target || target->expiryTime < now())
		return {};
	const auto owner = makeWarPlayerInfo(server, target->owner);
	DATA_CAMP_WAR_TARGET_INFO info{.player_id = owner.player_id,
								   .name = owner.name,
								   .career = owner.career,
								   .gender = owner.gender,
								   .level = owner.level,
								   .power = owner.power,
								   .resource_id = target->resourceId,
								   .target_rewards = target->rewards,
								   .attack_left_time = int(target->expiryTime - now())};
	for(const ObjId helperId : target->helpers)
		info.assistors.push_back(makeWarPlayerInfo(server, helperId));
	return info;
}

// Takes the first vein that has not been robbed, whether it is finished or not. The rewards are
// based on the whole mining time, not on the time that has passed. Nothing is reserved: several
// robbers can hold the same vein as their target, and findTargetVein sorts that out later.
std::optional<RobberyTarget> findVeinOfOtherPlayer(const Player &player)
{
	for(auto &otherPlayer : player.server.onlinePlayers()) {
		if(otherPlayer.get() == &player)
			continue;
		for(auto &[resourceId, vein] : otherPlayer->data<CampWarState>().minedVeins)
			if(vein.robbedShare == 0)
				return RobberyTarget{.owner = otherPlayer->id,
									 .resourceId = resourceId,
									 .helpers = vein.helpers,
									 .rewards = calculateYield(resourceId, vein.endTime - vein.startTime, ROBBED_SHARE),
									 .miningStart = vein.startTime};
	}
	return {};
}

// Each search finds another bot, with zero to two helpers.
RobberyTarget makeVeinOfBot(Player &player)
{
	constexpr int RESOURCES = 3;
	const auto allBots = bots(player.server);
	// The number of searches moves the index on by one each time, and the player's ID shifts the
	// starting point. With 4 earlier searches and a remainder of 3 the index is 7: resource 2, one
	// helper, and the bots at 7 and 8, wrapped around the end of the list.
	const int botIndex = player.dailyData<CampWarToday>().searches + int(player.id.lower32Bits() % 5);
	const int resourceId = 1 + botIndex % RESOURCES;

	// miningStart keeps its default of 0, by which isTargetGone recognizes a bot's vein. There is
	// no MinedVein behind such a target.
	RobberyTarget target{.owner = allBots[botIndex % allBots.size()]->id, .resourceId = resourceId};
	const int helperCount = botIndex % (MAX_HELPERS + 1);
	for(int i = 1; i <= helperCount; i++)
		target.helpers.push_back(allBots[(botIndex + i) % allBots.size()]->id);
	const int miningSeconds = table<CampWarCfg>().get(resourceId)->required_time;
	// The list is worked out as if the bot had mined for the full time that the resource requires.
	target.rewards = calculateYield(resourceId, miningSeconds, ROBBED_SHARE);
	return target;
}

RobberyTargetFound searchForVein(Player &player, const FindRobberyTarget &)
{
	enum Refusal : uint8_t { NO_COINS = 1, LOOT_NOT_CLAIMED = 3 };
	auto &war = player.data<CampWarState>();
	if(!war.loot.empty())
		return {.ret = LOOT_NOT_CLAIMED, .search_cost = searchPrice(player)};
	if(!pay(player, RewardType::eCoin, searchPrice(player)))
		return {.ret = NO_COINS, .search_cost = searchPrice(player)};

	war.target = findVeinOfOtherPlayer(player);
	if(!war.target)
		war.target = makeVeinOfBot(player);
	// Set here for both kinds of target, because neither of the two functions above fills it in.
	war.target->expiryTime = now() + TARGET_SECONDS;
	// Has to come after makeVeinOfBot, which uses the number of earlier searches, and before the
	// reply, whose search_cost is the price of the next search.
	player.dailyData<CampWarToday>().searches++;
	return {.search_cost = searchPrice(player), .target_info = makeTargetInfo(player.server, war.target)};
}

// A target disappears after some time, but not while the player is attacking it.
void removeExpiredTarget(Player &player)
{
	auto &war = player.data<CampWarState>();
	if(war.fightKey || !war.target || war.target->expiryTime > now())
		return;
	war.target.reset();
	player.push(RobberyTargetChanged{});
}

// ---------------------------------------------------------------- robberies

// Null if the owner has emptied the vein meanwhile, or another player has robbed it.
MinedVein *findTargetVein(Player &owner, const RobberyTarget &target)
{
	auto &veins = owner.data<CampWarState>().minedVeins;
	const auto it = veins.find(target.resourceId);
	if(it == veins.end())
		return nullptr;
	MinedVein &vein = it->second;
	// The owner may have claimed the vein and started a new one on the same resource. The start
	// time tells them apart; it was copied unchanged into the target, so an exact comparison
	// works.
	const bool isSameVein = vein.startTime == target.miningStart;
	return isSameVein && vein.robbedShare == 0 ? &vein : nullptr;
}

// Bots have no vein that could be emptied or robbed, so for them only the expiry time counts.
bool isTargetGone(GameServer &server, const RobberyTarget &target)
{
	if(target.expiryTime < now())
		return true;
	const bool belongsToBot = target.miningStart == 0;
	return !belongsToBot && !findTargetVein(*findPlayerById(server, target.owner), target);
}

// Defenders are a little weaker than the robber, whatever their own level is.
DATA_CAMP_WAR_DEFENDER_INFO makeDefender(const Player &robber, ObjId defenderId)
{
	constexpr int LEVELS_BELOW_ROBBER = 4;
	const auto defender = findPlayerById(robber.server, defenderId);
	const auto &role = defender->role.ga;
	DATA_CAMP_WAR_DEFENDER_INFO info{.defender_id = defenderId,
									 .defender_name = role.name,
									 .defender_career = role.career,
									 .defender_gender = role.gender,
									 .defender_level = int16_t(role.lv),
									 .defender_wing_id = role.wing_id,
									 .defender_skill_infos = skillsOf(*defender)};
	// A robber of level 30 meets attributes of level 26. At level 3 the difference would be
	// negative, so level 1 is used. The level shown to the client remains the defender's own.
	const int level = std::max(1, robber.role.ga.lv - LEVELS_BELOW_ROBBER);
	fillAttributeRecord(info.defender_battle_attr, heroAttributesAtLevel(level));
	return info;
}

// Returns the code of the refusal, or 0. A target that is gone is removed.
uint8_t refusalToRob(GameServer &server, CampWarState &war)
{
	enum Refusal : uint8_t { NO_CARDS_LEFT = 1, NO_TARGET = 4, LOOT_NOT_CLAIMED, TARGET_GONE };
	if(war.cards == 0)
		return NO_CARDS_LEFT;
	if(!war.target)
		return NO_TARGET;
	if(!war.loot.empty())
		return LOOT_NOT_CLAIMED;
	// Checked last, because it is the only check that changes the state: the target is dropped,
	// and the player has to search again.
	if(isTargetGone(server, *war.target)) {
		war.target.reset();
		return TARGET_GONE;
	}
	return 0;
}

void startRobbery(Player &player, const StartRobbery &)
{
	auto &war = player.data<CampWarState>();
	recoverCards(war);
	const uint8_t refusal = refusalToRob(player.server, war);
	if(refusal)
		return player.push(RobberyStarted{refusal});

	// The hour starts with the first card missing from a full set. Spending another card later
	// must not restart it, or frequent robberies would keep postponing the recovery.
	if(war.cards == MAX_CARDS)
		war.nextCardTime = now() + CARD_RECOVERY_SECONDS;
	// The card is spent at the start, so a robbery that is lost or broken off costs one too.
	war.cards--;
	// The 1 makes the key change even if the remainder is 0, since a key of 0 means that there is
	// no fight. From 0, an owner whose ID leaves a remainder of 123 gives the key 124.
	war.fightKey += 1 + int(war.target->owner.lower32Bits() % 1000);
	// The client gets the key before it changes the scene, and the defenders come last, after the
	// scene has been entered.
	player.push(RobberyStarted{0, war.fightKey});
	enterScene(player, BATTLEFIELD);

	RobberyDefenders message{{makeDefender(player, war.target->owner)}};
	for(const ObjId helperId : war.target->helpers)
		message.defenders.push_back(makeDefender(player, helperId));
	player.push(message);
}

VeinAttackLog makeAttackLog(Player &player)
{
	const auto &war = player.data<CampWarState>();
	VeinAttackLog log{.unread_num = uint8_t(war.unreadAttacks)};
	for(auto &[time, attack] : war.attacks) {
		log.defense_logs.push_back(attack);
		// The stored attack keeps its absolute time. Only the copy in the message gets the age in
		// seconds, which is therefore current each time the log is sent.
		log.defense_logs.back().attack_time = now() - time;
	}
	return log;
}

// Tells the owner about the attack and, if the robber has won, how much of the yield is left.
void reportRobberyToOwner(Player &robber, const RobberyTarget &target, RobberyResult::Value result)
{
	const auto owner = findPlayerById(robber.server, target.owner);
	MinedVein *vein = owner ? findTargetVein(*owner, target) : nullptr;
	if(!vein) // the vein was emptied or robbed meanwhile, or the owner is a bot
		return;

	auto &war = owner->data<CampWarState>();
	// The log is only ever appended to, so its size plus one gives a new number for each attack.
	DATA_DEFENSE_LOG attack{.id = int(war.attacks.size()) + 1, .result = result, .enemy_name = robber.role.ga.name};
	if(result == RobberyResult::RESULT_WIN) {
		// Marks the vein as robbed, which makes findTargetVein reject it for all other robbers. It
		// has to be set before makeVeinInfo, so that a finished vein is sent with the reduced
		// yield.
		vein->robbedShare = ROBBED_SHARE;
		attack.rob_rewards = target.rewards;
		owner->push(VeinMiningChanged{target.resourceId, makeVeinInfo(owner->server, target.resourceId, *vein)});
	}
	war.attacks.push_back({now(), attack});
	war.unreadAttacks++;
	owner->push(makeAttackLog(*owner));
}

// Ignores a result that the client reports twice.
std::optional<RobberyReported> finishRobbery(Player &player, const ReportRobbery &request)
{
	auto &war = player.data<CampWarState>();
	if(!war.fightKey || request.cipher_key != war.fightKey || !war.target)
		return {};

	// Clearing the key makes a second report fail the check above, and lets removeExpiredTarget
	// work again.
	war.fightKey = 0;
	reportRobberyToOwner(player, *war.target, request.result);
	if(request.result == RobberyResult::RESULT_WIN)
		war.loot = war.target->rewards;
	// After a defeat the loot is empty, as startRobbery demands that no old loot is left. The
	// target remains, so the player can try again with another card until it expires.
	return RobberyReported{request.result, war.loot, uint8_t(war.cards)};
}

RobberyLootClaimed claimLoot(Player &player, const ClaimRobberyLoot &)
{
	enum Refusal : uint8_t { NO_LOOT = 1 };
	auto &war = player.data<CampWarState>();
	if(war.loot.empty())
		return {.ret = NO_LOOT};
	// Empties the stored loot before anything is given, so a repeated claim finds nothing.
	// Dropping the target as well means that the next robbery needs a new search.
	const auto rewards = std::exchange(war.loot, {});
	war.target.reset();
	giveRewards(player, rewards);
	return {.rewards = rewards};
}

// The counter is cleared before the log is built, so the reply already says that nothing is
// unread.
VeinAttackLog readAttackLog(Player &player, const RequestVeinAttackLog &)
{
	player.data<CampWarState>().unreadAttacks = 0;
	return makeAttackLog(player);
}

// ---------------------------------------------------------------- messages

CampWarOverview makeOverview(Player &player)
{
	auto &war = player.data<CampWarState>();
	// Cards are recovered first, so that the number and the remaining time in the message belong
	// together.
	recoverCards(war);
	CampWarOverview message{.search_cost = searchPrice(player),
							.target_info = makeTargetInfo(player.server, war.target),
							.command_card_num = uint8_t(war.cards),
							.command_card_recover_left_time = secondsUntilNextCard(war),
							.command_card_buy_times = player.dailyData<CampWarToday>().boughtCards,
							.rob_rewards = war.loot};
	for(auto &[resourceId, vein] : war.minedVeins)
		message.exploit_data.push_back(makeVeinInfo(player.server, resourceId, vein));
	return message;
}

void onPlayerEntered(Player &player)
{
	auto &war = player.data<CampWarState>();
	war.fightKey = 0; // the player may have lost the connection during a robbery, and is in town now

	// Send the data for badges on the barracks screen, which appear even before the player opens the war's own screen.
	if(!war.minedVeins.empty() || !war.loot.empty())
		player.push(makeOverview(player));
	if(war.unreadAttacks > 0)
		player.push(makeAttackLog(player));
}

// The flag is stored first. When restoring, it decides whether an empty target is created for the
// fields that follow.
void serializeTarget(std::optional<RobberyTarget> &target, Archive &archive)
{
	bool hasTarget = target.has_value();
	archive(hasTarget);
	if(archive.isRestoring() && hasTarget)
		target.emplace();
	if(target)
		archive(target->owner, target->resourceId, target->helpers, target->rewards, target->miningStart,
				target->expiryTime);
}

// The same code saves and restores, so the order of the calls is the format of the archive. The
// keys come first because the loops below need the entries to exist when restoring. finishReported
// is not stored, so a finished vein is announced again after a restore.
const Kept keptVeins("veins", [](Player &player, Archive &archive) {
	auto &war = player.data<CampWarState>();
	archive.serializeKeys(war.minedVeins);
	archive(war.loot, war.cards, war.nextCardTime);
	for(auto &[resourceId, vein] : war.minedVeins) {
		// A share of 0.4 is stored as 40 and becomes 0.4 again. Rounding to the nearest number
		// keeps a tiny error in the product from turning 40 into 39.
		int robbedPercent = std::lround(vein.robbedShare * 100); // archives lose fractions
		archive(vein.startTime, vein.endTime, robbedPercent);
		vein.robbedShare = robbedPercent / 100.0;
	}
	archive(war.attacks, war.unreadAttacks);
	for(auto &[resourceId, vein] : war.minedVeins)
		archive(vein.helpers);
	serializeTarget(war.target, archive);
});

const Kept keptToday("warToday", serializeToday<CampWarToday, &CampWarToday::searches, &CampWarToday::boughtCards>);

// Requests registered with answer get the return value of their function as the reply.
// startRobbery returns nothing and pushes its messages itself, because it needs them in a certain
// order around the change of scene.
const Feature campWar([](GameServer &server) {
	server.callOnPlayerEntered(onPlayerEntered);
	answerAndUpdateDaily<RequestCampWarOverview>(server, makeOverview);
	server.callOnPlayerTick(reportFinishedVeins);
	server.callOnPlayerTick(updateCards);
	server.callOnPlayerTick(removeExpiredTarget);

	server.answer<StartVeinMining>(startMining);
	server.answer<ClaimVeinYield>(claimYield);
	server.answer<RequestVeinHelperCandidates>(listHelperCandidates);
	server.answer<InviteVeinHelpers>(inviteVeinHelpers);
	server.answer<AnswerVeinInvitation>(answerVeinInvitation);

	server.answer<BuyCommandCard>(buyCommandCard);
	server.answer<FindRobberyTarget>(searchForVein);
	server.answer<StartRobbery>(startRobbery);
	server.answer<ReportRobbery>(finishRobbery);
	server.answer<ClaimRobberyLoot>(claimLoot);
	server.answer<RequestVeinAttackLog>(readAttackLog);
});
}

#include "core/Enums.h"
#include "core/WallClock.h"
#include "gameserver/Company.h"
#include "gameserver/HeroGrowth.h"
#include "gameserver/Modes.h"
#include "gameserver/Progress.h"
#include "gameserver/Skills.h"
#include "net/messages/pt_23.h"

// The ring's ladder. Everybody who plays begins at its lower end, below the company.
namespace {
enum Refusal : uint8_t { none, TOO_SOON, NO_TIMES, MOVED, NOT_ENOUGH = 2, NO_COINS = 1 };
constexpr int OFFERED = 3, REST = 300, DEARER = 500, PRICE = 20, CALM = 50; // seconds, coins, gold, gold
constexpr int POINTS_WON = 60, POINTS_LOST = 20;
constexpr int BEHIND = 3; // levels, so that a new player has somebody to beat

struct Ladder {
	std::vector<ObjId> places; // from the first
};

struct Ringside {
	int key = 0; // of the fight that is on, and with whom
	ObjId against;
	double rested = 0; // when he may fight again
	std::vector<DATA_RING_REPORT> reports;
};

struct RingPurchases {
	int refreshes = 0, times = 0;
};

// One ladder a server: it stands with the first of the company.
std::vector<ObjId> &places(Player &player)
{
	const auto all = company(player.server);
	auto &places = all.front()->its<Ladder>().places;
	if(places.empty())
		for(auto &it : all)
			places.push_back(it->id);
	if(std::find(places.begin(), places.end(), player.id) == places.end())
		places.push_back(player.id);
	return places;
}

int rankOf(Player &player, ObjId who)
{
	const auto &all = places(player);
	return std::find(all.begin(), all.end(), who) - all.begin() + 1;
}

// As strong as the player's level allows: the better his place, the more.
DATA_BATTLE_ATTR strengthOf(Player &player, int rank)
{
	DATA_BATTLE_ATTR attr;
	setStrength(attr, heroAtLevel(std::max(1, player.role.ga.lv - std::min(rank, BEHIND))));
	return attr;
}

std::vector<DATA_RING_DEFENDER> defenders(Player &player)
{
	std::vector<DATA_RING_DEFENDER> offered;
	const auto &all = places(player);
	const int mine = rankOf(player, player.id), batches = 1 + player.today<RingPurchases>().refreshes % OFFERED;
	for(int rank = std::max(1, mine - OFFERED * batches); std::ssize(offered) < OFFERED; rank++) {
		if(rank == mine)
			continue;
		const auto it = playerOf(player.server, all[rank - 1]);
		const auto &role = it->role.ga;
		offered.push_back({.rank = rank,
						   .player_id = it->id,
						   .name = role.name,
						   .career = role.career,
						   .gender = role.gender,
						   .level = int16_t(role.lv),
						   .power = strengthOf(player, rank).power,
						   .wing_id = role.wing_id,
						   .shining_weapon = role.shining_weapon});
	}
	return offered;
}

int restOf(const Ringside &his)
{
	return std::max(0.0, his.rested - the<WallClock>().now());
}

SCMD23201 challenge(Player &player, ObjId whom)
{
	auto &his = player.its<Ringside>();
	const auto other = playerOf(player.server, whom);
	if(restOf(his) > 0)
		return {.ret = TOO_SOON};
	if(!player.today<ModeTimes>().left[FunctionIDS::Ring])
		return {.ret = NO_TIMES};
	if(!other || other.get() == &player)
		return {.ret = MOVED};
	his.key = 1 + his.key + int(whom.low() % 1000);
	his.against = whom;
	const auto &role = other->role.ga;
	const int rank = rankOf(player, whom);
	return {.cipher_key = his.key,
			.rank = rank,
			.defender_id = whom,
			.defender_name = role.name,
			.defender_career = role.career,
			.defender_gender = role.gender,
			.defender_level = int16_t(role.lv),
			.defender_wing_id = role.wing_id,
			.defender_shining_weapon_id = role.shining_weapon,
			.defender_battle_attr = strengthOf(player, rank),
			.defender_skill_infos = skillsOf(*other)};
}

std::optional<SCMD23202> settle(Player &player, const CCMD23202 &told)
{
	auto &his = player.its<Ringside>();
	if(!his.key || told.cipher_key != std::exchange(his.key, 0))
		return {};
	const bool won = told.result == 1;
	auto &all = places(player);
	const int before = rankOf(player, player.id), other = rankOf(player, his.against);
	if(won && other < before)
		std::swap(all[before - 1], all[other - 1]);
	const int now = rankOf(player, player.id), points = won ? POINTS_WON : POINTS_LOST;
	player.today<ModeTimes>().left[FunctionIDS::Ring]--;
	*purse(player, RewardType::eArenaPoint) += points;
	his.rested = the<WallClock>().now() + REST;
	his.reports.push_back({.time = int(the<WallClock>().now()),
						   .defender_id = his.against,
						   .defender_name = playerOf(player.server, his.against)->role.ga.name,
						   .fight_flag = 1,
						   .fight_result = uint8_t(won ? 1 : 2),
						   .old_rank = before,
						   .new_rank = now});
	return SCMD23202{.result = uint8_t(won ? 1 : 2),
					 .reward_items = {{RewardType::eArenaPoint, points, 0}},
					 .rank = now,
					 .cd = REST};
}

const Feature ring([](GameServer &server) {
	server.answer<CCMD23200>([](Player &player, const CCMD23200 &) {
		const auto &his = player.its<Ringside>();
		const auto &bought = player.today<RingPurchases>();
		return SCMD23200{.rank = rankOf(player, player.id),
						 .cd = restOf(his),
						 .arena_point = *purse(player, RewardType::eArenaPoint),
						 .remain_fight_times = player.today<ModeTimes>().left[FunctionIDS::Ring],
						 .remain_buy_times = 5 - bought.times,
						 .buy_gold = PRICE,
						 .refresh_defender_times = bought.refreshes,
						 .ring_defenders = defenders(player),
						 .ring_reports = his.reports};
	});
	server.answer<CCMD23201>([](Player &player, const CCMD23201 &asked) { return challenge(player, asked.player_id); });
	server.answer<CCMD23202>([](Player &player, const CCMD23202 &told) { return settle(player, told); });
	server.answer<CCMD23205>([](Player &player, const CCMD23205 &) {
		if(!pay(player, RewardType::eGold, PRICE))
			return SCMD23205{.ret = NOT_ENOUGH};
		player.today<ModeTimes>().left[FunctionIDS::Ring]++;
		return SCMD23205{.remain_buy_times = 5 - ++player.today<RingPurchases>().times, .buy_gold = PRICE};
	});
	server.answer<CCMD23207>([](Player &player, const CCMD23207 &) {
		int &refreshes = player.today<RingPurchases>().refreshes;
		if(!pay(player, RewardType::eCoin, DEARER * (refreshes + 1)))
			return SCMD23207{.ret = NO_COINS};
		refreshes++;
		player.push(SCMD23208{defenders(player)});
		return SCMD23207{.refresh_defender_times = refreshes};
	});
	server.answer<CCMD23209>([](Player &player, const CCMD23209 &) {
		if(!pay(player, RewardType::eGold, CALM))
			return SCMD23209{NOT_ENOUGH};
		player.its<Ringside>().rested = 0;
		return SCMD23209{};
	});
});
}

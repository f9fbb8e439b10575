#include "gameserver/Targets.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/OpenFunctionCfg.h"
#include "config/tables/TargetCfg.h"
#include "core/Enums.h"
#include "gameserver/Company.h"
#include "gameserver/Formations.h"
#include "gameserver/Kept.h"
#include "gameserver/Mounts.h"
#include "gameserver/Progress.h"
#include "gameserver/Skills.h"
#include "gameserver/Tower.h"
#include "gameserver/Wardrobe.h"
#include "gameserver/Welfare.h"

// Growth targets: each kind has several stages. A stage opens when the reward of the previous stage is taken.
namespace {
enum State : uint8_t { open = 1, reached = 2 };
enum Refusal : uint8_t { NOT_REACHED = 1, NO_SUCH = 4 };

struct Stages {
	std::map<int, int> claimedStages; // number of claimed stages, by kind
	int ticks = 0, reportedCount = 0; // reportedCount: number of claimable rewards that the client was last told
};

int colorOf(int goods)
{
	const GoodsRow *row = table<GoodsCfg>().get(goods);
	return row ? row->color : 0;
}

template <class Them, class Value> int countAtLeast(const Them &entries, int least, Value value)
{
	return std::count_if(entries.begin(), entries.end(), [&](auto &it) { return value(it.second) >= least; });
}

int countInlaidStones(const std::map<int, DATA_GOODS_BRIEF> &worn, int minLevel)
{
	int stones = 0;
	for(auto &[part, piece] : worn)
		for(auto &hole : piece.equip_info->hole_infos)
			stones += hole.base_goods_id && jadeLevel(hole.base_goods_id) >= minLevel;
	return stones;
}

int bestSkill(Player &player)
{
	int best = 0;
	for(auto &skill : skillsOf(player))
		best = std::max<int>(best, skill.level);
	return best;
}

bool isReached(Player &player, const TargetRow &target)
{
	const int wanted = target.condition.at(0), quality = target.condition.size() > 1 ? target.condition[1] : 0;
	const auto &clothes = player.data<Wardrobe>();
	const auto &forms = player.data<Formations>().byId;
	const auto step = [](const DATA_GOODS_BRIEF &piece) { return piece.equip_info->strengthen_step; };
	const std::map<std::string, std::function<int()>> progress{
		{"dungeon", [&] { return hasPassedBarrier(player, wanted) * wanted; }},
		{"elite_dungeon", [&] { return hasPassedBarrier(player, wanted) * wanted; }},
		{"team_dungeon", [&] { return hasPassedTeamDungeon(player, wanted) * wanted; }},
		{"skill_lv", [&] { return bestSkill(player); }},
		{"mount_level", [&] { return player.data<Stable>().rank; }},
		{"mount_train_lv", [&] { return player.data<Stable>().trainLevel; }},
		{"mount_strengthen", [&] { return countAtLeast(clothes.mountWorn, wanted, step) * wanted; }},
		{"equip_quality",
		 [&] { return countAtLeast(clothes.worn, quality, [](auto &it) { return colorOf(it.goods_id); }); }},
		{"equip_strengthen", [&] { return countAtLeast(clothes.worn, quality, step); }},
		{"inlay_stone_quality", [&] { return countInlaidStones(clothes.worn, quality); }},
		{"attform_num", [&] { return countAtLeast(forms, 2, [](auto &it) { return it.lv + it.step - 1; }); }},
		{"attform_lv", [&] { return countAtLeast(forms, wanted, [](auto &it) { return it.lv; }) * wanted; }},
		{"attform_lv_num", [&] { return countAtLeast(forms, quality, [](auto &it) { return it.lv; }); }},
		{"add_friends", [&] { return int(friendIds(player).size()); }},
		{"tower", [&] { return player.data<TowerClimb>().highest; }},
	};
	const auto it = progress.find(target.target_type);
	return it != progress.end() && it->second() >= wanted;
}

// The current stage of a kind: the first one whose reward wasn't taken yet. Null after the last stage.
const TargetRow *currentStage(Player &player, int kind)
{
	for(auto &[id, row] : table<TargetCfg>().getTargets())
		if(row.typeNumber() == kind && row.phase == player.data<Stages>().claimedStages[kind] + 1)
			return &row;
	return nullptr;
}

GrowthTargetRewardClaimed claimReward(Player &player, const ClaimGrowthTargetReward &asked)
{
	const TargetRow *stage = currentStage(player, asked.type);
	if(!stage || !isReached(player, *stage))
		return {stage ? NOT_REACHED : NO_SUCH, asked.type};
	player.data<Stages>().claimedStages[asked.type]++;
	const auto rewards = rewardsForCareer(stage->rewards, player.role.ga.career);
	giveRewards(player, rewards);
	return {0, asked.type, uint8_t(stage->phase), rewards};
}

// Updates the badge in town when the number of rewards to claim changes.
void updateTargetBadge(Player &player)
{
	constexpr int OFTEN = 20; // ticks between two checks
	auto &stages = player.data<Stages>();
	if(++stages.ticks % OFTEN)
		return;
	const int waiting = countClaimableTargets(player);
	if(std::exchange(stages.reportedCount, waiting) != waiting)
		sendBadgeCounts(player);
}

const Kept stages("targets", [](Player &player, Archive &chest) { chest(player.data<Stages>().claimedStages); });

const Feature targets([](GameServer &server) {
	server.callOnPlayerTick(updateTargetBadge);
	server.answer<RequestGrowthTargets>([](Player &player, const RequestGrowthTargets &) {
		GrowthTargets told;
		for(auto &[id, row] : table<TargetCfg>().getTargets())
			if(&row == currentStage(player, row.typeNumber()))
				told.targets.push_back(
					{uint8_t(row.typeNumber()), uint8_t(row.phase), isReached(player, row) ? reached : open});
		return told;
	});
	server.answer<ClaimGrowthTargetReward>(claimReward);
});
}

int countClaimableTargets(Player &player)
{
	const OpenFunctionRow *opens = table<OpenFunctionCfg>().get(FunctionIDS::Target);
	if(opens && player.role.ga.lv < opens->open_lv)
		return 0;
	const auto &all = table<TargetCfg>().getTargets();
	return std::count_if(all.begin(), all.end(), [&](auto &it) {
		return &it.second == currentStage(player, it.second.typeNumber()) && isReached(player, it.second);
	});
}

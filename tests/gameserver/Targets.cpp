/*
 * Tracks how far a player has come in each kind of target and hands out the stage rewards. Only
 * the number of claimed stages is stored per kind; whether a stage is reached is worked out from
 * the player's other data each time it is asked, through the TARGET_TYPES table. Listing, claiming
 * and the badge all go through currentStage and isReached, so they agree on what can be claimed. A
 * tick handler recounts the rewards now and then and sends the badges when the count differs.
 */
#include "gameserver/Targets.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/OpenFunctionCfg.h"
#include "config/tables/TargetCfg.h"
#include "core/Enums.h"
#include "gameserver/Formations.h"
#include "gameserver/Friends.h"
#include "gameserver/Kept.h"
#include "gameserver/Mounts.h"
#include "gameserver/Progress.h"
#include "gameserver/Skills.h"
#include "gameserver/Tower.h"
#include "gameserver/Wardrobe.h"
#include "gameserver/Welfare.h"

// Growth targets: each kind has several stages. A stage opens when the reward of the previous stage is taken.
namespace {
enum State : uint8_t { IN_PROGRESS = 1, REACHED };

// Only claimedStages is archived. The other two fields just serve the badge check.
struct Stages {
	std::map<int, int> claimedStages; // number of claimed stages, by kind
	int ticks = 0;
	int reportedCount = 0; // number of claimable rewards that the client was last told
};

// ---------------------------------------------------------------- the player's progress

int countWornItems(Player &player, int minQuality)
{
	// An item without a row in the goods table counts as quality 0, so it passes only if
	// minQuality is 0 or less.
	return std::ranges::count_if(player.data<Wardrobe>().worn, [=](auto &entry) {
		const GoodsRow *row = table<GoodsCfg>().get(entry.second.goods_id);
		return (row ? row->color : 0) >= minQuality;
	});
}

// Takes the map instead of the player because it serves both the hero's equipment and the mount's.
int countStrengthened(const std::map<int, DATA_GOODS_BRIEF> &wornItems, int minStep)
{
	return std::ranges::count_if(wornItems,
								 [=](auto &entry) { return entry.second.equip_info->strengthen_step >= minStep; });
}

// Counts stones, not items: an item with three good enough stones adds 3. A hole whose
// base_goods_id is 0 is skipped before its level is looked up.
int countInlaidStones(Player &player, int minLevel)
{
	int stones = 0;
	for(auto &[part, item] : player.data<Wardrobe>().worn)
		for(auto &hole : item.equip_info->hole_infos)
			if(hole.base_goods_id && jadeLevel(hole.base_goods_id) >= minLevel)
				stones++;
	return stones;
}

int countFormations(Player &player, int minLevel)
{
	return std::ranges::count_if(player.data<Formations>().byId,
								 [=](auto &entry) { return entry.second.lv >= minLevel; });
}

// A formation counts once its level or its step is above 1, so one at level 1 and step 2 counts,
// while one at level 1 and step 1 doesn't.
int countUpgradedFormations(Player &player)
{
	return std::ranges::count_if(player.data<Formations>().byId, [](auto &entry) {
		const DATA_FORM_INFO &formation = entry.second;
		return formation.lv > 1 || formation.step > 1;
	});
}

// Gives 0 for a player without skills, which fails any target that asks for level 1 or more.
int bestSkillLevel(Player &player)
{
	int bestLevel = 0;
	for(auto &skill : skillsOf(player))
		bestLevel = std::max<int>(bestLevel, skill.level);
	return bestLevel;
}

// For each type of target: whether the player has reached it. The numbers are the condition in the target's row. Only
// some types have a second one.
using IsReached = bool (*)(Player &player, int first, int second);
// The keys have to match target_type in the table exactly. Where a type has two numbers, the first
// is how many are needed and the second the minimum that each must have: for "equip_quality", 6
// and 3 mean six worn items of quality 3 or better.
const std::map<std::string, IsReached> TARGET_TYPES = {
	{"dungeon", [](Player &player, int barrier, int) { return hasPassedBarrier(player, barrier); }},
	{"elite_dungeon", [](Player &player, int barrier, int) { return hasPassedBarrier(player, barrier); }},
	{"team_dungeon", [](Player &player, int barrier, int) { return hasPassedTeamDungeon(player, barrier); }},
	{"skill_lv", [](Player &player, int level, int) { return bestSkillLevel(player) >= level; }},
	{"mount_level", [](Player &player, int rank, int) { return player.data<Stable>().rank >= rank; }},
	{"mount_train_lv", [](Player &player, int level, int) { return player.data<Stable>().trainLevel >= level; }},
	{"mount_strengthen",
	 [](Player &player, int step, int) { return countStrengthened(player.data<Wardrobe>().mountWorn, step) > 0; }},
	{"equip_quality", [](Player &player, int count, int quality) { return countWornItems(player, quality) >= count; }},
	{"equip_strengthen",
	 [](Player &player, int count, int step) {
		 const auto &wornItems = player.data<Wardrobe>().worn;
		 return countStrengthened(wornItems, step) >= count;
	 }},
	{"inlay_stone_quality",
	 [](Player &player, int count, int level) { return countInlaidStones(player, level) >= count; }},
	{"attform_num", [](Player &player, int count, int) { return countUpgradedFormations(player) >= count; }},
	{"attform_lv", [](Player &player, int level, int) { return countFormations(player, level) > 0; }},
	{"attform_lv_num", [](Player &player, int count, int level) { return countFormations(player, level) >= count; }},
	{"add_friends", [](Player &player, int count, int) { return std::ssize(friendIds(player)) >= count; }},
	{"tower", [](Player &player, int floor, int) { return player.data<TowerClimb>().highest >= floor; }},
};

bool isReached(Player &player, const TargetRow &target)
{
	// A target of an unknown type is never reached, so its kind stays at that stage. The condition
	// needs at least one number, as at(0) throws on an empty one; a missing second number becomes
	// 0.
	const auto type = TARGET_TYPES.find(target.target_type);
	if(type == TARGET_TYPES.end())
		return false;
	const auto &condition = target.condition;
	return type->second(player, condition.at(0), condition.size() > 1 ? condition[1] : 0);
}

// ---------------------------------------------------------------- stages

// The current stage of a kind: the first one whose reward wasn't taken yet. Null after the last stage.
const TargetRow *currentStage(Player &player, int kind)
{
	// A kind that isn't in the map yet gets an entry with 0, which makes phase 1 its current
	// stage. After two claims the current phase is 3. This relies on the phases of a kind being
	// numbered from 1 without gaps, because a missing phase ends the kind.
	const int currentPhase = player.data<Stages>().claimedStages[kind] + 1;
	for(auto &[id, row] : table<TargetCfg>().getTargets())
		if(row.typeNumber() == kind && row.phase == currentPhase)
			return &row;
	return nullptr;
}

// The current stages of all kinds.
std::vector<const TargetRow *> currentStages(Player &player)
{
	// Comparing addresses works because currentStage returns a pointer into the same table. Each
	// kind thus appears at most once, in table order, and finished kinds drop out.
	std::vector<const TargetRow *> stages;
	for(auto &[id, row] : table<TargetCfg>().getTargets())
		if(&row == currentStage(player, row.typeNumber()))
			stages.push_back(&row);
	return stages;
}

GrowthTargets listTargets(Player &player, const RequestGrowthTargets &)
{
	GrowthTargets reply;
	for(const TargetRow *stage : currentStages(player)) {
		const State state = isReached(player, *stage) ? REACHED : IN_PROGRESS;
		reply.targets.push_back({uint8_t(stage->typeNumber()), uint8_t(stage->phase), state});
	}
	return reply;
}

GrowthTargetRewardClaimed claimReward(Player &player, const ClaimGrowthTargetReward &request)
{
	enum Refusal : uint8_t { NOT_REACHED = 1, NO_STAGE_LEFT = 4 };
	// The request names only the kind, so the player can't pick a stage: the reward is always that
	// of the first unclaimed one.
	const TargetRow *stage = currentStage(player, request.type);
	if(!stage)
		return {NO_STAGE_LEFT, request.type};
	if(!isReached(player, *stage))
		return {NOT_REACHED, request.type};

	// Moves the kind on to its next stage. The pointer still refers to the stage just claimed, so
	// the rewards and the phase in the reply are taken from that one.
	player.data<Stages>().claimedStages[request.type]++;
	const auto rewards = rewardsForCareer(stage->rewards, player.role.ga.career);
	giveRewards(player, rewards);
	return {0, request.type, uint8_t(stage->phase), rewards};
}

// Updates the badge in town when the number of rewards to claim changes.
void updateTargetBadge(Player &player)
{
	constexpr int TICKS_PER_CHECK = 20;
	auto &stages = player.data<Stages>();
	// The count walks through the whole target table and the player's equipment, so it is made on
	// every 20th tick only.
	stages.ticks++;
	if(stages.ticks % TICKS_PER_CHECK != 0)
		return;

	const int claimableCount = countClaimableTargets(player);
	if(stages.reportedCount == claimableCount)
		return;
	// Stored before sending, so the same count isn't reported again at the next check. Claiming a
	// reward isn't reported from claimReward; the new count is noticed here.
	stages.reportedCount = claimableCount;
	sendBadgeCounts(player);
}

const Kept keptStages("targets",
					  [](Player &player, Archive &archive) { archive(player.data<Stages>().claimedStages); });

const Feature targets([](GameServer &server) {
	server.callOnPlayerTick(updateTargetBadge);
	server.answer<RequestGrowthTargets>(listTargets);
	server.answer<ClaimGrowthTargetReward>(claimReward);
});
}

int countClaimableTargets(Player &player)
{
	// Below the level that opens the function nothing counts as claimable, which keeps the badge
	// away. Without a row for the function there is no level limit.
	const OpenFunctionRow *functionRow = table<OpenFunctionCfg>().get(FunctionIDS::Target);
	if(functionRow && player.role.ga.lv < functionRow->open_lv)
		return 0;
	return std::ranges::count_if(currentStages(player), [&](auto *stage) { return isReached(player, *stage); });
}

#include "config/tables/ActivityCfg.h"
#include "core/Enums.h"
#include "core/Random.h"
#include "gameserver/Activities.h"
#include "gameserver/Progress.h"
#include "gameserver/Town.h"

// The box hunt: the client runs it and reports the number of found boxes; the server decides what is in them.
namespace {
// LEVEL is the hero level that a hunt requires. HUNT_COOLDOWN is in seconds.
constexpr int LEVEL = 30, HUNT_COOLDOWN = 1800;
constexpr ObjId STREET{CHILD_ACTIVITY_SCENE_ID};
enum Refusal : uint8_t { NONE, RESTING, OVER = 3, TOO_WEAK };

uint8_t refusalToHunt(Player &player)
{
	if(!the<ActivityCalendar>().findOpenEvent(ActivityKind::boxHunt))
		return OVER;
	if(player.role.ga.lv < LEVEL)
		return TOO_WEAK;
	return remainingActivityCooldown(player, ActivityKind::boxHunt) > 0 ? RESTING : NONE;
}

void giveBoxContents(Player &player, int big, int small)
{
	constexpr int COINS = 100; // coins in a small box, per hero level
	std::vector<DATA_REWARD_ITEM> found{{RewardType::eCoin, small * COINS * player.role.ga.lv}};
	if(const ChildRewardRow *row = table<ActivityCfg>().getRewards())
		for(auto prizes = rewardsForCareer(row->rewards, player.role.ga.career); big > 0 && !prizes.empty(); big--)
			found.push_back(prizes[the<GameRandom>().fromOneTo(prizes.size()) - 1]);
	giveRewards(player, found);
}

const Feature boxHunt([](GameServer &server) {
	server.answer<EnterBoxHunt>([](Player &player, const EnterBoxHunt &) {
		const uint8_t why = refusalToHunt(player);
		player.push(BoxHuntEntered{why, int(STREET.value())});
		if(why == NONE)
			enterScene(player, STREET);
	});
	server.answer<ReportBoxHunt>([](Player &player, const ReportBoxHunt &report) {
		constexpr int MOST_BIG = 1, MOST_SMALL = 6;
		if(player.scene != STREET || remainingActivityCooldown(player, ActivityKind::boxHunt) > 0)
			return;
		startActivityCooldown(player, ActivityKind::boxHunt, HUNT_COOLDOWN);
		countActivityProgress(player, ActivityKind::boxHunt, report.points);
		giveBoxContents(player, std::clamp<int>(report.box1, 0, MOST_BIG), std::clamp<int>(report.box2, 0, MOST_SMALL));
	});
});
}

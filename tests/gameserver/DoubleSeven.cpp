#include "config/tables/ActivityCfg.h"
#include "gameserver/Activities.h"
#include "gameserver/Bag.h"
#include "gameserver/Kept.h"
#include "gameserver/Mail.h"
#include "gameserver/Progress.h"

// All players bring lanterns for a bridge of magpies. The server adds a lantern every minute.
namespace {
constexpr int LANTERN = 91410004, MINUTE = 60;
enum Refusal : uint8_t { NO_LANTERN = 1, OVER = 3 };

struct Bridge { // shared by all players
	int brought = 0;
	double startTime = the<WallClock>().now();
	int lanterns() const { return 1480 + brought + (the<WallClock>().now() - startTime) / MINUTE; }
};
struct PlayerLanterns {
	int lanterns = 0;
	int lastBridgeCount = 0; // number of lanterns on the bridge at the last check for a reward
};

// Each time the bridge is complete, every player gets a reward.
void rewardCompleteBridge(Player &player)
{
	const int now = the<Bridge>().lanterns(),
			  before = std::exchange(player.data<PlayerLanterns>().lastBridgeCount, now);
	if(!before || before == now)
		return;
	const auto *event = the<ActivityCalendar>().findOpenEvent(ActivityKind::magpieBridge);
	if(!event)
		return;
	const ActivityStep town = parseActivitySteps(*event->row, player.role.ga.career).back();
	if(now / town.level > before / town.level)
		putIntoMailBox(player, {.sender_name = "system",
								.title = table<ActivityCfg>().getTemplatesByID(ActivityKind::magpieBridge)->title,
								.content = "鹊桥搭成了。人人有份。",
								.attachment = town.rewards});
}

const Kept brought("lanterns",
				   [](Player &player, Archive &archive) { archive(player.data<PlayerLanterns>().lanterns); });

const Feature doubleSeven([](GameServer &server) {
	server.callOnPlayerTick(rewardCompleteBridge);
	server.answer<RequestDoubleSevenState>([](Player &player, const RequestDoubleSevenState &) {
		DoubleSevenState drive{.player_submit = player.data<PlayerLanterns>().lanterns,
							   .all_submit = the<Bridge>().lanterns()};
		const auto *event = the<ActivityCalendar>().findOpenEvent(ActivityKind::magpieBridge);
		if(!event)
			return drive;
		// The first step is for the player's own lanterns, the last for those of all players.
		const auto steps = parseActivitySteps(*event->row, player.role.ga.career);
		drive.player_req = steps.front().level;
		drive.player_rewards = steps.front().rewards;
		drive.all_req = steps.back().level;
		drive.all_rewards = steps.back().rewards;
		return drive;
	});
	server.answer<SubmitLantern>([](Player &player, const SubmitLantern &) {
		const auto *event = the<ActivityCalendar>().findOpenEvent(ActivityKind::magpieBridge);
		if(!event || !takeFromBag(player, LANTERN, 1))
			return LanternSubmitted{event ? NO_LANTERN : OVER};
		const auto steps = parseActivitySteps(*event->row, player.role.ga.career);
		the<Bridge>().brought++;
		countActivityProgress(player, ActivityKind::lanterns);
		if(++player.data<PlayerLanterns>().lanterns == steps.front().level)
			giveRewards(player, steps.front().rewards);
		return LanternSubmitted{0, player.data<PlayerLanterns>().lanterns, the<Bridge>().lanterns()};
	});
});
}

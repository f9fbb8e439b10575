#include "config/tables/ActivityCfg.h"
#include "gameserver/Activities.h"
#include "gameserver/Bag.h"
#include "gameserver/Kept.h"
#include "gameserver/Mail.h"
#include "gameserver/Progress.h"

// All players bring lanterns for a bridge of magpies. The server adds a lantern every minute.
namespace {
struct Bridge { // shared by all players
	int broughtLanterns = 0;
	double startTime = the<WallClock>().now();

	int countLanterns() const
	{
		constexpr int FIRST_LANTERNS = 1480, SECONDS_PER_LANTERN = 60;
		return FIRST_LANTERNS + broughtLanterns + (the<WallClock>().now() - startTime) / SECONDS_PER_LANTERN;
	}
};
struct PlayerLanterns {
	int broughtLanterns = 0; // in the current event
	// The last check for a reward: the number of lanterns on the bridge, and which event was open, 0 for none.
	int lastBridgeCount = 0, lastEventSuite = 0;
};

// What the event asks for: the first step is for the player's own lanterns, the last for those of all players.
struct BridgeGoals {
	ActivityStep player, everybody;
};

std::optional<BridgeGoals> findBridgeGoals(const Player &player) // empty if the event isn't open
{
	const auto *event = the<ActivityCalendar>().findOpenEvent(ActivityKind::magpieBridge);
	if(!event)
		return {};
	const auto steps = parseActivitySteps(*event->row, player.role.ga.career);
	return BridgeGoals{steps.front(), steps.back()};
}

// Each time the bridge is complete, every player gets a reward. Lanterns that the server adds between two events don't
// count.
void rewardCompleteBridge(Player &player)
{
	auto &lanterns = player.data<PlayerLanterns>();
	const auto *event = the<ActivityCalendar>().findOpenEvent(ActivityKind::magpieBridge);
	const int eventSuite = event ? event->suite->id : 0;
	const bool isSameEvent = eventSuite == lanterns.lastEventSuite;
	const int oldCount = lanterns.lastBridgeCount, newCount = the<Bridge>().countLanterns();
	lanterns.lastEventSuite = eventSuite;
	lanterns.lastBridgeCount = newCount;
	if(event && !isSameEvent)
		lanterns.broughtLanterns = 0;
	if(!event || !isSameEvent || oldCount == newCount)
		return;

	const auto goals = findBridgeGoals(player);
	if(!goals)
		return;
	const int lanternsPerBridge = goals->everybody.level;
	if(newCount / lanternsPerBridge > oldCount / lanternsPerBridge)
		putIntoMailBox(player, {.sender_name = "system",
								.title = table<ActivityCfg>().getTemplatesByID(ActivityKind::magpieBridge)->title,
								.content = "鹊桥搭成了。人人有份。",
								.attachment = goals->everybody.rewards});
}

DoubleSevenState makeBridgeState(Player &player, const RequestDoubleSevenState &)
{
	DoubleSevenState reply{.player_submit = player.data<PlayerLanterns>().broughtLanterns,
						   .all_submit = the<Bridge>().countLanterns()};
	if(const auto goals = findBridgeGoals(player)) {
		reply.player_req = goals->player.level;
		reply.player_rewards = goals->player.rewards;
		reply.all_req = goals->everybody.level;
		reply.all_rewards = goals->everybody.rewards;
	}
	return reply;
}

LanternSubmitted submitLantern(Player &player, const SubmitLantern &)
{
	enum Refusal : uint8_t { NO_LANTERN = 1, EVENT_CLOSED = 3 };
	constexpr int LANTERN = 91410004; // goods id

	const auto goals = findBridgeGoals(player);
	if(!goals)
		return {EVENT_CLOSED};
	if(!takeFromBag(player, LANTERN, 1))
		return {NO_LANTERN};

	the<Bridge>().broughtLanterns++;
	countActivityProgress(player, ActivityKind::lanterns);
	int &broughtLanterns = player.data<PlayerLanterns>().broughtLanterns;
	broughtLanterns++;
	if(broughtLanterns == goals->player.level)
		giveRewards(player, goals->player.rewards);
	return {0, broughtLanterns, the<Bridge>().countLanterns()};
}

const Kept keptLanterns("lanterns", [](Player &player, Archive &archive) {
	auto &lanterns = player.data<PlayerLanterns>();
	auto &bridge = the<Bridge>(); // only roles are saved, so each role contains a copy of the bridge
	archive(lanterns.broughtLanterns, lanterns.lastBridgeCount, bridge.broughtLanterns, bridge.startTime,
			lanterns.lastEventSuite);
});

const Feature doubleSeven([](GameServer &server) {
	server.callOnPlayerTick(rewardCompleteBridge);
	server.answer<RequestDoubleSevenState>(makeBridgeState);
	server.answer<SubmitLantern>(submitLantern);
});
}

#include "config/tables/ActivityCfg.h"
#include "core/Enums.h"
#include "core/Random.h"
#include "gameserver/Activities.h"
#include "gameserver/Progress.h"
#include "gameserver/Town.h"

// The box hunt: the client runs it and reports the number of found boxes; the server decides what is in them.
namespace {
constexpr ObjId STREET{CHILD_ACTIVITY_SCENE_ID};
enum Refusal : uint8_t { NONE, COOLDOWN_NOT_OVER, EVENT_CLOSED = 3, LEVEL_TOO_LOW };

bool isCooldownOver(Player &player)
{
	return remainingActivityCooldown(player, ActivityKind::boxHunt) <= 0;
}

Refusal checkEntry(Player &player)
{
	constexpr int MIN_HERO_LEVEL = 30;
	if(!the<ActivityCalendar>().findOpenEvent(ActivityKind::boxHunt))
		return EVENT_CLOSED;
	if(player.role.ga.lv < MIN_HERO_LEVEL)
		return LEVEL_TOO_LOW;
	return isCooldownOver(player) ? NONE : COOLDOWN_NOT_OVER;
}

// The reply has to arrive before the messages about the new scene, so it is pushed here.
void enterBoxHunt(Player &player, const EnterBoxHunt &)
{
	const Refusal refusal = checkEntry(player);
	player.push(BoxHuntEntered{refusal, int(STREET.value())});
	if(refusal == NONE)
		enterScene(player, STREET);
}

// Small boxes contain coins. Each big box contains one of the event's prizes.
void giveBoxContents(Player &player, int bigBoxes, int smallBoxes)
{
	constexpr int COINS_PER_HERO_LEVEL = 100; // in each small box
	std::vector<DATA_REWARD_ITEM> contents{{RewardType::eCoin, smallBoxes * COINS_PER_HERO_LEVEL * player.role.ga.lv}};

	if(const ChildRewardRow *row = table<ActivityCfg>().getRewards()) {
		const auto prizes = rewardsForCareer(row->rewards, player.role.ga.career);
		for(int i = 0; i < bigBoxes && !prizes.empty(); i++)
			contents.push_back(prizes[the<GameRandom>().fromOneTo(prizes.size()) - 1]);
	}
	giveRewards(player, contents);
}

void finishBoxHunt(Player &player, const ReportBoxHunt &report)
{
	constexpr int MAX_BIG_BOXES = 1, MAX_SMALL_BOXES = 6;
	constexpr int COOLDOWN_SECONDS = 1800;
	if(player.scene != STREET || !isCooldownOver(player))
		return;
	startActivityCooldown(player, ActivityKind::boxHunt, COOLDOWN_SECONDS);
	countActivityProgress(player, ActivityKind::boxHunt, report.points);
	giveBoxContents(player, std::clamp<int>(report.box1, 0, MAX_BIG_BOXES),
					std::clamp<int>(report.box2, 0, MAX_SMALL_BOXES));
}

const Feature boxHunt([](GameServer &server) {
	server.answer<EnterBoxHunt>(enterBoxHunt);
	server.answer<ReportBoxHunt>(finishBoxHunt);
});
}

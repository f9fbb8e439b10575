/*
 * Plays one fight in each of several modes and compares the rewards on the result window with what
 * the player's possessions on the server gained. A table gives the entry window, the result
 * window, the way to start and the labels to read, and a single loop runs them in turn. Each round
 * has to end in town with its window closed, because the next one starts from there.
 */
#include "features/Books.h"
#include "features/GrownTest.h"
#include "features/arena/ArenaUI.h"
#include "features/duel/Duel.h"
#include "features/team3v3/Team3v3Controller.h"
#include "features/team3v3/Team3v3TeamUI.h"
#include "gameserver/Battle.h"
#include "gameserver/Strength.h"
#include "net/messages/pt_24.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/actors/MainRole.h"
#include "ui/ScreenLock.h"
#include "ui/Screens.h"

namespace {
class ResultsTest : public Grown<GameTest> {
protected:
	ResultsTest() : Grown(42) { updateAndSendAttributes(player()); }
	static bool isScreenReady(const char *screen)
	{
		const DialogUI *dialog = the<Screens>().findScreen(screen);
		return dialog && dialog->isBuilt();
	}

	static Duel *duel() { return the<SceneFeatures>().getCurrentBout<Duel>(); }
	static bool isFighting()
	{
		// The battle for flags has no Duel, so outside town a loaded hero and an unlocked screen
		// are enough. In a duel the opponent must be acting too, which also means that endFight
		// may use him without a check.
		if(the<Game>().isTown() || !the<Scene>().hero() || the<ScreenLock>().isLocked())
			return false;
		return !duel() || (duel()->opponent() && duel()->opponent()->isAIActive());
	}

	void endFight()
	{
		if(duel())
			duel()->opponent()->forceDeath();
		else // The battle for flags runs out of time. The red camp wins a tie.
			Battle::of(player())->sendToHost(FinishFlagBattle{});
	}

	void startMatchForGold()
	{
		the<Team3v3Controller>().createTeam(true);
		ASSERT_TRUE(wait([] { return Team3v3TeamUI::getBuiltInstance(); }));
		const auto &team = the<Team3v3Controller>();
		// The match can start only with a full team, so this waits until the third member has
		// joined and is ready.
		ASSERT_TRUE(wait([&] { return team.getMember(3) && team.getMember(3)->ready; }, 20));
		tick(1);
		tap("btnMatch");
	}
};
}

TEST_F(ResultsTest, ShownRewardsMatchWhatThePlayerGets)
{
	setLatency(0); // The battle for flags has to end before a camp scores.
	const struct {
		const char *entry, *result;
		std::function<void()> start;
		std::map<const char *, RewardType::Value> gains; // by the label that shows them
	} modes[] = {
		{"ArenaUI",
		 "ArenaResultUI",
		 [this] { tap(*ArenaUI::getBuiltInstance()->findTutorialTarget("")); },
		 {{"ttfCoin", RewardType::eCoin}, {"ttfVitality", RewardType::eArenaPoint}}},
		{"RingUI", "RingResultUI", [this] { tap("btnChallenge"); }, {{"ttfFightSpirit", RewardType::eArenaPoint}}},
		{"PvpEntry",
		 "PvpResultUI",
		 [this] {
			 tap("btnFactorFive");
			 tap("btnMatch");
		 },
		 {{"ttfTotalSpirit", RewardType::eFightingSpirit}}},
		{"Team3v3Entry", "Team3v3ResultUI", [this] { tap("btnMatch"); }, {{"ttfExperience", RewardType::eExperience}}},
		{"Team3v3Entry", "Team3v3ResultUI", [this] { startMatchForGold(); }, {{"ttfGold", RewardType::eGold}}},
	};
	for(auto &mode : modes) {
		// Two modes share both window names, so the label is what tells them apart in a failure
		// message.
		SCOPED_TRACE(mode.gains.begin()->first);
		the<Screens>().show(mode.entry);
		ASSERT_TRUE(wait([&] { return isScreenReady(mode.entry); }));
		tick(0.5);
		mode.start();
		ASSERT_TRUE(wait(isFighting, 40));
		tick(0.5);
		// Taken after the start, so that a price paid for the fight, such as that for factor five,
		// doesn't reduce the gain.
		const Owned ownedBefore = ownedBy(player());
		endFight();
		ASSERT_TRUE(wait([&] { return isScreenReady(mode.result); }, 30));
		tick(0.5);
		Owned displayedRewards;
		for(auto &[name, type] : mode.gains)
			displayedRewards[{type, 0}] = std::stoi(readLabel(name));
		// Compares the whole difference, so a reward that the player gets but the window doesn't
		// show fails as well.
		EXPECT_EQ(ownedBy(player()) - ownedBefore, displayedRewards);

		tap("btnExit");
		// The entry window comes back by itself after the fight and is closed here for the next
		// mode.
		ASSERT_TRUE(wait([&] { return the<Game>().isTown() && isScreenReady(mode.entry); }, 20));
		the<Screens>().findScreen(mode.entry)->hideDlg();
		tick(0.5);
	}
}

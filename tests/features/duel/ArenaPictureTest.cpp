/*
 * Walks through the arena and ring screens and saves a picture of each at two window sizes. One
 * test follows a real duel from the challenge to the result, waiting for a hero state before each
 * picture; the other fills the player's data and the server's answers first, then opens the
 * screens one by one.
 */
#include "WindowPictureTest.h"
#include "features/GrownTest.h"
#include "features/arena/ArenaDuel.h"
#include "features/arena/ArenaReportUI.h"
#include "features/arena/ArenaResultUI.h"
#include "features/arena/ArenaReward.h"
#include "features/arena/ArenaUI.h"
#include "features/arena/ArenaWorship.h"
#include "features/ring/RingReportUI.h"
#include "features/ring/RingRewardUI.h"
#include "scene/Scene.h"
#include "scene/actors/MainRole.h"

namespace {
class ArenaPictureTest : public Grown<WindowPictureTest> {
protected:
	ArenaPictureTest() : Grown(42, 5000000) {}
	template <class T> void pictureScreen(const char *name)
	{
		T::showDlg();
		// A failed assertion leaves just this helper, so the calling test goes on with its next
		// screen.
		ASSERT_TRUE(wait([] { return T::getBuiltInstance(); }));
		tick(1);
		savePictureWithWidth(name);
		T::closeDlg();
		tick(0.5);
	}
};
}

TEST_P(ArenaPictureTest, FromTheArenaScreenToTheResult)
{
	ArenaUI::showDlg();
	tick(2);
	savePictureWithWidth("arena");

	tap(*ArenaUI::getBuiltInstance()->findTutorialTarget(""));
	ASSERT_TRUE(wait([] { return the<SceneFeatures>().getCurrentBout<ArenaDuel>(); }));
	const auto *duel = the<SceneFeatures>().getCurrentBout<ArenaDuel>();
	// Walking marks the ride in; the later jump marks the leap. The short ticks after these waits
	// let the movement get under way before the picture.
	ASSERT_TRUE(wait([] { return the<Scene>().hero() && the<Scene>().hero()->getState() == ObjState::eWALK; }));
	tick(0.6);
	savePictureWithWidth("arena_ride");

	ASSERT_TRUE(wait([] { return the<Scene>().hero()->getState() == ObjState::eJUMP; }));
	tick(0.2);
	savePictureWithWidth("arena_leap");

	ASSERT_TRUE(wait([&] { return duel->opponent()->isAIActive(); }));
	tick(4);
	savePictureWithWidth("arena_hud");

	// The fight is left to the AI, so the wait has to allow for its whole length.
	ASSERT_TRUE(wait([] { return ArenaResultUI::getBuiltInstance(); }, 300));
	tick(1);
	savePictureWithWidth("arena_result");
}

TEST_P(ArenaPictureTest, ReportsRewardsAndWorship)
{
	ArenaState arena{.rank = 12};
	RingState ring{.rank = 12};
	const char *names[] = {"青衫客", "燕小七", "红缨", "柳三更", "南山樵", "铁衣", "云中雁", "白芷", "阿灯"};
	for(int i = 0; i < 9; i++) {
		// The two flags have different periods, so the rows mix their combinations. For i = 1 they
		// are 2 and 1 and the last numbers 15 and 12; for i = 2 they are 1 and 2 and both numbers
		// are 18.
		const uint8_t mine = 1 + i % 2, won = 1 + i % 3 / 2;
		arena.arena_reports.push_back(
			{i, ObjId(i), names[i], mine, won, 12 + 3 * i, won == 1 ? 9 + 3 * i : 12 + 3 * i});
		if(i < 4)
			ring.ring_reports.push_back({i, ObjId(i), names[i], mine, won, 12 + 3 * i, 12 + 3 * i});
	}

	player().push(arena);
	player().push(ring);
	tick(0.5);
	pictureScreen<ArenaReportUI>("arena_reports");
	pictureScreen<RingReportUI>("ring_reports");
	// The answers must be in place before the reward screens open below.
	server().answer<RequestArenaRankReward>([](Player &, const RequestArenaRankReward &) {
		return ArenaRankReward{12, 1};
	});
	server().answer<RequestRingRankReward>([](Player &, const RequestRingRankReward &) {
		return RingRankReward{12, 2};
	});
	pictureScreen<ArenaReward>("arena_rewards");
	pictureScreen<RingRewardUI>("ring_rewards");
	pictureScreen<ArenaWorship>("worship");
}

INSTANTIATE_TEST_SUITE_P(Windows, ArenaPictureTest, testing::ValuesIn(windowSizes({{1024, 768}, {1422, 640}})));

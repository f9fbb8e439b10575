/*
 * Opens the challenge screens in two window sizes, one narrower and one wider in proportion, and
 * saves a picture of each.
 */
#include "WindowPictureTest.h"
#include "config/tables/TrialBarrierCfg.h"
#include "features/GrownTest.h"
#include "features/parkour/ParkourRetry.h"
#include "features/trial/TrialDungeonUI.h"
#include "ui/Screens.h"
#include "ui/UIMgr.h"

namespace {
class ChallengeScreensPictureTest : public Grown<WindowPictureTest> {
protected:
	ChallengeScreensPictureTest() : Grown(52, 5000000) {}
	void openAndPicture(const char *name, const std::function<void()> &open)
	{
		// The screen before is closed first, so that it doesn't show behind the new one.
		the<UIMgr>().closeAllDlg();
		tick(0.5);
		open();
		tick(2);
		savePictureWithWidth(name);
	}
};
}
INSTANTIATE_TEST_SUITE_P(Windows, ChallengeScreensPictureTest,
						 testing::ValuesIn(windowSizes({{1024, 768}, {1422, 640}})));

TEST_P(ChallengeScreensPictureTest, FitEachWindow)
{
	for(const char *name : {"TrialBarrierUI", "ExpDungeonUI", "ParkourEntrance", "TowerSweepUI", "PlayingMethod"})
		openAndPicture(name, [&] { the<Screens>().show(name); });
	// These two need an argument, a barrier or an offer, so they can't be opened by name like
	// those above.
	openAndPicture("TrialDungeonUI", [] { TrialDungeonUI::showDlg(*the<TrialBarrierCfg>().get_barrier(4)); });
	openAndPicture("ParkourRetry", [] { ParkourRetry::showDlg(ParkourRetry::Offer{[] {}, [] {}, 240}); });
}

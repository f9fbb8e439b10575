/*
 * Checks how experience from training grows, stops at its limit and restarts after a claim.
 * openTraining makes the server report given amounts and opens the screen, which counts on from
 * there.
 */
#include "features/GrownTest.h"
#include "features/training/TrainingController.h"
#include "features/training/TrainingUI.h"

namespace {
// The base is a parameter so that the behaviour tests and the picture test share openTraining.
template <class Test> class Training : public Grown<Test> {
protected:
	void openTraining(int trainedSeconds, int experience)
	{
		// The base depends on Test, so its members need "this->", and "template" makes the
		// compiler read the "<" as the start of arguments.
		this->server().template answer<RequestOfflineTraining>([=](Player &, const RequestOfflineTraining &) {
			return OfflineTraining{trainedSeconds, experience};
		});
		TrainingUI::showDlg();
		EXPECT_TRUE(this->wait([] { return TrainingUI::getBuiltInstance(); }));
	}
};
using TrainingTest = Training<GameTest>;
using TrainingPictureTest = Training<GamePictureTest>;
}

TEST_F(TrainingTest, ExperienceGrowsToALimitAndRestartsWhenClaimed)
{
	setLatency(0); // the test compares times to the second
	const auto &training = the<TrainingController>();
	const int maxSeconds = training.getMaxSec(0);
	const int expPerSecond = training.getExpPerSec(30);
	ASSERT_GT(expPerSecond, 0);

	// Only 2 of the 5 seconds that follow count, as the limit is then reached.
	openTraining(maxSeconds - 2, 500);
	tick(5);
	EXPECT_EQ(readLabel("accExpLabel"), std::to_string(500 + 2 * expPerSecond));
	EXPECT_EQ(readLabel("secPerLable"), "100%");
	EXPECT_EQ(readLabel("accSecondLabel"), readLabel("maxSecondLabel"));

	tap("btnGet");
	tick(1.5);
	EXPECT_EQ(readLabel("accSecondLabel"), "00:00:01");
	EXPECT_EQ(readLabel("accExpLabel"), std::to_string(expPerSecond));
	EXPECT_EQ(training.getMaxSec(99), 0);
	EXPECT_EQ(training.getExpPerSec(999), 0);
}

TEST_F(TrainingTest, TrainingContinuesAfterTakingTheExperience)
{
	auto &training = the<TrainingController>();
	for(int i = 0; i < 2; i++) {
		// The second round shows that training goes on after a claim.
		the<WallClock>().advance(100);
		training.requestTrainingInfo();
		tick(0.2);
		EXPECT_GE(training.trainingInfo().acc_exp, 100);
		training.getExperience();
		tick(0.2);
	}
}

TEST_F(TrainingPictureTest, Training)
{
	openTraining(9000, 27000);
	tick(2);
	savePicture("training");
}

/*
 * Interrupts guides in many ways, by closed screens, dialogs on top, hidden controls, slow or
 * refused replies, a lost connection or a change of scene, and checks that they resume at a
 * sensible step or end. The skill fixture brings its guide to the step that learns the skill and
 * reports through stepAfterInterruption where it goes from there. Other tests interrupt a guide
 * halfway and follow it again, comparing the server's records before and after. The last fixture
 * goes through the table of guides and leaves the final screen of those that qualify.
 */
#include "config/tables/SkillCfg.h"
#include "features/general/GeneralSkillInfoUI.h"
#include "features/guide/GuideSight.h"
#include "features/guide/GuideTest.h"
#include "features/mail/MailUI.h"
#include "features/skill/TalentAndSkillUI.h"
#include "gameserver/Barracks.h"
#include "gameserver/Generals.h"
#include "net/messages/pt_21.h"
#include "net/messages/pt_30.h"
#include "scene/Game.h"
#include "scene/actors/MainRole.h"
#include "ui/AlertManager.h"

// After any interruption the guide continues or ends, so that the player is never stuck.
class GuideInterruptionTest : public GrownGuideTest {};

// ---------------------------------------------------------------- learning a skill

// The finger points at the button that learns the third skill. Nothing else can be tapped.
class GuideInterruptedSkillTest : public GuideInterruptionTest {
protected:
	// The values are the step numbers of the guide: 2, 3, 4 and 5.
	enum Step { OPEN_SKILLS = 2, CHOOSE_SKILL, LEARN, LEAVE };

	// Uses EXPECT, since the fatal assertions of GoogleTest can't be used in a constructor. A test
	// can therefore start even if the guide didn't get to LEARN.
	GuideInterruptedSkillTest()
	{
		guides().showGuide(GUIDE_SKILL);
		for(const int step : {OPEN_SKILLS, CHOOSE_SKILL}) {
			EXPECT_TRUE(waitForStep(step)) << step;
			tapWhereFingerPoints();
		}
		EXPECT_TRUE(waitForStep(LEARN));
	}
	// Where the guide continues; 0 if it has ended.
	int stepAfterInterruption()
	{
		// Long enough for the guide to notice the interruption and to either start again or end.
		tick(4);
		// Gives 0 also if a different guide is running now, so a step of that one can't be
		// mistaken for a step of this guide.
		return runningGuide() == GUIDE_SKILL ? runningStep() : 0;
	}
	static void hideControls(std::initializer_list<const char *> controls)
	{
		for(const char *control : controls)
			TalentAndSkillUI::getBuiltInstance()->node(control).setVisible(false);
	}
};

TEST_F(GuideInterruptedSkillTest, OnlyTheLearnButtonCanBeTapped)
{
	// A single tap could be lost for some other reason, so the exit is tried several times.
	for(int taps = 0; taps < 3; taps++)
		tap("btnExit");
	tick(1);
	EXPECT_TRUE(TalentAndSkillUI::getBuiltInstance());
	EXPECT_TRUE(findVisibleNode("btnSkillActivate"));
}

TEST_F(GuideInterruptedSkillTest, HeroWalksToTheNextTaskAfterTheGuide)
{
	constexpr int TASK = 43000120;
	player().push(PlayerTasks{.acceptable_tasks = {{TASK, TaskStatus::eAcceptable}}});
	tick();
	setLatency(0.5);
	const int requestsBefore = server().countReceived<LearnSkill>();
	tapWhereFingerPoints();
	ASSERT_TRUE(waitForStep(LEAVE));
	// With a latency of 0.5 the reply is still on its way. The id stays set meanwhile and holds
	// the hero back from his next task.
	EXPECT_TRUE(guides().get_guide_skill_id()) << "the hero doesn't walk away before the reply";
	EXPECT_EQ(server().countReceived<LearnSkill>(), requestsBefore + 1);

	tapWhereFingerPoints();
	ASSERT_TRUE(wait([] { return !TalentAndSkillUI::getInstance() && runningGuide() != GUIDE_SKILL; }));
	EXPECT_TRUE(wait([] { return the<Game>().getMainRole()->path.isFindingPath(); }, 0.5));
}

TEST_F(GuideInterruptedSkillTest, GuideEndsIfTheScreenClosesBeforeTheReply)
{
	constexpr double LATENCY = 1;
	setLatency(LATENCY);
	tapWhereFingerPoints();
	// Waits 0.8 of a latency of one second, so the screen closes while the reply is still missing.
	tick(0.8 * LATENCY);
	tap("btnExit");
	EXPECT_TRUE(wait([] { return runningGuide() != GUIDE_SKILL; }, 3));
	// The reply arrives during these ten seconds and must not bring the guide back.
	EXPECT_FALSE(wait([] { return runningGuide() == GUIDE_SKILL; }, 10));
}

TEST_F(GuideInterruptedSkillTest, GuideEndsIfTheServerRefusesTheSkill)
{
	// Replaces the server's usual answer. A `ret` other than 0 stands for a refusal here.
	server().answer<LearnSkill>([](Player &, const LearnSkill &) { return SkillLearned{.ret = 1}; });
	tapWhereFingerPoints();
	EXPECT_EQ(stepAfterInterruption(), 0);
}

TEST_F(GuideInterruptedSkillTest, GuideStartsAgainIfItsScreenCloses)
{
	TalentAndSkillUI::closeDlg();
	// The guide returns to the step that opens the skills, because the button it pointed at is
	// gone with the screen.
	EXPECT_EQ(stepAfterInterruption(), OPEN_SKILLS);
}

TEST_F(GuideInterruptedSkillTest, GuideStartsAgainAfterAnotherScreen)
{
	MailUI::showDlg();
	// The mail has to have replaced the skill screen completely before it is closed again.
	// Otherwise nothing would have been interrupted.
	ASSERT_TRUE(wait([] { return MailUI::getBuiltInstance() && !TalentAndSkillUI::getInstance(); }));
	tick(0.5);
	MailUI::closeDlg();
	EXPECT_EQ(stepAfterInterruption(), OPEN_SKILLS);
}

TEST_F(GuideInterruptedSkillTest, GuideSkipsAControlThatDisappears)
{
	hideControls({"btnSkillActivate"});
	EXPECT_EQ(stepAfterInterruption(), LEAVE);
}

TEST_F(GuideInterruptedSkillTest, GuideEndsIfTheNextControlDisappearsToo)
{
	// The guide would skip from LEARN to LEAVE, whose button is the exit. With both hidden it has
	// nowhere left to point.
	hideControls({"btnSkillActivate", "btnExit"});
	EXPECT_EQ(stepAfterInterruption(), 0);
}

TEST_F(GuideInterruptedSkillTest, GuideEndsIfTheConnectionIsLost)
{
	player().line->disconnect();
	EXPECT_EQ(stepAfterInterruption(), 0);
}

// ---------------------------------------------------------------- other guides

TEST_F(GuideInterruptionTest, GuideContinuesWhenADialogOnTopIsClosed)
{
	constexpr int SKILL = 31001, SKILL_LEVEL = 2;
	followGuide(GUIDE_GENERAL, 3);
	// Remembered so that the guide must come back to this very step, and not to its beginning.
	const int interruptedStep = runningStep();

	GeneralSkillInfoUI::showDlg(*the<SkillCfg>().getSkillLevel(SKILL, SKILL_LEVEL));
	EXPECT_TRUE(wait([] { return !isPointing(); }));
	GeneralSkillInfoUI::closeDlg();
	EXPECT_TRUE(waitForGuideStep(GUIDE_GENERAL, interruptedStep, 3));

	showAlert(AlertOK{});
	EXPECT_TRUE(wait([] { return !isPointing(); }));
	hideAlert();
	EXPECT_TRUE(waitForGuideStep(GUIDE_GENERAL, interruptedStep, 3));
}

TEST_F(GuideInterruptionTest, GuideToTheGeneralsContinuesLater)
{
	receiveGoods(GENERALS_SPIRIT, 10);
	followGuide(GUIDE_GENERAL, 4);
	// A reference into the server's data, so the check at the end sees what the second run of the
	// guide has changed.
	const auto &ownedGenerals = player().data<Generals>().owned;
	ASSERT_EQ(ownedGenerals.size(), 1u);
	// The first part has recruited the general but not yet sent him to fight. That remains for the
	// second part.
	ASSERT_EQ(ownedGenerals.begin()->second.fight, 0);

	interruptGuide();
	followGuide(GUIDE_GENERAL, 9);
	EXPECT_EQ(ownedGenerals.begin()->second.fight, 1);
}

TEST_F(GuideInterruptionTest, GuideToTheBarracksContinuesLater)
{
	setLatency(0.3); // the guide must not skip a guest who hasn't arrived yet
	followGuide(GUIDE_CAMP, 2);
	ASSERT_EQ(barracksOf(player()).visitors.size(), 2u);
	// The guests have arrived and the guide is still running, so the interruption really comes in
	// the middle.
	ASSERT_EQ(runningGuide(), GUIDE_CAMP);

	interruptGuide();
	followGuide(GUIDE_CAMP, 5);
	EXPECT_TRUE(barracksOf(player()).visitors.empty());
}

TEST_F(GuideInterruptionTest, WingGuideRestartsUntilThePlayerHasTheWings)
{
	enum Step { OPEN_WINGS = 2, TAKE_WINGS, LEAVE };
	const auto tapStep = [this](int step) {
		ASSERT_TRUE(waitForGuideStep(GUIDE_TRIAL_WING, step)) << step;
		tapWhereFingerPoints();
	};
	guides().showGuide(GUIDE_TRIAL_WING);
	tapStep(OPEN_WINGS);
	ASSERT_TRUE(waitForStep(TAKE_WINGS));
	// Leaves the guide before the wings are taken. It then has to begin again with the step that
	// opens them.
	the<UIMgr>().closeAllDlg();

	tapStep(OPEN_WINGS);
	tapStep(TAKE_WINGS);
	ASSERT_TRUE(waitForStep(LEAVE));
	interruptGuide();
	arriveInTown();
	tick(1);
	// The wings were taken before this second interruption, so there is nothing left to show, even
	// after the return to town.
	EXPECT_NE(runningGuide(), GUIDE_TRIAL_WING);
}

// ---------------------------------------------------------------- the last step

// The last step of many guides only closes the screen, so these guides are over however the screen closes.
class GuideLastStepTest : public GuideInterruptionTest {
protected:
	void expectEndOfGuidesAfter(const std::function<void()> &leave)
	{
		int testedGuides = 0;
		for(auto &guide : allGuides()) {
			// Takes guides that start with a function and whose last step only closes a screen.
			// Others are skipped, as they may still have something to do.
			const bool startsWithFunction = guide.function != 0;
			if(!startsWithFunction || !guide.steps.back().closesScreen())
				continue;
			// Adds the id of the guide to each failure in this round of the loop, including those
			// inside the helpers.
			SCOPED_TRACE(guide.id);
			showLastStep(guide);
			leave();
			tick(1);
			arriveInTown();
			tick(1);
			EXPECT_NE(runningGuide(), guide.id);
			// Whatever guide has started meanwhile must not run on into the next round.
			guides().close_cur_guide();
			testedGuides++;
		}
		// Guards against a filter that skips nearly everything, which would let the test pass
		// without having tested much.
		EXPECT_GT(testedGuides, 3);
	}

private:
	void showLastStep(const Guide &guide)
	{
		// Steps are numbered from 1, so the size is also the number of the last step. With five
		// steps, step 4 is marked as finished and step 5 appears.
		const int lastStep = guide.steps.size();
		const std::string &screen = guide.steps.back().screen;
		guides().showGuide(guide.id);
		the<Screens>().show(screen);
		// The screen must be open before the previous step is finished, because the last step
		// points at a control on it.
		ASSERT_TRUE(wait([&] { return isDialogOpen(screen); })) << screen;
		guides().finishStep(guide.id, lastStep - 1);
		ASSERT_TRUE(waitForGuideStep(guide.id, lastStep));
	}
};

TEST_F(GuideLastStepTest, GuideEndsIfItsLastScreenCloses)
{
	expectEndOfGuidesAfter([] { the<UIMgr>().closeAllDlg(); });
}

TEST_F(GuideLastStepTest, GuideEndsIfThePlayerIsCalledIntoAFight)
{
	expectEndOfGuidesAfter([] {
		// The scene is left first and the screens close afterwards, so the guide sees its screen
		// vanish when it is already on the way out.
		guides().leaveScene();
		the<UIMgr>().closeAllDlg();
	});
}

/*
 * Checks where single guides lead a grown player and what is left behind when they end. A test
 * prepares the player's state on the test server, starts a guide directly or through the event
 * that triggers it, and then taps at the finger. Results are read from two sides: the messages and
 * records of the server, and the screens, nodes and controllers of the client. The derived
 * fixtures add helpers for offered equipment, lottery draws, the fourth skill and taps given
 * twice.
 */
#include "features/guide/GuideTest.h"
#include "features/multicopy/MultiCopyController.h"
#include "features/pvp/PvpController.h"
#include "features/pvp/PvpEntry.h"
#include "features/skill/SkillController.h"
#include "gameserver/Barracks.h"
#include "gameserver/Generals.h"
#include "gameserver/Trials.h"
#include "gameserver/Wardrobe.h"
#include "net/messages/pt_12.h"
#include "net/messages/pt_13.h"
#include "net/messages/pt_21.h"
#include "net/messages/pt_30.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/actors/MainRole.h"

// Where the guides to single features lead.
class GuideFeaturesTest : public GrownGuideTest {};

TEST_F(GuideFeaturesTest, FingerShowsHowToServeTheFirstBarracksGuests)
{
	followGuide(GUIDE_CAMP, 9);
	// The same guide has two guests in this list partway through, as
	// GuideToTheBarracksContinuesLater shows, so an empty list means that they have been dealt
	// with.
	EXPECT_TRUE(barracksOf(player()).visitors.empty());
	EXPECT_FALSE(the<Screens>().findScreen("CampUI")) << "the guide also leads out of the barracks";
}

// An earlier guide may just have led the player into this trial.
TEST_F(GuideFeaturesTest, FingerAvoidsATrialOnCooldown)
{
	constexpr int TRIAL = 4, COOLDOWN_SECONDS = 300;
	// The record holds the time at which the cooldown ends, not its length, so 300 seconds are
	// added to the present time. It is set before the guides start, because they must already find
	// the trial closed.
	player().data<TrialRecord>().cooldownEnds[TRIAL] = the<WallClock>().now() + COOLDOWN_SECONDS;
	followGuides({GUIDE_ATTACK_FORM, GUIDE_ATTACK_FORM_2}, 12);
	EXPECT_EQ(server().countReceived<EnterTrialDungeon>(), 0);
	// Without this check the test would also pass if the guides did nothing. One formation step
	// shows that they went on without the trial.
	EXPECT_EQ(server().countReceived<TryFormationStep>(), 1);
}

TEST_F(GuideFeaturesTest, GuideEndsWhenThePlayerSearchesForAnOpponent)
{
	guides().showGuide(GUIDE_PVP);
	// The loop ends when the entry screen is built or when the guide ends too early. The assertion
	// after it tells the two cases apart.
	while(runningGuide() == GUIDE_PVP && !PvpEntry::getBuiltInstance()) {
		tapWhereFingerPoints();
		// A fatal failure inside a helper only returns from that helper. Without this check the
		// loop would go on tapping.
		ASSERT_FALSE(HasFatalFailure());
		tick(1);
	}
	ASSERT_EQ(runningGuide(), GUIDE_PVP) << "the guide shows the rules";

	tap("btnMatch");
	EXPECT_TRUE(wait([] { return runningGuide() != GUIDE_PVP; }, 2));
	// The guide could also end for another reason, for instance a closed screen. The waiting state
	// shows that the tap really began a search.
	EXPECT_EQ(the<PvpController>().matching_state(), MatchingStateType::waiting);
}

// The text covers the button that founds a new guild.
TEST_F(GuideFeaturesTest, TextAboutGuildsDisappearsWithTheNextTouch)
{
	constexpr int OPEN_GUILDS = 2, JOIN_GUILD = 3;
	guides().showGuide(GUIDE_UNION);
	ASSERT_TRUE(waitForStep(OPEN_GUILDS));
	tapWhereFingerPoints();
	// Step and text are awaited together, since the check below proves something only if the text
	// was visible before the touch.
	ASSERT_TRUE(wait([this] { return runningStep() == JOIN_GUILD && findVisibleNode("guideWords"); }));
	tapRow("nodeList", 2);
	tick(1);
	EXPECT_FALSE(findVisibleNode("guideWords"));
	EXPECT_TRUE(isPointing()) << "the finger points at the button to join";

	the<UIMgr>().closeAllDlg(); // the player doesn't have to join
	ASSERT_TRUE(wait([] { return runningGuide() != GUIDE_UNION; }));
	tick();
	// Step 2 is the last one that the player completed. Closing the screens ends the guide during
	// step 3, and that must not be reported as step 3 done.
	EXPECT_EQ(server().lastReceived<ReportCheckpointReached>()->check_point, "cp_guide_step_2");
}

// ---------------------------------------------------------------- new equipment

class GuideNewEquipmentTest : public GuideFeaturesTest {
protected:
	static constexpr int BETTER_COAT = 81310404;

	bool waitForOffer()
	{
		return wait([this] { return findVisibleNode("newEquip"); });
	}
	// Reads the server's record, so a match means that the request to change clothes has arrived
	// there. An empty place gives 0, which differs from the goods ids used here, so callers need
	// no null check.
	int wornGoods(EquipSubtype::Value piece)
	{
		const auto *item = player().data<Wardrobe>().wornItemAt(piece);
		return item ? item->goods_id : 0;
	}
};

TEST_F(GuideNewEquipmentTest, OnlyBetterEquipmentIsOfferedAndPutOn)
{
	constexpr int WORN_COAT = 81310303, WORSE_COAT = 81310101, WORN_HAT = 81200202, WORSE_HAT = 81200101;
	wearNewItem(player(), WORN_COAT, 0);
	wearNewItem(player(), WORN_HAT, 0);
	tick();
	receiveGoods(WORSE_COAT, 1);
	EXPECT_NE(runningGuide(), GUIDE_GET_EQUIP) << "a worse coat isn't offered";

	// The better coat lies in the bag together with a worse coat and a worse hat, so the offer has
	// to pick one out of three. The hat that is worn must still be there at the end.
	for(const int goods : {BETTER_COAT, WORSE_COAT, WORSE_HAT}) // the worse ones stay in the bag
		putIntoBag(player(), goods, 1);
	ASSERT_TRUE(waitForOffer());
	EXPECT_EQ(runningGuide(), GUIDE_GET_EQUIP);
	tap("newEquip");
	EXPECT_TRUE(wait([this] { return wornGoods(EquipSubtype::eCloth) == BETTER_COAT; }));
	// Leaves time for a second, wrong offer to show up before the last two checks.
	tick(1);
	EXPECT_EQ(wornGoods(EquipSubtype::eHat), WORN_HAT);
	EXPECT_NE(runningGuide(), GUIDE_GET_EQUIP);
}

TEST_F(GuideNewEquipmentTest, EquipmentIsOfferedAgainAfterAReconnect)
{
	putIntoBag(player(), BETTER_COAT, 1);
	ASSERT_TRUE(waitForOffer());
	player().line->disconnect();
	// The old offer has to vanish first. Otherwise the next wait could be satisfied by the node
	// from before the disconnect.
	EXPECT_TRUE(wait([this] { return !findVisibleNode("newEquip"); }));

	the<GameSocket>().connect();
	ASSERT_TRUE(waitForOffer());
	tap("newEquip");
	EXPECT_TRUE(wait([this] { return wornGoods(EquipSubtype::eCloth) == BETTER_COAT; }));
}

// If the hero walked to his next task at once, he would leave the team.
TEST_F(GuideNewEquipmentTest, HeroWalksToHisTaskOnlyAfterLeavingTheTeam)
{
	constexpr int TEAM_DUNGEON = 41030101, TASK = 43000120;
	// The room counts as open while the screens block interruptions. The test uses this as its
	// sign that the hero is still in the team.
	const auto isInRoom = [] { return the<Screens>().isInterruptionBlocked(); };
	const auto isWalkingToTask = [] { return the<Game>().getMainRole()->path.isFindingPath(); };
	the<MultiCopyController>().createRoom(TEAM_DUNGEON);
	ASSERT_TRUE(wait(isInRoom));
	player().push(PlayerTasks{.acceptable_tasks = {{TASK, TaskStatus::eAcceptable}}});
	putIntoBag(player(), BETTER_COAT, 1);
	ASSERT_TRUE(waitForOffer());
	tap("newEquip");
	// This wait is meant to time out: for five seconds after the tap the hero must not set off.
	// The next line makes sure that he stayed in the room meanwhile.
	EXPECT_FALSE(wait(isWalkingToTask, 5));
	EXPECT_TRUE(isInRoom());

	// Closing the screens also leaves the room. The walk that was held back must then begin within
	// a second.
	the<UIMgr>().closeAllDlg();
	EXPECT_TRUE(wait(isWalkingToTask, 1));
}

// ---------------------------------------------------------------- draws

class GuideDrawTest : public GuideFeaturesTest {
protected:
	// The values are compared with the type in the DrawLottery message, so they must match what
	// the client sends.
	enum Draw { ORDINARY = 1, GOLDEN = 3 };

	// Follows the whole guide. Its draw is the last one that the server receives.
	void expectDraw(int guide, int lastStep, Draw draw)
	{
		// Counting from here lets one test call this helper several times, as the test of the
		// first draws does.
		const int drawsBefore = server().countReceived<DrawLottery>();
		guides().showGuide(guide);
		for(int step = 1; step <= lastStep; step++) {
			ASSERT_TRUE(waitForGuideStep(guide, step, 15)) << step;
			tapWhereFingerPoints();
		}
		tick(1);
		EXPECT_EQ(server().countReceived<DrawLottery>(), drawsBefore + 1);
		EXPECT_EQ(server().lastReceived<DrawLottery>()->type, draw);
	}
	// The guide is interrupted after its free draw, and later begins again.
	void expectNoPaidDraw(int guide, int (RoleController::*getBalance)() const)
	{
		followGuide(guide, 4);
		// This count is absolute, unlike the one in expectDraw, so the helper fits only once into
		// a test.
		ASSERT_EQ(server().countReceived<DrawLottery>(), 1);
		interruptGuide();
		// Read after the first draw and the interruption, so that whatever these changed doesn't
		// matter. From here on the balance must stay exactly the same.
		const int balanceBefore = (the<RoleController>().*getBalance)();
		followGuide(guide, 9);
		EXPECT_EQ((the<RoleController>().*getBalance)(), balanceBefore);
		// An unchanged balance alone could also mean that the guide is stuck in front of the paid
		// draw. It has to come to its end as well.
		EXPECT_NE(runningGuide(), guide);
	}
};

TEST_F(GuideDrawTest, FingerLeadsThroughTheFirstDraws)
{
	expectDraw(GUIDE_DRAW, 6, ORDINARY);
	expectDraw(GUIDE_DRAW_GOLDEN, 5, GOLDEN);
	EXPECT_TRUE(the<Screens>().findScreen("EquipUI")) << "the guide ends where the jade is inlaid";
}

TEST_F(GuideDrawTest, FingerNeverLeadsToADrawThatCostsCoins)
{
	expectNoPaidDraw(GUIDE_DRAW, &RoleController::get_coin);
}

TEST_F(GuideDrawTest, FingerNeverLeadsToADrawThatCostsGold)
{
	expectNoPaidDraw(GUIDE_DRAW_GOLDEN, &RoleController::get_gold);
}

// ---------------------------------------------------------------- the fourth skill

class GuideFourthSkillTest : public GuideFeaturesTest {
protected:
	static constexpr int FOURTH_SKILL = 30104;

	// Goes through the client's controller, as the skills must be known on both sides before the
	// guide chooses one. The two seconds leave time for the exchange with the server.
	void learnAllSkills()
	{
		for(auto &[id, skill] : the<SkillController>().get_all_skill_infos())
			the<SkillController>().activate_skill(id);
		tick(2);
	}
};

TEST_F(GuideFourthSkillTest, FingerPointsAtTheFourthSkillIfItCanBeUpgraded)
{
	learnAllSkills();
	followGuide(GUIDE_SKILL_2, 5);
	// Asserted rather than expected, because the next line dereferences the last message.
	ASSERT_EQ(server().countReceived<UpgradeSkill>(), 1);
	EXPECT_EQ(server().lastReceived<UpgradeSkill>()->id, FOURTH_SKILL);
}

TEST_F(GuideFourthSkillTest, FingerPointsAtAnotherSkillIfTheHerosLevelIsTooLow)
{
	constexpr int LEVEL = 8, COINS = 50000, TASK_BEFORE_GUIDE = 43010102;
	makeAdvanced(player(), LEVEL, COINS);
	tick(1);
	learnAllSkills();
	// Here the guide isn't started by hand. The delivered task triggers it, with the low level
	// already in place.
	player().push(TaskDelivered{0, TASK_BEFORE_GUIDE});
	ASSERT_TRUE(wait([] { return runningGuide() == GUIDE_SKILL_2; }));
	followGuide(GUIDE_SKILL_2, 5);
	EXPECT_NE(runningGuide(), GUIDE_SKILL_2);
	ASSERT_EQ(server().countReceived<UpgradeSkill>(), 1);
	EXPECT_NE(server().lastReceived<UpgradeSkill>()->id, FOURTH_SKILL);
}

// ---------------------------------------------------------------- fights

// Taps twice at each step. The second tap must not undo the first.
class GuideDoubleTapTest : public GuideFeaturesTest {
protected:
	void followSteps(int guide, int firstStep, int lastStep)
	{
		for(int step = firstStep; step <= lastStep; step++) {
			ASSERT_TRUE(waitForGuideStep(guide, step, 15))
				<< guide << " " << step << ", not " << runningGuide() << " " << runningStep();
			// The position is read once, before the first tap. The second tap hits the same spot
			// even if the finger has moved on by then.
			const Vec2 target = fingerPosition();
			for(int taps = 0; taps < 2; taps++) {
				tap(target);
				wait([] { return false; }, 0.1); // unlike `tick`, this doesn't wait for replies
			}
		}
	}
};

TEST_F(GuideDoubleTapTest, FingerLeadsThroughTheExpeditionAndItsReward)
{
	constexpr int GENERAL = 1;
	// The general gets fight = 1, the same value that the guide to the generals leaves behind when
	// it is finished.
	giveGeneral(player(), GENERAL, 1, 1).fight = 1;
	player().push(PlayerTasks{}); // otherwise the guide to a task would follow, and close the last screen
	guides().showGuide(GUIDE_EXPEDITION);
	followSteps(GUIDE_EXPEDITION, 1, 7);
	// The scene type alone isn't enough, since entering the scene may still be going on.
	ASSERT_TRUE(wait([] {
		return the<Game>().getSceneType() == SceneType::stExpedition && the<SceneEntry>().isEnterSceneCompleted();
	}));

	tick(3); // until the fight has begun
	for(Obj *monster : the<Scene>().findObjsByType(ObjType::eMonster))
		monster->forceDeath();
	ASSERT_TRUE(wait([] { return the<Screens>().findScreen("ExpeditionResultUI"); }));
	tick(1);
	tap("btnBack");

	followSteps(GUIDE_EXPEDITION_SUBGUIDE, 2, 8);
	// The experience of the general grows on the server only if the reward was really spent on
	// him.
	EXPECT_TRUE(wait([=, this] { return player().data<Generals>().owned[GENERAL].upgrade_exp > 0; }));
	tap(Vec2{1, 1});
	// The wait looks for the screen to be gone and is expected to fail: for five seconds after a
	// tap in the corner the screen must stay open.
	EXPECT_FALSE(wait([] { return !the<Screens>().findScreen("GeneralUpgradeUI"); }, 5))
		<< "the screen closes after the guide";
}

TEST_F(GuideDoubleTapTest, FingerLeadsToTheGuardedLamp)
{
	guides().showGuide(GUIDE_GUARD_BARRIER);
	followSteps(GUIDE_GUARD_BARRIER, 1, 3);
	EXPECT_TRUE(wait([] { return the<Game>().getSceneType() == SceneType::stGuardDungeon; }));
}

/*
 * Tests the upgrading of formations, from the rules for what the player can afford to the animated
 * attempt on the screen. The tests change the server's formations directly and script its replies,
 * then compare the client's state, labels and number of requests. Such a change reaches the client
 * only through a message, so it is made before the screen opens or before a query. An attempt
 * blocks further attempts and page turns until it ends, and many waits are chosen to fall inside
 * or outside that span.
 */
#include "config/tables/AttFormCfg.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "features/GrownTest.h"
#include "features/attackform/AttackFormController.h"
#include "features/attackform/AttackFormUI.h"
#include "features/role/RoleController.h"
#include "gameserver/Formations.h"
#include "net/GameSocket.h"
#include "ui/AlertManager.h"
#include "ui/ScreenLock.h"

namespace {
constexpr int FIRST = 1, SNAKE = 8;

// The base class depends on the template parameter, so its members have to be called through
// this-> to be found. One fixture thereby serves both the ordinary and the picture tests.
template <class Test> class FormScreen : public Grown<Test> {
protected:
	explicit FormScreen(int level = 25) : Grown<Test>(level) {}
	void openFormations()
	{
		AttackFormUI::showDlg();
		EXPECT_TRUE(this->wait([] { return AttackFormUI::getBuiltInstance(); }));
		this->tick(1);
	}
	// Returns a reference, so tests can change the server's state in place.
	DATA_FORM_INFO &serverFormation(int id) { return this->player().template data<Formations>().byId[id]; }
	// Makes the server answer every attempt with this result.
	void answerAttemptsWith(int result)
	{
		this->server().template answer<TryFormationStep>([this, result](Player &, const TryFormationStep &request) {
			DATA_FORM_INFO &formation = serverFormation(request.form_id);
			// Only a success advances the step, as the increment is skipped for other results.
			// Going past step 8 starts the next level: step 8 of level 1 becomes step 1 of level
			// 2.
			if(result == 0 && ++formation.step > 8) {
				formation.step = 1;
				formation.lv++;
			}
			if(result == 1)
				formation.failure_num++;
			// Results 0 and 1 carry the formation's new state. Results from 2 on are refusals and
			// change nothing.
			return FormationStepTried{uint8_t(result), result < 2 ? std::optional(formation) : std::nullopt};
		});
	}
	int countAttempts() { return this->server().template countReceived<TryFormationStep>(); }
};
using AttackFormTest = FormScreen<GameTest>;
using AttackFormPictureTest = FormScreen<GamePictureTest>;
}

TEST_F(AttackFormTest, StrategyForTheFirstStepsIsGivenOnce)
{
	for(const int expectedStrategy : {240, 0}) {
		// Clearing the amount before the reconnect shows what the login itself adds: 240 the first
		// time, nothing the second.
		player().role.ga.strategy = 0;
		player().line->disconnect();
		tick(0.5);
		the<GameSocket>().connect();
		ASSERT_TRUE(wait([this] { return !server().onlinePlayers().empty(); }));
		EXPECT_EQ(player().role.ga.strategy, expectedStrategy);
	}
}

TEST_F(AttackFormTest, FormationCanBeUpgradedOnlyIfThePlayerCanPay)
{
	auto &controller = the<AttackFormController>();
	auto &role = the<RoleController>().getRoleInfo();
	EXPECT_FALSE(controller.anyFormCanBeAttackOnce()) << "the client hasn't received any formation yet";

	serverFormation(FIRST).lv = 1;
	serverFormation(FIRST).step = 8;
	controller.queryAttackForm();
	tick(0.2);
	// After step 8 of level 1 comes step 1 of level 2, so that row holds the price of the next
	// attempt.
	const AttFormStepRow &price = *the<AttFormCfg>().getFormStep(FIRST, 2, 1);
	// These are the client's own figures, set to exactly five attempts. With one coin less the
	// check for five fails, while the check for a single attempt still passes.
	role.strategy = 5 * price.strategy;
	role.coin = 5 * price.coin;
	EXPECT_TRUE(controller.isFormCanBeAttack(FIRST));

	role.coin--;
	EXPECT_FALSE(controller.isFormCanBeAttack(FIRST));
	EXPECT_TRUE(controller.isFormCanBeAttackOnce(FIRST));

	serverFormation(FIRST).lv = 10;
	serverFormation(FIRST).step = 1;
	controller.queryAttackForm();
	tick(0.2);
	EXPECT_FALSE(controller.isFormCanBeAttackOnce(FIRST)) << "the formation is complete";
}

TEST_F(AttackFormTest, OnlyOneUpgradeAttemptRunsAtATime)
{
	openFormations();
	answerAttemptsWith(0);
	tap("btnAttackForm");
	tap("btnAttackForm"); // ignored, as an attempt is under way
	// The first attempt is still running after 0.6 seconds, so the third tap is ignored too.
	tick(0.6);
	tap("btnAttackForm");
	EXPECT_EQ(countAttempts(), 1);

	tick(3);
	tap("btnAttackForm");
	tick(3);
	EXPECT_EQ(countAttempts(), 2);
	// Two successes lead from step 1 to step 3.
	EXPECT_EQ(the<AttackFormController>().getAttackFormInfo(FIRST)->step, 3);
}

TEST_F(AttackFormTest, FormationReachesTheNextLevelAfterEightSteps)
{
	serverFormation(FIRST).step = 8;
	openFormations();
	answerAttemptsWith(0);
	tap("btnAttackForm");
	ASSERT_TRUE(wait([&] { return findVisibleNode("labelFormLv"); }));
	// The window for the new level reads Lv1 while the screen already reads LV2, so both labels
	// are checked.
	EXPECT_EQ(dynamic_cast<Label *>(findVisibleNode("labelFormLv"))->text(), "Lv1");
	EXPECT_EQ(readLabel("ttfFormLv"), "LV2");

	tap("btnConfirm");
	tick(0.2);
	EXPECT_FALSE(findVisibleNode("labelFormLv"));

	// Confirming the window has to free the button, otherwise this tap would send no second
	// request.
	tap("btnAttackForm");
	tick(1);
	EXPECT_EQ(countAttempts(), 2);
}

// The player can try again after a refusal, a missing reply or a lost connection.
TEST_F(AttackFormTest, PlayerCanRetryAfterAnyFailedUpgrade)
{
	openFormations();
	for(int result : {1, 2, 3, 4, 5, 6, 0}) {
		SCOPED_TRACE(result);
		if(result == 0) // success, but without the formation's new state
			server().answer<TryFormationStep>([](Player &, const TryFormationStep &) { return FormationStepTried{0}; });
		else
			answerAttemptsWith(result);
		const int attemptsBefore = countAttempts();
		tap("btnAttackForm");
		tick(1);
		EXPECT_FALSE(the<ScreenLock>().isLocked());
		EXPECT_EQ(isAlertActive(), result == 4) << "only a lack of strategy opens an alert";

		hideAlert();
		tick(0.2);
		EXPECT_EQ(countAttempts(), attemptsBefore + 1);
	}
	// Only result 1 raises the number of failures, so the seven attempts of the loop add one
	// percent in all.
	EXPECT_EQ(readLabel("ttfAddSuccessRate"), "(+1%)");

	server().ignoreMessage<TryFormationStep>();
	const int attemptsBefore = countAttempts();
	tap("btnAttackForm");
	// Six seconds are enough for the unanswered attempt to time out, so the next tap sends a new
	// request.
	tick(6);
	tap("btnAttackForm");
	tick(1);
	EXPECT_EQ(countAttempts(), attemptsBefore + 2);

	// The second attempt is still waiting for its reply when the connection breaks, which must not
	// leave the screen locked.
	player().line->disconnect();
	tick(1);
	EXPECT_FALSE(the<ScreenLock>().isLocked());
}

TEST_F(AttackFormTest, LateRefusalDoesNotEndTheNextAttempt)
{
	setLatency(0); // The refusal has to arrive while the hero still strikes.
	openFormations();
	server().ignoreMessage<TryFormationStep>();
	tap("btnAttackForm");
	tick(6); // this attempt has timed out
	tap("btnAttackForm");
	// This stands for the reply to the first attempt, arriving after the second has begun.
	player().push(FormationStepTried{.ret = 2});
	tick(0.2);
	// Turning the page would work if the refusal had ended the running attempt, so the unchanged
	// page proves that it goes on.
	tap("btnNext");
	tick(0.7);
	EXPECT_EQ(findList("nodeFormList").get_cur_page(), FIRST) << "the page can't be turned during an attempt";
}

TEST_F(AttackFormTest, ScreenCanBeClosedAtAnyMomentOfAnUpgrade)
{
	answerAttemptsWith(0);
	for(double moment = 0; moment < 2.5; moment += 0.2) { // the whole animation: stroke, fall and turn
		openFormations();
		tap("btnAttackForm");
		tick(moment);
		AttackFormUI::closeDlg();
		// The extra second lets anything left over from the animation run after the closing,
		// before the screen opens again.
		tick(1);
	}
}

TEST_F(AttackFormTest, LockedOrCompleteFormationCannotBeUpgraded)
{
	serverFormation(FIRST).lv = 10;
	openFormations();
	// The server's level 10 means complete and is shown as LV9.
	EXPECT_EQ(readLabel("ttfFormLv"), "LV9");

	tap("btnAttackForm");
	tick(1);
	// Seven taps lead from the first page to the eighth, with a pause for each turn.
	for(int page = 2; page <= SNAKE; page++) {
		tap("btnNext");
		tick(0.7);
	}

	tap("btnNext"); // there is no further page
	tick(0.7);
	tap("btnAttackForm"); // this formation opens at level 26
	tick(1);
	// Covers both taps on the upgrade button, the one on the complete formation and the one on the
	// locked one.
	EXPECT_EQ(countAttempts(), 0);
}

TEST_F(AttackFormPictureTest, FormationFromAttemptToNextLevel)
{
	serverFormation(FIRST).lv = 2;
	serverFormation(FIRST).step = 5;
	serverFormation(FIRST).failure_num = 2;
	serverFormation(FIRST).lv_accadd = 48;
	openFormations();
	tick(3);
	savePicture("formation");

	answerAttemptsWith(0);
	tap("btnAttackForm");
	tick(1.2);
	savePicture("formation_turns");

	tick(3);
	// The client doesn't notice this change by itself, so the screen is closed and opened again
	// before the next attempt.
	serverFormation(FIRST).step = 8;
	AttackFormUI::closeDlg();
	tick(0.5);
	openFormations();
	tap("btnAttackForm");
	ASSERT_TRUE(wait([&] { return findVisibleNode("labelFormLv"); }));
	tick(0.7);
	savePicture("formation_level");
}

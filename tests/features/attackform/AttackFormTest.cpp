#include "config/tables/AttFormCfg.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "features/GrownTest.h"
#include "features/attackform/AttackFormController.h"
#include "features/attackform/AttackFormUI.h"
#include "features/role/RoleController.h"
#include "gameserver/Formations.h"
#include "ui/AlertManager.h"
#include "ui/ScreenLock.h"

namespace {
constexpr int FIRST = 1, SNAKE = 8;

template <class Test> class FormScreen : public Grown<Test> {
protected:
	explicit FormScreen(int level = 25) : Grown<Test>(level) {}
	void open()
	{
		AttackFormUI::showDlg();
		EXPECT_TRUE(this->wait([] { return AttackFormUI::getBuiltInstance(); }));
		this->tick(1);
	}
	DATA_FORM_INFO &form(int id) { return this->player().template data<Formations>().byId[id]; }
	// Makes the server answer every attempt with this result.
	void meets(int result)
	{
		this->server().template answer<CCMD13101>([this, result](Player &, const CCMD13101 &asked) {
			DATA_FORM_INFO &its = form(asked.form_id);
			if(result == 0 && ++its.step > 8) {
				its.step = 1;
				its.lv++;
			}
			its.failure_num += result == 1;
			return SCMD13101{uint8_t(result), result < 2 ? std::optional(its) : std::nullopt};
		});
	}
	int sent() { return this->server().template countReceived<CCMD13101>(); }
};
using AttackFormTest = FormScreen<GameTest>;
using AttackFormPictureTest = FormScreen<GamePictureTest>;
}

TEST_F(AttackFormTest, AttemptNeedsThePriceOfTheNextStep)
{
	auto &controller = the<AttackFormController>();
	auto &role = the<RoleController>().getRoleInfo();
	EXPECT_FALSE(controller.anyFormCanBeAttackOnce()) << "the client hasn't received any formation yet";
	form(FIRST).lv = 1;
	form(FIRST).step = 8;
	controller.queryAttackForm();
	tick(0.2);
	const AttFormStepRow &price = *the<AttFormCfg>().getFormStep(FIRST, 2, 1);
	role.strategy = 5 * price.strategy;
	role.coin = 5 * price.coin;
	EXPECT_TRUE(controller.isFormCanBeAttack(FIRST));
	role.coin--;
	EXPECT_FALSE(controller.isFormCanBeAttack(FIRST));
	EXPECT_TRUE(controller.isFormCanBeAttackOnce(FIRST));
	form(FIRST).lv = 10;
	form(FIRST).step = 1;
	controller.queryAttackForm();
	tick(0.2);
	EXPECT_FALSE(controller.isFormCanBeAttackOnce(FIRST)) << "the formation is complete";
}

TEST_F(AttackFormTest, OnlyOneAttemptRunsAtATime)
{
	open();
	meets(0);
	tap("btnAttackForm");
	tap("btnAttackForm"); // ignored, as an attempt is under way
	tick(0.6);
	tap("btnAttackForm");
	EXPECT_EQ(sent(), 1);
	tick(3);
	tap("btnAttackForm");
	tick(3);
	EXPECT_EQ(sent(), 2);
	EXPECT_EQ(the<AttackFormController>().getAttackFormInfo(FIRST)->step, 3);
}

TEST_F(AttackFormTest, TheEighthStatueCompletesALevel)
{
	form(FIRST).step = 8;
	open();
	meets(0);
	tap("btnAttackForm");
	ASSERT_TRUE(wait([&] { return seen("labelFormLv"); }));
	EXPECT_EQ(dynamic_cast<Label *>(seen("labelFormLv"))->text(), "Lv1");
	EXPECT_EQ(label("ttfFormLv"), "LV2");
	tap("btnConfirm");
	tick(0.2);
	EXPECT_FALSE(seen("labelFormLv"));
	tap("btnAttackForm");
	tick(1);
	EXPECT_EQ(sent(), 2);
}

// The player can try again after a refusal, a missing reply or a lost connection.
TEST_F(AttackFormTest, PlayerCanRetryAfterAnyFailedAttempt)
{
	open();
	for(int result : {1, 2, 3, 4, 5, 6, 0}) {
		SCOPED_TRACE(result);
		if(result == 0) // success, but without the formation's new state
			server().answer<CCMD13101>([](Player &, const CCMD13101 &) { return SCMD13101{0}; });
		else
			meets(result);
		const int before = sent();
		tap("btnAttackForm");
		tick(1);
		EXPECT_FALSE(the<ScreenLock>().isLocked());
		EXPECT_EQ(isAlertActive(), result == 4) << "only a lack of strategy opens an alert";
		hideAlert();
		tick(0.2);
		EXPECT_EQ(sent(), before + 1);
	}
	EXPECT_EQ(label("ttfAddSuccessRate"), "(+1%)");
	server().ignoreMessage<CCMD13101>();
	const int before = sent();
	tap("btnAttackForm");
	tick(6);
	tap("btnAttackForm");
	tick(1);
	EXPECT_EQ(sent(), before + 2);
	player().line->disconnect();
	tick(1);
	EXPECT_FALSE(the<ScreenLock>().isLocked());
}

TEST_F(AttackFormTest, ScreenCanBeClosedAtAnyMomentOfAnAttempt)
{
	meets(0);
	for(double moment = 0; moment < 2.5; moment += 0.2) { // the whole animation: stroke, fall and turn
		open();
		tap("btnAttackForm");
		tick(moment);
		AttackFormUI::closeDlg();
		tick(1);
	}
}

TEST_F(AttackFormTest, LockedAndCompleteFormationsAllowNoAttempt)
{
	form(FIRST).lv = 10;
	open();
	EXPECT_EQ(label("ttfFormLv"), "LV9");
	tap("btnAttackForm");
	tick(1);
	for(int page = 2; page <= SNAKE; page++) {
		tap("btnNext");
		tick(0.7);
	}
	tap("btnNext"); // there is no further page
	tick(0.7);
	tap("btnAttackForm"); // this formation opens at level 26
	tick(1);
	EXPECT_EQ(sent(), 0);
}

TEST_F(AttackFormPictureTest, FormationFromAttemptToNextLevel)
{
	form(FIRST).lv = 2;
	form(FIRST).step = 5;
	form(FIRST).failure_num = 2;
	form(FIRST).lv_accadd = 48;
	open();
	tick(3);
	picture("formation");
	meets(0);
	tap("btnAttackForm");
	tick(1.2);
	picture("formation_turns");
	tick(3);
	form(FIRST).step = 8;
	AttackFormUI::closeDlg();
	tick(0.5);
	open();
	tap("btnAttackForm");
	ASSERT_TRUE(wait([&] { return seen("labelFormLv"); }));
	tick(0.7);
	picture("formation_level");
}

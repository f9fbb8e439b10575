#include "features/GrownTest.h"
#include "features/skill/TalentAndSkillUI.h"
#include "features/skill/TalentController.h"
#include "features/skill/TalentPages.h"

namespace {
constexpr int FIRST_TALENT = 110, SECOND_TALENT = 120, BRANCH = 121;

template <class Test> class Talents : public Grown<Test> {
protected:
	Talents() : Grown<Test>(60)
	{
		TalentAndSkillUI::showDlg();
		this->tick(1);
		TalentAndSkillUI::getBuiltInstance()->showTalentTree();
		this->tick(1);
	}
	static int getTalentState(int id)
	{
		const TalentPoint *point = the<TalentController>().getTalentPointInfoByID(id);
		return point ? point->state : 0;
	}
	void tapAndWait(const char *button)
	{
		this->tap(button);
		this->tick(0.4);
	}
};
using TalentTest = Talents<GameTest>;
using TalentPictureTest = Talents<GamePictureTest>;
}

TEST_F(TalentTest, TalentsUnlockOneAfterTheOther)
{
	EXPECT_EQ(getTalentState(FIRST_TALENT), TalentPoint::ACTIVATABLE);
	EXPECT_TRUE(the<TalentController>().any_talent_can_activate());
	tapAndWait("btnNext");
	EXPECT_EQ(getTalentState(210), TalentPoint::CLOSED) << "the talents of the next page are still closed";

	tapAndWait("btnActivate");
	EXPECT_EQ(getTalentState(FIRST_TALENT), TalentPoint::ACTIVATED);
	EXPECT_EQ(getTalentState(SECOND_TALENT), TalentPoint::ACTIVATABLE);

	for(int i = 0; i < 12; i++)
		tapAndWait("btnActivate");
	EXPECT_EQ(getTalentState(BRANCH), TalentPoint::ACTIVATED) << "the cheapest talent is selected, also on branches";

	server().pushAll(TalentList{1, {{999, 1}}}); // there is no such point
	server().pushAll(ActivatableTalent{999});
	tick(0.2);
	EXPECT_EQ(getTalentState(999), 0);
}

TEST_F(TalentPictureTest, TheTree)
{
	for(int i = 0; i < 3; i++)
		tapAndWait("btnActivate");
	tick(2);
	savePicture("talents");
}

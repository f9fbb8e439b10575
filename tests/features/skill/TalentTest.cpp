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
	static int stateOf(int id)
	{
		const TalentPoint *point = the<TalentController>().getTalentPointInfoByID(id);
		return point ? point->state : 0;
	}
	void press(const char *button)
	{
		this->tap(button);
		this->tick(0.4);
	}
};
using TalentTest = Talents<GameTest>;
using TalentPictureTest = Talents<GamePictureTest>;
}

TEST_F(TalentTest, PointsOpenOneAfterTheOther)
{
	EXPECT_EQ(stateOf(FIRST_TALENT), TalentPoint::ACTIVATABLE);
	EXPECT_TRUE(the<TalentController>().any_talent_can_activate());
	press("btnNext");
	EXPECT_EQ(stateOf(210), TalentPoint::CLOSED) << "the talents of the next page are still closed";
	press("btnActivate");
	EXPECT_EQ(stateOf(FIRST_TALENT), TalentPoint::ACTIVATED);
	EXPECT_EQ(stateOf(SECOND_TALENT), TalentPoint::ACTIVATABLE);
	for(int i = 0; i < 12; i++)
		press("btnActivate");
	EXPECT_EQ(stateOf(BRANCH), TalentPoint::ACTIVATED) << "the cheapest talent is selected, also on branches";
	server().pushAll(SCMD21001{1, {{999, 1}}}); // there is no such point
	server().pushAll(SCMD21008{999});
	tick(0.2);
	EXPECT_EQ(stateOf(999), 0);
}

TEST_F(TalentPictureTest, TheTree)
{
	for(int i = 0; i < 3; i++)
		press("btnActivate");
	tick(2);
	picture("talents");
}

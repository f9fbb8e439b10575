/*
 * Checks the talent tree, both the states kept by the controller and the nodes drawn on the page.
 * The fixture opens the screen for a level 60 hero and switches to the tree. Activating a talent
 * goes through the server, whose reply unlocks the next one, so a short tick has to follow before
 * the next step.
 */
#include "battle/show/Graph.h"
#include "engine/Controls.h"
#include "features/GrownTest.h"
#include "features/skill/TalentAndSkillUI.h"
#include "features/skill/TalentController.h"
#include "features/skill/TalentPages.h"

namespace {
constexpr int FIRST_TALENT = 110, SECOND_TALENT = 120, BRANCH = 121, LAST_TALENT_OF_PAGE = 170;

// Other effects are of the same class, so the mark is told apart by its resource.
bool isSelectionMark(const Node &node)
{
	constexpr int MARK_EFFECT = 46;
	const auto *effect = dynamic_cast<const Graph *>(&node);
	return effect && effect->mResId == MARK_EFFECT;
}

bool isTalent(const Node &node)
{
	return dynamic_cast<const MenuItem *>(&node);
}

// Goes through the whole tree below the parent, which itself is not counted. A hidden node is
// skipped together with everything below it.
int countNodes(const Node &parent, bool (*isCounted)(const Node &)) // only visible ones
{
	int count = 0;
	for(const Node *child : parent.children())
		if(child->visible())
			count += isCounted(*child) + countNodes(*child, isCounted);
	return count;
}

template <class Test> class Talents : public Grown<Test> {
protected:
	Talents() : Grown<Test>(60)
	{
		TalentAndSkillUI::showDlg();
		this->tick(1);
		TalentAndSkillUI::getBuiltInstance()->showTalentTree();
		this->tick(1);
	}
	// A point that doesn't exist gives 0, so the tests need no null check.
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

	// No talent is chosen by hand: after an activation the selection moves on by itself, and in
	// time it reaches the branch.
	for(int i = 0; i < 12; i++)
		tapAndWait("btnActivate");
	EXPECT_EQ(getTalentState(BRANCH), TalentPoint::ACTIVATED) << "the cheapest talent is selected, also on branches";

	server().pushAll(TalentList{1, {{999, 1}}}); // there is no such point
	server().pushAll(ActivatableTalent{999});
	tick(0.2);
	EXPECT_EQ(getTalentState(999), 0);
}

TEST_F(TalentTest, PageHasOneSelectedPointAndNoBranchesAfterThePlayerReturnsToIt)
{
	// Ids in steps of 10 are the seven talents of the main line, from 110 to 170. Branches such as
	// 121 are left out. The tick lets the server unlock the next talent before it is requested.
	for(int id = FIRST_TALENT; id <= LAST_TALENT_OF_PAGE; id += 10) {
		the<TalentController>().activate_talent(id);
		tick(0.4);
	}
	const Node &view = TalentAndSkillUI::getBuiltInstance()->node("nodeTalentPointView");
	ASSERT_EQ(countNodes(view, isTalent), 7) << "the last talent opens the next page, which has no branches yet";

	// Ends on the first page again after leaving it twice. Marks or branches left over from an
	// earlier visit would raise the counts.
	for(const char *button : {"btnPrev", "btnNext", "btnPrev"})
		tapAndWait(button);
	EXPECT_EQ(countNodes(view, isSelectionMark), 1);
	EXPECT_EQ(countNodes(view, isTalent), 7) << "the first talent is selected, and has no branches";
}

TEST_F(TalentPictureTest, TheTree)
{
	for(int i = 0; i < 3; i++)
		tapAndWait("btnActivate");
	tick(2);
	savePicture("talents");
}

/*
 * Operates the skill screen by taps, as a player would, and compares its labels and lists with the
 * controller's data and with the requests that reach the server. The fixture opens the screen for
 * a level 4 hero, who can learn the second skill at once. Many steps depend on timing, because
 * learning a skill plays an animation during which further taps must have no effect.
 */
#include "config/tables/SkillCfg.h"
#include "core/MultiLang.h"
#include "features/GrownTest.h"
#include "features/role/RoleController.h"
#include "features/skill/TalentAndSkillUI.h"
#include "gameserver/Skills.h"
#include "net/messages/pt_21.h"
#include "ui/ScreenLock.h"

namespace {
constexpr int FIRST_SKILL = 30101, SECOND_SKILL = 30102;

// The hero's level is just high enough for the second skill.
template <class Test> class SkillScreen : public Grown<Test> {
protected:
	SkillScreen() : Grown<Test>(4)
	{
		TalentAndSkillUI::showDlg();
		this->tick(1);
	}
	static TalentAndSkillUI &screen() { return *TalentAndSkillUI::getBuiltInstance(); }
	static const SkillInfo &skillInfo(int id) { return *the<SkillController>().get_skill_info_by_id(id); }
};
using TalentAndSkillTest = SkillScreen<GameTest>;
using SkillPictureTest = SkillScreen<GamePictureTest>;
}

TEST_F(TalentAndSkillTest, SkillIsLearntUpgradedAndEquipped)
{
	setLatency(0); // the second tap has to follow quickly
	const ListView &skills = findList("nodeSkillPanel");
	EXPECT_EQ(skills.get_total_cell(), 5);
	EXPECT_EQ(readLabel("ttfName"), the<SkillCfg>().get(SECOND_SKILL)->name)
		<< "a skill that can be learnt is preselected";
	EXPECT_EQ(readLabel("ttfBtnDesc"), text("skill.activateskill"));
	EXPECT_EQ(readLabel("ttfSkillDesc"), "") << "a skill has no description before its first level";

	tap("btnSkillActivate");
	tap("btnSkillActivate"); // while the skill's icon still flies to its slot
	tick(2);
	// The second tap during the flight must not send another request.
	EXPECT_EQ(server().countReceived<LearnSkill>(), 1);
	EXPECT_EQ(skillInfo(SECOND_SKILL).seq, 2);

	tap("btnSkillActivate"); // learns the third skill
	tick(2);
	EXPECT_EQ(readLabel("ttfBtnDesc"), text("skill.upgradeskill"));
	EXPECT_FALSE(the<ScreenLock>().isLocked());

	const int requestsBefore = server().countReceived<UpgradeSkill>();
	tapRow("nodeSkillPanel", 1);
	// Lowered on the client alone, so the missing request shows that the client itself holds the
	// upgrade back.
	the<RoleController>().getRoleInfo().lv = 1;
	tap("btnSkillUpgrade");
	tick(0.2);
	EXPECT_EQ(server().countReceived<UpgradeSkill>(), requestsBefore)
		<< "no upgrade is requested if the hero's level is too low";

	the<RoleController>().getRoleInfo().lv = 4;
	tap("btnSkillUpgrade");
	tick(0.2);
	EXPECT_EQ(skillInfo(FIRST_SKILL).level, 2);

	const auto tapSlot = [&](int slot) {
		tap(screen().node("nodeLoadedSkills").findChild(slot)->localToWorld({0, 11}));
		tick(0.2);
	};
	// The test does not rely on which of the two skills is selected by now, but reads it from the
	// name on the screen.
	const bool isFirstSelected = readLabel("ttfName") == the<SkillCfg>().get(FIRST_SKILL)->name;
	const int selectedSkill = isFirstSelected ? FIRST_SKILL : SECOND_SKILL;
	tapSlot(4);
	EXPECT_EQ(skillInfo(selectedSkill).seq, 4);

	tick(0.5);
	tapSlot(4);
	EXPECT_EQ(skillInfo(selectedSkill).seq, 0) << "a second tap on the slot removes the skill";
}

TEST_F(TalentAndSkillTest, SkillUnknownToTheClientIsNotListed)
{
	// The pushed list replaces the old one. Id 9 is not in the client's skill table, so two of the
	// three entries get a row.
	player().push(SkillList{{{.id = 9}, skillInfo(FIRST_SKILL), skillInfo(SECOND_SKILL)}});
	tick(0.2);
	EXPECT_EQ(findList("nodeSkillPanel").get_total_cell(), 2);
}

TEST_F(TalentAndSkillTest, TapDuringTheLearnAnimationDoesNotUpgrade)
{
	setLatency(0); // the second tap has to follow quickly
	// The level is high enough on both sides, so the animation is the one thing that can stop the
	// upgrade.
	the<RoleController>().getRoleInfo().lv = player().role.ga.lv = 20;
	tapRow("nodeSkillPanel", 2);
	tap("btnSkillActivate");
	// The upgrade button appears once the skill is learnt, which is while the animation still
	// runs. The same tap works half a second later.
	ASSERT_TRUE(wait([this] { return findVisibleNode("btnSkillUpgrade"); }));
	tap("btnSkillUpgrade");
	tick(0.5);
	EXPECT_EQ(server().countReceived<UpgradeSkill>(), 0);

	tap("btnSkillUpgrade");
	tick(0.2);
	EXPECT_EQ(server().countReceived<UpgradeSkill>(), 1);
}

TEST_F(TalentAndSkillTest, ScreenUnlocksWhenNoAnswerComes)
{
	player().line->disconnect();
	tap("btnSkillActivate");
	// The lock must give way by itself within six seconds, and the list has to react to taps again
	// afterwards.
	tick(6);
	EXPECT_FALSE(the<ScreenLock>().isLocked());
	EXPECT_FALSE(skillInfo(SECOND_SKILL).activated);
	tapRow("nodeSkillPanel", 2);
	EXPECT_EQ(findList("nodeSkillPanel").get_selectedIndex(), 2);
}

TEST_F(TalentAndSkillTest, SkillsAppearWhenTheyArriveAfterTheScreenOpened)
{
	TalentAndSkillUI::closeDlg();
	// The list is emptied while the screen is closed, so that it opens without rows. The full list
	// must then fill it without reopening.
	player().push(SkillList{});
	tick(1);
	TalentAndSkillUI::showDlg();
	tick(1);
	EXPECT_EQ(findList("nodeSkillPanel").get_total_cell(), 0);
	player().push(SkillList{skillsOf(player())});
	tick(0.2);
	EXPECT_EQ(findList("nodeSkillPanel").get_total_cell(), 5);
}

TEST_F(SkillPictureTest, SkillScreenWithItsAnimations)
{
	savePicture("skills_learn");
	tap("btnSkillActivate");
	// Short enough to catch the icon on its way to the slot.
	tick(0.8);
	savePicture("skills_flight");

	tick(1.5);
	tapRow("nodeSkillPanel", 1);
	tapRow("nodeSkillPanel", 1);
	tick(0.2);
	savePicture("skills");
	// The two pictures are taken 0.15 seconds apart to show the animation in motion, and the last
	// one shows the screen after it has ended.
	tick(0.15);
	savePicture("skills_later");
	tick(3);
	savePicture("skills_rest");
}

/*
 * Checks the text that tells the player how to pass a barrier, for each kind of condition. The
 * fixture writes a dungeon table and two small maps to disk, because the goal is worked out from
 * the monsters and areas in all maps of a barrier. showGoal() then creates the goal from a barrier
 * row and puts it on the stage, and goalText() reads its label. Further tests report rescued
 * captives, start a timer or show the progress bar and read the result.
 */
#include "hud/PassCondition.h"
#include "Shown.h"
#include "TestFiles.h"
#include "app/GameMgr.h"
#include "config/tables/BarrierCfg.h"
#include "config/tables/DungeonCfg.h"
#include "config/tables/MonsterCfg.h"
#include "core/MultiLang.h"
#include "engine/Files.h"
#include "engine/Label.h"
#include "hud/HudTimers.h"
#include "ui/WidgetTest.h"

namespace {
const Shown timeLimit([] {
	the<GameMgr>().getGameScene()->add(PassCondition::createTimeLimit(90, TimerType::eDungeon));
});
}

// A barrier of two maps. In each, a monster attacks a captive; the boss is in the second one.
class PassConditionTest : public WidgetTest {
protected:
	static constexpr int BARRIER = 5, WAVES = 4;
	static constexpr const char *BANDIT = "42000001", *BOSS = "42000101";

	PassConditionTest()
	{
		// The test's own files are listed together with the game's resources, so the tables it
		// doesn't write, such as the monsters, come from the resources.
		the<Files>().setSearchPaths({files.path(""), SOURCE_ROOT "/res/"});
		files.write("ini/base_dungeon.ini", "[1]\nbarrier_id=5\nbarrier_order=1\nscene_res_id=71\n"
											"[2]\nbarrier_id=5\nbarrier_order=2\nscene_res_id=72\n");
		the<DungeonCfg>().load();
		the<MonsterCfg>().load();
		the<MultiLang>().load();
		// The first map ends with wave 2 and the second with wave 4, so the highest wave is found
		// only by reading both.
		writeMap(71, monsterAttackingACaptive(WAVES - 2));
		writeMap(72, monsterAttackingACaptive(WAVES) + mapObject("area", "1", {{"oneForAll", BOSS}}));
	}

	// Shows the goal of the barrier. Returns null if there is nothing to show.
	PassCondition *showGoal(BarrierPassCondition::Value condition, int timeLimit = 0)
	{
		BarrierRow barrier;
		barrier.id = BARRIER;
		barrier.pass_condition = condition;
		barrier.time_limit = timeLimit;
		const auto goal = PassCondition::create(barrier);
		if(goal) {
			stage().add(goal);
			tick();
		}
		// The stage holds the goal by now, so the plain pointer stays valid after the local shared
		// pointer is gone.
		return goal.get();
	}
	static std::string goalText(const PassCondition *goal)
	{
		return goal ? goal->find<Label>("ttfConditionDesc")->text() : "no goal";
	}

private:
	static std::string monsterAttackingACaptive(int wave)
	{
		constexpr const char *ATTACKING_NPC = "3";
		return mapObject("monster", BANDIT, {{"inWave", std::to_string(wave)}, {"initState", ATTACKING_NPC}});
	}
	static std::string mapObject(const std::string &group, const std::string &name,
								 const std::map<std::string, std::string> &properties)
	{
		std::string text =
			"<objectgroup name=\"" + group + "\"><object name=\"" + name + "\" x=\"0\" y=\"0\"><properties>";
		for(auto &[key, value] : properties)
			text += "<property name=\"" + key + "\" value=\"" + value + "\"/>";
		return text + "</properties></object></objectgroup>";
	}
	void writeMap(int id, const std::string &objectGroups)
	{
		files.write("map/" + std::to_string(id) + ".tmx",
					"<map width=\"10\" height=\"5\" tilewidth=\"100\" tileheight=\"100\">" + objectGroups + "</map>");
	}

	TestFiles files;
};

TEST_F(PassConditionTest, ResistingShowsTheNumberOfWavesInAllMaps)
{
	// The total is the highest wave of both maps, 4, and not the sum 2 + 4.
	EXPECT_EQ(goalText(showGoal(BarrierPassCondition::eResist)), "抵御敌军 1/4");
}

TEST_F(PassConditionTest, KillingShowsTheNameOfTheBoss)
{
	EXPECT_EQ(goalText(showGoal(BarrierPassCondition::eKill)), "击败：" + the<MonsterCfg>().get(std::stoi(BOSS))->name);
}

TEST_F(PassConditionTest, RescueCountsTheCaptivesOfAllMaps)
{
	PassCondition *goal = showGoal(BarrierPassCondition::eRescue);
	ASSERT_TRUE(goal);
	EXPECT_EQ(goalText(goal), "解救俘虏 0/2");

	// There is one captive in each map, so a third rescue must leave the text at 2/2.
	for(const char *text : {"解救俘虏 1/2", "解救俘虏 2/2", "解救俘虏 2/2"}) {
		goal->onCaptiveRescued();
		EXPECT_EQ(goalText(goal), text);
	}
}

TEST_F(PassConditionTest, StrikeShowsTheTimeLimitAndThenTheRunningTimer)
{
	EXPECT_FALSE(showGoal(BarrierPassCondition::eStrike)) << "without a time limit there is no goal";

	const PassCondition *goal = showGoal(BarrierPassCondition::eStrike, 90);
	EXPECT_EQ(goalText(goal), "00:01:30") << "hours, minutes and seconds";

	the<HudTimers>().createTimer(TimerType::eDungeon, 65.37, {});
	tick();
	// 65.37 seconds are 1 minute, 5 seconds and 3 tenths. The running timer replaces the fixed
	// limit, and with it the format changes.
	EXPECT_EQ(goalText(goal), "01:05:03") << "minutes, seconds and tenths";
}

TEST_F(PassConditionTest, EliminationShowsItsTextAboveTheProgressBar)
{
	PassCondition *goal = showGoal(BarrierPassCondition::eEliminate);
	ASSERT_TRUE(goal);
	EXPECT_TRUE(goal->showsLoopMapProgress());

	const Node &bar = *goal->find("nodeProgress");
	ASSERT_FALSE(bar.visibleInTree());
	goal->showProgressBar({});
	EXPECT_TRUE(bar.visibleInTree());

	const Node &text = *goal->find("ttfConditionDesc"), &gauge = *bar.children().front();
	EXPECT_TRUE(text.visibleInTree());
	// Compares the text's lower edge with the gauge's upper edge in world coordinates, since the
	// two nodes have different parents.
	EXPECT_GE(text.localToWorld({0, 0}).y, gauge.localToWorld({0, gauge.size().height}).y);
}

TEST_F(PassConditionTest, NoGoalIsShownForAnEscortWithoutAnNpc)
{
	EXPECT_FALSE(showGoal(BarrierPassCondition::eEscort));
}

TEST_F(PassConditionTest, NoGoalIsShownForABarrierWithoutACondition)
{
	EXPECT_FALSE(showGoal(BarrierPassCondition::Value{}));
}
